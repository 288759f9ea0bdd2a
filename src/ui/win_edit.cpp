// win_edit.cpp: typing into text fields, key fields and editable panes.
#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "ui/win_local.h"

namespace {
struct Edited_text {
    char* text;
    int max_length;   // greatest length of the text, in characters
    bool multi_line;  // true: the Return key begins a new line
    bool changed = false;
};
}  // namespace

static Edited_text find_edited_text(const WNT_win& win) {
    const WNT_pane& pane = win.panes[wn_active.pane];
    if (wn_active.component < 0) return {pane.edited_text, pane.edited_length, true};
    const WNT_component& c = pane.components[wn_active.component];
    return {c.text, c.length, false};
}

static int line_start(const char* text, int at) {
    while (at > 0 && text[at - 1] != '\n') --at;
    return at;
}

static int line_end(const char* text, int at) {
    while (text[at] && text[at] != '\n') ++at;
    return at;
}

void wn_start_editing(WNT_win& win, int pane, int component, int x, int y) {
    const WNT_pane& p = win.panes[pane];
    wn_active.caret = 0;
    const Edited_text e = find_edited_text(win);
    if (!e.text) return;
    const WNT_area area = wn_pane_area(win, p);
    int at = 0;                                     // index in the text at which the clicked line begins
    int left = area.x + WN_TEXT_LEFT - p.scroll_x;  // x on the screen at which that line begins
    if (component < 0) {
        const int line = (y - (area.y + WN_TEXT_TOP - p.scroll_y)) / wn_char_height;
        for (int i = 0; i < line; ++i) {
            const int end = line_end(e.text, at);
            if (!e.text[end]) break;  // the player has clicked below the last line
            at = end + 1;
        }
    } else {
        left += wn_component_area(p, p.components[component]).x;
    }
    // The caret goes to the gap between two characters that is nearest to the click.
    const int column = std::max((x - left + wn_char_width / 2) / wn_char_width, 0);
    wn_active.caret = std::min(at + column, line_end(e.text, at));
}

static void insert(Edited_text& e, char c) {
    const int length = int(strlen(e.text));
    if (length >= e.max_length) return;
    memmove(e.text + wn_active.caret + 1, e.text + wn_active.caret, size_t(length - wn_active.caret + 1));
    e.text[wn_active.caret++] = c;
    e.changed = true;
}

static void remove(Edited_text& e, int at) {
    if (at < 0 || !e.text[at]) return;
    memmove(e.text + at, e.text + at + 1, strlen(e.text + at));
    if (wn_active.caret > at) --wn_active.caret;
    e.changed = true;
}

// Moves the caret to the same column of the previous line (direction -1) or the next line (1).
static void move_caret_to_line(const Edited_text& e, int direction) {
    const int start = line_start(e.text, wn_active.caret), column = wn_active.caret - start;
    int new_start;
    if (direction < 0) {
        if (start == 0) return;  // the caret is in the first line
        new_start = line_start(e.text, start - 1);
    } else {
        const int end = line_end(e.text, wn_active.caret);
        if (!e.text[end]) return;  // the caret is in the last line
        new_start = end + 1;
    }
    wn_active.caret = std::min(new_start + column, line_end(e.text, new_start));
}

static void handle_typed_character(Edited_text& e, char c) {
    const int caret = wn_active.caret;
    switch (c) {
        case DI_TYPED_BACKSPACE: remove(e, caret - 1); break;
        case DI_TYPED_DELETE: remove(e, caret); break;
        case DI_TYPED_LEFT: wn_active.caret = std::max(caret - 1, 0); break;
        case DI_TYPED_RIGHT: wn_active.caret += e.text[caret] != 0; break;
        case DI_TYPED_UP: move_caret_to_line(e, -1); break;
        case DI_TYPED_DOWN: move_caret_to_line(e, 1); break;
        case DI_TYPED_HOME: wn_active.caret = line_start(e.text, caret); break;
        case DI_TYPED_END: wn_active.caret = line_end(e.text, caret); break;
        case DI_TYPED_RETURN:
            if (e.multi_line) insert(e, c);
            break;
        default:
            if (rndd_has_glyph(c)) insert(e, c);
    }
}

static void scroll_to_caret(WNT_pane& pane) {
    const char* text = pane.edited_text;
    // Positions in the pane's content, in pixels
    const int caret_y = int(std::count(text, text + wn_active.caret, '\n')) * wn_char_height;
    const int caret_x = (wn_active.caret - line_start(text, wn_active.caret)) * wn_char_width;
    pane.scroll_y =
        std::max(std::min(pane.scroll_y, caret_y), caret_y + wn_char_height + 2 * WN_TEXT_TOP - pane.height);
    pane.scroll_x =
        std::max(std::min(pane.scroll_x, caret_x), caret_x + wn_char_width + 2 * WN_TEXT_LEFT - pane.width);
}

