#include "shipgen/sys_ship_weapon_design.h"

#include <cmath>

#include "base/utility.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"
#include "weapons/weapon_tables.h"

constexpr int16_t LAST_HEAVY_KIND = SDSH_HEAVY_MOUNT + 8;  // more than enough: the highest size class is 5

static SDT_poly_def heavy_base, gun_mount, turret_mount;

// 200 to 202 are the types that these models get; nothing else uses them.
void sdshwp_load_mounts() {
    sd_read_part_file("objects/ship_mlaunch.txt", 200, heavy_base);
    sd_read_part_file("objects/ship_gmount.txt", 201, gun_mount);
    sd_read_part_file("objects/ship_turret.txt", 202, turret_mount);
}

// ---- mounts

namespace {
struct Mount_class {  // a size class of mounts, for parts of a certain size
    double below;     // the class is for parts whose length (of wings: width) is less than this
    double size;      // height of a turret, or length of any other mount
};
}  // namespace

template <size_t N>
static int find_class(const Mount_class (&classes)[N], double size) {
    int i = 0;
    while (i < int(N) - 1 && size >= classes[i].below) ++i;
    return i;
}

// The size classes of mounts, from the smallest. {15, 5}: parts of the ship that are smaller than 15 get a
// mount of the size 5.
constexpr double ANY = INFINITY;
constexpr Mount_class HEAVY_MOUNTS[] = {{15, 5}, {25, 7.5}, {35, 12}, {50, 17}, {65, 20}, {ANY, 25}};
constexpr Mount_class TURRETS[] = {{15, 1.1}, {25, 2},    {40, 3},  {55, 4},  {70, 5},
                                   {85, 6},   {100, 7.5}, {115, 9}, {ANY, 10}};
constexpr Mount_class WING_GUNS[] = {{6, 4},   {10, 6},  {15, 9},  {20, 15}, {25, 20},
                                     {30, 25}, {35, 30}, {40, 35}, {ANY, 40}};
constexpr Mount_class HULL_GUNS[] = {{15, 4},  {25, 6},   {35, 9},   {50, 15}, {65, 20},
                                     {85, 25}, {100, 30}, {120, 35}, {ANY, 40}};

// Sets a free mount record of the ship to this kind of mount on the component `comp`, and returns the record.
// If none is free, logs an error and returns null.
static SDSHWPT_weapon_pos* sdshwp_find_free_weapon_pos(SDSHT_ship& ship, int kind, int comp) {
    for (SDSHWPT_weapon_pos& mount : ship.mounts) {
        if (mount.kind != -1) continue;
        mount = {int16_t(kind), -1, {}, int16_t(comp), -1};
        return &mount;
    }
    UT_ERROR("Unable to find a free Weapon position");
    return nullptr;
}

constexpr int32_t HALF_TURN = MT_TURN / 2;

static const MTT_vector& last_vertex(const SDT_poly_def& part) {
    return part.vertices[part.vertex_count - 1];
}

static void scale_part(SDT_poly_def& part, double factor) {
    for (int i = 0; i < part.vertex_count; ++i) part.vertices[i] = mt_scale_vector(part.vertices[i], factor);
}

// Copies the model of a mount to sd_part_poly_def, where sdshpt_remap_by_style expects it.
static SDT_poly_def& copy_model(const SDT_poly_def& model) {
    return sd_part_poly_def = model;
}

// Moves the mount to this position, which is measured from the part of the hull in sd_work_poly, and adds it
// to that part.
static void append_mount(const SDSHT_ship_temp& ship_template, SDT_poly_def& mount,
                         const MTT_vector& position) {
    mount.texture = uint16_t(ship_template.hull_texture);
    sd_translate_vertices(mount.vertex_count, mount.vertices, position.x, position.y, position.z);
    sdshpt_remap_by_style(ship_template, SDSH_TRIM_PANEL);
    sd_add_poly_def_to_work_poly(mount, sd_work_poly);
}

