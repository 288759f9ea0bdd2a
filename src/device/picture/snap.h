// snap.h: screenshots, and the small picture in each saved game.
#pragma once
#include <cstddef>
#include <cstdint>

#include "device/picture/bmp.h"

// Writes the picture as snaps/screenN.bmp, N being the next number that is free. Returns 0, or 1 after
// logging.
int sn_screen_snapshot();

// A 24-bit picture of the screen, 256 pixels wide and at most 256 high, behind a head of its own: that of a
// bitmap file whose information block lies two bytes later.
constexpr size_t SN_THUMBNAIL_SIZE = 300'000;  // room for it in a saved game, bytes
void sn_create_save_thumbnail(uint8_t* to);
void sn_create_black_thumbnail(uint8_t* to);  // takes no memory, and doesn't ask the device
// Puts it into the record's pixel copy. Returns 1 when there is none.
int sn_read_save_thumbnail(const uint8_t* from, BMT_texture& record);
