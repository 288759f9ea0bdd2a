// endurance.h: lets the game run for hours and watches everything that could fill up, grow without end or get
// out of range. The game must have been started.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

constexpr int SCENE_PERIODS = 10;  // a run is divided into this many periods of equal length
// A value that is watched, such as the number of ships: its least and greatest value in each period.
struct Scene_gauge {
    std::string name;
    int64_t limit;  // the greatest possible value, such as the size of a pool; 0 if there is none
    struct {
        int64_t least = INT64_MAX, most = INT64_MIN;
    } periods[SCENE_PERIODS];
};

struct Scene_endurance {
    std::vector<Scene_gauge> gauges;
    std::vector<std::string> complaints;  // everything that went wrong; empty if the game has passed
};

// Lets the player's ship wait beside the first station of this star for this number of ticks. The ship is
// repaired as fast as it is damaged.
Scene_endurance scene_endure_ticks(int star, int ticks);
// Makes this number of jumps to random stars, which should be a multiple of SCENE_PERIODS, and flies down to
// the ground of a planet after every tenth jump. Ten times in the run, the player returns to the same place
// on Earth, to see whether the game then uses more memory than before.
Scene_endurance scene_endure_jumps(int jumps);
