// screen.h: makes each frame of the game: draws the 3D scene, moves the world by a tick, draws the windows.
//
// screens/ holds what the player sees in flight: windows, instruments and the title. Begin with sc_draw_view.
#pragma once
void sc_init();  // start-up: creates the windows of the flight screen
// Draws one frame. Unless the game is paused or the options menu is open, also makes one tick of the world.
// `input_taken`: a window or another handler has already used this frame's keys and mouse, so the screenshot
// keys do nothing.
void sc_draw_view(bool input_taken);
// The two passes of a frame.
void sc_draw_view_scene();    // the 3D scene of the current screen
void sc_draw_view_sprites();  // 2D drawing over the scene: windows, pointer, frame rate

// Shows an error, which is given in English, in the error window of the current screen.
void sc_show_error(const char* message);
// Shows the error on the current screen, and also on the flight screen, the dock, the maps and the
// information screen: the player may be leaving the current screen.
void sc_show_error_everywhere(const char* message);
