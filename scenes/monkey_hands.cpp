// monkey_hands.cpp: the monkey's random input: keys, clicks, and the use of windows and their controls.
#include <algorithm>
#include <set>

#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "scenes/hand.h"
#include "scenes/monkey_local.h"

static Hand hand{[] { pilot_frame(); }};
static Hand quick_hand{[] {}};  // its actions run no frame, but take effect in the next frame

constexpr int BUTTONS[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE};

static WNT_area whole_screen() {
    return {0, 0, d3d_screen_width, d3d_screen_height};
}

static void move_into(const WNT_area& area) {
    const int x = area.x + monkey_pick(area.width), y = area.y + monkey_pick(area.height);
    pilot_point_at(x, y);
    pilot_wait(1);
}

static void click_in(const WNT_area& area, int frames_down = 1) {
    move_into(area);
    hand.button(true);
    pilot_wait(frames_down - 1);
    hand.button(false);
}

static void drag(const WNT_area& from, const WNT_area& to, int button = SDL_BUTTON_LEFT) {
    move_into(from);
    hand.button(true, button);
    move_into(to);
    hand.button(false, button);
}

// ---- keys

// Returns mostly a key that has a meaning in the game. kb_tables lists these keys. It has a table for each
// group of commands, and an action below 0 marks the end of the table.
static SDL_Scancode pick_key() {
    // Table 0 has the keys that lead to other screens. They are seldom chosen, so that the monkey stays on a
    // screen for some time. Table 1, the keys for flying and fighting, is chosen as often as all the others
    // together.
    const int table = monkey_one_in(25) ? 0 : monkey_one_in(2) ? 1 : 2 + monkey_pick(KB_TABLES - 2);
    int count = 0;
    while (kb_tables[table][count].action >= 0) ++count;
    const int key = monkey_one_in(10) ? monkey_pick(256) : kb_tables[table][monkey_pick(count)].key;
    for (int code = 0; code < SDL_NUM_SCANCODES; ++code)
        if (di_key_of_scancode(code) == key) return SDL_Scancode(code);
    return SDL_SCANCODE_DELETE;  // the keyboard has no key with this number: uses DELETE instead
}

static void release_key(SDL_Scancode code) {
    pilot_hold(code, false);  // releases the key only if pilot_hold has pressed it
    const int key = di_key_of_scancode(code);
    const bool is_down = key && di_key_state[key];
    if (is_down) quick_hand.key(code);  // presses the key once more and then releases it
}

void monkey_let_go() {
    pilot_let_go();
    for (int code = 0; code < SDL_NUM_SCANCODES; ++code) release_key(SDL_Scancode(code));
    for (const int button : BUTTONS) quick_hand.button(false, button);
}

void monkey_mash(int times) {
    for (int i = 0; i < times; ++i) {
        pilot_hold(pick_key(), true);
        if (monkey_one_in(3)) quick_hand.button(true, monkey_pick_from(BUTTONS));
        if (monkey_one_in(4)) quick_hand.wheel(monkey_pick(21) - 10);
        move_into(whole_screen());
        pilot_wait(monkey_pick(monkey_one_in(6) ? 30 : 4));
        if (monkey_one_in(3) && i + 1 < times) continue;  // holds the keys, and presses others in addition
        monkey_let_go();
        pilot_wait(1);
    }
}

// ---- controls

// The text is often one that a careless program can't handle.
static std::string make_up_text() {
    constexpr const char* TEXTS[] = {"Sol", "Tern", "Sirius", "HIP 8102", "-1", "99999999999", "1e38",
                                     "nan", "%s%n", "../x",   "a/b",      " ",  "{\"#",        ""};
    if (!monkey_one_in(3)) return monkey_pick_from(TEXTS);
    std::string text;
    for (int i = monkey_pick(monkey_one_in(3) ? 120 : 8); i > 0; --i) text += char(' ' + monkey_pick(95));
    return text;
}

static void edit_text() {
    constexpr SDL_Scancode KEYS[] = {SDL_SCANCODE_HOME, SDL_SCANCODE_END,      SDL_SCANCODE_LEFT,
                                     SDL_SCANCODE_UP,   SDL_SCANCODE_DELETE,   SDL_SCANCODE_RIGHT,
                                     SDL_SCANCODE_DOWN, SDL_SCANCODE_BACKSPACE};
    for (int i = monkey_pick(3); i > 0; --i) hand.key(monkey_pick_from(KEYS));
    if (monkey_one_in(2)) {          // deletes the old text
        constexpr int LONGEST = 25;  // characters; few texts are longer
        hand.key(SDL_SCANCODE_END);
        for (int i = 0; i < LONGEST; ++i) quick_hand.key(SDL_SCANCODE_BACKSPACE);
        pilot_wait(4);  // frames, in which the game handles these keys
    }
    const std::string text = make_up_text();
    for (size_t at = 0; at < text.size(); at += 20) {  // types 20 characters in each frame
        di_type_text(text.substr(at, 20).c_str());
        pilot_wait(1);
    }
    if (!monkey_one_in(4)) hand.key(SDL_SCANCODE_RETURN);
}

