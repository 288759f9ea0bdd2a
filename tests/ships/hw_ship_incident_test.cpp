// Ships that come and go in a system: new groups, replacements for lost traders, wrecks that get a new
// purpose.
#include "ships/hw_ship_incident.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <span>

#include "device/picture/bmp_list.h"
#include "galaxy/population.h"
#include "scenes/game_folder.h"
#include "scenes/patience.h"
#include "ships/hw_ship_dock.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/roles.h"

struct hw_ship_incident : Roles {
    // Returns how many ships have this purpose.
    static int count(int32_t purpose) { return hwsh_count_ships_by_purpose(purpose); }
};

// Stars, by their number in the Hipparcos catalogue (HIP): the sun, a star of humans near the border to alien
// space, a star of aliens, and a star that belongs to nobody.
constexpr int SUN = 0, BORDER = 6'706, ALIEN = 49'767, UNOWNED = 963;

// Pirates, police and navies come into a system in groups: a leader and 2 to 5 escorts. Systems that belong
// to nobody have no police and no warships, so the game must not create such groups there.
TEST_F(hw_ship_incident, groups_have_the_ships_of_their_system_and_stop_at_their_quota) {
    const struct {
        int hip;                           // the system's star
        int (*create)(const MTT_vector*);  // creates the group and returns the number of its ships
        int32_t leader, escorts;  // expected purposes of these ships; HWSH_NO_PURPOSE: there must be no ship
    } cases[] = {
        {BORDER, hwshin_create_pirates, HWSH_PIRATE, HWSH_PIRATE},
        {BORDER, hwshin_create_alien_raider, HWSH_RAIDER, HWSH_RAIDER},
        {BORDER, hwshin_create_police, HWSH_POLICE, HWSH_POLICE},
        {BORDER, hwshin_create_navy_warships, HWSH_NAVY_WARSHIP, HWSH_NAVY},
        {BORDER, hwshin_create_alien_warships, HWSH_ALIEN_NAVY_WARSHIP_RAID, HWSH_ALIEN_NAVY_RAID},
        {ALIEN, hwshin_create_police, HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY},
        {ALIEN, hwshin_create_navy_warships, HWSH_NAVY_WARSHIP_RAID, HWSH_NAVY_RAID},
        {ALIEN, hwshin_create_alien_warships, HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY},
        {UNOWNED, hwshin_create_police, HWSH_NO_PURPOSE, HWSH_NO_PURPOSE},
        {UNOWNED, hwshin_create_navy_warships, HWSH_NO_PURPOSE, HWSH_NO_PURPOSE},
        {UNOWNED, hwshin_create_alien_raider, HWSH_PIRATE2, HWSH_PIRATE2},
        {UNOWNED, hwshin_create_navy, HWSH_NAVY_RAID, HWSH_NAVY_RAID},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        if (sl_cur_hip_id != c.hip) scene_visit_system(gl_hip_index[c.hip]);
        scene_remove_other_ships();
        const int made = c.create(&player().object->position);
        ASSERT_EQ(made == 0, c.leader == HWSH_NO_PURPOSE);
        if (!made) continue;
        EXPECT_TRUE(made >= 3 && made <= 6);
        EXPECT_EQ(hwsh_ships[1].purpose, c.leader);
        EXPECT_EQ(hwsh_ships[made].purpose, c.escorts);
        if (c.leader == HWSH_POLICE) {
            EXPECT_EQ(hwsh_ships[1].ship.skin, BM_POLICE_SKIN_SLOT);
        }
        EXPECT_NEAR(mt_det_distance(hwsh_ships[1].object->position, player().object->position), 8'500, 1'501)
            << "groups arrive 7,000 to 10,000 units from the player";
        // Creates more groups of this kind, until the system has so many of these ships that no more come.
        scene_repeat_until([&c] { return !c.create(nullptr); });
        EXPECT_LE(count(c.escorts), 66);
        EXPECT_TRUE(c.leader == c.escorts || count(c.leader) == 1) << "there is only one warship";
    }
}

