// galactic_map.h: the galactic map. The player turns it, travels through it and chooses a star, to which
// their ship can then jump.
//
// The folder starmap/ holds the galactic map, the solar-system map and their windows. Begin here and with
// solar_map.h.
//
// The galactic map is shown in the screen modes SC_GALACTIC_MAP and SC_SYSTEM_EDITOR. In each frame
// gl_get_user_input runs first. Then gl_draw_galactic_map draws the stars, and the windows of galaxy_win.h
// come on top. Positions are in parsecs, as in the star table.
#pragma once
#include <cstdint>

// The chosen star, -1 none. The player's ship jumps to this star when the player presses the wormhole key.
// Call gl_select_star to choose another star.
extern int gl_sel_star;
extern int gl_hover_star;  // the star under the mouse pointer, -1 none

// Start-up, after the stars have been loaded: creates the windows of the map and of the system editor.
void gl_create_map();

// ---- the screen
void gl_init_galactic_map();  // when the map opens: looks at the current star and forgets the chosen star
// Call this when the system editor is opened: shows the system with unsaved changes, or the current star if
// there are none.
void gl_open_system_editor();
void gl_draw_galactic_map();
// These two functions handle mouse and keys, on the map and in the system editor. They return true if a
// window used the mouse.
bool gl_get_user_input();
bool gl_get_edit_user_input();

// Chooses a star and shows its system in a window. With -1 no star is chosen any more, and the window closes.
// If the camera is circling a star, its distance becomes 12 parsecs. It then circles the chosen star if the
// option gl_snap_to_star is on, otherwise the star at which the player's ship is.
void gl_select_star(int star);
void gl_look_at_star(int star);  // places the camera above this star, so that it looks down on the star
// Chooses a star that the player has searched for, and looks at it. If the camera is circling a star, it
// circles this one, even if gl_snap_to_star is off, until another star is chosen or the view is reset.
void gl_show_found_star(int star);

// ---- the jump. Both the flight screen and the map use these functions
// Returns how many tons of Deuterium the player's ship needs for a jump from the current star to `star`: 0 if
// the option free_jumps is set.
int gl_det_jump_fuel(int star);
// Starts the jump to the chosen star: takes the fuel and sets the ship's mode. The following ticks of the
// ship do the rest. Returns SC_SUCCESS, or the reason why the ship can't jump (player/command_results.h).
int gl_request_jump();

// ---- the options of the map. The player changes them in a window, and saved games keep them
struct GLT_map_view {
    int32_t lock_system;   // 1: the camera circles a star, 0: the camera flies freely
    int32_t v_offset;      // from -400 to 400: how far the picture is moved down, in half pixels
    float scan_radius;     // 1 to 8 parsecs: radius of the largest disc around a star, which shows distances
    float reserved;        // has no effect; 1 in new games
    int32_t snap_to_star;  // 1: the camera circles the chosen star, 0: the star at which the player is
    int32_t show_labels;   // 1: stars within scan_radius have labels; 0: only while the labels' key is held
};
static_assert(sizeof(GLT_map_view) == 24);
extern int32_t gl_lock_system, gl_v_offset, gl_snap_to_star, gl_show_labels;
extern float gl_scan_radius;
void gl_reset_map_view();  // sets these options to their values in a new game
void gl_save_map_view(GLT_map_view& view);
void gl_load_map_view(const GLT_map_view& view);  // limits the values to their ranges
