// bmp_list.h: the bitmaps that start-up loads, and the texture slot (index in bm_textures) of each.
#pragma once
#include <cstdint>

// ---- names of texture slots. painted_slots.h has the names of slots for pictures that the game paints while
// it runs.

// Textures for windows and flight screens
constexpr int BM_SIGHT_SLOT = 0;
constexpr int BM_RADAR_SLOT = 1;
constexpr int BM_CONTROLS_SLOT = 2;       // controls of windows, and mouse pointers
constexpr int BM_IN_RANGE_SLOT = 9;       // sight on a target within the range of the guns
constexpr int BM_OUT_OF_RANGE_SLOT = 16;  // sight on a target beyond the range of the guns
constexpr int BM_FONT_SLOT = 53;
constexpr int BM_LEAD_SIGHT_SLOT = 54;  // where to aim at a moving target

// Textures for the sky and effects
constexpr int BM_STAR_DISC_SLOT = 5;  // a star on the galactic map
constexpr int BM_STAR_GLOW_SLOT = 6;  // the glow around a sun, or around a star on the galactic map
constexpr int BM_PLASMA_BEAM_SLOT = 10;
constexpr int BM_PARTICLES_SLOT = 12;
constexpr int BM_VAPOUR_SLOT = 13;  // the trails of ships, and nebulae
constexpr int BM_SHOTS_SLOT = 20;   // shots, ships' lights, tractor beams and lightning
constexpr int BM_CLOUD_PUFF_SLOT = 73;
constexpr int BM_FAR_CLOUD_SLOT = 74;

// Textures for the ground
constexpr int BM_DESIGNER_GROUND_SLOT = 11;  // the ground on which the animal designer shows an animal
constexpr int BM_GRASS_BLADES_SLOT = 14;
constexpr int BM_PLANET_RINGS_SLOT = 15;  // no file: the game paints the colours of all planet rings into it
constexpr int BM_GRASS_SLOT = 17;
constexpr int BM_STONE_SLOT = 21;  // fragments of explosions, and drifting rocks
constexpr int BM_FOAM_SLOT = 23;   // waves on coasts, and the water of ponds in cities
constexpr int BM_ASTEROID_SLOT = 24;
constexpr int BM_WATER_SLOT = 25;
constexpr int BM_FINE_GRAIN_SLOT = 27;    // pattern of the ground, repeated at a small scale
constexpr int BM_COARSE_GRAIN_SLOT = 28;  // pattern of the ground, repeated at a large scale

// Textures for ships
constexpr int BM_ENGINE_SLOT = 30;                         // engines and flames
constexpr int BM_SHIP_SKIN_SLOT = 31, BM_SHIP_SKINS = 14;  // first slot and number of skins
constexpr int BM_POLICE_SKIN_SLOT = 45;
constexpr int BM_ALIEN_NAVY_SKIN_SLOT = 47;
constexpr int BM_NAVY_SKIN_SLOT = 48;
constexpr int BM_GUNS_SLOT = 49;  // guns and laser beams

// Textures for stations and cities
constexpr int BM_METAL_SLOT = 3;
constexpr int BM_LETTERS_SLOT = 4;
constexpr int BM_ADVERT_SLOT = 19;  // poster on advertising screens
constexpr int BM_GLASS_SLOT = 22;
constexpr int BM_TRAIN_SLOT = 46;
constexpr int BM_FOUNDATION_SLOT = 51;
constexpr int BM_BUILDING_SLOT = 52;  // skin of the buildings; each star system loads its own
constexpr int BM_LANDING_PAD_SLOT = 55;
// First slot and number of the skins of stations. Each star system loads its own.
constexpr int BM_STATION_SKIN_SLOT = 78, BM_STATION_SKINS = 6;
constexpr int BM_DESIGNER_STATION_SLOT = 84;  // skin of the station in the station designer

// Textures for animals
constexpr int BM_ANIMAL_SKIN_SLOT = 57, BM_ANIMAL_SKINS = 6;  // first slot and number of skins

// ---- the files
enum BMT_use {
    BM_SPRITE,  // pixels in memory, for software drawing and for code that reads them
    BM_SHEET,   // texture without mipmaps: sharp even at a distance, so holes and glows keep their edges
    BM_SKIN,    // texture with mipmaps: hulls, walls, ground and stars, seen from near and far
    BM_LEAVES,  // texture with both holes and mipmaps
};
struct BMT_listed_file {
    uint8_t slot;
    BMT_use use;
    const char* path;  // path in the folder textures/
};

