// win_menu.cpp: menu bars at the top of the screen. A menu opens below its caption.
#include <algorithm>
#include <cstring>
#include <string>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_local.h"

constexpr int ITEM_HEIGHT = 17;  // pixels
constexpr int MAX_GROUPS = 100, MAX_ITEMS = 100;
constexpr int NO_PANE = 0;  // a menu bar has no panes, and nothing reads this index

// The menus of one bar. A "group" is a menu with its caption in the bar and its items.
struct WNT_menu {
    struct Group {
        char caption[40];
        int32_t x;             // where the caption begins, in pixels from the left
        int32_t first, count;  // the menu's items in `items`
    } groups[MAX_GROUPS];
    struct Item {
        char caption[60];
        // What happens when the player chooses the item. Only one of these three pointers is set.
        WNT_win* window;
        void (*callback)();
        void (*choose)(uint32_t number);
        uint32_t number;  // passed to `choose`
    } items[MAX_ITEMS];
    int32_t group_count, item_count;
    const KBT_key_map* keys;  // hot keys of the screen that shows this menu bar; may be null
};

// ---- building
void wn_set_menu_bar(WNT_win& bar, const KBT_key_map* keys) {
    wn_init_window(bar);
    bar.menu_bar = 1;
    if (!bar.menu) bar.menu = static_cast<WNT_menu*>(in_malloc(sizeof(WNT_menu), "Menu Bar"));
    bar.menu->group_count = bar.menu->item_count = 0;
    bar.menu->keys = keys;
}

void wn_add_menu(WNT_win& bar, int x, const char* caption) {
    WNT_menu& menus = *bar.menu;
    if (menus.group_count == MAX_GROUPS) {
        UT_ERROR("Menu overflow %s", caption);
        return;
    }
    WNT_menu::Group& menu = menus.groups[menus.group_count++];
    ut_copy_text(menu.caption, sizeof menu.caption, caption);
    menu.x = x;
    menu.first = menus.item_count;
    menu.count = 0;
}

static void add_item(WNT_win& bar, const char* caption, WNT_win* window, void (*callback)(),
                     void (*choose)(uint32_t) = nullptr, uint32_t number = 0) {
    WNT_menu& content = *bar.menu;  // all menus of the bar; each menu is a group of items
    if (content.group_count == 0 || content.item_count == MAX_ITEMS) {
        UT_ERROR("Menu item overflow %s", caption);
        return;
    }
    WNT_menu::Item& item = content.items[content.item_count++];
    ut_copy_text(item.caption, sizeof item.caption, caption);
    item.window = window;
    item.callback = callback;
    item.choose = choose;
    item.number = number;
    WNT_menu::Group& last_menu = content.groups[content.group_count - 1];
    ++last_menu.count;
}

void wn_add_menu_item(WNT_win& bar, const char* caption, WNT_win* window) {
    add_item(bar, caption, window, nullptr);
}

void wn_add_menu_item(WNT_win& bar, const char* caption, void (*callback)()) {
    add_item(bar, caption, nullptr, callback);
}

void wn_add_menu_item(WNT_win& bar, const char* caption, void (*choose)(uint32_t), uint32_t number) {
    add_item(bar, caption, nullptr, nullptr, choose, number);
}

// ---- texts and positions
std::string wn_menu_text(const WNT_win& bar, int group, int item) {
    const WNT_menu::Group& g = bar.menu->groups[group];
    const char* caption = item < 0 ? g.caption : bar.menu->items[g.first + item].caption;
    std::string text = ln_window_text(bar.name, caption);
    const char* default_key = strrchr(caption, '<');
    const size_t key_start = text.rfind('<') + 1;  // index of the key's name; 0 if the text has no "<"
    if (default_key && key_start)
        text.replace(key_start, text.find('>', key_start) - key_start,
                     di_key_name(kb_det_current_key(bar.menu->keys, di_find_key(default_key[1]))));
    return text;
}

static int text_width(const WNT_win& bar, int group, int item) {
    return int(wn_menu_text(bar, group, item).size()) * wn_char_width;
}

static WNT_area caption_area(const WNT_win& bar, int group) {
    const WNT_menu::Group& g = bar.menu->groups[group];
    return {g.x - 8, 0, text_width(bar, group, WN_MENU_CAPTION) + 16, WN_MENU_BAR};
}

static WNT_area open_menu_area(const WNT_win& bar, int group) {
    const WNT_menu::Group& g = bar.menu->groups[group];
    int width = 60;
    for (int i = 0; i < g.count; ++i) width = std::max(width, text_width(bar, group, i));
    const int x = std::min(g.x - 8, d3d_screen_width - width - 20);
    return {x, WN_MENU_BAR, width + 20, g.count * ITEM_HEIGHT + 4};
}

static int find_caption(const WNT_win& bar, int x, int y) {
    for (int i = 0; i < bar.menu->group_count; ++i)
        if (caption_area(bar, i).has(x, y)) return i;
    return -1;
}

int wn_count_menus(const WNT_win& bar) {
    return bar.menu->group_count;
}

int wn_count_menu_items(const WNT_win& bar, int group) {
    return bar.menu->groups[group].count;
}

WNT_area wn_menu_area(const WNT_win& bar, int group, int item) {
    if (item < 0) return caption_area(bar, group);
    const WNT_area list = open_menu_area(bar, group);
    return {list.x, list.y + 2 + item * ITEM_HEIGHT, list.width, ITEM_HEIGHT};
}

