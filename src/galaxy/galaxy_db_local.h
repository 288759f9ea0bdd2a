// galaxy_db_local.h: what the readers of stars share (galaxy_db_read.cpp, galaxy_db_parse.cpp).
#pragma once
#include <cstdio>

#include "galaxy/galaxy_db.h"

// ---- files. One that fails ends the program, with an entry under the reader's name.
FILE* gldb_open_file(const char* reader, const char* path, const char* mode);
void gldb_close_file(const char* reader, const char* path, FILE* file);

// ---- lines
// As much of the next one as fits, without its line feed. False when the file ends before that.
bool gldb_read_line(FILE* file, char* line, size_t size);
// Take blanks away. With a length, they look at no more than so many characters from the text's start.
void gldb_trim_left(char* text, size_t length = 0);
void gldb_trim_right(char* text, size_t length = 0);

// A column of a line. Reading takes the digits that come next and stops at its end.
struct GLT_column {
    const char *at, *end;
    GLT_column(const char* line, int offset, int width) : at(line + offset), end(at + width) {}
    char next() {  // the next character that is no blank, 0 at the end
        while (at < end && *at == ' ') ++at;
        return at < end ? *at : char(0);
    }
};
double gldb_read_number(GLT_column& column);  // of at most 12 characters; 0 when there is none

// ---- stars
GLT_galaxy_db gldb_det_empty_star();  // no numbers, names or class
// From ra, dc and distance. False when the galaxy has no room for it, or it lacks its class or number.
bool gldb_place_star(GLT_galaxy_db& star);
struct GLT_measures {
    GLT_column ra, dc, parallax, magnitude;
};
// Reads them into a star that has its number and class, and places it; false when it is no use. An entry
// without ra or dc ends the program.
bool gldb_read_measures(GLT_measures columns, int entry, GLT_galaxy_db& star);

// The end of every reader: works out the rest for gl_star_count stars, adds Sol, and starts the indexes.
enum GLT_order { GL_AS_READ, GL_SORTED_BY_X };
void gldb_complete_stars(GLT_galaxy_db* stars, GLT_order order);

// ---- texts of the published catalogues
// Adds the components of "F8/G0V" to the star's, as far as they fit.
void gldb_parse_spectra(const char* text, GLT_galaxy_db& star);
// Both set the star's four numbers anew: from "9Alp CMa" or "119 Tauri", and from "pi.05 Ori" or "61 Cyg".
void gldb_parse_designation(const char* text, GLT_galaxy_db& star);
void gldbhp_parse_designation(const char* text, GLT_galaxy_db& star);
