// screen.h: the drawing of a frame, and a tick of the world.
//
// screens/ is what the player looks at in flight: windows, instruments, title. Begin with sc_draw_view.
#pragma once
#include <cstdint>

void sc_init();  // start-up: the windows of flight
// Draws the frame and moves the world. When a handler has taken the frame's input no screenshot key works.
void sc_draw_view(bool input_taken);
// Its two passes, also drawn behind the loading-status box.
void sc_draw_view_scene();     // 3D
void sc_draw_view_sprites();   // 2D: windows, pointer, figures
void sc_move_objects();        // one tick of the world
extern uint32_t sc_tick_seed;  // counts them since the program started

void sc_show_error(const char* message);  // in English; in the error window that the player can see just now
void sc_show_error_everywhere(const char* message);  // and on every screen that he may go on to
