// console.cpp: the window COMMAND CONSOLE of the tactical screen: a box for each ship of the player's
// squadron, and buttons with commands for the selected ships.
#include <algorithm>
#include <span>

#include "base/options.h"
#include "base/utility.h"
#include "player/command_results.h"
#include "player/target.h"
#include "render/ship_status.h"
#include "screens/flight/flight_local.h"
#include "screens/readings.h"
#include "screens/screen_win.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ships/roles/hw_ship_wreckage.h"
#include "ui/language.h"
#include "ui/win_build.h"

enum {  // slots of the controls in the pane
    SELECT_ALL = 20,
    DESELECT_ALL = 21,
    INVERT_SELECT = 22,
    ATTACK = 48,
    RENDEZVOUS = 49,
    REPAIR = 50,
    SALVAGE = 51,
    FIRST_SHIP = 60,  // the first ship's box. The boxes of the other ships have the slots 61, 62…
};

using Entry = HWSHSQLT_squadron_ship;

// If the window hasn't room for all ships, leaves out the last ones.
static std::span<Entry> squadron() {
    return {hwshsql_squadron_ships, size_t(std::min(hwshsql_squadron_count, WN_MAX_COMPONENTS - FIRST_SHIP))};
}

// ---- states of the squadron's ships

namespace {
struct State {                      // what a squadron ship is doing, as the player sees it
    uint8_t first_mode, last_mode;  // modes of the ship that mean this state
    unsigned code;                  // number of the state in the diagnostics log
    const char* text;
    bool takes_commands;
};
}  // namespace
// Number in the diagnostics log for a ship that is destroyed or has left the squadron.
static constexpr unsigned LOST_CODE = 32;
// clang-format off
static constexpr State STATES[] = {  // a ship is in the first state whose range holds its mode
    {HWSH_ATTACKING,        HWSH_FIGHTING_BACK,     1, "ATTACK",  true},
    {HWSH_DOCKING,          HWSH_DOCK_ENTERING,     2, "DOCKING", false},
    {HWSH_DOCKED,           HWSH_DOCKED,            3, "DOCKED",  false},
    {HWSH_DOCK_WAITING,     HWSH_DOCK_WAITING,      3, "DOCKED",  false},
    {HWSH_LANDING,          HWSH_LAND_SETTLING,     4, "LANDING", false},
    {HWSH_CITY_FLYING_TO,   HWSH_CITY_ON_PAD,       4, "LANDING", false},
    {HWSH_LANDED,           HWSH_LANDED_AT_CITY,    5, "LANDED",  false},
    {HWSH_TUMBLING_PITCH,   HWSH_TOWED,            33, "DISABLE", false},
    {HWSH_SPARE_WRECK_MODE, HWSH_SPARE_WRECK_MODE, 33, "DISABLE", false},
    {HWSH_SALVAGING,        HWSH_SALVAGE_LAST,      6, "SALVAGE", true},
    {HWSH_BY_HAND,          HWSH_ENDED,             0, "OK",      true},  // 0 to 255: all other modes
};
// clang-format on

// Returns what the ship is doing, or null if it has left the squadron or is destroyed. Marks a ship that no
// longer exists as having left.
static const State* tccmwn_det_ship_state(Entry& entry) {
    if (entry.status != HWSHSQL_SERVING) return nullptr;
    const HWSHT_ship& ship = hwsh_ships[entry.ship_index];
    if (!ship.object) entry.status = HWSHSQL_LEFT;
    if (!ship.object || ship.mode == HWSH_DESTROYED) return nullptr;
    return std::ranges::find_if(STATES, [&](const State& state) {
        return hwsh_mode_within(ship.mode, state.first_mode, state.last_mode);
    });
}

static void select(Entry& entry, bool wanted) {
    const State* state = tccmwn_det_ship_state(entry);
    entry.selected = wanted && state && state->takes_commands;
}

// ---- commands

static HWSHT_ship* find_target_ship() {
    return tg_target_type == TG_SHIP && hwsh_ships[tg_target_ship].object ? &hwsh_ships[tg_target_ship]
                                                                          : nullptr;
}

// Returns SC_SUCCESS, or the reason why the ship can't obey. Buttons that only select ships do nothing here
// and return SC_SUCCESS.
static int give_command(int button, HWSHT_ship& ship) {
    HWSHT_ship* target = find_target_ship();
    if (button == SALVAGE && target) return hwshsql_order_salvage(ship, *target);
    // A target that is too far away counts as not found.
    if (button == ATTACK && target && !hwshsql_order_attack(ship, *target)) return SC_NO_SUCH_SHIP;
    if (button == RENDEZVOUS) hwshsql_order_form_up(ship);
    if (button == REPAIR && !hwshsql_order_dock(ship))
        return ship.near_station == -1 ? SC_STATION_OUT_OF_RANGE : SC_TOO_CLOSE_TO_STATION;
    return SC_SUCCESS;
}

// `box` is the control that shows the ship.
static bool is_selected_after(int clicked, const Entry& entry, int box) {
    if (clicked == SELECT_ALL) return true;
    if (clicked == DESELECT_ALL) return false;
    const bool changes = clicked == box || clicked == INVERT_SELECT;
    return changes ? !entry.selected : bool(entry.selected);
}

