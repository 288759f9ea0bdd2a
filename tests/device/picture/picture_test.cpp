// The drawing functions of d3d_lib.h. Most tests use a picture of 200 x 100 pixels and a camera at the origin
// that looks along +z: points with x / z = 1 are at the right edge, those with y / z = -0.5 at the top.
#include "support/picture.h"

#include <gmock/gmock.h>

#include <array>
#include <cmath>

#include "base/options.h"
#include "base/system.h"
#include "device/picture/bmp.h"
#include "device/picture/env_mapping.h"
#include "device/picture/snap.h"

struct picture : Picture {
    void SetUp() override {
        mt_init_tables();
        open(200, 100);
        d3d_half_fov_x = atan(1.0);
        d3d_half_fov_y = atan(0.5);
        d3d_set_proj_transform();
        d3d_set_render_state(D3D_LIGHTING, 0);
    }
};

namespace {
struct Coloured {  // a vertex with a colour of its own
    float x, y, z;
    uint32_t colour;
};
}  // namespace
constexpr uint32_t COLOURED = D3D_POSITION | D3D_DIFFUSE;  // the format of Coloured vertices

// Draws a wall at distance z that faces the camera, with its texture upright. At z = 10, the wall from (-10,
// -5) to (10, 5) fills the picture. A row of `corners` holds position, normal and texture coordinates.
static void draw_wall(float left, float top, float right, float bottom, float z) {
    const D3DT_vertex corners[4] = {{left, top, z, 0, 0, -1, 0, 0},
                                    {left, bottom, z, 0, 0, -1, 0, 1},
                                    {right, bottom, z, 0, 0, -1, 1, 1},
                                    {right, top, z, 0, 0, -1, 1, 0}};
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, corners, 4);
}

static void draw_coloured_wall(uint32_t colour, float left, float top, float right, float bottom, float z) {
    const Coloured corners[4] = {{left, top, z, colour},
                                 {left, bottom, z, colour},
                                 {right, bottom, z, colour},
                                 {right, top, z, colour}};
    d3d_draw_primitive(D3D_TRIANGLE_FAN, COLOURED, corners, 4);
}

// Draws a wall that covers the whole picture of 200 x 100 pixels: with the current texture, or in a colour.
static void cover_picture() {
    draw_wall(-10, -5, 10, 5, 10);
}
static void cover_picture(uint32_t colour) {
    draw_coloured_wall(colour, -10, -5, 10, 5, 10);
}
static uint32_t middle_pixel() {
    return picture_pixel(100, 50);
}

static D3DT_texture* make_texture(int width, int height, const uint32_t* pixels, int usage = 0) {
    D3DT_texture* texture = d3d_create_texture(width, height, usage);
    EXPECT_EQ(d3d_fill_texture(texture, pixels), 0);
    return texture;
}

// A texture of 2 x 2 pixels: red and green in the top row, blue and white below.
static const uint32_t RED_GREEN_BLUE_WHITE[4] = {0xffff0000, 0xff00ff00, 0xff0000ff, 0xffffffff};

// ---- positions

// The picture has 200 x 100 pixels. Its upper left quarter shows a wall, on which a texture of four pixels is
// stretched.
TEST_F(picture, axes_and_texture_origin) {
    D3DT_texture* texture = make_texture(2, 2, RED_GREEN_BLUE_WHITE);
    d3d_set_texture(0, texture);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
    draw_wall(-10, -5, 0, 0, 10);  // from the upper left corner to the middle of the picture
    EXPECT_EQ(picture_pixel(10, 10), 0xff0000u) << "left and up are -x and -y, row 0 of a texture is its top";
    EXPECT_EQ(picture_pixel(90, 10), 0x00ff00u);
    EXPECT_EQ(picture_pixel(10, 40), 0x0000ffu);
    EXPECT_EQ(picture_pixel(99, 49), 0xffffffu) << "a pixel is covered if its centre is";
    EXPECT_EQ(picture_pixel(100, 49), 0u);
    EXPECT_EQ(picture_pixel(99, 50), 0u);
    d3d_release_texture(texture);
    draw_wall(-10, -5, 0, 0, 10);
    EXPECT_EQ(picture_pixel(90, 10), 0xffffffu) << "a released texture is no longer used";
}

// If the game draws into a texture, OpenGL stores the bottom row first. The game's other textures begin with
// the top row.
TEST_F(picture, a_texture_that_was_drawn_into_is_not_upside_down) {
    D3DT_texture *four = make_texture(2, 2, RED_GREEN_BLUE_WHITE),
                 *target = d3d_create_texture(64, 64, D3D_TEXTURE_TARGET);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
    d3d_set_texture(0, four);
    d3d_set_target(target);
    d3d_set_view_port({0, 0, 64, 64});
    d3d_clear_picture(0);
    cover_picture();
    d3d_set_target(nullptr);
    d3d_set_view_port({0, 0, 200, 100});
    EXPECT_EQ(picture_pixel(10, 10), 0u) << "nothing was drawn into the picture itself";
    d3d_set_texture(0, target);
    cover_picture();
    EXPECT_EQ(picture_pixel(10, 10), 0xff0000u);
    EXPECT_EQ(picture_pixel(10, 90), 0x0000ffu);
    d3d_release_texture(four);
    d3d_release_texture(target);
}

