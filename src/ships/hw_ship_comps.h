// hw_ship_comps.h: where the moving components of a ship are now: landing legs, rotors, flapping wings, and
// what is attached to them.
#pragma once
#include "device/picture/d3d_lib_states.h"
#include "ships/hw_ship.h"

// Engines and guns can be attached to a rotor or flapping wing, and then move with it. Returns the index of
// the rotor or wing that carries the component `comp`, or `comp` itself if none does.
int hwsh_find_carrier(const SDSHT_ship& ship, int comp);
// Turns a point of a rotor or flapping wing as far as this component has turned. The point is relative to the
// ship's centre, and `angle` is the ship's rotor_angle. Does nothing for components of other types.
void hwsh_rotate_component_point(MTT_vector& point, const SDSHT_ship_comp& comp, int32_t angle);

// Computes for each component the matrix that takes points of its model to the ship's frame. `places` must
// have room for comp_count matrices.
void hwsh_det_comp_places(const SDSHT_ship& ship, D3DT_matrix* places);

// Returns how far the lowered landing legs reach below the ship's centre, and stores it in land_gear_reach.
float hwsh_det_landing_height(HWSHT_ship& ship);

// Returns a factor for the length of the flame behind an engine: 0 if the engine is off, negative for a retro
// engine, whose flame points forwards. `type` is the component type of the flame.
float hwmv_det_thruster_length(float acceleration, float speed, uint32_t type);
