// What is drawn over the view in flight: the sight, the brackets around the target, the radar, and windows.
#include "screens/flight/marks.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/options.h"
#include "frame/init.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "render/projection.h"
#include "render/ship_status.h"
#include "screens/flight/flight_local.h"
#include "screens/flight/radar.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_loadout.h"
#include "support/cockpit.h"
#include "support/picture.h"
#include "weapons/missiles.h"

struct marks : Cockpit {
    static void SetUpTestSuite() { play("screen 1024 768"); }
    static void TearDownTestSuite() { in_shut_down(); }

    // Pixels of one colour: how many there are, and how far they reach from a given point.
    struct Spread {
        int count = 0, left = 9'999, right = -9'999, top = 9'999, bottom = -9'999;
    };
    // Finds the pixels of exactly this colour that are at most `width` and `height` away from the point x, y.
    static Spread find(uint32_t colour, int x = 511, int y = 384, int width = 250, int height = 210) {
        const std::vector<uint32_t> part = picture_part(x - width, y - height, x + width, y + height);
        Spread s;
        for (int i = 0; i < int(part.size()); ++i) {
            const int dx = i % (2 * width) - width, dy = i / (2 * width) - height;
            if (part[size_t(i)] == colour)
                s = {s.count + 1, std::min(s.left, dx), std::max(s.right, dx), std::min(s.top, dy),
                     std::max(s.bottom, dy)};
        }
        return s;
    }
    // Colours of the brackets while they close around the target and afterwards, of the arrow that points to
    // a target outside the view, and of hostile ships.
    static constexpr uint32_t LOCKING = 0xff0000, LOCKED = 0xffff00, ARROW = 0x008080, RED = 0xdf0000;
    // Finds the pixels of this colour on the radar, and how far they reach from the radar's middle.
    static Spread find_on_radar(uint32_t colour) {
        return find(colour, scwn_radar_win->x + 129, scwn_radar_win->y + 78, 120, 60);
    }
};

