#include "screens/help_ship.h"

#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "render/render.h"
#include "screens/ship_view.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ui/help.h"
#include "ui/language.h"

// ---- a ship's data: speed, size, weapon mounts and so on

using Spec_text = char[HLSH_SPEC_TEXT];

static void add_line(Spec_text& text, const char* english, const char* format, auto... values) {
    constexpr int LONGEST = 40;  // characters
    char line[LONGEST + 1];
    snprintf(line, sizeof line, "%-20.20s : ", ln_text(english));
    ut_append_text(line, sizeof line, format, values...);
    ut_append_text(text, sizeof text, "\n%s", line);
}

static void add_heading(Spec_text& text, const char* english) {
    ut_append_text(text, sizeof text, "\n\n%.40s", ln_text(english));
}

static void add_weapon_mounts(Spec_text& text, const SDSHT_ship& ship) {
    int mounts[SDSH_MOUNT_KINDS] = {};
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i)
        if (sdshwp_is_usable_mount(ship, i)) ++mounts[ship.mounts[i].kind];
    for (int kind = 0; kind < SDSH_MOUNT_KINDS; ++kind)
        if (mounts[kind]) add_line(text, sdsh_find_mount_kind_name(kind), "%d", mounts[kind]);
}

static void add_damage_limits(Spec_text& text, const SDSHT_ship& ship) {
    static constexpr struct {
        const char* name;
        bool (*has)(uint32_t type);
    } GROUPS[] = {
        {"Fuselage", [](uint32_t type) { return type == SDSH_FUSELAGE; }},
        {"Cockpit", [](uint32_t type) { return type == SDSH_COCKPIT; }},
        {"Engines", [](uint32_t type) { return type >= SDSH_ENGINE && type <= SDSH_RETRO; }},
        {"Wings",
         [](uint32_t type) {
             return type == SDSH_TOP_WING || type == SDSH_BOTTOM_WING ||
                    (type >= SDSH_FIN_WING && type <= SDSH_LAST_FLAPPING_WING);
         }},
    };
    for (const auto& group : GROUPS) {
        uint32_t limit = 0;
        for (const SDSHT_ship_comp& component : sdsh_comps(ship))
            if (group.has(component.type)) limit += component.damage_limit;
        add_line(text, group.name, "%u", limit);
    }
}

void hlsh_create_ship_spec_text(char (&text)[HLSH_SPEC_TEXT], const SDSHT_ship& ship) {
    ut_copy_text(text, sizeof text, ship.name);
    add_line(text, "Top Speed", "%.1f", double(ship.max_speed));
    add_line(text, "Acceleration", "%.2f", double(ship.max_acceleration));
    // Thousandths of a degree in a tick, divided by the milliseconds of a tick, are degrees a second.
    constexpr int TICK_MS = 30;
    add_line(text, "Turn Rate", "%d %s", ship.turn_rate / TICK_MS, ln_text("deg/s"));
    add_line(text, "Cargo", "%d %s", ship.cargo_capacity, ln_text("Tons"));
    const SDSHT_extents half = sdsh_det_ship_extents(ship);
    add_line(text, "Length", "%.0f", 2.0 * half.length);
    add_line(text, "Width", "%.0f", 2.0 * half.width);
    add_line(text, "Height", "%.0f", 2.0 * half.height);
    add_heading(text, "WEAPON MOUNTS");
    add_weapon_mounts(text, ship);
    add_heading(text, "DAMAGE LIMITS");
    add_damage_limits(text, ship);
}

// ---- the topic SPACECRAFT of the help window: a list of all ships, with a picture and data of one ship

static std::vector<WNT_row> rows;  // names of the ship templates, the files from which ships are built
static int selected;               // row of the ship that is shown
static SDSHT_ship shown;           // the ship that is shown, if `loaded`; drop_ship frees its models
static bool loaded;
static char text[HLSH_SPEC_TEXT];  // the ship's data
static DCT_ship_view view;
static int32_t gear_angle;  // how far the landing gear is extended, thousandths of a degree

static void drop_ship() {
    if (loaded) sdsh_free_ship_poly_defs(shown);
    loaded = false;
    text[0] = 0;
}

static void load_ship() {
    drop_ship();
    loaded = !rows.empty() && !sdsh_create_preview_ship(rows[size_t(selected)].text, shown);
    if (loaded) hlsh_create_ship_spec_text(text, shown);
}

static void choose_ship(int pane, int component) {
    const int row = hl_help_win->panes[pane].components[component].selected;
    if (row == selected) return;
    selected = row;
    load_ship();
}

static void use_view_control(int pane, int component) {
    dc_use_view_control(hl_help_win->panes[pane], component, view);
}

static void draw_shown_ship(WNT_pane& pane, int x, int y) {
    if (!loaded) return;
    const RNT_restore_states at_end;
    const WNT_box place = hl_det_model_place(pane, x, y);
    dcwp_draw_background(pane, x, y);
    const WNT_view port = wnut_set_d3d_clipped_view_port(place.x, place.y, place.width);
    dc_turn_view(view);
    dc_draw_viewed_ship(shown, view, gear_angle, shown.size / port.tangent);
}

static void open_topic() {
    rows.clear();
    for (const SDSHT_ship_file& file : sdsh_list_ship_files())
        ut_copy_text(rows.emplace_back().text, sizeof WNT_row::text, file.name);
    if (selected >= int(rows.size())) selected = 0;  // the list may have become shorter
    load_ship();

    // The list stands to the right of the controls that turn the ship.
    constexpr int LIST_X = HL_BELOW_MODEL.x + DC_VIEW_PANE_WIDTH + 12;
    constexpr int CHARACTERS = 22, ROWS = 15;  // size of the list
    WNT_win& win = *hl_help_win;
    hl_set_model_panes(text, draw_shown_ship);
    dc_create_ship_view_pane(win, HL_VIEW_PANE, view, DC_WITH_LANDING_GEAR, HL_BELOW_MODEL.x,
                             HL_BELOW_MODEL.y, use_view_control);
    WNT_pane& list = wn_add_components(
        win, HL_LIST_PANE, {LIST_X, HL_BELOW_MODEL.y, 174, HL_BELOW_MODEL.height}, WN_BARE, choose_ship);
    constexpr int SLOT = 0, X = 0, Y = 0;  // the list is the only control of its pane
    wn_add_list(list, SLOT, X, Y, CHARACTERS, ROWS, rows.data(), int(rows.size()), selected);
}

void hlsh_init() {
    loaded = false;
    hl_add_topic({"SPACECRAFT", open_topic, drop_ship});
}
