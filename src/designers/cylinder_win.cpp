#include "designers/cylinder_win.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

SDWNT_cyl_design sdwn_cyl_design;
static WNT_win* window;

enum { TABS, SETTINGS, ROW, PREVIEW = 4 };             // panes
enum { PROFILE_TAB = 10, TEXTURE_TAB, MORPHING_TAB };  // buttons that open the tabs
constexpr int VERTEX_COUNT = 0;                        // slot of "NUMBER VERTICES" on the profile tab
static int sdwn_cyl_tab;                               // the tab that is shown: PROFILE_TAB and so on

constexpr int WIDTH = 950, HEIGHT = 800;  // size of the window
constexpr int STRIP_HEIGHT = 100;  // pixels: the strip below the preview, in which the profile is drawn
// The part above the strip has the shape of a screen of 1280 x 1024.
constexpr WNT_box PREVIEW_BOX = {535, 70, WIDTH - 570, (WIDTH - 570) * 1024 / 1280 + STRIP_HEIGHT};

// ---- the preview

// The upper part of the preview shows only a sky, not the solid that the player designs.
static void sdwn_cyl_comp_win_da_cb(WNT_pane&, int x, int y) {
    UT_TRACE("Start Component");
    // Leaves out the border, 2 pixels wide. The width is 0 if no part of the pane is visible.
    if (wnut_set_d3d_clipped_view_port(x + 2, y + 2, PREVIEW_BOX.width - 4).port.width == 0) return;
    d3d_set_view_transform({}, 0, 0, 0);
    d3d_clear_picture(0);
    rn_reset_scene_values();
    rnsl_render_nebula();
    rnsl_render_distant_stars({}, 0xffffff);
    // Back to the projection of the whole screen. The view port can stay: the next 3D scene or view sets its
    // own.
    d3d_set_proj_transform();
}

// Draws the profile in the strip at the bottom of the pane. The axis runs from left to right. The line is
// stretched to fill the strip, and each point has a cross.
static void sdwn_cyl_profile_win_da_cb(WNT_pane& pane, int x, int y) {
    constexpr uint32_t WHITE = 0xffffff, CYAN = 0xdfdf, BLACK = 0;
    constexpr int SIDE = 10, BOTTOM = 5, HIGHEST = 80;  // pixels: margins, and height of the highest point
    UT_TRACE("Start Component");
    wnut_fill_box(x, y + pane.height - STRIP_HEIGHT, pane.width, STRIP_HEIGHT, BLACK);
    const SDT_poly_def& profile = sdwn_cyl_design.profile;
    // Heights (y) and positions along the axis (z) are negative, so the highest and the farthest point have
    // the least values.
    double highest = 0, farthest = 0;
    for (int i = 0; i < profile.vertex_count; ++i) {
        highest = std::min(highest, double(profile.vertices[i].y));
        farthest = std::min(farthest, double(profile.vertices[i].z));
    }
    if (farthest == 0) return;       // there is no profile yet
    if (highest == 0) highest = -1;  // the profile is flat: avoid dividing by 0
    const auto screen_x = [&](int i) {
        return x + SIDE + int(lround((pane.width - 2 * SIDE) * (profile.vertices[i].z / farthest)));
    };
    const auto screen_y = [&](int i) {
        return y + pane.height - BOTTOM - int(lround(HIGHEST * (profile.vertices[i].y / highest)));
    };
    for (int i = 0; i < profile.vertex_count; ++i) {
        const int px = screen_x(i), py = screen_y(i);
        if (i + 1 < profile.vertex_count) rndd_draw_line(px, py, screen_x(i + 1), screen_y(i + 1), WHITE);
        rndd_draw_line(px - 3, py - 2, px + 3, py + 3, CYAN);
        rndd_draw_line(px + 3, py - 2, px - 3, py + 3, CYAN);
    }
}

// ---- the controls

