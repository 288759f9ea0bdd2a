// magazine_view.h: a missile rack as a pile of boxes, each with the model and name of what is in it. The one
// that fires next is the lowest.
#pragma once
#include <cstdint>

struct HWSHT_missile_rack;

struct SCT_magazine_look {
    int row_height, width;  // of a box, pixels
    int model_size;
    const char* label[2] = {};  // lines beside the lowest box, in English
};
// From that corner down; boxes that would reach below `bottom` are left out. In a pane's 3D callback.
void sc_draw_magazine(const HWSHT_missile_rack& rack, const SCT_magazine_look& look, int x, int y,
                      int bottom);

// A model of the Poly Table that fills a square of the screen, in a light of its own.
void in_draw_weapon(int x, int y, int size, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                    uint16_t model);
