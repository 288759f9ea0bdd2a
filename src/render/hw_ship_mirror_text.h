// hw_ship_mirror_text.h: draws a ship into a texture, in front of a backdrop and above a name plate.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

struct SDSHT_ship;

// Size of the advertisement (ship, backdrop and name plate) in pixels. Advertising screens have the same
// shape.
constexpr int HWSHMT_WIDTH = 372, HWSHMT_HEIGHT = 256;

struct HWSHMT_picture {
    D3DT_texture* texture;  // the finished picture
    D3DT_texture* plate;    // the name plate alone
};

// Creates the textures and paints the name plate. Returns false after logging an error.
bool hwshmt_create_picture(HWSHMT_picture& picture, const char* name);
void hwshmt_release_picture(HWSHMT_picture& picture);

// The next two functions leave the view port and the view and projection matrices changed.

// Draws backdrop, ship and name plate into picture.texture. The ship is turned by `angle` about its upright
// axis. Also changes the light.
void hwshmt_draw_picture(const HWSHMT_picture& picture, D3DT_texture* backdrop, SDSHT_ship& ship,
                         int32_t angle);
// Draws a texture in its own colours, so that it fills this view port.
void hwshmt_draw_flat(D3DT_texture* texture, const D3DT_view_port& port);