// Heights (distances from the axis) and lengths are negative. The step is negative, too, so that the right
// buttons of a number box make the profile higher or longer.
static void sdwn_fill_profile_tab(WNT_pane& p) {
    SDT_poly_def& profile = sdwn_cyl_design.profile;
    wn_add_slider(p, VERTEX_COUNT, "NUMBER VERTICES", 10, 20, 100, &profile.vertex_count, 0, 20, 1);
    for (int i = 0; i < profile.vertex_count; ++i) {
        wn_add_spin(p, 10 + 2 * i, "HEIGHT", 10, 80 + 36 * i, 150, &profile.vertices[i].y, -20, 0, -0.1);
        wn_add_spin(p, 11 + 2 * i, "LENGTH", 180, 80 + 36 * i, 150, &profile.vertices[i].z, -20, 0, -0.1);
    }
}

namespace {
struct Size {
    const char* caption;
    float* value;
};
}  // namespace
// Adds a label, and beside it a column of number boxes, which get the slots after that of the label.
static void add_sizes(WNT_pane& p, int slot, const char* caption, int x, int y, double least, double most,
                      std::initializer_list<Size> sizes) {
    wn_add_label(p, slot, caption, x, y);
    for (const Size& size : sizes) {
        wn_add_spin(p, ++slot, size.caption, x + 75, y, 150, size.value, least, most, 0.1);
        y += 36;
    }
}

void sdwn_add_shape_comps(WNT_pane& p, SDT_cyl_comp& c, int top) {
    const auto add_angle = [&p](int slot, const char* caption, int x, int y, int width, int32_t& angle) {
        wn_add_slider(p, slot, caption, x, y, width, &angle, 0, 359'000, 1'000);  // thousandths of a degree
    };
    wn_add_label(p, 6, "SUPPRESS DISTORTION", 10, top);
    // These ends of the cylinder are scaled like its middle.
    wn_add_check_box(p, 7, "TOP   ", 160, top, &c.suppress_top);
    wn_add_check_box(p, 8, "BOTTOM", 160, top + 20, &c.suppress_bottom);

    // Slot, caption and position of the label; least and greatest value of the number boxes
    add_sizes(p, 10, "WIDTH", 10, 100, 0, 200,
              {{"TOP", &c.width[0]}, {"MID", &c.width[1]}, {"BOTTOM", &c.width[2]}});
    add_sizes(p, 15, "LENGTH", 10, 220, 0, 400,
              {{"LENGTH", &c.length}, {"TOP LENGTH", &c.top_length}, {"BOTTOM LENGTH", &c.bottom_length}});
    add_sizes(p, 20, "HEIGHT", 250, 100, 0, 100,
              {{"TOP", &c.height[0]}, {"MIDDLE", &c.height[1]}, {"BOTTOM", &c.height[2]}});
    add_sizes(p, 25, "DEPTH", 250, 220, 0, 100,
              {{"TOP", &c.depth[0]}, {"MIDDLE", &c.depth[1]}, {"BOTTOM", &c.depth[2]}});
    add_sizes(p, 30, "SKEW", 10, 340, -100, 100, {{"X SKEW", &c.x_skew}, {"Y SKEW", &c.y_skew}});

    add_angle(35, "X ANGLE", 260, 340, 200, c.x_angle);
    add_angle(36, "Y ANGLE", 260, 380, 200, c.y_angle);
    add_angle(37, "Z ANGLE", 260, 420, 200, c.z_angle);

    add_angle(40, "BEND X ANGLE", 20, 480, 150, c.bend_x_angle);
    wn_add_check_box(p, 41, "AC", 180, 480, &c.bend_x_anticlockwise);
    wn_add_spin(p, 42, "X RADIUS", 35, 520, WN_AUTO, &c.bend_x_radius, 1, 100, 0.1);
    add_angle(45, "BEND Y ANGLE", 260, 480, 150, c.bend_y_angle);
    wn_add_check_box(p, 46, "AC", 420, 480, &c.bend_y_anticlockwise);
    wn_add_spin(p, 47, "Y RADIUS", 275, 520, WN_AUTO, &c.bend_y_radius, 1, 100, 0.1);
}

static void sdwn_fill_morphing_tab(WNT_pane& p) {
    static const WNT_row DISTORTIONS[] = {{"WIDTH", SD_WIDTH},
                                          {"WIDTH / LENGTH", SD_WIDTH_LENGTH},
                                          {"TAPER", SD_TAPER},
                                          {"TAPER + WIDTH / LENGTH", SD_TAPER_WIDTH_LENGTH}};
    SDT_cyl_comp& c = sdwn_cyl_design.component;
    wn_add_slider(p, 0, "ITERATIONS", 330, 20, 100, &c.segments, 3, 20, 1);
    wn_add_choice(p, 5, "DISTORTION TYPE", 17, 20, DISTORTIONS, int(std::size(DISTORTIONS)), &c.distortion);
    sdwn_add_shape_comps(p, c, 40);
}

