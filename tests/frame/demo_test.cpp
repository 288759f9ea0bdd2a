// One real frame with everything in it: 3D, a darkening window over it, a 3D view in that, a sprite on top.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

#include "device/bmp.h"
#include "device/music_fx.h"
#include "device/system.h"
#include "frame/clock.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "options/options.h"
#include "support/picture.h"

static void press(SDL_Scancode key) {
    for (const uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event e{};
        e.type = type;
        e.key.keysym.scancode = key;
        SDL_PushEvent(&e);
    }
}

static std::vector<uint32_t> read_screenshot(const std::string& name) {
    BMT_texture picture = {};
    bm_read_bmp_file(("snaps/" + name).c_str(), true, false, picture);
    const std::vector<uint32_t> pixels(picture.pixels, picture.pixels + picture.width * picture.height);
    free(picture.pixels);
    return pixels;
}

TEST(demo, layers_lie_in_order_and_screenshots_show_them) {
    const D3DT_mode mode = {1280, 1024, 32};
    for (const std::string& old : sy_list_files("snaps", "", "")) remove(("snaps/" + old).c_str());
    in_start(&mode);
    main_step();
    press(SDL_SCANCODE_COMMA);
    press(SDL_SCANCODE_PERIOD);
    main_step();

    std::vector<uint32_t> picture;
    d3d_read_picture(picture);
    const std::vector<uint32_t> plain = read_screenshot("screen0.bmp"),
                                whole = read_screenshot("screen1.bmp");
    EXPECT_TRUE(whole == picture);

    const auto at = [](int x, int y) { return size_t(y) * 1280 + size_t(x); };
    // Between the window's panes and its edge the planet shows, darkened.
    const auto green = [](uint32_t colour) { return int(colour >> 8 & 255); };
    size_t brightest = at(404, 300);
    for (int y = 300; y < 480; ++y)
        for (int x = 404; x < 416; ++x)
            if (green(plain[at(x, y)]) > green(plain[brightest])) brightest = at(x, y);
    ASSERT_GT(green(plain[brightest]), 60);
    EXPECT_NEAR(green(whole[brightest]), green(plain[brightest]) * op_window_options.darkening / 100, 2);
    // The view inside covers what lies below it, and the sight the view.
    EXPECT_TRUE(picture_near(whole[at(70, 210)], 0x02030a));
    int planet = 0, sight = 0;
    for (int y = 260; y < 410; ++y)
        for (int x = 160; x < 300; ++x) {
            sight += whole[at(x, y)] == 0xffd070;
            planet += green(whole[at(x, y)]) > 100;
        }
    EXPECT_EQ(sight, 4 * 12);
    EXPECT_GT(planet, 2'000);

    while (main_frame_count < 25) main_step();
    EXPECT_GE(mx_current_track, 0) << "no music";
    in_shut_down();
}
