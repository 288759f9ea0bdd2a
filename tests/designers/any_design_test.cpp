// Sets the controls of the ship designer and of the texture designer at random. The game must be able to
// build, save and load every ship and texture that the player can design.
#include <cmath>
#include <random>

#include "base/options.h"
#include "designers/designers.h"
#include "designers/ship/ship_designer.h"
#include "designers/texture/texture_designer.h"
#include "player/screen_mode.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "support/designers.h"
#include "support/models.h"
#include "ui/win_local.h"

struct any_design : Designer_test {};

// Gives about one in `one_in` sliders, spins (numbers with arrows beside them) and check boxes of a window a
// random value. In half of the cases it is the lowest or highest value of the control.
static void shake_controls(WNT_win& win, std::mt19937& dice, unsigned one_in) {
    for (int pane = 0; pane < WN_PANES; ++pane)
        for (int slot = 0; win.panes[pane].kind == WN_COMPONENTS && slot < WN_MAX_COMPONENTS; ++slot) {
            const WNT_component& c = win.panes[pane].components[slot];
            if (!wn_in_use(c) || !c.value.at || dice() % one_in) continue;
            // 0 is the control's lowest value and 1 its highest. The random numbers go beyond both, and are
            // then cut: so these two values come often.
            const double share = std::clamp(int(dice() % 200) - 50, 0, 100) / 100.0;
            wn_set_value(c.value,
                         c.kind == WN_CHECK_BOX ? share : c.minimum + share * (c.maximum - c.minimum));
            wn_run_callback(win, pane, slot);
        }
}

// Designs 1,000 ships at random. No model may be left over at the end.
TEST_F(any_design, of_a_ship_can_be_built_and_saved_and_loaded) {
    enum { REGENERATE = 6, GENERATE, SAVE, LOAD };  // buttons
    static SDSHT_ship_temp& design = sdsh_ship_temp;
    ds_enter(SC_SHIP_DESIGNER);
    std::mt19937 dice(1);
    // Presses a button. Returns whether there was no error and the ship has sensible values.
    const auto press = [](int slot) {
        wn_run_callback(*sdshwn_main_win, 0, slot);
        return ds_error_win->hidden && std::isfinite(design.hull_radius) && design.ship.cargo_capacity >= 0;
    };
    sdsh_free_ship_poly_defs(design.ship);  // so that the count doesn't depend on the ship that is shown
    const int models = count_models();
    for (int i = 0; i < 1'000; ++i) {
        sdshwn_ship_type = i % SDSH_TYPES;
        ASSERT_TRUE(press(GENERATE));
        const unsigned one_in = 1 + i % 7 * 6;  // changes all controls, or one in 7, 13… or 37
        for (WNT_win* win : sdshwn_windows) shake_controls(*win, dice, one_in);
        strcpy(design.ship.name, "any");
        // Every second ship is saved without building its changed model first.
        ASSERT_TRUE(i % 2 == 0 || press(REGENERATE)) << i;
        ASSERT_TRUE(press(SAVE) && press(LOAD)) << i << scene_list_error(*ds_error_win);
    }
    sdsh_free_ship_poly_defs(design.ship);
    EXPECT_EQ(count_models(), models);
}

TEST_F(any_design, of_a_texture_can_be_painted_and_saved_and_loaded) {
    ds_enter(SC_TEXTURE_DESIGNER);
    std::mt19937 dice(1);
    constexpr int SMALL = 128;  // pixels: small textures are painted faster
    op_video_options.designer_edge = SMALL;
    txut_set_design_text_size(SMALL);
    for (int i = 0; i < 100; ++i) {
        const unsigned one_in = 1 + i % 3;  // changes all controls, or one in two or three
        for (WNT_win* win : txwn_windows) shake_controls(*win, dice, one_in);
        // Controls, as "PANE:CONTROL". A band is a colour of the texture's palette.
        constexpr const char *ADD_BAND = "3:41", *PAINT_SMALL = "0:105", *NAME = "0:101", *SAVE = "0:102",
                             *LOAD = "0:103";
        use("TEXTURE 1", {ADD_BAND});
        use("TEMPLATE FILES", {PAINT_SMALL, set(NAME, "any"), SAVE, LOAD});
        ASSERT_EQ(scene_list_error(*ds_error_win), "") << i;
    }
}
