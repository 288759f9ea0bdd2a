// Offers, and every end that a contract can take. Events go straight to the contracts; contracts_played has
// them come from the world.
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

static void tell(const MIT_mission& contract, const std::string& events) {
    std::istringstream words(events);
    for (std::string event; words >> event;) ASSERT_TRUE(scene_report_event(contract, event)) << event;
}

static std::vector<std::string> registrations(const MIT_mission& mission) {
    std::vector<std::string> list;
    for (uint32_t i = 0; i < mission.target_count; ++i) list.push_back(mission.targets[i].registration);
    return list;
}

static int hip_of(const MIT_mission& mission) {
    return gl_galaxy_db[mission.dest_star].hip;
}

static bool has_four_members(const MIT_mission& clan) {
    return clan.target_count == 4;
}

TEST(contracts, a_star_and_a_date_decide_the_offers) {
    new_career();
    std::map<int, int> at_planet;
    for (const MIT_mission& offer : mi_offers()) ++at_planet[offer.origin_planet];
    EXPECT_EQ(mi_system_mission_count, 65);
    EXPECT_EQ(at_planet[-1], 21);
    EXPECT_EQ(at_planet[3], 13);

    const MIT_mission &delivery = mi_offers()[0], &tribe = mi_offers()[42], &border = mi_offers()[60];
    EXPECT_THAT((std::array{int(delivery.type), int(delivery.employer), hip_of(delivery),
                            delivery.dest_planet, delivery.reward, int(delivery.duration)}),
                ElementsAre(MI_DELIVER, MI_NAVY, 57367, 13, 1'400, 7'200));
    EXPECT_STREQ(tribe.title, "Seek & Destroy Alien Tribe");
    const std::vector<std::string> members = {"BQB-207", "HQB-710", "DQB-422", "LQB-234", "HQB-042"};
    EXPECT_EQ(registrations(tribe), members);
    EXPECT_THAT(tribe.text, HasSubstr("  - ( Hi71681)\nDistance             : 1.3"));
    EXPECT_THAT(tribe.text,
                HasSubstr("\nReward               : £7200 \nRequired Rank        : Midshipman \n\n\n"
                          "DESCRIPTION\n-----------\nWANTED DEAD OR ALIVE\nAlien Tribe"));
    EXPECT_THAT((std::array{hip_of(border), int(border.target_count), border.reward, int(border.duration)}),
                ElementsAre(55119, 7, 10'250, 10'800));

    scene_arrive_for_offers(gl_sol_index, MAIN_FIRST_DATE + 1);
    EXPECT_NE(registrations(mi_offers()[42]), members);
}

TEST(contracts, hardly_two_offers_are_alike) {
    new_career();
    int all = 0, copies = 0;
    for (int visit = 0; visit < 100; ++visit) {
        ++main_date;
        mi_create_system_missions();
        std::set<std::string> terms;
        for (const MIT_mission& offer : mi_offers()) terms.insert(offer.text);
        all += mi_system_mission_count;
        copies += mi_system_mission_count - int(terms.size());
    }
    EXPECT_LT(copies, all / 100) << all;
}

TEST(contracts, a_delivery_leads_elsewhere_and_later_offers_stay_as_they_are) {
    constexpr int EARTH = 3, ALL_PLANETS = -1;
    new_career();
    for (int seed = 0; seed < 100; ++seed) {
        std::set<uint32_t> next_draws;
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
            if (offer.dest_star == sl_cur_star_id) {
                EXPECT_NE(planet, ALL_PLANETS);
                EXPECT_NE(offer.dest_planet, planet);
            }
            next_draws.insert(mt_random_state);
        }
        EXPECT_EQ(next_draws.size(), 1u);
    }
}

TEST(contracts, ids_stay_unique_and_other_systems_keep_the_offers) {
    new_career();
    const int last = mi_offers().back().id;
    miwn_add_mission(1);
    EXPECT_EQ(mi_offers()[1].id, last);
    mi_create_system_missions();
    EXPECT_EQ(mi_offers()[1].id, 2);
    const int count = mi_system_mission_count;
    sl_jump_to_solar_system(gl_alien_home_index, SL_VISIT, 0);
    EXPECT_EQ(mi_system_mission_count, count);
    in_restart_game();
    EXPECT_EQ(miwn_user_mission_count, 0);
    EXPECT_STREQ(miwn_mission_text, "");
}

// ---- ends

