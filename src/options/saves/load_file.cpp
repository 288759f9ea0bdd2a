// load_file.cpp: reads a saved game into sv_save_image, and refuses files that can't be loaded.
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <vector>

#include "base/utility.h"
#include "options/saves/saves_local.h"

int ld_explored_count;

static uint8_t* image_bytes() {
    return reinterpret_cast<uint8_t*>(sv_save_image);
}

constexpr const char* INCOMPATIBLE = "Incompatible Save Game Version";

// Returns 1, which means that the file is refused.
static int refuse(std::string& text, const std::string& reason) {
    text = reason;
    return 1;
}

// Reads up to `count` blocks of `size` bytes from the file into sv_save_image. Returns the number of bytes
// read. On failure returns 0 and sets `text` to a message for the player, which is `failure` if not even one
// block can be read.
static size_t read_blocks(const char* path, size_t size, size_t count, const char* failure,
                          std::string& text) {
    FILE* file = fopen(path, "rb");
    if (!file) {
        UT_ERROR("Unable to open File %s", path);
        text = "Failed to open File";
        return 0;
    }
    errno = 0;
    size_t blocks = fread(sv_save_image, size, count, file);
    if (blocks == 0 || ferror(file)) {
        const char* reason = errno ? strerror(errno) : "the file is too short";
        UT_ERROR("Error loading File %s ( Items read %zu pos %ld) : Error  - %s", path, blocks, ftell(file),
                 reason);
        text = failure;
        blocks = 0;
    }
    if (fclose(file) != 0 && blocks) {
        UT_ERROR("Unable to close File %s", path);
        text = "Unable to Close File";
        blocks = 0;
    }
    return blocks * size;
}

// Returns the number of bytes read, or 0 if the file can't be read.
static int32_t ld_load_file(const char* path, std::string& text) {
    const size_t size = read_blocks(path, 1, sizeof(SVT_save_image), "Error Loading File", text);
    // If the file is cut off, the buffer may still hold the end of another saved game.
    memset(image_bytes() + size, 0, sizeof(SVT_save_image) - size);
    return int32_t(size);
}

// Returns 0, or 1 if the file can't be read or has an unknown version.
static int ld_load_header_file(const char* path, std::string& text) {
    if (read_blocks(path, sizeof(SVT_save_header), 1, "Error Loading Header", text) == 0) return 1;
    // Older versions are accepted: the callers check whether the header has what they need. A number above
    // SV_VERSION means that a newer version of the game has written the file or, more likely, that the file
    // isn't a saved game.
    const bool is_known = sv_save_image->header.version <= SV_VERSION;
    return is_known ? 0 : refuse(text, INCOMPATIBLE);
}

// ---- sections

static bool is_section_loaded(int section, LDT_button button) {
    constexpr int JUMP_SECTIONS[] = {SV_GAME_STATE, SV_SYSTEM_SHIPS, SV_SHIPS,   SV_MESSAGES,
                                     SV_CONTRACTS,  SV_OFFERS,       SV_EXPLORED};
    return button == LD_LOAD || std::ranges::count(JUMP_SECTIONS, section);
}

// Moves each section of the saved game (ships, planets, messages…) from its place in the file to the place
// that it has in SVT_save_image. `directory` has the offsets in the file. Returns false if a section that
// will be loaded lies outside the file.
static bool gather_sections(const int32_t* directory, LDT_button button) {
    const bool already_in_place = std::equal(directory, directory + SV_SECTIONS, SV_SECTION_OFFSETS);
    if (already_in_place) return true;
    const std::vector<uint8_t> file(image_bytes(), image_bytes() + sizeof(SVT_save_image));
    for (int i = 0; i < SV_SECTIONS; ++i) {
        if (!is_section_loaded(i, button)) continue;
        const int32_t size = SV_SECTION_OFFSETS[i + 1] - SV_SECTION_OFFSETS[i];
        if (directory[i] < 0 || directory[i] > std::ssize(file) - size) return false;
        memcpy(image_bytes() + SV_SECTION_OFFSETS[i], file.data() + directory[i], size_t(size));
    }
    return true;
}

// If the file has no directory, copies the offsets of the present version and returns false.
static bool read_directory(int32_t file_size, int32_t (&directory)[SV_SECTIONS]) {
    const int32_t offset = sv_save_image->header.directory;
    const bool exists = offset > 0 && offset <= file_size - int32_t(sizeof directory);
    memcpy(directory, exists ? image_bytes() + offset : (const void*)SV_SECTION_OFFSETS, sizeof directory);
    return exists;
}

int ld_check_file(const char* path, LDT_button button, std::string& text) {
    const int32_t size = ld_load_file(path, text);
    if (size == 0) return 1;
    const SVT_save_header& header = sv_save_image->header;
    if (header.version != SV_VERSION && (button == LD_LOAD || header.version != SV_JUMP_VERSION))
        return refuse(text, INCOMPATIBLE);

    int32_t directory[SV_SECTIONS];
    const bool has_directory = read_directory(size, directory);
    // The explored stars and what follows them may be missing. Check the size before the contents: "too
    // small" tells the player more than "damaged".
    if (size < directory[SV_EXPLORED])
        return refuse(text, "File is too small ( " + std::to_string(size) + " bytes)");

    const char* fault = has_directory && gather_sections(directory, button)
                            ? ld_check_image(*sv_save_image, button)
                            : "a section outside the image";
    // These two faults mean that the file is undamaged, but that this button can't load it.
    if (fault == ld_edited_system || fault == ld_lost_ship) return refuse(text, fault);
    if (fault) {
        UT_ERROR("Damaged Save Game %s : %s", path, fault);
        return refuse(text, "Damaged Save Game");
    }
    // Files of older versions can hold fewer stars.
    ld_explored_count = std::min((size - directory[SV_EXPLORED]) / int32_t(sizeof(uint32_t)), GL_MAX_STARS);
    return 0;
}

// ---- functions that read only the header

int32_t ld_det_save_assets(const char* path, std::string& text) {
    if (ld_load_header_file(path, text)) return 0;
    if (sv_save_image->header.version >= SV_FIRST_CAREER_VERSION) return sv_save_image->header.assets;
    text = "Legacy Save File - No Assets held";
    return 0;
}

int ld_load_status(const char* path, std::string& text, HWSHT_ship& ship) {
    if (ld_load_header_file(path, text)) return 1;
    SVT_save_header& header = sv_save_image->header;
    if (header.version < SV_FIRST_CAREER_VERSION) return refuse(text, "Legacy Save File - No Status held");
    header.police_points = std::max(header.police_points, 0);
    header.navy_points = std::max(header.navy_points, 0);
    sv_copy_career(SV_LOADING, header, ship);
    return 0;
}
