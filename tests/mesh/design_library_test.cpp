#include "mesh/design_library.h"

#include <gtest/gtest.h>

#include "device/picture/bmp.h"
#include "device/picture/d3d_lib.h"
#include "frame/init_designs.h"
#include "mesh/vertices.h"

TEST(design_library, engine_flames_point_backwards_forwards_and_up) {
    d3d_no_window = true;
    mt_init_tables();
    in_create_poly_defs();
    sd_init_design_library();
    // A flame is 7 long and 2 wide. There are two flames for each direction. +z is ahead, and -y is up.
    const struct {
        float min_y, min_z, max_z;
    } directions[3] = {{-1, -7, 0},   // backwards
                       {-1, 0, 7},    // forwards
                       {-7, -1, 1}};  // up
    for (int i = 0; i < 6; ++i) {
        const INT_d3d_poly_def* flame = sp_find_model(sd_thrust_ids[i]);
        ASSERT_TRUE(flame) << i;
        for (int k = 0; k < i; ++k) EXPECT_NE(flame, sp_find_model(sd_thrust_ids[k])) << "a model of its own";
        const SDT_box box = sd_det_poly_def_bounds(*flame);
        EXPECT_NEAR(box.min_y, directions[i / 2].min_y, 0.01) << i;
        EXPECT_NEAR(box.min_z, directions[i / 2].min_z, 0.05) << i;
        EXPECT_NEAR(box.max_z, directions[i / 2].max_z, 0.05) << i;
        EXPECT_STREQ(bm_textures[flame->texture].path, "textures/ship_part.bmp");
        EXPECT_STREQ(flame->name, "THRUST");
    }
}
