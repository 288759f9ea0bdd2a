#include "screens/flight/radar.h"

#include <algorithm>
#include <cstdio>
#include <span>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "player/target.h"
#include "screens/readings.h"
#include "screens/screen_win.h"
#include "surface/ring/fractal_ring.h"
#include "ui/win_build.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

static constexpr uint32_t LEAST_RANGE = 2'000, GREATEST_RANGE = 10'000;  // of the radar, in world units
// Size of the window in pixels. The window is NARROW without the list of aggressors, and WIDE with this list.
static constexpr int NARROW = 250, WIDE = 445, HEIGHT = 142;
static constexpr int CONTROLS = 1;                  // pane with the slider and the list
static constexpr int RANGE_SLIDER = 10, LIST = 11;  // slots of the controls in this pane

uint32_t rd_radar_range = LEAST_RANGE;
WNT_row rd_aggressor_rows[HWSH_MAX_SHIPS];
int32_t rd_aggressor_count;

static bool has_scanners() {
    return hwsh_player().equipment[HWSH_SHORT_RANGE_SCANNERS] > 0;
}

// ---- the picture of the radar

namespace {
struct Dish {  // place and size of the radar's round picture, in pixels
    int x, y;  // middle of the radar on the screen
    int half_height;
};
}  // namespace

static void plot(const Dish& dish, const MTT_vector& position, uint32_t colour) {
    constexpr double COLUMNS = 100, ROWS = 50;  // pixels from the middle to the edge, where the range ends
    const double range = rd_radar_range;
    if (!(sc_det_range(position) < range)) return;
    const RNT_poly_object& player = *hwsh_player().object;
    // The object's position as the player's ship sees it: x to the right, y down, z ahead.
    MTT_vector seen = position - player.position;
    mt_unrotate_point(seen, player.x_angle, player.y_angle, player.z_angle);
    // What lies ahead of the ship is higher on the screen, because the radar is seen from above and behind.
    const int x = dish.x + int(seen.x * COLUMNS / range);
    // The two ends of the object's line, in pixels below the middle of the radar. `head` is the thick end.
    const int foot = -int(seen.z * ROWS / range), head = foot + int(seen.y * ROWS / range);
    if (abs(foot) >= dish.half_height || abs(head) >= dish.half_height) return;
    rndd_draw_vline(x, dish.y + std::min(foot, head), dish.y + std::max(foot, head), colour);
    // The thick end of the line is two rows high: the row `head`, and the next row in the direction of
    // `foot`.
    const int towards_foot = head > foot ? -1 : 1;
    for (const int row : {head, head + towards_foot}) rndd_draw_hline(x - 1, x + 1, dish.y + row, colour);
}

// Short-range scanners show which missiles fly towards the player's ship.
static uint32_t det_missile_colour(const HWMST_missile& missile) {
    constexpr uint32_t INCOMING = 0x00dfdf;
    const bool incoming = missile.target_object == hwsh_player().object && has_scanners();
    return incoming ? INCOMING : missile.object.colour;
}

void rd_draw_radar(int x, int y) {
    constexpr uint32_t DEBRIS = 0x989898, ASTEROID = 0x00df00, SHIP = 0xdf0000;  // colours
    UT_PERF("rd_draw_radar");
    UT_TRACE("Drawing Radar");
    const BMT_texture& picture = bm_textures[BM_RADAR_SLOT];
    rndd_draw_sprite(x - picture.width / 2, y - picture.height / 2, picture);
    constexpr int RIM = 6;  // pixels of the picture's rim, over which no object is drawn
    const Dish dish = {x, y, picture.height / 2 - RIM};

    // Asteroid fragments are in the pool in_polygons. (Missiles in this pool would be shown, too, but at
    // present the pool holds no missiles.)
    for (const RNT_poly_object& object : std::span(in_polygons, RN_MAX_POLYGONS))
        if (object.in_use && (object.type == RN_MISSILE || object.type == RN_RING_FRAGMENT))
            plot(dish, object.position, object.colour);
    for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (debris.type) plot(dish, debris.object.position, DEBRIS);
    for (const HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
        if (missile.object.in_use) plot(dish, missile.object.position, det_missile_colour(missile));
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids)
        if (!near.asteroid->destroyed) plot(dish, near.asteroid->position, ASTEROID);
    // The player's own ship is the point in the middle.
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) plot(dish, ship.object->position, SHIP);
    UT_TRACE("End of Drawing Radar");
}