TEST_F(picture, the_nearer_wall_hides_the_other_at_any_distance) {
    for (const float z : {0.2f, 1e3f, 1e6f, 4e9f}) {
        d3d_clear_picture(0);
        // The blue wall is farther away by a hundred-thousandth, but drawn later.
        draw_coloured_wall(0xffff0000, -2 * z, -z, 2 * z, z, z);
        draw_coloured_wall(0xff0000ff, -3 * z, -2 * z, 3 * z, 2 * z, 1.00001f * z);
        EXPECT_EQ(middle_pixel(), 0xff0000u) << z;
    }
    // Flat ground, 2 below the camera, which reaches from behind the camera to the horizon.
    d3d_clear_picture(0);
    const float far = 1e6;
    const uint32_t green = 0xff00ff00;
    const Coloured ground[4] = {
        {-far, 2, far, green}, {-far, 2, -far, green}, {far, 2, -far, green}, {far, 2, far, green}};
    d3d_draw_primitive(D3D_TRIANGLE_FAN, COLOURED, ground, 4);
    // A blue post that stands half in the ground. It would reach from row 60 of the picture to row 80, but
    // the ground hides its lower half, from row 70 on.
    draw_coloured_wall(0xff0000ff, -1, 1, 1, 3, 10);
    EXPECT_EQ(picture_pixel(100, 65), 0x0000ffu) << "the upper half of the post";
    EXPECT_EQ(picture_pixel(100, 75), green & 0xffffff) << "the ground in front of its lower half";
    EXPECT_EQ(picture_pixel(100, 99), green & 0xffffff) << "the ground continues below the camera";
    d3d_clear_picture(0);
    draw_wall(-10, -10, 10, 10, 0.09f);
    EXPECT_EQ(middle_pixel(), 0u) << "nothing nearer than 0.1 is drawn";
}

// Unless a test changes it, D3D_CULL hides the faces whose corners are in clockwise order on the screen.
TEST_F(picture, the_order_of_the_corners_decides_which_faces_are_culled) {
    cover_picture();  // draws a wall with its corners in counter-clockwise order
    EXPECT_EQ(middle_pixel(), 0xffffffu);
    d3d_clear_picture(0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_COUNTER_CLOCKWISE);
    cover_picture();
    EXPECT_EQ(middle_pixel(), 0u);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    cover_picture();
    EXPECT_EQ(middle_pixel(), 0xffffffu);
}

TEST_F(picture, clearing_fills_the_view_port_whatever_the_drawing_states) {
    cover_picture(0xffff0000);  // draws a red wall over the whole picture
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    d3d_set_view_port({20, 10, 50, 30});  // x, y, width, height
    d3d_clear_picture(0x0000ff);
    EXPECT_EQ(picture_pixel(20, 10), 0x0000ffu);
    EXPECT_EQ(picture_pixel(69, 39), 0x0000ffu);
    EXPECT_EQ(picture_pixel(19, 10), 0xff0000u);
    EXPECT_EQ(picture_pixel(20, 40), 0xff0000u);
    // Draws a green wall behind the red one. It must be visible, as clearing has also removed the red wall's
    // depths.
    draw_coloured_wall(0xff00ff00, -200, -200, 200, 200, 100);
    EXPECT_EQ(picture_pixel(30, 20), 0x00ff00u);
    d3d_flip_back_buffer();
    EXPECT_EQ(picture_pixel(30, 20), 0x00ff00u) << "the picture stays after it has been shown";
}

