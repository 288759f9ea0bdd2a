// The importers of published star catalogues, fed with small catalogue files that these tests write.
#include <gmock/gmock.h>

#include <cmath>
#include <map>
#include <optional>
#include <span>

#include "base/maths.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_db_import.h"
#include "galaxy/galaxy_db_local.h"
#include "galaxy/star_names.h"
#include "scenes/galaxy.h"
#include "support/files.h"
#include "support/own_folder.h"

using testing::HasSubstr;
using Fields = std::map<size_t, std::string>;  // text of each field, by its offset in the line

// Offsets of fields in a line of the main catalogue.
enum {
    HIP = 8,
    RIGHT_ASCENSION = 17,
    DECLINATION = 29,
    PARALLAX = 79,
    MAGNITUDE = 274,
    HD = 390,
    BD = 397,
    CD = 408,
    CPD = 419,
    SPECTRUM = 435
};

// Returns one catalogue line of this length: blanks, with the given fields at their offsets.
static std::string record(size_t length, const Fields& fields) {
    std::string text(length, ' ');
    for (const auto& [offset, field] : fields) text.replace(offset, field.size(), field);
    return text + "\n";
}

// Returns the line of Sirius in the main catalogue. The given fields replace those of Sirius.
static std::string sirius(Fields fields = {}) {
    fields.merge(Fields{{HIP, " 32349"},
                        {RIGHT_ASCENSION, "06 45 09.25"},
                        {DECLINATION, "-16 42 47.3"},
                        {PARALLAX, " 379.21"},
                        {MAGNITUDE, "-1.44"},
                        {HD, " 48915"},
                        {BD, "B-16 1591"},
                        {SPECTRUM, "A1V"}});
    constexpr size_t LINE_LENGTH = 450;
    return record(LINE_LENGTH, fields);
}

// Like snprintf, but returns the text.
template <typename... Values>
static std::string print(const char* format, Values... values) {
    char text[200];
    snprintf(text, sizeof text, format, values...);
    return text;
}

// Returns the name that the game shows for the star.
static std::string name_of(const GLT_galaxy_db& star) {
    char name[GL_STAR_NAME_SIZE];
    gldb_det_star_name(star, name);
    return name;
}

struct catalogue : testing::Test {
    std::optional<Own_folder> folder;
    void SetUp() override {
        scene_start_galaxy();
        folder.emplace();
        ut_open_logs();
    }
    void TearDown() override {
        ut_close_logs();
        gl_star_count = 0;  // makes the next test load the game's own stars again
    }
    // Writes the text to a file and imports it with this reader into the star database.
    static void read(void (*reader)(const char*, GLT_galaxy_db*), const std::string& text) {
        write_text("stars.txt", text);
        reader("stars.txt", gl_galaxy_db);
    }
    // Closes the logs and returns the text of the diagnostic log. While the game imports a catalogue, it
    // reports there which stars lack a value or can't be used.
    static std::string read_diagnostics() {
        ut_close_logs();
        return read_text("diag_fl.txt");
    }
};

// The main catalogue has the measurements of the stars. A second file adds their designations ("alf CMa"), a
// third one their common names ("Sirius"). Lines for a star that the main catalogue lacks are ignored, and
// reported in the diagnostic log.
TEST_F(catalogue, three_catalogues_give_sirius_its_position_designation_and_name) {
    read(gldbhp_read_galaxy_file, sirius());
    ASSERT_EQ(gl_star_count, 2);
    const GLT_galaxy_db& star = gl_galaxy_db[0];
    EXPECT_EQ(print("%.4f %.4f %.4f %.4f %.4f", star.parallax, star.abs_mag, star.x, star.y, star.z),
              "2.6371 1.4544 -0.4944 2.4768 -0.7584");
    EXPECT_NEAR(star.luminosity, 21.8, 0.1);
    EXPECT_EQ(name_of(star), "BD-16 1591") << "its catalogue number, as long as it has no better name";
    EXPECT_EQ(name_of(gl_galaxy_db[1]), "SOL") << "the game adds Sol to every catalogue";

    gldb_create_hipparcos_table();
    // In the file of designations, a line has 77 characters. The star's Hipparcos number begins at character
    // 31, its designation at 64. The first line has no number, and star 77 isn't in the main catalogue.
    read(gldbhp_read_designation_file, record(77, {{64, "bet Ori"}}) + record(77, {{31, "77"}}) +
                                           record(77, {{31, "32349"}, {64, "alf CMa"}}));
    EXPECT_EQ(name_of(star), "Alpha Canis Majoris ");
    // In the file of common names, a line has 100 characters. The star's Henry Draper (HD) number begins at
    // character 0, its names stand between characters 21 and 75. The first line has no number, and star 78
    // isn't in the main catalogue. The last line has a second name for Sirius, "Dog": the first must stay.
    read(gldbhp_add_common_name, record(100, {{21, "Nobody"}}) + record(100, {{0, "78"}}) +
                                     record(100, {{0, "48915"}, {22, "Sirius; Canicula"}}) +
                                     "48915                Dog");
    EXPECT_EQ(name_of(star), "Sirius");
    EXPECT_THAT(read_diagnostics(),
                testing::EndsWith("\nUnable to find Hipparcos Number 77\nUnable to find HD "
                                  "Number 78\nDuplicate name 48915 Sirius -> Dog"));
}

