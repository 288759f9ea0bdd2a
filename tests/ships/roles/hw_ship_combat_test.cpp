// Whom ships hunt and answer, what they do next, and how a fight goes.
#include "ships/roles/hw_ship_combat.h"

#include <set>

#include "device/sound/sound_fx.h"
#include "player/screen_mode.h"
#include "ships/hw_ship_incident.h"
#include "ships/roles/hw_ship_patrol.h"
#include "support/roles.h"

struct hw_ship_combat : Roles {};
using Numbers = std::set<int>;

TEST_F(hw_ship_combat, each_search_takes_its_own_purposes_and_modes) {
    const Numbers exposed = {0, 14, 15, 17, 18, 32, 58}, or_docked = {0, 14, 15, 17, 18, 32, 36, 58};
    Numbers in_reach;
    for (int mode = 0; mode < 256; ++mode)
        if (!(mode >= 33 && mode <= 39) && !(mode >= 48 && mode <= 55) && mode != 80 && mode != 81)
            in_reach.insert(mode);
    const struct {
        HWSHCBT_search search;
        Numbers purposes, modes;
    } cases[] = {
        {HWSHCB_WANTED, {5, 10, 12, 15, 16, 19, 20}, in_reach},
        {HWSHCB_NAVY, {10, 12, 15, 19, 20}, exposed},
        {HWSHCB_PIRATE, {0, 1, 2, 3, 22, 23}, exposed},
        {HWSHCB_ALIEN_SPACE_PIRATE, {1, 2, 3, 12, 15, 22, 23, 24}, exposed},
        {HWSHCB_ALIEN_RAID, {0, 1, 2, 3, 5, 7, 8, 11, 13, 14, 16, 17, 18, 22, 23, 24}, exposed},
        {HWSHCB_ALIEN_NAVY, {0, 5, 7, 8, 11, 13, 14, 16, 17, 18}, exposed},
        {HWSHCB_NAVY_RAID, {1, 2, 3, 10, 12, 15, 19, 20, 22, 23}, exposed},
        {HWSHCB_NAVY_WARSHIP, {19, 20}, exposed},
        {HWSHCB_NAVY_WARSHIP_RAID, {1, 2, 3, 4, 19, 20, 22}, or_docked},
        {HWSHCB_ALIEN_WARSHIP, {17, 18}, exposed},
        {HWSHCB_ALIEN_WARSHIP_RAID, {1, 2, 3, 4, 17, 18, 22}, or_docked},
    };
    HWSHT_ship &hunter = add(HWSH_INTRODUCTION, {0, 9'000, 0}), &prey = add(HWSH_NO_PURPOSE, {0, 9'500, 0});
    for (const auto& c : cases) {
        const auto finds = [&](int purpose, int mode) {
            prey.purpose = purpose;
            prey.mode = uint8_t(mode);
            hwshcb_count_attackers();
            return hwshcb_find_target(hunter, c.search).ship == &prey;
        };
        Numbers purposes, modes;
        op_user_options.passive_aliens = op_user_options.passive_pirates = 0;
        for (int purpose = 0; purpose < HWSH_PURPOSES; ++purpose)
            if (finds(purpose, 0)) purposes.insert(purpose);
        for (int mode = 0; mode < 256; ++mode)
            if (finds(*c.purposes.rbegin(), mode)) modes.insert(mode);
        EXPECT_EQ(purposes, c.purposes) << c.search;
        EXPECT_EQ(modes, c.modes) << c.search;
        (c.search == HWSHCB_PIRATE ? op_user_options.passive_pirates : op_user_options.passive_aliens) = 1;
        EXPECT_FALSE(finds(HWSH_NO_PURPOSE, 0)) << c.search;
    }
}

TEST_F(hw_ship_combat, a_criminal_is_hunted_until_he_has_all_the_attackers_he_can_take) {
    HWSHT_ship &police = add(HWSH_POLICE, {0, 9'000, 0}), &criminal = add(HWSH_SCAVENGER, {0, 12'000, 0});
    const auto is_found = [&] {
        hwshcb_count_attackers();
        return hwshcb_find_target(police, HWSHCB_WANTED).ship == &criminal;
    };
    criminal.crime_status = 3;
    EXPECT_FALSE(is_found());
    criminal.crime_status = 4;
    for (int i = 0; i < 5; ++i) {
        EXPECT_TRUE(is_found());
        hwshcb_start_attack(add(HWSH_POLICE, {0, 500, 0}), criminal);
    }
    EXPECT_FALSE(is_found());
    criminal.ship.size = 150;  // room for six
    EXPECT_TRUE(is_found());
    sc_screen_mode = SC_TITLE;
    EXPECT_FALSE(is_found());
}

