// The offers of contracts, and every way in which a contract can end. These tests report events ("ship
// destroyed", "docked") directly to the contracts; in contracts_played_test.cpp the events happen in the
// game.
#include "scenes/contracts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <map>
#include <set>
#include <sstream>

#include "base/clock.h"
#include "base/options.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission_events.h"
#include "career/contracts/mission_local.h"
#include "frame/init_game.h"
#include "galaxy/star_names.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_squadron.h"
#include "support/contracts.h"
#include "ui/language_local.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

constexpr uint8_t WEAPONS = 3;  // how well a new ship is armed, from 0 to 5
constexpr int PLAYER = 0;       // slot of the player's ship

// Reports these events to the contracts, one after the other:
//   kill:2   the player has destroyed ship 2 of this contract
//   other:2  somebody else has destroyed ship 2
//   tow:2    the player has towed ship 2 to a station
//   visit:3  the player has flown to body 3
//   city:0   the player has flown over city 0 of the contract's planet
//   dock:3   the player has docked at body 3
//   wait:60  60 seconds have passed
static void report_events(const MIT_mission& contract, const std::string& events) {
    std::istringstream words(events);
    for (std::string event; words >> event;) ASSERT_TRUE(scene_report_event(contract, event)) << event;
}

// Moves the game's clock on. All accepted contracts then have less time left.
static void pass_seconds(int seconds) {
    report_events({}, "wait:" + std::to_string(seconds));
}

// Returns the registrations of the ships that the contract is about.
static std::vector<std::string> registrations(const MIT_mission& mission) {
    std::vector<std::string> list;
    for (uint32_t i = 0; i < mission.target_count; ++i) list.push_back(mission.targets[i].registration);
    return list;
}

// Returns the Hipparcos number of the star to which the contract leads.
static int hip_of(const MIT_mission& mission) {
    return gl_galaxy_db[mission.dest_star].hip;
}

// Returns whether the contract is about a clan (a group of wanted ships) of four.
static bool has_four_members(const MIT_mission& clan) {
    return clan.target_count == 4;
}

// The expected values are those of the game's first day at Sol. If a rule for offers was changed on purpose,
// copy the new values into this test.
TEST(contracts, a_star_and_a_date_decide_the_offers) {
    new_career();
    EXPECT_EQ(mi_system_mission_count, 65);
    // Most offers are made at one planet only, but some at every dock of the system.
    constexpr int EARTH = 3, EVERY_DOCK = -1;  // values of origin_planet
    const auto count_offers_at = [](int planet) {
        return std::ranges::count(mi_offers(), planet, &MIT_mission::origin_planet);
    };
    EXPECT_EQ(count_offers_at(EARTH), 13);
    EXPECT_EQ(count_offers_at(EVERY_DOCK), 21);

    // The first delivery, the first alien tribe and the first clan of pirates
    const auto is_tribe = [](const MIT_mission& m) {
        return m.title == std::string("Seek & Destroy Alien Tribe");
    };
    const MIT_mission *delivery = scene_find_offer(MI_DELIVER),
                      *tribe = scene_find_offer(MI_DESTROY_CLAN, is_tribe),
                      *clan = scene_find_offer(MI_DESTROY_CLAN, std::not_fn(is_tribe));
    ASSERT_TRUE(delivery && tribe && clan);
    EXPECT_THAT((std::array{int(delivery->employer), hip_of(*delivery), delivery->dest_planet,
                            delivery->reward, int(delivery->duration)}),
                ElementsAre(MI_NAVY, 57367, 13, 1'400, 7'200));
    const std::vector<std::string> members = {"BJA-802", "HJA-713", "RJA-425",
                                              "BJA-635", "VJA-140", "TJA-258"};
    EXPECT_EQ(registrations(*tribe), members);
    EXPECT_THAT(tribe->text, HasSubstr("System   : Hi30920\nDistance             : 4.1"));
    EXPECT_THAT(tribe->text,
                HasSubstr("\nReward               : £7000 \nRequired Rank        : Midshipman \n\n\n"
                          "DESCRIPTION\n-----------\nWANTED DEAD OR ALIVE\nAlien Tribe"));
    EXPECT_THAT((std::array{hip_of(*clan), int(clan->target_count), clan->reward, int(clan->duration)}),
                ElementsAre(37279, 6, 13'000, 3'600));
    EXPECT_THAT(clan->text, HasSubstr("System   : Procyon  - ( Hi37279)\nDistance"));

    scene_arrive_for_offers(gl_sol_index, MAIN_FIRST_DATE + 1);  // a second later
    const auto has_members = [&](const MIT_mission& m) { return registrations(m) == members; };
    EXPECT_FALSE(scene_find_offer(MI_DESTROY_CLAN, has_members));
}

