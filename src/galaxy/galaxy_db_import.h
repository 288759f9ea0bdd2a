// galaxy_db_import.h: fills the star database straight from published catalogues, in place of the star table.
//
// The game doesn't; `tools/inspect import` shows what comes of it. `stars` is gl_galaxy_db. A file that can't
// be read ends the program; stars that are no use are left out.
#pragma once
#include "galaxy/galaxy_db.h"

// ---- galaxy_db_hipp.cpp: records of fixed length
// The Hipparcos main catalogue. The stars stay in its order, with Sol last.
void gldbhp_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
// Bayer and Flamsteed designations by Hipparcos number: call gldb_create_hipparcos_table first.
void gldbhp_read_designation_file(const char* path, GLT_galaxy_db* stars);
void gldbhp_add_common_name(const char* path, GLT_galaxy_db* stars);  // by HD number; a star keeps its first
void gldbhp_construct_corvane_db(const char* path);  // writes no stars, only a note of what that would take

// ---- galaxy_db_bk.cpp: a heading, then one star a line with commas between its fields. Sorts by x.
void gldbbk_read_galaxy_file(const char* path, GLT_galaxy_db* stars);
