// Debris collectors, which pull pieces of debris into the hold of a ship.
#include "weapons/collectors.h"

#include "render/render_weapons.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "support/stage.h"

// Names of debris in the command "debris" of play(). Each constant says how much cargo the piece holds.
static constexpr const char *CONTAINER_1_TON = "container", *CONTAINER_3_TONS = "container size 1",
                            *CONTAINER_8_TONS = "container size 2", *ROCK_1_TON = "rock size 1";

struct collectors : Stage {
    // Adds a piece of debris at this distance below and ahead of the player's debris collector.
    static void add_debris(const std::string& piece, float below, float ahead) {
        const HWSHT_ship& ship = hwsh_player();
        const MTT_vector& collector = ship.ship.mounts[hwsh_find_debris_collector(ship)].position;
        play("debris " + piece + " at " + std::to_string(collector.x) + " " +
             std::to_string(collector.y + below) + " " + std::to_string(collector.z + ahead));
    }
    // Lets the world move until a collector holds the debris in slot 0, but at most 5 ticks.
    static void wait_for_grab() {
        for (int tick = 0; tick < 5 && !hwex_debris[0].pull_state; ++tick) play("ticks 1");
    }
};

// The smallest debris collector takes debris of up to one ton. The debris must be ahead of the
// collector or below it, and less than 100 units away.
TEST_F(collectors, the_smallest_collector_takes_one_ton_from_ahead_in_60_ticks) {
    const struct {
        const char* piece;
        float ahead;  // distance of the debris ahead of the collector
        bool taken;
    } cases[] = {{CONTAINER_1_TON, 70, true},
                 {ROCK_1_TON, 70, true},
                 {CONTAINER_3_TONS, 70, false},
                 {CONTAINER_1_TON, -70, false},
                 {CONTAINER_1_TON, 200, false}};
    for (const auto& c : cases) {
        play("clear\nplayer Tern\narm player with DEBRIS COLLECTOR C-1");
        add_debris(c.piece, 0, c.ahead);
        // If the collector can take the debris, it catches it and pulls it in. This takes 60 ticks.
        wait_for_grab();   // the first tick, in which the collector catches the debris
        play("ticks 58");  // up to tick 59
        EXPECT_TRUE(hwex_debris[0].type) << "the debris isn't in the hold yet";
        play("ticks 1");  // tick 60
        EXPECT_EQ(hwex_debris[0].type == HWEX_FREE, c.taken) << c.piece << " " << c.ahead;
        EXPECT_EQ(hwsh_player().commodities[1], int(c.taken)) << "the debris holds commodity 1";
        EXPECT_EQ(hwsh_player().cargo_mass, int(c.taken));
    }
}

TEST_F(collectors, a_collector_lets_go_if_the_hold_is_full_or_it_is_destroyed) {
    // These debris collectors can take 8 tons.
    play("player Tern\narm player with DEBRIS COLLECTOR C-3");
    HWSHT_ship& ship = hwsh_player();
    // The hold has room for only one of the two containers.
    ship.ship.cargo_capacity = 10;
    add_debris(CONTAINER_8_TONS, 0, 150);   // ahead of the collector
    add_debris(CONTAINER_8_TONS, 150, 50);  // mostly below it
    play("ticks 70");                       // pulling a piece in takes 60 ticks
    EXPECT_EQ(ship.cargo_mass, 8);
    EXPECT_TRUE(hwex_debris[1].type && !hwex_debris[1].pull_state) << "the second piece is loose again";

    // The hold has room for this piece. But while the collector pulls it in, the collector is destroyed.
    add_debris(CONTAINER_1_TON, 0, 150);
    wait_for_grab();
    ASSERT_TRUE(hwex_debris[0].pull_state);
    play("break component " + std::to_string(ship.ship.mounts[hwsh_find_debris_collector(ship)].weapon_comp) +
         " of player\nticks 1");
    EXPECT_FALSE(hwex_debris[0].pull_state);
}

// A collector pulls debris in by a beam. When the ship docks, the beam must end.
TEST_F(collectors, collectors_stop_in_port) {
    play("player Tern\narm player with DEBRIS COLLECTOR C-3");
    add_debris(CONTAINER_1_TON, 0, 150);
    // Draws the beams of all debris collectors and returns how many there are.
    const auto count_beams = [] {
        constexpr uint32_t TRIANGLES_PER_BEAM = 4;
        const uint32_t before = d3d_counts.triangles;
        rnwp_render_gun_fire(FRCL_EITHER_SIDE);  // draws the beams on both sides of a planet's clouds
        return (d3d_counts.triangles - before) / TRIANGLES_PER_BEAM;
    };
    EXPECT_EQ(count_beams(), 0u);
    wait_for_grab();
    ASSERT_TRUE(hwex_debris[0].pull_state);
    EXPECT_EQ(count_beams(), 1u);
    // When the ship has docked, it lets go of the debris, and doesn't take hold of it again.
    hwsh_player().mode = HWSH_DOCKED;
    EXPECT_FALSE(hwex_pull_debris(hwex_debris[0]));
    hwex_operate_debris_beams(hwsh_player());
    EXPECT_FALSE(hwex_debris[0].pull_state);
}

TEST_F(collectors, other_ships_fly_to_debris_and_collect_it) {
    // The container holds a ton of commodity 1.
    play(
        "ship Tern at 2000 0 0\n"
        "arm ship 1 with DEBRIS COLLECTOR C-2\n"
        "debris container at 2500 300 1500\n"
        "ticks 4");
    HWSHT_ship& ship = hwsh_ships[1];
    ASSERT_TRUE(hwex_det_debris_target(ship));
    ship.mode = HWSH_COLLECTING;
    for (int tick = 0; tick < 1'000 && !ship.cargo_mass; ++tick) {
        hwshmv_move_ship_mode(ship);  // the game itself only moves ships that have a purpose
        play("ticks 1");
    }
    EXPECT_EQ(ship.commodities[1], 1);
    EXPECT_EQ(ship.mode, HWSH_ENDED) << "the ship has finished collecting";
}

// The player has shot at the ship, which goes on collecting as long as the damage is small.
TEST_F(collectors, a_collecting_ship_fights_back_from_10_percent_damage_on) {
    play(
        "ship Tern at 2000 0 0\n"
        "arm ship 1 with DEBRIS COLLECTOR C-2\n"
        "debris container at 2500 300 1500\n"
        "ticks 4");
    HWSHT_ship& ship = hwsh_ships[1];
    ASSERT_TRUE(hwex_det_debris_target(ship));
    ship.mode = HWSH_COLLECTING;
    hwshdm_register_hit(ship, hwsh_player(), 500);  // the ship knows its attacker, but isn't damaged yet
    ship.damage_limit = 1'000;                      // damage that would destroy the ship
    for (const uint32_t damage : {99, 100}) {
        ship.damage_total = damage;
        hwex_attack_debris(ship);  // runs one tick of the mode HWSH_COLLECTING
        EXPECT_EQ(ship.mode, damage < 100 ? HWSH_COLLECTING : HWSH_FIGHTING_BACK);
    }
    EXPECT_EQ(ship.target, &hwsh_player());
}