// The game makes new offers in each second. Two offers of the same second may be equal by chance, but only
// seldom.
TEST(contracts, almost_all_offers_are_different) {
    new_career();
    int all = 0, copies = 0;
    for (int second = 0; second < 100; ++second) {
        ++main_date;
        mi_create_system_missions();
        std::set<std::string> different_texts;
        for (const MIT_mission& offer : mi_offers()) different_texts.insert(offer.text);
        all += mi_system_mission_count;
        copies += mi_system_mission_count - int(different_texts.size());
    }
    EXPECT_LT(copies, all / 100) << all;
}

// The player delivers documents from one planet to another. The delivery is offered at one planet or at all
// planets of the system. In both cases, making the offer must draw the same number of random numbers.
// Otherwise all later offers would change.
TEST(contracts, a_delivery_leads_to_another_planet_and_does_not_change_later_offers) {
    constexpr int EARTH = 3, ALL_PLANETS = -1;
    new_career();
    for (int seed = 0; seed < 100; ++seed) {
        std::set<uint32_t> states;  // of the random generator, after each offer was made
        for (const int planet : {EARTH, ALL_PLANETS}) {
            MIT_mission offer = {};
            offer.origin_star = offer.dest_star = sl_cur_star_id;
            offer.origin_planet = planet;
            mt_seed_random(seed);
            ASSERT_TRUE(mi_create_deliver_mission(offer));
            char goal[GL_PLANET_NAME_SIZE];
            gldb_det_planet_name(offer.dest_star, mi_mission_planets[offer.dest_planet], goal);
            EXPECT_THAT(offer.text, HasSubstr(" to the Planet " + std::string(goal) + "\n"));
            EXPECT_GE(offer.duration, MI_HOUR);
            const bool stays_in_system = offer.dest_star == sl_cur_star_id;
            if (stays_in_system) {
                EXPECT_NE(planet, ALL_PLANETS) << "the destination would also offer the delivery";
                EXPECT_NE(offer.dest_planet, planet);
            }
            states.insert(mt_random_state);
        }
        EXPECT_EQ(states.size(), 1u) << "both offers must leave the same state";
    }
}

TEST(contracts, ids_are_unique_and_a_system_without_contracts_keeps_the_old_offers) {
    new_career();
    // The offers have the ids 0, 1, 2 and so on. The player accepts offer 1. Then the last offer takes its
    // place in the list.
    const int last = mi_offers().back().id;
    miwn_add_mission(1);
    EXPECT_EQ(mi_offers()[1].id, last);
    // New offers replace the old ones, and get the ids 0, 2, 3 and so on.
    mi_create_system_missions();
    EXPECT_EQ(mi_offers()[1].id, 2) << "the accepted contract still has the id 1";

    const int count = mi_system_mission_count;
    sl_jump_to_solar_system(gl_alien_home_index, SL_VISIT, 0);
    EXPECT_EQ(mi_system_mission_count, count) << "aliens offer no contracts, so the old offers stay";

    in_restart_game();
    EXPECT_EQ(miwn_user_mission_count, 0) << "a new game begins without accepted contracts";
    EXPECT_STREQ(miwn_mission_text, "");
}

// ---- how contracts end

