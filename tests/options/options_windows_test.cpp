// The windows of the options menu in the running game: what each control does, and what SAVE stores. Controls
// are named "PANE:COMPONENT", and with "=VALUE" they are set (scenes/controls.h).
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <memory>

#include "base/options.h"
#include "base/system.h"
#include "device/input/key_codes.h"
#include "device/input/key_maps.h"
#include "device/picture/bmp.h"
#include "device/picture/painted_slots.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "galaxy/star_system.h"
#include "options/options_win.h"
#include "player/command_results.h"
#include "player/options_user.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "scenes/options.h"
#include "ships/hw_ship.h"
#include "support/control_words.h"
#include "support/files.h"
#include "support/loopback.h"
#include "support/own_game.h"
#include "support/picture.h"
#include "ui/language.h"
#include "ui/win_local.h"

using testing::HasSubstr;
using testing::Not;
using Pixels = std::vector<uint32_t>;

struct options_windows : testing::Test {
    static inline std::unique_ptr<Loopback> card;  // a simulated sound card
    static inline std::unique_ptr<Own_game> game;
    static inline Hand hand{main_step};

    static void SetUpTestSuite() {
        card = std::make_unique<Loopback>();
        game = std::make_unique<Own_game>();
    }
    static void TearDownTestSuite() {
        game.reset();
        card.reset();
    }
    void SetUp() override {
        std::filesystem::remove_all("user");
        std::filesystem::create_directory("user");
        start_again();
        fly_to_a_still_view();
    }

    // Loads the settings and builds their windows as a new start of the game does.
    static void start_again() {
        op_options_active = 0;
        in_load_options();
        mx_close();
        sx_close();
        sx_init();
        mx_init();
        op_init();
        op_init_control_methods();
        opus_load_ship_skin(op_user_options.ship_skin);
    }
    // Opens an options window, uses these controls and returns the window.
    static WNT_win& use(const char* window, std::initializer_list<const char*> controls = {}) {
        WNT_win& win = *scene_open_options(window);
        for (const char* control : controls) EXPECT_TRUE(scene_use_control(win, control));
        return win;
    }
    static Pixels next_picture() {
        main_step();
        return picture_part(0, 0, 700, 600);  // without the corner that shows the frame rate
    }
    // Returns the contents of all files in the player's folder, by file name.
    static std::map<std::string, std::string> read_user_files() {
        std::map<std::string, std::string> files;
        for (const std::string& name : sy_list_files("user", "", "")) files[name] = read_text("user/" + name);
        return files;
    }
};

// ---- all windows

// The smallest screen has 800 x 600 pixels. Some windows are larger, and must be scrolled to reach all
// controls.
TEST_F(options_windows, the_mouse_reaches_every_control_on_the_smallest_screen) {
    for (const char* name : SCENE_OPTIONS_WINDOWS) {
        WNT_win& win = use(name);
        for (int pane = 0; pane < WN_PANES; ++pane)
            for (int i = 0; i < WN_MAX_COMPONENTS && win.panes[pane].kind == WN_COMPONENTS; ++i) {
                if (!wn_takes_mouse(win.panes[pane].components[i])) continue;
                int x, y;
                EXPECT_TRUE(scene_reach_control(win, pane, i, x, y)) << name << " " << pane << ":" << i;
            }
    }
}

TEST_F(options_windows, a_click_on_a_check_box_changes_the_setting) {
    int x, y;
    constexpr int LARGE_POINTER = 36;  // the check box
    ASSERT_TRUE(scene_reach_control(use("windows"), 0, LARGE_POINTER, x, y));
    hand.click(x, y);
    EXPECT_EQ(op_window_options.large_pointer, 1);
}

