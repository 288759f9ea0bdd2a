// ship_rebuild.cpp: builds a ship from the parameters in its template, and copies finished ships.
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
    return cluster.layout >= SDSHEN_RIGHT_WING;
}
static bool exists_on_hull(const SDSHENT_engine_cluster& cluster) {
    return cluster.layout != -1 && !is_on_wing(cluster);
}

// Builds the engines that aren't under wings: a cluster behind the fuselage, or pods at both sides of the
// hull (clusters 0 and 1). Some ships with pods also have a cluster between them (cluster 2).
static void build_hull_engines(SDSHT_ship_temp& ship_template) {
    const auto build = [&ship_template](SDSHENT_engine_cluster& cluster) {
        if (exists_on_hull(cluster)) sdshen_create_engine_cluster(ship_template, cluster);
    };
    SDSHENT_engine_cluster &first = ship_template.clusters[0], &second = ship_template.clusters[1],
                           &third = ship_template.clusters[2];
    first.z = ship_template.base_z;
    first.strut_z = ship_template.base_z + sdsh_find_ship_type(ship_template.type).pod_strut;
    if (first.layout == SDSHEN_LEFT_POD) first.z -= 2.5f;  // pods reach a little further back than the hull
    build(first);
    // If the second cluster isn't under a wing, it is in the right pod: a mirror image of the left pod.
    if (exists_on_hull(second)) {
        second = first;
        second.layout += SDSHEN_RIGHT_POD - SDSHEN_LEFT_POD;
        second.x = -first.x;
        build(second);
    }
    third.z = third.strut_z = ship_template.base_z;
    build(third);
}

// ---- hull

namespace {
enum Mounts {  // which weapon mounts a part gets
    NO_MOUNTS,
    HEAVY_AND_TURRETS,  // a heavy mount below, and turrets if the ship's type has any on this part
    TURRETS,            // turrets if the ship's type has any on this part
    REAR_GUN,           // a fixed gun at the rear end
};
}  // namespace

// Turns the part that was built in sd_part_poly_def into a component, with its weapon mounts.
static void add_part(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& part, Mounts mounts) {
    const int comp = sdshpt_add_part(ship_template, type, part);
    if (mounts == HEAVY_AND_TURRETS)
        sdshwp_add_turret_mount(ship_template, part, comp);  // adds a heavy mount, in spite of its name
    if (mounts == HEAVY_AND_TURRETS || mounts == TURRETS) sdshwp_plan_hull_mounts(ship_template, part, comp);
    if (mounts == REAR_GUN) sdshwp_add_hull_gun_mount(ship_template, part, comp);
    sdshpt_finish_part(ship_template, comp);
}

// Returns whether the ship has the part now. Marks it as absent if it can't be built.
static bool build_part(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& part, double x, double y,
                       double z) {
    if (!is_present(part)) return false;
    part.x = float(x);
    part.y = float(y);
    part.z = float(z);
    const bool is_main_part =
        &part == &ship_template.fuselage || &part == &ship_template.neck || &part == &ship_template.cockpit;
    const bool built = !sdshpt_build_part(ship_template, part);
    // A part whose sizes are all 0 is left out, unless it is a main part.
    if (built && (is_main_part || part.radius > 0)) return true;
    part.type = -1;
    return false;
}

static void build_fuselages(SDSHT_ship_temp& ship_template) {
    double z = ship_template.base_z;
    for (SDT_cyl_comp* part : {&ship_template.fuselage, &ship_template.fuselage2, &ship_template.fuselage3,
                               &ship_template.fuselage4}) {
        z += part->length;
        if (!build_part(ship_template, *part, 0, 0, z)) continue;
        sdshpt_remap_by_style(ship_template, SDSH_HULL_PANEL);
        add_part(ship_template, SDSH_FUSELAGE, *part, HEAVY_AND_TURRETS);
    }
}

// Returns the z at which the neck begins. The fourth fuselage doesn't count: it is the nose of ships without
// a neck.
static double det_front(const SDSHT_ship_temp& ship_template) {
    double z = double(ship_template.fuselage.length) + ship_template.base_z;
    for (const SDT_cyl_comp* part : {&ship_template.fuselage2, &ship_template.fuselage3})
        if (is_present(*part)) z += part->length;
    return z;
}

