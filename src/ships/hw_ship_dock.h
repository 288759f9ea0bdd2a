// hw_ship_dock.h: asking a station for a bay, flying into it and out again.
//
// A ship and its bay name each other from the grant until the launch has cleared it. The modes follow each
// other by themselves from HWSH_DOCKING to HWSH_DOCKED, and from HWSH_LAUNCHING to HWSH_DEPARTING.
#pragma once
#include "ships/hw_ship.h"

// Asks the station that is in range. SC_SUCCESS, and the ship is on its way in; or why not.
int hwshdk_request_docking(HWSHT_ship& ship);
int hwshdk_dock_at_station(HWSHT_ship& ship, int station);  // at once: SC_SUCCESS or SC_NO_FREE_BAY

uint32_t hwshdk_draw_stay();  // ticks that a working ship rests there: its mode_limit

// ---- bays
void hwshdk_check_bays(int station);             // frees those whose ships are gone
void hwshdk_release_bay(HWSHT_ship& ship);       // nothing when it has none
void hwshdk_release_left_bay(HWSHT_ship& ship);  // when its mode has no more use for one
void hwshdk_place_in_bay(HWSHT_ship& ship);      // nothing when it has none
void hwshdk_place_docked_ships();                // all, after the stations have moved

// ---- one tick of a mode
void hwshdk_fly_to_station(HWSHT_ship& ship);   // HWSH_DOCKING, at station dest_id
void hwshdk_turn_to_station(HWSHT_ship& ship);  // HWSH_DOCK_TURNING
void hwshdk_line_up_bay(HWSHT_ship& ship);      // HWSH_DOCK_LINING_UP
void hwshdk_enter_bay(HWSHT_ship& ship);        // HWSH_DOCK_ENTERING
void hwshdk_docked(HWSHT_ship& ship);  // HWSH_DOCKED, for mode_limit ticks; the player as long as he likes
void hwshdk_launch_ship(HWSHT_ship& ship);  // HWSH_LAUNCHING, which it also begins
void hwshdk_depart(HWSHT_ship& ship);       // HWSH_DEPARTING
void hwshdk_depart_fast(HWSHT_ship& ship);  // HWSH_DEPARTING_FAST
void hwst_avoid_station(HWSHT_ship& ship);  // HWSH_AVOIDING_STATION

// ---- the docked player
// The dock's screen hands these down: he has come to a market, at a station or in a city; its stock has
// changed; another ship is for sale somewhere; his own has been hit.
extern void (*hwsh_enter_dock)(), (*hwsh_refresh_dock)(), (*hwsh_refresh_shipyard)(),
    (*hwsh_refresh_workshops)();
// At once, from wherever he is, and the origin moves there. SC_SUCCESS or SC_NO_FREE_BAY.
int hwshdk_dock_player(int station);
void hwshdk_show_dock();        // his screen and camera become those of the dock
void hwshdk_set_docked_view();  // puts the camera before his bay, for SC_VIEW_DOCKED
