// solar_map.h: the solar-system map. It shows the current star system so small that it fits on the screen:
// the bodies on their orbits, the player's ship and, with a tracking computer, the ship that the player has
// targeted. The player can choose a body there, and a point on it for the autopilot.
//
// The screen mode SC_SOLAR_MAP shows the map. In each frame slmp_get_user_input runs first. Then
// slmp_display_solar_system_map draws the system, and the windows of solar_map_win.h come on top.
#pragma once
#include <cstdint>

// The chosen body, which the camera circles; -1 none: then the camera circles the sun. Call slmp_select_body
// to choose another body.
extern int slmp_sel_body;
// The point on the chosen body to which the autopilot flies: a vertex of the body's model, -1 none.
extern int slmp_dest_vertex;

// Opens the map: builds it from the present positions of all bodies, and shows the whole system.
void slmp_init_solar_system_map();
void slmp_display_solar_system_map();
bool slmp_get_user_input();  // returns true if a window used the input

// Makes a body the player's target planet (tg_target_planet). If the player's target was another body, or a
// settlement on another body, this body becomes the target. With the option "Snap to Planet" it also becomes
// the chosen body, which the camera circles. Without this option no body is chosen afterwards.
void slmp_select_body(int body);
void slmp_set_target_planet(int body);  // sets only tg_target_planet

// ---- the options of the map. The player changes them in a window, and saved games keep them
struct SLMPT_map_view {
    int32_t snap_to_planet;     // 1: the camera moves to a body on which the player clicks
    int32_t dbl_click_details;  // 1: a double click opens the window with a body's details, 0: one click does
    int32_t vertical_offset;    // from -400 to 400: how far the picture is moved down, in half pixels
};
static_assert(sizeof(SLMPT_map_view) == 12);
extern int32_t slmp_snap_to_planet, slmp_dbl_click_details, slmp_vertical_offset;
void slmp_save_map_view(SLMPT_map_view& view);
void slmp_load_map_view(const SLMPT_map_view& view);  // limits vertical_offset to its range
