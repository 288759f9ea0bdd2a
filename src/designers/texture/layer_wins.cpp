#include <algorithm>
#include <cstdio>

#include "base/maths.h"
#include "designers/designers.h"
#include "designers/texture/layer_wins_local.h"
#include "planets/texture/texture_utility.h"
#include "ui/win_build.h"

constexpr WNT_box PICTURE_BOX = {20, 20, 512, 512};  // position and size of the picture in each window

static void txwn_draw_layer_image(WNT_pane& pane, int x, int y) {
    rndd_draw_sprite(x, y, *static_cast<const TXT_generator*>(pane.data)->image, RNDD_OPAQUE);
}

// In a group of check boxes, exactly one is checked. Does nothing if `slot` belongs to another group.
static void check_only(WNT_pane& p, std::initializer_list<int> group, int slot) {
    if (std::ranges::count(group, slot) == 0) return;
    for (const int other : group) wn_set_value(p.components[other].value, other == slot);
}

// The painting functions use the temporary image, which must be as large as the picture that they paint.
static void set_temporary_image_size(int edge) {
    tx_temp_texture.width = tx_temp_texture.height = uint16_t(edge);
}

// ---- the window of a layer: settings

enum { IMAGE, SETTINGS, PALETTE, BANDS, EFFECTS };  // panes
enum {                                              // slots of the controls in the pane SETTINGS
    PERLIN = 5,
    VORONOI,
    TERRAIN,
    PAINT = 11,
    CLAMP = 15,
    ABS_CLAMP,
    NORM_CLAMP,
    SPHERE = 27,
    LINEAR,
    COSINE,
    MANHATTAN = 46,
    CHEBYSHEV,
    CENTRED = 53,
    GAS_BANDS = 70,
};
// Slots of the controls in the pane BANDS. A band is a colour at a position of the palette.
enum { RED = 30, GREEN, BLUE, POSITION = 39, BAND_LIST, ADD, DELETE, MOVE };

namespace {
struct Layer {
    WNT_win* win;
    TXT_generator* generator;
    WNT_row band_rows[TX_MAX_BANDS];
};
}  // namespace
static Layer layers[TX_LAYERS];

static void add_noise_controls(WNT_pane& p, TXT_generator& g) {
    // Sliders: slot, caption, x, y, width, variable, minimum, maximum, step. Frames: slot, title, and the
    // slots of the first and last control inside the frame.
    wn_add_slider(p, 20, "Frequency", 10, 120, 230, &g.frequency, 0.0001, 0.2, 0.0001);
    wn_add_slider(p, 21, "Amplitude", 10, 160, 110, &g.amplitude, 0, 5, 0.0001);
    wn_add_slider(p, 22, "Octaves", 10, 200, 110, &g.octaves, 1, 8, 1);
    wn_add_slider(p, 23, "Persistence", 130, 160, 110, &g.persistence, 0, 1, 0.001);
    wn_add_slider(p, 24, "Lacunarity", 130, 200, 110, &g.lacunarity, 0.1, 10, 0.1);
    wn_add_frame(p, 90, "Perlin Noise", 20, 24);
    wn_add_check_box(p, LINEAR, "Linear    ", 10, 260, &g.linear);
    wn_add_check_box(p, COSINE, "Cosine    ", 10, 280, &g.cosine);
    wn_add_frame(p, 95, "Interpolation", LINEAR, COSINE);
}

// These controls raise the contrast: colour values below "Low Step" become 0, and values above "High Step"
// become 1.
static void add_step_controls(WNT_pane& p, TXT_generator& g) {
    wn_add_check_box(p, 36, "Step", 260, 120, &g.step);
    wn_add_check_box(p, 35, "Smooth", 320, 120, &g.smooth_step);
    wn_add_slider(p, 37, "Low Step", 260, 160, 120, &g.low_step, 0, 1, 0.001);
    wn_add_slider(p, 38, "High Step", 260, 200, 120, &g.high_step, 0, 1, 0.001);
    wn_add_frame(p, 91, "Step", 35, 38);
}

