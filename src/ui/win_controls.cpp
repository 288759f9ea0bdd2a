// win_controls.cpp: draws the controls of windows. All colours come from the player's window settings.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/key_codes.h"
#include "device/input/pointer.h"
#include "device/picture/bmp_list.h"
#include "ui/language.h"
#include "ui/win_local.h"
#include "ui/win_util.h"

// ---- the pictures of controls (arrows, check boxes, mouse pointers…). They lie side by side in one image,
// which is grey in its file and is tinted with the window colours.
constexpr int SHEET_WIDTH = 256, SHEET_HEIGHT = 192;  // pixels
constexpr int POINTER_ROW = 128;                      // the pictures of the mouse pointer begin in this row
static uint32_t sprites[SHEET_HEIGHT][SHEET_WIDTH];

uint32_t wn_mix_colours(uint32_t a, uint32_t b, int percent_of_b) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 24; shift += 8) {
        const int from = int(a >> shift & 255), to = int(b >> shift & 255);
        mixed |= uint32_t(from + (to - from) * percent_of_b / 100) << shift;
    }
    return mixed;
}

constexpr int WHITE = 255;  // the lightest grey of the pictures

static uint32_t det_tint(int grey) {
    // These greys become the secondary and the primary window colour, and white becomes the colour of text.
    constexpr int SECONDARY = 80, PRIMARY = 180;
    const OPT_window_options& o = op_window_options;
    if (grey < SECONDARY) {
        const uint32_t darkest = wn_mix_colours(WN_BLACK, o.secondary, 40);
        return wn_mix_colours(darkest, o.secondary, grey * 100 / SECONDARY);
    }
    if (grey < PRIMARY)
        return wn_mix_colours(o.secondary, o.primary, (grey - SECONDARY) * 100 / (PRIMARY - SECONDARY));
    return wn_mix_colours(o.primary, o.text, (grey - PRIMARY) * 100 / (WHITE - PRIMARY));
}

void wnut_set_sprite_colours() {
    const OPT_window_options& o = op_window_options;
    uint32_t tints[256] = {};  // the colour for each grey
    for (int grey = 1; grey < 256; ++grey) {
        const uint32_t tint = det_tint(grey);
        tints[grey] = tint ? tint : 0x010101;  // pure black isn't drawn: it stands for transparent pixels
    }
    const BMT_texture& sheet = bm_textures[BM_CONTROLS_SLOT];
    if (!sheet.pixels || sheet.width < SHEET_WIDTH || sheet.height < SHEET_HEIGHT) {
        UT_ERROR("No controls in %s", sheet.path);
        return;
    }
    for (int y = 0; y < SHEET_HEIGHT; ++y)
        for (int x = 0; x < SHEET_WIDTH; ++x) {
            const uint32_t grey = sheet.pixels[y * sheet.width + x] >> 8 & 255;
            // The lighter greys of mouse pointers get lighter colours than those of controls, so that
            // pointers can be seen in front of the windows.
            constexpr int LIGHT = 100;
            const bool light = y >= POINTER_ROW && grey >= LIGHT;
            sprites[y][x] = light ? wn_mix_colours(o.frame, o.text, int(grey - LIGHT) * 100 / (WHITE - LIGHT))
                                  : tints[grey];
        }
}

void wnut_load_win_texture() {
    bm_read_bmp_file("textures/text_win_new.bmp", BM_KEEP_PIXELS, BM_NO_TEXTURE,
                     bm_textures[BM_CONTROLS_SLOT]);
}

void wn_draw_control_sprite(WNT_sprite sprite, int x, int y) {
    rndd_draw_picture_part(x, y, &sprites[0][sprite * WN_SPRITE_SIZE], SHEET_WIDTH, WN_SPRITE_SIZE,
                           WN_SPRITE_SIZE);
}

void wn_draw_mouse_pointer() {
    const int x = ct_cursor_x, y = ct_cursor_y;
    // The image has a small pointer of 16 x 24 pixels and, from column 32 on, a large one of 32 x 48.
    if (op_window_options.large_pointer)
        rndd_draw_picture_part(x, y, &sprites[POINTER_ROW][32], SHEET_WIDTH, 32, 48);
    else
        rndd_draw_picture_part(x, y, &sprites[POINTER_ROW][0], SHEET_WIDTH, 16, 24);
}