static double find_front_half_width(const SDSHT_ship_temp& ship_template) {
    double half_width = 0;
    for (const SDT_cyl_comp* part :
         {&ship_template.fuselage, &ship_template.fuselage2, &ship_template.fuselage3})
        if (is_present(*part)) half_width = part->width[SDSH_MIDDLE];
    return half_width;
}

// Retro engines stand on both sides of the third fuselage, or of the foremost if the ship has fewer.
static void build_retro_engines(SDSHT_ship_temp& ship_template) {
    sdshen_create_retro_engine_mesh(ship_template, ship_template.retros[0]);
    const double half_width = find_front_half_width(ship_template);
    // Parts are attached to a fuselage this far behind its front end.
    const double behind_front = fabs(ship_template.fuselage.top_mount_z);
    const MTT_vector& offset = ship_template.retros[0].offset;
    sdshen_add_retro_engines(ship_template, {float(half_width + offset.x), offset.y,
                                             float(det_front(ship_template) - behind_front + offset.z)});
}

static void add_bridge_or_canopy(SDSHT_ship_temp& ship_template) {
    if (ship_template.canopy.kind == SDSH_BRIDGE_CANOPY) {
        sdshpt_add_bridge(ship_template);
        return;
    }
    // If the template describes no canopy, the ship gets one whose size follows from the cockpit.
    if (ship_template.canopy.kind != SDSH_CANOPY) sdshpt_set_canopy_defaults(ship_template);
    sdshpt_add_canopy(ship_template);
}

static void build_cockpit(SDSHT_ship_temp& ship_template) {
    const double neck_front = det_front(ship_template) + ship_template.neck.length;
    const double y = ship_template.neck.y_skew;  // the neck can slope down to the cockpit
    const bool built =
        build_part(ship_template, ship_template.cockpit, 0, y, neck_front + ship_template.cockpit.length);
    if (!built) return;
    add_bridge_or_canopy(ship_template);
    // New ships of the type SDSH_BATTLESHIP have no cockpit. If a template gives them one, it carries no
    // heavy mount.
    const bool heavy_mount = sdsh_find_ship_type(ship_template.type).ship_class == SDSH_WARSHIP &&
                             ship_template.type != SDSH_BATTLESHIP;
    add_part(ship_template, SDSH_COCKPIT, ship_template.cockpit, heavy_mount ? HEAVY_AND_TURRETS : TURRETS);
}

// Builds the two tails. They form a hook under the ship, or above it if tail_flip is set. The upper tail is a
// half circle that begins at the rear of the ship. The lower tail is straight and points ahead.
static void build_tails(SDSHT_ship_temp& ship_template) {
    SDT_cyl_comp &upper = ship_template.upper_tail, &lower = ship_template.lower_tail;
    const double circle_middle_y =  // +y is down
        ship_template.tail_flip ? -upper.bend_x_radius : upper.bend_x_radius;
    if (build_part(ship_template, upper, 0, circle_middle_y, ship_template.base_z))
        add_part(ship_template, SDSH_UPPER_TAIL, upper, NO_MOUNTS);
    // The position of a part is that of its front end.
    const double front = double(lower.length) + ship_template.base_z;
    if (build_part(ship_template, lower, 0, 2 * circle_middle_y, front))
        add_part(ship_template, SDSH_LOWER_TAIL, lower, REAR_GUN);
}

// Builds an upright tower with a wider top. It stands on the main fuselage. On ships of the type
// SDSH_BATTLESHIP it stands on the foremost fuselage, their nose.
static void build_bridge_tower(SDSHT_ship_temp& ship_template) {
    const bool on_nose = ship_template.type == SDSH_BATTLESHIP;
    const SDT_cyl_comp& hull = on_nose ? ship_template.fuselage4 : ship_template.fuselage;
    double z = ship_template.base_z + 0.25 * hull.length;  // on the rear part of the fuselage
    if (on_nose)
        z += double(ship_template.fuselage.length) + ship_template.fuselage2.length +
             ship_template.fuselage3.length;
    if (!build_part(ship_template, ship_template.bridge, 0, -0.8 * hull.height[SDSH_MIDDLE], z)) return;
    const int comp = sdshpt_add_part(ship_template, SDSH_BRIDGE, ship_template.bridge);
    sdsh_add_tower_top(ship_template);
    sdshpt_finish_part(ship_template, comp);
}

