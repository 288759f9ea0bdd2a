// sys_ship_part_design.h: what hulls carry: canopies, bridges and landing legs. Their models, and those of
// all other ship parts, are read here at start-up.
#pragma once
#include "mesh/sys_design.h"
#include "shipgen/ship_records.h"

void sdsh_load_ship_parts();

void sdshpt_start_work_poly();  // it then holds sd_part_poly_def alone, and keeps its name

// ---- hull parts: from a record of the design to a component with a mesh of its own, in three steps. What
// the part carries is added between them.

// Into sd_part_poly_def, in the ship's texture. 1 when there is nothing to build, else 0.
int sdshpt_build_part(const SDSHT_ship_temp& temp, SDT_cyl_comp& part);
int sdshpt_build_part(const SDSHT_ship_temp& temp, SDT_wing_comp& wing);
// From there into the emptied sd_work_poly, and a component at the record's place. Gives its number, -1 when
// the ship has no room for it.
int sdshpt_add_part(SDSHT_ship_temp& temp, uint32_t type, SDT_cyl_comp& part);
int sdshpt_add_part(SDSHT_ship_temp& temp, uint32_t type, SDT_wing_comp& wing);
// From there its mesh with bounding spheres; -1 is passed over.
void sdshpt_finish_part(SDSHT_ship_temp& temp, int comp);
// All three, for a part that carries nothing.
int sdshpt_add_cylinder(SDSHT_ship_temp& temp, uint32_t type, SDT_cyl_comp& part);
// Before the second step: moves the panel that shows a design's style to the one of its own style. Panels are
// rows of sdsh_tex_layouts.
enum SDSHPT_panel { SDSH_TRIM_PANEL = 15, SDSH_HULL_PANEL = 18, SDSH_WING_PANEL = 21 };
void sdshpt_remap_by_style(const SDSHT_ship_temp& temp, SDSHPT_panel panel);

// Sizes of a cylinder: of one ring or all three, and of the whole length.
void sdshpt_set_ring(SDT_cyl_comp& part, int ring, double width, double height, double depth);
void sdshpt_set_rings(SDT_cyl_comp& part, double width, double height, double depth);
void sdshpt_set_length(SDT_cyl_comp& part, double length);

// ---- canopies and bridges: merged into the cockpit, which sd_part_poly_def holds
// Give temp.canopy the proportions of the cockpit; its kind stays.
void sdshpt_set_canopy_defaults(SDSHT_ship_temp& temp);
void sdshpt_set_bridge_defaults(SDSHT_ship_temp& temp);
// For a new ship that will be built again: a fighter gets its canopy low over the nose, a larger ship a
// bridge in the nose itself.
void sdshpt_fit_canopy(SDSHT_ship_temp& temp);
void sdshpt_add_canopy(const SDSHT_ship_temp& temp);
void sdshpt_add_bridge(const SDSHT_ship_temp& temp);
// Gives all triangles, and the quads that lie at y = 0, one plain texel of the skin. Only tests call this.
void sdshpt_fix_flat_face_tex(SDT_poly_def& part);
// Appends the top of the bridge tower to sd_work_poly, which holds the tower.
void sdsh_add_tower_top(const SDSHT_ship_temp& temp);

// ---- landing legs: a pair is six components: upper legs, lower legs and feet, the right one first
enum SDSHPT_legs { SDSH_FRONT_LEGS, SDSH_REAR_LEGS };
// New ones, in the proportions of the main fuselage; z_shift moves them along the hull.
void sdshpt_create_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, float z_shift);
// Those that the design's records describe, from that point of the hull down.
void sdshpt_rebuild_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, const MTT_vector& position);