// ---- parts that several controls have in common
static uint32_t dim_text_colour() {
    return wn_mix_colours(op_window_options.text, op_window_options.frame, 60);
}

static void draw_field(const WNT_area& a, WNT_interaction interaction) {
    const OPT_window_options& o = op_window_options;
    rndd_fill_box(a.x + 1, a.y + 1, a.width - 2, a.height - 2, wn_mix_colours(WN_BLACK, o.secondary, 45));
    rndd_draw_clipped_box(a.x, a.y, a.width, a.height, interaction == WN_UNTOUCHED ? o.primary : o.frame);
}

static void draw_line_in(const WNT_area& a, const char* text, uint32_t colour, WNT_anchor anchor) {
    const int max_length = std::max((a.width - 4) / wn_char_width, 0);
    const int length = std::min(int(strlen(text)), max_length), width = length * wn_char_width;
    const int x = anchor == WN_LEFT     ? a.x + 4
                  : anchor == WN_CENTRE ? a.x + (a.width - width + 1) / 2
                                        : a.x + a.width - width - 3;
    rndd_draw_text(text, length, colour, x, a.y + (a.height - wn_char_height) / 2);
}

static void draw_caption_above(const WNT_component& c, const WNT_area& a, const char* text) {
    // A translation that is longer than the English caption and wider than the control is cut off, or it
    // could run into the next control.
    const int max_length = std::max(a.width / wn_char_width, int(strlen(c.caption)));
    rndd_draw_text(text, std::min(int(strlen(text)), max_length), dim_text_colour(), a.x,
                   a.y - wn_char_height - 1);
}

// Writes the control's value with as many decimals as its step has, or with one if there is no step.
static void format_value(const WNT_component& c, char text[32]) {
    int decimals = 0;
    if (c.value.type == WNT_value::REAL)
        for (double step = c.step > 0 ? c.step : 0.1; decimals < 5 && fabs(step - round(step)) > 1e-6;
             ++decimals)
            step *= 10;
    snprintf(text, 32, "%.*f", decimals, wn_get_value(c.value));
}

static void draw_button_face(const WNT_area& a, uint32_t fill, uint32_t edge, WNT_interaction interaction,
                             bool lit) {
    if (interaction == WN_HELD)
        fill = edge;
    else if (lit)
        fill = wn_mix_colours(fill, edge, 70);
    else if (interaction == WN_HOVERED)
        fill = wn_mix_colours(fill, edge, 35);
    rndd_fill_box(a.x + 1, a.y + 1, a.width - 2, a.height - 2, fill);
    rndd_draw_hline(a.x + 1, a.x + a.width - 2, a.y + 1, wn_mix_colours(fill, op_window_options.text, 12));
    rndd_draw_clipped_box(a.x, a.y, a.width, a.height,
                          interaction == WN_UNTOUCHED ? edge : op_window_options.frame);
}

static int count_spaces_at_end(const char* text) {
    const int length = int(strlen(text));
    int spaces = 0;
    while (spaces < length && text[length - 1 - spaces] == ' ') ++spaces;
    return spaces;
}

// ---- the controls. In all these functions, `a` is the area of the control `c` on the screen, and `text` its
// translated caption.
static void draw_button(const WNT_component& c, const WNT_area& a, const char* text,
                        WNT_interaction interaction) {
    const OPT_window_options& o = op_window_options;
    if (c.kind == WN_PUSH_BUTTON)
        draw_button_face(a, o.button, o.button_edge, interaction, c.lit);
    else
        draw_button_face(a, o.secondary, o.primary, interaction, c.lit);
    // Spaces at the end of a caption are meant to make a button wider. In a button with a fixed width, these
    // spaces are ignored, and the rest of the caption is centred.
    WNT_area inside = a;
    const bool has_fixed_width = c.width >= 0;
    if (has_fixed_width) inside.x += count_spaces_at_end(text) * wn_char_width / 2;
    draw_line_in(inside, text, o.text, WN_CENTRE);
}

