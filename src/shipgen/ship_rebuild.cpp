// Builds a ship again from the part records of its design.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/design_library.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_engine_design.h"
#include "shipgen/sys_ship_part_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "weapons/weapon_tables.h"

static bool is_present(const SDT_cyl_comp& part) {
    return part.type != -1;
}

// ---- engines

static bool is_on_wing(const SDSHENT_engine_cluster& cluster) {
    return cluster.layout >= 50;
}

static void build_hull_engines(SDSHT_ship_temp& t) {
    const auto build = [&t](SDSHENT_engine_cluster& cluster) {
        if (cluster.layout != -1 && !is_on_wing(cluster)) sdshen_create_engine_cluster(t, cluster);
    };
    SDSHENT_engine_cluster &first = t.clusters[0], &second = t.clusters[1], &third = t.clusters[2];
    first.z = t.base_z;
    first.strut_z = t.base_z + sdsh_find_ship_type(t.type).pod_strut;
    if (first.layout == 10) first.z -= 2.5f;
    build(first);
    if (second.layout != -1 && !is_on_wing(second)) {  // the pod at the other side
        second = first;
        second.layout += 10;
        second.x = -first.x;
        build(second);
    }
    third.z = third.strut_z = t.base_z;
    build(third);
}

// ---- hull

namespace {
enum Mounts { NO_MOUNTS, HEAVY_AND_GUNS, GUNS, REAR_GUN };
}  // namespace

// The part that lies in sd_part_poly_def.
static void add_part(SDSHT_ship_temp& t, uint32_t type, SDT_cyl_comp& part, Mounts mounts) {
    const int comp = sdshpt_add_part(t, type, part);
    if (mounts == HEAVY_AND_GUNS) sdshwp_add_turret_mount(t, part, comp);
    if (mounts == HEAVY_AND_GUNS || mounts == GUNS) sdshwp_plan_hull_mounts(t, part, comp);
    if (mounts == REAR_GUN) sdshwp_add_hull_gun_mount(t, part, comp);
    sdshpt_finish_part(t, comp);
}

// True when the part is there. One without any size is absent from now on, but for the three main ones.
static bool build_part(const SDSHT_ship_temp& t, SDT_cyl_comp& part, double x, double y, double z) {
    if (!is_present(part)) return false;
    part.x = float(x);
    part.y = float(y);
    part.z = float(z);
    const bool stays = &part == &t.fuselage || &part == &t.neck || &part == &t.cockpit;
    if (!sdshpt_build_part(t, part) && (stays || part.radius > 0)) return true;
    part.type = -1;
    return false;
}

static void build_fuselages(SDSHT_ship_temp& t) {
    double z = t.base_z;
    for (SDT_cyl_comp* part : {&t.fuselage, &t.fuselage2, &t.fuselage3, &t.fuselage4}) {
        z += part->length;
        if (!build_part(t, *part, 0, 0, z)) continue;
        sdshpt_remap_by_style(t, SDSH_HULL_PANEL);
        add_part(t, SDSH_FUSELAGE, *part, HEAVY_AND_GUNS);
    }
}

// Where the first three fuselages end; the neck starts there.
static double det_front(const SDSHT_ship_temp& t) {
    double z = double(t.fuselage.length) + t.base_z;
    for (const SDT_cyl_comp* part : {&t.fuselage2, &t.fuselage3})
        if (is_present(*part)) z += part->length;
    return z;
}

static void build_retro_engines(SDSHT_ship_temp& t) {
    sdshen_create_retro_engine_mesh(t, t.retros[0]);
    double x = 0;
    for (const SDT_cyl_comp* part : {&t.fuselage, &t.fuselage2, &t.fuselage3})
        if (is_present(*part)) x = part->width[1];
    const MTT_vector& offset = t.retros[0].offset;
    sdshen_add_retro_engines(
        t, {float(x + offset.x), offset.y, float(det_front(t) - fabs(t.fuselage.top_mount_z) + offset.z)});
}

static void build_cockpit(SDSHT_ship_temp& t) {
    const double front = det_front(t) + t.neck.length;
    if (!build_part(t, t.cockpit, 0, t.neck.y_skew, front + t.cockpit.length)) return;
    if (t.canopy.kind == SDSH_BRIDGE_CANOPY) {
        sdshpt_add_bridge(t);
    } else {
        if (t.canopy.kind != SDSH_CANOPY) sdshpt_set_canopy_defaults(t);
        sdshpt_add_canopy(t);
    }
    const bool heavy = sdsh_find_ship_type(t.type).ship_class == SDSH_WARSHIP && t.type != SDSH_BATTLESHIP;
    add_part(t, SDSH_COCKPIT, t.cockpit, heavy ? HEAVY_AND_GUNS : GUNS);
}

