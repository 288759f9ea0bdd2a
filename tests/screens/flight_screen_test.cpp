// Plays the game from its start with keys and mouse, and looks at the pictures that it draws. Each test
// continues where the test before has stopped.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "base/options.h"
#include "base/system.h"
#include "device/picture/bmp.h"
#include "device/sound/music_fx.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "render/sys_design_alphabet_words.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "scenes/stage.h"
#include "screens/screen.h"
#include "screens/screen_win.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "support/picture.h"

struct flight_screen : testing::Test {
    static constexpr int WIDTH = 800, HEIGHT = 600;
    static inline Hand hand{main_step};

    static void SetUpTestSuite() {
        for (const std::string& old : sy_list_files("snaps", "", "")) remove(("snaps/" + old).c_str());
        scene_start_game(WIDTH, HEIGHT);
    }
    static void TearDownTestSuite() { in_shut_down(); }

    // Runs this many frames and returns how many ticks the world has moved.
    static uint32_t ticks_in(int frames) {
        const uint32_t before = hwshmv_ship_tick;
        while (frames--) main_step();
        return hwshmv_ship_tick - before;
    }
};

// Returns the pixels of a file in the folder snaps.
static std::vector<uint32_t> read_screenshot(const std::string& name) {
    BMT_texture picture = {};
    bm_read_bmp_file(("snaps/" + name).c_str(), BM_KEEP_PIXELS, BM_NO_TEXTURE, picture);
    const std::vector<uint32_t> pixels(picture.pixels, picture.pixels + picture.width * picture.height);
    free(picture.pixels);
    return pixels;
}

TEST_F(flight_screen, a_game_starts_docked_with_the_station_ahead) {
    const HWSHT_ship& ship = hwsh_player();
    EXPECT_STREQ(ship.ship.name, "Tern");
    ASSERT_EQ(ship.mode, HWSH_DOCKED);
    EXPECT_EQ(sc_screen_mode, SC_DOCKED);
    ticks_in(2);  // runs two frames
    const HWSTT_station& station = hwst_stations[ship.station];
    EXPECT_EQ(nv_local_planet, station.planet);
    const MTT_vector to_station = station.position - sc_camera_pos;
    // The camera is 2.5 radii in front of the station and a quarter of a radius above it.
    EXPECT_NEAR(mt_vector_length(to_station), 2.51 * station.radius, 0.01 * station.radius);
    EXPECT_GT(mt_dot_product(to_station, sc_camera_view_dir) / mt_vector_length(to_station), 0.999);
    EXPECT_GE(mx_current_track, 0) << "there must be music";
    scene_fly_beside();  // leaves the dock, as the next tests need a ship in flight
}

