// What callers see of the picture: conventions, order of 2D and 3D, states.
#include "support/picture.h"

#include "device/bmp.h"
#include "device/shader_lib.h"

struct picture : Picture {};

static void draw_wall(float x0, float y0, float x1, float y1, float z) {  // seen from the origin
    const D3DT_vertex corners[4] = {{x0, y0, z, 0, 0, -1, 0, 0},
                                    {x0, y1, z, 0, 0, -1, 0, 1},
                                    {x1, y1, z, 0, 0, -1, 1, 1},
                                    {x1, y0, z, 0, 0, -1, 1, 0}};
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, corners, 4);
}

TEST_F(picture, shows_3d_and_2d) {
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_LIGHTING, 0);
    draw_wall(-1, -1, 0, 0, 10);
    EXPECT_TRUE(picture_pixel_is(630, 502, 0xffffff));
    EXPECT_TRUE(picture_pixel_is(650, 502, 0));
    EXPECT_TRUE(picture_pixel_is(630, 522, 0));
    const D3DT_rect box = {600, 490, 640, 510};
    uint32_t* pixels = d3d_lock_surface(&box);
    pixels[500 * d3d_back_buffer_pitch + 630] = 0x102030;
    EXPECT_EQ(picture_pixel(630, 500), 0x102030u);
    d3d_flip_back_buffer();
    EXPECT_EQ(picture_pixel(630, 500), 0x102030u);
}

TEST_F(picture, loads_the_start_up_files) {
    sh_load_shaders();
    bm_load_bmp_files();
    EXPECT_EQ(bm_textures[53].width, 256);
}
