// nebula.h: the nebulae, clouds of gas that surround a star system. They are the same on every visit.
//
// A system has two nebulae. The bright nebula is a sphere with a painted texture. The dim nebula, made of
// patches of a smaller sphere, is built but not drawn. Building it uses up random numbers, and the random
// number after them chooses the texture of the bright nebula. So without the dim nebula, every sky would look
// different.
#pragma once
#include <cstdint>

#include "device/picture/painted_slots.h"
#include "mesh/sys_design.h"

// Rows of the dim and the bright nebula in the Poly Table, INT_NO_MODEL for none.
extern uint16_t nb_dnebula_poly_def, nb_bnebula_poly_def;
constexpr int NB_TEXTURE = BM_NEBULA;  // texture slot of the bright nebula

void nb_generate_nebulae();  // builds both nebulae of the current system; delete the old ones before
void nb_delete_nebulae();

// ---- the dim nebula. nb_create_dim_mesh sets the variables below.
extern uint32_t nb_colour;     // 0xRRGGBB
extern int32_t nb_size;        // how wide the belt of gas around the nebula's equator is: 1 (least) to 15,000
struct NBT_blob {              // a round patch of gas
    int32_t y_angle, z_angle;  // direction of the patch's middle: the x axis, turned by these angles
};
constexpr int NB_MAX_BLOBS = 16;
extern NBT_blob nb_blobs[NB_MAX_BLOBS];
extern int nb_blob_count;

// Builds the dim nebula of the star with this Hipparcos number as a working model, in pl_temp_planet_mesh.
SDT_work_poly& nb_create_dim_mesh(int32_t hip);
// Returns the index of the texture template for the bright nebula: the template that the system file names,
// or a random one. Call this function directly after nb_create_dim_mesh: the next random number is then the
// same on every visit.
int nb_choose_template();
