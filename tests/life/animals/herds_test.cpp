// The animals of Earth's grassland: how they move, die and reappear. The whole game runs, with the player's
// ship above the animals.
#include "life/animals/herds.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <span>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "life/plants/vegetation.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/herds.h"
#include "scenes/patience.h"
#include "starmap/life_pages.h"
#include "structures/cities/city.h"
#include "support/files.h"
#include "support/ground.h"
#include "support/own_folder.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "weapons/explosion.h"

namespace {

constexpr int EARTH = 3, MARS = 4;

// Identifies an animal, also after the surface was rebuilt: by two numbers that belong to the triangle of the
// ground (the face) on which it lives.
using Id = std::pair<uint32_t, uint32_t>;
Id id_of(const FRANT_animal& animal) {
    return {animal.id.history, animal.id.path};
}

// Returns all animals of the surface, including dead ones.
std::span<FRANT_animal> all_animals() {
    return {fran_active.animals, size_t(fran_active.count)};
}

FRANT_animal& find(const Id& id) {
    const auto found = std::ranges::find(all_animals(), id, id_of);
    if (found == all_animals().end()) throw std::runtime_error("the animal is gone");
    return *found;
}

FRANT_animal& find_nearest_walker() {
    return *std::ranges::min_element(all_animals(), {}, [](const FRANT_animal& a) {
        return a.dead || sdan_is_flier(*a.slot.animal) ? 1e30 : mt_det_distance(a.position, sc_camera_pos);
    });
}

// Turns a direction from the animal's own axes into the world. The animal looks along +z, and its belly is at
// +y.
MTT_vector turned(MTT_vector direction, const FRANT_animal& animal) {
    mt_rotate_point(direction, animal.x_angle, animal.y_angle, animal.z_angle);
    return direction;
}

// Returns the height of the animal's feet above the ground.
double det_height(const FRANT_animal& animal) {
    float altitude = 0;
    EXPECT_EQ(fr_det_pos_altitude(animal.position, altitude), 0);
    return altitude - sdan_standing_height(*animal.slot.animal);
}

struct herds : testing::Test {
    static constexpr double HEIGHT = 200;  // of the player's ship above the ground
    static inline double level;            // height of the ground below the ship
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game();
    }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        scene_fly_beside(EARTH);
        scene_enter_ground(SOL, EARTH);
        level = scene_det_ground_level(SCENE_GRASSLAND);
        scene_view_herds(SCENE_GRASSLAND, HEIGHT);
        run_one_frame();
    }
    // Runs one frame with the player's ship held at HEIGHT above the ground.
    static void run_one_frame() {
        constexpr double PITCH = 10;  // the ship looks a little down
        scene_hold_ship(SCENE_GRASSLAND, level + HEIGHT, PITCH);
        main_step();
    }
    // Runs frames until the surface has been rebuilt this many times.
    static void rebuild_surface(uint32_t count) {
        const uint32_t end = fr_cycle_count + count;
        scene_repeat_until([end] { return fr_cycle_count >= end; }, run_one_frame);
    }
    // Hits the animal with the projectile of a gun. Returns false if the animal can't be hit.
    static bool shoot(const FRANT_animal& animal, int damage) {
        LFT_shot shot = {.kind = LF_ROUND,
                         .position = animal.position,
                         .x_angle = 0,
                         .y_angle = 0,
                         .z_angle = 0,
                         .reach = 10,
                         .damage = damage};
        return fran_det_animal_hits(shot);
    }
};

