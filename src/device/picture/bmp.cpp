#include "device/picture/bmp.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"

BMT_texture bm_textures[BM_MAX_TEXTURES];
uint16_t bm_texture_count;

constexpr int FILE_HEAD = 14;  // bytes before the information block
constexpr int LARGEST = 8192;  // pixels along an edge

// Null, or what is wrong with the bitmap. The pixels come out top row first.
static const char* read_bitmap(const std::vector<uint8_t>& file, int& width, int& height,
                               std::vector<uint32_t>& pixels) {
    if (file.size() < FILE_HEAD + 40 || file[0] != 'B' || file[1] != 'M') return "is no bitmap";
    const uint8_t* info = &file[FILE_HEAD];
    const uint32_t info_size = ut_read_number(info, 4), start = ut_read_number(&file[10], 4);
    const int32_t rows = int32_t(ut_read_number(info + 8, 4));  // negative: the top row comes first
    const uint32_t bits = ut_read_number(info + 14, 2), compression = ut_read_number(info + 16, 4);
    width = int32_t(ut_read_number(info + 4, 4));
    if (width < 1 || width > LARGEST || rows == 0 || rows < -LARGEST || rows > LARGEST)
        return "has a wrong size";
    height = abs(rows);
    if (bits != 8 && bits != 24) return "has neither 8 nor 24 bits a pixel";
    if (compression != 0) return "is compressed";

    uint32_t palette[256] = {};
    if (bits == 8) {
        const uint32_t stated = ut_read_number(info + 32, 4), colours = stated ? std::min(stated, 256u) : 256;
        if (info_size > file.size() || FILE_HEAD + info_size + colours * 4 > file.size())
            return "is cut short";
        for (uint32_t i = 0; i < colours; ++i)
            palette[i] = ut_read_number(&file[FILE_HEAD + info_size + i * 4], 3);
    }
    const size_t pitch = (size_t(width) * bits + 31) / 32 * 4;
    if (start > file.size() || pitch * size_t(height) > file.size() - start) return "is cut short";
    pixels.resize(size_t(width) * size_t(height));
    uint32_t* to = pixels.data();
    for (int y = 0; y < height; ++y) {
        const uint8_t* from = &file[start] + pitch * size_t(rows < 0 ? y : height - 1 - y);
        for (int x = 0; x < width; ++x)
            *to++ = bits == 8 ? palette[from[x]] : ut_read_number(from + size_t(x) * 3, 3);
    }
    return nullptr;
}

// "NAME.col" beside "NAME.bmp" replaces colours: a line "RRGGBB RRGGBB" for each, the old one first.
static void remap_colours(const char* path, std::vector<uint32_t>& pixels) {
    std::string name = path;
    const size_t dot = name.rfind('.');
    if (dot != std::string::npos) name.resize(dot);
    name += ".col";
    FILE* file = fopen(name.c_str(), "r");
    if (!file) return;
    std::vector<std::pair<uint32_t, uint32_t>> remaps;
    char line[200];
    while (in_read_line(file, line)) {
        unsigned from, to;
        if (sscanf(line, "%6x %6x", &from, &to) != 2)
            UT_FATAL("%s : not two colours : %s", name.c_str(), line);
        remaps.push_back({from, to});
    }
    fclose(file);
    for (uint32_t& p : pixels)
        for (const auto& [from, to] : remaps)
            if (p == from) {
                p = to;
                break;
            }
}

static void release(BMT_texture& record) {
    free(record.pixels);
    d3d_release_texture(record.texture);
    record = {};
}

void bm_read_bmp_file(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record) {
    const std::string name = path;  // it may be the record's own
    std::vector<uint8_t> file;
    std::vector<uint32_t> pixels;
    int width = 0, height = 0;
    if (!sy_read_file(name.c_str(), file)) UT_FATAL("Failed to read %s", name.c_str());
    if (const char* fault = read_bitmap(file, width, height, pixels)) UT_FATAL("%s %s", name.c_str(), fault);
    remap_colours(name.c_str(), pixels);
    bm_create_image(record, width, height, keep_pixels, int(record.flags));
    ut_copy_text(record.path, sizeof record.path, name.c_str());
    if (keep_pixels) std::copy(pixels.begin(), pixels.end(), record.pixels);
    if (!make_texture) return;
    for (uint32_t& p : pixels)
        if (p || !(record.flags & D3D_TEXTURE_CUT_OUT)) p |= 0xff000000;
    record.texture = d3d_create_texture(width, height, int(record.flags));
    if (d3d_fill_texture(record.texture, pixels.data()) != 0)
        UT_FATAL("Failed to make a texture of %s", name.c_str());
}

void bm_create_image(BMT_texture& record, int width, int height, bool keep_pixels, int usage) {
    release(record);
    record.width = uint16_t(width);
    record.height = uint16_t(height);
    record.flags = uint32_t(usage);
    if (keep_pixels) {
        record.pixels = static_cast<uint32_t*>(calloc(size_t(width) * size_t(height), sizeof(uint32_t)));
        if (!record.pixels) UT_FATAL("Unable to allocate memory for a picture of %d x %d", width, height);
    }
    if (&record >= bm_textures && &record < bm_textures + BM_MAX_TEXTURES)
        bm_texture_count = std::max(bm_texture_count, uint16_t(&record - bm_textures + 1));
}

int bm_copy_text_image_to_surface(const uint32_t* pixels, BMT_texture& record) {
    if (!record.texture) record.texture = d3d_create_texture(record.width, record.height, int(record.flags));
    return d3d_fill_texture(record.texture, pixels);
}

int bm_find_texture(const char* path) {
    for (int i = 0; i < bm_texture_count; ++i)
        if (!strcmp(bm_textures[i].path, path)) return i;
    return -1;
}

std::vector<std::string> bm_list_textures(const char* folder, const char* begins) {
    const std::string whole = std::string("textures/") + folder;
    std::vector<std::string> paths = sy_list_files(whole.c_str(), begins, ".bmp");
    for (std::string& path : paths) path = whole + "/" + path;
    return paths;
}

void bm_log_textures(const char* heading, const std::vector<std::string>& paths) {
    ut_diag("\n\n%s", heading);
    for (const std::string& path : paths) ut_diag("\n%s", path.c_str());
    ut_diag("\n\n");
}

static void load(int slot, BMT_use use, const std::string& name) {
    BMT_texture& record = bm_textures[slot];
    record.flags = use == BM_LEAVES ? D3D_TEXTURE_MIPMAPS | D3D_TEXTURE_CUT_OUT
                   : use == BM_SKIN ? D3D_TEXTURE_MIPMAPS
                                    : 0;
    bm_read_bmp_file(("textures/" + name).c_str(), use == BM_SPRITE, use != BM_SPRITE, record);
}

void bm_load_bmp_files() {
    for (const BMT_listed_file& f : BM_LISTED_FILES) load(f.slot, f.use, f.path);
    if (op_window_options.plain_font) load(BM_FONT_SLOT, BM_SPRITE, "text7x11s.bmp");
    const std::vector<std::string> skins = sy_list_files("textures/ships", "ship_", ".bmp");
    if (skins.size() < BM_SHIP_SKINS)
        UT_FATAL("textures/ships has %zu of %d ship skins", skins.size(), BM_SHIP_SKINS);
    for (int i = 0; i < BM_SHIP_SKINS; ++i) load(BM_SHIP_SKIN_SLOT + i, BM_SKIN, "ships/" + skins[size_t(i)]);
}