// The game computes positions on the screen with mt_rotate_point and mt_unrotate_point. A point must be drawn
// exactly where these functions put it.
TEST_F(picture, points_are_drawn_where_the_vector_functions_put_them) {
    const MTT_vector camera = {700, -300, 12'000}, place = {720, -290, 12'060};
    const int32_t camera_angles[3] = {20'000, 15'000, 200'000}, object_angles[3] = {300'000, 77'000, 5'000};
    const float scale = 3;
    D3DT_matrix world, view;
    d3d_create_world_matrix(place, scale, object_angles[0], object_angles[1], object_angles[2], world);
    d3d_create_view_matrix(camera, camera_angles[0], camera_angles[1], camera_angles[2], view);
    const D3DT_matrix both = world * view;
    const MTT_vector corner = {1, -2, 4};
    // Computes with the vector functions where the camera sees this corner of the object, and compares the
    // result with that of the matrices.
    MTT_vector seen = {scale * corner.x, scale * corner.y, scale * corner.z};
    mt_rotate_point(seen, object_angles[0], object_angles[1], object_angles[2]);
    seen = seen + place - camera;
    mt_unrotate_point(seen, camera_angles[0], camera_angles[1], camera_angles[2]);
    const float wanted[3] = {seen.x, seen.y, seen.z};
    for (int j = 0; j < 3; ++j)
        EXPECT_NEAR(
            corner.x * both.m[0][j] + corner.y * both.m[1][j] + corner.z * both.m[2][j] + both.m[3][j],
            wanted[j], 0.01);

    // Draws the corner as a point. The middle of the picture is at (100, 50), the focal length 100 pixels.
    ASSERT_GT(seen.z, 1);
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_view_transform(camera, camera_angles[0], camera_angles[1], camera_angles[2]);
    const Coloured point = {corner.x, corner.y, corner.z, 0xff00ff00};
    d3d_draw_primitive(D3D_POINTS, COLOURED, &point, 1);
    EXPECT_EQ(picture_pixel(int(100 + 100 * seen.x / seen.z), int(50 + 100 * seen.y / seen.z)), 0x00ff00u);
}

// The camera and the wall are both 10 million units from the origin, where neighbouring floats are 1 apart.
TEST_F(picture, near_objects_do_not_shake_far_from_the_origin) {
    const MTT_vector camera = {1e7f, -1e7f, 1e7f}, place = camera;
    D3DT_matrix world;
    d3d_create_world_matrix(place, 1, 0, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    for (int32_t angle = 0; angle < 20'000; angle += 1'111) {
        d3d_clear_picture(0);
        d3d_set_view_transform(camera, 0, angle, 0);
        // Where the camera sees the wall's left edge, which was straight ahead before the camera turned. The
        // middle of the picture is in column 100, and the focal length is 100 pixels.
        MTT_vector edge = {0, 0, 10};
        mt_unrotate_point(edge, 0, angle, 0);
        draw_wall(0, -5, 10, 5, 10);
        const int x = int(lround(100 + 100 * edge.x / edge.z));
        EXPECT_EQ(picture_pixel(x - 2, 50), 0u) << angle;
        EXPECT_EQ(picture_pixel(x + 1, 50), 0xffffffu) << angle;
    }
}

// ---- colours, textures and fog

TEST_F(picture, colours_come_from_vertex_material_and_light) {
    cover_picture(0xff102030);
    EXPECT_EQ(middle_pixel(), 0x102030u);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x808080);
    d3d_set_material({.diffuse = {0.5f, 0.5f, 0.5f, 1},
                      .ambient = {0.2f, 0.2f, 0.2f, 1},
                      .specular = {0.3f, 0.3f, 0.3f, 1},
                      .emissive = {},
                      .power = 0});
    D3DT_light light = {};
    light.type = D3D_DIRECTIONAL_LIGHT;
    for (float& c : light.diffuse) c = 1;
    for (float& c : light.specular) c = 1;
    light.direction = {0, 0.8f, 0.6f};  // a wall that faces the camera gets 0.6 of this light
    d3d_set_light(light);
    cover_picture();
    EXPECT_TRUE(picture_near(middle_pixel(), 0x1a1a1a)) << "only the ambient light while light 0 is off";
    d3d_enable_light(true);
    cover_picture();
    EXPECT_TRUE(picture_near(middle_pixel(), 0x666666))
        << "0.2 x 0.5 by the ambient light, and 0.5 x 0.6 by light 0";

    // A point light at the camera, which has half of its strength at the distance of the walls. Each wall is
    // drawn a little nearer than the wall before, which would hide it otherwise.
    light.type = D3D_POINT_LIGHT;
    light.position = {0, 0, 0};
    light.range = 1e19f;
    light.attenuation[1] = 0.2f;
    d3d_set_light(light);
    d3d_set_render_state(D3D_AMBIENT, 0);
    draw_wall(-0.1f, -0.1f, 0.1f, 0.1f, 9.99f);
    EXPECT_TRUE(picture_near(middle_pixel(), 0x404040));

    const uint32_t black = 0xff000000;
    D3DT_texture* texture = make_texture(1, 1, &black);
    d3d_set_texture(0, texture);
    d3d_set_render_state(D3D_SPECULAR, 1);
    draw_wall(-0.1f, -0.1f, 0.1f, 0.1f, 9.98f);
    EXPECT_TRUE(picture_near(middle_pixel(), 0x262626)) << "highlights are added after the texture";
    d3d_set_render_state(D3D_SPECULAR, 0);
    d3d_set_texture(0, nullptr);

    // The colour is to come from the vertices. As they have none, the wall still gets that of the material.
    d3d_set_render_state(D3D_DIFFUSE_SOURCE, 1);
    draw_wall(-0.1f, -0.1f, 0.1f, 0.1f, 9.97f);
    EXPECT_TRUE(picture_near(middle_pixel(), 0x404040));
    d3d_release_texture(texture);
}

