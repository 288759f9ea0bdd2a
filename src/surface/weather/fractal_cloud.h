// fractal_cloud.h: the clouds over the surface of a planet with air.
//
// Begin here to read the folder weather/. It has clouds and lightning, but no rain or snow.
//
// A planet has ten shapes of clouds. A shape consists of puffs, which are drawn as squares with a picture of
// a small cloud. One face of the ground in nineteen has a few clouds above it. Clouds are created again each
// time the ground is built, always with the same shapes and positions.
//
// The light on these clouds is computed in data/shaders/vertex/cloud_vs.txt, and the light on clouds seen
// from space in data/shaders/pixel/air_ps.txt.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRCL_DEFS = 10, FRCL_PUFFS = 7, FRCL_MAX_CLOUDS = 98'000;  // shapes; puffs in a shape; clouds
constexpr double FRCL_HEIGHT = 1.04;  // distance of the clouds from the planet's centre, in planet radii

struct FRCLT_cloud_puff {
    MTT_vector offset;  // position relative to the cloud's middle
    float size;         // half the side of its square
    float u, v;         // each 0 or 0.5: which quarter of the texture it shows
};

struct FRCLT_cloud_def {  // the shape of a cloud
    float radius;
    float u, v;  // each 0 or 0.5: which quarter of the texture for distant clouds it shows
    FRCLT_cloud_puff puffs[FRCL_PUFFS];
};
extern FRCLT_cloud_def frcl_cloud_defs[FRCL_DEFS];

struct FRCLT_cloud {
    MTT_vector position;  // relative to the planet's centre, along the world's axes
    int32_t def;          // the cloud's shape: index in frcl_cloud_defs
};
extern FRCLT_cloud* frcl_shown_clouds;
extern int frcl_shown_cloud_count;

// ---- for the surface builder
// Index of the next face that gets its clouds. When it reaches the number of faces, the new set is complete.
extern int frcl_face_cursor;

void frcl_init();                // start-up: allocates memory for the clouds
void frcl_clear_clouds();        // removes all clouds; called when a planet is loaded
void frcl_create_cloud_defs();   // creates the ten shapes for the loaded planet
void frcl_begin_clouds();        // begins a new set of clouds, for the ground that is being built
void frcl_create_clouds();       // adds the clouds over the next faces to the new set
void frcl_swap_cloud_buffers();  // when the ground is complete: shows the new clouds instead of the old ones

// ---- drawing (fractal_cloud_render.cpp)
void frcl_init_drawing();          // start-up
void frcl_clear_visible_clouds();  // empties the list of clouds in view; call it when all clouds are replaced
bool frcl_shows_clouds();          // whether the player wants clouds and the camera is low enough for them
// Draws clouds and lightning. `secondary_view` is true for additional views in the same frame, in which
// lightning stands still.
void frcl_render_clouds(bool secondary_view);
// Returns whether the layer of clouds lies between a position and the camera. Returns false if one of them is
// within the layer, or if no clouds are drawn.
bool frcl_is_behind_clouds(const MTT_vector& position);

// On which side of the clouds an object is, seen from the camera. Objects behind the clouds are drawn before
// the clouds, objects in front of them afterwards.
enum FRCLT_side : uint8_t { FRCL_EITHER_SIDE, FRCL_BEHIND, FRCL_IN_FRONT };
inline bool frcl_is_on_side(const MTT_vector& position, FRCLT_side side) {
    return side == FRCL_EITHER_SIDE || frcl_is_behind_clouds(position) == (side == FRCL_BEHIND);
}

// Writes the position of a random cloud, relative to the planet's centre: lightning can strike from there. If
// enough clouds are in view, chooses one of them. Returns false if no clouds are drawn.
bool frcl_find_lightning_pos(MTT_vector& position);
