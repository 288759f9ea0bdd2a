// galaxy_db_read.cpp: functions that all readers of stars share, from opening the file to sorting the stars.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

#include "base/utility.h"
#include "galaxy/galaxy_db_local.h"

// ---- files and lines

FILE* gldb_open_file(const char* reader, const char* path, const char* mode) {
    FILE* file = fopen(path, mode);
    if (!file) ut_log_fatal(__FILE__, __LINE__, reader, "Unable to open File %s", path);
    return file;
}

void gldb_close_file(const char* reader, const char* path, FILE* file) {
    if (ferror(file)) ut_log_fatal(__FILE__, __LINE__, reader, "Unable to read File %s", path);
    if (fclose(file)) ut_log_fatal(__FILE__, __LINE__, reader, "Unable to write File %s", path);
}

bool gldb_read_line(FILE* file, char* line, size_t size) {
    size_t length = 0;
    int c;
    while ((c = getc(file)) != EOF && c != '\n')
        if (length + 1 < size) line[length++] = char(c);
    line[length] = 0;
    return c != EOF;
}

void gldb_trim_left(char* text, size_t length) {
    const size_t blanks = std::min(strspn(text, " "), length ? length : SIZE_MAX);
    memmove(text, text + blanks, strlen(text + blanks) + 1);
}

void gldb_trim_right(char* text, size_t length) {
    size_t end = length ? strnlen(text, length) : strlen(text);
    while (end > 0 && text[end - 1] == ' ') text[--end] = 0;
}

// Collects all digits as one integer, and divides it by the power of ten that belongs to the position of the
// decimal point. This is much faster than strtod.
double gldb_read_number(GLT_column& column) {
    static const double TENS[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11};
    const char sign = column.peek();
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

// Reads a column such as "-00 30 00" (hours or degrees, minutes, seconds) and returns hours or degrees. The
// sign counts for all three numbers.
static float read_sexagesimal(GLT_column column) {
    const bool negative = column.peek() == '-';
    const double whole = fabs(gldb_read_number(column)), minutes = gldb_read_number(column),
                 seconds = gldb_read_number(column);
    const double value = whole + (minutes * 60 + seconds) / 3600;
    return float(negative ? -value : value);
}

// ---- one star

GLT_galaxy_db gldb_det_empty_star() {
    GLT_galaxy_db star = {};
    star.hip = star.hd = star.extra_id = -1;
    star.dm = GL_NO_DM;
    star.flamsteed = star.bayer_no = star.constellation = star.greek = GL_NO_NUMBER;
    star.spectra[0] = {GL_UNKNOWN_SPECTRUM, GL_UNKNOWN_SPECTRUM, GL_UNKNOWN_SPECTRUM};
    return star;
}

bool gldb_place_star(GLT_galaxy_db& star) {
    constexpr double RADIANS_PER_DEGREE = 0.017453292, DEGREES_PER_HOUR = 15;
    const double ra = star.ra * DEGREES_PER_HOUR * RADIANS_PER_DEGREE, dc = star.dc * RADIANS_PER_DEGREE,
                 distance = star.parallax;
    // A parallax of 0 has given an infinite distance.
    if (!(distance < 100'000) || star.spectra[0].letter == GL_UNKNOWN_SPECTRUM || star.hip < 1 ||
        star.hip >= GL_MAX_STARS)
        return false;
    const double distance_in_plane = distance * cos(dc);
    star.x = float(distance_in_plane * cos(ra));
    star.y = float(distance_in_plane * sin(ra));
    star.z = float(distance * sin(dc));
    return star.x > -999 && star.x < 999;  // the index of stars by x ends 1,000 parsecs from Sol
}

bool gldb_read_measures(GLT_measures columns, int line_number, GLT_galaxy_db& star) {
    if (!columns.ra.peek()) UT_FATAL("No Right Ascension for entry %d", line_number);
    if (!columns.dc.peek()) UT_FATAL("No Declination for entry %d", line_number);
    const bool has_parallax = columns.parallax.peek();
    if (!has_parallax) ut_diag("\nNo Parallax for %d %d", line_number, star.hip);
    if (!columns.magnitude.peek()) ut_diag("\nNo Magnitude for %d %d", line_number, star.hip);
    star.ra = read_sexagesimal(columns.ra);
    star.dc = read_sexagesimal(columns.dc);
    // The column holds the parallax in thousandths of an arc second, and errors of measurement can make it
    // negative. `star.parallax` becomes the distance in parsecs.
    star.parallax = has_parallax ? float(fabs(1000 / gldb_read_number(columns.parallax))) : 0;
    star.app_mag = float(gldb_read_number(columns.magnitude));
    // A magnitude of 0 means that the column is empty.
    if (!has_parallax || star.app_mag == 0 || !gldb_place_star(star)) return false;
    // The absolute magnitude is the magnitude that the star would have at a distance of 10 parsecs.
    star.abs_mag = float(star.app_mag - 5 * log10(star.parallax / 10.0));
    return true;
}

// ---- all stars

// Sol isn't in the catalogues.
static void add_sol(GLT_galaxy_db& sol) {
    sol = gldb_det_empty_star();
    sol.hip = 0;
    ut_copy_text(sol.name, sizeof sol.name, "SOL");
    sol.app_mag = -25;
    sol.abs_mag = 4.8f;
    sol.spectra_count = 1;
    sol.spectra[0] = {'G', 2, 5};  // G2V
    sol.extra_value = sol.radius = sol.luminosity = 1;
}

namespace {
struct Sort_key {
    float x;
    int32_t hip;
    uint32_t from;  // index of the star before sorting
};
}  // namespace

// Moves the stars into the order of the sorted keys, without a second array. Moving a star leaves a gap. The
// star that belongs into this gap is moved next, and so on.
static void move_stars(GLT_galaxy_db* stars, std::vector<Sort_key>& keys) {
    for (uint32_t start = 0; start < keys.size(); ++start) {
        if (keys[start].from == start) continue;
        const GLT_galaxy_db first = stars[start];
        uint32_t to = start;
        for (uint32_t from; (from = keys[to].from) != start; to = from) {
            stars[to] = stars[from];
            keys[to].from = to;  // marks the star as moved
        }
        stars[to] = first;
        keys[to].from = to;
    }
}

// Saved games hold star indexes, so the order must be the same on every machine, even for stars with equal x.
static void sort_stars(GLT_galaxy_db* stars, int count) {
    std::vector<Sort_key> keys(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) keys[size_t(i)] = {stars[i].x, stars[i].hip, uint32_t(i)};
    std::sort(keys.begin(), keys.end(), [](const Sort_key& a, const Sort_key& b) {
        return a.x != b.x ? a.x < b.x : a.hip != b.hip ? a.hip < b.hip : a.from < b.from;
    });
    move_stars(stars, keys);
}

void gldb_complete_stars(GLT_galaxy_db* stars, GLT_order order) {
    gldb_set_default_lum_class(stars);
    gldb_calc_radius_luminosity(stars);
    add_sol(stars[gl_star_count++]);
    if (order == GL_SORTED_BY_X) sort_stars(stars, gl_star_count);
    for (int i = 0; i < gl_star_count; ++i) gl_galactic_index[i] = gl_near_index[i] = i;
}
