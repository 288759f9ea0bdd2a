// The lists of offers and accepted contracts, and the text that the CONTRACTS windows show.
#include "career/contracts/mission.h"

#include <algorithm>
#include <cstdio>

#include "base/memory.h"
#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "career/contracts/mission_local.h"
#include "player/command_results.h"
#include "player/messages.h"
#include "ui/language.h"
#include "ui/text_wrap.h"

MIT_mission *mi_system_missions, *miwn_user_missions;
int32_t mi_system_mission_count, miwn_user_mission_count, miwn_next_user_mission;

WNT_row miwn_mission_lines[MI_MAX_ACCEPTED];
int32_t miwn_selected_mission;
char miwn_mission_text[5'000];
void (*miwn_list_changed)();

// clang-format off
// One row for each type of contract, in the order of the enum. MIT_type says what the four functions do.
const MIT_type mi_types[MI_TYPES] = {
    {mi_create_destroy_ship,       mi_activate_destroy_ship,   mi_update_destroy_ship,    mi_expire_mission},
    {mimd_create_destroy_mship,    mi_activate_destroy_ship,   mimd_update_destroy_mship, mimd_expire_destroy_mship},
    {misp_create_system_purge,     misp_activate_system_purge, misp_update_squadron,      misp_expire_system_purge},
    {mi_create_rescue_mission,     mi_activate_rescue_mission, mi_update_rescue_mission,  mi_expire_mission},
    {mi_create_deliver_mission,    nullptr,                    nullptr,                   mi_expire_mission},
    {mi_create_reconnoitre_system, nullptr,                    nullptr,                   mi_expire_mission},
    {mi_create_reconnoitre_planet, nullptr,                    nullptr,                   mi_expire_mission},
};
// clang-format on

void mi_init() {
    mi_system_missions = in_malloc_array<MIT_mission>(MI_MAX_OFFERS, "System Missions");
    mi_mission_planets = in_malloc_array<PLT_planet>(SL_MAX_BODIES, "Mission Planets");
}

void miwn_init() {
    miwn_user_missions = in_malloc_array<MIT_mission>(MI_MAX_ACCEPTED, "User Missions");
}

static void set_accepted_count(int32_t count) {
    miwn_user_mission_count = count;
    miwn_next_user_mission = count % MI_MAX_ACCEPTED;
    miwn_create_mission_list();
}

void mi_clear() {
    mi_system_mission_count = 0;
    mi_last_second = 0;
    set_accepted_count(0);
}

static MIT_mission* find(std::span<MIT_mission> pool, int id) {
    const auto found = std::ranges::find(pool, id, &MIT_mission::id);
    return found == pool.end() ? nullptr : &*found;
}

MIT_mission* mi_find_system_mission(int id) {
    MIT_mission* offer = find(mi_offers(), id);
    if (!offer) UT_ERROR("Unable to find Mission %d ( from %d)", id, mi_system_mission_count);
    return offer;
}

MIT_mission* mi_find_user_mission(int id) {
    return find(mi_accepted(), id);
}

// ---- accepting and removing

int miwn_add_mission(int id) {
    MIT_mission* offer = mi_find_system_mission(id);
    if (!offer) return SC_SUCCESS;  // an error was logged; there is nothing to tell the player
    if (miwn_user_mission_count == MI_MAX_ACCEPTED) return SC_TOO_MANY_CONTRACTS;
    MIT_mission& mission = miwn_user_missions[miwn_user_mission_count] = *offer;
    *offer = mi_system_missions[--mi_system_mission_count];

    const std::tm now = mg_det_calendar();
    mission.accepted = {now.tm_sec, now.tm_min, now.tm_hour, now.tm_mday, now.tm_mon + 1, now.tm_year + 1900};
    mission.elapsed = 0;
    // The windows list the newest contract first. So all other contracts move down a row, and the selection
    // moves with them.
    if (miwn_user_mission_count > 0) ++miwn_selected_mission;
    set_accepted_count(miwn_user_mission_count + 1);
    return SC_SUCCESS;
}

void miwn_delete_mission(int id) {
    MIT_mission* gone = mi_find_user_mission(id);
    if (!gone) return;
    mi_release_mission_ships(id);  // a later contract may get the same id, and must not get these ships
    std::move(gone + 1, miwn_user_missions + miwn_user_mission_count, gone);
    set_accepted_count(miwn_user_mission_count - 1);
}

// ---- what the windows show

static std::string selected_terms;  // text of the selected contract, broken into lines

static const MIT_mission& find_selected_mission() {
    return miwn_user_missions[miwn_mission_lines[miwn_selected_mission].value];
}

std::string mi_wrap_terms(const MIT_mission& mission) {
    constexpr size_t COLUMNS = 56;  // characters that fit into a line of the windows
    return wn_wrap_long_lines(mission.text, COLUMNS);
}

// The terms of a contract never change, so they are broken into lines only here.
void miwn_create_mission_list() {
    for (int row = 0; row < miwn_user_mission_count; ++row) {
        WNT_row& line = miwn_mission_lines[row];
        line.value = miwn_user_mission_count - 1 - row;
        const MIT_mission& m = miwn_user_missions[line.value];
        snprintf(line.text, sizeof line.text, "%-27.27s  %2.2d:%2.2d", m.title, m.accepted.hour,
                 m.accepted.minute);
    }
    miwn_selected_mission = std::max(0, std::min(miwn_selected_mission, miwn_user_mission_count - 1));
    if (miwn_user_mission_count > 0) selected_terms = mi_wrap_terms(find_selected_mission());
    miwn_create_mission_text();
    if (miwn_list_changed) miwn_list_changed();
}

void mi_write_heading(const MIT_mission& mission, char* text, size_t size) {
    const auto& at = mission.accepted;
    snprintf(text, size, "\n\n%-30.30s     %2.2d/%2.2d/%4.4d %2.2d:%2.2d:%2.2d", mission.title, at.day,
             at.month, at.year, at.hour, at.minute, at.second);
}

void miwn_create_mission_text() {
    char* text = miwn_mission_text;
    constexpr size_t SIZE = sizeof miwn_mission_text;
    *text = 0;
    if (miwn_user_mission_count == 0) return;
    const MIT_mission& m = find_selected_mission();
    mi_write_heading(m, text, SIZE);
    // The duration and the elapsed time begin 35 characters from the left, below the date in the heading.
    ut_append_text(text, SIZE, "\n%35s%s   %d %s", "", ln_text("Duration"), mi_det_hours(m),
                   ln_text("Hours"));
    ut_append_text(text, SIZE, "\n%35s%s    %2.2u:%2.2u:%2.2u", "", ln_text("Elapsed"), m.elapsed / MI_HOUR,
                   m.elapsed / 60 % 60, m.elapsed % 60);
    ut_append_text(text, SIZE, "\n%s : %s\n\n%s", ln_text("From"), m.sender, selected_terms.c_str());
}
