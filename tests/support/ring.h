// ring.h: for tests in a ring. Each test begins in the running game, without a window, among the asteroids of
// Saturn's ring.
#pragma once
#include <gtest/gtest.h>

#include <algorithm>

#include "scenes/game.h"
#include "scenes/rings.h"
#include "ships/hw_ship.h"
#include "surface/ring/fragments.h"

constexpr int SATURN_BODY = 6;

struct In_ring : testing::Test {
    Ring_place start = {.across = 0.3, .longitude = 30, .height = 0};  // where each test begins
    PLT_planet* saturn;

    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(320, 240);
    }
    void SetUp() override { ASSERT_TRUE(saturn = scene_enter_ring(0, SATURN_BODY, start)); }

    static HWSHT_ship& player() { return hwsh_player(); }
    static FRRGT_asteroid& nearest() { return *frrg_find_nearest_asteroid(player().object->position); }
    static int count_fragments() { return int(std::ranges::count_if(frrg_fragments, frrg_is_drifting)); }
};
