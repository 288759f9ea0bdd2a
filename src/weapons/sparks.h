// sparks.h: the sparks of explosions and the streaks of ships that arrive: lines that fly straight and fade.
#pragma once
#include "base/maths.h"
#include "weapons/weapon_tables.h"

struct RNT_line;
struct HWSHT_ship;

struct HWGNT_gun_fire {
    RNT_line* line;            // null: the record is free
    MTT_vector velocity;       // units a tick
    float age;                 // ticks
    const HWGNT_gun_def* row;  // 0 or 1 of the gun table
    const HWSHT_ship* owner;   // whose streak it is, else null
};
constexpr int HWGN_MAX_SPARKS = 1'000;
extern HWGNT_gun_fire* hwgn_gun_fire;

void hwgn_init_sparks();  // start-up
void hwgn_clear_sparks();
void hwgn_move_sparks();  // a tick
int hwgn_count_sparks();

int hwgn_find_free_gun_fire();  // HWGN_MAX_SPARKS when none is free
// Takes a spark and its line, which is bright at `from`. 0, or 1 when there is no room.
int hwgn_launch_spark(const HWGNT_gun_def& row, const MTT_vector& from, const MTT_vector& to,
                      const MTT_vector& velocity, const HWSHT_ship* owner);
