#include "galaxy/galaxy_db.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/utility.h"
#include "galaxy/star_system.h"

GLT_galaxy_db* gl_galaxy_db;
int gl_star_count;
int gl_sol_index = -1, gl_alien_home_index = -1;
int *gl_x_index, *gl_hip_index, *gl_galactic_index, *gl_near_index;

// ---- physical fields

// Guesses a star's luminosity class. The brightest stars have the lowest magnitudes.
static int det_lum_class(char letter, float abs_mag) {
    enum { Ia, Ib, II, III, IV, V };
    // Class V are the dwarfs.
    const auto choose = [abs_mag](double dwarf_mag, double middle_mag, int middle_class,
                                  int bright_class) -> int {
        return abs_mag > dwarf_mag ? V : abs_mag > middle_mag ? middle_class : bright_class;
    };
    switch (letter) {  // the star table also has lower-case letters, g, k and m, for the same classes
        case 'A': return choose(3, 1, IV, II);
        case 'B': return choose(-2, -3, II, Ib);
        case 'F': return choose(2, 0, II, Ib);
        case 'G':
        case 'g': return choose(2.5, -3, II, Ib);
        case 'K':
        case 'R':
        case 'k': return choose(3, -2, II, Ib);
        case 'M':
        case 'N':
        case 'm': return choose(2, -3, II, Ia);
        case 'O': return choose(-1, -3, II, Ia);
        default: return II;
    }
}

void gldb_set_default_lum_class(GLT_galaxy_db* stars) {
    constexpr uint8_t GUESSED = 0xf0;  // these bits mark a guess; only the low four bits are read
    constexpr uint8_t MIDDLE_SUBCLASS = 5;
    for (int i = 0; i < gl_star_count; ++i) {
        for (int k = 0; k < stars[i].spectra_count; ++k) {
            GLT_spectra& spectra = stars[i].spectra[k];
            if (spectra.subclass == GL_UNKNOWN_SPECTRUM) spectra.subclass = GUESSED | MIDDLE_SUBCLASS;
            if (spectra.luminosity == GL_UNKNOWN_SPECTRUM)
                spectra.luminosity = uint8_t(GUESSED | det_lum_class(char(spectra.letter), stars[i].abs_mag));
        }
    }
}

// The result is in kelvin.
static double gldb_det_star_temperature(char letter) {
    switch (letter) {
        case 'A': return 11'000;
        case 'B': return 22'000;
        case 'C': return 4'000;
        case 'F': return 7'500;
        case 'G':
        case 'g': return 6'000;
        case 'M':
        case 'N':
        case 'm': return 3'500;
        case 'O': return 25'000;
        default: return 5'000;
    }
}

void gldb_calc_radius_luminosity(GLT_galaxy_db* stars) {
    constexpr double SOL_MAGNITUDE = 4.8, SOL_TEMPERATURE = 5'800;  // absolute magnitude; kelvin
    for (int i = 0; i < gl_star_count; ++i) {
        GLT_galaxy_db& star = stars[i];
        // A star whose magnitude is lower by 5 gives 100 times as much light.
        const double luminosity = pow(10, -0.4 * (star.abs_mag - SOL_MAGNITUDE));
        const double coolness = SOL_TEMPERATURE / gldb_det_star_temperature(char(star.spectra[0].letter));
        // The light of a star grows with the square of its radius and the fourth power of its temperature.
        star.radius = float(sqrt(luminosity) * coolness * coolness);
        star.luminosity = float(luminosity);
    }
}

// ---- finding stars

void gldb_create_hipparcos_table() {
    std::fill_n(gl_hip_index, GL_MAX_STARS, -1);
    for (int i = 0; i < gl_star_count; ++i) {
        const int hip = gl_galaxy_db[i].hip;
        if (hip >= 0 && hip < GL_MAX_STARS && gl_hip_index[hip] == -1)
            gl_hip_index[hip] = i;
        else
            UT_ERROR("Duplicate DB entries for Hipparcos ID %d", hip);
    }
}

void gldb_create_x_index() {
    std::fill_n(gl_x_index, GL_X_SLICES, -1);
    for (int i = 0; i < gl_star_count; ++i) {
        const int slice = int(floor(gl_galaxy_db[i].x)) + GL_X_SLICES / 2;
        if (slice < 1 || slice >= GL_X_SLICES)
            UT_ERROR("Out of Range gal_index %d from %d : position %f", slice, i, double(gl_galaxy_db[i].x));
        else if (gl_x_index[slice] == -1)
            gl_x_index[slice] = i;
    }
}

int gldb_find_hip_id(int hip) {
    const int star = hip >= 0 && hip < GL_MAX_STARS ? gl_hip_index[hip] : -1;
    if (star == -1) UT_ERROR("Unable to Find Hipparcos ID %d", hip);
    return star;
}

int gldb_find_hd_id(int hd) {
    for (int i = 0; i < gl_star_count; ++i)
        if (gl_galaxy_db[i].hd == hd) return i;
    return -1;
}

// ---- distances of stars, and the races that own them

float gldb_det_star_distance(int a, int b) {
    const GLT_galaxy_db &p = gl_galaxy_db[a], &q = gl_galaxy_db[b];
    // Subtract the coordinates as floats. Doubles would give slightly different distances, and a system that
    // is almost as near to Sol as to the aliens' home star could then get another owner (sl_det_system_race).
    const double x = q.x - p.x, y = q.y - p.y, z = q.z - p.z;
    return float(sqrt(x * x + y * y + z * z));
}

float sl_det_sol_distance(int star) {
    return gldb_det_star_distance(star, gl_sol_index);
}

float sl_det_alien_distance(int star) {
    return gldb_det_star_distance(star, gl_alien_home_index);
}

int sl_det_system_race(int star, float* home_distance, float* sol_distance) {
    constexpr float REACH = 30;  // parsecs: how far from its home star a race can own systems
    const float sol = sl_det_sol_distance(star), alien = sl_det_alien_distance(star);
    const int race = sol > REACH && alien > REACH ? SL_UNOWNED : sol < alien ? SL_HUMAN : SL_ALIEN;
    if (home_distance) *home_distance = race == SL_ALIEN ? alien : sol;
    if (sol_distance) *sol_distance = sol;
    return race;
}
