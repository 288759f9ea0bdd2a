// galaxy_db.h: the stars of the galaxy, and which race owns their systems.
//
// gl_galaxy_db holds all stars. It is read once at start-up and sorted by x. The game and its saved games
// name a star by its index in this array; system files name it by its Hipparcos number.
#pragma once
#include <cstdint>

constexpr int GL_MAX_STARS = 130'000;  // Hipparcos numbers are smaller than this, too
constexpr int GL_X_SLICES = 2'000;  // for fast searches, the galaxy is cut into slices of one parsec along x
constexpr int GL_ALIEN_HOME_HIP = 59803;  // Hipparcos number of the aliens' home star, Gienah

constexpr uint16_t GL_NO_NUMBER = 0xffff;      // a part that is missing in a star's designation
constexpr uint32_t GL_NO_DM = 0xffff'ffff;     // a star has no Durchmusterung number
constexpr uint8_t GL_UNKNOWN_SPECTRUM = 0xff;  // value of each field of GLT_spectra if it isn't known

// The spectral class of a star, such as G2V. Only the low four bits of subclass and luminosity count.
struct GLT_spectra {
    uint8_t letter;      // 'O', 'B', 'A', 'F', 'G', 'K', 'M', 'C', 'R', 'N', 'g', 'k' or 'm'
    uint8_t subclass;    // 0 (hottest) to 9
    uint8_t luminosity;  // 0 Ia (brightest), 1 Ib, 2 II, 3 III, 4 IV, 5 V, 6 VI
};

struct GLT_galaxy_db {
    uint32_t star_no;  // in which order the stars were read, from 0; the game doesn't use it
    int32_t hip;       // Hipparcos number, which is also the random seed of the star's system; 0 for Sol
    int32_t hd;        // Henry Draper number, -1 for none
    int32_t extra_id;  // number in another catalogue, -1 for none
    // Durchmusterung number, or GL_NO_DM. Bits 0 to 15 hold the star's number within its zone, bits 16 to 23
    // the zone, bits 29 and 30 the catalogue (0 BD, 1 CPD, 2 CD). Bit 31: a southern zone.
    uint32_t dm;
    char gliese[16];  // name in the Gliese catalogue of near stars, or empty
    // Flamsteed and Bayer designations, such as "61 Cygni" and "Alpha 1 Crucis". A missing part is
    // GL_NO_NUMBER.
    uint16_t flamsteed, bayer_no;
    uint16_t constellation, greek;  // indexes in gldb_constellation_names and gldb_greek_names
    char name[32];                  // proper name, such as "Sirius", or empty
    float ra;                       // right ascension, in hours
    float dc;                       // declination, in degrees
    // Despite its name, the distance in parsecs from the star for which gl_sort_near_stars was last called.
    float parallax;
    float app_mag, abs_mag;  // apparent magnitude seen from the current system, and absolute magnitude
    uint8_t spectra_count;   // 1 in the star table; published catalogues can have more
    GLT_spectra spectra[4];
    float extra_value;         // from a catalogue; the game doesn't use this value
    float radius, luminosity;  // relative to Sol
    float x, y, z;             // position in parsecs; Sol is at 0, 0, 0
};
static_assert(sizeof(GLT_galaxy_db) == 136);

extern GLT_galaxy_db* gl_galaxy_db;            // array of GL_MAX_STARS stars
extern int gl_star_count;                      // number of stars in gl_galaxy_db, with Sol
extern int gl_sol_index, gl_alien_home_index;  // home stars of humans and aliens

// ---- indexes of stars. Each is an array of indexes in gl_galaxy_db.
// First star of each of the GL_X_SLICES slices, -1 if the slice is empty. Slice 1000 begins at x = 0.
extern int* gl_x_index;
extern int* gl_hip_index;       // star with each Hipparcos number, -1 if there is none
extern int* gl_galactic_index;  // all stars, the brightest first, as seen from the current system
extern int* gl_near_index;      // all stars, the nearest to the current system first

// ---- start-up. The parameter `stars` is always gl_galaxy_db.
// Reads the star table into gl_galaxy_db and sorts it. If that fails, the program ends with a message.
void gldbaa_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
// Fills in the subclasses and luminosity classes that the star table leaves out.
void gldb_set_default_lum_class(GLT_galaxy_db* stars);
// Computes radius and luminosity of all stars from their magnitudes and spectral classes.
void gldb_calc_radius_luminosity(GLT_galaxy_db* stars);
void gldb_create_hipparcos_table();  // fills gl_hip_index
void gldb_create_x_index();          // fills gl_x_index; the stars must be sorted by x

// ---- questions
// Returns the first star with this Henry Draper number, or -1. This is slow, as it looks at every star.
int gldb_find_hd_id(int hd);
// Returns the star with this Hipparcos number. If there is none, logs an error and returns -1.
int gldb_find_hip_id(int hip);
// These functions return parsecs.
float gldb_det_star_distance(int a, int b);
float sl_det_sol_distance(int star);
float sl_det_alien_distance(int star);
// Returns who owns a star's system: SL_HUMAN if Sol is nearer, SL_ALIEN if the aliens' home star is nearer,
// and SL_UNOWNED if both are more than 30 parsecs away. `home_distance` gets the distance to the owner's home
// star (or to Sol if nobody owns the system), and `sol_distance` the distance to Sol.
int sl_det_system_race(int star, float* home_distance = nullptr, float* sol_distance = nullptr);
