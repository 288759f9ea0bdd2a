// galaxy_db_bk.cpp: reads a combined catalogue of stars, one a line in 14 fields.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "base/utility.h"
#include "galaxy/galaxy_db_import.h"
#include "galaxy/galaxy_db_local.h"

constexpr int LINE = 1'024;

// Returns where the next field begins; after the last one, all are empty.
static const char* gldb_copy_to_comma(const char* text, char field[LINE]) {
    const size_t length = strcspn(text, ",");
    ut_copy_text(field, length + 1, text);
    return text + length + (text[length] == ',');
}

static GLT_galaxy_db read_star(const char* line) {
    char field[LINE];
    const auto next = [&] {
        line = gldb_copy_to_comma(line, field);
        gldb_trim_left(field);
        gldb_trim_right(field);
        return field;
    };
    GLT_galaxy_db star = gldb_det_empty_star();
    next();  // the file's own count of its lines
    for (int32_t* id : {&star.hip, &star.hd, &star.extra_id})
        if (*next()) *id = int32_t(std::clamp<long>(strtol(field, nullptr, 10), -1, INT32_MAX));
    ut_copy_text(star.gliese, sizeof star.gliese, next());
    gldb_parse_designation(next(), star);
    constexpr int NAME_LENGTH = 30;
    ut_copy_text(star.name, NAME_LENGTH + 1, next());
    for (float* value : {&star.ra, &star.dc, &star.parallax, &star.app_mag, &star.abs_mag})
        *value = strtof(next(), nullptr);
    star.parallax = fabsf(star.parallax);  // a distance from a negative parallax would mirror the star
    gldb_parse_spectra(next(), star);
    star.extra_value = strtof(next(), nullptr);
    return star;
}

void gldbbk_read_galaxy_file(const char* path, GLT_galaxy_db* stars) {
    FILE* file = gldb_open_file(__func__, path, "rb");
    char line[LINE];
    gldb_read_line(file, line, sizeof line);  // the heading
    int lines = 0;
    gl_star_count = 0;
    // The last line may lack its line feed.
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
