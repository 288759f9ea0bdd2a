// Checks the ship files that come with the game.
#include <algorithm>
#include <map>
#include <set>

#include "base/system.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_comps.h"
#include "support/shipyard.h"

struct ships : Shipyard {
    // Builds the ship from its file.
    static SDSHT_ship& load(const std::string& name) {
        static SDSHT_ship ship;
        EXPECT_EQ(sdsh_create_ship_from_file(name.c_str(), ship), 0) << name;
        return ship;
    }
};

// Returns the names of all ships. Leaves out train1: this is the train that runs in cities. It has a ship
// file, too, but can't fly.
static std::vector<std::string> list_names() {
    std::vector<std::string> names;
    for (const std::string& file : sy_list_files("ship_temps", "sdsh_", ".temp"))
        if (file != "sdsh_train1.temp") names.push_back(file.substr(5, file.size() - 10));
    return names;
}

TEST_F(ships, there_are_enough_ships_of_every_format) {
    // Number of ships of each format (human fighter, alien freighter and so on)
    std::map<int32_t, int> formats;
    for (const std::string& name : list_names())
        ++formats[sdsh_det_ship_file_char(("ship_temps/sdsh_" + name + ".temp").c_str()).format];
    const std::map<int32_t, int> wanted = {{HWSH_LARGE_FREIGHTER, 4}, {HWSH_HUMAN_FREIGHTER, 4},
                                           {HWSH_HUMAN_FIGHTER, 5},   {HWSH_HUMAN_WARSHIP, 1},
                                           {HWSH_ALIEN_FREIGHTER, 4}, {HWSH_ALIEN_FIGHTER, 5},
                                           {HWSH_ALIEN_WARSHIP, 1}};
    EXPECT_EQ(formats, wanted);
}

// Returns the y of a component's lowest point, in the axes of the ship. There y points down, so the lowest
// point has the greatest y. `place` holds position and angles of the component.
static float det_bottom(const SDSHT_ship& ship, int comp, const D3DT_matrix& place) {
    float bottom = -1e9f;
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[comp].mesh));
    for (int i = 0; model && i < model->vertex_count; ++i) {
        const D3DT_vertex& v = model->vertices[i];
        const auto& m = place.m;
        bottom = std::max(bottom, v.x * m[0][1] + v.y * m[1][1] + v.z * m[2][1] + m[3][1]);
    }
    return bottom;
}

// If a ship stands on its extended legs, all feet must reach equally far down, and a little below the hull.
TEST_F(ships, every_ship_can_fly_shoot_carry_cargo_and_stand_on_its_feet) {
    for (const std::string& name : list_names()) {
        SDSHT_ship& ship = load(name);
        EXPECT_STREQ(ship.name, name.c_str());
        EXPECT_GE(ship.max_speed, 4) << name;
        EXPECT_LT(ship.max_speed, 14) << name << " outruns its own shots";
        EXPECT_GT(ship.max_acceleration, 0) << name;
        EXPECT_GT(ship.max_deceleration, 0) << name;
        EXPECT_GE(ship.turn_rate, ship.front_legs.present ? 1'500 : 500) << name;
        EXPECT_GE(ship.cargo_capacity, 10) << name;
        const auto is_gun = [](const SDSHT_ship_comp& c) {
            return c.type >= SDSH_LIGHT_CANNON && c.type < SDSH_FLAME && c.damage == 0;
        };
        EXPECT_GE(std::count_if(ship.comps, ship.comps + ship.comp_count, is_gun), 2) << name;

        if (!ship.front_legs.present) continue;
        ship.front_legs.angle = ship.front_legs.angle_limit;
        ship.rear_legs.angle = ship.rear_legs.angle_limit;
        D3DT_matrix places[SDSH_MAX_COMPS];
        hwsh_det_comp_places(ship, places);
        std::vector<float> soles;  // y of the lowest point of each foot
        // y of the lowest point of the hull. Flames, rotors and flapping wings don't belong to the hull, and
        // neither do components that are attached to a rotor or wing.
        float belly = -1e9f;
        for (int i = 0; i < int(ship.comp_count); ++i) {
            // hwsh_find_carrier returns the rotor or flapping wing to which the component is attached, or the
            // component itself.
            const uint32_t type = ship.comps[i].type, carrier = ship.comps[hwsh_find_carrier(ship, i)].type;
            const bool on_rotor_or_wing = carrier >= SDSH_ROTOR && carrier <= SDSH_LAST_FLAPPING_WING;
            if (type == SDSH_FRONT_FOOT || type == SDSH_REAR_FOOT)
                soles.push_back(det_bottom(ship, i, places[i]));
            else if (type < SDSH_FLAME && !on_rotor_or_wing)  // the component belongs to the hull
                belly = std::max(belly, det_bottom(ship, i, places[i]));
        }
        for (float sole : soles) {
            EXPECT_NEAR(sole, soles[0], ship.size / 1'000) << name;
            EXPECT_GT(sole, belly) << name;
            EXPECT_LT(sole, belly + ship.size / 10) << name;
        }
    }
}

TEST_F(ships, the_first_ship_of_a_new_player_can_trade_and_fight) {
    const SDSHT_ship& ship = load("Tern");
    EXPECT_EQ(ship.type, 8);
    EXPECT_GE(ship.cargo_capacity, 30);
    const auto mounts = std::count_if(std::begin(ship.mounts), std::end(ship.mounts),
                                      [](const SDSHWPT_weapon_pos& m) { return m.weapon >= 0; });
    EXPECT_GE(mounts, 4);
}

TEST_F(ships, the_train_of_cities_has_a_coach_and_a_cab) {
    const SDSHT_ship& train = load("train1");
    ASSERT_EQ(train.comp_count, 2u);
    EXPECT_EQ(train.comps[0].type, SDSH_FUSELAGE);
    EXPECT_EQ(train.comps[1].type, SDSH_COCKPIT);
    EXPECT_EQ(sdsh_det_ship_file_char("ship_temps/sdsh_train1.temp").format, -1);
}
