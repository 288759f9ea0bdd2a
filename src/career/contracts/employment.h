// employment.h: a pilot's standing with the Police and the Royal Navy. Contracts earn points, points a rank.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct MIT_mission;

// A ship's `history` begins with a record of five words for each employer.
enum {
    MI_POINTS = 2,  // never below 0
    MI_FAILURES,    // contracts failed in a row
    MI_AT_STAKE,    // their points, as far as they haven't been taken off
    MI_EMPLOYMENT_WORDS
};
int32_t* mi_find_employment(HWSHT_ship& ship, uint32_t employer);

// Names are in the player's language.
constexpr int MI_RANKS = 6;
const char* mi_det_employer_name(uint32_t employer);
const char* mi_det_rank_name(uint32_t employer, uint32_t rank);
int mi_det_rank(int ship, uint32_t employer, const char** name = nullptr);

enum MIT_outcome { MI_CANCELLED = -1, MI_SUCCESS, MI_FAILURE };
// Books a contract's end for the player, and tells him of warnings and of a new rank.
void mi_update_employment(const MIT_mission& mission, MIT_outcome outcome);
