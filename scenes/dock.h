// dock.h: the player of a running game in a dock, and what he does there.
#pragma once
#include <string>

#include "ui/win.h"

struct HWSHT_ship;

// In that star's system, which he jumps to unless he is there; at that body's station (city -1) or in one of
// its cities, whose surface stays unloaded. False when there is no such place.
bool scene_enter_dock(int star, int body, int city = -1);
bool scene_enter_earth_dock();

// By its name: menu, stock, equipment, ordnance, light, heavy, yard, workshop, fitters, loaders, police,
// navy, contracts. Null for others.
WNT_win* scene_open_dock_window(const std::string& name);
// "SPACECRAFT" or "WEAPONS", with that row of its list chosen; false when there is none.
bool scene_open_help_topic(const std::string& title, int row);

// Adds to the hold count of a market item by its shop's spin, without a frame. False when it has no row.
bool scene_order_goods(int item, int32_t change);
void scene_damage_ship(HWSHT_ship& ship, int percent);  // all components but the flames, of their limits
void scene_show_advert();  // draws its slot over the whole picture, as a screen that is seen would use it
