#include "shipgen/ship_templates.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <initializer_list>
#include <span>
#include <string>

#include "base/system.h"
#include "base/utility.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"
#include "ships/hw_ship.h"

constexpr const char *FOLDER = "ship_temps", *BEGINS = "sdsh_", *ENDS = ".temp";

static std::string find_path(const char* name) {
    return std::string(FOLDER) + "/" + BEGINS + name + ENDS;
}

static bool is_name(const char* name) {
    if (sy_is_plain_name(name) && strlen(name) < sizeof SDSHT_ship::name) return true;
    UT_ERROR("Refused Ship name \"%s\"", name);
    return false;
}

// ---- checking a template
// These functions return whether a part of a template can be built. Parts that the ship doesn't have aren't
// checked, because their values can be anything.

static bool are_sizes(std::initializer_list<float> sizes) {
    constexpr float LARGEST = 100'000;  // far beyond any ship, but small enough that sums don't overflow
    for (float size : sizes)
        if (!(fabs(size) <= LARGEST)) return false;  // written so that "not a number" also fails
    return true;
}

static bool are_angles(std::initializer_list<int32_t> angles) {
    for (int32_t angle : angles)
        if (angle < 0 || angle > MT_TURN) return false;
    return true;
}

static bool are_segments(int32_t segments) {
    return segments >= 3 && segments <= 20;
}

// Fins on a part of the hull, or smaller wings on a wing.
static bool are_fins(const SDT_wing_mount& m) {
    return m.count == 0 || (m.wing_type >= 0 && m.wing_type < SD_WING_TYPES && are_angles({m.angle}) &&
                            are_sizes({m.span, m.chord, m.middle_raise, m.tip_raise, m.x, m.y, m.z}));
}

static bool is_solid(const SDT_cyl_comp& c) {
    if (c.type == -1) return true;
    for (const float* sizes : {c.width, c.height, c.depth})
        if (!are_sizes({sizes[0], sizes[1], sizes[2]})) return false;
    return sd_find_profile(c.type) && are_segments(c.segments) && c.distortion >= -1 &&
           c.distortion <= SD_TAPER_WIDTH_LENGTH &&
           are_sizes({c.length, c.top_length, c.bottom_length, c.x_skew, c.y_skew, c.move_x, c.move_y,
                      c.move_z, c.bend_x_radius, c.bend_y_radius}) &&
           are_angles({c.bend_x_angle, c.bend_y_angle, c.x_angle, c.y_angle, c.z_angle}) &&
           are_fins(c.fins[0]) && are_fins(c.fins[1]);
}

static bool is_wing(const SDT_wing_comp& w) {
    return w.wing_type == -1 || (w.wing_type >= 0 && w.wing_type < SD_WING_TYPES && are_angles({w.angle}) &&
                                 are_sizes({w.span, w.chord, w.middle_raise, w.tip_raise, w.mount_z}) &&
                                 are_fins(w.sub_wings[0]) && are_fins(w.sub_wings[1]));
}

static bool is_leg(const SDSHT_leg& leg) {
    const SDSHT_foot& foot = leg.foot;
    return leg.absent ||
           (leg.upper.type != -1 && leg.lower.type != -1 && is_solid(leg.upper) && is_solid(leg.lower) &&
            are_sizes({foot.radius, foot.length, foot.width, foot.height, foot.z, leg.x, leg.y, leg.z}));
}

static bool is_ship(const SDSHT_ship& ship) {
    return memchr(ship.name, 0, sizeof ship.name) && ship.comp_count <= SDSH_MAX_COMPS &&
           are_sizes({ship.max_speed, ship.max_acceleration, ship.max_deceleration}) && ship.max_speed >= 0 &&
           ship.max_acceleration >= 0 && ship.max_deceleration >= 0 &&
           are_angles({ship.turn_rate, ship.rotor_angle});
}

