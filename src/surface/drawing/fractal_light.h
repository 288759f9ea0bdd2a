// fractal_light.h: sky, light and fog for a viewer over the loaded planet.
//
// All of it fades with his height and with the daylight: nothing may jump on the way down.
#pragma once
#include "base/maths.h"

extern float fr_atmos_factor;  // 1 up to four thicknesses of the air, less above; 0 without air
extern float fr_sky_factor;    // 0.1 in space, the daylight within the air

struct FRT_viewer {
    float altitude;       // above the radius
    float air_thickness;  // of the air, 0 without any
    float relief_growth;  // how far the relief has grown out of the ball, 0 to 1
    float split_growth;   // likewise the last split's vertices out of the middles of their edges
    float descent;        // 0 from 1,000 above the air, 1 on the ground
    float near_ground;    // likewise, by the height above the ground below him
    float sun_height;     // sine of its angle over his horizon
    bool in_shell;        // the air is a sky around him, no longer a veil over the ball
};
extern FRT_viewer fr_viewer;

// Sets those, and the scene's values of render.h, at the start of a 3D pass. Without a surface it does
// nothing.
void fr_set_atmos_lighting(const MTT_vector& viewer);

// For all that stands on the ground or flies over it: light 0, the ambient light, the plain material and the
// fog of the fixed states become those of the land. `specular` is the strength of highlights.
void frrn_set_ground_light(float specular);
void frrn_set_city_light();  // cities are seen from above the air, too: they keep its veil on the way down
// The same for shaders that include common/air.txt.
void frrn_set_air_constants();
MTT_vector frrn_det_view_direction_to_sun();  // from the planet's middle, as the camera sees it
