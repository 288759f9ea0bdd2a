// sys_ship_weapon_design.h: adds weapon mounts to the hull of a ship, and fits weapons to them.
//
// Mounts are added while a part of the hull is being built: the model of the mount is added to sd_work_poly,
// which must hold that part. A ship has at most 50 mounts; a further one is left out after logging an error.
#pragma once
#include "shipgen/ship_records.h"

void sdshwp_load_mounts();  // called at start-up: reads the models of the weapon mounts

// ---- mounts. `comp` is the ship's component on which the mount stands; with -1 no mount is added.

// Adds a mount for a heavy weapon under a fuselage or cockpit, and no turret, in spite of the function's
// name. Does nothing for the trains of cities, which are built like ships but have no weapons.
void sdshwp_add_turret_mount(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& fuselage, int comp);
// Adds a mount for a fixed gun to a wing.
void sdsh_add_wing_gun_mount(SDSHT_ship_temp& ship_template, const SDT_wing_comp& wing, int comp);
// Adds a mount for a fixed gun to the rear end of a tail.
void sdshwp_add_hull_gun_mount(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& tail, int comp);
// Adds two turrets to this part of the hull: a fuselage, a nose or a cockpit. Does nothing if ships of this
// type have no turrets on such a part.
void sdshwp_plan_hull_mounts(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& part, int comp);

// ---- weapons
// Removes all weapons of the ship and fits new ones. Each weapon is a component; weapons come after the
// components of the hull. `weapon_grade` says which guns the ship gets. 0: none, only empty components for
// weapons that are bought later. 1, 2 and 3: lasers and rail guns. 4: only lasers. 5: only rail guns. Heavy
// mounts get plasma cannons. With any other grade the ship has no weapons and no components for them.
void sdshwp_fit_ship_weapons(SDSHT_ship& ship, int weapon_grade, bool alien);
// Removes all weapons of the ship together with their mounts. Only tests call this.
void sdsh_remove_weapon_mounts(SDSHT_ship& ship);
// Sets the damage limits of all weapons from the weapon tables. Call it after changing weapons.
void sdshwp_set_weapon_strengths(SDSHT_ship& ship);
// Returns whether a weapon on this heavy mount could fire ahead, without hitting the hull or another heavy
// mount.
bool sdshwp_test_weapon_pos(const SDSHT_ship& ship, int mount);
// Returns true if this mount exists and a weapon on it could fire.
bool sdshwp_is_usable_mount(const SDSHT_ship& ship, int mount);

constexpr int SDSH_MOUNT_KINDS = 30;  // kinds are 0 to 29
// Returns the English name of a kind of mount, such as "Class 2 Turret", or "NONE".
const char* sdsh_find_mount_kind_name(int kind);
