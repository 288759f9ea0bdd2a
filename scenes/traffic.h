// traffic.h: functions for tests and tools that record what the ships of a star system do, and dock the
// player's ship. The game must have been started.
#pragma once
#include <map>
#include <span>

#include "ships/hw_ship.h"

// Jumps to the star. There the player's ship stands still, and pirates and aliens don't attack it.
void scene_visit_system(int star);

// ---- watching the other ships
struct Scene_census {
    // All ships with the same purpose and mode.
    struct Group {
        int now;           // number of ships in the last tick
        int longest_stay;  // most ticks that a single ship has been in this group without a break
    };
    std::map<std::pair<int, int>, Group> groups;  // the key is purpose and mode
    int dockings = 0, trades = 0, wrecks = 0, kills = 0;
    double milliseconds = 0;  // average time for a tick
};
// Runs this number of ticks without drawing them. Calls after_tick after each tick, unless it is null.
Scene_census scene_take_census(int ticks, void (*after_tick)(int tick) = nullptr);

// ---- docking
// Moves the origin of the world to the station and puts the player's ship at rest near it. `point` is the
// position in the station's own frame, in radii of the station.
HWSHT_ship& scene_stand_at_station(int station, const MTT_vector& point);
// Returns the ship's position in the station's own frame, in world units.
MTT_vector scene_det_place_at_station(const HWSHT_ship& ship, int station);

struct Scene_docking {
    int answer;        // the station's answer; the other fields are valid only if it is SC_SUCCESS
    int bay;           // the docking bay that the ship was given
    int ticks_in;      // how long docking took; -1 if it never ended
    MTT_vector place;  // position of the docked ship in the station's own frame
    int ticks_out;     // how long launching took; -1 if it never ended
};
// Docks the player's ship and launches it again. `point` is where the ship starts: a position in the
// station's own frame, in radii of the station.
Scene_docking scene_dock_and_launch(int station, const MTT_vector& point);

// ---- damage
// Destroys the given components of the ship one after the other, as hits would: everything that is attached
// to a component is destroyed with it. The ship keeps its purpose and mode.
void scene_destroy_components(HWSHT_ship& ship, std::span<const int> comps);
