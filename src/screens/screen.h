// screen.h: the drawing of a frame.
//
// screens/ is what the player looks at in flight: windows, instruments, title. Begin with sc_draw_view.
#pragma once
void sc_init();  // start-up: the windows of flight
// Draws the frame and moves the world. When a handler has taken the frame's input no screenshot key works.
void sc_draw_view(bool input_taken);
// Its two passes, also drawn behind the loading-status box.
void sc_draw_view_scene();    // 3D
void sc_draw_view_sprites();  // 2D: windows, pointer, figures

void sc_show_error(const char* message);  // in English; in the error window that the player can see just now
void sc_show_error_everywhere(const char* message);  // and on every screen that he may go on to
