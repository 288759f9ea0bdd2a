#include "screens/flight/marks.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>

#include "base/clock.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "device/picture/init_screen.h"
#include "player/screen_camera.h"
#include "player/steering.h"
#include "player/target.h"
#include "render/projection.h"
#include "screens/flight/flight_local.h"
#include "screens/flight/radar.h"
#include "screens/readings.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ui/render_dd.h"
#include "weapons/debris.h"
#include "weapons/guns/guns.h"

static constexpr uint32_t TEAL = 0x008080, RED = 0xdf0000;

namespace {
struct Point {  // a point of the screen, in pixels from the middle of the view
    int x, y;
};
}  // namespace

static bool player_has(int equipment) {
    return hwsh_player().equipment[equipment] > 0;
}

// ---- corner brackets

int32_t scwn_hover_ship = -1, scwn_hover_debris = -1;

// The ships that attack the player, and where on the screen they are seen.
static RNT_cull_object aggressors[HWSH_MAX_SHIPS];
static int aggressor_count;

// `seen` was written when the 3D scene was drawn. Since then the world has made a tick, which may have
// destroyed the object.
static bool still_exists(const RNT_cull_object& seen) {
    return seen.type == RN_SHIP ? hwsh_ships[seen.slot].object != nullptr : hwex_debris[seen.slot].type != 0;
}

void scwn_locate_marks() {
    scpj_locate_squadron_ships();
    aggressor_count = 0;
    if (!player_has(HWSH_SHORT_RANGE_SCANNERS)) return;
    for (const WNT_row& row : std::span(rd_aggressor_rows, size_t(rd_aggressor_count)))
        if (hwsh_ships[row.value].object) aggressors[aggressor_count++] = scpj_locate_ship(row.value);
}

namespace {
struct Square {  // on the screen, in pixels
    int left, top, side;
};
}  // namespace

static Square draw_corners(Point at, float radius, uint32_t colour) {
    constexpr int SMALLEST = 4, LARGEST = 10'000;
    const int half = std::clamp(mt_truncate(radius), SMALLEST, LARGEST);
    const Square box = {rndd_centre_x + at.x - half, rndd_centre_y + at.y - half, 2 * half};
    rndd_draw_box_corners(box.left, box.top, box.side, box.side, colour);
    return box;
}

// Returns the slot of the marked object.
static int32_t mark_under_mouse(uint32_t type) {  // RN_SHIP, or RN_FRAGMENT for debris
    if (!ct_mouse_steer_off) return -1;  // the mouse steers the ship, so it doesn't point at anything
    // The list begins with the nearest object.
    for (const RNT_cull_object& seen : std::span(in_mouse_sel_objects, size_t(in_mouse_sel_count))) {
        if (seen.type != type || (type == RN_SHIP && seen.slot == 0) || !still_exists(seen)) continue;
        draw_corners({seen.screen_x, seen.screen_y}, seen.screen_radius, TEAL);
        return seen.slot;
    }
    return -1;
}

void scwn_draw_marks() {
    for (const auto& entry : std::span(hwshsql_squadron_ships, size_t(hwshsql_squadron_count)))
        if (entry.status == HWSHSQL_SERVING && entry.on_screen && hwsh_ships[entry.ship_index].object)
            draw_corners({entry.screen_x, entry.screen_y}, entry.screen_radius,
                         entry.selected ? SCWN_SELECTED_COLOUR : SCWN_SQUADRON_COLOUR);
    UT_TRACE("Drawing Aggressor Boxes");
    for (const RNT_cull_object& seen : std::span(aggressors, size_t(aggressor_count))) {
        if (seen.culled || !still_exists(seen)) continue;  // not in the picture, or destroyed meanwhile
        const Square box = draw_corners({seen.screen_x, seen.screen_y}, seen.screen_radius, RED);
        UT_TRACE("Drawing Aggressor Box %d,%d -> %d x %d", box.left, box.top, box.side, box.side);
    }
    UT_TRACE("Selecting objects");
    // A click will target what lies under the mouse.
    scwn_hover_ship = mark_under_mouse(RN_SHIP);
    scwn_hover_debris = mark_under_mouse(RN_FRAGMENT);
}

void scwn_select_target() {
    if (scwn_hover_debris >= 0 && hwex_debris[scwn_hover_debris].type)
        tg_choose_debris(scwn_hover_debris);
    else if (scwn_hover_ship >= 0 && hwsh_ships[scwn_hover_ship].object)
        tg_choose_ship(scwn_hover_ship);
}

// ---- the sight

static void draw_sprite(int slot, Point at) {
    const BMT_texture& sprite = bm_textures[slot];
    rndd_draw_sprite(rndd_centre_x + at.x - sprite.width / 2, rndd_centre_y + at.y - sprite.height / 2,
                     sprite);
}

