#include "scenes/pilot.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "base/clock.h"
#include "base/options.h"
#include "device/input/pointer.h"
#include "device/picture/init_screen.h"
#include "dock/dock.h"
#include "frame/main_loop.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "options/options_win.h"
#include "options/saves/save.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "screens/screen_win.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_land_city.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "ui/win_local.h"

std::function<void()> pilot_frame = main_step;

static Hand hand{[] { pilot_frame(); }};
static Hand quick_hand{[] {}};  // its actions run no frame, but take effect in the next frame

static HWSHT_ship& player() {
    return hwsh_player();
}
static const MTT_vector& here() {
    return player().object->position;
}
static bool is_by_hand() {
    return player().mode == HWSH_BY_HAND;
}

void pilot_expect(bool holds, const std::string& what) {
    if (holds) return;
    char state[200];
    snprintf(state, sizeof state, " (frame %u, screen %u, mode %d, speed %g, damage %u of %u, cash %d)\n",
             main_frame_count, sc_screen_mode, player().mode, player().speed, player().damage_total,
             player().damage_limit, player().cash);
    throw Pilot_stuck{what + state + scene_list_error(*scwn_error_win) + scene_list_error(*dc_error_win)};
}

// ---- keys and mouse

void pilot_hold(SDL_Scancode key, bool down) {
    static bool held[SDL_NUM_SCANCODES];
    if (std::exchange(held[key], down) == down) return;
    SDL_Event e{};
    e.type = down ? SDL_KEYDOWN : SDL_KEYUP;
    e.key.keysym.scancode = key;
    SDL_PushEvent(&e);
}

void pilot_point_at(int x, int y) {
    quick_hand.x = ct_cursor_x;  // where the pointer really is: the game itself can move it, too
    quick_hand.y = ct_cursor_y;
    quick_hand.move(x, y);
}

void pilot_click_at(int x, int y) {
    pilot_point_at(x, y);
    pilot_frame();
    hand.button(true);
    hand.button(false);
}

void pilot_wait(int frames) {
    for (int i = 0; i < frames; ++i) pilot_frame();
}

void pilot_press(SDL_Scancode key) {
    hand.key(key);
    pilot_wait(4);
}

void pilot_let_go() {
    for (const SDL_Scancode key :
         {SDL_SCANCODE_Q, SDL_SCANCODE_E, SDL_SCANCODE_LEFTBRACKET, SDL_SCANCODE_EQUALS, SDL_SCANCODE_MINUS})
        pilot_hold(key, false);
    pilot_fire(false);
    pilot_point_at(in_centre_x, in_centre_y);
}

// Finds the point of a scroll bar where a click scrolls to this position, or as near to it as possible. Sets
// x and y to this point.
static void find_point_on_bar(const WNT_scroll_bar& bar, int wanted_position, int& x, int& y) {
    const WNT_area& area = bar.area;
    constexpr int ARROW = WN_SPRITE_SIZE;  // width and height of the arrow at each end of the bar

    // The point starts behind the arrow at the upper or left end.
    x = area.x + ARROW / 2 + (bar.horizontal ? ARROW / 2 : 0);
    y = area.y + ARROW / 2 + (bar.horizontal ? 0 : ARROW / 2);
    int& along = bar.horizontal ? x : y;
    const int end = (bar.horizontal ? area.x + area.width : area.y + area.height) - ARROW - 1;
    while (along < end && wn_det_dragged_position(bar, x, y) < wanted_position) ++along;
}

// `visible` is the part of the screen in which scrolled content can be seen. If the point (x, y) lies
// outside, sets x and y to the point of the scroll bar where a click brings the old point into sight, and
// returns true. Otherwise, or if there is no scroll bar, returns false.
static bool aim_at_bar(const WNT_scroll_bar& bar, const WNT_area& visible, int& x, int& y) {
    // Along the scroll bar: the point's position within the visible area, and the length of this area
    const int position = bar.horizontal ? x - visible.x : y - visible.y,
              length = bar.horizontal ? visible.width : visible.height;
    const bool has_bar = bar.area.width;
    if (!has_bar || (position >= 0 && position < length)) return false;
    find_point_on_bar(bar, bar.position + position - length / 2, x, y);
    return true;
}

