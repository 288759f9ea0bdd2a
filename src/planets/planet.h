// planet.h: the bodies of a star system: computes their properties from seeds, and builds their models.
//
// The folder planets/ builds suns, planets and moons as they look from space; texture/ paints their textures.
// Begin here. Only tests and tools call the functions in older/.
//
// The random generator is seeded for each body, so a body is the same on every visit. A body can have three
// models. In its record, `object` draws the body itself and `atmos_object` its air. The model of its ring has
// the row `model_slot` in the Poly Table.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

struct RNT_view;

// These four functions return the seeds of a body, which start the random generator and so decide how the
// body looks. The first call computes the seed and keeps it in the body's record.
// - pl_det_planet_seed decides the body's shape, its air and the pattern of its texture.
// - The sum of the first two seeds decides which texture template a planet with solid ground gets.
// - The sum of the two gas planet seeds decides the texture template of a gas giant, and the colours of its
//   ring.
int32_t pl_det_planet_seed(PLT_planet& body);
int32_t pl_det_planet_seed2(PLT_planet& body);
int32_t pl_det_gas_planet_seed(PLT_planet& body);
int32_t pl_det_gas_planet_seed2(PLT_planet& body);

constexpr double PL_MOUNTAIN_HEIGHT = 0.035;  // greatest terrain_height of a body, in radii of the body

// Resets a body's record and marks it as unused. Doesn't free the body's models: call pl_delete_planet
// before.
void pl_clear_planet(PLT_planet& body);

// Chooses a body's size, ring, land, settlements and station. The record must already hold the body's type
// and number, its star, and the body that it circles. If the radius is already 10 or more, size, ring and
// land stay as they are: a system file or an earlier call has set them. `position` can be null, for the
// origin.
void pl_generate_details(PLT_planet& body, const MTT_vector* position);

// Creates a body: sets its properties with pl_generate_details, and builds its models. `position` is in the
// world, null for the origin. Returns 1 if there is no room for the body itself, otherwise 0.
int pl_generate_planet(PLT_planet& body, const MTT_vector* position);
// Replaces the models of a body, its air and its ring. If there is no room for one of them, it isn't drawn.
// What depends on the models is set, too, such as terrain heights and the sites of cities and volcanoes.
// `body.object` must exist already.
void pl_generate_planet_structure(PLT_planet& body);
// Frees the body's models and drawables. If the body is the player's target, clears the target. Returns 1 if
// the body had no model, otherwise 0.
int pl_delete_planet(PLT_planet& body);
// Paints the body's texture and returns the body as a working model (which can't be drawn yet). The model is
// stored in pl_temp_planet_mesh and is overwritten when the next body is built. With `coarse`, which no
// caller sets, solid planets get as few vertices as suns and gas giants.
SDT_work_poly& pl_generate_planet_poly_def(PLT_planet& body, bool coarse = false);
// Converts the working model of a sphere into a finished model, which can be drawn, and hides the distortion
// of its texture at the poles. Frees the old model in this `row` of the Poly Table, and sets `row` to the row
// of the new one. The sphere's texture coordinates must be 0 to 511, whatever the size of the texture.
void pl_convert_body(SDT_work_poly& mesh, uint16_t& row);

bool pl_has_air(const PLT_planet& body);

// ---- what is nearest to the player's ship or to the mouse pointer

// Returns the body of the current system that is nearest to the position, or null if there is none. Leaves
// out bodies without a model.
const PLT_planet* pl_find_nearest_body(const MTT_vector& position);
// These two functions return the city or town of a body in the current system that is nearest to the player's
// ship. They return -1 if there is none, or if the body has no model. Cities and towns are each numbered from
// 0.
int pl_find_nearest_city(int body);
int pl_find_nearest_town(int body);
// Returns the vertex of the body's model that is nearest to the mouse pointer on the screen. Returns -1 if
// none is near the pointer, or if the body has no model. Uses the position and angles of the scene's camera.
int pl_find_sel_vertex(const PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view);
