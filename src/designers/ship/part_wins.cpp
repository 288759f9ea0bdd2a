#include <algorithm>
#include <cstdlib>
#include <string>

#include "designers/cylinder_win.h"
#include "designers/ship/part_wins_local.h"
#include "shipgen/ship_design.h"
#include "ui/win_build.h"

// Indices of the windows: first the parts that are made from a cylinder, then the wings.
enum {
    BODY,
    BODY2,
    BODY3,
    BODY4,
    NECK,
    CABIN,
    TAIL1,
    TAIL2,
    FRONT_UPPER_LEG,
    FRONT_LOWER_LEG,
    REAR_UPPER_LEG,
    REAR_LOWER_LEG,
    BRIDGE,
    CYLINDERS,
};

static constexpr SDSHT_ship_temp& design = sdsh_ship_temp;

// If a part exists on both sides of the ship, only the right part has a window. The ship builder mirrors
// this part for the left side.
// clang-format off
static constexpr struct {
    const char *label, *caption;
    SDT_cyl_comp* part;
    int32_t lowest, highest;  // range of the slider "CYLINDER TYPE", which chooses the part's profile
} CYLINDER_WINS[CYLINDERS] = {
    {"sdshwn_body_win",    "FUSELAGE 1 ( MAIN)", &design.fuselage,              10, 30},
    {"sdshwn_body2_win",   "FUSELAGE 2",         &design.fuselage2,             10, 30},
    {"sdshwn_body3_win",   "FUSELAGE 3",         &design.fuselage3,             10, 30},
    {"sdshwn_body4_win",   "FUSELAGE 4",         &design.fuselage4,             10, 30},
    {"sdshwn_neck_win",    "NECK",               &design.neck,                  10, 30},
    {"sdshwn_cabin_win",   "COCKPIT",            &design.cockpit,               40, 41},
    {"sdshwn_tail1_win",   "UPPER TAIL",         &design.upper_tail,            30, 30},
    {"sdshwn_tail2_win",   "LOWER TAIL",         &design.lower_tail,            30, 30},
    {"sdshwn_fr_uleg_win", "FRONT UPPER LEG",    &design.front_right_leg.upper, 51, 51},
    {"sdshwn_fr_lleg_win", "FRONT LOWER LEG",    &design.front_right_leg.lower, 55, 55},
    {"sdshwn_bk_uleg_win", "REAR UPPER LEG",     &design.rear_right_leg.upper,  51, 51},
    {"sdshwn_bk_lleg_win", "REAR LOWER LEG",     &design.rear_right_leg.lower,  55, 55},
    {"sdshwn_bridge_win",  "BRIDGE",             &design.bridge,                60, 62},
};

static constexpr struct {
    const char *label, *caption, *menu_item;
    SDT_wing_comp* wing;
    int32_t y;
} WING_WINS[SDSHWN_PART_WINDOWS - CYLINDERS] = {
    {"sdshwn_top_wing_win",  "UPPER WING",       "UPPER WINGS",       design.top_wings,    390},
    {"sdshwn_bot_wing_win",  "LOWER WING",       "LOWER WINGS",       design.bottom_wings, 410},
    {"sdshwn_rot1_wing_win", "ROTOR1 WING",      "ROTOR WINGS 1",     design.rotors,       430},
    {"sdshwn_rot2_wing_win", "ROTOR2 WING",      "ROTOR WINGS 2",     design.rotors2,      450},
    {"sdshwn_fin_wing_win",  "FIN MOUNTED WING", "FIN MOUNTED WINGS", design.fin_wings,    470},
    {"sdshwn_fin_win",       "FIN",              "FIN",               &design.fin,         510},
};
// clang-format on

// ---- the slider "CYLINDER TYPE", which chooses a part's profile by its number. Some numbers in the range of
// the slider have no profile.

// The profile numbers before the player moved a slider. A number that has changed shows which slider it was.
static int32_t noted_profiles[CYLINDERS];

void sdshwn_note_profiles() {
    for (int i = 0; i < CYLINDERS; ++i) noted_profiles[i] = CYLINDER_WINS[i].part->type;
}