// Returns the point of the picture towards which the ship flies: the middle, unless the player looks up, down
// or to the side.
static Point det_aim_point() {
    const auto offset = [](int32_t look) {
        // Thousandths of a degree. At 90 degrees the tangent would be infinite.
        constexpr int32_t FARTHEST = 80'000;
        return int(
            lround(in_focal_length * -tan(std::clamp(look, -FARTHEST, FARTHEST) * 2 * MT_PI / MT_TURN)));
    };
    return {offset(ct_look_yaw), offset(ct_look_pitch)};
}

void sc_draw_sight() {
    const Point aim = det_aim_point();
    draw_sprite(BM_SIGHT_SLOT, aim);
    // While the autopilot flies, its destination blinks above the sight: it disappears in every third second.
    const bool blinked_off = main_seconds % 3 == 0;
    if (hwsh_player().mode != HWSH_FLYING_TO || blinked_off) return;
    const int length = int(strlen(hwshnv_auto_pilot_text));
    const int x = rndd_centre_x + aim.x - length / 2 * wn_char_width;
    const int y = rndd_centre_y + aim.y - bm_textures[BM_SIGHT_SLOT].height / 2 - 20;
    // A dark box keeps the text readable in front of sky, sea and grass.
    constexpr int BRIGHTNESS = 15;  // per cent: how bright the picture inside the box stays
    constexpr uint32_t BLACK = 0;
    rndd_darken_box(x - 3, y - 2, length * wn_char_width + 6, wn_char_height + 3, BRIGHTNESS, BLACK);
    rndd_draw_text(hwshnv_auto_pilot_text, TEAL, x, y);
}

// ---- the target's marker

// Returns the position as the camera sees it: x to the right, y down, z ahead.
static MTT_vector det_view_place(const MTT_vector& position) {
    MTT_vector view = position - sc_camera_pos;
    mt_unrotate_point(view, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return view;
}

// `view` is the point as the camera sees it. Returns false if the point is behind the camera, or more than
// `margin` pixels outside of the picture.
static bool project(const MTT_vector& view, double margin, Point& at) {
    constexpr float NEAREST = 5;  // world units
    if (view.z <= NEAREST) return false;
    at = {mt_truncate(double(view.x) / view.z * in_focal_length),
          mt_truncate(double(view.y) / view.z * in_focal_length)};
    return fabs(double(at.x)) - margin < (rndd_clip_right - rndd_clip_left) / 2 &&
           fabs(double(at.y)) - margin < (rndd_clip_bottom - rndd_clip_top) / 2;
}

namespace {
struct Pen {  // colours of a line that is three pixels wide: its middle and its two edges
    uint32_t middle, side1, side2;
};
}  // namespace

static void draw_line(Point from, Point to, const Pen& pen) {
    rndd_draw_line(rndd_centre_x + from.x, rndd_centre_y + from.y, rndd_centre_x + to.x, rndd_centre_y + to.y,
                   pen.middle, pen.side1, pen.side2);
}

static void draw_shape(std::span<const MTT_vector> corners, float scale, int32_t angle, Point at,
                       const Pen& pen) {
    const auto place = [&](const MTT_vector& corner) {
        MTT_vector p = mt_scale_vector(corner, scale);
        mt_rotate_2d(p, in_cos_table[angle], in_sin_table[angle]);
        return Point{at.x + mt_truncate(p.x), at.y + mt_truncate(p.y)};
    };
    for (size_t i = 1; i < corners.size(); ++i) draw_line(place(corners[i - 1]), place(corners[i]), pen);
}

// Fixed guns fire straight ahead.
static const HWGNT_gun_def* find_fixed_gun(const SDSHWPT_weapon_pos& mount) {
    const bool has_gun =
        hwgn_is_fixed(mount) && mount.weapon >= 0 && mount.weapon < HWGN_GUN_COUNT && mount.weapon_comp != -1;
    return has_gun ? &hwgn_gun_defs[mount.weapon] : nullptr;
}

static int32_t det_longest_gun_range(const HWSHT_ship& ship) {
    int32_t longest = 0;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (const HWGNT_gun_def* gun = find_fixed_gun(mount))
            longest = std::max(longest, mt_truncate(hwgn_det_gun_range(*gun, ship)));
    return longest;
}

// The sight shows whether the player's guns reach the target. Four brackets turn around the sight and close
// in on it, until the sight is locked.
static void tg_draw_lock_box(double distance, Point at) {
    // The four points of the upper left bracket, an arc of three lines, relative to the middle of the sight.
    static constexpr MTT_vector BRACKET[] = {{-3, -0.5f, 0}, {-3, -2, 0}, {-2, -3, 0}, {-0.5f, -3, 0}};
    constexpr Pen LOCKING = {0xff0000, 0xdf0000, 0xb00000}, LOCKED = {0xffff00, 0xffff00, 0xffff00};
    constexpr int32_t TURN = 18'000;  // thousandths of a degree in a frame
    draw_sprite(det_longest_gun_range(hwsh_player()) > distance ? BM_IN_RANGE_SLOT : BM_OUT_OF_RANGE_SLOT,
                at);
    // The player's missiles only follow a ship on which the sight is locked.
    tg_lock_counter = std::min(tg_lock_counter + 1, TG_LOCKED);
    constexpr int FULL_SIZE = 60;  // scale of the brackets at first; it shrinks by 1 in each frame
    for (int quarter = 0; quarter < 4; ++quarter)
        draw_shape(BRACKET, float(FULL_SIZE - tg_lock_counter),
                   mt_wrap_angle(tg_lock_counter * TURN + quarter * MT_TURN / 4), at,
                   tg_lock_counter == TG_LOCKED ? LOCKED : LOCKING);
}

// Returns whether a ship in this mode docks, lands, takes off or is towed. Such a ship doesn't fly straight
// on, so nobody can compute from its speed where it will be.
static bool is_on_fixed_path(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_DOCK_TURNING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING) || mode == HWSH_TOWED;
}

