// turrets.h: turrets, which choose a target, turn towards it and fire automatically. Also hits in fights far
// from the player, where no shots are made.
#pragma once
#include "ships/hw_ship.h"

// Aims and fires all turrets of the ship; call it once a tick. The player's turrets choose their targets by
// the settings in player/weapon_settings.h. Those of other ships fire at the ship that theirs attacks, or at
// one that has damaged it.
void hwgn_ctrl_turrets(HWSHT_ship& ship);
// Returns whether the player's turrets never fire at this ship, not even if the player has targeted it: the
// player may only want to look at a ship of their squadron, or to tow an honest wreck. Police and navy are
// spared if the player's settings say so.
bool hwgn_player_turrets_spare(const HWSHT_ship& other);
// Returns the slot of the ship at which this turret of the player's ship is to fire, or -1 for none. Also
// updates the turret's entry in turret_targets.
int hwgn_det_turret_target(HWSHT_ship& ship, int mount);
// Writes the position of the ship in slot `other`, as seen from this ship, to `position`. If there is no ship
// in that slot, writes nothing.
void hwgn_det_relative_pos(const HWSHT_ship& ship, int other, MTT_vector& position);

// Decides at random whether this gun hits the target in this tick, and damages the target if it does. For
// ships far from the player, which fire no real shots. Returns 0 for a hit, otherwise 1.
int hwgn_det_chance_ship_hit(HWSHT_ship& shooter, HWSHT_ship* target, const SDSHWPT_weapon_pos& mount);
