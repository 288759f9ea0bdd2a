// win_edit.cpp: typing into text fields, key fields and editable panes.
#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "ui/win_local.h"

namespace {
// The text that the player is editing.
struct Edited_text {
    char* text;
    int max_length;   // greatest length of the text, in characters
    bool multi_line;  // true: the Return key begins a new line
    bool changed = false;
};
}  // namespace

// Returns the text of the field or pane that the player is editing in this window.
static Edited_text find_edited_text(const WNT_win& win) {
    const WNT_pane& pane = win.panes[wn_active.pane];
    if (wn_active.component < 0) return {pane.edited_text, pane.edited_length, true};
    const WNT_component& c = pane.components[wn_active.component];
    return {c.text, c.length, false};
}

// These two functions return the index at which the line around index `at` begins or ends.
static int line_start(const char* text, int at) {
    while (at > 0 && text[at - 1] != '\n') --at;
    return at;
}

static int line_end(const char* text, int at) {
    while (text[at] && text[at] != '\n') ++at;
    return at;
}

// Begins to edit a text: puts the caret where the player has clicked. `component` is negative for the text of
// an editable pane.
void wn_start_editing(WNT_win& win, int pane, int component, int x, int y) {
    const WNT_pane& p = win.panes[pane];
    wn_active.caret = 0;  // index in the text at which the next character is inserted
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

// Inserts a character at the caret, unless the text is full.
static void insert(Edited_text& e, char c) {
    const int length = int(strlen(e.text));
    if (length >= e.max_length) return;
    memmove(e.text + wn_active.caret + 1, e.text + wn_active.caret, size_t(length - wn_active.caret + 1));
    e.text[wn_active.caret++] = c;
    e.changed = true;
}

// Removes the character at this index. The caret stays between the same characters.
static void remove(Edited_text& e, int at) {
    if (at < 0 || !e.text[at]) return;
    memmove(e.text + at, e.text + at + 1, strlen(e.text + at));
    if (wn_active.caret > at) --wn_active.caret;
    e.changed = true;
}

// Moves the caret to the same column of the previous line (direction -1) or the next line (1). If the new
// line is shorter, moves the caret to the end of this line.
static void move_caret_to_line(const Edited_text& e, int direction) {
    const int start = line_start(e.text, wn_active.caret), column = wn_active.caret - start;
    int new_start;  // index of the first character of the line to which the caret moves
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

// Handles a typed character or an editing key (DI_TYPED_*): changes the text or moves the caret.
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

// Scrolls an editable pane so that its caret is visible.
static void scroll_to_caret(WNT_pane& pane) {
    const char* text = pane.edited_text;
    // The caret's position in the pane's content, in pixels.
    const int caret_y = int(std::count(text, text + wn_active.caret, '\n')) * wn_char_height;
    const int caret_x = (wn_active.caret - line_start(text, wn_active.caret)) * wn_char_width;
    pane.scroll_y =
        std::max(std::min(pane.scroll_y, caret_y), caret_y + wn_char_height + 2 * WN_TEXT_TOP - pane.height);
    pane.scroll_x =
        std::max(std::min(pane.scroll_x, caret_x), caret_x + wn_char_width + 2 * WN_TEXT_LEFT - pane.width);
}

// Sets a key field to the key that the player presses, and ends the editing.
static void choose_key(WNT_win& win, int pane, int component) {
    for (int key = 1; key < 256; ++key)
        if (di_key_pressed(key) && di_key_name(key)[0]) {
            wn_set_value(win.panes[pane].components[component].value, key);
            wn_release_input();
            wn_run_callback(win, pane, component);
            return;
        }
}

// Passes this frame's keys to the field or pane that the player is editing. Escape ends the editing, and so
// does Return in a text field.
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

// If a key was pressed in this frame, closes the open menu or drop-down list. The key then does its usual
// work, except for Escape, which only closes the list.
static void close_list_by_key() {
    for (int key = 1; key < 256; ++key) {
        if (!di_key_pressed(key)) continue;
        wn_release_input();
        di_key_state[DI_KEY_ESCAPE] = 0;
        di_mouse_state.buttons[DI_LEFT] = 0;  // a click meant for the list must not hit what lies behind it
        return;
    }
}

// Returns true if the player presses the key that saves the game and this is an F key. Any other key
// may be meant for the text that is being edited.
static bool presses_save_key() {
    const int key = kb_main_keys[KB_MAIN_SAVE_GAME].key;
    const bool is_f_key = (key >= DI_KEY_F1 && key <= DI_KEY_F10) || key == DI_KEY_F11 || key == DI_KEY_F12;
    return is_f_key && di_key_pressed(key);
}

// Returns true while the player is choosing a key in a key field. The field takes every key, whatever that
// key does elsewhere.
static bool is_key_field_edited() {
    const int component = wn_active.component;
    return component >= 0 && wn_busy_win->panes[wn_active.pane].components[component].kind == WN_KEY_FIELD;
}

// Ends the player's use of wn_busy_win if its screen is no longer shown. The sign for this: in the last
// frame, no screen has offered any input to the window.
static void release_hidden_window() {
    if (wn_busy_win && !wn_active.was_offered_input) {
        // If the player still holds a mouse button on the window, it must not fire a gun on the next screen.
        if (wn_busy_win->input_state != WN_EDITING)
            memset(di_mouse_state.buttons, 0, sizeof di_mouse_state.buttons);
        wn_release_input();
    }
    wn_active.was_offered_input = false;
}

// Passes the keys to the window that the player is typing into, so that the rest of the game doesn't see
// them. wn_busy_win is the window that the player is typing into, clicking or dragging, if any.
void wn_take_keys() {
    release_hidden_window();
    wn_hover = {};  // the windows find out again what the pointer is over

    if (wn_busy_win && wn_busy_win->input_state == WN_CHOOSING) close_list_by_key();
    if (!wn_is_typing()) return;
    // The player can save the game while typing, but not while choosing a key for an action.
    const bool saves = presses_save_key() && !is_key_field_edited();
    edit(*wn_busy_win);
    memset(di_key_state, 0, sizeof di_key_state);  // the rest of the game sees no keys in this frame
    if (saves) {                                   // end the typing, and let the game see the key for saving
        wn_release_input();
        di_key_state[kb_main_keys[KB_MAIN_SAVE_GAME].key] = 1;
    }
}

// Draws the text of an editable pane, line by line, and the caret if the player is editing it.
void wn_draw_edited_pane(const WNT_win&, const WNT_pane& pane, const WNT_area& a, bool editing) {
    const OPT_window_options& o = op_window_options;
    if (!pane.edited_text) return;
    const int left = a.x + WN_TEXT_LEFT - pane.scroll_x;
    int y = a.y + WN_TEXT_TOP - pane.scroll_y;
    for (int start = 0;; ++start, y += wn_char_height) {  // `start`: index at which the line begins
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
