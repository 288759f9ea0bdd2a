// snap.h: screenshots, and thumbnails (small pictures) for saved games.
#pragma once
#include <cstddef>
#include <cstdint>

#include "device/picture/bmp.h"

// Saves a screenshot as snaps/screenN.bmp, where N is the next free number. If it can't be written, logs an
// error and fails.
int sn_screen_snapshot();

// A thumbnail is 256 pixels wide and at most 256 high. It is stored like a bitmap file with 24 bits a pixel,
// except that the second part of its header begins two bytes later.
constexpr size_t SN_THUMBNAIL_SIZE = 300'000;  // bytes reserved for it in a saved game
void sn_create_save_thumbnail(uint8_t* to);    // writes a thumbnail of the current picture
// Writes a black thumbnail. Works after a crash, because it allocates no memory.
void sn_create_black_thumbnail(uint8_t* to);
// Reads a thumbnail into the pixels of `record`. If there is none, logs an error and fails.
int sn_read_save_thumbnail(const uint8_t* from, BMT_texture& record);
