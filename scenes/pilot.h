// pilot.h: a player who knows the game. He reads the world to decide what to press, and changes it through
// keys and mouse alone, in real frames. The game must have been started, with the usual keys and steering.
//
// A step comes back when it is done. One that can't be done throws Pilot_stuck, so that steps read as a list.
#pragma once
#include <SDL.h>

#include <functional>
#include <string>

#include "career/contracts/mission.h"
#include "options/options_win.h"
#include "ships/hw_ship.h"
#include "ui/win_local.h"
#include "weapons/debris.h"

struct Pilot_stuck {
    std::string why;  // what he tried, and how things stood
};
void pilot_expect(bool holds, const std::string& what);

// Lets each of his frames pass: main_step, unless somebody watches or listens while he plays.
extern std::function<void()> pilot_frame;

// ---- his hands
void pilot_hold(SDL_Scancode key, bool down);  // these two from the next frame on
void pilot_point_at(int x, int y);
void pilot_click_at(int x, int y);
WNT_area pilot_reach(WNT_win& win, int pane, int component);  // scrolls the control into sight
void pilot_press(SDL_Scancode key);                           // and waits until any key works again
void pilot_let_go();  // of keys and trigger; the mouse goes to the middle
void pilot_click(WNT_win& win, int pane, int component);
void pilot_choose_row(WNT_win& win, int pane, int component, int row);  // of a list
void pilot_close(WNT_win& win);                                         // by its cross
// Frames pass until it is done. That is asked before each, and may work the controls.
void pilot_until(const std::string& what, int most_frames, const std::function<bool()>& done);
void pilot_wait(int frames);

// ---- the controls for the next frame
// Turns the nose to a point of the world, and the belly to a direction. Returns the degrees still to turn.
double pilot_steer(const MTT_vector& point, const MTT_vector* belly = nullptr);
void pilot_hold_speed(double speed);
void pilot_fire(bool fire);
void pilot_shoot_at(const MTT_vector& point, double radius);  // with lasers, which hit at once
void pilot_attack(const HWSHT_ship& enemy);
void pilot_catch(const HWSHT_ship& wreck);         // with the tractor beam
void pilot_gather(const HWEXT_debris& piece);      // with a collector
void pilot_cruise(double altitude, double speed);  // straight on, over the ground

// ---- in a dock
void pilot_trade(int group, int number, int count);  // buys or sells until the hold has so many
void pilot_fit(int mount, int weapon);               // buys it, and sells what was there
void pilot_lighten_hold(int first_group = 0);        // sells from that group of goods on, until the rest fits
void pilot_repair();
bool pilot_buy_ship(bool (*suits)(const HWSHT_ship&));  // the first such on sale; false when there is none
void pilot_accept(const MIT_mission& offer);
void pilot_launch();  // or takes off

// ---- in flight
void pilot_target(uint8_t type, int index);  // a ship, station, planet, city or piece of debris
void pilot_fly_to(uint8_t type, int index);  // by autopilot
void pilot_approach_station(int slot, double radii);
void pilot_dock(int station);
void pilot_jump(int star);
constexpr double PILOT_LANDING_SPEED = 6;
void pilot_ask_to_land();  // once he is that slow
// The city that the autopilot has brought him to: until he may land, and until he has.
void pilot_come_down_over_city(int most_frames);
void pilot_land_at_city();
// The console's buttons.
enum Pilot_order { PILOT_ATTACK = 48, PILOT_RENDEZVOUS, PILOT_REPAIR, PILOT_SALVAGE };
void pilot_order_squadron(Pilot_order order);  // all of it; no order is given that doesn't suit his target

// ---- the menu and saved games
void pilot_choose_from_menu(OPT_menu_entry entry);
void pilot_save();
void pilot_load();  // the newest
void pilot_quit();  // the main loop would end now
