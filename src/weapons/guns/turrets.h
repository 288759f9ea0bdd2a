// turrets.h: turrets, guns that choose a target, turn towards it and fire automatically. Also hits in fights
// far from the player, which are decided by chance and not by flying shots.
#pragma once
#include "ships/hw_ship.h"

// Aims and fires all turrets of the ship. Call this once a tick. The player's turrets choose their targets by
// the settings in player/weapon_settings.h. The turrets of another ship fire at the ship that it attacks, or
// at one that has damaged it.
void hwgn_ctrl_turrets(HWSHT_ship& ship);
// Returns whether the player's turrets must not fire at this ship, even if the player has targeted it. They
// spare ships of the player's squadron, and wrecks of honest ships, which the player may want to tow. If the
// player's settings say so, they also spare police and navy.
bool hwgn_player_turrets_spare(const HWSHT_ship& other);
// Returns the slot of the ship at which this turret of the player's ship is to fire, or -1 for none. May
// change the turret's entry in turret_targets.
int hwgn_det_turret_target(HWSHT_ship& ship, int mount);
// Writes the position of the ship in slot `other` to `position`, in the frame of `ship`. If there is no ship
// in this slot, writes nothing.
void hwgn_det_relative_pos(const HWSHT_ship& ship, int other, MTT_vector& position);

// For fights far from the player, in which no shots fly: decides at random whether the gun on this mount hits
// the target in this tick, and damages the target if it does. Returns 0 for a hit, otherwise 1.
int hwgn_det_chance_ship_hit(HWSHT_ship& shooter, HWSHT_ship* target, const SDSHWPT_weapon_pos& mount);
