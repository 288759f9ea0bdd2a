// layer_wins_local.h: the texture designer's windows that show a picture: its four layers, and their blend.
#pragma once
#include "ui/win.h"

WNT_win* txwn_create_layer_win(int layer);  // 0 to 3; hidden
WNT_win* txwn_create_blend_win();
// On the sphere and in the blend's window. A blend of one layer is that layer's own image.
void txwn_show_result(const uint32_t* picture);
void txwn_refill_layer_wins();  // after a template has been loaded
