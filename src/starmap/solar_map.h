// solar_map.h: the current star system as a model that fits on the screen: its bodies on their orbits, the
// player's ship and his target. Here he picks a body, and a place on it for the autopilot.
//
// Screen mode 1 shows it. Each frame slmp_get_user_input runs first, slmp_display_solar_system_map draws the
// system, and the windows of solar_map_win.h come on top.
#pragma once
#include <cstdint>

extern int slmp_sel_body;     // the chosen body, which the camera circles, -1 none. See slmp_select_body
extern int slmp_dest_vertex;  // the place that the autopilot key flies to: a vertex of its model, -1 none

void slmp_init_solar_system_map();  // whenever it is opened: the bodies as they stand now, seen from afar
void slmp_display_solar_system_map();
bool slmp_get_user_input();  // whether a window took the input

// The body becomes the target planet and, if the player wants that, the one that the camera circles.
void slmp_select_body(int body);
void slmp_set_target_planet(int body);  // no more than that: the kind of target and the camera stay

// ---- the map's options. Its window changes them, saved games keep them.
struct SLMPT_map_view {
    int32_t snap_to_planet;     // 1: the camera goes to the body that is chosen
    int32_t dbl_click_details;  // 1: a double click shows what is known of a body, 0: any click
    int32_t vertical_offset;    // moves the picture down by half as many pixels, -400 to 400
};
static_assert(sizeof(SLMPT_map_view) == 12);
extern int32_t slmp_snap_to_planet, slmp_dbl_click_details, slmp_vertical_offset;
void slmp_save_map_view(SLMPT_map_view& view);
void slmp_load_map_view(const SLMPT_map_view& view);  // brings values out of range back into it
