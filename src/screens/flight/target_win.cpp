// target_win.cpp: the TARGET window: a small picture of the player's target, and below it a few lines of
// text.
#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "galaxy/star_names.h"
#include "player/target.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "render/render_station.h"
#include "render/ship_status.h"
#include "screens/flight/flight_local.h"
#include "screens/readings.h"
#include "screens/screen_win.h"
#include "screens/ship_view.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "starmap/body_view.h"
#include "surface/ring/fractal_ring.h"
#include "ui/help.h"
#include "ui/language.h"
#include "weapons/debris.h"

static constexpr int VIEW_HEIGHT = 100, VIEW_WIDTH = VIEW_HEIGHT * 5 / 4;  // of the picture, pixels

// ---- the view

static void tg_prepare_view_port(int x, int y) {
    wnut_set_d3d_clipped_view_port(x, y, VIEW_WIDTH);
    hl_set_view_light();
    d3d_clear_depth();
    d3d_set_render_state(D3D_AMBIENT, rn_packed_ambient());
}

static void tg_draw_target_ship() {
    HWSHT_ship& ship = hwsh_ships[tg_target_ship];
    const RNT_poly_object& o = *ship.object;
    // At this distance from the camera, the ship fills the picture.
    rnsh_render_comp_ship(ship.ship, {0, 0, ship.ship.size / WN_VIEW_TANGENT}, o.x_angle, o.y_angle,
                          o.z_angle, ship.acceleration, ship.speed);
}

// For a city or town, draws the body on which it stands.
static void tg_draw_target_planet(int x, int y, float radius) {
    // Height of the picture ÷ height of the body. This leaves room for the body's air.
    constexpr double ROOM = 1.15;
    PLT_planet& body = pl_planets[tg_target_planet];
    // The light stands to the right of the camera, about as far away as the body stands ahead of it.
    const MTT_vector light = {radius / WN_VIEW_TANGENT, 0, 0};
    if (gl_start_body_view(x, y, VIEW_WIDTH, light).port.width == 0) return;  // the picture isn't visible
    // A body with a ring is tilted, as on the maps: seen from its edge, the ring would only be a thin line.
    constexpr int32_t RING_TURN = 40'000, RING_TILT = 30'000;
    if (body.ring)
        gl_draw_body_alone(body, sl_suns->colour, ROOM, RING_TURN, RING_TILT);
    else
        gl_draw_body_alone(body, sl_suns->colour, ROOM, body.object->y_angle, body.object->z_angle);
}

static void tg_draw_target_asteroid(const FRRGT_asteroid& asteroid) {
    constexpr float ROOM = 1.3f;  // height of the picture ÷ height of the asteroid
    dc_draw_viewed_asteroid(asteroid, ROOM, asteroid.x_angle, asteroid.y_angle, asteroid.z_angle);
}

static void tg_draw_target_object(WNT_pane& pane, int x, int y) {
    UT_TRACE("Drawing Target object %d", tg_target_ship);
    TGT_place place;
    if (!tg_check_target(place)) return;
    const RNT_restore_states at_end;
    x += (pane.width - VIEW_WIDTH) / 2;
    tg_prepare_view_port(x, y);
    switch (tg_target_type) {
        case TG_SHIP: tg_draw_target_ship(); break;
        case TG_STATION: {
            constexpr int DETAIL = 1;  // the second finest detail level
            constexpr float SCALE = 1;
            rnst_render_station(hwst_stations[tg_target_station], {0, 0, place.radius / WN_VIEW_TANGENT},
                                DETAIL, SCALE, 0, 0, 0);
            break;
        }
        case TG_PLANET:
        case TG_CITY:
        case TG_TOWN: tg_draw_target_planet(x, y, pl_planets[tg_target_planet].radius); break;
        case TG_DEBRIS: {
            const RNT_poly_object& o = hwex_debris[tg_target_debris].object;
            dc_draw_viewed_debris(hwex_debris[tg_target_debris], o.x_angle, o.y_angle, o.z_angle);
            break;
        }
        case TG_ASTEROID: tg_draw_target_asteroid(*tg_find_target_asteroid()); break;
    }
    d3d_set_proj_transform();  // back to the projection of the whole screen
}

