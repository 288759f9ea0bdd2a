// layer_wins_local.h: the texture designer's windows that show a picture: one for each of the four layers,
// and one for the blend of the layers.
#pragma once
#include "ui/win.h"

WNT_win* txwn_create_layer_win(int layer);  // layer 0 to 3
WNT_win* txwn_create_blend_win();
// Shows a finished texture on the texture designer's sphere and in the window "BLEND TEXTURE". `picture` must
// be the pixels of one of the images in tx_text_generators.
void txwn_show_result(const uint32_t* picture);
void txwn_refill_layer_wins();  // shows the settings of all layers again. Call this after loading a template
