// render_weapons.h: draws missiles, shots, beams and vapour trails.
//
// Everything that glows is drawn after all solid objects. It is unlit, has no fog, and hides nothing. `side`
// chooses the objects behind the clouds, those in front of them, or all.
#pragma once
#include "surface/weather/fractal_cloud.h"

void rnwp_render_missiles();  // draws missiles; rnsh_render_flames draws their flames later
void rnsh_render_vapour_trails(FRCLT_side side);
void rnwp_render_gun_fire(FRCLT_side side);  // shots, continuous beams, and the beams of debris collectors
