#include "frame/init_options.h"

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "designers/designers.h"
#include "options/keyboard.h"

bool in_default_settings;

template <typename Record>
static void load_settings(const char* path, Record& record) {
    const Record defaults;
    const int64_t size = sy_file_size(path);
    // Files from before the newest settings were added are shorter, but have at least the version (4 bytes).
    const bool is_older = size >= 4 && size < int64_t(sizeof record);
    const size_t bytes_to_read = is_older ? size_t(size / 4 * 4) : sizeof record;  // whole 32-bit numbers
    record = defaults;  // settings that the file doesn't have keep these values
    const bool is_valid = !in_default_settings && size <= int64_t(sizeof record) &&
                          ut_load_file(path, &record, bytes_to_read) == 0 &&
                          record.version == defaults.version;
    if (!is_valid) record = defaults;
    in_limit_options(record);
}

namespace {
// The least and the greatest value of a setting, as its control in the options windows offers them. Most
// settings without a control aren't checked.
template <typename Record, typename Value>
struct Range {
    Value Record::*setting;
    Value least, most;
};
}  // namespace

template <typename Record, typename Value, size_t N>
static void limit(Record& record, const Range<Record, Value> (&ranges)[N]) {
    for (const Range<Record, Value>& r : ranges) {
        Value& value = record.*r.setting;
        value = std::isnan(float(value)) ? r.least : std::clamp(value, r.least, r.most);
    }
}

// The edge of a painted texture must be a power of two, and at most 1024, because the painters have no room
// for more.
static void check_edge(int32_t& edge, int32_t fallback) {
    if (edge < 64 || edge > 1024 || (edge & (edge - 1))) edge = fallback;
}

void in_limit_options(OPT_video_options& record) {
    using O = OPT_video_options;
    static const Range<O, int32_t> ranges[] = {
        {&O::w_buffer, 0, 1}, {&O::cube_map, 0, 1}, {&O::windowed, 0, 1}};
    limit(record, ranges);
    const O defaults;
    for (int32_t O::*edge : {&O::planet_edge, &O::body_edge, &O::near_planet_edge, &O::nebula_edge,
                             &O::atmosphere_edge, &O::sun_edge, &O::designer_edge, &O::surface_edge})
        check_edge(record.*edge, defaults.*edge);
}

void in_load_video_options() {
    load_settings("user/video.sav", op_video_options);
    op_video_options.was_read = 1;
}

void in_limit_options(OPT_input_options& record) {
    using O = OPT_input_options;
    static const Range<O, int32_t> ranges[] = {
        {&O::control_method, 0, 6},
        {&O::force_feedback, 0, 1},
        {&O::mouse_dead_zone, 1, 100},
        {&O::mouse_sensitivity, 1, 100},
        {&O::joystick_dead_zone, 1, 100},
        {&O::joystick_sensitivity, 1, 100},
        {&O::pov_sensitivity, 0, 10},
        {&O::spring, 0, 100},
        {&O::friction, 0, 100},
        {&O::overall_force, 1, 100},
        {&O::refresh_conditions, 0, 1},
        {&O::gun_force, 0, 1},
        {&O::explosion_force, 0, 1},
        {&O::hit_force, 0, 1},
        {&O::collision_force, 0, 1},
        {&O::invert_pitch, 0, 1},
        {&O::invert_yaw, 0, 1},
        {&O::invert_roll, 0, 1},
        {&O::invert_wheel, 0, 1},
        {&O::invert_throttle, 0, 1},
        {&O::joystick_throttle, 0, 1},
        {&O::atmosphere_auto_right, 0, 1},
        {&O::wheel_use, 0, 2},
        {&O::twist_sensitivity, 0, 100},
        {&O::twist_dead_zone, 1, 100},
        {&O::wheel_sensitivity, 0, 100},
        {&O::speed_turn_rate, 0, 100},  // 0 is the default, although the slider begins at 1
        {&O::double_click_time, 100, 2'000},
        {&O::right_click_control, 0, 1},
    };
    limit(record, ranges);
}

void in_load_input_options() {
    load_settings("user/input.sav", op_input_options);
}

void in_limit_options(OPT_window_options& record) {
    using O = OPT_window_options;
    static const Range<O, int32_t> ranges[] = {{&O::darkening, 0, 100},
                                               {&O::error_seconds, 0, 100},
                                               {&O::message_seconds, 0, 100},
                                               {&O::large_pointer, 0, 1},
                                               {&O::plain_font, 0, 1}};
    limit(record, ranges);
}

void in_load_window_options() {
    load_settings("user/window.sav", op_window_options);
}

void in_limit_options(OPT_user_options& record) {
    using O = OPT_user_options;
    record.ship_skin[sizeof record.ship_skin - 1] = 0;
    record.language[sizeof record.language - 1] = 0;
    static const Range<O, int32_t> ranges[] = {
        {&O::ambient_level, 0, 255},
        {&O::animated_adverts, 0, 1},
        {&O::vegetation_create, 600, 20'000},
        {&O::asteroid_create, 500, 20'000},
        {&O::fractal_texture_create, 5'000, 60'000},
        {&O::large_planet, 0, 1},
        {&O::large_near_planet, 0, 1},
        {&O::large_atmosphere, 0, 1},
        {&O::large_nebula, 0, 1},
        {&O::surface_detail, -1, 1},  // -1 here and in the next line: the player has never chosen
        {&O::high_altitude_detail, -1, 1},
        {&O::passive_aliens, 0, 1},
        {&O::passive_pirates, 0, 1},
        {&O::render_clouds, 0, 1},
        {&O::arcade_mode, 0, 1},
        {&O::arcade_height, 1, 100},
        {&O::arcade_distance, 1, 100},
    };
    // A speed multiplier of 0 would stop every ship, and some code divides by it.
    static const Range<O, float> float_ranges[] = {
        {&O::min_vegetation_size, 7, 50}, {&O::min_animal_size, 7, 50},    {&O::nebula_factor, 0, 1},
        {&O::nebula_lighting, 0, 1},      {&O::speed_multiplier, 0.5f, 3},
    };
    limit(record, ranges);
    limit(record, float_ranges);
}

// Three values aren't the player's choice: they are the same in every game.
void in_load_user_options() {
    load_settings("user/user.sav", op_user_options);
    op_user_options.always_one = 1;
    op_user_options.waves = 0;
    in_designer_restricted = 1;
}

void in_load_options() {
    constexpr int32_t LARGE = 1024, SMALL = 512;  // texels
    in_load_video_options();
    in_load_input_options();
    if (!in_default_settings) op_load_keyboard_map();  // the other functions check this themselves
    in_load_window_options();
    in_load_user_options();
    OPT_user_options& user = op_user_options;
    op_video_options.planet_edge = user.large_planet ? LARGE : SMALL;
    op_video_options.near_planet_edge = user.large_near_planet ? LARGE : SMALL;
    op_video_options.nebula_edge = user.large_nebula ? LARGE : SMALL;
    op_video_options.atmosphere_edge = user.large_atmosphere ? LARGE : SMALL;
    // Settings that are still -1 have never been chosen. surface_detail may stay -1, which has the same
    // effect as 0. No window changes surface_edge.
    if (op_video_options.surface_edge < 0) op_video_options.surface_edge = LARGE;
    if (user.high_altitude_detail < 0) user.high_altitude_detail = 1;
}
