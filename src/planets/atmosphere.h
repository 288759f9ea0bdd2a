// atmosphere.h: the air of solid planets: a shell around the body, and the colours of sky and fog.
#pragma once
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"

// Texture slots of the shells, painted for each system.
constexpr int PLAT_FIRST_SLOT = BM_ATMOSPHERES.first, PLAT_TEXTURES = 6;

// Builds the shell, with its drawable when the body has none yet. 0, or 1 when a pool is full.
int plat_create_planet_atmos(PLT_planet& body);
// Sets atmos and atmos_type, by the body's seed or as its system file says.
void plat_det_atmos_colour(PLT_planet& body);
// Clouds and fog of a pure colour look like paint, so renderers blend it with others: 0 for pale colours,
// which stay as they are, 1 for pure ones.
double plat_det_purity(const MTT_vector& colour);
void plat_create_atmos_text(int star);  // paints the six textures, behind the status box
