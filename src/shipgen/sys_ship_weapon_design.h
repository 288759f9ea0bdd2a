// sys_ship_weapon_design.h: where a ship can carry weapons, and which ones it gets by its role.
//
// A mount is placed while its hull part is built: its model is appended to sd_work_poly, which holds the
// part. When all 50 are taken, the next is left out and logged.
#pragma once
#include "shipgen/ship_records.h"

void sdshwp_load_mounts();  // start-up: their models

// ---- mounts. `comp` is the component that carries them; -1 adds none.
// A heavy mount, on a keel under the hull; not on trains.
void sdshwp_add_turret_mount(SDSHT_ship_temp& temp, const SDT_cyl_comp& fuselage, int comp);
void sdsh_add_wing_gun_mount(SDSHT_ship_temp& temp, const SDT_wing_comp& wing, int comp);
void sdshwp_add_hull_gun_mount(SDSHT_ship_temp& temp, const SDT_cyl_comp& part, int comp);  // at its rear end
// A pair of turrets at the sides, or above and below, if the ship's type and the part's profile carry one.
void sdshwp_plan_hull_mounts(SDSHT_ship_temp& temp, const SDT_cyl_comp& part, int comp);

// ---- weapons
// Takes all weapons away and fits new ones: role 0 none, 1 to 3 lasers and rail guns, 4 lasers, 5 rail guns;
// heavy mounts get plasma cannons. Each weapon is a component behind those of the hull.
void sdshwp_fit_ship_weapons(SDSHT_ship& ship, int role, bool alien);
// Removes all weapons of the ship together with their mounts. Only tests call this.
void sdsh_remove_weapon_mounts(SDSHT_ship& ship);
void sdshwp_set_weapon_strengths(SDSHT_ship& ship);  // after a change of weapons: their damage limits
// Whether a heavy mount can fire ahead, over the hull and other heavy mounts.
bool sdshwp_test_weapon_pos(const SDSHT_ship& ship, int mount);
// Whether there is one, and a cannon on it could fire.
bool sdshwp_is_usable_mount(const SDSHT_ship& ship, int mount);

constexpr int SDSH_MOUNT_KINDS = 30;
const char* sdsh_find_mount_kind_name(int kind);  // in English, like "Class 2 Turret"; "NONE"