// Returns where the right leg of a pair is attached: at the underside of the first fuselage, moved forwards
// by `ahead`, and also moved as the template says (leg.x, leg.y, leg.z).
static MTT_vector det_leg_position(const SDSHT_ship_temp& ship_template, const SDSHT_leg& leg, double ahead) {
    const SDT_cyl_comp& hull = ship_template.fuselage;
    // +y is down. The hull is assumed to reach as far down as up.
    const double half_width = hull.width[SDSH_MIDDLE], underside = hull.height[SDSH_MIDDLE];
    // The end of the leg is hidden in the hull: it lies this far inside the hull's side and underside.
    const double from_side = 0.3 * half_width, from_underside = 0.2 * underside;
    // The leg stands a little behind the wings.
    const double front_to_wings = fabs(hull.top_mount_z), behind_wings = 0.1 * hull.length;
    const double z = double(hull.length) + leg.z + ship_template.base_z - behind_wings - front_to_wings;
    return {float(half_width + leg.x - from_side), float(underside + leg.y - from_underside),
            float(z + ahead)};
}

// The rear legs stand under the first fuselage, and the front legs under the second if the ship has one.
static void build_legs(SDSHT_ship_temp& ship_template) {
    // Clear the state of all legs, even of legs that the ship doesn't have: otherwise a landing would wait
    // until the missing legs are out.
    ship_template.ship.front_legs = ship_template.ship.rear_legs = {};
    const auto build = [&](SDSHPT_legs which, const SDSHT_leg& leg, double ahead) {
        if (!leg.absent)
            sdshpt_rebuild_leg_pair(ship_template, which, det_leg_position(ship_template, leg, ahead));
    };
    const SDT_cyl_comp& second_fuselage = ship_template.fuselage2;
    build(SDSH_FRONT_LEGS, ship_template.front_right_leg,
          is_present(second_fuselage) ? second_fuselage.length : 0);
    build(SDSH_REAR_LEGS, ship_template.rear_right_leg, 0);
}

// ---- wings

namespace {
// Builds pairs of wings, with engines under each wing if the template has them. If two pairs of wings ask for
// the same engines, only the first pair gets them.
struct Wing_builder {
    SDSHT_ship_temp& ship_template;
    bool used[SDSH_CLUSTERS] = {};  // which clusters of engines have been built

    // Builds the engines before the wing: hwsh_find_carrier expects this order in the list of components.
    void build_wing(SDT_wing_comp& wing, uint32_t type, int cluster) {
        SDSHENT_engine_cluster& engines = ship_template.clusters[cluster];
        const bool has_engines = is_on_wing(engines) && !used[cluster];
        if (has_engines) {
            // The engines begin at the origin: sdshen_add_wing_engine moves them to the wing later.
            engines.x = engines.y = engines.z = engines.strut_z = 0;
            sdshen_create_engine_cluster(ship_template, engines);
            used[cluster] = true;
        }
        if (sdshpt_build_part(ship_template, wing)) return;
        sdshpt_remap_by_style(ship_template, SDSH_WING_PANEL);
        const int comp = sdshpt_add_part(ship_template, type, wing);
        sdsh_add_wing_gun_mount(ship_template, wing, comp);
        sdshpt_finish_part(ship_template, comp);
        if (has_engines) sdshen_add_wing_engine(ship_template, wing, engines);
    }

    // Builds the right wing from the parameters in pair[0], and its mirror image, whose parameters are stored
    // in pair[1]. `cluster` is the index of the engines under the right wing; the left wing gets the next
    // cluster.
    void build_if_present(SDT_wing_comp (&pair)[2], const MTT_vector& position, uint32_t right_type,
                          uint32_t left_type, int cluster) {
        SDT_wing_comp &right = pair[0], &left = pair[1];
        if (right.wing_type == -1) return;
        right.x = position.x;
        right.y = position.y;
        right.z = position.z + right.mount_z;
        build_wing(right, right_type, cluster);
        left = right;
        left.mirror = 1;
        left.x = -right.x;
        build_wing(left, left_type, cluster + 1);
    }
    void build_if_present(SDT_wing_comp (&pair)[2], const MTT_vector& position, uint32_t type, int cluster) {
        build_if_present(pair, position, type, type, cluster);
    }
};
}  // namespace

