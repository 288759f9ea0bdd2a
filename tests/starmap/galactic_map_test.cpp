// The galactic map, used with keys and mouse as a player does. The game's frames run, but without a window.
#include "starmap/galactic_map.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/picture/init_screen.h"
#include "frame/controls.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "player/screen_mode.h"
#include "scenes/hand.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map_local.h"
#include "starmap/galaxy_win.h"
#include "starmap/system_preview.h"
#include "support/bodies.h"
#include "ui/language.h"

struct galactic_map : testing::Test {
    static inline const int SOL = 0, SIRIUS = 32'349, CANOPUS = 30'438;  // Hipparcos numbers
    static constexpr int MIDDLE_X = 320, MIDDLE_Y = 240;  // the pixel that shows what the camera looks at
    Hand hand{frame};
    HWSHT_ship* ship;  // the player's

    static void frame() {
        get_user_input();
        gl_draw_galactic_map();
        glwn_draw_galaxy_win();
    }
    static void SetUpTestSuite() {
        start_bodies();
        SDL_InitSubSystem(SDL_INIT_EVENTS);
        in_set_screen_layout();
        di_init();
        mg_init();
        ln_init();
        gldb_init_explore_db();
        hwsh_create_pools();
        gl_create_map();
        gl_create_map_models();
    }
    void SetUp() override {
        ship = &hwsh_player();
        *ship = {};
        ship->ship.cargo_capacity = 10;
        ship->commodities[EC_DEUTERIUM] = 8;
        sl_cur_star_id = gldb_find_hip_id(SOL);
        op_user_options.free_jumps = 0;
        sc_screen_mode = SC_GALACTIC_MAP;
        gl_reset_map_view();
        gl_init_galactic_map();
        glwn_system_win->hidden = glwn_option_win->hidden = glwn_error_win->hidden = 1;
        op_input_options.double_click_time = 0;  // no time passes between clicks, but each of them counts
        hand.move(1, 400);                       // to the left edge, away from all stars and windows
    }
    void TearDown() override { op_input_options = {}; }
    // The window of the chosen system shows its bodies in a row. Clicks the sun (body 0) or the first planet
    // (body 1).
    void click_body(int body) {
        // The upper left corner of the pane that shows the bodies. The sun and the planet have fixed
        // positions in this pane.
        const int left = glwn_system_win->x + 20, top = glwn_system_win->y + 75;
        if (body == 0)
            hand.click_at_once(left + 75, top + 75);
        else
            hand.click_at_once(left + 135, top + 65);
    }
};

// ---- the jump

TEST_F(galactic_map, a_jump_uses_fuel_or_is_refused_with_the_reason) {
    const char* const RANGE = "Destination out of range \n\nMax distance 8 Parsecs";
    const char* const FUEL = "Insufficient Fuel to reach destination";
    const char* const LANDED = "Cannot open Wormhole whilst Landed";
    const char* const DOCKED = "Cannot open Wormhole whilst Docked";
    const struct {
        int tonnage;          // the ship's cargo capacity: larger ships need more fuel
        float distance;       // parsecs
        int fuel, left;       // tons of fuel before and after
        const char* refusal;  // the expected error, "" if the ship jumps
        int free_jumps = 0;   // 1: jumps need no fuel and have no range limit; 2: jumps need no fuel
        uint8_t mode = HWSH_BY_HAND;
    } cases[] = {
        // Each parsec costs 1 ton of fuel if the ship can carry 10 tons of cargo, and 10 tons if it can carry
        // 1,000.
        {10, 3.2f, 4, 0, ""},
        {1'000, 3.15f, 40, 8, ""},
        {10, 8, 8, 0, ""},
        {10, 8.001f, 50, 50, RANGE},
        {1'000, 8.001f, 0, 0, RANGE},
        {10, 3.2f, 3, 3, FUEL},
        {10, 3.2f, 0, 0, "", 2},
        {10, 9, 0, 0, RANGE, 2},
        {10, 9, 0, 0, "", 1},
        {10, 3, 9, 9, LANDED, 0, HWSH_LANDED},
        {10, 3, 9, 9, LANDED, 0, HWSH_LANDED_AT_CITY},
        {10, 3, 9, 9, DOCKED, 0, HWSH_DOCKED},
    };
    GLT_galaxy_db& star = gl_galaxy_db[gldb_find_hip_id(SIRIUS)];
    const GLT_galaxy_db before = star;
    gl_select_star(gldb_find_hip_id(SIRIUS));
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << c.tonnage << " tons, " << c.distance << " parsecs, fuel " << c.fuel);
        star.x = c.distance;
        star.y = star.z = 0;
        ship->ship.cargo_capacity = c.tonnage;
        ship->commodities[EC_DEUTERIUM] = c.fuel;
        ship->mode = c.mode;
        op_user_options.free_jumps = c.free_jumps;
        sl_dest_star_id = -1;
        glwn_error_win->hidden = 1;
        hand.key(SDL_SCANCODE_W);
        const bool jumps = !c.refusal[0];
        EXPECT_EQ(ship->mode, jumps ? uint8_t(HWSH_JUMPING_OUT) : c.mode);
        EXPECT_EQ(ship->commodities[EC_DEUTERIUM], c.left);
        EXPECT_EQ(sl_dest_star_id, jumps ? gl_sel_star : -1);
        EXPECT_EQ(glwn_error_win->hidden, jumps);
        if (!jumps) {
            EXPECT_STREQ(glwn_error_win->error_text, c.refusal);
        }
    }
    star = before;
}

