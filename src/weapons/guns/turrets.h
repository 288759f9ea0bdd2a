// turrets.h: guns that choose a target, turn and fire by themselves; and the hits of fights that nobody sees.
#pragma once
#include "ships/hw_ship.h"

// A tick of all its turrets. The player's go by player/weapon_settings.h; those of others fire at the ship
// that it attacks, or at whoever has hurt it.
void hwgn_ctrl_turrets(HWSHT_ship& ship);
// Whom the player's never fire at, though he has targeted that ship: he may want to look at one that he
// leads, and to rescue or tow an honest wreck. His settings name others.
bool hwgn_player_turrets_spare(const HWSHT_ship& other);
// The slot of the ship that one of the player's turrets is to fire at, -1 none. Also sets its lock.
int hwgn_det_turret_target(HWSHT_ship& ship, int mount);
// Where the other is in this ship's frame; nothing is written when there is no such ship.
void hwgn_det_relative_pos(const HWSHT_ship& ship, int other, MTT_vector& position);

// Far from the player: now and then the mount hits, without a shot. 0 for a hit, else 1.
int hwgn_det_chance_ship_hit(HWSHT_ship& shooter, HWSHT_ship* target, const SDSHWPT_weapon_pos& mount);
