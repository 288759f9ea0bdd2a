// sys_ship_part_design.h: builds the parts of a ship's hull: canopies, bridges, landing legs and others.
// Reads the models of all ship parts at start-up.
#pragma once
#include "mesh/sys_design.h"
#include "shipgen/ship_records.h"

void sdsh_load_ship_parts();  // called at start-up

// The profiles from which the parts of hulls are made. Each value is the `type` of a profile in
// sd_cyl_profile_table.
enum : int32_t {
    SDSH_FIGHTER_HULL_PROFILE = 10,
    SDSH_LARGE_HULL_PROFILE = 11,
    SDSH_NOSED_HULL_PROFILE = 15,
    SDSH_COWLING_PROFILE = 20,
    SDSH_WING_COWLING_PROFILE = 21,
    SDSH_TUBE_PROFILE = 30,  // tails, necks, struts, and hulls of tailed fighters and trains
    SDSH_COCKPIT_PROFILE = 40,
    SDSH_COCKPIT2_PROFILE = 41,
    SDSH_CANOPY_PROFILE = 48,
    SDSH_UPPER_LEG_PROFILE = 51,
    SDSH_LOWER_LEG_PROFILE = 55,
    SDSH_BRIDGE_PROFILE = 60,
    SDSH_TOWER_TOP_PROFILE = 61,
    SDSH_TOWER_PROFILE = 62,
};

// Empties sd_work_poly, keeps its name, and adds sd_part_poly_def.
void sdshpt_start_work_poly();

// ---- hull parts. They are built in three steps: weapon mounts or a canopy can be added before the last.

// Step 1: builds the part in sd_part_poly_def, with the ship's texture. Returns 1 if the part can't be built,
// otherwise 0.
int sdshpt_build_part(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& part);
int sdshpt_build_part(const SDSHT_ship_temp& ship_template, SDT_wing_comp& wing);
// Step 2: copies the part that step 1 has built to sd_work_poly, and adds a component to the ship. `type` is
// SDSH_FUSELAGE and so on. Returns the index of the component, or -1 if the ship has no room for it.
int sdshpt_add_part(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& part);
int sdshpt_add_part(SDSHT_ship_temp& ship_template, uint32_t type, SDT_wing_comp& wing);
// Step 3: turns sd_work_poly into the model of the component, with bounding spheres. Does nothing if `comp`
// is -1.
void sdshpt_finish_part(SDSHT_ship_temp& ship_template, int comp);
// Builds and finishes a part that carries neither weapon mounts nor a canopy. Returns the index of the
// component, or -1 if a step fails.
int sdshpt_add_cylinder(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& part);

// Materials in the texture of a ship. Each has three versions: for human ships and for two alien styles. The
// values are rows of sdsh_tex_layouts.
enum SDSHPT_panel { SDSH_TRIM_PANEL = 15, SDSH_HULL_PANEL = 18, SDSH_WING_PANEL = 21 };
// Gives the part in sd_part_poly_def the version of this material (`panel`) that suits the ship's style. Call
// this before sdshpt_add_part.
void sdshpt_remap_by_style(const SDSHT_ship_temp& ship_template, SDSHPT_panel panel);

// Each part gets its shape from three cross-sections: indices in the arrays `width`, `height` and `depth`.
enum { SDSH_FRONT, SDSH_MIDDLE, SDSH_REAR };
// `width` is half the width. `height` says how far the part reaches up from its axis, and `depth` how far
// down.
void sdshpt_set_cross_section(SDT_cyl_comp& part, int which, double width, double height, double depth);
void sdshpt_set_all_cross_sections(SDT_cyl_comp& part, double width, double height, double depth);
void sdshpt_set_length(SDT_cyl_comp& part, double length);

// Scales the front end of a part by the same factors as its middle. The size that the part stores for its
// front end has no effect then.
inline void sdshpt_scale_front_like_middle(SDT_cyl_comp& part) {
    part.suppress_top = 1;
}
// Sets the size of a whole part: its ends are scaled by the same factors as its middle.
inline void sdshpt_set_uniform_size(SDT_cyl_comp& part, double width, double height, double depth) {
    part.suppress_top = part.suppress_bottom = 1;
    sdshpt_set_all_cross_sections(part, width, height, depth);
}
// Sets the length of a part, and slants one of its cross-sections, usually that in the middle. `upper` and
// `lower` are factors for the distance of this cross-section's top and bottom from the part's front end.
inline void sdshpt_set_slanted_length(SDT_cyl_comp& part, double length, double upper, double lower) {
    part.length = float(length);
    part.top_length = float(length * upper);
    part.bottom_length = float(length * lower);
}

// ---- canopies and bridges. They are added to the model of the cockpit, which must be in sd_part_poly_def.
// SDSHT_canopy describes both. A bridge stands upright: `length` says how high it is, and `height` how far it
// reaches back.

// These two functions give the canopy or the bridge a size and position that suit the cockpit. `canopy.kind`
// stays as it is.
void sdshpt_set_canopy_defaults(SDSHT_ship_temp& ship_template);
void sdshpt_set_bridge_defaults(SDSHT_ship_temp& ship_template);
// Chooses the canopy of a new ship: fighters get a low glass canopy, larger ships a bridge on their cockpit.
void sdshpt_fit_canopy(SDSHT_ship_temp& ship_template);
void sdshpt_add_canopy(const SDSHT_ship_temp& ship_template);
void sdshpt_add_bridge(const SDSHT_ship_temp& ship_template);
// Gives all triangles, and all quads that lie at y = 0, a plain colour: that of the pixel (142, 0) of the
// ship's texture. Only tests call this.
void sdshpt_fix_flat_face_tex(SDT_poly_def& part);
// Adds the top of the bridge tower to sd_work_poly, which must hold the tower.
void sdsh_add_tower_top(const SDSHT_ship_temp& ship_template);

// ---- landing legs: a pair has six components: upper legs, lower legs and feet, each on the right and on the
// left
enum SDSHPT_legs { SDSH_FRONT_LEGS, SDSH_REAR_LEGS };
// Creates a new pair of landing legs, whose size follows from the main fuselage, and moves it ahead by
// `ahead`.
void sdshpt_create_leg_pair(SDSHT_ship_temp& ship_template, SDSHPT_legs which, float ahead = 0);
// Builds the pair of landing legs that the template describes. `position` is the point of the hull to which
// the right leg is attached.
void sdshpt_rebuild_leg_pair(SDSHT_ship_temp& ship_template, SDSHPT_legs which, const MTT_vector& position);
