// weapon_settings.h: what the player has told his guns and turrets. The window of weapon management writes
// them; they aren't saved.
#pragma once
#include <cstdint>

extern int32_t scwn_disable_railguns, scwn_disable_lasers, scwn_disable_plasma_cannons;  // not 0: silent

enum : int32_t {  // whom his turrets fire at
    SCWN_TURRETS_DISABLED,
    SCWN_TURRETS_DEFENSIVE,    // whoever has hurt him
    SCWN_TURRETS_SELECTED,     // his target
    SCWN_TURRETS_INDEPENDENT,  // each the ship that it is locked on: his turret_targets
};
extern int32_t scwn_turret_mode;
extern int32_t scwn_never_target_police, scwn_never_target_navy;

void scwn_reset_weapon_settings();  // for a new game
