// star_names.h: what a star is called and how it looks on the map, the search for a typed name, and the four
// levels that follow from a system's distance to the home stars.
#pragma once
#include <cstdint>

#include "galaxy/galaxy_db.h"

struct PLT_planet;

constexpr int GL_STAR_NAME_SIZE = 48, GL_PLANET_NAME_SIZE = 100;
extern const char* const gldb_greek_names[24];
extern const char* const gldb_constellation_names[89];  // "of" them: Cygni, Centauri

// The best known name. One made of a constellation ends with a blank: "61 Cygni ".
void gldb_det_star_name(const GLT_galaxy_db& star, char text[GL_STAR_NAME_SIZE]);
// "SOL 3A ( Luna)": star, planet, letter of the moon, and its own name if it has one.
void gldb_det_planet_name(int star, const PLT_planet& body, char text[GL_PLANET_NAME_SIZE]);
void gldb_det_star_spectra(const GLT_galaxy_db& star, char text[8]);  // "G2V"
// The star that a player means: by name, constellation, or BD, CD, CPD, HD or Hipparcos number. -1 none.
int gldb_find_star_name(const char* typed);

uint32_t gldb_det_star_colour(char letter);               // 0x00RRGGBB by spectral class
float gldb_det_star_map_size(const GLT_galaxy_db& star);  // of its sprite on the galactic map

// 0 to 5
int gldb_det_navy_level(int star);
int gldb_det_crime_level(int star);
int gldb_det_raider_level(int star);
int gldb_det_police_level(int star);
