// hw_ship_mirror_text.h: a ship drawn into a texture, before a backdrop and above a plate with its name.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

struct SDSHT_ship;

// In the shape of the screens that show it, so that nothing is stretched there.
constexpr int HWSHMT_WIDTH = 372, HWSHMT_HEIGHT = 256;

struct HWSHMT_picture {
    D3DT_texture *texture, *plate;
};

bool hwshmt_create_picture(HWSHMT_picture& picture, const char* name);  // false after logging
void hwshmt_release_picture(HWSHMT_picture& picture);
// The ship is turned by that angle about its upright axis. View port, view and light are then its own.
void hwshmt_draw_picture(const HWSHMT_picture& picture, D3DT_texture* backdrop, SDSHT_ship& ship,
                         int32_t angle);
void hwshmt_draw_flat(D3DT_texture* texture, const D3DT_view_port& port);  // unlit, filling that place