static void rd_radar_win_da_cb(WNT_pane& pane, int x, int y) {
    rd_draw_radar(x + 5 + pane.width / 2, y + pane.height / 2);
}

// ---- aggressors

// A ship can keep the player as its `target` while it is busy with something else, such as docking, towing or
// mining.
static bool is_aggressor(const HWSHT_ship& ship) {
    if (!ship.object || ship.target != &hwsh_player() || ship.disabled) return false;
    const bool lent_to_player = ship.purpose == HWSH_POLICE_SQUADRON || ship.purpose == HWSH_NAVY_SQUADRON ||
                                ship.purpose == HWSH_SQUADRON_RESCUE;
    const bool busy = hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_SALVAGE_LAST) ||
                      hwsh_mode_within(ship.mode, HWSH_COLLECTING, HWSH_MINE_PROSPECTING);
    return !lent_to_player && !busy && sc_det_range(ship.object->position) < GREATEST_RANGE;
}

static int32_t det_selected_aggressor() {
    const int row = scwn_radar_win->panes[CONTROLS].components[LIST].selected;
    return row >= 0 && row < rd_aggressor_count ? rd_aggressor_rows[row].value : -1;
}

static void rd_select_aggressor(int, int) {
    const int32_t slot = det_selected_aggressor();
    if (slot >= 0 && hwsh_ships[slot].object) tg_choose_ship(slot);
}

void rd_clear_aggressors() {
    rd_aggressor_count = 0;
}

void rd_create_aggressor_list() {
    constexpr int CHARACTERS = 21, ROWS = 4;  // size of the list
    WNT_win& win = *scwn_radar_win;
    WNT_pane& pane = win.panes[CONTROLS];
    win.width = win.min_width = win.max_width = has_scanners() ? WIDE : NARROW;
    pane.kind = has_scanners() ? WN_COMPONENTS : WN_NO_PANE;
    const int32_t selected_ship = det_selected_aggressor();
    rd_clear_aggressors();
    if (!has_scanners()) return;

    int selected = 0;
    for (int slot = 1; slot < HWSH_MAX_SHIPS; ++slot) {
        const HWSHT_ship& ship = hwsh_ships[slot];
        if (!is_aggressor(ship)) continue;
        if (slot == selected_ship) selected = rd_aggressor_count;
        WNT_row& row = rd_aggressor_rows[rd_aggressor_count++];
        snprintf(row.text, sizeof row.text, "%-12.12s  %7.7s", ship.ship.name, ship.registration);
        row.value = slot;
    }
    wn_set_caption(wn_add_list(pane, LIST, 0, 20, CHARACTERS, std::min(rd_aggressor_count, ROWS),
                               rd_aggressor_rows, rd_aggressor_count, selected),
                   "AGGRESSOR SHIPS");
}

void rd_create_radar_win() {
    // Without the list of aggressors, the window stands in the middle of the lower edge. In a small picture
    // it moves left to leave room for the window WEAPON MANAGEMENT, but not over the window TARGET.
    constexpr int TARGET_END = 183;     // pixels from the left edge of the picture to the end of TARGET
    constexpr int WEAPONS_START = 280;  // pixels from the start of WEAPON MANAGEMENT to the right edge
    constexpr int GAP = 5;              // pixels between two windows
    const int beside_weapons = d3d_screen_width - (WIDE + GAP + WEAPONS_START);
    const int x = std::max(std::min(d3d_screen_width / 2 - NARROW / 2, beside_weapons), TARGET_END + GAP);
    WNT_win& win = *scwn_radar_win;
    wn_set_window(win, "RADAR", {x, d3d_screen_height - 160, WIDE, HEIGHT}, {WIDE, HEIGHT});
    win.rolled_up_x = 10, win.rolled_up_y = 80;
    constexpr WNT_draw NO_3D = nullptr;  // the radar is a flat picture
    wn_add_draw_area(win, 0, {0, 14, 248, 128}, WN_BARE, NO_3D, rd_radar_win_da_cb);
    WNT_pane& pane = wn_add_components(win, CONTROLS, {256, 14, 180, 120}, WN_BARE, rd_select_aggressor);
    wn_add_slider(pane, RANGE_SLIDER, "Range", 0, 94, 130, &rd_radar_range, LEAST_RANGE, GREATEST_RANGE, 100);
    rd_create_aggressor_list();  // if the ship has no scanners, makes the window narrow instead
}
