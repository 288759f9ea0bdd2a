#include "starmap/galaxy_edit_pages.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "base/utility.h"
#include "planets/atmosphere.h"
#include "planets/planet_texture.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/system_preview.h"
#include "ui/language.h"
#include "ui/win_build.h"

constexpr WNT_box PLACE = {15, 266, 500, 216};      // position and size of a page in the editor's window
constexpr int LEFT = 8, RIGHT = 260, COLUMN = 218;  // x of the two columns on a page, and their width

static PLT_planet& selected() {
    return gl_planets[gl_sel_body];
}

static WNT_pane& page() {
    return gledwn_system_win->panes[GLEDWN_PAGE_PANE];
}

// Starts an empty page. `button` is the caption of the button that applies the page's settings; null: the
// page has none.
static WNT_pane& new_page(WNT_callback callback, const char* button = "APPLY SETTINGS") {
    WNT_pane& p = wn_add_components(*gledwn_system_win, GLEDWN_PAGE_PANE, PLACE, WN_FRAMED, callback);
    if (button) wn_add_button(p, GLEDWN_APPLY, button, LEFT, 194, 120);
    return p;
}

// ---- lists of templates

static void add_templates(WNT_pane& p, const char* caption, const TXT_template* templates, int count,
                          int rows_shown, int chosen) {
    static std::vector<WNT_row> rows;  // static: the list uses the rows as long as it is shown
    rows.resize(size_t(count));
    for (int i = 0; WNT_row & row : rows) {
        ut_copy_text(row.text, sizeof row.text, templates[i].name);
        row.value = i++;
    }
    constexpr int CAPTION_Y = 7, LIST_Y = 20;
    wn_add_label(p, GLEDWN_LIST + 1, caption, LEFT, CAPTION_Y);
    constexpr int CHARACTERS = 28;  // width of the list
    wn_add_list(p, GLEDWN_LIST, LEFT, LIST_Y, CHARACTERS, std::min(count, rows_shown), rows.data(), count,
                std::clamp(chosen, 0, count - 1));
}

constexpr int LONG_LIST = 15;  // rows shown by a list that fills the page

static int chosen_template() {
    return page().components[GLEDWN_LIST].selected;
}

// ---- colours. Each has a column with three sliders, and below them a box that shows the colour

namespace {
struct Colour {
    const char* caption;
    uint32_t* value;
};
}  // namespace
// The controls of a colour: sliders for red, green and blue, then these two.
constexpr int SWATCH = 3, FRAME = 4;
static int32_t channels[4][3];  // values of the sliders: for each column red, green and blue, from 0 to 255

static void add_colour(WNT_pane& p, int column, const Colour& colour, int x, int width) {
    constexpr int TOP = 97, STEP = 29;  // pixels: y of the first slider, and step to the next
    const int slot = GLEDWN_FIRST_COLOUR + column * GLEDWN_COLOUR_SLOTS;  // index of the first control
    for (int i = 0; const char* caption : {"Red", "Green", "Blue"}) {     // a colour is 0x00RRGGBB
        int32_t& channel = channels[column][i] = *colour.value >> (16 - 8 * i) & 255;
        wn_add_slider(p, slot + i, caption, x, TOP + STEP * i, width, &channel, 0, 255, 1);
        ++i;
    }
    constexpr int BOX_Y = TOP + 2 * STEP + 18, BOX_HEIGHT = 9;  // below the last slider
    wn_add_swatch(p, slot + SWATCH, x, BOX_Y, width, BOX_HEIGHT, colour.value);
    wn_add_frame(p, slot + FRAME, colour.caption, slot, slot + SWATCH);
}

static void add_colours(WNT_pane& p, std::initializer_list<Colour> colours) {
    // Pixels that stay free: at the edges of the page, to the left of the sliders, and on both sides of them
    constexpr int PAGE_EDGES = 6, LEFT_OF_SLIDERS = 9, BESIDE_SLIDERS = 13;
    const int column_width = (PLACE.width - PAGE_EDGES) / int(colours.size());
    for (int column = 0; const Colour& colour : colours) {
        add_colour(p, column, colour, LEFT_OF_SLIDERS + column * column_width, column_width - BESIDE_SLIDERS);
        ++column;
    }
}

