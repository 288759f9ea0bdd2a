// hw_ship_squadron.h: the ships that the police or the navy lend to the player. They fly in formation on
// their `leader`, dock and launch with him, and take his orders.
#pragma once
#include "ships/hw_ship.h"

enum : int32_t { HWSHSQL_SERVING = 0, HWSHSQL_LEFT = 3 };  // status; contracts have further ones

struct HWSHSQLT_squadron_ship {
    int32_t ship_index, status;
    int32_t saved_purpose;  // that it gets back after a rescue
    int32_t selected;       // in the command console
    // where it is seen in this frame; not saved
    int32_t on_screen;
    float screen_radius;
    int32_t screen_x, screen_y;
};
static_assert(sizeof(HWSHSQLT_squadron_ship) == 32);

// Contracts fill the list from its start; their end and every jump empty it.
constexpr int HWSHSQL_MAX_SHIPS = 500;
extern HWSHSQLT_squadron_ship* hwshsql_squadron_ships;  // made by hwsh_create_pools
extern int32_t hwshsql_squadron_count;

HWSHSQLT_squadron_ship* hwshsql_find_entry(int slot);  // null when it has none, or has left
void hwshsql_remove_squadron_ship(int slot);           // its entries become HWSHSQL_LEFT
void hwshsql_send_away(HWSHT_ship& ship);              // that, and it jumps out of the system

// ---- orders to one ship that serves. False when it can't follow this one, and goes on as before.
bool hwshsql_order_attack(HWSHT_ship& ship, HWSHT_ship& target);  // a pirate or alien within 20,000
int hwshsql_order_salvage(HWSHT_ship& ship, HWSHT_ship& wreck);   // so near too: SC_SUCCESS, or why it can't
void hwshsql_order_form_up(HWSHT_ship& ship);
bool hwshsql_order_dock(HWSHT_ship& ship);  // at its nearest station, unless it is too close to that

// ---- purposes, and one tick of the modes from HWSH_FORMATION_CLOSING to HWSH_FORMATION_HOVERING
void hwshsql_squadron(HWSHT_ship& ship);        // HWSH_POLICE_SQUADRON and HWSH_NAVY_SQUADRON
void hwshwr_squadron_rescue(HWSHT_ship& ship);  // HWSH_SQUADRON_RESCUE
void hwshsql_fly_formation(HWSHT_ship& ship);
