// title.h: the title screen. Before the station at which a new game starts, the game's name rises and six
// ships are introduced, round after round, until the player starts and the camera flies in.
#pragma once
#include <cstdint>

enum : int32_t {
    SCIN_NAME = 0,
    SCIN_FIRST_SHIP = 1,  // to 6
    SCIN_BREAK_UP = 7,
    SCIN_OPTIONS_PROMPT = 8,
    SCIN_START_PROMPT = 9,
    SCIN_AGAIN = 10,
};
extern int32_t scin_phase;

void scin_init_title();       // the player is docked
void scin_start_game();       // the dock follows in 50 frames
void scin_run_title();        // each frame, over the scene: draws the solid letters and moves the show on
void scin_draw_title_text();  // its 2D pass