// Uses the control that lies at a random point of the area. If another window covers the area, this is a
// control of that window.
static void use(const WNT_area& area) {
    move_into(area);
    if (monkey_one_in(10)) return hand.wheel(monkey_pick(7) - 3);
    const WNT_hover below = wn_hover;  // the control under the mouse
    const int kind =
        below.win && below.pane >= 0 ? below.win->panes[below.pane].components[below.component].kind : 0;
    hand.button(true);
    if (kind) ++monkey_report.uses[kind];
    if (kind == WN_SLIDER || kind == WN_REAL_SLIDER) {  // drags the slider, often beyond its ends
        if (monkey_one_in(2)) move_into({area.x - area.width, area.y, 3 * area.width, 1});
    }
    if (monkey_one_in(12)) pilot_wait(20);  // holds the button long enough to make it repeat
    hand.button(false);
    if (!wn_busy_win) return;  // no window waits for more input
    if (kind == WN_CHOICE) {
        const WNT_pane& pane = below.win->panes[below.pane];
        const WNT_component& choice = pane.components[below.component];
        click_in(wn_choice_list_area(choice, wn_component_on_screen(*below.win, pane, choice)));
    } else if (kind == WN_KEY_FIELD) {
        hand.key(pick_key());
    } else if (wn_busy_win->input_state == WN_EDITING) {
        edit_text();
    }
}

// First chooses the kind of control, so that rare kinds are used as often as frequent ones.
static void use_control(WNT_win& win) {
    std::map<int, std::vector<std::pair<int, int>>> kinds;  // for each kind, pane and slot of its controls
    for (int pane = 0; pane < WN_PANES; ++pane) {
        const WNT_pane& p = win.panes[pane];
        if (!wn_pane_is_visible(win, p)) continue;
        if (p.kind == WN_EDITABLE_TEXT) kinds[0].push_back({pane, -1});  // -1: the whole pane is a text field
        for (int i = 0; p.kind == WN_COMPONENTS && i < WN_MAX_COMPONENTS; ++i)
            if (wn_takes_mouse(p.components[i])) kinds[p.components[i].kind].push_back({pane, i});
    }
    if (kinds.empty() || win.hidden || win.rolled_up) return click_in(wn_window_area(win));
    const auto [pane, component] =
        monkey_pick_from(std::next(kinds.begin(), monkey_pick(int(kinds.size())))->second);
    try {
        use(component < 0 ? wn_pane_area(win, win.panes[pane]) : pilot_reach(win, pane, component));
    } catch (const Pilot_stuck&) {  // the control can't be scrolled into sight
        pilot_wait(1);
    }
}

void monkey_use_controls(WNT_win& win, int times) {
    for (int i = 0; i < times && !win.hidden; ++i) use_control(win);
}

// ---- windows

static std::set<const WNT_win*> shrunk;  // windows that use_frame has resized

static void use_frame(WNT_win& win) {
    const WNT_area all = wn_window_area(win), pane = wn_pane_area(win, win.panes[monkey_pick(WN_PANES)]);
    const WNT_area around = {all.x - 50, all.y - 50, all.width + 100, all.height + 100};
    switch (monkey_pick(8)) {
        case 0: return click_in(wn_close_button_area(win));
        case 1: return click_in(wn_roll_button_area(win));
        case 2:  // moves the window by its caption bar
            return drag({all.x, all.y, all.width, WN_CAPTION_BAR}, {all.x, 20, all.width, 200});
        case 3:  // changes the size; monkey_close_windows later enlarges the windows in `shrunk`
            shrunk.insert(&win);
            return drag(wn_resize_corner_area(win), around);
        case 4:  // drags the scroll bar at the right edge of a pane
            return drag({pane.x + pane.width, pane.y, WN_SPRITE_SIZE, pane.height}, around);
        case 5: return move_into(all), hand.wheel(monkey_pick(21) - 10);
        default: return drag(pane, around, monkey_pick_from(BUTTONS));
    }
}

void monkey_choose_from_menu() {
    const auto found = std::ranges::find(monkey_windows, 1, &WNT_win::menu_bar);
    if (found == monkey_windows.end() || !wn_count_menus(**found)) return;
    const WNT_win& bar = **found;
    const int group = monkey_pick(wn_count_menus(bar));
    drag(wn_menu_area(bar, group, -1),
         wn_menu_area(bar, group, monkey_pick(wn_count_menu_items(bar, group))));
}

void monkey_use_windows(int times) {
    for (int i = 0; i < times; ++i) {
        std::vector<WNT_win*> open = monkey_windows;
        // Leaves out menu bars, and messages that close after a while.
        std::erase_if(open, [](const WNT_win* win) { return win->menu_bar || win->time_out; });
        const int what = monkey_pick(20);  // the limits below decide how often each action is chosen
        if (what < 3) {
            monkey_choose_from_menu();
        } else if (what < 4) {
            monkey_mash(1);
        } else if (what < 6 || open.empty()) {
            click_in(whole_screen());
        } else if (what < 8) {
            use_frame(*monkey_pick_from(open));
        } else {
            // Mostly uses the front window, which is the last in the list.
            use_control(monkey_one_in(3) ? *monkey_pick_from(open) : *open.back());
        }
    }
}

void monkey_end_editing() {
    if (wn_busy_win) hand.key(SDL_SCANCODE_RETURN);
    // In a large text field, Return only begins a new line. A click always ends the input.
    if (wn_busy_win) pilot_click_at(d3d_screen_width - 1, 0);
}

void monkey_close_windows() {
    const std::vector<WNT_win*> open = monkey_windows;
    // From front to back, because a click reaches only the window in front.
    for (auto each = open.rbegin(); each != open.rend(); ++each) {
        WNT_win& win = **each;
        if (win.menu_bar || win.hidden) continue;
        if (win.rolled_up) click_in(wn_roll_button_area(win));
        // A small window would be of no use later: moves it to the upper left, and drags its lower right
        // corner to that of the screen.
        if (shrunk.erase(&win)) {
            drag({win.x + WN_SPRITE_SIZE, win.y, 1, WN_CAPTION_BAR}, {20, 20, 1, 1});
            drag(wn_resize_corner_area(win), {d3d_screen_width - 1, d3d_screen_height - 1, 1, 1});
        }
        if (wn_close_button_area(win).width) click_in(wn_close_button_area(win));
    }
}