// Like aim_at_bar, for all scroll bars of the pane and the window.
static bool aim_at_needed_bar(const WNT_win& win, const WNT_pane& pane, int& x, int& y) {
    const WNT_area visible_in_pane = wn_pane_area(win, pane), visible_in_window = wn_inside_area(win);
    const bool needs_pane_bar = aim_at_bar(wn_pane_bar(win, pane, WN_VERTICAL), visible_in_pane, x, y) ||
                                aim_at_bar(wn_pane_bar(win, pane, WN_HORIZONTAL), visible_in_pane, x, y);
    // If the pane's scroll bar is out of sight itself, a scroll bar of the window must be clicked first.
    const bool needs_window_bar = aim_at_bar(wn_window_bar(win, WN_VERTICAL), visible_in_window, x, y) ||
                                  aim_at_bar(wn_window_bar(win, WN_HORIZONTAL), visible_in_window, x, y);
    return needs_pane_bar || needs_window_bar;
}

WNT_area pilot_reach(WNT_win& win, int pane, int component) {
    constexpr int MOST_CLICKS = 6;
    const WNT_pane& p = win.panes[pane];
    const WNT_component& control = p.components[component];
    for (int clicks = 0;; ++clicks) {
        pilot_expect(!win.hidden && !win.rolled_up && wn_takes_mouse(control) && clicks < MOST_CLICKS,
                     "reach control " + std::to_string(component) + " of " + win.name);
        const WNT_area area = wn_component_on_screen(win, p, control);
        int x = area.x + area.width / 2, y = area.y + area.height / 2;
        if (!aim_at_needed_bar(win, p, x, y)) return area;
        pilot_click_at(x, y);  // on the scroll bar
    }
}

void pilot_click(WNT_win& win, int pane, int component) {
    const WNT_area area = pilot_reach(win, pane, component);
    pilot_click_at(area.x + area.width / 2, area.y + area.height / 2);
}

void pilot_close(WNT_win& win) {
    const WNT_area cross = wn_close_button_area(win);
    pilot_click_at(cross.x + cross.width / 2, cross.y + cross.height / 2);
    pilot_expect(win.hidden, std::string("close ") + win.name);
}

void pilot_choose_row(WNT_win& win, int pane, int component, int row) {
    const WNT_area area = pilot_reach(win, pane, component);
    const WNT_component& list = win.panes[pane].components[component];
    const int x = area.x + area.width / 2;  // the middle, because the sides of the list may be out of sight
    constexpr int BELOW_TOP = 5;            // pixels from the upper edge of a row to where the mouse points
    pilot_point_at(x, area.y + BELOW_TOP);
    pilot_until("scroll to a row", 200, [&] {
        const int notches = (row < list.scroll) - (row >= list.scroll + list.rows_shown);  // 1, 0 or -1
        if (notches) quick_hand.wheel(notches);
        return !notches;
    });
    pilot_click_at(x, area.y + (row - list.scroll) * wn_char_height + BELOW_TOP);
    pilot_expect(list.selected == row, std::string("choose a row of ") + win.name);
}

void pilot_until(const std::string& what, int most_frames, const std::function<bool()>& done) {
    for (int frame = 0; !done(); ++frame) {
        pilot_expect(frame < most_frames, what);
        const bool alive = player().mode != HWSH_DESTROYED;
        pilot_frame();
        pilot_expect(!alive || player().mode != HWSH_DESTROYED || done(), "live to " + what);
    }
}

// ---- the controls

// Returns a direction of the world as seen from the ship: x to the right, y down, z ahead.
static MTT_vector to_ship_frame(MTT_vector direction) {
    const RNT_poly_object& o = *player().object;
    mt_unrotate_point(direction, o.x_angle, o.y_angle, o.z_angle);
    return direction;
}