TEST_F(hw_ship_combat, police_and_navy_leave_him_the_target_of_his_contract_unless_it_attacks_them) {
    const struct {
        int32_t hunter, target;
        bool spares;
    } cases[] = {
        {HWSH_POLICE, HWSH_PIRATE, true},
        {HWSH_NAVY, HWSH_RAIDER, true},
        {HWSH_RAIDER, HWSH_PIRATE, false},
    };
    for (const auto& c : cases) {
        scene_remove_other_ships();
        HWSHT_ship &hunter = add(c.hunter, {0, 9'000, 0}), &target = add(c.target, {0, 12'000, 0});
        target.mode = HWSH_ATTACKING;
        const auto chooses = [&] {
            hwshcb_count_attackers();
            hwshpt_choose_target(hunter);
            return std::exchange(hunter.target, nullptr) == &target;
        };
        target.mission_id = 0;
        EXPECT_EQ(chooses(), !c.spares) << c.hunter;
        hurt(hunter, target, 300);
        EXPECT_TRUE(chooses()) << c.hunter << " is attacked";
        hunter.hit_list[0].attacker = -1;
        target.mission_id = -1;
        EXPECT_TRUE(chooses()) << c.hunter << " after the contract";
    }
}

TEST_F(hw_ship_combat, the_worst_attacker_is_answered_unless_another_is_much_nearer) {
    const struct {
        int32_t purpose, worst_purpose;
        uint8_t worst_mode;
        float near_distance;
        uint32_t near_damage;
        bool answers_worst;
    } cases[] = {
        {HWSH_POLICE, HWSH_PIRATE, 14, 4'000, 300, false},
        {HWSH_POLICE, HWSH_PIRATE, 14, 6'000, 300, true},
        {HWSH_POLICE, HWSH_PIRATE, 14, 4'000, 200, true},
        {HWSH_POLICE, HWSH_PIRATE, 33, 6'000, 300, false},
        {HWSH_POLICE, HWSH_NAVY, 14, 6'000, 300, false},
        {HWSH_RAIDER, HWSH_ALIEN_NAVY, 14, 6'000, 300, false},
        {HWSH_PIRATE, HWSH_PIRATE, 14, 6'000, 300, true},
    };
    for (const auto& c : cases) {
        HWSHT_ship &ship = add(c.purpose, {}), &near = add(HWSH_PIRATE, {c.near_distance, 0, 0}),
                   &worst = add(c.worst_purpose, {12'000, 0, 0});
        worst.mode = c.worst_mode;
        hurt(ship, near, c.near_damage);
        hurt(ship, worst, 5'000);
        EXPECT_EQ(hwshcb_choose_attacker(ship).ship, c.answers_worst ? &worst : &near) << &c - cases;
    }
}

TEST_F(hw_ship_combat, a_warship_leaves_a_small_attacker_to_its_turrets) {
    HWSHT_ship &warship = add(HWSH_NAVY_WARSHIP, {0, 5'000, 0}, "Bastion"),
               &enemy = add(HWSH_ALIEN_NAVY_WARSHIP, {0, 25'000, 0}, "Ankhara"),
               &gnat = add(HWSH_RAIDER, {0, 7'000, 0});
    enemy.mode = HWSH_ATTACKING;
    gnat.ship.size = 49;
    hurt(warship, gnat, 1'000);
    hwshcb_count_attackers();
    hwshpt_choose_target(warship);
    EXPECT_EQ(warship.target, &enemy);
    EXPECT_EQ(warship.second_target, &gnat);
    gnat.ship.size = 50;
    hwshpt_choose_target(warship);
    EXPECT_EQ(warship.target, &gnat);
}

// Far from the player these modes all end in one move.
TEST_F(hw_ship_combat, each_role_knows_what_comes_after_a_mode) {
    const struct {
        int32_t purpose;
        uint8_t ended, next;
        bool after_player = false;  // its standing order
    } cases[] = {
        {1, 16, 13},        {1, 33, 36},   {1, 36, 37},       {1, 37, 38},        {1, 38, 39},
        {1, 39, 13},        {1, 40, 13},   {1, 15, 13},       {1, 81, 13},        {1, 64, 64},
        {3, 17, 13},        {3, 55, 64},   {3, 56, 64},       {3, 64, 13},        {3, 39, 13},
        {4, 36, 36},        {5, 14, 130},  {5, 160, 128},     {5, 34, 37},        {7, 17, 128},
        {7, 36, 37},        {10, 37, 38},  {11, 38, 128},     {12, 81, 128},      {17, 112, 128},
        {8, 81, 144},       {8, 112, 144}, {7, 17, 14, true}, {5, 17, 128, true}, {12, 17, 128, true},
        {18, 17, 14, true},
    };
    for (const auto& c : cases) {
        HWSHT_ship& ship = add(c.purpose, {0, 2 * HWSH_FAR, 0});
        if (c.purpose <= HWSH_FOR_SALE) {
            ship.order_a_kind = ship.dest_kind = HWSH_TO_STATION;
            ship.order_a_id = ship.dest_id = 1;
            ship.order_b_id = c.purpose == HWSH_LOCAL_TRADE ? 3 : 2;
        }
        ship.leader = 0;
        ship.target = c.after_player ? &player() : nullptr;
        ship.mode = c.ended;
        ship.mode_ticks = 5'000;
        hwshmv_move_ship_purpose(ship);
        EXPECT_EQ(ship.mode, c.next) << "purpose " << c.purpose << " after " << int(c.ended);
        hw_delete_ship(ship);
    }
}

// Those that come in from light speed have a stay of no ticks.
TEST_F(hw_ship_combat, a_trader_that_the_player_leaves_on_its_way_in_gets_on_with_its_route) {
    const struct {
        int32_t purpose;
        uint8_t mode;
    } cases[] = {
        {HWSH_SYSTEM_TRADE, HWSH_DOCK_TURNING},   {HWSH_MINING, HWSH_DOCK_LINING_UP},
        {HWSH_LOCAL_TRADE, HWSH_DOCK_ENTERING},   {HWSH_LOCAL_TRADE, HWSH_LAND_CHOOSING},
        {HWSH_LOCAL_TRADE, HWSH_CITY_DESCENDING},
    };
    for (const auto& c : cases) {
        HWSHT_ship& ship = add(c.purpose, {0, 2 * HWSH_FAR, 0});
        ship.order_a_kind = ship.order_b_kind = HWSH_TO_STATION;
        ship.order_a_id = 1;
        ship.order_b_id = 3;
        ship.mode = c.mode;
        ship.mode_limit = 0;
        EXPECT_TRUE(within(100, [&] { return ship.mode == HWSH_FLYING_TO; })) << &c - cases;
    }
}

TEST_F(hw_ship_combat, pirates_that_arrive_attack_the_player_unless_they_are_passive) {
    scene_visit_system(gl_hip_index[6706]);
    for (const int passive : {1, 0}) {
        scene_remove_other_ships();
        scene_fly_beside(1);
        op_user_options.passive_pirates = passive;
        ASSERT_GE(hwshin_create_pirates(&player().object->position), 3);
        pass(110);
        EXPECT_EQ(player().attacker_count >= 3, !passive);
    }
}

TEST_F(hw_ship_combat, a_duel_runs_through_all_phases_to_its_end_with_lights_and_siren) {
    HWSHT_ship& police = add(HWSH_POLICE, {0, 1'500, 0}, "Shrike");
    scene_run_frames(1);  // sounds are heard from where he is
    EXPECT_EQ(police.lights_angle, -1);
    HWSHT_ship& pirate = add(HWSH_PIRATE, {3'000, 1'500, 0});
    police.mode = HWSH_PATROLLING;
    hwshcb_start_attack(pirate, police);
    police.equipment[HWSH_SHIELD_UNITS] = 1'000;
    police.shield = 10'000'000;
    pirate.equipment[HWSH_SHIELD_UNITS] = 3;
    pirate.shield = 30'000;
    Numbers phases;
    bool siren = false;
    EXPECT_TRUE(within(30'000, [&] {
        phases.insert(police.attack_phase);
        siren |= police.siren_sfx != -1;
        EXPECT_TRUE(police.mode != HWSH_ATTACKING || police.lights_angle != -1);
        return !pirate.object;
    }));
    phases.erase(0);
    EXPECT_EQ(phases, (Numbers{1, 3, 4, 5}));
    EXPECT_TRUE(siren);
    pass(3);
    EXPECT_EQ(police.lights_angle, -1);
    EXPECT_EQ(police.siren_sfx, -1);
}

TEST_F(hw_ship_combat, whoever_takes_the_slot_of_a_target_is_left_in_peace) {
    HWSHT_ship &police = add(HWSH_POLICE, {0, 1'500, 0}), &pirate = add(HWSH_PIRATE, {9'000, 1'500, 0});
    hwshcb_start_attack(police, pirate);
    hurt(police, pirate, 1'000);
    hw_delete_ship(pirate);
    ASSERT_EQ(&add(HWSH_SCAVENGER, {9'000, 1'500, 0}), &pirate);
    pass(3);
    EXPECT_EQ(police.target, nullptr);
}