TEST(contracts, every_end_of_a_contract_about_one_ship_has_the_right_pay_and_message) {
    enum { DESTROYED, HANDED_IN, LATE };
    constexpr int OTHER = 7, NOBODY = -1;  // slots: a ship other than the player's, and no ship
    const struct {
        uint32_t type;
        int how, who;                // what happens to the ship that the contract is about, and who did it
        int race;                    // who owns the star system in which it happens
        int points, failures;        // expected in the player's employment record afterwards
        const char *subject, *says;  // the message to the player: its subject, and a part of its text
    } ENDS[] = {
        // clang-format off
        {MI_DESTROY_SHIP, DESTROYED, PLAYER, SL_HUMAN,   2, 0, "Contract Complete",  "Target Destroyed - Contract Complete\n\nYour account"},
        {MI_DESTROY_SHIP, HANDED_IN, PLAYER, SL_HUMAN,   2, 0, "Contract Complete",  "Target Captured - Contract Complete"},
        {MI_DESTROY_SHIP, DESTROYED, NOBODY, SL_HUMAN,   0, 0, "Contract Statement", "Target Destroyed by 3rd Part -"},
        {MI_DESTROY_SHIP, HANDED_IN, OTHER,  SL_HUMAN,   0, 0, "Contract Statement", "Target Captured by 3rd Part -"},
        {MI_DESTROY_SHIP, HANDED_IN, PLAYER, SL_ALIEN,   0, 1, "Contract Failure",   "Aliens-Contract Failed"},
        {MI_DESTROY_SHIP, HANDED_IN, OTHER,  SL_UNOWNED, 0, 0, "Contract Statement", "Aliens - Contract Cancelled"},
        {MI_DESTROY_SHIP, LATE,      PLAYER, SL_HUMAN,   0, 1, "Contract Failure",   "FORFEIT\n---- -------   -------- -------"},
        {MI_RESCUE,       DESTROYED, PLAYER, SL_HUMAN,   0, 1, "Contract Failure",   "Spacecraft Destroyed - "},
        {MI_RESCUE,       HANDED_IN, PLAYER, SL_HUMAN,   2, 0, "Contract Complete",  "Spacecraft Rescued - "},
        {MI_RESCUE,       DESTROYED, OTHER,  SL_HUMAN,   0, 1, "Contract Failure",   "Spacecraft Destroyed by 3rd"},
        {MI_RESCUE,       HANDED_IN, NOBODY, SL_HUMAN,   0, 0, "Contract Statement", "Spacecraft Rescued by 3rd"},
        {MI_RESCUE,       HANDED_IN, PLAYER, SL_UNOWNED, 0, 1, "Contract Failure",   "Aliens-Contract Failed"},
        {MI_RESCUE,       HANDED_IN, OTHER,  SL_ALIEN,   0, 0, "Contract Statement", "Aliens - Contract Cancelled"},
        {MI_RESCUE,       LATE,      PLAYER, SL_HUMAN,   0, 1, "Contract Failure",   "TIME ELAPSED"},
        // clang-format on
    };
    new_career();
    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.says);
        forget_career();
        // A contract in human space brings 2 points. Elsewhere, a rescue would bring 3.
        const auto is_in_human_space = [](const MIT_mission& offer) { return offer.points == 2; };
        const MIT_mission contract = accept_here(end.type, is_in_human_space);
        HWSHT_ship& target = hwsh_ships[contract.targets[0].ship_index];
        sl_system_race = end.race;
        if (end.how == DESTROYED) mi_ship_destroyed(target, end.who);
        if (end.how == HANDED_IN) mi_ship_salvaged(target, end.who);
        if (end.how == LATE) pass_seconds(7'201);  // at most two hours are allowed
        mi_ship_salvaged(target, PLAYER);          // ignored, because the contract has ended
        sl_system_race = SL_HUMAN;
        EXPECT_EQ(hwsh_player().cash, end.points ? contract.reward : 0);
        EXPECT_EQ(record_of(contract)[MI_POINTS], end.points);
        EXPECT_EQ(record_of(contract)[MI_FAILURES_IN_A_ROW], end.failures);
        EXPECT_STREQ(scene_det_last_subject(), end.subject);
        EXPECT_THAT(newest_message(), HasSubstr(end.says));
        EXPECT_EQ(mg_count, 1);
        EXPECT_EQ(miwn_user_mission_count, 0);
        EXPECT_EQ(target.mission_id, -1);
    }
}

// A clan is a group of wanted ships, here with four members. The player gets no money until all four are
// gone. Then the player is paid for each ship that they have destroyed or towed to a station, and gets a
// bonus if nobody else has destroyed one. If the time runs out first, the player gets nothing.
TEST(contracts, a_clan_pays_for_each_ship_and_a_bonus_for_all_of_them) {
    constexpr int REWARDS[] = {2'000, 2'500, 3'100, 3'900}, BONUS = 5'750;  // pounds
    const struct {
        // "tow:1": the player tows ship 1 to a station. "other:3": somebody else destroys ship 3.
        const char* events;
        int cash, points, left;      // `left`: how many contracts the player still has
        const char *subject, *ends;  // the last message: its subject and its end
    } ENDS[] = {
        {"kill:0 kill:1 kill:2 other:3", 7'600, 3, 0, "Contract Complete", "£7600\nBonus is forfeit"},
        {"kill:3 tow:1 kill:2 tow:0", 17'250, 3, 0, "Contract Complete", "credited by £17250"},
        {"other:0 other:1 other:2 other:3", 0, 3, 0, "Contract Complete", "£0\nBonus is forfeit"},
        // Three events for the same ship: only the first one counts.
        {"other:3 tow:3 kill:3", 0, 0, 1, "Contract Update", ": Destroyed by 3rd Party"},
        // The time is up. The message ends with the dashes below its heading: it says nothing about money.
        {"kill:0 wait:10801", 0, 0, 0, "Contract Failure", "-------- -------"},
    };
    new_career();
    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.events);
        forget_career();  // no money, points or contracts
        MIT_mission& clan = accept_here(MI_DESTROY_CLAN, has_four_members);
        for (int i = 0; const int reward : REWARDS) clan.targets[i++].reward = reward;
        clan.reward = BONUS;
        const MIT_mission contract = clan;
        report_events(contract, end.events);
        EXPECT_EQ(hwsh_player().cash, end.cash);
        EXPECT_EQ(record_of(contract)[MI_POINTS], end.points);
        EXPECT_EQ(miwn_user_mission_count, end.left);
        EXPECT_STREQ(scene_det_last_subject(), end.subject);
        EXPECT_THAT(newest_message(), EndsWith(end.ends));
    }
}

