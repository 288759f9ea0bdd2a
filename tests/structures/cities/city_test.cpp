// The layout of cities and towns: buildings, streets, landing pads and trains.
#include "structures/cities/city.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "player/navigation.h"
#include "scenes/game.h"
#include "scenes/patience.h"
#include "ships/hw_station.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/render_city.h"
#include "support/cities.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

namespace {

struct city : Over_earth {
    void SetUp() override {}  // each test chooses its own city
};

// Returns the buildings of a settlement without the foundations under its rim.
std::span<const FRBDT_building> buildings_of(const FRBDT_city& settlement) {
    return {frbd_act_buildings + settlement.first_building,
            size_t(settlement.building_count - settlement.footing_count)};
}

// Builds all settlements of a planet. Cities get this radius, and towns half of it.
void lay_out(const PLT_planet& planet, double city_radius) {
    // The game computes the radius of a city from the mean area of the planet's faces: the radius is a third
    // of the area's square root.
    const double face_area = 9 * city_radius * city_radius;
    frbd_place_settlements(planet, float(face_area));
    scene_repeat_until(frbd_create_city);
}

// Players know these settlements, so they must stay as they are. Checks how many buildings there are, and how
// many of some types.
TEST_F(city, a_human_city_and_a_town_always_have_the_same_buildings) {
    const FRBDT_city& first = enter_settlement(LARGE_CITY_HIP, LARGE_CITY_BODY, 0);
    EXPECT_NEAR(first.radius, 2'576.6, 0.1);
    EXPECT_EQ(first.end_train - first.first_train, 32);
    EXPECT_EQ(buildings_of(first).size(), 1'263u);
    for (const auto& [type, count] :
         {std::pair{SDBD_PODIUM, 133}, {SDBD_ROUND_STOREY, 66}, {SDBD_BUTTRESSED_TOP, 33}, {SDBD_TRACK, 192}})
        EXPECT_EQ(std::ranges::count(buildings_of(first), type, &FRBDT_building::type), count) << type;

    // Replace all settlements of the planet by a single town. The numbers below are those of a town with
    // the random seed SEED. The game adds up the seed from the index of the face on which the town stands,
    // and the planet's own seed.
    constexpr int SEED = 85'222;
    constexpr double TOWN_RADIUS = 1'191.7, CITY_RADIUS = 2 * TOWN_RADIUS;
    PLT_planet& planet = *fr_planet;
    planet.city_count = 0;
    planet.base_count = 1;  // one town
    planet.cities[0].site_face = SEED - fr_planet_salt;
    lay_out(planet, CITY_RADIUS);
    const FRBDT_city& town = frbd_city_db.cities[0];  // now the town is the first settlement in the table
    EXPECT_EQ(buildings_of(town).size(), 257u);
    EXPECT_EQ(town.pad_count, 0) << "a town has no landing pads";
    EXPECT_EQ(frbd_train_count, 0);
}

// Players know the settlements of this alien planet: a spaceport (a city whose spire reaches up to the
// planet's station), another city and a town. Compares the numbers of their buildings and landing pads with
// known values. A landing pad is on top of a building of the type SDBD_TOP_DISK.
TEST_F(city, alien_cities_have_pads_on_their_top_disks_and_a_spire_to_the_station) {
    const FRBDT_city& port = enter_settlement(ALIEN_HIP, ALIEN_BODY, 0);
    constexpr int BUILDINGS[] = {89, 34, 27}, PADS[] = {3, 4, 0};
    for (int i = 0; i < 3; ++i) {
        const FRBDT_city& settlement = frbd_city_db.cities[i];
        EXPECT_EQ(settlement.building_count, BUILDINGS[i]);
        ASSERT_EQ(settlement.pad_count, PADS[i]);
        for (const FRBDT_landing_pad& pad : std::span(settlement.pads, size_t(PADS[i])))
            EXPECT_TRUE(std::ranges::any_of(buildings_of(settlement), [&](const FRBDT_building& b) {
                return b.type == SDBD_TOP_DISK && mt_det_distance(b.position, pad.position) < 1;
            })) << i;
    }
    const HWSTT_station& station = hwst_stations[fr_planet->station_slot];
    // The spire consists of many pieces, one above the other. Building 59 of the city is the highest piece.
    const FRBDT_building& top_of_spire = buildings_of(port)[59];
    EXPECT_LT(mt_det_distance(top_of_spire.position, station.position), 2 * sdbd_elevator_height);
}

// Checks settlements on flat and on hilly ground. The streets lie on blocks of stone (podiums), whose upper
// side must be above the ground. Under the podiums at the rim of a settlement stand more such blocks, the
// foundations, which must reach down into the ground.
TEST_F(city, streets_lie_above_the_ground_and_foundations_reach_into_it) {
    const struct {
        int hip, body, number;  // star, body and settlement
    } cases[] = {{SOL, EARTH_BODY, 0},
                 {SOL, EARTH_BODY, 3},
                 {SOL, EARTH_BODY, 6},
                 {SOL, MARS_BODY, 0},
                 {LARGE_CITY_HIP, LARGE_CITY_BODY, 0},
                 {99'240, 15, 8},  // this settlement is beside mountains
                 {19'849, 4, 0}};
    for (const auto& c : cases) {
        const FRBDT_city& settlement = enter_settlement(c.hip, c.body, c.number);
        scene_hover_at(scene_det_city_point(settlement.base, 0, 0, 2'500));
        const SDT_comp_bounds& podium = sdbd_build_db[SDBD_PODIUM].whole.bounds;
        // Two heights above the ground: of the lowest street, and of the highest foot of all foundations.
        float lowest_street = 1e9, highest_foot = -1e9;
        for (int i = 0; i < settlement.building_count; ++i) {
            const FRBDT_building& b = frbd_act_buildings[settlement.first_building + i];
            float altitude;
            ASSERT_EQ(fr_det_pos_altitude(b.position, altitude), 0);
            // The foundations are the last buildings in the list. They come in pairs: an upper block, and
            // then the lower block, which must reach into the ground. All these blocks have the size of a
            // podium. z points down, so podium.low.z is the upper side.
            const int from_last = settlement.building_count - i;
            const bool is_foundation = from_last <= settlement.footing_count, is_lower = from_last % 2;
            if (!is_foundation)
                lowest_street = std::min(lowest_street, altitude - podium.low.z);
            else if (is_lower)
                highest_foot = std::max(highest_foot, altitude - podium.high.z);
        }
        EXPECT_GT(lowest_street, 0) << &c - cases;
        EXPECT_LT(highest_foot, 0) << &c - cases;
        EXPECT_GT(settlement.footing_count, 0);
    }
}

TEST_F(city, landing_pads_are_clear_of_domes_and_hills_and_towers_fit_under_domes) {
    const struct {
        int hip, body, number;
    } cases[] = {{SOL, 18, 0}, {SOL, 13, 2}, {SOL, MARS_BODY, 0}, {92'403, 12, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const FRBDT_city& settlement = enter_settlement(c.hip, c.body, c.number);
        const SDT_component& base = settlement.landing_base;
        scene_hover_at(scene_det_city_point(base, 0, 0, 3'000));
        // Returns 1 for a point on the surface of the dome, less for one inside it.
        const auto det_share_of_dome = [&settlement](const MTT_vector& point) {
            MTT_vector place = point - settlement.dome.world_position;
            mt_unrotate_point(place, settlement.dome.x_angle, settlement.dome.y_angle,
                              settlement.dome.z_angle);
            return hypot(hypot(place.x, place.y) / settlement.dome_radius, place.z / settlement.dome_height);
        };
        // Returns the height of a point above the ground.
        const auto det_altitude = [](const MTT_vector& point) {
            float altitude;
            fr_det_pos_altitude(point, altitude);
            return altitude;
        };
        for (const MTT_vector& pad : sdbd_lpad_points)
            for (int i = 0; i < 8; ++i) {  // eight points around the pad
                const MTT_vector rim =
                    scene_det_city_point(base, pad.x + float(sdbd_lpad_radius * cos(i * MT_PI / 4)),
                                         pad.y + float(sdbd_lpad_radius * sin(i * MT_PI / 4)), -pad.z);
                EXPECT_GT(det_altitude(rim), 100);
                EXPECT_TRUE(!frbd_city_db.domes || det_share_of_dome(rim) > 1.02);
            }
        // The foot of the column that carries the landing pads must be in the ground.
        const MTT_vector foot = scene_det_city_point(base, 0, sdbd_lpad_reach, -500);
        EXPECT_LT(det_altitude(foot), 0);
        // If the settlement has a dome, all buildings must fit under it.
        for (const FRBDT_building& b : buildings_of(settlement)) {
            if (!frbd_city_db.domes) break;
            MTT_vector tip = {0, 0, sdbd_build_db[b.type].whole.bounds.low.z};
            mt_rotate_point(tip, b.x_angle, b.y_angle, b.z_angle);
            ASSERT_LT(det_share_of_dome(b.position + tip), 0.95);
        }
    }
}

TEST_F(city, trains_run_to_and_fro_on_their_tracks_and_wait_at_the_ends) {
    const FRBDT_city& first = enter_settlement(SOL, EARTH_BODY, 0);
    scene_view_city(first, 60'000, 60);
    scene_draw_world();
    EXPECT_EQ(frbd_trains[0].travelled, 0);  // trains that are too far away to be seen stand still

    scene_view_city(first, 3'000, 60);
    scene_draw_world();
    // Returns true if the train is on one of the two tracks in the tube of the railway. The tracks lie 17.5
    // to the left and right of the tube's middle and 84 above the ground. A piece of the tube is 280 long.
    const auto is_in_tube = [&](const FRBDT_train& train) {
        return std::ranges::any_of(buildings_of(first), [&](const FRBDT_building& b) {
            MTT_vector place = frbd_det_train_position(train) - b.position;
            mt_unrotate_point(place, b.x_angle, b.y_angle, b.z_angle);
            return (b.type == SDBD_TRACK || b.type == SDBD_TRACK_STOP) && fabs(fabs(place.x) - 17.5) < 1 &&
                   fabs(place.y) < 141 && fabs(place.z + 84) < 1;
        });
    };
    const int run = frbd_trains[0].run_ticks;
    for (int tick = 2; tick <= 2 * run + 400; ++tick) {
        frbd_render_cities(true);
        // A train waits 200 ticks at the end of its run. `travelled` then counts down again.
        const int way_back = std::clamp(tick - run - 201, 0, run - 1);
        ASSERT_EQ(frbd_trains[0].travelled, std::min(tick, run) - way_back) << tick;
        for (int i = 0; i < first.end_train && tick % 100 == 0; ++i)
            ASSERT_TRUE(is_in_tube(frbd_trains[i])) << i;
    }
    // All trains must stand upright and look along their track.
    for (const FRBDT_train& train : std::span(frbd_trains, size_t(first.end_train))) {
        MTT_vector ahead = {0, 0, 1}, top = {0, -1, 0};
        for (MTT_vector* axis : {&ahead, &top})
            mt_rotate_point(*axis, train.x_angle, train.y_angle, train.z_angle);
        EXPECT_GT(mt_dot_product(top, first.up), 0.999);
        EXPECT_GT(fabs(mt_dot_product(ahead, mt_unit_vector(train.velocity))), 0.999);
    }
}

// The game lays out the cities in several steps. Meanwhile the origin of all coordinates can move, as it
// follows the player. Lays out the cities twice, the second time with such a move after each step. Both
// times, everything must be at the same place on the planet.
TEST_F(city, cities_stay_in_place_when_the_origin_moves_even_while_being_laid_out) {
    // Lists the positions of everything in the cities, relative to the planet.
    const auto list_places = [] {
        std::vector<MTT_vector> all;
        for (const FRBDT_city& c : std::span(frbd_city_db.cities, size_t(frbd_city_db.city_count))) {
            for (const SDT_component* comp : {&c.base, &c.landing_base, &c.dome, &c.dome_frame})
                all.push_back(comp->world_position);
            all.push_back(c.pads[2].position);  // one of the landing pads
            all.push_back(c.pads[2].obstacle);
        }
        for (int i = 0; i < frbd_act_building_count; ++i) all.push_back(frbd_act_buildings[i].position);
        for (int i = 0; i < frbd_train_count; ++i) all.push_back(frbd_det_train_position(frbd_trains[i]));
        for (MTT_vector& place : all) place = place - fr_planet->object->position;
        return all;
    };
    // Moves the player's ship, and the origin of all coordinates with it.
    const auto shift = [] {
        hwsh_player().object->position = {30'000, -20'000, 10'000};
        nv_centre_origin();
    };
    enter_settlement(SOL, EARTH_BODY, 0);
    const std::vector<MTT_vector> before = list_places();
    frbd_place_settlements(*fr_planet, fr_base_face_area);
    int steps = 1;
    for (; !frbd_create_city(); ++steps) shift();  // returns true after the last step
    EXPECT_GT(steps, 3);
    shift();
    const std::vector<MTT_vector> after = list_places();
    ASSERT_EQ(after.size(), before.size());
    for (size_t i = 0; i < after.size(); ++i) ASSERT_LT(mt_det_distance(after[i], before[i]), 0.2) << i;
}

TEST_F(city, loading_cities_twenty_times_leaves_no_models_behind) {
    enter_settlement(SOL, MARS_BODY, 0);
    const int before = count_models();
    for (int i = 0; i < 20; ++i) {
        fr_load_fractal(pl_planets[MARS_BODY]);
        scene_lay_out_cities();
    }
    EXPECT_EQ(count_models(), before);
    EXPECT_TRUE(sp_find_model(frbd_city_db.cities[0].dome.mesh));
}

// Makes the first cities so large that they use up all buildings of the pool. No building remains for the
// last settlement.
TEST_F(city, if_the_pool_of_buildings_is_full_other_settlements_stay_empty) {
    enter_settlement(SOL, EARTH_BODY, 0);
    const Own_folder folder;
    const Error_log log;
    constexpr double CITY_RADIUS = 20'000;  // enough for far more buildings than the pool can hold
    lay_out(*fr_planet, CITY_RADIUS);
    EXPECT_EQ(frbd_act_building_count, FRBD_MAX_BUILDINGS);
    EXPECT_EQ(frbd_city_db.cities[frbd_city_db.count() - 1].building_count, 0);
    const std::string text = log.text();
    EXPECT_NE(text.find("Building overflow"), std::string::npos);
    EXPECT_EQ(text.find("Building overflow"), text.rfind("Building overflow")) << "logged only once";
}

}  // namespace
