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
struct Point {  // pixels from the middle of the view
    int x, y;
};
}  // namespace

static bool player_has(int equipment) {
    return hwsh_player().equipment[equipment] > 0;
}

// ---- corner brackets

int32_t scwn_hover_ship = -1, scwn_hover_debris = -1;

static RNT_cull_object aggressors[HWSH_MAX_SHIPS];
static int aggressor_count;

// Those that are still there; the tick since they were located may have ended some.
static bool is_there(const RNT_cull_object& seen) {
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
struct Square {  // on the screen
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

// The slot of the nearest one of that type.
static int32_t mark_under_mouse(uint32_t type) {
    if (!ct_mouse_steer_off) return -1;
    for (const RNT_cull_object& seen : std::span(in_mouse_sel_objects, size_t(in_mouse_sel_count))) {
        if (seen.type != type || (type == RN_SHIP && seen.slot == 0) || !is_there(seen)) continue;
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
        if (seen.culled || !is_there(seen)) continue;
        const Square box = draw_corners({seen.screen_x, seen.screen_y}, seen.screen_radius, RED);
        UT_TRACE("Drawing Aggressor Box %d,%d -> %d x %d", box.left, box.top, box.side, box.side);
    }
    UT_TRACE("Selecting objects");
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

static Point det_aim_point() {
    const auto offset = [](int32_t look) {
        constexpr int32_t FARTHEST = 80'000;  // thousandths of a degree; it has long left the picture by then
        return int(
            lround(in_focal_length * -tan(std::clamp(look, -FARTHEST, FARTHEST) * 2 * MT_PI / MT_TURN)));
    };
    return {offset(ct_look_yaw), offset(ct_look_pitch)};
}

void sc_draw_sight() {
    const Point aim = det_aim_point();
    draw_sprite(BM_SIGHT_SLOT, aim);
    const bool blinks = main_seconds % 3 == 0;
    if (hwsh_player().mode != HWSH_FLYING_TO || blinks) return;
    const int length = int(strlen(hwshnv_auto_pilot_text));
    const int x = rndd_centre_x + aim.x - length / 2 * wn_char_width;
    const int y = rndd_centre_y + aim.y - bm_textures[BM_SIGHT_SLOT].height / 2 - 20;
    // Or it is lost against sky, sea and grass.
    rndd_darken_box(x - 3, y - 2, length * wn_char_width + 6, wn_char_height + 3, 15, 0);
    rndd_draw_text(hwshnv_auto_pilot_text, TEAL, x, y);
}

// ---- the target's marker

static MTT_vector det_view_place(const MTT_vector& position) {
    MTT_vector view = position - sc_camera_pos;
    mt_unrotate_point(view, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return view;
}

// False when it lies behind the camera, or more than so many pixels outside of the picture.
static bool project(const MTT_vector& view, double margin, Point& at) {
    constexpr float NEAREST = 5;
    if (view.z <= NEAREST) return false;
    at = {mt_truncate(double(view.x) / view.z * in_focal_length),
          mt_truncate(double(view.y) / view.z * in_focal_length)};
    return fabs(double(at.x)) - margin < (rndd_clip_right - rndd_clip_left) / 2 &&
           fabs(double(at.y)) - margin < (rndd_clip_bottom - rndd_clip_top) / 2;
}

namespace {
struct Pen {
    uint32_t middle, side1, side2;
};
}  // namespace

static void draw_line(Point from, Point to, const Pen& pen) {
    rndd_draw_line(rndd_centre_x + from.x, rndd_centre_y + from.y, rndd_centre_x + to.x, rndd_centre_y + to.y,
                   pen.middle, pen.side1, pen.side2);
}

// Lines from corner to corner of a shape, which is scaled, turned and moved there.
static void draw_shape(std::span<const MTT_vector> corners, float scale, int32_t angle, Point at,
                       const Pen& pen) {
    const auto place = [&](const MTT_vector& corner) {
        MTT_vector p = mt_scale_vector(corner, scale);
        mt_rotate_2d(p, in_cos_table[angle], in_sin_table[angle]);
        return Point{at.x + mt_truncate(p.x), at.y + mt_truncate(p.y)};
    };
    for (size_t i = 1; i < corners.size(); ++i) draw_line(place(corners[i - 1]), place(corners[i]), pen);
}

// The gun that fires ahead from there, null none.
static const HWGNT_gun_def* find_fixed_gun(const SDSHWPT_weapon_pos& mount) {
    const bool there =
        hwgn_is_fixed(mount) && mount.weapon >= 0 && mount.weapon < HWGN_GUN_COUNT && mount.weapon_comp != -1;
    return there ? &hwgn_gun_defs[mount.weapon] : nullptr;
}

static int32_t det_longest_gun_range(const HWSHT_ship& ship) {
    int32_t longest = 0;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (const HWGNT_gun_def* gun = find_fixed_gun(mount))
            longest = std::max(longest, mt_truncate(hwgn_det_gun_range(*gun, ship)));
    return longest;
}

// The brackets close in and turn, until they stand still in yellow.
static void tg_draw_lock_box(double range, Point at) {
    static constexpr MTT_vector BRACKET[] = {{-3, -0.5f, 0}, {-3, -2, 0}, {-2, -3, 0}, {-0.5f, -3, 0}};
    constexpr Pen LOCKING = {0xff0000, 0xdf0000, 0xb00000}, LOCKED = {0xffff00, 0xffff00, 0xffff00};
    constexpr int32_t TURN = 18'000;  // a frame
    draw_sprite(det_longest_gun_range(hwsh_player()) > range ? BM_IN_RANGE_SLOT : BM_OUT_OF_RANGE_SLOT, at);
    tg_lock_counter = std::min(tg_lock_counter + 1, TG_LOCKED);
    for (int quarter = 0; quarter < 4; ++quarter)
        draw_shape(BRACKET, float(60 - tg_lock_counter),
                   mt_wrap_angle(tg_lock_counter * TURN + quarter * MT_TURN / 4), at,
                   tg_lock_counter == TG_LOCKED ? LOCKED : LOCKING);
}

// Its speed says nothing of where it will be: it docks, lands, takes off or is in tow.
static bool is_guided(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_DOCK_TURNING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING) || mode == HWSH_TOWED;
}

// The first on board, or the smallest there is: then the sight shows what one would do.
static const HWGNT_gun_def& find_rail_gun(const HWSHT_ship& ship) {
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (const HWGNT_gun_def* gun = find_fixed_gun(mount); gun && gun->kind == HWGN_RAIL_GUN) return *gun;
    return hwgn_gun_defs[hwgn_find_gun(HWGN_RAIL_GUN, false, 0)];
}

// Where to aim, so that a rail gun's shot meets the ship.
static void tg_draw_trajectory_sight(const HWSHT_ship& target, Point target_at) {
    constexpr double SIGHT_RADIUS = 8;
    if (!player_has(HWSH_TRAJECTORY_COMPUTER) || is_guided(target.mode)) return;
    const HWSHT_ship& player = hwsh_player();
    const float speed = hwgn_det_shot_speed(find_rail_gun(player), player);
    MTT_vector direction;
    const float ticks = mt_det_intercept(target.object->position, target.object->heading, target.speed,
                                         player.object->position, direction, speed);
    if (!(ticks > 0)) return;
    Point at;
    constexpr double FAR_ASIDE = 100'000;  // pixels; up to there the line still shows the way
    if (!project(det_view_place(mt_add_vector(player.object->position, direction, speed * ticks)), FAR_ASIDE,
                 at))
        return;
    draw_sprite(BM_LEAD_SIGHT_SLOT, at);
    const double dx = target_at.x - at.x, dy = target_at.y - at.y, length = hypot(dx, dy);
    if (length < 2 * SIGHT_RADIUS) return;
    draw_line({at.x + int(dx / length * SIGHT_RADIUS), at.y + int(dy / length * SIGHT_RADIUS)}, target_at,
              {0xffff00, 0xc0c000, 0x808000});
}

// On a square of that half side around the sight.
static void tg_draw_direction_arrow(const MTT_vector& view, uint32_t colour, int size) {
    static constexpr MTT_vector ARROW[] = {{-5, -5, 0}, {0, 10, 0}, {5, -5, 0}, {0, 0, 0}, {-5, -5, 0}};
    const double most = std::max(fabsf(view.x), fabsf(view.y));
    if (!(most > 0)) return;
    const int x = mt_truncate(size * (view.x / most)), y = mt_truncate(size * (view.y / most));
    const Point aim = det_aim_point();
    draw_shape(ARROW, 1, mt_wrap_angle(mt_truncate(atan2(x, y) * MT_TURN / (2 * MT_PI))),
               {aim.x + x, aim.y + y}, {colour, colour, colour});
}

void tg_draw_target() {
    TGT_place place;
    if (!tg_check_target(place)) return;
    UT_TRACE("Start drawing target");
    const MTT_vector view = det_view_place(place.position);
    if (Point at; project(view, place.radius, at)) {
        if (tg_target_type == TG_SHIP) tg_draw_trajectory_sight(hwsh_ships[tg_target_ship], at);
        tg_draw_lock_box(sc_det_range(place.position), at);
    }
    tg_draw_direction_arrow(view, TEAL, 60);
    for (const RNT_cull_object& seen : std::span(aggressors, size_t(aggressor_count)))
        if (is_there(seen)) tg_draw_direction_arrow(seen.view, RED, 80);
    UT_TRACE("End drawing target");
}