// The bitmaps that are loaded at start-up, each with its slot. Slots without a name (bare numbers) are used
// only by models, which find their texture by the path of its file.
constexpr BMT_listed_file BM_LISTED_FILES[] = {
    // Windows and flight screens
    {BM_SIGHT_SLOT, BM_SPRITE, "sight.bmp"},
    {BM_RADAR_SLOT, BM_SPRITE, "radar.bmp"},
    {BM_CONTROLS_SLOT, BM_SPRITE, "text_win_new.bmp"},
    {BM_IN_RANGE_SLOT, BM_SPRITE, "t_i_rng.bmp"},
    {BM_OUT_OF_RANGE_SLOT, BM_SPRITE, "t_o_rng.bmp"},
    {BM_FONT_SLOT, BM_SPRITE, "text7x11b.bmp"},  // text7x11s.bmp if plain_font is set in user/window.sav
    {BM_LEAD_SIGHT_SLOT, BM_SPRITE, "traj_sights2.bmp"},

    // Sky and effects
    {BM_STAR_DISC_SLOT, BM_SKIN, "sun_stencil.bmp"},
    {BM_STAR_GLOW_SLOT, BM_SKIN, "sun_mask.bmp"},
    {7, BM_SKIN, "star.bmp"},
    {8, BM_SHEET, "sun.bmp"},
    {BM_PLASMA_BEAM_SLOT, BM_SHEET, "blu_beam.bmp"},
    {BM_PARTICLES_SLOT, BM_SHEET, "particles.bmp"},
    {BM_VAPOUR_SLOT, BM_SHEET, "vapour.bmp"},
    {BM_SHOTS_SLOT, BM_SHEET, "weapon4.bmp"},
    {BM_CLOUD_PUFF_SLOT, BM_SKIN, "cloud1.bmp"},
    {BM_FAR_CLOUD_SLOT, BM_SKIN, "cloud2.bmp"},

    // Ground
    {BM_DESIGNER_GROUND_SLOT, BM_SKIN, "exp1b.bmp"},
    {BM_GRASS_BLADES_SLOT, BM_LEAVES, "grass_blade.bmp"},
    {BM_GRASS_SLOT, BM_SKIN, "grass.bmp"},
    {BM_STONE_SLOT, BM_SKIN, "asteroid.bmp"},
    {BM_FOAM_SLOT, BM_SKIN, "waveb.bmp"},
    {BM_ASTEROID_SLOT, BM_SKIN, "rock.bmp"},
    {BM_WATER_SLOT, BM_SKIN, "liquid1.bmp"},
    {BM_FINE_GRAIN_SLOT, BM_SKIN, "planets/planet_detail1bw.bmp"},
    {BM_COARSE_GRAIN_SLOT, BM_SKIN, "planets/planet_detail2bw.bmp"},
    {29, BM_SPRITE, "planets/height.bmp"},  // loaded, but nothing uses it
    {50, BM_LEAVES, "veg.bmp"},

    // Ships and their weapons. The skins of ships aren't listed: bm_load_bmp_files finds them in
    // textures/ships.
    {18, BM_SKIN, "missile.bmp"},
    {26, BM_SKIN, "cargo_debris.bmp"},
    {BM_ENGINE_SLOT, BM_SHEET, "ship_part.bmp"},
    {BM_POLICE_SKIN_SLOT, BM_SKIN, "police.bmp"},
    {BM_TRAIN_SLOT, BM_SKIN, "train.bmp"},
    {BM_ALIEN_NAVY_SKIN_SLOT, BM_SKIN, "alien_navy.bmp"},
    {BM_NAVY_SKIN_SLOT, BM_SKIN, "royal_navy.bmp"},
    {BM_GUNS_SLOT, BM_SKIN, "gun.bmp"},

    // Stations and buildings
    {BM_METAL_SLOT, BM_SKIN, "station_gen.bmp"},
    {BM_LETTERS_SLOT, BM_SKIN, "letters.bmp"},
    {BM_ADVERT_SLOT, BM_SKIN, "advert1.bmp"},
    {BM_GLASS_SLOT, BM_SKIN, "colours.bmp"},
    {BM_FOUNDATION_SLOT, BM_SKIN, "build_gen.bmp"},
    {BM_BUILDING_SLOT, BM_SKIN, "building/build1.bmp"},
    {BM_LANDING_PAD_SLOT, BM_SKIN, "landing_pad.bmp"},
    {BM_STATION_SKIN_SLOT, BM_SKIN, "station_gen.bmp"},
    {BM_STATION_SKIN_SLOT + 1, BM_SKIN, "station_gen.bmp"},
    {BM_STATION_SKIN_SLOT + 2, BM_SKIN, "station_gen.bmp"},
    {BM_STATION_SKIN_SLOT + 3, BM_SKIN, "station_gen.bmp"},
    {BM_STATION_SKIN_SLOT + 4, BM_SKIN, "station_gen.bmp"},
    {BM_STATION_SKIN_SLOT + 5, BM_SKIN, "station_gen.bmp"},

    // Animals
    {BM_ANIMAL_SKIN_SLOT, BM_SKIN, "animals/animal1.bmp"},
    {BM_ANIMAL_SKIN_SLOT + 1, BM_SKIN, "animals/animal2.bmp"},
    {BM_ANIMAL_SKIN_SLOT + 2, BM_SKIN, "animals/animal3.bmp"},
    {BM_ANIMAL_SKIN_SLOT + 3, BM_SKIN, "animals/animal4.bmp"},
    {BM_ANIMAL_SKIN_SLOT + 4, BM_SKIN, "animals/animal5.bmp"},
    {BM_ANIMAL_SKIN_SLOT + 5, BM_SKIN, "animals/animal6.bmp"},
};