void sdshwp_add_turret_mount(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& fuselage, int comp) {
    if (comp < 0) return;
    if (ship_template.type == SDSH_TRAIN) return;
    const int size_class = find_class(HEAVY_MOUNTS, fuselage.length);
    SDSHWPT_weapon_pos* mount =
        sdshwp_find_free_weapon_pos(ship_template.ship, SDSH_HEAVY_MOUNT + size_class, comp);
    if (!mount) return;
    const double size = HEAVY_MOUNTS[size_class].size;
    SDT_poly_def& keel = copy_model(heavy_base);
    scale_part(keel, size / fabs(last_vertex(keel).z));    // the last vertex is the rear end of the model
    const double underside = fuselage.depth[SDSH_MIDDLE];  // +y is down
    const double sunk = 0.02 * size;                       // how deep the keel is sunk into the hull
    const float near_front = fuselage.top_mount_z;
    append_mount(ship_template, keel, {0, float(underside - sunk), near_front});
    constexpr int SEAT = 4;  // vertex of the keel that carries the weapon
    mount->position = keel.vertices[SEAT] + MTT_vector{fuselage.x, fuselage.y, fuselage.z};
}

// How gun mounts are added to each type of wing.
static constexpr struct {
    double width_factor;    // the size of the mount depends on the wing's width times this factor
    int vertex;             // the vertex of the wing at which the mount is attached
    int battleship_vertex;  // the vertex on ships of the type SDSH_BATTLESHIP
} WING_MOUNTS[SD_WING_TYPES] = {{1, 4, 8},  {1, 4, 8},   {1, 4, 8},   {1, 4, 13},
                                {1, 8, 12}, {0.8, 4, 8}, {0.7, 4, 4}, {0.7, 4, 4}};

// The last vertex of the model belongs to no face: it is only there to tell the model's own length.
static double det_gun_mount_scale(const SDT_poly_def& pylon, double length) {
    return length / fabs(last_vertex(pylon).z);
}

void sdsh_add_wing_gun_mount(SDSHT_ship_temp& ship_template, const SDT_wing_comp& wing, int comp) {
    if (comp < 0) return;
    if (wing.wing_type < 0 || wing.wing_type >= SD_WING_TYPES) {
        UT_ERROR("Unrecognised Wing Type %d", wing.wing_type);
        return;
    }
    const auto& type = WING_MOUNTS[wing.wing_type];
    const int size_class = find_class(WING_GUNS, wing.chord * type.width_factor);
    SDSHWPT_weapon_pos* mount = sdshwp_find_free_weapon_pos(ship_template.ship, size_class, comp);
    if (!mount) return;
    const int vertex = ship_template.type == SDSH_BATTLESHIP ? type.battleship_vertex : type.vertex;
    const MTT_vector position_on_wing = sd_work_poly.vertices[vertex];
    SDT_poly_def& pylon = copy_model(gun_mount);
    scale_part(pylon, det_gun_mount_scale(pylon, WING_GUNS[size_class].size));
    append_mount(ship_template, pylon, position_on_wing);
    constexpr int SEAT = 5;  // vertex of the pylon that carries the weapon
    mount->position = pylon.vertices[SEAT] + MTT_vector{wing.x, wing.y, wing.z};
}

// The width of the mount follows from that of the tail's rear end. The mount points backwards.
static void fit_mount_to_tail(SDT_poly_def& pylon, const SDT_cyl_comp& tail, double length) {
    const double factor = det_gun_mount_scale(pylon, length);
    for (int i = 0; i < pylon.vertex_count; ++i) {
        MTT_vector& v = pylon.vertices[i];
        v = {float(v.x * 0.9 * tail.width[SDSH_REAR]), float(v.y * factor), float(v.z * factor)};
    }
    sd_rotate_vertices(pylon.vertex_count, pylon.vertices, 0, HALF_TURN, 0);
}

