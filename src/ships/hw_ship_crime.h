// hw_ship_crime.h: the criminal record that every ship carries, and what the police pay for a wanted one.
//
// Everybody may fire at outlaws. Of the others the law protects all in human space, elsewhere the navy alone;
// but these are no crimes:
// - stray shots, up to a damage of 200
// - hits on a ship that the attacker leads, unless it is his target
// - an honest ship in the way of a missile that was launched at an outlaw within its reach: HWMST_missile
#pragma once
#include "ships/hw_ship.h"

constexpr uint32_t HWSHCR_WANTED = 3;  // crime_status from which there is a reward on a ship

struct HWSHCRT_crime {
    uint32_t HWSHT_ship::*count;
    const char *name, *charge;  // in his record; in a statement, null when it is too slight for one
    uint32_t fine;              // pounds, for each; the reward on a wanted ship follows from them
    const char* scanned;        // its name on the long-range scanner
};
constexpr int HWSHCR_CRIME_COUNT = 6;
extern const HWSHCRT_crime HWSHCR_CRIMES[HWSHCR_CRIME_COUNT];

bool hwshcr_is_outlaw(const HWSHT_ship& ship);    // a pirate, an alien or a wanted ship, and the wreck of one
void hwshcr_init_crime_record(HWSHT_ship& ship);  // of a new ship, by its purpose
void hwshcr_det_crime_status(HWSHT_ship& ship);   // from its counters; each tick
// Charges the attacker, if the law protects the victim and it was no accident. The damage is what the
// victim's hit list doesn't hold yet.
void hwshcr_record_crime(HWSHT_ship& attacker, const HWSHT_ship& victim, uint32_t damage, bool piracy,
                         bool murder);
uint32_t hwshcr_det_reward(const HWSHT_ship& ship);  // pounds; 0 unless it is wanted

// ---- statements
// Pays the reward to the hunter, and tells the player: the heading, then the crimes and the sum.
void hwshcr_reward_statement(const HWSHT_ship& wanted, HWSHT_ship& hunter, const char* subject,
                             const char* heading);
void hwshcr_arrest_statement(const HWSHT_ship& captured, HWSHT_ship& captor);
// The navy's: a tenth of what the ship is worth.
void hwshcr_pay_alien_bounty(HWSHT_ship& alien, HWSHT_ship& hunter, const char* subject, const char* heading);