TEST(contracts, every_end_of_a_single_target_pays_and_books_as_it_says) {
    enum { DESTROYED, HANDED_IN, LATE };
    constexpr int HE = 0, OTHER = 7;
    const struct {
        uint32_t type;
        int how, who, race, points, failures;
        const char *subject, *says;
    } ENDS[] = {
        // clang-format off
        {MI_DESTROY_SHIP, DESTROYED, HE,    SL_HUMAN,   2, 0, "Contract Complete",  "Target Destroyed - Contract Complete\n\nYour account"},
        {MI_DESTROY_SHIP, HANDED_IN, HE,    SL_HUMAN,   2, 0, "Contract Complete",  "Target Captured - Contract Complete"},
        {MI_DESTROY_SHIP, DESTROYED, -1,    SL_HUMAN,   0, 0, "Contract Statement", "Target Destroyed by 3rd Part -"},
        {MI_DESTROY_SHIP, HANDED_IN, OTHER, SL_HUMAN,   0, 0, "Contract Statement", "Target Captured by 3rd Part -"},
        {MI_DESTROY_SHIP, HANDED_IN, HE,    SL_ALIEN,   0, 1, "Contract Failure",   "Aliens-Contract Failed"},
        {MI_DESTROY_SHIP, HANDED_IN, OTHER, SL_UNOWNED, 0, 0, "Contract Statement", "Aliens - Contract Cancelled"},
        {MI_DESTROY_SHIP, LATE,      HE,    SL_HUMAN,   0, 1, "Contract Failure",   "FORFEIT\n---- -------   -------- -------"},
        {MI_RESCUE,       DESTROYED, HE,    SL_HUMAN,   0, 1, "Contract Failure",   "Spacecraft Destroyed - "},
        {MI_RESCUE,       HANDED_IN, HE,    SL_HUMAN,   2, 0, "Contract Complete",  "Spacecraft Rescued - "},
        {MI_RESCUE,       DESTROYED, OTHER, SL_HUMAN,   0, 1, "Contract Failure",   "Spacecraft Destroyed by 3rd"},
        {MI_RESCUE,       HANDED_IN, -1,    SL_HUMAN,   0, 0, "Contract Statement", "Spacecraft Rescued by 3rd"},
        {MI_RESCUE,       HANDED_IN, HE,    SL_UNOWNED, 0, 1, "Contract Failure",   "Aliens-Contract Failed"},
        {MI_RESCUE,       HANDED_IN, OTHER, SL_ALIEN,   0, 0, "Contract Statement", "Aliens - Contract Cancelled"},
        {MI_RESCUE,       LATE,      HE,    SL_HUMAN,   0, 1, "Contract Failure",   "TIME ELAPSED"},
        // clang-format on
    };
    new_career();
    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.says);
        forget_career();
        const auto is_in_human_space = [](const MIT_mission& offer) { return offer.points == 2; };
        const MIT_mission contract = accept_here(end.type, is_in_human_space);
        HWSHT_ship& target = hwsh_ships[contract.targets[0].ship_index];
        sl_system_race = end.race;
        if (end.how == DESTROYED) mi_ship_destroyed(target, end.who);
        if (end.how == HANDED_IN) mi_ship_salvaged(target, end.who);
        if (end.how == LATE) tell(contract, "wait:7201");
        mi_ship_salvaged(target, 0);  // only its first end counts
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

TEST(contracts, a_clan_pays_for_the_members_that_he_got_and_a_bonus_for_all) {
    const struct {
        const char* events;
        int cash, points, left;
        const char *subject, *ends;
    } ENDS[] = {
        {"kill:0 kill:1 kill:2 other:3", 7'600, 3, 0, "Contract Complete", "£7600\nBonus is forfeit"},
        {"kill:3 tow:1 kill:2 tow:0", 17'250, 3, 0, "Contract Complete", "credited by £17250"},
        {"other:0 other:1 other:2 other:3", 0, 3, 0, "Contract Complete", "£0\nBonus is forfeit"},
        {"other:3 tow:3 kill:3", 0, 0, 1, "Contract Update", ": Destroyed by 3rd Party"},
        {"kill:0 wait:10801", 0, 0, 0, "Contract Failure", "-------- -------"},
    };
    new_career();
    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.events);
        forget_career();
        MIT_mission& clan = accept_here(MI_DESTROY_CLAN, has_four_members);
        for (int i = 0; const int reward : {2'000, 2'500, 3'100, 3'900}) clan.targets[i++].reward = reward;
        clan.reward = 5'750;
        const MIT_mission contract = clan;
        tell(contract, end.events);
        EXPECT_EQ(hwsh_player().cash, end.cash);
        EXPECT_EQ(record_of(contract)[MI_POINTS], end.points);
        EXPECT_EQ(miwn_user_mission_count, end.left);
        EXPECT_STREQ(scene_det_last_subject(), end.subject);
        EXPECT_THAT(newest_message(), EndsWith(end.ends));
    }
}