TEST(contracts, deliveries_and_reconnaissance_end_at_the_last_place_to_visit) {
    constexpr int EARTH = 3;
    std::string all_bodies, all_cities;
    new_career();
    for (int i = 1; i < pl_planet_count; ++i) all_bodies += " visit:" + std::to_string(i);
    pl_planets[EARTH].city_count = PL_MAX_SETTLEMENTS;  // possible in systems that players have edited
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i) all_cities += " city:" + std::to_string(i);
    const struct {
        uint32_t type;
        std::string events;          // what happens: "dock:3" means that the player docks at body 3
        int messages, points, left;  // `left`: how many contracts the player still has
        const char *subject, *says;  // the last message: its subject, and a part of its text
    } ENDS[] = {
        {MI_DELIVER, "dock:4 visit:3 city:0", 0, 0, 1, "-", ""},
        {MI_DELIVER, "dock:3 dock:3", 1, 1, 0, "Contract Complete", "Document delivered"},
        {MI_DELIVER, "wait:3601", 1, 0, 0, "Contract Failure", "TIME ELAPSED"},
        {MI_RECONNOITRE_SYSTEM, "visit:0 visit:3 visit:3", 2, 0, 1, "Contract Statement",
         "\n\n1 Planets out of"},
        {MI_RECONNOITRE_SYSTEM, all_bodies, pl_planet_count - 1, 2, 0, "Contract Complete", "credited"},
        {MI_RECONNOITRE_SYSTEM, "visit:3 wait:3601", 2, 0, 0, "Contract Failure", "TIME ELAPSED"},
        {MI_RECONNOITRE_PLANET, "city:9 city:9 city:20", 1, 0, 1, "Contract Update", "1 cities out of 20"},
        {MI_RECONNOITRE_PLANET, all_cities, 20, 2, 0, "Contract Complete",
         "City reconnoitred\n\nYour account"},
        {MI_RECONNOITRE_PLANET, "wait:3601", 1, 0, 0, "Contract Failure", "TIME ELAPSED"},
    };
    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.events);
        forget_career();
        MIT_mission& accepted = accept_here(MI_DELIVER);
        // Turns the delivery into a contract of the tested type.
        accepted.type = end.type;
        accepted.points = end.type == MI_DELIVER ? 1 : 2;
        accepted.duration = 3'600;
        accepted.dest_planet = end.type == MI_RECONNOITRE_SYSTEM ? 0 : EARTH;
        const MIT_mission contract = accepted;
        // Visits to other stars and planets than those of the contract must not count.
        mi_planet_visited(gl_alien_home_index, 1);
        mi_city_visited(sl_cur_star_id, EARTH + 1, 0);
        const int here = std::exchange(sl_cur_star_id, gl_alien_home_index);
        mi_ship_docked(EARTH);  // the body with the same number, but at another star
        sl_cur_star_id = here;
        EXPECT_FALSE(mi_activate_waiting_mission()) << "these contracts don't wait for ships";
        report_events(contract, end.events);
        EXPECT_EQ(hwsh_player().cash, end.points ? contract.reward : 0);
        EXPECT_EQ(record_of(contract)[MI_POINTS], end.points);
        EXPECT_EQ(miwn_user_mission_count, end.left);
        EXPECT_EQ(mg_count, end.messages);
        EXPECT_STREQ(scene_det_last_subject(), end.subject);
        EXPECT_THAT(newest_message(), HasSubstr(end.says));
    }
}

