// Creates random ships of all 45 types. Checks the components of their hulls, and how many random numbers the
// game draws for a ship.
#include <algorithm>
#include <cmath>
#include <set>
#include <vector>

#include "mesh/vertices.h"
#include "shipgen/sys_ship_engine_design.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

struct hulls : Shipyard {};

// Returns how many components of this type the ship has.
static int count(const SDSHT_ship& ship, uint32_t type) {
    return int(std::count_if(ship.comps, ship.comps + ship.comp_count,
                             [type](const SDSHT_ship_comp& comp) { return comp.type == type; }));
}

// Builds 12 ships of each type. Every component needs a model with a volume above 0: models that are inside
// out have a negative volume. For some types, also checks the number of components, which depends on the
// engines and wings that the ship got at random.
TEST_F(hulls, ships_of_every_type_are_complete) {
    const struct {
        std::vector<int> types;        // types of ships
        std::vector<int> comp_counts;  // how many components such a ship can have
    } cases[] = {
        {{0}, {30, 32, 34}}, {{2}, {21, 23}},      {{6}, {2}},
        {{7}, {40, 42}},     {{17, 19}, {60, 62}}, {{30, 31, 43, 44}, {56, 58}},
    };
    const Own_folder folder;
    const Error_log errors;
    for (int type = 0; type < SDSH_TYPES; ++type)
        for (uint32_t seed = 0; seed < 12; ++seed) {
            const SDSHT_ship& ship = create(type, seed * 7'919).ship;
            SCOPED_TRACE("type " + std::to_string(type) + ", seed " + std::to_string(seed * 7'919));
            for (const auto& c : cases) {
                if (!std::count(c.types.begin(), c.types.end(), type)) continue;
                EXPECT_TRUE(std::ranges::count(c.comp_counts, int(ship.comp_count))) << ship.comp_count;
            }
            for (uint32_t i = 0; i < ship.comp_count; ++i) {
                const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[i].mesh));
                ASSERT_TRUE(model) << sdsh_find_comp_type_name(ship.comps[i].type);
                EXPECT_GT(det_volume(*model), 0) << sdsh_find_comp_type_name(ship.comps[i].type);
            }
            EXPECT_GT(ship.cargo_capacity, 0);
            EXPECT_EQ(ship.dock_point.z > 0, type != 4)
                << "type 4 has no cockpit, in which the docking point would be";
        }
    EXPECT_EQ(errors.text().find("FUNCTION"), std::string::npos)  // each error begins with this word
        << errors.text();
}

// A ship has up to five clusters of engines. The layout of a cluster says where it is and how its engines are
// arranged.
TEST_F(hulls, the_type_of_a_ship_decides_where_its_engines_are) {
    constexpr int NONE = -1;
    constexpr int REAR = 0;  // stands for any of the layouts 0 to 3, which are behind the fuselage
    constexpr int POD_L = SDSHEN_LEFT_POD, POD_R = SDSHEN_RIGHT_POD;      // beside the fuselage
    constexpr int WING_R = SDSHEN_RIGHT_WING, WING_L = SDSHEN_LEFT_WING;  // under the wings
    const struct {
        std::vector<int> types, layouts;
    } cases[] = {
        {{0, 2, 3, 14, 25}, {REAR, NONE, NONE, NONE, NONE}},
        {{8, 11, 15, 26}, {REAR, WING_R, WING_L, NONE, NONE}},
        // Some ships of the types 9 and 12 have no bottom wings, and so no engines under them.
        {{9, 12}, {REAR, WING_R, WING_L, WING_R, WING_L}},
        {{16, 27, 42, 43, 44, 30, 31, 17, 18, 19, 20, 32, 33, 34, 35, 23, 24, 28, 29, 38, 39, 40, 41},
         {REAR, WING_R, WING_L, WING_R, WING_L}},
        {{21, 22, 36, 37}, {REAR, WING_R, WING_L, NONE, NONE}},
        {{1, 5}, {POD_L, POD_R, NONE, NONE, NONE}},
        {{10, 13}, {POD_L, POD_R, NONE, WING_R, WING_L}},
        {{4, 7}, {POD_L, POD_R, REAR, NONE, NONE}},
        {{6}, {NONE, NONE, NONE, NONE, NONE}},
    };
    std::set<int> seen;
    for (const auto& c : cases)
        for (int type : c.types) {
            seen.insert(type);
            const SDSHT_ship_temp& t = create(type, 3);
            const bool lacks_bottom_wings = (type == 9 || type == 12) && t.bottom_wings[0].wing_type == -1;
            for (int i = 0; i < SDSH_CLUSTERS; ++i) {
                const int layout = t.clusters[i].layout;
                if (c.layouts[i] == REAR)
                    EXPECT_TRUE(layout >= 0 && layout <= 3) << type;
                else
                    EXPECT_EQ(layout, lacks_bottom_wings && i > 2 ? NONE : c.layouts[i]) << type << " " << i;
            }
        }
    EXPECT_EQ(seen.size(), size_t(SDSH_TYPES));
}

// Some types of ships have rotors or flapping wings, and some of these types have two fixed wings as well.
TEST_F(hulls, ships_have_the_moving_wings_of_their_type) {
    constexpr int WITH_FIXED_WINGS[] = {18, 20, 22, 24, 29, 33, 35, 37, 39, 41};
    const struct {
        std::vector<int> types;
        std::vector<std::pair<uint32_t, int>> comps;  // types of components, and how many of each
    } cases[] = {
        {{17, 18, 30, 32, 33, 43}, {{SDSH_ROTOR, 2}, {SDSH_COUNTER_BLADE, 2}}},
        {{19, 20, 31, 34, 35, 44}, {{SDSH_ROTOR, 2}, {SDSH_CROSSED_BLADE, 2}}},
        {{21, 22, 36, 37}, {{SDSH_FLAPPING_WING, 1}, {SDSH_LEFT_FLAPPING_WING, 1}}},
        {{23, 24, 38, 39}, {{SDSH_FLAPPING_WING, 2}, {SDSH_LEFT_FLAPPING_WING, 2}}},
        {{28, 29, 40, 41},
         {{SDSH_FLAPPING_WING, 1},
          {SDSH_LEFT_FLAPPING_WING, 1},
          {SDSH_RIGHT_WING_TIP, 1},
          {SDSH_LEFT_WING_TIP, 1}}},
    };
    for (const auto& c : cases)
        for (int type : c.types) {
            const SDSHT_ship& ship = create(type, 5).ship;
            for (const auto& [comp, number] : c.comps) EXPECT_EQ(count(ship, comp), number) << type;
            EXPECT_EQ(count(ship, SDSH_TOP_WING), std::ranges::count(WITH_FIXED_WINGS, type) ? 2 : 0) << type;
        }
}

TEST_F(hulls, the_tip_of_a_flapping_wing_begins_where_the_wing_ends) {
    constexpr int TYPE_WITH_TIPS = 40;
    const SDSHT_ship_temp& t = create(TYPE_WITH_TIPS, 5);
    EXPECT_EQ(t.rotors2[0].x, t.rotors[0].span);
    EXPECT_EQ(t.rotors2[1].x, -t.rotors[0].span);
}

// Players know the ships of the game, so a seed must always give the same ship. Builds ships of type 27,
// which take the most random numbers (draws). Then makes the same draws again, in the same order, and
// computes from them what the ship must be like.
TEST_F(hulls, random_draws_are_made_in_the_known_order) {
    int with_bottom_wings = 0;
    for (uint32_t seed = 1; seed <= 6; ++seed) {
        const SDSHT_ship_temp& t = create(27, seed);
        const uint32_t end = mt_random_state;
        mt_reseed(seed);
        const auto draw = [](int n) { return double(mt_rand() % n); };  // returns a number from 0 to n - 1
        SCOPED_TRACE(seed);
        EXPECT_EQ(t.hull_texture, BM_SHIP_SKIN_SLOT + draw(6));
        const SDSHENT_engine_cluster& engines = t.clusters[0];
        EXPECT_EQ(engines.layout, draw(4));
        // In its middle, the fuselage is up to 2.1 times as large as the engines behind it.
        EXPECT_FLOAT_EQ(t.fuselage.width[1], float(engines.half_width * (10 + draw(12)) / 10));
        EXPECT_FLOAT_EQ(t.fuselage.height[1], float(engines.up_height * (12 + draw(6)) / 10 * 1.2));
        EXPECT_FLOAT_EQ(t.fuselage.depth[1], float(engines.down_height * (12 + draw(10)) / 10));
        EXPECT_FLOAT_EQ(t.fuselage.length, float(22 + draw(18)));
        const double length = t.fuselage.length, neck = length * (2 + draw(8)) / 10;
        EXPECT_FLOAT_EQ(t.neck.length, float(neck));
        EXPECT_FLOAT_EQ(t.neck.y_skew, float(neck / 2 * draw(5) / 5));

        // Checks that two random numbers have chosen the type of a wing and its span (length). The span is
        // between `least` / 40 and (`least` + 9) / 40 of `whole`.
        const auto check_type_and_span = [&](const SDT_wing_comp& wing, double whole, int least) {
            EXPECT_EQ(wing.wing_type, draw(SD_WING_TYPES));
            EXPECT_FLOAT_EQ(wing.span, float(whole * (least + draw(10)) / 40));
        };
        const auto check_bends = [&](const SDT_wing_comp& wing) {
            EXPECT_FLOAT_EQ(wing.middle_raise, float(-draw(40) / 40));
            EXPECT_FLOAT_EQ(wing.tip_raise, float(draw(50) / 40));
        };
        check_type_and_span(t.fin, length + neck, 30);
        draw(1);  // the ship generator takes a random number here that it doesn't use
        check_type_and_span(t.fin_wings[0], length + neck, 30);
        check_bends(t.fin_wings[0]);
        EXPECT_EQ(t.fin_wings[0].angle, draw(20'000));
        draw(1);  // the ship generator takes another random number that it doesn't use
        check_type_and_span(t.top_wings[0], length + neck, 30);
        check_bends(t.top_wings[0]);
        EXPECT_EQ(t.top_wings[0].angle, draw(20'000));
        if (draw(3) == 0) {  // one ship in three has no bottom wings
            EXPECT_EQ(t.bottom_wings[0].wing_type, -1);
            EXPECT_EQ(count(t.ship, SDSH_BOTTOM_WING), 0);
        } else {
            ++with_bottom_wings;
            check_type_and_span(t.bottom_wings[0], t.top_wings[0].span, 20);
            check_bends(t.bottom_wings[0]);
            EXPECT_EQ(t.bottom_wings[0].angle, 340'000 - draw(20'000));
        }
        EXPECT_EQ(mt_random_state, end) << "there were no further draws";
    }
    EXPECT_GT(with_bottom_wings, 0);
    EXPECT_LT(with_bottom_wings, 6);
}

// Counts the random numbers that a new ship of each type takes, its "draws". One draw more or less would
// change all ships that are created after it.
TEST_F(hulls, every_type_takes_its_known_number_of_random_draws) {
    // How many random numbers the game draws for each piece of a ship.
    constexpr int SKIN = 1, ENGINES = 1, FUSELAGE = 4, TAILS = 1, NECK = 2;
    constexpr int BASE = SKIN + ENGINES + FUSELAGE + NECK;  // for the pieces that most types have
    constexpr int WING = 2;  // two random numbers: for the type and the length of a pair of wings
    constexpr int BENT_WING = WING + 3;
    constexpr int CHOICE = 1;  // one random number decides whether the ship has bottom wings
    constexpr int UNUSED = 1;  // the game draws one random number more than it uses
    const struct {
        std::vector<int> types;
        int draws;
    } cases[] = {
        {{0, 3, 8, 9, 11, 12}, BASE + BENT_WING + CHOICE},
        {{1, 5, 10, 13}, SKIN + FUSELAGE + TAILS + NECK + BENT_WING + CHOICE},
        // The next three rows: ships with a fin (WING), wings on the fin, and top wings (2 * BENT_WING)
        {{14, 25}, BASE + WING + 2 * BENT_WING + CHOICE},
        {{15, 26}, BASE + WING + 2 * BENT_WING + CHOICE + UNUSED},
        {{16, 27}, BASE + WING + 2 * BENT_WING + CHOICE + 2 * UNUSED},
        {{21, 23, 28, 36, 38, 40, 42}, BASE + UNUSED + WING},
        {{22, 24, 29, 37, 39, 41}, BASE + UNUSED + WING + BENT_WING},
        {{17, 19, 30, 31, 32, 34, 43, 44}, BASE + WING},
        {{18, 20, 33, 35}, BASE + WING + BENT_WING},
        {{2}, SKIN + ENGINES + FUSELAGE},
        {{6}, SKIN + FUSELAGE},
        {{7}, BASE},
        {{4}, SKIN + UNUSED + ENGINES + 2 * FUSELAGE + BENT_WING + CHOICE},
    };
    for (const auto& c : cases)
        for (int type : c.types)
            for (uint32_t seed = 1; seed <= 4; ++seed) {
                const SDSHT_ship_temp& t = create(type, seed);
                const uint32_t end = mt_random_state;
                // The bottom wings of type 42 are copies of its top wings, so they take no random numbers.
                const bool own_bottom_wings = t.bottom_wings[0].wing_type != -1 && type != 42;
                const int draws = c.draws + (own_bottom_wings ? BENT_WING : 0);
                mt_reseed(seed);
                for (int i = 0; i < draws; ++i) mt_rand();
                EXPECT_EQ(mt_random_state, end) << type;
            }
}

// ---- what the game computes when a ship has all its components, and the report in the ship designer

// A component usually withstands a damage of 3 times its radius squared, but at most 60,000. Lower tails
// withstand a tenth of that, wings a quarter, fins half and rear feet five times as much. Flames can't be
// destroyed: their limit is 0.
TEST_F(hulls, damage_limits_depend_on_size_and_type_of_a_component) {
    const struct {
        uint32_t type;
        float radius;
        uint32_t limit;
    } cases[] = {
        {SDSH_FUSELAGE, 200, 60'000}, {SDSH_REAR_FOOT, 200, 300'000}, {SDSH_LOWER_TAIL, 10, 30},
        {SDSH_NECK, 1.9f, 10},        {SDSH_TOP_WING, 20, 300},       {SDSH_LEFT_WING_TIP, 20, 300},
        {SDSH_FIN, 20, 600},          {SDSH_FRONT_FOOT, 20, 1'200},   {SDSH_FLAME, 20, 0},
    };
    static SDSHT_ship ship;
    ship = {};
    for (const auto& c : cases) sdsh_set_ship_comp(ship, c.type, INT_NO_MODEL, 0, {}, c.radius);
    sdsh_set_comp_damage_limits(ship);
    for (uint32_t i = 0; i < ship.comp_count; ++i)
        EXPECT_EQ(ship.comps[i].damage_limit, cases[i].limit) << sdsh_find_comp_type_name(cases[i].type);
}

TEST_F(hulls, a_ship_has_at_most_a_hundred_components) {
    static SDSHT_ship ship;
    ship = {};
    for (int i = 0; i < SDSH_MAX_COMPS; ++i)
        EXPECT_EQ(sdsh_set_ship_comp(ship, SDSH_NECK, INT_NO_MODEL, 0, {}, 1), i);
    EXPECT_EQ(sdsh_set_ship_comp(ship, SDSH_FIN, INT_NO_MODEL, 0, {}, 1), -1);
    EXPECT_EQ(count(ship, SDSH_NECK), SDSH_MAX_COMPS);
}

// Several components can share a model. Scaling the ship by 3 must scale such a model once, and not once for
// each component.
TEST_F(hulls, scaling_a_ship_scales_each_model_once) {
    SDSHT_ship_temp& t = create(7, 2);  // any ship: type 7, seed 2
    const SDSHT_ship before = t.ship;
    const auto det_widths = [](const SDSHT_ship& ship) {
        std::vector<float> widths;
        for (uint32_t i = 0; i < ship.comp_count; ++i)
            widths.push_back(sd_det_poly_def_bounds(*sp_find_model(uint16_t(ship.comps[i].mesh))).max_x);
        return widths;
    };
    const std::vector<float> widths = det_widths(t.ship);
    const SDSHT_extents extents = sdsh_det_ship_extents(t.ship);
    sdsh_scale_ship(t, 3);
    const std::vector<float> scaled = det_widths(t.ship);
    for (uint32_t i = 0; i < t.ship.comp_count; ++i) {
        // All ships share the models of flames, so these stay as they are.
        const bool flame = before.comps[i].type >= SDSH_FLAME;
        EXPECT_FLOAT_EQ(scaled[i], widths[i] * (flame ? 1 : 3)) << i;
        EXPECT_FLOAT_EQ(t.ship.comps[i].position.z, before.comps[i].position.z * 3);
    }
    EXPECT_FLOAT_EQ(t.ship.mounts[0].position.y, before.mounts[0].position.y * 3);
    EXPECT_FLOAT_EQ(sdsh_det_ship_extents(t.ship).length, extents.length * 3);
}

// The ship designer shows a report with a line for each model of the ship. Engines share a model, so they
// have one line together. A ship of type 6 has only two components.
TEST_F(hulls, a_report_lists_each_model_once) {
    create(6);
    EXPECT_TRUE(std::string(sdshwn_ship_info).starts_with("No Polygons 2\n\nFuselage               -> "))
        << sdshwn_ship_info;
    create(7);
    const std::string report = sdshwn_ship_info;
    const size_t engine = report.find("\nEngine  ");
    EXPECT_NE(engine, std::string::npos) << report;
    EXPECT_EQ(report.find("\nEngine  ", engine + 1), std::string::npos) << report;
}
