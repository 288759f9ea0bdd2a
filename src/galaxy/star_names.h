// star_names.h: the names and colours of stars, the search for a star by name, and the danger levels that
// follow from a system's distance to the home stars.
#pragma once
#include <cstdint>

#include "galaxy/galaxy_db.h"

struct PLT_planet;

constexpr int GL_STAR_NAME_SIZE = 48, GL_PLANET_NAME_SIZE = 100;
extern const char* const gldb_greek_names[24];
extern const char* const gldb_constellation_names[89];  // in the form used after a letter or number: Cygni

// Writes the star's best known name into `text`. A name with a constellation ends with a space, such as
// "61 Cygni ".
void gldb_det_star_name(const GLT_galaxy_db& star, char text[GL_STAR_NAME_SIZE]);
// Writes the star's name, the number of the planet, the letter of the moon and, in brackets, the body's own
// name into `text`, such as "SOL 3A ( Luna)".
void gldb_det_planet_name(int star, const PLT_planet& body, char text[GL_PLANET_NAME_SIZE]);
void gldb_det_star_spectra(const GLT_galaxy_db& star, char text[8]);  // such as "G2V"
// Finds the star that a player means, by name, by designation ("61 Cygni"), or by its number in one of the
// catalogues BD, CD, CPD, HD and Hipparcos. Returns its index, or -1 if there is none.
int gldb_find_star_name(const char* typed);

// Returns the colour in which the maps show stars of a spectral class, as 0x00RRGGBB.
uint32_t gldb_det_star_colour(char letter);
// Returns the radius of the star on the galactic map, with its glow, in parsecs.
float gldb_det_star_map_size(const GLT_galaxy_db& star);

// How strong the navy, pirates, alien raiders and the police are in a star's system, from 0 (none) to 5.
int gldb_det_navy_level(int star);
int gldb_det_crime_level(int star);
int gldb_det_raider_level(int star);
int gldb_det_police_level(int star);
