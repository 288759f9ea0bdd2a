// How the surface of a planet looks: ground, water, grass, sky, clouds, fog and lightning.
#include "surface/drawing/fractal_render.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/clock.h"
#include "base/options.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/projection.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/patience.h"
#include "scenes/stage.h"
#include "ships/roles/hw_ship_salvage.h"
#include "support/ground.h"
#include "support/picture.h"
#include "support/states.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal.h"
#include "surface/fractal_grass.h"
#include "surface/fractal_query.h"
#include "surface/fractal_sites.h"
#include "surface/fractal_wave.h"
#include "surface/weather/fractal_cloud.h"
#include "surface/weather/fractal_lightning.h"
#include "weapons/guns/shots.h"
#include "weapons/particles.h"
#include "weapons/trails.h"
#include "world/world.h"

// These tests look at pictures of 128 x 96 pixels.
struct fractal_render : Over_earth {
    static void SetUpTestSuite() {
        scene_start_game(128, 96);
        d3d_check_calls = true;
    }
    static std::vector<uint32_t> draw() {
        scene_draw_world();
        return picture_part(0, 0, 128, 96);
    }
};

// Returns the mean difference between two pictures in red, green and blue, from 0 to 255.
static double det_difference(const uint32_t* a, const uint32_t* b, size_t count) {
    double sum = 0;
    for (size_t i = 0; i < count; ++i)
        for (const int shift : {0, 8, 16}) sum += abs(int(a[i] >> shift & 255) - int(b[i] >> shift & 255));
    return sum / double(3 * count);
}

// From each frame to the next, the picture may change only a little more than it does in the frames around.
TEST_F(fractal_render, no_frame_of_a_descent_jumps) {
    const std::vector<Descent_frame> frames = scene_descend(COAST, 30, 0.975);
    std::vector<double> changes;
    for (size_t i = 1; i < frames.size(); ++i)
        changes.push_back(det_difference(frames[i - 1].pixels[0], frames[i].pixels[0],
                                         SCENE_SMALL_WIDTH * SCENE_SMALL_HEIGHT));
    for (size_t i = 3; i + 3 < changes.size(); ++i) {
        std::vector<double> around(&changes[i - 3], &changes[i + 3] + 1);
        std::sort(around.begin(), around.end());
        EXPECT_LE(changes[i], around[3] + 6) << "at a height of " << frames[i].height;
    }
}

