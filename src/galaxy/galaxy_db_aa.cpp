// galaxy_db_aa.cpp: reads the star table, one star a line in fixed columns.
//
// The table is 11 MB long and read at every start. It passes through a small buffer and its digits are taken
// where they stand: fresh memory and copied text would cost more than the numbers themselves.
#include <algorithm>
#include <array>
#include <cstring>

#include "base/utility.h"
#include "galaxy/galaxy_db_local.h"

constexpr int NAME = 93, NAME_LENGTH = 30;  // the name runs to the end of its line

// By character; 16 for all that is no digit.
static constexpr auto HEX_DIGITS = [] {
    std::array<uint8_t, 256> digits = {};
    for (int c = 0; c < 256; ++c)
        digits[size_t(c)] = uint8_t(c >= '0' && c <= '9'   ? c - '0'
                                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                           : 16);
    return digits;
}();

// All bits set when there is none.
static uint32_t read_hex(GLT_column& column) {
    if (!column.next()) return 0xffff'ffff;
    uint32_t value = 0;
    const char* at = column.at;
    for (uint8_t digit; at < column.end && (digit = HEX_DIGITS[uint8_t(*at)]) < 16; ++at)
        value = value << 4 | digit;
    column.at = at;
    return value;
}

// Fills a star's record from a line of at least NAME characters; false when it is no use.
static bool read_star(const char* line, int length, int entry, GLT_galaxy_db& star) {
    GLT_column hip(line, 0, 6), hd(line, 7, 8), dm(line, 16, 8), numbers(line, 25, 19), spectra(line, 45, 8),
        ra(line, 54, 11), dc(line, 66, 11), parallax(line, 78, 7), magnitude(line, 86, 6);
    star.hip = int32_t(gldb_read_number(hip));
    star.hd = int32_t(read_hex(hd));
    star.extra_id = -1;
    star.dm = read_hex(dm);
    for (uint16_t* number : {&star.flamsteed, &star.bayer_no, &star.constellation, &star.greek})
        *number = uint16_t(read_hex(numbers));
    star.spectra_count = 1;
    for (uint8_t* part : {&star.spectra[0].letter, &star.spectra[0].subclass, &star.spectra[0].luminosity})
        *part = uint8_t(read_hex(spectra));
    if (!gldb_read_measures({ra, dc, parallax, magnitude}, entry, star)) return false;
    const int name_length = std::clamp(length - NAME, 0, NAME_LENGTH);
    memcpy(star.name, line + NAME, size_t(name_length));
    memset(star.name + name_length, 0, sizeof star.name - size_t(name_length));
    return true;
}

static int read_stars(FILE* file, GLT_galaxy_db* stars) {
    static char text[256 * 1024];
    size_t used = 0;
    int count = 0, entry = -1;  // -1: the heading
    for (bool more = true; more;) {
        const size_t read = fread(text + used, 1, sizeof text - used, file);
        used += read;
        more = read > 0;
        if (!more && used && used < sizeof text) text[used++] = '\n';  // the last line may lack it
        const char *line = text, *const end = text + used;
        while (const void* feed = memchr(line, '\n', size_t(end - line))) {
            const char* const next = static_cast<const char*>(feed) + 1;
            int length = int(next - 1 - line);
            if (length > 0 && line[length - 1] == '\r') --length;
            const char* columns = line;
            char padded[NAME];
            if (length < NAME - 1) {  // a short line must not run on into the next one
                memset(padded, ' ', sizeof padded);
                memcpy(padded, line, size_t(length));
                columns = padded;
            }
            if (entry >= 0 && read_star(columns, length, entry, stars[count])) {
                stars[count].star_no = uint32_t(count);
                if (++count == GL_MAX_STARS - 1) return count;
            }
            ++entry;
            line = next;
        }
        if (line == text && used == sizeof text) UT_FATAL("No line ends after entry %d", entry);
        used = size_t(end - line);
        memmove(text, line, used);
    }
    return count;
}

void gldbaa_read_galaxy_file(const char* path, GLT_galaxy_db* stars) {
    FILE* file = gldb_open_file(__func__, path, "rb");
    gl_star_count = read_stars(file, stars);
    gldb_close_file(__func__, path, file);
    ut_diag("\nNO STAR %d", gl_star_count);
    gldb_complete_stars(stars, GL_SORTED_BY_X);
}
