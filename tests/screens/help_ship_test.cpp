#include "screens/help_ship.h"

#include <sstream>

#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "support/dock.h"
#include "support/goods.h"
#include "ui/help.h"

namespace {

using help_ship = Docked;

// The help has a page with a 3D model for each ship and weapon. Looking at them must change neither the
// game's random numbers nor the ship that the player is designing.
TEST_F(help_ship, every_ship_and_weapon_is_shown_and_its_model_freed_afterwards) {
    constexpr int JUPITER = 5;  // has no solid ground, for which the game would load more models
    scene_fly_beside(JUPITER);
    scene_run_frames(10);
    ct_paused = 1;
    const int models = count_models();
    const uint32_t random = mt_random_state;
    const std::string in_work = sdsh_ship_temp.ship.name;  // the ship that the ship designer is editing
    for (const auto& [topic, count] :
         {std::pair("WEAPONS", count_sold_goods({EC_GUNS, EC_BEAMS, EC_MISSILES})),
          std::pair("SPACECRAFT", int(sdsh_list_ship_files().size()))}) {
        ASSERT_TRUE(scene_open_help_topic(topic, 0));
        const WNT_component& list = hl_help_win->panes[HL_LIST_PANE].components[0];
        EXPECT_EQ(list.row_count, count);
        for (int row = 0; row < list.row_count; ++row) {
            scene_set_control(*hl_help_win, HL_LIST_PANE, 0, row);
            const WNT_pane& figures = hl_help_win->panes[HL_TEXT_PANE];
            EXPECT_THAT(figures.text, testing::StartsWith(list.rows[row].text));
            EXPECT_LE(figures.content_width, figures.width) << figures.text;
        }
    }
    EXPECT_GT(count_models(), models);
    hand.key(SDL_SCANCODE_H);  // closes the help
    EXPECT_EQ(count_models(), models);
    EXPECT_EQ(mt_random_state, random);
    EXPECT_EQ(sdsh_ship_temp.ship.name, in_work);
}

// The list has all guns first, then beam weapons, then missiles.
TEST_F(help_ship, each_weapon_is_shown_with_its_own_price_range) {
    ASSERT_TRUE(scene_open_help_topic("WEAPONS", 0));
    int row = 0;
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES})
        for (int i = EC_GROUP[group].first_sold; i < EC_GROUP[group].used; ++i) {
            scene_set_control(*hl_help_win, HL_LIST_PANE, 0, row++);
            int low, high;
            ec_det_price_range(group, i, low, high);
            EXPECT_THAT(hl_help_win->panes[HL_TEXT_PANE].text,
                        testing::HasSubstr(": £" + std::to_string(low) + " - £" + std::to_string(high)));
        }
    hl_help_shown = 0;
}

// The Tern is the player's first ship.
TEST_F(help_ship, a_tern_turns_83_degrees_a_second_and_carries_36_tons) {
    char text[HLSH_SPEC_TEXT];
    hlsh_create_ship_spec_text(text, player.ship);
    EXPECT_THAT(text,
                testing::ContainsRegex("^Tern\n.*Turn Rate +: 83 .*Cargo +: 36 Tons.*Gun Mount +: [1-9]"));
    const SDSHT_extents half = sdsh_det_ship_extents(player.ship);
    for (const auto& [caption, side] :
         {std::pair{"Length", half.length}, {"Width", half.width}, {"Height", half.height}})
        EXPECT_THAT(text, testing::ContainsRegex(std::string(caption) +
                                                 " +: " + std::to_string(lround(2.0 * double(side))) + "\n"));
}

}  // namespace
