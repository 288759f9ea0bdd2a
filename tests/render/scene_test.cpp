// The 3D scene: planets, stars and sun of Sol's system as they look on the screen.
#include <algorithm>
#include <cmath>

#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "scenes/galaxy.h"
#include "scenes/game.h"
#include "support/bodies.h"
#include "support/picture.h"
#include "support/states.h"

enum { VENUS = 2, EARTH = 3, JUPITER = 5, SATURN = 6, IO = 12 };  // body numbers in Sol's system
constexpr int WIDTH = 1'280, HEIGHT = 1'024;

struct scene : Picture {
    static void SetUpTestSuite() {
        open(WIDTH, HEIGHT);
        start_bodies();
        pl_create_coronas();
        sh_load_shaders();
        scene_enter_system(0);
        gl_create_distant_stars(gl_sol_index);
    }
    void SetUp() override {
        open(WIDTH, HEIGHT);
        in_set_screen_layout();
    }
    static void render() { rn_render_scene({0, WIDTH, 0, HEIGHT, float(in_focal_length), false}); }

    // Moves the world so that the body is at the origin, and looks at the body from the side of the sun.
    static void look_at(const PLT_planet& body, float distance) {
        scene_move_to_origin(body);
        MTT_vector to = pl_planets[0].object->position;
        mt_divide_vector(to, mt_vector_length(to));
        sc_camera_pos = {to.x * distance, to.y * distance, to.z * distance};
        mt_det_vector_angles({-to.x, -to.y, -to.z}, nullptr, sc_camera_angles[0], sc_camera_angles[1],
                             sc_camera_angles[2]);
    }
    // Looks at a body from the side that is turned away from the sun.
    static void look_at_night_side(const PLT_planet& body, float distance) {
        look_at(body, -distance);  // places the camera behind the body; the next call turns it to the body
        mt_det_vector_angles(mt_scale_vector(sc_camera_pos, -1), nullptr, sc_camera_angles[0],
                             sc_camera_angles[1], sc_camera_angles[2]);
    }
    // Looks at a body from the side, so that one half of it has night. `down` moves the camera below the
    // plane of the orbits (+y), or above it if negative.
    static void look_from_aside(const PLT_planet& body, float distance, float down) {
        look_at(body, distance);
        MTT_vector aside;
        mt_cross_product(mt_unit_vector(sc_camera_pos), {0, 1, 0}, aside);
        aside = mt_unit_vector(aside + MTT_vector{0, down, 0});
        sc_camera_pos = mt_scale_vector(aside, distance);
        mt_det_vector_angles(mt_scale_vector(aside, -1), nullptr, sc_camera_angles[0], sc_camera_angles[1],
                             sc_camera_angles[2]);
    }
};

TEST_F(scene, night_sides_are_blue_and_as_bright_as_the_setting_says) {
    look_at_night_side(pl_planets[EARTH], pl_planets[EARTH].radius * 4);
    // Draws the night side with this ambient light. Returns the sums of red (x), green (y) and blue (z).
    const auto draw = [](int32_t ambient) {
        op_user_options.ambient_level = ambient;
        render();
        MTT_vector sum = {};
        for (const uint32_t p :
             picture_part(WIDTH / 2 - 180, HEIGHT / 2 - 180, WIDTH / 2 + 180, HEIGHT / 2 + 180))
            sum = sum + MTT_vector{float(p >> 16 & 255), float(p >> 8 & 255), float(p & 255)};
        return sum;
    };
    const MTT_vector dark = draw(0), usual = draw(64), bright = draw(192);
    op_user_options.ambient_level = 64;
    EXPECT_GT(usual.z, 1.5f * usual.x);
    EXPECT_GT(usual.z, 30 * dark.z);
    EXPECT_GT(bright.z, 2 * usual.z);
}

