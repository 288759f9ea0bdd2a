// contracts.h: for tests of contracts: starts a career at Sol, without a window, and accepts contracts.
#pragma once
#include <algorithm>

#include "base/clock.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission_events.h"
#include "device/picture/d3d_lib.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/messages.h"
#include "scenes/contracts.h"
#include "scenes/game.h"
#include "ships/hw_ship.h"

// Moves the player to a star (by its HIP number; 0 is Sol) on the first day of the game, and makes the
// contracts that are offered there. `explored`: the player counts as having seen every system.
inline void new_career(int star_hip = 0, bool explored = false) {
    static bool started;
    d3d_no_window = in_default_settings = true;
    if (!std::exchange(started, true)) scene_start_game();
    scene_arrive_for_offers(gl_hip_index[star_hip], MAIN_FIRST_DATE, explored);
}

// Resets the player's career but not the world: no money, points, messages or contracts, and all offers
// are there again.
inline void forget_career() {
    while (miwn_user_mission_count) miwn_delete_mission(mi_accepted()[0].id);
    hwsh_player().cash = 0;
    std::ranges::fill(hwsh_player().history, 0);
    mg_clear();
    main_seconds = 0;
    mi_create_system_missions();
}

// Accepts the first offer of this type for which `suits` returns true.
inline MIT_mission& accept(uint32_t type, const Offer_test& suits = scene_suits_any) {
    miwn_add_mission(scene_await_offer(type, suits).id);
    return mi_accepted().back();
}

// Like `accept`, but also changes the contract so that it leads to the current system: the test needs no
// jump.
inline MIT_mission& accept_here(uint32_t type, const Offer_test& suits = scene_suits_any) {
    MIT_mission& contract = accept(type, suits);
    contract.dest_star = sl_cur_star_id;
    mi_activate_mission(contract);
    return contract;
}

// Returns the player's record with the employer of this contract: points, failures and so on. Its indices are
// MI_POINTS and the values after it.
inline int32_t* record_of(const MIT_mission& contract) {
    return mi_find_employment(hwsh_player(), contract.employer);
}

inline std::string newest_message() {
    return mg_count ? mg_messages[mg_rows[0].value].body : "";
}