TEST_F(flight_screen, each_frame_is_one_tick_unless_the_game_is_paused) {
    EXPECT_EQ(ticks_in(50), 50u);
    hand.key(SDL_SCANCODE_SPACE);
    EXPECT_EQ(ticks_in(20), 0u);
    hand.key(SDL_SCANCODE_SPACE);
    EXPECT_EQ(ticks_in(5), 5u);
    hand.key(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(op_options_active);
    EXPECT_EQ(ticks_in(20), 0u);
    hand.click(130, 285);  // the button RESUME
    EXPECT_FALSE(op_options_active);
    EXPECT_EQ(ticks_in(5), 5u);
}

TEST_F(flight_screen, after_using_the_mouse_in_menus_and_maps_the_ship_does_not_turn) {
    const RNT_poly_object& ship = *hwsh_player().object;
    const int32_t pitch = ship.x_angle, roll = ship.z_angle;
    // Runs 5 frames, in which the ship must not turn.
    const auto expect_calm = [&](const char* after) {
        ticks_in(5);
        EXPECT_EQ(ship.x_angle, pitch) << after;
        EXPECT_EQ(ship.z_angle, roll) << after;
    };
    hand.key(SDL_SCANCODE_ESCAPE);
    hand.click(130, 285);  // the button RESUME
    expect_calm("menu");
    hand.key(SDL_SCANCODE_H);
    hand.move(300, 200);
    expect_calm("in the help");
    hand.key(SDL_SCANCODE_H);
    expect_calm("help");
    hand.key(SDL_SCANCODE_F2);
    hand.move(500, 400);
    hand.key(SDL_SCANCODE_F2);
    expect_calm("map");
    hand.move(600, 400);
    ticks_in(1);
    EXPECT_NE(ship.z_angle, roll) << "a movement in flight must steer the ship";
}

TEST_F(flight_screen, the_comma_key_takes_a_screenshot_without_windows_and_full_stop_with_them) {
    hand.key(SDL_SCANCODE_M);  // opens the window MESSAGES
    hand.move(5, 5);
    hand.key(SDL_SCANCODE_SPACE);  // pauses the game, so that both screenshots show the same moment
    hand.key(SDL_SCANCODE_COMMA);
    // Presses the full stop and runs a single frame. The game saves this frame as a screenshot, and `picture`
    // gets the same frame.
    SDL_Event full_stop{};
    full_stop.type = SDL_KEYDOWN;
    full_stop.key.keysym.scancode = SDL_SCANCODE_PERIOD;
    SDL_PushEvent(&full_stop);
    main_step();
    std::vector<uint32_t> picture;
    d3d_read_picture(picture);
    const std::vector<uint32_t> plain = read_screenshot("screen0.bmp"),
                                whole = read_screenshot("screen1.bmp");
    EXPECT_TRUE(whole == picture);
    // Returns how many pixels of a rectangle differ between the two screenshots.
    const auto differing = [&](int left, int top, int right, int bottom) {
        int count = 0;
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x) count += plain[y * WIDTH + x] != whole[y * WIDTH + x];
        return count;
    };
    // Only one screenshot shows the window MESSAGES with its caption bar.
    constexpr int CAPTION_BAR = 14;  // height in pixels
    EXPECT_GT(differing(scwn_msg_win->x, scwn_msg_win->y, WIDTH, scwn_msg_win->y + CAPTION_BAR), 5'000);
    // The two screenshots are equal where no window stands: above the window MESSAGES, to the right of the
    // status window, and below the word PAUSED.
    constexpr int BELOW_PAUSED = 70;  // a row of the screen
    EXPECT_EQ(differing(scwn_status_win->x + scwn_status_win->width, BELOW_PAUSED, WIDTH, scwn_msg_win->y),
              0);
    hand.key(SDL_SCANCODE_SPACE);
    hand.key(SDL_SCANCODE_M);
}

TEST_F(flight_screen, the_music_suits_the_planet_that_is_near) {
    constexpr int EARTH = 3, MARS = 4, SATURN = 6;
    for (const int body : {EARTH, MARS, SATURN})
        for (const bool near : {true, false}) {
            HWSHT_ship& ship = scene_fly_beside(body);
            const PLT_planet& planet = pl_planets[body];
            ship.object->position = planet.object->position;
            ship.object->position.x += planet.radius * (near ? 2.9f : 3.1f);  // "near" ends at three radii
            ticks_in(1);
            EXPECT_EQ(mx_situation.life_planet, near && body == EARTH) << body << near;
            EXPECT_EQ(mx_situation.barren_planet, near && body != EARTH) << body << near;
            EXPECT_FALSE(mx_situation.docked || mx_situation.title);
        }
    scene_fly_beside();  // flies back to Earth, where the next test begins
}

TEST_F(flight_screen, nothing_covers_the_words_game_over) {
    HWSHT_ship& ship = scene_fly_beside();
    const MTT_vector ahead = mt_add_vector(ship.object->position, ship.object->heading, 600);
    // A large ship directly in front of the camera must not hide the words.
    HWSHT_ship* obstacle = scene_add_ship("Bastion", 0, ahead);
    ASSERT_TRUE(obstacle);
    // After the player's ship is destroyed, the words GAME OVER come nearer from tick 60 to tick 300. Draws
    // them at tick 100.
    constexpr uint32_t TICK = 100, LAST_TICK = 300;
    ship.mode = HWSH_DESTROYED;
    ship.mode_ticks = TICK;
    std::vector<uint32_t> seen, words;
    sc_draw_view_scene();
    d3d_read_picture(seen);
    {  // draws only the words, to compare them with the picture in `seen`
        const RNT_restore_states at_end;
        constexpr MTT_vector LIGHT = {0, 0, -30};  // where the light stands, as in the game
        sdal_prepare_scene(LIGHT);
        d3d_clear_picture(0);
        // The argument says how far away the words are. It gets smaller by 2.5 in each tick, and is 40 at
        // last.
        sdal_draw_game_over(40 + 2.5f * (LAST_TICK - TICK));
        d3d_read_picture(words);
    }
    int letters = 0, hidden = 0;  // pixels of the words, and those that something covers
    for (size_t i = 0; i < words.size(); ++i) {
        letters += words[i] != 0;
        hidden += words[i] && seen[i] != words[i];
    }
    EXPECT_GT(letters, 200);
    EXPECT_EQ(hidden, 0);
    hw_delete_ship(*obstacle);
    ship.mode = HWSH_BY_HAND;
}

TEST_F(flight_screen, after_the_ship_is_destroyed_a_new_game_begins) {
    HWSHT_ship& ship = hwsh_player();
    const auto is_golden = [](uint32_t p) {
        return int(p >> 16 & 255) > int(p & 255) + 60 && int(p >> 8 & 255) > int(p & 255) + 20;
    };
    // Draws the scene at this time after the ship was destroyed. Returns the number of golden pixels: most of
    // them belong to the words GAME OVER.
    const auto count_gold_after = [&](uint32_t ticks) {
        ship.mode = HWSH_DESTROYED;
        ship.mode_ticks = ticks;
        sc_draw_view_scene();
        std::vector<uint32_t> picture;
        d3d_read_picture(picture);
        return std::ranges::count_if(picture, is_golden);
    };
    const auto without_words = count_gold_after(59);  // the words appear after 60 ticks
    EXPECT_GT(count_gold_after(299), without_words + 10'000);
    ship.cash = 7;          // a new game will change this sum
    ship.mode_ticks = 300;  // the end of GAME OVER: the game begins again automatically
    main_step();
    EXPECT_EQ(ship.mode, HWSH_DOCKED);
    EXPECT_NE(ship.cash, 7);
}
