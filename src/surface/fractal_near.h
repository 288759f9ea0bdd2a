// fractal_near.h: the faces of the ground close to the camera, over which grass and small plants grow.
//
// A small cycle of its own collects them, lets both be made a slice at a time, and shows them at once.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRNR_MAX_FACES = 1'200;

struct FRNRT_near_face {
    uint8_t type;           // as in FRT_face
    MTT_vector corners[3];  // in the mesh's frame
    float heights[3];       // their height values
    uint32_t path;          // of its lineage
};
extern FRNRT_near_face* frnr_near_faces;
extern int frnr_near_face_count;

void frnr_init();                                   // start-up: the pool
void frnr_reset();                                  // with each load: no faces, and the cycle begins anew
void frnr_near_faces_sd(const MTT_vector& viewer);  // one step, after each of the surface's
// Collects them from the active mesh. 0; 1 while that isn't whole, and nothing is done.
int fr_det_near_faces_p1(const MTT_vector& viewer);
