#include "galaxy/system_text.h"

#include <cstdio>

#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"

void sl_print_system(int star, uint32_t time, std::string& text) {
    sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, time,
                             SL_PREVIEW);
    for (int i = 1; i < gl_planet_count; ++i) {  // body 0 is the sun
        const PLT_planet& body = gl_planets[i];
        char line[200];
        const int length =
            snprintf(line, sizeof line, "%d\t%d\t%s\t%d\t%d\t%d\t%.0f\t%u\t%u\t%d\t%d\t%d\n", body.hip_id,
                     body.body_id, body.name, body.type, body.parent, body.moon_count, double(body.radius),
                     body.orbit_period, body.day_length, body.city_count, body.base_count, body.station_type);
        text.append(line, size_t(length));
    }
}

SLT_galaxy_sum sl_sum_systems(int step) {
    SLT_galaxy_sum result = {0, UT_EMPTY_CHECKSUM};
    std::string text;
    int stars = 0;
    for (int hip = 0; hip < GL_MAX_STARS; ++hip) {  // all Hipparcos numbers are below GL_MAX_STARS
        if (gl_hip_index[hip] == -1 || stars++ % step) continue;
        text.clear();
        sl_print_system(gl_hip_index[hip], 0, text);
        result.sum = ut_add_to_checksum(result.sum, text.data(), text.size());
        ++result.systems;
    }
    return result;
}