static void mix_colour(int component) {
    if (component < GLEDWN_FIRST_COLOUR) return;
    const int column = (component - GLEDWN_FIRST_COLOUR) / GLEDWN_COLOUR_SLOTS;
    const WNT_component& swatch =
        page().components[GLEDWN_FIRST_COLOUR + column * GLEDWN_COLOUR_SLOTS + SWATCH];
    const int32_t* channel = channels[column];
    wn_set_value(swatch.value, channel[0] << 16 | channel[1] << 8 | channel[2]);
}

// ---- the page for a body's description, and the page for the system's nebula

void gledwn_show_description_page() {
    wn_add_editable_text(*gledwn_system_win, GLEDWN_PAGE_PANE, PLACE, selected().description,
                         PL_MAX_DESCRIPTION - 1);
}

// The seed is the star's Hipparcos number, as for the nebula that the player sees in flight.
static void paint_nebula() {
    gl_show_preview_nebula(tx_nebula_temp.templates[chosen_template()], gl_planets[0].hip_id);
}

static void gledwn_nebula_cb(int, int) {
    gl_planets[0].nebula_temp = chosen_template();
    paint_nebula();
}

void gledwn_show_nebula_page() {
    add_templates(new_page(gledwn_nebula_cb, nullptr), "TEXTURES", tx_nebula_temp.templates,
                  tx_nebula_temp.count, LONG_LIST, gl_planets[0].nebula_temp);
    paint_nebula();
}

// ---- details

static GLEDT_details details;

static void gledwn_details_cb(int, int component) {
    if (component != GLEDWN_APPLY) return;
    gled_set_details(selected(), details);
    gled_apply_body();
}

void gledwn_show_details_page() {
    constexpr int LENGTH = sizeof details.name - 1, FIRST_SETTLEMENT = 41;
    details = gled_get_details(selected());  // the controls change this copy of the body's details
    const GLEDT_limits limits = gled_det_limits(selected());
    WNT_pane& p = new_page(gledwn_details_cb);
    // Each control: its index in the pane, caption, x, y, for some the width, and the variable that the
    // player changes. Spins and sliders also have a least value, a greatest value and a step.
    wn_add_label(p, 10, "NAME", LEFT, 7);
    wn_add_text_field(p, GLEDWN_NAME, "", LEFT, 22, details.name, LENGTH);
    wn_add_spin(p, GLEDWN_RADIUS, "Planet Radius", LEFT, 55, COLUMN, &details.radius, limits.least_radius,
                limits.greatest_radius, 100);
    // If the body can have cities, the check box stands lower, to leave room for three sliders above it.
    wn_add_check_box(p, 33, "Space Station ", LEFT, limits.cities ? 172 : 80, &details.station);
    if (!limits.cities) return;
    wn_add_slider(p, 30, "Number Cities", LEFT, 87, COLUMN, &details.cities, 0, limits.cities, 1);
    wn_add_slider(p, 31, "Number Towns", LEFT, 119, COLUMN, &details.towns, 0, limits.towns, 1);
    wn_add_slider(p, 32, "Number Volcanoes", LEFT, 151, COLUMN, &details.volcanoes, 0, limits.volcanoes, 1);
    wn_add_label(p, FIRST_SETTLEMENT - 1, "CITY/ TOWN NAME", RIGHT, 7);
    for (int i = 0; i < limits.cities + limits.towns; ++i)
        wn_add_text_field(p, FIRST_SETTLEMENT + i, "", RIGHT, 22 + 21 * i, details.settlements[i], LENGTH);
}

// ---- texture

static int32_t text_seed;  // the random seed on the page "Texture", from which the body's texture is painted