static void build_tails(SDSHT_ship_temp& t) {
    const double shift = t.tail_flip ? -t.upper_tail.bend_x_radius : t.upper_tail.bend_x_radius;
    if (build_part(t, t.upper_tail, 0, shift, t.base_z))
        add_part(t, SDSH_UPPER_TAIL, t.upper_tail, NO_MOUNTS);
    if (build_part(t, t.lower_tail, 0, 2 * shift, double(t.lower_tail.length) + t.base_z))
        add_part(t, SDSH_LOWER_TAIL, t.lower_tail, REAR_GUN);
}

static void build_bridge_tower(SDSHT_ship_temp& t) {
    const bool on_nose = t.type == SDSH_BATTLESHIP;
    const SDT_cyl_comp& hull = on_nose ? t.fuselage4 : t.fuselage;
    double z = t.base_z + 0.25 * hull.length;
    if (on_nose) z += double(t.fuselage.length) + t.fuselage2.length + t.fuselage3.length;
    if (!build_part(t, t.bridge, 0, -0.8 * hull.height[1], z)) return;
    const int comp = sdshpt_add_part(t, SDSH_BRIDGE, t.bridge);
    sdsh_add_tower_top(t);
    sdshpt_finish_part(t, comp);
}

static void build_legs(SDSHT_ship_temp& t) {
    const SDT_cyl_comp& hull = t.fuselage;
    const double width = hull.width[1], up = hull.height[1];
    t.ship.front_legs = t.ship.rear_legs = {};  // a landing waits for them, also where there are none
    const auto build = [&](SDSHPT_legs which, const SDSHT_leg& leg, double shift) {
        if (leg.absent) return;
        const double z = double(hull.length) + leg.z + t.base_z - 0.1 * hull.length - fabs(hull.top_mount_z);
        sdshpt_rebuild_leg_pair(
            t, which, {float(width + leg.x - 0.3 * width), float(up + leg.y - 0.2 * up), float(z + shift)});
    };
    build(SDSH_FRONT_LEGS, t.front_right_leg, is_present(t.fuselage2) ? t.fuselage2.length : 0);
    build(SDSH_REAR_LEGS, t.rear_right_leg, 0);
}

// ---- wings

namespace {
// A pair, and the engine clusters that it carries: that one under the right wing, the next under the left
// one. A cluster is built once.
struct Wing_builder {
    SDSHT_ship_temp& t;
    bool used[SDSH_CLUSTERS] = {};

    void build_wing(SDT_wing_comp& wing, uint32_t type, int cluster) {
        SDSHENT_engine_cluster& engines = t.clusters[cluster];
        const bool has_engines = is_on_wing(engines) && !used[cluster];
        if (has_engines) {
            engines.x = engines.y = engines.z = engines.strut_z = 0;
            sdshen_create_engine_cluster(t, engines);
            used[cluster] = true;
        }
        if (sdshpt_build_part(t, wing)) return;
        sdshpt_remap_by_style(t, SDSH_WING_PANEL);
        const int comp = sdshpt_add_part(t, type, wing);
        sdsh_add_wing_gun_mount(t, wing, comp);
        sdshpt_finish_part(t, comp);
        if (has_engines) sdshen_add_wing_engine(t, wing, engines);
    }

    void build(SDT_wing_comp (&pair)[2], const MTT_vector& place, uint32_t right_type, uint32_t left_type,
               int cluster) {
        SDT_wing_comp &right = pair[0], &left = pair[1];
        if (right.wing_type == -1) return;
        right.x = place.x;
        right.y = place.y;
        right.z = place.z + right.mount_z;
        build_wing(right, right_type, cluster);
        left = right;
        left.mirror = 1;
        left.x = -right.x;
        build_wing(left, left_type, cluster + 1);
    }
};
}  // namespace

