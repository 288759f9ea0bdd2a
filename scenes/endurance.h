// endurance.h: the started game for hours on end, while all that could fill up or run away is watched.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

constexpr int SCENE_PERIODS = 10;  // a run is cut into so many
struct Scene_gauge {
    std::string name;
    int64_t limit;  // of a pool; 0: it is none
    struct {
        int64_t least = INT64_MAX, most = INT64_MIN;
    } periods[SCENE_PERIODS];
};

struct Scene_endurance {
    std::vector<Scene_gauge> gauges;
    std::vector<std::string> complaints;  // none when the game has stood it
};

// The player waits beside the first station of that star, where he is mended as fast as he is hit.
Scene_endurance scene_endure_ticks(int star, int ticks);
// Each period goes to new stars, peopled or not, and ends with a descent on Earth: what is taken there
// should be the same each time. At every tenth jump he descends too.
Scene_endurance scene_endure_jumps(int jumps);
