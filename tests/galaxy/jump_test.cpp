// Jumps from star to star: what the new system contains, and that nothing of the old one stays behind.
#include "galaxy/jump.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/clock.h"
#include "base/utility.h"
#include "device/sound/music_fx.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "mesh/poly_def.h"
#include "planets/near_planet.h"
#include "planets/nebula.h"
#include "planets/texture/texture_utility.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/game.h"
#include "scenes/roles.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_damage.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"

struct jump : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(320, 240);
        txut_set_planet_text_size(64);  // small pictures are painted sooner
        txut_set_sys_planet_text_size(64);
        txut_set_atmos_text_size(64);
        txut_set_nebula_text_size(64);
        txut_set_sun_text_size(64);
    }
    static void TearDownTestSuite() { in_shut_down(); }
};

// Counts the used records of each array that a star system fills: models (one array for each size class), the
// Poly Table, objects to draw, and ships.
static std::vector<int> count_used_slots() {
    std::vector<int> used;
    for (int c = 1; c <= INT_CLASSES; ++c) {
        int count = 0;
        for (int i = 0; i < in_poly_classes[c].records; ++i) count += in_poly_defs[c][i].vertex_count != 0;
        used.push_back(count);
    }
    int table_rows = 0, objects = 0, ships = 0;
    for (int i = 0; i < INT_POLY_TABLE_ROWS; ++i) table_rows += in_poly_table[i].poly_def != nullptr;
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) objects += in_polygons[i].in_use;
    for (const HWSHT_ship& ship : hwsh_all_slots()) ships += ship.object != nullptr;
    used.insert(used.end(), {table_rows, objects, ships});
    return used;
}

// After a jump to another system, the game's clock restarts at 0, and the player's target and the surface
// aren't those of the old system any more.
TEST_F(jump, the_player_arrives_beside_the_first_planet) {
    constexpr int PROXIMA = 70890;  // Hipparcos number
    const int star = gldb_find_hip_id(PROXIMA);
    main_seconds = 77;    // the game's clock
    mx_track_start = 70;  // when the music has begun
    tg_target_type = TG_PLANET;
    fr_text_planet_id = 3;  // the player is near the surface of body 3
    sl_jump_to_solar_system(star, SL_VISIT, main_seconds);
    EXPECT_EQ(sl_cur_star_id, star);
    EXPECT_EQ(main_seconds, 0u);
    EXPECT_EQ(main_seconds - mx_track_start, 7u) << "the music has played for as long as before";
    EXPECT_EQ(tg_target_type, TG_NONE);
    EXPECT_EQ(fr_text_planet_id, -1) << "body 3 of the new system must not get the old body's texture";
    EXPECT_EQ(sc_screen_mode, uint32_t(SC_FLIGHT));
    EXPECT_TRUE(gl_explore_db[PROXIMA] & 1) << "the system counts as visited";
    const MTT_vector from_body = hwsh_player().object->position - pl_planets[1].object->position;
    const float radius = sp_find_model(pl_planets[1].object->model)->radius;
    EXPECT_NEAR(from_body.x, 4 * radius, radius * 1e-3) << "4 radii from the planet's centre, along x";
    EXPECT_NEAR(mt_vector_length(from_body), 4 * radius, radius * 1e-3);

    sl_jump_to_solar_system(gl_star_count, SL_VISIT, 0);
    EXPECT_EQ(sl_cur_star_id, star) << "there is no such star: the player stays";
}

// Each screen has its own error window, whose time-out is only checked while the screen is drawn. So the
// error stays until the player opens the map again, which here happens 6 seconds after the jump.
TEST_F(jump, errors_of_the_old_system_are_not_shown_in_the_new_one) {
    for (const uint32_t shown : {5, 77}) {  // value of the game's clock
        main_seconds = shown;
        glwn_show_error("Unable to Find Spacecraft");
        sl_jump_to_solar_system(gl_sol_index, SL_VISIT, main_seconds);
        main_seconds = 6;
        glwn_draw_galaxy_win();
        EXPECT_TRUE(glwn_error_win->hidden) << shown;
    }
}

