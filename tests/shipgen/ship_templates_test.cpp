// Ship templates: saving ships to files, checking the files, and building ships from them.
#include "shipgen/ship_templates.h"

#include <sys/resource.h>

#include <cmath>
#include <csignal>
#include <cstring>
#include <functional>

#include "base/system.h"
#include "base/utility.h"
#include "ships/hw_ship.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

// Each test has an empty folder for ship files.
struct ship_templates : Shipyard {
    Own_folder folder;
    Error_log errors;
    void SetUp() override { std::filesystem::create_directory("ship_temps"); }
    // Returns the path of a ship's file. ".temp" stands for "template": this isn't a temporary file.
    static std::string path(const std::string& name) { return "ship_temps/sdsh_" + name + ".temp"; }
    // Writes a copy of the current template to a file. `change` can change this copy before it is written.
    // The current template itself stays as it is.
    static void write(const std::string& name, const std::function<void(SDSHT_ship_temp&)>& change = {}) {
        SDSHT_ship_temp file = sdsh_ship_temp;
        if (change) change(file);
        write_text(path(name), {reinterpret_cast<const char*>(&file), sizeof file});
    }
};

// Returns the number of models plus the number of used rows in the Poly Table (the table of models). If this
// sum grows, a model hasn't been deleted.
static int count_models() {
    int count = 0;
    for (int row = 0; row < INT_POLY_TABLE_ROWS; ++row) count += in_poly_table[row].poly_def != nullptr;
    for (int c = 1; c <= INT_CLASSES; ++c)
        for (int i = 0; i < in_poly_classes[c].records; ++i) count += in_poly_defs[c][i].vertex_count != 0;
    return count;
}

// Returns the data by which these tests compare ships, as bytes: the components with the vertices of their
// models, the mounts and sizes.
static std::string describe(const SDSHT_ship& ship) {
    std::string text;
    const auto add = [&text](const auto& value) {
        text.append(reinterpret_cast<const char*>(&value), sizeof value);
    };
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        SDSHT_ship_comp comp = ship.comps[i];
        if (const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh)))
            for (int k = 0; k < model->vertex_count; ++k) add(model->vertices[k]);
        comp.mesh = INT_NO_MODEL;  // leave out the model's row: it differs between equal ships
        add(comp);
    }
    add(ship.mounts);
    add(ship.dock_point);
    add(ship.size);
    add(ship.cargo_capacity);
    return text;
}