TEST_F(options_windows, save_writes_only_the_windows_own_file_and_the_next_start_loads_it) {
    const struct {
        const char* window;
        const char* change;  // "0:33=17" sets control 33 in pane 0 of the window to 17
        const char* save;    // the button SAVE: "0:100" clicks control 100 in pane 0
        const char* file;    // in which the window's settings are saved
    } cases[] = {
        {"windows", "0:33=17", "0:100", "window.sav"},  {"music", "0:23=77", "0:26", "music.sav"},
        {"sound", "0:4=31", "1:20", "sound_fx.sav"},    {"input", "0:41=66", "2:20", "input.sav"},
        {"keyboard", "1:1=65", "2:20", "keyboard.sav"}, {"skin", "3:0=2", "1:0", "user.sav"},
        {"preferences", "0:75=2.5", "0:0", "user.sav"},
    };
    // Returns the values of all controls, except the name of the music track that is playing.
    const auto settings = [](const WNT_win& win) {
        const std::string all = scene_list_controls(win);
        return &win == op_music_win ? all.substr(0, all.find("CURRENTLY PLAYING")) : all;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.window);
        auto files = read_user_files();
        WNT_win& win = use(c.window);
        const std::string before = settings(win);
        scene_use_control(win, c.change);
        const std::string changed = settings(win);
        EXPECT_NE(changed, before);
        EXPECT_TRUE(read_user_files() == files) << "nothing is written without SAVE";
        scene_use_control(win, c.save);
        EXPECT_NE(read_user_files()[c.file], files[c.file]);
        files[c.file] = read_text(std::string("user/") + c.file);
        EXPECT_TRUE(read_user_files() == files) << "all other files are as before";
        EXPECT_TRUE(op_error_win->hidden);
        start_again();
        EXPECT_EQ(settings(use(c.window)), changed);
    }
}

TEST_F(options_windows, the_player_is_told_if_settings_cannot_be_saved) {
    std::filesystem::remove_all("user");  // settings are saved in this folder
    const std::pair<const char*, const char*> saves[] = {
        // each window with its button SAVE: "PANE:COMPONENT"
        {"video", "0:98"}, {"windows", "0:100"}, {"music", "0:26"}, {"sound", "1:20"},
        {"input", "2:20"}, {"keyboard", "2:20"}, {"skin", "1:0"},   {"preferences", "0:0"}};
    for (const auto& [window, save] : saves) {
        op_error_win->hidden = 1;
        use(window, {save});
        EXPECT_THAT(scene_list_error(*op_error_win), HasSubstr("could not be saved")) << window;
    }
    // "0:17=" sets for how many seconds errors are shown, and "0:100" is the button SAVE.
    op_error_win->hidden = 1;
    use("windows", {"0:17=0", "0:100"});
    EXPECT_TRUE(op_error_win->hidden) << "if errors are to be shown for 0 seconds, the window never opens";

    // The key "," saves the picture into the folder "snaps". Here a file has the name of this folder.
    use("windows", {"0:17=2"});
    op_toggle_options();
    std::filesystem::remove_all("snaps");
    write_text("snaps", "no folder");
    hand.key(SDL_SCANCODE_COMMA);
    EXPECT_THAT(scene_list_error(*scwn_error_win), HasSubstr("picture could not be saved"));
    scwn_error_win->hidden = 1;
}

