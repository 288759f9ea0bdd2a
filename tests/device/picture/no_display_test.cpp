// Without a display the game must end with a message, and never run where nobody can see it.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "device/picture/d3d_lib.h"

TEST(no_display, ends_the_game_with_a_message) {
    const auto open = [] {
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR"}) unsetenv(name);
        SDL_setenv("SDL_VIDEODRIVER", "", 1);   // SDL may have its own copy of the environment
        if (d3d_list_modes().empty()) exit(3);  // there must be modes even without a display
        exit(d3d_open({1280, 1024, 32}, true));
    };
    EXPECT_EXIT(open(), testing::ExitedWithCode(1), "No display found");
}