// Reads eight lines without a value that the game needs, and three lines that are unusual, but can be used.
TEST_F(catalogue, unusable_stars_are_skipped_and_odd_ones_are_read) {
    std::string text;
    // Lines 0 to 7 of the catalogue. Each is the line of Sirius with one wrong field, so the game can't use
    // it.
    for (const Fields& useless : {
             Fields{{HIP, ""}},           // no Hipparcos number
             Fields{{HIP, "0"}},          // the number of Sol, which isn't in the catalogue
             Fields{{HIP, "130000"}},     // greater than all Hipparcos numbers
             Fields{{PARALLAX, ""}},      // the distance isn't known
             Fields{{PARALLAX, "0.00"}},  // infinitely far away
             Fields{{PARALLAX, "0.10"}},  // 10,000 parsecs away, which is too far
             Fields{{MAGNITUDE, ""}},     // the brightness isn't known
             Fields{{SPECTRUM, "DA2"}},   // a white dwarf: the game doesn't know this type
         })
        text += sirius(useless);
    // Lines 8 to 10: a negative parallax, a star with a number of the Cape Photographic Durchmusterung
    // (CPD), and a line that ends within the spectrum.
    text += sirius(
        {{PARALLAX, "-100.00"}, {DECLINATION, "-00 30 00.0"}, {BD, ""}, {CD, "C+24 12345"}, {CPD, "P-01 2"}});
    text += sirius({{BD, ""}, {CPD, "P-01 2"}}) + sirius({{BD, ""}, {HD, ""}}).substr(0, SPECTRUM + 2);
    read(gldbhp_read_galaxy_file, text);
    ASSERT_EQ(gl_star_count, 4) << "three stars and Sol";
    // The catalogue has -100 as this star's parallax. The game ignores the minus sign, and stores the
    // distance in the field `parallax`: 1,000 / 100 parsecs.
    EXPECT_EQ(gl_galaxy_db[0].parallax, 10);
    EXPECT_EQ(gl_galaxy_db[0].dc, -0.5);
    EXPECT_EQ(name_of(gl_galaxy_db[0]), "CD+24 12345");
    EXPECT_EQ(name_of(gl_galaxy_db[1]), "CPD-01 0002");
    EXPECT_EQ(name_of(gl_galaxy_db[2]), "Hi32349");
    // The line ends before the "V" of "A1V", so the luminosity class isn't known. The game chooses class 4
    // (IV), and stores it in the low four bits.
    EXPECT_EQ(gl_galaxy_db[2].spectra[0].luminosity, 0xf4);
    // The log must report what is wrong in the lines 7 and 8 of the catalogue, and the number of stars that
    // the game can use: 3.
    EXPECT_THAT(
        read_diagnostics(),
        testing::EndsWith("\nNo Spectra for 7 32349\n032349 ff -1.440000\nNEGATIVE Parallax for 8 32349 ( "
                          "-100.000000 -> -100.00)\nNO STAR 3 ( NEG PARALLAX = 1)"));
}

