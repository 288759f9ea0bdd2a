// hw_ship_comps.h: how components move against the hull: legs, rotors, flapping wings, and all that hangs on
// them.
#pragma once
#include "device/picture/d3d_lib_states.h"
#include "ships/hw_ship.h"

// What the component moves with: the rotor or wing that carries its engine pod or its gun, else itself.
int hwsh_find_carrier(const SDSHT_ship& ship, int comp);
// Moves a point of a rotor or flapping wing, given from the ship's origin, with that part; those of other
// components stay. The angle is the ship's rotor_angle.
void hwsh_rotate_component_point(MTT_vector& point, const SDSHT_ship_comp& comp, int32_t angle);

// Where each component stands now, from its own model to the ship's frame; comp_count of them.
void hwsh_det_comp_places(const SDSHT_ship& ship, D3DT_matrix* places);

// How far its legs reach below it when they are down; also into land_gear_reach.
float hwsh_det_landing_height(HWSHT_ship& ship);

// Length of the flame behind an engine, 0 when it is off; of a retro engine negative. By the ship's
// acceleration and speed and the type of the flame.
float hwmv_det_thruster_length(float acceleration, float speed, uint32_t type);