static bool is_open(const WNT_win& bar) {
    return wn_busy_win == &bar && bar.input_state == WN_CHOOSING;
}

static int find_item(const WNT_win& bar, int group, int x, int y) {
    const WNT_area list = open_menu_area(bar, group);
    const int item = (y - list.y - 2) / ITEM_HEIGHT;
    return list.has(x, y) && y >= list.y + 2 && item < bar.menu->groups[group].count ? item : -1;
}

// ---- each frame
void wn_draw_menu_bar(WNT_win& bar) {
    const OPT_window_options& o = op_window_options;
    const WNT_menu& menu = *bar.menu;
    for (int y = 0; y < WN_MENU_BAR - 1; ++y)
        rndd_draw_hline(0, d3d_screen_width - 1, y,
                        wn_mix_colours(wn_mix_colours(o.secondary, o.primary, 30),
                                       wn_mix_colours(WN_BLACK, o.secondary, 70), y * 100 / WN_MENU_BAR));
    rndd_draw_hline(0, d3d_screen_width - 1, WN_MENU_BAR - 1, o.frame);

    const int open = is_open(bar) ? wn_active.component : -1;
    // While the player is using another window, no caption is marked.
    const int below_pointer = open >= 0 || (!wn_busy_win && ct_cursor_y < WN_MENU_BAR)
                                  ? find_caption(bar, ct_cursor_x, ct_cursor_y)
                                  : -1;
    for (int i = 0; i < menu.group_count; ++i) {
        const WNT_area a = caption_area(bar, i);
        if (i == open || i == below_pointer)
            rndd_fill_box(a.x, a.y, a.width, a.height - 1,
                          i == open ? o.primary : wn_mix_colours(o.secondary, o.primary, 60));
        rndd_draw_text(wn_menu_text(bar, i, WN_MENU_CAPTION).c_str(), o.title, a.x + 8, 3);
    }
    if (open < 0) return;

    const WNT_area list = open_menu_area(bar, open);
    rndd_fill_box(list.x, list.y, list.width, list.height, wn_mix_colours(WN_BLACK, o.secondary, 70));
    rndd_draw_clipped_box(list.x, list.y - 1, list.width, list.height + 1, o.frame);
    const WNT_menu::Group& group = menu.groups[open];
    const int chosen = find_item(bar, open, ct_cursor_x, ct_cursor_y);
    for (int i = 0; i < group.count; ++i) {
        const int y = list.y + 2 + i * ITEM_HEIGHT;
        if (i == chosen) rndd_fill_box(list.x + 1, y, list.width - 2, ITEM_HEIGHT, o.primary);
        rndd_draw_text(wn_menu_text(bar, open, i).c_str(), o.text, list.x + 10, y + 3);
    }
}

static void choose_item(WNT_win& bar, int menu, int item) {
    const WNT_menu::Item chosen = bar.menu->items[bar.menu->groups[menu].first + item];
    wn_release_input();
    if (chosen.callback) chosen.callback();
    if (chosen.choose) chosen.choose(chosen.number);
    if (chosen.window) wn_show_window(*chosen.window);
}

// How the player has opened the menu. This is the value of wn_active.part.
enum { BY_CLICK, BY_POINTING };

// `below_pointer` is the menu whose caption lies below the pointer, or -1.
static void use_open_menu(WNT_win& bar, int below_pointer, bool pressed, bool held) {
    const int open = wn_active.component, item = find_item(bar, open, ct_cursor_x, ct_cursor_y);
    const bool released =  // in this frame
        !held && (di_prev_mouse_state.buttons[DI_LEFT] || di_prev_mouse_state.buttons[DI_RIGHT]);
    if (item >= 0 && released) {
        choose_item(bar, open, item);
    } else if (below_pointer >= 0 && (below_pointer != open || (pressed && wn_active.part == BY_POINTING))) {
        // While a menu is open, pointing at another one opens that one. If the player also clicks it, it
        // stays open, because they click to open it.
        wn_capture_input(bar, WN_CHOOSING, NO_PANE, below_pointer, pressed ? BY_CLICK : BY_POINTING);
    } else if (pressed && item < 0) {
        wn_capture_input(bar, WN_PRESSED);  // closes the menu: it is only open in the state WN_CHOOSING
        wn_press_missed = below_pointer < 0 && !wn_is_near_pointer(open_menu_area(bar, open));
    }
}

// The player can click a menu and then click an item, or press the button on the menu and release it over the
// item.
bool wn_menu_get_user_input(WNT_win& bar) {
    const int below_pointer = ct_cursor_y < WN_MENU_BAR ? find_caption(bar, ct_cursor_x, ct_cursor_y) : -1;
    const bool pressed = di_button_pressed(DI_LEFT) || di_button_pressed(DI_RIGHT);
    const bool held = di_button_held(DI_LEFT) || di_button_held(DI_RIGHT);
    if (pressed && (is_open(bar) || ct_cursor_y < WN_MENU_BAR)) wn_second_press_counts = false;
    if (is_open(bar)) {
        use_open_menu(bar, below_pointer, pressed, held);
        return true;
    }
    if (wn_busy_win == &bar) {  // no menu is open, but the player may still hold the mouse button
        if (!held) wn_release_input();
        return true;
    }
    if (ct_cursor_y >= WN_MENU_BAR || !pressed) return false;
    // Open the menu below the pointer. If there is none, use the click all the same, or it would reach the
    // windows behind the bar.
    wn_capture_input(bar, below_pointer >= 0 ? WN_CHOOSING : WN_PRESSED, NO_PANE, below_pointer);
    return true;
}