// Indices in SDSHT_ship_temp::clusters: the engines under the right wing of the first and of the second pair.
constexpr int FIRST_ENGINES = 1, SECOND_ENGINES = 3;

// Returns the point of the fin at which wings are attached.
static MTT_vector build_fin(SDSHT_ship_temp& ship_template) {
    SDT_wing_comp& fin = ship_template.fin;
    MTT_vector wing_point = {};
    if (fin.wing_type == -1) return wing_point;
    fin.x = fin.y = 0;
    fin.z = ship_template.base_z + fin.mount_z;
    if (sdshpt_build_part(ship_template, fin)) return wing_point;
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, SDSH_FIN, fin));
    sdsh_det_fin_wing_pos(fin, wing_point);
    return wing_point;
}

static void build_flapping_wings(Wing_builder& builder, const MTT_vector& hub, bool jointed) {
    SDSHT_ship_temp& ship_template = builder.ship_template;
    builder.build_if_present(ship_template.rotors, hub, SDSH_FLAPPING_WING, SDSH_LEFT_FLAPPING_WING,
                             FIRST_ENGINES);
    if (jointed) {
        const MTT_vector tip = {ship_template.rotors[0].span, 0, hub.z};
        builder.build_if_present(ship_template.rotors2, tip, SDSH_RIGHT_WING_TIP, SDSH_LEFT_WING_TIP,
                                 SECOND_ENGINES);
    } else {
        // The types are swapped, so that the second pair goes up while the first goes down.
        builder.build_if_present(ship_template.rotors2, hub, SDSH_LEFT_FLAPPING_WING, SDSH_FLAPPING_WING,
                                 SECOND_ENGINES);
    }
}

static void build_moving_wings(Wing_builder& builder) {
    SDSHT_ship_temp& ship_template = builder.ship_template;
    const SDSHT_moving_wings moving = sdsh_find_ship_type(ship_template.type).moving_wings;
    const MTT_vector hub = {0, 0, ship_template.base_z};
    if (moving >= SDSH_TWO_FLAP) {  // all types with flapping wings
        build_flapping_wings(builder, hub, moving == SDSH_JOINTED);
        return;
    }
    const uint32_t second_type = moving == SDSH_COUNTER_ROTORS ? SDSH_COUNTER_BLADE : SDSH_CROSSED_BLADE;
    // New ships whose wings are all fixed have no rotors either: then this builds nothing.
    builder.build_if_present(ship_template.rotors, hub, SDSH_ROTOR, FIRST_ENGINES);
    builder.build_if_present(ship_template.rotors2, hub, second_type, SECOND_ENGINES);
}

// Fixed wings are attached to the second fuselage, or to the first if the ship has only one.
static MTT_vector det_wing_root(const SDSHT_ship_temp& ship_template) {
    const SDT_cyl_comp& hull = ship_template.fuselage;
    double z = double(hull.length) + ship_template.base_z - fabs(hull.top_mount_z);
    if (is_present(ship_template.fuselage2)) z += ship_template.fuselage2.length;
    // 7 / 8: the end of the wing is hidden in the hull.
    return {float(hull.width[SDSH_MIDDLE] * 7 / 8.0), 0, float(z)};
}

static void build_fixed_wings(Wing_builder& builder) {
    SDSHT_ship_temp& ship_template = builder.ship_template;
    const MTT_vector root = det_wing_root(ship_template);
    // The first engines can be in use already: under moving wings, or in pods beside the hull. Then the top
    // wings get the second engines, and the bottom wings none, because build_wing uses no engines twice.
    const SDSHENT_engine_cluster& first = ship_template.clusters[FIRST_ENGINES];
    const bool first_taken = builder.used[FIRST_ENGINES] || exists_on_hull(first);
    builder.build_if_present(ship_template.top_wings, root, SDSH_TOP_WING,
                             first_taken ? SECOND_ENGINES : FIRST_ENGINES);
    builder.build_if_present(ship_template.bottom_wings, root, SDSH_BOTTOM_WING, SECOND_ENGINES);
}

static void build_wings(SDSHT_ship_temp& ship_template) {
    const MTT_vector on_fin = build_fin(ship_template);
    Wing_builder builder{ship_template};
    build_moving_wings(builder);
    builder.build_if_present(ship_template.fin_wings, on_fin, SDSH_FIN_WING, SECOND_ENGINES);
    build_fixed_wings(builder);
}

