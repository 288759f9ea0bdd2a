// Many people double-click everything. A double click must do what a single click does, and no more. But
// where people click fast on purpose, each click counts.
#include "base/options.h"
#include "career/contracts/mission.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "scenes/pilot.h"
#include "screens/information/info.h"
#include "screens/screen_win.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_win.h"
#include "support/dock.h"
#include "weapons/guns/shots.h"

namespace {

constexpr int EARTH = 3;

Hand hand{main_step};

// Clicks this often, as fast as people do. Then waits until the next click is a single one again.
void click_at(int x, int y, int times) {
    hand.move(x, y);
    for (int i = 0; i < times; ++i) {
        hand.button(true);
        main_step();
        hand.button(false);
        main_step();
    }
    hand.wait_between_clicks();
}

// Clicks the control whose caption begins like this.
void click(WNT_win& win, std::string_view caption, int times) {
    for (int pane = 0; pane < WN_PANES; ++pane)
        for (int i = 0; win.panes[pane].kind == WN_COMPONENTS && i < WN_MAX_COMPONENTS; ++i) {
            int x, y;
            if (std::string_view(win.panes[pane].components[i].caption).starts_with(caption) &&
                scene_reach_control(win, pane, i, x, y))
                return click_at(x, y, times);
        }
    FAIL() << win.name << " has no control " << caption;
}

// ---- windows to click in, and what a click changes there

template <WNT_win*& WINDOW>
void open_shop() {
    hwsh_player().cash = 50'000'000;
    wn_show_window(*WINDOW);
    main_step();
}

void open_components() {
    sc_screen_mode = SC_SHIP_INFORMATION;
    in_show_ship(0);
    wn_show_window(*in_comp_win);
    main_step();
}

void open_planet() {
    scene_fly_beside();
    sc_screen_mode = SC_SOLAR_MAP;
    slmp_init_solar_system_map();
    slmpwn_show_body(EARTH);
    main_step();
}
void open_station() {
    open_planet();
    click(*slmpwn_planet_win, "Stations", 1);
}
void open_city() {
    open_planet();
    click(*slmpwn_planet_win, "Cities", 1);
    click(*slmpwn_planet_win, pl_planets[EARTH].cities[0].name, 1);
}

std::string see_ship() {
    return hwsh_player().ship.name;
}
std::string see_contracts() {
    return std::to_string(mi_accepted().size());
}
std::string see_mode() {
    return std::to_string(hwsh_player().mode);
}
template <WNT_win*& WINDOW>
std::string see_lit_rows() {
    std::string lit;
    for (const WNT_pane& pane : WINDOW->panes)
        for (int i = 0; pane.kind == WN_COMPONENTS && i < WN_MAX_COMPONENTS; ++i)
            if (pane.components[i].lit) lit += std::to_string(i) + " ";
    return lit;
}

struct double_clicks : Docked {
    void SetUp() override {
        Docked::SetUp();
        op_user_options.any_rank = 1;  // the player may accept every contract
    }
    static int count_shots() {
        return hwgnrg_rail_gun_fire.count() + hwgnbm_beam_gun_fire.count() + hwgnls_laser_gun_fire.count();
    }
};

TEST_F(double_clicks, do_the_same_as_a_single_click) {
    const struct {
        WNT_win*& win;
        const char* control;
        void (*open)();
        std::string (*see)();
    } cases[] = {
        {dc_yard_win, "BUY", open_shop<dc_yard_win>, see_ship},
        {dc_pol_miss_win, "ACCEPT MISSION", open_shop<dc_pol_miss_win>, see_contracts},
        {dc_fit_win, "Light Canno", open_shop<dc_fit_win>, see_lit_rows<dc_fit_win>},
        {dc_load_win, "Heavy Canno", open_shop<dc_load_win>, see_lit_rows<dc_load_win>},
        {dc_work_win, "Cockpit", open_shop<dc_work_win>, see_lit_rows<dc_work_win>},
        {in_comp_win, "Cockpit", open_components, see_lit_rows<in_comp_win>},
        {slmpwn_planet_win, "AUTO PILOT TO PLANET", open_planet, see_mode},
        {slmpwn_planet_win, "AUTO PILOT TO SPACE STATION", open_station, see_mode},
        {slmpwn_planet_win, "AUTO PILOT TO CITY", open_city, see_mode},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.control) + " in " + c.win->name);
        const auto see_after = [&](int clicks) {
            SetUp();
            c.open();
            if (clicks) click(*c.win, c.control, clicks);
            return c.see();
        };
        const std::string once = see_after(1);
        EXPECT_NE(once, see_after(0));
        EXPECT_EQ(see_after(2), once);
    }
}

TEST_F(double_clicks, a_second_click_half_a_second_later_counts) {
    open_shop<dc_work_win>();
    const std::string none = see_lit_rows<dc_work_win>();
    click(*dc_work_win, "Cockpit", 1);
    EXPECT_NE(see_lit_rows<dc_work_win>(), none);
    click(*dc_work_win, "Cockpit", 1);
    EXPECT_EQ(see_lit_rows<dc_work_win>(), none);
}

TEST_F(double_clicks, fast_clicks_on_steps_each_count) {
    for (int i = 0; i < 5; ++i) mg_add_message("News", "Police", "text");
    wn_show_window(*scwn_msg_win);
    mg_set_current_message(0);
    main_step();
    const int messages = mg_count;
    click(*scwn_msg_win, "DELETE MESSAGE", 3);
    EXPECT_EQ(mg_count, messages - 3);
    scwn_msg_win->hidden = 1;

    open_shop<dc_stock_win>();
    int x, y;
    ASSERT_TRUE(scene_reach_control(*dc_stock_win, GOODS, EC_DEUTERIUM, x, y));
    const int32_t tons = player.commodities[EC_DEUTERIUM];
    constexpr int ONE_MORE = 35;  // from the middle of the control to its arrow for one unit more
    click_at(x + ONE_MORE, y, 3);
    EXPECT_EQ(player.commodities[EC_DEUTERIUM], tons + 3);
}

// While the player holds the left Ctrl key in flight, the mouse doesn't steer. Then clicks work in windows,
// and fire the guns elsewhere.
TEST_F(double_clicks, on_the_cross_of_a_window_do_not_fire_the_guns) {
    scene_fly_beside();
    main_step();
    pilot_hold(SDL_SCANCODE_LCTRL, true);
    wn_show_window(*scwn_msg_win);
    main_step();
    const WNT_area cross = wn_close_button_area(*scwn_msg_win);
    const int x = cross.x + cross.width / 2, y = cross.y + cross.height / 2;
    click_at(x, y, 2);
    EXPECT_TRUE(scwn_msg_win->hidden);
    EXPECT_EQ(count_shots(), 0);
    click_at(x, y, 1);
    EXPECT_GT(count_shots(), 0) << "there is no window now";
    pilot_hold(SDL_SCANCODE_LCTRL, false);
    main_step();
}

}  // namespace
