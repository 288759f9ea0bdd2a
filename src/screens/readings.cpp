#include "screens/readings.h"

#include <algorithm>
#include <cmath>
#include <cstdarg>
#include <cstdio>

#include "base/options.h"
#include "career/economy.h"
#include "ships/hw_ship.h"
#include "ui/language.h"
#include "weapons/debris.h"

SCT_text sc_write(const char* format, ...) {
    SCT_text line;
    va_list values;
    va_start(values, format);
    vsnprintf(line.text, sizeof line.text, format, values);
    va_end(values);
    return line;
}

SCT_text sc_write_whole(double number) {
    constexpr double MOST = 9e18;  // nearly the largest 64-bit integer
    return sc_write("%lld", std::isnan(number) ? 0 : static_cast<long long>(std::clamp(number, -MOST, MOST)));
}

SCT_text sc_write_speed(float speed) {
    const int32_t tenths = mt_truncate(float(10 * fabs(double(speed / op_user_options.speed_multiplier))));
    return sc_write("%s%d.%d", speed < 0 && tenths ? "-" : "", tenths / 10, tenths % 10);  // never "-0.0"
}

double sc_det_range(const MTT_vector& position) {
    return mt_det_distance(hwsh_player().object->position, position);
}

const char* sc_det_contents_name(const HWEXT_debris& debris) {
    // `cargo.group` is the number of the group in a market (EC_COMMODITIES and so on) plus HWEX_COMMODITY.
    const int group = debris.cargo.group - int(HWEX_COMMODITY);
    const bool known = group >= 0 && group < EC_GROUPS && debris.cargo.item < EC_GROUP[group].used;
    return known ? ec_find_good_name(group, debris.cargo.item) : ln_text("UNKNOWN");
}

uint32_t sc_det_debris_mass(const HWEXT_debris& debris) {
    return debris.cargo.units * debris.cargo.tons_per_unit;
}

// Debris has two motions: an explosion has thrown it, and it drifts.
float sc_det_debris_speed(const HWEXT_debris& debris) {
    const MTT_vector thrown = mt_scale_vector(debris.thrown.direction, debris.thrown.speed);
    return mt_vector_length(mt_add_vector(thrown, debris.drift.direction, debris.drift.speed));
}
