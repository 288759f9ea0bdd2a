// Drawing single objects: how they are blended with the picture, their textures, sprites, and the pool from
// which the game takes its objects.
#include "render/render.h"

#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "mesh/convert.h"
#include "support/picture.h"
#include "support/solid.h"
#include "support/states.h"

constexpr int BLACK_GREEN = 5;  // a texture slot: left half black, right half green

// Each test has a cube on a blue background. The side towards the camera is black on its left and green on
// its right.
struct render : Picture {
    uint16_t cube = INT_NO_MODEL;

    static void SetUpTestSuite() {
        mt_init_tables();
        in_create_poly_defs();
        rn_init();
    }
    void SetUp() override {
        Picture::SetUp();
        if (!sh_shader(SH_GLOW_PS)) sh_load_shaders();
        bm_create_image(bm_textures[BLACK_GREEN], 2, 1, BM_NO_PIXELS, 0);
        const uint32_t pixels[2] = {0xff000000, 0xff00ff00};
        bm_copy_text_image_to_surface(pixels, bm_textures[BLACK_GREEN]);
        make_cube(sd_work_poly);
        // The side towards the camera shows the whole texture.
        const SDT_texel texels[4] = {{0, 0}, {0, 255}, {255, 255}, {255, 0}};
        std::copy(texels, texels + 4, sd_work_poly.faces[0].texels);
        sd_prepare_d3d_structure(cube, sd_work_poly);
        d3d_set_proj_transform();
        d3d_set_render_state(D3D_AMBIENT, 0xffffff);
        d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
        d3d_clear_picture(0x0000ff);
    }
    void TearDown() override { sp_release_model(cube); }
    // Returns an object that has the cube as its model and is 4 units ahead of the camera.
    RNT_poly_object place_cube(RNT_mode mode) {
        RNT_poly_object object;
        object.position = {0, 0, 4};
        object.model = cube;
        object.mode = mode;
        object.texture = BLACK_GREEN;
        return object;
    }
};
// Two points of the picture, both in the row MIDDLE: at LEFT the black half of the cube's near side is
// visible, at RIGHT the green half.
constexpr int LEFT = 500, RIGHT = 780, MIDDLE = 512;

TEST_F(render, each_mode_blends_the_object_with_the_picture_in_its_own_way) {
    const struct {
        RNT_mode mode;
        int32_t lights_on;  // 1: the black part of the texture is a lit window
        // Expected colours at the points LEFT, where the texture is black, and RIGHT, where it is green. The
        // picture behind the object is blue.
        uint32_t left, right;
    } cases[] = {
        {RN_OPAQUE, 0, 0, 0x00ff00},
        {RN_ALPHA, 0, 0x00007f, 0x00807f},          // the material's alpha is one half
        {RN_ALPHA_PERCENT, 0, 0x0000bf, 0x0040bf},  // alpha_percent is 25
        {RN_KEEP, 0, 0x0000ff, 0x00ffff},           // keeps the caller's blending, which adds both colours
        {RN_SELF_LIT, 0, 0, 0x00ff00},
        {RN_SELF_LIT, 1, 0xffffb2, 0x00ff00},  // a warm white
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "mode " << c.mode << ", lights " << c.lights_on);
        d3d_clear_picture(0x0000ff);
        rn_lights_on = c.lights_on;
        rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
        d3d_set_material({{1, 1, 1, 0.5f}, {1, 1, 1, 1}, {}, {}, 50});
        RNT_poly_object object = place_cube(c.mode);
        object.alpha_percent = 25;
        const D3DT_states before = d3d_states();
        rn_render_poly(object);
        EXPECT_TRUE(picture_pixel_is(LEFT, MIDDLE, c.left)) << std::hex << picture_pixel(LEFT, MIDDLE);
        EXPECT_TRUE(picture_pixel_is(RIGHT, MIDDLE, c.right)) << std::hex << picture_pixel(RIGHT, MIDDLE);
        EXPECT_TRUE(states_are_as_before(before));
    }
    rn_lights_on = 0;
}

