// Fights between ships: which targets they choose, how a fight goes on, and what ships do next when a
// manoeuvre has ended.
#include "ships/roles/hw_ship_combat.h"

#include <set>

#include "device/sound/sound_fx.h"
#include "player/screen_mode.h"
#include "ships/hw_ship_incident.h"
#include "ships/roles/hw_ship_patrol.h"
#include "support/roles.h"

struct hw_ship_combat : Roles {};
using Numbers = std::set<int>;

// Police, pirates, navies and so on each have a search of their own for ships to attack. Gives one ship every
// purpose and every mode in turn, and notes with which purposes and modes each search finds this ship.
TEST_F(hw_ship_combat, each_search_finds_ships_with_its_own_purposes_and_modes) {
    // Most hunters attack ships in the modes of the list `exposed`. Some also attack docked ships
    // (`or_docked`).
    const Numbers exposed = {HWSH_BY_HAND, HWSH_ATTACKING, HWSH_FIGHTING_BACK, HWSH_AVOIDING_STATION,
                             HWSH_EVADING, HWSH_DOCKING,   HWSH_CITY_FLYING_TO},
                  or_docked = {HWSH_BY_HAND, HWSH_ATTACKING, HWSH_FIGHTING_BACK, HWSH_AVOIDING_STATION,
                               HWSH_EVADING, HWSH_DOCKING,   HWSH_DOCKED,        HWSH_CITY_FLYING_TO};
    Numbers in_reach;  // modes in which the police can attack a ship: not docking, landing or jumping
    for (int mode = 0; mode < 256; ++mode)
        if (!(mode >= HWSH_DOCK_TURNING && mode <= HWSH_DEPARTING_FAST) &&
            !(mode >= HWSH_LANDING && mode <= HWSH_LANDED_AT_CITY) && mode != HWSH_JUMPING_OUT &&
            mode != HWSH_JUMPING_IN)
            in_reach.insert(mode);
    const struct {
        HWSHCBT_search search;
        Numbers purposes, modes;  // purposes and modes of the ships that this search finds
    } cases[] = {
        {HWSHCB_WANTED,
         {HWSH_PIRATE, HWSH_RAIDER, HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID, HWSH_PIRATE2,
          HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID},
         in_reach},
        {HWSHCB_NAVY,
         {HWSH_RAIDER, HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID, HWSH_ALIEN_NAVY_WARSHIP,
          HWSH_ALIEN_NAVY_WARSHIP_RAID},
         exposed},
        {HWSHCB_PIRATE,
         {HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_MINING,
          HWSH_SCAVENGER},
         exposed},
        {HWSHCB_ALIEN_SPACE_PIRATE,
         {HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID,
          HWSH_MINING, HWSH_SCAVENGER, HWSH_BOUNTY_HUNTER},
         exposed},
        {HWSHCB_ALIEN_RAID,
         {HWSH_NO_PURPOSE, HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_PIRATE, HWSH_POLICE,
          HWSH_POLICE_SQUADRON, HWSH_NAVY, HWSH_NAVY_SQUADRON, HWSH_NAVY_RAID, HWSH_PIRATE2,
          HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID, HWSH_MINING, HWSH_SCAVENGER, HWSH_BOUNTY_HUNTER},
         exposed},
        {HWSHCB_ALIEN_NAVY,
         {HWSH_NO_PURPOSE, HWSH_PIRATE, HWSH_POLICE, HWSH_POLICE_SQUADRON, HWSH_NAVY, HWSH_NAVY_SQUADRON,
          HWSH_NAVY_RAID, HWSH_PIRATE2, HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID},
         exposed},
        {HWSHCB_NAVY_RAID,
         {HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_RAIDER, HWSH_ALIEN_NAVY,
          HWSH_ALIEN_NAVY_RAID, HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID, HWSH_MINING,
          HWSH_SCAVENGER},
         exposed},
        {HWSHCB_NAVY_WARSHIP, {HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID}, exposed},
        {HWSHCB_NAVY_WARSHIP_RAID,
         {HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_FOR_SALE, HWSH_ALIEN_NAVY_WARSHIP,
          HWSH_ALIEN_NAVY_WARSHIP_RAID, HWSH_MINING},
         or_docked},
        {HWSHCB_ALIEN_WARSHIP, {HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID}, exposed},
        {HWSHCB_ALIEN_WARSHIP_RAID,
         {HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_FOR_SALE, HWSH_NAVY_WARSHIP,
          HWSH_NAVY_WARSHIP_RAID, HWSH_MINING},
         or_docked},
    };
    HWSHT_ship &hunter = add(HWSH_INTRODUCTION, {0, 9'000, 0}), &prey = add(HWSH_NO_PURPOSE, {0, 9'500, 0});
    for (const auto& c : cases) {
        // Gives the ship `prey` this purpose and mode. Returns whether the search finds `prey` as a target
        // for the ship `hunter`.
        const auto finds = [&](int purpose, int mode) {
            prey.purpose = purpose;
            prey.mode = uint8_t(mode);
            hwshcb_count_attackers();
            return hwshcb_find_target(hunter, c.search).ship == &prey;
        };
        Numbers purposes, modes;
        op_user_options.passive_aliens = op_user_options.passive_pirates = 0;
        for (int purpose = 0; purpose < HWSH_PURPOSES; ++purpose)
            if (finds(purpose, HWSH_BY_HAND)) purposes.insert(purpose);
        const int any_purpose = *c.purposes.rbegin();  // one of the purposes that this search finds
        for (int mode = 0; mode < 256; ++mode)
            if (finds(any_purpose, mode)) modes.insert(mode);
        EXPECT_EQ(purposes, c.purposes) << c.search;
        EXPECT_EQ(modes, c.modes) << c.search;
        // HWSH_NO_PURPOSE stands for the player's ship. The player can set that pirates or aliens never
        // attack it.
        (c.search == HWSHCB_PIRATE ? op_user_options.passive_pirates : op_user_options.passive_aliens) = 1;
        EXPECT_FALSE(finds(HWSH_NO_PURPOSE, HWSH_BY_HAND)) << c.search;
    }
}