static void add_line_controls(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, 50, "No Lines", 260, 260, 140, &g.line_count, 0, 8, 1);
    wn_add_check_box(p, 51, "Thin", 260, 300, &g.thin);
    wn_add_frame(p, 92, "Lines", 50, 52);
}

// In a picture of Voronoi cells, each texel belongs to the nearest of many random points. The check boxes
// choose how distances are measured.
static void add_voronoi_controls(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, 44, "Frequency", 10, 120, 110, &g.voronoi_frequency, 0.0001, 0.2, 0.0001);
    wn_add_slider(p, 45, "Amplitude", 10, 160, 110, &g.voronoi_amplitude, 0, 0.5, 0.00001);
    wn_add_check_box(p, MANHATTAN, "Manhattan", 133, 120, &g.manhattan);
    wn_add_check_box(p, CHEBYSHEV, "Chebyshev", 133, 140, &g.chebyshev);
    wn_add_check_box(p, 48, "Dual Dist", 133, 160, &g.dual_distance);
    wn_add_frame(p, 83, "Voronoi Noise", 44, 48);
}

static void add_gas_band_controls(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, 75, "Jitter", 10, 120, 230, &g.band_jitter, 0, 255, 1);
    wn_add_slider(p, 76, "Streak Blend", 10, 160, 110, &g.streak_blend, 0, 1, 0.01);
    wn_add_slider(p, 77, "Streak Length", 10, 200, 110, &g.streak_length, 0, 0.1, 0.001);
    wn_add_slider(p, 78, "Streak Power", 10, 240, 110, &g.streak_power, 0, 0.01, 0.001);
    wn_add_slider(p, 79, "Spot Size", 130, 160, 110, &g.spot_size, 0, 0.1, 0.001);
    wn_add_slider(p, 80, "Spot Red", 130, 200, 110, &g.spot_red, 0, 1, 0.001);
    wn_add_slider(p, 81, "Spot Green", 130, 240, 110, &g.spot_green, 0, 1, 0.001);
    wn_add_slider(p, 82, "Spot Blue", 130, 280, 110, &g.spot_blue, 0, 1, 0.001);
    wn_add_check_box(p, 83, "Reflect ", 10, 280, &g.reflect);  // the lower half mirrors the upper half
    wn_add_frame(p, 94, "Bands", 75, 83);
}

// The sliders set the heights at which each kind of terrain begins.
static void add_terrain_controls(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, 85, "Start Beach", 260, 120, 140, &g.start_beach, 0, 1, 0.001);
    wn_add_slider(p, 86, "Start Grass", 260, 160, 140, &g.start_grass, 0, 1, 0.001);
    wn_add_slider(p, 87, "Start Tundra", 260, 200, 140, &g.start_tundra, 0, 1, 0.001);
    wn_add_slider(p, 88, "Start Rock", 260, 240, 140, &g.start_rock, 0, 1, 0.001);
    wn_add_slider(p, 89, "Start Snow", 260, 280, 140, &g.start_snow, 0, 1, 0.001);
    wn_add_frame(p, 96, "Terrain", 85, 89);
}

static void add_edge_boxes(WNT_pane& p, TXT_generator& g) {
    // "Centred" makes the middle of a flat picture brighter than its edges.
    if (g.type == TX_NOISE && !g.sphere) wn_add_check_box(p, CENTRED, "Centred ", 90, 50, &g.centred);
    // "Tileable" lets copies of the picture fit side by side, which centred pictures and spheres can't do.
    // For these there is "Fade": the edges of the picture, or the poles of the sphere, fade to the first
    // colour of the palette.
    if (!g.sphere && !g.centred)
        wn_add_check_box(p, 26, "Tileable", 90, 70, &g.tileable);
    else if (g.type == TX_NOISE)
        wn_add_check_box(p, 54, "Fade    ", 90, 70, &g.fade);
}