// The brackets around the target turn and get smaller, until the sight is locked. find() returns how far the
// pixels of a colour reach from the middle of the picture.
TEST_F(marks, brackets_close_around_the_target_in_50_frames) {
    HWSHT_ship& ship = add({0, 0, 3'000});
    frames(1);
    hold(DI_KEY_V, 1);  // targets the ship ahead
    // At first, the target's brackets have corners 177 pixels to the right of the middle and 118 above or
    // below it, but turned by 18 degrees. This is the corner farthest to the right:
    constexpr double TURNED = 18 * M_PI / 180;
    const double rightmost = 177 * cos(TURNED) + 118 * sin(TURNED);
    EXPECT_NEAR(find(LOCKING).right, rightmost, 2);
    frames(48);
    EXPECT_EQ(tg_lock_counter, 49);
    EXPECT_EQ(find(LOCKED).count, 0);
    frames(1);
    EXPECT_NEAR(find(LOCKED).right, 30 + 1, 1);  // a bracket's line: its middle is at 30, its edge at 31
    EXPECT_FALSE(scwn_target_win->hidden);

    ship.object->position = {-500, 0, -3'000};
    frames(1);
    EXPECT_EQ(find(LOCKED).count, 0);
    // The ship is behind the player, to the left. The arrow that points to the ship stands 60 pixels to the
    // left of the picture's middle, and is 10 pixels long.
    EXPECT_NEAR(find(ARROW).left, -60 - 10, 2);

    ship.mode = HWSH_DESTROYED;
    hw_delete_ship(ship);
    frames(1);
    EXPECT_TRUE(scwn_target_win->hidden);
    EXPECT_EQ(find(ARROW).count, 0);
}

TEST_F(marks, the_mark_on_the_target_shows_whether_it_is_in_range) {
    HWSHT_ship& ship = add({0, 0, 3'000});
    play("target ship 1");
    // Moves the target to this distance and returns whether the mark on it has a yellow or orange pixel: only
    // the mark for "in range" does.
    const auto is_marked_in_range = [&](float range) {
        ship.object->position.z = range;
        frames(1);
        return std::ranges::any_of(picture_part(495, 368, 528, 400), [](uint32_t pixel) {
            return int(pixel >> 16 & 255) > 2 * int(pixel & 255) + 60 && int(pixel >> 8 & 255) > 60;
        });
    };
    EXPECT_TRUE(is_marked_in_range(3'000));
    EXPECT_FALSE(is_marked_in_range(9'000));
}

TEST_F(marks, the_squadrons_console_shows_speeds_with_one_decimal) {
    HWSHT_ship& wingman = add({0, 0, -1'000});
    play("enlist ship " + std::to_string(wingman.index));
    press(DI_KEY_F5);  // opens the tactical screen, which has the console
    ct_paused = 1;
    wingman.speed = 8;
    frames(1);
    const WNT_pane& pane = scwn_cmd_win->panes[0];
    // The console has a box for each ship of the squadron. This is the first box.
    const WNT_component& box = *std::ranges::find(pane.components, pane.components + WN_MAX_COMPONENTS,
                                                  WN_DRAWN_ROW, &WNT_component::kind);
    // The ship's speed stands in line 2 of its box, 60 pixels to the right of where the line begins.
    const int x = scwn_cmd_win->x + pane.x + box.x + 3 + 60,
              y = scwn_cmd_win->y + pane.y + box.y + 3 + 2 * wn_char_height;
    const auto read_text = [&] { return picture_part(x, y, x + 40, y + wn_char_height); };
    const std::vector<uint32_t> shown = read_text();
    rndd_draw_text("8.0", SCWN_SQUADRON_COLOUR, x, y);
    EXPECT_EQ(read_text(), shown) << "the same text over the old one changes no pixel";
    rndd_draw_text("80", SCWN_SQUADRON_COLOUR, x, y);
    EXPECT_NE(read_text(), shown);
}

// The radar shows ships in red: the player's in the middle, and others within 2,000 units around it. 1,000
// units are 50 pixels to the right, but only 25 pixels up or down. The test measures how far all red pixels
// together reach from the middle.
TEST_F(marks, the_radar_shows_ships_within_its_range) {
    const struct {
        MTT_vector position;                  // of the other ship
        int right, top, bottom;               // how far the red pixels must reach from the middle
    } CASES[] = {{{0, 0, 1'000}, 1, -25, 1},  // ahead, which is up on the radar
                 {{1'000, 0, 0}, 51, 0, 1},   // 50 pixels to the right, and the dot reaches 1 pixel farther
                 {{0, 400, -400}, 1, 0, 20},  // 400 behind is 10 pixels down, 400 below another 10
                 {{2'000, 0, 0}, 1, 0, 1}};   // out of range: only the player's dot
    HWSHT_ship& ship = add({0, 0, 1'000});
    for (const auto& c : CASES) {
        ship.object->position = c.position;
        frames(1);
        const Spread red = find_on_radar(RED);
        EXPECT_EQ(std::tie(red.right, red.top, red.bottom), std::tie(c.right, c.top, c.bottom))
            << c.position.z;
    }
}

TEST_F(marks, a_missile_that_follows_the_player_has_its_own_colour_on_the_radar) {
    constexpr uint32_t INCOMING = 0x00dfdf;
    add({0, 0, 1'500});
    equip(HWSH_SHORT_RANGE_SCANNERS);
    play("load ship 1 with 1 BRIMSTONE");
    ASSERT_EQ(hwms_create_missile(hwsh_ships[1], 0), SC_SUCCESS);
    ct_paused = 1;
    hwms_missiles[0].object.position = {500, 0, 500};
    for (const bool incoming : {false, true}) {
        hwms_missiles[0].target_object = incoming ? hwsh_player().object : nullptr;
        frames(1);
        EXPECT_EQ(find_on_radar(INCOMING).count > 0, incoming);
    }
}

TEST_F(marks, the_autopilots_message_is_shown_above_the_sight_while_it_flies) {
    add({0, 0, 90'000});
    play("target ship 1");
    press(DI_KEY_A);
    ASSERT_EQ(hwsh_player().mode, HWSH_FLYING_TO);
    ct_paused = 1;
    main_seconds = 1;  // the words blink: they are hidden in seconds 0, 3, 6…
    // Counts pixels of the message, which stands around the point (511, 345). It has the same colour as the
    // arrow that points to targets outside the view.
    const auto count_words = [] { return find(ARROW, 511, 345, 200, 12).count; };
    frames(1);
    EXPECT_GT(count_words(), 100);
    hwsh_player().mode = HWSH_BY_HAND;
    frames(1);
    EXPECT_EQ(count_words(), 0);
}

// SC_VIEW_CIRCLING shows the ship from outside.
TEST_F(marks, the_sight_is_shown_only_in_the_cockpit) {
    constexpr uint32_t AIM = 0x73ffb8;
    for (const auto view : {SC_VIEW_COCKPIT, SC_VIEW_CIRCLING}) {
        sc_set_view_mode(view);
        ct_paused = 1;
        frames(1);
        const Spread sight = find(AIM);
        if (view != SC_VIEW_COCKPIT) {
            EXPECT_EQ(sight.count, 0);
            continue;
        }
        EXPECT_GT(sight.count, 20);
        // The gun sight reaches as far to the left of the view's middle as to the right.
        EXPECT_NEAR(sight.left + sight.right, 0, 2) << "the guns hit the middle of the view";
        EXPECT_NEAR(sight.top + sight.bottom, 0, 2);
    }
}

TEST_F(marks, a_ship_under_the_pointer_is_marked_only_while_the_mouse_is_free) {
    add({0, 0, 1'500});
    for (const bool is_free : {false, true}) {
        // While the right button (1) is held, the mouse moves the pointer and doesn't steer the ship.
        play("button 1 " + std::to_string(is_free));
        point(512, 384);
        EXPECT_EQ(scwn_hover_ship, is_free ? 1 : -1);
    }
    play("button 1 0");
    frames(2);
}

// Four ships attack the player. One of them is disabled, and one is beyond the greatest range of the radar,
// so only two are marked: ship 1 on the left and ship 3 on the right.
TEST_F(marks, attackers_are_marked_and_can_be_targeted_in_a_list) {
    constexpr int CONTROLS = 1, LIST = 11;  // a pane of the radar's window, and the list of attackers in it
    for (const float x : {-600, 0, 600}) add({x, 0, 2'000}).target = &hwsh_player();
    add({0, 0, 10'000}).target = &hwsh_player();
    hwsh_ships[2].disabled = 1;                   // the ship in the middle
    add({-900, 0, 2'000}).purpose = HWSH_POLICE;  // isn't hostile
    frames(2);
    EXPECT_EQ(find(RED, 511, 384, 400, 50).count, 0) << "without scanners, attackers aren't marked";
    equip(HWSH_SHORT_RANGE_SCANNERS);
    frames(2);
    ASSERT_EQ(rd_aggressor_count, 2);
    // Ship 3 is 600 units to the right and 2,000 ahead. So its middle appears 266 pixels to the right of the
    // picture's middle: 600 / 2,000 of the focal length, 887 pixels.
    EXPECT_GT(find(RED, 511, 384, 400, 50).right, 265);
    ASSERT_TRUE(scene_set_control(*scwn_radar_win, CONTROLS, LIST, 1)) << "selects the second row";
    EXPECT_EQ(tg_target_object, hwsh_ships[3].object);
}

// The five windows show the target, the radar, the state of the ship, the weapons, and the picture of an
// observation camera. The key R opens and closes the last window, but only if the ship has such a camera.
TEST_F(marks, the_five_flight_windows_do_not_overlap_and_can_hang_over_the_edge) {
    equip(HWSH_SHORT_RANGE_SCANNERS);
    add({0, 0, 500});
    play("target ship 1");
    press(DI_KEY_R);
    EXPECT_TRUE(scwn_rem_view_win->hidden) << "the ship has no observation camera yet";
    equip(HWSH_OBSERVATION_CAMERA);
    frames(1);
    const WNT_win* const FIVE[] = {scwn_rem_view_win, scwn_target_win, scwn_radar_win, scwn_status_win,
                                   scwn_weapons_win};
    for (const WNT_win* a : FIVE) {
        EXPECT_FALSE(a->hidden) << a->name;
        for (const WNT_win* b : FIVE)
            EXPECT_FALSE(a != b && a->x < b->x + b->width && b->x < a->x + a->width &&
                         a->y < b->y + b->height && b->y < a->y + a->height)
                << a->name << " and " << b->name;
    }
    // For the observation camera the world is drawn a second time. Afterwards the camera, the view and the
    // list of objects under the mouse must be those of the cockpit again.
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
    EXPECT_EQ(mt_det_distance(sc_camera_pos, hwsh_player().object->position), 0);
    EXPECT_EQ(rn_view.right, 1024);
    ASSERT_EQ(in_mouse_sel_count, 1);

    // Lets two windows hang over the left, right, upper and lower edge of the screen.
    for (const auto& [x, y] : {std::pair{-150, 300}, {900, 300}, {400, -80}, {400, 690}}) {
        for (WNT_win* win : {scwn_rem_view_win, scwn_radar_win}) win->x = x, win->y = y;
        frames(1);
    }
    EXPECT_EQ(d3d_counts.gl_errors, 0u);
    scwn_lay_out_windows();
    press(DI_KEY_R);
    EXPECT_TRUE(scwn_rem_view_win->hidden);
}

// The ship has half of its shield. Its fuselage has three quarters of the damage that it can take, and all
// engines are destroyed.
TEST_F(marks, status_bars_show_the_shield_and_the_worst_damage_of_each_group) {
    HWSHT_ship& ship = add({0, 0, 500});
    EXPECT_EQ(rnsh_det_ship_status(ship).shields, 0) << "the ship has no shield";
    ship.equipment[HWSH_SHIELD_UNITS] = 2;
    ship.shield = hwsh_det_full_shield(ship) / 2;
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        if (comp.type == SDSH_FUSELAGE) comp.damage = comp.damage_limit * 3 / 4;
        if (comp.type >= SDSH_ENGINE && comp.type <= SDSH_RETRO) comp.damage = SDSH_EXPLODING;  // destroyed
    }
    const RNSHT_status status = rnsh_det_ship_status(ship);
    EXPECT_NEAR(status.shields, 0.5, 0.01);
    EXPECT_NEAR(status.critical, 0.25, 0.01) << "without its fuselage the ship would be lost";
    EXPECT_EQ(status.engines, 0);
    EXPECT_EQ(status.wings, 1);
}
