// How the surface of a planet looks: ground, water, grass, sky, clouds, fog and lightning.
#include "surface/drawing/fractal_render.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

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

constexpr int WIDTH = 128, HEIGHT = 96;           // size of the pictures that these tests draw, in pixels
constexpr Ground_place OPEN_SEA = {48.5, 107.2};  // on Earth

struct fractal_render : Over_earth {
    static void SetUpTestSuite() {
        scene_start_game(WIDTH, HEIGHT);
        d3d_check_calls = true;
    }
    // Draws the scene and returns its pixels, row by row, as 0x00RRGGBB.
    static std::vector<uint32_t> draw() {
        scene_draw_world();
        return picture_part(0, 0, WIDTH, HEIGHT);
    }
};

// Returns the mean difference between two pictures in red, green and blue, from 0 to 255.
static double det_difference(const uint32_t* a, const uint32_t* b, size_t count) {
    double sum = 0;
    for (size_t i = 0; i < count; ++i)
        for (const int shift : {0, 8, 16}) sum += abs(int(a[i] >> shift & 255) - int(b[i] >> shift & 255));
    return sum / double(3 * count);
}

// The ship descends to a coast. From each frame to the next, the picture may change only a little more than
// it usually does in the three frames before and after.
TEST_F(fractal_render, no_frame_of_a_descent_jumps) {
    constexpr double SUN = 30;       // degrees above the horizon
    constexpr double KEEPS = 0.975;  // in each frame, the ship's height is multiplied by this
    const std::vector<Descent_frame> frames = scene_descend(COAST, SUN, KEEPS);
    std::vector<double> changes;  // how much the picture changes from each frame to the next
    for (size_t i = 1; i < frames.size(); ++i)
        changes.push_back(det_difference(frames[i - 1].pixels[0], frames[i].pixels[0],
                                         SCENE_SMALL_WIDTH * SCENE_SMALL_HEIGHT));
    for (size_t i = 3; i + 3 < changes.size(); ++i) {
        std::vector<double> around(&changes[i - 3], &changes[i + 3] + 1);
        std::sort(around.begin(), around.end());
        const double usual = around[3];  // the middle one of these seven changes
        EXPECT_LE(changes[i], usual + 6) << "at a height of " << frames[i].height;
    }
}