// A purge is a contract to rid a star system of pirates (for the police) or raiders (for the navy). It counts
// enemies that were destroyed or captured by the player, or by the squadron that the employer has lent. The
// contract is fulfilled after 25 enemies, or when fewer than five are left in the system.
TEST(contracts, a_purge_counts_only_the_right_enemies_and_attackers) {
    new_career();
    forget_career();
    const MIT_mission purge = accept_here(MI_PURGE);  // a copy, as it was at the beginning
    const MIT_mission& current = mi_accepted()[0];
    const bool police = purge.employer == MI_POLICE;
    HWSHT_ship& enemy =
        hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, WEAPONS, nullptr)];
    const int lent = purge.targets[0].ship_index;  // slot of a ship of the squadron
    // The number of enemies in the system. If one of six is lost, five are left, which isn't few enough to
    // end the contract.
    auto& enemies = hwshmv_last_role_counts[police ? HWSH_ROLE_PIRATE : HWSH_ROLE_RAIDER];
    enemies = 6;

    // None of these destroyed ships counts. The first is an enemy of the wrong kind. The next two were
    // destroyed by nobody and by a strange ship. The last is in a system to which the contract doesn't lead.
    enemy.first_purpose = police ? HWSH_RAIDER : HWSH_PIRATE;
    mi_ship_destroyed(enemy, PLAYER);
    enemy.first_purpose = police ? HWSH_PIRATE : HWSH_RAIDER;
    for (const int stranger : {MI_NOBODY, 1}) mi_ship_destroyed(enemy, stranger);
    mi_accepted()[0].dest_star = gl_alien_home_index;  // as if the contract were for another system
    mi_ship_destroyed(enemy, PLAYER);
    mi_accepted()[0].dest_star = purge.dest_star;
    EXPECT_EQ(mg_count, 0);

    // Ship 1 of the squadron is destroyed, and a new ship gets its slot in hwsh_ships. When the contract
    // ends, the squadron leaves the system, but the new ship must stay.
    report_events(purge, "kill:1");
    EXPECT_STREQ(scene_det_last_subject(), "Contract Update");
    EXPECT_EQ(hwshsql_squadron_ships[1].status, int(MI_DESTROYED));
    HWSHT_ship& new_in_slot = hwsh_ships[purge.targets[1].ship_index];
    new_in_slot.mission_id = -1;

    // The contract is fulfilled with the 25th enemy. First, one enemy is captured and 23 are destroyed.
    mi_ship_salvaged(enemy, PLAYER);
    const auto destroy_another = [&enemy](int attacker) {
        enemy.purged = 0;  // as if it were another ship, which hasn't been counted yet
        mi_ship_destroyed(enemy, attacker);
    };
    for (int i = 0; i < 23; ++i) destroy_another(i % 2 ? PLAYER : lent);
    EXPECT_THAT(newest_message(), HasSubstr("Total Ships Destroyed : 23\nTotal Ships Captured  : 1\n"));
    EXPECT_EQ(current.id, purge.id) << "24 enemies aren't enough";
    EXPECT_EQ(hwsh_player().cash, 0);

    destroy_another(lent);
    EXPECT_EQ(hwsh_player().cash, purge.reward);
    EXPECT_EQ(record_of(purge)[MI_POINTS], 4);
    EXPECT_EQ(hwsh_ships[lent].mode, HWSH_JUMPING_OUT);
    EXPECT_NE(new_in_slot.mode, HWSH_JUMPING_OUT);

    // Here there are five enemies, and the player destroys one.
    forget_career();
    hwsh_player().cash = INT32_MAX - 1;
    accept_here(MI_PURGE);
    enemies = 5;
    destroy_another(PLAYER);
    EXPECT_EQ(hwsh_player().cash, INT32_MAX) << "the most money that a player can have";
}

// Adds an enemy for this purge, low over a planet.
static HWSHT_ship& add_enemy_in_atmosphere(const MIT_mission& purge) {
    const int slot = hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, WEAPONS, nullptr);
    HWSHT_ship& enemy = hwsh_ships[slot];
    enemy.purpose = enemy.first_purpose = purge.employer == MI_POLICE ? HWSH_PIRATE : HWSH_RAIDER;
    enemy.altitude = 500;
    return enemy;
}

// Disables the ship. `attacker` is to blame, or nobody if it is null.
static void destroy_cockpit(HWSHT_ship& ship, HWSHT_ship* attacker) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (comp.type == SDSH_COCKPIT) comp.damage = comp.damage_limit;
    hwshdm_process_damage(ship, attacker);
}

