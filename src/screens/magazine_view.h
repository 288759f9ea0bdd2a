// magazine_view.h: draws a missile rack as a pile of boxes, one for each place, with the model and name of
// the missile in it. The missile in the lowest box is fired next.
#pragma once
#include <cstdint>

struct HWSHT_missile_rack;

struct SCT_magazine_look {  // how the boxes of a missile rack look; sizes in pixels
    int row_height, width;
    int model_size;             // width and height of the missile's picture in the box
    const char* label[2] = {};  // one or two lines beside the lowest box, in English
};
// x and y are the upper left corner of the pile on the screen. Boxes that would reach below `bottom` are left
// out. Call this in a pane's 3D drawing function.
void sc_draw_magazine(const HWSHT_missile_rack& rack, const SCT_magazine_look& look, int x, int y,
                      int bottom);

// Draws a model, a row of the Poly Table, so large that it fills this square on the screen.
void in_draw_weapon(int x, int y, int size, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                    uint16_t model);
