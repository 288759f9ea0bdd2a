// galaxy_db_import.h: fills the star database from published catalogues.
//
// Only `tools/inspect import` uses these functions; the game reads its own star table instead. The parameter
// `stars` is always gl_galaxy_db. If a file can't be read, the program ends with a message. Stars are left
// out if they are too far away, or lack a Hipparcos number, a spectral class or usable measurements.
#pragma once
#include "galaxy/galaxy_db.h"

// ---- catalogues whose records all have the same length (the code is in galaxy_db_hipp.cpp)
// Reads the Hipparcos main catalogue. The stars stay in the catalogue's order, and Sol comes last.
void gldbhp_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
// Reads Bayer and Flamsteed designations and sets them in the stars with the same Hipparcos number. Call
// gldb_create_hipparcos_table first.
void gldbhp_read_designation_file(const char* path, GLT_galaxy_db* stars);
// Reads common names and gives them to the stars with the same HD number, unless a star already has a name.
void gldbhp_add_common_name(const char* path, GLT_galaxy_db* stars);
// Unfinished: should write the star database to a file, but writes only two notes for programmers into it.
void gldbhp_construct_corvane_db(const char* path);

// ---- a catalogue with one star in each line and commas between the fields (the code is in galaxy_db_bk.cpp)
// Reads a catalogue that combines several others, so each star has several numbers. Sorts the stars by x.
void gldbbk_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
