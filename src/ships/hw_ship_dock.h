// hw_ship_dock.h: docking at space stations, and leaving them again.
//
// A ship asks for a docking bay, flies into it, stays there and is launched. While a ship holds a bay, the
// ship's record has the bay (`station`, `bay`) and the bay's record has the ship. The modes from HWSH_DOCKING
// to HWSH_DOCKED follow each other automatically. So do the modes HWSH_LAUNCHING and HWSH_DEPARTING.
#pragma once
#include "ships/hw_ship.h"

// Asks the station in range for a docking bay. Returns SC_SUCCESS if the ship has got a bay and now flies in,
// otherwise the reason why the ship can't dock (player/command_results.h). Also returns SC_SUCCESS if the
// player's ship is flying in already.
int hwshdk_request_docking(HWSHT_ship& ship);
// Puts the ship into a free bay of the station immediately. Returns SC_SUCCESS or SC_NO_FREE_BAY.
int hwshdk_dock_at_station(HWSHT_ship& ship, int station);

uint32_t hwshdk_draw_stay();  // ticks that a trader stays in port: 600 to 1,790

// ---- docking bays
void hwshdk_check_bays(int station);        // frees the bays of ships that are gone or no longer dock
void hwshdk_release_bay(HWSHT_ship& ship);  // frees the ship's bay, if it has one
// Frees the ship's bay if the ship is no longer docking, docked or being launched. For example, an attacked
// ship turns away to fight, and later asks for a bay again.
void hwshdk_release_unused_bay(HWSHT_ship& ship);
void hwshdk_place_in_bay(HWSHT_ship& ship);  // moves the ship into its bay, if it has one
// Moves all docked ships exactly into their bays. Call this after the origin of the world has moved: far from
// the old origin, positions were coarse.
void hwshdk_place_docked_ships();

// ---- flying one tick of the mode that stands beside each function
void hwshdk_fly_to_station(HWSHT_ship& ship);   // HWSH_DOCKING
void hwshdk_turn_to_station(HWSHT_ship& ship);  // HWSH_DOCK_TURNING
void hwshdk_line_up_bay(HWSHT_ship& ship);      // HWSH_DOCK_LINING_UP
void hwshdk_enter_bay(HWSHT_ship& ship);        // HWSH_DOCK_ENTERING
// HWSH_DOCKED. After mode_limit ticks, repairs the ship and ends the mode. Does nothing for the player's
// ship, which stays until the player launches it.
void hwshdk_docked(HWSHT_ship& ship);
// HWSH_LAUNCHING. To launch a docked ship, call this in any other mode: it sets HWSH_LAUNCHING. At the end,
// the player steers the player's ship, and other ships fly on (HWSH_DEPARTING).
void hwshdk_launch_ship(HWSHT_ship& ship);
void hwshdk_depart(HWSHT_ship& ship);       // HWSH_DEPARTING
void hwshdk_depart_fast(HWSHT_ship& ship);  // HWSH_DEPARTING_FAST, the last part of a departure
void hwst_avoid_station(HWSHT_ship& ship);  // HWSH_AVOIDING_STATION

// ---- the player in port

// The dock's screen sets these functions at start-up, because the code for ships may not call the code for
// screens.
extern void (*hwsh_enter_dock)();         // opens the dock's screen, at a station or in a city
extern void (*hwsh_refresh_dock)();       // shows the market's stock again after it has changed
extern void (*hwsh_refresh_shipyard)();   // lists the ships for sale again
extern void (*hwsh_refresh_workshops)();  // shows the damage of the player's ship again
// Docks the player's ship at the station immediately, wherever the ship is, and moves the origin of the world
// there. Returns SC_SUCCESS or SC_NO_FREE_BAY.
int hwshdk_dock_player(int station);
void hwshdk_show_dock();        // switches the player's screen and camera to the dock
void hwshdk_set_docked_view();  // puts the camera in front of the player's bay, for SC_VIEW_DOCKED
