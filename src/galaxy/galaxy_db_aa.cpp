// galaxy_db_aa.cpp: reads the star table, which has one star in each line, in fixed columns.
//
// The table is 11 MB long and is read at every start. To be fast, this code reads it in pieces into one small
// buffer and parses the numbers there, without copying them.
#include <algorithm>
#include <array>
#include <cstring>

#include "base/utility.h"
#include "galaxy/galaxy_db_local.h"

constexpr int NAME_COLUMN = 93, NAME_LENGTH = 30;  // the star's name is the last column of a line
constexpr int HEADING = -1;                        // line number of the heading, so that the first star has 0

// The value of each character as a hexadecimal digit, or 16 for a character that isn't such a digit.
static constexpr auto HEX_DIGITS = [] {
    std::array<uint8_t, 256> digits = {};
    for (int c = 0; c < 256; ++c)
        digits[size_t(c)] = uint8_t(c >= '0' && c <= '9'   ? c - '0'
                                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                           : 16);
    return digits;
}();

// If the column has no number left, returns 0xffffffff. Cut down to the size of a star's field, this is the
// field's value for "none": GL_NO_DM, GL_NO_NUMBER, GL_UNKNOWN_SPECTRUM or -1.
static uint32_t read_hex(GLT_column& column) {
    if (!column.peek()) return 0xffff'ffff;
    uint32_t value = 0;
    const char* at = column.at;
    for (uint8_t digit; at < column.end && (digit = HEX_DIGITS[uint8_t(*at)]) < 16; ++at)
        value = value << 4 | digit;
    column.at = at;
    return value;
}

// `line` has at least NAME_COLUMN characters, even if `length` is smaller. Returns false if the star can't be
// used.
static bool read_star(const char* line, int length, int line_number, GLT_galaxy_db& star) {
    // The first character and the width of each column.
    GLT_column hip(line, 0, 6), hd(line, 7, 8), dm(line, 16, 8), designation(line, 25, 19),
        spectra(line, 45, 8), ra(line, 54, 11), dc(line, 66, 11), parallax(line, 78, 7),
        magnitude(line, 86, 6);
    star.hip = int32_t(gldb_read_number(hip));
    star.hd = int32_t(read_hex(hd));
    star.extra_id = -1;  // this table has no extra_id
    star.dm = read_hex(dm);
    for (uint16_t* number : {&star.flamsteed, &star.bayer_no, &star.constellation, &star.greek})
        *number = uint16_t(read_hex(designation));
    star.spectra_count = 1;
    for (uint8_t* part : {&star.spectra[0].letter, &star.spectra[0].subclass, &star.spectra[0].luminosity})
        *part = uint8_t(read_hex(spectra));
    if (!gldb_read_measures({ra, dc, parallax, magnitude}, line_number, star)) return false;
    const int name_length = std::clamp(length - NAME_COLUMN, 0, NAME_LENGTH);
    memcpy(star.name, line + NAME_COLUMN, size_t(name_length));
    memset(star.name + name_length, 0, sizeof star.name - size_t(name_length));
    return true;
}

// Each round of the outer loop fills up the buffer, parses the complete lines in it, and moves the incomplete
// last line to the front.
static int read_stars(FILE* file, GLT_galaxy_db* stars) {
    static char text[256 * 1024];
    size_t used = 0;  // bytes in `text`
    int count = 0, line_number = HEADING;
    for (bool more = true; more;) {
        const size_t read = fread(text + used, 1, sizeof text - used, file);
        used += read;
        more = read > 0;
        if (!more && used && used < sizeof text) text[used++] = '\n';  // the last line may lack its line feed
        const char *line = text, *const end = text + used;
        while (const void* feed = memchr(line, '\n', size_t(end - line))) {
            const char* const next = static_cast<const char*>(feed) + 1;
            int length = int(next - 1 - line);
            if (length > 0 && line[length - 1] == '\r') --length;
            const char* columns = line;
            char padded[NAME_COLUMN];
            // A short line gets spaces, or its last columns would be read from the next line.
            if (length < NAME_COLUMN - 1) {
                memset(padded, ' ', sizeof padded);
                memcpy(padded, line, size_t(length));
                columns = padded;
            }
            if (line_number > HEADING && read_star(columns, length, line_number, stars[count])) {
                stars[count].star_no = uint32_t(count);
                if (++count == GL_MAX_STARS - 1) return count;  // the last record is for Sol
            }
            ++line_number;
            line = next;
        }
        if (line == text && used == sizeof text) UT_FATAL("No line ends after entry %d", line_number);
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