TEST(contracts, errands_end_at_the_last_of_their_places) {
    constexpr int EARTH = 3;
    std::string all_bodies, all_cities;
    new_career();
    for (int i = 1; i < pl_planet_count; ++i) all_bodies += " visit:" + std::to_string(i);
    pl_planets[EARTH].city_count = PL_MAX_SETTLEMENTS;  // as a system file may
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i) all_cities += " city:" + std::to_string(i);
    const struct {
        uint32_t type;
        std::string events;
        int messages, points, left;
        const char *subject, *says;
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
        MIT_mission& errand = accept_here(MI_DELIVER);
        errand.type = end.type;
        errand.points = end.type == MI_DELIVER ? 1 : 2;
        errand.duration = 3'600;
        errand.dest_planet = end.type == MI_RECONNOITRE_SYSTEM ? 0 : EARTH;
        const MIT_mission contract = errand;
        mi_planet_visited(gl_alien_home_index, 1);
        mi_city_visited(sl_cur_star_id, EARTH + 1, 0);
        const int here = std::exchange(sl_cur_star_id, gl_alien_home_index);
        mi_ship_docked(EARTH);  // a body of that number, at another star
        sl_cur_star_id = here;
        EXPECT_FALSE(mi_activate_waiting_mission());  // it would take the turn of every incident
        tell(contract, end.events);
        EXPECT_EQ(hwsh_player().cash, end.points ? contract.reward : 0);
        EXPECT_EQ(record_of(contract)[MI_POINTS], end.points);
        EXPECT_EQ(miwn_user_mission_count, end.left);
        EXPECT_EQ(mg_count, end.messages);
        EXPECT_STREQ(scene_det_last_subject(), end.subject);
        EXPECT_THAT(newest_message(), HasSubstr(end.says));
    }
}

TEST(contracts, a_purge_counts_the_right_enemies_and_hunters) {
    new_career();
    forget_career();
    const MIT_mission purge = accept_here(MI_PURGE);
    const MIT_mission& live = mi_accepted()[0];
    const bool police = purge.employer == MI_POLICE;
    HWSHT_ship& enemy =
        hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, 3, nullptr)];
    const int lent = purge.targets[0].ship_index;
    auto& enemies = hwshmv_last_role_counts[police ? HWSH_ROLE_PIRATE : HWSH_ROLE_RAIDER];
    enemies = 6;
    enemy.first_purpose = police ? HWSH_RAIDER : HWSH_PIRATE;
    mi_ship_destroyed(enemy, 0);
    enemy.first_purpose = police ? HWSH_PIRATE : HWSH_RAIDER;
    for (const int stranger : {-1, 1}) mi_ship_destroyed(enemy, stranger);
    mi_accepted()[0].dest_star = gl_alien_home_index;  // he is still on his way there
    mi_ship_destroyed(enemy, 0);
    mi_accepted()[0].dest_star = purge.dest_star;
    EXPECT_EQ(mg_count, 0);

    tell(purge, "kill:1");
    EXPECT_STREQ(scene_det_last_subject(), "Contract Update");
    EXPECT_EQ(hwshsql_squadron_ships[1].status, int(MI_DESTROYED));
    HWSHT_ship& heir = hwsh_ships[purge.targets[1].ship_index];  // another ship gets its slot
    heir.mission_id = -1;
    mi_ship_salvaged(enemy, 0);
    const auto destroy_another = [&enemy](int attacker) {
        enemy.purged = 0;
        mi_ship_destroyed(enemy, attacker);
    };
    for (int i = 0; i < 23; ++i) destroy_another(i % 2 ? 0 : lent);
    EXPECT_THAT(newest_message(), HasSubstr("Total Ships Destroyed : 23\nTotal Ships Captured  : 1\n"));
    EXPECT_EQ(live.id, purge.id);
    EXPECT_EQ(hwsh_player().cash, 0);

    destroy_another(lent);
    EXPECT_EQ(hwsh_player().cash, purge.reward);
    EXPECT_EQ(record_of(purge)[MI_POINTS], 4);
    EXPECT_EQ(hwsh_ships[lent].mode, HWSH_JUMPING_OUT);
    EXPECT_NE(heir.mode, HWSH_JUMPING_OUT);

    forget_career();
    hwsh_player().cash = INT32_MAX - 1;
    accept_here(MI_PURGE);
    enemies = 5;
    destroy_another(0);
    EXPECT_EQ(hwsh_player().cash, INT32_MAX);
}

