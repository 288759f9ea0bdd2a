// traffic.h: the ships of a system at their work, and the player's way into a bay. In the started game.
#pragma once
#include <map>
#include <span>

#include "ships/hw_ship.h"

// The player jumps to that star and stands still, and nobody there attacks him.
void scene_visit_system(int star);

// ---- watching the others
struct Scene_census {
    struct Group {
        int now, longest_stay;  // ships; ticks of one ship, unbroken
    };
    std::map<std::pair<int, int>, Group> groups;  // by purpose and mode: all that were seen
    int dockings = 0, trades = 0, wrecks = 0, kills = 0;
    double milliseconds = 0;  // of a tick, on average
};
// So many frames pass, without pictures.
Scene_census scene_take_census(int ticks, void (*after_tick)(int tick) = nullptr);

// ---- docking
// The origin moves to the station, and he stands still at a point of its frame, in its radii.
HWSHT_ship& scene_stand_at_station(int station, const MTT_vector& point);
MTT_vector scene_det_place_at_station(const HWSHT_ship& ship, int station);  // in its frame, in units

struct Scene_docking {
    int answer;  // to his request; all else counts only after SC_SUCCESS
    int bay, ticks_in;
    MTT_vector place;  // where he rested, in the station's frame
    int ticks_out;     // both -1 when it never ended
};
Scene_docking scene_dock_and_launch(int station, const MTT_vector& point);

// ---- damage
// Destroys them in turn, each with what hangs on it, as hits do. The ship's purpose and mode stay.
void scene_destroy_components(HWSHT_ship& ship, std::span<const int> comps);