static void build_wings(SDSHT_ship_temp& t) {
    MTT_vector on_fin = {};
    if (t.fin.wing_type != -1) {
        t.fin.x = t.fin.y = 0;
        t.fin.z = t.base_z + t.fin.mount_z;
        if (!sdshpt_build_part(t, t.fin)) {
            sdshpt_finish_part(t, sdshpt_add_part(t, SDSH_FIN, t.fin));
            sdsh_det_fin_wing_pos(t.fin, on_fin);
        }
    }

    Wing_builder builder{t};
    const SDSHT_moving_wings moving = sdsh_find_ship_type(t.type).moving_wings;
    const bool flapping = moving >= SDSH_TWO_FLAP;
    const MTT_vector hub = {0, 0, t.base_z};
    if (flapping)
        builder.build(t.rotors, hub, SDSH_FLAPPING_WING, SDSH_FLAPPING_WING + 1, 1);
    else
        builder.build(t.rotors, hub, SDSH_ROTOR, SDSH_ROTOR, 1);

    if (moving == SDSH_JOINTED)  // at the end of the first ones
        builder.build(t.rotors2, {t.rotors[0].span, 0, t.base_z}, SDSH_FLAPPING_WING + 2,
                      SDSH_FLAPPING_WING + 3, 3);
    else if (flapping)
        builder.build(t.rotors2, hub, SDSH_FLAPPING_WING + 1, SDSH_FLAPPING_WING, 3);
    else if (moving == SDSH_COUNTER_ROTORS)
        builder.build(t.rotors2, hub, SDSH_ROTOR + 1, SDSH_ROTOR + 1, 3);
    else
        builder.build(t.rotors2, hub, SDSH_ROTOR + 2, SDSH_ROTOR + 2, 3);

    builder.build(t.fin_wings, on_fin, SDSH_FIN_WING, SDSH_FIN_WING, 3);

    const SDT_cyl_comp& hull = t.fuselage;
    double z = double(hull.length) + t.base_z - fabs(hull.top_mount_z);
    if (is_present(t.fuselage2)) z += t.fuselage2.length;
    const MTT_vector root = {float(hull.width[1] * 7 / 8.0), 0, float(z)};
    const bool first_taken = builder.used[1] || (t.clusters[1].layout != -1 && !is_on_wing(t.clusters[1]));
    builder.build(t.top_wings, root, SDSH_TOP_WING, SDSH_TOP_WING, first_taken ? 3 : 1);
    builder.build(t.bottom_wings, root, SDSH_BOTTOM_WING, SDSH_BOTTOM_WING, 3);
}

// ---- the whole ship

static void set_dock_point(SDSHT_ship_temp& t) {
    MTT_vector point = {};
    if (is_present(t.cockpit)) {
        point = {0, t.neck.y_skew, t.cockpit.z};
    } else {
        for (const SDT_cyl_comp* part : {&t.fuselage, &t.fuselage2, &t.fuselage3, &t.fuselage4})
            if (is_present(*part)) point.z = part->z;
    }
    t.ship.dock_point = point;
}

// An engine that no cluster took has no component by which its mesh would be found again.
static void release_unused(const SDSHT_ship& ship, int32_t& mesh) {
    for (const SDSHT_ship_comp& comp : ship.comps)
        if (comp.mesh == mesh) return;
    uint16_t row = uint16_t(mesh);
    sp_release_model(row);
    mesh = row;
}

void sdsh_create_ship_from_temp(SDSHT_ship_temp& t) {
    UT_TRACE("Creating Ship %s", t.ship.name);
    sdsh_free_ship_poly_defs(t.ship);
    t.ship.comp_count = 0;
    t.hull_texture = uint32_t(BM_SHIP_SKIN_SLOT + sdshwn_texture_map);
    t.ship.skin = int32_t(t.hull_texture);
    for (SDSHWPT_weapon_pos& mount : t.ship.mounts) mount = {-1, -1, {}, -1, -1};
    t.ship.style = t.style;

    sdshen_set_exhaust_meshes(t);
    if (t.type != SDSH_TRAIN) {
        sd_empty_work_poly(sd_work_poly, "ENGINES");
        sdshen_create_engine_mesh(t, t.engine);
        sdshen_create_engine_mesh(t, t.booster);
    }
    sd_empty_work_poly(sd_work_poly, "SPACECRAFT");
    if (t.type != SDSH_TRAIN) build_hull_engines(t);
    build_fuselages(t);
    if (t.type != SDSH_TRAIN) build_retro_engines(t);
    if (build_part(t, t.neck, 0, 0, det_front(t) + t.neck.length)) add_part(t, SDSH_NECK, t.neck, NO_MOUNTS);
    build_cockpit(t);
    build_tails(t);
    build_bridge_tower(t);
    build_legs(t);
    build_wings(t);
    if (t.type != SDSH_TRAIN)
        for (int32_t* mesh : {&t.engine.mesh, &t.booster.mesh, &t.retros[0].mesh})
            release_unused(t.ship, *mesh);

    sdsh_det_ship_radius(t);
    t.ship.size = t.hull_radius;
    set_dock_point(t);
    sdsh_scale_ship(t, 2);
    constexpr int ROLE = 3;  // whoever brings the ship into the world fits it again for its own
    sdshwp_fit_ship_weapons(t.ship, ROLE, false);
    sdsh_clear_comp_damage(t.ship);
    sdsh_count_ship_polys(t.ship);
    sdsh_set_comp_damage_limits(t.ship);
    sdsh_det_cargo_capacity(t.ship);
}