TEST_F(picture, distant_fine_stripes_are_drawn_in_their_mean_colour) {
    for (const int edge : {64, 65}) {  // the texture's width; an odd width can't be halved exactly
        std::vector<uint32_t> stripes;
        for (int i = 0; i < edge * edge; ++i) stripes.push_back(i % edge % 2 ? 0xffff2000 : 0xff0120ff);
        D3DT_texture* texture = make_texture(edge, edge, stripes.data(), D3D_TEXTURE_MIPMAPS);
        d3d_set_texture(0, texture);
        draw_wall(-1, -1, 1, 1, 25);  // 8 pixels wide, so each pixel shows several stripes
        for (int x = 97; x < 103; ++x) EXPECT_TRUE(picture_pixel_is(x, 50, 0x802080)) << edge;
        d3d_release_texture(texture);
    }
}

TEST_F(picture, the_second_texture_is_multiplied_with_the_first) {
    const uint32_t halves[2] = {0xff808080, 0xffffffff};  // the second texture: grey and white
    D3DT_texture *four = make_texture(2, 2, RED_GREEN_BLUE_WHITE), *two = make_texture(2, 1, halves);
    for (int i = 0; i < 2; ++i) d3d_set_sampler_state(i, D3D_FILTER, D3D_FILTER_POINT);
    d3d_set_texture(0, four);
    d3d_set_texture(1, two);
    // A wall that fills the picture. (u0, v0) are the coordinates in the first texture, (u1, v1) those in the
    // second. The second texture is turned by 90 degrees: its grey pixel covers the upper half of the wall,
    // its white pixel the lower half.
    const struct {
        float x, y, z, normal[3];
        uint32_t colour;
        float u0, v0, u1, v1;
    } wall[4] = {{-10, -5, 10, {0, 0, -1}, 0xffffffff, 0, 0, 0, 0},
                 {-10, 5, 10, {0, 0, -1}, 0xffffffff, 0, 1, 1, 0},
                 {10, 5, 10, {0, 0, -1}, 0xffffffff, 1, 1, 1, 0},
                 {10, -5, 10, {0, 0, -1}, 0xffffffff, 1, 0, 0, 0}};
    static_assert(sizeof wall[0] == 44);  // bytes of a vertex in D3D_GROUND_FORMAT
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_GROUND_FORMAT, wall, 4);
    EXPECT_EQ(picture_pixel(10, 10), 0xff0000u) << "at first, only the first texture is drawn";
    d3d_set_stage_state(1, D3D_COLOUR_OPERATION, D3D_OP_MODULATE);
    d3d_set_stage_state(1, D3D_COORDINATES, 1);
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_GROUND_FORMAT, wall, 4);
    EXPECT_TRUE(picture_pixel_is(10, 10, 0x800000));
    EXPECT_TRUE(picture_pixel_is(190, 10, 0x008000));
    EXPECT_TRUE(picture_pixel_is(10, 90, 0x0000ff));
    d3d_release_texture(four);
    d3d_release_texture(two);
}

// Blue fog gets thicker from the distance `start` to the distance `end`, and hides everything beyond.
static void set_fog(float start, float end) {
    d3d_set_render_state(D3D_FOG, 1);
    d3d_set_render_state(D3D_FOG_COLOUR, 0x0000ff);
    d3d_set_render_state(D3D_FOG_START, d3d_float_bits(start));
    d3d_set_render_state(D3D_FOG_END, d3d_float_bits(end));
}

TEST_F(picture, fog_depends_on_the_distance_ahead) {
    set_fog(5, 25);
    cover_picture();  // with a white wall, 10 ahead
    EXPECT_TRUE(picture_near(middle_pixel(), 0xbfbfff)) << "a quarter of the way from 5 to 25";
}

// Draws flat ground, 2 below the camera, as one triangle that reaches to the horizon in row 50. Each pixel
// must get the fog of its own distance, not one that is mixed from the distances of the corners.
TEST_F(picture, fog_is_right_within_a_long_triangle) {
    set_fog(5, 25);
    const D3DT_vertex ground[3] = {{-9'000, 2, 9'000, 0, -1, 0, 0, 0},
                                   {0, 2, -9'000, 0, -1, 0, 0, 0},
                                   {9'000, 2, 9'000, 0, -1, 0, 0, 0}};
    d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, ground, 3);
    EXPECT_TRUE(picture_near(picture_pixel(100, 95), 0xffffff)) << "the near ground, 4.4 ahead";
    EXPECT_TRUE(picture_near(picture_pixel(100, 52), 0x0000ff)) << "just below the horizon, 80 ahead";
}

