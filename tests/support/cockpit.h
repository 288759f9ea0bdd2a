// cockpit.h: an empty scene at 1024 x 768 for tests that use the screens of the cockpit with keys and mouse.
#pragma once
#include "career/economy.h"
#include "device/input/key_codes.h"
#include "scenes/controls.h"
#include "support/stage.h"

struct Cockpit : Stage {
    static void SetUpTestSuite() {
        Stage::SetUpTestSuite();
        play("screen 1024 768");
    }
    static void frames(int count) { play("frames " + std::to_string(count)); }
    // Holds a key down for `count` frames.
    static void hold(int key, int count) {
        play("key " + std::to_string(key) + " 1");
        frames(count);
        play("key " + std::to_string(key) + " 0");
    }
    // Presses a key for one frame, then waits until the game accepts the next key.
    static void press(int key) {
        hold(key, 1);
        frames(5);
    }
    static void point(int x, int y) {
        play("mouse " + std::to_string(x) + " " + std::to_string(y) + "\nframes 2");
    }
    static void click(int x, int y) {
        play("click " + std::to_string(x) + " " + std::to_string(y) + "\nframes 1");
    }
    // Sets how many pieces of an equipment the player's ship has. `item` is HWSH_SHIELD_UNITS and so on.
    static void equip(int item, int count = 1) {
        play("supply player with " + std::to_string(count) + " " + ec_find_good_name(EC_EQUIPMENT, item));
    }
    static HWSHT_ship& add(const MTT_vector& position, const char* design = "Tern") {
        return *scene_add_ship(design, 3, position);
    }
    // Presses the button with this caption. Returns false if the window has no such button.
    static bool use(WNT_win* win, const std::string& caption) {
        for (int pane = 0; pane < WN_PANES; ++pane)
            for (int i = 0; i < WN_MAX_COMPONENTS; ++i)
                if (win->panes[pane].components[i].caption == caption && scene_press_control(*win, pane, i))
                    return true;
        return false;
    }
};