static double det_angle(double aside, double ahead) {  // thousandths of a degree
    return std::round(atan2(aside, ahead) * 180'000 / M_PI);
}

// Returns how many pixels from the middle of the screen the mouse must be, so that the ship turns by this
// angle (thousandths of a degree) in a frame. A pixel turns the ship by 5 times the mouse's sensitivity. The
// mouse has no effect in a dead zone around the middle of the screen, so the size of this zone is added.
static int det_mouse_offset(double turn) {
    const double fastest = player().ship.turn_rate;
    const int pixels = int(std::clamp(turn, -fastest, fastest) / (op_input_options.mouse_sensitivity * 5));
    const int sign = (pixels > 0) - (pixels < 0);
    return pixels + sign * op_input_options.mouse_dead_zone;
}

// Returns whether the player must hold a turn key in the next frame, to turn the ship by `left` (thousandths
// of a degree). Returns false if the ship would then turn too far, because it keeps turning for some frames
// after the key is released.
static bool needs_turn_key(double left) {
    // While the key is held, the ship turns faster from frame to frame. After that, its turn slows down three
    // times as fast.
    const double growth = player().ship.turn_rate / 10.0, deceleration = 3 * growth;
    const double next_speed = abs(ct_key_turn) + growth;
    // How far the ship would still turn if it slowed down evenly. It slows down in steps, once a frame, and
    // so turns further: about half a frame's turn is added below.
    const double braking_distance = next_speed * next_speed / (2 * deceleration);
    return fabs(left) > 0.6 * next_speed + braking_distance;
}

double pilot_steer(const MTT_vector& point, const MTT_vector* belly) {
    // How far the nose must turn to the left and up, in thousandths of a degree
    const MTT_vector to_point = to_ship_frame(hwmv_det_direction(here(), point));
    const double left = det_angle(-to_point.x, to_point.z),
                 up = det_angle(-to_point.y, hypot(to_point.x, to_point.z));

    const bool holds_key = needs_turn_key(left);
    pilot_hold(SDL_SCANCODE_Q, holds_key && left > 0);
    pilot_hold(SDL_SCANCODE_E, holds_key && left < 0);

    // The mouse pitches and rolls the ship. In each frame, the ship rolls by a quarter of the angle that is
    // missing until its underside points to `belly`.
    double roll = 0;
    if (belly) roll = det_angle(-to_ship_frame(*belly).x, to_ship_frame(*belly).y) / 4;
    pilot_point_at(in_centre_x + det_mouse_offset(roll), in_centre_y + det_mouse_offset(up));
    return hypot(left, up) / 1'000;
}

void pilot_hold_speed(double speed) {
    const double missing = speed - player().speed, acceleration = player().acceleration;
    // A speed of 0 must be reached exactly. Any other speed may differ by what the ship gains in a frame.
    const bool differs = speed == 0 ? missing != 0 : fabs(missing) > fabs(acceleration) + 0.1;
    // If the ship gets faster but shall get slower, or the reverse, releases both keys: the acceleration then
    // ends immediately. The opposite key would only reduce it step by step.
    const bool accelerates_wrongly = missing * acceleration < 0;
    // When a key has brought the ship to a standstill, the game ignores this key until it is released.
    const bool key_is_ignored = ct_throttle_stop;
    const bool holds_key = differs && !accelerates_wrongly && !key_is_ignored;
    pilot_hold(SDL_SCANCODE_EQUALS, holds_key && missing > 0);
    pilot_hold(SDL_SCANCODE_MINUS, holds_key && missing < 0);
}

void pilot_fire(bool fire) {
    static bool firing;
    if (std::exchange(firing, fire) != fire) quick_hand.button(fire);
}

void pilot_shoot_at(const MTT_vector& point, double radius) {
    constexpr double RANGE = 3'500, CLOSE = 600;
    const double distance = mt_det_distance(here(), point);
    const double degrees_off = pilot_steer(point);
    pilot_hold_speed(distance - radius > CLOSE && degrees_off < 45 ? player().max_speed : 0);
    // Fires if the nose points at the target, or beside it by less than a degree.
    pilot_fire(distance < RANGE && degrees_off < 1 + det_angle(radius, distance) / 1'000);
}

void pilot_attack(const HWSHT_ship& enemy) {
    // Aims at where the ship will be in the next frame.
    pilot_shoot_at(mt_add_vector(enemy.object->position, enemy.object->heading, enemy.speed), enemy.radius);
}

// Steers past the point at the distance `height`, with the ship's underside towards the point, because
// collectors and the tractor beam reach what lies below the ship. Returns how many degrees the ship still has
// to turn.
static double steer_over(const MTT_vector& point, double height) {
    MTT_vector above = {0, float(-height), 0};
    const RNT_poly_object& o = *player().object;
    mt_rotate_point(above, o.x_angle, o.y_angle, o.z_angle);
    return pilot_steer(point + above);
}

void pilot_gather(const HWEXT_debris& piece) {
    constexpr double HEIGHT = 40;  // above the piece
    pilot_fire(false);
    const double degrees_off = steer_over(piece.object.position, HEIGHT);
    // Waits while the collector pulls the piece in.
    pilot_hold_speed(degrees_off < 45 && !piece.pull_state ? player().max_speed : 0);
}

void pilot_catch(const HWSHT_ship& wreck) {
    const MTT_vector& place = wreck.object->position;
    const double height = 1.8 * (wreck.radius + player().radius), distance = mt_det_distance(here(), place);
    const double degrees_off = steer_over(place, height);
    pilot_fire(false);
    // Flies a little faster than the wreck, and slows down as it comes nearer.
    pilot_hold_speed(degrees_off < 45 ? std::min<double>(fabs(wreck.speed) + 2 + distance / 60, 25) : 0);
    const MTT_vector to_wreck = to_ship_frame(hwmv_det_direction(here(), place));
    const bool below = to_wreck.y > 0.5;  // y points down: less than 60 degrees from straight below
    // Key [ switches the beam on. It reaches three times the sum of the two radii. Releases the key in every
    // second frame, so that each press is a new try.
    pilot_hold(SDL_SCANCODE_LEFTBRACKET, below && distance < 1.6 * height && main_frame_count % 2 == 0);
}

void pilot_cruise(double altitude, double speed) {
    const MTT_vector down = hwshld_det_down(here()), &heading = player().object->heading;
    // Steers towards a point 2,000 units ahead, at the wanted altitude.
    const MTT_vector level = mt_unit_vector(mt_add_vector(heading, down, -mt_dot_product(heading, down)));
    // The limits keep the ship from climbing or sinking too steeply.
    const double too_high = std::clamp(player().altitude - altitude, -2'000.0, 4'000.0);
    pilot_steer(mt_add_vector(mt_add_vector(here(), level, 2'000), down, too_high), &down);
    pilot_hold_speed(speed);
}

// ---- in a dock

enum { LIST_PANE = 0, GOODS_PANE = 1, ACTION_PANE = 3 };  // panes of the dock's windows

namespace {
// Opens a window of the dock by its key, and closes it when the Visit ends.
struct Visit {
    SDL_Scancode key;
    Visit(WNT_win& shop, SDL_Scancode its_key) : key(its_key) {
        if (!dc_error_win->hidden) pilot_until("see the error go", 500, [] { return dc_error_win->hidden; });
        if (shop.hidden) pilot_press(key);
    }
    ~Visit() noexcept(false) { pilot_press(key); }
};
}  // namespace

// Finds the control of this kind that belongs to an item of the shop. Searches from the control `first` on.
static int find_control(const WNT_win& win, int pane, WNT_kind kind, int item, int first = 0) {
    for (int slot = first; slot < WN_MAX_COMPONENTS; ++slot) {
        const WNT_component& control = win.panes[pane].components[slot];
        if (control.kind == kind && control.item == item) return slot;
    }
    pilot_expect(false, "find item " + std::to_string(item) + " in " + win.name);
    return -1;
}

static int find_row(const WNT_component& list, int value) {
    for (int row = 0; row < list.row_count; ++row)
        if (list.rows[row].value == value) return row;
    pilot_expect(false, "find a row for " + std::to_string(value));
    return -1;
}

void pilot_trade(int group, int number, int count) {
    WNT_win* const shops[EC_GROUPS] = {dc_stock_win, dc_gun_win, dc_beam_win, dc_ord_win, dc_eqp_win};
    constexpr SDL_Scancode KEYS[EC_GROUPS] = {SDL_SCANCODE_S, SDL_SCANCODE_G, SDL_SCANCODE_B, SDL_SCANCODE_O,
                                              SDL_SCANCODE_E};
    WNT_win& shop = *shops[group];
    const Visit visit(shop, KEYS[group]);
    const int32_t& held = hwsh_find_goods(player(), group)[number];
    while (held != count) {
        const int before = held;
        const WNT_area spin = pilot_reach(shop, GOODS_PANE, find_control(shop, GOODS_PANE, WN_SPIN, number));
        // On each side of the number there are three buttons. From the outer to the inner one, they change
        // the number by 100, 10 and 1. `inset` is the distance from the spin's edge to the middle of the
        // button.
        const int width = wn_det_spin_button_width(spin),
                  inset = width / 2 + width * (abs(count - held) >= 10 ? 1 : 2);
        pilot_click_at(count < held ? spin.x + inset : spin.x + spin.width - inset, spin.y + spin.height / 2);
        pilot_expect(abs(count - held) < abs(count - before),
                     std::string("trade ") + ec_find_good_name(group, number));
    }
}

void pilot_lighten_hold(int first_group) {
    for (int group = first_group; group < EC_GROUPS; ++group)
        for (int i = EC_GROUP[group].first_sold; i < EC_GROUP[group].used; ++i)
            if (hwsh_find_goods(player(), group)[i] &&
                hwsh_det_cargo_mass(player()) > player().ship.cargo_capacity)
                pilot_trade(group, i, 0);
}

static void use_fitters(int mount_number, int weapon) {
    // Numbers of controls in the window
    enum { FIRST_MOUNT = 10 };                   // in LIST_PANE: the first button that selects a mount
    enum { REMOVE = 1, CHOICES = 9, FIT = 10 };  // in ACTION_PANE: a button, the list of weapons, a button
    const SDSHWPT_weapon_pos& mount = player().ship.mounts[mount_number];
    WNT_win& window = *dc_fit_win;
    const Visit visit(window, SDL_SCANCODE_F);  // opens the window until the function ends
    const int mount_button = find_control(window, LIST_PANE, WN_BUTTON, mount_number, FIRST_MOUNT);
    pilot_click(window, LIST_PANE, mount_button);
    if (mount.weapon != -1) pilot_click(window, ACTION_PANE, REMOVE);  // into the hold
    const int row = find_row(window.panes[ACTION_PANE].components[CHOICES], weapon);
    pilot_choose_row(window, ACTION_PANE, CHOICES, row);
    pilot_click(window, ACTION_PANE, FIT);
    pilot_click(window, LIST_PANE, mount_button);  // a second click deselects the mount
}

void pilot_fit(int mount_number, int weapon) {
    const SDSHWPT_weapon_pos& mount = player().ship.mounts[mount_number];
    const int group = mount.kind < SDSH_HEAVY_MOUNT ? EC_GUNS : EC_BEAMS;
    const int old_weapon = mount.weapon;
    pilot_trade(group, weapon, 1);
    use_fitters(mount_number, weapon);
    pilot_expect(mount.weapon == weapon, "fit a weapon");
    if (old_weapon != -1) pilot_trade(group, old_weapon, 0);
}

void pilot_repair() {
    constexpr int FIX_ALL = 1;  // number of the button
    if (!player().damage_total) return;
    const Visit visit(*dc_work_win, SDL_SCANCODE_W);
    pilot_click(*dc_work_win, ACTION_PANE, FIX_ALL);
    for (int i = 0; i < int(sdsh_comps(player().ship).size()); ++i) {
        const uint32_t damage = player().ship.comps[i].damage;
        const bool is_weapon = std::ranges::count(player().ship.mounts, i, &SDSHWPT_weapon_pos::weapon_comp);
        // Components that were removed from the ship (SDSH_REMOVED) stay as they are.
        pilot_expect(!damage || damage == SDSH_REMOVED || is_weapon, "have all repaired but lost cannons");
    }
}

bool pilot_buy_ship(bool (*suits)(const HWSHT_ship&)) {
    constexpr int BUY = 0;  // number of the button
    const Visit visit(*dc_yard_win, SDL_SCANCODE_Y);
    // A button for each offer; its `item` is the slot of the ship.
    const WNT_component* offers = dc_yard_win->panes[LIST_PANE].components;
    int row = 0;
    while (wn_in_use(offers[row]) && !suits(hwsh_ships[offers[row].item])) ++row;
    if (!wn_in_use(offers[row])) return false;
    pilot_click(*dc_yard_win, LIST_PANE, row);
    pilot_click(*dc_yard_win, ACTION_PANE, BUY);
    return true;
}

void pilot_accept(const MIT_mission& offer) {
    enum { OFFERS = 10, ACCEPT = 12 };  // numbers of the list of offers and of the button
    const bool police = offer.employer == MI_POLICE;
    const int id = offer.id;
    WNT_win& office = police ? *dc_pol_miss_win : *dc_navy_miss_win;
    const Visit visit(office, police ? SDL_SCANCODE_P : SDL_SCANCODE_N);
    pilot_choose_row(office, 0, OFFERS, find_row(office.panes[0].components[OFFERS], id));
    pilot_click(office, 0, ACCEPT);
    pilot_expect(mi_find_user_mission(id), "accept the contract");
}

void pilot_launch() {
    pilot_press(SDL_SCANCODE_U);
    pilot_until("launch", 5'000, is_by_hand);
}

// ---- in flight

void pilot_target(uint8_t type, int index) {
    const struct {
        uint8_t type;
        SDL_Scancode key;
        const int32_t& index;  // of the player's present target, if the target is of this type
    } kinds[] = {{TG_SHIP, SDL_SCANCODE_V, tg_target_ship},
                 {TG_STATION, SDL_SCANCODE_S, tg_target_station},
                 {TG_PLANET, SDL_SCANCODE_P, tg_target_planet},
                 {TG_CITY, SDL_SCANCODE_O, tg_target_city},
                 {TG_DEBRIS, SDL_SCANCODE_J, tg_target_debris}};
    const auto& kind = *std::ranges::find_if(kinds, [type](const auto& k) { return k.type == type; });
    pilot_let_go();
    for (int presses = 0; tg_target_type != type || kind.index != index; ++presses) {
        pilot_expect(presses < 2 * HWSH_MAX_SHIPS, "find the target");
        // The key goes from one object to the next.
        hand.key(kind.key);
    }
}

void pilot_fly_to(uint8_t type, int index) {
    pilot_target(type, index);
    pilot_press(SDL_SCANCODE_A);
    pilot_until("arrive by autopilot", 30'000, is_by_hand);
}

void pilot_approach_station(int slot, double radii) {
    const HWSTT_station& station = hwst_stations[slot];
    if (mt_det_distance(here(), station.position) > 20'000) pilot_fly_to(TG_STATION, slot);
    pilot_until("come near the station", 5'000, [&] {
        const double distance = mt_det_distance(here(), station.position);
        // The station refuses a ship that is inside it. So if the ship is there, flies away from the station
        // first.
        const bool inside = distance < station.radius;
        const MTT_vector inwards = hwmv_det_direction(here(), station.position);
        const double degrees_off = pilot_steer(mt_add_vector(here(), inwards, inside ? -1'000 : 1'000));
        pilot_hold_speed(degrees_off < 20 ? player().max_speed : 0);
        return !inside && distance < radii * station.radius;
    });
    pilot_let_go();
}

void pilot_dock(int station) {
    pilot_approach_station(station, 1.7);  // stations answer ships within 1.8 radii
    pilot_press(SDL_SCANCODE_D);
    pilot_expect(!is_by_hand(), "get a bay");
    pilot_until("dock", 5'000, [] { return sc_screen_mode == SC_DOCKED && player().mode == HWSH_DOCKED; });
}

// F2 opens and closes the galactic map. W jumps to the star that is selected there.
void pilot_jump(int star) {
    enum { FIND = 30, NAME = 31 };  // numbers of the button and of the text field for the name
    pilot_let_go();
    pilot_press(SDL_SCANCODE_F2);
    if (glwn_option_win->hidden) pilot_press(SDL_SCANCODE_O);  // opens the window with the search for stars

    // Replaces the old text in the field by the name of the star.
    pilot_click(*glwn_option_win, 0, NAME);
    hand.key(SDL_SCANCODE_END);
    const char* typed = glwn_option_win->panes[0].components[NAME].text;
    for (size_t i = strlen(typed); i > 0; --i) hand.key(SDL_SCANCODE_BACKSPACE);
    char name[GL_STAR_NAME_SIZE];
    gldb_det_star_name(gl_galaxy_db[star], name);
    if (gldb_find_star_name(name) != star)  // another star has the same name: uses the Hipparcos number
        snprintf(name, sizeof name, "Hi%d", gl_galaxy_db[star].hip);
    hand.type(name);
    pilot_click(*glwn_option_win, 0, FIND);
    pilot_expect(gl_sel_star == star, std::string("find ") + name + " on the map");
    pilot_press(SDL_SCANCODE_F2);
    pilot_press(SDL_SCANCODE_W);
    pilot_until("jump", 1'000, [star] { return sl_cur_star_id == star && is_by_hand(); });
}

void pilot_ask_to_land() {
    if (player().speed > PILOT_LANDING_SPEED + 1) return;
    pilot_let_go();
    pilot_press(SDL_SCANCODE_D);
}

void pilot_come_down_over_city(int most_frames) {
    pilot_until("come down over the city", most_frames, [] {
        if (player().mode != HWSH_BY_HAND) return true;
        const bool over = player().altitude < HWSH_ATMOSPHERE && hwshld_find_landing_city(player()) != -1;
        pilot_steer(player().dest_point);
        pilot_hold_speed(over ? PILOT_LANDING_SPEED : player().max_speed);
        if (over) pilot_ask_to_land();
        return false;
    });
}

void pilot_land_at_city() {
    pilot_come_down_over_city(10'000);
    pilot_until("land on the pad", 10'000, [] { return sc_screen_mode == SC_LANDED_AT_CITY; });
}

void pilot_order_squadron(Pilot_order order) {
    constexpr int SELECT_ALL = 20;  // number of the button
    pilot_let_go();
    pilot_press(SDL_SCANCODE_F5);
    pilot_click(*scwn_cmd_win, 0, SELECT_ALL);
    // There is no button for an order that isn't possible.
    if (wn_in_use(scwn_cmd_win->panes[0].components[order])) pilot_click(*scwn_cmd_win, 0, order);
    pilot_let_go();
    pilot_press(SDL_SCANCODE_F5);
}

// ---- the menu and saved games

void pilot_save() {
    const std::string last = sv_last_path;
    pilot_press(SDL_SCANCODE_F12);
    pilot_expect(sv_last_path != last, "save the game");
}

void pilot_choose_from_menu(OPT_menu_entry entry) {
    pilot_let_go();
    pilot_press(SDL_SCANCODE_ESCAPE);
    pilot_click(*op_main_win, 0, entry);
}

void pilot_load() {
    pilot_choose_from_menu(OP_MENU_LOAD_GAME);
    pilot_choose_row(*op_load_win, 0, OP_SAVES_LIST, 0);
    pilot_click(*op_load_win, 0, OP_SAVES_LOAD);
    pilot_expect(op_error_win->hidden, "load the game: " + scene_list_error(*op_error_win));
    if (!op_load_win->hidden) pilot_close(*op_load_win);
    pilot_press(SDL_SCANCODE_ESCAPE);
    pilot_expect(!op_options_active, "leave the menu");
}

void pilot_quit() {
    pilot_choose_from_menu(OP_MENU_QUIT);
    pilot_expect(op_quit_request, "quit");
}
