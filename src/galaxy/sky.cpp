#include "galaxy/sky.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>
#include <vector>

#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "galaxy/galaxy_db.h"
#include "mesh/poly_def.h"

int* gl_border_index;
int gl_border_count;
GLT_bright_star* gl_bright_stars;
uint16_t gl_bright_sky_row = INT_NO_MODEL, gl_faint_sky_row = INT_NO_MODEL;

// ---- near stars and border systems

// Stars that are equal in the field follow by their index, so that the order is the same everywhere.
static void sort_stars(int* index, float GLT_galaxy_db::*field) {
    std::vector<std::pair<float, int>> stars(static_cast<size_t>(gl_star_count));
    for (int i = 0; i < gl_star_count; ++i) stars[size_t(i)] = {gl_galaxy_db[i].*field, i};
    std::sort(stars.begin(), stars.end());
    for (const auto& star : stars) *index++ = star.second;
}

void gl_sort_near_stars(int star) {
    for (int i = 0; i < gl_star_count; ++i) gl_galaxy_db[i].parallax = gldb_det_star_distance(star, i);
    sort_stars(gl_near_index, &GLT_galaxy_db::parallax);
}

// Contracts draw systems by their place in this list, so its order counts.
static void remove_repeats(int* list, int& count) {
    for (int i = 0; i < count; ++i)
        for (int k = i + 1; k < count;)
            if (list[k] == list[i])
                list[k] = list[--count];
            else
                ++k;
}

void gl_create_border_stars() {
    static const int BORDER_HIP[] = {60866, 54400, 60994, 63257, 64150, 64262, 63467, 59827,
                                     61633, 55705, 55013, 60965, 54418, 61329, 64895, 64754,
                                     65121, 62016, 61878, 61632, 56489, 57688};
    constexpr float RANGE = 8;  // parsecs
    gl_border_count = 0;
    for (const int hip : BORDER_HIP) {
        const int from = gldb_find_hip_id(hip);
        if (from == -1) continue;
        for (int i = 0; i < gl_star_count && gl_border_count < GL_MAX_STARS; ++i)
            if (gldb_det_star_distance(from, i) <= RANGE) gl_border_index[gl_border_count++] = i;
    }
    remove_repeats(gl_border_index, gl_border_count);
    for (int i = 0; i < gl_border_count; ++i)
        ut_diag("\nBorder Star %5.5d -> %d", gl_border_index[i], sl_det_system_race(gl_border_index[i]));
}

// ---- the sky

void gl_init_sky() {
    gl_border_index = in_malloc_array<int>(GL_MAX_STARS, "Galactic Border Indexes");
    gl_bright_stars = in_malloc_array<GLT_bright_star>(GL_BRIGHT_STARS, "Bright Stars");
    for (uint16_t* row : {&gl_faint_sky_row, &gl_bright_sky_row}) {
        INT_d3d_poly_def* model;
        uint8_t size_class;
        const uint16_t free_row = sp_find_free_poly_def_table();
        if (free_row == INT_NO_MODEL || sp_find_free_poly_def(GL_FAINT_STARS, model, size_class)) return;
        in_poly_table[free_row] = {size_class, model};
        model->vertex_count = 1;  // taken
        ut_copy_text(model->name, sizeof model->name, "GM STARS");
        *row = free_row;
    }
}

namespace {
// Where a class of stars lies in the two pictures.
struct Star_look {
    const char* letters;
    int column;            // of sun.bmp
    float u_cell, v_cell;  // of star.bmp
};
}  // namespace
static const Star_look& find_look(uint8_t letter) {
    constexpr float CELL = 100 / 255.0f, LAST_CELL = 150 / 255.0f;
    static const Star_look looks[] = {
        {"Gg", 1, 0, CELL},
        {"A", 0, 0, 0},
        {"CMNm", 2, CELL, CELL},
        {"KRk", 3, CELL, CELL},
        {"F", 4, LAST_CELL, LAST_CELL},
        {"B", 5, CELL, 0},
        {"O", 6, CELL, 0},
    };
    for (const Star_look& look : looks)
        if (letter && strchr(look.letters, letter)) return look;
    return looks[0];
}

namespace {
// The magnitudes of some stars in a row, brightest first, as 1 down to 0.
struct Brightness {
    float brightest, span;
    Brightness(int first, int end) {
        brightest = gl_galaxy_db[gl_galactic_index[first]].app_mag;
        span = gl_galaxy_db[gl_galactic_index[std::min(end, gl_star_count - 1)]].app_mag - brightest;
    }
    double operator()(const GLT_galaxy_db& star) const {
        return span > 0 ? (span - (star.app_mag - brightest)) / span : 1;
    }
};
}  // namespace

// Stars in the very place of the viewer get this too, and no place in the sky.
constexpr float INVISIBLE = 100;

