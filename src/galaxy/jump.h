// jump.h: replaces the current star system and everything in it by another one. Only the player's ship and a
// wreck that it is towing stay.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"

extern int sl_dest_star_id;  // the star to which the player's next jump leads, chosen on the galactic map
extern int32_t sl_jump_fuel_paid;  // tons of Deuterium that the player has paid for the last jump
// The parameter `time` of the last call of sl_jump_to_solar_system. Saved games need it to put the bodies
// where they stood.
extern uint32_t sl_entry_seconds;
// Names of the ship designs for which the next system needs models: the design of the player's ship, and the
// design of the wreck in tow. Without a wreck, both variables name the design of the player's ship.
extern char sl_user_design_name[32], sl_jump_ship_name[32];

// False while the world is incomplete: before the first game, while an SLT_rebuilding exists, and at
// shut-down. The crash handler then doesn't save the game. Code that replaces the world creates an
// SLT_rebuilding at its beginning.
extern bool sl_world_is_whole;
struct SLT_rebuilding {
    SLT_rebuilding();
    ~SLT_rebuilding();
};

enum : bool {
    SL_VISIT = false,   // the player arrives: the jump also creates ships and offers of contracts
    SL_RESTORE = true,  // a saved game is being loaded, which has its own ships and contracts
};
// Replaces the current system by the system of another star. `star` is an index in gl_galaxy_db. If there is
// no such star, builds the current system again. `time`, in seconds, decides where the bodies stand on their
// orbits.
void sl_jump_to_solar_system(int star, bool restoring, uint32_t time);
// Moves the player's ship next to a body of the current system, and builds the body's model.
void sl_jump_to_planet(PLT_planet& body);

// A jump also calls functions of folders whose headers galaxy/ must not include (docs/house.md). So it calls
// them through these pointers, which are set at start-up.
extern void (*sl_log_report)();        // writes diagnostics to the log, before and after each jump
extern void (*sl_clear_selections)();  // makes the screens forget the ships and debris that they list or mark