// Returns the first rail gun of the ship. If the ship has none, returns the smallest rail gun that exists:
// the sight then shows where the player would have to aim with such a gun.
static const HWGNT_gun_def& find_rail_gun(const HWSHT_ship& ship) {
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (const HWGNT_gun_def* gun = find_fixed_gun(mount); gun && gun->kind == HWGN_RAIL_GUN) return *gun;
    constexpr bool HUMAN = false;
    constexpr int SMALLEST_CLASS = 0;
    return hwgn_gun_defs[hwgn_find_gun(HWGN_RAIL_GUN, HUMAN, SMALLEST_CLASS)];
}

// The sight shows where the player must aim so that the shot of a rail gun hits the moving target.
static void tg_draw_trajectory_sight(const HWSHT_ship& target, Point target_at) {
    constexpr double SIGHT_RADIUS = 8;  // pixels
    if (!player_has(HWSH_TRAJECTORY_COMPUTER) || is_on_fixed_path(target.mode)) return;
    const HWSHT_ship& player = hwsh_player();
    const float speed = hwgn_det_shot_speed(find_rail_gun(player), player);
    // mt_det_intercept writes the direction in which to fire, and returns the ticks until the shot hits, or 0
    // if no shot can hit.
    MTT_vector direction;
    const float ticks = mt_det_intercept(target.object->position, target.object->heading, target.speed,
                                         player.object->position, direction, speed);
    if (!(ticks > 0)) return;
    Point at;
    // The sight may lie far outside the picture: the line from the target to the sight still shows the player
    // in which direction to aim.
    constexpr double FAR_ASIDE = 100'000;  // pixels
    if (!project(det_view_place(mt_add_vector(player.object->position, direction, speed * ticks)), FAR_ASIDE,
                 at))
        return;
    draw_sprite(BM_LEAD_SIGHT_SLOT, at);
    const double dx = target_at.x - at.x, dy = target_at.y - at.y, length = hypot(dx, dy);
    if (length < 2 * SIGHT_RADIUS) return;
    draw_line({at.x + int(dx / length * SIGHT_RADIUS), at.y + int(dy / length * SIGHT_RADIUS)}, target_at,
              {0xffff00, 0xc0c000, 0x808000});  // yellow with darker edges
}

// The arrow shows in which direction the player must turn the ship to see an object. `view` is the object's
// position as the camera sees it. The arrow stands `size` pixels or a little more from the point towards
// which the ship flies.
static void tg_draw_direction_arrow(const MTT_vector& view, uint32_t colour, int size) {
    // An arrow head that points down, towards +y. Its point is the second corner.
    static constexpr MTT_vector ARROW[] = {{-5, -5, 0}, {0, 10, 0}, {5, -5, 0}, {0, 0, 0}, {-5, -5, 0}};
    const double longer = std::max(fabsf(view.x), fabsf(view.y));
    if (!(longer > 0)) return;  // the object is straight ahead or straight behind
    const int x = mt_truncate(size * (view.x / longer)), y = mt_truncate(size * (view.y / longer));
    const Point aim = det_aim_point();
    draw_shape(ARROW, 1, mt_wrap_angle(mt_truncate(atan2(x, y) * MT_TURN / (2 * MT_PI))),
               {aim.x + x, aim.y + y}, {colour, colour, colour});
}

void tg_draw_target() {
    TGT_place place;
    if (!tg_check_target(place)) return;
    UT_TRACE("Start drawing target");
    const MTT_vector view = det_view_place(place.position);
    // The margin is the target's radius in world units, taken as pixels. So a planet counts as visible even
    // far outside the picture.
    if (Point at; project(view, place.radius, at)) {
        if (tg_target_type == TG_SHIP) tg_draw_trajectory_sight(hwsh_ships[tg_target_ship], at);
        tg_draw_lock_box(sc_det_range(place.position), at);
    }
    // How far the arrows stand from the point towards which the ship flies, in pixels.
    constexpr int TARGET_ARROW = 60, AGGRESSOR_ARROW = 80;
    tg_draw_direction_arrow(view, TEAL, TARGET_ARROW);
    for (const RNT_cull_object& seen : std::span(aggressors, size_t(aggressor_count)))
        if (still_exists(seen)) tg_draw_direction_arrow(seen.view, RED, AGGRESSOR_ARROW);
    UT_TRACE("End drawing target");
}
