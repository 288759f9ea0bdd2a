#include "base/options.h"
#include "base/utility.h"
#include "render/render.h"
#include "render/ship_status.h"
#include "screens/readings.h"
#include "screens/scanner/scanner_lists.h"
#include "screens/scanner/scanner_local.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_names.h"
#include "ui/language.h"
#include "weapons/debris.h"

DCT_ship_view lr_view_state;
static int32_t gear_angle;     // how far the landing gear of the selected ship is extended
static DCT_ship_view turning;  // angles of debris and asteroids: they always turn, and have no controls

void lr_reset_views() {
    if (lr_scanner_type == LR_SPACECRAFT) lr_view_state = {};
    turning = {};
    gear_angle = 0;
}

static constexpr int TEXT_X = 10, TEXT_Y = 328;  // where the text begins in the pane, pixels
static void draw_line(int x, int y, int line, const SCT_text& text) {
    rndd_draw_text(text.text, op_window_options.text, x + TEXT_X, y + TEXT_Y + line * wn_char_height);
}

static void draw_backdrop(const WNT_pane& pane, int x, int y) {
    const RNT_restore_states at_end;
    dcwp_draw_background(pane, x, y);
    d3d_set_proj_transform();  // back to the projection of the whole screen
}

void lr_ship_win_da_cb(WNT_pane& pane, int x, int y) {
    UT_TRACE("Start drawing Ship %d", lr_selected);
    if (lr_selected < 0 || !hwsh_ships[lr_selected].object) return draw_backdrop(pane, x, y);
    HWSHT_ship& ship = hwsh_ships[lr_selected];
    dc_draw_ship_view(pane, x, y, ship.ship, lr_view_state, gear_angle);

    draw_line(x, y, 1, sc_write("%-14s: %7.7s", ln_text("REGISTRATION"), ship.registration));
    draw_line(x, y, 2, sc_write("%-14s: %s", ln_text("MODE"), hwsh_det_mode_name(ship.mode)));
    draw_line(x, y, 3,
              sc_write("%-14s: %s", ln_text("CRIME STATUS"), hwshcr_det_status_name(ship.crime_status)));
    if (const uint32_t reward = hwshcr_det_reward(ship))
        draw_line(x, y, 4, sc_write("%-14s: £%u", ln_text("REWARD"), reward));
    // To the right of these lines, four bars show the condition of the shields, the engines and so on.
    constexpr int BARS_X = 240, BAR_WIDTH = 60;  // pixels
    rnsh_draw_ship_status(ship, op_window_options.text, x + TEXT_X + BARS_X, y + TEXT_Y + wn_char_height,
                          BAR_WIDTH);
    // Below an empty line, the crimes that the ship has committed, and how often.
    int line = 6;
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES)
        if (const uint32_t count = ship.*crime.count)
            draw_line(x, y, line++, sc_write("%-25s x %u", ln_text(crime.scanned), count));
}

void lr_debris_win_da_cb(WNT_pane& pane, int x, int y) {
    UT_TRACE("Start drawing Debris %d", lr_selected);
    dc_turn_view(turning);
    if (lr_selected < 0 || !hwex_debris[lr_selected].type) return draw_backdrop(pane, x, y);
    const HWEXT_debris& debris = hwex_debris[lr_selected];
    const RNT_restore_states at_end;
    dcwp_draw_background(pane, x, y);
    dc_draw_viewed_debris(debris, turning.x_angle, turning.y_angle, turning.z_angle);
    d3d_set_proj_transform();

    const auto draw_reading = [=](int line, const char* word, const char* value) {
        draw_line(x, y, line, sc_write("%-16.16s  : %s", ln_text(word), value));
    };
    draw_reading(1, "RANGE", sc_write_whole(sc_det_range(debris.object.position)).text);
    draw_reading(2, "VELOCITY", sc_write_speed(sc_det_debris_speed(debris)).text);
    draw_reading(3, "MASS", sc_write("%u %s", sc_det_debris_mass(debris), ln_text("Tons")).text);
    draw_reading(4, "CONTENTS", sc_det_contents_name(debris));
}

void lr_asteroid_win_da_cb(WNT_pane& pane, int x, int y) {
    UT_TRACE("Start drawing Asteroid %d", lr_selected);
    const FRRGT_asteroid* asteroid = frrg_find_asteroid(lr_selected_asteroid);
    // -1: the asteroid is out of range.
    const int scan_index = asteroid ? frrg_find_scan_asteroid(*asteroid) : -1;
    if (scan_index < 0) return draw_backdrop(pane, x, y);
    dc_turn_view(turning);
    const RNT_restore_states at_end;
    dcwp_draw_background(pane, x, y);
    constexpr float ROOM = 1.5f;  // height of the picture ÷ height of the asteroid
    dc_draw_viewed_asteroid(*asteroid, ROOM, turning.x_angle, turning.y_angle, turning.z_angle);
    d3d_set_proj_transform();

    const int range = int(frrg_scan_asteroids[size_t(scan_index)].distance);
    draw_line(x, y, 1, sc_write("%-24.24s  : %d", ln_text("RANGE"), range));
    int line = 3;  // below an empty line
    for (const auto& [index, commodity] : lr_materials)
        draw_line(x, y, line++,
                  sc_write("%-24.24s  : %-d%%", ec_find_good_name(EC_COMMODITIES, commodity),
                           asteroid->composition[index]));
}
