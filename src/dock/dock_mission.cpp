// The windows of the Police and the Royal Navy: the contracts that they offer where the player is docked, and
// the player's fines.
#include <algorithm>
#include <cinttypes>
#include <cstdio>

#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "dock/dock_local.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "screens/mission_win.h"
#include "ships/hw_ship_crime.h"
#include "ui/language.h"

enum { ACCEPT_MISSION = 12, RECORD_HEADING = 20, FIRST_CRIME = 30, PAY_FINES = 40 };  // controls of pane 0
constexpr int ROWS = 20;  // rows that the list of contracts shows at a time

namespace {
static struct Office {  // the window of an employer
    WNT_win*& win;
    uint32_t employer;
    WNT_row lines[MI_MAX_OFFERS] = {};  // `value` of a row: the id of its offer
    int count = 0, selected = 0;
    char text[5'000] = "";  // text of the selected offer
} police = {dc_pol_miss_win, MI_POLICE}, navy = {dc_navy_miss_win, MI_NAVY};
}  // namespace

static int64_t dcmi_fines_total;  // pounds

static void refuse(int result) {
    dc_show_error(scwn_error_texts[result]);
}

// ---- offers

static void dcmi_create_mission_text(Office& office) {
    char* text = office.text;
    constexpr size_t SIZE = sizeof office.text;
    *text = 0;
    if (office.count == 0) return;
    const MIT_mission* offer = mi_find_system_mission(office.lines[office.selected].value);
    if (!offer) return ut_append_text(text, SIZE, "\n%s", ln_text("UNABLE TO FIND THE REQUIRED CONTRACT"));
    mi_write_heading(*offer, text, SIZE);
    ut_append_text(text, SIZE, "\n%s : %s\n\n%s", ln_text("From"), offer->sender,
                   mi_wrap_terms(*offer).c_str());
}

// An offer without a planet (-1) comes from the whole system.
static bool is_offered_here(const MIT_mission& offer) {
    return offer.origin_star == sl_cur_star_id &&
           (offer.origin_planet == dc_docked_planet || offer.origin_planet == -1);
}

static void dcmi_create_mission_list(Office& office) {
    // Contracts for higher ranks aren't listed. At present there are none.
    constexpr uint32_t HIGHEST_RANK = 3;
    office.count = 0;
    for (const MIT_mission& offer : mi_offers()) {
        if (offer.employer != office.employer || offer.required_rank > HIGHEST_RANK ||
            !is_offered_here(offer))
            continue;
        WNT_row& line = office.lines[office.count++];
        ut_copy_text(line.text, sizeof line.text, offer.title);
        line.value = offer.id;
    }
    office.selected = std::max(0, std::min(office.selected, office.count - 1));
    miwn_fill_list(*office.win, office.count, ROWS, office.selected);
    dcmi_create_mission_text(office);
}

static void dcmi_refresh_mission_lists() {
    for (Office* office : {&police, &navy}) dcmi_create_mission_list(*office);
}

static void dcmi_accept_mission(Office& office) {
    const MIT_mission* offer =
        office.count ? mi_find_system_mission(office.lines[office.selected].value) : nullptr;
    if (!offer) return;
    constexpr int PLAYER_SLOT = 0;
    if (mi_det_rank(PLAYER_SLOT, offer->employer) < int(offer->required_rank) && !op_user_options.any_rank)
        return refuse(SC_RANK_TOO_LOW);
    if (const int result = miwn_add_mission(offer->id); result != SC_SUCCESS) refuse(result);
    dcmi_refresh_mission_lists();
}

static void use_offers(Office& office, int component) {
    if (component == ACCEPT_MISSION) dcmi_accept_mission(office);
    if (component != MIWN_LIST || office.count == 0) return;
    office.selected = office.win->panes[0].components[MIWN_LIST].selected;
    dcmi_create_mission_text(office);
}

// ---- the criminal record

static void dcmi_create_criminal_record() {
    constexpr int LEFT = 8, TOP = 300;  // position of the first line in the pane, in pixels
    constexpr int INDENT = 28;          // characters before the total, so that it stands below the fines
    WNT_pane& pane = dc_pol_miss_win->panes[0];
    // Remove the controls of the old list, from the heading to the button.
    for (int i = RECORD_HEADING; i <= PAY_FINES; ++i) pane.components[i].kind = WN_FREE;
    int row = 0;
    char line[WN_CAPTION + 1];
    const auto add_line = [&] {
        wn_add_label(pane, FIRST_CRIME + row, line, LEFT, TOP + row * wn_char_height);
        ++row;
    };
    dcmi_fines_total = 0;
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) {
        const uint32_t count = hwsh_player().*crime.count;
        if (!count) continue;
        const int64_t fine = int64_t(count) * crime.fine;
        dcmi_fines_total += fine;
        // For example "Common Assault        x 2   £1000".
        snprintf(line, sizeof line, "%-21s x %-3u £%" PRId64, ln_text(crime.name), count, fine);
        add_line();
    }
    if (row == 0) return;
    snprintf(line, sizeof line, "%*s---------", INDENT, "");
    add_line();
    snprintf(line, sizeof line, "%*s£%" PRId64, INDENT, "", dcmi_fines_total);
    add_line();
    wn_add_label(pane, RECORD_HEADING, "CRIMINAL RECORD", LEFT, TOP - wn_char_height);
    wn_add_push_button(pane, PAY_FINES, "PAY FINES", 10, TOP + 10 + row * wn_char_height, 100);
}

static void pay_fines() {
    HWSHT_ship& player = hwsh_player();
    if (player.cash < dcmi_fines_total) return refuse(SC_CANNOT_AFFORD_FINES);
    hwsh_pay(player, -dcmi_fines_total);
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) player.*crime.count = 0;
    hwshcr_det_crime_status(player);
    dcmi_create_criminal_record();
    dc_update_cash_text();
}

// ---- the windows

static void dcmi_police_win_cb(int, int component) {
    constexpr uint32_t PETTY = 1;  // highest crime_status with which the Police still give contracts
    if (component == PAY_FINES)
        pay_fines();
    else if (component == ACCEPT_MISSION && hwsh_player().crime_status > PETTY)
        refuse(SC_CRIMINAL_RECORD);
    else
        use_offers(police, component);
}

static void dcmi_navy_win_cb(int, int component) {
    use_offers(navy, component);
}

static void dcmi_create_mission_win(Office& office, const char* caption, WNT_callback callback) {
    WNT_pane& pane = miwn_create_list_win(*office.win, caption, office.lines, office.text, callback);
    wn_add_push_button(pane, ACCEPT_MISSION, "ACCEPT MISSION", 10, ROWS * wn_char_height + 30, 120);
}

void dcmi_init_mission_wins() {
    dcmi_create_mission_win(police, "POLICE CONTRACT", dcmi_police_win_cb);
    dcmi_create_mission_win(navy, "ROYAL NAVY CONTRACT", dcmi_navy_win_cb);
}

void dcmi_reset_mission_lists() {
    for (Office* office : {&police, &navy})
        office->selected = office->win->panes[0].components[MIWN_LIST].scroll = 0;
    dcmi_refresh_mission_lists();
    dcmi_create_criminal_record();
}
