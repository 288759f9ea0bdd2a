// bmp.h: reads bitmap files and owns the table of textures.
//
// The game refers to a texture by its slot, its index in bm_textures. The first slots hold the bitmaps that
// are loaded at start-up (bmp_list.h). Textures that the game paints itself follow (painted_slots.h), and
// after them bitmaps that are loaded because a model file names them.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "device/picture/d3d_lib.h"

struct BMT_texture {
    uint16_t width, height;  // pixels
    uint32_t flags;          // D3D_TEXTURE_* flags of `texture`; set them before you read a bitmap file
    // Copy in memory, top row first; null if there is none. A file gives 0x00RRGGBB; painters can add alpha.
    uint32_t* pixels;
    char path[200];         // path of the bitmap file in the game folder; empty for painted textures
    D3DT_texture* texture;  // for drawing with OpenGL; null for 2D sprites
};

constexpr int BM_MAX_TEXTURES = 250;
extern BMT_texture bm_textures[BM_MAX_TEXTURES];
extern uint16_t bm_texture_count;  // index of the last slot in use, plus 1

// Values for the parameters keep_pixels and make_texture of the functions below
enum : bool { BM_NO_PIXELS, BM_KEEP_PIXELS };    // whether the record keeps a copy of the pixels in memory
enum : bool { BM_NO_TEXTURE, BM_MAKE_TEXTURE };  // whether a texture is made for drawing with OpenGL

void bm_load_bmp_files();  // loads the bitmaps that the game always needs, at start-up
// Reads an uncompressed bitmap file with 8 or 24 bits a pixel into the record, and releases what the record
// held before. If there is a file of the same name that ends in ".col", also replaces colours: each line of
// this file has an old and a new colour. Ends the program if the file can't be read.
void bm_read_bmp_file(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record);
// Like bm_read_bmp_file, but for skins, which players can add: a bad file doesn't end the program. The
// function logs each fault once, leaves the record as it was and returns false.
bool bm_read_skin(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record);
int bm_find_texture(const char* path);  // returns the slot of this file, or -1 if it isn't loaded
// Returns the paths of the bitmaps in a folder of textures/ whose names begin with this text, sorted. Leaves
// out files that aren't valid bitmaps, and logs an error for each of them once.
std::vector<std::string> bm_list_textures(const char* folder, const char* begins);
void bm_log_textures(const char* heading, const std::vector<std::string>& paths);  // to the diagnostics log

// Makes `record` an empty picture of this size without a path, and releases what the record held before.
// bm_copy_text_image_to_surface creates its texture later; `usage` has the flags for it (D3D_TEXTURE_*).
void bm_create_image(BMT_texture& record, int width, int height, bool keep_pixels, int usage);
// Copies pixels (0xAARRGGBB, one for each pixel of the picture in `record`) to the texture of `record`, and
// creates the texture if there is none yet. Fails if the texture can't be created.
int bm_copy_text_image_to_surface(const uint32_t* pixels, BMT_texture& record);
