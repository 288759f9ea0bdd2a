// render_weapons.h: draws missiles, and what glows of weapons and engines. The glow comes after all that is
// solid: unlit, without fog, and it hides nothing.
#pragma once
#include "surface/weather/fractal_cloud.h"

void rnwp_render_missiles();  // their flames wait for rnsh_render_flames
void rnsh_render_vapour_trails(FRCLT_side side);
void rnwp_render_gun_fire(FRCLT_side side);  // shots, continuous beams, and the pull of collectors
