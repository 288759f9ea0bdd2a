// Contracts: the offers of an arrival, and what a full list costs each frame.
#include "base/clock.h"
#include "benchmark.h"
#include "career/contracts/mission.h"
#include "career/contracts/mission_events.h"
#include "scenes/game.h"

void benchmark_contracts() {
    scene_start_game();
    measure("the offers of Sol", mi_create_system_missions);
    while (miwn_user_mission_count < MI_MAX_ACCEPTED) {
        if (mi_offers().empty()) mi_create_system_missions();
        miwn_add_mission(mi_offers()[0].id);
    }
    measure("100 frames of clock and text with 100 contracts, a second each", [] {
        for (int frame = 0; frame < 100; ++frame) {
            ++main_seconds;
            miwn_create_mission_text();
            mi_update_user_mission_elapsed_time();
        }
        for (MIT_mission& contract : mi_accepted()) contract.elapsed = 0;
    });
}