// Tests only the right legs, wings and retro engines, because the left ones are built as their mirror images.
static bool is_template(const SDSHT_ship_temp& ship_template) {
    const SDSHT_canopy& c = ship_template.canopy;
    bool good =
        ship_template.style >= 0 && ship_template.style <= 2 && is_ship(ship_template.ship) &&
        are_segments(ship_template.segments) && c.layout >= 0 && c.layout < SD_SHIP_LAYOUTS &&
        are_sizes({ship_template.base_z, c.x, c.y, c.z, c.length, c.middle_length, c.width, c.height});
    for (const SDSHENT_engine* engine : {&ship_template.engine, &ship_template.booster})
        good = good && are_sizes({engine->width, engine->length});
    const SDSHENT_retro_engine& retro = ship_template.retros[0];
    good = good && are_sizes({retro.width, retro.length, retro.offset.x, retro.offset.y, retro.offset.z});
    // Check these values even if the ship doesn't have the part to which a value belongs: they also decide
    // where other parts of the ship lie.
    const SDT_cyl_comp& hull = ship_template.fuselage;
    good = good && are_sizes({hull.length, ship_template.fuselage2.length, ship_template.fuselage3.length,
                              ship_template.fuselage4.length, ship_template.neck.length,
                              ship_template.neck.y_skew, ship_template.upper_tail.bend_x_radius,
                              hull.width[SDSH_MIDDLE], hull.height[SDSH_MIDDLE], hull.top_mount_z});
    for (const SDSHENT_engine_cluster& e : ship_template.clusters)
        good = good && (e.layout == -1 ||
                        are_sizes({e.half_width, e.up_height, e.down_height, e.x, e.y, e.z, e.strut_z}));
    for (const SDT_cyl_comp* part :
         {&ship_template.fuselage, &ship_template.fuselage2, &ship_template.fuselage3,
          &ship_template.fuselage4, &ship_template.neck, &ship_template.cockpit, &ship_template.upper_tail,
          &ship_template.lower_tail, &ship_template.bridge})
        good = good && is_solid(*part);
    for (const SDSHT_leg* leg : {&ship_template.front_right_leg, &ship_template.rear_right_leg})
        good = good && is_leg(*leg);
    for (const SDT_wing_comp* wing :
         {ship_template.top_wings, ship_template.bottom_wings, ship_template.fin_wings, ship_template.rotors,
          ship_template.rotors2, &ship_template.fin})
        good = good && is_wing(*wing);
    return good;
}

// ---- files

// If the file is bad, logs an error and leaves `ship_template` alone.
static int read_template(const char* path, SDSHT_ship_temp& ship_template) {
    static SDSHT_ship_temp file;
    if (ut_load_file(path, &file, sizeof file)) return 1;
    if (file.type < 0 || file.type >= SDSH_TYPES) {
        UT_ERROR("Unrecognised Ship Type %s", path);
        return 1;
    }
    if (!is_template(file)) {
        UT_ERROR("File %s holds no ship that can be built", path);
        return 1;
    }
    // The file also has the row of each component's model in the Poly Table. That table is filled again in
    // each run of the game, so the rows mean nothing now.
    for (SDSHT_ship_comp& comp : file.ship.comps) comp.mesh = INT_NO_MODEL;
    ship_template = file;
    return 0;
}

int sdsh_save_ship(const char* name) {
    if (!is_name(name)) return 1;
    if (!is_template(sdsh_ship_temp)) {
        UT_ERROR("Ship %s can't be built", name);
        return 1;
    }
    return ut_save_file(find_path(name).c_str(), &sdsh_ship_temp, sizeof sdsh_ship_temp);
}

bool sdsh_comes_with_game(const char* name) {
    const SYT_data_files files = sy_list_data_files(FOLDER, BEGINS, ENDS);
    const std::span of_game(files.names.data(), files.game_count);  // the files of players follow after these
    return std::ranges::binary_search(of_game, std::string(BEGINS) + name + ENDS);
}