// An enemy whose cockpit the player or the squadron shoots away in a planet's atmosphere counts immediately,
// because it will crash.
TEST(contracts, a_disabled_enemy_that_is_then_destroyed_counts_once_for_a_purge) {
    new_career();
    const MIT_mission purge = accept_here(MI_PURGE);
    // The contract would end if the game counted only a few enemies in the system.
    std::ranges::fill(hwshmv_last_role_counts, 20);
    // `targets` lists the ships that the contract has lent to the player. `lent` is the first of them.
    HWSHT_ship *player = hwsh_ships, *lent = &hwsh_ships[purge.targets[0].ship_index], *nobody = nullptr;
    // The ship that destroys the enemy's cockpit (`nobody`: the cockpit breaks without an attacker), and the
    // ship that then destroys the whole enemy
    const std::pair<HWSHT_ship*, HWSHT_ship*> attackers[] = {
        {lent, lent}, {lent, player}, {player, lent}, {player, player}, {nobody, player}};
    const uint32_t& counted = mi_accepted()[0].destroyed;
    uint32_t expected = 0;
    for (const auto& [disabler, destroyer] : attackers) {
        HWSHT_ship& enemy = add_enemy_in_atmosphere(purge);
        const bool counts_when_disabled = disabler != nobody;
        destroy_cockpit(enemy, disabler);
        if (counts_when_disabled) ++expected;
        ASSERT_EQ(counted, expected) << "after the loss of the cockpit";
        hwshdm_destroy_all_components(enemy, destroyer);
        if (!counts_when_disabled) ++expected;
        ASSERT_EQ(enemy.mode, HWSH_DESTROYED);
        ASSERT_EQ(counted, expected) << "after the destruction";
        hwshdm_repair_ship(enemy);
        mi_ship_destroyed(enemy, PLAYER);
        ASSERT_EQ(counted, ++expected) << "a repaired ship can be destroyed again, and counts again";
    }
}

// The player destroys 20 enemies, leaves the system, returns and destroys one more.
TEST(contracts, a_purge_keeps_its_count_while_the_player_is_in_another_system) {
    new_career();
    const MIT_mission purge = *scene_start_contract(scene_await_offer(MI_PURGE).id);
    // Makes an enemy that the player then destroys. The contract would end if the system had only a few
    // enemies left, so this sets the number of ships in each role to 20.
    const auto shoot_another = [&purge] {
        std::ranges::fill(hwshmv_last_role_counts, 20);
        HWSHT_ship& enemy =
            hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, WEAPONS, nullptr)];
        // The police want to be rid of pirates, the navy of raiders.
        enemy.first_purpose = purge.employer == MI_POLICE ? HWSH_PIRATE : HWSH_RAIDER;
        mi_ship_destroyed(enemy, PLAYER);
    };
    for (int i = 0; i < 20; ++i) shoot_another();
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    sl_jump_to_solar_system(purge.dest_star, SL_VISIT, 0);
    shoot_another();
    EXPECT_THAT(newest_message(), HasSubstr("Total Ships Destroyed : 21\n"));
}

// The player has two purges. One leads to another system, and its time is up after a second. The other one is
// in this system and lasts longer.
TEST(contracts, the_end_of_a_purge_elsewhere_does_not_dismiss_this_squadron) {
    new_career();
    MIT_mission& elsewhere = accept(MI_PURGE);
    elsewhere.duration = 1;
    const uint32_t other_employer = elsewhere.employer;
    const MIT_mission here = accept_here(MI_PURGE);
    const HWSHT_ship& lent = hwsh_ships[here.targets[0].ship_index];
    pass_seconds(2);  // the time for the contract `elsewhere` is up
    EXPECT_EQ(miwn_user_mission_count, 1);
    EXPECT_EQ(hwshsql_squadron_count, int(here.target_count));
    EXPECT_EQ(lent.mode, HWSH_JUMPING_IN) << "the squadron still arrives";
    pass_seconds(14'400);  // four hours: the time for the contract `here` is up, too
    // Two failures in a row with the same employer bring a warning, which is then the last message.
    EXPECT_STREQ(scene_det_last_subject(),
                 other_employer == here.employer ? "Employment Record" : "Contract Failure");
    EXPECT_EQ(hwshsql_squadron_count, 0);
    EXPECT_EQ(lent.mode, HWSH_JUMPING_OUT);
}

// ---- ships

TEST(contracts, after_returning_to_a_system_the_remaining_ships_of_a_contract_are_the_same) {
    // Returns the ships of a contract: for each registration, the name of the design and the skin.
    const auto list_ships = [](int id) {
        std::map<std::string, std::pair<std::string, int>> ships;
        for (const HWSHT_ship& s : hwsh_all_slots())
            if (s.object && s.mission_id == id) ships[s.registration] = {s.ship.name, s.ship.skin};
        return ships;
    };
    new_career();
    const auto leads_away = [](const MIT_mission& offer) { return offer.dest_star != gl_sol_index; };
    const MIT_mission clan = *scene_start_contract(scene_await_offer(MI_DESTROY_CLAN, leads_away).id);
    auto ships = list_ships(clan.id);
    ASSERT_EQ(ships.size(), clan.target_count);
    for (const auto& [registration, design] : ships) EXPECT_EQ(design.second, clan.targets[0].skin);
    report_events(clan, "kill:0");  // the player has destroyed ship 0, which must not come again
    ships.erase(clan.targets[0].registration);
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    EXPECT_EQ(scene_count_contract_ships(clan.id), 0);
    sl_jump_to_solar_system(clan.dest_star, SL_VISIT, 0);
    EXPECT_EQ(list_ships(clan.id), ships);

    sl_activate_system_missions();  // the ships are there already, and must not be made again
    EXPECT_EQ(scene_count_contract_ships(clan.id), int(clan.target_count) - 1);
}

// The pool of ships is full except for three slots, but the clan has four members. As soon as a fourth slot
// is free, all four must appear. mi_activate_waiting_mission tries to create them, and returns whether a
// contract was waiting for its ships.
TEST(contracts, a_clan_appears_only_when_there_is_room_for_all_its_ships) {
    new_career();
    int last = -1;  // slot of the last ship that found room
    for (int slot;
         (slot = hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, 0, nullptr)) != -1;)
        last = slot;
    for (int i = 0; i < 3; ++i) hw_delete_ship(hwsh_ships[last - i]);
    const MIT_mission& clan = accept_here(MI_DESTROY_CLAN, has_four_members);
    EXPECT_TRUE(mi_activate_waiting_mission());
    EXPECT_EQ(scene_count_contract_ships(clan.id), 0);
    hw_delete_ship(hwsh_ships[last - 3]);
    EXPECT_TRUE(mi_activate_waiting_mission());
    EXPECT_EQ(scene_count_contract_ships(clan.id), 4);
    EXPECT_FALSE(mi_activate_waiting_mission()) << "the ships are there";
}

