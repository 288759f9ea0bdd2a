// stage.h: for tests that put ships into empty space with the commands of scenes/stage.h. Each test begins
// with nothing there but the player's ship.
#pragma once
#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "scenes/stage.h"
#include "ships/hw_ship.h"

struct Stage : testing::Test {
    static void SetUpTestSuite() { d3d_no_window = true; }
    void SetUp() override { play("clear"); }
    static void play(const std::string& lines) { ASSERT_TRUE(scene_play(lines)); }
    // Returns the sum of the damage in the ship's list of hits, which says who has damaged the ship.
    static uint32_t sum_hits(const HWSHT_ship& ship) {
        uint32_t sum = 0;
        for (const HWSHT_hit& hit : ship.hit_list) sum += hit.damage;
        return sum;
    }
};