// The position of a star in the sky consists of its right ascension and its declination.
TEST_F(catalogue, a_missing_file_or_position_ends_the_program) {
    const auto failed = testing::ExitedWithCode(1);
    for (const auto reader : {gldbhp_read_galaxy_file, gldbhp_read_designation_file, gldbhp_add_common_name,
                              gldbbk_read_galaxy_file})
        EXPECT_EXIT(reader("none.txt", gl_galaxy_db), failed, "Unable to open File none.txt");
    // This function writes a file, and can't do so in a missing folder.
    EXPECT_EXIT(gldbhp_construct_corvane_db("no/folder"), failed, "Unable to open File no/folder");
    // First a catalogue whose only line has no right ascension, then one whose second line ends before the
    // declination.
    EXPECT_EXIT(read(gldbhp_read_galaxy_file, sirius({{RIGHT_ASCENSION, ""}})), failed,
                "No Right Ascension for entry 0");
    EXPECT_EXIT(read(gldbhp_read_galaxy_file, sirius() + sirius().substr(0, DECLINATION)), failed,
                "No Declination for entry 1");
}

// The game can use two of these four stars: HIP 7 and HIP 9. HIP 8 has no spectrum, and 130000 is no valid
// HIP number. The game adds Sol, and sorts the stars by their x position.
TEST_F(catalogue, the_combined_catalogue_is_sorted_and_may_have_short_and_long_lines) {
    read(gldbbk_read_galaxy_file,
         "line,HIP,HD,third number,Gliese name,designation,common name,right ascension,declination,"
         "distance,apparent magnitude,absolute magnitude,spectrum,unused value\n"
         "1, 7 ,8,9, Gl 244  A ,9Alp CMa, Dog Star ,0,0,2.5,-1.5,1.5,A1V,0.25\n"
         "2,8,,,,,Dropped," +
             std::string(5'000, '1') +
             "\n"
             "3,130000,,,,,,0,0,1,1,1,G2V\n\n"
             "4,9,,,Gl 1,,,12,0,-3,,,M");
    ASSERT_EQ(gl_star_count, 3) << "stars 9 and 7, and Sol";
    const GLT_galaxy_db &bare = gl_galaxy_db[0], &full = gl_galaxy_db[2];
    EXPECT_EQ(name_of(bare), "Gl 1");
    // The catalogue has a distance of -3 parsecs for this star. The game ignores the minus sign: x is
    // negative because the star stands at 12 hours of right ascension, opposite to the x axis.
    EXPECT_FLOAT_EQ(bare.x, -3);
    EXPECT_EQ(print("%d %d %d|%s|%s|%d %.2f %.2f %.2f", full.hip, full.hd, full.extra_id, full.gliese,
                    full.name, full.flamsteed, full.app_mag, full.abs_mag, full.extra_value),
              "7 8 9|Gl 244  A|Dog Star|9 -1.50 1.50 0.25");
    // Two of the 5 lines after the heading hold a star that the game can use. Each star takes 136 bytes.
    EXPECT_THAT(read_diagnostics(), HasSubstr("Number Lines = 5 2\n Size : 136 x 2 = 272"));
}

// A star can have several spectral types: "F8/G0V" has two. Each type becomes three bytes: letter, subclass
// and luminosity class (ff if the text has none). The last two bytes have their digits in reverse order: 59
// is 9.5, and 62 is 2 without a decimal.
TEST_F(catalogue, spectral_types_are_split_into_class_subclass_and_luminosity) {
    const std::pair<const char*, const char*> cases[] = {
        {"G2V", "476205 "},       // 47: G, 62: 2 without a decimal, 05: V
        {"B9.5IV-V", "425954 "},  // 42: B, 59: 9.5, 54: IV to V
        {"G8III/IV", "476843 "},
        {"K1:III", "4b6103 "},
        {"F8/G0V", "4668ff 476005 "},
        {"M", "4dffff "},
        {"kA2", "6bffff "},     // 6b: k as a hexadecimal code; after a lower-case letter nothing is read
        {"DA2", ""},            // a white dwarf: the game doesn't know this type
        {"A0 Ib-", "416001 "},  // last byte: 00 is Ia, 01 is Ib, 02 is II
        {"B9.", "4269ff "},
        {"O/B/A/F/G", "4fffff 42ffff 41ffff 46ffff "},
    };
    for (const auto& [text, expected] : cases) {
        GLT_galaxy_db star = gldb_det_empty_star();
        gldb_parse_spectra(text, star);
        std::string bytes;
        for (const GLT_spectra& s : std::span(star.spectra, star.spectra_count))
            bytes += print("%02x%02x%02x ", s.letter, s.subclass, s.luminosity);
        EXPECT_EQ(bytes, expected) << text;
    }
}

// Each catalogue has its own way to write a star's designation. If the game can't read a designation, it
// shows the star's Hipparcos number. In this test the number is -1, so the game shows "Hi-1".
TEST_F(catalogue, designations_of_both_catalogues_are_understood) {
    const struct {
        bool combined;  // `text` is from the combined catalogue, not from the main one
        const char *text, *name;
    } cases[] = {
        {false, "pi.05 Ori", "Pi 5 Orionis "},
        {false, "61 Cyg", "61 Cygni "},
        {false, "Cyg", "Hi-1"},  // only a constellation
        {false, "tau Tau", "Tau Tauri "},
        {false, "alf TrA", "Alpha Trianguli Australis "},
        {true, "9Alp CMa", "Alpha Canis Majoris "},
        {true, "119 Tau", "119 Tauri "},
        {true, "18 Del", "18 Delphini "},
        {true, "Bet Tri", "Beta Trianguli "},
        {true, "Del2Del", "Delta 2 Delphini "},
        {true, "Alp Leo", "Alpha Leonis "},
        {true, "99999 Ori", "Hi-1"},  // too large for GLT_galaxy_db::flamsteed, which has 16 bits
        {true, "", "Hi-1"},
    };
    GLT_galaxy_db star = gldb_det_empty_star();
    for (const auto& c : cases) {
        (c.combined ? gldb_parse_designation : gldbhp_parse_designation)(c.text, star);
        EXPECT_EQ(name_of(star), c.name) << c.text;
    }
}

// gldb_trim_left and gldb_trim_right remove blanks. Their second argument says how many characters they may
// look at.
TEST_F(catalogue, trimming_looks_only_at_the_first_characters) {
    char text[] = "   ab   ";
    gldb_trim_left(text, 2);
    EXPECT_STREQ(text, " ab   ");
    gldb_trim_right(text, 3);
    EXPECT_STREQ(text, " ab   ");
    gldb_trim_right(text, 100);
    EXPECT_STREQ(text, " ab");
}

// Writes every hundredth star of the game into two files: one has the format of the main catalogue, the other
// that of the combined catalogue. Then imports each file, and compares position, brightness and spectral
// class with those of the game's own stars.
TEST_F(catalogue, stars_written_in_both_catalogue_formats_are_read_back) {
    // Writes hours or degrees as "HH MM SS.S". All is computed in tenths of a second.
    const auto sexagesimal = [](double value) {
        const long tenths = lround(fabs(value) * 36'000);
        return print("%02ld %02ld %04.1f", tenths / 36'000, tenths / 600 % 60, double(tenths % 600) / 10);
    };
    std::vector<GLT_galaxy_db> stars;
    std::string main, combined = "heading\n";
    for (int i = 0; i < gl_star_count; i += 100) {
        const GLT_galaxy_db& s = gl_galaxy_db[i];
        if (s.hip == 0) continue;
        stars.push_back(s);
        char spectrum[8];
        gldb_det_star_spectra(s, spectrum);
        main += sirius({{HIP, print("%6d", s.hip)},
                        {RIGHT_ASCENSION, sexagesimal(s.ra)},
                        {DECLINATION, (s.dc < 0 ? "-" : "+") + sexagesimal(s.dc)},
                        {PARALLAX, print("%7.2f", 1000 / s.parallax)},
                        {MAGNITUDE, print("%7.4f", s.app_mag)},
                        {SPECTRUM, spectrum}});
        combined += print("%d,%d,,,,,,%f,%f,%f,%f,%f,%s,0\n", i, s.hip, s.ra, s.dc, s.parallax, s.app_mag,
                          s.abs_mag, spectrum);
    }
    for (const bool is_main : {true, false}) {
        read(is_main ? gldbhp_read_galaxy_file : gldbbk_read_galaxy_file, is_main ? main : combined);
        ASSERT_EQ(size_t(gl_star_count), stars.size() + 1);
        gldb_create_hipparcos_table();
        for (const GLT_galaxy_db& s : stars) {
            ASSERT_NE(gl_hip_index[s.hip], -1);
            const GLT_galaxy_db& back = gl_galaxy_db[gl_hip_index[s.hip]];
            ASSERT_EQ(back.spectra[0].letter, s.spectra[0].letter);
            ASSERT_LT(mt_det_distance({back.x, back.y, back.z}, {s.x, s.y, s.z}), 1e-5 * s.parallax) << s.hip;
            ASSERT_NEAR(back.abs_mag, s.abs_mag, 1e-3);
        }
    }
}