// Police search for ships with a crime status of 4 and more. Five attackers have room around a small ship.
TEST_F(hw_ship_combat, a_criminal_is_hunted_by_as_many_ships_as_have_room_around_it) {
    HWSHT_ship &police = add(HWSH_POLICE, {0, 9'000, 0}), &criminal = add(HWSH_SCAVENGER, {0, 12'000, 0});
    // Returns whether the police ship would now attack the criminal.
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
    criminal.ship.size = 150;  // a ship of this size can have six attackers at the same time
    EXPECT_TRUE(is_found());
    sc_screen_mode = SC_TITLE;
    EXPECT_FALSE(is_found()) << "ships don't fight behind the title";
}

// The player is paid for destroying the target of a contract, so police and navy don't attack this ship.
// Police and navy only fight back if the ship attacks them.
TEST_F(hw_ship_combat, police_and_navy_leave_contract_targets_to_the_player) {
    constexpr int CONTRACT = 0, NO_CONTRACT = -1;
    const struct {
        int32_t hunter, target;  // purposes
        bool spares;             // whether the hunter leaves the target to the player
    } cases[] = {
        {HWSH_POLICE, HWSH_PIRATE, true},
        {HWSH_NAVY, HWSH_RAIDER, true},
        {HWSH_RAIDER, HWSH_PIRATE, false},
    };
    for (const auto& c : cases) {
        scene_remove_other_ships();
        HWSHT_ship &hunter = add(c.hunter, {0, 9'000, 0}), &target = add(c.target, {0, 12'000, 0});
        target.mode = HWSH_ATTACKING;
        // Lets the hunter choose whom to attack. Returns whether it has chosen the ship `target`.
        const auto chooses_target = [&] {
            hwshcb_count_attackers();
            hwshpt_choose_target(hunter);
            return std::exchange(hunter.target, nullptr) == &target;
        };
        target.mission_id = CONTRACT;
        EXPECT_EQ(chooses_target(), !c.spares) << c.hunter;
        hurt(hunter, target, 300);  // the target attacks the hunter
        EXPECT_TRUE(chooses_target()) << c.hunter << " is attacked";
        hunter.hit_list[0].attacker = -1;  // the hunter forgets the attack
        target.mission_id = NO_CONTRACT;
        EXPECT_TRUE(chooses_target()) << c.hunter << " after the contract";
    }
}