// For each type of ship, compares the saved template with the loaded one byte by byte, and also everything
// that can be seen of the ship. `t` is the template that the game saves, and into which it loads.
TEST_F(ship_templates, a_saved_ship_is_the_same_when_it_is_loaded_and_built_again) {
    for (int type = 0; type < SDSH_TYPES; ++type) {
        SDSHT_ship_temp& t = create(type, uint32_t(type));
        ut_copy_text(t.ship.name, sizeof t.ship.name, "Test");
        sdsh_create_ship_from_temp(t);
        ASSERT_EQ(sdsh_save_ship("Test"), 0);
        EXPECT_EQ(std::filesystem::file_size(path("Test")), 41'520u)
            << "players have such files, so their format must stay the same";
        const std::string built = describe(t.ship);
        SDSHT_ship_temp saved = t;

        create(8);  // another ship, which loading must replace
        ASSERT_EQ(sdsh_load_ship("Test"), 0) << type;
        // A loaded template has no models yet: they are built later.
        for (SDSHT_ship_comp& comp : saved.ship.comps) comp.mesh = INT_NO_MODEL;
        EXPECT_EQ(memcmp(&saved, &t, sizeof t), 0) << type;
        sdsh_create_ship_from_temp(t);
        EXPECT_TRUE(describe(t.ship) == built) << type;
        EXPECT_LE(t.ship.comp_count, uint32_t(SDSH_MAX_COMPS));
    }
    EXPECT_EQ(errors.text().find("FUNCTION"), std::string::npos)  // each error begins with this word
        << errors.text();
}

// Returns whether a component keeps its position when a ship is built again from its template. From type 14
// on, fins, rotors and flapping wings can move to the rear end of the hull, with everything that they carry.
static bool keeps_position(int ship_type, uint32_t comp_type) {
    const bool is_wing = comp_type == SDSH_TOP_WING || comp_type == SDSH_BOTTOM_WING;
    const bool is_hull = comp_type >= SDSH_FUSELAGE && comp_type < SDSH_FIN && !is_wing;
    return is_hull || ship_type < 14;
}

// When the game creates a ship, it also makes a template, from which the ship can be built again. The
// original and the copy must have components of the same types and sizes, and most of them at the same
// positions (see keeps_position).
TEST_F(ship_templates, a_ship_built_from_its_template_equals_the_original) {
    for (int type = 0; type < SDSH_TYPES; ++type) {
        SDSHT_ship_temp& t = create(type);
        std::vector<SDSHT_ship_comp> before(t.ship.comps, t.ship.comps + t.ship.comp_count);
        sdsh_create_ship_from_temp(t);
        for (const SDSHT_ship_comp& comp : before) {
            const auto is_like_comp = [&](const SDSHT_ship_comp& other) {
                if (other.type != comp.type || fabs(other.radius - comp.radius) >= 0.1) return false;
                return !keeps_position(type, comp.type) ||
                       mt_vector_length(other.position - comp.position) < 0.01;
            };
            EXPECT_EQ(std::ranges::count_if(before, is_like_comp),
                      std::ranges::count_if(sdsh_comps(t.ship), is_like_comp))
                << "type " << type << ", " << sdsh_find_comp_type_name(comp.type);
        }
    }
}

// Gives one part of the ship a width, height and length of 0, and builds the ship. The main parts (fuselage,
// neck and cockpit) stay in the template, others are removed from it. The ship must have a finite size in any
// case.
TEST_F(ship_templates, parts_without_size_are_removed_unless_they_are_main_parts) {
    using Temp = SDSHT_ship_temp;
    const struct {
        SDT_cyl_comp Temp::*part;  // the part whose size is set to 0
        bool stays;
    } cases[] = {{&Temp::fuselage, true},
                 {&Temp::neck, true},
                 {&Temp::cockpit, true},
                 {&Temp::fuselage2, false},
                 {&Temp::upper_tail, false}};
    for (const auto& c : cases) {
        Temp& t = create(13);
        SDT_cyl_comp& part = t.*c.part = {};  // all sizes are 0 now
        part.type = 51;                       // the type of any profile would do
        part.segments = 6;
        part.distortion = SD_WIDTH;  // the part gets the sizes in this record, which are all 0
        sdsh_create_ship_from_temp(t);
        EXPECT_EQ(part.radius, 0) << &c - cases;
        EXPECT_EQ(part.type != -1, c.stays) << &c - cases;
        EXPECT_TRUE(std::isfinite(t.ship.size)) << &c - cases;
        for (const SDSHT_ship_comp& comp : sdsh_comps(t.ship))
            EXPECT_TRUE(std::isfinite(mt_vector_length(comp.position))) << &c - cases;
    }
}

// Designs a ship, writes it to a file, builds a second ship from the file, and deletes both ships. Does this
// 200 times.
TEST_F(ship_templates, deleted_ships_leave_no_models_behind) {
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
    const int models = count_models();
    for (int i = 0; i < 200; ++i) {
        SDSHT_ship_temp& designed = create(i % SDSH_TYPES, uint32_t(i));
        // Some ships get no engines. The game builds the models of engines for them all the same, and must
        // delete these models, too.
        if (i % 20 == 0)
            for (SDSHENT_engine_cluster& cluster : designed.clusters) cluster.layout = -1;
        write("Test");
        static SDSHT_ship from_file;
        ASSERT_EQ(sdsh_create_ship_from_file("Test", from_file), 0);
        EXPECT_EQ(from_file.type, designed.type);
        const std::string before = describe(from_file);
        create(0);  // replaces the designed ship
        EXPECT_TRUE(describe(from_file) == before) << "the new ship has taken its models";
        sdsh_free_ship_poly_defs(from_file);
        sdsh_free_ship_poly_defs(designed.ship);
        ASSERT_EQ(count_models(), models) << i;
    }
}

// Each case gives one field of a good file a value that is too small, too large or no number. The record into
// which the ship would be loaded (`ship`) must stay as it is.
TEST_F(ship_templates, bad_ship_files_are_refused) {
    create(8);
    const struct {
        const char* what;  // the field that gets a wrong value
        std::function<void(SDSHT_ship_temp&)> change;
    } cases[] = {
        {"type", [](auto& t) { t.type = 45; }},
        {"style", [](auto& t) { t.style = 3; }},
        {"segments around", [](auto& t) { t.segments = 0; }},
        {"segments of the hull", [](auto& t) { t.fuselage.segments = 21; }},
        {"profile", [](auto& t) { t.neck.type = 99; }},
        {"number", [](auto& t) { t.cockpit.width[2] = NAN; }},
        {"size", [](auto& t) { t.fuselage.length = 1e30f; }},
        {"length of an absent part", [](auto& t) { t.fuselage2.length = INFINITY; }},
        {"angle", [](auto& t) { t.fuselage.z_angle = 360'001; }},
        {"wing", [](auto& t) { t.top_wings[0].wing_type = 8; }},
        {"fin of the hull", [](auto& t) { t.fuselage.fins[1] = {2, 0, 0, 8, 1, 1, 0, 0, 0, 0, 0, 0, {}}; }},
        {"leg", [](auto& t) { t.front_right_leg.lower.segments = 1'000'000; }},
        {"canopy", [](auto& t) { t.canopy.layout = -1; }},
        {"engines", [](auto& t) { t.engine.width = NAN; }},
        {"components", [](auto& t) { t.ship.comp_count = 101; }},
        {"name", [](auto& t) { memset(t.ship.name, 'x', sizeof t.ship.name); }},
        {"rotors", [](auto& t) { t.ship.rotor_angle = INT32_MAX; }},
        {"speed", [](auto& t) { t.ship.max_speed = -1; }},
        {"acceleration", [](auto& t) { t.ship.max_acceleration = -1; }},
        {"deceleration", [](auto& t) { t.ship.max_deceleration = -1; }},
    };
    for (const auto& c : cases) {
        create(8);
        write("Bad", c.change);
        static SDSHT_ship ship;
        constexpr int UNTOUCHED = 77;
        ship.type = UNTOUCHED;
        EXPECT_EQ(sdsh_create_ship_from_file("Bad", ship), 1) << c.what;
        EXPECT_EQ(ship.type, UNTOUCHED) << c.what;
        EXPECT_EQ(sdsh_det_ship_file_char(path("Bad").c_str()).format, -1) << c.what;
    }
    EXPECT_NE(errors.text().find("ship_temps/sdsh_Bad.temp"), std::string::npos);

    // Wrong values in parts that the ship doesn't have do no harm.
    write("Good", [](auto& t) {
        t.bridge.width[0] = t.bridge.length = NAN;
        t.rotors[0].span = INFINITY;
        t.ship.rear_legs.angle = t.ship.rear_legs.angle_limit = INT32_MAX;
    });
    EXPECT_EQ(sdsh_load_ship("Good"), 0) << errors.text();
    sdsh_create_ship_from_temp(sdsh_ship_temp);
    EXPECT_EQ(sdsh_ship_temp.ship.rear_legs.angle_limit, 0);
}

// Damages 500 ship files: replaces three random words (of four bytes) in each. Either the game refuses the
// file, or it builds a ship of finite size.
TEST_F(ship_templates, ships_from_damaged_files_do_no_harm) {
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
    const int models = count_models();
    // Values that often cause trouble: whole numbers, and the bytes of floating-point numbers.
    constexpr uint32_t INFINITE = 0x7f800000, PLUS_100_000 = 0x47c35000, MINUS_100_000 = 0xc7c35000;
    constexpr uint32_t WORDS[] = {
        0,   1,          2,          7,          20,       50,           60,
        100, 0x7fffffff, 0x80000000, 0xffffffff, INFINITE, PLUS_100_000, MINUS_100_000};
    int built = 0;
    for (int i = 0; i < 500; ++i) {
        create(i % SDSH_TYPES, uint32_t(i));
        SDSHT_ship_temp file = sdsh_ship_temp;
        mt_reseed(uint32_t(i));
        auto* bytes = reinterpret_cast<char*>(&file);
        // A file begins with the finished ship. Damage only what follows, from hull_texture on: the
        // parameters of its parts. FIRST and COUNT are in words.
        constexpr int FIRST = offsetof(SDSHT_ship_temp, hull_texture) / 4,
                      COUNT = int(sizeof file) / 4 - FIRST;
        for (int k = 0; k < 3; ++k)
            memcpy(bytes + 4 * (FIRST + mt_random() % COUNT), &WORDS[mt_random() % std::size(WORDS)], 4);
        write_text(path("Damaged"), {bytes, sizeof file});
        static SDSHT_ship ship;
        if (sdsh_create_ship_from_file("Damaged", ship) == 0) {
            ++built;
            EXPECT_TRUE(std::isfinite(ship.size)) << i;
            EXPECT_LE(ship.comp_count, uint32_t(SDSH_MAX_COMPS));
            sdsh_free_ship_poly_defs(ship);
        }
        sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
        ASSERT_EQ(count_models(), models) << i;
    }
    EXPECT_GT(built, 100) << "many files can still be used";
    EXPECT_LT(built, 500) << "some files are refused";
}

TEST_F(ship_templates, loading_a_missing_file_changes_nothing) {
    create(8);  // any ship
    const std::string before = describe(sdsh_ship_temp.ship);
    EXPECT_EQ(sdsh_load_ship("None"), 1);
    EXPECT_TRUE(describe(sdsh_ship_temp.ship) == before);
}

// The new ship has the type that is chosen in the ship designer (sdshwn_ship_type).
TEST_F(ship_templates, loading_a_file_without_its_last_byte_gives_a_new_ship) {
    constexpr int TYPE_IN_FILE = 8, CHOSEN_TYPE = 3;
    create(TYPE_IN_FILE);
    write("Whole");
    write_text(path("Short"), read_text(path("Whole")).substr(0, sizeof(SDSHT_ship_temp) - 1));
    sdshwn_ship_type = CHOSEN_TYPE;
    EXPECT_EQ(sdsh_load_ship("Short"), 1);
    EXPECT_EQ(sdsh_ship_temp.type, CHOSEN_TYPE);
    EXPECT_GT(sdsh_ship_temp.ship.comp_count, 30u);
}

TEST_F(ship_templates, names_that_lead_out_of_the_folder_are_refused) {
    create(8);  // any ship
    write_text("sdsh_outside.temp", "");
    for (const char* name : {"", "../sdsh_outside", "a/b", "a\\b", ".hidden", "/etc/passwd",
                             "a name that is longer than thirty characters"}) {
        EXPECT_EQ(sdsh_save_ship(name), 1) << name;
        EXPECT_EQ(sdsh_load_ship(name), 1) << name;
    }
    EXPECT_TRUE(std::filesystem::is_empty("ship_temps"));
    EXPECT_EQ(sdsh_save_ship("St. Elmo 2"), 0);
}

// Saving writes the ship to a new file, which then replaces the old file "sdsh_Test.temp". Lets this fail
// twice: first a folder with the name of the new file is in the way, then the disk seems to be full.
TEST_F(ship_templates, a_failed_save_is_reported_and_keeps_the_old_file) {
    create(8);  // the ship's type doesn't matter
    ASSERT_EQ(sdsh_save_ship("Test"), 0);
    const std::string old = read_text(path("Test"));
    std::filesystem::create_directory(sy_temporary_path(path("Test")));
    create(3);  // another ship; saving it must fail
    EXPECT_EQ(sdsh_save_ship("Test"), 1);
    EXPECT_TRUE(read_text(path("Test")) == old);
    EXPECT_NE(errors.text().find("Unable to open File ship_temps/sdsh_Test.temp"), std::string::npos);

    // Let no file grow beyond 20,000 bytes: writing more then fails, as on a full disk. The operating system
    // also sends a signal, which would end the program, so ignore this signal.
    std::filesystem::remove(sy_temporary_path(path("Test")));
    signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small = {20'000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const int result = sdsh_save_ship("Test");
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(result, 1);
    EXPECT_TRUE(read_text(path("Test")) == old);
    EXPECT_FALSE(std::filesystem::exists(sy_temporary_path(path("Test"))));
    EXPECT_NE(errors.text().find("Error saving File ship_temps/sdsh_Test.temp"), std::string::npos);
}

// The game keeps its ship designs in several lists: human fighters, alien freighters and so on. The `format`
// of a ship says to which list it belongs. Style 0 is human, 1 and 2 are alien.
TEST_F(ship_templates, type_and_style_of_a_ship_decide_its_format) {
    const struct {
        std::vector<int> types;
        int32_t human, alien;  // expected formats of human and alien ships of these types; -1: none
    } cases[] = {
        {{0, 1, 8, 9, 10, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 28, 29},
         HWSH_HUMAN_FIGHTER,
         HWSH_ALIEN_FIGHTER},
        {{3, 5, 11, 12, 13, 25, 26, 27, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41},
         HWSH_HUMAN_FREIGHTER,
         HWSH_ALIEN_FREIGHTER},
        {{4, 42, 43, 44}, HWSH_HUMAN_WARSHIP, HWSH_ALIEN_WARSHIP},
        {{2, 7, 30, 31}, HWSH_LARGE_FREIGHTER, HWSH_LARGE_FREIGHTER},
        {{6}, -1, -1},  // the trains of cities aren't in any list of ship designs
    };
    create(8);  // the ship's type doesn't matter: the loop saves it with each type and style
    for (const auto& c : cases)
        for (int type : c.types)
            for (int style : {0, 1, 2}) {
                write("Kind", [&](SDSHT_ship_temp& t) { t.type = type, t.style = style; });
                const SDSHT_ship_file file = sdsh_det_ship_file_char(path("Kind").c_str());
                EXPECT_EQ(file.format, style ? c.alien : c.human) << type;
                EXPECT_EQ(file.style, style);
                EXPECT_STREQ(file.name, "Kind");
            }
}

// A player can rename the file of a ship. When the game loads the ship, it must give the ship the file's new
// name, and not the old name that is stored in the file: saved games look for the file by the ship's name.
TEST_F(ship_templates, a_ship_has_the_name_of_its_file) {
    create(8);
    write("Old");
    std::filesystem::rename(path("Old"), path("New"));
    ASSERT_EQ(sdsh_load_ship("New"), 0);
    EXPECT_STREQ(sdsh_ship_temp.ship.name, "New");
}

// Despite its name, sdsh_convert_ship_temp only loads a ship file and writes it back.
TEST_F(ship_templates, converting_a_file_keeps_the_ship_and_leaves_bad_files_alone) {
    create(8, 8);  // any ship: type 8, seed 8
    write("good");
    write("bad", [](SDSHT_ship_temp& t) { t.type = SDSH_TYPES; });  // there is no such type
    static SDSHT_ship before, after;
    ASSERT_EQ(sdsh_create_ship_from_file("good", before), 0);
    EXPECT_EQ(sdsh_convert_ship_temp("good"), 0);
    ASSERT_EQ(sdsh_create_ship_from_file("good", after), 0);
    EXPECT_TRUE(describe(after) == describe(before));

    const std::string bad = read_text(path("bad"));
    EXPECT_EQ(sdsh_convert_ship_temp("bad"), 1);
    EXPECT_TRUE(read_text(path("bad")) == bad);
}