static void gledwn_texture_cb(int, int component) {
    if (component != GLEDWN_APPLY) return;
    selected().text_temp = chosen_template();
    selected().text_seed = text_seed;
    gled_apply_body();
}

void gledwn_show_texture_page() {
    const TXT_template_list& list = *pltx_det_templates(selected().type);
    text_seed = selected().text_seed;
    WNT_pane& p = new_page(gledwn_texture_cb);
    add_templates(p, "TEXTURES", list.templates, list.count, LONG_LIST, selected().text_temp);
    constexpr int GREATEST_SEED = 300'000;
    wn_add_spin(p, 1, "Random Seed", RIGHT, 22, COLUMN, &text_seed, 0, GREATEST_SEED, 1);
}

// ---- ring

static GLEDT_ring ring;

// If the player moves one edge of the ring too close to the other edge, the other edge moves, too.
static void gledwn_ring_cb(int, int component) {
    mix_colour(component);
    if (component == GLEDWN_INNER) ring.outer = std::max(ring.outer, ring.inner + GLED_LEAST_RING_WIDTH);
    if (component == GLEDWN_OUTER) ring.inner = std::min(ring.inner, ring.outer - GLED_LEAST_RING_WIDTH);
    if (component != GLEDWN_APPLY) return;
    gled_set_ring(selected(), ring);
    gled_apply_body();
}

void gledwn_show_ring_page() {
    ring = gled_get_ring(selected());
    // Least inner and greatest outer radius of a ring around this body.
    const float from = GLED_RING_FROM * selected().radius, to = GLED_RING_TO * selected().radius;
    WNT_pane& p = new_page(gledwn_ring_cb);
    wn_add_check_box(p, GLEDWN_HAS_RING, "Add Ring ", LEFT, 10, &ring.present);
    wn_add_spin(p, GLEDWN_INNER, "Inner Radius", LEFT, 45, COLUMN, &ring.inner, from,
                to - GLED_LEAST_RING_WIDTH, 100);
    wn_add_spin(p, GLEDWN_OUTER, "Outer Radius", RIGHT, 45, COLUMN, &ring.outer, from + GLED_LEAST_RING_WIDTH,
                to, 100);
    add_colours(p, {{"Primary Colour", &ring.colours[0]},
                    {"Secondary Colour", &ring.colours[1]},
                    {"Tertiary Colour", &ring.colours[2]}});
}

// ---- atmosphere

static GLEDT_air air;

static void gledwn_atmos_cb(int, int component) {
    mix_colour(component);
    if (component == GLEDWN_LIST) air.type = chosen_template();
    if (component != GLEDWN_APPLY) return;
    gled_set_air(selected(), air);
    gled_apply_body();
    gled_copy_atmosphere(gl_sel_body);  // if the player is in this system, its air changes, too
}

void gledwn_show_atmos_page() {
    air = gled_get_air(selected());
    WNT_pane& p = new_page(gledwn_atmos_cb);
    constexpr int ROWS_SHOWN = 3;
    add_templates(p, "ATMOS TEXTURE", tx_planet_atmos_temp.templates,
                  std::min(tx_planet_atmos_temp.count, PLAT_TEXTURES), ROWS_SHOWN, air.type);
    constexpr double LEAST = 0, GREATEST = 3, STEP = 0.01;
    // Despite the caption, a greater value means thinner fog.
    constexpr int FOG_CONTROL = 1, Y = 22, WIDTH = COLUMN;
    wn_add_spin(p, FOG_CONTROL, "Fog Density", RIGHT, Y, WIDTH, &air.visibility, LEAST, GREATEST, STEP);
    add_colours(p, {{"Outer Sky Colour", &air.outer_sky},
                    {"Inner Sky Colour", &air.inner_sky},
                    {"Cloud Colour", &air.clouds},
                    {"Fog Colour", &air.fog}});
}

// ---- new planets and moons

