// fractal_light.h: sky, light and fog for a viewer over the loaded planet.
//
// Sky, light and fog change slowly with the viewer's height and the daylight, so that nothing jumps during a
// descent.
#pragma once
#include "base/maths.h"

// 1 while the camera's altitude is at most four times the height of the air. Higher up the value falls, and
// the clouds fade with it. 0 for a planet without air.
extern float fr_atmos_factor;
// Not used by the game: a brightness of the sky, 0.1 in space and up to 1 within the air by day.
extern float fr_sky_factor;

// What a picture of the planet depends on: mainly the camera's height. Heights are in world units.
struct FRT_viewer {
    float altitude;       // height above the planet's radius
    float air_thickness;  // height of the air above the planet's radius, 0 for a planet without air
    float relief_growth;  // height of the drawn relief: 0 a smooth sphere, 1 full height
    float split_growth;   // how far new hills have risen after the ground became finer: 0 flat, 1 full height
    float descent;        // 0 high above the ground, rising to 1 at the planet's radius (the sea's level)
    float near_ground;    // 0 high above the ground, rising to 1 on the ground, also on a mountain
    float sun_height;     // sine of the sun's height above the horizon
    bool in_shell;  // true: the air is drawn as a sky around the camera; false: as a shell seen from outside
};
extern FRT_viewer fr_viewer;

// Sets fr_viewer and the light, sky and fog in render.h, at the start of a 3D pass. Does nothing if no
// surface is shown.
void fr_set_atmos_lighting(const MTT_vector& viewer);

// Gives objects on and over the ground the same light and fog as the land: sets the light, the ambient light,
// a plain white material and the fog of the standard shaders. `specular` is the strength of highlights.
void frrn_set_ground_light(float specular);
// Sets the light for cities: as frrn_set_ground_light, but with a fog that includes the haze of the air,
// because cities are also visible from high up.
void frrn_set_city_light();
// Sends light, fog and air to the shaders of land, water, grass, clouds and sky (those that include
// common/air.txt). They compute their own fog, so this function switches the standard fog off.
void frrn_set_air_constants();
// Returns the direction from the planet's centre to the sun, in the camera's frame.
MTT_vector frrn_det_view_direction_to_sun();
