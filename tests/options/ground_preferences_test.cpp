// The settings in the window PREFERENCES that change how a planet's surface looks or loads.
#include <gtest/gtest.h>

#include <memory>

#include "base/options.h"
#include "life/animals/herds.h"
#include "options/options_win.h"
#include "scenes/controls.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/options.h"
#include "scenes/patience.h"
#include "support/control_words.h"
#include "support/own_game.h"
#include "support/picture.h"
#include "surface/fractal.h"

constexpr int SOL = 0, EARTH = 3;  // Hipparcos number and body number
constexpr double SUN_HEIGHT = 40;  // degrees above the horizon

struct ground_preferences : testing::Test {
    static inline std::unique_ptr<Own_game> game;
    static void SetUpTestSuite() {
        game = std::make_unique<Own_game>();
        scene_enter_ground(SOL, EARTH);
    }
    static void TearDownTestSuite() { game.reset(); }
    void TearDown() override { op_options_active = 0; }

    // Sets a control of the window: "0:51=50" sets control 51 in pane 0 to 50.
    static void use(const std::string& control) {
        EXPECT_TRUE(scene_use_control(*scene_open_options("preferences"), control));
    }
};

TEST_F(ground_preferences, some_settings_change_the_picture_immediately) {
    const struct {
        const char* what;
        const char *change, *restore;  // settings like "0:51=50": control 51 in pane 0 gets the value 50
        double height, pitch;          // of the ship above the ground, and how many degrees it looks down
        bool keeps_colours;            // the land gets more or less detail, but no other colours
    } cases[] = {
        {"Hi Altitude Detail", "0:55=0", "0:55=1", 30'000, 80, true},
        {"Hi-Res Texture", "0:56=1", "0:56=0", 2'000, 40, true},
        {"Ambient Light Level", "0:33=200", "0:33=64", 2'000, 40, false},
    };
    const auto draw = [] {
        scene_draw_world();
        return picture_part(0, 0, 800, 600);
    };
    for (const auto& c : cases) {
        scene_view_ground(SCENE_GRASSLAND, c.height, c.pitch, SUN_HEIGHT);
        const std::vector<uint32_t> before = draw();
        // Returns how many pixels differ from the first picture by more than `tolerance`, 0 to 255.
        const auto count_changed = [&](int tolerance) {
            const std::vector<uint32_t> now = draw();
            int changed = 0;
            for (size_t i = 0; i < now.size(); ++i) changed += !picture_near(now[i], before[i], tolerance);
            return changed;
        };
        const int by_animals = count_changed(0);  // pixels that change only because animals move
        use(c.change);
        EXPECT_GT(count_changed(0), 10'000 + 3 * by_animals) << c.what << ": animals can't change so much";
        if (c.keeps_colours) {
            EXPECT_LT(count_changed(30), 5'000) << c.what;
        }
        use(c.restore);
    }
}

TEST_F(ground_preferences, the_least_sizes_leave_out_distant_trees_and_animals) {
    scene_view_ground(SCENE_GRASSLAND, 100, 15, SUN_HEIGHT);  // 100 units up, looking 15 degrees down
    const auto count_triangles = [] {
        const uint32_t before = d3d_counts.triangles;
        scene_draw_world();
        return d3d_counts.triangles - before;
    };
    count_triangles();  // drawing also counts the animals that are near enough to move (`awake`)
    const int animals = fran_counts.awake;
    use("0:51=50");  // leaves out animals with a radius of up to 50 pixels in the picture
    const uint32_t triangles = count_triangles();
    EXPECT_LT(fran_counts.awake * 2, animals);
    use("0:50=50");  // leaves out trees with a radius of up to 50 pixels
    EXPECT_LT(count_triangles(), triangles * 0.95);
}

TEST_F(ground_preferences, other_settings_decide_how_much_is_loaded_in_each_frame) {
    // The game loads a surface in several phases, with a step in each frame. Changes a setting, loads Earth's
    // surface again, and returns how many steps the given phase took.
    const auto steps_in = [](FRT_phase phase, const std::string& setting) {
        use(setting);
        scene_enter_ground(SOL, EARTH);
        scene_hold_ship(SCENE_GRASSLAND, fr_planet->terrain_height);
        int steps = 0;
        scene_repeat_until([] { return !fr_load_pending; },
                           [&] {
                               steps += fr_fractal_state == phase;
                               frsd_cull_sd_fractal_poly_faces();  // does the next step of loading
                           });
        return steps;
    };
    // "0:54" is control 54 in pane 0: how many pixels of the ground are painted in a step. "0:52" is for the
    // number of plants made in a step.
    constexpr const char *PIXELS = "0:54", *PLANTS = "0:52";
    const int slow_picture = steps_in(FR_PHASE_PAINT_PLANET, set(PIXELS, 10'000));
    EXPECT_LT(steps_in(FR_PHASE_PAINT_PLANET, set(PIXELS, 60'000)) * 3, slow_picture);
    const int slow_trees = steps_in(FR_PHASE_VEGETATION, set(PLANTS, 600));
    EXPECT_LT(steps_in(FR_PHASE_VEGETATION, set(PLANTS, 20'000)), slow_trees);
}