static void draw_label(const WNT_component& c, const WNT_area& a, const char* text) {
    const OPT_window_options& o = op_window_options;
    if (!c.caption[0] && c.value.type != WNT_value::NONE) {
        rndd_fill_box(a.x + 1, a.y + 1, a.width - 2, a.height - 2, uint32_t(wn_get_value(c.value)));
        rndd_draw_clipped_box(a.x, a.y, a.width, a.height, o.primary);
        return;
    }
    rndd_draw_text(text, c.colour ? c.colour : c.kind == WN_HEADING ? o.title : o.text, a.x, a.y);
}

static void draw_check_or_option(const WNT_component& c, const WNT_area& a, const char* text,
                                 WNT_interaction interaction) {
    const bool set = c.kind == WN_OPTION_ON || (c.kind == WN_CHECK_BOX && wn_get_value(c.value) != 0);
    wn_draw_control_sprite(c.kind == WN_CHECK_BOX ? (set ? WN_BOX_SET_SPRITE : WN_BOX_CLEAR_SPRITE)
                                                  : (set ? WN_OPTION_SET_SPRITE : WN_OPTION_CLEAR_SPRITE),
                           c.box_last ? a.x + a.width - WN_SPRITE_SIZE : a.x, a.y);
    rndd_draw_text(text, interaction == WN_UNTOUCHED && !set ? dim_text_colour() : op_window_options.text,
                   c.box_last ? a.x : a.x + WN_SPRITE_SIZE + 5, a.y + 2);
}

// Returns 0 if the control's value is its minimum, and 1 if it is its maximum.
static double det_relative_value(const WNT_component& c) {
    const double range = c.maximum - c.minimum;
    return range > 0 ? std::clamp((wn_get_value(c.value) - c.minimum) / range, 0.0, 1.0) : 0;
}

// Writes the slider's value on its track, on the side of the knob that has more room. If there is too little
// room, the number covers a part of the knob.
static void draw_slider_number(const WNT_component& c, const WNT_area& track, int knob_left) {
    char number[32];
    format_value(c, number);
    const int left_room = knob_left - track.x, right_room = track.width - WN_KNOB_WIDTH - left_room;
    const int width = int(strlen(number)) * wn_char_width;
    if (width > track.width) return;
    // Pixels between the number and the end of the slider's track: 4, or fewer if the number needs the room.
    const int gap = std::clamp(std::max(left_room, right_room) - width, 1, 4);
    rndd_draw_text(number, op_window_options.text,
                   left_room < right_room ? track.x + track.width - gap - width : track.x + gap, track.y + 2);
}

static void draw_slider(const WNT_component& c, const WNT_area& a, const char* text,
                        WNT_interaction interaction) {
    const OPT_window_options& o = op_window_options;
    draw_caption_above(c, a, text);
    const WNT_area track = {a.x + WN_SPRITE_SIZE, a.y, a.width - 2 * WN_SPRITE_SIZE, a.height};
    const int knob_left = track.x + int(lrint(det_relative_value(c) * (track.width - WN_KNOB_WIDTH)));
    draw_field({track.x, track.y + 1, track.width, track.height - 2}, interaction);
    rndd_fill_box(track.x + 1, track.y + 2, knob_left - track.x, track.height - 4,
                  wn_mix_colours(o.secondary, o.primary, 30));
    wn_draw_control_sprite(WN_LEFT_SPRITE, a.x, a.y);
    wn_draw_control_sprite(WN_RIGHT_SPRITE, a.x + a.width - WN_SPRITE_SIZE, a.y);
    // The knob is narrower than its picture.
    constexpr int KNOB_MARGIN = (WN_SPRITE_SIZE - WN_KNOB_WIDTH) / 2;
    wn_draw_control_sprite(WN_SLIDER_KNOB_SPRITE, knob_left - KNOB_MARGIN, a.y);
    draw_slider_number(c, track, knob_left);
}

constexpr int POINTS_LEFT = -1, POINTS_RIGHT = 1;