// Leaves out the groups of controls that are for other types of layers.
static void fill_settings(Layer& layer) {
    WNT_pane& p = layer.win->panes[SETTINGS];
    TXT_generator& g = *layer.generator;
    wn_clear_components(p);
    wn_add_check_box(p, PERLIN, "Perlin ", 10, 10, &g.type_flags[TX_NOISE]);
    wn_add_check_box(p, VORONOI, "Voronoi", 10, 30, &g.type_flags[TX_VORONOI]);
    wn_add_check_box(p, GAS_BANDS, "Bands  ", 10, 50, &g.type_flags[TX_BANDS]);
    // Only the first layer can be terrain.
    if (&layer == layers) wn_add_check_box(p, TERRAIN, "Terrain", 10, 70, &g.type_flags[TX_TERRAIN]);
    wn_add_check_box(p, 25, "Smooth  ", 90, 10, &g.smooth_noise);
    wn_add_check_box(p, SPHERE, "Sphere  ", 90, 30, &g.sphere);
    add_edge_boxes(p, g);
    // Three ways to bring all values into the range 0 to 1
    wn_add_check_box(p, CLAMP, "Clamp     ", 180, 10, &g.clamp);
    wn_add_check_box(p, ABS_CLAMP, "Abs Clamp ", 180, 30, &g.abs_clamp);
    wn_add_check_box(p, NORM_CLAMP, "Norm Clamp", 180, 50, &g.norm_clamp);
    wn_add_button(p, PAINT, "Noise", 180, 70, 81);  // paints the layer, whatever its type
    wn_add_slider(p, 33, "Random Seed", 290, 20, 117, &g.seed, 0, 65'535, 1);

    if (g.type == TX_NOISE || g.type == TX_TERRAIN) add_noise_controls(p, g);
    if (g.type != TX_TERRAIN) add_step_controls(p, g);
    if (g.type == TX_NOISE) add_line_controls(p, g);
    if (g.type == TX_VORONOI) add_voronoi_controls(p, g);
    if (g.type == TX_BANDS) add_gas_band_controls(p, g);
    if (g.type == TX_TERRAIN) add_terrain_controls(p, g);
}

static void paint_layer(TXT_generator& g) {
    txut_clear_overwritten_images();  // the game paints its own textures in the designer's images, too
    mt_reseed(g.seed);
    set_temporary_image_size(g.image->width);
    txgn_generate_layer(g);
    set_temporary_image_size(TX_LARGEST_EDGE);
}

static void set_type(TXT_generator& g, TXT_layer_type type) {
    g.type = type;
    for (uint32_t i = 0; i < std::size(g.type_flags); ++i) g.type_flags[i] = i == type;
}

static void use_setting(Layer& layer, int slot) {
    WNT_pane& p = layer.win->panes[SETTINGS];
    TXT_generator& g = *layer.generator;
    const uint32_t old_type = g.type;
    check_only(p, {CLAMP, ABS_CLAMP, NORM_CLAMP}, slot);
    check_only(p, {LINEAR, COSINE}, slot);
    switch (slot) {
        case PERLIN: set_type(g, TX_NOISE); break;
        case VORONOI: set_type(g, TX_VORONOI); break;
        case GAS_BANDS: set_type(g, TX_BANDS); break;
        case TERRAIN: set_type(g, TX_TERRAIN); break;
        // If neither is checked, distances are measured in a straight line.
        case MANHATTAN: g.chebyshev = 0; break;
        case CHEBYSHEV: g.manhattan = 0; break;
        case PAINT: paint_layer(g); break;
    }
    // These settings decide which other controls have an effect.
    if (g.type != old_type || slot == SPHERE || slot == CENTRED) fill_settings(layer);
}

// ---- the window of a layer: colours

static void txut_list_temp_bands(Layer& layer, int selected) {
    const TXT_generator& g = *layer.generator;
    for (int i = 0; i < int(g.band_count); ++i) {
        WNT_row& row = layer.band_rows[i];
        snprintf(row.text, sizeof row.text, "Pos %f", double(g.bands[i].position));
        row.value = i;
    }
    wn_add_list(layer.win->panes[BANDS], BAND_LIST, 140, 50, 16, 4, layer.band_rows, int(g.band_count),
                selected);
}

static void show_colour(TXT_generator& g, const TXT_colour_band& band) {
    g.edit_red = band.red;
    g.edit_green = band.green;
    g.edit_blue = band.blue;
}

constexpr const char* MUST_STAY = "The first and the last colour must stay.";
constexpr const char* POSITION_TAKEN =
    "The first and the last colour must stay.\nSet a Position between 0 and 1.";
constexpr const char* PALETTE_FULL = "There is no room for another colour.";

static bool is_position_taken(const TXT_generator& g) {
    return g.edit_position <= 0 || g.edit_position >= 1;
}

static void show_band(TXT_generator& g, const TXT_colour_band& band) {
    g.edit_position = band.position;
    show_colour(g, band);
}

static void show_first_band(Layer& layer) {
    txut_list_temp_bands(layer, 0);
    show_band(*layer.generator, layer.generator->bands[0]);
}

static void add_band(Layer& layer) {
    TXT_generator& g = *layer.generator;
    const int index = txgn_insert_band(g, g.edit_position, g.edit_red, g.edit_green, g.edit_blue);
    if (index < 0) return ds_show_error(is_position_taken(g) ? POSITION_TAKEN : PALETTE_FULL);
    txut_list_temp_bands(layer, index);
}

// The bands are sorted by position, so the band is deleted and added again.
static void move_band(Layer& layer, int index) {
    TXT_generator& g = *layer.generator;
    // Leave the band alone if add_band would fail. A loaded template can have TX_MAX_BANDS bands, and
    // add_band needs two free places: deleting the band frees only one.
    if (is_position_taken(g)) return ds_show_error(POSITION_TAKEN);
    if (g.band_count == TX_MAX_BANDS) return ds_show_error(PALETTE_FULL);
    show_colour(g, g.bands[index]);  // sets the colour sliders, because add_band uses their colour
    if (txgn_delete_band(g, index)) return ds_show_error(MUST_STAY);
    add_band(layer);
}

static void delete_band(Layer& layer, int index) {
    if (txgn_delete_band(*layer.generator, index)) return ds_show_error(MUST_STAY);
    txut_list_temp_bands(layer, 0);
}

static void use_band_editor(Layer& layer, int slot) {
    TXT_generator& g = *layer.generator;
    const int selected = layer.win->panes[BANDS].components[BAND_LIST].selected;
    TXT_colour_band& band = g.bands[selected];
    switch (slot) {
        case BAND_LIST: show_band(g, band); break;
        case RED:
        case GREEN:
        case BLUE:
            // If the position slider no longer stands at the selected band, the colour is for a new band.
            if (band.position != g.edit_position) break;
            if (slot == RED) band.red = g.edit_red;
            if (slot == GREEN) band.green = g.edit_green;
            if (slot == BLUE) band.blue = g.edit_blue;
            txgn_make_palette(g);
            break;
        case ADD: add_band(layer); break;
        case DELETE: delete_band(layer, selected); break;
        case MOVE: move_band(layer, selected); break;
    }
}

static void txwn_draw_palette_strip(WNT_pane& pane, int left, int top) {
    const TXT_generator& g = *static_cast<const TXT_generator*>(pane.data);
    const int width = pane.width - 4;  // without the left and right border of the pane
    const int bottom = top + pane.height;
    for (int i = 0; i < width; ++i)
        rndd_draw_vline(left + 3 + i, top, bottom, g.palette[i * TX_PALETTE / width]);
    const auto mark = [&](float position, int from, int to) {
        const int x = left + 3 + int(width * double(position));
        constexpr uint32_t BLACK = 0, WHITE = 0xffffff;  // a white line with a black one on each side
        for (int side = -1; side <= 1; ++side) rndd_draw_vline(x + side, from, to, side ? BLACK : WHITE);
    };
    mark(g.edit_position, top, bottom);
    if (g.type != TX_TERRAIN) return;
    for (const float start : {g.start_beach, g.start_grass, g.start_tundra, g.start_rock, g.start_snow}) {
        mark(start, top, top + 2);
        mark(start, bottom - 2, bottom);
    }
}

static void fill_band_editor(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, RED, "Red", 10, 20, 120, &g.edit_red, 0, 255, 1);
    wn_add_slider(p, GREEN, "Green", 10, 60, 120, &g.edit_green, 0, 255, 1);
    wn_add_slider(p, BLUE, "Blue", 10, 100, 120, &g.edit_blue, 0, 255, 1);
    wn_add_slider(p, POSITION, "Position", 140, 20, 120, &g.edit_position, 0, 1, 0.01);
    wn_add_button(p, ADD, "Add", 140, 110, 36);
    wn_add_button(p, DELETE, "Delete", 180, 110, 50);
    wn_add_button(p, MOVE, "Move", 234, 110, 38);
}

