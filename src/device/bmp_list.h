// bmp_list.h: the bitmaps that start-up loads, and the slot of the texture table that each takes.
#pragma once
#include <cstdint>

struct BMT_listed_file {
    uint8_t slot;
    const char* path;
    bool keep_pixels;   // for software drawing
    bool make_texture;  // for 3D
};
constexpr BMT_listed_file BM_LISTED_FILES[] = {
    // slot, file, keeps pixels, makes texture
    {2, "textures/text_win_new.bmp", true, false},
    {30, "textures/ship_part.bmp", false, true},
    {53, "textures/text7x11b.bmp", true, false},  // the font; text7x11s.bmp by the player's setting
};
constexpr int BM_FONT_SLOT = 53, BM_CONTROLS_SLOT = 2;
