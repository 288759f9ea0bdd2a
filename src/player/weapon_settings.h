// weapon_settings.h: which guns of the player's ship may fire, and at whom the turrets fire. The window
// WEAPON MANAGEMENT changes these settings. They aren't saved.
#pragma once
#include <cstdint>

extern int32_t scwn_disable_railguns, scwn_disable_lasers, scwn_disable_plasma_cannons;  // 1: off

enum : int32_t {               // at whom the turrets fire
    SCWN_TURRETS_DISABLED,     // at nobody
    SCWN_TURRETS_DEFENSIVE,    // at armed ships (not traders or miners) that have hit the player
    SCWN_TURRETS_SELECTED,     // at the ship that the player has targeted
    SCWN_TURRETS_INDEPENDENT,  // each turret at a target of its own, see turret_targets of HWSHT_ship
};
extern int32_t scwn_turret_mode;
extern int32_t scwn_never_target_police, scwn_never_target_navy;  // 1: the turrets spare these ships

void scwn_reset_weapon_settings();  // sets the defaults, when a new game begins
