// fractal_near.h: the near faces: the faces of the ground close to the camera, where grass and small plants
// grow.
//
// Building the ground takes many frames. Grass and small plants are placed separately, and more often: the
// near faces are collected, small plants and grass are placed on them over some frames, and then the new
// plants are shown in place of the old ones.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRNR_MAX_FACES = 1'200;

struct FRNRT_near_face {
    uint8_t type;           // kind of ground, as in FRT_face
    MTT_vector corners[3];  // relative to the planet's centre, along the planet's axes
    float heights[3];       // height values of the corners: about 0 to 1, the sea's level is 0.5
    uint32_t path;          // FRT_lineage::path of the face: decides which plants it has
};
extern FRNRT_near_face* frnr_near_faces;
extern int frnr_near_face_count;

void frnr_init();   // start-up: allocates memory for the near faces
void frnr_reset();  // when a planet is loaded: empties the list of near faces, and removes all grass
// Does one frame's work for grass and small plants near the camera. Call it after each step of the surface
// builder.
void frnr_near_faces_sd(const MTT_vector& viewer);
// Collects the faces near the camera in frnr_near_faces, all but cliffs, and returns 0. If the ground's faces
// are just being split, does nothing and returns 1.
int fr_det_near_faces_p1(const MTT_vector& viewer);
