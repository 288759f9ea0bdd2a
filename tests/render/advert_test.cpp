// The screens on space stations that advertise a turning ship.
#include "render/advert.h"

#include "base/options.h"
#include "scenes/dock.h"
#include "support/own_game.h"
#include "support/picture.h"

namespace {

// Turns the advertised ship by one step, draws an advertising screen and returns the picture on it.
std::vector<uint32_t> draw_screen() {
    ad_update_ship_advert();
    scene_show_advert();
    return picture_part(200, 100, 600, 400);
}

TEST(advert, the_advertised_ship_turns_only_while_it_is_seen_and_the_setting_is_on) {
    const Own_game game;
    ad_reset_ship_advert();
    const uint32_t random = mt_random_state;
    // To save time, the game draws the ship only if an advertising screen was visible in the last frame. So
    // the first picture still shows the poster without a ship.
    const std::vector<uint32_t> poster = draw_screen(), with_ship = draw_screen();
    EXPECT_TRUE(with_ship != poster);
    EXPECT_TRUE(draw_screen() != with_ship) << "the ship turns";
    EXPECT_EQ(mt_random_state, random) << "advertisements must not change the game's random numbers";

    // The second call draws nothing, as no advertising screen has been drawn since the first call.
    ad_update_ship_advert();
    const uint32_t draws = d3d_counts.draws;
    ad_update_ship_advert();
    EXPECT_EQ(d3d_counts.draws, draws);

    op_user_options.animated_adverts = 0;  // the player's setting "Animated Adverts"
    EXPECT_TRUE(draw_screen() == poster);
}

}  // namespace
