// The models of suns, planets and moons, their ground and settlements, and the nebula behind them.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"
#include "planets/atmosphere.h"
#include "planets/nebula.h"
#include "planets/planet_solid.h"
#include "planets/texture/texture_utility.h"
#include "scenes/galaxy.h"
#include "support/bodies.h"
#include "support/solid.h"

struct planet_models : testing::Test {
    static void SetUpTestSuite() { start_bodies(); }
    void TearDown() override { scene_leave_system(); }
};

// Returns a planet of Sol with this type, body number and radius, and nothing else set.
static PLT_planet make_body(int type, int body_id, float radius) {
    PLT_planet body;
    pl_clear_planet(body);
    body.star_index = gl_sol_index;
    body.hip_id = 0;
    body.body_id = body_id;
    body.type = uint8_t(type);
    body.parent_type = SL_PARENT_SUN_TYPE;
    body.parent_radius = SL_SUN_RADIUS;
    body.radius = radius;
    body.texture_slot = BM_SOLID_BODIES.first + body_id;
    return body;
}

// Returns the number of faces with this terrain.
static int count_faces(const SDT_work_poly& mesh, int kind) {
    return int(std::count_if(mesh.faces, mesh.faces + mesh.face_count,
                             [kind](const SDT_face& face) { return face.kind == kind; }));
}

// Checks the four spheres, from coarse to fine, from which all planets are made.
TEST_F(planet_models, spheres_are_round_and_closed) {
    const struct {
        const SDT_work_poly* mesh;
        int vertices, faces;
    } cases[] = {{pl_tiny_planet_mesh, 32, 60},
                 {pl_small_planet_mesh, 122, 240},
                 {pl_medium_planet_mesh, 1'026, 2'048},
                 {pl_large_planet_mesh, 4'098, 8'192}};
    for (const auto& [mesh, vertices, faces] : cases) {
        SCOPED_TRACE(mesh->name);
        EXPECT_EQ(mesh->vertex_count, vertices);
        EXPECT_EQ(mesh->face_count, faces);
        EXPECT_TRUE(faces_outwards(mesh->vertices, mesh->faces, mesh->face_count));
        for (int i = 0; i < mesh->vertex_count; ++i)
            ASSERT_NEAR(mt_vector_length(mesh->vertices[i]), PL_SPHERE_RADIUS, 0.2);
    }
}

