// galactic_map.h: the galaxy as a map to turn and to travel through, and the jump to the star chosen on it.
//
// starmap/ holds the two maps and their windows. Begin here and with solar_map.h.
//
// Screen modes 2 and 17 show it. Each frame gl_get_user_input runs first, gl_draw_galactic_map draws the
// stars, and the windows of galaxy_win.h come on top. Positions are parsecs, as in the star table.
#pragma once
#include <cstdint>

extern int gl_sel_star;  // chosen star, -1 none: the wormhole keys jump there. Change it with gl_select_star
extern int gl_hover_star;  // the one under the pointer, -1 none

void gl_create_map();  // start-up, after the stars: its windows, and the discs around stars

// ---- the screen
void gl_init_galactic_map();   // whenever it is opened: looks at the current star, nothing is chosen
void gl_open_system_editor();  // the same for mode 17, unless another star has edits that aren't saved
void gl_draw_galactic_map();
bool gl_get_user_input();       // mode 2; whether a window took the input
bool gl_get_edit_user_input();  // mode 17, under the windows of galaxy_edit_win.h

// Shows the star's system in the windows and brings the camera to 12 parsecs from it. -1: none is chosen.
void gl_select_star(int star);
void gl_look_at_star(int star);  // the camera's place and angles after opening the map
// Chooses it, and the camera circles it until another is chosen, or none, or the view is reset.
void gl_show_found_star(int star);

// ---- the jump. Flight and the map ask the same way.
// Deuterium, in tons, that the player's ship needs from the current star to that one.
int gl_det_jump_fuel(int star);
// Takes the fuel and sends the ship on its way to the chosen star; the ship's tick does the rest. Returns
// SC_SUCCESS, or why it can't (player/command_results.h).
int gl_request_jump();

// ---- the view's settings. The options window changes them, saved games keep them.
struct GLT_map_view {
    int32_t lock_system;   // 1: the camera circles a star, 0: it flies
    int32_t v_offset;      // moves the picture down by half as many pixels, -400 to 400
    float scan_radius;     // parsecs around a star that are marked, 1 to 8
    float reserved;        // 1
    int32_t snap_to_star;  // 1: circles the chosen star, 0: the current one
    int32_t show_labels;   // 1: stars in the scan radius have labels, 0: only while a key is held
};
static_assert(sizeof(GLT_map_view) == 24);
extern int32_t gl_lock_system, gl_v_offset, gl_snap_to_star, gl_show_labels;
extern float gl_scan_radius;
void gl_reset_map_view();  // their start values
void gl_save_map_view(GLT_map_view& view);
void gl_load_map_view(const GLT_map_view& view);  // brings values out of range back into it
