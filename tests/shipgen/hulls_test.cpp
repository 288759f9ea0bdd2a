// New random ships of all 45 types: the components of their hulls, and the random draws that they take.
#include <algorithm>
#include <cmath>
#include <set>
#include <vector>

#include "mesh/vertices.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

struct hulls : Shipyard {};

// Returns how many components of this type the ship has.
static int count(const SDSHT_ship& ship, uint32_t type) {
    return int(std::count_if(ship.comps, ship.comps + ship.comp_count,
                             [type](const SDSHT_ship_comp& comp) { return comp.type == type; }));
}

// Builds 12 ships of each type. Every component needs a model that isn't inside out.
TEST_F(hulls, ships_of_every_type_are_complete) {
    const struct {
        std::vector<int> types, comps;  // types of ships, and the numbers of components that they may have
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
                EXPECT_TRUE(std::count(c.comps.begin(), c.comps.end(), int(ship.comp_count)))
                    << ship.comp_count;
            }
            for (uint32_t i = 0; i < ship.comp_count; ++i) {
                const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[i].mesh));
                ASSERT_TRUE(model) << sdsh_find_comp_type_name(ship.comps[i].type);
                EXPECT_GT(det_volume(*model), 0) << sdsh_find_comp_type_name(ship.comps[i].type);
            }
            EXPECT_GT(ship.cargo_capacity, 0);
            EXPECT_EQ(ship.dock_point.z > 0, type != 4) << "type 4 has no cockpit";
        }
    EXPECT_EQ(errors.text().find("FUNCTION"), std::string::npos) << errors.text();
}

// A ship has up to five clusters of engines. Their layouts are 0 to 3 behind the fuselage, 10 and 20 in pods
// beside it, 50 and 60 under the wings, and -1 for no cluster.
TEST_F(hulls, the_type_of_a_ship_decides_where_its_engines_are) {
    const struct {
        std::vector<int> types, layouts;  // 0 stands for any layout from 0 to 3
    } cases[] = {
        {{0, 2, 3, 14, 25}, {0, -1, -1, -1, -1}},
        {{8, 11, 15, 26}, {0, 50, 60, -1, -1}},
        {{9, 12}, {0, 50, 60, 50, 60}},  // the last two only if the ship has bottom wings
        {{16, 27, 42, 43, 44, 30, 31, 17, 18, 19, 20, 32, 33, 34, 35, 23, 24, 28, 29, 38, 39, 40, 41},
         {0, 50, 60, 50, 60}},
        {{21, 22, 36, 37}, {0, 50, 60, -1, -1}},
        {{1, 5}, {10, 20, -1, -1, -1}},
        {{10, 13}, {10, 20, -1, 50, 60}},
        {{4, 7}, {10, 20, 0, -1, -1}},
        {{6}, {-1, -1, -1, -1, -1}},
    };
    std::set<int> seen;
    for (const auto& c : cases)
        for (int type : c.types) {
            seen.insert(type);
            const SDSHT_ship_temp& t = create(type, 3);
            const bool bottom = t.bottom_wings[0].wing_type != -1;
            for (int i = 0; i < SDSH_CLUSTERS; ++i) {
                const int layout = t.clusters[i].layout;
                if (c.layouts[i] == 0)
                    EXPECT_TRUE(layout >= 0 && layout <= 3) << type;
                else
                    EXPECT_EQ(layout, (type == 9 || type == 12) && i > 2 && !bottom ? -1 : c.layouts[i])
                        << type << " " << i;
            }
        }
    EXPECT_EQ(seen.size(), size_t(SDSH_TYPES));
}

// Components 20 to 22 are rotors, 23 to 26 are flapping wings. Some types have two fixed top wings besides.
TEST_F(hulls, ships_have_the_moving_wings_of_their_type) {
    const struct {
        std::vector<int> types;
        std::vector<std::pair<uint32_t, int>> comps;  // types of components, and how many of each
    } cases[] = {
        {{17, 18, 30, 32, 33, 43}, {{20, 2}, {21, 2}}},
        {{19, 20, 31, 34, 35, 44}, {{20, 2}, {22, 2}}},
        {{21, 22, 36, 37}, {{23, 1}, {24, 1}}},
        {{23, 24, 38, 39}, {{23, 2}, {24, 2}}},
        {{28, 29, 40, 41}, {{23, 1}, {24, 1}, {25, 1}, {26, 1}}},
    };
    for (const auto& c : cases)
        for (int type : c.types) {
            const SDSHT_ship& ship = create(type, 5).ship;
            for (const auto& [comp, number] : c.comps) EXPECT_EQ(count(ship, comp), number) << type;
            const bool fixed = type == 18 || type == 20 || type == 22 || type == 24 || type == 29 ||
                               type == 33 || type == 35 || type == 37 || type == 39 || type == 41;
            EXPECT_EQ(count(ship, SDSH_TOP_WING), fixed ? 2 : 0) << type;
        }
    // The outer flaps begin where the inner ones end.
    const SDSHT_ship_temp& t = create(40, 5);
    EXPECT_EQ(t.rotors2[0].x, t.rotors[0].span);
    EXPECT_EQ(t.rotors2[1].x, -t.rotors[0].span);
}

