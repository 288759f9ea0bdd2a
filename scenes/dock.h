// dock.h: puts the player into a dock, and does there what a player can do. The game must be running.
#pragma once
#include <string>

#include "ui/win.h"

struct HWSHT_ship;

// Puts the player's ship into the station of this body, or into one of its cities if `city` isn't -1. Jumps
// to the star first if that is another system. The surface around a city isn't loaded. Returns false if there
// is no such station or city.
bool scene_enter_dock(int star, int body, int city = -1);
bool scene_enter_earth_dock();

// Opens a window of the dock by its name: menu, stock, equipment, ordnance, light, heavy, yard, workshop,
// fitters, loaders, police, navy or contracts. Returns null for any other name.
WNT_win* scene_open_dock_window(const std::string& name);
// Opens the help at the topic "SPACECRAFT" or "WEAPONS" and selects this row of the topic's list. Returns
// false if there is no such topic or row.
bool scene_open_help_topic(const std::string& title, int row);

// Buys (or, with a negative number, sells) units of a market item as the shop's spin button would, without
// running a frame. Returns false if the shop has no row for the item.
bool scene_order_goods(int item, int32_t change);
// Damages all components except the flames of the engines by this percentage of what they can stand.
void scene_damage_ship(HWSHT_ship& ship, int percent);
void scene_show_advert();  // fills the picture with the ship advertisement (render/advert.h)
