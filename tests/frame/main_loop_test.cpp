// The main loop of the whole game, in real time but without a screen.
#include "frame/main_loop.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <ctime>
#include <vector>

#include "base/clock.h"
#include "base/system.h"
#include "device/input/di_lib.h"
#include "frame/init.h"
#include "player/screen_mode.h"
#include "scenes/game.h"

struct main_loop : testing::Test {
    static void SetUpTestSuite() {
        scene_start_game(320, 240);
        // On this screen the game draws nothing. Without a graphics card, drawing would take too long.
        sc_screen_mode = SC_BLANK;
    }
    static void TearDownTestSuite() { in_shut_down(); }
};

TEST_F(main_loop, a_frame_takes_30_ms_and_uses_the_processor_for_a_part_of_it) {
    constexpr int FRAMES = 25;
    main_step();
    SDL_InitSubSystem(SDL_INIT_TIMER);
    // Closes the game's window when the time of 25 frames has passed.
    SDL_AddTimer(
        FRAMES * MAIN_FRAME_MS,
        [](uint32_t, void*) {
            SDL_Event quit{};
            quit.type = SDL_QUIT;
            SDL_PushEvent(&quit);
            return 0u;
        },
        nullptr);
    std::vector<DIT_frame_input> frames;  // gets the time and the input of each frame
    di_record_input(&frames);
    timespec before, after;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &before);
    main_run();  // returns when the window is closed
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &after);
    di_record_input(nullptr);

    for (size_t i = 1; i < frames.size(); ++i)
        EXPECT_GE(frames[i].frame_ms - frames[i - 1].frame_ms, uint32_t(MAIN_FRAME_MS)) << i;
    EXPECT_LE(frames.size(), size_t(FRAMES + 2));
#ifndef CORVANE_SANITIZE
    // Half the frames are enough, because the computer may be busy with other programs.
    EXPECT_GE(frames.size(), size_t(FRAMES / 2));
    // How many seconds the processor has worked for the game: at most 60 % of the time.
    const double busy = double(after.tv_sec - before.tv_sec) + 1e-9 * double(after.tv_nsec - before.tv_nsec);
    EXPECT_LT(busy, 0.6 * FRAMES * MAIN_FRAME_MS / 1'000);
#endif
}

TEST_F(main_loop, seconds_and_frame_rate_follow_the_clock) {
    uint32_t ms = main_frame_ms;
    const auto run = [&ms](int frames, int step) {  // `step`: milliseconds for each frame
        for (int i = 0; i < frames; ++i) main_frame(ms += uint32_t(step), 0);
    };
    run(1, 10'000);  // a frame that lasts 10 seconds: the game's clock moves on by only 1 second
    const uint32_t start = main_seconds;
    run(100, 30);
    EXPECT_EQ(main_seconds - start, 3u);
    EXPECT_NEAR(main_fps, 33, 1);
    run(100, 50);
    EXPECT_EQ(main_seconds - start, 8u);
    EXPECT_EQ(main_fps, 20);
    main_seconds = 0;  // a jump to another star does this
    run(40, 50);
    EXPECT_EQ(main_seconds, 2u);
}

static void push_key(SDL_Scancode code, bool down) {
    SDL_Event e{};
    e.type = down ? SDL_KEYDOWN : SDL_KEYUP;
    e.key.keysym.scancode = code;
    SDL_PushEvent(&e);
}

// The space bar pauses the game and lets it go on.
TEST_F(main_loop, a_key_acts_once_however_long_it_is_held) {
    main_step();
    ASSERT_FALSE(ct_paused);
    // The player presses and releases the key between two frames. The game must still notice it, for one
    // frame.
    push_key(SDL_SCANCODE_SPACE, true);
    push_key(SDL_SCANCODE_SPACE, false);
    for (int i = 0; i < 5; ++i) {
        main_step();
        EXPECT_TRUE(ct_paused);
        EXPECT_EQ(di_key_held(DI_KEY_SPACE), i == 0);
    }
    push_key(SDL_SCANCODE_SPACE, true);  // now the key is held
    for (int i = 0; i < 5; ++i) {
        main_step();
        EXPECT_FALSE(ct_paused);
        EXPECT_TRUE(di_key_held(DI_KEY_SPACE));
    }
    push_key(SDL_SCANCODE_SPACE, false);
    main_step();
    EXPECT_FALSE(di_key_held(DI_KEY_SPACE));
}

// F5 opens and closes the tactical screen. A worn key can report two presses for one. So for three frames
// after it has opened a screen, the game ignores the keys that open and close screens.
TEST_F(main_loop, a_screen_key_that_bounces_does_not_close_its_screen_again) {
    const auto press_f5 = [] {  // also runs a frame
        push_key(SDL_SCANCODE_F5, true);
        push_key(SDL_SCANCODE_F5, false);
        main_step();
    };
    press_f5();
    EXPECT_EQ(sc_screen_mode, SC_TACTICAL);
    main_step();
    press_f5();
    EXPECT_EQ(sc_screen_mode, SC_TACTICAL) << "two frames after the first press, the key must be ignored";
    main_step();
    press_f5();
    EXPECT_EQ(sc_screen_mode, SC_DOCKED) << "four frames after the first press, the key closes the screen";
}
