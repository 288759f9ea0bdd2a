// picture.h: for tests that look at what the game draws. The game draws into memory instead of a window, and
// the tests read the pixels.
#pragma once
#include <gtest/gtest.h>

#include <cstdint>
#include <string>
#include <vector>

#include "device/picture/d3d_lib.h"

// Test suites that draw derive from this. Each test begins with a black picture and all drawing states reset.
struct Picture : testing::Test {
    void SetUp() override { open(1280, 1024); }
    static void TearDownTestSuite() { d3d_close(); }
    static void open(int width, int height) {  // if a picture is open, only changes its size
        ASSERT_EQ(d3d_change_mode({width, height, 32}, true), 0);
    }
};

uint32_t picture_pixel(int x, int y);  // returns 0x00RRGGBB
// Returns the pixels of a rectangle, row by row. Column `right` and row `bottom` no longer belong to it.
std::vector<uint32_t> picture_part(int left, int top, int right, int bottom);
// Returns whether red, green and blue of two colours each differ by `difference` at most.
bool picture_near(uint32_t a, uint32_t b, int difference = 2);
bool picture_pixel_is(int x, int y, uint32_t rgb);  // allows the same small difference as picture_near
// Returns whether this text stands somewhere in a rectangle, in the window font and as a whole word.
bool picture_shows(const std::string& text, int left, int top, int right, int bottom);
// Saves the picture as a bitmap file, to look at while writing a test.
void picture_save_bmp(const std::string& path);
