// galaxy_db.h: the stars of the galaxy, read once at start-up and sorted by x, and who owns them.
//
// A star is named by its index in gl_galaxy_db while the game runs, and by its Hipparcos number in files.
#pragma once
#include <cstdint>

constexpr int GL_MAX_STARS = 130'000;     // Hipparcos numbers lie below it, too
constexpr int GL_X_SLICES = 2'000;        // slices of one parsec, from x = -1000
constexpr int GL_ALIEN_HOME_HIP = 59803;  // Gienah
constexpr uint16_t GL_NO_NUMBER = 0xffff;

struct GLT_spectra {     // 0xff in any of them: unknown
    uint8_t letter;      // 'O', 'B', 'A', 'F', 'G', 'K', 'M', 'C', 'R', 'N', 'g', 'k' or 'm'
    uint8_t subclass;    // low half: 0 to 9
    uint8_t luminosity;  // low half: 0 Ia, 1 Ib, 2 II, 3 III, 4 IV, 5 V, 6 VI
};

struct GLT_galaxy_db {
    uint32_t star_no;  // the slot that its line was read into; sorting leaves it alone
    int32_t hip;       // Hipparcos number, the seed of the star's system; Sol 0
    int32_t hd;        // Henry Draper number, -1 none
    int32_t extra_id;  // of a further catalogue, -1 none
    // Durchmusterung: number, zone << 16, catalogue << 29 (0 BD, 1 CPD, 2 CD), top bit for a southern zone.
    // All bits set: none.
    uint32_t dm;
    char gliese[16];
    uint16_t flamsteed, bayer_no;   // GL_NO_NUMBER: none, also in the next two
    uint16_t constellation, greek;  // rows of gldb_constellation_names and gldb_greek_names
    char name[32];                  // empty when it has none
    float ra;                       // right ascension, hours
    float dc;                       // declination, degrees
    float parallax;                 // parsecs: from Sol, or from the star that gl_sort_near_stars last took
    float app_mag, abs_mag;
    uint8_t spectra_count;
    GLT_spectra spectra[4];
    float extra_value;
    float radius, luminosity;  // Sol's are 1
    float x, y, z;             // parsecs, Sol at the origin
};
static_assert(sizeof(GLT_galaxy_db) == 136);

extern GLT_galaxy_db* gl_galaxy_db;  // GL_MAX_STARS of them
extern int gl_star_count;            // those in use, Sol among them
extern int gl_sol_index, gl_alien_home_index;
extern int* gl_x_index;         // first star of each slice, -1 when it has none; slice = floor(x) + 1000
extern int* gl_hip_index;       // star by Hipparcos number, -1 none
extern int* gl_galactic_index;  // orders of all stars, sorted anew by the sky and the maps
extern int* gl_near_index;

// Reads the star table into gl_galaxy_db and sorts it; galaxy_db_aa.cpp. A table that can't be used ends the
// program.
void gldbaa_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
// The fields that follow from a star's class and magnitude.
void gldb_set_default_lum_class(GLT_galaxy_db* stars);
void gldb_calc_radius_luminosity(GLT_galaxy_db* stars);
void gldb_create_hipparcos_table();
void gldb_create_x_index();

int gldb_find_hd_id(int hd);                 // the first star with that number, -1 none; a search through all
int gldb_find_hip_id(int hip);               // star index; -1 and a line in the error log when unknown
float gldb_det_star_distance(int a, int b);  // parsecs
float sl_det_sol_distance(int star);
float sl_det_alien_distance(int star);
// SL_HUMAN, SL_ALIEN or SL_UNOWNED: whose home star is nearer, nobody's beyond 30 parsecs. Also gives the
// distances to the owner's home star (Sol's when there is no owner) and to Sol.
int sl_det_system_race(int star, float* home_distance = nullptr, float* sol_distance = nullptr);
