#include "screens/flight/tactical.h"

#include "base/clock.h"
#include "base/options.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "player/weapon_settings.h"
#include "scenes/roles.h"
#include "screens/flight/marks.h"
#include "screens/screen_win.h"
#include "ships/hw_move.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "support/cockpit.h"
#include "weapons/guns/shots.h"

// The tactical screen shows the player's ship from outside, and has the console for the squadron.
struct tactical : Cockpit {
    void SetUp() override {
        Cockpit::SetUp();
        scwn_init_view_angles();
        press(DI_KEY_F5);
        ASSERT_EQ(sc_screen_mode, SC_TACTICAL);
    }
};

// The arrow keys turn the camera by at most 80 degrees up or down. Page Up and the wheel change its distance
// from the ship.
TEST_F(tactical, the_camera_stays_within_its_limits) {
    const float size = hwsh_player().ship.size;
    hold(DI_KEY_UP, 40);
    EXPECT_EQ(scwn_tactical_pitch, 360'000 - 80'000);
    hold(DI_KEY_DOWN, 70);
    EXPECT_EQ(scwn_tactical_pitch, 80'000);
    hold(DI_KEY_PAGE_UP, 100);
    EXPECT_EQ(scwn_tactical_distance, 2 * size);
    point(512, 400);  // no window is here: over a window, the wheel wouldn't move the camera
    play("wheel 6000\nframes 1");
    EXPECT_EQ(scwn_tactical_distance, 50 * size);
    press(DI_KEY_F5);  // closes the tactical screen
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    EXPECT_TRUE(scwn_cmd_win->hidden);
}

// On the screen, one ship is directly behind the other. tg_lock_counter counts the frames since the target
// was chosen.
TEST_F(tactical, a_click_targets_the_nearer_ship_and_holding_the_button_does_not_restart_the_lock) {
    scwn_tactical_pitch = 0;  // the camera looks straight ahead
    // No gun may fire when the mouse button is pressed.
    scwn_disable_lasers = scwn_disable_railguns = scwn_disable_plasma_cannons = 1;
    add({0, 0, 900});
    add({0, 0, 300});
    point(512, 384);
    EXPECT_EQ(scwn_hover_ship, 2);
    play("press left button for 10 frames");
    EXPECT_EQ(tg_target_object, hwsh_ships[2].object);
    EXPECT_EQ(tg_lock_counter, 10);
}

TEST_F(tactical, a_ship_can_be_levelled_from_any_attitude) {
    HWSHT_ship& ship = hwsh_player();
    constexpr MTT_vector DOWN = {0, 1, 0};
    for (const int32_t pitch : {20'000, 90'000, 300'000}) {  // thousandths of a degree
        RNT_poly_object& o = *ship.object;
        o.x_angle = pitch, o.y_angle = 40'000, o.z_angle = 130'000;
        hwmv_calc_axes(o);
        int steps = 0;  // the ship turns by a few degrees in each
        while (steps < 500 && !scwn_level_ship(ship, DOWN)) ++steps;
        // Where does the ship's underside point now? In the ship's own axes it always points down.
        MTT_vector underside = DOWN;
        mt_rotate_point(underside, o.x_angle, o.y_angle, o.z_angle);
        EXPECT_GT(underside.y, 0.99f) << pitch;
    }
}

// The squadron has four ships, in slots 1 to 4. The second is far away, the third docked and the fourth
// destroyed.
TEST_F(tactical, orders_reach_selected_ships_that_can_carry_them_out) {
    for (const float z : {-1'000, -15'000, -2'000, -3'000})
        play("enlist ship " + std::to_string(add({0, 0, z}).index));
    hwsh_ships[3].mode = HWSH_DOCKED;
    hw_delete_ship(hwsh_ships[4]);
    frames(1);
    HWSHT_ship& other = add({0, 0, 5'000});
    tg_choose_ship(int(other.index));
    ASSERT_TRUE(use(scwn_cmd_win, "DESELECT ALL"));
    EXPECT_TRUE(scwn_error_win->hidden) << "DESELECT ALL is no order";
    ASSERT_TRUE(use(scwn_cmd_win, "RENDEZVOUS"));
    EXPECT_EQ(scene_list_error(*scwn_error_win), "error\tNo Spacecraft selected\n");
    ASSERT_TRUE(use(scwn_cmd_win, "SELECT ALL"));
    for (int i = 0; i < 4; ++i) EXPECT_EQ(hwshsql_squadron_ships[i].selected, i < 2) << i;
    EXPECT_FALSE(use(scwn_cmd_win, "ATTACK")) << "a harmless ship can't be attacked";

    ct_paused = 1;
    other.purpose = HWSH_PIRATE;
    other.object->position.z = 30'000;
    frames(1);
    ASSERT_TRUE(use(scwn_cmd_win, "ATTACK"));
    EXPECT_EQ(scene_list_error(*scwn_error_win), "error\tUnable to Find Spacecraft\n");
    ASSERT_TRUE(use(scwn_cmd_win, "REPAIR"));
    EXPECT_EQ(scene_list_error(*scwn_error_win), "error\tSpace Station is out of Range\n");
    other.object->position.z = 5'000;
    ASSERT_TRUE(use(scwn_cmd_win, "ATTACK"));
    EXPECT_EQ(hwsh_ships[1].target, &other);
    EXPECT_EQ(hwsh_ships[2].target, nullptr) << "it is 20,000 away from the target: too far";
    EXPECT_TRUE(scwn_error_win->hidden) << "no error if at least one ship can obey";

    scene_disable_ship(other);
    // A ship can tow a wreck only if the ship is at least 0.7 times as large. These two are too small.
    hwsh_ships[1].radius = hwsh_ships[2].radius = 0.69f * other.radius;
    frames(1);
    ASSERT_TRUE(use(scwn_cmd_win, "SALVAGE"));
    EXPECT_EQ(hwsh_ships[1].mode, HWSH_ATTACKING);
    EXPECT_EQ(scene_list_error(*scwn_error_win), "error\tSalvage object is too large\n");
    hwsh_ships[1].radius = other.radius;
    hwshsql_squadron_ships[1].selected = 0;  // only the first ship gets the order
    hwsh_ships[1].near_station = 0;
    hwsh_ships[1].near_station_ratio = 1.2f;
    ASSERT_TRUE(use(scwn_cmd_win, "SALVAGE"));
    EXPECT_EQ(scene_list_error(*scwn_error_win), "error\tToo Close to Space Station infra structure\n");
    hwsh_ships[1].near_station = -1;
    ASSERT_TRUE(use(scwn_cmd_win, "SALVAGE"));
    EXPECT_EQ(hwsh_ships[1].mode, HWSH_SALVAGING);
    EXPECT_TRUE(scwn_error_win->hidden) << "no error if at least one ship can obey";

    // After INVERT SELECT the first ship isn't selected any more, so it must not obey RENDEZVOUS.
    ASSERT_TRUE(use(scwn_cmd_win, "INVERT SELECT"));
    ASSERT_TRUE(use(scwn_cmd_win, "RENDEZVOUS"));
    EXPECT_EQ(hwsh_ships[1].mode, HWSH_SALVAGING);
}

TEST_F(tactical, a_turret_takes_the_players_target_unless_that_is_forbidden) {
    play("player Bastion\nturrets independent\nship Tern unarmed at 0 0 9000\ntarget ship 1");
    ct_paused = 1;
    ASSERT_TRUE(use(scwn_weapons_win, "TURRETS"));
    constexpr int PANE = 1, FIRST_TURRET = 100;
    const auto& assigned =
        hwsh_player().turret_targets[scwn_weapons_win->panes[PANE].components[FIRST_TURRET].item];
    // Presses the first turret in the window. Returns the slot of the ship that the turret then aims at, or
    // -1.
    const auto assign = [&] {
        EXPECT_TRUE(scene_press_control(*scwn_weapons_win, PANE, FIRST_TURRET));
        return assigned.ship;
    };
    hwsh_ships[1].purpose = HWSH_POLICE;
    EXPECT_EQ(assign(), -1) << "by default, turrets spare the police";
    scwn_never_target_police = 0;
    EXPECT_EQ(assign(), 1);
    tg_clear_target();
    EXPECT_EQ(assign(), -1) << "the player has no target";
}

TEST_F(tactical, each_kind_of_cannon_has_its_own_check_box) {
    const struct {
        const char *box, *gun;
    } kinds[] = {{"Disable Lasers        ", "LASER C-1"},
                 {"Disable Railguns      ", "RAILGUN C-1"},
                 {"Disable Plasma Cannons", "PLASMA CANNON C-1"}};
    // For each pair of kinds: disables cannons of the first kind, fires a cannon of the second, and counts
    // the shots. "clear" switches all check boxes off again.
    for (const auto& off : kinds)
        for (const auto& kind : kinds) {
            play("clear\nplayer Tern\nframes 1\narm player with " + std::string(kind.gun));
            ASSERT_TRUE(use(scwn_weapons_win, "CANNONS") && use(scwn_weapons_win, off.box));
            // Holds the left mouse button and the joystick's first button for two frames.
            play("button 0 1\ntrigger 0 1\nframes 2\nbutton 0 0\ntrigger 0 0\nframes 1");
            const int shots =
                hwgnrg_rail_gun_fire.count() + hwgnbm_beam_gun_fire.count() + hwgnls_laser_gun_fire.count();
            EXPECT_EQ(shots > 0, &kind != &off) << off.box << kind.gun;
        }
}

// The player can set for how many seconds messages are shown. With the setting 0, the window with the pay for
// a wreck doesn't open at all. Otherwise it stays open for at least 15 seconds.
TEST_F(tactical, the_pay_for_a_wreck_is_shown_for_at_least_15_seconds_or_until_the_wreck_is_gone) {
    HWSHT_ship& wreck = add({0, 0, 500});
    ct_paused = 1;  // the ships stand still, but the window's seconds go on
    const int32_t usual = op_window_options.message_seconds;  // 2 seconds
    const struct {
        int32_t setting, shown;  // seconds: the player's setting, and how long the window is really open
    } cases[] = {{0, 0}, {usual, 15}, {40, 40}};
    for (const auto& c : cases) {
        op_window_options.message_seconds = c.setting;
        // Opens the window in the middle of a second (after 20 frames of 30 ms). Even then, it must stay open
        // for the full time.
        frames(20);
        hwshsv_show_statement(int(wreck.index), "Paid");
        const uint32_t start = main_frame_ms;
        while (!scwn_salvage_win->hidden && main_frame_ms < start + 60'000) frames(1);
        EXPECT_EQ((main_frame_ms - start) / 1'000, uint32_t(c.shown)) << c.setting;
    }
    op_window_options.message_seconds = usual;
    scwn_show_result(SC_SALVAGE_RELEASED);
    hwshsv_show_statement(int(wreck.index), "Paid");
    frames(2);
    EXPECT_FALSE(scwn_salvage_win->hidden);
    EXPECT_TRUE(scwn_error_win->hidden) << "it would cover the sum";
    hw_delete_ship(wreck);
    frames(1);
    EXPECT_TRUE(scwn_salvage_win->hidden);
}
