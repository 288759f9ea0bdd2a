// picture.h: opens the game's picture for a test, with no screen, and looks at its pixels.
#pragma once
#include <gtest/gtest.h>

#include <cstdint>
#include <string>
#include <vector>

#include "device/picture/d3d_lib.h"

// Suites of tests that draw derive from this. Each test finds a black picture with all states reset.
struct Picture : testing::Test {
    void SetUp() override { open(1280, 1024); }
    static void TearDownTestSuite() { d3d_close(); }
    static void open(int width, int height) {  // another size
        ASSERT_EQ(d3d_change_mode({width, height, 32}, true), 0);
    }
};

uint32_t picture_pixel(int x, int y);  // 0x00RRGGBB
// Those of a rectangle, row by row; right and bottom lie outside.
std::vector<uint32_t> picture_part(int left, int top, int right, int bottom);
bool picture_near(uint32_t a, uint32_t b, int difference = 2);  // in each of red, green and blue
bool picture_pixel_is(int x, int y, uint32_t rgb);              // nearly
// Whether that text stands somewhere in a rectangle, in the window font and as a whole word.
bool picture_shows(const std::string& text, int left, int top, int right, int bottom);
void picture_save_bmp(const std::string& path);  // to look at while a test is being written