// A wall with lit windows moves slowly far away, where several windows share a pixel. Its brightness must be
// the mean of wall and windows, and may change only a little from frame to frame.
TEST_F(render, distant_windows_do_not_flicker_and_keep_their_brightness) {
    constexpr int WALL = BLACK_GREEN + 1, EDGE = 256;
    constexpr uint32_t GREY = 0x30, LAMP = 0xff;  // brightness of the wall and of a lit window, up to 255
    std::vector<uint32_t> pixels(EDGE * EDGE, 0xff303030);
    for (int y = 0; y < EDGE; ++y)
        for (int x = 0; x < EDGE; ++x)
            if (x % 8 < 3 && y % 8 < 3)
                pixels[size_t(y * EDGE + x)] = 0xff000000;  // black marks a lit window
    bm_create_image(bm_textures[WALL], EDGE, EDGE, BM_NO_PIXELS, D3D_TEXTURE_MIPMAPS);
    bm_copy_text_image_to_surface(pixels.data(), bm_textures[WALL]);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    rn_lights_on = 1;

    constexpr int FRAMES = 20;
    // Means of all pixels and frames: the brightness, and how much it changes from frame to frame.
    double light = 0, change = 0;
    std::vector<uint32_t> last;
    for (int i = 0; i < FRAMES; ++i) {
        RNT_poly_object wall = place_cube(RN_SELF_LIT);
        wall.texture = WALL;
        wall.position = {0.02f * float(i), 0, 80};
        d3d_clear_picture(0);
        rn_render_poly(wall);
        const std::vector<uint32_t> now = picture_part(630, 502, 650, 522);
        for (size_t k = 0; k < now.size(); ++k) {
            light += double(now[k] >> 16) / double(now.size()) / FRAMES;
            if (i > 0)
                change += abs(int(now[k] >> 16) - int(last[k] >> 16)) / double(now.size()) / (FRAMES - 1);
        }
        last = now;
    }
    rn_lights_on = 0;
    // Windows cover 3 x 3 of every 8 x 8 pixels of the texture.
    EXPECT_NEAR(light, GREY + (LAMP - GREY) * 9 / 64.0, 8);
    EXPECT_LT(change, 33);
}

TEST_F(render, only_two_sided_objects_can_be_seen_from_inside) {
    for (const RNT_mode mode : {RN_OPAQUE, RN_TWO_SIDED}) {
        d3d_clear_picture(0x0000ff);
        RNT_poly_object object = place_cube(mode);
        object.position = {};  // around the camera
        object.no_texture = 1;
        rn_render_poly(object);
        EXPECT_EQ(picture_pixel(LEFT, MIDDLE), mode == RN_OPAQUE ? 0x0000ffu : 0xffffffu);
    }
}

TEST_F(render, with_a_key_colour_black_parts_are_transparent) {
    const D3DT_states before = d3d_states();
    rn_render_poly_colour_key(place_cube(RN_KEEP));
    EXPECT_TRUE(states_are_as_before(before));
    EXPECT_EQ(picture_pixel(LEFT, MIDDLE), 0x0000ffu);
    EXPECT_EQ(picture_pixel(RIGHT, MIDDLE), 0x00ff00u);
}

// Models normally have buffers on the graphics card.
TEST_F(render, a_model_without_buffers_is_drawn_from_memory) {
    INT_d3d_poly_def& model = *sp_find_model(cube);
    ASSERT_EQ(model.own_buffers, 1);
    model.own_buffers = 0;
    rn_render_poly(place_cube(RN_OPAQUE));
    EXPECT_EQ(picture_pixel(RIGHT, MIDDLE), 0x00ff00u);
}

// A sprite is a flat picture. Adds a sprite 10 units ahead of a turned camera, 4 units wide and 2 high. Its
// left half is black and its right half green, on a blue background.
TEST_F(render, sprites_face_the_camera) {
    const MTT_vector camera = {3, -2, 7};
    const int32_t x = 30'000, y = 200'000;  // the camera and the sprite are turned by the same angles
    MTT_vector ahead = {0, 0, 10};
    mt_rotate_point(ahead, x, y, 0);
    d3d_set_view_transform(camera, x, y, 0);
    d3d_set_texture(0, bm_textures[BLACK_GREEN].texture);
    rn_add_sprite_vertices(4, 2, camera + ahead, x, y, 0);
    const uint32_t draws = d3d_counts.draws;
    rn_render_sprites();
    rn_render_sprites();  // draws nothing: the list is empty now
    EXPECT_EQ(d3d_counts.draws, draws + 1);
    const int focal_length = int(640 / tan(d3d_half_fov_x)), half_width = focal_length * 2 / 10;  // pixels
    EXPECT_EQ(picture_pixel(640 - half_width + 3, MIDDLE), 0u);
    EXPECT_EQ(picture_pixel(640 - half_width - 3, MIDDLE), 0x0000ffu);
    EXPECT_EQ(picture_pixel(640 + half_width - 3, MIDDLE), 0x00ff00u);
    EXPECT_EQ(picture_pixel(640 + half_width + 3, MIDDLE), 0x0000ffu);
}

// rn_take_polygon returns a free object of the pool in_polygons, or null.
TEST_F(render, a_full_pool_has_no_object_until_one_is_freed) {
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) ASSERT_TRUE(rn_take_polygon());
    EXPECT_FALSE(rn_take_polygon());
    RNT_poly_object& freed = in_polygons[700];  // any object of the pool
    freed.scale = 5;
    freed.in_use = 0;
    EXPECT_EQ(rn_take_polygon(), &freed);
    EXPECT_EQ(freed.scale, 1) << "the record is reset";
    rn_clear_pools();
    EXPECT_TRUE(rn_take_polygon());
    rn_clear_pools();
}
