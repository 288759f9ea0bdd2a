// bmp_list.h: the bitmaps that start-up loads, and the slot of the texture table that each takes.
#pragma once
#include <cstdint>

struct BMT_listed_file {
    uint8_t slot;
    const char* path;
    bool keep_pixels;   // for software drawing
    bool make_texture;  // for 3D
};
// clang-format off
constexpr BMT_listed_file BM_LISTED_FILES[] = {
    // slot, file, keeps pixels, makes texture
    { 2, "textures/text_win_new.bmp",    true,  false},  // controls of the window toolkit, mouse pointers
    { 3, "textures/station_gen.bmp",     false, true},
    {30, "textures/ship_part.bmp",       false, true},   // engines and flames
    {52, "textures/building/build1.bmp", false, true},   // each star system puts another one there
    {53, "textures/text7x11b.bmp",       true,  false},  // the font; text7x11s.bmp by the player's setting
    {78, "textures/station_gen.bmp",     false, true},   // 78 to 83: each star system puts its stations' there
    {79, "textures/station_gen.bmp",     false, true},
    {80, "textures/station_gen.bmp",     false, true},
    {81, "textures/station_gen.bmp",     false, true},
    {82, "textures/station_gen.bmp",     false, true},
    {83, "textures/station_gen.bmp",     false, true},
};
// clang-format on
constexpr int BM_FONT_SLOT = 53;