TEST_F(hw_ship_incident, with_few_free_slots_a_group_is_smaller) {
    for (int i = 1; i < HWSH_MAX_SHIPS - 2; ++i) add(HWSH_SCAVENGER, {});
    EXPECT_EQ(hwshin_create_navy(nullptr), 2);
    EXPECT_EQ(hwshin_create_navy_warships(nullptr), 0);
}

// The pirate attacks the player before it has chosen the first point of its patrol.
TEST_F(hw_ship_incident, a_pirate_that_attacks_on_arrival_returns_to_where_it_arrived) {
    op_user_options.passive_pirates = 0;
    ASSERT_GT(hwshin_create_pirates(&player().object->position), 0);
    HWSHT_ship& pirate = hwsh_ships[1];
    for (HWSHT_ship& escort : hwsh_all_slots().subspan(2))
        if (escort.object) hw_delete_ship(escort);
    const MTT_vector arrival = pirate.object->position;
    ASSERT_TRUE(within(200, [&] { return pirate.mode == HWSH_ATTACKING; }));
    player().mode = HWSH_DOCKED;  // ends the attack
    ASSERT_TRUE(within(10, [&] { return pirate.mode == HWSH_PATROL_CRUISING; }));
    EXPECT_LT(mt_det_distance(pirate.dest_point, arrival), 1);
}

// An incident is the arrival of a random group of ships. It also brings new traders if some are missing.
TEST_F(hw_ship_incident, lost_traders_of_a_station_are_replaced) {
    scene_visit_system(gl_sol_index);
    const int traders = count(HWSH_LOCAL_TRADE);
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && ship.purpose == HWSH_LOCAL_TRADE) hw_delete_ship(ship);
    for (int i = 0; i < 40; ++i) {
        pass(1);  // a tick, in which the game counts the traders that are left
        hwshin_create_incident();
    }
    EXPECT_EQ(count(HWSH_LOCAL_TRADE), traders);
}

// A station needs eight ships for each of four purposes: local trade, trade between stations, mining (if the
// planet has a ring) and sale. When a wreck has been repaired, the game goes through these purposes in this
// order, and gives the ship the first one that suits its type and for which the station has too few ships. If
// there is none, or if the station has more than 25 ships, the ship becomes a pirate.
TEST_F(hw_ship_incident, a_repaired_wreck_gets_the_purpose_that_its_station_needs) {
    const PLT_planet* ringed = pl_planets;
    while (!ringed->ring || ringed->station_slot == -1) ++ringed;
    const int earth = pl_planets[3].station_slot;
    const struct {
        int station;            // slot of the station
        uint32_t format;        // type of the wrecked ship: freighter, fighter or warship
        int32_t others, count;  // the station already has `count` ships with the purpose `others`
        int32_t purpose;        // new purpose that the wreck should get
    } cases[] = {
        {earth, HWSH_HUMAN_FREIGHTER, HWSH_MINING, 26, HWSH_PIRATE},
        {earth, HWSH_HUMAN_FREIGHTER, HWSH_LOCAL_TRADE, 7, HWSH_LOCAL_TRADE},
        {earth, HWSH_HUMAN_FIGHTER, HWSH_SYSTEM_TRADE, 7, HWSH_SYSTEM_TRADE},
        {ringed->station_slot, HWSH_HUMAN_FREIGHTER, HWSH_LOCAL_TRADE, 8, HWSH_MINING},
        {earth, HWSH_HUMAN_FREIGHTER, HWSH_LOCAL_TRADE, 8, HWSH_FOR_SALE},
        {earth, HWSH_HUMAN_WARSHIP, HWSH_FOR_SALE, 8, HWSH_PIRATE},
    };
    for (const auto& c : cases) {
        scene_remove_other_ships();
        for (int i = 0; i < c.count; ++i) {
            HWSHT_ship& other = add(c.others, {});
            other.order_a_kind = HWSH_TO_STATION;
            other.order_a_id = c.station;
        }
        constexpr int FIRST_DESIGN = 0, WEAPON_GRADE = 3;
        HWSHT_ship& wreck =
            hwsh_ships[hwsh_generate_ship(nullptr, c.format, FIRST_DESIGN, WEAPON_GRADE, nullptr)];
        wreck.ship.skin = BM_POLICE_SKIN_SLOT;
        hwshdm_make_wreck(wreck);
        hwshdk_dock_at_station(wreck, c.station);
        hwshin_reassign_purpose(wreck);
        EXPECT_EQ(wreck.purpose, c.purpose) << &c - cases;
        EXPECT_NE(wreck.ship.skin, BM_POLICE_SKIN_SLOT) << "only police ships have the police's skin";
    }
}

