// sys_weapon_design.h: the models of guns, plasma cannons, debris collectors and missiles.
//
// In a model the z axis points ahead (towards the muzzle of a gun, or the nose of a missile), and the y axis
// points down.
#pragma once

// Builds the models of all weapons at start-up. Stores the number of each model, its row in the Poly Table,
// in the record of the weapon (field model_slot in weapon_tables.h).
void sdwd_init();
