// galaxy_db_bk.cpp: reads a combined catalogue of stars, which has one star in each line, in 14 fields.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "base/utility.h"
#include "galaxy/galaxy_db_import.h"
#include "galaxy/galaxy_db_local.h"

constexpr int LINE_SIZE = 1'024;

// Returns the text behind the comma. At the end of the line `field` becomes empty.
static const char* gldb_copy_to_comma(const char* text, char field[LINE_SIZE]) {
    const size_t length = strcspn(text, ",");
    ut_copy_text(field, length + 1, text);
    return text + length + (text[length] == ',');
}

// Leaves out the star's position, which gldb_place_star computes.
static GLT_galaxy_db read_star(const char* line) {
    char field[LINE_SIZE];
    const auto read_field = [&] {
        line = gldb_copy_to_comma(line, field);
        gldb_trim_left(field);
        gldb_trim_right(field);
        return field;
    };
    GLT_galaxy_db star = gldb_det_empty_star();
    read_field();  // skip the line number
    // An empty field leaves the -1 that stands for "no number".
    for (int32_t* id : {&star.hip, &star.hd, &star.extra_id})
        if (*read_field()) *id = int32_t(std::clamp<long>(strtol(field, nullptr, 10), -1, INT32_MAX));
    ut_copy_text(star.gliese, sizeof star.gliese, read_field());
    gldb_parse_designation(read_field(), star);
    constexpr int NAME_LENGTH = 30;
    ut_copy_text(star.name, NAME_LENGTH + 1, read_field());
    for (float* value : {&star.ra, &star.dc, &star.parallax, &star.app_mag, &star.abs_mag})
        *value = strtof(read_field(), nullptr);
    // `parallax` is the distance. A few distances in this catalogue have a wrong minus sign.
    star.parallax = fabsf(star.parallax);
    gldb_parse_spectra(read_field(), star);
    star.extra_value = strtof(read_field(), nullptr);
    return star;
}

void gldbbk_read_galaxy_file(const char* path, GLT_galaxy_db* stars) {
    FILE* file = gldb_open_file(__func__, path, "rb");
    char line[LINE_SIZE];
    gldb_read_line(file, line, sizeof line);  // skip the heading
    int lines = 0;
    gl_star_count = 0;
    // The last record of `stars` is for Sol, which gldb_complete_stars adds. If the last line lacks its line
    // feed, gldb_read_line returns false although it has read the line: so look at `line[0]`, too.
    for (; gl_star_count < GL_MAX_STARS - 1 && (gldb_read_line(file, line, sizeof line) || line[0]);
         ++lines) {
        GLT_galaxy_db star = read_star(line);
        star.star_no = uint32_t(gl_star_count);
        if (gldb_place_star(star)) stars[gl_star_count++] = star;
    }
    gldb_close_file(__func__, path, file);
    constexpr int SIZE = sizeof(GLT_galaxy_db);
    ut_diag("\n GALACTIC FILE \nNumber Lines = %d %d", lines, gl_star_count);
    ut_diag("\n Size : %d x %d = %d", SIZE, gl_star_count, SIZE * gl_star_count);
    gldb_complete_stars(stars, GL_SORTED_BY_X);
}
