// sparks.h: glowing lines that fly straight on and fade: the sparks of explosions, and the streaks of light
// around arriving ships.
#pragma once
#include "base/maths.h"
#include "weapons/weapon_tables.h"

struct RNT_line;
struct HWSHT_ship;

struct HWGNT_gun_fire {
    RNT_line* line;             // null: the record is free
    MTT_vector velocity;        // units a tick
    float age;                  // ticks
    const HWGNT_gun_def* kind;  // one of the first two rows of the gun table, which aren't guns but sparks
    const HWSHT_ship* owner;    // ship that a streak of light belongs to; null for the sparks of an explosion
};
constexpr int HWGN_MAX_SPARKS = 1'000;
extern HWGNT_gun_fire* hwgn_gun_fire;

void hwgn_init_sparks();  // allocates the pool at start-up
void hwgn_clear_sparks();
void hwgn_move_sparks();  // moves and fades all sparks by one tick, and deletes the old ones
int hwgn_count_sparks();  // only tests and tools call this

int hwgn_find_free_gun_fire();  // returns a free slot for a spark, or HWGN_MAX_SPARKS if there is none
// Creates a spark, which is drawn as a line: bright at `from` and dark at `to`. Returns 0, or 1 if there are
// too many sparks or lines.
int hwgn_launch_spark(const HWGNT_gun_def& kind, const MTT_vector& from, const MTT_vector& to,
                      const MTT_vector& velocity, const HWSHT_ship* owner);