static bool has_file(const char* name) {
    if (!is_name(name)) return false;
    const std::string path = find_path(name);
    if (sy_file_exists(path.c_str())) return true;
    UT_ERROR("Unable to open File %s", path.c_str());
    return false;
}

// Reads a template file into sdsh_ship_temp, and deletes the models of the ship that was there.
static int load_template(const char* name) {
    static SDSHT_ship_temp ship_template;
    if (read_template(find_path(name).c_str(), ship_template)) return 1;
    // The ship gets the name of its file, which may have been renamed. Saved games find the file by this
    // name.
    ut_copy_text(ship_template.ship.name, sizeof ship_template.ship.name, name);
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
    sdsh_ship_temp = ship_template;
    return 0;
}

int sdsh_read_ship(const char* name) {
    UT_TRACE("Loading Ship %s", name);
    return !has_file(name) || load_template(name);
}

int sdsh_load_ship(const char* name) {
    UT_TRACE("Loading Ship %s", name);
    if (!has_file(name)) return 1;
    if (load_template(name) == 0) return 0;
    sdsh_create_ship();
    return 1;
}

int sdsh_convert_ship_temp(const char* name) {
    return sdsh_load_ship(name) || sdsh_save_ship(name);
}

int sdsh_create_preview_ship(const char* name, SDSHT_ship& ship) {
    // Building a ship draws no random numbers, but if the file is bad, sdsh_load_ship creates a random ship.
    const MTT_random_state random = mt_save_random_state();
    const int result = sdsh_create_ship_from_file(name, ship);
    mt_restore_random_state(random);
    return result;
}

int32_t sdsh_det_ship_format(int type, bool alien) {
    switch (sdsh_find_ship_type(type).ship_class) {
        case SDSH_LARGE_FREIGHTER: return HWSH_LARGE_FREIGHTER;
        case SDSH_WARSHIP: return alien ? HWSH_ALIEN_WARSHIP : HWSH_HUMAN_WARSHIP;
        case SDSH_FREIGHTER: return alien ? HWSH_ALIEN_FREIGHTER : HWSH_HUMAN_FREIGHTER;
        case SDSH_FIGHTER: return alien ? HWSH_ALIEN_FIGHTER : HWSH_HUMAN_FIGHTER;
        default: return -1;
    }
}

SDSHT_ship_file sdsh_det_ship_file_char(const char* path) {
    SDSHT_ship_file file = {"", -1, -1};
    static SDSHT_ship_temp ship_template;
    const char* slash = strrchr(path, '/');
    std::string name = slash ? slash + 1 : path;
    if (name.size() <= strlen(BEGINS) + strlen(ENDS)) return file;
    name = name.substr(strlen(BEGINS), name.size() - strlen(BEGINS) - strlen(ENDS));
    if (!is_name(name.c_str())) return file;
    if (!sy_file_exists(path)) {
        UT_ERROR("Unable to open File %s due to %d", path, errno);
        return file;
    }
    if (read_template(path, ship_template)) return file;
    ut_copy_text(file.name, sizeof file.name, name.c_str());
    file.format = sdsh_det_ship_format(ship_template.type, ship_template.style != 0);
    file.style = ship_template.style;
    return file;
}

std::vector<SDSHT_ship_file> sdsh_list_ship_files() {
    std::vector<SDSHT_ship_file> files;
    for (const std::string& name : sy_list_files(FOLDER, BEGINS, ENDS)) {
        if (name == "sdsh_Temp.temp" || name == "sdsh_train1.temp") continue;
        const SDSHT_ship_file file = sdsh_det_ship_file_char((std::string(FOLDER) + "/" + name).c_str());
        if (file.style != -1) files.push_back(file);
    }
    return files;
}

void sdsh_load_ships() {
    ut_diag("\n\nLOADING SHIPS");
    for (const std::string& file : sy_list_files(FOLDER, BEGINS, ENDS)) ut_diag("\n%s", file.c_str());
}
