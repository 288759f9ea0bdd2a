#include "ships/hw_ship_crime.h"

#include <cstdio>
#include <cstring>

#include "base/utility.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "player/target.h"
#include "ships/hw_ship_value.h"
#include "ships/hw_station.h"
#include "ui/language.h"

// clang-format off
const HWSHCRT_crime HWSHCR_CRIMES[HWSHCR_CRIME_COUNT] = {
    // count                      in the record      in messages about rewards            fine  on the scanner
    {&HWSHT_ship::offences,       "Criminal Damage", nullptr,                             200, "Criminal Damage"},
    {&HWSHT_ship::common_assault, "Common Assault",  "Common Assault",                    500, "Common Assault"},
    {&HWSHT_ship::police_assault, "Police Assault",  "Assaulting a Police Officer",     1'000, "Assaulting Police Officer"},
    {&HWSHT_ship::piracy,         "Piracy",          "Piracy",                      1'000'000, "Piracy"},
    {&HWSHT_ship::murder,         "Murder",          "Murder",                      2'000'000, "Murder"},
    {&HWSHT_ship::police_murder,  "Police Murder",   "Police Murder",               5'000'000, "Police Murder"},
};
// clang-format on

static uint32_t det_pirate_scale(uint32_t format) {
    if (format == HWSH_LARGE_FREIGHTER) return 5;
    if (format == HWSH_HUMAN_FIGHTER || format == HWSH_ALIEN_FIGHTER) return 2;
    if (format == 0) return 1;  // the ship has the same design as the player's
    return 10;                  // a medium freighter or a warship
}

void hwshcr_init_crime_record(HWSHT_ship& ship) {
    if (ship.purpose == HWSH_NO_PURPOSE) return;  // the player's ship keeps its record
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) ship.*crime.count = 0;
    ship.crime_status = 0;
    if (hwsh_is_pirate(ship.purpose)) {
        const uint32_t scale = det_pirate_scale(ship.format);
        ship.offences = 10 + mt_random_below(10 * scale);
        ship.common_assault = 5 + mt_random_below(5 * scale);
        ship.police_assault = 5 + mt_random_below(5 * scale);
        ship.piracy = 3 + mt_random_below(2 * scale);
        ship.murder = mt_random_below(scale);
        ship.police_murder = mt_random_below(scale);
    } else if (!hwsh_is_law(ship.purpose) && mt_random_below(100) < 11) {
        ship.offences = mt_random_below(10);
        ship.common_assault = mt_random_below(5);
    }
}

// Returns the index of a name in hwshcr_status_names, from "CLEAN" to "Cop Killer".
static uint32_t det_status(const HWSHT_ship& ship) {
    if (ship.police_murder) return 6;
    if (ship.murder) return 5;
    if (ship.piracy) return 4;
    if (ship.common_assault > 10 || ship.police_assault > 5) return HWSHCR_WANTED;
    if (ship.offences > 20 || ship.common_assault > 5 || ship.police_assault > 2) return 2;
    return ship.offences || ship.common_assault || ship.police_assault;
}

void hwshcr_det_crime_status(HWSHT_ship& ship) {
    UT_TRACE("Det Crime Status %d", ship.index);
    ship.crime_status = det_status(ship);
}

bool hwshcr_is_outlaw(const HWSHT_ship& ship) {
    const auto is_enemy = [](int32_t purpose) { return hwsh_is_pirate(purpose) || hwsh_is_alien(purpose); };
    return ship.crime_status >= HWSHCR_WANTED || is_enemy(ship.purpose) || is_enemy(ship.first_purpose);
}

static bool is_protected(const HWSHT_ship& ship) {
    const auto is_navy = [](int32_t purpose) {
        return hwsh_is_navy(purpose) || purpose == HWSH_NAVY_SQUADRON;
    };
    return !hwshcr_is_outlaw(ship) &&
           (sl_system_race == SL_HUMAN || is_navy(ship.purpose) || is_navy(ship.first_purpose));
}

