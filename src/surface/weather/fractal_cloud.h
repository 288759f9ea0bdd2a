// fractal_cloud.h: the clouds over the surface of a planet with air.
//
// weather/ holds clouds and lightning. Begin here.
//
// A planet has ten shapes of cloud, each a cluster of puffs. One face in nineteen carries a few of them,
// always the same; each cycle of the surface makes those within its horizon.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRCL_DEFS = 10, FRCL_PUFFS = 7, FRCL_MAX_CLOUDS = 98'000;
constexpr double FRCL_HEIGHT = 1.04;  // of their middles, in radii from the planet's centre

struct FRCLT_cloud_puff {
    MTT_vector offset;  // from the cloud's middle
    float size;         // half the side of its square
    float u, v;         // 0 or 0.5: its quarter of the picture
};

struct FRCLT_cloud_def {
    float radius;
    float u, v;  // its quarter of the picture of far clouds
    FRCLT_cloud_puff puffs[FRCL_PUFFS];
};
extern FRCLT_cloud_def frcl_cloud_defs[FRCL_DEFS];

struct FRCLT_cloud {
    MTT_vector position;  // from the planet's centre, along the world's axes
    int32_t def;
};
extern FRCLT_cloud* frcl_shown_clouds;
extern int frcl_shown_cloud_count;

// ---- for the surface's machine
extern int frcl_face_cursor;  // the next face to get its clouds

void frcl_init();          // start-up: the pools
void frcl_clear_clouds();  // with each load
void frcl_create_cloud_defs();
void frcl_begin_clouds();   // of a cycle
void frcl_create_clouds();  // a slice
void frcl_swap_cloud_buffers();

// ---- drawing (fractal_cloud_render.cpp)
void frcl_init_drawing();                             // start-up
void frcl_clear_visible_clouds();                     // when others are shown
bool frcl_shows_clouds();                             // by the player's setting and the viewer's height
void frcl_render_clouds(bool secondary_view);         // and lightning
bool frcl_is_behind_clouds(const MTT_vector& place);  // between it and the camera
enum FRCLT_side : uint8_t { FRCL_EITHER_SIDE, FRCL_BEHIND, FRCL_IN_FRONT };  // of them, for the camera
inline bool frcl_is_on_side(const MTT_vector& place, FRCLT_side side) {
    return side == FRCL_EITHER_SIDE || frcl_is_behind_clouds(place) == (side == FRCL_BEHIND);
}
bool frcl_find_lightning_pos(MTT_vector& position);  // of any cloud, in sight if there are enough; false none