TEST_F(picture, there_is_no_fog_if_it_starts_and_ends_at_the_same_distance) {
    set_fog(3e38f, 3e38f);
    draw_wall(-10, -5, 10, 5, 1);
    EXPECT_EQ(middle_pixel(), 0xffffffu);
}

// Vertices can be blended between two world matrices. Here the first matrix leaves a white square at the left
// edge of the picture, and the second moves it 40 pixels to the right. With a weight of 0.25, a quarter of
// the first matrix and three quarters of the second, the square must move by 30 pixels.
TEST_F(picture, the_weight_of_a_vertex_is_the_share_of_the_first_world_matrix) {
    D3DT_matrix right;
    d3d_create_world_matrix({4, 0, 0}, 1, 0, 0, 0, right);  // 4 units are 40 pixels
    d3d_set_transform(D3D_WORLD1, right);
    d3d_set_render_state(D3D_BLEND_WORLDS, 1);
    struct {
        float x, y, z, weight, nx, ny, nz;
        uint32_t colour;
        float u, v;
    } square[4];
    static_assert(sizeof square == 4 * 40);
    const float x[4] = {-10, -10, 0, 0}, y[4] = {-5, 5, 5, -5};
    for (int i = 0; i < 4; ++i) square[i] = {x[i], y[i], 10, 0.25f, 0, 0, -1, ~0u, 0, 0};
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_WATER_FORMAT, square, 4);
    EXPECT_EQ(picture_pixel(29, 50), 0u);
    EXPECT_EQ(picture_pixel(30, 50), 0xffffffu);
    EXPECT_EQ(picture_pixel(129, 50), 0xffffffu);
    EXPECT_EQ(picture_pixel(130, 50), 0u);
}

TEST_F(picture, buffers_draw_like_arrays_and_keep_a_copy_that_can_be_changed) {
    D3DT_buffer* vertices = d3d_create_vertex_buffer(400, D3D_MODEL_FORMAT);
    D3DT_buffer* indices = d3d_create_index_buffer(100);
    const D3DT_vertex corners[4] = {{-10, -5, 10, 0, 0, -1, 0, 0},
                                    {-10, 5, 10, 0, 0, -1, 0, 0},
                                    {10, 5, 10, 0, 0, -1, 0, 0},
                                    {10, -5, 10, 0, 0, -1, 0, 0}};
    const uint16_t two[7] = {9, 0, 1, 2, 0, 2, 3};  // two triangles, which begin at index 1
    EXPECT_EQ(d3d_copy_vert_to_vb(vertices, 4, corners), 0);
    EXPECT_EQ(d3d_copy_index_to_ib(indices, 7, two), 0);
    EXPECT_EQ(d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 1, 6), 0);
    EXPECT_EQ(picture_pixel(10, 90), 0xffffffu);
    EXPECT_EQ(picture_pixel(190, 10), 0xffffffu);

    d3d_release_buffer(indices);
    // OpenGL may give the new buffer the number of the old one. The old triangles must not be drawn, though.
    indices = d3d_create_index_buffer(100);
    const uint16_t one[3] = {0, 1, 2};  // only the lower left of the two triangles
    EXPECT_EQ(d3d_copy_index_to_ib(indices, 3, one), 0);
    d3d_clear_picture(0);
    EXPECT_EQ(d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 0, 3), 0);
    EXPECT_EQ(picture_pixel(10, 90), 0xffffffu);
    EXPECT_EQ(picture_pixel(190, 10), 0u);

    D3DT_vertex* copy = static_cast<D3DT_vertex*>(d3d_lock_buffer(vertices));
    EXPECT_EQ(copy[2].x, 10);
    copy[2].x = copy[3].x = 0;
    EXPECT_EQ(d3d_unlock_buffer(vertices, sizeof corners), 0);
    d3d_clear_picture(0);
    EXPECT_EQ(d3d_draw_primitive_vb(D3D_TRIANGLE_FAN, vertices, 0, 4), 0);
    EXPECT_EQ(picture_pixel(10, 90), 0xffffffu);
    EXPECT_EQ(picture_pixel(190, 10), 0u);

    EXPECT_EQ(d3d_copy_vert_to_vb(vertices, 13, corners), 1) << "too many vertices for the buffer";
    EXPECT_EQ(d3d_draw_primitive_vb(D3D_TRIANGLE_FAN, vertices, 2, 4), 1) << "past the end of the buffer";
    d3d_release_buffer(vertices);
    d3d_release_buffer(indices);
}