// ---- the text

namespace {
struct Lines {  // draws the lines of text below the picture of the target
    int x, y;   // start of the first line, which has the number 0
    int right;  // x at which the window ends
    uint32_t colour = op_window_options.text;

    int det_y(int line) const { return y + line * wn_char_height; }
    void draw_name(int line, const char* text) const {  // cuts off what doesn't fit
        rndd_draw_text(text, std::min(int(strlen(text)), (right - x) / wn_char_width), colour, x,
                       det_y(line));
    }
    void draw_reading(int line, const char* word, const char* value) const {
        scwn_draw_reading(word, value, colour, x, det_y(line), right);
    }
    void draw_speed(int line, float speed) const {
        draw_reading(line, "VELOCITY", sc_write_speed(speed).text);
    }
};
}  // namespace

static void tg_draw_target_ship_text(const Lines& lines, const char* range) {
    const HWSHT_ship& ship = hwsh_ships[tg_target_ship];
    rndd_draw_text(sc_write("%-8.8s", ship.ship.name).text, lines.colour, lines.x, lines.y);
    lines.draw_reading(0, "", sc_write("%-7.7s", ship.registration).text);  // in the column of the values
    lines.draw_reading(1, "RANGE", range);
    lines.draw_speed(2, ship.speed);
    constexpr int BAR_WIDTH = 60;  // pixels
    rnsh_draw_ship_status(ship, lines.colour, lines.x, lines.det_y(3), BAR_WIDTH);
}

static void tg_draw_target_planet_text(const Lines& lines, const char* range) {
    const PLT_planet& body = pl_planets[tg_target_planet];
    char name[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(sl_cur_star_id, body, name);
    lines.draw_name(1, name);
    if (tg_target_type == TG_PLANET) {
        lines.draw_reading(2, "RANGE", range);
        lines.draw_reading(3, "RADIUS", sc_write_whole(body.radius).text);
        return;
    }
    // `cities` holds first the cities of the planet or moon, and then its towns.
    lines.draw_name(
        2, body.cities[tg_target_type == TG_CITY ? tg_target_city : body.city_count + tg_target_town].name);
    lines.draw_reading(3, "RANGE", range);
}

static void tg_draw_target_debris_text(const Lines& lines, const char* range) {
    const HWEXT_debris& debris = hwex_debris[tg_target_debris];
    lines.draw_name(2, ln_text("Debris"));
    lines.draw_reading(3, "RANGE", range);
    lines.draw_speed(4, sc_det_debris_speed(debris));
    lines.draw_reading(5, "MASS", sc_write("%u %s", sc_det_debris_mass(debris), ln_text("Tons")).text);
    lines.draw_name(6, sc_det_contents_name(debris));
}

// The text about a ship fills all lines, from line 0 on. The shorter texts about other targets begin in line
// 1 or 2.
static void tg_draw_target_text(WNT_pane& pane, int x, int y) {
    TGT_place place;
    if (!tg_check_target(place)) return;
    const Lines lines = {x + 10, y + VIEW_HEIGHT + 3, x + pane.width - 2};
    const SCT_text range = sc_write_whole(sc_det_range(place.position));
    switch (tg_target_type) {
        case TG_SHIP: return tg_draw_target_ship_text(lines, range.text);
        case TG_STATION: return lines.draw_reading(2, "RANGE", range.text);
        case TG_PLANET:
        case TG_CITY:
        case TG_TOWN: return tg_draw_target_planet_text(lines, range.text);
        case TG_DEBRIS: return tg_draw_target_debris_text(lines, range.text);
        case TG_ASTEROID:
            lines.draw_name(2, ln_text("Asteroid"));
            return lines.draw_reading(3, "RANGE", range.text);
    }
}

void scwn_create_target_win() {
    WNT_win& win = *scwn_target_win;
    wn_set_window(win, "TARGET", {28, d3d_screen_height - 211, 155, 200}, {155, 200});
    win.hidden = 1;
    win.rolled_up_x = 10, win.rolled_up_y = 40;
    wn_add_draw_area(win, 0, {0, 14, 153, 186}, WN_BARE, tg_draw_target_object, tg_draw_target_text);
}
