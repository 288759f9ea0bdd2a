// layer_wins_local.h: the texture designer's windows that show a picture: one for each of the four layers,
// and one for the blend of the layers.
#pragma once
#include "ui/win.h"

WNT_win* txwn_create_layer_win(int layer);  // creates the hidden window for layer 0 to 3
WNT_win* txwn_create_blend_win();
// Shows a finished texture on the designer's sphere and in the window "BLEND TEXTURE". `picture` has the
// pixels of the texture. They are the image of generator 0 in tx_text_generators or, if the texture consists
// of only one layer, the image of the generator of this layer.
void txwn_show_result(const uint32_t* picture);
void txwn_refill_layer_wins();  // shows the settings of all layers again. Call this after loading a template