// ---- ranks and the clock

// Each contract is worth some points: the player earns them with a success, and rises in rank. Of several
// failures in a row, the first costs nothing, and the second brings a warning. The third costs the points of
// all three contracts, and each further failure the points of its own contract. A cancelled contract changes
// nothing.
TEST(contracts, failures_cost_points_from_the_third_in_a_row_on) {
    const struct {
        MIT_outcome outcome;
        int worth, points;    // the contract's points, and those of the player afterwards
        const char* message;  // the end of the message that the player gets, "" for none
    } STEPS[] = {
        {MI_SUCCESS, 4, 4, ""},
        {MI_SUCCESS, 1, 5, "promotion.\n\nNew Rank : Able-Spaceman"},
        {MI_FAILURE, 3, 5, ""},
        {MI_FAILURE, 3, 5, "Do not fail us again."},
        {MI_SUCCESS, 11, 16, "Midshipman"},
        {MI_FAILURE, 1, 16, ""},
        {MI_CANCELLED, 4, 16, ""},
        {MI_FAILURE, 2, 16, "Do not fail us again."},
        {MI_FAILURE, 2, 11, "demotion.\n\nNew Rank : Able-Spaceman"},
        {MI_FAILURE, 2, 9, "last 4 contracts.\nYour unreliability has been noted."},
        {MI_FAILURE, 20, 0, "None"},
        {MI_SUCCESS, 100, 100, "Sub-Commander"},
    };
    new_career();
    MIT_mission contract = {};
    contract.employer = MI_NAVY;
    for (const auto& step : STEPS) {
        mg_clear();
        contract.points = step.worth;
        mi_update_employment(contract, step.outcome);
        constexpr int NAVY_POINTS = 7;  // index in the ship's history; saved games rely on it
        EXPECT_EQ(hwsh_player().history[NAVY_POINTS], step.points);
        EXPECT_EQ(mg_count > 0, *step.message != 0);
        EXPECT_THAT(newest_message(), EndsWith(step.message));
    }
    EXPECT_EQ(mi_det_rank(0, MI_POLICE), 0) << "the police have a record of their own";
}

