// Contracts in the dock: the offices of police and navy with their offers, and fines. The window with the
// accepted contracts can be opened on five screens, one of which is the dock.
#include <gmock/gmock.h>

#include "base/clock.h"
#include "base/options.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "scenes/contracts.h"
#include "screens/information/info.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_crime.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map_win.h"
#include "support/dock.h"
#include "ui/win_local.h"

// Controls in the pane LIST of the windows for contracts. CONTRACTS lists the offers of police or navy or, in
// the player's own window, the accepted contracts.
constexpr int CONTRACTS = 10, ACCEPT = 12, FIRST_CRIME = 30, PAY_FINES = 40;
constexpr int TERMS = 1;  // the pane with the text of the selected contract

struct dock_mission : Docked {
    static constexpr int EARTH = 3, LUNA = 10;
    void SetUp() override {
        main_date = MAIN_FIRST_DATE;
        Docked::SetUp();
        op_user_options.any_rank = 0;
    }
    static WNT_component& list(WNT_win* win) { return win->panes[LIST].components[CONTRACTS]; }
    // Selects the offer with this id.
    static void choose(WNT_win* win, int id) {
        ASSERT_EQ(wn_set_list_selection(list(win), id), 0);
        press(win, LIST, CONTRACTS);
    }
};

TEST_F(dock_mission, a_dock_has_the_offers_of_its_planet_and_of_the_whole_system) {
    constexpr int EVERYWHERE = -1;  // offers for the whole star system have no planet
    const auto count_at = [](int planet) {
        return int(std::ranges::count(mi_offers(), planet, &MIT_mission::origin_planet));
    };
    const int everywhere = count_at(EVERYWHERE);
    ASSERT_GT(count_at(EARTH), 0);
    ASSERT_GT(everywhere, 0);
    EXPECT_EQ(list(dc_pol_miss_win).row_count + list(dc_navy_miss_win).row_count,
              count_at(EARTH) + everywhere);
    // Luna has no city, so only the offers for the whole system remain. They are all from the navy.
    ASSERT_TRUE(scene_enter_dock(gl_sol_index, LUNA));
    EXPECT_EQ(list(dc_pol_miss_win).row_count, 0);
    EXPECT_EQ(list(dc_navy_miss_win).row_count, everywhere);
    press(dc_pol_miss_win, LIST, ACCEPT);
    EXPECT_EQ(miwn_user_mission_count, 0) << "there was nothing to accept";

    // The first dock in an alien system: aliens offer no contracts.
    for (int body = 1; !scene_enter_dock(gl_alien_home_index, body); ++body) ASSERT_LT(body, SL_MAX_BODIES);
    EXPECT_EQ(list(dc_navy_miss_win).row_count, 0);
    EXPECT_STREQ(dc_navy_miss_win->panes[TERMS].text, "");
}

// Looks at each offer, and accepts it to see it in the list of contracts.
TEST_F(dock_mission, no_line_of_an_offer_or_a_contract_is_wider_than_its_pane) {
    const auto fits = [](WNT_win* win) {  // whether the text is narrow enough for its pane
        wn_lay_out_pane(*win, win->panes[TERMS]);
        return win->panes[TERMS].content_width <= win->panes[TERMS].width;
    };
    op_user_options.any_rank = 1;  // the player may accept all contracts
    for (WNT_win* office : {dc_pol_miss_win, dc_navy_miss_win})
        for (int offers = list(office).row_count; offers > 0; --offers) {
            EXPECT_TRUE(fits(office)) << office->panes[TERMS].text;
            press(office, LIST, ACCEPT);
            miwn_selected_mission = 0;  // the row of the newest contract
            miwn_create_mission_list();
            EXPECT_TRUE(fits(dc_mission_win)) << miwn_mission_text;
        }
}

TEST_F(dock_mission, the_selected_offer_is_shown_and_accepted) {
    op_user_options.any_rank = 1;
    const MIT_mission offer = *mi_find_system_mission(list(dc_navy_miss_win).rows[1].value);
    choose(dc_navy_miss_win, offer.id);
    EXPECT_THAT(dc_navy_miss_win->panes[TERMS].text, testing::EndsWith(mi_wrap_terms(offer)));
    press(dc_navy_miss_win, LIST, ACCEPT);
    MIT_mission* accepted = mi_find_user_mission(offer.id);
    ASSERT_TRUE(accepted);
    accepted->accepted = {5, 4, 3, 31, 12, 2035};  // second, minute, hour, day, month, year
    accepted->elapsed = 3'600 + 2 * 60 + 7;
    miwn_create_mission_list();
    EXPECT_THAT(miwn_mission_text, testing::HasSubstr(" 31/12/2035 03:04:05\n"));
    EXPECT_THAT(miwn_mission_text, testing::HasSubstr("Elapsed    01:02:07\n"));
}

