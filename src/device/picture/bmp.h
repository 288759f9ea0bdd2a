// bmp.h: bitmap files and the table of textures.
//
// Records name textures by their slot in bm_textures. The first hold the files that start-up loads
// (bmp_list.h), those after them pictures painted by the game (painted_slots.h), and the rest bitmaps that
// only a model file names.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "device/picture/d3d_lib.h"

struct BMT_texture {
    uint16_t width, height;  // pixels
    uint32_t flags;          // D3D_TEXTURE_* of its device texture; they outlast a reload
    uint32_t* pixels;        // copy in memory, 0x00RRGGBB, top row first; null when none is kept
    char path[200];          // from the game folder; empty for pictures made in memory
    D3DT_texture* texture;   // null for 2D sprites
};

constexpr int BM_MAX_TEXTURES = 250;
extern BMT_texture bm_textures[BM_MAX_TEXTURES];
extern uint16_t bm_texture_count;  // slots up to the last one in use

// Values for the parameters keep_pixels and make_texture of the functions below
enum : bool { BM_NO_PIXELS, BM_KEEP_PIXELS };    // whether the record keeps a copy of the pixels in memory
enum : bool { BM_NO_TEXTURE, BM_MAKE_TEXTURE };  // whether a texture is made for drawing with OpenGL

void bm_load_bmp_files();  // the fixed start-up list
// Loads an 8- or 24-bit bitmap, with its colour remaps when a ".col" file lies beside it. What the record
// held before is released. A file that can't be read ends the program.
void bm_read_bmp_file(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record);
// The same for skins, which players add to: false, a line in the error log and the record as it was.
bool bm_read_skin(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record);
int bm_find_texture(const char* path);  // slot of that file; -1 when it isn't loaded
// For folders of skins. The paths of the bitmaps in "textures/FOLDER" whose names begin so, sorted. Those
// that can't be read are left out, with a line in the error log.
std::vector<std::string> bm_list_textures(const char* folder, const char* begins);
void bm_log_textures(const char* heading, const std::vector<std::string>& paths);  // in the diagnostics log

// Makes an empty picture of that size in the record, without a path.
void bm_create_image(BMT_texture& record, int width, int height, bool keep_pixels, int usage);
// Sends pixels, 0xAARRGGBB, to the record's texture, which is made when there is none. 0, or 1 after logging.
int bm_copy_text_image_to_surface(const uint32_t* pixels, BMT_texture& record);
