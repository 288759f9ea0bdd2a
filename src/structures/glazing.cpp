#include "structures/glazing.h"

#include "device/picture/bmp_list.h"
#include "mesh/topology.h"
#include "mesh/vertices.h"

void sd_paint_as_glass(SDT_work_poly& work) {
    constexpr SDT_texel_rect CLEAR_GLASS = {0, 0, 18, 18};
    sd_set_face_tex_rect(work.face_count, work.faces, BM_GLASS_SLOT, CLEAR_GLASS);
}

void sd_paint_as_frame(SDT_work_poly& work) {
    constexpr SDT_texel_rect PLAIN_METAL = {251, 63, 253, 79};
    sd_set_face_tex_rect(work.face_count, work.faces, BM_METAL_SLOT, PLAIN_METAL);
}

void sd_cut_frame(SDT_work_poly& work, float inset) {
    constexpr uint8_t ONE_SIDED = 0;
    sd_inset_faces(work, inset, ONE_SIDED);
    sd_paint_as_frame(work);
}