void sdshwp_add_hull_gun_mount(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& tail, int comp) {
    if (comp < 0) return;
    const int size_class = find_class(HULL_GUNS, tail.length);
    SDSHWPT_weapon_pos* mount = sdshwp_find_free_weapon_pos(ship_template.ship, size_class, comp);
    if (!mount) return;
    SDT_poly_def& pylon = copy_model(gun_mount);
    const double length = HULL_GUNS[size_class].size;
    fit_mount_to_tail(pylon, tail, length);
    // The gun is mounted between the tail and the ship: it hangs under a tail that lies above the ship, and
    // stands on a tail that lies under the ship. The model of the mount is made to hang.
    const bool tail_under_ship = !ship_template.tail_flip;
    if (tail_under_ship) sd_rotate_vertices(pylon.vertex_count, pylon.vertices, 0, 0, HALF_TURN);
    const float y = tail_under_ship ? -tail.depth[SDSH_MIDDLE] / 2 : 0;  // -y is up
    append_mount(ship_template, pylon, {0, y, float(tail.bottom_mount_z - length)});
    constexpr int SEAT = 4;  // vertex of the pylon that carries the weapon. Vertex 5 lies at the same place
    mount->position = pylon.vertices[SEAT] + MTT_vector{tail.x, tail.y, tail.z};
}

static void add_turret(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& hull, int size_class,
                       const MTT_vector& position, int32_t z_angle, int comp) {
    SDSHWPT_weapon_pos* mount =
        sdshwp_find_free_weapon_pos(ship_template.ship, SDSH_TURRET_MOUNT + size_class, comp);
    if (!mount) return;
    SDT_poly_def& turret = copy_model(turret_mount);
    scale_part(turret, TURRETS[size_class].size / fabs(last_vertex(turret).y));  // the last vertex is its top
    sd_rotate_vertices(turret.vertex_count, turret.vertices, 0, 0, z_angle);
    append_mount(ship_template, turret, position);
    mount->position = position + MTT_vector{hull.x, hull.y, hull.z};
}

// Adds two turrets, in spite of its name: at the sides of the hull, or above and below it.
static void sdshwp_add_side_gun_mounts(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& hull,
                                       bool at_the_sides, float z, int comp) {
    constexpr float SHORTEST = 13;  // shorter parts get no turrets
    if (comp < 0) return;
    if (ship_template.type == SDSH_TRAIN || hull.length < SHORTEST) return;
    const int size_class = find_class(TURRETS, hull.length);
    const double sunk = TURRETS[size_class].size / 4;  // how deep the turrets are sunk into the hull
    // The model of a turret points up. The angles turn it about the ship's long axis, away from the hull.
    if (at_the_sides) {
        add_turret(ship_template, hull, size_class, {float(-hull.width[SDSH_MIDDLE] + sunk), 0, z}, 90'000,
                   comp);
        add_turret(ship_template, hull, size_class, {float(hull.width[SDSH_MIDDLE] - sunk), 0, z}, 270'000,
                   comp);
    } else {
        add_turret(ship_template, hull, size_class, {0, float(hull.depth[SDSH_MIDDLE] - sunk), z}, 180'000,
                   comp);
        add_turret(ship_template, hull, size_class, {0, float(-hull.height[SDSH_MIDDLE] + sunk), z}, 0, comp);
    }
}

// These functions recognise a part of the hull by its profile.
static bool is_fuselage_without_nose(const SDT_cyl_comp& part) {
    return part.type == SDSH_LARGE_HULL_PROFILE;
}
static bool is_fuselage_with_nose(const SDT_cyl_comp& part) {
    return part.type == SDSH_NOSED_HULL_PROFILE;
}
static bool is_cockpit(const SDT_cyl_comp& part) {
    return part.type == SDSH_COCKPIT_PROFILE || part.type == SDSH_COCKPIT2_PROFILE;
}

void sdshwp_plan_hull_mounts(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& hull, int comp) {
    constexpr bool ABOVE_AND_BELOW = false, AT_THE_SIDES = true;
    const float near_front = hull.top_mount_z, near_rear = hull.bottom_mount_z;
    const int type = ship_template.type;
    const SDSHT_ship_class ship_class = sdsh_find_ship_type(type).ship_class;
    const bool warship = ship_class == SDSH_WARSHIP;
    const bool freighter = ship_class == SDSH_FREIGHTER || ship_class == SDSH_LARGE_FREIGHTER;
    if (is_fuselage_with_nose(hull)) {
        if (type == SDSH_NOSED_FREIGHTER)
            sdshwp_add_side_gun_mounts(ship_template, hull, AT_THE_SIDES, near_rear, comp);
        if (type == SDSH_BATTLESHIP)
            sdshwp_add_side_gun_mounts(ship_template, hull, AT_THE_SIDES, near_front, comp);
    } else if (is_fuselage_without_nose(hull)) {
        if ((freighter && type != SDSH_NOSED_FREIGHTER) || warship)
            sdshwp_add_side_gun_mounts(ship_template, hull, ABOVE_AND_BELOW, near_rear, comp);
    } else if (is_cockpit(hull)) {
        if (warship && type != SDSH_BATTLESHIP)
            sdshwp_add_side_gun_mounts(ship_template, hull, AT_THE_SIDES, near_front, comp);
    }
}

