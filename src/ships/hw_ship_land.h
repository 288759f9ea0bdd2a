// hw_ship_land.h: landing on a loaded surface, and taking off again.
//
// A ship stops, levels out, lowers its legs, sinks straight down and settles on the slope. While it moves up
// or down, its `speed` is negative, which lights its retro engines. This speed moves nothing by itself: the
// functions below change the ship's position.
#pragma once
#include "ships/hw_ship.h"

// Starts a landing at the player's command: at a city if one is near, otherwise on the open ground below.
// Returns SC_SUCCESS, or the reason why the ship can't land (player/command_results.h). Also returns
// SC_SUCCESS if the player's ship is landing already. Only tests land other ships with this function.
int hwshld_request_landing(HWSHT_ship& ship);
// Returns the height above the landing pads at which ships fly across a city to their own pad. After a
// take-off, ships climb by this height before they fly away.
float hwshld_det_approach_height();
void hwshld_set_landed_view();  // puts the camera beside the player's ship, for SC_VIEW_LANDED

// Returns the unit vector from the position to the centre of the local planet.
MTT_vector hwshld_det_down(const MTT_vector& position);

void hwshld_draw_in_legs(HWSHT_ship& ship);  // folds the landing legs up by one step

// ---- flying one tick of the mode that stands beside each function
void hwshld_stop_and_level(HWSHT_ship& ship);  // HWSH_LANDING
void hwshld_lower_gear(HWSHT_ship& ship);      // HWSH_LAND_LOWERING_GEAR
void hwshld_choose_descent(HWSHT_ship& ship);  // HWSH_LAND_CHOOSING
void hwshld_descend(HWSHT_ship& ship);         // HWSH_LAND_DESCENDING
void hwshld_touch_down(HWSHT_ship& ship);      // HWSH_LAND_TOUCHING_DOWN
void hwshld_settle(HWSHT_ship& ship);          // HWSH_LAND_SETTLING
// HWSH_LANDED and HWSH_LANDED_AT_CITY. After mode_limit ticks, ends the mode; in a city, repairs the ship
// first. The player's ship stays until the player takes off.
void hwshld_landed(HWSHT_ship& ship);
// HWSH_TAKING_OFF. To start a take-off, call this in any other mode: it sets HWSH_TAKING_OFF.
void hwshld_start_take_off(HWSHT_ship& ship);
void hwshld_lift_off(HWSHT_ship& ship);    // HWSH_TAKE_OFF_LIFTING
void hwshld_climb_away(HWSHT_ship& ship);  // HWSH_TAKE_OFF_CLIMBING
void hwshld_fly_off(HWSHT_ship& ship);     // HWSH_TAKE_OFF_LEAVING
