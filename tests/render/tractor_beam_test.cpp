// Tractor beams as the player sees them: from the tug, and from a wreck that is towed.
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
    // Returns true if the picture changes when the tug's beam is left out.
    static bool is_beam_seen(HWSHT_ship& tug) {
        const std::vector<uint32_t> with = draw();
        const HWSHT_tractor beam = std::exchange(tug.tractor, {});
        const std::vector<uint32_t> without = draw();
        tug.tractor = beam;
        return with != without;
    }
};

// A tractor beam consists of rings that move from the tug to the ship that it tows. The rings begin and end
// in the cockpits, and must not cover the view ahead.
TEST_F(tractor_beam, a_tractor_beam_does_not_cover_the_view_ahead) {
    constexpr int RING_TICKS = 20;   // ticks from one ring of the beam to the next
    for (const int slot : {0, 1}) {  // slot of the tug; 0 is the player's ship
        SCOPED_TRACE(slot ? "towed" : "towing");
        // Adds a second ship. One of the two ships tows the other, which then hangs below it.
        play("clear\nship Swift unarmed");
        HWSHT_ship &tug = hwsh_ships[slot], &wreck = hwsh_ships[1 - slot];
        wreck.purpose = HWSH_WRECK;
        tug.tractor = {.state = HWSHSV_HOLDING,
                       .locked = 1,
                       .wreck = int32_t(wreck.index),
                       .distance = 1,
                       .ratio = 1,
                       .ticks = HWSHSV_FULL_STRENGTH};
        for (int tick = 0; tick < RING_TICKS; ++tick) {
            hwshsv_move_tractor_beams();
            sc_set_view_mode(SC_VIEW_COCKPIT);
            EXPECT_FALSE(is_beam_seen(tug)) << tick;
            ct_look_pitch = slot ? -80'000 : 80'000;  // looks up at the tug, or down at the wreck
            EXPECT_TRUE(is_beam_seen(tug)) << tick;
            ct_look_pitch = 0;
            sc_set_view_mode(SC_VIEW_REMOTE);  // from outside
            EXPECT_TRUE(is_beam_seen(tug)) << tick;
        }
    }
}