// Six marks of different colours stand around a ship. For each mark, the test places a mirror at the ship,
// and turns the mirror so that the camera must see this mark in it.
TEST_F(picture, reflections_show_the_surroundings) {
    static const MTT_vector ship = {500, -20, 7'000};
    static const Coloured marks[] = {{9, 2, -4, 0xff0000},  {-9, 3, 5, 0x00ff00}, {3, 9, 4, 0x0000ff},
                                     {-2, -9, 6, 0xffff00}, {5, -3, 9, 0x00ffff}, {-4, 6, -9, 0xff00ff}};
    // Draws the coloured marks as they are seen from the ship. em_render_cube_map calls this for each of six
    // directions, to get what the ship reflects.
    const auto draw_marks = [](const MTT_vector& centre, int32_t x_angle, int32_t y_angle) {
        d3d_clear_picture(0);
        d3d_set_view_transform(centre, x_angle, y_angle, 0);
        d3d_set_proj_transform();
        d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
        for (const Coloured& m : marks) {  // a small double pyramid, which is visible from every side
            const float x = ship.x + m.x, y = ship.y + m.y, z = ship.z + m.z, r = 0.5f;
            const Coloured ring[6] = {{x, y - r, z, m.colour}, {x + r, y, z, m.colour},
                                      {x, y, z + r, m.colour}, {x - r, y, z, m.colour},
                                      {x, y, z - r, m.colour}, {x + r, y, z, m.colour}};
            d3d_draw_primitive(D3D_TRIANGLE_FAN, COLOURED, ring, 6);
        }
    };
    op_video_options.cube_map = 1;
    em_create_env_map();
    em_render_cube_map(ship, draw_marks);
    d3d_set_render_state(D3D_REFLECTION, 255);
    d3d_set_proj_transform();
    for (const Coloured& m : marks) {
        // Places a mirror at the ship, and turns it so that the camera sees the coloured mark `m` in it: its
        // normal must be halfway between the directions to the camera and to the mark.
        const MTT_vector camera = {ship.x + 3, ship.y - 1, ship.z - 8};
        MTT_vector to_camera = {3, -1, -8}, to_mark = {m.x, m.y, m.z};
        mt_divide_vector(to_camera, mt_vector_length(to_camera));
        mt_divide_vector(to_mark, mt_vector_length(to_mark));
        MTT_vector n = to_camera + to_mark;
        const D3DT_vertex mirror[3] = {{ship.x - 1, ship.y + 1, ship.z, n.x, n.y, n.z, 0, 0},
                                       {ship.x + 1, ship.y + 1, ship.z, n.x, n.y, n.z, 0, 0},
                                       {ship.x, ship.y - 1, ship.z, n.x, n.y, n.z, 0, 0}};
        int32_t x, y, z;
        const MTT_vector ahead = {-to_camera.x, -to_camera.y, -to_camera.z};
        mt_det_vector_angles(ahead, nullptr, x, y, z);
        d3d_clear_picture(0);
        d3d_set_view_transform(camera, x, y, z);
        d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, mirror, 3);
        EXPECT_EQ(middle_pixel(), m.colour);
    }
    em_release_env_map();
    op_video_options.cube_map = 0;
    // Without the setting for reflections, a triangle must show its own colour, white.
    d3d_clear_picture(0);
    const D3DT_vertex plain[3] = {{ship.x - 9, ship.y + 9, ship.z, 0, 0, 1, 0, 0},
                                  {ship.x + 9, ship.y + 9, ship.z, 0, 0, 1, 0, 0},
                                  {ship.x, ship.y - 9, ship.z, 0, 0, 1, 0, 0}};
    d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, plain, 3);
    EXPECT_EQ(middle_pixel(), 0xffffffu) << "nothing is reflected";
}

// ---- 2D and 3D together

