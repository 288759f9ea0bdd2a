#include "render/advert.h"

#include "base/options.h"
#include "scenes/dock.h"
#include "support/own_game.h"
#include "support/picture.h"

namespace {

std::vector<uint32_t> look() {
    ad_update_ship_advert();
    scene_show_advert();
    return picture_part(200, 100, 600, 400);
}

TEST(advert, the_ship_turns_only_while_a_screen_is_seen_and_the_setting_is_on) {
    const Own_game game;
    ad_reset_ship_advert();
    const uint32_t random = mt_random_state;
    const std::vector<uint32_t> poster = look(), first = look();
    EXPECT_TRUE(first != poster);
    EXPECT_TRUE(look() != first);
    EXPECT_EQ(mt_random_state, random);

    ad_update_ship_advert();
    const uint32_t draws = d3d_counts.draws;
    ad_update_ship_advert();
    EXPECT_EQ(d3d_counts.draws, draws);

    op_user_options.animated_adverts = 0;
    EXPECT_TRUE(look() == poster);
}

}  // namespace
