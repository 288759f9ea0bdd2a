// What a player sees of a tractor beam: his own, and one that tows him.
#include <utility>

#include "player/screen_camera.h"
#include "player/steering.h"
#include "scenes/game.h"
#include "ships/roles/hw_ship_salvage.h"
#include "support/picture.h"
#include "support/stage.h"

struct tractor_beam : Stage {
    static constexpr int WIDTH = 320, HEIGHT = 240;
    static void SetUpTestSuite() { play("screen 320 240"); }

    static std::vector<uint32_t> draw() {
        sc_set_player_camera();
        scene_draw_world();
        return picture_part(0, 0, WIDTH, HEIGHT);
    }
    static bool is_seen(HWSHT_ship& tower) {
        const std::vector<uint32_t> with = draw();
        const HWSHT_tractor beam = std::exchange(tower.tractor, {});
        const std::vector<uint32_t> without = draw();
        tower.tractor = beam;
        return with != without;
    }
};

// He sits in the middle of one ship or the other, where its rings begin and end.
TEST_F(tractor_beam, hides_nothing_ahead_of_either_cockpit) {
    constexpr int RING_TICKS = 20;  // from one ring to the next
    for (const int slot : {0, 1}) {
        SCOPED_TRACE(slot ? "towed" : "towing");
        play("clear\nship Swift 0 0 0 0 0 0 0 0");
        HWSHT_ship &tower = hwsh_ships[slot], &wreck = hwsh_ships[1 - slot];
        wreck.purpose = HWSH_WRECK;
        tower.tractor = {HWSHSV_HOLDING, 1, int32_t(wreck.index), 1, 1, HWSHSV_FULL_STRENGTH};
        for (int tick = 0; tick < RING_TICKS; ++tick) {
            hwshsv_move_tractor_beams();
            sc_set_view_mode(SC_VIEW_COCKPIT);
            EXPECT_FALSE(is_seen(tower)) << tick;
            ct_look_pitch = slot ? -80'000 : 80'000;  // at the other ship
            EXPECT_TRUE(is_seen(tower)) << tick;
            ct_look_pitch = 0;
            sc_set_view_mode(SC_VIEW_REMOTE);
            EXPECT_TRUE(is_seen(tower)) << tick;
        }
    }
}