// New detail must appear and disappear little by little when the ship sinks or climbs. So that nothing else
// changes, the ship returns to the same point for each picture, 6,000 units above the ground.
TEST_F(fractal_render, new_detail_appears_and_disappears_gradually) {
    constexpr Ground_place PLACE = {-36.2, -74.6};
    scene_enter_ground(54'035, 19);  // star and body; PLACE is near a volcano of this body
    const double level = scene_det_ground_level(PLACE);
    scene_set_sun(PLACE, 60);
    // Runs one frame with the ship at this height, for which the game chooses a detail level. Then returns a
    // picture from a height of 6,000.
    const auto draw_from_ship_at = [&](double height) {
        scene_hold_ship(PLACE, level + height);
        scene_run_frames(1);
        scene_hold_ship(PLACE, level + 6'000, 30);
        return draw();
    };
    draw_from_ship_at(8'000);
    main_frame_count += FR_GROWING_FRAMES;  // the mountains have risen to their full height
    std::vector<uint32_t> last = draw_from_ship_at(8'000);
    // The ship climbs until detail level 5 is shown, and sinks again until the finest level, 6, is shown.
    for (const auto& [height, shown_level] : {std::pair(18'000, 5), {8'000, 6}}) {
        int frames = 0;  // how long the surface with the new detail level has been shown
        scene_repeat_until([&] { return frames == 20; },
                           [&] {
                               const std::vector<uint32_t> now = draw_from_ship_at(height);
                               EXPECT_LT(det_difference(last.data(), now.data(), now.size()), 4) << height;
                               last = now;
                               frames += fr_shown_level == shown_level;
                           });
    }
}

// The origin of all coordinates moves with the player. The picture must not change then.
TEST_F(fractal_render, the_day_sky_is_blue_and_moving_the_origin_changes_nothing) {
    op_user_options.render_clouds = 0;
    view_ground({.place = MEADOW, .height = 300, .look_down = 0, .sun_angle = 50});
    const std::vector<uint32_t> clear = draw();
    const uint32_t sky = picture_pixel(64, 5), ground = picture_pixel(64, 90);  // 0x00RRGGBB
    EXPECT_GT(sky & 255, (sky >> 16) + 40) << "more blue than red";
    EXPECT_GT(ground >> 8 & 255, ground & 255) << "more green than blue";
    op_user_options.render_clouds = 1;
    const std::vector<uint32_t> cloudy = draw();
    EXPECT_GT(det_difference(clear.data(), cloudy.data(), clear.size()), 0.5);
    nv_centre_origin();
    EXPECT_LT(det_difference(cloudy.data(), draw().data(), clear.size()), 0.1);
}

// Gives Earth an atmosphere whose clouds and fog are pure blue, as some planets have it. Pure colours look
// like paint, so the game must mix them with grey: no pixel may have more than twice as much blue as red.
TEST_F(fractal_render, no_pixel_is_pure_blue_even_under_a_pure_blue_atmosphere) {
    const PLT_atmosphere own = fr_planet->atmos;
    fr_planet->atmos = {.shell_colour = {0.5f, 0.2f, 0},
                        .cloud_colour = {0, 0, 1},
                        .sky_colour = {60, 30, 0},
                        .fog_colour = 0x0000ae,
                        .night_fog_colour = 0x000021,
                        .visibility = 1};
    view_ground({.place = MEADOW, .height = 1'500, .look_down = 0, .sun_angle = 40});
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
    view_ground({.place = MEADOW, .height = 500, .look_down = 0, .sun_angle = 50});
    look_at_nearest_cloud();
    const std::vector<uint32_t> pixels = draw();
    EXPECT_GT(det_mean_green(54, 38, 74, 58), 220);  // the middle of the picture
    int steepest = 0;                                // greatest difference between two neighbouring pixels
    for (size_t i = 1; i < pixels.size(); ++i)
        if (i % WIDTH)
            steepest = std::max(steepest, abs(int(pixels[i] >> 8 & 255) - int(pixels[i - 1] >> 8 & 255)));
    EXPECT_LT(steepest, 90);
}

TEST_F(fractal_render, sky_and_clouds_are_dark_at_night) {
    view_ground({.place = MEADOW, .height = 500, .look_down = 0, .sun_angle = -40});
    look_at_nearest_cloud();
    draw();
    EXPECT_LT(det_mean_green(0, 0, WIDTH, HEIGHT), 20);
}

TEST_F(fractal_render, the_ground_shows_fine_detail_close_up) {
    view_ground({.place = MEADOW, .height = 100, .look_down = 60, .sun_angle = 40});
    const std::vector<uint32_t> pixels = draw();
    EXPECT_GT(det_difference(&pixels[0], &pixels[1], pixels.size() - 1), 1);  // neighbouring pixels differ
}

TEST_F(fractal_render, under_a_low_sun_one_side_of_a_mountain_is_in_shade) {
    view_ground({.place = {2.5, 152}, .height = 4'000, .look_down = 40, .sun_angle = 15});
    draw();
    std::vector<uint32_t> slopes = picture_part(0, 60, WIDTH, HEIGHT);
    std::ranges::sort(slopes, {}, [](uint32_t p) { return p >> 8 & 255; });
    // Compares a dark pixel with a bright one: 5 % of the pixels are darker than `shady`, and 5 % are
    // brighter than `sunny`.
    const uint32_t shady = slopes[slopes.size() / 20], sunny = slopes[slopes.size() * 19 / 20];
    EXPECT_GT(shady >> 8 & 255, 45u);
    EXPECT_GT(sunny >> 8 & 255, (shady >> 8 & 255) + 45);
}

// Draws a meadow with grass and without. The lower part of the picture, from row 60 on, shows the ground near
// the player.
TEST_F(fractal_render, grass_is_drawn_around_the_player_as_bright_as_the_ground) {
    op_user_options.grass = 1;
    fr_load_fractal(*fr_planet);  // plants the grass
    view_ground({.place = MEADOW, .height = 30, .look_down = 0, .sun_angle = 40});
    const std::vector<uint32_t> with_grass = draw();
    const double light = det_mean_green(0, 60, WIDTH, HEIGHT);
    op_user_options.grass = 0;  // hides the grass immediately
    EXPECT_GT(det_difference(with_grass.data(), draw().data(), with_grass.size()), 0.5);
    EXPECT_GT(light, 0.96 * det_mean_green(0, 60, WIDTH, HEIGHT))
        << "grass must not be darker than the ground";
}

TEST_F(fractal_render, lava_glows_in_the_crater_of_a_volcano) {
    view_ground({.place = VOLCANO, .height = 3'000, .look_down = 90, .sun_angle = 40});
    draw();
    ASSERT_GT(fr_volcano_done_count, 0);
    const MTT_vector vent = fr_det_world_point(*fr_fractal_poly, fr_volcanoes_done[0].vent);
    const MTT_vector up = mt_unit_vector(vent - fr_planet->object->position);
    sc_camera_pos = mt_add_vector(vent, up, 500);
    sc_look_along(mt_scale_vector(up, -1), nullptr);
    const auto is_orange = [](uint32_t p) {
        return (p >> 16 & 255) > 180 && (p >> 8 & 255) > 70 && (p & 255) < 80;
    };
    EXPECT_GT(std::ranges::count_if(draw(), is_orange), WIDTH * HEIGHT / 2);
}

TEST_F(fractal_render, fog_brightens_distant_land) {
    const float own = fr_planet->atmos.visibility;
    double light[2];  // brightness of the land near the horizon, in fog and in clear air
    double ship_light = 0;
    for (const bool clear : {false, true}) {
        fr_planet->atmos.visibility = clear ? 1 : 0.02f;
        view_ground({.place = MEADOW, .height = 300, .look_down = 10, .sun_angle = 40});
        draw();
        light[clear] = det_mean_green(0, 40, WIDTH, 60);
        if (clear) continue;
        // The fog must not hide a ship that is close to the player.
        const MTT_vector ahead = mt_add_vector(sc_camera_pos, sc_camera_view_dir, 150);
        HWSHT_ship& ship = *scene_add_ship("Tern", 3, ahead);
        draw();
        ship_light = det_mean_green(60, 44, 68, 52);  // the middle of the picture
        hw_delete_ship(ship);
    }
    fr_planet->atmos.visibility = own;
    EXPECT_GT(light[false], light[true] + 30);
    EXPECT_LT(ship_light, light[false] - 40);
}

static constexpr struct {
    const char* name;
    void (*shine)(HWSHT_ship& ship);  // lets the ship give off the light with this name
} LIGHTS[] = {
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
         constexpr int BEAM = 5, NO_TARGET = -1;  // BEAM: row in the table of beams
         hwgnbm_create_beam_gun_fire(ship, ship.ship.mounts[0], hwgnbm_beam_defs[BEAM], {}, NO_TARGET, {});
     }},
    {"laser",
     [](HWSHT_ship& ship) {
         constexpr int LASER = 11;  // row in the table of guns
         hwgnls_create_laser_gun_fire(ship, ship.ship.mounts[0], hwgn_gun_defs[LASER]);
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

// Returns how much the light of a ship changes the picture: first without clouds, then with them.
static std::array<double, 2> det_light(HWSHT_ship& ship, void (*shine)(HWSHT_ship& ship), float distance) {
    std::vector<uint32_t> pictures[2][2];  // pictures[with_clouds][with_light]
    for (const bool shines : {false, true}) {
        if (shines) shine(ship);
        for (const bool clouds : {false, true}) {
            op_user_options.render_clouds = clouds;
            // The focal length is as large as the ship's distance, so the ship has the same size in all
            // pictures.
            rn_render_scene({0, WIDTH, 0, HEIGHT, distance, false});
            pictures[clouds][shines] = picture_part(0, 0, WIDTH, HEIGHT);
        }
    }
    const auto compare = [](const std::vector<uint32_t>(&p)[2]) {
        return det_difference(p[0].data(), p[1].data(), WIDTH * HEIGHT);
    };
    return {compare(pictures[0]), compare(pictures[1])};
}

// The player stands on the ground and looks up at a ship that gives off light. Clouds must hide this light if
// the ship is above the clouds, but not if it is below. Tests each kind of light.
TEST_F(fractal_render, clouds_hide_lights_behind_them_but_not_in_front_of_them) {
    constexpr float BELOW = 2'000, ABOVE = 30'000;  // distances of the ship: below and above the clouds
    view_ground({.place = SCENE_GRASSLAND,
                 .height = 500,
                 .look_down = 0,
                 .sun_angle = -10});  // at dusk, when nothing in the picture is white
    look_at_nearest_cloud();
    for (const auto& [name, shine] : LIGHTS)
        for (const float distance : {BELOW, ABOVE}) {
            HWSHT_ship& ship =
                *scene_add_ship("Tern", 3, mt_add_vector(sc_camera_pos, sc_camera_view_dir, distance));
            ship.far = false;
            const auto [without_clouds, with_clouds] = det_light(ship, shine, distance);
            EXPECT_GT(without_clouds, 0.5) << name;
            // How much light comes through the clouds, 0 to 1
            const double share = with_clouds / without_clouds;
            EXPECT_TRUE(distance == BELOW ? share > 0.9 : share < 0.1) << name << " " << share;
            hw_delete_ship(ship);
            sl_clear_weapon_fire();
        }
}

// Drawing functions change the drawing states (textures, lights and so on) and must restore them at the end.
// Draws the scene with grass and waves, then the surroundings for reflections, and a single wave.
TEST_F(fractal_render, drawing_from_any_height_leaves_the_drawing_states_as_they_were) {
    op_user_options.grass = op_user_options.waves = 1;
    fr_load_fractal(*fr_planet);                          // begins the surface again, with the new settings
    for (const double height : {-300, -20, 30, 6'000}) {  // -300 is inside a hill, -20 under the sea
        view_ground(
            {.place = height == -20 ? OPEN_SEA : MEADOW, .height = height, .look_down = 10, .sun_angle = 40});
        scene_draw_world();  // sets the camera, which is one of the states
        const D3DT_states before = d3d_states();
        scene_draw_world();
        frrn_render_env_map();
        frwv_draw_wave(
            {.left = 0, .right = 64, .top = 0, .bottom = 48, .focal_length = 50, .in_window = true});
        EXPECT_TRUE(states_are_as_before(before)) << height;
    }
    EXPECT_EQ(d3d_counts.gl_errors, 0u);
    op_user_options.grass = op_user_options.waves = 0;
}

// The graphics card can lose its buffers, which hold the ground. Releases them, so that the ground is missing
// in the picture, and restores them.
TEST_F(fractal_render, restored_vertex_buffers_show_the_same_picture) {
    op_user_options.grass = 1;
    for (const auto& [place, height] : {std::pair(MEADOW, 30.0), {COAST, 1'500.0}}) {
        view_ground({.place = place, .height = height, .look_down = 12, .sun_angle = 40});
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
    const auto count_bright = [&](uint32_t least) {  // pixels with at least this much green
        return std::ranges::count_if(pixels, [=](uint32_t p) { return (p >> 8 & 255) >= least; });
    };
    EXPECT_GT(count_bright(210), 4'000);
    EXPECT_LT(count_bright(255), 200);
}

TEST_F(fractal_render, snow_under_a_high_sun_is_bright_but_not_pure_white) {
    view_ground({.place = {2.5, 152}, .height = 900, .look_down = 18, .sun_angle = 85});
    expect_bright_snow();
    scene_enter_ground(108'870, 1);  // a snowfield far above the sea
    view_ground({.place = {-40.3, -111.5}, .height = 300, .look_down = 8, .sun_angle = 80});
    expect_bright_snow();
}

TEST_F(fractal_render, the_coast_does_not_have_the_colour_of_the_sea) {
    scene_enter_ground(55'691, 3);  // a planet of red earth
    view_ground({.place = {-46.35, -43.15}, .height = 300, .look_down = 25, .sun_angle = 45});
    draw();
    const std::vector<uint32_t> land = picture_part(0, 40, 80, 96);
    EXPECT_EQ(std::ranges::count_if(land, [](uint32_t p) { return (p & 255) > (p >> 16 & 255); }), 0);
}

TEST_F(fractal_render, plains_without_sea_are_not_drawn_as_water) {
    scene_enter_ground(42'626, 1);  // a planet of black rock, with air but without a sea
    view_ground({.place = {23, 120}, .height = 400, .look_down = 50, .sun_angle = 10});
    const std::vector<uint32_t> with_liquids = draw();
    fr_planet_water = false;  // forbids the game to draw any water
    EXPECT_TRUE(draw() == with_liquids);
}

// Draws a cove from above, with and without water. Where the pictures differ, fr_det_water_depth must return
// a depth above 0, elsewhere 0.
TEST_F(fractal_render, depth_queries_find_water_where_the_picture_shows_it) {
    constexpr Ground_place COVE = {32.6, 58.77};
    constexpr int ROWS = 30;        // there are 30 rows of 30 places
    constexpr double STEP = 0.005;  // degrees between places
    constexpr int SQUARE = 5, ALL_PIXELS = SQUARE * SQUARE;
    view_ground({.place = COVE, .height = 1'200, .look_down = 90, .sun_angle = 45});
    const std::vector<uint32_t> earlier = draw();
    main_frame_count += 20;  // the sea rises and falls in 20 frames, so now it is as high as before
    const std::vector<uint32_t> with_water = draw();
    EXPECT_GT(det_difference(earlier.data(), with_water.data(), earlier.size()), 0.2) << "the ripples move";
    for (FRT_vb_group& group : fr_vb_groups_drawn) group.water_corners = group.shore_corners = 0;  // no water
    const std::vector<uint32_t> without = draw();
    int wet = 0, dry = 0;  // number of places with and without water
    for (int i = 0; i < ROWS * ROWS; ++i) {
        const MTT_vector up = scene_det_up(
            {COVE.latitude + STEP * (i / ROWS - ROWS / 2), COVE.longitude + STEP * (i % ROWS - ROWS / 2)});
        // Compute the point of the ground at this latitude and longitude (`spot`), and its pixel (`seen`).
        RNT_poly_object spot = {};
        spot.position = mt_add_vector(fr_planet->object->position, up, fr_planet->radius);
        float altitude;
        fr_det_pos_altitude(spot.position, altitude);
        spot.position = mt_add_vector(spot.position, up, -altitude);
        RNT_cull_object seen = {};
        seen.object = &spot;
        scpj_project(seen);
        int water_pixels = 0;  // how many of the 5 x 5 pixels around the place show water
        for (int k = 0; k < ALL_PIXELS; ++k) {
            const int x = WIDTH / 2 + seen.screen_x + k % SQUARE - SQUARE / 2,
                      y = HEIGHT / 2 + seen.screen_y + k / SQUARE - SQUARE / 2;
            water_pixels += with_water.at(size_t(y * WIDTH + x)) != without.at(size_t(y * WIDTH + x));
        }
        if (water_pixels > 0 && water_pixels < ALL_PIXELS) continue;  // the place is at the water's edge
        ++(water_pixels ? wet : dry);
        EXPECT_EQ(fr_det_water_depth(spot.position) > 0, water_pixels > 0)
            << seen.screen_x << " " << seen.screen_y;
    }
    EXPECT_GT(wet, 200);
    EXPECT_GT(dry, 200);
}

TEST_F(fractal_render, coasts_have_no_white_edge) {
    view_ground({.place = {32.6, 58.77}, .height = 1'200, .look_down = 35, .sun_angle = 45});
    const std::vector<uint32_t> coast = draw();
    const auto is_white = [](uint32_t p) { return std::min({p & 255, p >> 8 & 255, p >> 16 & 255}) > 160; };
    EXPECT_LT(std::ranges::count_if(coast, is_white), 60);
}

// The sun's mirror image on the sea must be bright in the middle of the picture, and nowhere else. Looks at
// ten places, because the sea consists of large triangles: the image must be right anywhere on them.
TEST_F(fractal_render, the_sun_glints_only_at_its_mirror_image_on_the_sea) {
    constexpr double ALTITUDE = 150;  // of the ship
    constexpr double SUN = 35;        // height of the sun in degrees
    Ground_place place = OPEN_SEA;
    view_ground({.place = place, .height = ALTITUDE, .look_down = 0, .sun_angle = SUN});
    for (int step = 0; step < 10; ++step, place.longitude += 0.05) {
        scene_hold_ship(place, ALTITUDE);
        scene_set_sun(place, SUN);
        const MTT_vector up = scene_det_up(place);
        const MTT_vector to_sun = mt_unit_vector(pl_planets[0].object->position - sc_camera_pos);
        const MTT_vector down = mt_scale_vector(up, -1);
        // The mirror image lies as far below the horizon as the sun stands above it.
        sc_look_along(mt_add_vector(to_sun, down, 2 * mt_dot_product(to_sun, up)), &down);
        draw();
        // Returns the brightness of a square of 16 x 16 pixels that begins at column x, half way up the
        // picture.
        const auto det_light = [](int x) { return det_mean_green(x, 40, x + 16, 56); };
        EXPECT_GT(det_light(56), 120) << step;
        for (const int side : {0, WIDTH - 16}) EXPECT_LT(det_light(side), 40) << step;
    }
}

// From 1,100 units above this dry sea floor on, the game also draws a smooth sphere of the whole planet
// behind the ground. The sphere must not cover the floor: pictures from just above and just below this height
// must look nearly the same.
TEST_F(fractal_render, the_planets_sphere_does_not_cover_a_dry_sea_floor) {
    scene_enter_ground(SOL, MARS_BODY);
    const auto draw_from = [](double height) {
        view_ground({.place = {10, 20}, .height = height, .look_down = 80, .sun_angle = 30});
        return draw();
    };
    const std::vector<uint32_t> above = draw_from(1'110), below = draw_from(1'090);
    EXPECT_LT(det_difference(above.data(), below.data(), above.size()), 2);
}

// From different heights, the planet is drawn with different textures. If one of them were turned or
// mirrored, these three places on land would lie in the sea.
TEST_F(fractal_render, continents_lie_in_the_same_place_from_every_height) {
    // At the longitude 180, the left and right edges of the textures meet.
    for (const Ground_place& place : {Ground_place{10, 36}, {30, 54}, {-10, 180}})
        for (const double height : {300'000, 90'000, 20'000}) {
            view_ground({.place = place, .height = height, .look_down = 90, .sun_angle = 60});
            draw();
            const auto is_land = [](uint32_t p) { return (p >> 8 & 255) > (p & 255); };  // greener than blue
            EXPECT_GT(std::ranges::count_if(picture_part(62, 46, 66, 50), is_land), 10) << height;
        }
}

// Draws 30 frames and returns how many of them show lightning.
static int count_flashing_frames() {
    int count = 0;
    view_ground({.place = MEADOW, .height = 500, .look_down = 0, .sun_angle = 40});
    for (int frame = 0; frame < 30; ++frame) {
        scene_draw_world();
        count += frli_lightning[0].flash_age > 0;
    }
    return count;
}

// On Mars, lightning must light up at least 9 of 30 frames, on Earth none. Each bolt must be a chain of
// segments that reaches the ground.
TEST_F(fractal_render, lightning_strikes_the_ground_of_mars_and_never_of_earth) {
    EXPECT_EQ(count_flashing_frames(), 0);
    scene_enter_ground(SOL, MARS_BODY);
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