// An arrow head stands for a step; two stand for 10 steps, and three for 100.
static void draw_spin_button(const WNT_area& a, int heads, int direction) {
    const OPT_window_options& o = op_window_options;
    draw_button_face(a, o.secondary, o.primary, WN_UNTOUCHED, false);
    // An arrow head is 7 pixels high, has one pixel in each row, and begins 3 pixels right of the previous
    // head.
    const int left = a.x + (a.width - heads * 3 - 1) / 2, middle = a.y + a.height / 2;
    for (int i = 0; i < heads; ++i)
        for (int row = -3; row <= 3; ++row) {
            const int column = direction < 0 ? abs(row) : 3 - abs(row);
            rndd_draw_hline(left + i * 3 + column, left + i * 3 + column, middle + row, o.text);
        }
}

static void draw_spin(const WNT_component& c, const WNT_area& a, const char* text,
                      WNT_interaction interaction) {
    draw_caption_above(c, a, text);
    const int width = wn_det_spin_button_width(a);
    // From the outermost pair of buttons, which has 3 arrow heads, to the innermost pair, which has one
    // arrow head.
    for (int i = 0; i < 3; ++i) {
        const int left = a.x + i * width, right = a.x + a.width - (i + 1) * width;
        // Each button is drawn one pixel wider, so that neighbours share the line between them.
        draw_spin_button({left, a.y, width + 1, a.height}, 3 - i, POINTS_LEFT);
        draw_spin_button({right - 1, a.y, width + 1, a.height}, 3 - i, POINTS_RIGHT);
    }
    const WNT_area field = {a.x + 3 * width, a.y, a.width - 6 * width, a.height};
    draw_field(field, interaction);
    char number[32];
    format_value(c, number);
    draw_line_in(field, number, op_window_options.text, WN_CENTRE);
}

static void draw_bar(const WNT_component& c, const WNT_area& a, const char* text) {
    const OPT_window_options& o = op_window_options;
    draw_caption_above(c, a, text);
    const WNT_area bar = {a.x, a.y + 1, a.width, a.height - 2};
    draw_field(bar, WN_UNTOUCHED);
    const int filled = int(lrint(det_relative_value(c) * (bar.width - 4)));
    rndd_fill_box(bar.x + 2, bar.y + 2, filled, bar.height - 4, c.colour ? c.colour : o.primary);
    char number[32];
    // Small values need a decimal.
    snprintf(number, sizeof number, c.maximum > 10 ? "%.0f" : "%.1f", wn_get_value(c.value));
    draw_line_in(bar, number, o.text, WN_CENTRE);
}

static void draw_text_field(const WNT_component& c, const WNT_area& a, const char* text,
                            WNT_interaction interaction) {
    const OPT_window_options& o = op_window_options;
    draw_caption_above(c, a, text);
    draw_field(a, interaction);
    if (!c.text) return;
    // If the text is wider than the field, show the part that ends at the caret. On the left and on the
    // right, 4 pixels of the field stay free.
    const int length = int(strlen(c.text)), max_shown = std::max((a.width - 8) / wn_char_width, 1);
    const int first = interaction == WN_EDITED ? std::max(wn_active.caret - max_shown, 0) : 0;
    rndd_draw_text(c.text + first, std::min(length - first, max_shown), o.text, a.x + 4, a.y + 2);
    if (interaction == WN_EDITED)
        rndd_fill_box(a.x + 3 + (wn_active.caret - first) * wn_char_width, a.y + 2, 2, a.height - 4, o.frame);
}

static void draw_key_field(const WNT_component& c, const WNT_area& a, WNT_interaction interaction) {
    const OPT_window_options& o = op_window_options;
    draw_field(a, interaction);
    if (interaction == WN_EDITED)
        draw_line_in(a, ln_text("PRESS A KEY"), o.frame, WN_CENTRE);
    else
        draw_line_in(a, di_key_name(int(wn_get_value(c.value))), o.text, WN_CENTRE);
}

static void draw_rows(const WNT_component& c, const WNT_area& a, int text_x, int marked) {
    const OPT_window_options& o = op_window_options;
    const int max_length = (a.x + a.width - text_x) / wn_char_width;
    for (int i = 0; i < c.rows_shown && c.scroll + i < c.row_count; ++i) {
        const WNT_row& row = c.rows[c.scroll + i];
        const int y = a.y + i * wn_char_height;
        if (c.scroll + i == marked)
            rndd_fill_box(a.x, y, a.width, wn_char_height, wn_mix_colours(o.secondary, o.primary, 80));
        rndd_draw_text(row.text, std::min(int(strnlen(row.text, sizeof row.text)), max_length), o.text,
                       text_x, y);
    }
}