// Returns the number nearest to `wanted` that has a profile; `before` is the old number. After a click on an
// arrow of the slider (a change by 1), searches only in the direction of the arrow: otherwise the old number
// could be the nearest. Both ends of the slider have a profile, so the search ends.
static int32_t find_nearest_profile(int32_t wanted, int32_t before) {
    const bool by_arrow = abs(wanted - before) == 1;
    for (int32_t distance = 0;; ++distance)
        for (const int32_t direction : {-1, 1})
            if ((!by_arrow || direction == wanted - before) && sd_find_profile(wanted + direction * distance))
                return wanted + direction * distance;
}

static void sdshwn_profile_cb(int, int) {
    for (int i = 0; i < CYLINDERS; ++i) {
        SDT_cyl_comp& part = *CYLINDER_WINS[i].part;
        if (part.type == noted_profiles[i]) continue;
        part.type = find_nearest_profile(part.type, noted_profiles[i]);
        const bool had_part = noted_profiles[i] > 0;  // otherwise -1: the ship had no such part
        if (had_part) continue;
        part.segments = 10;  // a new part needs usable values, which the player can change
        part.distortion = SD_WIDTH;
    }
    sdshwn_note_profiles();
}

// ---- groups of controls

// `x` is the middle of the number box.
static void add_stepper(WNT_pane& p, int slot, const char* caption, int x, int y, float& value, double least,
                        double most) {
    wn_add_spin(p, slot, caption, x, y, 150, &value, least, most, 0.1).anchor = WN_CENTRE;
}

static void add_row(WNT_pane& p, int slot, const char* caption, int x, int y, float& value, double least,
                    double most) {
    wn_add_label(p, slot, caption, x + 10, y);
    add_stepper(p, slot + 1, caption, x + 160, y, value, least, most);
}

static void add_wing_heights(WNT_pane& p, int slot, int x, int y, float& middle, float& tip) {
    wn_add_label(p, slot, "HEIGHT", x + 10, y);
    add_stepper(p, slot + 1, "MIDDLE", x + 160, y, middle, -100, 100);
    add_stepper(p, slot + 2, "TIP", x + 160, y + 36, tip, -100, 100);
}

// In the game's font, \7 is a piece of a horizontal line.
static void add_title(WNT_pane& p, int slot, const char* words, size_t line_length, int x, int y) {
    wn_add_label(p, slot, (words + std::string(line_length, '\7')).c_str(), x, y);
}

