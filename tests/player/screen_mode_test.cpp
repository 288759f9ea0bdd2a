// Which screen the player sees when the ship docks, lands, takes off or arrives while another screen is open.
#include "player/screen_mode.h"

#include "base/options.h"
#include "designers/ship/ship_designer.h"
#include "device/input/pointer.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/steering.h"
#include "player/target.h"
#include "scenes/pilot.h"
#include "screens/information/info.h"
#include "screens/screen_win.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map_win.h"
#include "support/dock.h"

namespace {

constexpr int EARTH = 3;  // body number

struct screen_mode : Docked {
    void fly() {  // takes the player out of the dock, to the view from the cockpit
        scene_fly_beside();
        ASSERT_EQ(sc_screen_mode, SC_FLIGHT);
    }
    // Clicks the window's first text field and types this text. `field` points to the field's text
    // afterwards.
    void type(WNT_win& win, const char* text) {
        wn_show_window(win);
        main_step();
        for (int pane = 0; pane < WN_PANES; ++pane)
            for (int i = 0; i < WN_MAX_COMPONENTS; ++i) {
                const WNT_component& c = win.panes[pane].components[i];
                int x, y;
                if (c.kind != WN_TEXT_FIELD || !scene_reach_control(win, pane, i, x, y)) continue;
                hand.click(x, y);
                ASSERT_TRUE(wn_is_typing());
                c.text[0] = 0;
                hand.type(text);
                field = c.text;
                return;
            }
        FAIL() << win.name << " has no text field";
    }
    const char* field = nullptr;

    // Flies only the last step of a manoeuvre, as all of it would take too long. The ship must already be at
    // the port. `end` is the mode that follows.
    void fly_last_step(uint8_t mode, uint8_t end) {
        player.mode = mode;
        player.land_point = player.object->position;
        for (int i = 0; i < 10 && player.mode != end; ++i) main_step();
    }

    int count_missiles() const {
        int count = 0;
        for (const HWSHT_missile_rack& rack : player.missile_racks) count += rack.loaded;
        return count;
    }
};

// Docking, landing at a city, and taking off.
constexpr struct {
    uint8_t mode, end;  // `mode`: last step of the manoeuvre; `end`: the ship's mode afterwards
    uint32_t screen;    // opens when the manoeuvre ends
} MANOEUVRES[] = {
    {HWSH_DOCK_ENTERING, HWSH_DOCKED, SC_DOCKED},
    {HWSH_CITY_DESCENDING, HWSH_LANDED_AT_CITY, SC_LANDED_AT_CITY},
    {HWSH_TAKE_OFF_LEAVING, HWSH_BY_HAND, SC_FLIGHT},
};

}  // namespace

// Opens each screen shortly before the ship has docked, landed or taken off. Maps, designers and the
// information about the ship stay open then. When the player closes such a screen, the screen must appear
// that belongs to the ship's new mode.
TEST_F(screen_mode, maps_stay_open_when_the_ship_docks_or_lands_and_lead_back_to_the_right_screen) {
    const struct {
        SDL_Scancode key;  // opens the screen; UNKNOWN is the view from the cockpit
        bool stays;        // whether the screen stays open when the manoeuvre ends
    } screens[] = {{SDL_SCANCODE_UNKNOWN, false}, {SDL_SCANCODE_F5, false}, {SDL_SCANCODE_F1, true},
                   {SDL_SCANCODE_F2, true},       {SDL_SCANCODE_F3, true},  {SDL_SCANCODE_F6, true},
                   {SDL_SCANCODE_F8, true}};
    for (const auto& m : MANOEUVRES)
        for (const auto& s : screens) {
            SCOPED_TRACE(testing::Message() << "mode " << int(m.mode) << ", key " << s.key);
            constexpr int AT_STATION = -1, FIRST_CITY = 0;
            const int port = m.mode == HWSH_DOCK_ENTERING ? AT_STATION : FIRST_CITY;
            ASSERT_TRUE(scene_enter_dock(gl_sol_index, EARTH, port));
            // The screen that the player sees during the manoeuvre, until a key opens another one
            sc_screen_mode = m.mode == HWSH_DOCK_ENTERING ? SC_FLIGHT : SC_LANDED;
            if (s.key) hand.key(s.key);
            const uint32_t open_screen = sc_screen_mode;
            hand.move(300, 200);
            fly_last_step(m.mode, m.end);
            ASSERT_EQ(player.mode, m.end);
            EXPECT_EQ(sc_screen_mode, s.stays ? open_screen : m.screen);
            if (s.stays) {
                EXPECT_EQ(ct_cursor_x, 300) << "the mouse pointer stays where it was";
                hand.key(s.key);  // closes the screen
            }
            EXPECT_EQ(sc_screen_mode, m.screen);
            EXPECT_EQ(dc_docked_planet, EARTH);
        }
}