// Players know the ships of the game, so a seed must always give the same ship. Makes all random draws of a
// ship of type 27, which takes the most, a second time here, and compares the results with the ship.
TEST_F(hulls, random_draws_are_made_in_the_known_order) {
    int with_bottom_wings = 0;
    for (uint32_t seed = 1; seed <= 6; ++seed) {
        const SDSHT_ship_temp& t = create(27, seed);
        const uint32_t end = mt_random_state;
        mt_reseed(seed);
        // Makes the next draw: a number from 0 to n - 1.
        const auto draw = [](int n) { return double(mt_rand() % n); };
        SCOPED_TRACE(seed);
        EXPECT_EQ(t.hull_texture, 31 + draw(6));
        EXPECT_EQ(t.clusters[0].layout, draw(4));
        const SDSHENT_engine_cluster& e = t.clusters[0];
        EXPECT_FLOAT_EQ(t.fuselage.width[1], float(e.half_width * (10 + draw(12)) / 10));
        EXPECT_FLOAT_EQ(t.fuselage.height[1], float(e.up_height * (12 + draw(6)) / 10 * 1.2));
        EXPECT_FLOAT_EQ(t.fuselage.depth[1], float(e.down_height * (12 + draw(10)) / 10));
        EXPECT_FLOAT_EQ(t.fuselage.length, float(22 + draw(18)));
        const double length = t.fuselage.length, neck = length * (2 + draw(8)) / 10;
        EXPECT_FLOAT_EQ(t.neck.length, float(neck));
        EXPECT_FLOAT_EQ(t.neck.y_skew, float(neck / 2 * draw(5) / 5));

        const auto check_wing = [&](const SDT_wing_comp& wing, double span) {
            EXPECT_EQ(wing.wing_type, draw(8));
            EXPECT_FLOAT_EQ(wing.span,
                            float(span * (span == length + neck ? 30 + draw(10) : 20 + draw(10)) / 40));
        };
        const auto check_bends = [&](const SDT_wing_comp& wing) {
            EXPECT_FLOAT_EQ(wing.middle_raise, float(-draw(40) / 40));
            EXPECT_FLOAT_EQ(wing.tip_raise, float(draw(50) / 40));
        };
        check_wing(t.fin, length + neck);
        draw(1);
        check_wing(t.fin_wings[0], length + neck);
        check_bends(t.fin_wings[0]);
        EXPECT_EQ(t.fin_wings[0].angle, draw(20'000));
        draw(1);
        check_wing(t.top_wings[0], length + neck);
        check_bends(t.top_wings[0]);
        EXPECT_EQ(t.top_wings[0].angle, draw(20'000));
        if (draw(3) == 0) {
            EXPECT_EQ(t.bottom_wings[0].wing_type, -1);
            EXPECT_EQ(count(t.ship, SDSH_BOTTOM_WING), 0);
        } else {
            ++with_bottom_wings;
            check_wing(t.bottom_wings[0], t.top_wings[0].span);
            check_bends(t.bottom_wings[0]);
            EXPECT_EQ(t.bottom_wings[0].angle, 340'000 - draw(20'000));
        }
        EXPECT_EQ(mt_random_state, end);
    }
    EXPECT_GT(with_bottom_wings, 0);
    EXPECT_LT(with_bottom_wings, 6);
}

// Counts the random draws of each type. Two of three ships have bottom wings, which take five more. Some
// draws have no effect, but leaving them out would change all ships after them.
TEST_F(hulls, every_type_takes_its_known_number_of_random_draws) {
    const struct {
        std::vector<int> types;
        int draws;
    } cases[] = {
        {{0, 3, 8, 9, 11, 12}, 14},  // skin, engines, hull 4, neck 2, top wing 5, are there bottom wings?
        {{1, 5, 10, 13}, 14},        // no draw for the engines, but one for the way that the tails bend
        {{14, 25}, 21},              // as above, plus 2 for a fin and 5 for its wings
        {{15, 26}, 22},
        {{16, 27}, 23},
        {{21, 23, 28, 36, 38, 40, 42}, 11},  // skin, engines, hull 4, neck 2, wing engines, wing 2
        {{22, 24, 29, 37, 39, 41}, 16},
        {{17, 19, 30, 31, 32, 34, 43, 44}, 10},
        {{18, 20, 33, 35}, 15},
        {{2}, 6},
        {{6}, 5},
        {{7}, 8},
        {{4}, 17},
    };
    for (const auto& c : cases)
        for (int type : c.types)
            for (uint32_t seed = 1; seed <= 4; ++seed) {
                const SDSHT_ship_temp& t = create(type, seed);
                const uint32_t end = mt_random_state;
                const int draws = c.draws + (t.bottom_wings[0].wing_type != -1 && type != 42 ? 5 : 0);
                mt_reseed(seed);
                for (int i = 0; i < draws; ++i) mt_rand();
                EXPECT_EQ(mt_random_state, end) << type;
            }
}

// ---- steps that complete every ship

// Parts that break easily have a lower limit: lower tails a tenth, wings a quarter and fins half of the
// usual. Rear feet have five times as much, and flames have none.
TEST_F(hulls, damage_limits_depend_on_size_and_type_of_a_component) {
    const struct {
        uint32_t type;
        float radius;
        uint32_t limit;
    } cases[] = {
        {SDSH_FUSELAGE, 200, 60'000}, {SDSH_REAR_FOOT, 200, 300'000}, {SDSH_LOWER_TAIL, 10, 30},
        {SDSH_NECK, 1.9f, 10},        {SDSH_TOP_WING, 20, 300},       {SDSH_FLAPPING_WING + 3, 20, 300},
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

// Several components can share a model, which must not grow more than once.
TEST_F(hulls, scaling_a_ship_scales_each_model_once) {
    SDSHT_ship_temp& t = create(7, 2);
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