// Draws a lit, textured wall, a darkened box over it, a 3D view inside the box, and a sprite on top.
TEST_F(picture, shows_2d_and_3d_in_the_order_of_drawing) {
    open(320, 200);
    d3d_set_proj_transform();
    D3DT_texture* texture = make_texture(2, 2, RED_GREEN_BLUE_WHITE);
    d3d_set_texture(0, texture);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
    d3d_enable_light(true);
    D3DT_light light = d3d_states().light;
    light.direction = {0, 0.8f, 0.6f};
    d3d_set_light(light);
    draw_wall(-10, -10, 10, 10, 10);
    d3d_set_texture(0, nullptr);

    const D3DT_rect box = {20, 20, 200, 150};
    uint32_t* pixels = d3d_lock_surface(&box);
    for (int y = box.top; y < box.bottom; ++y)
        for (int x = box.left; x < box.right; ++x)
            pixels[y * d3d_back_buffer_pitch + x] = 0x80000000;  // half transparent black

    d3d_set_view_port({40, 40, 80, 60});
    d3d_clear_picture(0x203040);
    draw_wall(-1, -1, 1, 1, 10);

    const D3DT_rect sprite = {70, 60, 90, 80};
    pixels = d3d_lock_surface(&sprite);
    pixels[70 * d3d_back_buffer_pitch + 80] = 0xff8020;  // a single pixel

    const struct {
        int x, y;
        uint32_t rgb;
        const char* what;
    } wanted[] = {{5, 5, 0x990000, "the lit wall"},          {300, 5, 0x009900, "its other colour"},
                  {25, 25, 0x4d0000, "the darkened box"},    {45, 45, 0x203040, "the view in the box"},
                  {79, 70, 0x999999, "what the view shows"}, {80, 70, 0xff8020, "the sprite on it"}};
    for (const auto& w : wanted) EXPECT_TRUE(picture_pixel_is(w.x, w.y, w.rgb)) << w.what;

    // A screenshot must have the same pixels as the screen. Its file gets the next free number: the files 0
    // and 2 exist already, so the screenshots become 1 and 3.
    std::vector<uint32_t> shown;
    d3d_read_picture(shown);
    ASSERT_TRUE(sy_make_folder("picture_test") && sy_enter_folder("picture_test") && sy_make_folder("snaps"));
    fclose(fopen("snaps/screen0.bmp", "w"));
    fclose(fopen("snaps/screen2.bmp", "w"));
    for (const char* path : {"snaps/screen1.bmp", "snaps/screen3.bmp"}) {
        ASSERT_EQ(sn_screen_snapshot(), 0);
        BMT_texture shot = {};
        bm_read_bmp_file(path, BM_KEEP_PIXELS, BM_NO_TEXTURE, shot);
        ASSERT_EQ(shot.width, 320);
        ASSERT_EQ(shot.height, 200);
        EXPECT_TRUE(std::equal(shown.begin(), shown.end(), shot.pixels));
        free(shot.pixels);
        remove(path);
    }
    ASSERT_TRUE(sy_enter_folder(".."));
    d3d_release_texture(texture);
}

// The lower right quarter of the picture is blue, the rest is black.
TEST_F(picture, the_thumbnail_of_a_saved_game_is_read_back) {
    // A thumbnail is 256 pixels wide, and at most 256 high.
    for (const auto& [width, height, thumbnail_height] :
         {std::array{1280, 1024, 204}, std::array{300, 400, 256}}) {
        open(width, height);
        d3d_set_view_port({width / 2, height / 2, width, height});
        d3d_clear_picture(0x4080c0);
        std::vector<uint8_t> bytes(SN_THUMBNAIL_SIZE);
        sn_create_save_thumbnail(bytes.data());
        BMT_texture image = {};
        ASSERT_EQ(sn_read_save_thumbnail(bytes.data(), image), 0);
        EXPECT_EQ(image.width, 256);
        EXPECT_EQ(image.height, thumbnail_height);
        EXPECT_EQ(image.pixels[0], 0u);
        EXPECT_EQ(image.pixels[256 * thumbnail_height - 1], 0x4080c0u);
        free(image.pixels);
    }
    const std::vector<uint8_t> no_thumbnail(SN_THUMBNAIL_SIZE);
    BMT_texture image = {};
    EXPECT_EQ(sn_read_save_thumbnail(no_thumbnail.data(), image), 1);
}

// ---- calls of OpenGL

