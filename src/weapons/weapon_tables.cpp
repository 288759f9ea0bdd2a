#include "weapons/weapon_tables.h"

#include <cstddef>

// Returns the position of a texel in a texture of 512 x 512 texels.
static constexpr HWT_texture_offset at(int u, int v) {
    return {float(u) / 512, float(v) / 512};
}

static constexpr HWT_colours A = {{0xffff00, 0x00ff00, 0x00b000}};
static constexpr HWT_colours B = {{0xffff00, 0xff0000, 0xb00000}};
static constexpr HWT_colours C = {{0xffff00, 0x0000ff, 0x0000b0}};

static constexpr bool HUMAN = false, ALIEN = true;

// clang-format off
HWGNT_gun_def hwgn_gun_defs[HWGN_GUN_COUNT] = {
    // row, name, kind, race, class, strength, speed, shield damage, hull damage, size, life or range, lowest price, highest price, mass, colours,
    // cell of the texture for a shot, cell for the pulses of a laser
    { 0, "Spark from Explosion etc.", HWGN_NO_WEAPON, HUMAN, 0,   0,  3,   0,  0,  5,   50,   0,    0,  0, C, at(0, 0),     at(0, 0)},
    { 1, "Spark from Explosion etc.", HWGN_NO_WEAPON, HUMAN, 0,   0,  1,   0,  0,  3,   50,   0,    0,  0, C, at(0, 0),     at(0, 0)},
    { 2, "RAILGUN C-1",               HWGN_RAIL_GUN,  HUMAN, 0, 100, 14,   0,  7,  4,  100, 100,  150,  1, A, at(0, 0),     at(0, 0)},
    { 3, "RAILGUN C-2",               HWGN_RAIL_GUN,  HUMAN, 1, 200, 14,   0, 10,  4,  100, 150,  200,  1, B, at(80, 0),    at(80, 0)},
    { 4, "RAILGUN C-3",               HWGN_RAIL_GUN,  HUMAN, 2, 300, 14,   0, 14,  6,  100, 200,  250,  2, C, at(160, 0),   at(160, 0)},
    { 5, "RAILGUN C-4",               HWGN_RAIL_GUN,  HUMAN, 3, 400, 14,   0, 18,  6,  100, 250,  300,  3, C, at(0, 80),    at(0, 80)},
    { 6, "RAILGUN C-5",               HWGN_RAIL_GUN,  HUMAN, 4, 500, 14,   0, 22,  8,  100, 300,  400,  4, C, at(80, 80),   at(80, 80)},
    { 7, "RAILGUN C-6",               HWGN_RAIL_GUN,  HUMAN, 5, 600, 14,   0, 26,  8,  100, 400,  500,  5, C, at(0, 0),     at(0, 0)},
    { 8, "RAILGUN C-7",               HWGN_RAIL_GUN,  HUMAN, 6, 700, 14,   0, 30, 10,  100, 500,  600,  7, C, at(160, 80),  at(160, 80)},
    { 9, "RAILGUN C-8",               HWGN_RAIL_GUN,  HUMAN, 7, 800, 14,   0, 35, 10,  100, 600,  750,  9, C, at(0, 0),     at(0, 0)},
    {10, "RAILGUN C-9",               HWGN_RAIL_GUN,  HUMAN, 8, 900, 14,   0, 40, 12,  100, 750, 1000, 10, C, at(0, 80),    at(0, 80)},
    {11, "LASER C-1",                 HWGN_LASER,     HUMAN, 0, 100, 14,  20,  2,  4, 4000, 100,  150,  1, A, at(0, 160),   at(80, 0)},
    {12, "LASER C-2",                 HWGN_LASER,     HUMAN, 1, 200, 14,  40,  4,  4, 4000, 150,  200,  1, B, at(60, 160),  at(160, 80)},
    {13, "LASER C-3",                 HWGN_LASER,     HUMAN, 2, 300, 14,  60,  6,  4, 4000, 200,  250,  2, B, at(120, 160), at(80, 80)},
    {14, "LASER C-4",                 HWGN_LASER,     HUMAN, 3, 400, 14,  80,  8,  4, 4000, 250,  300,  3, B, at(180, 160), at(0, 80)},
    {15, "LASER C-5",                 HWGN_LASER,     HUMAN, 4, 500, 14, 100, 10,  4, 4000, 300,  400,  4, B, at(60, 160),  at(160, 80)},
    {16, "LASER C-6",                 HWGN_LASER,     HUMAN, 5, 600, 14, 140, 14,  4, 4000, 400,  500,  6, B, at(120, 160), at(80, 80)},
    {17, "LASER C-7",                 HWGN_LASER,     HUMAN, 6, 700, 14, 160, 16,  4, 4000, 500,  600,  7, B, at(180, 160), at(0, 80)},
    {18, "LASER C-8",                 HWGN_LASER,     HUMAN, 7, 800, 14, 180, 18,  4, 4000, 600,  750,  9, B, at(0, 160),   at(80, 0)},
    {19, "LASER C-9",                 HWGN_LASER,     HUMAN, 8, 900, 14, 200, 20,  4, 4000, 750, 1000, 10, B, at(180, 160), at(0, 80)},
    {20, "ALIEN RAILGUN C-1",         HWGN_RAIL_GUN,  ALIEN, 0, 100, 14,   0,  7,  4,  130, 100,  600,  1, A, at(0, 256),   at(0, 256)},
    {21, "ALIEN RAILGUN C-2",         HWGN_RAIL_GUN,  ALIEN, 1, 200, 14,   0, 10,  4,  130, 150,  800,  1, B, at(80, 256),  at(80, 256)},
    {22, "ALIEN RAILGUN C-3",         HWGN_RAIL_GUN,  ALIEN, 2, 300, 14,   0, 14,  6,  130, 200, 1000,  2, C, at(160, 256), at(160, 256)},
    {23, "ALIEN RAILGUN C-4",         HWGN_RAIL_GUN,  ALIEN, 3, 400, 14,   0, 18,  6,  130, 250, 1500,  3, C, at(0, 336),   at(0, 336)},
    {24, "ALIEN RAILGUN C-5",         HWGN_RAIL_GUN,  ALIEN, 4, 500, 14,   0, 22,  8,  130, 300, 2000,  4, C, at(80, 336),  at(80, 336)},
    {25, "ALIEN RAILGUN C-6",         HWGN_RAIL_GUN,  ALIEN, 5, 600, 14,   0, 26,  8,  130, 400, 2500,  5, C, at(0, 256),   at(0, 256)},
    {26, "ALIEN RAILGUN C-7",         HWGN_RAIL_GUN,  ALIEN, 6, 700, 14,   0, 30, 10,  130, 500, 3000,  7, C, at(160, 336), at(160, 336)},
    {27, "ALIEN RAILGUN C-8",         HWGN_RAIL_GUN,  ALIEN, 7, 800, 14,   0, 35, 10,  130, 600, 3500,  9, C, at(0, 256),   at(0, 256)},
    {28, "ALIEN RAILGUN C-9",         HWGN_RAIL_GUN,  ALIEN, 8, 900, 14,   0, 40, 12,  130, 750, 4000, 10, C, at(0, 336),   at(0, 336)},
    {29, "ALIEN LASER C-1",           HWGN_LASER,     ALIEN, 0, 100, 14,  40,  2,  4, 5000, 100,  600,  1, A, at(0, 160),   at(80, 0)},
    {30, "ALIEN LASER C-2",           HWGN_LASER,     ALIEN, 1, 200, 14,  80,  4,  4, 5000, 150,  800,  1, B, at(60, 160),  at(160, 80)},
    {31, "ALIEN LASER C-3",           HWGN_LASER,     ALIEN, 2, 300, 14, 120,  6,  4, 5000, 200, 1000,  2, B, at(120, 160), at(80, 80)},
    {32, "ALIEN LASER C-4",           HWGN_LASER,     ALIEN, 3, 400, 14, 160,  8,  4, 5000, 250, 1500,  3, B, at(180, 160), at(0, 80)},
    {33, "ALIEN LASER C-5",           HWGN_LASER,     ALIEN, 4, 500, 14, 200, 10,  4, 5000, 300, 2000,  4, B, at(60, 160),  at(160, 80)},
    {34, "ALIEN LASER C-6",           HWGN_LASER,     ALIEN, 5, 600, 14, 280, 14,  4, 5000, 400, 2500,  6, B, at(120, 160), at(80, 80)},
    {35, "ALIEN LASER C-7",           HWGN_LASER,     ALIEN, 6, 700, 14, 320, 16,  4, 5000, 500, 3000,  7, B, at(180, 160), at(0, 80)},
    {36, "ALIEN LASER C-8",           HWGN_LASER,     ALIEN, 7, 800, 14, 360, 18,  4, 5000, 600, 3500,  9, B, at(0, 160),   at(80, 0)},
    {37, "ALIEN LASER C-9",           HWGN_LASER,     ALIEN, 8, 900, 14, 400, 20,  4, 5000, 750, 4000, 10, B, at(180, 160), at(0, 80)},
};