// Projections are fins on a cylinder, or small wings on a larger wing. A part can have two kinds of them.
// Each kind has a column of controls.
static void sdshwn_add_projection_comps(WNT_pane& p, SDT_wing_mount (&mounts)[2], int y) {
    for (int i = 0; i < 2; ++i) {
        SDT_wing_mount& m = mounts[i];
        const int slot = 60 + 20 * i, x = 10 + 240 * i;  // first slot and left end of this column
        constexpr int LINE_LENGTH = 23;
        add_title(p, slot + 19, "Projection", LINE_LENGTH, x, y - 10);
        // Sliders: slot, caption, x, y, width, variable, minimum, maximum, step.
        wn_add_slider(p, slot, "NO. PROJECTION", x + 10, y + 20, 110, &m.count, 0, 2, 1);
        wn_add_slider(p, slot + 1, "PROJECTION TYPE", x + 130, y + 20, 110, &m.wing_type, 0, 7, 1);
        wn_add_slider(p, slot + 2, "PROJECTION ANGLE", x + 10, y + 60, 230, &m.angle, 0, 359'000, 1);
        wn_add_slider(p, slot + 3, "PROJECTION TEXTURE", x + 10, y + 100, 230, &m.remap_row, 0, 8, 1);
        add_row(p, slot + 4, "SPAN", x, y + 176, m.span, 1, 100);
        add_row(p, slot + 6, "WIDTH", x, y + 206, m.chord, 1, 100);
        add_row(p, slot + 8, "X OFFSET", x, y + 236, m.x, -100, 100);
        add_row(p, slot + 10, "Y OFFSET", x, y + 272, m.y, -100, 100);
        add_row(p, slot + 12, "Z OFFSET", x, y + 308, m.z, -100, 100);
        add_wing_heights(p, slot + 15, x, y + 378, m.middle_raise, m.tip_raise);
    }
}

static void add_offsets(WNT_pane& p, int slot, int y, float& along_x, float& along_y, float& along_z) {
    add_stepper(p, slot, "X OFFSET", 110, y, along_x, -200, 200);
    add_stepper(p, slot + 1, "Y OFFSET", 110, y + 36, along_y, -200, 200);
    add_stepper(p, slot + 2, "Z OFFSET", 110, y + 72, along_z, -200, 200);
}

static void sdshwn_add_canopy_comps(WNT_pane& p, SDSHT_canopy& canopy) {
    add_title(p, 109, "Canopy", 33, 10, 1020);
    wn_add_slider(p, 100, "CANOPY TYPE", 30, 1050, 110, &canopy.kind, 0, 2, 1);
    wn_add_slider(p, 101, "TEXTURE ID", 210, 1050, 110, &canopy.layout, 0, 7, 1);
    add_offsets(p, 102, 1086, canopy.x, canopy.y, canopy.z);
    add_stepper(p, 105, "LENGTH", 290, 1086, canopy.length, -200, 200);
    add_stepper(p, 106, "HEIGHT LENGTH", 290, 1122, canopy.middle_length, -200, 200);
    add_stepper(p, 107, "WIDTH", 290, 1158, canopy.width, -200, 200);
    add_stepper(p, 108, "HEIGHT", 290, 1194, canopy.height, -200, 200);
}

static void sdshwn_add_landing_gear_comps(WNT_pane& p, SDSHT_leg& leg) {
    add_title(p, 103, "Landing Gear", 25, 10, 1020);
    add_offsets(p, 100, 1050, leg.x, leg.y, leg.z);
}

static void sdshwn_add_foot_comps(WNT_pane& p, SDSHT_foot& foot) {
    add_title(p, 105, "Foot", 33, 10, 1020);
    wn_add_slider(p, 100, "FOOT TYPE", 20, 1050, 110, &foot.kind, 0, 1, 1);
    add_stepper(p, 101, "FOOT LENGTH", 110, 1086, foot.length, 0, 200);
    add_stepper(p, 102, "FOOT WIDTH", 110, 1122, foot.width, 0, 200);
    add_stepper(p, 103, "FOOT HEIGHT", 110, 1158, foot.height, 0, 200);
    add_stepper(p, 104, "Z OFFSET", 110, 1194, foot.z, -200, 200);
}

// ---- windows

static void set_part_window(WNT_win& win, const char* caption, int y, int width, int most_height) {
    wn_set_window(win, caption, {10, y, width, 400}, WN_LEAST_SIZE, {width, most_height});
    win.close_box = win.hidden = 1;
    win.rolled_up_x = win.x;
    win.rolled_up_y = win.y;
}

static WNT_win* sdshwn_create_comp_win(int number) {
    const auto& row = CYLINDER_WINS[number];
    SDT_cyl_comp& c = *row.part;
    WNT_win& win = *wn_new_window(row.label);
    const int y = 110 + 20 * number;  // each window a little lower, so that all captions can be seen
    constexpr int WIDTH = 550, MOST_HEIGHT = 600;
    set_part_window(win, row.caption, y, WIDTH, MOST_HEIGHT);
    WNT_pane& p = wn_add_components(win, 0, {10, 20, 500, 600}, WN_FRAMED, nullptr);
    wn_add_slider(p, 0, "ITERATIONS", 250, 20, 100, &c.segments, 3, 20, 1);
    wn_add_slider(p, 2, "CYLINDER TYPE", 250, 60, 100, &c.type, row.lowest, row.highest, 1).callback =
        sdshwn_profile_cb;
    wn_add_slider(p, 5, "DISTORTION TYPE", 20, 60, 100, &c.distortion, 0, 3, 1);
    constexpr int CHECK_BOXES_Y = 20;
    sdwn_add_shape_comps(p, c, CHECK_BOXES_Y);  // uses the slots 6 to 47
    sdshwn_add_projection_comps(p, c.fins, 570);
    return &win;
}

static WNT_win* sdshwn_create_wing_win(int number) {
    const auto& row = WING_WINS[number];
    SDT_wing_comp& w = *row.wing;
    WNT_win& win = *wn_new_window(row.label);
    constexpr int WIDTH = 590, MOST_HEIGHT = 400;
    set_part_window(win, row.caption, row.y, WIDTH, MOST_HEIGHT);
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 530, 500}, WN_FRAMED, nullptr);
    wn_add_slider(p, 0, "WING TYPE", 10, 20, 230, &w.wing_type, 0, SD_WING_TYPES - 1, 1);
    // "Pre Rotate" turns the wing by "WING ANGLE" before it is scaled to its size, "Post Rotate" turns it at
    // the end. If both are checked, the wing is turned twice.
    wn_add_slider(p, 2, "WING ANGLE", 10, 60, 230, &w.angle, 0, 359'000, 1'000);
    wn_add_check_box(p, 3, "Pre Rotate", 10, 90, &w.rotate_first);
    wn_add_check_box(p, 4, "Post Rotate", 135, 90, &w.rotate_last);
    add_row(p, 5, "SPAN", 0, 140, w.span, 1, 100);
    add_row(p, 10, "WIDTH", 0, 170, w.chord, 1, 100);
    add_row(p, 12, "Z OFFSET", 0, 200, w.mount_z, -200, 200);
    add_wing_heights(p, 15, 0, 270, w.middle_raise, w.tip_raise);
    sdshwn_add_projection_comps(p, w.sub_wings, 360);
    return &win;
}

