// texture_generator.h: paints the layers of a texture template and combines them.
//
// A generator holds the settings of one layer, the gradient of its colours, and the image that it paints
// into. The same seeds always give the same picture, so don't change the order in which random numbers are
// drawn.
#pragma once
#include <cstdint>

#include "device/picture/bmp.h"
#include "planets/texture/texture_template.h"

constexpr int TX_PALETTE = 10'000;  // number of colours in a generator's gradient

struct TXT_generator : TXT_settings {
    // Where the layer is painted. The images of the texture designer have room for TX_LARGEST_EDGE x
    // TX_LARGEST_EDGE pixels, whatever the size of the present picture is.
    BMT_texture* image;
    uint32_t type;           // TXT_layer_type
    uint32_t type_flags[4];  // the designer's button for each type: 1 is pressed, 0 isn't
    // Number of cells of the noise lattice for each unit of the coordinates: for each pixel while a layer is
    // painted, but see txut_set_temp_generator.
    float working_frequency;
    uint32_t raw_output;  // 1: noise isn't cut off at 1, because heights of the ground can be greater
    float edit_red, edit_green, edit_blue, edit_position;  // the colour that is being edited in the designer
    TXT_colour_band bands[TX_MAX_BANDS];
    uint32_t palette[TX_PALETTE];  // the gradient made from `bands`, 0x00RRGGBB
};

// ---- the colours of a layer. They form a gradient, in which each colour has its position (TXT_colour_band).
void txgn_make_palette(TXT_generator& g);  // computes the gradient; call it after you have written to `bands`
// Gives the layer a gradient of only two colours, from the first to the second.
void txgn_init_bands(TXT_generator& g, float red0, float green0, float blue0, float red1, float green1,
                     float blue1);
// Adds a colour to the gradient and returns its index. If there are colours at the same position already, the
// new colour comes after these colours. Returns -1 if there are TX_MAX_BANDS - 1 colours already, or if the
// position isn't between 0 and 1: at 0 and 1 there are always the first and the last colour.
int txgn_insert_band(TXT_generator& g, float position, float red, float green, float blue);
// Returns -1 for the first and the last colour, which must stay, otherwise 0.
int txgn_delete_band(TXT_generator& g, int index);

// Values below 0 and above 1 get the first and the last colour.
inline uint32_t txgn_det_colour(const TXT_generator& g, float value) {
    const double entry = double(value) * (TX_PALETTE - 1);
    return g.palette[entry > 0 ? entry < TX_PALETTE - 1 ? int(entry) : TX_PALETTE - 1 : 0];
}

// ---- pictures. These functions also write to tx_temp_texture (texture_utility.h): first give it the size of
// the generators' images.
void txgn_generate_layer(TXT_generator& g);  // paints the layer with its effects into `g.image`
// Combines the four layers in three steps (generators[0] is layer 1). Paints the finished picture into
// `result` and returns null. But if the steps use only one layer, and use it once, there is nothing to
// combine: returns the generator of this layer, whose image is the finished picture. If they use none, this
// is layer 1.
TXT_generator* txgn_blend_layers(const TXT_blend steps[TX_STEPS], TXT_generator generators[TX_LAYERS],
                                 BMT_texture& result);
