// The surface of a planet: its mesh, the steps in which it is built, and the altitude above it. How it is
// drawn is tested in other files.
#include "surface/fractal.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

#include "base/clock.h"
#include "base/options.h"
#include "galaxy/jump.h"
#include "planets/planet_solid.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/patience.h"
#include "ships/hw_ship.h"
#include "support/ground.h"
#include "surface/fractal_grass.h"
#include "surface/fractal_near.h"
#include "surface/fractal_query.h"
#include "surface/fractal_sites.h"
#include "surface/fractal_tools.h"
#include "surface/fractal_wave.h"
#include "surface/weather/fractal_cloud.h"

using fractal = Over_earth;

constexpr Ground_place OPEN_SEA = {48.5, 107.2};  // on Earth

// Returns the altitude of the player's ship above the ground.
static float ship_altitude() {
    float altitude;
    EXPECT_EQ(fr_det_pos_altitude(hwsh_player().object->position, altitude), 0);
    return altitude;
}

// Players know the ground and the clouds, so both must stay as they are. From high above, the ground is built
// of larger triangles, so the same place has a slightly different height.
TEST_F(fractal, known_places_have_their_known_ground) {
    const struct {
        int body;
        Ground_place place;
        double ship_height, ground_height;  // above the planet's mean radius
        int terrain;                        // type of the ground at this place
        int faces, vertices, clouds;        // how many the surface around the ship has
    } cases[] = {
        {EARTH_BODY, MEADOW, 100, 482.65, PL_GRASS, 45'056, 22'833, 250},
        {EARTH_BODY, MEADOW, 160'000, 513.70, PL_GRASS, 32'752, 16'607, 3'013},
        {EARTH_BODY, {37.9, 120.4}, 100, 155.57, PL_SETTLEMENT, 42'496, 21'537, 206},
        {MOON_BODY, {-55.9, -143.2}, -60, -67.43, PL_SEA, 46'080, 23'361, 0},  // a dry plain
    };
    for (const auto& c : cases) {
        if (fr_planet->body_id != c.body) scene_enter_ground(SOL, c.body);
        scene_hold_ship(c.place, c.ship_height);
        scene_build_ground();
        // Put the ship at the mean radius. If the ground there is 480 high, the ship's height above it is
        // -480.
        scene_hold_ship(c.place, 0);
        float above_ground;
        int32_t type;
        EXPECT_EQ(fr_det_pos_altitude(hwsh_player().object->position, above_ground, &type), 0);
        EXPECT_NEAR(-above_ground, c.ground_height, 0.2);
        EXPECT_EQ(type, c.terrain);
        EXPECT_EQ(fr_fractal_poly->face_count, c.faces);
        EXPECT_EQ(fr_fractal_poly->vertex_count, c.vertices);
        EXPECT_EQ(frcl_shown_cloud_count, c.clouds);
    }
}

