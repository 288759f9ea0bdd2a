// hw_ship_squadron.h: the player's squadron, which are ships that the police or the navy lend to the player.
// They fly in formation with the player's ship (their `leader`), dock and launch with it, and follow
// commands.
#pragma once
#include "ships/hw_ship.h"

// Status of a ship in the squadron's list. A lost ship can also have a status from
// career/contracts/mission.h, such as MI_DESTROYED.
enum : int32_t {
    HWSHSQL_SERVING = 0,
    HWSHSQL_LEFT = 3,  // the ship is gone, and its slot may belong to another ship by now
};

struct HWSHSQLT_squadron_ship {
    int32_t ship_index, status;  // slot of the ship; its status: HWSHSQL_SERVING, HWSHSQL_LEFT…
    // Purpose of the ship before it became a wreck. The ship gets this purpose back after its rescue.
    int32_t saved_purpose;
    int32_t selected;  // 1: the player has selected this ship in the command console
    // Where the ship appears on the screen. Computed in each frame, and not saved.
    int32_t on_screen;           // 1: the ship is inside the view
    float screen_radius;         // pixels
    int32_t screen_x, screen_y;  // pixels from the middle of the view
};
static_assert(sizeof(HWSHSQLT_squadron_ship) == 32);

// The list of the squadron's ships. A contract that lends ships to the player fills the list. The end of this
// contract and every jump empty the list.
constexpr int HWSHSQL_MAX_SHIPS = 500;
extern HWSHSQLT_squadron_ship* hwshsql_squadron_ships;  // allocated by hwsh_create_pools
extern int32_t hwshsql_squadron_count;                  // number of entries, including ships that have left

// Returns the list's entry for the ship in this slot, or null if there is none. Entries with the status
// HWSHSQL_LEFT don't count.
HWSHSQLT_squadron_ship* hwshsql_find_entry(int slot);
// Only marks the list's entry for the ship in this slot as HWSHSQL_LEFT: the ship has left the squadron.
void hwshsql_remove_squadron_ship(int slot);
// Removes the ship from the squadron, and makes it leave the system.
void hwshsql_send_away(HWSHT_ship& ship);

// ---- commands of the player to one ship of the squadron. If the ship can't follow a command, it goes on
// with what it was doing.

// Makes the ship attack the target. Returns false if the target is neither a pirate nor an alien, or too far
// away.
bool hwshsql_order_attack(HWSHT_ship& ship, HWSHT_ship& target);
// Sends the ship to tow the wreck to a station. Returns SC_SUCCESS, or the reason why the ship can't.
int hwshsql_order_salvage(HWSHT_ship& ship, HWSHT_ship& wreck);
void hwshsql_order_form_up(HWSHT_ship& ship);  // calls the ship back to its place in the formation
// Sends the ship to dock at the nearest station. Returns false if there is none, or if it is too close to the
// ship.
bool hwshsql_order_dock(HWSHT_ship& ship);

// ---- moving a ship of the squadron by one tick
void hwshsql_squadron(HWSHT_ship& ship);        // moves a ship that isn't a wreck, and chooses its next mode
void hwshwr_squadron_rescue(HWSHT_ship& ship);  // repairs a wreck in a station, and lets it serve again
// Flies one tick of a ship that follows its leader (modes HWSH_FORMATION_CLOSING to HWSH_FORMATION_HOVERING).
void hwshsql_fly_formation(HWSHT_ship& ship);
