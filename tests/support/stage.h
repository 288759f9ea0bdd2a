// stage.h: suites that play on the stage (scenes/stage.h) derive from this. Each test finds it empty.
#pragma once
#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "scenes/stage.h"
#include "ships/hw_ship.h"

struct Stage : testing::Test {
    static void SetUpTestSuite() { d3d_no_window = true; }
    void SetUp() override { play("clear"); }
    static void play(const std::string& lines) { ASSERT_TRUE(scene_play(lines)); }
    static uint32_t sum_hits(const HWSHT_ship& ship) {  // the damage of all in its hit list
        uint32_t sum = 0;
        for (const HWSHT_hit& hit : ship.hit_list) sum += hit.damage;
        return sum;
    }
};