// The player types "a12u" while the ship arrives in another system. Outside of a text field, 1 and 2 would
// launch missiles and A would start the autopilot.
TEST_F(screen_mode, typing_a_name_during_a_jump_does_not_control_the_ship) {
    const struct {
        SDL_Scancode key;  // opens the screen
        WNT_win* win;      // a window of this screen with a text field
        uint32_t screen;
    } fields[] = {
        {SDL_SCANCODE_F2, glwn_option_win, SC_GALACTIC_MAP},
        {SDL_SCANCODE_F8, gledwn_option_win, SC_SYSTEM_EDITOR},
        {SDL_SCANCODE_F1, slmpwn_ship_win, SC_SOLAR_MAP},
        {SDL_SCANCODE_F3, in_ship_win, SC_SHIP_INFORMATION},
        {SDL_SCANCODE_F5, scwn_ship_win, SC_TACTICAL},
        {SDL_SCANCODE_F6, sdshwn_main_win, SC_SHIP_DESIGNER},
    };
    for (const auto& f : fields) {
        SCOPED_TRACE(f.key);
        fly();
        const int missiles = count_missiles();
        player.commodities[EC_DEUTERIUM] = 30;
        constexpr int NEAREST_STAR = 70'890;  // Hipparcos number
        gl_sel_star = sl_cur_star_id == gl_sol_index ? gldb_find_hip_id(NEAREST_STAR) : gl_sol_index;
        const int destination = gl_sel_star;
        hand.key(SDL_SCANCODE_W);  // jumps
        ASSERT_EQ(player.mode, HWSH_JUMPING_OUT);
        hand.key(f.key);
        type(*f.win, "a");
        while (player.mode == HWSH_JUMPING_OUT) main_step();
        EXPECT_EQ(sl_cur_star_id, destination);
        hand.type("12u");
        EXPECT_EQ(sc_screen_mode, f.screen);
        EXPECT_STREQ(field, "a12u");
        EXPECT_EQ(count_missiles(), missiles);
        hand.key(SDL_SCANCODE_RETURN);
        hand.key(f.key);
        EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    }
}

// The player has opened the information about another ship, and types into a text field. Meanwhile this ship
// is deleted. The keys 1 and 2 must still type into the field, and not launch missiles.
TEST_F(screen_mode, typing_continues_when_the_ship_on_the_screen_disappears) {
    fly();
    const int missiles = count_missiles();
    tg_target_ship = 1;
    ASSERT_TRUE(hwsh_ships[1].object);
    hand.key(SDL_SCANCODE_F4);  // opens the information about the targeted ship
    ASSERT_EQ(sc_screen_mode, SC_TARGET_INFORMATION);
    type(*in_ship_win, "a");
    hw_delete_ship(hwsh_ships[1]);
    hand.type("12");
    EXPECT_STREQ(field, "a12");
    EXPECT_EQ(count_missiles(), missiles);
    hand.key(SDL_SCANCODE_RETURN);  // ends the typing
    // F3 opens and closes the information about the player's own ship, which the screen shows now.
    hand.key(SDL_SCANCODE_F3);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
}

// The player types a registration in flight, and then holds a key that frees the pointer while they click
// FIND.
TEST_F(screen_mode, a_click_that_ends_the_typing_does_not_move_the_freed_pointer) {
    KBT_key_map& frees_pointer = kb_tactical_keys[KB_TACTICAL_SUPPRESS_MOUSE];
    fly();
    // The key A has typed a letter, so it doesn't free the pointer.
    for (const auto& [key, code, frees] :
         {std::tuple(DI_KEY_LEFT_CTRL, SDL_SCANCODE_LCTRL, true), {DI_KEY_A, SDL_SCANCODE_A, false}}) {
        frees_pointer.key = key;
        hand.button(true, SDL_BUTTON_RIGHT);
        type(*scwn_ship_win, "b");
        hand.button(false, SDL_BUTTON_RIGHT);
        if (!frees) di_type_text("a");
        pilot_hold(code, true);
        main_step();
        const WNT_pane& pane = scwn_ship_win->panes[0];
        const auto find = std::find_if(pane.components, pane.components + WN_MAX_COMPONENTS,
                                       [](const WNT_component& c) { return !strcmp(c.caption, "FIND"); });
        int x, y;
        ASSERT_TRUE(scene_reach_control(*scwn_ship_win, 0, int(find - pane.components), x, y));
        hand.click(x, y);
        main_step();
        EXPECT_FALSE(wn_is_typing());
        EXPECT_EQ(ct_mouse_steer_off, frees);
        EXPECT_EQ(ct_cursor_x == x && ct_cursor_y == y, frees);
        pilot_hold(code, false);
        main_step();
        EXPECT_FALSE(ct_mouse_steer_off);
    }
    frees_pointer.key = DI_KEY_LEFT_CTRL;
}

// The ship enters the station while the player types in the window of the scanner. Docking closes other
// windows of the cockpit, but must leave this one open.
TEST_F(screen_mode, typing_in_the_scanner_continues_in_the_dock) {
    sc_screen_mode = SC_FLIGHT;
    hand.button(true, SDL_BUTTON_RIGHT);  // now the mouse works in windows, and doesn't steer the ship
    type(*scwn_ship_win, "a");
    hand.button(false, SDL_BUTTON_RIGHT);
    scwn_ship_win->y = scwn_radar_win->y = 0;  // at the upper edge, where the dock has its menu bar
    player.mode = HWSH_DOCK_ENTERING;
    while (sc_screen_mode != SC_DOCKED) main_step();
    hand.type("u");
    EXPECT_EQ(player.mode, HWSH_DOCKED) << "the letter U must not launch the ship";
    EXPECT_STREQ(field, "au");
    EXPECT_GT(scwn_ship_win->y, 0) << "the dock's menu bar would have covered the window's title";
    EXPECT_EQ(scwn_radar_win->y, 0) << "this window isn't shown in the dock, so it stays where it was";
}