TEST(contracts, an_enemy_that_falls_from_the_sky_and_then_breaks_counts_once_for_a_purge) {
    new_career();
    const MIT_mission purge = accept_here(MI_PURGE);
    std::ranges::fill(hwshmv_last_role_counts, 20);
    HWSHT_ship *player = hwsh_ships, *lent = &hwsh_ships[purge.targets[0].ship_index], *nobody = nullptr;
    const std::pair<HWSHT_ship*, HWSHT_ship*> attackers[] = {
        {lent, lent}, {lent, player}, {player, lent}, {player, player}, {nobody, player}};
    uint32_t count = 0;
    for (const auto& [first, second] : attackers) {
        HWSHT_ship& enemy =
            hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, 3, nullptr)];
        enemy.purpose = enemy.first_purpose = purge.employer == MI_POLICE ? HWSH_PIRATE : HWSH_RAIDER;
        enemy.altitude = 500;
        for (SDSHT_ship_comp& comp : sdsh_comps(enemy.ship))
            if (comp.type == SDSH_COCKPIT) comp.damage = comp.damage_limit;
        hwshdm_process_damage(enemy, first);
        ASSERT_EQ(mi_accepted()[0].destroyed, count + (first != nobody));
        hwshdm_destroy_all_components(enemy, second);
        ASSERT_EQ(enemy.mode, HWSH_DESTROYED);
        ASSERT_EQ(mi_accepted()[0].destroyed, ++count);
        hwshdm_repair_ship(enemy);
        mi_ship_destroyed(enemy, 0);
        ASSERT_EQ(mi_accepted()[0].destroyed, ++count) << "it flies again, and has another end";
    }
}

TEST(contracts, a_purge_goes_on_where_he_left_it_with_a_jump) {
    new_career();
    const MIT_mission purge = *scene_start_contract(scene_await_offer(MI_PURGE).id);
    const auto shoot_another = [&purge] {
        std::ranges::fill(hwshmv_last_role_counts, 20);
        HWSHT_ship& enemy =
            hwsh_ships[hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, 3, nullptr)];
        enemy.first_purpose = purge.employer == MI_POLICE ? HWSH_PIRATE : HWSH_RAIDER;
        mi_ship_destroyed(enemy, 0);
    };
    for (int i = 0; i < 20; ++i) shoot_another();
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    sl_jump_to_solar_system(purge.dest_star, SL_VISIT, 0);
    shoot_another();
    EXPECT_THAT(newest_message(), HasSubstr("Total Ships Destroyed : 21\n"));
}

TEST(contracts, a_purge_that_ends_elsewhere_leaves_this_squadron_alone) {
    new_career();
    MIT_mission& elsewhere = accept(MI_PURGE);
    elsewhere.duration = 1;
    const uint32_t other_employer = elsewhere.employer;
    const MIT_mission here = accept_here(MI_PURGE);
    const HWSHT_ship& lent = hwsh_ships[here.targets[0].ship_index];
    tell(here, "wait:2");
    EXPECT_EQ(miwn_user_mission_count, 1);
    EXPECT_EQ(hwshsql_squadron_count, int(here.target_count));
    EXPECT_EQ(lent.mode, HWSH_JUMPING_IN);
    tell(here, "wait:14400");
    EXPECT_STREQ(scene_det_last_subject(),
                 other_employer == here.employer ? "Employment Record" : "Contract Failure");
    EXPECT_EQ(hwshsql_squadron_count, 0);
    EXPECT_EQ(lent.mode, HWSH_JUMPING_OUT);
}

// ---- ships

TEST(contracts, coming_back_brings_the_same_ships_less_those_dealt_with) {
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
    for (const auto& [registration, looks] : ships) EXPECT_EQ(looks.second, clan.targets[0].skin);
    tell(clan, "kill:0");
    ships.erase(clan.targets[0].registration);
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    EXPECT_EQ(scene_count_contract_ships(clan.id), 0);
    sl_jump_to_solar_system(clan.dest_star, SL_VISIT, 0);
    EXPECT_EQ(list_ships(clan.id), ships);

    sl_activate_system_missions();  // as with a target in tow: it is there already
    EXPECT_EQ(scene_count_contract_ships(clan.id), int(clan.target_count) - 1);
}

TEST(contracts, a_clan_without_room_waits_whole) {
    new_career();
    int last = -1;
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
    EXPECT_FALSE(mi_activate_waiting_mission());
}

// ---- ranks and the clock

