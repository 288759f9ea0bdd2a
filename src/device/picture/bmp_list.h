// bmp_list.h: the bitmaps that start-up loads, and the slot of the texture table that each takes.
#pragma once
#include <cstdint>

enum BMT_use {
    BM_SPRITE,  // pixels in memory, for software drawing and for code that reads them
    BM_SHEET,   // texture that stays sharp from afar: black texels of it are holes, or it is a glow
    BM_SKIN,    // texture with mipmaps: hulls, walls, ground and stars, seen from near and far
    BM_LEAVES,  // texture with both holes and mipmaps
};
struct BMT_listed_file {
    uint8_t slot;
    BMT_use use;
    const char* path;  // below textures/
};

// Slot 15 is left to the colours of planet rings.
constexpr BMT_listed_file BM_LISTED_FILES[] = {
    // The window toolkit and the flight screens
    {0, BM_SPRITE, "sight.bmp"},
    {1, BM_SPRITE, "radar.bmp"},
    {2, BM_SPRITE, "text_win_new.bmp"},  // controls, mouse pointers
    {9, BM_SPRITE, "t_i_rng.bmp"},       // target in range, 16 out of it
    {16, BM_SPRITE, "t_o_rng.bmp"},
    {53, BM_SPRITE, "text7x11b.bmp"},  // the font; text7x11s.bmp by the player's setting
    {54, BM_SPRITE, "traj_sights2.bmp"},

    // Sky and effects
    {5, BM_SKIN, "sun_stencil.bmp"},
    {6, BM_SKIN, "sun_mask.bmp"},
    {7, BM_SKIN, "star.bmp"},
    {8, BM_SHEET, "sun.bmp"},
    {10, BM_SHEET, "blu_beam.bmp"},
    {12, BM_SHEET, "particles.bmp"},
    {13, BM_SHEET, "vapour.bmp"},
    {20, BM_SHEET, "weapon4.bmp"},  // shots
    {73, BM_SKIN, "cloud1.bmp"},
    {74, BM_SKIN, "cloud2.bmp"},

    // Ground
    {11, BM_SKIN, "exp1b.bmp"},  // of the animal designer
    {14, BM_LEAVES, "grass_blade.bmp"},
    {17, BM_SKIN, "grass.bmp"},
    {21, BM_SKIN, "asteroid.bmp"},
    {23, BM_SKIN, "waveb.bmp"},
    {24, BM_SKIN, "rock.bmp"},
    {25, BM_SKIN, "liquid1.bmp"},
    {27, BM_SKIN, "planets/planet_detail1bw.bmp"},
    {28, BM_SKIN, "planets/planet_detail2bw.bmp"},
    {29, BM_SPRITE, "planets/height.bmp"},  // read where planets have water
    {50, BM_LEAVES, "veg.bmp"},

    // Ships and their weapons. 31 to 44 hold the first skins of ships/, see bm_load_bmp_files.
    {18, BM_SKIN, "missile.bmp"},
    {26, BM_SKIN, "cargo_debris.bmp"},
    {30, BM_SHEET, "ship_part.bmp"},  // engines and flames
    {45, BM_SKIN, "police.bmp"},
    {46, BM_SKIN, "train.bmp"},
    {47, BM_SKIN, "alien_navy.bmp"},
    {48, BM_SKIN, "royal_navy.bmp"},
    {49, BM_SKIN, "gun.bmp"},

    // Stations and buildings. Each star system puts others into 52 and 78 to 83.
    {3, BM_SKIN, "station_gen.bmp"},
    {4, BM_SKIN, "letters.bmp"},
    {19, BM_SKIN, "advert1.bmp"},
    {22, BM_SKIN, "colours.bmp"},  // glass
    {51, BM_SKIN, "build_gen.bmp"},
    {52, BM_SKIN, "building/build1.bmp"},
    {55, BM_SKIN, "landing_pad.bmp"},
    {78, BM_SKIN, "station_gen.bmp"},
    {79, BM_SKIN, "station_gen.bmp"},
    {80, BM_SKIN, "station_gen.bmp"},
    {81, BM_SKIN, "station_gen.bmp"},
    {82, BM_SKIN, "station_gen.bmp"},
    {83, BM_SKIN, "station_gen.bmp"},

    // Animals
    {57, BM_SKIN, "animals/animal1.bmp"},
    {58, BM_SKIN, "animals/animal2.bmp"},
    {59, BM_SKIN, "animals/animal3.bmp"},
    {60, BM_SKIN, "animals/animal4.bmp"},
    {61, BM_SKIN, "animals/animal5.bmp"},
    {62, BM_SKIN, "animals/animal6.bmp"},
};
constexpr int BM_SIGHT_SLOT = 0, BM_CONTROLS_SLOT = 2, BM_LETTERS_SLOT = 4, BM_SHIP_SKIN_SLOT = 31,
              BM_SHIP_SKINS = 14, BM_FONT_SLOT = 53;
constexpr int BM_RADAR_SLOT = 1, BM_IN_RANGE_SLOT = 9, BM_OUT_OF_RANGE_SLOT = 16, BM_LEAD_SIGHT_SLOT = 54;