static int32_t new_type, new_place;  // what the player has chosen on the page ADD PLANET or ADD MOON

// Fills a page on which the player adds a planet or moon. They choose its type from the first `types` rows of
// TYPES, and its number among the planets or moons, from 1 to `places`. `noun` stands before each number, as
// in "Planet 3".
static void add_new_body(WNT_pane& p, const char* type_caption, int types, const char* noun, int places) {
    constexpr int32_t GAS_GIANT = 0;
    // Each row is a text and the type of the new body (PLT_planet::type).
    static const WNT_row TYPES[] = {{"Small Rock WITHOUT an Atmosphere", GLED_SMALL_ROCK},
                                    {"Small Rock WITH an Atmosphere", PL_RED_ROCK},
                                    {"Desert Planet WITH an Atmosphere", PL_RED_DESERT},
                                    {"Life Supporting Planet", PL_LIFE},
                                    {"Gas Giant", GAS_GIANT}};
    static WNT_row rows[std::size(TYPES)];
    for (int i = 0; i < types; ++i) {
        ut_copy_text(rows[i].text, sizeof rows[i].text, ln_text(TYPES[i].text));
        rows[i].value = TYPES[i].value;
    }
    wn_add_label(p, GLEDWN_TYPE + 1, type_caption, LEFT, 7);
    wn_add_choice(p, GLEDWN_TYPE, "", LEFT, 22, rows, types, &new_type);
    new_place = 1;  // the first option below is chosen
    for (int i = 0; i < places; ++i) {
        char caption[WN_CAPTION];
        snprintf(caption, sizeof caption, "%s %d ", ln_text(noun), i + 1);
        constexpr int IN_COLUMN = 5, TOP = 60, COLUMN_STEP = 130, ROW_STEP = 22;  // the last three are pixels
        const bool chosen = i == 0;
        wn_add_option(p, GLEDWN_FIRST_PLACE + i, caption, LEFT + i / IN_COLUMN * COLUMN_STEP,
                      TOP + i % IN_COLUMN * ROW_STEP, chosen);
    }
}

static void choose_place(int component) {
    if (component < GLEDWN_FIRST_PLACE) return;
    new_place = component - GLEDWN_FIRST_PLACE + 1;
    wn_choose_option(page(), GLEDWN_FIRST_PLACE, GLEDWN_FIRST_PLACE + GLED_MAX_PLANETS - 1, component);
}

static void gledwn_add_planet_cb(int, int component) {
    choose_place(component);
    if (component == GLEDWN_APPLY) gledwn_finish_change(gled_add_planet(new_place, new_type));
}

void gledwn_show_add_planet_page() {
    constexpr int ALL_TYPES = 5, WITHOUT_GIANTS = 4;
    new_type = GLED_SMALL_ROCK;
    add_new_body(new_page(gledwn_add_planet_cb, "ADD PLANET"), "Planet Type",
                 gled_count_gas_giants() < GLED_MAX_GAS_GIANTS ? ALL_TYPES : WITHOUT_GIANTS, "Planet",
                 gl_first_moon);  // the number of planets + 1
}

static void gledwn_add_moon_cb(int, int component) {
    choose_place(component);
    if (component == GLEDWN_APPLY) gledwn_finish_change(gled_add_moon(gl_sel_body, new_place, new_type));
}

void gledwn_show_add_moon_page() {
    constexpr float SMALLEST_GIANT = 725'000;         // radius in world units; all other planets are smaller
    constexpr int WITHOUT_GIANTS = 4, ONLY_ROCK = 1;  // how many types of moons are offered
    // Only gas giants can have moons with air.
    const bool giant = selected().radius > SMALLEST_GIANT;
    new_type = giant ? PL_RED_ROCK : GLED_SMALL_ROCK;
    add_new_body(new_page(gledwn_add_moon_cb, "ADD MOON"), "Moon Type", giant ? WITHOUT_GIANTS : ONLY_ROCK,
                 "Moon", selected().moon_count + 1);
}
