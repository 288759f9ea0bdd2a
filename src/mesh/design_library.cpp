#include "mesh/design_library.h"

#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"

uint16_t sd_thrust_ids[6];

static void add_flame(SDT_cyl_comp& flame, int32_t profile, float width, float length) {
    constexpr int MIDDLE = 1;
    flame.type = profile;
    for (float* sizes : {flame.width, flame.height, flame.depth}) sizes[MIDDLE] = width;
    flame.length = length;
    sd_create_distorted_cylinder(sd_part_poly_def, flame);
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
}

// Each model is a long, wide flame with a short, thin flame inside it. sd_thrust_ids gets two copies of each,
// but ships use only one.
void sd_create_thrust_objects() {
    enum { OUTER = 160, INNER = 161 };  // profiles of the two flames
    sd_load_profile(OUTER);
    sd_load_profile(INNER);
    SDT_cyl_comp flame;
    flame.segments = 10;
    flame.texture = in_load_poly_texture("ship_part.bmp");
    flame.distortion = SD_WIDTH;
    flame.suppress_top = flame.suppress_bottom = 1;  // ignore the ends' own sizes, scale them like the middle
    flame.wrap_texture = 0;

    int model = 0;  // index in sd_thrust_ids
    for (int32_t x_angle : {0, 180'000, 90'000}) {
        flame.x_angle = x_angle;
        sd_empty_work_poly(sd_work_poly, "THRUST");
        constexpr float INNER_WIDTH = 0.33333f, INNER_LENGTH = 3, OUTER_WIDTH = 1, OUTER_LENGTH = 7;
        add_flame(flame, INNER, INNER_WIDTH, INNER_LENGTH);
        add_flame(flame, OUTER, OUTER_WIDTH, OUTER_LENGTH);
        sdpg_prepare_d3d_poly(sd_work_poly);
        for (int copy = 0; copy < 2; ++copy) {
            sd_thrust_ids[model] = INT_NO_MODEL;
            sd_create_d3d_structure(sd_thrust_ids[model++], sd_work_poly);
        }
    }
}
