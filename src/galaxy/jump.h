// jump.h: replaces the whole world by another star system. Only the player's ship and a wreck in tow come
// along.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"

extern int sl_dest_star_id;        // the star chosen on the galactic map, index in gl_galaxy_db
extern int32_t sl_jump_fuel_paid;  // tons of Deuterium, for the last one that the player asked for
extern uint32_t sl_entry_seconds;  // the time that the current system was made for; saved
extern char sl_user_design_name[32], sl_jump_ship_name[32];  // designs that the jump builds for the two ships

// Only then may the crash handler save it: not before the first game, and not while one of these lives.
extern bool sl_world_is_whole;
struct SLT_rebuilding {
    SLT_rebuilding();
    ~SLT_rebuilding();
};

enum : bool {
    SL_VISIT = false,   // the jump creates the system's ships and stations, and its contracts
    SL_RESTORE = true,  // a saved game is being loaded, which brings its own
};
// Replaces the current system by that of the star, an index in gl_galaxy_db. If there is no such star, builds
// the current system again. `time`, in seconds, decides where the bodies stand on their orbits. `restoring`
// is SL_VISIT or SL_RESTORE.
void sl_jump_to_solar_system(int star, bool restoring, uint32_t time);
// Builds all of that body and puts the player beside it.
void sl_jump_to_planet(PLT_planet& body);

extern void (*sl_log_report)();        // the diagnostics, before and after each jump; start-up hands it down
extern void (*sl_clear_selections)();  // the screens forget all ships and debris that they list or mark
