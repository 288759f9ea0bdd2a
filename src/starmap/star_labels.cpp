#include "starmap/star_labels.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <initializer_list>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "galaxy/sky.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "starmap/galactic_map.h"
#include "ui/language.h"
#include "ui/win.h"

constexpr int LINE = 100;  // room for a line of text

static int det_longest(std::initializer_list<const char*> lines) {
    size_t longest = 0;
    for (const char* line : lines) longest = std::max(longest, strlen(line));
    return int(longest);
}

// Returns the x at which a label begins: to the right of this point, or to its left if there is no room.
static int det_label_x(int x, int characters) {
    constexpr int GAP = 14;
    const int width = characters * wn_char_width;
    return x + GAP + width < d3d_screen_width ? x + GAP : x - GAP - width;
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
    const int characters = det_longest({name, spectra, radius, distance, fuel});
    const int fuel_below = 4 * wn_char_height + 5;  // how far the box with the fuel lies below the first box
    x = det_label_x(x, characters);
    // Move the label's two boxes up if they would cross the lower edge of the screen. The label of a star
    // below the edge stays outside.
    if (y < d3d_screen_height) y = std::min(y, d3d_screen_height - fuel_below - wn_char_height - 1);
    constexpr uint32_t BLACK = 0;
    wn_draw_label({name, spectra, radius, distance}, x, y, BLACK, characters);
    if (show_fuel) wn_draw_label({fuel}, x, y + fuel_below, BLACK, characters);
}

void gl_draw_planet_label(const PLT_planet& body, int x, int y) {
    char name[LINE], radius[LINE], cities[LINE], people[LINE];
    snprintf(name, LINE, "%-20s : %s", ln_text("Planet"), body.name);
    snprintf(radius, LINE, "%-20s : %d", ln_text("Radius"), int(body.radius));
    snprintf(cities, LINE, "%-20s : %d", ln_text("Number of Cities"), body.city_count);
    snprintf(people, LINE, "%-20s : %u", ln_text("Population"), body.population);
    const int characters = det_longest({name, radius, cities, people});
    wn_draw_label({name, radius, cities, people}, det_label_x(x, characters), y, 0);
}

void gl_draw_sky_labels(const RNT_view& view) {
    constexpr int LABELS = 100;
    if (!di_key_held(kb_main_keys[KB_MAIN_SHOW_LABELS])) return;
    for (int i = LABELS - 1; i >= 0; --i) {       // the brightest star comes last, so its label is on top
        MTT_vector v = gl_bright_stars[i].point;  // on the sphere around the camera that shows the sky
        mt_unrotate_point(v, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
        if (v.z <= 0) continue;  // behind the camera
        const float scale = view.focal_length / v.z;
        const float x = float(view.left + view.right) / 2 + v.x * scale;
        const float y = float(view.top + view.bottom) / 2 + v.y * scale;
        if (x < float(view.left) || x >= float(view.right) || y < float(view.top) || y >= float(view.bottom))
            continue;
        constexpr bool SHOW_FUEL = false;  // only the galactic map shows the fuel for a jump
        gl_draw_star_label(gl_bright_stars[i].star, int(x), int(y), SHOW_FUEL);
    }
}
