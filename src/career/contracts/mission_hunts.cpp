// Contracts about particular ships: to destroy a wanted ship or a whole clan, or to rescue a stranded ship.
#include "career/contracts/mission_local.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ui/language.h"

// ---- offers

static void choose_ship_and_reward(MIT_mission_target& target, bool alien, bool fighter) {
    if (fighter) {
        target.format = alien ? HWSH_ALIEN_FIGHTER : HWSH_HUMAN_FIGHTER;
        target.reward = 2'000 + 100 * mt_random_below(20);
    } else {
        target.format = alien ? HWSH_ALIEN_FREIGHTER : HWSH_HUMAN_FREIGHTER;
        target.reward = 3'000 + 1'000 * mt_random_below(3);
    }
}

// The format string gets the ship's type, its registration, the star's name, the reward and the hours
// allowed.
static void describe_ship(MIT_mission& mission, const char* format) {
    const MIT_mission_target& target = mission.targets[0];
    mi_append_terms(mission, format, hwsh_det_ship_type_name(target.format), target.registration,
                    mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
}

// The Police want pirates, the Navy aliens.
bool mi_create_destroy_ship(MIT_mission& mission) {
    if (mi_choose_destination(mission) != SL_HUMAN) return false;  // wanted ships are only in human systems
    mi_set_rank_and_points(mission, 1, 2);
    const bool fighter = mt_random_below(2) == 1;
    MIT_mission_target& target = mi_add_target(mission);
    choose_ship_and_reward(target, mission.employer == MI_NAVY, fighter);
    mission.reward = target.reward;
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(2));
    mi_create_mission_summary(mission, "Seek & Destroy");
    describe_ship(mission,
                  "\nWANTED DEAD OR ALIVE\n%s - Registration %7.7s\nlast seen in the %s Star System\n\n"
                  "REWARD : £%d\n\nContract must be completed within %d hours");
    return true;
}

bool mimd_create_destroy_mship(MIT_mission& mission) {
    if (mi_choose_destination(mission) != SL_HUMAN) return false;
    mi_set_rank_and_points(mission, 2, 3);
    const bool alien = mission.employer == MI_NAVY;
    const int members = 3 + mt_random_below(5);
    const bool fighters = mt_random_below(4) < 3;  // one clan in four consists of freighters
    for (int i = 0; i < members; ++i) {
        MIT_mission_target& target = mi_add_target(mission);
        choose_ship_and_reward(target, alien, fighters);
        mission.reward += target.reward / 2;  // the bonus; the ship's own reward is paid separately
    }
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(3));
    mi_create_mission_summary(mission, alien ? "Seek & Destroy Alien Tribe" : "Seek & Destroy Pirate Clan");
    mi_append_terms(mission,
                    alien ? "\nWANTED DEAD OR ALIVE\nAlien Tribe consisting of the following members : \n"
                          : "\nWANTED DEAD OR ALIVE\nPirate Clan consisting of the following members : \n");
    for (const MIT_mission_target& t : mi_targets(mission))
        mi_append_terms(mission, "\n%-16s - %s %7.7s  : %s £%d", hwsh_det_ship_type_name(t.format),
                        ln_text("Registration"), t.registration, ln_text("Reward"), t.reward);
    mi_append_terms(
        mission,
        "\n\nBonus for kill or capture of ALL members : £%d\n\nLast seen in the %s Star System\n\n"
        "Contract must be completed within %d hours",
        mission.reward, mi_det_destination_name(mission).text, mi_det_hours(mission));
    return true;
}

bool mi_create_rescue_mission(MIT_mission& mission) {
    const int owner = mi_choose_destination(mission);
    mi_set_rank_and_points(mission, 1, owner == SL_HUMAN ? 2 : 3);
    MIT_mission_target& target = mi_add_target(mission);
    target.skin = mi_det_employer_skin(mission.employer);
    constexpr bool ALIEN = false;  // the employer is the police or the navy, and both have human ships
    const bool fighter = mt_random_below(2) != 0;
    choose_ship_and_reward(target, ALIEN, fighter);
    mission.reward = target.reward * (owner == SL_HUMAN ? 1 : 3);
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(2));
    if (owner == SL_ALIEN) {
        mi_create_mission_summary(mission, "Rescue Ship from Alien Space");
        describe_ship(mission,
                      "\nRescue stranded %s - Registration %7.7s\nlast seen in the %s ALIEN Star System\n\n"
                      "REWARD : £%d\n\nContract must be completed within %d hours");
    } else {
        mi_create_mission_summary(mission, "Rescue Spacecraft");
        describe_ship(mission,
                      "\nRescue stranded %s - Registration %7.7s\nlast seen in the %s Star System\n\n"
                      "REWARD : £%d\n\nContract must be completed within %d hours");
    }
    return true;
}

// ---- wanted and stranded ships