// ---- the whole ship

static void set_dock_point(SDSHT_ship_temp& ship_template) {
    MTT_vector point = {};
    if (is_present(ship_template.cockpit)) {
        point = {0, ship_template.neck.y_skew, ship_template.cockpit.z};
    } else {
        for (const SDT_cyl_comp* part : {&ship_template.fuselage, &ship_template.fuselage2,
                                         &ship_template.fuselage3, &ship_template.fuselage4})
            if (is_present(*part)) point.z = part->z;  // the foremost part is the last one in the list
    }
    ship_template.ship.dock_point = point;
}

// Deletes the model of an engine if no component uses it. Other models are deleted together with the
// components that use them.
static void release_unused(const SDSHT_ship& ship, int32_t& mesh) {
    for (const SDSHT_ship_comp& comp : ship.comps)
        if (comp.mesh == mesh) return;
    uint16_t row = uint16_t(mesh);
    sp_release_model(row);
    mesh = row;
}

// The ship gets its skin and style here.
static void empty_ship(SDSHT_ship_temp& ship_template) {
    sdsh_free_ship_poly_defs(ship_template.ship);
    ship_template.ship.comp_count = 0;
    ship_template.hull_texture = uint32_t(BM_SHIP_SKIN_SLOT + sdshwn_texture_map);
    ship_template.ship.skin = int32_t(ship_template.hull_texture);
    for (SDSHWPT_weapon_pos& mount : ship_template.ship.mounts)
        mount = {.kind = -1, .weapon = -1, .position = {}, .hull_comp = -1, .weapon_comp = -1};
    ship_template.ship.style = ship_template.style;
}

static void build_hull(SDSHT_ship_temp& ship_template) {
    const bool has_engines = ship_template.type != SDSH_TRAIN;
    sdshen_set_exhaust_meshes(ship_template);
    if (has_engines) {  // all engines of a kind share one model
        sd_empty_work_poly(sd_work_poly, "ENGINES");
        sdshen_create_engine_mesh(ship_template, ship_template.engine);
        sdshen_create_engine_mesh(ship_template, ship_template.booster);
    }
    sd_empty_work_poly(sd_work_poly, "SPACECRAFT");
    if (has_engines) build_hull_engines(ship_template);
    build_fuselages(ship_template);
    if (has_engines) build_retro_engines(ship_template);
    if (build_part(ship_template, ship_template.neck, 0, 0,
                   det_front(ship_template) + ship_template.neck.length))
        add_part(ship_template, SDSH_NECK, ship_template.neck, NO_MOUNTS);
    build_cockpit(ship_template);
    build_tails(ship_template);
    build_bridge_tower(ship_template);
    build_legs(ship_template);
    build_wings(ship_template);
    if (!has_engines) return;
    // If the layout of the main engines is unknown, the ship may have none: delete their models.
    for (int32_t* mesh :
         {&ship_template.engine.mesh, &ship_template.booster.mesh, &ship_template.retros[0].mesh})
        release_unused(ship_template.ship, *mesh);
}

void sdsh_create_ship_from_temp(SDSHT_ship_temp& ship_template) {
    UT_TRACE("Creating Ship %s", ship_template.ship.name);
    empty_ship(ship_template);
    build_hull(ship_template);
    sdsh_det_ship_radius(ship_template);
    ship_template.ship.size = ship_template.hull_radius;
    set_dock_point(ship_template);
    constexpr float FINAL_SCALE = 2;  // templates describe ships at half their size
    sdsh_scale_ship(ship_template, FINAL_SCALE);
    // Fit the weapons after scaling the ship, because weapons keep their size. They are only for show: a ship
    // that enters the world gets new ones.
    constexpr int LASERS_AND_RAIL_GUNS = 3;
    constexpr bool ALIEN_WEAPONS = false;
    sdshwp_fit_ship_weapons(ship_template.ship, LASERS_AND_RAIL_GUNS, ALIEN_WEAPONS);
    sdsh_clear_comp_damage(ship_template.ship);
    sdsh_count_ship_polys(ship_template.ship);
    sdsh_set_comp_damage_limits(ship_template.ship);
    sdsh_det_cargo_capacity(ship_template.ship);
}