static void det_app_magnitudes(int from) {
    for (int i = 0; i < gl_star_count; ++i) {
        const float distance = gldb_det_star_distance(from, i);
        GLT_galaxy_db& star = gl_galaxy_db[i];
        star.app_mag = distance > 0 ? float(5 * log10(double(distance) / 10) + star.abs_mag) : INVISIBLE;
    }
    sort_stars(gl_galactic_index, &GLT_galaxy_db::app_mag);
}

static MTT_vector det_direction(const GLT_galaxy_db& from, const GLT_galaxy_db& star) {
    MTT_vector d = {star.x - from.x, star.y - from.y, star.z - from.z};
    mt_divide_vector(d, mt_vector_length(d));
    return d;
}

constexpr float SKY_RADIUS = 1'000;

// A triangle for each, which shows one cell of the picture; the glow in it stands on the star's direction.
static void fill_bright_sky(const GLT_galaxy_db& from, int count, INT_d3d_poly_def& model) {
    constexpr float CELL_SIZE = 0.382f;
    const Brightness brightness(0, GL_BRIGHT_STARS);
    for (int i = 0; i < count; ++i) {
        const int index = gl_galactic_index[i];
        const GLT_galaxy_db& star = gl_galaxy_db[index];
        const MTT_vector to = det_direction(from, star);
        int32_t x, y, z;
        mt_det_vector_angles(to, nullptr, x, y, z);
        const Star_look& look = find_look(star.spectra[0].letter);
        const float size = float(brightness(star) * 4 + 3);
        const float corners[3][4] = {
            {-size, -size, 0, 0}, {-size, 3 * size, 0, CELL_SIZE}, {3 * size, -size, CELL_SIZE, 0}};
        for (int k = 0; k < 3; ++k) {
            MTT_vector p = {corners[k][0], corners[k][1], SKY_RADIUS};
            mt_rotate_point(p, x, y, z);
            model.vertices[i * 3 + k] = {
                p.x, p.y, p.z, -to.x, -to.y, -to.z, look.u_cell + corners[k][2], look.v_cell + corners[k][3]};
            model.indices[i * 3 + k] = uint16_t(i * 3 + k);
        }
        gl_bright_stars[i] = {index, {0, 0, SKY_RADIUS}};
        mt_rotate_point(gl_bright_stars[i].point, x, y, z);
    }
    model.index_count = count * 3;
    model.vertex_count = count * 3;
}

static void fill_faint_sky(const GLT_galaxy_db& from, int count, INT_d3d_poly_def& model) {
    constexpr int RAMP_LEFT = 202, RAMP_WIDTH = 5, RAMP_HEIGHT = 95;  // texels
    model.vertex_count = count;
    if (!count) return;
    const Brightness brightness(GL_BRIGHT_STARS, GL_BRIGHT_STARS + GL_FAINT_STARS);
    for (int i = 0; i < count; ++i) {
        const GLT_galaxy_db& star = gl_galaxy_db[gl_galactic_index[GL_BRIGHT_STARS + i]];
        const MTT_vector to = det_direction(from, star);
        const int column = RAMP_LEFT + find_look(star.spectra[0].letter).column * RAMP_WIDTH;
        model.vertices[i] = {to.x * SKY_RADIUS,
                             to.y * SKY_RADIUS,
                             to.z * SKY_RADIUS,
                             -to.x,
                             -to.y,
                             -to.z,
                             float(column / 255.0),
                             float(brightness(star) * RAMP_HEIGHT / 255)};
    }
}

void gl_create_distant_stars(int star) {
    det_app_magnitudes(star);
    int visible = 0;  // as far as the sky needs to know
    while (visible < std::min(gl_star_count, GL_BRIGHT_STARS + GL_FAINT_STARS) &&
           gl_galaxy_db[gl_galactic_index[visible]].app_mag < INVISIBLE)
        ++visible;
    const int bright = std::min(visible, GL_BRIGHT_STARS);
    for (int i = 0; i < GL_BRIGHT_STARS; ++i) gl_bright_stars[i].star = -1;
    INT_d3d_poly_def* models[2] = {sp_find_model(gl_bright_sky_row), sp_find_model(gl_faint_sky_row)};
    if (models[0]) fill_bright_sky(gl_galaxy_db[star], bright, *models[0]);
    if (models[1]) fill_faint_sky(gl_galaxy_db[star], visible - bright, *models[1]);
    const char* const pictures[2] = {"textures/star.bmp", "textures/sun.bmp"};
    for (int i = 0; i < 2; ++i) {
        if (!models[i]) continue;
        models[i]->texture = uint16_t(std::max(0, bm_find_texture(pictures[i])));
        sp_fill_static_buffers(*models[i]);
        models[i]->vertex_count = std::max(1, models[i]->vertex_count);  // an empty sky stays taken
    }
}