void sdshwn_create_part_wins(std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows) {
    for (int i = 0; i < SDSHWN_PART_WINDOWS; ++i)
        windows[i] = i < CYLINDERS ? sdshwn_create_comp_win(i) : sdshwn_create_wing_win(i - CYLINDERS);
    sdshwn_add_canopy_comps(windows[CABIN]->panes[0], design.canopy);
    sdshwn_add_landing_gear_comps(windows[FRONT_UPPER_LEG]->panes[0], design.front_right_leg);
    sdshwn_add_foot_comps(windows[FRONT_LOWER_LEG]->panes[0], design.front_right_leg.foot);
    sdshwn_add_landing_gear_comps(windows[REAR_UPPER_LEG]->panes[0], design.rear_right_leg);
    sdshwn_add_foot_comps(windows[REAR_LOWER_LEG]->panes[0], design.rear_right_leg.foot);
}

void sdshwn_add_part_menus(WNT_win& bar, std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows) {
    const auto add_items = [&](std::initializer_list<int> parts) {
        for (const int i : parts) wn_add_menu_item(bar, CYLINDER_WINS[i].caption, windows[i]);
    };
    wn_add_menu(bar, 120, "FUSELAGE");  // 120: x position of the menu
    wn_add_menu_item(bar, "MAIN FUSELAGE 1", windows[BODY]);
    wn_add_menu_item(bar, "FUSELAGE      2", windows[BODY2]);
    wn_add_menu_item(bar, "FUSELAGE      3", windows[BODY3]);
    wn_add_menu_item(bar, "FUSELAGE      4", windows[BODY4]);
    add_items({TAIL1, TAIL2});
    wn_add_menu(bar, 240, "COCKPIT AREA");
    add_items({CABIN, BRIDGE, NECK});
    wn_add_menu(bar, 380, "UNDERCARRIAGE");
    add_items({FRONT_UPPER_LEG, FRONT_LOWER_LEG, REAR_UPPER_LEG, REAR_LOWER_LEG});
    wn_add_menu(bar, 530, "WINGS");
    for (int i = CYLINDERS; i < SDSHWN_PART_WINDOWS; ++i)
        wn_add_menu_item(bar, WING_WINS[i - CYLINDERS].menu_item, windows[i]);
}
