// designers.h: for tests that use a designer (a screen for designing ships, textures and so on) in the
// running game, without a window on the desktop.
#pragma once
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "designers/designers.h"
#include "planets/texture/texture_utility.h"
#include "scenes/controls.h"
#include "scenes/designers.h"
#include "scenes/hand.h"
#include "support/control_words.h"
#include "support/own_game.h"

// Makes the textures of bodies and nebulae 64 pixels wide, so that a jump to another star takes less time.
inline void paint_the_world_small() {
    for (const auto set_size :
         {txut_set_planet_text_size, txut_set_sys_planet_text_size, txut_set_atmos_text_size,
          txut_set_nebula_text_size, txut_set_sun_text_size, txut_set_near_planet_text_size})
        set_size(64);
}

struct Designer_test : testing::Test {
    static inline Own_game* game;
    Hand hand{[] { scene_run_frames(1); }};

    static void SetUpTestSuite() {
        d3d_no_window = true;
        game = new Own_game;
        scene_remove_other_ships();
        paint_the_world_small();
        settle_at_luna();
    }
    static void TearDownTestSuite() { delete game; }
    // Presses or sets these controls of one window, one after the other. Each text names a control, such as
    // "0:10=3" (control_words.h).
    static void use(const char* window, std::initializer_list<std::string> controls) {
        for (const std::string& control : controls)
            EXPECT_TRUE(scene_use_control(scene_find_designer_window(window), control));
    }
};

// Expects that each control of the window edits a variable of its own. If two controls edit the same
// variable, one of them has been connected to it by mistake.
inline void expect_own_values(const WNT_win& win) {
    std::map<const void*, std::string> captions;  // address of each variable, and the control that edits it
    for (const WNT_pane& pane : win.panes)
        for (int slot = 0; pane.kind == WN_COMPONENTS && slot < WN_MAX_COMPONENTS; ++slot) {
            const WNT_component& control = pane.components[slot];
            if (!wn_in_use(control) || !control.value.at) continue;  // the control edits no variable
            const auto [other, is_new] = captions.emplace(control.value.at, control.caption);
            EXPECT_TRUE(is_new) << win.name << ": " << control.caption << " in slot " << slot << " edits "
                                << other->second;
        }
}

// Presses the buttons and check boxes in all windows of a designer, but only those whose caption `wanted`
// accepts.
inline void press_buttons(const DST_designer& designer, bool (*wanted)(std::string_view)) {
    for (WNT_win* win : std::vector(designer.windows.begin(), designer.windows.end()))
        for (int pane = 0; pane < WN_PANES; ++pane)
            for (int slot = 0; win->panes[pane].kind == WN_COMPONENTS && slot < WN_MAX_COMPONENTS; ++slot) {
                const WNT_component& c = win->panes[pane].components[slot];
                const bool button = c.kind == WN_BUTTON || c.kind == WN_PUSH_BUTTON ||
                                    c.kind == WN_OPTION_OFF || c.kind == WN_CHECK_BOX;
                if (button && wanted(c.caption)) scene_press_control(*win, pane, slot);
            }
}
