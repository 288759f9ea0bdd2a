// bmp_list.h: the bitmaps that start-up loads, and the slot of the texture table that each takes.
#pragma once
#include <cstdint>

enum BMT_use {
    BM_SPRITE,  // pixels in memory, for software drawing
    BM_SHEET,   // texture that keeps its sharpness: black texels of it are holes, or it is always near
    BM_SKIN,    // texture with mipmaps: hulls, walls and ground, seen from near and far
};
struct BMT_listed_file {
    uint8_t slot;
    BMT_use use;
    const char* path;
};
constexpr BMT_listed_file BM_LISTED_FILES[] = {
    {2, BM_SPRITE, "textures/text_win_new.bmp"},  // controls of the window toolkit, mouse pointers
    {3, BM_SKIN, "textures/station_gen.bmp"},
    {30, BM_SHEET, "textures/ship_part.bmp"},       // engines and flames
    {52, BM_SKIN, "textures/building/build1.bmp"},  // each star system puts another one there
    {53, BM_SPRITE, "textures/text7x11b.bmp"},      // the font; text7x11s.bmp by the player's setting
    {78, BM_SKIN, "textures/station_gen.bmp"},      // 78 to 83: each star system puts its stations' there
    {79, BM_SKIN, "textures/station_gen.bmp"},
    {80, BM_SKIN, "textures/station_gen.bmp"},
    {81, BM_SKIN, "textures/station_gen.bmp"},
    {82, BM_SKIN, "textures/station_gen.bmp"},
    {83, BM_SKIN, "textures/station_gen.bmp"},
};
constexpr int BM_CONTROLS_SLOT = 2, BM_FONT_SLOT = 53;
