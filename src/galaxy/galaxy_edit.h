// galaxy_edit.h: what the system editor can do with the star system in gl_planets.
//
// These functions only change records, and keep body numbers, parents and counts consistent. The editor's
// windows (starmap/galaxy_edit_win.h) rebuild the models afterwards.
//
// The editor and the galactic map each keep a star system of their own, so that a look at the map doesn't
// lose the player's changes. The system that is shown lies in gl_planets, gl_planet_count, gl_first_moon and
// gl_preview_sun. gled_show_system exchanges it for the other system.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"

constexpr int GLED_MAX_PLANETS = 9, GLED_MAX_GAS_GIANTS = 6;
// A body that is added with this type becomes a small rock without air.
constexpr int GLED_SMALL_ROCK = PL_GREY_ROCK;

// Functions that can refuse a change return this: null if the change was made. Otherwise nothing has changed,
// and the text says why, in English.
using GLEDT_refusal = const char*;

// Start-up: allocates the editor's own system.
void gled_init();
enum GLEDT_system : bool { GLED_MAP_SYSTEM = false, GLED_EDITED_SYSTEM = true };
// Makes gl_planets hold the galactic map's system or the editor's system.
void gled_show_system(GLEDT_system system);
// Notes that the system in gl_planets has no unsaved changes. Call this when the editor has loaded a system.
void gled_note_system();
// Returns whether the system in gl_planets has unsaved changes. Call gled_show_system(GLED_EDITED_SYSTEM)
// first.
bool gled_is_changed();
// True if the player has opened the editor since the last jump. If not, the editor has no unsaved changes.
extern bool gled_has_been_opened;

// ---- adding and deleting bodies. New bodies have no name.
// Adds a planet. `position` counts from 1, the innermost planet; the planets from there on move outwards.
GLEDT_refusal gled_add_planet(int position, int type);
// Adds a moon to a planet. `place` is its number among the planet's moons, from 1.
GLEDT_refusal gled_add_moon(int planet, int place, int type);
GLEDT_refusal gled_delete_body(int body);
int gled_count_gas_giants();
bool gled_can_add_moon(const PLT_planet& body);

// ---- the settings of a body, and their limits. The editor's pages hold new settings until the player
// applies them.
struct GLEDT_limits {
    float least_radius, greatest_radius;
    int cities, towns, volcanoes;  // the highest number of each that the body can have
};
GLEDT_limits gled_det_limits(const PLT_planet& body);

struct GLEDT_details {
    char name[31];  // empty if the body only has a number, such as "3A"
    float radius;
    int32_t cities, towns, volcanoes;
    bool station;
    char settlements[PL_MAX_SETTLEMENTS][31];  // names of the cities, followed by those of the towns
};
GLEDT_details gled_get_details(const PLT_planet& body);
// Applies the settings. Limits the radius, and adapts the body's ring to it.
void gled_set_details(PLT_planet& body, const GLEDT_details& details);

constexpr float GLED_RING_FROM = 1.5f, GLED_RING_TO = 4;  // limits of a ring, in radii of its planet
constexpr float GLED_LEAST_RING_WIDTH = 10'000;
struct GLEDT_ring {
    bool present;
    float inner, outer;
    uint32_t colours[3];  // primary, secondary, tertiary; the third only for narrow stripes on the bands
};
// Returns the body's ring. If it has none, `present` is false, and the rest describes a suitable ring.
GLEDT_ring gled_get_ring(const PLT_planet& body);
void gled_set_ring(PLT_planet& body, const GLEDT_ring& ring);

struct GLEDT_air {
    int32_t type;      // type of clouds, from 0 (thin) to 5 (dense and swirling); -1: the game chooses
    float visibility;  // how far one sees through the fog, as a factor: 1 in clear air
    // Colours. The outer sky is the haze seen from space, the inner sky is seen from the ground.
    uint32_t outer_sky, inner_sky, clouds, fog;
};
GLEDT_air gled_get_air(const PLT_planet& body);
void gled_set_air(PLT_planet& body, const GLEDT_air& air);

// ---- gl_planets is the system in the editor, pl_planets the system through which the player is flying. Both
// can belong to the same star.

// Returns the body of pl_planets that has this number in the editor. Returns null if the editor shows another
// star's system, or if the player has added or deleted bodies there, which changes their numbers.
PLT_planet* gled_find_present_body(int body);
// Copies the air of a body from the editor to pl_planets, if gled_find_present_body finds the body there.
void gled_copy_atmosphere(int body);
// Forgets that the player has added or deleted bodies. Call this when a new system replaces the system in
// gl_planets (`preview` is true) or in pl_planets (false).
void gled_note_new_system(bool preview);

// Writes the system in gl_planets into the system file of its star. From then on, the game reads the system
// from this file. Refuses to write a system that couldn't be read again. If saving fails, the old file stays.
GLEDT_refusal gled_save_system();
