#include "device/picture/bmp.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <set>
#include <string>
#include <vector>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"

BMT_texture bm_textures[BM_MAX_TEXTURES];
uint16_t bm_texture_count;

// The header of a bitmap file has two parts: 14 bytes about the file and 40 bytes about the picture.
constexpr int FIRST_PART_BYTES = 14;
constexpr size_t HEADER_BYTES = FIRST_PART_BYTES + 40;
constexpr int LARGEST = 8192;  // greatest width and height in pixels

namespace {
// What the header of a bitmap file says about the picture
struct Bitmap {
    int width, height, bits;  // pixels, and bits per pixel
    bool top_first;           // the first row in the file is the top row
    size_t start;             // where the pixels begin in the file
    size_t pitch;             // bytes from row to row
    size_t palette, colours;  // where the colour table begins, and how many colours it has
};
using Remaps = std::vector<std::pair<uint32_t, uint32_t>>;  // pairs: the old colour, then the new colour
}  // namespace

// `file` needs to have only the start of the file; `size` is the size of the whole file. Returns null, or
// what is wrong with the file.
static const char* read_head(const std::vector<uint8_t>& file, size_t size, Bitmap& b) {
    // The file format says at which position each number lies (info + 8 and so on).
    if (file.size() < HEADER_BYTES || file[0] != 'B' || file[1] != 'M') return "is no bitmap";
    const uint8_t* info = &file[FIRST_PART_BYTES];
    const int32_t rows = int32_t(ut_read_number(info + 8, 4));  // negative if the top row comes first
    b.width = int32_t(ut_read_number(info + 4, 4));
    if (b.width < 1 || b.width > LARGEST || rows == 0 || rows < -LARGEST || rows > LARGEST)
        return "has a wrong size";
    b.height = abs(rows);
    b.top_first = rows < 0;
    b.bits = int(ut_read_number(info + 14, 2));
    if (b.bits != 8 && b.bits != 24) return "has neither 8 nor 24 bits a pixel";
    if (ut_read_number(info + 16, 4) != 0) return "is compressed";
    if (b.bits == 8) {
        const uint32_t colours = ut_read_number(info + 32, 4);  // 0 means 256
        b.colours = colours ? std::min(colours, 256u) : 256;
        // The palette follows the second part of the header. The first number in the second part is the size
        // of this part.
        b.palette = FIRST_PART_BYTES + size_t(ut_read_number(info, 4));
        if (b.palette + b.colours * 4 > size) return "is cut short";
    }
    b.start = ut_read_number(&file[10], 4);
    // Rows are filled up to a multiple of 4 bytes.
    b.pitch = (size_t(b.width) * size_t(b.bits) + 31) / 32 * 4;
    if (b.start > size || b.pitch * size_t(b.height) > size - b.start) return "is cut short";
    return nullptr;
}

// Returns the pixels as 0x00RRGGBB, top row first.
static std::vector<uint32_t> read_pixels(const std::vector<uint8_t>& file, const Bitmap& b) {
    uint32_t palette[256] = {};
    for (size_t i = 0; i < b.colours; ++i) palette[i] = ut_read_number(&file[b.palette + i * 4], 3);
    std::vector<uint32_t> pixels(size_t(b.width) * size_t(b.height));
    uint32_t* to = pixels.data();
    for (int y = 0; y < b.height; ++y) {
        const uint8_t* from = &file[b.start] + b.pitch * size_t(b.top_first ? y : b.height - 1 - y);
        for (int x = 0; x < b.width; ++x)
            *to++ = b.bits == 8 ? palette[from[x]] : ut_read_number(from + size_t(x) * 3, 3);
    }
    return pixels;
}

// Reads the ".col" file beside a bitmap. Returns what is wrong with this file, or an empty text if it is
// valid or missing.
static std::string read_remaps(const std::string& path, Remaps& remaps) {
    const std::string name = path.substr(0, path.rfind('.')) + ".col";
    FILE* file = sy_open_file(name.c_str());
    if (!file) return "";
    std::string fault;
    for (char line[200]; fault.empty() && in_read_line(file, line);) {
        unsigned from, to;
        if (sscanf(line, "%6x %6x", &from, &to) == 2)
            remaps.push_back({from, to});
        else
            fault = name + " : not two colours : " + line;
    }
    fclose(file);
    return fault;
}

