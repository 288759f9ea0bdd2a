// contracts_benchmark.cpp: creating the offers of contracts, and updating a full list of accepted contracts
// in each frame.
#include "base/clock.h"
#include "benchmark.h"
#include "career/contracts/mission.h"
#include "career/contracts/mission_events.h"
#include "scenes/game.h"

void benchmark_contracts() {
    scene_start_game();
    measure("creating the offers of Sol", mi_create_system_missions);
    while (miwn_user_mission_count < MI_MAX_ACCEPTED) {
        if (mi_offers().empty()) mi_create_system_missions();
        miwn_add_mission(mi_offers()[0].id);
    }
    measure("updating 100 contracts and their text in 100 frames, a second after each other", [] {
        for (int frame = 0; frame < 100; ++frame) {
            ++main_seconds;
            miwn_create_mission_text();
            mi_update_user_mission_elapsed_time();
        }
        // Otherwise contracts would expire in later runs.
        for (MIT_mission& contract : mi_accepted()) contract.elapsed = 0;
    });
}
