// hw_ship_crime.h: the criminal record of each ship, and the rewards for wanted ships.
//
// Everybody may fire at outlaws. In human space it is a crime to fire at any other ship; in all other systems
// it is only a crime to fire at ships of the human navy. Ships of the police and the navy never commit
// crimes. These hits aren't crimes either:
// - stray shots that do less than 200 damage to one ship, all together
// - hits on a ship of the attacker's own squadron, unless the attacker has chosen it as its target
// - hits on an honest ship by a missile that was launched at an outlaw within reach
#pragma once
#include "ships/hw_ship.h"

constexpr uint32_t HWSHCR_WANTED = 3;  // from this crime_status on there is a reward for the ship

struct HWSHCRT_crime {            // a kind of crime
    uint32_t HWSHT_ship::*count;  // field that counts these crimes in a ship's record
    const char* name;             // name in the criminal record that the player can read
    const char* charge;           // name in the message about a reward; null: the message leaves it out
    uint32_t fine;                // pounds for each such crime; rewards are computed from the fines
    const char* scanned;          // name on the long-range scanner
};
constexpr int HWSHCR_CRIME_COUNT = 6;
extern const HWSHCRT_crime HWSHCR_CRIMES[HWSHCR_CRIME_COUNT];

// Returns whether the ship is an outlaw, at which anybody may fire. Outlaws are pirates, aliens, wanted ships
// and the wrecks of all these.
bool hwshcr_is_outlaw(const HWSHT_ship& ship);
void hwshcr_init_crime_record(HWSHT_ship& ship);  // invents the past crimes of a new ship, by its purpose
void hwshcr_det_crime_status(HWSHT_ship& ship);   // sets crime_status, from the crimes in the ship's record

// Disabling a ship is piracy, and destroying it is murder.
enum : bool { HWSHCR_NO_PIRACY = false, HWSHCR_PIRACY = true };
enum : bool { HWSHCR_NO_MURDER = false, HWSHCR_MURDER = true };
// Adds the crimes of a hit to the attacker's record, if the law protects the victim and the hit was no
// accident. `damage` is the damage of this hit; `piracy` and `murder` say whether it has disabled or
// destroyed the victim. Call this before the hit is added to the victim's hit list.
void hwshcr_record_crime(HWSHT_ship& attacker, const HWSHT_ship& victim, uint32_t damage, bool piracy,
                         bool murder);
uint32_t hwshcr_det_reward(const HWSHT_ship& ship);  // returns pounds: 0 for a ship that isn't wanted

// ---- rewards. Each function pays the player's ship (`hunter` or `captor`), and sends the player a message
// about the reward.

// Pays the reward for a wanted ship. `subject` is the subject of the message to the player, in English.
// `heading` is the first line of its text, above the list of the ship's crimes, and must be in the player's
// language already.
void hwshcr_reward_statement(const HWSHT_ship& wanted, HWSHT_ship& hunter, const char* subject,
                             const char* heading);
// Pays the reward for a wanted ship that was captured and towed to a station.
void hwshcr_arrest_statement(const HWSHT_ship& captured, HWSHT_ship& captor);
// Pays the navy's bounty on an alien ship: a tenth of its value. Both texts are in English.
void hwshcr_pay_alien_bounty(HWSHT_ship& alien, HWSHT_ship& hunter, const char* subject, const char* heading);