// Sets the same states and draws a hundred times. Only a state that really changes may reach OpenGL.
TEST_F(picture, a_state_that_is_set_again_costs_nothing) {
    D3DT_texture* texture = make_texture(2, 2, RED_GREEN_BLUE_WHITE);
    const auto set_all_and_draw = [&] {
        d3d_set_render_state(D3D_LIGHTING, 1);
        d3d_set_render_state(D3D_AMBIENT, 0x505050);
        d3d_set_render_state(D3D_BLEND, 1);
        d3d_set_render_state(D3D_SOURCE_BLEND, D3D_BLEND_SOURCE_ALPHA);
        d3d_set_render_state(D3D_DESTINATION_BLEND, D3D_BLEND_INVERSE_SOURCE_ALPHA);
        d3d_set_render_state(D3D_NO_STATE, 77);  // must do nothing
        d3d_set_texture(0, texture);
        d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
        d3d_set_material({{1, 1, 1, 1}, {1, 1, 1, 1}, {0.8f, 0.8f, 0.8f, 0.8f}, {}, 50});
        d3d_set_view_transform({1, 2, 3}, 1'000, 2'000, 3'000);
        d3d_set_proj_transform();
        d3d_enable_light(true);
        cover_picture();
    };
    set_all_and_draw();
    const D3DT_counts before = d3d_counts;
    for (int i = 0; i < 100; ++i) set_all_and_draw();
    EXPECT_EQ(d3d_counts.draws, before.draws + 100);
    EXPECT_EQ(d3d_counts.state_changes, before.state_changes);
    d3d_set_render_state(D3D_AMBIENT, 0x606060);
    cover_picture();
    EXPECT_EQ(d3d_counts.state_changes, before.state_changes + 1);
    d3d_release_texture(texture);
}

TEST_F(picture, an_unknown_state_is_refused) {
    EXPECT_EQ(d3d_set_render_state(D3D_NO_STATE, 1), 0);
    EXPECT_EQ(d3d_set_render_state(5'000, 1), 1);
}

// ---- screen modes

// Changes the size of the picture, and between a window and the full screen. Each time, the pixel in the
// lower right corner must still be drawn.
TEST_F(picture, the_screen_mode_can_be_changed) {
    D3DT_texture* texture = make_texture(2, 2, RED_GREEN_BLUE_WHITE);
    for (const bool windowed : {true, false, true})
        for (const auto& [width, height] : {std::pair{1920, 1080}, std::pair{800, 600}}) {
            ASSERT_EQ(d3d_change_mode({width, height, 32}, windowed), 0);
            EXPECT_EQ(d3d_screen_width, width);
            EXPECT_EQ(d3d_back_buffer_pitch, width);
            EXPECT_EQ(picture_pixel(width - 1, height - 1), 0u);
            d3d_set_proj_transform();
            d3d_set_texture(0, texture);
            d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_POINT);
            d3d_set_render_state(D3D_LIGHTING, 0);
            draw_wall(-10, -10, 10, 10, 10);
            EXPECT_EQ(picture_pixel(width - 1, height - 1), 0xffffffu);
            d3d_lock_surface(nullptr)[width * height - 1] = 0x123456;
            d3d_flip_back_buffer();
            EXPECT_EQ(picture_pixel(width - 1, height - 1), 0x123456u);
        }
    d3d_release_texture(texture);
}

// Closes the window, and draws the same wall in a new one. The wall's vertices have no colour, so it is
// white.
TEST_F(picture, vertices_without_a_colour_are_white_in_every_window) {
    for (int window = 0; window < 2; ++window) {
        cover_picture();
        EXPECT_EQ(middle_pixel(), 0xffffffu) << window;
        d3d_close();
        SetUp();
    }
}

TEST_F(picture, every_desktop_has_a_mode_that_fills_it) {
    const struct {
        int width, height;
        const char* last;  // end of the list: the largest modes
    } cases[] = {{1920, 1080, "1600x900 1680x1050 1920x1080"},
                 {1536, 864, "1280x800 1366x768 1536x864"},
                 {3000, 2000, "2560x1440 2560x1600 3000x2000"},
                 {640, 480, "640x480"}};
    for (const auto& c : cases) {
        std::string list;
        for (const D3DT_mode& m : d3d_det_modes(c.width, c.height))
            list += " " + std::to_string(m.width) + "x" + std::to_string(m.height);
        EXPECT_THAT(list, testing::EndsWith(c.last));
        EXPECT_EQ(list.find("1500x1000") != std::string::npos, c.width == 3'000)
            << "large desktops also get a mode of half their size";
    }
}

// The picture is enlarged by a whole number if it then fills at least 80 % of the window's height, because
// its pixels stay sharp. Otherwise it is enlarged smoothly, as much as possible.
TEST_F(picture, the_picture_keeps_its_proportions_in_any_window) {
    const struct {
        int width, height, window_width, window_height;
        D3DT_rect place;  // where the picture must be in the window
    } cases[] = {
        {1280, 1024, 1280, 1024, {0, 0, 1280, 1024}},     // the window is as large as the picture
        {1280, 800, 2560, 1600, {0, 0, 2560, 1600}},      // twice as large
        {1280, 800, 2880, 1800, {160, 100, 2720, 1700}},  // enlarged 2 times: fills 89 % of the height
        {1280, 1024, 1920, 1080, {320, 28, 1600, 1052}},  // not enlarged: fills 95 % of the height
        {1024, 768, 1920, 1080, {240, 0, 1680, 1080}},    // enlarged 1.4 times, from 71 % of the height
        {1280, 720, 1920, 1200, {0, 60, 1920, 1140}},     // enlarged 1.5 times, to the window's full width
        {1280, 800, 640, 480, {0, 40, 640, 440}},         // the window is smaller than the picture
    };
    for (const auto& c : cases) {
        open(c.width, c.height);
        const D3DT_rect r = d3d_fit_picture(c.window_width, c.window_height);
        EXPECT_TRUE(r.left == c.place.left && r.top == c.place.top && r.right == c.place.right &&
                    r.bottom == c.place.bottom)
            << c.width << " x " << c.height << " in " << c.window_width << " x " << c.window_height << ": "
            << r.left << ' ' << r.top << ' ' << r.right << ' ' << r.bottom;
    }
    int x, y;
    open(800, 600);  // the window has the same size as the picture
    d3d_window_to_picture(799, 3, x, y);
    EXPECT_EQ(x, 799);
    EXPECT_EQ(y, 3);
    d3d_window_to_picture(-5, 900, x, y);
    EXPECT_EQ(x, 0);
    EXPECT_EQ(y, 599);
}
