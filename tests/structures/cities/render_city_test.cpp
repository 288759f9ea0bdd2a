// Tests how cities are drawn: lit windows, railways and trains, and with how many draw calls.
#include "structures/cities/render_city.h"

#include <algorithm>

#include "device/picture/init_screen.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "scenes/game.h"
#include "structures/buildings/render_building.h"
#include "support/cities.h"
#include "support/picture.h"
#include "support/states.h"
#include "surface/fractal.h"

namespace {

constexpr int WIDTH = 1280, HEIGHT = 1024;

struct render_city : testing::Test {
    static void SetUpTestSuite() { scene_start_game(WIDTH, HEIGHT); }
    static void TearDownTestSuite() { d3d_close(); }
};

// Looks at a city under a high and a low sun, and at night, and counts the pixels of lit windows.
TEST_F(render_city, windows_are_lit_only_when_the_sun_is_low) {
    const FRBDT_city& city = enter_settlement(SOL, EARTH_BODY, 0);
    constexpr double DISTANCE = 4'000;            // from the city to the camera
    for (const double sun : {60, 40, 36, -30}) {  // degrees above the horizon; windows are lit below 38
        scene_view_city(city, DISTANCE, sun);
        scene_draw_world();
        const auto is_window_light = [](uint32_t pixel) {  // a yellowish white
            const int red = pixel >> 16, green = pixel >> 8 & 255, blue = pixel & 255;
            return red > 220 && green > 220 && blue < 200;
        };
        const auto lit = std::ranges::count_if(picture_part(320, 400, 960, 800), is_window_light);
        if (sun > 38)
            EXPECT_LT(lit, 50) << sun;
        else
            EXPECT_GT(lit, 2'000) << sun;
    }
}

// The planet is drawn in one way from outside its air and in another way from inside. The city must not
// change its colours when a ship crosses the limit. Compares two pictures of the city from just above and
// just below the limit.
TEST_F(render_city, a_city_looks_the_same_from_just_above_and_just_inside_the_air) {
    // Distance from the planet's centre, in radii, below which the air is drawn as a sky around the camera:
    // one per cent farther out than the air, which ends at 1.07.
    constexpr double AIR_LIMIT = 1.01 * 1.07;
    const FRBDT_city& city = enter_settlement(SOL, EARTH_BODY, 0);
    scene_view_city(city, 12'000, 60);
    const MTT_vector down = mt_scale_vector(city.up, -1);
    const MTT_vector belly = hwsh_player().object->heading;  // any direction, but the same for both pictures
    const auto look_down_from = [&](double radii) {          // distance from the planet's centre
        const MTT_vector& middle = fr_planet->object->position;
        scene_place_ship(mt_add_vector(middle, city.up, radii * fr_planet->radius), down, belly);
        scene_draw_world();
        return picture_part(0, 0, WIDTH, HEIGHT);
    };
    const std::vector<uint32_t> outside = look_down_from(AIR_LIMIT + 0.00002),
                                inside = look_down_from(AIR_LIMIT - 0.00002);
    int changed = 0;  // number of pixels whose green differs clearly
    for (size_t i = 0; i < inside.size(); ++i)
        changed += abs(int(inside[i] >> 8 & 255) - int(outside[i] >> 8 & 255)) > 12;
    EXPECT_LT(changed, 20'000) << "the city covers five times as many pixels";
}

// Looks at a city at night from two distances. From nearby, it is drawn with more triangles. Drawing it must
// not change the drawing states (textures, lights and so on) for what is drawn afterwards.
TEST_F(render_city, a_large_city_needs_few_draw_calls_and_keeps_the_drawing_states) {
    constexpr double NIGHT = -30;  // height of the sun in degrees
    const FRBDT_city& city = enter_settlement(LARGE_CITY_HIP, LARGE_CITY_BODY, 0);
    for (const auto& [distance, most_triangles] : {std::pair{8'000, 240'000u}, {4'000, 380'000u}}) {
        scene_view_city(city, distance, NIGHT);
        const D3DT_counts counts = scene_count_city_draws();
        EXPECT_LE(counts.draws, 100u);
        EXPECT_LE(counts.triangles, most_triangles);
        EXPECT_GT(counts.triangles, most_triangles / 4) << "the city is in view";
    }
    const D3DT_states before = d3d_states();
    constexpr bool INSIDE_AIR = true;
    frbd_render_cities(INSIDE_AIR);
    EXPECT_TRUE(states_are_as_before(before));
    EXPECT_EQ(rn_lights_on, 0) << "rn_lights_on lets the windows glow, and must be off at the end";
}

// The railway runs in a tube of glass panes in frames. If a pane lay in the same plane as its frame, pixels
// of both would flicker in flight. Draws a piece of the tube from above, first only the frames and then with
// the glass: the frames must look the same.
TEST_F(render_city, the_glass_of_the_railway_does_not_cover_its_frame) {
    // The camera is at the origin and looks along +z, in full light. In the model of a building +z is down,
    // so the camera looks down on the tube.
    D3DT_matrix view;
    d3d_create_world_matrix({0, 0, 0}, 1, 0, 0, 0, view);
    d3d_set_transform(D3D_VIEW, view);
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_AMBIENT, 0xffffff);
    SDBDT_building track = sdbd_build_db[SDBD_TRACK];
    for (const float distance : {200, 1'000}) {
        // Draws the first parts of the track: part 1 is the window frames, part 2 the glass.
        const auto look_down = [&](int parts) {
            track.part_count = parts;
            d3d_clear_picture(0);
            constexpr int ALL_DETAILS = 0;
            rnbd_render_building(track, {0, 0, distance}, ALL_DETAILS, 0, 0, 0);  // the building isn't turned
            return picture_part(0, 0, WIDTH, HEIGHT);
        };
        const std::vector<uint32_t> frames = look_down(1), glazed = look_down(2);
        int seen = 0, covered = 0;  // pixels of the window frames, and how many of them the glass has changed
        for (size_t i = 0; i < frames.size(); ++i) {
            seen += frames[i] != 0;
            covered += frames[i] != 0 && !picture_near(frames[i], glazed[i]);
        }
        EXPECT_GT(seen, 2'000) << distance;
        EXPECT_LT(covered, seen / 100) << distance;
    }
}

// The game also draws the city in windows and reflections. That must not make trains and turning rings
// faster.
TEST_F(render_city, trains_and_rings_move_only_when_the_main_view_is_drawn) {
    scene_view_city(enter_settlement(SOL, EARTH_BODY, 0), 8'000, 60);
    const SDT_component& ring = sdbd_build_db[SDBD_RING_STOREY].part[1];
    // Draws a picture of 160 x 128 pixels, as the main view or as a view in a window.
    const auto draw = [](bool in_window) {
        rn_render_scene({0, 160, 0, 128, float(in_focal_length), in_window});
    };
    ct_paused = 1;  // trains and turning rings must now stand still, even in the main view
    draw(false);
    ct_paused = 0;
    for (const bool in_window : {true, false}) {
        draw(in_window);
        EXPECT_EQ(frbd_trains[0].travelled, in_window ? 0 : 1);
        EXPECT_EQ(ring.z_angle, in_window ? 0 : 1'000) << "a ring turns by one degree in each frame";
    }
}

}  // namespace