// The ship is unarmed, looks like a police ship and belongs to a contract. As a pirate it must lose the skin
// and the contract.
TEST_F(hw_ship_incident, a_docked_ship_that_becomes_a_pirate_gets_weapons_and_leaves) {
    constexpr int FIRST_DESIGN = 0, UNARMED = 0;
    HWSHT_ship& ship =
        hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, FIRST_DESIGN, UNARMED, nullptr)];
    ship.ship.skin = BM_POLICE_SKIN_SLOT;
    ship.mission_id = 7;
    hwshdk_dock_at_station(ship, pl_planets[3].station_slot);
    hwshpr_create_pirate(ship);
    EXPECT_EQ(ship.purpose, HWSH_PIRATE);
    EXPECT_EQ(ship.mission_id, -1);
    EXPECT_EQ(ship.order_a_id, 0) << "the pirate's target is the player's ship";
    EXPECT_NE(ship.ship.skin, BM_POLICE_SKIN_SLOT);
    EXPECT_TRUE(std::ranges::any_of(ship.ship.mounts, [](const auto& mount) { return mount.weapon >= 0; }));
    EXPECT_TRUE(within(500, [&] { return ship.mode != HWSH_DOCKED; }));
}

// Watches four systems for thousands of ticks while the player is docked. Where somebody owns the
// system, ships must trade. No ship may get stuck, and nothing may be logged as an error.
TEST_F(hw_ship_incident, traffic_goes_on_without_the_player) {
    // Works in a new folder, which has links to the game's data and an error log that is still empty.
    const Own_folder folder;
    std::filesystem::current_path(folder.before);
    ASSERT_TRUE(scene_enter_game_folder(folder.path));
    const Error_log log;
    for (const int hip : {SUN, BORDER, ALIEN, UNOWNED}) {
        SCOPED_TRACE(hip);
        scene_visit_system(gl_hip_index[hip]);
        if (hip == BORDER) {
            EXPECT_TRUE(count(HWSH_PIRATE) >= 15 && count(HWSH_PIRATE) <= 30);
            EXPECT_TRUE(count(HWSH_POLICE) >= 10 && count(HWSH_POLICE) <= 15);
        }
        hwshdk_dock_player(1);
        const Scene_census census = scene_take_census(hip == SUN ? 6'000 : 3'000);
        EXPECT_EQ(census.trades > 0, hip != UNOWNED);
        EXPECT_FALSE(census.groups.empty());
        // A group consists of all ships with the same purpose and mode. No ship may stay in a mode that has
        // ended, or take longer than 2,000 ticks to dock or launch.
        for (const auto& [key, group] : census.groups) {
            const auto [purpose, mode] = key;
            EXPECT_NE(mode, HWSH_ENDED) << purpose;
            const bool waits = mode == HWSH_DOCK_WAITING || mode == HWSH_CITY_WAITING;
            const bool docks = mode >= HWSH_DOCKING && mode <= HWSH_DEPARTING_FAST && mode != HWSH_DOCKED;
            EXPECT_TRUE(!(waits || docks) || group.longest_stay < 2'000) << purpose << " in " << mode;
        }
        // Every ship with a docking bay must also be in the bay's record.
        for (const HWSHT_ship& ship : hwsh_all_slots())
            EXPECT_TRUE(!ship.object || ship.bay == -1 ||
                        hwst_stations[ship.station].bays[ship.bay].ship == int(ship.index));
        for (const HWSTT_station& station : std::span(hwst_stations, HWST_MAX_STATIONS))
            for (const ECT_market_item& item : station.market.items) EXPECT_GE(item.stock, 0);
    }
    EXPECT_EQ(log.text(), "\nSTART ERROR") << "the first line of every error log";
}