// A corona is a model of rays around a sun: thin triangles that begin in the sun's middle. Measures one ray
// in each of 100 frames.
TEST_F(planet_models, the_rays_of_coronas_grow_and_shrink_between_two_lengths) {
    pl_create_coronas();
    const struct {
        uint16_t row;  // of the corona's model in the Poly Table
        int vertices;
        double shortest, longest;  // expected lengths of the rays, in units of the model
    } cases[] = {{pl_sun_corona, 3'391, 0.97, 1.13}, {pl_star_corona, 91, 1.07, 1.23}};
    for (const auto& [row, vertices, shortest, longest] : cases) {
        const INT_d3d_poly_def& corona = *sp_find_model(row);
        ASSERT_EQ(corona.vertex_count, vertices);
        float least = 2, greatest = 0;
        for (int frame = 0; frame < 100; ++frame) {
            pl_animate_coronas();
            const D3DT_vertex& v = corona.vertices[1 + frame % (vertices - 1)];  // vertex 0 is the centre
            const float length = mt_vector_length({v.x, v.y, v.z});
            least = std::min(least, length);
            greatest = std::max(greatest, length);
        }
        EXPECT_NEAR(least, shortest, 0.001);
        EXPECT_NEAR(greatest, longest, 0.001);
    }
    sp_release_model(pl_sun_corona);
    sp_release_model(pl_star_corona);
}

// Returns a planet of this type with 20 cities and the greatest radius that a solid planet can have.
static PLT_planet& make_largest_planet(int type) {
    constexpr int BODY_NUMBER = 3;
    constexpr float GREATEST_RADIUS = 202'999;
    static PLT_planet body;
    body = make_body(type, BODY_NUMBER, GREATEST_RADIUS);
    body.city_count = 20;
    body.continent_count = 3;
    pl_generate_details(body, nullptr);
    return body;
}

// A city has two to three million inhabitants on a planet of the usual size. The surface of the largest
// planet is 2.1 times as large, and its cities have 2.1 times as many inhabitants.
TEST_F(planet_models, cities_of_large_planets_have_more_inhabitants) {
    for (int type : {PL_RED_ROCK, PL_LIFE, PL_RED_DESERT}) {
        const PLT_planet& body = make_largest_planet(type);
        for (int i = 0; i < body.city_count; ++i) {
            EXPECT_GE(body.cities[i].population, 4'204'000u);
            EXPECT_LE(body.cities[i].population, 6'305'000u);
        }
    }
}

// Checks how far each vertex of a planet's model is from the planet's centre. body.vertex_heights has a
// number for each vertex: 0.5 is the level of the sea, and 1 a high mountain.
TEST_F(planet_models, land_rises_from_the_sea_floor_and_stays_below_the_air) {
    for (int type : {PL_RED_ROCK, PL_LIFE, PL_RED_DESERT}) {
        SCOPED_TRACE(type);
        PLT_planet& body = make_largest_planet(type);
        const SDT_work_poly& mesh = pl_generate_planet_poly_def(body);
        const double radius = body.radius, highest = body.terrain_height;
        for (int i = 0; i < mesh.vertex_count; ++i) {
            // `above_sea` is 0 at the level of the sea and 1 on a high mountain. Land rises with the
            // square of this number. The sea floor is cut off at -0.06.
            const double above_sea = 2 * body.vertex_heights[i] - 1;
            const double rise = above_sea > 0 ? above_sea * above_sea : std::max(above_sea, -0.06);
            const double length = mt_vector_length(mesh.vertices[i]);
            ASSERT_NEAR(length, radius + highest * rise, 0.1);
            ASSERT_LT(length, radius * 1.07) << "above the planet's air";
        }
        if (type == PL_LIFE)  // only planets without life have craters
            EXPECT_EQ(count_faces(mesh, PL_CRATER), 0);
        else
            EXPECT_LE(count_faces(mesh, PL_CRATER), 70);
    }
}

// Builds 30 small planets of rock and counts the faces that are craters.
TEST_F(planet_models, small_rocks_have_30_to_70_craters) {
    int fewest = 100, most = 0;
    for (int i = 1; i <= 30; ++i) {
        static PLT_planet body;
        body = make_body(PL_BROWN_ROCK, i, 20'000);
        const int craters = count_faces(pl_generate_planet_poly_def(body), PL_CRATER);
        fewest = std::min(fewest, craters);
        most = std::max(most, craters);
    }
    EXPECT_GE(fewest, 29);  // 30 craters, two of which may share a face
    EXPECT_LE(most, 70);
    EXPECT_GT(most - fewest, 20);
}

// The ground of a planet consists of triangular faces. The heights of its three corners decide whether a face
// is sea, shore, grass, tundra, rock or snow.
TEST_F(planet_models, the_corners_of_a_face_decide_its_terrain) {
    static PLT_planet body;
    // The terrain height at which each terrain begins: sea, beach, grass, tundra, rock and snow
    const float starts[] = {-1, 0.53f, 0.56f, 0.66f, 0.74f, 0.82f};
    std::copy(std::begin(starts), std::end(starts), body.level_start);
    constexpr float SEA = 0.4f, BEACH = 0.54f, GRASS = 0.6f, TUNDRA = 0.7f, ROCK = 0.8f, SNOW = 0.82f;
    constexpr float INVALID = -2;  // lower than the sea begins: the game treats this as snow
    const struct {
        float heights[3];  // terrain heights of the corners
        int kind;          // expected terrain
    } cases[] = {
        {{SEA, SEA, SEA}, PL_SEA},
        // Shores between sea and beach: PL_SHORE, plus 1, 2 and 4 if the first, second and third corner lies
        // on the beach.
        {{BEACH, SEA, SEA}, PL_SHORE + 1},
        {{SEA, BEACH, SEA}, PL_SHORE + 2},
        {{BEACH, BEACH, SEA}, PL_SHORE + 1 + 2},
        {{SEA, SEA, BEACH}, PL_SHORE + 4},
        {{BEACH, SEA, BEACH}, PL_SHORE + 1 + 4},
        {{SEA, BEACH, BEACH}, PL_SHORE + 2 + 4},
        // Other faces with a corner in the sea
        {{BEACH, GRASS, SEA}, PL_SHORE},
        {{SEA, SEA, SNOW}, PL_SHORE},
        // Faces without a corner in the sea get the lowest terrain of their corners, if at least two corners
        // have it.
        {{GRASS, GRASS, ROCK}, PL_GRASS},
        {{0.53f, 0.53f, 0.53f}, PL_GRASS},  // three corners on a beach: there is no terrain "beach", so grass
        {{SNOW, SNOW, INVALID}, PL_SNOW},
        // If only one corner has the lowest terrain, the face gets the next higher terrain.
        {{BEACH, TUNDRA, TUNDRA}, PL_TUNDRA},
        {{TUNDRA, ROCK, SNOW}, PL_ROCK},
        {{ROCK, SNOW, SNOW}, PL_SNOW},
    };
    for (const auto& c : cases)
        EXPECT_EQ(plsl_det_face_terrain(body, c.heights), c.kind)
            << c.heights[0] << " " << c.heights[1] << " " << c.heights[2];
}

// Returns a checksum of the records and models of all bodies in the system. Leaves out where the models lie
// in memory (pointers and model_slot), because this may differ between visits.
static uint64_t sum_system() {
    uint64_t sum = UT_EMPTY_CHECKSUM;
    for (int i = 0; i < pl_planet_count; ++i) {
        static PLT_planet body;
        body = pl_planets[i];
        body.model_slot = 0;
        for (const RNT_poly_object* object : {body.object, body.atmos_object}) {
            if (!object) continue;
            const int32_t angles[] = {object->x_angle, object->y_angle, object->z_angle};
            sum = ut_add_to_checksum(sum, angles, sizeof angles);
            const INT_d3d_poly_def& model = *sp_find_model(object->model);
            sum =
                ut_add_to_checksum(sum, model.vertices, size_t(model.vertex_count) * sizeof *model.vertices);
            sum = ut_add_to_checksum(sum, model.indices, size_t(model.index_count) * sizeof *model.indices);
        }
        body.object = body.atmos_object = nullptr;
        // Leaves out the end of the record, the terrain heights. A wrong height would also change the
        // vertices of the model, which are in the checksum already.
        sum = ut_add_to_checksum(sum, &body, offsetof(PLT_planet, vertex_heights));
    }
    return sum;
}

// Returns how many records are in use: models, rows of the Poly Table (through which the game finds models),
// and drawables.
static int count_used_records() {
    int used = 0;
    for (int c = 1; c <= INT_CLASSES; ++c)
        for (int i = 0; i < in_poly_classes[c].records; ++i) used += in_poly_defs[c][i].vertex_count != 0;
    for (int i = 0; i < INT_POLY_TABLE_ROWS; ++i) used += in_poly_table[i].poly_def != nullptr;
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) used += in_polygons[i].in_use;
    return used;
}

// Enters a system, then nine others, and then the first one again. Stars are given by their Hipparcos
// numbers.
TEST_F(planet_models, systems_leave_nothing_behind_and_are_the_same_when_entered_again) {
    // The models of the trees in stations stay in memory after a system was left. So a first system must have
    // been entered before the used records are counted.
    scene_enter_system(0);
    scene_leave_system();
    const int empty = count_used_records();
    scene_enter_system(70890);  // Proxima Centauri
    const uint64_t first = sum_system();
    for (int hip : {0, 53740, 11767, 16537, 8102, 32349, 37279, 91262, 97649, 70890}) {
        scene_enter_system(hip);
        // Each body uses at least a model, a row in the table of models and an object to draw.
        EXPECT_GT(count_used_records(), empty + 3 * pl_planet_count);
    }
    EXPECT_EQ(sum_system(), first);
    // At the end of a jump the game builds the model of the nearest planet a second time. This must change
    // nothing.
    for (int i = 0; i < pl_planet_count; ++i) {
        const int32_t tilt = pl_planets[i].object->x_angle;
        pl_generate_planet_structure(pl_planets[i]);
        EXPECT_EQ(pl_planets[i].object->x_angle, tilt) << pl_planets[i].name;
    }
    EXPECT_EQ(sum_system(), first);
    scene_leave_system();
    EXPECT_EQ(count_used_records(), empty);
}

// Players can choose the size of planet textures. That must not change the ground or the cities.
TEST_F(planet_models, the_size_of_a_texture_does_not_change_the_ground) {
    const auto sum_ground = [] {  // returns a checksum of all models and of the first city on each body
        uint64_t sum = UT_EMPTY_CHECKSUM;
        for (int i = 0; i < pl_planet_count; ++i) {
            const RNT_poly_object& object = *pl_planets[i].object;
            const INT_d3d_poly_def& model = *sp_find_model(object.model);
            sum = ut_add_to_checksum(sum, &object.x_angle, sizeof object.x_angle);
            sum =
                ut_add_to_checksum(sum, model.vertices, size_t(model.vertex_count) * sizeof *model.vertices);
            constexpr size_t ALL_BUT_MARKET = offsetof(PLT_city, market);
            sum = ut_add_to_checksum(sum, &pl_planets[i].cities[0], ALL_BUT_MARKET);
        }
        return sum;
    };
    scene_enter_system(70890);  // Proxima Centauri
    const uint64_t first = sum_ground();
    // Sets the width of the textures of solid planets and of gas giants, in pixels.
    const auto set_edges = [](int solid, int giant) {
        for (int slot = BM_SOLID_BODIES.first; slot <= BM_SOLID_BODIES.last; ++slot)
            txut_create_texture_map(solid, solid, BM_NO_PIXELS, TX_MAKE_TEXTURE, bm_textures[slot]);
        for (int slot = BM_GAS_GIANTS.first; slot <= BM_GAS_GIANTS.last; ++slot)
            txut_create_texture_map(giant, giant, BM_NO_PIXELS, TX_MAKE_TEXTURE, bm_textures[slot]);
    };
    set_edges(64, 1'024);
    scene_enter_system(70890);
    EXPECT_EQ(sum_ground(), first);
    set_edges(256, 512);  // the usual widths of the textures, for the other tests
}

// Players know the cities and towns of these 20 systems, so all of them must stay where they are. The
// checksum covers what decides their positions: the texture of each body, from which its ground is built, and
// the face of the ground on which each city and town stands.
TEST_F(planet_models, cities_of_the_nearest_systems_stay_where_they_are) {
    uint64_t sum = UT_EMPTY_CHECKSUM;
    gl_sort_near_stars(gl_sol_index);
    for (int n = 0; n < 20; ++n) {
        const int star = gl_near_index[n], hip = gl_galaxy_db[star].hip;
        SCOPED_TRACE("Hipparcos " + std::to_string(hip));
        scene_enter_system(hip);  // makes the bodies and their ground, in pl_planets
        // Makes the system's bodies a second time, in gl_planets, as the galactic map does: without ground.
        sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, 0,
                                 SL_PREVIEW);
        for (int i = 0; i < pl_planet_count; ++i) {
            const PLT_planet& body = pl_planets[i];
            EXPECT_EQ(body.city_count, gl_planets[i].city_count) << "no ground for a city: " << body.name;
            EXPECT_EQ(body.base_count, gl_planets[i].base_count) << "no ground for a town: " << body.name;
            sum = ut_add_to_checksum(sum, &body.text_temp, sizeof body.text_temp);
            sum = ut_add_to_checksum(sum, &body.text_seed, sizeof body.text_seed);
            if (i == 0) continue;  // the sun has no cities; its record holds the system's total
            for (int k = 0; k < body.city_count + body.base_count; ++k)
                sum = ut_add_to_checksum(sum, &body.cities[k].site_face, sizeof body.cities[k].site_face);
        }
    }
    EXPECT_EQ(sum, 14517506696852972195u);
}

// The nebulae of a star must never change: players know them.
TEST_F(planet_models, every_star_keeps_its_nebula_template) {
    const struct {
        int32_t hip;
        int chosen;  // index of the template from which the nebula's texture is painted
    } cases[] = {{0, 7}, {32'349, 1}, {70'890, 7}, {91'262, 3}};
    for (const auto& [hip, chosen] : cases) {
        nb_create_dim_mesh(hip);
        EXPECT_EQ(nb_choose_template(), chosen) << hip;
    }
}

// The dim nebula of a star must never change. It is a model of coloured blobs around the player. Colour, size
// and number of blobs are random, seeded with the star's Hipparcos number.
TEST_F(planet_models, the_dim_nebula_follows_from_the_star) {
    const struct {
        int32_t hip;
        uint32_t colour;
        int size, blobs, vertices, faces;
    } cases[] = {{0, 0x108888, 8'087, 6, 561, 924}, {32'349, 0x890000, 14'250, 9, 627, 1'082}};
    for (const auto& c : cases) {
        const SDT_work_poly& mesh = nb_create_dim_mesh(c.hip);
        EXPECT_EQ(std::tuple(nb_colour, nb_size, nb_blob_count, mesh.vertex_count, mesh.face_count),
                  std::tuple(c.colour, c.size, c.blobs, c.vertices, c.faces));
    }
}