static void remap_colours(const Remaps& remaps, std::vector<uint32_t>& pixels) {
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

static void include_in_texture_count(const BMT_texture& record) {
    if (&record >= bm_textures && &record < bm_textures + BM_MAX_TEXTURES)
        bm_texture_count = std::max(bm_texture_count, uint16_t(&record - bm_textures + 1));
}

// record.flags must be set. Returns an empty text, or what is wrong; then the record is unchanged.
static std::string read_picture(const std::string& path, bool keep_pixels, bool make_texture,
                                BMT_texture& record) {
    std::vector<uint8_t> file;
    if (!sy_read_file(path.c_str(), file)) return "Failed to read " + path;
    Bitmap bitmap = {};
    if (const char* fault = read_head(file, file.size(), bitmap)) return path + " " + fault;
    Remaps remaps;
    if (std::string fault = read_remaps(path, remaps); !fault.empty()) return fault;
    std::vector<uint32_t> pixels = read_pixels(file, bitmap);
    remap_colours(remaps, pixels);

    BMT_texture made = {};
    bm_create_image(made, bitmap.width, bitmap.height, keep_pixels, int(record.flags));
    ut_copy_text(made.path, sizeof made.path, path.c_str());
    if (keep_pixels) std::copy(pixels.begin(), pixels.end(), made.pixels);
    if (make_texture) {
        for (uint32_t& p : pixels)  // all pixels are opaque, except black ones in a cut-out texture
            if (p || !(made.flags & D3D_TEXTURE_CUT_OUT)) p |= 0xff000000;
        if (bm_copy_text_image_to_surface(pixels.data(), made) != 0) {
            release(made);
            return "Failed to make a texture of " + path;
        }
    }
    release(record);
    record = made;
    include_in_texture_count(record);
    return "";
}

void bm_read_bmp_file(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record) {
    const std::string fault = read_picture(path, keep_pixels, make_texture, record);
    if (!fault.empty()) UT_FATAL("%s", fault.c_str());
}

// Without this check, each fault would be logged at each jump to another star system, because the folders of
// skins are read again then.
static void log_once(const std::string& fault) {
    static std::set<std::string> logged;
    if (logged.insert(fault).second) UT_ERROR("%s", fault.c_str());
}

bool bm_read_skin(const char* path, bool keep_pixels, bool make_texture, BMT_texture& record) {
    const std::string fault = read_picture(path, keep_pixels, make_texture, record);
    if (!fault.empty()) log_once(fault);
    return fault.empty();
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
    include_in_texture_count(record);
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

// Returns an empty text if the bitmap and the ".col" file beside it are valid. Reads only the header of the
// bitmap: at each jump to another star system the game checks many files, and reading all their pixels would
// take too long.
static std::string find_fault(const std::string& path) {
    FILE* file = sy_open_file(path.c_str());
    if (!file) return "Failed to read " + path;
    std::vector<uint8_t> head(HEADER_BYTES);
    head.resize(fread(head.data(), 1, HEADER_BYTES, file));
    fclose(file);
    Bitmap bitmap = {};
    if (const char* fault = read_head(head, size_t(sy_file_size(path.c_str())), bitmap))
        return path + " " + fault;
    Remaps unused_colours;  // only the check of the ".col" file matters here
    return read_remaps(path, unused_colours);
}

std::vector<std::string> bm_list_textures(const char* folder, const char* begins) {
    const std::string folder_path = std::string("textures/") + folder;
    std::vector<std::string> paths = sy_list_files(folder_path.c_str(), begins, ".bmp");
    for (std::string& path : paths) path = folder_path + "/" + path;
    std::erase_if(paths, [](const std::string& path) {
        const std::string fault = find_fault(path);
        if (!fault.empty()) log_once(fault);
        return !fault.empty();
    });
    return paths;
}

void bm_log_textures(const char* heading, const std::vector<std::string>& paths) {
    ut_diag("\n\n%s", heading);
    for (const std::string& path : paths) ut_diag("\n%s", path.c_str());
    ut_diag("\n\n");
}

// Returns the path itself or, if it leads to a damaged skin of animals or buildings, the path of another skin
// in the same folder. Players can change these files, and the game should still start.
static std::string find_readable(const std::string& path) {
    for (const std::string folder : {"animals", "building"}) {
        if (!path.starts_with("textures/" + folder + "/")) continue;
        const std::vector<std::string> skins = bm_list_textures(folder.c_str(), "");
        if (!skins.empty() && std::find(skins.begin(), skins.end(), path) == skins.end()) return skins[0];
    }
    return path;
}

static void load(int slot, BMT_use use, const std::string& path) {
    BMT_texture& record = bm_textures[slot];
    record.flags = use == BM_LEAVES ? D3D_TEXTURE_MIPMAPS | D3D_TEXTURE_CUT_OUT
                   : use == BM_SKIN ? D3D_TEXTURE_MIPMAPS
                                    : 0;
    const bool sprite = use == BM_SPRITE;  // sprites need only pixels in memory, all others only a texture
    bm_read_bmp_file(find_readable(path).c_str(), sprite, !sprite, record);
    // Keep the path that was asked for, even if find_readable has chosen another file: models find their
    // texture by this path.
    ut_copy_text(record.path, sizeof record.path, path.c_str());
}

void bm_load_bmp_files() {
    for (const BMT_listed_file& f : BM_LISTED_FILES) load(f.slot, f.use, std::string("textures/") + f.path);
    if (op_window_options.plain_font) load(BM_FONT_SLOT, BM_SPRITE, "textures/text7x11s.bmp");
    const std::vector<std::string> skins = bm_list_textures("ships", "ship_");
    if (skins.empty()) UT_FATAL("textures/ships has no ship skins");
    for (size_t i = 0; i < BM_SHIP_SKINS; ++i)
        load(BM_SHIP_SKIN_SLOT + int(i), BM_SKIN, skins[i % skins.size()]);
}
