// galaxy_db_aa.cpp: reads the star table, one star a line in fixed columns.
//
// The table is 11 MB long and read at every start. It passes through a small buffer and its digits are taken
// where they stand: fresh memory and copied text would cost more than the numbers themselves.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <vector>

#include "base/maths.h"
#include "base/utility.h"
#include "galaxy/galaxy_db.h"

// A column of a line. Reading takes the digits that come next and stops at its end.
struct Column {
    const char *at, *end;
    Column(const char* line, int offset, int width) : at(line + offset), end(at + width) {}
    char next() {  // the next character that is no blank, 0 at the end
        while (at < end && *at == ' ') ++at;
        return at < end ? *at : char(0);
    }
};
constexpr int NAME = 93, NAME_LENGTH = 30;  // the name runs to the end of its line

constexpr double RADIANS = 0.017453292;  // of a degree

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
static uint32_t read_hex(Column& column) {
    if (!column.next()) return 0xffff'ffff;
    uint32_t value = 0;
    const char* at = column.at;
    for (uint8_t digit; at < column.end && (digit = HEX_DIGITS[uint8_t(*at)]) < 16; ++at)
        value = value << 4 | digit;
    column.at = at;
    return value;
}

static double read_number(Column& column) {
    static const double TENS[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11};
    const char sign = column.next();
    const char *at = column.at + (sign == '-' || sign == '+'), *point = nullptr;
    int64_t digits = 0;
    for (; at < column.end; ++at) {
        const unsigned digit = unsigned(*at - '0');
        if (digit < 10)
            digits = digits * 10 + digit;
        else if (*at == '.' && !point)
            point = at;
        else
            break;
    }
    column.at = at;
    const double value = double(digits) / TENS[point ? at - point - 1 : 0];
    return sign == '-' ? -value : value;
}

// Hours or degrees, minutes, seconds. The sign counts for all three, also that of "-00 30 00".
static float read_sexagesimal(Column column) {
    const bool negative = column.next() == '-';
    const double whole = fabs(read_number(column)), minutes = read_number(column),
                 seconds = read_number(column);
    const double value = whole + (minutes * 60 + seconds) / 3600;
    return float(negative ? -value : value);
}

static void det_position(GLT_galaxy_db& star) {
    const double a = star.ra * 15.0 * RADIANS, b = star.dc * RADIANS, d = star.parallax;
    const double flat = d * cos(b);
    star.x = float(flat * cos(a));
    star.y = float(flat * sin(a));
    star.z = float(d * sin(b));
}

// Fills a star's record from a line of at least NAME characters; false when it is no use.
static bool read_star(const char* line, int length, int entry, GLT_galaxy_db& star) {
    Column hip(line, 0, 6), hd(line, 7, 8), dm(line, 16, 8), numbers(line, 25, 19), spectra(line, 45, 8),
        ra(line, 54, 11), dc(line, 66, 11), parallax(line, 78, 7), magnitude(line, 86, 6);
    if (!ra.next()) UT_FATAL("No Right Ascension for entry %d", entry);
    if (!dc.next()) UT_FATAL("No Declination for entry %d", entry);
    const bool has_parallax = parallax.next(), has_magnitude = magnitude.next();

    star.hip = int32_t(read_number(hip));
    star.hd = int32_t(read_hex(hd));
    star.extra_id = -1;
    star.dm = read_hex(dm);
    for (uint16_t* number : {&star.flamsteed, &star.bayer_no, &star.constellation, &star.greek})
        *number = uint16_t(read_hex(numbers));
    star.spectra_count = 1;
    for (uint8_t* part : {&star.spectra[0].letter, &star.spectra[0].subclass, &star.spectra[0].luminosity})
        *part = uint8_t(read_hex(spectra));
    star.ra = read_sexagesimal(ra);
    star.dc = read_sexagesimal(dc);
    if (!has_parallax) ut_diag("\nNo Parallax for %d %d", entry, star.hip);
    if (!has_magnitude) ut_diag("\nNo Magnitude for %d %d", entry, star.hip);
    star.parallax = has_parallax ? float(fabs(1000 / read_number(parallax))) : 0;
    star.app_mag = has_magnitude ? float(read_number(magnitude)) : 0;

    if (!has_parallax || !(star.parallax < 100'000) || star.app_mag == 0 || star.spectra[0].letter == 0xff ||
        star.hip < 1 || star.hip >= GL_MAX_STARS)
        return false;
    det_position(star);
    if (!(star.x > -999 && star.x < 999)) return false;
    star.abs_mag = float(star.app_mag - 5 * log10(star.parallax / 10.0));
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

static void add_sol(GLT_galaxy_db& sol) {
    sol = {};
    sol.hd = sol.extra_id = -1;
    sol.dm = 0xffff'ffff;
    sol.flamsteed = sol.bayer_no = sol.constellation = sol.greek = GL_NO_NUMBER;
    ut_copy_text(sol.name, sizeof sol.name, "SOL");
    sol.app_mag = -25;
    sol.abs_mag = 4.8f;
    sol.spectra_count = 1;
    sol.spectra[0] = {'G', 2, 5};
    sol.extra_value = sol.radius = sol.luminosity = 1;
}

// By x, then by Hipparcos number: a total order, since saved games keep star indexes.
static void sort_stars(GLT_galaxy_db* stars, int count) {
    struct Key {
        float x;
        int32_t hip;
        uint32_t from;
    };
    std::vector<Key> keys(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) keys[size_t(i)] = {stars[i].x, stars[i].hip, uint32_t(i)};
    std::sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) {
        return a.x != b.x ? a.x < b.x : a.hip != b.hip ? a.hip < b.hip : a.from < b.from;
    });
    // Each record moves once, into the place that the one before it left.
    for (uint32_t start = 0; start < keys.size(); ++start) {
        if (keys[start].from == start) continue;
        const GLT_galaxy_db first = stars[start];
        uint32_t to = start;
        for (uint32_t from; (from = keys[to].from) != start; to = from) {
            stars[to] = stars[from];
            keys[to].from = to;
        }
        stars[to] = first;
        keys[to].from = to;
    }
}

void gldbaa_read_galaxy_file(const char* path, GLT_galaxy_db* stars) {
    FILE* file = fopen(path, "rb");
    if (!file) UT_FATAL("Unable to open File %s", path);
    gl_star_count = read_stars(file, stars);
    const bool good = !ferror(file);
    fclose(file);
    if (!good) UT_FATAL("Unable to read File %s", path);
    ut_diag("\nNO STAR %d", gl_star_count);

    gldb_set_default_lum_class(stars);
    gldb_calc_radius_luminosity(stars);
    add_sol(stars[gl_star_count++]);
    sort_stars(stars, gl_star_count);
    for (int i = 0; i < gl_star_count; ++i) gl_galactic_index[i] = gl_near_index[i] = i;
}
