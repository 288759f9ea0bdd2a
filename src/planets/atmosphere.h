// atmosphere.h: the air of solid planets: a transparent shell around the body, and the colours of sky and
// fog.
#pragma once
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"

// First texture slot and number of the textures for shells of air. All bodies of a star system share these
// textures, which are painted again in the next system.
constexpr int PLAT_FIRST_SLOT = BM_ATMOSPHERES.first, PLAT_TEXTURES = 6;

// Builds the shell of air around a body. Returns 1 if there is no room for another object or model, otherwise
// 0.
int plat_create_planet_atmos(PLT_planet& body);
// Sets the colours and fog of the body's air (`atmos`) and its texture (`atmos_type`). Takes the values that
// the system file names, and chooses all others at random, from the body's seed.
void plat_det_atmos_colour(PLT_planet& body);
// Returns how pure a colour is, from 0 (greys and pale colours) to 1 (pure colours such as a full red).
// Clouds and fog of a pure colour would look like paint, so renderers mix such colours with others.
double plat_det_purity(const MTT_vector& colour);
// Paints the textures for the air of all bodies in a star's system, and shows the progress on the screen.
// `star` is the star's index in gl_galaxy_db.
void plat_create_atmos_text(int star);