// Moves Sirius to a position 1.5 parsecs from Canopus, where the player is.
TEST_F(galactic_map, the_distance_of_a_jump_is_counted_from_the_players_star) {
    sl_cur_star_id = gldb_find_hip_id(CANOPUS);
    GLT_galaxy_db& star = gl_galaxy_db[gldb_find_hip_id(SIRIUS)];
    const GLT_galaxy_db before = star;
    star.x = gl_galaxy_db[sl_cur_star_id].x + 1.5f;
    star.y = gl_galaxy_db[sl_cur_star_id].y;
    star.z = gl_galaxy_db[sl_cur_star_id].z;
    gl_select_star(gldb_find_hip_id(SIRIUS));
    ship->commodities[EC_DEUTERIUM] = 8;  // tons of fuel
    hand.key(SDL_SCANCODE_W);             // jumps
    EXPECT_EQ(ship->mode, HWSH_JUMPING_OUT);
    EXPECT_EQ(ship->commodities[EC_DEUTERIUM], 6) << "each parsec needs a ton, and 1.5 is rounded up to 2";
    star = before;
}

// The key W asks for a jump to the selected star. Sirius is 2.6 parsecs away, which costs 3 of the ship's 8
// tons of fuel.
TEST_F(galactic_map, asking_again_during_a_jump_costs_no_more_fuel) {
    gl_select_star(gldb_find_hip_id(SIRIUS));
    hand.key(SDL_SCANCODE_W);
    EXPECT_EQ(ship->commodities[EC_DEUTERIUM], 5);
    ship->mode_ticks = 50;  // the jump is in progress
    hand.key(SDL_SCANCODE_W);
    EXPECT_EQ(ship->commodities[EC_DEUTERIUM], 5);
    EXPECT_EQ(ship->mode_ticks, 50u) << "a jump in progress must not begin again";
    ship->mode = HWSH_DESTROYED;
    hand.key(SDL_SCANCODE_W);
    EXPECT_EQ(ship->mode, HWSH_DESTROYED) << "a destroyed ship can't jump";
    ship->mode = HWSH_BY_HAND;
    ct_paused = 1;
    hand.key(SDL_SCANCODE_W);
    ct_paused = 0;
    EXPECT_EQ(ship->mode, HWSH_BY_HAND) << "no jump while the game is paused";
}

// ---- the view

