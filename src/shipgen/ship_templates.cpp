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
#include "ships/hw_ship.h"

constexpr const char *FOLDER = "ship_temps", *BEGINS = "sdsh_", *ENDS = ".temp";

static std::string find_path(const char* name) {
    return std::string(FOLDER) + "/" + BEGINS + name + ENDS;
}

static bool is_name(const char* name) {
    if (sy_is_plain_name(name) && strlen(name) < sizeof SDSHT_ship::name) return true;
    UT_ERROR("Refused Ship name %s", name);
    return false;
}

// ---- whether a file's record can be built. Only the parts that are present count: generators leave anything
// in the others.

static bool are_sizes(std::initializer_list<float> sizes) {
    constexpr float LARGEST = 100'000;  // far beyond any ship; sums of them stay finite
    for (float size : sizes)
        if (!(fabs(size) <= LARGEST)) return false;  // nor is it one when it isn't a number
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

static bool is_mount(const SDT_wing_mount& m) {
    return m.count == 0 || (m.wing_type >= 0 && m.wing_type < SD_WING_TYPES && are_angles({m.angle}) &&
                            are_sizes({m.span, m.chord, m.middle_raise, m.tip_raise, m.x, m.y, m.z}));
}

static bool is_cylinder(const SDT_cyl_comp& c) {
    if (c.type == -1) return true;
    for (const float* sizes : {c.width, c.height, c.depth})
        if (!are_sizes({sizes[0], sizes[1], sizes[2]})) return false;
    return sd_find_profile(c.type) && are_segments(c.segments) && c.distortion >= -1 &&
           c.distortion <= SD_TAPER_WIDTH_LENGTH &&
           are_sizes({c.length, c.top_length, c.bottom_length, c.x_skew, c.y_skew, c.move_x, c.move_y,
                      c.move_z, c.bend_x_radius, c.bend_y_radius}) &&
           are_angles({c.bend_x_angle, c.bend_y_angle, c.x_angle, c.y_angle, c.z_angle}) &&
           is_mount(c.fins[0]) && is_mount(c.fins[1]);
}

static bool is_wing(const SDT_wing_comp& w) {
    return w.wing_type == -1 || (w.wing_type >= 0 && w.wing_type < SD_WING_TYPES && are_angles({w.angle}) &&
                                 are_sizes({w.span, w.chord, w.middle_raise, w.tip_raise, w.mount_z}) &&
                                 is_mount(w.sub_wings[0]) && is_mount(w.sub_wings[1]));
}

static bool is_leg(const SDSHT_leg& leg) {
    const SDSHT_foot& foot = leg.foot;
    return leg.absent ||
           (leg.upper.type != -1 && leg.lower.type != -1 && is_cylinder(leg.upper) &&
            is_cylinder(leg.lower) &&
            are_sizes({foot.radius, foot.length, foot.width, foot.height, foot.z, leg.x, leg.y, leg.z}));
}

static bool is_ship(const SDSHT_ship& ship) {
    return memchr(ship.name, 0, sizeof ship.name) && ship.comp_count <= SDSH_MAX_COMPS &&
           are_sizes({ship.max_speed, ship.max_acceleration, ship.max_deceleration}) && ship.max_speed >= 0 &&
           ship.max_acceleration >= 0 && ship.max_deceleration >= 0 &&
           are_angles({ship.turn_rate, ship.rotor_angle});
}

static bool is_template(const SDSHT_ship_temp& t) {
    const SDSHT_canopy& c = t.canopy;
    bool good = t.style >= 0 && t.style <= 2 && is_ship(t.ship) && are_segments(t.segments) &&
                c.layout >= 0 && c.layout < SD_SHIP_LAYOUTS &&
                are_sizes({t.base_z, c.x, c.y, c.z, c.length, c.middle_length, c.width, c.height});
    for (const SDSHENT_engine* engine : {&t.engine, &t.booster})
        good = good && are_sizes({engine->width, engine->length});
    const SDSHENT_retro_engine& retro = t.retros[0];
    good = good && are_sizes({retro.width, retro.length, retro.offset.x, retro.offset.y, retro.offset.z});
    // Parts stand on each other by these, even on one that is absent.
    const SDT_cyl_comp& hull = t.fuselage;
    good = good && are_sizes({hull.length, t.fuselage2.length, t.fuselage3.length, t.fuselage4.length,
                              t.neck.length, t.neck.y_skew, t.upper_tail.bend_x_radius, hull.width[1],
                              hull.height[1], hull.top_mount_z});
    for (const SDSHENT_engine_cluster& e : t.clusters)
        good = good && (e.layout == -1 ||
                        are_sizes({e.half_width, e.up_height, e.down_height, e.x, e.y, e.z, e.strut_z}));
    for (const SDT_cyl_comp* part : {&t.fuselage, &t.fuselage2, &t.fuselage3, &t.fuselage4, &t.neck,
                                     &t.cockpit, &t.upper_tail, &t.lower_tail, &t.bridge})
        good = good && is_cylinder(*part);
    for (const SDSHT_leg* leg : {&t.front_right_leg, &t.rear_right_leg}) good = good && is_leg(*leg);
    for (const SDT_wing_comp* wing : {t.top_wings, t.bottom_wings, t.fin_wings, t.rotors, t.rotors2, &t.fin})
        good = good && is_wing(*wing);
    return good;
}

// ---- files

// Into the record only when all is well; else 1, and an entry.
static int read_template(const char* path, SDSHT_ship_temp& temp) {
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
    for (SDSHT_ship_comp& comp : file.ship.comps) comp.mesh = INT_NO_MODEL;  // rows of another run
    temp = file;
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

bool sdsh_is_of_the_game(const char* name) {
    const SYT_data_files files = sy_list_data_files(FOLDER, BEGINS, ENDS);
    const std::span made(files.names.data(), files.game_count);
    return std::ranges::binary_search(made, std::string(BEGINS) + name + ENDS);
}

static bool has_file(const char* name) {
    if (!is_name(name)) return false;
    const std::string path = find_path(name);
    if (sy_file_exists(path.c_str())) return true;
    UT_ERROR("Unable to open File %s", path.c_str());
    return false;
}

static int take_file(const char* name) {
    static SDSHT_ship_temp temp;
    if (read_template(find_path(name).c_str(), temp)) return 1;
    // A renamed file is found by its new name, also from saved games.
    ut_copy_text(temp.ship.name, sizeof temp.ship.name, name);
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
    sdsh_ship_temp = temp;
    return 0;
}

int sdsh_read_ship(const char* name) {
    UT_TRACE("Loading Ship %s", name);
    return !has_file(name) || take_file(name);
}

int sdsh_load_ship(const char* name) {
    UT_TRACE("Loading Ship %s", name);
    if (!has_file(name)) return 1;
    if (take_file(name) == 0) return 0;
    sdsh_create_ship();
    return 1;
}

int sdsh_convert_ship_temp(const char* name) {
    return sdsh_load_ship(name) || sdsh_save_ship(name);
}

int sdsh_create_ship_aside(const char* name, SDSHT_ship& ship) {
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
    static SDSHT_ship_temp temp;
    const char* slash = strrchr(path, '/');
    std::string name = slash ? slash + 1 : path;
    if (name.size() <= strlen(BEGINS) + strlen(ENDS)) return file;
    name = name.substr(strlen(BEGINS), name.size() - strlen(BEGINS) - strlen(ENDS));
    if (!is_name(name.c_str())) return file;
    if (!sy_file_exists(path)) {
        UT_ERROR("Unable to open File %s due to %d", path, errno);
        return file;
    }
    if (read_template(path, temp)) return file;
    ut_copy_text(file.name, sizeof file.name, name.c_str());
    file.format = sdsh_det_ship_format(temp.type, temp.style != 0);
    file.style = temp.style;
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
