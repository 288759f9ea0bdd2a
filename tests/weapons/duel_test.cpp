// Tests a whole fight between two ships.
#include "base/utility.h"
#include "support/stage.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"
#include "weapons/trails.h"

struct duel : Stage {};

// Checksum of the fight in the test below. Every build must produce it. If somebody changes the rules of
// fighting or one of the two ship designs, this number must be changed, too.
static constexpr uint64_t COURSE = 0x0ac0'4193'7196'f04e;

// Ships 1 and 2 attack each other for 1,000 ticks. The checksum COURSE covers their positions and their
// damage in each tick.
TEST_F(duel, two_fighters_always_fight_in_the_same_way_and_leave_nothing_behind) {
    // Builds both designs now: that uses random numbers, and would change the fight if it came after the
    // seed.
    play("ship Tern\nship Ixil\nclear");
    mt_seed_random(20);
    // Two ships fly towards each other, 3,000 units apart. Ship 1 has missiles.
    play(
        "ship Tern at 0 0 -1500 speed 10\n"
        "ship Ixil at 200 0 1500 turned 180 speed 10\n"
        "load ship 1 with 2 BRIMSTONE");
    play("let ship 1 attack ship 2\nlet ship 2 attack ship 1");
    hwsh_player().object->position.y = -5'000;  // the player's ship stays out of the fight
    uint64_t course = UT_EMPTY_CHECKSUM;
    // How much damage each ship has suffered, by its slot. A ship's own list of hits gets shorter after a
    // time, so this is the greatest sum that the list has had.
    uint32_t hits[3] = {};
    for (int tick = 0; tick < 1'000; ++tick) {
        play("ticks 1");
        for (const int slot : {1, 2}) {
            const HWSHT_ship& ship = hwsh_ships[slot];
            if (!ship.object) continue;
            hits[slot] = std::max(hits[slot], sum_hits(ship));
            course = ut_add_to_checksum(course, &ship.object->position, sizeof ship.object->position);
            course = ut_add_to_checksum(course, &ship.damage_total, sizeof ship.damage_total);
        }
    }
    EXPECT_GT(hits[1], 0u);
    EXPECT_GT(hits[2], 0u);
    EXPECT_EQ(course, COURSE) << "now 0x" << std::hex << course;

    // After 601 ticks even the last missile has exploded, and its sparks are gone.
    play("destroy ship 1\ndestroy ship 2\nticks 601");
    EXPECT_EQ(hwgnrg_rail_gun_fire.count() + hwgnbm_beam_gun_fire.count() + hwgnls_laser_gun_fire.count(), 0);
    for (int i = 0; i < HWMS_MAX_MISSILES; ++i) EXPECT_FALSE(hwms_missiles[i].object.in_use);
    EXPECT_EQ(hwgn_count_sparks() + pt_particle_count + hwex_count_fragments() + hwvp_count_segments(), 0);
}
