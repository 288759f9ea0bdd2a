#include "starmap/star_labels.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <initializer_list>

#include "device/di_lib.h"
#include "options/options.h"
#include "render/render.h"
#include "screens/screen.h"
#include "starmap/galactic_map.h"
#include "starmap/sky.h"
#include "starmap/star_names.h"
#include "starmap/star_system.h"
#include "ui/language.h"
#include "ui/win.h"

constexpr int LINE = 100;

static int draw_box(std::initializer_list<const char*> lines, size_t characters, int x, int y) {
    for (const char* line : lines) characters = std::max(characters, strlen(line));
    wn_draw_bevel_box(x, y, int(characters) * wn_char_width + 4, int(lines.size()) * wn_char_height + 5,
                      op_window_options.frame, 0);
    y += 4;
    for (const char* line : lines) {
        rndd_draw_text(line, op_window_options.text, x + 2, y);
        y += wn_char_height;
    }
    return int(characters);
}

void gl_draw_star_label(int star, int x, int y, bool show_fuel) {
    if (star == -1) return;
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    char name[GL_STAR_NAME_SIZE], spectra[8], radius[LINE], distance[LINE], fuel[LINE] = "";
    gldb_det_star_name(s, name);
    gldb_det_star_spectra(s, spectra);
    snprintf(radius, LINE, "%s %f", ln_text("Radius  "), double(s.radius));
    snprintf(distance, LINE, "%s %f", ln_text("Distance"),
             double(gldb_det_star_distance(sl_cur_star_id, star)));
    if (show_fuel)
        snprintf(fuel, LINE, "%s %d %s", ln_text("Fuel    "), gl_det_jump_fuel(star), ln_text("Tons"));
    const int width = draw_box({name, spectra, radius, distance}, strlen(fuel), x + 12, y - 4);
    if (show_fuel) draw_box({fuel}, size_t(width), x + 12, y + 4 * wn_char_height + 1);
}

void gl_draw_planet_label(const PLT_planet& body, int x, int y) {
    char name[LINE], radius[LINE], cities[LINE], people[LINE];
    snprintf(name, LINE, "%-20s : %s", ln_text("Planet"), body.name);
    snprintf(radius, LINE, "%-20s : %d", ln_text("Radius"), int(body.radius));
    snprintf(cities, LINE, "%-20s : %d", ln_text("Number of Cities"), body.city_count);
    snprintf(people, LINE, "%-20s : %u", ln_text("Population"), body.population);
    draw_box({name, radius, cities, people}, 0, x + 12, y - 4);
}

void gl_draw_sky_labels(const RNT_view& view) {
    constexpr int LABELS = 100;
    if (!di_key_held(kb_main_keys[KB_MAIN_SHOW_LABELS])) return;
    for (int i = LABELS - 1; i >= 0; --i) {  // the brightest on top
        MTT_vector v = gl_bright_stars[i].point;
        mt_unrotate_point(v, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
        if (v.z <= 0) continue;
        const float scale = view.focal_length / v.z;
        const float x = float(view.left + view.right) / 2 + v.x * scale;
        const float y = float(view.top + view.bottom) / 2 + v.y * scale;
        if (x < float(view.left) || x >= float(view.right) || y < float(view.top) || y >= float(view.bottom))
            continue;
        gl_draw_star_label(gl_bright_stars[i].star, int(x), int(y), false);
    }
}
