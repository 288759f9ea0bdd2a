// Draws with the game's shader files and checks the colours.
#include "device/picture/shader_lib.h"

#include <cstdio>
#include <cstring>

#include "support/picture.h"

struct shaders : Picture {};

// Covers the whole picture with texture 0, multiplied by this colour. At a distance of 10, the camera sees no
// farther than 10 units to each side.
static void draw_whole_picture(uint32_t colour) {
    const struct {
        float x, y, z;
        uint32_t colour;
        float u, v;
    } corners[4] = {{-10, -10, 10, colour, 0, 0},
                    {-10, 10, 10, colour, 0, 1},
                    {10, 10, 10, colour, 1, 1},
                    {10, -10, 10, colour, 1, 0}};
    constexpr uint32_t ONE_TEXTURE = 0x100;
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_POSITION | D3D_DIFFUSE | ONE_TEXTURE, corners, 4);
}

TEST_F(shaders, pixels_of_the_key_colour_stay_empty_and_others_are_blended) {
    sh_load_shaders();
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_LIGHTING, 0);
    // The left half of the texture is a hole (black is the key colour), the right half is orange and half
    // transparent.
    const uint32_t pixels[2] = {0xff000000, 0x80ff8000};
    D3DT_texture* texture = d3d_create_texture(2, 1, 0);
    d3d_fill_texture(texture, pixels);
    d3d_set_texture(0, texture);
    d3d_set_texture(1, texture);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
    d3d_set_sampler_state(1, D3D_FILTER, D3D_FILTER_POINT);

    d3d_clear_picture(0x0000ff);
    d3d_set_pixel_shader(sh_shader(SH_COLOUR_KEY_PS));
    draw_whole_picture(0xff80ffff);
    EXPECT_EQ(picture_pixel(500, 500), 0x0000ffu);
    EXPECT_TRUE(picture_pixel_is(800, 500, 0x808000));

    // Leaves and grass have holes where the texture is fully transparent.
    const uint32_t leaf[2] = {0x00000000, 0xffff8000};
    d3d_fill_texture(texture, leaf);
    for (const SHT_shader leaves : {SH_CUT_OUT_PS, SH_GRASS_PS}) {
        d3d_clear_picture(0x0000ff);
        d3d_set_pixel_shader(sh_shader(leaves));
        draw_whole_picture(0xff80ffff);
        EXPECT_EQ(picture_pixel(500, 500), 0x0000ffu) << leaves;
        EXPECT_TRUE(picture_pixel_is(800, 500, 0x808000)) << leaves;
    }

    d3d_clear_picture(0x0000ff);
    d3d_fill_texture(texture, pixels);
    d3d_set_pixel_shader(sh_shader(SH_ALPHA_BLEND_PS));
    d3d_set_render_state(D3D_BLEND, 1);
    d3d_set_render_state(D3D_SOURCE_BLEND, D3D_BLEND_SOURCE_ALPHA);
    d3d_set_render_state(D3D_DESTINATION_BLEND, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    draw_whole_picture(0x80ffffff);
    EXPECT_TRUE(picture_pixel_is(800, 500, 0x4020bf))
        << "vertex and texture are both half transparent: a quarter of the colour remains";

    d3d_release_texture(texture);
    sh_release_shaders();
}

// A hull can have vertices without a normal. They are lit as if they faced the right, the bottom and the
// distance equally. The light stands there, too.
TEST_F(shaders, a_hull_without_normals_is_lit_evenly) {
    sh_load_shaders();
    d3d_set_proj_transform();
    d3d_set_vertex_shader(sh_shader(SH_HULL_VS));
    d3d_set_material({.diffuse = {0.5f, 0.5f, 0.5f, 1},
                      .ambient = {0, 0, 0, 1},
                      .specular = {},
                      .emissive = {},
                      .power = 0});
    d3d_set_light(d3d_make_point_light({1e6f, 1e6f, 1e6f}, 1, 0));
    d3d_enable_light(true);
    const struct {
        float x, y, z, normal_x, normal_y, normal_z;
    } corners[4] = {
        {-10, -10, 10, 0, 0, 0}, {-10, 10, 10, 0, 0, 0}, {10, 10, 10, 0, 0, 0}, {10, -10, 10, 0, 0, 0}};
    d3d_clear_picture(0x0000ff);
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_POSITION | D3D_NORMAL, corners, 4);
    EXPECT_TRUE(picture_pixel_is(640, 512, 0x7f7f7f)) << std::hex << picture_pixel(640, 512);
    sh_release_shaders();
}
