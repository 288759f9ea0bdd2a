// missiles.h: missiles in flight, from the launch to the explosion. A missile follows its target. In its
// first 6 ticks it can't hit anything. After that it explodes as soon as it meets a ship, missile, asteroid,
// animal or tree, and damages all that it meets in the same tick. It flies through everything else.
#pragma once
#include "ships/hw_ship.h"

enum : uint8_t {          // states of a missile
    HWMS_EXPLODING = 12,  // has hit something or is too old, and explodes in the next tick
    HWMS_FLYING = 14
};
enum : uint8_t { HWMS_AT_SHIP, HWMS_AT_MISSILE = 6, HWMS_AT_NOTHING = 255 };  // types of targets

struct HWMST_missile {
    // Position, angles and model of the missile. This drawable isn't in the pool of drawables. If
    // `object.in_use` is 0, the missile's record is free.
    RNT_poly_object object;
    float speed;                           // units a tick
    uint8_t state;                         // HWMS_FLYING or HWMS_EXPLODING
    uint8_t target_type;                   // HWMS_AT_SHIP and so on
    int32_t target;                        // slot of the target ship or missile, -1 none
    const RNT_poly_object* target_object;  // drawable of the target; null: the missile flies straight on
    float age;                             // ticks
    const HWMST_missile_def* weapon;       // the missile's entry in the missile table
    HWSHT_ship* shooter;
    // The missile was launched at an outlaw nearby. If it hits an honest ship on its way, that isn't a crime.
    bool at_outlaw;
    int32_t previous_trail, current_trail;  // newest segments of the vapour trail (weapons/trails.h), -1 none

    // Set after a hit on an asteroid or a fragment of one. The explosion then appears on the surface of this
    // rock, and drifts with the rock.
    bool on_rock;
    MTT_vector to_surface;  // from the missile to the point of the rock where the explosion appears
    MTT_vector drift;       // velocity of the rock, units a tick
};
constexpr int HWMS_MAX_MISSILES = 40;
extern HWMST_missile* hwms_missiles;

void hwms_init_missiles();  // allocates the pool at start-up; later calls delete all missiles
void hwms_reposition(const MTT_vector& offset);  // moves all missiles when the origin of the world moves

// Fills a free record with a missile in flight. The caller must still set its position, speed and target.
void hwms_build_missile(HWMST_missile& missile, const HWMST_missile_def& weapon, HWSHT_ship& shooter);
constexpr uint32_t HWMS_HUNTER_COLOUR = 0xff8000;  // radar colour of missiles that hunt missiles
// Launches the first missile of this rack at the ship's target. The player's missiles fly straight on if the
// player's sight hasn't locked on to the target. Returns SC_SUCCESS, or the reason why there is no launch
// (player/command_results.h). These reasons call a rack a magazine.
int hwms_create_missile(HWSHT_ship& ship, uint32_t rack);
void hwms_move_missiles();  // moves all missiles by one tick, and damages what they hit
void hwms_explode_missile(HWMST_missile& missile);  // deletes the missile in an explosion
// Call this before a ship is deleted. Its missiles explode, and missiles that follow it fly straight on.
void hwms_delete_ship_missiles(const HWSHT_ship& ship);
