// atmosphere.h: the air of solid planets: a transparent shell around the body, and the colours of sky and
// fog.
#pragma once
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"

// First texture slot and number of the textures for these shells. They are painted again in each star system.
constexpr int PLAT_FIRST_SLOT = BM_ATMOSPHERES.first, PLAT_TEXTURES = 6;

// Builds the shell of air around a body. Takes a drawable for it if the body has none yet. Returns 1 if a
// pool is full, otherwise 0.
int plat_create_planet_atmos(PLT_planet& body);
// Sets the colours and fog of the body's air (`atmos`) and its texture (`atmos_type`): at random, from the
// body's seed, except where the system file names them.
void plat_det_atmos_colour(PLT_planet& body);
// Returns how pure a colour is: 0 for pale colours and greys, 1 for pure colours, a value in between for the
// others. Clouds and fog of a pure colour would look like paint, so renderers mix such colours with others.
double plat_det_purity(const MTT_vector& colour);
// Paints the six textures for the system of this star, and shows the progress on the screen.
void plat_create_atmos_text(int star);
