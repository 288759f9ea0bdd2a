// galaxy_db_local.h: functions that the readers of the star table and of the published catalogues share.
#pragma once
#include <cstdio>

#include "galaxy/galaxy_db.h"

// ---- files
// Open and close a file. On failure they end the program with a message that names the function `reader`.
FILE* gldb_open_file(const char* reader, const char* path, const char* mode);
void gldb_close_file(const char* reader, const char* path, FILE* file);

// ---- lines
// Reads a line without its line feed, and cuts off what doesn't fit into `size` bytes. Returns false if the
// file ended before a line feed; `line` then holds the text up to the end of the file.
bool gldb_read_line(FILE* file, char* line, size_t size);
// Remove spaces from the start or the end of a text. Unless `length` is 0, they only look at the first
// `length` characters.
void gldb_trim_left(char* text, size_t length = 0);
void gldb_trim_right(char* text, size_t length = 0);

// One column of a line with fixed columns. A column can hold several numbers: after a number has been read,
// `at` points to the text behind this number.
struct GLT_column {
    const char *at, *end;  // the next character to read; the end of the column
    GLT_column(const char* line, int offset, int width) : at(line + offset), end(at + width) {}
    // Skips spaces and returns the next character without reading it, or 0 at the end of the column.
    char peek() {
        while (at < end && *at == ' ') ++at;
        return at < end ? *at : char(0);
    }
};
// Reads a decimal number of up to 12 characters. Returns 0 if there is none.
double gldb_read_number(GLT_column& column);

// ---- stars
// Returns a star record in which every number, name and spectral class is marked as unknown.
GLT_galaxy_db gldb_det_empty_star();
// Computes the star's position from `ra`, `dc` and `parallax` (here a distance in parsecs). Returns false if
// the star can't be used: it has no spectral class or Hipparcos number, or is too far away.
bool gldb_place_star(GLT_galaxy_db& star);
struct GLT_measures {
    GLT_column ra, dc, parallax, magnitude;
};
// Reads these columns of a line into a star whose number and spectral class are already set, and computes its
// position. Returns false if the star can't be used: gldb_place_star refuses it, or its parallax or magnitude
// is missing. Without right ascension or declination the program ends with a message. `line_number` is for
// messages only.
bool gldb_read_measures(GLT_measures columns, int line_number, GLT_galaxy_db& star);

enum GLT_order { GL_AS_READ, GL_SORTED_BY_X };
// Every function that reads stars from a file calls this at its end. Computes the remaining fields of the
// gl_star_count stars that were read, and adds Sol. With GL_SORTED_BY_X, also sorts the stars by x. Lists all
// stars in gl_galactic_index and gl_near_index, which are sorted later.
void gldb_complete_stars(GLT_galaxy_db* stars, GLT_order order);

// ---- texts of the published catalogues
// Reads a spectral type such as "F8/G0V" and adds its parts to the star's list, as long as there is room.
void gldb_parse_spectra(const char* text, GLT_galaxy_db& star);
// These two functions read a star's designation, and set its Flamsteed number, Bayer number, Greek letter and
// constellation. The first function understands "9Alp CMa" and "119 Tauri", the second "pi.05 Ori" and "61
// Cyg".
void gldb_parse_designation(const char* text, GLT_galaxy_db& star);
void gldbhp_parse_designation(const char* text, GLT_galaxy_db& star);