// The surface gets finer when the ship sinks, and coarser when it climbs. New detail must grow in over many
// frames. The ship changes its height, but all pictures are taken from the same place in front of a volcano.
TEST_F(fractal_render, new_detail_appears_and_disappears_gradually) {
    constexpr Ground_place PLACE = {-36.2, -74.6};
    scene_enter_ground(54'035, 19);
    const double level = scene_det_ground_level(PLACE);
    scene_set_sun(PLACE, 60);
    const auto draw_from_ship_at = [&](double height) {
        scene_hold_ship(PLACE, level + height);
        scene_run_frames(1);
        scene_hold_ship(PLACE, level + 6'000, 30);
        return draw();
    };
    draw_from_ship_at(8'000);
    main_frame_count += FR_GROWING_FRAMES;
    std::vector<uint32_t> last = draw_from_ship_at(8'000);
    for (const auto& [height, shown_level] : {std::pair(18'000, 5), {8'000, 6}}) {
        int frames = 0;  // frames since the surface of the new detail level is shown
        scene_repeat_until([&] { return frames == 20; },
                           [&] {
                               const std::vector<uint32_t> now = draw_from_ship_at(height);
                               EXPECT_LT(det_difference(last.data(), now.data(), now.size()), 4) << height;
                               last = now;
                               frames += fr_shown_level == shown_level;
                           });
    }
}

TEST_F(fractal_render, the_day_sky_is_blue_and_moving_the_origin_changes_nothing) {
    op_user_options.render_clouds = 0;
    scene_view_ground(MEADOW, 300, 0, 50);
    const std::vector<uint32_t> before = draw();
    const uint32_t sky = picture_pixel(64, 5), ground = picture_pixel(64, 90);
    EXPECT_GT(sky & 255, (sky >> 16) + 40);
    EXPECT_GT(ground >> 8 & 255, ground & 255);
    op_user_options.render_clouds = 1;
    const std::vector<uint32_t> cloudy = draw();
    EXPECT_GT(det_difference(before.data(), cloudy.data(), before.size()), 0.5);
    nv_centre_origin();
    EXPECT_LT(det_difference(cloudy.data(), draw().data(), before.size()), 0.1);
}

// Such colours look like paint, so the game mixes them with grey.
TEST_F(fractal_render, no_pixel_is_pure_blue_even_under_a_pure_blue_atmosphere) {
    const PLT_atmosphere own = fr_planet->atmos;
    fr_planet->atmos = {.shell_colour = {0.5f, 0.2f, 0},
                        .cloud_colour = {0, 0, 1},
                        .sky_colour = {60, 30, 0},
                        .fog_colour = 0x0000ae,
                        .night_fog_colour = 0x000021,
                        .fog_density = 1};
    scene_view_ground(MEADOW, 1'500, 0, 40);
    const std::vector<uint32_t> pixels = draw();
    fr_planet->atmos = own;
    EXPECT_EQ(std::ranges::count_if(pixels, [](uint32_t p) { return (p & 255) > 2 * (p >> 16 & 255); }), 0);
}

// Turns the camera towards the nearest cloud.
static void look_at_nearest_cloud() {
    MTT_vector nearest = {1e9, 0, 0};
    for (const FRCLT_cloud& cloud : std::span(frcl_shown_clouds, size_t(frcl_shown_cloud_count))) {
        const MTT_vector to_cloud = fr_fractal_poly->origin + cloud.position - sc_camera_pos;
        if (mt_vector_length(to_cloud) < mt_vector_length(nearest)) nearest = to_cloud;
    }
    sc_look_along(nearest, nullptr);
}

// Returns the mean green of a part of the picture, as a measure of its brightness: 0 to 255.
static double det_mean_green(int left, int top, int right, int bottom) {
    const std::vector<uint32_t> part = picture_part(left, top, right, bottom);
    double sum = 0;
    for (const uint32_t p : part) sum += p >> 8 & 255;
    return sum / double(part.size());
}

TEST_F(fractal_render, clouds_are_white_by_day_and_have_soft_edges) {
    scene_view_ground(MEADOW, 500, 0, 50);
    look_at_nearest_cloud();
    const std::vector<uint32_t> pixels = draw();
    EXPECT_GT(det_mean_green(54, 38, 74, 58), 220);
    int steepest = 0;  // greatest difference between two neighbouring pixels
    for (size_t i = 1; i < pixels.size(); ++i)
        if (i % 128)
            steepest = std::max(steepest, abs(int(pixels[i] >> 8 & 255) - int(pixels[i - 1] >> 8 & 255)));
    EXPECT_LT(steepest, 90);
}

TEST_F(fractal_render, sky_and_clouds_are_dark_at_night) {
    scene_view_ground(MEADOW, 500, 0, -40);
    look_at_nearest_cloud();
    draw();
    EXPECT_LT(det_mean_green(0, 0, 128, 96), 20);
}

TEST_F(fractal_render, the_ground_shows_fine_detail_close_up) {
    scene_view_ground(MEADOW, 100, 60, 40);
    const std::vector<uint32_t> pixels = draw();
    EXPECT_GT(det_difference(&pixels[0], &pixels[1], pixels.size() - 1), 1);  // neighbouring pixels differ
}

TEST_F(fractal_render, under_a_low_sun_one_side_of_a_mountain_is_in_shade) {
    scene_view_ground({2.5, 152}, 4'000, 40, 15);
    draw();
    std::vector<uint32_t> slopes = picture_part(0, 60, 128, 96);
    std::ranges::sort(slopes, {}, [](uint32_t p) { return p >> 8 & 255; });
    // Compares the darkest with the brightest twentieth of the pixels.
    const uint32_t shady = slopes[slopes.size() / 20], sunny = slopes[slopes.size() * 19 / 20];
    EXPECT_GT(shady >> 8 & 255, 45u);
    EXPECT_GT(sunny >> 8 & 255, (shady >> 8 & 255) + 45);
}

TEST_F(fractal_render, grass_is_drawn_around_the_player_as_bright_as_the_ground) {
    op_user_options.grass = 1;
    fr_load_fractal(*fr_planet);
    scene_view_ground(MEADOW, 30, 0, 40);
    const std::vector<uint32_t> with_grass = draw();
    const double light = det_mean_green(0, 60, 128, 96);
    op_user_options.grass = 0;
    EXPECT_GT(det_difference(with_grass.data(), draw().data(), with_grass.size()), 0.5);
    EXPECT_GT(light, 0.96 * det_mean_green(0, 60, 128, 96)) << "grass must not be darker than the ground";
}

// Looks straight down into the crater and counts orange pixels.
TEST_F(fractal_render, lava_glows_in_the_crater_of_a_volcano) {
    scene_view_ground(VOLCANO, 3'000, 90, 40);
    draw();
    ASSERT_GT(fr_volcano_done_count, 0);
    const MTT_vector vent = fr_det_world_point(*fr_fractal_poly, fr_volcanoes_done[0].vent);
    const MTT_vector up = mt_unit_vector(vent - fr_planet->object->position);
    sc_camera_pos = mt_add_vector(vent, up, 500);
    sc_look_along(mt_scale_vector(up, -1), nullptr);
    const auto is_orange = [](uint32_t p) {
        return (p >> 16 & 255) > 180 && (p >> 8 & 255) > 70 && (p & 255) < 80;
    };
    EXPECT_GT(std::ranges::count_if(draw(), is_orange), 6'000);
}

// Draws the same view in fog and in clear air, and compares the land near the horizon.
TEST_F(fractal_render, fog_brightens_distant_land) {
    const float own = fr_planet->atmos.fog_density;
    double light[2];  // brightness of the land near the horizon, in fog and in clear air
    for (const bool clear : {false, true}) {
        fr_planet->atmos.fog_density = clear ? 1 : 0.02f;  // 1 is clear air
        scene_view_ground(MEADOW, 300, 10, 40);
        draw();
        light[clear] = det_mean_green(0, 40, 128, 60);
    }
    fr_planet->atmos.fog_density = own;
    EXPECT_GT(light[false], light[true] + 30);
}

// Puts a ship in front of and behind the cloud layer and gives it each kind of light. Compares how much the
// light changes the picture with clouds and without.
TEST_F(fractal_render, clouds_hide_lights_behind_them_but_not_in_front_of_them) {
    static constexpr struct {
        const char* name;
        void (*shine)(HWSHT_ship& ship);
    } CASES[] = {
        {"fire",
         [](HWSHT_ship& ship) {
             for (int i = 0; i < 200; ++i) pt_create_debris_particle(ship.object->position, 40, {}, 0);
             for (int tick = 0; tick < 10; ++tick) pt_move_particles();
         }},
        {"flames", [](HWSHT_ship& ship) { ship.acceleration = ship.speed = 10; }},
        {"trails",
         [](HWSHT_ship& ship) {
             ship.speed = 10;
             for (int tick = 0; tick < 3; ++tick) hwvp_build_vapour_trails();
             ship.speed = 0;
         }},
        {"shots",
         [](HWSHT_ship& ship) {
             hwgnbm_create_beam_gun_fire(ship, ship.ship.mounts[0], hwgnbm_beam_defs[5], {}, -1, {});
         }},
        {"laser",
         [](HWSHT_ship& ship) {
             hwgnls_create_laser_gun_fire(ship, ship.ship.mounts[0], hwgn_gun_defs[11]);
             hwgn_move_gun_fire();
         }},
        {"police lights",
         [](HWSHT_ship& ship) {
             ship.purpose = HWSH_POLICE;
             ship.lights_angle = 0;
         }},
        {"tractor beam",
         [](HWSHT_ship& ship) {
             ship.tractor.state = HWSHSV_FADING;
             ship.tractor.ticks = 100;
         }},
    };
    constexpr float BELOW = 2'000, ABOVE = 30'000;    // distances of the ship: below and above the clouds
    scene_view_ground(SCENE_GRASSLAND, 500, 0, -10);  // at dusk, when nothing in the picture is white
    look_at_nearest_cloud();
    for (const auto& [name, shine] : CASES)
        for (const float distance : {BELOW, ABOVE}) {
            HWSHT_ship& ship =
                *scene_add_ship("Tern", 3, mt_add_vector(sc_camera_pos, sc_camera_view_dir, distance));
            ship.far = false;
            std::vector<uint32_t> pictures[2][2];  // first index: with clouds? second: with the light?
            for (const bool shines : {false, true}) {
                if (shines) shine(ship);
                for (const bool clouds : {false, true}) {
                    op_user_options.render_clouds = clouds;
                    // The focal length is the distance, so the ship always has the same size in the picture.
                    rn_render_scene({0, 128, 0, 96, distance, false});
                    pictures[clouds][shines] = picture_part(0, 0, 128, 96);
                }
            }
            const auto det_light = [&](bool clouds) {
                return det_difference(pictures[clouds][0].data(), pictures[clouds][1].data(), 128 * 96);
            };
            EXPECT_GT(det_light(false), 0.5) << name;
            const double share = det_light(true) / det_light(false);
            EXPECT_TRUE(distance == BELOW ? share > 0.9 : share < 0.1) << name << " " << share;
            hw_delete_ship(ship);
            sl_clear_weapon_fire();
        }
}

// Draws the scene with grass and waves, a reflection, and a wave on its own.
TEST_F(fractal_render, drawing_from_any_height_leaves_the_drawing_states_as_they_were) {
    op_user_options.grass = op_user_options.waves = 1;
    fr_load_fractal(*fr_planet);
    for (const double height : {-300, -20, 30, 6'000}) {  // -300 is inside a hill, -20 under the sea
        scene_view_ground(height == -20 ? Ground_place{48.5, 107.2} : MEADOW, height, 10, 40);
        scene_draw_world();  // sets the camera
        const D3DT_states before = d3d_states();
        scene_draw_world();
        frrn_render_env_map();
        frwv_draw_wave({0, 64, 0, 48, 50, true});
        EXPECT_TRUE(states_are_as_before(before)) << height;
    }
    EXPECT_EQ(d3d_counts.gl_errors, 0u);
    op_user_options.grass = op_user_options.waves = 0;
}

// The graphics card can lose its buffers. Releases them, which changes the picture, and restores them.
TEST_F(fractal_render, restored_vertex_buffers_show_the_same_picture) {
    op_user_options.grass = 1;
    for (const auto& [place, height] : {std::pair(MEADOW, 30), {COAST, 1'500}}) {
        scene_view_ground(place, height, 12, 40);
        const std::vector<uint32_t> before = draw();
        const int tufts = frgr_count_tufts();
        fr_release_vb();
        fr_release_ib();
        EXPECT_GT(det_difference(before.data(), draw().data(), before.size()), 3);
        fr_restore_buffers();
        // The difference isn't quite 0, because animals have moved.
        EXPECT_LT(det_difference(before.data(), draw().data(), before.size()), 0.3);
        EXPECT_EQ(frgr_count_tufts(), tufts);
    }
    op_user_options.grass = 0;
}

// Expects many bright pixels in the picture, but hardly any that are fully white.
static void expect_bright_snow() {
    const std::vector<uint32_t> pixels = fractal_render::draw();
    const auto count_from = [&](uint32_t least) {
        return std::ranges::count_if(pixels, [=](uint32_t p) { return (p >> 8 & 255) >= least; });
    };
    EXPECT_GT(count_from(210), 4'000);
    EXPECT_LT(count_from(255), 200);
}

TEST_F(fractal_render, snow_under_a_high_sun_is_bright_but_not_pure_white) {
    scene_view_ground({2.5, 152}, 900, 18, 85);
    expect_bright_snow();
    scene_enter_ground(108'870, 1);  // a snowfield far above the sea
    scene_view_ground({-40.3, -111.5}, 300, 8, 80);
    expect_bright_snow();
}

TEST_F(fractal_render, the_coast_does_not_have_the_colour_of_the_sea) {
    scene_enter_ground(55'691, 3);  // a planet of red earth
    scene_view_ground({-46.35, -43.15}, 300, 25, 45);
    draw();
    const std::vector<uint32_t> land = picture_part(0, 40, 80, 96);
    EXPECT_EQ(std::ranges::count_if(land, [](uint32_t p) { return (p & 255) > (p >> 16 & 255); }), 0);
}

TEST_F(fractal_render, plains_without_sea_are_not_drawn_as_water) {
    scene_enter_ground(42'626, 1);  // a planet of black rock, with air but without a sea
    scene_view_ground({23, 120}, 400, 50, 10);
    const std::vector<uint32_t> with_liquids = draw();
    fr_planet_water = false;
    EXPECT_TRUE(draw() == with_liquids);
}

// Looks down on a cove and draws it with and without water. At 900 places it compares the pixels around the
// place with what fr_det_water_depth returns there. Places at the water's edge don't count.
TEST_F(fractal_render, depth_queries_find_water_where_the_picture_shows_it) {
    constexpr Ground_place COVE = {32.6, 58.77};
    constexpr int ROWS = 30;                          // rows of places, and places in a row
    constexpr int AROUND = 5, ALL = AROUND * AROUND;  // pixels around each place
    constexpr double STEP = 0.005;                    // degrees between places
    scene_view_ground(COVE, 1'200, 90, 45);
    const std::vector<uint32_t> earlier = draw();
    main_frame_count += 20;  // until the sea has risen and fallen once
    const std::vector<uint32_t> with_water = draw();
    EXPECT_GT(det_difference(earlier.data(), with_water.data(), earlier.size()), 0.2) << "the ripples move";
    for (FRT_vb_group& group : fr_vb_groups_drawn) group.water_corners = group.shore_corners = 0;
    const std::vector<uint32_t> without = draw();
    int wet = 0, dry = 0;
    for (int i = 0; i < ROWS * ROWS; ++i) {
        const MTT_vector up = scene_det_up(
            {COVE.latitude + STEP * (i / ROWS - ROWS / 2), COVE.longitude + STEP * (i % ROWS - ROWS / 2)});
        RNT_poly_object spot = {};
        spot.position = mt_add_vector(fr_planet->object->position, up, fr_planet->radius);
        float altitude;
        fr_det_pos_altitude(spot.position, altitude);
        spot.position = mt_add_vector(spot.position, up, -altitude);
        RNT_cull_object seen = {};
        seen.object = &spot;
        scpj_project(seen);
        int pixels = 0;  // how many of them show water
        for (int k = 0; k < ALL; ++k) {
            const int x = 64 + seen.screen_x + k % AROUND - AROUND / 2,
                      y = 48 + seen.screen_y + k / AROUND - AROUND / 2;
            pixels += with_water.at(size_t(y * 128 + x)) != without.at(size_t(y * 128 + x));
        }
        if (pixels % ALL) continue;  // some do and some don't: the water's edge
        ++(pixels ? wet : dry);
        EXPECT_EQ(fr_det_water_depth(spot.position) > 0, pixels > 0) << seen.screen_x << " " << seen.screen_y;
    }
    EXPECT_GT(wet, 200);
    EXPECT_GT(dry, 200);
}

TEST_F(fractal_render, coasts_have_no_white_edge) {
    scene_view_ground({32.6, 58.77}, 1'200, 35, 45);
    const std::vector<uint32_t> coast = draw();
    const auto is_white = [](uint32_t p) { return std::min({p & 255, p >> 8 & 255, p >> 16 & 255}) > 160; };
    EXPECT_LT(std::ranges::count_if(coast, is_white), 60);
}

// Flies low over the sea and looks at the sun's mirror image. The triangles of the sea are far larger than
// the glint, so it must be right at their corners as well as in their middle.
TEST_F(fractal_render, the_sun_glints_only_at_its_mirror_image_on_the_sea) {
    constexpr double HEIGHT = 150, SUN = 35;
    Ground_place place = {48.5, 107.2};
    scene_view_ground(place, HEIGHT, 0, SUN);
    for (int step = 0; step < 10; ++step, place.longitude += 0.05) {
        scene_hold_ship(place, HEIGHT);
        scene_set_sun(place, SUN);
        const MTT_vector up = scene_det_up(place);
        const MTT_vector to_sun = mt_unit_vector(pl_planets[0].object->position - sc_camera_pos);
        const MTT_vector down = mt_scale_vector(up, -1);
        sc_look_along(mt_add_vector(to_sun, down, 2 * mt_dot_product(to_sun, up)), &down);
        draw();
        const auto det_light = [](int x, int y) {
            double sum = 0;
            for (const uint32_t p : picture_part(x, y, x + 16, y + 16)) sum += p >> 8 & 255;
            return sum / 256;
        };
        EXPECT_GT(det_light(56, 40), 120) << step;
        for (const int side : {0, 112}) EXPECT_LT(det_light(side, 40), 40) << step;
    }
}

// Seen from more than 1,100 units above this plain (a hundredth of the radius), the planet's whole sphere is
// drawn behind the surface. It must not show through a dry sea floor, which lies deeper than the sphere.
TEST_F(fractal_render, the_planets_sphere_does_not_cover_a_dry_sea_floor) {
    scene_enter_ground(0, MARS_BODY);
    const auto draw_from = [](double height) {
        scene_view_ground({10, 20}, height, 80, 30);
        return draw();
    };
    const std::vector<uint32_t> above = draw_from(1'110), below = draw_from(1'090);
    EXPECT_LT(det_difference(above.data(), below.data(), above.size()), 2);
}

// The planet is drawn with different textures from different heights. If one of them were turned or mirrored,
// there would be sea at one of these places. At the third one the left and right edges of the textures meet.
TEST_F(fractal_render, continents_lie_in_the_same_place_from_every_height) {
    for (const Ground_place& place : {Ground_place{10, 36}, {30, 54}, {-10, 180}})
        for (const double height : {300'000, 90'000, 20'000}) {
            scene_view_ground(place, height, 90, 60);
            draw();
            const auto is_land = [](uint32_t p) { return (p >> 8 & 255) > (p & 255); };
            EXPECT_GT(std::ranges::count_if(picture_part(62, 46, 66, 50), is_land), 10) << height;
        }
}

// Draws 30 frames and returns how many of them show lightning.
static int count_flashing_frames() {
    int count = 0;
    scene_view_ground(MEADOW, 500, 0, 40);
    for (int frame = 0; frame < 30; ++frame) {
        scene_draw_world();
        count += frli_lightning[0].flash_age > 0;
    }
    return count;
}

// Counts frames with lightning on both planets. Then creates 200 random bolts: each segment must continue an
// earlier one, and the lowest must reach the ground.
TEST_F(fractal_render, lightning_strikes_the_ground_of_mars_and_never_of_earth) {
    EXPECT_EQ(count_flashing_frames(), 0);
    scene_enter_ground(0, MARS_BODY);
    EXPECT_GE(count_flashing_frames(), 9);

    FRLIT_lightning& bolt = frli_lightning[0];
    const uint32_t age = bolt.flash_age;
    ct_paused = 1;  // lightning stands still in a pause
    scene_draw_world();
    ct_paused = 0;
    EXPECT_EQ(bolt.flash_age, age);

    for (int i = 0; i < 200; ++i) {
        frli_create_lightning(bolt, bolt.start);
        ASSERT_LE(bolt.segment_count, FRLI_MAX_SEGMENTS);
        float lowest = 1e9;
        for (int k = 0; k < bolt.segment_count; ++k) {
            ASSERT_LE(bolt.segments[k].predecessor, k);
            lowest = std::min(lowest, mt_vector_length(bolt.start + bolt.segments[k].point));
        }
        EXPECT_LT(lowest, 1.02 * fr_planet->radius);
    }
}