TEST(contracts, failures_in_a_row_cost_points_from_the_third_on) {
    const struct {
        MIT_outcome outcome;
        int worth, points;
        const char* message;  // its end; empty: none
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
        EXPECT_EQ(hwsh_player().history[7], step.points);
        EXPECT_EQ(mg_count > 0, *step.message != 0);
        EXPECT_THAT(newest_message(), EndsWith(step.message));
    }
    EXPECT_EQ(mi_det_rank(0, MI_POLICE), 0);
}

TEST(contracts, the_clock_ends_them_a_second_after_their_time) {
    new_career();
    accept(MI_DELIVER).duration = 3'600;
    accept(MI_DELIVER).duration = 3'600;
    const MIT_mission first = mi_accepted()[0];
    accept(MI_PURGE);
    tell(first, "wait:3600");
    EXPECT_EQ(miwn_user_mission_count, 3);
    tell(first, "wait:1");
    ASSERT_EQ(miwn_user_mission_count, 1);
    const MIT_mission& last = mi_accepted()[0];
    EXPECT_EQ(last.elapsed, 3'601u);

    main_step();
    const auto seconds_in_100_frames = [&last] {
        const uint32_t before = last.elapsed;
        scene_run_frames(100);
        return last.elapsed - before;
    };
    ct_paused = 1;
    EXPECT_EQ(seconds_in_100_frames(), 0u);
    ct_paused = 0;
    op_options_active = 1;
    EXPECT_EQ(seconds_in_100_frames(), 0u);
    op_options_active = 0;
    sl_jump_to_solar_system(gl_sol_index, SL_VISIT, 0);
    main_step();
    EXPECT_EQ(seconds_in_100_frames(), 3u);
    main_step();
    EXPECT_THAT(miwn_mission_text, HasSubstr("Elapsed    01:00:0"));
}

TEST(contracts, the_selection_follows_its_contract_and_the_hundred_and_first_is_refused) {
    new_career();
    for (int id = 0; id < 5; ++id) miwn_add_mission(id);
    EXPECT_EQ(miwn_selected_mission, 4);
    EXPECT_THAT(miwn_mission_text, HasSubstr("/01/2326 "));
    miwn_delete_mission(0);
    EXPECT_EQ(miwn_selected_mission, 3);
    while (miwn_user_mission_count < MI_MAX_ACCEPTED) {
        if (mi_offers().empty()) mi_create_system_missions();
        ASSERT_EQ(miwn_add_mission(mi_offers()[0].id), SC_SUCCESS);
    }
    EXPECT_EQ(miwn_next_user_mission, 0);
    mi_create_system_missions();
    const int offers = mi_system_mission_count;
    EXPECT_EQ(miwn_add_mission(mi_offers()[0].id), SC_TOO_MANY_CONTRACTS);
    EXPECT_EQ(mi_system_mission_count, offers);
    miwn_delete_mission(1);
    EXPECT_EQ(miwn_next_user_mission, 99);
}

TEST(contracts, what_is_unknown_changes_nothing) {
    new_career();
    forget_career();
    miwn_add_mission(999);
    EXPECT_EQ(miwn_user_mission_count, 0);
    MIT_mission& contract = accept_here(MI_DESTROY_SHIP);
    HWSHT_ship& target = hwsh_ships[contract.targets[0].ship_index];
    const auto spoil = [&](auto& field, int value) {
        const auto good = std::exchange(field, value);
        mi_ship_destroyed(target, 0);
        field = good;
    };
    spoil(contract.type, MI_TYPES);
    spoil(contract.employer, MI_EMPLOYERS);
    spoil(target.mission_id, 999);
    spoil(target.mission_target, MI_MAX_TARGETS);
    EXPECT_EQ(contract.targets[0].state, MI_ACTIVE);
    EXPECT_EQ(mg_count, 0);
}

TEST(contracts, a_long_translation_is_cut) {
    new_career();
    const MIT_mission untranslated = scene_await_offer(
        MI_DESTROY_CLAN, [](const MIT_mission& offer) { return offer.employer == MI_NAVY; });
    LNT_pack pack;
    pack.contracts["Seek & Destroy Alien Tribe"] = std::string(100, 'T');
    pack.contracts["\nWANTED DEAD OR ALIVE\nAlien Tribe consisting of the following members : \n"] =
        std::string(2'000, 'D');
    ln_use_pack(std::move(pack));
    mi_create_system_missions();
    ln_use_pack({});
    const MIT_mission& tribe = *mi_find_system_mission(untranslated.id);
    EXPECT_EQ(tribe.title, std::string(30, 'T'));
    EXPECT_EQ(strlen(tribe.text), 2'000u);
    EXPECT_EQ(tribe.reward, untranslated.reward);
}