TEST(contracts, contracts_end_one_second_after_their_time_is_up) {
    new_career();
    constexpr uint32_t HOUR = 3'600;
    for (int i = 0; i < 2; ++i) accept(MI_DELIVER).duration = HOUR;
    accept(MI_PURGE);  // has more time than an hour
    pass_seconds(3'600);
    EXPECT_EQ(miwn_user_mission_count, 3);
    pass_seconds(1);
    ASSERT_EQ(miwn_user_mission_count, 1);
    EXPECT_EQ(mi_accepted()[0].elapsed, 3'601u);
}

TEST(contracts, the_time_of_a_contract_stands_still_during_a_pause_and_while_the_options_are_open) {
    new_career();
    const MIT_mission& contract = accept(MI_PURGE);  // has more time than an hour
    pass_seconds(3'600);
    const auto seconds_in_100_frames = [&contract] {
        const uint32_t before = contract.elapsed;
        scene_run_frames(100);
        return contract.elapsed - before;
    };
    ct_paused = 1;
    EXPECT_EQ(seconds_in_100_frames(), 0u);
    ct_paused = 0;
    op_options_active = 1;
    EXPECT_EQ(seconds_in_100_frames(), 0u);
    op_options_active = 0;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);  // the contract's time also runs after a jump
    main_step();  // adds a second to the contract's time, because the jump has reset main_seconds
    EXPECT_EQ(seconds_in_100_frames(), 3u) << "a frame lasts 30 ms";
    main_step();  // updates the text
    EXPECT_THAT(miwn_mission_text, HasSubstr("Elapsed    01:00:0"));
}

// The list of accepted contracts begins with the newest. The first contract that the player accepts is
// selected. It must stay selected when further contracts move it down, row by row.
TEST(contracts, the_selection_follows_its_contract_and_no_more_than_100_are_accepted) {
    new_career();
    for (int id = 0; id < 5; ++id) miwn_add_mission(id);
    EXPECT_EQ(miwn_selected_mission, 4) << "the first contract is in the last of the five rows";
    EXPECT_THAT(miwn_mission_text, HasSubstr("/01/2326 ")) << "the month in which a career begins";
    miwn_delete_mission(0);  // the id of the first contract
    EXPECT_EQ(miwn_selected_mission, 3) << "the selected contract is gone: the last row is selected";
    while (miwn_user_mission_count < MI_MAX_ACCEPTED) {
        if (mi_offers().empty()) mi_create_system_missions();
        ASSERT_EQ(miwn_add_mission(mi_offers()[0].id), SC_SUCCESS);
    }
    EXPECT_EQ(miwn_next_user_mission, 0) << "0: the array has no free slot for the next contract";
    mi_create_system_missions();
    const int offers = mi_system_mission_count;
    EXPECT_EQ(miwn_add_mission(mi_offers()[0].id), SC_TOO_MANY_CONTRACTS);
    EXPECT_EQ(mi_system_mission_count, offers);
    miwn_delete_mission(1);  // the id of an accepted contract; any other would do
    EXPECT_EQ(miwn_next_user_mission, 99) << "99 contracts are left, in the slots 0 to 98";
}

// A damaged saved game could name offers, contracts or employers that don't exist.
TEST(contracts, events_with_unknown_numbers_are_ignored) {
    new_career();
    forget_career();
    miwn_add_mission(999);  // there is no such offer
    EXPECT_EQ(miwn_user_mission_count, 0);
    MIT_mission& contract = accept_here(MI_DESTROY_SHIP);
    HWSHT_ship& target = hwsh_ships[contract.targets[0].ship_index];
    // Gives a field an invalid value, reports that the player has destroyed the contract's ship, and restores
    // the field.
    const auto report_with = [&](auto& field, int value) {
        const auto good = std::exchange(field, value);
        mi_ship_destroyed(target, PLAYER);
        field = good;
    };
    report_with(contract.type, MI_TYPES);
    report_with(contract.employer, MI_EMPLOYERS);
    report_with(target.mission_id, 999);
    report_with(target.mission_target, MI_MAX_TARGETS);
    EXPECT_EQ(contract.targets[0].state, MI_ACTIVE);
    EXPECT_EQ(mg_count, 0);
}

// The title of a contract can have 30 letters, and its text 2,000 (MI_TEXT_LENGTH). Translates the texts of
// one contract, "Seek & Destroy Alien Tribe", into longer ones.
TEST(contracts, a_long_translation_is_cut) {
    new_career();
    const MIT_mission untranslated = scene_await_offer(
        MI_DESTROY_CLAN, [](const MIT_mission& offer) { return offer.employer == MI_NAVY; });
    LNT_pack pack;
    pack.contracts["Seek & Destroy Alien Tribe"] = std::string(100, 'T');
    pack.contracts["\nWANTED DEAD OR ALIVE\nAlien Tribe consisting of the following members : \n"] =
        std::string(2'000, 'D');
    ln_use_pack(std::move(pack));
    mi_create_system_missions();  // the date is the same, so the offers are the same, but now translated
    ln_use_pack({});
    const MIT_mission& tribe = *mi_find_system_mission(untranslated.id);
    EXPECT_EQ(tribe.title, std::string(30, 'T'));
    EXPECT_EQ(strlen(tribe.text), size_t(MI_TEXT_LENGTH));
    EXPECT_EQ(tribe.reward, untranslated.reward);
}
