// employment.h: ranks with the Police and the Royal Navy. Fulfilled contracts earn points, and points earn
// ranks.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct MIT_mission;

// A ship's `history` begins with two employment records, one for each employer. Each record has five numbers.
// The first two numbers are unused. MI_POINTS, MI_FAILURES_IN_A_ROW and MI_POINTS_AT_STAKE are the indices of
// the other three.
enum {
    MI_POINTS = 2,
    MI_FAILURES_IN_A_ROW,
    MI_POINTS_AT_STAKE,   // points of failed contracts; the player loses them with the third failure in a row
    MI_EMPLOYMENT_WORDS,  // size of a record
};
int32_t* mi_find_employment(HWSHT_ship& ship, uint32_t employer);

constexpr int MI_RANKS = 6;
const char* mi_det_employer_name(uint32_t employer);             // in the player's language
const char* mi_det_rank_name(uint32_t employer, uint32_t rank);  // in the player's language
// Returns the rank of the pilot of the ship in slot `ship`, from 0 to MI_RANKS - 1. Also stores the rank's
// name in `name`, unless `name` is null.
int mi_det_rank(int ship, uint32_t employer, const char** name = nullptr);

enum MIT_outcome { MI_CANCELLED = -1, MI_SUCCESS, MI_FAILURE };  // a cancelled contract changes no record
// Updates the player's employment record when a contract ends. Sends a message if that brings a warning or a
// new rank.
void mi_update_employment(const MIT_mission& mission, MIT_outcome outcome);