HWGNBMT_beam_def hwgnbm_beam_defs[HWGNBM_BEAM_COUNT] = {
    // row, name, kind, race, class, strength, shield damage, hull damage, drag, speed, life or reach, size, spread, lowest price, highest price, mass,
    // cell of the texture for a shot, cell for the spikes around an alien plasma shot (not used by the other weapons)
    { 0, "PLASMA CANNON C-1",          HWGN_PLASMA,    HUMAN, 0, 150,  200,  50, 0.1f, 20, 100,  7, 1.1f, 1000,  1500,  4, at(0, 0),     at(120, 160)},
    { 1, "PLASMA CANNON C-2",          HWGN_PLASMA,    HUMAN, 1, 300,  400,  70, 0.1f, 20, 100, 10, 1.6f, 1500,  2000,  8, at(160, 80),  at(60, 160)},
    { 2, "PLASMA CANNON C-3",          HWGN_PLASMA,    HUMAN, 2, 450,  600, 100, 0.1f, 20, 100, 15, 1.9f, 2000,  3000, 16, at(80, 80),   at(120, 160)},
    { 3, "PLASMA CANNON C-4",          HWGN_PLASMA,    HUMAN, 3, 600, 1000, 140, 0.1f, 20, 100, 20, 2.2f, 3000,  4500, 16, at(80, 0),    at(0, 160)},
    { 4, "PLASMA CANNON C-5",          HWGN_PLASMA,    HUMAN, 4, 750, 1200, 180, 0.1f, 20, 100, 27, 2.6f, 4500,  6000, 16, at(0, 80),    at(180, 160)},
    { 5, "PLASMA CANNON C-6",          HWGN_PLASMA,    HUMAN, 5, 900, 1400, 200, 0.1f, 20, 100, 35, 3.2f, 6000,  8000, 16, at(160, 0),   at(60, 160)},
    { 6, "ALIEN PLASMA CANNON C-1",    HWGN_PLASMA,    ALIEN, 0, 150,  200,  50, 0.1f, 20, 130,  7, 1.1f, 1000,  4500,  4, at(0, 256),   at(120, 160)},
    { 7, "ALIEN PLASMA CANNON C-2",    HWGN_PLASMA,    ALIEN, 1, 300,  400,  70, 0.1f, 20, 130, 10, 1.6f, 1500,  7000,  8, at(160, 256), at(60, 160)},
    { 8, "ALIEN PLASMA CANNON C-3",    HWGN_PLASMA,    ALIEN, 2, 450,  600, 100, 0.1f, 20, 130, 15, 1.9f, 2000, 10000, 16, at(80, 336),  at(120, 160)},
    { 9, "ALIEN PLASMA CANNON C-4",    HWGN_PLASMA,    ALIEN, 3, 600, 1000, 140, 0.1f, 20, 130, 20, 2.2f, 3000, 14000, 16, at(80, 256),  at(0, 160)},
    {10, "ALIEN PLASMA CANNON C-5",    HWGN_PLASMA,    ALIEN, 4, 750, 1200, 180, 0.1f, 20, 130, 27, 2.6f, 4500, 18000, 16, at(0, 336),   at(180, 160)},
    {11, "ALIEN PLASMA CANNON C-6",    HWGN_PLASMA,    ALIEN, 5, 900, 1400, 200, 0.1f, 20, 130, 35, 3.2f, 6000, 24000, 16, at(160, 256), at(60, 160)},
    {12, "DEBRIS COLLECTOR C-1",       HWGN_COLLECTOR, HUMAN, 0, 150,    0,   0,    0,  0, 100,  3, 1.1f, 1000,  1500,  4, at(0, 0),     at(120, 160)},
    {13, "DEBRIS COLLECTOR C-2",       HWGN_COLLECTOR, HUMAN, 1, 300,    0,   0,    0,  0, 200,  5, 1.6f, 1500,  2000,  8, at(160, 80),  at(60, 160)},
    {14, "DEBRIS COLLECTOR C-3",       HWGN_COLLECTOR, HUMAN, 2, 450,    0,   0,    0,  0, 300,  8, 1.9f, 2000,  3000, 16, at(80, 80),   at(120, 160)},
    {15, "DEBRIS COLLECTOR C-4",       HWGN_COLLECTOR, HUMAN, 3, 600,    0,   0,    0,  0, 500, 15, 2.2f, 3000,  4500, 16, at(80, 0),    at(0, 160)},
    {16, "ALIEN DEBRIS COLLECTOR C-1", HWGN_COLLECTOR, ALIEN, 0, 150,    0,   0,    0,  0, 200,  3, 1.1f, 1000,  4500,  4, at(0, 256),   at(120, 160)},
    {17, "ALIEN DEBRIS COLLECTOR C-2", HWGN_COLLECTOR, ALIEN, 1, 300,    0,   0,    0,  0, 300,  5, 1.6f, 1500,  7000,  8, at(160, 256), at(60, 160)},
    {18, "ALIEN DEBRIS COLLECTOR C-3", HWGN_COLLECTOR, ALIEN, 2, 450,    0,   0,    0,  0, 500,  8, 1.9f, 2000, 10000, 16, at(80, 336),  at(120, 160)},
    {19, "ALIEN DEBRIS COLLECTOR C-4", HWGN_COLLECTOR, ALIEN, 3, 600,    0,   0,    0,  0, 680, 15, 2.2f, 3000, 14000, 16, at(80, 256),  at(0, 160)},
};

