#include "career/contracts/employment.h"

#include <algorithm>
#include <cstdio>

#include "base/utility.h"
#include "career/contracts/mission.h"
#include "player/messages.h"
#include "ships/hw_ship.h"
#include "ui/language.h"

// clang-format off
static constexpr struct {
    int32_t points;  // least number of points for this rank
    const char* names[MI_EMPLOYERS];
} RANKS[MI_RANKS] = {
    {  0, {"None",            "None"}},
    {  5, {"Constable",       "Able-Spaceman"}},
    { 15, {"Sergeant",        "Midshipman"}},
    { 30, {"Inspector",       "Sub-Lieutenant"}},
    { 60, {"Chief Inspector", "Lieutenant"}},
    {100, {"Superintendent",  "Sub-Commander"}},
};
// clang-format on

static bool check_employer(uint32_t employer) {
    if (employer >= MI_EMPLOYERS) UT_ERROR("Unrecognised Employer %x", employer);
    return employer < MI_EMPLOYERS;
}

int32_t* mi_find_employment(HWSHT_ship& ship, uint32_t employer) {
    return ship.history + employer * MI_EMPLOYMENT_WORDS;
}

const char* mi_det_employer_name(uint32_t employer) {
    return ln_text(employer == MI_POLICE ? "Police" : "Royal Navy");
}

const char* mi_det_rank_name(uint32_t employer, uint32_t rank) {
    return ln_text(employer < MI_EMPLOYERS && rank < MI_RANKS ? RANKS[rank].names[employer] : "None");
}

int mi_det_rank(int ship, uint32_t employer, const char** name) {
    const int32_t points =
        check_employer(employer) ? mi_find_employment(hwsh_ships[ship], employer)[MI_POINTS] : 0;
    int rank = 0;
    while (rank + 1 < MI_RANKS && points >= RANKS[rank + 1].points) ++rank;
    if (name) *name = mi_det_rank_name(employer, uint32_t(rank));
    return rank;
}

static void mi_det_new_rank(int ship, uint32_t employer, int old_rank) {
    const char* name;
    const int rank = mi_det_rank(ship, employer, &name);
    if (rank == old_rank) return;
    const bool promoted = rank > old_rank;
    char text[600];
    snprintf(text, sizeof text, "\n%s\n%s\n\n%s : %s",
             ln_text(promoted ? "Congratulations ! Your recent outstanding record has"
                              : "Your recent disgraceful record has earned your"),
             ln_text(promoted ? "earned your promotion." : "demotion."), ln_text("New Rank"), name);
    mg_add_message(ln_text(promoted ? "Promotion" : "Demotion"), mi_det_employer_name(employer), text);
}

// Records a failed contract. The first failure in a row costs nothing, and the second only brings a warning.
// The third costs the player the points of all three contracts, and each further failure the points of its
// own contract.
static void record_failure(const MIT_mission& mission, int32_t* record) {
    const int32_t failures = ++record[MI_FAILURES_IN_A_ROW];
    record[MI_POINTS_AT_STAKE] += mission.points;
    if (failures < 2) return;
    char text[400] = "";
    if (failures == 2) {
        ut_append_text(text, sizeof text, "%s\n%s", ln_text("You have failed your last two contracts."),
                       ln_text("Do not fail us again."));
    } else {
        record[MI_POINTS] = std::max(0, record[MI_POINTS] - record[MI_POINTS_AT_STAKE]);
        record[MI_POINTS_AT_STAKE] = 0;
        ut_append_text(text, sizeof text, ln_text("You have failed your last %d contracts."), failures);
        ut_append_text(text, sizeof text, "\n%s", ln_text("Your unreliability has been noted."));
    }
    mg_add_message(ln_text("Employment Record"), mission.sender, text);
}

void mi_update_employment(const MIT_mission& mission, MIT_outcome outcome) {
    constexpr int PLAYERS_SHIP = 0;  // slot in hwsh_ships
    if (!check_employer(mission.employer)) return;
    int32_t* record = mi_find_employment(hwsh_player(), mission.employer);
    const int old_rank = mi_det_rank(PLAYERS_SHIP, mission.employer);
    if (outcome == MI_FAILURE) record_failure(mission, record);
    if (outcome == MI_SUCCESS) {
        record[MI_POINTS] += mission.points;
        record[MI_FAILURES_IN_A_ROW] = record[MI_POINTS_AT_STAKE] = 0;
    }
    mi_det_new_rank(PLAYERS_SHIP, mission.employer, old_rank);
}
