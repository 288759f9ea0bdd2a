// galaxy_db_hipp.cpp: reads the Hipparcos main catalogue, and lists of designations and names for its stars.
#include <cstdlib>
#include <cstring>
#include <string>

#include "base/utility.h"
#include "galaxy/galaxy_db_import.h"
#include "galaxy/galaxy_db_local.h"

// ---- records

// Reads `length` characters and a line feed. If the last record of the file is shorter, the rest of `record`
// is filled with zeros.
static bool gldbhp_read_line(FILE* file, char* record, size_t length) {
    size_t read = fread(record, 1, length + 1, file);
    if (read > length || (read > 0 && record[read - 1] == '\n')) --read;
    memset(record + read, 0, length + 1 - read);
    return read > 0;
}

static std::string read_text(const char* record, int offset, size_t width) {
    std::string field(record + offset, width);
    gldb_trim_right(field.data());
    gldb_trim_left(field.data());
    return field.c_str();  // ends at the zero that trimming has written
}

// Returns -1 if the column is empty.
static int32_t read_id(const char* record, int offset) {
    constexpr int WIDTH = 6;
    GLT_column column(record, offset, WIDTH);
    return column.peek() ? int32_t(gldb_read_number(column)) : -1;
}

// ---- the main catalogue

// A star can have a number in each of three Durchmusterung catalogues. The record has a column for each
// catalogue, with texts such as "B-16 1591" (star 1591 in zone -16 of the sky). The first column that isn't
// empty counts. The result is packed as GLT_galaxy_db::dm says.
static uint32_t read_durchmusterung(const char* record) {
    constexpr struct {
        int offset;
        uint32_t catalogue;
    } COLUMNS[] = {{397, 0}, {408, 2}, {419, 1}};  // the catalogues of Bonn (0), Cordoba (2) and the Cape (1)
    for (const auto& [offset, catalogue] : COLUMNS) {
        const std::string text = read_text(record, offset, 10);
        if (text.empty()) continue;
        uint32_t zone = 0, number = 0;
        if (text.size() > 2) sscanf(&text[2], "%u %u", &zone, &number);
        return uint32_t(text[1] == '-') << 31 | catalogue << 29 | (zone & 0xff) << 16 | (number & 0xffff);
    }
    return GL_NO_DM;
}

static FILE* open_catalogue(const char* path) {
    return gldb_open_file("gldbhp_read_galaxy_file", path, "rb");
}

void gldbhp_read_galaxy_file(const char* path, GLT_galaxy_db* stars) {
    // Numbers in the calls below give the first character of a column and its width.
    constexpr int LENGTH = 450, PARALLAX = 79, PARALLAX_WIDTH = 7;
    FILE* file = open_catalogue(path);
    char record[LENGTH + 1];
    int negative = 0;
    gl_star_count = 0;
    for (int line_number = 0; gl_star_count < GL_MAX_STARS - 1 && gldbhp_read_line(file, record, LENGTH);
         ++line_number) {
        GLT_galaxy_db star = gldb_det_empty_star();
        star.star_no = uint32_t(gl_star_count);
        star.hip = read_id(record, 8);
        star.hd = read_id(record, 390);
        star.dm = read_durchmusterung(record);
        gldb_parse_spectra(read_text(record, 435, 12).c_str(), star);

        const std::string parallax = read_text(record, PARALLAX, PARALLAX_WIDTH);
        if (const double value = atof(parallax.c_str()); value < 0) {
            ut_diag("\nNEGATIVE Parallax for %d %d ( %f -> %s)", line_number, star.hip, value,
                    parallax.c_str());
            ++negative;
        }
        // The columns of right ascension, declination, parallax and magnitude.
        const bool usable = gldb_read_measures(
            {{record, 17, 11}, {record, 29, 11}, {record, PARALLAX, PARALLAX_WIDTH}, {record, 274, 7}},
            line_number, star);
        if (star.spectra_count == 0) ut_diag("\nNo Spectra for %d %d", line_number, star.hip);
        if (usable)
            stars[gl_star_count++] = star;
        else
            ut_diag("\n%6.6d %2.2x %f", star.hip, star.spectra[0].letter, double(star.app_mag));
    }
    gldb_close_file(__func__, path, file);
    ut_diag("\nNO STAR %d ( NEG PARALLAX = %d)", gl_star_count, negative);
    gldb_complete_stars(stars, GL_AS_READ);
}

// ---- names

void gldbhp_read_designation_file(const char* path, GLT_galaxy_db* stars) {
    constexpr int LENGTH = 77;  // of a record
    constexpr int HIP_COLUMN = 31, DESIGNATION_COLUMN = 64, DESIGNATION_WIDTH = 13;
    FILE* file = open_catalogue(path);
    for (char record[LENGTH + 1]; gldbhp_read_line(file, record, LENGTH);) {
        const int32_t hip = read_id(record, HIP_COLUMN);
        if (hip == -1) continue;
        if (const int star = gldb_find_hip_id(hip); star != -1)
            gldbhp_parse_designation(read_text(record, DESIGNATION_COLUMN, DESIGNATION_WIDTH).c_str(),
                                     stars[star]);
        else
            ut_diag("\nUnable to find Hipparcos Number %d", hip);
    }
    gldb_close_file(__func__, path, file);
}

void gldbhp_add_common_name(const char* path, GLT_galaxy_db* stars) {
    constexpr int LENGTH = 100;  // of a record
    constexpr int HD_COLUMN = 0, NAMES_COLUMN = 21, NAMES_WIDTH = 55;
    constexpr int NAME_LENGTH = 30;  // the longest name that a star can have in the game
    FILE* file = gldb_open_file(__func__, path, "rb");
    for (char record[LENGTH + 1]; gldbhp_read_line(file, record, LENGTH);) {
        const int32_t hd = read_id(record, HD_COLUMN);
        if (hd == -1) continue;
        const std::string names = read_text(record, NAMES_COLUMN, NAMES_WIDTH);
        const int star = gldb_find_hd_id(hd);
        if (star == -1)
            ut_diag("\nUnable to find HD Number %d", hd);
        else if (stars[star].name[0])
            ut_diag("\nDuplicate name %d %s -> %s", hd, stars[star].name, names.c_str());
        else
            ut_copy_text(stars[star].name, NAME_LENGTH + 1,
                         names.substr(0, names.find_first_of("(;,")).c_str());  // the first of several names
    }
    gldb_close_file(__func__, path, file);
}

void gldbhp_construct_corvane_db(const char* path) {
    FILE* file = gldb_open_file(__func__, path, "w");
    fputs("\nNEED TO RE-ADD ra,dc,parallax and app_mag to GLT_galaxy_db", file);
    fputs("\nTHESE also need to be added as DB is contructed - do search for app_mag", file);
    gldb_close_file(__func__, path, file);
}