// Two ships have hit this ship. The worst attacker has done 5,000 damage and is 12,000 units away. The other
// attacker, a pirate, is nearer. Attackers that are docking or on the ship's own side are left alone.
TEST_F(hw_ship_combat, a_ship_fights_its_worst_attacker_unless_another_is_much_nearer) {
    const struct {
        int32_t purpose, worst_purpose;  // purposes of the ship and of its worst attacker
        uint8_t worst_mode;              // mode of the attacker that has done the most damage
        float near_distance;             // distance of the other attacker, which is nearer
        uint32_t near_damage;            // damage that the nearer attacker has done
        bool fights_worst;               // whether the ship must choose its worst attacker
    } cases[] = {
        // The worst attacker is far away. So the ship fights the nearer attacker instead, if that is within
        // 5,000 units and has done more than 200 damage.
        {HWSH_POLICE, HWSH_PIRATE, HWSH_ATTACKING, 4'000, 300, false},
        {HWSH_POLICE, HWSH_PIRATE, HWSH_ATTACKING, 6'000, 300, true},
        {HWSH_POLICE, HWSH_PIRATE, HWSH_ATTACKING, 4'000, 200, true},
        {HWSH_POLICE, HWSH_PIRATE, HWSH_DOCK_TURNING, 6'000, 300, false},   // the worst attacker is docking
        {HWSH_POLICE, HWSH_NAVY, HWSH_ATTACKING, 6'000, 300, false},        // police never fight the navy
        {HWSH_RAIDER, HWSH_ALIEN_NAVY, HWSH_ATTACKING, 6'000, 300, false},  // both are aliens
        {HWSH_PIRATE, HWSH_PIRATE, HWSH_ATTACKING, 6'000, 300, true},       // pirates fight each other
    };
    for (const auto& c : cases) {
        HWSHT_ship &ship = add(c.purpose, {}), &near = add(HWSH_PIRATE, {c.near_distance, 0, 0}),
                   &worst = add(c.worst_purpose, {12'000, 0, 0});
        worst.mode = c.worst_mode;
        hurt(ship, near, c.near_damage);
        hurt(ship, worst, 5'000);
        EXPECT_EQ(hwshcb_choose_attacker(ship).ship, c.fights_worst ? &worst : &near) << &c - cases;
    }
}

// A warship hunts an enemy 20,000 units away, while a small raider close by shoots at it. Only a ship of size
// 50 and more is worth a change of the target.
TEST_F(hw_ship_combat, a_warship_leaves_small_attackers_to_its_turrets) {
    HWSHT_ship &warship = add(HWSH_NAVY_WARSHIP, {0, 5'000, 0}, "Bastion"),
               &enemy = add(HWSH_ALIEN_NAVY_WARSHIP, {0, 25'000, 0}, "Ankhara"),
               &small = add(HWSH_RAIDER, {0, 7'000, 0});
    enemy.mode = HWSH_ATTACKING;
    small.ship.size = 49;
    hurt(warship, small, 1'000);
    hwshcb_count_attackers();
    hwshpt_choose_target(warship);
    EXPECT_EQ(warship.target, &enemy);
    EXPECT_EQ(warship.second_target, &small) << "the turrets fire at the second target";
    small.ship.size = 50;
    hwshpt_choose_target(warship);
    EXPECT_EQ(warship.target, &small);
}

// When a manoeuvre (a mode) has ended, the ship's purpose decides which mode comes next. The ships are far
// from the player, where each of these modes ends within one move.
TEST_F(hw_ship_combat, each_purpose_has_its_next_mode) {
    const struct {
        int32_t purpose;
        uint8_t ended, next;        // the mode that ends, and the mode that must follow
        bool hunts_player = false;  // the player is the ship's target
    } cases[] = {
        {HWSH_SYSTEM_TRADE, HWSH_CLIMBING, HWSH_FLYING_TO},
        {HWSH_SYSTEM_TRADE, HWSH_DOCK_TURNING, HWSH_DOCKED},
        {HWSH_SYSTEM_TRADE, HWSH_DOCKED, HWSH_LAUNCHING},
        {HWSH_SYSTEM_TRADE, HWSH_LAUNCHING, HWSH_DEPARTING},
        {HWSH_SYSTEM_TRADE, HWSH_DEPARTING, HWSH_DEPARTING_FAST},
        {HWSH_SYSTEM_TRADE, HWSH_DEPARTING_FAST, HWSH_FLYING_TO},
        {HWSH_SYSTEM_TRADE, HWSH_DOCK_WAITING, HWSH_FLYING_TO},
        {HWSH_SYSTEM_TRADE, HWSH_FIGHTING_BACK, HWSH_FLYING_TO},
        {HWSH_SYSTEM_TRADE, HWSH_JUMPING_IN, HWSH_FLYING_TO},
        {HWSH_SYSTEM_TRADE, HWSH_TAKING_OFF, HWSH_TAKING_OFF},
        {HWSH_LOCAL_TRADE, HWSH_AVOIDING_STATION, HWSH_FLYING_TO},
        {HWSH_LOCAL_TRADE, HWSH_LANDED_AT_CITY, HWSH_TAKING_OFF},
        {HWSH_LOCAL_TRADE, HWSH_CITY_WAITING, HWSH_TAKING_OFF},
        {HWSH_LOCAL_TRADE, HWSH_TAKING_OFF, HWSH_FLYING_TO},
        {HWSH_LOCAL_TRADE, HWSH_DEPARTING_FAST, HWSH_FLYING_TO},
        {HWSH_FOR_SALE, HWSH_DOCKED, HWSH_DOCKED},
        {HWSH_PIRATE, HWSH_ATTACKING, HWSH_PATROL_CRUISING},
        {HWSH_PIRATE, HWSH_COLLECTING, HWSH_PATROLLING},
        {HWSH_PIRATE, HWSH_DOCK_LINING_UP, HWSH_LAUNCHING},
        {HWSH_POLICE, HWSH_AVOIDING_STATION, HWSH_PATROLLING},
        {HWSH_POLICE, HWSH_DOCKED, HWSH_LAUNCHING},
        {HWSH_RAIDER, HWSH_LAUNCHING, HWSH_DEPARTING},
        {HWSH_NAVY, HWSH_DEPARTING, HWSH_PATROLLING},
        {HWSH_ALIEN_NAVY, HWSH_JUMPING_IN, HWSH_PATROLLING},
        {HWSH_NAVY_WARSHIP, HWSH_SALVAGING, HWSH_PATROLLING},
        {HWSH_POLICE_SQUADRON, HWSH_JUMPING_IN, HWSH_FORMATION_CLOSING},
        {HWSH_POLICE_SQUADRON, HWSH_SALVAGING, HWSH_FORMATION_CLOSING},
        {HWSH_POLICE, HWSH_AVOIDING_STATION, HWSH_ATTACKING, true},
        {HWSH_PIRATE, HWSH_AVOIDING_STATION, HWSH_PATROLLING, true},
        {HWSH_ALIEN_NAVY, HWSH_AVOIDING_STATION, HWSH_PATROLLING, true},
        {HWSH_NAVY_WARSHIP_RAID, HWSH_AVOIDING_STATION, HWSH_ATTACKING, true},
    };
    for (const auto& c : cases) {
        HWSHT_ship& ship = add(c.purpose, {0, 2 * HWSH_FAR, 0});
        if (c.purpose <= HWSH_FOR_SALE) {  // the first purposes are those of traders
            // A trader flies to and fro between two places, and is heading for station 1 now. The other place
            // is station 2, or a city of body 3 for a local trader.
            ship.order_a_kind = ship.dest_kind = HWSH_TO_STATION;
            ship.order_a_id = ship.dest_id = 1;
            ship.order_b_id = c.purpose == HWSH_LOCAL_TRADE ? 3 : 2;
        }
        ship.leader = 0;  // the player's ship leads the ships of the squadron
        ship.target = c.hunts_player ? &player() : nullptr;
        ship.mode = c.ended;
        ship.mode_ticks = 5'000;
        hwshmv_move_ship_purpose(ship);
        EXPECT_EQ(ship.mode, c.next) << "purpose " << c.purpose << " after " << int(c.ended);
        hw_delete_ship(ship);
    }
}

// Ships far from the player skip long manoeuvres. So if the player flies away while a trader is docking or
// landing, the trader skips the rest of this manoeuvre.
TEST_F(hw_ship_combat, traders_go_on_with_their_route_when_the_player_leaves) {
    const struct {
        int32_t purpose;
        uint8_t mode;  // the manoeuvre that the trader is flying
    } cases[] = {
        {HWSH_SYSTEM_TRADE, HWSH_DOCK_TURNING},   {HWSH_MINING, HWSH_DOCK_LINING_UP},
        {HWSH_LOCAL_TRADE, HWSH_DOCK_ENTERING},   {HWSH_LOCAL_TRADE, HWSH_LAND_CHOOSING},
        {HWSH_LOCAL_TRADE, HWSH_CITY_DESCENDING},
    };
    for (const auto& c : cases) {
        HWSHT_ship& ship = add(c.purpose, {0, 2 * HWSH_FAR, 0});
        // The ship's route leads from station 1 to station 3.
        ship.order_a_kind = ship.order_b_kind = HWSH_TO_STATION;
        ship.order_a_id = 1;
        ship.order_b_id = 3;
        ship.mode = c.mode;
        ship.mode_limit = 0;  // ticks that the ship stays in the dock or city
        EXPECT_TRUE(within(100, [&] { return ship.mode == HWSH_FLYING_TO; })) << &c - cases;
    }
}

// A group of pirates jumps into the system, near the player's ship.
TEST_F(hw_ship_combat, arriving_pirates_attack_the_player_unless_they_are_set_to_be_passive) {
    constexpr int HIP = 6'706;  // catalogue number of a star with pirates
    scene_visit_system(gl_hip_index[HIP]);
    for (const int passive : {1, 0}) {
        scene_remove_other_ships();
        constexpr int FIRST_PLANET = 1;
        scene_fly_beside(FIRST_PLANET);
        op_user_options.passive_pirates = passive;
        ASSERT_GE(hwshin_create_pirates(&player().object->position), 3);
        pass(110);  // the arrival takes about 100 ticks
        EXPECT_EQ(player().attacker_count >= 3, !passive);
    }
}

// A pirate attacks a police ship near the player. The police ship has a strong shield, so that it wins.
TEST_F(hw_ship_combat, a_police_ship_fights_through_all_phases_with_lights_and_siren) {
    constexpr int LIGHTS_OFF = -1, SIREN_OFF = -1;
    HWSHT_ship& police = add(HWSH_POLICE, {0, 1'500, 0}, "Shrike");
    scene_run_frames(1);  // moves the camera, from which sounds are heard, to the player's ship
    EXPECT_EQ(police.lights_angle, LIGHTS_OFF);
    HWSHT_ship& pirate = add(HWSH_PIRATE, {3'000, 1'500, 0});
    police.mode = HWSH_PATROLLING;
    hwshcb_start_attack(pirate, police);
    police.equipment[HWSH_SHIELD_UNITS] = 1'000;
    police.shield = 10'000'000;
    pirate.equipment[HWSH_SHIELD_UNITS] = 3;
    pirate.shield = 30'000;
    Numbers phases;
    bool siren = false;
    // Lets both ships fight until the pirate's ship is gone.
    EXPECT_TRUE(within(30'000, [&] {
        phases.insert(police.attack_phase);
        siren |= police.siren_sfx != SIREN_OFF;
        EXPECT_TRUE(police.mode != HWSH_ATTACKING || police.lights_angle != LIGHTS_OFF);
        return !pirate.object;
    }));
    phases.erase(HWSHCB_AT_PEACE);
    EXPECT_EQ(phases, (Numbers{HWSHCB_APPROACH, HWSHCB_CLOSE_IN, HWSHCB_BREAK_AWAY, HWSHCB_RUN_OUT}));
    EXPECT_TRUE(siren);
    pass(3);
    EXPECT_EQ(police.lights_angle, LIGHTS_OFF);
    EXPECT_EQ(police.siren_sfx, SIREN_OFF);
}

TEST_F(hw_ship_combat, a_new_ship_in_the_slot_of_a_deleted_target_is_not_attacked) {
    HWSHT_ship &police = add(HWSH_POLICE, {0, 1'500, 0}), &pirate = add(HWSH_PIRATE, {9'000, 1'500, 0});
    hwshcb_start_attack(police, pirate);
    hurt(police, pirate, 1'000);
    hw_delete_ship(pirate);
    ASSERT_EQ(&add(HWSH_SCAVENGER, {9'000, 1'500, 0}), &pirate) << "the new ship has the pirate's slot";
    pass(3);
    EXPECT_EQ(police.target, nullptr);
}