static void choose_key(WNT_win& win, int pane, int component) {
    for (int key = 1; key < 256; ++key)
        // A key without a name is ignored: the field would look empty.
        if (di_key_pressed(key) && di_key_name(key)[0]) {
            wn_set_value(win.panes[pane].components[component].value, key);
            wn_release_input();
            wn_run_callback(win, pane, component);
            return;
        }
}

static void edit(WNT_win& win) {
    const int pane = wn_active.pane, component = wn_active.component;
    const WNT_component* c = component >= 0 ? &win.panes[pane].components[component] : nullptr;
    if (di_key_pressed(DI_KEY_ESCAPE)) {
        wn_release_input();
        return;
    }
    if (c && c->kind == WN_KEY_FIELD) return choose_key(win, pane, component);
    Edited_text e = find_edited_text(win);
    if (!e.text || !di_typed_text[0]) return;
    wn_active.caret = std::min(wn_active.caret, int(strlen(e.text)));  // the game may have shortened the text
    for (const char* typed = di_typed_text; *typed; ++typed) handle_typed_character(e, *typed);
    if (c && strchr(di_typed_text, DI_TYPED_RETURN))
        wn_release_input();
    else if (!c)
        scroll_to_caret(win.panes[pane]);
    if (e.changed) wn_run_callback(win, pane, component);
}

static void close_list_by_key() {
    for (int key = 1; key < 256; ++key) {
        if (!di_key_pressed(key)) continue;
        wn_release_input();
        di_key_state[DI_KEY_ESCAPE] = 0;      // Escape only closes the list
        di_mouse_state.buttons[DI_LEFT] = 0;  // a click meant for the list must not hit what lies behind it
        return;
    }
}

// Only an F key saves the game while the player is typing: any other key may be meant for the text.
static bool presses_save_key() {
    const int key = kb_main_keys[KB_MAIN_SAVE_GAME].key;
    const bool is_f_key = (key >= DI_KEY_F1 && key <= DI_KEY_F10) || key == DI_KEY_F11 || key == DI_KEY_F12;
    return is_f_key && di_key_pressed(key);
}

static bool is_key_field_edited() {
    const int component = wn_active.component;
    return component >= 0 && wn_busy_win->panes[wn_active.pane].components[component].kind == WN_KEY_FIELD;
}

// If no screen has offered any input to wn_busy_win in the last frame, its screen is no longer shown.
static void release_hidden_window() {
    if (wn_busy_win && !wn_active.was_offered_input) {
        // If the player still holds a mouse button on the window, it must not fire a gun on the next screen.
        if (wn_busy_win->input_state != WN_EDITING)
            memset(di_mouse_state.buttons, 0, sizeof di_mouse_state.buttons);
        wn_release_input();
    }
    wn_active.was_offered_input = false;
}

static void forget_keys(bool all) {
    // In flight, players hold a key to use the pointer instead of steering. It stays held, or the ship would
    // turn as soon as a click ends the typing. But if the key has just typed a letter, it was only meant for
    // the text.
    const KBT_key_map& frees_pointer = kb_tactical_keys[KB_TACTICAL_SUPPRESS_MOUSE];
    const bool typed = di_key_pressed(frees_pointer) && di_typed_text[0];
    const uint8_t kept = all || typed ? 0 : di_key_state[frees_pointer.key & 255];
    memset(di_key_state, 0, sizeof di_key_state);
    di_key_state[frees_pointer.key & 255] = kept;
}

void wn_take_keys() {
    release_hidden_window();
    wn_hover = {};  // the windows find out again what the pointer is over

    if (wn_busy_win && wn_busy_win->input_state == WN_CHOOSING) close_list_by_key();
    if (!wn_is_typing()) return;
    // A key field takes every key, whatever that key does elsewhere.
    const bool takes_every_key = is_key_field_edited(), saves = presses_save_key() && !takes_every_key;
    edit(*wn_busy_win);
    forget_keys(takes_every_key);
    if (saves) {  // end the typing, and let the game see this key
        wn_release_input();
        di_key_state[kb_main_keys[KB_MAIN_SAVE_GAME].key] = 1;
    }
}

void wn_draw_edited_pane(const WNT_win&, const WNT_pane& pane, const WNT_area& a, bool editing) {
    const OPT_window_options& o = op_window_options;
    if (!pane.edited_text) return;
    const int left = a.x + WN_TEXT_LEFT - pane.scroll_x;
    int y = a.y + WN_TEXT_TOP - pane.scroll_y;
    for (int start = 0;; ++start, y += wn_char_height) {
        const int end = line_end(pane.edited_text, start);
        rndd_draw_text(pane.edited_text + start, end - start, pane.text_colour ? *pane.text_colour : o.text,
                       left, y);
        if (editing && wn_active.caret >= start && wn_active.caret <= end)
            rndd_fill_box(left - 1 + (wn_active.caret - start) * wn_char_width, y, 2, wn_char_height,
                          o.frame);
        start = end;
        if (!pane.edited_text[end]) break;
    }
}
