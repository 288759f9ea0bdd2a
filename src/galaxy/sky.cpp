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

// Stars with the same value in this field are sorted by their index, so that every machine gets the same
// order.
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

// Don't change the resulting order, on which contracts depend.
static void remove_repeats(int* list, int& count) {
    for (int i = 0; i < count; ++i)
        for (int k = i + 1; k < count;)
            if (list[k] == list[i])
                list[k] = list[--count];
            else
                ++k;
}

void gl_create_border_stars() {
    // Hipparcos numbers of stars along the border of human space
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

static bool reserve_star_model(uint16_t& row) {
    // A faint star has one vertex, a bright star three.
    static_assert(3 * GL_BRIGHT_STARS == GL_FAINT_STARS);
    constexpr int VERTICES = GL_FAINT_STARS;
    INT_d3d_poly_def* model;
    uint8_t size_class;
    const uint16_t free_row = sp_find_free_poly_def_table();
    if (free_row == INT_NO_MODEL || sp_find_free_poly_def(VERTICES, model, size_class) != 0) return false;
    in_poly_table[free_row] = {size_class, model};
    model->vertex_count = 1;  // 0 would mark the model as free
    ut_copy_text(model->name, sizeof model->name, "GM STARS");
    row = free_row;
    return true;
}

void gl_init_sky() {
    gl_border_index = in_malloc_array<int>(GL_MAX_STARS, "Galactic Border Indexes");
    gl_bright_stars = in_malloc_array<GLT_bright_star>(GL_BRIGHT_STARS, "Bright Stars");
    for (uint16_t* row : {&gl_faint_sky_row, &gl_bright_sky_row})
        if (!reserve_star_model(*row)) return;
}

namespace {
// Where the pictures sun.bmp and star.bmp show the stars of some spectral classes.
struct Star_texture {
    const char* letters;   // the spectral classes
    int column;            // column of sun.bmp with the colours of faint stars
    float u_cell, v_cell;  // left and upper edge of the cell of star.bmp with the glow of bright stars
};
}  // namespace
// Stars of an unknown class look yellow.
static const Star_texture& find_star_texture(uint8_t letter) {
    // star.bmp has five cells with a glow each. Their left and upper edges lie at the texels 0, 100 or 150.
    constexpr float CELL = 100 / 255.0f, LAST_CELL = 150 / 255.0f;  // as texture coordinates
    static const Star_texture textures[] = {
        {"Gg", 1, 0, CELL},
        {"A", 0, 0, 0},
        {"CMNm", 2, CELL, CELL},
        {"KRk", 3, CELL, CELL},
        {"F", 4, LAST_CELL, LAST_CELL},
        {"B", 5, CELL, 0},
        {"O", 6, CELL, 0},
    };
    for (const Star_texture& texture : textures)
        if (letter && strchr(texture.letters, letter)) return texture;
    return textures[0];
}

namespace {
// Converts the magnitudes of a range of gl_galactic_index into brightness: 1 for the brightest star of the
// range, and nearly 0 for the faintest. `end` is the first star after the range.
struct Brightness {
    float brightest, span;  // magnitude of the brightest star; difference to the star at `end`
    Brightness(int first, int end) {
        brightest = gl_galaxy_db[gl_galactic_index[first]].app_mag;
        span = gl_galaxy_db[gl_galactic_index[std::min(end, gl_star_count - 1)]].app_mag - brightest;
    }
    double operator()(const GLT_galaxy_db& star) const {
        return span > 0 ? (span - (star.app_mag - brightest)) / span : 1;
    }
};
}  // namespace

// Magnitude of a star that isn't drawn: the sun of the current system, and any star at the same position.
constexpr float INVISIBLE = 100;

static void set_app_magnitudes(int from) {
    for (int i = 0; i < gl_star_count; ++i) {
        const float distance = gldb_det_star_distance(from, i);
        GLT_galaxy_db& star = gl_galaxy_db[i];
        // The absolute magnitude is the magnitude at a distance of 10 parsecs.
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

// Each star is a triangle that shows one cell of star.bmp, placed so that the glow in this cell stands in the
// star's direction.
static void fill_bright_sky(const GLT_galaxy_db& from, int count, INT_d3d_poly_def& model) {
    // In texture coordinates. The middle of each glow lies a quarter of this from the left and upper edge of
    // its cell.
    constexpr float CELL_SIZE = 0.382f;
    const Brightness brightness(0, GL_BRIGHT_STARS);
    for (int i = 0; i < count; ++i) {
        const int index = gl_galactic_index[i];
        const GLT_galaxy_db& star = gl_galaxy_db[index];
        const MTT_vector to = det_direction(from, star);
        int32_t x, y, z;
        mt_det_vector_angles(to, nullptr, x, y, z);
        const Star_texture& texture = find_star_texture(star.spectra[0].letter);
        const float size = float(brightness(star) * 4 + 3);
        // x, y, u and v of each corner
        const float corners[3][4] = {
            {-size, -size, 0, 0}, {-size, 3 * size, 0, CELL_SIZE}, {3 * size, -size, CELL_SIZE, 0}};
        for (int k = 0; k < 3; ++k) {
            MTT_vector p = {corners[k][0], corners[k][1], SKY_RADIUS};
            mt_rotate_point(p, x, y, z);
            model.vertices[i * 3 + k] = {p.x,
                                         p.y,
                                         p.z,
                                         -to.x,
                                         -to.y,
                                         -to.z,
                                         texture.u_cell + corners[k][2],
                                         texture.v_cell + corners[k][3]};
            model.indices[i * 3 + k] = uint16_t(i * 3 + k);
        }
        gl_bright_stars[i] = {index, {0, 0, SKY_RADIUS}};
        mt_rotate_point(gl_bright_stars[i].point, x, y, z);
    }
    model.index_count = count * 3;
    model.vertex_count = count * 3;
}

// Each star is a point. It takes its colour from sun.bmp, where each spectral class has a column that runs
// from black at its top to white at its bottom.
static void fill_faint_sky(const GLT_galaxy_db& from, int count, INT_d3d_poly_def& model) {
    // The columns of colours in sun.bmp, in texels: left edge of the first column, width and height of each.
    // PICTURE is the size of the whole picture.
    constexpr int COLUMNS_LEFT = 202, COLUMN_WIDTH = 5, COLUMN_HEIGHT = 95, PICTURE = 255;
    model.vertex_count = count;
    if (!count) return;
    const Brightness brightness(GL_BRIGHT_STARS, GL_BRIGHT_STARS + GL_FAINT_STARS);
    for (int i = 0; i < count; ++i) {
        const GLT_galaxy_db& star = gl_galaxy_db[gl_galactic_index[GL_BRIGHT_STARS + i]];
        const MTT_vector to = det_direction(from, star);
        const int column = COLUMNS_LEFT + find_star_texture(star.spectra[0].letter).column * COLUMN_WIDTH;
        model.vertices[i] = {.x = to.x * SKY_RADIUS,
                             .y = to.y * SKY_RADIUS,
                             .z = to.z * SKY_RADIUS,
                             .nx = -to.x,  // the normal points back to the camera
                             .ny = -to.y,
                             .nz = -to.z,
                             .u = float(column / double(PICTURE)),
                             .v = float(brightness(star) * COLUMN_HEIGHT / PICTURE)};
    }
}

void gl_create_distant_stars(int star) {
    set_app_magnitudes(star);  // sorts gl_galactic_index, too: the brightest stars first
    int visible = 0;           // number of stars to draw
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
        models[i]->vertex_count = std::max(1, models[i]->vertex_count);  // 0 would free the model
    }
}
