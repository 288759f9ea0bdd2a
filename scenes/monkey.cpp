#include "scenes/monkey.h"

#include <algorithm>
#include <exception>
#include <fstream>
#include <random>
#include <utility>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "galaxy/jump.h"
#include "options/options_win.h"
#include "player/screen_mode.h"
#include "scenes/game_folder.h"
#include "scenes/monkey_local.h"
#include "scenes/rules.h"
#include "world/world.h"

Monkey_report monkey_report;
std::vector<WNT_win*> monkey_windows;

static std::mt19937 generator;

int monkey_pick(int count) {
    return int(generator() % uint32_t(std::max(count, 1)));
}

// ---- running a frame of an errand, and counting what happens in it

static uint32_t errand_end;  // frame in which the current errand is broken off
constexpr uint32_t NEVER = UINT32_MAX;
static uint32_t reload_frame = NEVER;  // frame in which the simulated player saves and loads

static void save_and_load() {
    reload_frame = NEVER;  // first, because saving and loading run frames, too
    try {
        pilot_save();
        pilot_wait(monkey_pick(100));
        pilot_load();
    } catch (const Pilot_stuck&) {  // some screens don't allow saving
    }
}

// When the time for the errand is over, throws Pilot_stuck instead of running the frame.
//
// Destructors can call this function while an exception is being thrown (std::uncaught_exceptions). It then
// neither saves nor throws, because a second exception would end the program.
static void run_frame() {
    if (main_frame_count == reload_frame && !std::uncaught_exceptions()) save_and_load();
    if (main_frame_count >= errand_end) {
        if (std::uncaught_exceptions()) return;  // the errand is already being broken off
        pilot_expect(false, "finish in time");   // throws Pilot_stuck
    }
    if (wn_hover.win == op_main_win && wn_hover.pane == 0 && wn_hover.component == OP_MENU_QUIT)
        SDL_FlushEvent(SDL_MOUSEBUTTONDOWN);  // never presses QUIT, which would end the run
    monkey_windows.clear();                   // main_step fills this list again
    main_step();
    scene_check_rules();
    ++monkey_report.frames[sc_screen_mode];
}

// The game calls this for each window that it draws.
static void note_window(const WNT_win& win) {
    std::erase(monkey_windows, &win);  // windows are drawn twice in a frame in which a game is loaded
    monkey_windows.push_back(const_cast<WNT_win*>(&win));
}

// The game calls the function behind the pointer sl_clear_selections each time it replaces the world, for
// example in a jump. During a run, this is note_new_world, which also calls the game's own function. That one
// is kept here.
static void (*game_clear_selections)();

static void note_new_world() {
    if (wn_busy_win == op_load_win)
        ++monkey_report.loads;
    else if (!wn_busy_win && hwsh_player().mode == HWSH_JUMPING_OUT)
        ++monkey_report.jumps;
    game_clear_selections();
}

// ---- a run

// Writes random settings files. They contain hidden settings (those that no window of the game offers), and
// some that let a player without money or rank see more of the game.
static void write_settings() {
    OPT_video_options video;
    video.cube_map = monkey_one_in(6);
    OPT_window_options window;
    window.plain_font = monkey_one_in(4);
    OPT_user_options user;
    user.grass = monkey_one_in(2);
    user.repair_always = monkey_one_in(3);
    user.no_surface_push = monkey_one_in(8);
    user.free_jumps = !monkey_one_in(4);
    user.destroy_key = monkey_one_in(2);
    user.any_rank = !monkey_one_in(4);
    ut_save_file("user/video.sav", &video, sizeof video);
    ut_save_file("user/window.sav", &window, sizeof window);
    ut_save_file("user/user.sav", &user, sizeof user);
}

static void start() {
    constexpr D3DT_mode MODES[] = {{640, 480, 32}, {800, 600, 32}, {1024, 768, 32}, {1280, 1024, 32}};
    constexpr int32_t FORTUNES[] = {10'000, 1'000'000, 100'000'000, INT32_MAX - 1'000};
    write_settings();
    const D3DT_mode any = monkey_pick_from(MODES);
    in_start(d3d_no_window ? &any : &MODES[0]);  // the smallest size if pictures are drawn, to save time
    hwsh_player().cash = monkey_pick_from(FORTUNES);
    rec_start("user/run.txt", hwsh_player().cash);
    pilot_frame = run_frame;
    wn_watch_drawing = note_window;
    game_clear_selections = std::exchange(sl_clear_selections, note_new_world);
    for (uint32_t mode = SC_FLIGHT; mode <= SC_DESIGN_MAIN; ++mode)
        if (mode != SC_BLANK) monkey_report.frames[mode] = 0;  // so that the report also lists unused screens
}

// Returns a random errand, as cards are drawn from a deck: each errand comes once before any of them comes
// again. The very first errand is always the first of the table.
static const Monkey_errand& choose_errand() {
    static std::vector<const Monkey_errand*> deck;  // the errands that haven't come yet
    if (deck.empty())
        for (const Monkey_errand& errand : monkey_errands) deck.push_back(&errand);
    std::swap(deck[size_t(main_frame_count ? monkey_pick(int(deck.size())) : 0)], deck.back());
    const Monkey_errand& errand = *deck.back();
    deck.pop_back();
    return errand;
}

// Most of the errors in this list say that the game has refused a name or design which the monkey has made
// up.
static bool is_explained(const std::string& entry) {
    constexpr const char* TEXTS[] = {
        "Refused Ship name",
        "Illegal template name",
        "Invalid animation name",
        "Unable to open File animations/",
        "Unable to open File ship_temps/",
        "frames, not 0",  // an animation without frames can't be saved
        "System Verification Failed",
        "Grass overflow",  // the game logs this on open grassland, which is no fault
    };
    const auto has = [&](const char* text) { return entry.find(text) != entry.npos; };
    return std::ranges::any_of(TEXTS, has) ||
           (has("Error loading File textures/templates/temp_") && has("No such file"));
}

Monkey_report scene_run_monkey(uint32_t seed, int frames) {
    generator.seed(seed);
    start();
    std::ofstream diary("user/errands.txt");
    while (int(main_frame_count) < frames) {
        const Monkey_errand& errand = choose_errand();
        // Travelling takes long, so a monkey that seldom travels leaves out most of the long errands, but
        // never the first one.
        constexpr int LONG = 2'000;  // frames
        if (seed >= MONKEY_FIRST_HOMEBODY && errand.patience > LONG && main_frame_count && !monkey_one_in(6))
            continue;
        const int patience = monkey_one_in(5) ? 1 + monkey_pick(errand.patience / 4) : errand.patience;
        errand_end = std::min(main_frame_count + uint32_t(patience), uint32_t(frames));
        const int frames_before = 2 + monkey_pick(1 + monkey_pick(patience));
        reload_frame = monkey_one_in(3) ? main_frame_count + uint32_t(frames_before) : NEVER;
        diary << main_frame_count << '\t' << errand.name << '\t' << std::flush;
        try {
            monkey_let_go();
            pilot_wait(1);
            errand.run();
            diary << "done\n";
        } catch (const Pilot_stuck& stuck) {
            diary << "failed to " << stuck.why;
        }
    }
    monkey_report.world = rec_det_world_sum();
    in_shut_down();
    monkey_report.errors = scene_list_errors();
    std::erase_if(monkey_report.errors, is_explained);
    return monkey_report;
}