static void draw_list(const WNT_component& c, const WNT_area& a, const char* text,
                      WNT_interaction interaction) {
    const WNT_scroll_bar bar = wn_list_bar(c, a);
    draw_caption_above(c, a, text);
    draw_field(a, interaction);
    draw_rows(c, {a.x + 1, a.y + 1, a.width - 2 - bar.area.width, a.height - 2}, a.x + 3, c.selected);
    wn_draw_scroll_bar(bar);
}

// Draws only the selected row. While the list is open, wn_draw_open_choice draws all rows.
static void draw_choice(WNT_component& c, const WNT_area& a, const char* text, WNT_interaction interaction) {
    // The list may show a variable of the game, which can have changed since the last frame.
    if (c.value.type != WNT_value::NONE) wn_set_list_selection(c, int(wn_get_value(c.value)));
    const OPT_window_options& o = op_window_options;
    // The field stands to the right of the caption and is as wide as the opened list.
    const WNT_area list = wn_choice_list_area(c, a), field = {list.x, a.y, list.width, a.height};
    rndd_draw_text(text, dim_text_colour(), a.x, a.y + 2);
    draw_field(field, interaction);
    if (c.selected >= 0 && c.selected < c.row_count)
        draw_line_in(field, c.rows[c.selected].text, o.text, WN_LEFT);
    const bool is_open = interaction == WN_EDITED;
    wn_draw_control_sprite(is_open ? WN_CHOICE_OPEN_SPRITE : WN_CHOICE_CLOSED_SPRITE,
                           field.x + field.width - WN_SPRITE_SIZE, a.y);
}

void wn_draw_open_choice(const WNT_component& c, const WNT_area& area) {
    const WNT_area a = wn_choice_list_area(c, area);
    const WNT_scroll_bar bar = wn_list_bar(c, a);
    draw_field(a, WN_HELD);
    const int row = wn_choice_row(c, a, ct_cursor_x, ct_cursor_y);
    draw_rows(c, {a.x + 2, a.y + 2, a.width - 4 - bar.area.width, a.height - 4}, a.x + 4,
              row >= 0 ? row : c.selected);
    wn_draw_scroll_bar(bar);
}

// Surrounds the controls in the slots from c.first to c.last, and their captions. The pane's content begins
// at x, y on the screen.
static void draw_frame(const WNT_pane& pane, const WNT_component& c, int x, int y, const char* text) {
    constexpr int gap = 5;  // pixels between the controls and the frame
    // Edges of the box around all controls of the frame, relative to the corner of the pane's content.
    int left = INT32_MAX, top = INT32_MAX, right = 0, bottom = 0;
    for (int i = std::max(c.first, 0); i <= c.last && i < WN_MAX_COMPONENTS; ++i) {
        const WNT_component& other = pane.components[i];
        if (!wn_in_use(other) || other.kind == WN_FRAME) continue;
        const WNT_area a = wn_component_area(pane, other);
        // Spins, sliders, text fields and bars
        const bool has_caption_above =
            other.caption[0] &&
            (other.kind == WN_REAL_SPIN || other.kind == WN_SPIN ||
             (other.kind >= WN_REAL_SLIDER && other.kind <= WN_BAR_2) || other.kind == WN_TEXT_FIELD_2);
        left = std::min(left, a.x);
        top = std::min(top, a.y - (has_caption_above ? wn_char_height + 1 : 0));
        right = std::max(right, a.x + a.width);
        bottom = std::max(bottom, a.y + a.height);
    }
    if (right <= left) return;  // there are no controls to surround
    // Where the four lines of the frame lie on the screen. The title interrupts the upper line, which runs at
    // half the title's height.
    constexpr int half_title = wn_char_height / 2;
    const int upper = y + top - gap - half_title;
    const int from = x + left - gap, to = x + right + gap - 1;  // x of the left and the right line
    const int lower = y + bottom + gap - 2;
    const int length = std::min(int(strlen(text)), (to - from - 6) / wn_char_width);
    // The title begins 10 pixels from the left, or less if it is nearly as wide as the frame.
    const int title = from + std::min(10, (to - from - length * wn_char_width) / 2 + 1);
    const int title_end = title + std::max(length, 0) * wn_char_width;
    const uint32_t colour = wn_mix_colours(op_window_options.secondary, op_window_options.primary, 70);
    rndd_draw_hline(from, length > 0 ? title - 4 : to, upper, colour);
    if (length > 0) rndd_draw_hline(title_end + 3, to, upper, colour);
    rndd_draw_vline(from, upper, lower, colour);
    rndd_draw_vline(to, upper, lower, colour);
    rndd_draw_hline(from, to, lower, colour);
    if (length > 0) rndd_draw_text(text, length, op_window_options.frame, title, upper - half_title);
}