// ---- weapons

namespace {
struct Weapon {               // from the table of guns or beams
    int32_t strength, model;  // damage that destroys the weapon, and row of its model in the Poly Table
};
}  // namespace

// If there is no such row, the model is -1.
static Weapon find_weapon(int kind, int row) {
    if (kind < SDSH_HEAVY_MOUNT) {
        if (row < 0 || row >= HWGN_GUN_COUNT) return {0, -1};
        return {hwgn_gun_defs[row].strength, hwgn_gun_defs[row].model_slot};
    }
    if (row < 0 || row >= HWGNBM_BEAM_COUNT) return {0, -1};
    return {hwgnbm_beam_defs[row].strength, hwgnbm_beam_defs[row].model_slot};
}

// Weapons are the last components of a ship, so the list of components only gets shorter.
static void empty_mounts(SDSHT_ship& ship) {
    uint32_t new_count = ship.comp_count;
    for (SDSHWPT_weapon_pos& mount : ship.mounts) {
        mount.weapon = -1;
        if (sdsh_has_comp(ship, mount.weapon_comp)) {
            ship.comps[mount.weapon_comp].damage = SDSH_REMOVED;
            --new_count;
        }
        mount.weapon_comp = -1;
    }
    ship.comp_count = new_count;
}

void sdsh_remove_weapon_mounts(SDSHT_ship& ship) {
    empty_mounts(ship);
    for (SDSHWPT_weapon_pos& mount : ship.mounts) mount.kind = mount.hull_comp = -1;
}

static int16_t choose_gun(int weapon_grade, int size_class, bool alien) {
    constexpr int ONLY_LASERS = 4;
    const bool laser = weapon_grade < ONLY_LASERS ? size_class % 2 == 0 : weapon_grade == ONLY_LASERS;
    return hwgn_find_gun(laser ? HWGN_LASER : HWGN_RAIL_GUN, alien, size_class);
}

static void add_weapon_comp(SDSHT_ship& ship, SDSHWPT_weapon_pos& mount, uint32_t type,
                            uint32_t damage_limit) {
    const int32_t row = find_weapon(mount.kind, mount.weapon).model;
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(row));
    mount.weapon_comp = int16_t(sdsh_set_ship_comp(ship, type, model ? row : INT_NO_MODEL, damage_limit,
                                                   mount.position, model ? model->radius : 0));
}

// Sets the mount's weapon. Returns the type of the weapon's component, or 0 if no weapon fits or a plasma
// cannon couldn't fire ahead.
static uint32_t choose_weapon(const SDSHT_ship& ship, SDSHWPT_weapon_pos& mount, int weapon_grade,
                              bool alien) {
    constexpr int GUN_CLASSES = 9, PLASMA_CLASSES = 6;  // size classes for which there are weapons
    if (mount.kind < 0) return 0;
    const int size_class = sdsh_det_mount_class(mount.kind);
    if (mount.kind < SDSH_HEAVY_MOUNT) {
        if (size_class >= GUN_CLASSES) return 0;
        mount.weapon = choose_gun(weapon_grade, size_class, alien);
        return SDSH_LIGHT_CANNON + uint32_t(size_class);
    }
    const bool has_plasma = mount.kind < SDSH_HEAVY_MOUNT + PLASMA_CLASSES;
    if (!has_plasma || !sdshwp_test_weapon_pos(ship, int(&mount - ship.mounts))) return 0;
    mount.weapon = hwgnbm_find_beam(HWGN_PLASMA, alien, size_class);
    return SDSH_HEAVY_CANNON + uint32_t(size_class);
}

