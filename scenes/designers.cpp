#include "scenes/designers.h"

#include <cstdio>
#include <cstring>

#include "base/utility.h"
#include "designers/designers.h"
#include "player/screen_mode.h"

// Returns an empty list if no designer has this screen mode.
static std::span<WNT_win*> find_windows(uint32_t mode) {
    const DST_designer* designer = ds_find_designer(mode);
    return designer ? designer->windows : std::span<WNT_win*>();
}

WNT_win& scene_find_designer_window(const char* caption) {
    for (WNT_win* win : find_windows(sc_screen_mode))
        if (!strcmp(win->name, caption)) return *win;
    UT_FATAL("Screen mode %u has no window %s", sc_screen_mode, caption);
}

void scene_show_only(WNT_win& win) {
    for (WNT_win* other : find_windows(sc_screen_mode)) other->hidden = !other->menu_bar;
    wn_show_window(win);
}

std::string scene_list_designer_controls(uint32_t mode) {
    std::string lines;
    for (const WNT_win* win : find_windows(mode))
        for (int pane = 0; pane < WN_PANES; ++pane) {
            if (win->panes[pane].kind != WN_COMPONENTS) continue;
            for (int slot = 0; slot < WN_MAX_COMPONENTS; ++slot) {
                const WNT_component& c = win->panes[pane].components[slot];
                if (!wn_in_use(c)) continue;
                char line[300];
                snprintf(line, sizeof line, "%s\t%d\t%d\t%d\t%s\t%g\t%g\t%g\n", win->name, pane, slot, c.kind,
                         c.caption, c.minimum, c.maximum, c.step);
                lines += line;
            }
        }
    return lines;
}