const char* wn_component_text(const char* window, WNT_component& c) {
    if (c.language_version != ln_version) {
        const char* text = ln_window_text(window, c.caption);
        c.translation = text == c.caption ? nullptr : text;
        c.language_version = ln_version;
    }
    return c.translation ? c.translation : c.caption;
}

void wn_draw_component(WNT_win& win, WNT_pane& pane, int component, int x, int y,
                       WNT_interaction interaction) {
    WNT_component& c = pane.components[component];
    const char* text = wn_component_text(win.name, c);
    WNT_area a = wn_component_area(pane, c);
    a.x += x;
    a.y += y;
    if (a.y - wn_char_height - 1 > rndd_clip_bottom || a.y + a.height < rndd_clip_top) {
        // The control is scrolled out of sight. But a frame surrounds other controls, so it may be visible
        // although its own area `a` isn't.
        if (c.kind != WN_FRAME) return;
    }
    switch (c.kind) {
        case WN_PUSH_BUTTON:
        case WN_BUTTON: draw_button(c, a, text, interaction); break;
        case WN_LABEL:
        case WN_HEADING: draw_label(c, a, text); break;
        case WN_OPTION_ON:
        case WN_OPTION_OFF:
        case WN_CHECK_BOX: draw_check_or_option(c, a, text, interaction); break;
        case WN_REAL_SPIN:
        case WN_SPIN: draw_spin(c, a, text, interaction); break;
        case WN_REAL_SLIDER:
        case WN_SLIDER: draw_slider(c, a, text, interaction); break;
        case WN_TEXT_FIELD:
        case WN_TEXT_FIELD_2: draw_text_field(c, a, text, interaction); break;
        case WN_REAL_BAR:
        case WN_BAR:
        case WN_BAR_2: draw_bar(c, a, text); break;
        case WN_LIST: draw_list(c, a, text, interaction); break;
        case WN_DRAWN_ROW:
            if (c.draw) c.draw(a.x, a.y, a.width, a.height, c.item);
            break;
        case WN_FRAME: draw_frame(pane, c, x, y, text); break;
        case WN_CHOICE: draw_choice(c, a, text, interaction); break;
        case WN_KEY_FIELD: draw_key_field(c, a, interaction); break;
    }
}

void wn_draw_scroll_bar(const WNT_scroll_bar& bar) {
    const WNT_area& a = bar.area;
    if (a.width <= 0) return;
    // `track`: how many pixels the knob can move, which is the bar's length without the two arrows and the
    // knob
    const int length = bar.horizontal ? a.width : a.height, track = length - 3 * WN_SPRITE_SIZE;
    rndd_fill_box(a.x, a.y, a.width, a.height, wn_mix_colours(WN_BLACK, op_window_options.secondary, 60));
    const auto draw_sprite = [&](WNT_sprite sprite, int from_start) {
        wn_draw_control_sprite(sprite, bar.horizontal ? a.x + from_start : a.x,
                               bar.horizontal ? a.y : a.y + from_start);
    };
    draw_sprite(bar.horizontal ? WN_LEFT_SPRITE : WN_UP_SPRITE, 0);
    draw_sprite(bar.horizontal ? WN_RIGHT_SPRITE : WN_DOWN_SPRITE, length - WN_SPRITE_SIZE);
    const int last_position = bar.total - bar.visible;
    if (track > 0 && last_position > 0)
        draw_sprite(WN_SCROLL_KNOB_SPRITE, WN_SPRITE_SIZE + track * bar.position / last_position);
}