HWMST_missile_def hwms_missile_defs[HWMS_MISSILE_COUNT] = {
    // row, name, kind, race, number of released missiles, their rows, speed, turn rate, shield damage, hull damage, lowest price, highest price, mass, size, class
    // Only alien missiles release Cluster2. Its race is HUMAN all the same, because markets treat it as a human weapon.
    { 0, "Cluster1",         HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 18,  8000,      0,   10, 200,  250,  1, 2.5f, -1},
    { 1, "Cluster2",         HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 24, 12000,      0,   10, 200,  250,  1, 2.5f, -1},
    { 2, "MAELSTROM",        HWMS_CLUSTER, HUMAN, 4, { 0,  0}, 12,  3000,      0,    0, 100,  150,  1,    5, 0},
    { 3, "SUNBURST",          HWMS_ENERGY, HUMAN, 0, { 0,  0}, 12,  3000,  50000,    0, 100,  150,  1,    5, 0},
    { 4, "BRIMSTONE",        HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 12,  3000,      0,  500, 100,  150,  1,    5, 0},
    { 5, "HARPOON",          HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 12,  3000,      0, 1200, 150,  200,  2,    7, 1},
    { 6, "ENERGY BOMB",       HWMS_ENERGY, HUMAN, 0, { 0,  0}, 12,  3000, 100000,    0, 150,  200,  2,    7, 1},
    { 7, "TEMPEST",          HWMS_CLUSTER, HUMAN, 6, { 0,  0}, 12,  3000,      0,    0, 175,  225,  2,    7, 1},
    { 8, "GRAND SLAM",       HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 12,  3000,      0, 2000, 200,  250,  3,   10, 2},
    { 9, "DARK SHADOW",       HWMS_ENERGY, HUMAN, 0, { 0,  0}, 12,  3000, 240000,    0, 200,  250,  3,   10, 2},
    {10, "CYCLONE",          HWMS_CLUSTER, HUMAN, 8, { 0,  0}, 12,  3000,      0,    0, 225,  300,  3,   10, 2},
    {11, "NEMESIS",          HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 12,  3000,      0, 3000, 300,  400,  5,   12, 3},
    {12, "MIDNIGHT",          HWMS_ENERGY, HUMAN, 0, { 0,  0}, 12,  3000, 320000,    0, 300,  400,  5,   12, 3},
    {13, "WRATH",           HWMS_MULTIPLE, HUMAN, 4, { 4,  4}, 12,  3000,      0,    0, 300,  400,  5,   12, 3},
    {14, "CATACLYSM",        HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 10,  3000,      0, 4000, 400,  500,  6,   15, 4},
    {15, "ENERGY LASH",       HWMS_ENERGY, HUMAN, 0, { 0,  0}, 10,  3000, 480000,    0, 400,  450,  6,   15, 4},
    {16, "RAGE",            HWMS_MULTIPLE, HUMAN, 6, { 4,  5}, 10,  3000,      0,    0, 450,  550,  6,   15, 4},
    {17, "VULCAN'S HAMMER",  HWMS_WARHEAD, HUMAN, 0, { 0,  0}, 10,  3000,      0, 6000, 500,  700, 10,   17, 5},
    {18, "VENDETTA",          HWMS_ENERGY, HUMAN, 0, { 0,  0}, 10,  3000, 640000,    0, 500,  650, 10,   17, 5},
    {19, "FURY",            HWMS_MULTIPLE, HUMAN, 3, {13,  7},  8,  3000,      0,    0, 550,  800, 15,   17, 5},
    {20, "MAELSTROM",        HWMS_CLUSTER, ALIEN, 4, { 1,  1}, 12,  3000,      0,    0, 100,  350,  1,    5, 0},
    {21, "SUNBURST",          HWMS_ENERGY, ALIEN, 0, { 0,  0}, 12,  3000,  50000,    0, 100,  350,  1,    5, 0},
    {22, "BRIMSTONE",        HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 12,  3000,      0,  500, 100,  350,  1,    5, 0},
    {23, "HARPOON",          HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 12,  3000,      0, 1200, 150,  500,  2,    7, 1},
    {24, "ENERGY BOMB",       HWMS_ENERGY, ALIEN, 0, { 0,  0}, 12,  3000, 100000,    0, 150,  500,  2,    7, 1},
    {25, "TEMPEST",          HWMS_CLUSTER, ALIEN, 6, { 1,  1}, 12,  3000,      0,    0, 175,  525,  2,    7, 1},
    {26, "GRAND SLAM",       HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 12,  3000,      0, 2000, 200,  650,  3,   10, 2},
    {27, "DARK SHADOW",       HWMS_ENERGY, ALIEN, 0, { 0,  0}, 12,  3000, 240000,    0, 200,  650,  3,   10, 2},
    {28, "CYCLONE",          HWMS_CLUSTER, ALIEN, 8, { 1,  1}, 12,  3000,      0,    0, 225,  700,  3,   10, 2},
    {29, "NEMESIS",          HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 12,  3000,      0, 3000, 300,  800,  5,   12, 3},
    {30, "MIDNIGHT",          HWMS_ENERGY, ALIEN, 0, { 0,  0}, 12,  3000, 320000,    0, 300,  800,  5,   12, 3},
    {31, "WRATH",           HWMS_MULTIPLE, ALIEN, 4, {22, 22}, 12,  3000,      0,    0, 300,  800,  5,   12, 3},
    {32, "CATACLYSM",        HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 10,  3000,      0, 4000, 400, 1000,  6,   15, 4},
    {33, "ENERGY LASH",       HWMS_ENERGY, ALIEN, 0, { 0,  0}, 10,  3000, 480000,    0, 400,  950,  6,   15, 4},
    {34, "RAGE",            HWMS_MULTIPLE, ALIEN, 6, {22, 23}, 10,  3000,      0,    0, 450,  950,  6,   15, 4},
    {35, "VULCAN'S HAMMER",  HWMS_WARHEAD, ALIEN, 0, { 0,  0}, 10,  3000,      0, 6000, 500, 1500, 10,   17, 5},
    {36, "VENDETTA",          HWMS_ENERGY, ALIEN, 0, { 0,  0}, 10,  3000, 640000,    0, 500, 1350, 10,   17, 5},
    {37, "FURY",            HWMS_MULTIPLE, ALIEN, 3, {31, 25},  8,  3000,      0,    0, 550, 1700, 15,   17, 5},
};
// clang-format on

template <typename Def, size_t N>
static int16_t find_largest(const Def (&defs)[N], HWGNT_kind kind, bool alien, int mount_class) {
    const Def* largest = nullptr;
    for (const Def& def : defs)
        if (def.kind == kind && def.alien == alien && def.size_class <= mount_class &&
            (!largest || def.size_class > largest->size_class))
            largest = &def;
    return largest ? int16_t(largest - defs) : int16_t(-1);
}

int16_t hwgn_find_gun(HWGNT_kind kind, bool alien, int mount_class) {
    return find_largest(hwgn_gun_defs, kind, alien, mount_class);
}

int16_t hwgnbm_find_beam(HWGNT_kind kind, bool alien, int mount_class) {
    return find_largest(hwgnbm_beam_defs, kind, alien, mount_class);
}