// Jumps from Sol to a human star. Its crime level differs from Sol's, so that the test fails if the game
// keeps the level of the old system.
TEST_F(jump, each_system_has_its_own_sky_neighbours_and_dangers) {
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    const uint32_t nebula = nb_colour;
    const int crime = gldb_det_crime_level(gl_sol_index);
    int star = gldb_find_hip_id(32'349);  // begins to search at Sirius
    while (sl_det_system_race(star) != SL_HUMAN || gldb_det_crime_level(star) == crime) ++star;
    sl_jump_to_solar_system(star, SL_VISIT, 0);
    EXPECT_EQ(gl_near_index[0], star)
        << "the list of near stars, for contracts, begins with the current star";
    const auto list_bright_stars = [] {
        std::vector<int> stars;
        for (int i = 0; i < GL_BRIGHT_STARS; ++i) stars.push_back(gl_bright_stars[i].star);
        return stars;
    };
    const std::vector<int> sky = list_bright_stars();
    gl_create_distant_stars(star);
    EXPECT_EQ(sky, list_bright_stars()) << "the sky after the jump isn't that of the new star";
    EXPECT_NE(nb_colour, nebula);
    EXPECT_EQ(int(sl_system_levels.crime_level), gldb_det_crime_level(star));
}

// The camera circles the ship until the jump is over. Then the player flies again.
TEST_F(jump, a_jump_takes_100_ticks_in_each_system) {
    HWSHT_ship& ship = hwsh_player();
    const int home = sl_cur_star_id;
    sl_dest_star_id = gldb_find_hip_id(8102);  // Tau Ceti
    ship.mode = HWSH_JUMPING_OUT;
    ship.mode_ticks = 0;
    ship.commodities[EC_DEUTERIUM] = 3;
    for (int tick = 1; tick < 100; ++tick) main_step();
    EXPECT_EQ(sl_cur_star_id, home);
    EXPECT_EQ(sc_view_mode, SC_VIEW_CIRCLING);
    main_step();
    EXPECT_EQ(sl_cur_star_id, sl_dest_star_id);
    EXPECT_EQ(ship.mode, HWSH_JUMPING_IN);
    EXPECT_EQ(ship.speed, ship.max_speed);
    EXPECT_EQ(ship.commodities[EC_DEUTERIUM], 3) << "the fuel is taken when the player asks for a jump";
    for (int tick = 1; tick < 100; ++tick) main_step();
    EXPECT_EQ(ship.mode, HWSH_JUMPING_IN);
    main_step();
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
    EXPECT_EQ(nv_local_planet, 1) << "the planet nearest to the player";
}

// A jump begins with 100 ticks in the old system. The fuel is taken when the player asks for the jump.
TEST_F(jump, a_ship_disabled_before_the_jump_stays_and_gets_its_fuel_back) {
    HWSHT_ship& ship = scene_fly_beside(1);
    const int home = sl_cur_star_id;
    gl_sel_star = gl_near_index[2];  // a neighbour: the list begins with the current star
    ship.commodities[EC_DEUTERIUM] = 20;
    ASSERT_EQ(gl_request_jump(), SC_SUCCESS);
    main_step();
    EXPECT_LT(ship.commodities[EC_DEUTERIUM], 20);
    scene_disable_ship(ship);
    for (int tick = 0; tick < 110; ++tick) main_step();  // longer than the jump would take
    EXPECT_EQ(sl_cur_star_id, home);
    EXPECT_EQ(ship.commodities[EC_DEUTERIUM], 20);
    hwshdm_repair_ship(scene_fly_beside(1));  // gives the next tests an intact ship in free flight
}

// The game keeps models, objects and ships in arrays of fixed size. A record that a jump doesn't free would
// be lost for the rest of the game.
TEST_F(jump, a_hundred_jumps_leave_no_record_in_use) {
    const int home = sl_cur_star_id;
    sl_jump_to_solar_system(home, SL_VISIT, 5);
    const std::vector<int> before = count_used_slots();
    // Jumps to stars from all over the list, and back. All jumps happen at the same time (5 seconds), so that
    // the planets of the first system stand where they stood before.
    for (int i = 0; i < 99; ++i) sl_jump_to_solar_system(i * 1'171 % gl_star_count, SL_VISIT, 5);
    sl_jump_to_solar_system(home, SL_VISIT, 5);
    EXPECT_EQ(count_used_slots(), before);
    for (int i = 0; i < 5; ++i) main_step();  // the game must go on without a crash
}

// The player tows one of two wrecks with the tractor beam. This wreck keeps its slot, damage and design
// through the jump.
TEST_F(jump, a_towed_wreck_comes_along_and_other_wrecks_stay_behind) {
    const auto make_fighter = [](int design) {  // returns the slot of the new ship
        constexpr int WEAPON_GRADE = 1;
        return hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, design, WEAPON_GRADE, nullptr);
    };
    const int slot = make_fighter(0);
    ASSERT_GT(slot, 0);
    HWSHT_ship& wreck = hwsh_ships[slot];
    wreck.purpose = HWSH_WRECK;
    wreck.ship.comps[0].damage = 3;
    hwsh_player().tractor = {
        .state = HWSHSV_PULLING, .locked = 1, .wreck = slot, .distance = 5, .ratio = 2, .ticks = 9};
    const int other = make_fighter(1);
    hwsh_ships[other].purpose = HWSH_WRECK;  // the second wreck, which must stay behind
    const std::string name = wreck.ship.name;

    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    ASSERT_TRUE(wreck.object && wreck.object->in_use);
    EXPECT_EQ(wreck.ship.name, name);
    EXPECT_EQ(wreck.ship.comps[0].damage, 3u);
    EXPECT_TRUE(sp_find_model(uint16_t(wreck.ship.comps[0].mesh)));
    EXPECT_EQ(wreck.mode, HWSH_TOWED);
    EXPECT_EQ(hwsh_player().tractor.state, HWSHSV_HOLDING);
    EXPECT_EQ(hwsh_player().tractor.wreck, slot);
    // The wreck that wasn't towed must be gone. A new ship may have its slot, but no new ship is a wreck.
    EXPECT_FALSE(hwsh_ships[other].object && hwsh_ships[other].purpose == HWSH_WRECK) << "others stay behind";
    hwsh_player().tractor = {};
}

// Hit list, turrets and tractor beam remember other ships by slot, and must forget them at a jump.
TEST_F(jump, new_ships_in_the_slots_of_old_enemies_are_not_shot_at) {
    HWSHT_ship& player = hwsh_player();
    constexpr int ENEMY = 7;  // slot
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    hwshdm_register_hit(player, hwsh_ships[ENEMY], 1'000);  // the enemy has hit the player
    player.turret_targets[0] = {.kind = 0, .ship = ENEMY};  // kind 0: a ship
    player.tractor = {
        .state = HWSHSV_FADING, .locked = 1, .wreck = ENEMY, .distance = 1, .ratio = 1, .ticks = 0};

    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    ASSERT_TRUE(hwsh_ships[ENEMY].object);  // a new ship is in the enemy's slot
    EXPECT_EQ(std::ranges::count(player.hit_list, ENEMY, &HWSHT_hit::attacker), 0);
    EXPECT_EQ(player.turret_targets[0].ship, -1);
    EXPECT_EQ(player.tractor.state, HWSHSV_OFF);
}

// A jump builds the player's ship again from its design file. If the file is missing, the game builds a
// simple ship instead, as if the player had bought it: without weapons, and with the old ship's weapons in
// the hold.
TEST_F(jump, a_player_ship_whose_design_file_is_lost_is_replaced_by_a_complete_one) {
    constexpr int RAIL_GUN = 4;  // row in the table of guns
    HWSHT_ship& player = hwsh_player();
    SDSHT_ship& ship = player.ship;
    const HWSHT_ship before = player;
    ut_copy_text(ship.name, sizeof ship.name, "Lost");  // no design file has this name
    ship.comp_count = 5;
    for (SDSHWPT_weapon_pos& mount : ship.mounts) mount.weapon = -1;
    ship.mounts[0].kind = 0;  // a fixed gun
    ship.mounts[0].weapon = RAIL_GUN;
    player.max_speed = player.max_acceleration = 0.5f;
    player.has_legs = player.has_wings = player.legs_ok = player.wings_ok = 0;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    EXPECT_STREQ(ship.name, "Lost");
    const SDSHT_ship& built = hwsh_ship_database->user;  // the simple ship that replaces the lost design
    ASSERT_EQ(ship.comp_count, built.comp_count);
    ASSERT_GT(ship.comp_count, 30u);
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        EXPECT_EQ(ship.comps[i].type, built.comps[i].type);
        EXPECT_TRUE(sp_find_model(uint16_t(ship.comps[i].mesh))) << i;
    }
    EXPECT_EQ(player.max_speed, built.max_speed);
    EXPECT_EQ(player.max_acceleration, built.max_acceleration);
    EXPECT_EQ(player.radius, built.size);
    EXPECT_TRUE(player.has_legs && player.has_wings && player.legs_ok && player.wings_ok);
    const float reach = player.land_gear_reach;
    EXPECT_EQ(reach, hwsh_det_landing_height(player));
    for (const SDSHWPT_weapon_pos& mount : ship.mounts) EXPECT_EQ(mount.weapon, -1);
    EXPECT_EQ(player.light_cannons[RAIL_GUN], before.light_cannons[RAIL_GUN] + 1);

    ship = before.ship;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    EXPECT_EQ(ship.comp_count, before.ship.comp_count);
    for (uint32_t i = 0; i < ship.comp_count; ++i)
        EXPECT_TRUE(sp_find_model(uint16_t(ship.comps[i].mesh))) << i;
}

// The player has changed the design in the ship designer. So the ship still has the values of the old design
// when it jumps, and has lost a wing. It keeps its weapons and its damage.
TEST_F(jump, a_changed_design_file_changes_the_player_ship) {
    HWSHT_ship& player = hwsh_player();
    SDSHT_ship& ship = player.ship;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    const auto wing = std::ranges::find(ship.comps, SDSH_TOP_WING, &SDSHT_ship_comp::type);
    wing->damage = wing->damage_limit;
    const HWSHT_ship wanted = player;
    ship.max_speed = player.max_speed = 1;
    ship.max_acceleration = player.max_acceleration = 0.1f;
    ship.turn_rate = ship.cargo_capacity = 100;
    ship.front_legs.upper_length = ship.size = player.radius = player.land_gear_reach = 1;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    EXPECT_EQ(player.max_speed, wanted.max_speed);
    EXPECT_EQ(player.max_acceleration, wanted.max_acceleration);
    EXPECT_EQ(ship.turn_rate, wanted.ship.turn_rate);
    EXPECT_EQ(ship.cargo_capacity, wanted.ship.cargo_capacity);
    EXPECT_EQ(player.land_gear_reach, wanted.land_gear_reach);
    EXPECT_GT(player.radius, ship.size / 2);
    EXPECT_FALSE(player.wings_ok);
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) EXPECT_EQ(ship.mounts[i].weapon, wanted.ship.mounts[i].weapon);
    hwshdm_repair_ship(player);
}
