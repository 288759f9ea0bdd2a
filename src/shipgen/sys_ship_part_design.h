// sys_ship_part_design.h: what hulls carry: canopies, bridges and landing legs. Their models, and those of
// all other ship parts, are read here at start-up.
#pragma once
#include "shipgen/ship_records.h"

void sdsh_load_ship_parts();

// ---- canopies and bridges: merged into the cockpit, which sd_part_poly_def holds
// Give temp.canopy the proportions of the cockpit; its kind stays.
void sdshpt_set_canopy_defaults(SDSHT_ship_temp& temp);
void sdshpt_set_bridge_defaults(SDSHT_ship_temp& temp);
void sdshpt_add_canopy(const SDSHT_ship_temp& temp);
void sdshpt_add_bridge(const SDSHT_ship_temp& temp);
// Appends the top of the bridge tower to sd_work_poly, which holds the tower.
void sdsh_add_tower_top(const SDSHT_ship_temp& temp);

// ---- landing legs: a pair is six components: upper legs, lower legs and feet, the right one first
enum SDSHPT_legs { SDSH_FRONT_LEGS, SDSH_REAR_LEGS };
// New ones, in the proportions of the main fuselage; z_shift moves them along the hull.
void sdshpt_create_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, float z_shift);
// Those that the design's records describe, from that point of the hull down.
void sdshpt_rebuild_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, const MTT_vector& position);