static bool is_order(int button) {
    return button >= ATTACK && button <= SALVAGE;
}

static void tccmwn_win_cb(int, int component) {
    int box = FIRST_SHIP;
    // The reason why no ship obeys; at first, that none is selected. Buttons that only select give no reason.
    int refusal = is_order(component) ? SC_NO_SHIP_SELECTED : SC_SUCCESS;
    bool obeyed = false;
    for (Entry& entry : squadron()) {
        select(entry, is_selected_after(component, entry, box++));
        if (!entry.selected) continue;
        const int result = give_command(component, hwsh_ships[entry.ship_index]);
        if (result == SC_SUCCESS)
            obeyed = true;
        else
            refusal = result;
    }
    scwn_show_result(obeyed ? int(SC_SUCCESS) : refusal);
}

// ---- the window

// `item` is the ship's index in hwshsql_squadron_ships.
static void tccmwn_draw_ship_cb(int x, int y, int width, int height, int item) {
    Entry& entry = hwshsql_squadron_ships[item];
    const State* state = tccmwn_det_ship_state(entry);
    UT_TRACE("Drawing Squadron Ship %x State %x", unsigned(item), state ? state->code : LOST_CODE);
    const uint32_t colour = entry.selected ? SCWN_SELECTED_COLOUR : SCWN_SQUADRON_COLOUR;
    rndd_draw_clipped_box(x, y, width, height, colour);
    const int left = x + 3, right = x + width - 2;
    const auto line = [y](int number) { return y + 3 + number * wn_char_height; };
    // The box also shows DESTROYED if the ship has left the squadron.
    if (!state) return rndd_draw_text(ln_text("DESTROYED"), colour, left, line(0));

    const HWSHT_ship& ship = hwsh_ships[entry.ship_index];
    rndd_draw_text(sc_write("%-7.7s:%.7s", ship.registration, ln_text(state->text)).text, colour, left,
                   line(0));
    const SCT_text range = sc_write_whole(sc_det_range(ship.object->position));
    const SCT_text speed = sc_write_speed(ship.speed);
    scwn_draw_reading("RANGE", range.text, colour, left, line(1), right);
    scwn_draw_reading("VELOCITY", speed.text, colour, left, line(2), right);
    constexpr int BAR_WIDTH = 40;                                   // pixels
    rnsh_draw_ship_status(ship, colour, left, line(3), BAR_WIDTH);  // four bars: shields, engines and so on
}

void tccmwn_update_win() {
    constexpr int COLUMNS = 4, WIDTH = 111, HEIGHT = 8 * wn_char_height, GAP = 4;  // one box for each ship
    constexpr int LEFT = 474, RIGHT = 578;  // x of the two columns of buttons
    constexpr int BUTTON = 100;             // width of a button
    WNT_pane& pane = scwn_cmd_win->panes[0];
    wn_clear_components(pane);
    int i = 0;
    for (Entry& entry : squadron()) {
        select(entry, entry.selected);  // deselects the ship if it takes no commands now
        // Two boxes stand in each column. After eight boxes, in four columns, the next boxes stand below
        // them, again in four columns.
        const int column = i / 2 % COLUMNS, row = i % 2 + i / (2 * COLUMNS) * 2;
        wn_add_drawn_row(pane, FIRST_SHIP + i,
                         {10 + (WIDTH + GAP) * column, 5 + (HEIGHT + GAP) * row, WIDTH, HEIGHT}, i,
                         tccmwn_draw_ship_cb);
        ++i;
    }
    wn_add_button(pane, SELECT_ALL, "SELECT ALL", LEFT, 7, BUTTON);
    wn_add_button(pane, DESELECT_ALL, "DESELECT ALL", LEFT, 27, BUTTON);
    wn_add_button(pane, INVERT_SELECT, "INVERT SELECT", LEFT, 47, BUTTON);
    wn_add_button(pane, RENDEZVOUS, "RENDEZVOUS", RIGHT, 7, BUTTON);
    wn_add_button(pane, REPAIR, "REPAIR", RIGHT, 27, BUTTON);
    const HWSHT_ship* target = find_target_ship();
    if (!target) return;
    if (hwsh_is_pirate(target->purpose) || hwsh_is_alien(target->purpose))
        wn_add_button(pane, ATTACK, "ATTACK", RIGHT, 47, BUTTON);
    else if (hwsh_mode_within(target->mode, HWSH_TUMBLING_PITCH, HWSH_DRIFTING))  // a wreck without a tug
        wn_add_button(pane, SALVAGE, "SALVAGE", RIGHT, 47, BUTTON);
}

void scwn_create_cmd_win() {
    WNT_win& win = *scwn_cmd_win;
    wn_set_window(win, "COMMAND CONSOLE", {200, 20, 710, 250});
    win.hidden = 1;
    win.rolled_up_x = 10, win.rolled_up_y = 100;
    wn_add_components(win, 0, {6, 24, 684, 208}, WN_BARE, tccmwn_win_cb);
}
