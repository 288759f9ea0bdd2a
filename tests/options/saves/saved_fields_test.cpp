// Saving and loading must restore every field of the world. The game saves and loads with the same list of
// fields: if this list lacked a field, comparing two saved games wouldn't show it. So this test has a list
// of its own.
#include "career/economy.h"
#include "galaxy/population.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "screens/flight/tactical.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "support/saves.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

namespace {

// One object of each kind that is saved. SetUp sets these pointers.
HWSHT_ship *player_ship, *ship;
HWMST_missile* missile;
HWEXT_debris* debris;
HWSTT_station* station;
PLT_planet* body;
HWSHSQLT_squadron_ship* lent_ship;

struct saved_fields : Saves {
    void SetUp() override {
        constexpr int EARTH = 3, DESIGN = 1;
        const MTT_vector place = {};
        Saves::SetUp();
        SDSHT_ship& freighter = hwsh_ship_database->lists[hwsh_det_design_list(HWSH_HUMAN_FREIGHTER)][DESIGN];
        // A design with four landing legs, because the angles of the front and rear legs are tested.
        ASSERT_TRUE(hwsh_load_design("Heron", HWSH_HUMAN_FREIGHTER, freighter));
        player_ship = hwsh_ships;
        constexpr int WEAPON_GRADE = 3;
        ship = &hwsh_ships[hwsh_generate_ship(&place, HWSH_HUMAN_FREIGHTER, DESIGN, WEAPON_GRADE, nullptr)];
        missile = &hwms_missiles[7];
        hwms_build_missile(*missile, hwms_missile_defs[0], *player_ship);
        debris = &hwex_debris[hwex_create_debris(HWEX_ROCK, place, {}, {})];
        body = &pl_planets[EARTH];
        station = &hwst_stations[body->station_slot];
        lent_ship = hwshsql_squadron_ships;
        hwshsql_squadron_count = 1;
    }
};

enum Setting { ZERO, TEST_VALUE };

struct Field {
    const char* name;
    void (*set)(Setting);
    std::string (*tell)();  // returns the field's value as a text
};

template <typename T>
void assign(T& field, Setting setting, std::type_identity_t<T> test_value) {
    field = setting == TEST_VALUE ? test_value : T{};
}

// FIELD(field, value): an entry of the table below. A record's value has several parts.
// clang-format off
#define FIELD(field, ...) \
    {#field, [](Setting setting) { assign(field, setting, {__VA_ARGS__}); }, [] { return testing::PrintToString(field); }}
// clang-format on

// The fields of the world that must be saved, each with a value that it never has in a new game.
const Field FIELDS[] = {
    FIELD(sc_screen_mode, SC_TACTICAL),
    FIELD(nv_origin_offset, 1, 2, 3),
    FIELD(nv_origin_reference, 4, 5, 6),
    FIELD(hwshmv_ship_tick, 12'345),
    FIELD(hwshmv_far_cursor, 123),
    FIELD(hwshmv_altitude_cursor, 234),
    FIELD(scwn_tactical_pitch, 11'000),
    FIELD(scwn_tactical_yaw, 22'000),
    FIELD(scwn_tactical_distance, 33),
    FIELD(scwn_tactical_steering, 1),
    FIELD(sl_entry_seconds, 4'444),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_FOR_SALE], 101),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_LOCAL_TRADE], 102),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_SYSTEM_TRADE], 103),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_GALACTIC_TRADE], 104),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_PIRATE], 105),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_RAIDER], 106),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_POLICE], 107),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_NAVY], 108),
    FIELD(sl_sys_ship_counts[HWSH_ROLE_ALIEN_NAVY], 109),

    // the player: money, cargo, weapons, damage, crimes and history
    FIELD(player_ship->cash, 54'321),
    FIELD(player_ship->shield, 77),
    FIELD(player_ship->gun_heat, 88),
    FIELD(player_ship->aim_distance, 7'777),
    FIELD(player_ship->commodities[17], 3),
    FIELD(player_ship->light_cannons[HWGN_GUN_COUNT - 1], 4),
    FIELD(player_ship->heavy_cannons[HWGNBM_BEAM_COUNT - 1], 5),
    FIELD(player_ship->ordnance[HWMS_MISSILE_COUNT - 1], 6),
    FIELD(player_ship->equipment[HWSH_EQUIPMENT - 1], 7),
    FIELD(player_ship->missile_rack_count, 0),
    FIELD(player_ship->missile_racks[0].missiles[0], HWMS_MISSILE_COUNT - 1),
    FIELD(player_ship->ship.mounts[0].weapon, 9),
    FIELD(player_ship->ship.comps[0].damage, 5),
    FIELD(player_ship->ship.comps[0].damage_limit, 50'000),
    FIELD(player_ship->offences, 21),
    FIELD(player_ship->common_assault, 22),
    FIELD(player_ship->police_assault, 23),
    FIELD(player_ship->piracy, 24),
    FIELD(player_ship->murder, 25),
    FIELD(player_ship->police_murder, 26),
    FIELD(player_ship->crime_status, 6),
    FIELD(player_ship->history[0], 31),
    FIELD(player_ship->history[HWSH_HISTORY - 1], 32),

    // a ship other than the player's: its identity, its flight and its plans
    FIELD(ship->format, HWSH_HUMAN_FREIGHTER),
    FIELD(ship->design, 1),
    FIELD(ship->registration[0], '?'),
    FIELD(ship->registration[35], '!'),
    FIELD(ship->ship.skin, 60),
    FIELD(ship->object->position, 10, 20, 30),
    FIELD(ship->object->scale, 2),
    FIELD(ship->object->x_angle, 1'000),
    FIELD(ship->object->y_angle, 2'000),
    FIELD(ship->object->z_angle, 3'000),
    FIELD(ship->object->world_z, 1, 2, 3),
    FIELD(ship->object->world_yz, 4, 5, 6),
    FIELD(ship->object->heading, 7, 8, 9),
    FIELD(ship->move_tick, 11),
    FIELD(ship->elapsed_ticks, 12),
    FIELD(ship->last_speed, 13),
    FIELD(ship->speed, 14),
    FIELD(ship->acceleration, 15),
    FIELD(ship->max_speed, 16),
    FIELD(ship->max_acceleration, 17),
    FIELD(ship->altitude, 18),
    FIELD(ship->land_height, 19),
    FIELD(ship->land_normal, 1, 1, 2),
    FIELD(ship->land_gear_reach, 21),
    FIELD(ship->land_point, 1, 1, 3),
    FIELD(ship->land_flag, 22),
    FIELD(ship->land_settlement, 13),
    FIELD(ship->land_planet, 14),
    FIELD(ship->land_stage, 3),
    FIELD(ship->ship.front_legs.angle, 1'100),
    FIELD(ship->ship.rear_legs.angle, 1'200),
    FIELD(ship->weapon_grade, 4),
    FIELD(ship->end_stated, 1),
    FIELD(ship->surface_area, 23),
    FIELD(ship->turret_targets[SDSH_MAX_MOUNTS - 1].kind, 5),
    FIELD(ship->turret_targets[SDSH_MAX_MOUNTS - 1].ship, 6),
    FIELD(ship->cargo_mass, 24),
    FIELD(ship->mode, HWSH_PATROL_CRUISING),
    FIELD(ship->mode_ticks, 25),
    FIELD(ship->mode_limit, 26),
    FIELD(ship->attack_phase, HWSHCB_RUN_OUT),
    // Any ship would do as the target, except the squadron's leader (the player's ship): loading a game ends
    // attacks on a leader.
    FIELD(ship->target, ship),
    FIELD(ship->nav_stage, 27),
    FIELD(ship->nav_stop, 28),
    FIELD(ship->dest_kind, HWSH_TO_PLANET_POINT),
    FIELD(ship->dest_id, 6),
    FIELD(ship->dest_point, 1, 1, 4),
    FIELD(ship->waypoint, 1, 1, 5),
    FIELD(ship->arrival_radius, 29),
    FIELD(ship->purpose, HWSH_PIRATE),
    FIELD(ship->first_purpose, HWSH_RAIDER),
    FIELD(ship->leg, 1),
    FIELD(ship->order_a_kind, HWSH_TO_STATION),
    FIELD(ship->order_a_id, 7),
    FIELD(ship->order_b_kind, HWSH_TO_PLANET),
    FIELD(ship->order_b_id, 8),
    FIELD(ship->wreck_timer, 31),
    FIELD(ship->player_distance, 32),
    FIELD(ship->far, 0),
    FIELD(ship->attacker_count, 33),
    FIELD(ship->missile_timer, 34),
    FIELD(ship->mission_id, 35),
    FIELD(ship->mission_target, 2),
    FIELD(ship->station, 1),
    FIELD(ship->bay, 9),
    FIELD(ship->tractor, HWSHSV_HOLDING, 1, 2, 3, 4, 5),
    FIELD(ship->lights_angle, 36'000),
    FIELD(ship->leader, 0),
    FIELD(ship->formation_offset, 1, 1, 6),
    FIELD(ship->radius, 37),

    FIELD(missile->object.position, 1, 1, 7),
    FIELD(missile->object.heading, 1, 1, 8),
    FIELD(missile->speed, 41),
    FIELD(missile->state, HWMS_EXPLODING),
    FIELD(missile->target_type, HWMS_AT_SHIP),
    FIELD(missile->target, 0),
    FIELD(missile->target_object, player_ship->object),
    FIELD(missile->age, 42),
    FIELD(missile->at_outlaw, true),
    FIELD(missile->weapon, &hwms_missile_defs[5]),
    FIELD(missile->shooter, ship),

    FIELD(debris->type, HWEX_ALIEN_CONTAINER),
    FIELD(debris->object.position, 1, 1, 9),
    FIELD(debris->radius, 51),
    FIELD(debris->strength, 52),
    FIELD(debris->age, 53),
    FIELD(debris->travelled, 54),
    FIELD(debris->altitude, 55),
    FIELD(debris->planet, 5),
    FIELD(debris->cargo.group, HWEX_ORDNANCE),
    FIELD(debris->cargo.item, 6),
    FIELD(debris->cargo.tons_per_unit, 56),
    FIELD(debris->cargo.units, 57),
    FIELD(debris->cargo.capacity, 58),
    FIELD(debris->start_speeds[0], 59),
    FIELD(debris->start_speeds[1], 60),
    FIELD(debris->thrown, {1, 2, 3}, 61, 62, 63),
    FIELD(debris->drift, {4, 5, 6}, 64, 65, 66),
    FIELD(debris->pull_state, 1),
    FIELD(debris->pull_tick, 67),
    FIELD(debris->pull_time, 68),
    FIELD(debris->collector, ship),
    FIELD(debris->collector_mount, 7),
    FIELD(debris->pull_direction, 7, 8, 9),
    FIELD(debris->pull_angles[0], 4'000),
    FIELD(debris->pull_angles[1], 5'000),
    FIELD(debris->pull_angles[2], 6'000),
    FIELD(debris->pull_distance, 69),

    FIELD(station->position, 1, 2, 1e6f + 2 * body->radius),
    FIELD(station->market.items[EC_MARKET_ITEMS - 1].stock, 71),
    FIELD(body->object->position, 1, 2, 1e6f),
    FIELD(body->atmos_object->position, 1, 2, 3),
    FIELD(body->spin_angle, 7'000),
    FIELD(body->orbit_angle, 8'000),
    FIELD(body->market.items[EC_MARKET_ITEMS - 1].stock, 72),
    FIELD(body->cities[PL_MAX_SETTLEMENTS - 1].market.items[0].stock, 73),

    FIELD(lent_ship->ship_index, 1),
    FIELD(lent_ship->status, 2),
    FIELD(lent_ship->saved_purpose, HWSH_POLICE),
    FIELD(lent_ship->selected, 1),
};

// Gives each field in FIELDS (of ships, stations and so on) a test value and saves the game. Then sets all
// fields to 0, jumps to another star and loads.
TEST_F(saved_fields, are_all_restored_after_a_jump_to_another_star) {
    for (const Field& field : FIELDS) field.set(TEST_VALUE);
    std::vector<std::string> saved;
    for (const Field& field : FIELDS) saved.push_back(field.tell());
    const Image image = take_image();
    image->state.turret_row = 81;  // the game doesn't use this field, but copies it from file to file
    const char* path = write(*image);

    for (const Field& field : FIELDS) field.set(ZERO);  // so that loading must change every field
    constexpr int TIME = 77;                            // seconds; must differ from the saved game's time
    sl_jump_to_solar_system(gl_alien_home_index, SL_VISIT, TIME);
    ASSERT_EQ(load(path), "") << last_logged_error();
    for (size_t i = 0; i < saved.size(); ++i) EXPECT_EQ(FIELDS[i].tell(), saved[i]) << FIELDS[i].name;
    EXPECT_EQ(take_image()->state.turret_row, 81);
}

}  // namespace