// The pitch is an angle from 0 to 359,999 thousandths of a degree: 90,000 looks straight down, 270,000
// straight up. Keys turn the camera, and so does the mouse while its middle button is held. While the camera
// circles a star, the key Up raises the camera, so that it looks down.
TEST_F(galactic_map, the_camera_cannot_turn_beyond_straight_up_and_down) {
    for (const bool circling : {true, false}) {  // the camera circles a star, or flies freely
        gl_lock_system = circling;
        hand.key(circling ? SDL_SCANCODE_UP : SDL_SCANCODE_DOWN, 70);  // long enough for half a turn
        EXPECT_EQ(gl_cam_pitch, 89'500);                               // half a degree before straight down
        hand.key(circling ? SDL_SCANCODE_DOWN : SDL_SCANCODE_UP, 70);
        EXPECT_EQ(gl_cam_pitch, 270'500);  // half a degree before straight up
        hand.button(true, SDL_BUTTON_MIDDLE);
        hand.move(1, 200);  // moves the mouse up, which must not turn the camera further up
        EXPECT_EQ(gl_cam_pitch, 270'500);
        // Moves the mouse down by 279 pixels. This would turn the camera by 279 degrees, far beyond straight
        // down.
        hand.move(1, 479);
        EXPECT_THAT(gl_cam_pitch, testing::AllOf(testing::Ge(0), testing::Lt(MT_TURN),
                                                 testing::AnyOf(testing::Le(89'500), testing::Ge(270'500))));
        hand.button(false, SDL_BUTTON_MIDDLE);
    }
}

// The player turns the wheel while a key is held. Whichever way the wheel turns, the key Page Up must move
// the camera ahead, and Page Down back.
TEST_F(galactic_map, held_keys_keep_their_direction_while_the_wheel_turns) {
    for (const bool circling : {true, false})
        for (const int notches : {1, -1}) {  // by which the wheel turns
            // Returns how far the wheel and a key together move the camera ahead, in parsecs.
            const auto det_way = [&](SDL_Scancode key) {
                constexpr float FAR = 20;
                gl_lock_system = circling;
                gl_cam_dist = FAR;  // from the star
                gl_cam_pos = {};
                gl_cam_pitch = gl_cam_yaw = 0;  // the camera looks along z
                di_turn_wheel(notches);
                hand.key(key);
                return circling ? FAR - gl_cam_dist : gl_cam_pos.z;
            };
            const float by_wheel = det_way(SDL_SCANCODE_UNKNOWN);  // no key, only the wheel
            EXPECT_GT(by_wheel * float(notches), 0);
            EXPECT_GT(det_way(SDL_SCANCODE_PAGEUP), by_wheel) << circling << " " << notches;
            EXPECT_LT(det_way(SDL_SCANCODE_PAGEDOWN), by_wheel) << circling << " " << notches;
        }
}

// The player scans a region around a star. Circles show its size: one for each parsec, and the last at its
// edge. Regions of less than 5 parsecs are rounded up to whole parsecs.
TEST_F(galactic_map, range_circles_are_drawn_for_each_parsec) {
    const struct {
        float radius;              // of the scanned region, in parsecs
        std::vector<float> discs;  // radii of the expected circles
    } cases[] = {
        {1, {1}}, {2.5f, {1, 2, 3}}, {5, {1, 2, 3, 4, 5}}, {7.5f, {1, 2, 3, 4, 5, 6, 7, 7.5f}}, {0, {}}};
    for (const auto& c : cases) {
        float radii[GL_MAX_DISCS];
        const int count = gl_det_discs(c.radius, radii);
        EXPECT_EQ(std::vector<float>(radii, radii + count), c.discs);
    }
    // While F is held, the circles show how far the fuel reaches.
    const auto count_triangles = [this](int tons) {
        ship->commodities[EC_DEUTERIUM] = tons;
        const uint32_t before = d3d_counts.triangles;
        hand.key(SDL_SCANCODE_F);
        return d3d_counts.triangles - before;
    };
    EXPECT_GT(count_triangles(8), count_triangles(1));
}

// Turns the camera to a star and places it at this distance from the star, in parsecs. The camera then stands
// on the straight line through Sol and the star.
static void look_at_star(int star, double distance) {
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    const double sol_distance = std::sqrt(s.x * s.x + s.y * s.y + s.z * s.z);
    // 0 puts the camera at Sol, 1 at the star, and a negative number behind Sol.
    const double scale = 1 - distance / sol_distance;
    int32_t roll;
    gl_lock_system = 0;
    gl_cam_pos = {float(s.x * scale), float(s.y * scale), float(s.z * scale)};
    mt_det_vector_angles({s.x, s.y, s.z}, nullptr, gl_cam_pitch, gl_cam_yaw, roll);
}

TEST_F(galactic_map, a_click_selects_the_nearest_star_under_the_pointer) {
    const int sirius = gldb_find_hip_id(SIRIUS), sol = gldb_find_hip_id(SOL);
    // The camera stands on the line through Sol and Sirius, which are 2.6 parsecs apart, and looks at Sirius.
    look_at_star(sirius, 4);  // Sol is nearer, and in front of Sirius
    hand.move(MIDDLE_X, MIDDLE_Y);
    EXPECT_EQ(gl_hover_star, sol);
    look_at_star(sirius, 1);  // Sol is behind the camera
    hand.click(MIDDLE_X, MIDDLE_Y);
    EXPECT_EQ(gl_sel_star, sirius);
    EXPECT_EQ(gl_planets[0].star_index, sirius) << "the window shows the star's system";
    EXPECT_FALSE(glwn_system_win->hidden);
}

TEST_F(galactic_map, a_click_works_in_the_same_frame_in_which_the_pointer_arrives) {
    const int sirius = gldb_find_hip_id(SIRIUS);
    look_at_star(sirius, 1);
    gl_select_star(-1);  // selects no star
    hand.move(1, 400);   // away from the star
    hand.click_at_once(MIDDLE_X, MIDDLE_Y);
    EXPECT_EQ(gl_sel_star, sirius);
}

// The camera moves to the star that the first click has chosen. So another star may be under the pointer at
// the second click.
TEST_F(galactic_map, a_double_click_chooses_only_the_star_that_the_first_click_has_hit) {
    gl_snap_to_star = 1;
    int stars = 0;
    for (int y = 150; y < 330; y += 6)
        for (int x = 200; x < 440 && stars < 8; x += 6) {
            gl_init_galactic_map();
            glwn_system_win->hidden = 1;
            op_input_options.double_click_time = 0;
            hand.move(x, y);
            const int star = gl_hover_star;
            if (star == -1) continue;
            ++stars;
            hand.button(true);
            hand.button(false);
            glwn_system_win->hidden = 1;  // otherwise it could cover the other star
            op_input_options.double_click_time = 500;
            hand.button(true);
            hand.button(false);
            EXPECT_EQ(gl_sel_star, star);
        }
    EXPECT_EQ(stars, 8);
    gl_snap_to_star = 0;
}

TEST_F(galactic_map, the_window_of_the_selected_star_covers_the_map_until_a_right_click) {
    const int sirius = gldb_find_hip_id(SIRIUS);
    look_at_star(sirius, 1);
    hand.click(MIDDLE_X, MIDDLE_Y);
    ASSERT_EQ(gl_sel_star, sirius);
    ASSERT_FALSE(glwn_system_win->hidden);
    glwn_system_win->x = glwn_system_win->y = 100;
    hand.move(MIDDLE_X + 1, MIDDLE_Y);
    EXPECT_EQ(gl_hover_star, -1) << "a window covers the star";
    hand.move(1, 400);  // away from the window
    hand.button(true, SDL_BUTTON_RIGHT);
    hand.button(false, SDL_BUTTON_RIGHT);
    EXPECT_EQ(gl_sel_star, -1);
    EXPECT_TRUE(glwn_system_win->hidden);
}

// The player can move the whole map down, so that windows don't cover it.
TEST_F(galactic_map, the_vertical_offset_also_moves_where_stars_are_clicked) {
    const int sirius = gldb_find_hip_id(SIRIUS);
    gl_v_offset = 200;  // in half pixels: moves the map down by 100 pixels
    look_at_star(sirius, 1);
    hand.move(MIDDLE_X, MIDDLE_Y);
    EXPECT_NE(gl_hover_star, sirius);
    hand.move(MIDDLE_X, MIDDLE_Y + 100);
    EXPECT_EQ(gl_hover_star, sirius);
}

// The trading computer shows only markets of the system where the player is. The enhanced one shows all
// markets.
TEST_F(galactic_map, markets_of_other_systems_need_the_enhanced_trading_computer) {
    int other = 0;  // another human system
    while (other == sl_cur_star_id || sl_det_system_race(other) != SL_HUMAN) ++other;
    gl_explore_db[gl_galaxy_db[other].hip] = 1;
    const auto shows_market = [&](int star) {  // whether the page of this sun has a list of goods
        gl_select_star(star);
        frame();
        click_body(0);
        return strstr(glwn_planet_win->panes[3].text, "COMMODITY") != nullptr;
    };
    for (const auto& [computer, knows_other] :
         {std::pair{HWSH_TRADING_COMPUTER, false}, {HWSH_ENHANCED_TRADING_COMPUTER, true}}) {
        std::ranges::fill(ship->equipment, 0);
        ship->equipment[computer] = 1;
        glwn_planet_win->hidden = 1;  // this window would cover the row of bodies
        EXPECT_TRUE(shows_market(sl_cur_star_id)) << knows_other;
        glwn_planet_win->hidden = 1;
        EXPECT_EQ(shows_market(other), knows_other);
    }
}

TEST_F(galactic_map, a_click_in_the_row_of_bodies_opens_the_page_of_the_body) {
    gl_init_galactic_map();
    frame();  // the first drawing shrinks the window SELECTED SYSTEM to the width of the picture
    click_body(1);
    EXPECT_FALSE(glwn_planet_win->hidden);
    EXPECT_EQ(gl_sel_body, 1);
    glwn_planet_win->hidden = 1;
    click_body(0);
    EXPECT_EQ(gl_sel_body, 0);
}

// ---- the search

TEST_F(galactic_map, a_star_can_be_found_by_its_name) {
    const auto control = [](int slot) {  // returns the position of a control in the options window
        const WNT_pane& pane = glwn_option_win->panes[0];
        const WNT_component& c = pane.components[slot];
        return std::pair(glwn_option_win->x + pane.x + c.x + 5, glwn_option_win->y + pane.y + c.y + 5);
    };
    const auto find = [&](const char* name) {  // types the name and presses FIND
        constexpr int FIELD = 31, FIND = 30;   // slots of the text field and of the button FIND
        const auto [field_x, field_y] = control(FIELD);
        const auto [find_x, find_y] = control(FIND);
        hand.click(field_x, field_y);
        hand.key(SDL_SCANCODE_END);
        for (int i = 0; i < 31; ++i) hand.key(SDL_SCANCODE_BACKSPACE);  // empties the field
        hand.type(name);  // some of these letters are commands of the map, but not while the player types
        hand.click(find_x, find_y);
    };
    hand.key(SDL_SCANCODE_O);
    ASSERT_FALSE(glwn_option_win->hidden);
    glwn_option_win->y = 250;  // the window must not cover the middle of the map
    find("Canopus");
    EXPECT_FALSE(glwn_option_win->hidden);
    EXPECT_EQ(gl_sel_star, gldb_find_hip_id(CANOPUS));
    glwn_system_win->hidden = 1;
    hand.move(MIDDLE_X, MIDDLE_Y);
    EXPECT_EQ(gl_hover_star, gl_sel_star) << "the found star is in the middle of the map";
    EXPECT_FALSE(gl_snap_to_star) << "searching doesn't change the map's options";
    find("nowhere");
    EXPECT_EQ(gl_sel_star, gldb_find_hip_id(CANOPUS)) << "if no star is found, the selection stays";
    hand.click(1, 400);  // leaves the text field
    hand.key(SDL_SCANCODE_W);
    EXPECT_STREQ(glwn_error_win->error_text, "Destination out of range \n\nMax distance 8 Parsecs");
    gl_select_star(gldb_find_hip_id(SIRIUS));
    EXPECT_EQ(gl_det_circled_star(), sl_cur_star_id)
        << "the camera circles only a star that was found by its name";
}

TEST_F(galactic_map, thousands_of_stars_need_only_a_few_draws) {
    frame();
    const uint32_t before = d3d_counts.draws;
    gl_draw_galactic_map();
    EXPECT_LT(d3d_counts.draws - before, 40u);
}

// ---- unusual situations

TEST_F(galactic_map, also_works_beyond_all_stars_and_without_fuel_or_planets) {
    gl_lock_system = 0;  // the camera flies freely
    // The table of stars reaches from x = -1,000 to x = 1,000 (parsecs from Sol). The map searches it up to
    // 60 parsecs to each side of the camera. For some of these positions the search would begin or end
    // outside the table: at -941, it would begin just before the first entry.
    for (const float x : {-5'000.0f, -1'000.0f, -941.0f, 700.0f, 999.0f, 3e9f}) {
        gl_cam_pos = {x, 0, 0};
        frame();
        EXPECT_EQ(gl_hover_star, -1) << "no star is at the left edge of the picture, where the pointer is";
    }
    gl_init_galactic_map();
    ship->commodities[EC_DEUTERIUM] = 0;
    hand.key(SDL_SCANCODE_F, 2);  // while this key is held (2 frames), the map shows how far the fuel reaches
    gl_planet_count = 1;          // a sun without planets
    frame();                      // must not crash
}

// A saved game holds the settings of the map. Here all of them are wrong: lock_system, snap_to_star and
// show_labels must be 0 or 1, v_offset at most 400, and scan_radius at least 1.
TEST_F(galactic_map, damaged_settings_are_corrected) {
    GLT_map_view view = {.lock_system = 7,
                         .v_offset = 100'000,
                         .scan_radius = NAN,
                         .reserved = 1,  // has no effect
                         .snap_to_star = -1,
                         .show_labels = 2};
    gl_load_map_view(view);
    gl_save_map_view(view);
    EXPECT_EQ(view.lock_system, 1);
    EXPECT_EQ(view.v_offset, 400);
    EXPECT_EQ(view.scan_radius, 1);
    EXPECT_EQ(view.snap_to_star, 1);
    EXPECT_EQ(view.show_labels, 1);
}
