// Many entries of menus name a key. On every screen with a menu bar, each of these keys must do the same as a
// click on its entry.
#include <set>

#include "support/dock.h"
#include "ui/help.h"
#include "ui/win_local.h"

namespace {

struct menu_keys : Docked {
    static inline std::set<WNT_win*> shown;  // the windows that were drawn in the last frame

    void SetUp() override {
        Docked::SetUp();
        wn_watch_drawing = [](const WNT_win& win) { shown.insert(const_cast<WNT_win*>(&win)); };
    }
    void TearDown() override {
        wn_watch_drawing = nullptr;
        kb_load_default_key_maps();
    }
    void look() {  // runs a frame and notes the windows that it draws
        shown.clear();
        main_step();
    }
    // Closes all windows except the menu bar, then calls `act`. Returns the windows that are open afterwards,
    // and whether the player's ship is still docked.
    template <typename Act>
    std::pair<std::set<WNT_win*>, bool> see(Act act) {
        for (WNT_win* win : shown) win->hidden = !win->menu_bar;
        hl_help_shown = hl_help_win->hidden = 0;
        act();
        look();
        const bool docked = player.mode == HWSH_DOCKED;
        if (!docked) scene_enter_earth_dock();
        return {shown, docked};
    }
    // Goes through the menus of the current screen. For each entry that names a key, checks that the key does
    // the same as a click on the entry. Returns the number of these entries.
    int check_and_count_keys() {
        look();
        const auto found = std::ranges::find_if(shown, [](const WNT_win* win) { return win->menu_bar; });
        if (found == shown.end()) return 0;
        const WNT_win& bar = **found;
        int count = 0;
        for (int group = 0; group < wn_count_menus(bar); ++group)
            for (int item = 0; item < wn_count_menu_items(bar, group); ++item) {
                const std::string text = wn_menu_text(bar, group, item);
                if (text.back() != '>') continue;
                // The name of the key stands in angle brackets at the end.
                const std::string name = text.substr(text.rfind('<') + 1, text.size() - text.rfind('<') - 2);
                const auto by_key = see([&] { hand.key(SDL_GetScancodeFromName(name.c_str())); });
                const auto by_mouse = see([&] {
                    for (const int i : {-1, item}) {  // -1: the menu's title, which opens the menu
                        const WNT_area area = wn_menu_area(bar, group, i);
                        hand.click(area.x + 20, area.y + 5);
                    }
                });
                EXPECT_EQ(by_key, by_mouse) << text;
                EXPECT_TRUE(by_key.first.size() > 1 || !by_key.second) << text << " does nothing";
                ++count;
            }
        return count;
    }
};

TEST_F(menu_keys, do_the_same_as_their_menu_entries_also_after_the_player_changes_keys) {
    constexpr struct {
        SDL_Scancode opens;  // the key that opens the screen; UNKNOWN is the dock, which is open already
        int entries;         // how many menu entries name a key
    } SCREENS[] = {{SDL_SCANCODE_UNKNOWN, 16}, {SDL_SCANCODE_F1, 5}, {SDL_SCANCODE_F2, 4},
                   {SDL_SCANCODE_F3, 8},       {SDL_SCANCODE_F6, 3}, {SDL_SCANCODE_F8, 1},
                   {SDL_SCANCODE_F9, 1},       {SDL_SCANCODE_F11, 7}};
    for (const bool changed : {false, true}) {
        if (changed) {
            // Changes the key for the help, and exchanges the first three keys of each table with the next
            // three.
            kb_main_keys[KB_MAIN_HELP].key = DI_KEY_J;
            for (KBT_key_map* table : {kb_info_keys, kb_dock_keys, kb_solar_map_keys, kb_galaxy_keys})
                for (int i = 0; i < 3; ++i) std::swap(table[i].key, table[i + 3].key);
        }
        for (const auto& screen : SCREENS) {
            SCOPED_TRACE(testing::Message() << "F key " << screen.opens << (changed ? ", changed" : ""));
            if (screen.opens) hand.key(screen.opens);
            EXPECT_EQ(check_and_count_keys(), screen.entries);
            sc_screen_mode = SC_DOCKED;  // goes back to the dock
        }
    }
}

}  // namespace