// Watches all animals near the player for 2,000 frames. Meanwhile the surface is rebuilt, and the origin of
// all coordinates moves with the player. No animal may jump from one frame to the next. Walkers must stand
// upright on the ground, and fliers fly above it.
TEST_F(herds, animals_rest_walk_run_and_fly_smoothly) {
    const Own_folder folder;
    const Error_log log;
    const std::string empty = log.text();
    std::map<Id, MTT_vector> places;  // last position of each animal, from the planet's centre
    std::set<int> motions;
    // For all flying animals together: the number of measurements, the sum of the measured heights, and the
    // sum of the cosines of the measured tilts.
    double flights = 0, flight_height = 0, flight_upright = 0;
    const uint32_t first_cycle = fr_cycle_count;
    for (int frame = 0; frame < 2'000; ++frame) {
        // Now and then move the origin of all coordinates to the ship, which for this moment is 200 or 3,200
        // units above the ground.
        if (frame % 97 == 0) {
            scene_hold_ship(SCENE_GRASSLAND, level + HEIGHT + frame % 2 * 3'000);
            nv_centre_origin();
        }
        run_one_frame();
        for (const FRANT_animal& animal : all_animals()) {
            // Only look at animals nearby that the game moves (`awake`); dead ones, for example, aren't
            // awake. If an animal walks away, forget its last position: it may come back from another
            // direction.
            if (!animal.awake || mt_det_distance(animal.position, sc_camera_pos) > 3'000) {
                if (animal.awake) places.erase(id_of(animal));
                continue;
            }
            SCOPED_TRACE(frame);
            const MTT_vector place = animal.position - fr_fractal_poly->origin;
            const SDANT_animal& kind = *animal.slot.animal;
            const bool flier = sdan_is_flier(kind);
            // An animal can walk up to one step beyond its target. When it starts to walk again, the game
            // first moves it back to the target, and then by its next step. So it may move by two steps in
            // one frame.
            const double step = kind.motions[flier ? SDAN_FLY : SDAN_RUN].speed;
            if (const auto last = places.find(id_of(animal)); last != places.end()) {
                ASSERT_LT(mt_det_distance(place, last->second), 2 * step + 0.5);
            }
            places[id_of(animal)] = place;
            motions.insert(animal.slot.motion);
            if (frame % 50 != 0) continue;  // to save time, makes the other checks only now and then

            ASSERT_EQ(animal.slot.motion == SDAN_FLY, flier);
            if (animal.slot.motion != SDAN_STAND) {  // the animal must look where it goes
                ASSERT_GT(mt_dot_product(turned({0, 0, 1}, animal), animal.velocity), 0.6 * animal.speed);
            }
            const double upright = mt_dot_product(turned({0, 1, 0}, animal), animal.down);
            if (!flier) {
                ASSERT_GT(upright, 0.99);
                ASSERT_NEAR(det_height(animal), 0, 15);
                continue;
            }
            ASSERT_NEAR(det_height(animal), 1'000, 500);  // fliers sink and climb while they turn
            ++flights;
            flight_height += det_height(animal);
            flight_upright += upright;
        }
    }
    ASSERT_GT(flights, 40);
    EXPECT_NEAR(flight_height / flights, 1'050, 100);
    EXPECT_GT(flight_upright / flights, 0.8);
    EXPECT_EQ(motions.size(), size_t(SDAN_MOTIONS));
    EXPECT_GT(places.size(), 20u);
    EXPECT_GT(fr_cycle_count - first_cycle, 3u);
    EXPECT_EQ(log.text(), empty);
}

// A walking animal changes its heading immediately, but is drawn as if it turned evenly within 10 ticks. So
// even if it turns round by 180 degrees, it is drawn turning by only 18 degrees in each tick.
TEST_F(herds, animals_are_drawn_turning_smoothly) {
    constexpr int TICKS = 11;  // after this time, an animal must be drawn with its real heading
    // Returns the direction in which the drawn animal looks, and checks that it is drawn upright.
    const auto det_shown = [](const FRANT_animal& animal) {
        int32_t x, y, z;
        fran_det_shown_angles(animal, x, y, z);
        MTT_vector ahead = {0, 0, 1}, belly = {0, 1, 0};
        mt_rotate_point(ahead, x, y, z);
        mt_rotate_point(belly, x, y, z);
        EXPECT_GT(mt_dot_product(belly, animal.down), 0.99);
        return ahead;
    };
    // Returns the angle between two directions in degrees.
    const auto det_turn = [](const MTT_vector& a, const MTT_vector& b) {
        return acos(std::clamp(mt_dot_product(a, b), -1.0, 1.0)) * 180 / MT_PI;
    };
    int sharp_turns = 0;
    for (int i = 0; i < fran_active.count; i += 50) {
        FRANT_animal animal = all_animals()[i];  // a copy; the animal itself stays where it is
        if (sdan_is_flier(*animal.slot.animal)) continue;
        // `straight` counts the ticks since the animal last changed its heading.
        for (int tick = 0, straight = 0; tick < 2'000; ++tick, ++straight) {
            const MTT_vector shown = det_shown(animal), heading = turned({0, 0, 1}, animal);
            fran_move_animal(animal);
            ASSERT_LT(det_turn(shown, det_shown(animal)), 18.1);
            const double bend = det_turn(heading, turned({0, 0, 1}, animal));
            if (bend > 0.1) straight = 0;
            sharp_turns += bend > 60;
            if (straight < TICKS) continue;  // the drawn animal may not have reached its new heading yet
            ASSERT_LT(det_turn(det_shown(animal), turned({0, 0, 1}, animal)), 0.1);
        }
    }
    EXPECT_GT(sharp_turns, 20);
}

// Whenever the surface is rebuilt, all its animals are created again. A wounded animal must keep its damage
// then, and a dead animal must stay dead.
TEST_F(herds, an_animal_dies_at_10_damage_and_stays_dead) {
    const Id id = id_of(find_nearest_walker());
    hwex_clear_fragments();
    ASSERT_TRUE(shoot(find(id), 7));
    rebuild_surface(1);
    EXPECT_FALSE(find(id).dead);
    ASSERT_TRUE(shoot(find(id), 3)) << "the last 3 of the 10 damage";
    EXPECT_EQ(hwex_count_fragments(), find(id).slot.animal->part_count) << "one for each part of the animal";
    EXPECT_FALSE(shoot(find(id), 3)) << "a dead animal can't be hit";

    const int awake = fran_counts.awake;  // living animals near the player, counted in each frame
    run_one_frame();
    constexpr int OTHERS = 3;  // animals that can come near or go away meanwhile
    EXPECT_NEAR(fran_counts.awake, awake - 1, OTHERS);
    rebuild_surface(3);
    EXPECT_TRUE(find(id).dead);
    EXPECT_FALSE(find(id).awake);
}

// Shots miss a new animal until the game has moved it for the first time, in the next frame.
TEST_F(herds, new_animals_can_be_hit_after_the_next_frame) {
    scene_repeat_until([] { return fr_fractal_state == FR_PHASE_ACTIVE_ANIMALS; }, run_one_frame);
    run_one_frame();
    EXPECT_FALSE(shoot(find_nearest_walker(), 10));
    run_one_frame();
    const FRANT_animal& animal = find_nearest_walker();
    EXPECT_TRUE(shoot(animal, 10));
    EXPECT_TRUE(animal.dead);
}

TEST_F(herds, drawing_animals_in_a_window_does_not_move_them) {
    const std::vector<FRANT_animal> before(all_animals().begin(), all_animals().end());
    const uint32_t random = mt_random_state;
    constexpr bool IN_WINDOW = true;
    rn_render_scene({0, 300, 0, 200, 100, IN_WINDOW});  // 300 x 200 pixels
    EXPECT_EQ(mt_random_state, random);
    for (size_t i = 0; i < before.size(); ++i) {
        ASSERT_EQ(all_animals()[i].ticks, before[i].ticks);
        ASSERT_EQ(all_animals()[i].slot.frame, before[i].slot.frame);
        ASSERT_EQ(all_animals()[i].awake, before[i].awake);
    }
}

// The player flies into space (one planet's radius high) and back, and then to Mars. There are no animals
// while the player is in space, and none on Mars.
TEST_F(herds, the_same_ground_always_has_the_same_animals) {
    // Returns which kind of animal lives on each triangle (face) of the ground.
    const auto list_kinds = [] {
        std::map<Id, int> kinds;
        for (const FRANT_animal& animal : all_animals()) kinds[id_of(animal)] = animal.slot.design;
        return kinds;
    };
    const std::map<Id, int> first = list_kinds();
    std::set<int> designs;
    for (const auto& [id, design] : first) designs.insert(design);
    EXPECT_EQ(designs.size(), size_t(SDAN_PLANET_ANIMALS));

    view_ground({.place = SCENE_GRASSLAND, .height = fr_planet->radius, .look_down = 90, .sun_angle = 60});
    EXPECT_EQ(fran_active.count, 0);
    scene_view_herds(SCENE_GRASSLAND, HEIGHT);
    EXPECT_TRUE(list_kinds() == first);

    scene_enter_ground(SOL, MARS);
    EXPECT_EQ(fran_active.count, 0);
    scene_view_herds(SCENE_GRASSLAND, HEIGHT);
    EXPECT_EQ(fran_active.count, 0);
}

// An animal lives on one triangle of the ground, its face. Each edge of this face is also an edge of a
// neighbouring triangle, whose third corner is in `neighbours`. The face and such a neighbour together are
// nearly a parallelogram.
TEST_F(herds, animals_know_the_far_corners_of_the_neighbouring_faces) {
    for (const FRANT_animal& animal : all_animals())
        for (int k = 0; k < 3; ++k) {
            const MTT_vector &edge_begin = animal.corners[k], &edge_end = animal.corners[(k + 1) % 3],
                             &opposite = animal.corners[(k + 2) % 3];
            const MTT_vector corner_of_parallelogram = edge_begin + edge_end - opposite;
            ASSERT_LT(mt_det_distance(animal.neighbours[k], corner_of_parallelogram),
                      0.6 * mt_det_distance(edge_begin, edge_end));
        }
}

// An animal walks around the triangle of the ground on which it lives. Its targets have numbers: 0 to 2 are
// the corners of this triangle, and 3 to 5 are points beyond its edges 0-1, 1-2 and 2-0.
TEST_F(herds, animals_walk_around_their_face_and_over_its_edges) {
    FRANT_animal animal = find_nearest_walker();
    std::set<std::pair<int, int>> routes;  // pairs: a target of the animal, and its next target
    for (int tick = 0; tick < 200'000; ++tick) {
        const int last = animal.last_target;
        fran_move_animal(animal);
        // Leave out the way from the middle of the triangle (FRAN_WITHIN), where a new animal starts.
        if (animal.last_target != last && last != FRAN_WITHIN) routes.insert({last, animal.last_target});
    }
    // From each corner of its triangle (0 to 2) the animal walks to the next, directly or by way of a point
    // beyond the edge between them (3 to 5).
    const decltype(routes) expected = {{0, 1}, {0, 3}, {1, 2}, {1, 4}, {2, 0},
                                       {2, 5}, {3, 1}, {4, 2}, {5, 0}};
    EXPECT_EQ(routes, expected);
}

// Returns the record that identifies the face of the ground on which the animal lives.
FRT_lineage& find_face_id(const FRANT_animal& animal) {
    const std::span ids(fr_fractal_db->lineage, size_t(fr_fractal_poly->face_count));
    return *std::ranges::find_if(ids, [&](const FRT_lineage& id) {
        return Id{id.history, id.path} == id_of(animal);
    });
}

// When the ground is rebuilt, the game recognises each animal by the id of its face, a triangle of the
// ground. This test puts wrong ids into the old ground. The game must log them and lose only one animal.
// Later the animal must be back, as new ground has correct ids.
TEST_F(herds, faults_in_the_ids_of_faces_are_logged_and_repaired) {
    const Own_folder folder;
    const Error_log log;
    scene_repeat_until([] { return fr_fractal_state == FR_PHASE_ANIMALS; }, run_one_frame);
    const std::span animals = all_animals();
    const size_t count = animals.size();
    find_face_id(animals[1]) = animals[0].id;  // two triangles with the same id
    // Swaps the ids of the triangles on which the middle and the last animal live: now the ids aren't sorted
    // any more.
    std::swap(find_face_id(animals[count / 2]), find_face_id(animals.back()));

    rebuild_surface(1);
    EXPECT_EQ(all_animals().size(), count - 1) << "of two animals with the same id, only one is kept";
    rebuild_surface(2);
    EXPECT_EQ(all_animals().size(), count);
    for (const char* error :
         {"Non Unique animal ID", "Animal Mismatch", "NON UNIQUE HIST", "Out of order faces"})
        EXPECT_NE(log.text().find(error), std::string::npos) << error;
}

// Creates the models of a system: settlements with domes on `planet`, plants and animals, and the plant and
// the animal that the star map shows. `hip` is the star's number in the catalogue.
void fill_system(int hip, PLT_planet& planet) {
    frbd_place_settlements(planet, fr_base_face_area);
    EXPECT_TRUE(sp_find_model(frbd_city_db.cities[0].dome_frame.mesh)) << hip;
    EXPECT_TRUE(sp_find_model(frbd_city_db.cities[0].landing_base.mesh)) << hip;
    ve_create_planet_vegetation(hip, EARTH, ve_planet_vegetation);
    sdan_clear_animal_db(sdan_animal_db);
    scene_repeat_until([hip] { return fran_add_animal_design(hip, EARTH, sdan_animal_db); });
    ve_create_planet_tree(hip, EARTH, 0, gl_preview_plant);
    sdan_create_planet_animal(hip, EARTH, 0, gl_preview_animal);
}

// Visits 20 systems and creates as many models as a game can have at once: stations, ships, a city with
// domes, plants, animals and previews. Every pool must still have a free model.
TEST_F(herds, the_pools_of_models_are_large_enough_for_a_full_system) {
    fr_leave_fractal();
    // A copy of Mars, where cities need domes. It has a drawable of its own, because a jump deletes those of
    // the old system's planets.
    PLT_planet mars = pl_planets[MARS];
    RNT_poly_object drawable = *mars.object;
    mars.object = &drawable;
    for (int hip = 0, systems = 0; systems < 20; ++hip) {
        if (gl_hip_index[hip] < 0) continue;  // no star has this number
        ++systems;
        sl_jump_to_solar_system(gl_hip_index[hip], SL_VISIT, 0);
        fill_system(hip, mars);
        // There is a pool for each size of models, from 1 to INT_CLASSES. The last pool is left out, because
        // it holds a single model.
        for (int c = 1; c < INT_CLASSES; ++c) {
            const std::span pool(in_poly_defs[c], size_t(in_poly_classes[c].records));
            EXPECT_GT(std::ranges::count(pool, 0, &INT_d3d_poly_def::vertex_count), 0)
                << in_poly_classes[c].label << " at " << hip;
        }
    }
}

}  // namespace
