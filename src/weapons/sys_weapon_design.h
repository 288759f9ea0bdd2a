// sys_weapon_design.h: the models of guns, plasma cannons, debris collectors and missiles.
//
// In a model the z axis points ahead: towards the muzzle of a gun, or the nose of a missile.
#pragma once

// Builds all models of weapons at start-up, and stores the row of each in the Poly Table with its weapon in
// weapon_tables.h.
void sdwd_init();
