// title.h: the title screen. The game's name rises in front of the station where a new game starts. Then six
// ships appear one after the other, each with a caption that says what it is. This goes on until the player
// starts the game and the camera flies to the station.
#pragma once
#include <cstdint>

enum : int32_t {              // phases of the title, in this order
    SCIN_NAME = 0,            // the game's name rises
    SCIN_FIRST_SHIP = 1,      // phases 1 to 6: in each phase, another ship arrives and glides to its place
    SCIN_BREAK_UP = 7,        // one ship after the other breaks up
    SCIN_OPTIONS_PROMPT = 8,  // a text tells the player the key that opens the options
    SCIN_START_PROMPT = 9,    // a text tells the player the key that starts the game
    SCIN_AGAIN = 10,          // the title goes back to SCIN_FIRST_SHIP
};
extern int32_t scin_phase;

void scin_init_title();  // opens the title screen; the player's ship must be docked
void scin_start_game();  // starts the camera's flight to the station; after 50 frames the dock's screen opens
// Call this in each frame after the 3D scene: draws the game's name and the captions in 3D letters, and
// advances the title screen by one frame.
void scin_run_title();
void scin_draw_title_text();  // draws the title's 2D texts: version number and keys
