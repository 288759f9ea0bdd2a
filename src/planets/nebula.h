// nebula.h: the clouds of gas that surround a star system, the same at every visit.
//
// There are two. The bright one is a sphere with a painted texture. The dim one, patches of a smaller sphere,
// is not drawn; but its random numbers come before the choice of that texture, so they decide every sky.
#pragma once
#include <cstdint>

#include "device/picture/painted_slots.h"
#include "mesh/sys_design.h"

extern uint16_t nb_dnebula_poly_def, nb_bnebula_poly_def;  // Poly Table rows, INT_NO_MODEL none
constexpr int NB_TEXTURE = BM_NEBULA;                      // of the bright one, a slot in bm_textures

void nb_generate_nebulae();  // of the current system, after the last ones were deleted
void nb_delete_nebulae();

// ---- the dim one; nb_create_dim_mesh sets all of these
extern uint32_t nb_colour;  // 0xRRGGBB
extern int32_t nb_size;     // 1 to 15,000: how broad its belt around the equator is
struct NBT_blob {
    int32_t y_angle, z_angle;  // turn the x axis onto it
};
constexpr int NB_MAX_BLOBS = 16;
extern NBT_blob nb_blobs[NB_MAX_BLOBS];
extern int nb_blob_count;

SDT_work_poly& nb_create_dim_mesh(int32_t hip);  // of that star, in pl_temp_planet_mesh
int nb_choose_template();  // straight after that: the one that the system file names, else one at random