// In a fight, a ship of the attacker's own squadron can get in the way. But it was no accident if the
// attacker has chosen this ship as its target.
static bool is_accident(const HWSHT_ship& attacker, const HWSHT_ship& victim) {
    if (victim.leader != int32_t(attacker.index)) return false;
    if (!hwsh_is_player(attacker)) return attacker.target != &victim;
    return tg_target_type != TG_SHIP || tg_target_ship != int32_t(victim.index);
}

void hwshcr_record_crime(HWSHT_ship& attacker, const HWSHT_ship& victim, uint32_t damage, bool piracy,
                         bool murder) {
    // What counts is the total damage that the attacker has done to this victim.
    constexpr uint32_t OFFENCE = 200, ASSAULT = 2'000;
    if (hwsh_is_law(attacker.purpose) || !is_protected(victim) || is_accident(attacker, victim)) return;
    uint64_t before = 0;  // damage by the attacker's earlier hits; this hit isn't in the list yet
    for (const HWSHT_hit& hit : victim.hit_list)
        if (hit.attacker == int32_t(attacker.index)) before = hit.damage;
    const uint64_t total = before + damage;
    if (before < OFFENCE && total >= OFFENCE) ++attacker.offences;
    if (total < ASSAULT) return;
    const bool police = hwsh_is_police(victim.purpose) || victim.first_purpose == HWSH_POLICE;
    if (before < ASSAULT) ++(police ? attacker.police_assault : attacker.common_assault);
    if (piracy) ++attacker.piracy;
    if (murder) ++(police ? attacker.police_murder : attacker.murder);
}

uint32_t hwshcr_det_reward(const HWSHT_ship& ship) {
    if (ship.crime_status < HWSHCR_WANTED) return 0;
    uint32_t sum = 0;
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) sum += crime.fine * ship.*crime.count;
    constexpr uint32_t FINES_PER_REWARD = 600;
    return sum / FINES_PER_REWARD;
}

void hwshcr_reward_statement(const HWSHT_ship& wanted, HWSHT_ship& hunter, const char* subject,
                             const char* heading) {
    char text[sizeof(MGT_message::body)];
    snprintf(text, sizeof text, "%s\n\n%s\n", heading, ln_text("WANTED for the following Crimes:"));
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) {
        if (crime.charge && wanted.*crime.count)
            ut_append_text(text, sizeof text, "\n%-27s x %d", ln_text(crime.charge), wanted.*crime.count);
    }
    const int32_t reward = int32_t(hwshcr_det_reward(wanted));
    ut_append_text(text, sizeof text, "\n\n%s \xa3%d\n\n%s", ln_text("REWARD"), reward,
                   ln_text("Your account has been credited"));
    hwsh_pay(hunter, reward);
    mg_add_message(ln_text(subject), ln_text("Police"), text);
}

void hwshcr_arrest_statement(const HWSHT_ship& captured, HWSHT_ship& captor) {
    char heading[200];
    snprintf(heading, sizeof heading, ln_text("Ship ( %7.7s) captured & felon taken into custody"),
             captured.registration);
    hwshcr_reward_statement(captured, captor, "WANTED CRIMINAL APPREHENDED", heading);
}

void hwshcr_pay_alien_bounty(HWSHT_ship& alien, HWSHT_ship& hunter, const char* subject,
                             const char* heading) {
    // A ship outside a station is valued at the market of body 0, whose prices are those of the whole system.
    hwsh_det_ship_cost(alien,
                       alien.station >= 0 ? hwst_stations[alien.station].market : pl_planets[0].market);
    const int32_t bounty = int32_t(alien.cost_totals.value / 10);
    char text[500];
    snprintf(text, sizeof text, "%s\n\n%s \xa3%d\n\n%s", ln_text(heading), ln_text("Bounty"), bounty,
             ln_text("Your account has been credited"));
    hwsh_pay(hunter, bounty);
    mg_add_message(ln_text(subject), ln_text("Royal Navy"), text);
}
