// planet.h: the bodies of a star system: what each is like, worked out from its seeds, and its models.
//
// planets/ builds the bodies of a system as they look from space; texture/ paints them. Begin here.
// older/ keeps earlier builders, which the game does not use.
//
// The random generator is seeded for each body, so a body comes out the same on every visit. A body has up to
// three models: itself and its air, each with a drawable (object, atmos_object), and its rings (model_slot).
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

struct RNT_view;

// The body's seeds, kept in its record: for its shape and air, for the texture of solid ground, and two for
// gas giants. The second of each pair also depends on the next star of the star table.
int32_t pl_det_planet_seed(PLT_planet& body);
int32_t pl_det_planet_seed2(PLT_planet& body);
int32_t pl_det_gas_planet_seed(PLT_planet& body);
int32_t pl_det_gas_planet_seed2(PLT_planet& body);

// Empties a record. Its models must have been freed.
void pl_clear_planet(PLT_planet& body);

// Works out all but the models: size, rings, land, cities and their people, the kind of station. The record
// must say who the body is and what it circles. A radius of 10 or more was given by a system file: what the
// file says then stays. Without a position the body stands at 0, 0, 0.
void pl_generate_details(PLT_planet& body, const MTT_vector* position);

// The same, and the models too. 0; 1 after logging when a pool is full: the body then has no model.
int pl_generate_planet(PLT_planet& body, const MTT_vector* position);
// Makes the models anew, and with them the ground's heights and sites, the outer radius and the drawables'
// angles. The body must have a drawable, which may be the caller's own. The Poly Table rows that drawables
// and rings name are given back, so they may change.
void pl_generate_planet_structure(PLT_planet& body);
// Gives all of that back. 0, or 1 when there was no model.
int pl_delete_planet(PLT_planet& body);
// The body itself as a working model, its texture painted. It stands in pl_temp_planet_mesh until the next
// one is built. `coarse` takes the sphere of suns and gas giants for every type.
SDT_work_poly& pl_generate_planet_poly_def(PLT_planet& body, bool coarse = false);
// Makes a drawn model of it, as sd_prepare_d3d_structure does: the row may change. Texels count from 0 to
// 511, whatever the size of the texture.
void pl_convert_body(SDT_work_poly& mesh, uint16_t& row);

bool pl_has_air(const PLT_planet& body);

// ---- questions about bodies with a model
// The settlement of a body of the current system that is nearest to the player's ship; -1 without any. Towns
// count from 0, too.
int pl_find_nearest_city(int body);
int pl_find_nearest_town(int body);
// The vertex of the model that lies under the mouse; -1 when none does. The camera is that of the scene.
int pl_find_sel_vertex(const PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view);