// ---- the whole window of a layer

static void fill_effects(WNT_pane& p, TXT_generator& g) {
    wn_add_slider(p, 60, "Vortex Size", 5, 15, 110, &g.vortex_size, 0, 64, 1);
    wn_add_check_box(p, 62, "Large Vortex", 5, 43, &g.large_vortex);
    wn_add_check_box(p, 63, "Small Vortex", 5, 63, &g.small_vortex);
    wn_add_slider(p, 66, "Ripple Width", 5, 95, 110, &g.ripple_width, 0, 256, 1);
    wn_add_slider(p, 67, "Ripple Height", 5, 135, 110, &g.ripple_height, 0, 128, 1);
}

// Callbacks don't get the window, so each layer has a function of its own.
template <int LAYER>
static void txwn_layer_callback(int pane, int slot) {
    if (pane == SETTINGS) use_setting(layers[LAYER], slot);
    if (pane == BANDS) use_band_editor(layers[LAYER], slot);
}

WNT_win* txwn_create_layer_win(int number) {
    static constexpr struct {
        const char *label, *caption;
        WNT_callback callback;
    } WINDOWS[TX_LAYERS] = {{"txwn_text1_win", "TEXTURE 1", txwn_layer_callback<0>},
                            {"txwn_text2_win", "TEXTURE 2", txwn_layer_callback<1>},
                            {"txwn_text3_win", "TEXTURE 3", txwn_layer_callback<2>},
                            {"txwn_text4_win", "TEXTURE 4", txwn_layer_callback<3>}};
    const auto& [label, caption, callback] = WINDOWS[number];
    Layer& layer = layers[number];
    WNT_win& win = *(layer.win = wn_new_window(label));
    // Generator 0 is for the finished texture, the others are for the layers.
    TXT_generator& g = *(layer.generator = &tx_text_generators[1 + number]);
    wn_set_window(win, caption, {40 + 20 * number, 40 + 20 * number, 1'007, 570}, WN_LEAST_SIZE);
    wn_add_draw_area(win, IMAGE, PICTURE_BOX, WN_FRAMED, nullptr, txwn_draw_layer_image).data = &g;
    wn_add_components(win, SETTINGS, {552, 20, 420, 342}, WN_FRAMED, callback);
    wn_add_draw_area(win, PALETTE, {552, 372, 280, 20}, WN_FRAMED, nullptr, txwn_draw_palette_strip).data =
        &g;
    fill_band_editor(wn_add_components(win, BANDS, {552, 402, 280, 132}, WN_FRAMED, callback), g);
    fill_effects(wn_add_components(win, EFFECTS, {842, 372, 130, 162}, WN_FRAMED, nullptr), g);
    fill_settings(layer);
    show_first_band(layer);
    return &win;
}

void txwn_refill_layer_wins() {
    for (Layer& layer : layers) {
        fill_settings(layer);
        show_first_band(layer);
        wn_show_list_selection(layer.win->panes[BANDS].components[BAND_LIST]);
    }
}

// ---- the window "BLEND TEXTURE", in which the four layers become the finished texture, in three steps. Each
// step combines some layers to one picture, and then copies this picture to the texture, mixes it with the
// texture, or multiplies the texture by it.

static WNT_win* txwn_blend_win;
constexpr int STEP_SLOTS = 20;  // slots for the controls of each blending step
constexpr int APPLY = 100;      // slot of the button APPLY
// Slots of a blending step's check boxes, counted from the step's first slot. MIX and MULTIPLY combine layers
// to one picture. The other three say how this picture changes the finished texture.
enum { MIX = 5, MULTIPLY, COPY_INTO = 10, MIX_INTO, MULTIPLY_INTO };

void txwn_show_result(const uint32_t* picture) {
    txut_send_picture(picture, *tx_text_generators[0].image);
    for (TXT_generator& g : tx_text_generators)
        if (g.image->pixels == picture) txwn_blend_win->panes[0].data = &g;
}

static void apply_blend() {
    txut_clear_overwritten_images();
    BMT_texture& result = *tx_text_generators[0].image;
    set_temporary_image_size(result.width);  // txgn_blend_layers also paints in the temporary image
    // If only one layer is used, its image is the finished texture: txgn_blend_layers returns the layer's
    // generator. Otherwise txgn_blend_layers paints `result` and returns null.
    const TXT_generator* single = txgn_blend_layers(tx_blend_steps, &tx_text_generators[1], result);
    set_temporary_image_size(TX_LARGEST_EDGE);  // the usual size of the temporary image
    txwn_show_result(single ? single->image->pixels : result.pixels);
}

static void txwn_blend_callback(int pane, int slot) {
    if (slot == APPLY) return apply_blend();
    const int first = slot / STEP_SLOTS * STEP_SLOTS;  // first slot of the control's blending step
    WNT_pane& p = txwn_blend_win->panes[pane];
    check_only(p, {first + MIX, first + MULTIPLY}, slot);
    check_only(p, {first + COPY_INTO, first + MIX_INTO, first + MULTIPLY_INTO}, slot);
}

WNT_win* txwn_create_blend_win() {
    WNT_win& win = *(txwn_blend_win = wn_new_window("txwn_blend_win"));
    wn_set_window(win, "BLEND TEXTURE", {140, 140, 810, 560}, WN_LEAST_SIZE);
    wn_add_draw_area(win, 0, PICTURE_BOX, WN_FRAMED, nullptr, txwn_draw_layer_image).data =
        tx_text_generators;
    WNT_pane& p = wn_add_components(win, 1, {552, 20, 238, 512}, WN_FRAMED, txwn_blend_callback);
    static constexpr const char* LAYERS[TX_LAYERS] = {"Text1", "Text2", "Text3", "Text4"};
    for (int s = 0; s < TX_STEPS; ++s) {
        TXT_blend& step = tx_blend_steps[s];
        const int slot = STEP_SLOTS * s, y = 150 * s;  // first slot and upper end of this step's controls
        for (int i = 0; i < TX_LAYERS; ++i)
            wn_add_check_box(p, slot + i, LAYERS[i], 10, y + 10 + 20 * i, &step.uses_layer[i]);
        wn_add_check_box(p, slot + MIX, "Mix  ", 80, y + 10, &step.mix);
        wn_add_check_box(p, slot + MULTIPLY, "Mply ", 80, y + 30, &step.multiply);
        wn_add_check_box(p, slot + COPY_INTO, "COPY ", 10, y + 110, &step.copy_into);
        wn_add_check_box(p, slot + MIX_INTO, "MIX  ", 80, y + 110, &step.mix_into);
        wn_add_check_box(p, slot + MULTIPLY_INTO, "MPLY ", 150, y + 110, &step.multiply_into);
    }
    wn_add_button(p, APPLY, "APPLY", 10, 460, 80);
    return &win;
}
