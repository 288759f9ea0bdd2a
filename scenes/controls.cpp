#include "scenes/controls.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "base/utility.h"
#include "designers/designers.h"
#include "scenes/game.h"
#include "ui/win_local.h"

static WNT_component* find_control(WNT_win& win, int pane, int component) {
    if (pane < 0 || pane >= WN_PANES || win.panes[pane].kind != WN_COMPONENTS) return nullptr;
    if (component < 0 || component >= WN_MAX_COMPONENTS) return nullptr;
    WNT_component& c = win.panes[pane].components[component];
    return wn_takes_mouse(c) ? &c : nullptr;
}

static bool has_rows(const WNT_component& c) {
    return c.kind == WN_LIST || c.kind == WN_CHOICE;
}

// Always returns true, which its callers return in turn.
static bool run_callback(WNT_win& win, int pane, int component) {
    // Keeps the callbacks of a designer (a screen for designing ships, trees and so on) from changing the
    // world.
    if (ds_owns_window(win)) {
        const DST_own_state own;
        wn_run_callback(win, pane, component);
    } else {
        wn_run_callback(win, pane, component);
    }
    scene_run_frames(1);
    return true;
}

bool scene_press_control(WNT_win& win, int pane, int component) {
    const WNT_component* c = find_control(win, pane, component);
    if (!c) return false;
    if (c->kind == WN_CHECK_BOX) wn_set_value(c->value, wn_get_value(c->value) == 0);
    return run_callback(win, pane, component);
}

bool scene_set_control(WNT_win& win, int pane, int component, double value) {
    WNT_component* c = find_control(win, pane, component);
    if (!c) return false;
    if (has_rows(*c)) {
        if (!(value >= 0 && value < c->row_count)) return false;
        c->selected = int(value);
        // Scrolls as little as necessary to show the selected row.
        c->scroll = std::max(std::min(c->scroll, c->selected), c->selected - std::max(c->rows_shown, 1) + 1);
        if (c->kind == WN_CHOICE) wn_set_value(c->value, c->rows[c->selected].value);
    } else if (c->kind == WN_KEY_FIELD) {
        if (!(value >= 1 && value <= 255)) return false;
        wn_set_value(c->value, value);
    } else if (c->kind == WN_CHECK_BOX) {
        wn_set_value(c->value, value != 0);
    } else {
        wn_set_value(c->value, std::clamp(value, c->minimum, std::max(c->minimum, c->maximum)));
    }
    return run_callback(win, pane, component);
}

static bool use_control(WNT_win& win, const char* word) {
    int pane, component, length;  // length: number of characters before "=" or the end
    if (sscanf(word, "%4d:%4d%n", &pane, &component, &length) != 2) return false;
    if (!word[length]) return scene_press_control(win, pane, component);
    const WNT_component* c = find_control(win, pane, component);
    if (!c || word[length] != '=') return false;
    const char* value = word + length + 1;
    if (c->text) {  // only text fields have a text
        ut_copy_text(c->text, size_t(c->length) + 1, value);
        return run_callback(win, pane, component);
    }
    char* end;
    const double number = strtod(value, &end);
    return end != value && !*end && scene_set_control(win, pane, component, number);
}

bool scene_use_control(WNT_win& win, const std::string& word) {
    if (use_control(win, word.c_str())) return true;
    fprintf(stderr, "%s has no control that takes %s\n", win.name, word.c_str());
    return false;
}

bool scene_reach_control(WNT_win& win, int pane, int component, int& x, int& y) {
    const WNT_component* c = find_control(win, pane, component);
    if (!c) return false;
    WNT_pane& p = win.panes[pane];
    // Sets x and y to the present position of the control's middle, and returns whether it lies in the area.
    const auto lies_in = [&](const WNT_area& area) {
        wn_lay_out_pane(win, p);
        const WNT_area a = wn_component_on_screen(win, p, *c);
        x = a.x + a.width / 2;
        y = a.y + a.height / 2;
        return area.has(x, y);
    };
    wn_lay_out_pane(win, p);
    // Scrolls the pane so that the control is in its middle, and then the window in the same way.
    if (const WNT_area seen = wn_pane_area(win, p); !lies_in(seen)) {
        p.scroll_x += x - (seen.x + seen.width / 2);
        p.scroll_y += y - (seen.y + seen.height / 2);
    }
    const WNT_area inside = wn_inside_area(win);
    if (!lies_in(inside))
        wn_scroll_window(win, x - (inside.x + inside.width / 2), y - (inside.y + inside.height / 2));
    return lies_in(inside) && lies_in(wn_pane_area(win, p)) &&
           lies_in({0, 0, d3d_screen_width, d3d_screen_height});
}

static std::string value_text(const WNT_component& c) {
    if (c.text) return c.text;
    char number[32];
    snprintf(number, sizeof number, c.value.type == WNT_value::REAL ? "%g" : "%.0f",
             has_rows(c) ? c.selected : wn_get_value(c.value));
    return number;
}

std::string scene_list_controls(const WNT_win& win) {
    std::string lines;
    for (int pane = 0; pane < WN_PANES; ++pane) {
        if (win.panes[pane].kind != WN_COMPONENTS) continue;
        for (int i = 0; i < WN_MAX_COMPONENTS; ++i) {
            const WNT_component& c = win.panes[pane].components[i];
            if (!wn_in_use(c)) continue;
            for (const int number : {pane, i, int(c.kind)}) lines += std::to_string(number) + "\t";
            lines += std::string(c.caption) + "\t" + value_text(c) + "\n";
            for (int row = 0; has_rows(c) && row < c.row_count; ++row)
                lines += std::string("row\t") + c.rows[row].text + "\n";
        }
    }
    return lines;
}

std::string scene_list_error(const WNT_win& error_win) {
    if (error_win.hidden) return "";
    std::string text = error_win.error_text;
    std::replace(text.begin(), text.end(), '\n', ' ');
    return "error\t" + text + "\n";
}