// The player can accept a contract to destroy a clan (a group of wanted ships) only with at least 15 points.
// A purge (a contract to rid a system of pirates) needs 30 points.
TEST_F(dock_mission, difficult_contracts_need_enough_points_or_the_hidden_setting) {
    const struct {
        uint32_t type;
        int points;    // the player's points with the police
        int any_rank;  // 1: the player may accept all contracts, whatever the points
        bool accepted;
    } cases[] = {{MI_DESTROY_CLAN, 14, 0, false},
                 {MI_DESTROY_CLAN, 15, 0, true},
                 {MI_PURGE, 29, 0, false},
                 {MI_DESTROY_CLAN, 0, 1, true}};
    const auto of_the_police = [](const MIT_mission& offer) {
        return offer.employer == MI_POLICE && offer.origin_planet == EARTH;
    };
    mi_find_employment(player, MI_NAVY)[MI_POINTS] = 100;  // must not count for the police
    for (const auto& c : cases) {
        mi_find_employment(player, MI_POLICE)[MI_POINTS] = c.points;
        op_user_options.any_rank = c.any_rank;
        const int id = scene_await_offer(c.type, of_the_police).id;
        dc_init_dock_screen();
        choose(dc_pol_miss_win, id);
        press(dc_pol_miss_win, LIST, ACCEPT);
        EXPECT_EQ(mi_find_user_mission(id) != nullptr, c.accepted) << &c - cases;
        EXPECT_EQ(take_error().empty(), c.accepted);
    }
}

TEST_F(dock_mission, after_paying_all_fines_the_player_gets_contracts_from_the_police_again) {
    op_user_options.any_rank = 1;  // no rank is needed
    player.piracy = 1;             // costs £1,000,000
    player.offences = 2;           // cost £200 each
    hwshcr_det_crime_status(player);
    dc_init_dock_screen();
    const WNT_component* controls = dc_pol_miss_win->panes[LIST].components;
    EXPECT_STREQ(controls[FIRST_CRIME].caption, "Criminal Damage       x 2   £400");
    EXPECT_STREQ(controls[FIRST_CRIME + 3].caption, "                            £1000400") << "the sum";
    press(dc_pol_miss_win, LIST, ACCEPT);
    EXPECT_EQ(take_error(), "You must clear your criminal record");
    press(dc_navy_miss_win, LIST, ACCEPT);
    EXPECT_EQ(miwn_user_mission_count, 1) << "the navy doesn't care";

    player.cash = 1'000'399;  // a pound too little
    press(dc_pol_miss_win, LIST, PAY_FINES);
    EXPECT_EQ(take_error(), "Cannot afford to pay fines");
    ++player.cash;
    press(dc_pol_miss_win, LIST, PAY_FINES);
    EXPECT_EQ(player.cash, 0);
    EXPECT_FALSE(wn_in_use(controls[PAY_FINES]));
    press(dc_pol_miss_win, LIST, ACCEPT);
    EXPECT_EQ(miwn_user_mission_count, 2);

    // The fine for destroying 859 police ships is £4,295,000,000. A 32-bit number would overflow and hold
    // only £32,704, which the player could pay.
    player.police_murder = 859;
    player.cash = INT32_MAX;
    dc_init_dock_screen();
    press(dc_pol_miss_win, LIST, PAY_FINES);
    EXPECT_EQ(take_error(), "Cannot afford to pay fines");
}

// Five screens have a window that lists the player's contracts. The test opens these windows one after the
// other. Each must show the row that was selected in the window before. Then the test selects another row.
TEST_F(dock_mission, all_five_windows_of_contracts_show_the_same_selection) {
    constexpr int COUNT = 40;  // contracts: more than the 36 rows that a window shows
    for (int i = 0; i < COUNT; ++i) {
        if (mi_offers().empty()) mi_create_system_missions();
        miwn_add_mission(mi_offers()[0].id);
    }
    const struct {
        const char* name;
        void (*open)(Hand& hand);
        WNT_win* win;  // this screen's window of contracts
    } screens[] = {{"dock, which is open already", [](Hand&) {}, dc_mission_win},
                   {"information", [](Hand& hand) { hand.key(SDL_SCANCODE_F3); }, in_mission_win},
                   {"solar map", [](Hand& hand) { hand.key(SDL_SCANCODE_F1); }, slmpwn_mission_win},
                   {"galactic map", [](Hand& hand) { hand.key(SDL_SCANCODE_F2); }, glwn_mission_win},
                   {"cockpit",
                    [](Hand& hand) {
                        hand.key(SDL_SCANCODE_F2);  // closes the galactic map
                        scene_fly_beside();         // leaves the dock
                    },
                    scwn_mission_win}};
    int row = COUNT - 1;  // the oldest contract, which is selected automatically; the newest is in row 0
    for (const auto& screen : screens) {
        SCOPED_TRACE(screen.name);
        screen.open(hand);
        hand.key(SDL_SCANCODE_C);  // opens the window of contracts
        ASSERT_FALSE(screen.win->hidden);
        EXPECT_EQ(list(screen.win).rows_shown, 36);
        EXPECT_EQ(list(screen.win).selected, row);
        row -= 5;
        ASSERT_TRUE(scene_set_control(*screen.win, LIST, CONTRACTS, row));
        const size_t contract = size_t(COUNT - 1 - row);  // mi_accepted() begins with the oldest
        EXPECT_THAT(screen.win->panes[TERMS].text, testing::EndsWith(mi_wrap_terms(mi_accepted()[contract])));
    }
}
