// roles.h: for tests of how ships of the game behave: traders, pirates, police… Each test begins with the
// player's ship beside Earth and no other ship in the system.
#pragma once
#include <gtest/gtest.h>

#include "base/clock.h"
#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "frame/init_options.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "scenes/game.h"
#include "scenes/roles.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_squadron.h"
#include "world/world.h"

struct Roles : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = in_default_settings = true;
        scene_start_game(320, 240);
    }
    void SetUp() override {
        if (sl_cur_star_id != gl_sol_index) scene_visit_system(gl_sol_index);
        op_user_options.passive_aliens = op_user_options.passive_pirates = 1;
        scene_remove_other_ships();
        hwshsql_squadron_count = 0;
        player().tractor = {};
        hwshdm_repair_ship(scene_fly_beside());
    }
    static HWSHT_ship& player() { return hwsh_player(); }
    // Adds a ship with this purpose (HWSH_LOCAL_TRADE…) at `offset` from the player's ship.
    static HWSHT_ship& add(int32_t purpose, const MTT_vector& offset, const char* design = "Swift") {
        return *scene_add_role(design, purpose, player().object->position + offset);
    }
    // Enters a hit into the victim's list of attackers. The ship then knows who shot at it, but isn't
    // damaged.
    static void hurt(HWSHT_ship& victim, HWSHT_ship& attacker, uint32_t damage) {
        HWSHT_hit* free = victim.hit_list;
        while (free->attacker != -1) ++free;
        *free = {int32_t(attacker.index), damage, main_seconds, {}};
    }
    // Lets the world move until `holds` returns true. Returns false if that takes longer than `ticks`.
    template <typename Condition>
    static bool within(int ticks, Condition holds) {
        for (; ticks > 0 && !holds(); --ticks) sc_move_objects();
        return holds();
    }
    static void pass(int ticks) {
        within(ticks, [] { return false; });
    }
};
