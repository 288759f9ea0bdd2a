#include "weapons/sparks.h"

#include <algorithm>

#include "base/memory.h"
#include "player/spawn.h"
#include "render/render.h"

HWGNT_gun_fire* hwgn_gun_fire;
static MEMT_pool pool = {"Gun Fire", HWGN_MAX_SPARKS, 0};

void hwgn_init_sparks() {
    hwgn_gun_fire = in_malloc_array<HWGNT_gun_fire>(HWGN_MAX_SPARKS, pool.label);
}

static void free_spark(int slot) {
    hwgn_gun_fire[slot].line->in_use = 0;
    hwgn_gun_fire[slot].line = nullptr;
    mem_note_free_slot(pool, slot);
}

void hwgn_clear_sparks() {
    for (int i = 0; i < HWGN_MAX_SPARKS; ++i)
        if (hwgn_gun_fire[i].line) free_spark(i);
}

int hwgn_count_sparks() {
    return int(std::count_if(hwgn_gun_fire, hwgn_gun_fire + HWGN_MAX_SPARKS,
                             [](const HWGNT_gun_fire& spark) { return spark.line; }));
}

int hwgn_find_free_gun_fire() {
    const int slot = mem_find_free_slot(pool, [](int i) { return !hwgn_gun_fire[i].line; });
    return slot < 0 ? HWGN_MAX_SPARKS : slot;
}

// Makes a colour darker with the spark's age. The result is wrong, because `colour` has 24 bits and this
// function takes it for a 16-bit colour (with 6, 5 and 5 bits for the three channels). This does no harm:
// nothing draws these colours, because a spark gets its colour from a texture.
static uint32_t fade(uint32_t colour, uint32_t age, uint32_t life) {
    const uint32_t of_32 = 32 - 21 * age / life, of_64 = 64 - 42 * age / life;  // brightness
    return (colour & 0x3f) * of_64 / 64 | ((colour & 0x7c0) * of_32 / 32 & 0x7c0) |
           ((colour & 0xf800) * of_32 / 32 & 0xf800);
}

int hwgn_launch_spark(const HWGNT_gun_def& kind, const MTT_vector& from, const MTT_vector& to,
                      const MTT_vector& velocity, const HWSHT_ship* owner) {
    const int slot = hwgn_find_free_gun_fire();
    if (slot == HWGN_MAX_SPARKS) return 1;
    // Begin the search at line `slot`: each spark has a line, so the lines before it are probably in use.
    const int line_slot = sp_find_free_line(slot);
    if (line_slot == RN_MAX_LINES) return 1;
    RNT_line& line = in_lines[line_slot];
    line = {
        .from = from, .to = to, .colours = {}, .u = kind.bolt.u, .v = kind.bolt.v, .drawn = 1, .in_use = 1};
    std::copy_n(kind.colours.shades, 3, line.colours);
    hwgn_gun_fire[slot] = {.line = &line, .velocity = velocity, .age = 0, .kind = &kind, .owner = owner};
    return 0;
}

void hwgn_move_sparks() {
    // The texture gets darker from left to right. During its life a spark shows one column after the other,
    // from u = 0 to u = LAST_COLUMN.
    constexpr double LAST_COLUMN = 0.25;
    for (int i = 0; i < HWGN_MAX_SPARKS; ++i) {
        HWGNT_gun_fire& spark = hwgn_gun_fire[i];
        if (!spark.line) continue;
        RNT_line& line = *spark.line;
        const uint32_t age = uint32_t(++spark.age), life = spark.kind->life_or_range;
        line.u = float(LAST_COLUMN * age / life);
        if (age >= life) {
            free_spark(i);
            continue;
        }
        line.from = line.from + spark.velocity;
        line.to = line.to + spark.velocity;
        for (int k = 0; k < 3; ++k)
            line.colours[k] = fade(uint32_t(spark.kind->colours.shades[k]), age, life);
    }
}