void sdsh_move_ship(SDSHT_ship& ship) {
    for (int i = 0; i < BM_SHIP_SKINS; ++i) sdsh_ship_temp.ship.skins[i] = BM_SHIP_SKIN_SLOT + i;
    ship = sdsh_ship_temp.ship;
    ship.type = uint8_t(sdsh_ship_temp.type);
    for (SDSHT_ship_comp& comp : sdsh_ship_temp.ship.comps) comp.mesh = INT_NO_MODEL;
}

SDSHT_keep_design::SDSHT_keep_design()
    : design(sdsh_ship_temp),
      ship_type(sdshwn_ship_type),
      texture_map(sdshwn_texture_map),
      report(sdshwn_ship_info) {
    for (SDSHT_ship_comp& comp : sdsh_ship_temp.ship.comps) comp.mesh = INT_NO_MODEL;
    sdshwn_ship_type = sdshwn_texture_map = 0;
}

SDSHT_keep_design::~SDSHT_keep_design() {
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);  // a bad file leaves a new ship there
    sdsh_ship_temp = design;
    sdshwn_ship_type = ship_type;
    sdshwn_texture_map = texture_map;
    ut_copy_text(sdshwn_ship_info, sizeof sdshwn_ship_info, report.c_str());
}

int sdsh_create_ship_from_file(const char* name, SDSHT_ship& ship) {
    const SDSHT_keep_design keep;
    if (sdsh_load_ship(name)) return 1;
    sdsh_create_ship_from_temp(sdsh_ship_temp);
    sdsh_move_ship(ship);
    return 0;
}

// The mount of the other ship that stands for this one: on the same part, of the same sort, as many such
// before it. A part that has grown or shrunk may have more or fewer; then null.
static const SDSHWPT_weapon_pos* find_twin(const SDSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                           const SDSHT_ship& other) {
    const auto is_alike = [&mount](const SDSHWPT_weapon_pos& m) {
        return m.kind != -1 && m.hull_comp == mount.hull_comp &&
               m.kind / SDSH_TURRET_MOUNT == mount.kind / SDSH_TURRET_MOUNT;
    };
    auto before = std::count_if(ship.mounts, &mount, is_alike);
    for (const SDSHWPT_weapon_pos& m : other.mounts)
        if (is_alike(m) && before-- == 0) return &m;
    return nullptr;
}

bool sdsh_take_places(SDSHT_ship& ship, const SDSHT_ship& built) {
    bool changed = false;
    const auto take = [&changed](auto& value, const auto& from) {
        changed |= memcmp(&value, &from, sizeof value) != 0;
        value = from;
    };
    const auto has_comp = [&ship](int comp) { return comp >= 0 && uint32_t(comp) < ship.comp_count; };
    for (SDSHWPT_weapon_pos& mount : ship.mounts) {
        if (mount.kind == -1 || !has_comp(mount.hull_comp)) continue;
        // How far its part moved: a mount without a twin goes along with that.
        const MTT_vector moved = built.comps[mount.hull_comp].position - ship.comps[mount.hull_comp].position;
        const SDSHWPT_weapon_pos* twin = find_twin(ship, mount, built);
        take(mount.position, twin ? twin->position : mount.position + moved);
        if (has_comp(mount.weapon_comp)) ship.comps[mount.weapon_comp].position = mount.position;
    }
    for (uint32_t i = 0; i < ship.comp_count && !sdsh_is_weapon(ship.comps[i].type); ++i) {
        take(ship.comps[i].position, built.comps[i].position);
        take(ship.comps[i].radius, built.comps[i].radius);
        take(ship.comps[i].scale, built.comps[i].scale);
    }
    take(ship.dock_point, built.dock_point);
    take(ship.size, built.size);
    for (const auto legs : {&SDSHT_ship::front_legs, &SDSHT_ship::rear_legs}) {
        take((ship.*legs).upper_length, (built.*legs).upper_length);
        take((ship.*legs).lower_length, (built.*legs).lower_length);
    }
    return changed;
}

static bool is_shared(int32_t row) {
    for (const HWGNT_gun_def& gun : hwgn_gun_defs)
        if (gun.model_slot == row) return true;
    for (const HWGNBMT_beam_def& beam : hwgnbm_beam_defs)
        if (beam.model_slot == row) return true;
    for (uint16_t flame : sd_thrust_ids)
        if (flame == row) return true;
    return false;
}

void sdsh_free_ship_poly_defs(SDSHT_ship& ship) {
    for (SDSHT_ship_comp& comp : ship.comps) {
        uint16_t row = uint16_t(comp.mesh);
        if (!is_shared(comp.mesh)) sp_release_model(row);
        comp.mesh = INT_NO_MODEL;
    }
}