TEST_F(options_windows, each_control_edits_its_own_setting) {
    OPT_user_options& user = op_user_options;
    OPT_window_options& window = op_window_options;
    OPT_input_options& input = op_input_options;
    const struct {
        const char* window;
        int slot;           // number of the control in the first pane
        double value;       // to which the test sets the control
        WNT_value setting;  // the variable that must then have this value
    } cases[] = {
        {"preferences", 50, 33, &user.min_vegetation_size},
        {"preferences", 51, 34, &user.min_animal_size},
        {"preferences", 52, 700, &user.vegetation_create},
        {"preferences", 53, 800, &user.asteroid_create},
        {"preferences", 54, 6'000, &user.fractal_texture_create},
        {"preferences", 55, 0, &user.high_altitude_detail},
        {"preferences", 57, 0, &user.render_clouds},
        {"preferences", 72, 0, &user.animated_adverts},
        {"preferences", 77, 1, &user.passive_pirates},
        {"preferences", 78, 1, &user.passive_aliens},
        {"windows", 18, 9, &window.message_seconds},
        {"input", 30, 1, &input.invert_pitch},
        {"input", 31, 1, &input.invert_yaw},
        {"input", 32, 1, &input.invert_roll},
        {"input", 33, 1, &input.atmosphere_auto_right},
        {"input", 40, 7, &input.mouse_dead_zone},
        {"input", 41, 8, &input.mouse_sensitivity},
        {"input", 42, 9, &input.wheel_sensitivity},
        {"input", 43, 777, &input.double_click_time},
        {"input", 47, 1, &input.invert_wheel},
        {"input", 48, 1, &input.right_click_control},
        {"input", 50, 11, &input.joystick_dead_zone},
        {"input", 51, 12, &input.twist_dead_zone},
        {"input", 52, 13, &input.joystick_sensitivity},
        {"input", 53, 14, &input.twist_sensitivity},
        {"input", 54, 1, &input.joystick_throttle},
        {"input", 55, 1, &input.invert_throttle},
        {"input", 65, 3, &input.pov_sensitivity},
        {"diagnostics", 10, 1, &ut_trace_to_file},
        {"diagnostics", 10, 0, &ut_trace_to_file},
        {"diagnostics", 11, double(!ut_trace_to_ring), &ut_trace_to_ring},
        {"diagnostics", 12, double(!ut_warnings_on), &ut_warnings_on},
    };
    for (const auto& c : cases) {
        EXPECT_NE(wn_get_value(c.setting), c.value) << c.window << " " << c.slot;
        EXPECT_TRUE(scene_set_control(use(c.window), 0, c.slot, c.value));
        EXPECT_EQ(wn_get_value(c.setting), c.value) << c.window << " " << c.slot;
    }
    use("video", {"0:31"});
    EXPECT_EQ(op_video_options.w_buffer, 0) << "this check box always switches itself off";
}

TEST_F(options_windows, changed_colours_and_light_are_seen_in_the_picture) {
    const struct {
        const char *what, *window, *control;  // the colour or light that this control of the window changes
    } cases[] = {
        {"frame", "windows", "0:0=255"},        {"fill", "windows", "0:5=90"},
        {"primary", "windows", "0:8=255"},      {"secondary", "windows", "0:12=255"},
        {"title", "windows", "0:22=0"},         {"push button", "windows", "0:25=255"},
        {"its edge", "windows", "0:28=255"},    {"text", "windows", "0:32=0"},
        {"darkening", "windows", "0:16=90"},    {"pointer", "windows", "0:36"},
        {"ambient", "preferences", "0:33=255"}, {"nebula", "preferences", "0:35=1"},
    };
    // Lets the game paint each planet within a single frame, so that planets don't change while pictures are
    // compared.
    op_user_options.near_planet_texels = 1'000'000;
    scene_run_frames(4);
    hand.move(600, 400);
    for (const auto& c : cases) {
        WNT_win& win = use(c.window);
        win.hidden = 1;  // only the menu and the planet can be seen
        const Pixels before = next_picture();
        ASSERT_TRUE(next_picture() == before) << c.what << ": nothing moves in the picture";
        scene_use_control(win, c.control);
        EXPECT_FALSE(next_picture() == before) << c.what;
    }
}

// Red, green and blue have a control each. The player can't choose the highest byte of a colour: it says how
// the colour is used, and has a fixed value for each colour.
TEST_F(options_windows, each_control_for_a_colour_sets_its_own_byte) {
    use("windows", {"0:4=1", "0:5=2", "0:6=3"});  // red, green and blue of the windows' background
    use("windows", {"0:0=4", "0:1=5", "0:2=6"});  // red, green and blue of the windows' frames
    EXPECT_EQ(op_window_options.fill, 0xfe010203);
    EXPECT_EQ(op_window_options.frame, 0x00040506u);
    EXPECT_EQ(op_window_options.text, 0xffffffff);
    EXPECT_EQ(op_window_options.title, 0xffffffff);
}

TEST_F(options_windows, the_menu_offers_to_begin_or_to_restart_the_game) {
    sc_screen_mode = SC_TITLE;
    EXPECT_THAT(scene_list_controls(use("menu")), HasSubstr("BEGIN GAME"));
    sc_screen_mode = SC_FLIGHT;
    EXPECT_THAT(scene_list_controls(use("menu")), HasSubstr("RESTART GAME"));
}

// "Lost" is a language whose files are gone: the texts stay English, but the setting isn't changed. "Probe"
// has only one text, the translation of "CLASH".
TEST_F(options_windows, the_saved_language_is_loaded_if_it_still_exists) {
    write_text("language/Probe/general/a.txt", "TEXT {CLASH} {DOPPELT}\n");
    ln_det_available_language_pack();
    for (const auto& [language, clash] : {std::pair("Lost", "CLASH"), std::pair("Probe", "DOPPELT")}) {
        ut_copy_text(op_user_options.language, sizeof op_user_options.language, language);
        op_init();
        use("menu");
        EXPECT_STREQ(ln_text("CLASH"), clash);
        EXPECT_STREQ(op_user_options.language, language);
    }
    lnld_load_language_pack("");  // English again
}

// ---- preferences and skin

// In the arcade mode, the player sees the ship from behind and above. Two sliders set how far behind the ship
// and how high above it the camera is.
TEST_F(options_windows, the_arcade_camera_and_the_top_speed_follow_their_sliders) {
    const HWSHT_ship& ship = hwsh_player();
    // Uses a control and returns how far the camera then is from the ship.
    const auto camera_distance_after = [&](const char* control) {
        use("preferences", {control});
        op_toggle_options();
        scene_run_frames(2);
        return mt_det_distance(sc_camera_pos, ship.object->position);
    };
    constexpr const char *DOUBLE_SPEED = "0:75=2", *ARCADE_MODE = "0:100", *MOST_HEIGHT = "0:101=100",
                         *MOST_DISTANCE = "0:102=100";
    const double top_speed = hwsh_det_top_speed(ship);
    double distance = camera_distance_after(DOUBLE_SPEED);  // small: the camera is still in the cockpit
    EXPECT_EQ(hwsh_det_top_speed(ship), 2 * top_speed);
    // Each of these controls must move the camera farther away.
    for (const char* control : {ARCADE_MODE, MOST_HEIGHT, MOST_DISTANCE}) {
        const double before = std::exchange(distance, camera_distance_after(control));
        EXPECT_GT(distance, before * 1.01) << control;
    }
}

// The check box "Hi-Res Texture" loads fine textures for the ground near the player.
TEST_F(options_windows, the_first_click_loads_fine_textures_and_the_second_removes_them) {
    EXPECT_EQ(op_user_options.surface_detail, -1) << "the player hasn't chosen yet, which counts as off";
    constexpr int HI_RES_TEXTURE = 56;
    WNT_win& win = use("preferences");
    EXPECT_EQ(wn_get_value(win.panes[0].components[HI_RES_TEXTURE].value), 0);
    for (const int wanted : {1, 0}) {
        scene_press_control(*scene_open_options("preferences"), 0, HI_RES_TEXTURE);
        EXPECT_EQ(op_user_options.surface_detail, wanted);
        for (const int slot : {BM_GROUND_CLOSE_UPS.first, BM_GROUND_CLOSE_UPS.last}) {
            EXPECT_EQ(bm_textures[slot].pixels != nullptr, wanted);
            EXPECT_EQ(bm_textures[slot].texture != nullptr, wanted);
        }
    }
}

TEST_F(options_windows, the_ship_gets_the_chosen_skin_immediately) {
    // Clicks a button that stops the ship from turning, because otherwise no two pictures of it are the same.
    WNT_win& win = use("skin", {"4:12"});
    const WNT_component& list = win.panes[3].components[0];  // the skins
    const auto ship_view = [&] {  // returns the part of the window that shows the ship
        main_step();
        return picture_part(win.x + 345, win.y + 25, win.x + 735, win.y + 345);
    };
    const Pixels before = ship_view();
    ASSERT_TRUE(ship_view() == before);
    scene_use_control(win, "3:0=3");  // selects row 3
    EXPECT_EQ(bm_textures[hwsh_player().ship.skin].path, std::string("textures/ships/") + list.rows[3].text);
    EXPECT_FALSE(ship_view() == before);
}

// ---- keys

// Gives a command the key of another command. If both commands work at the same time, the window must warn
// the player with the word "CLASH". On the galactic map, some keys work only while the camera is locked to a
// star, and others only while the camera is free.
TEST_F(options_windows, the_same_key_is_a_clash_only_if_both_commands_work_at_the_same_time) {
    const auto count_clashes = [] {  // returns how many commands have the warning "CLASH"
        int count = 0;
        for (const KBT_key_map* entry : kb_tables)
            for (; entry->action != -1; ++entry) count += entry->mark == KB_CLASH;
        return count;
    };
    enum { TACTICAL = 11, GALAXY = 15 };  // numbers of two tabs, which open pages of keys
    // The page GALAXY begins with the 8 keys that always work. Then follow the 6 keys for the locked camera,
    // and at last those for the free camera. Above each of these two groups are an empty row and a heading.
    constexpr int FIRST_LOCKED = 8 + 2, FIRST_FREE = FIRST_LOCKED + 6 + 2;
    const struct {
        const char* what;
        int tab, row, key;  // the command in this row of a page gets this key
    } cases[] = {
        {"a main key", TACTICAL, 0, DI_KEY_F1},
        {"twice on a page", TACTICAL, 0, kb_tactical_keys[1].key},
        {"twice for the free camera", GALAXY, FIRST_FREE, kb_galaxy_move_keys[1].key},
        {"a key that always works on the map", GALAXY, FIRST_LOCKED, kb_galaxy_keys[KB_GALAXY_OPTIONS].key},
    };
    WNT_win& win = use("keyboard");
    for (const auto& c : cases) {
        EXPECT_EQ(count_clashes(), 0);
        scene_press_control(win, 0, c.tab);
        // Each row has three controls: the command's name, its key, and a label for the warning.
        EXPECT_TRUE(scene_set_control(win, 1, 3 * c.row + 1, c.key));
        EXPECT_EQ(count_clashes(), 2) << c.what;
        EXPECT_STREQ(win.panes[1].components[3 * c.row + 2].caption, "CLASH") << c.what;
        scene_use_control(win, "2:21");  // the button that restores the default keys
        EXPECT_THAT(scene_list_controls(win), Not(HasSubstr("CLASH")));
    }
    constexpr int UNUSED_KEY = 83;  // no command has it
    kb_dock_keys[0].key = kb_galaxy_view_keys[0].key = kb_galaxy_move_keys[0].key = UNUSED_KEY;
    scene_press_control(win, 0, TACTICAL);
    scene_set_control(win, 1, 1, UNUSED_KEY);
    EXPECT_EQ(count_clashes(), 0) << "these commands never work at the same time";
}

// The key A starts the autopilot. Replaces it by the full stop of the number pad.
TEST_F(options_windows, a_new_key_for_the_autopilot_still_works_after_a_restart) {
    constexpr const char *TACTICAL_PAGE = "0:11", *SAVE = "2:20";
    WNT_win& win = use("keyboard", {TACTICAL_PAGE});
    int x, y;
    // Clicks the key of the autopilot.
    ASSERT_TRUE(scene_reach_control(win, 1, 3 * KB_TACTICAL_AUTOPILOT + 1, x, y));
    hand.click(x, y);
    hand.key(SDL_SCANCODE_KP_PERIOD);
    scene_use_control(win, SAVE);
    start_again();

    constexpr int MARS = 4;
    tg_target_planet = MARS;
    tg_set_target(TG_PLANET, pl_planets[MARS].object);
    hand.key(SDL_SCANCODE_A);
    EXPECT_EQ(hwsh_player().mode, HWSH_BY_HAND) << "the old key no longer starts the autopilot";
    hand.key(SDL_SCANCODE_KP_PERIOD);
    EXPECT_NE(hwsh_player().mode, HWSH_BY_HAND);
}

// ---- music and sounds

// Lets the game play this many frames of sound. Returns how loud they are, in decibels.
static double hear_decibels(Loopback& card, int frames) {
    std::vector<int16_t> heard;
    while (frames--) {
        mx_pump();
        const std::vector<int16_t> samples = card.hear();
        heard.insert(heard.end(), samples.begin(), samples.end());
    }
    return 20 * log10(level_of(heard).left + 1e-3);
}

TEST_F(options_windows, the_volume_of_a_track_changes_how_loud_it_is) {
    WNT_win& win = use("music");
    constexpr const char *PLAY = "0:24", *STOP = "0:25", *MUTE = "0:27";  // pane and number of each control
    // Starts the track again, uses a control and returns how loud the next 40 frames of music are.
    const auto play_with = [&](const char* control) {
        scene_use_control(win, STOP);
        card->hear(30);  // lets the last sounds die away
        scene_use_control(win, PLAY);
        scene_use_control(win, control);
        return hear_decibels(*card, 40);
    };
    // "0:22=" sets the volume. Below 0, the values are hundredths of a decibel. The highest value, 4,500,
    // makes the music 7 decibels louder than usual.
    const double usual = play_with("0:22=0");
    EXPECT_THAT(scene_list_controls(win), HasSubstr("Seconds"))
        << "the window shows how long the track has played";
    EXPECT_NEAR(play_with("0:22=-1000") - usual, -10, 1.5);
    EXPECT_NEAR(play_with("0:22=2250") - usual, 3.5, 1.5);
    EXPECT_NEAR(play_with("0:22=4500") - usual, 7, 1.5);
    EXPECT_LT(play_with(MUTE) - usual, -25);
    scene_use_control(win, STOP);
    constexpr int PLAYING = 29;  // the label with the name of the track
    EXPECT_STREQ(win.panes[0].components[PLAYING].caption, "None");
}

TEST_F(options_windows, changes_apply_only_to_the_selected_track) {
    const MXT_music_fx first = mx_tracks[0], second = mx_tracks[1];
    // Changes the first track, which is selected at the beginning. Then selects the second track.
    constexpr const char *VOLUME_300 = "0:22=-300", *DURATION_55 = "0:23=55", *LIFE_THEME_ON = "0:44=1",
                         *SECOND_TRACK = "0:10=1";
    WNT_win& win = use("music", {VOLUME_300, DURATION_55, LIFE_THEME_ON, SECOND_TRACK});
    EXPECT_EQ(mx_tracks[0].volume, -300);
    EXPECT_EQ(mx_tracks[0].duration, 55);
    EXPECT_EQ(mx_tracks[0].themes, first.themes | MX_LIFE);
    EXPECT_EQ(memcmp(&mx_tracks[1], &second, sizeof second), 0) << "the second track hasn't changed";
    // The slots of two controls: the list of tracks, and the duration of the selected track.
    constexpr int TRACKS = 10, DURATION = 23;
    EXPECT_EQ(wn_get_value(win.panes[0].components[DURATION].value), second.duration);
    EXPECT_THAT(win.panes[0].components[TRACKS].rows[0].text, HasSubstr("-300      55  "));
}

TEST_F(options_windows, without_tracks_the_music_window_has_only_a_message) {
    mx_stop_music_fx();
    mx_track_count = 0;
    op_init();
    EXPECT_EQ(scene_list_controls(use("music")),
              "0\t11\t2\tNO MIDI FILES FOUND IN THE 'MIDI' DIRECTORY\t0\n");
}

// The loudness is the fourth root of (100 * volume): 10 at the highest volume (100), and 8.41 at half of it
// (50). Each unit of loudness is 10 decibels, so half the volume is 15.9 decibels quieter.
TEST_F(options_windows, the_volume_of_a_sound_changes_how_loud_it_is) {
    use("music", {"0:27"});  // mutes the music
    WNT_win& win = use("sound");
    constexpr const char* VOLUME = "0:1";
    // Sets the volume of a sound, presses TEST and returns how loud the sound is.
    const auto test_with = [&](int volume) {
        scene_use_control(win, set(VOLUME, volume));
        card->hear(100);                // lets the last sound die away
        scene_use_control(win, "0:2");  // TEST
        return hear_decibels(*card, 5);
    };
    const double full = test_with(100);
    EXPECT_EQ(sx_settings.file[0].loudness, 10);
    EXPECT_NEAR(test_with(50) - full, -15.9, 1);
    test_with(1);
    EXPECT_NEAR(sx_settings.file[0].loudness, 3.162, 0.001);
}
