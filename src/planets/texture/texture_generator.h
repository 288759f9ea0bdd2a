// texture_generator.h: paints the layers of a template, and puts them together.
//
// A generator holds one layer's settings, the 10,000 colours made of its bands, and the image it paints into.
// Every random number is drawn from mt_random in a fixed order, so a seed always gives the same picture.
#pragma once
#include <cstdint>

#include "device/picture/bmp.h"
#include "planets/texture/texture_template.h"

constexpr int TX_PALETTE = 10'000;

struct TXT_generator : TXT_settings {
    BMT_texture* image;  // its width and height are the size being painted; its pixels hold TX_LARGEST_EDGE
    uint32_t type;       // TXT_layer_type
    uint32_t type_flags[4];   // one for each type, the designer's buttons; exactly one is set
    float working_frequency;  // the one being painted with
    uint32_t raw_output;      // 1 while terrain heights are read: values may then lie above 1
    float edit_red, edit_green, edit_blue, edit_position;  // the designer's colour band editor
    TXT_colour_band bands[TX_MAX_BANDS];
    uint32_t palette[TX_PALETTE];  // 0x00RRGGBB
};

// ---- colours
void txgn_make_palette(TXT_generator& g);  // after every change of the bands
// Two bands, one at each end. Colours 0 to 255.
void txgn_init_bands(TXT_generator& g, float red0, float green0, float blue0, float red1, float green1,
                     float blue1);
// Index of the new band, behind those at the same position; -1 when full or not between 0 and 1.
int txgn_insert_band(TXT_generator& g, float position, float red, float green, float blue);
int txgn_delete_band(TXT_generator& g, int index);  // 0, or -1: the first and last band stay

// The colour of a value; below 0 and above 1 that of the ends.
inline uint32_t txgn_det_colour(const TXT_generator& g, float value) {
    const double entry = double(value) * (TX_PALETTE - 1);
    return g.palette[entry > 0 ? entry < TX_PALETTE - 1 ? int(entry) : TX_PALETTE - 1 : 0];
}

// ---- pictures
void txgn_generate_layer(TXT_generator& g);  // paints the image, with the layer's effects
// Puts the four layers (generators[0] is layer 1) together in three steps. Returns the generator whose image
// is the picture as it stands, or null when the result image holds it.
TXT_generator* txgn_blend_layers(const TXT_blend steps[TX_STEPS], TXT_generator generators[TX_LAYERS],
                                 BMT_texture& result);