static MTT_vector mi_det_station_spawn_position() {
    constexpr int TRIES = 20;
    for (int i = 0; i < TRIES; ++i) {
        const PLT_planet& body = pl_planets[mt_random_below(pl_planet_count)];
        if (body.station_slot != -1) return hwst_stations[body.station_slot].position;
    }
    return hwshin_det_spawn_position(nullptr);  // null: anywhere
}

static void fit_out(HWSHT_ship& ship) {
    hwsh_fit_equipment(ship);
    hwshcr_init_crime_record(ship);
    hwsh_generate_ship_history(ship);
}

static void set_up_wanted(const MIT_mission& mission, HWSHT_ship& ship) {
    hwshin_set_armed_purpose(ship, mission.employer == MI_POLICE ? HWSH_PIRATE : HWSH_RAIDER);
    fit_out(ship);
    hwshin_start_arrival(ship);
}

static void set_up_stranded(const MIT_mission& mission, HWSHT_ship& ship) {
    hwshin_set_armed_purpose(ship, mission.employer == MI_POLICE ? HWSH_POLICE : HWSH_NAVY);
    ship.purpose = HWSH_WRECK;  // first_purpose still tells whose ship it was
    fit_out(ship);
    constexpr HWSHT_ship* NO_ATTACKER = nullptr;
    hwshdm_damage_random_components(ship, NO_ATTACKER);
    ship.mode = HWSH_TUMBLING_PITCH;
    ship.speed = ship.acceleration = 0;
}

void mi_activate_destroy_ship(MIT_mission& mission) {
    const MTT_vector station = mi_det_station_spawn_position();
    mi_build_ships(mission, &station, set_up_wanted);
}

void mi_activate_rescue_mission(MIT_mission& mission) {
    mi_build_ships(mission, nullptr, set_up_stranded);
}

// ---- how contracts about ships end

namespace {
struct Ending {  // how a contract with a single target ends, and what the player reads
    MIT_outcome outcome;
    const char* text;
};
}  // namespace
// clang-format off
// A row for each state of the target, in the order of the enum. While it is MI_ACTIVE, the contract goes on.
static constexpr Ending WANTED_ENDINGS[MI_STATES] = {
    {},
    {MI_SUCCESS,   "Target Destroyed - Contract Complete"},
    {MI_SUCCESS,   "Target Captured - Contract Complete"},
    {MI_CANCELLED, "Target Destroyed by 3rd Part - Contract Cancelled"},
    {MI_CANCELLED, "Target Captured by 3rd Part - Contract Cancelled"},
    {MI_FAILURE,   "Target Captured by Aliens-Contract Failed"},
    {MI_CANCELLED, "Target Captured by Aliens - Contract Cancelled"},
};
static constexpr Ending RESCUE_ENDINGS[MI_STATES] = {
    {},
    {MI_FAILURE,   "Spacecraft Destroyed - Contract Cancelled"},
    {MI_SUCCESS,   "Spacecraft Rescued - Contract Complete"},
    {MI_FAILURE,   "Spacecraft Destroyed by 3rd Part - Contract Cancelled"},
    {MI_CANCELLED, "Spacecraft Rescued by 3rd Part - Contract Cancelled"},
    {MI_FAILURE,   "Spacecraft Captured by Aliens-Contract Failed"},
    {MI_CANCELLED, "Spacecraft Captured by Aliens - Contract Cancelled"},
};
// clang-format on

static void end_with(MIT_mission& mission, const Ending& ending) {
    if (!ending.text) return;  // MI_ACTIVE: the ship is neither lost nor rescued yet
    mi_begin_statement(mission);
    mi_append_to_statement("\n\n%s", ln_text(ending.text));
    if (ending.outcome == MI_SUCCESS)
        mi_complete_mission(mission);
    else
        mi_end_mission(mission, ending.outcome);
}

void mi_update_destroy_ship(MIT_mission& mission) {
    end_with(mission, WANTED_ENDINGS[mission.targets[0].state]);
}

void mi_update_rescue_mission(MIT_mission& mission) {
    end_with(mission, RESCUE_ENDINGS[mission.targets[0].state]);
}

void mimd_update_destroy_mship(MIT_mission& mission) {
    mi_begin_update(mission);
    mi_add_target_lines(mission);
    int64_t total = 0;
    bool all_by_player = true;
    for (const MIT_mission_target& target : mi_targets(mission)) {
        if (target.state == MI_ACTIVE)  // a ship of the clan still exists, so the contract goes on
            return mi_send_statement(mission, "Contract Update");
        if (target.state == MI_DESTROYED || target.state == MI_CAPTURED)  // by the player
            total += target.reward;
        else
            all_by_player = false;
    }
    mi_pay_total(all_by_player ? total + mission.reward : total);  // mission.reward is the bonus
    if (!all_by_player) mi_append_to_statement("\n%s", ln_text("Bonus is forfeit"));
    mi_end_mission(mission, MI_SUCCESS);  // even if others have destroyed some of the ships
}

void mimd_expire_destroy_mship(MIT_mission& mission) {
    mi_begin_update(mission);
    mi_add_target_lines(mission);
    mi_forfeit_mission(mission);
}
