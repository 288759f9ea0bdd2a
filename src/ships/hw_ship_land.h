// hw_ship_land.h: landing on the surface that is shown, and taking off again.
//
// A ship stops and levels, lowers its legs, sinks straight down and settles on the slope. While it moves up
// or down its speed is negative: that is what lights its retro engines.
#pragma once
#include "ships/hw_ship.h"

int hwshld_request_landing(HWSHT_ship& ship);  // SC_SUCCESS, or why not (player/command_results.h)
float hwshld_det_approach_height();            // ships climb so far before they fly off, or over to a pad
void hwshld_set_landed_view();                 // the camera of SC_VIEW_LANDED, beside the player's ship

MTT_vector hwshld_det_down(const MTT_vector& position);  // unit vector to the local planet's centre

void hwshld_draw_in_legs(HWSHT_ship& ship);  // a tick of it, in any mode

// ---- one tick of a mode
void hwshld_stop_and_level(HWSHT_ship& ship);  // HWSH_LANDING
void hwshld_lower_gear(HWSHT_ship& ship);      // HWSH_LAND_LOWERING_GEAR
void hwshld_choose_descent(HWSHT_ship& ship);  // HWSH_LAND_CHOOSING
void hwshld_descend(HWSHT_ship& ship);         // HWSH_LAND_DESCENDING
void hwshld_touch_down(HWSHT_ship& ship);      // HWSH_LAND_TOUCHING_DOWN
void hwshld_settle(HWSHT_ship& ship);          // HWSH_LAND_SETTLING
void hwshld_landed(HWSHT_ship& ship);          // HWSH_LANDED and HWSH_LANDED_AT_CITY
void hwshld_start_take_off(HWSHT_ship& ship);  // HWSH_TAKING_OFF; also begins it
void hwshld_lift_off(HWSHT_ship& ship);        // HWSH_TAKE_OFF_LIFTING
void hwshld_climb_away(HWSHT_ship& ship);      // HWSH_TAKE_OFF_CLIMBING
void hwshld_fly_off(HWSHT_ship& ship);         // HWSH_TAKE_OFF_LEAVING