void sdsh_move_ship(SDSHT_ship& ship) {
    // Every ship can have all skins, whatever its file says.
    for (int i = 0; i < BM_SHIP_SKINS; ++i) sdsh_ship_temp.ship.skins[i] = BM_SHIP_SKIN_SLOT + i;
    ship = sdsh_ship_temp.ship;
    ship.type = uint8_t(sdsh_ship_temp.type);
    // `ship` owns the models now.
    for (SDSHT_ship_comp& comp : sdsh_ship_temp.ship.comps) comp.mesh = INT_NO_MODEL;
}

// Saves the design. Its models now belong to the saved copy, so sdsh_ship_temp must not delete them.
SDSHT_keep_design::SDSHT_keep_design()
    : design(sdsh_ship_temp),
      ship_type(sdshwn_ship_type),
      texture_map(sdshwn_texture_map),
      report(sdshwn_ship_info) {
    for (SDSHT_ship_comp& comp : sdsh_ship_temp.ship.comps) comp.mesh = INT_NO_MODEL;
    // The other ship mustn't depend on what the player has chosen in the ship designer.
    sdshwn_ship_type = sdshwn_texture_map = 0;
}

SDSHT_keep_design::~SDSHT_keep_design() {
    sdsh_free_ship_poly_defs(sdsh_ship_temp.ship);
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

// Returns the mount of the ship `other` that corresponds to this mount of `ship`. Both stand on the same
// component and are of the same sort: fixed gun, turret or heavy mount. If a component has several such
// mounts, their order decides.
static const SDSHWPT_weapon_pos* find_same_mount(const SDSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                                 const SDSHT_ship& other) {
    // Kinds of mounts are numbered in tens: 0 for fixed guns, 10 for turrets, 20 for heavy mounts.
    const auto is_alike = [&mount](const SDSHWPT_weapon_pos& m) {
        return m.kind != -1 && m.hull_comp == mount.hull_comp &&
               m.kind / SDSH_TURRET_MOUNT == mount.kind / SDSH_TURRET_MOUNT;
    };
    auto before = std::count_if(ship.mounts, &mount, is_alike);  // number of similar mounts before `mount`
    for (const SDSHWPT_weapon_pos& m : other.mounts)
        if (is_alike(m) && before-- == 0) return &m;
    return nullptr;
}

void sdsh_update_to_template(SDSHT_ship& ship, const SDSHT_ship& built) {
    for (SDSHWPT_weapon_pos& mount : ship.mounts) {
        if (mount.kind == -1) continue;
        if (!sdsh_has_comp(ship, mount.hull_comp)) continue;
        // If `built` doesn't have this mount, move the mount together with the component on which it stands.
        const MTT_vector moved = built.comps[mount.hull_comp].position - ship.comps[mount.hull_comp].position;
        const SDSHWPT_weapon_pos* same = find_same_mount(ship, mount, built);
        mount.position = same ? same->position : mount.position + moved;
        // On a smaller hull the mount keeps its size class, because it may carry a weapon that needs it.
        if (same) mount.kind = std::max(mount.kind, same->kind);
        if (sdsh_has_comp(ship, mount.weapon_comp)) ship.comps[mount.weapon_comp].position = mount.position;
    }
    // `ship` and `built` have the same components in the same order, except for the weapons, which come last.
    // Weapons keep their size.
    for (uint32_t i = 0; i < ship.comp_count && !sdsh_is_weapon(ship.comps[i].type); ++i) {
        ship.comps[i].position = built.comps[i].position;
        ship.comps[i].radius = built.comps[i].radius;
        ship.comps[i].scale = built.comps[i].scale;
    }
    ship.max_speed = built.max_speed;
    ship.max_acceleration = built.max_acceleration;
    ship.max_deceleration = built.max_deceleration;
    ship.turn_rate = built.turn_rate;
    ship.cargo_capacity = built.cargo_capacity;
    ship.dock_point = built.dock_point;
    ship.size = built.size;
    for (const auto legs : {&SDSHT_ship::front_legs, &SDSHT_ship::rear_legs}) {
        (ship.*legs).upper_length = (built.*legs).upper_length;
        (ship.*legs).lower_length = (built.*legs).lower_length;
    }
}

// Returns whether this model is a gun, a beam weapon or a flame: all ships share these models.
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
