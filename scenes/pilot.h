// pilot.h: a simulated player who knows the game. This "pilot" reads the state of the world to decide what to
// do, but changes it only through keys and mouse, in real frames. The game must have been started, with the
// usual keys and steering.
//
// Each function returns when its step is done. If the step isn't possible, it throws Pilot_stuck, so that a
// series of steps can be written as a list.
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
    std::string why;  // what the pilot has tried, and the state of the game
};
// Throws Pilot_stuck unless the condition holds. `what` completes a sentence that begins with
// "The player failed to".
void pilot_expect(bool holds, const std::string& what);

// Runs one frame. This is main_step, unless a test wants to watch each frame.
extern std::function<void()> pilot_frame;

// ---- keys and mouse
// Presses the key and keeps it down, or releases it. The game sees the change in the next frame.
void pilot_hold(SDL_Scancode key, bool down);
void pilot_point_at(int x, int y);  // moves the pointer; the game sees this in the next frame
void pilot_click_at(int x, int y);
// Scrolls the control into sight and returns its area.
WNT_area pilot_reach(WNT_win& win, int pane, int component);
void pilot_press(SDL_Scancode key);  // presses the key, and waits until the game accepts other keys again
void pilot_let_go();                 // ends steering and firing, and moves the mouse to the middle
void pilot_click(WNT_win& win, int pane, int component);
void pilot_choose_row(WNT_win& win, int pane, int component, int row);
void pilot_close(WNT_win& win);
// Runs frames until `done` returns true. `done` is called before each frame and can also use the controls.
// Throws Pilot_stuck after `most_frames`, or when the player's ship is destroyed.
void pilot_until(const std::string& what, int most_frames, const std::function<bool()>& done);
void pilot_wait(int frames);

// ---- steering. These functions work the controls for the next frame, so they must be called in each frame.
// Turns the ship's nose towards a world position and, if given, its underside into the direction `belly`.
// Returns how many degrees are still to turn.
double pilot_steer(const MTT_vector& point, const MTT_vector* belly = nullptr);
void pilot_hold_speed(double speed);  // accelerates or brakes until the ship has this speed
void pilot_fire(bool fire);
// Approaches the point and fires at it. `radius` is the size of the target.
void pilot_shoot_at(const MTT_vector& point, double radius);
void pilot_attack(const HWSHT_ship& enemy);  // approaches a ship and fires its guns at it
void pilot_catch(const HWSHT_ship& wreck);   // approaches a wreck and takes it in tow with the tractor beam
// Approaches a piece of debris so that the collector takes it in.
void pilot_gather(const HWEXT_debris& piece);
void pilot_cruise(double altitude, double speed);  // flies straight on at this height above the ground

// ---- in a dock
// Buys or sells until the ship has `count` units. `group` is EC_COMMODITIES and so on, `number` the item's
// place in this group.
void pilot_trade(int group, int number, int count);
// Buys the weapon, fits it on the mount, and sells the old one. `weapon` is a row: for a heavy mount in the
// table of beam weapons (plasma cannons and collectors), for all other mounts in the table of guns.
void pilot_fit(int mount, int weapon);
// Sells goods, from the group `first_group` on, until the rest fits into the hold.
void pilot_lighten_hold(int first_group = 0);
void pilot_repair();  // has all repaired but weapons that were shot away, for which that isn't possible
// Buys the first ship on sale for which `suits` returns true. Returns false if there is none.
bool pilot_buy_ship(bool (*suits)(const HWSHT_ship&));
void pilot_accept(const MIT_mission& offer);  // accepts the contract at the office that offers it
void pilot_launch();                          // leaves the station, or takes off from the ground

// ---- in flight
// Selects a ship, station, planet, city or piece of debris (TG_SHIP and so on).
void pilot_target(uint8_t type, int index);
void pilot_fly_to(uint8_t type, int index);  // selects a target and lets the autopilot fly there
// Flies towards the station, first by autopilot and then by hand, until the ship is this near to the
// station's centre. The distance is given in radii of the station: 2 is twice its radius.
void pilot_approach_station(int slot, double radii);
void pilot_dock(int station);              // flies to the station and docks
void pilot_jump(int star);                 // jumps to another star; there must be enough fuel
constexpr double PILOT_LANDING_SPEED = 6;  // slow enough to land
void pilot_ask_to_land();                  // presses the key for landing if the ship is slow enough
// These two functions land at the city to which the autopilot has flown. The first one returns when the city
// has allowed the landing, which then goes on automatically; the second one when the ship stands on its pad.
void pilot_come_down_over_city(int most_frames);
void pilot_land_at_city();
// Orders to the squadron: the numbers of their buttons on the tactical screen.
enum Pilot_order { PILOT_ATTACK = 48, PILOT_RENDEZVOUS, PILOT_REPAIR, PILOT_SALVAGE };
// Gives the order to the whole squadron. Does nothing if the order isn't possible, for example because the
// player has targeted nothing to attack.
void pilot_order_squadron(Pilot_order order);

// ---- the menu and saved games
void pilot_choose_from_menu(OPT_menu_entry entry);
void pilot_save();
void pilot_load();  // loads the newest saved game
void pilot_quit();  // quits; the caller must stop running frames