TEST_F(fractal, the_mesh_fits_into_its_buffers_and_has_no_cracks) {
    const std::pair<Ground_place, double> views[] = {
        {{90, 0}, 100}, {VOLCANO, 6'000}, {{37.9, 120.4}, 9'000}, {{0, 180}, 40'000}};
    for (const auto& [place, altitude] : views) {
        scene_hold_ship(place, altitude);
        scene_build_ground();
        const FRT_fractal_poly& mesh = *fr_fractal_poly;
        EXPECT_LT(mesh.face_count, 64'000);
        EXPECT_LT(mesh.vertex_count, 33'000);
        std::map<std::pair<int, int>, int> edges;  // for each edge (its two vertices), how many faces have it
        for (int i = 0; i < mesh.face_count; ++i)
            for (int k = 0; k < 3; ++k)
                ++edges[std::minmax(mesh.faces[i].vertices[k], mesh.faces[i].vertices[(k + 1) % 3])];
        // The mesh is a disc around the player. For a disc without holes this sum (Euler's formula) is 1, and
        // each hole or crack takes 1 from it.
        EXPECT_EQ(mesh.vertex_count - int(edges.size()) + mesh.face_count, 1) << altitude;
    }
}

// The surface is rebuilt in many steps, one in each frame. Queries the altitude of the player's ship after
// each step, and once more after the origin of all coordinates has moved to the ship.
TEST_F(fractal, the_altitude_stays_the_same_while_the_mesh_is_rebuilt_or_the_origin_moves) {
    scene_hold_ship(MEADOW, 900);  // 900 above the mean radius
    scene_build_ground();
    const float altitude = ship_altitude();
    scene_repeat_until([altitude] {
        frsd_cull_sd_fractal_poly_faces();  // does the next step of building the surface
        EXPECT_EQ(ship_altitude(), altitude) << fr_fractal_state;
        return fr_fractal_state == FR_PHASE_CYCLE_START || HasFailure();
    });
    nv_centre_origin();
    EXPECT_NEAR(ship_altitude(), altitude, 0.1);
    EXPECT_LT(mt_det_distance(fr_fractal_poly->origin, fr_planet->object->position), 0.1)
        << "the surface must have moved together with the planet";
}

// Between 3 and 3.5 radii nothing changes. Otherwise a ship near the limit could load and leave the surface
// again and again.
TEST_F(fractal, a_surface_is_loaded_within_three_radii_and_left_beyond_three_and_a_half) {
    PLT_planet& earth = *fr_planet;
    // Moves the player's ship to this distance from Earth's centre, and returns whether Earth is loaded then.
    const auto is_loaded_at = [&](double radii) {
        hwsh_player().object->position =
            mt_add_vector(earth.object->position, {0, 1, 0}, radii * earth.outer_radius);
        scene_run_frames(2);
        return fr_planet == &earth;
    };
    EXPECT_FALSE(is_loaded_at(3.6));
    EXPECT_FALSE(fr_load_pending);
    EXPECT_FALSE(is_loaded_at(3.1));
    EXPECT_TRUE(is_loaded_at(2.9));
    EXPECT_TRUE(is_loaded_at(3.4));
    EXPECT_EQ(nv_local_planet, EARTH_BODY);
    // A jump to another planet leaves the surface immediately.
    sl_jump_to_planet(pl_planets[MARS_BODY]);
    EXPECT_FALSE(fr_planet || fr_load_pending || fr_surface_active);
}

// A surface is built in phases, a step in each frame. If the player changes the settings meanwhile, the game
// begins again and builds the whole surface immediately.
TEST_F(fractal, restarting_the_surface_in_any_phase_leaves_it_complete) {
    scene_hold_ship(MEADOW, 900);
    scene_build_ground();
    const float altitude = ship_altitude();
    for (const FRT_phase phase :
         {FR_PHASE_DESIGNS, FR_PHASE_PAINT_PLANET, FR_PHASE_TESSELLATE, FR_PHASE_WAIT}) {
        fr_load_fractal(*fr_planet);
        // In spite of its name, this function builds a little of the surface.
        const auto do_next_step = frsd_cull_sd_fractal_poly_faces;
        scene_repeat_until([phase] { return fr_fractal_state == phase; }, do_next_step);
        do_next_step();  // the first step of this phase
        // Completes the surface immediately, as the game does when the player changes a setting.
        fr_execute_fractal_state(FR_PHASE_CYCLE_START);
        ASSERT_TRUE(fr_surface_active) << phase;
        EXPECT_EQ(ship_altitude(), altitude) << phase;
    }
}

TEST_F(fractal, loading_a_surface_again_leaves_no_models_behind) {
    const auto count_models = [] {
        return std::count_if(in_poly_table, in_poly_table + INT_POLY_TABLE_ROWS,
                             [](const INT_poly_table& row) { return row.poly_def; });
    };
    scene_build_ground();
    const auto models = count_models();
    for (int i = 0; i < 3; ++i) {
        fr_load_fractal(*fr_planet);
        scene_build_ground();
    }
    EXPECT_EQ(count_models(), models);
}

TEST_F(fractal, eruptions_start_in_the_crater_above_its_floor) {
    scene_hold_ship(VOLCANO, 6'000);
    scene_build_ground();
    ASSERT_GT(fr_volcano_done_count, 0);
    float altitude;
    int32_t type;
    fr_det_pos_altitude(fr_det_world_point(*fr_fractal_poly, fr_volcanoes_done[0].vent), altitude, &type);
    EXPECT_EQ(type, FR_VOLCANO_CRATER);
    EXPECT_GT(altitude, 0);
}

TEST_F(fractal, grass_and_waves_appear_only_if_the_settings_say_so) {
    for (const int on : {1, 0}) {
        op_user_options.grass = op_user_options.waves = on;
        fr_load_fractal(*fr_planet);  // builds the surface again, with the new settings
        view_ground({.place = MEADOW, .height = 30, .look_down = 0, .sun_angle = 45});
        EXPECT_EQ(frgr_count_tufts() > 1'000, on);
        EXPECT_LE(frgr_count_tufts(), 255 * 39) << "there is room for 39 tufts on each of 255 faces";
        view_ground({.place = COAST, .height = 100, .look_down = 0, .sun_angle = 45});
        EXPECT_EQ(frwv_wave_count > 0, on);
        constexpr int MODEL_INDICES = 4 * 11 * 19 * 6;  // 4 strips of 11 x 19 quads, with 6 indices each
        EXPECT_EQ(frwv_model.index_count, on ? MODEL_INDICES : 0) << "the model that all waves share";
    }
}

// Grass and small plants grow only on faces near the player, and not on cliffs. The game keeps a list of the
// faces where they can grow. Turns all ground into cliffs: the list must then be empty.
TEST_F(fractal, no_grass_or_plants_grow_on_cliffs) {
    view_ground({.place = MEADOW, .height = 30, .look_down = 0, .sun_angle = 45});
    // Fill the list of faces where plants can grow. This fails while the faces of a new surface are being
    // split, so go on building the surface until it succeeds.
    for (int step = 0; step < 500 && fr_det_near_faces_p1(sc_camera_pos); ++step)
        frsd_cull_sd_fractal_poly_faces();
    ASSERT_GT(frnr_near_face_count, 0);
    for (int i = 0; i < fr_fractal_poly->face_count; ++i) fr_fractal_poly->faces[i].type = PL_CLIFF;
    fr_det_near_faces_p1(sc_camera_pos);
    EXPECT_EQ(frnr_near_face_count, 0);
}

// The water must be shallower 500 units ahead of a wave than under the wave.
TEST_F(fractal, waves_lie_over_water_and_run_towards_the_land) {
    op_user_options.waves = 1;
    view_ground({.place = COAST, .height = 100, .look_down = 0, .sun_angle = 45});
    op_user_options.waves = 0;
    ASSERT_GT(frwv_wave_count, 20);
    for (const FRWVT_wave& wave : std::span(frwv_waves, size_t(frwv_wave_count))) {
        const MTT_vector place = fr_fractal_poly->origin + wave.position;
        MTT_vector ahead = {0, 0, 1};
        mt_rotate_point(ahead, wave.x_angle, wave.y_angle, wave.z_angle);
        // Returns the depth of the water this far ahead of the wave. The wave lies on the surface of the sea,
        // and altitudes are counted from the sea floor, so the depth is the altitude.
        const auto det_depth = [&](double distance) {
            float altitude;
            fr_det_pos_altitude(mt_add_vector(place, ahead, distance), altitude);
            return altitude;
        };
        EXPECT_GT(det_depth(0), 0);
        EXPECT_LT(det_depth(500), det_depth(0));
    }
}

// The game draws a wave only if a sphere of the radius `size` around it is in view. So the moving model may
// reach only a little beyond this sphere.
TEST_F(fractal, waves_never_outgrow_their_size) {
    op_user_options.waves = 1;
    frwv_reset_waves();
    const float size = sqrtf(fr_base_face_area) / 16;  // radius of the waves' model in world units
    for (int step = 0; step < 500; ++step) {
        frwv_animate_waves();
        for (int i = 0; i < frwv_model.vertex_count; ++i) {
            const D3DT_vertex& v = frwv_model.vertices[i];
            ASSERT_LT(mt_vector_length({v.x, v.y, v.z}), 1.1f * size) << "in frame " << step;
        }
    }
    op_user_options.waves = 0;
}

// Counts the neighbours of a face: those that share an edge (two corners) with it, and those that share a
// single corner. Then counts only the neighbours that meet at the face's first corner.
TEST_F(fractal, faces_around_a_face_or_a_corner_are_found) {
    scene_hold_ship(MEADOW, 900);
    scene_build_ground();
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    constexpr int FACE = 0;  // a face that isn't at the rim of the surface, so it has all its neighbours
    constexpr int ALL_CORNERS = -1;
    const FRT_adjacent_faces all = fr_find_adj_faces(mesh, FACE, ALL_CORNERS);
    EXPECT_EQ(all.at_edge_count, 3);
    EXPECT_EQ(all.at_corner_count, 9);
    const FRT_adjacent_faces at_first = fr_find_adj_faces(mesh, FACE, mesh.faces[FACE].vertices[0]);
    EXPECT_EQ(at_first.at_edge_count, 2);
    EXPECT_EQ(at_first.at_corner_count, 3);
}

// Looks straight down on Earth from space, in a picture of 320 x 240 pixels, and clicks beside the planet and
// on it.
TEST_F(fractal, a_click_on_a_planet_puts_the_ship_above_the_clicked_ground) {
    PLT_planet& earth = *fr_planet;
    scene_hold_ship(OPEN_SEA, 3 * earth.radius, 90);
    const RNT_view view = {
        .left = 0, .right = 320, .top = 0, .bottom = 240, .focal_length = 280, .in_window = false};
    EXPECT_FALSE(fr_land_at_site(earth, 0, 0, view)) << "a click beside the planet";
    ASSERT_TRUE(fr_land_at_site(earth, 160, 120, view));
    EXPECT_TRUE(fr_surface_active);
    EXPECT_GT(ship_altitude(), 0);
}

// frts_create_face_markers, which only tests call, marks the faces of the sea with small red triangles.
TEST_F(fractal, faces_of_the_sea_can_be_marked) {
    view_ground({.place = OPEN_SEA, .height = 100, .look_down = 0, .sun_angle = 45});
    EXPECT_GT(frts_create_face_markers(), 0);
}
