// galaxy_edit.h: what the star-system editor does with the system in gl_planets.
//
// All of this changes records only, and keeps numbers, parents and counts right. The editor's windows
// (starmap/galaxy_edit_win.h) build the models anew afterwards.
//
// The editor has a system of its own beside that of the galactic map, so that a look at the map costs no
// changes. gl_planets, with its counts and its sun, is the one that was shown last.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"

constexpr int GLED_MAX_PLANETS = 9, GLED_MAX_GAS_GIANTS = 6;
constexpr int GLED_SMALL_ROCK = 5;  // a body that is added with this type is a small one, without air

// Null when it is done. Else why not, in English, and nothing has changed.
using GLEDT_refusal = const char*;

void gled_init();                    // start-up
void gled_show_system(bool edited);  // the editor's, or the map's
// Whether the editor's system, which must be shown, differs from what was noted or saved last.
bool gled_is_changed();
void gled_note_system();   // it has just been loaded
extern bool gled_in_work;  // the player hasn't jumped since he saw it. The editor sets it, the jump clears it

// ---- adding and deleting. Positions and places count from 1; a new body has no name.
GLEDT_refusal gled_add_planet(int position, int type);
GLEDT_refusal gled_add_moon(int planet, int place, int type);
GLEDT_refusal gled_delete_body(int body);
int gled_count_gas_giants();
bool gled_takes_moon(const PLT_planet& body);  // another one

// ---- the settings of a body, as the editor's pages hold them until they are applied
struct GLEDT_limits {
    float least_radius, greatest_radius;
    int cities, towns, volcanoes;  // at most
};
GLEDT_limits gled_det_limits(const PLT_planet& body);

struct GLEDT_details {
    char name[31];  // empty for a numbered one
    float radius;
    int32_t cities, towns, volcanoes;
    bool station;
    char settlements[PL_MAX_SETTLEMENTS][31];  // names of the cities, then of the towns
};
GLEDT_details gled_get_details(const PLT_planet& body);
void gled_set_details(PLT_planet& body, const GLEDT_details& details);  // a ring follows the radius

constexpr float GLED_RING_FROM = 1.5f, GLED_RING_TO = 4;  // in radii of the body
constexpr float GLED_LEAST_RING_WIDTH = 10'000;
struct GLEDT_ring {
    bool present;
    float inner, outer;
    uint32_t colours[3];  // primary, secondary, tertiary
};
GLEDT_ring gled_get_ring(const PLT_planet& body);  // of a body without one: a proposal
void gled_set_ring(PLT_planet& body, const GLEDT_ring& ring);

struct GLEDT_air {
    int32_t type;  // row of tx_planet_atmos_temp
    float fog_density;
    uint32_t outer_sky, inner_sky, clouds, fog;
};
GLEDT_air gled_get_air(const PLT_planet& body);
void gled_set_air(PLT_planet& body, const GLEDT_air& air);
// The same body of the current system. Null at another star, or when bodies were added or deleted since the
// player came: the same number would be another body.
PLT_planet* gled_find_present_body(int body);
void gled_copy_atmosphere(int body);      // to that one, if there is one
void gled_note_new_system(bool preview);  // whenever one is generated

// Writes the system into its star's system file, from where it is read from then on. It never writes a file
// that the reader would refuse, and after a failure the old file stays.
GLEDT_refusal gled_save_system();