static void sdwn_fill_profile_row_pane(WNT_pane& p) {
    SDT_cyl_profile& row = sdwn_cyl_design.row;
    const auto add = [&p](int slot, const char* caption, int x, int y, int32_t& value) {
        wn_add_slider(p, slot, caption, x, y, 150, &value, 0, 99, 1);
    };
    // Where the solid is slanted. SDT_cyl_profile explains these numbers.
    add(0, "DEPTH/LENGTH 1", 10, 20, row.depth_length[0]);
    add(1, "DEPTH/LENGTH 2", 10, 68, row.depth_length[1]);
    add(2, "DEPTH/LENGTH 3", 10, 116, row.depth_length[2]);
    add(10, "HEIGHT/LENGTH 1", 180, 20, row.height_length[0]);
    add(11, "HEIGHT/LENGTH 2", 180, 68, row.height_length[1]);
    add(12, "HEIGHT/LENGTH 3", 180, 116, row.height_length[2]);
    add(30, "LENGTH VERTEX", 10, 164, row.length_vertex);
    // The two points at which other parts of a ship are attached.
    add(20, "TOP MOUNT VERTEX", 10, 212, row.top_mount);
    add(21, "BOTTOM MOUNT VERTEX", 180, 212, row.bottom_mount);
}

static void sdwn_cyl_tab_cb(int pane, int component);

static void show_tab(int tab) {
    sdwn_cyl_tab = tab;
    for (const int button : {PROFILE_TAB, TEXTURE_TAB, MORPHING_TAB})
        window->panes[TABS].components[button].lit = button == tab;
    WNT_pane& p =
        wn_add_components(*window, SETTINGS, {15, 70, 500, HEIGHT - 130}, WN_FRAMED, sdwn_cyl_tab_cb);
    if (tab == PROFILE_TAB) sdwn_fill_profile_tab(p);
    if (tab == MORPHING_TAB) sdwn_fill_morphing_tab(p);  // the texture tab is empty
}

static void sdwn_cyl_tab_cb(int pane, int component) {
    if (pane == TABS) show_tab(component);
    // The tab has two controls for each point of the profile, so it is filled again.
    if (pane == SETTINGS && sdwn_cyl_tab == PROFILE_TAB && component == VERTEX_COUNT) show_tab(PROFILE_TAB);
}

void sdwn_create_cyl_comp_win(WNT_win& win) {
    window = &win;
    sdwn_cyl_design = {};
    sdwn_cyl_design.row.type = -1;                    // none of the profiles in sd_cyl_profile_table
    sdwn_cyl_design.component.distortion = SD_WIDTH;  // top, middle and bottom can differ in size

    wn_set_window(win, "CYLINDER COMPONENT", {30, 30, WIDTH, HEIGHT}, WN_LEAST_SIZE);
    wn_set_closable({&win});  // also hides the window
    WNT_pane& tabs = wn_add_components(win, TABS, {15, 10, WIDTH, 50}, WN_BARE, sdwn_cyl_tab_cb);
    wn_add_button(tabs, PROFILE_TAB, "CYLINDER PROFILE", 0, 10, 120);
    wn_add_button(tabs, TEXTURE_TAB, "CYLINDER TEXTURE", 130, 10, 120);
    wn_add_button(tabs, MORPHING_TAB, "CYLINDER MORPHING", 260, 10, WN_FIT_CAPTION);
    wn_add_draw_area(win, PREVIEW, PREVIEW_BOX, WN_FRAMED, sdwn_cyl_comp_win_da_cb,
                     sdwn_cyl_profile_win_da_cb);
    const int top = PREVIEW_BOX.height + 90;  // y of the pane below the preview
    const WNT_box below = {PREVIEW_BOX.x, top, PREVIEW_BOX.width, HEIGHT - top - 60};
    sdwn_fill_profile_row_pane(wn_add_components(win, ROW, below, WN_FRAMED, nullptr));
    show_tab(MORPHING_TAB);
}
