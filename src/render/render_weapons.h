// render_weapons.h: draws missiles, shots, beams and vapour trails.
//
// Objects that glow are drawn after all solid objects, without light and fog, and hide nothing. `side`
// chooses the objects behind the clouds, the objects in front of the clouds, or all objects.
#pragma once
#include "surface/weather/fractal_cloud.h"

void rnwp_render_missiles();  // draws missiles; rnsh_render_flames draws their flames later
void rnsh_render_vapour_trails(FRCLT_side side);
void rnwp_render_gun_fire(FRCLT_side side);  // shots, continuous beams, and the beams of debris collectors
