#include "scenes/editor.h"

#include <cstdio>

#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_edit_pages.h"
#include "starmap/galaxy_edit_win.h"

void scene_open_editor(int star) {
    sc_screen_mode = SC_SYSTEM_EDITOR;
    gl_init_galactic_map();
    gl_select_star(star);
}

// Lets the editor show the change, or the reason for its refusal.
static std::string show_result(GLEDT_refusal refusal) {
    gledwn_finish_change(refusal);
    return refusal ? refusal : "";
}

namespace {
struct Setting {
    int slot, value;  // number of the control in its pane, and its new value
};
}  // namespace
// Opens one of the editor's pages for a body, and enters the settings there.
static std::string apply_page(int body, int page_button, std::initializer_list<Setting> settings) {
    if (body < 0 || body >= gl_planet_count) return "Unrecognised Planet";
    gledwn_select_body(body);
    WNT_win& win = *gledwn_system_win;
    if (!scene_press_control(win, GLEDWN_BUTTON_PANE, page_button)) return "That body has no such page";
    for (const Setting& setting : settings)
        scene_set_control(win, GLEDWN_PAGE_PANE, setting.slot, setting.value);
    scene_press_control(win, GLEDWN_PAGE_PANE, GLEDWN_APPLY);
    return "";
}

std::string scene_edit(const std::string& step) {
    const char* text = step.c_str();
    // The numbers in the text. For "planet": position and type of the new planet. For "moon": the planet,
    // then position and type of the new moon. Otherwise: the body that is changed, and its new values.
    int a, b, c;
    if (sscanf(text, "planet:%9d:%9d", &a, &b) == 2) return show_result(gled_add_planet(a, b));
    if (sscanf(text, "moon:%9d:%9d:%9d", &a, &b, &c) == 3) return show_result(gled_add_moon(a, b, c));
    if (sscanf(text, "delete:%9d", &a) == 1) return show_result(gled_delete_body(a));
    if (sscanf(text, "radius:%9d:%9d", &a, &b) == 2)
        return apply_page(a, GLEDWN_DETAILS, {{GLEDWN_RADIUS, b}});
    if (sscanf(text, "ring:%9d:%9d:%9d", &a, &b, &c) == 3)
        return apply_page(a, GLEDWN_RING, {{GLEDWN_HAS_RING, 1}, {GLEDWN_INNER, b}, {GLEDWN_OUTER, c}});
    if (step != "save") return "No such step: " + step;
    if (const GLEDT_refusal refusal = gled_save_system()) return refusal;
    gledwn_load_planet_system(gl_planets[0].star_index);
    return "";
}

std::string scene_list_edited_system() {
    std::string lines;
    for (int i = 1; i < gl_planet_count; ++i) {
        const PLT_planet& b = gl_planets[i];
        lines += std::to_string(b.body_id) + "\t" + b.name;
        for (const int number :
             {int(b.type), b.parent, b.moon_no, b.moon_count, b.gas_giant_no, int(b.radius),
              b.ring ? int(b.ring_inner) : 0, b.ring ? int(b.ring_outer) : 0})
            lines += "\t" + std::to_string(number);
        lines += "\n";
    }
    return lines;
}