void sdshwp_fit_ship_weapons(SDSHT_ship& ship, int weapon_grade, bool alien) {
    constexpr int LAST_GRADE = 5, UNARMED = 0;
    empty_mounts(ship);
    if (weapon_grade < 0 || weapon_grade > LAST_GRADE) return;
    for (SDSHWPT_weapon_pos& mount : ship.mounts) {
        if (ship.comp_count >= SDSH_MAX_COMPS - 1) break;  // the last slot stays free
        const uint32_t type = choose_weapon(ship, mount, weapon_grade, alien);
        if (type == 0) continue;
        // Only unarmed ships keep this damage limit. On others, sdshwp_set_weapon_strengths replaces it.
        const uint32_t damage_limit = type == SDSH_LIGHT_CANNON ? 10 : 20;
        add_weapon_comp(ship, mount, type, damage_limit);
        if (weapon_grade == UNARMED) {  // the component stays, for a weapon that is bought later
            mount.weapon = -1;
            ship.comps[mount.weapon_comp].damage = SDSH_REMOVED;
        }
    }
    sdshwp_set_weapon_strengths(ship);
}

void sdshwp_set_weapon_strengths(SDSHT_ship& ship) {
    for (const SDSHWPT_weapon_pos& mount : ship.mounts)
        if (mount.weapon != -1 && sdsh_has_comp(ship, mount.weapon_comp))
            ship.comps[mount.weapon_comp].damage_limit =
                uint32_t(find_weapon(mount.kind, mount.weapon).strength);
}

// Heavy mounts hang under the hull, on the ship's centre line (x = 0). An obstacle on this line blocks the
// weapon if it is ahead of the mount (+z) and reaches down to it (+y is down).
static bool blocks(const SDSHWPT_weapon_pos& mount, double x, double y, double z) {
    return x == 0 && z > mount.position.z && y >= mount.position.y;
}

static bool is_blocked_by_hull(const SDSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        const SDSHT_ship_comp& comp = ship.comps[i];
        // Ignore weapons and flames, the lower tail, and the part of the hull on which the mount stands.
        if (comp.type >= SDSH_LIGHT_CANNON || comp.type == SDSH_LOWER_TAIL || int(i) == mount.hull_comp)
            continue;
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
        if (!model) continue;
        for (int k = 0; k < model->vertex_count; ++k) {
            const D3DT_vertex& v = model->vertices[k];
            if (blocks(mount, double(comp.position.x) + v.x, double(comp.position.y) + v.y,
                       double(comp.position.z) + v.z))
                return true;
        }
    }
    return false;
}

bool sdshwp_test_weapon_pos(const SDSHT_ship& ship, int mount) {
    const SDSHWPT_weapon_pos& own = ship.mounts[mount];
    if (is_blocked_by_hull(ship, own)) return false;
    for (int j = 0; j < SDSH_MAX_MOUNTS; ++j) {
        const SDSHWPT_weapon_pos& other = ship.mounts[j];
        if (j != mount && other.kind >= SDSH_HEAVY_MOUNT && other.kind <= LAST_HEAVY_KIND &&
            blocks(own, other.position.x, other.position.y, other.position.z))
            return false;
    }
    return true;
}

bool sdshwp_is_usable_mount(const SDSHT_ship& ship, int mount) {
    const int kind = ship.mounts[mount].kind;
    if (kind < 0 || kind >= SDSH_MOUNT_KINDS) return false;
    // Only weapons on heavy mounts can be blocked.
    return kind < SDSH_HEAVY_MOUNT || sdshwp_test_weapon_pos(ship, mount);
}

const char* sdsh_find_mount_kind_name(int kind) {
    constexpr int CLASSES = 9;
    static const char* const FAMILIES[] = {"Gun Mount", "Turret", "Plasma Mount"};
    static char names[SDSH_MOUNT_KINDS][31];
    if (kind < 0 || kind >= SDSH_MOUNT_KINDS || kind % 10 == CLASSES) return "NONE";
    snprintf(names[kind], sizeof names[kind], "Class %d %s", kind % 10 + 1, FAMILIES[kind / 10]);
    return names[kind];
}
