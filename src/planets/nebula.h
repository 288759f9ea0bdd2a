// nebula.h: the clouds of gas that surround a star system, a sphere with a painted texture. The same at every
// visit.
#pragma once
#include <cstdint>

extern uint16_t nb_bnebula_poly_def;  // Poly Table row, INT_NO_MODEL none
constexpr int NB_TEXTURE = 121;       // slot in bm_textures

void nb_generate_nebulae();  // of the current system, after the last one was deleted
void nb_delete_nebulae();
// The template that a star's system gets when its file names none.
int nb_choose_template(int32_t hip);