// In very bright light, red, green and blue get too large for a pixel. If each were only cut off at 255, the
// planet would change its colour, most of all where day and night meet.
TEST_F(scene, a_planet_keeps_its_colour_in_the_brightest_ambient_light) {
    const PLT_planet& saturn = pl_planets[SATURN];  // is pale yellow
    look_from_aside(saturn, 2.5f * saturn.radius, 0);
    op_user_options.ambient_level = 255;
    render();
    op_user_options.ambient_level = 64;  // the usual setting, for the next test
    const std::vector<uint32_t> disc =
        picture_part(WIDTH / 2 - 250, HEIGHT / 2 - 250, WIDTH / 2 + 250, HEIGHT / 2 + 250);
    // Pale yellow has at least as much red as green, and at least as much green as blue.
    const auto has_other_colour = [](uint32_t p) {
        return (p >> 8 & 255) > (p >> 16 & 255) + 3 || (p & 255) > (p >> 8 & 255) + 3;
    };
    EXPECT_EQ(std::ranges::count_if(disc, has_other_colour), 0);
}

// Draws planets onto a blue sky, as they are seen from the ground of another planet by day.
TEST_F(scene, in_a_day_sky_bodies_are_pale_and_never_darker_than_the_sky) {
    constexpr uint32_t SKY = 0x4060c0;
    constexpr float RADII = 4;
    std::vector<uint32_t> seen;
    // Looks from below the plane of the orbits (1) or from above (-1).
    for (const auto& [number, down] : {std::pair(EARTH, 1), {SATURN, 1}, {SATURN, -1}}) {
        const PLT_planet& body = pl_planets[number];
        SCOPED_TRACE(testing::Message() << body.name << " from " << down);
        look_from_aside(body, RADII * body.radius, float(down));
        d3d_set_proj_transform();
        d3d_set_view_transform(sc_camera_pos, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
        d3d_clear_picture(SKY);
        d3d_enable_light(true);
        rnsl_set_planet_light();
        rnsl_render_planet(body, SKY);
        d3d_read_picture(seen);
        // Radius of the body in the picture.
        double disc = WIDTH / 2 / tan(d3d_half_fov_x) / sqrt(RADII * RADII - 1);
        if (body.ring) disc *= 1.1;  // so that the planet's rim isn't counted as a part of the ring
        int darker = 0;              // number of red, green and blue values that are below those of the sky
        // How much brighter than the sky the brightest pixels are, on the body and around it (the haze of its
        // air, or its ring).
        int on_body = 0, around = 0;
        for (int y = 0; y < HEIGHT; ++y)
            for (int x = 0; x < WIDTH; ++x) {
                const uint32_t p = seen[size_t(y) * WIDTH + size_t(x)];
                int& most = hypot(x - WIDTH / 2 + 0.5, y - HEIGHT / 2 + 0.5) < disc ? on_body : around;
                for (const int shift : {0, 8, 16}) {
                    const int more = int(p >> shift & 255) - int(SKY >> shift & 255);
                    darker += more < -1;
                    most = std::max(most, more);
                }
            }
        EXPECT_EQ(darker, 0);
        EXPECT_GT(around, 10);
        EXPECT_LT(around, body.ring ? on_body / 2 : 256);
    }
}

// Looks past the sun from four distances, so that its glow fills the picture. The brightness may change only
// a little from one column of pixels to the next.
TEST_F(scene, the_glow_of_a_near_sun_fades_smoothly) {
    const PLT_planet& sun = pl_planets[0];
    const double radius = sun.object->scale * sp_find_model(sun.object->model)->radius;
    std::vector<uint32_t> seen;
    for (const double radii : {1.1, 1.5, 2.5, 4.0}) {
        sc_camera_pos = mt_add_vector(sun.object->position, {1, 0, 0}, radii * radius);
        sc_camera_angles[0] = sc_camera_angles[2] = 0;
        sc_camera_angles[1] = 270'000 + 82'000;  // 82 degrees away from the sun's centre
        render();
        d3d_read_picture(seen);
        std::vector<double> columns(WIDTH);  // mean brightness of each column of the picture
        for (size_t i = 0; i < seen.size(); ++i) columns[i % WIDTH] += double(seen[i] >> 8 & 255) / HEIGHT;
        for (size_t x = 1; x < WIDTH; ++x)
            ASSERT_LT(fabs(columns[x] - columns[x - 1]), 5) << radii << " radii, column " << x;
    }
}

// Calls each drawing function, compares the drawing states before and after, and counts its draw calls.
TEST_F(scene, drawing_leaves_the_states_as_they_were) {
    const PLT_planet &sun = pl_planets[0], &earth = pl_planets[EARTH], &saturn = pl_planets[SATURN];
    ASSERT_TRUE(earth.atmos_object);
    ASSERT_TRUE(saturn.ring);
    static const struct {
        const char* name;
        void (*draw)();
        uint32_t draws;  // expected number of draw calls, 0: not checked
    } renderers[] = {
        {"nebula", rnsl_render_nebula, 1},
        {"stars", [] { rnsl_render_distant_stars(sc_camera_pos, 0xffffff); }, 2},
        {"sun", [] { rnsl_render_sun(pl_planets[0], sl_suns->colour); }, 3},
        {"planet with air", [] { rnsl_render_planet(pl_planets[EARTH]); }, 2},
        {"planet with a ring", [] { rnsl_render_planet(pl_planets[SATURN]); }, 2},
        {"whole scene", render, 0},
    };
    look_at(earth, earth.radius * 4);
    render();  // sets the camera
    // Values that no drawing function would set by chance.
    d3d_set_render_state(D3D_AMBIENT, 0x123456);
    d3d_set_render_state(D3D_SPECULAR, 1);
    for (const auto& renderer : renderers) {
        const D3DT_states before = d3d_states();
        const uint32_t draws = d3d_counts.draws;
        renderer.draw();
        EXPECT_TRUE(states_are_as_before(before)) << renderer.name;
        if (renderer.draws == 0) continue;
        EXPECT_EQ(d3d_counts.draws - draws, renderer.draws) << renderer.name;
    }
    EXPECT_EQ(mt_det_distance(rn_sun_position, sun.object->position), 0)
        << "the scene's light comes from the sun";
}

// A body must look the same whether another body stands behind it or not, from near and far.
TEST_F(scene, bodies_behind_another_body_do_not_shine_through) {
    const struct { int front, back; } pairs[] = {{IO, JUPITER}, {EARTH, 0}, {SATURN, 0}};  // 0: the sun
    std::vector<uint32_t> together, alone;
    for (const auto& pair : pairs)
        for (const float radii : {4.0f, 40.0f, 400.0f}) {
            SCOPED_TRACE(testing::Message() << pair.front << " from " << radii << " radii");
            PLT_planet &front = pl_planets[pair.front], &back = pl_planets[pair.back];
            const float distance = front.outer_radius * radii;
            look_at(front, distance);
            // Moves `back` directly behind `front`, as seen from the camera.
            const MTT_vector place = back.object->position;
            const float behind = -(front.outer_radius + back.outer_radius) * 1.1f / distance;
            back.object->position = {sc_camera_pos.x * behind, sc_camera_pos.y * behind,
                                     sc_camera_pos.z * behind};
            render();
            d3d_read_picture(together);
            back.object->in_use = 0;
            RNT_poly_object* const hidden = back.object;
            back.object = nullptr;
            render();
            d3d_read_picture(alone);
            back.object = hidden;
            hidden->in_use = 1;
            back.object->position = place;
            // Radius of `front` in the picture, without its soft rim.
            const float disc = front.radius / distance * float(in_focal_length) - 1.5f;
            int seen = 0;
            for (int y = 0; y < HEIGHT; ++y)
                for (int x = 0; x < WIDTH; ++x) {
                    if (hypot(x - WIDTH / 2 + 0.5, y - HEIGHT / 2 + 0.5) > disc) continue;
                    const size_t i = size_t(y) * WIDTH + size_t(x);
                    ASSERT_EQ(together[i], alone[i]) << x << ' ' << y;
                    ++seen;
                }
            EXPECT_TRUE(seen > 0 || disc < 0.7f) << "only a very small disc may cover no pixel's middle";
        }
}

// Returns the mean brightness of a part of the picture, from 0 to 255.
static double det_brightness(int left, int top, int right, int bottom) {
    const std::vector<uint32_t> part = picture_part(left, top, right, bottom);
    double sum = 0;
    for (const uint32_t p : part) sum += double((p >> 16 & 255) + (p >> 8 & 255) + (p & 255)) / 3;
    return sum / double(part.size());
}

TEST_F(scene, earth_has_clouds_and_the_sun_a_glow) {
    PLT_planet& earth = pl_planets[EARTH];
    const PLT_atmosphere own = earth.atmos;
    look_at(earth, 2.5f * earth.radius);
    // Returns the mean brightness of the middle of Earth.
    const auto det_disc = [] {
        render();
        return det_brightness(WIDTH / 2 - 200, HEIGHT / 2 - 200, WIDTH / 2 + 200, HEIGHT / 2 + 200);
    };
    const double white = det_disc();
    std::fill_n(earth.atmos.cloud_colour, 3, 0.0f);
    const double black = det_disc();
    earth.atmos = own;
    EXPECT_GT(white, black + 20);

    // Moves the sun to the origin and looks at it from 6 radii away. Measures the light 1.5 radii beside its
    // centre.
    const PLT_planet& sun = pl_planets[0];
    scene_move_to_origin(sun);
    sc_camera_pos = {0, 0, -6 * sun.radius};
    std::fill_n(sc_camera_angles, 3, 0);
    render();
    const int beside = WIDTH / 2 + int(1.5 * in_focal_length / 6);
    EXPECT_GT(det_brightness(beside, HEIGHT / 2 - 5, beside + 10, HEIGHT / 2 + 5), 65);
}

TEST_F(scene, brighter_stars_look_brighter) {
    sc_camera_pos = {0, -3e9f, 0};  // far above the planets' orbits
    double light[2] = {};           // of the three bright stars, and of the others
    for (const int rank : {0, 1, 2, 80, 81, 82}) {
        int32_t roll;
        mt_det_vector_angles(gl_bright_stars[rank].point, nullptr, sc_camera_angles[0], sc_camera_angles[1],
                             roll);
        sc_camera_angles[2] = 0;
        render();
        light[rank >= 80] += det_brightness(WIDTH / 2 - 4, HEIGHT / 2 - 4, WIDTH / 2 + 4, HEIGHT / 2 + 4);
    }
    EXPECT_GT(light[0], 2 * light[1]);
}

TEST_F(scene, clouds_of_a_pure_blue_are_drawn_paler) {
    PLT_planet& venus = pl_planets[VENUS];
    const PLT_atmosphere own = venus.atmos;
    std::fill_n(venus.atmos.cloud_colour, 2, 0.0f);  // no red and green
    look_at(venus, 2.5f * venus.radius);
    render();
    venus.atmos = own;
    const std::vector<uint32_t> disc =
        picture_part(WIDTH / 2 - 200, HEIGHT / 2 - 200, WIDTH / 2 + 200, HEIGHT / 2 + 200);
    EXPECT_EQ(std::ranges::count_if(disc, [](uint32_t p) { return (p & 255) > 2 * (p >> 16 & 255); }), 0);
}

// From space, neither mountains nor the edges of the model may be visible at the rim of a body.
TEST_F(scene, planets_are_round) {
    std::vector<uint32_t> seen, sky;
    for (const int number : {IO, JUPITER}) {
        SCOPED_TRACE(pl_planets[number].name);
        PLT_planet& body = pl_planets[number];
        constexpr float RADII = 2.5f;
        look_at(body, body.radius * RADII);
        render();
        d3d_read_picture(seen);
        RNT_poly_object* const hidden = body.object;
        body.object = nullptr;
        render();
        d3d_read_picture(sky);
        body.object = hidden;
        // A sphere that is seen from RADII radii away has this radius in the picture.
        const double disc = in_focal_length / sqrt(RADII * RADII - 1);
        for (int y = 0; y < HEIGHT; ++y)
            for (int x = 0; x < WIDTH; ++x) {
                const double away = hypot(x - WIDTH / 2 + 0.5, y - HEIGHT / 2 + 0.5);
                if (fabs(away - disc) < 1) continue;  // a pixel on the rim may show the planet or the sky
                const size_t i = size_t(y) * WIDTH + size_t(x);
                ASSERT_EQ(seen[i] != sky[i], away < disc) << x << ' ' << y;
            }
    }
}

// Flies over Jupiter at several heights and places, and compares the visible part with a mathematical sphere.
TEST_F(scene, a_gas_giant_has_a_round_horizon_at_every_height) {
    constexpr int STEP = 5;  // compares only every fifth pixel
    // Removes the bodies that could cover Jupiter.
    std::vector<RNT_poly_object*> removed;
    for (int i = JUPITER + 1; i < pl_planet_count; ++i)
        removed.push_back(std::exchange(pl_planets[i].object, nullptr));
    PLT_planet& jupiter = pl_planets[JUPITER];
    look_at(jupiter, 2 * jupiter.radius);
    const MTT_vector to_sun = mt_unit_vector(sc_camera_pos);
    std::vector<uint32_t> seen, sky;
    for (const float height : {-50.0f, 15.0f, 400.0f, 2'500.0f, 15'000.0f, 60'000.0f, 250'000.0f})
        for (int place = 0; place < 8; ++place) {
            SCOPED_TRACE(testing::Message() << height << " above its clouds, place " << place);
            MTT_vector up = to_sun, ahead = {0, 0, 1};
            mt_rotate_point(up, 9'000 * place, 5'000 * place, 0);
            const double distance = double(jupiter.radius) + height;
            sc_camera_pos = mt_scale_vector(up, float(distance));
            // Turns `ahead` in another direction each time, and makes it horizontal.
            mt_rotate_point(ahead, 0, 47'000 * place, 0);
            ahead = mt_unit_vector(mt_add_vector(ahead, up, -mt_dot_product(ahead, up)));
            // Angle between straight down and the horizon. It is a quarter turn if the camera is in Jupiter's
            // clouds.
            const double to_horizon = asin(std::min(jupiter.radius / distance, 1.0));
            // `ahead` is level now. Turns it down, to a point 0.1 radians below the horizon.
            ahead = mt_add_vector(ahead, up, -tan(M_PI / 2 - to_horizon + 0.1));
            mt_det_vector_angles(ahead, nullptr, sc_camera_angles[0], sc_camera_angles[1],
                                 sc_camera_angles[2]);
            render();
            d3d_read_picture(seen);
            const MTT_vector middle = mt_unit_vector(rn_det_view_place({}));  // direction to Jupiter's centre
            RNT_poly_object* const hidden = std::exchange(jupiter.object, nullptr);
            render();
            d3d_read_picture(sky);
            jupiter.object = hidden;
            int wrong = 0;  // pixels
            for (int y = 0; y < HEIGHT; y += STEP)
                for (int x = 0; x < WIDTH; x += STEP) {
                    const double ray[] = {x + 0.5 - WIDTH / 2, y + 0.5 - HEIGHT / 2, double(in_focal_length)};
                    const double cosine = (ray[0] * middle.x + ray[1] * middle.y + ray[2] * middle.z) /
                                          std::hypot(ray[0], ray[1], ray[2]);
                    // Angle between the pixel and the horizon, above 0 if the pixel lies on the planet.
                    const double inside = to_horizon - acos(cosine);
                    const size_t i = size_t(y) * WIDTH + size_t(x);
                    wrong += fabs(inside) > 2.0 / in_focal_length && (seen[i] != sky[i]) != (inside > 0);
                }
            EXPECT_EQ(wrong, 0);
        }
    for (int i = JUPITER + 1; i < pl_planet_count; ++i)
        pl_planets[i].object = removed[size_t(i - JUPITER - 1)];
}
