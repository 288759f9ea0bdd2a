// The parts of ships: engines, cockpits, legs and weapon mounts.
#include <algorithm>
#include <cmath>
#include <set>

#include "device/picture/bmp_list.h"
#include "mesh/vertices.h"
#include "shipgen/sys_ship_engine_design.h"
#include "shipgen/sys_ship_part_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

struct ship_parts : Shipyard {
    // The parameters from which a ship is built. ship_template.ship is the ship itself.
    SDSHT_ship_temp& ship_template = sdsh_ship_temp;
    void SetUp() override { start_empty_ship(); }
    // Starts a new ship, which has no components yet. Builds only the models of an engine and of a booster (a
    // larger engine): all engines that a test adds later will show these models.
    void start_empty_ship() {
        sdsh_free_ship_poly_defs(ship_template.ship);
        ship_template = {};
        sdsh_clear_design_params(ship_template);
        sdshen_set_exhaust_meshes(ship_template);
        ship_template.hull_texture = BM_SHIP_SKIN_SLOT;
        ship_template.segments = 10;
        ship_template.engine = {
            .kind = 0, .width = 1, .length = 5, .radius = 0, .mesh = INT_NO_MODEL, .damage_limit = 1};
        ship_template.booster = ship_template.engine;
        ship_template.booster.width = 2;
        ship_template.booster.length = 10;
        sdshen_create_engine_mesh(ship_template, ship_template.engine);
        sdshen_create_engine_mesh(ship_template, ship_template.booster);
    }
    SDSHT_ship_comp& comp(int i) { return ship_template.ship.comps[i]; }
    // Returns the box around the model of component `i`.
    SDT_box bounds(int i) { return sd_det_poly_def_bounds(*sp_find_model(uint16_t(comp(i).mesh))); }
    // Returns how many components of this type the ship has.
    int count(uint32_t type) const {
        int found = 0;
        for (uint32_t i = 0; i < ship_template.ship.comp_count; ++i)
            found += ship_template.ship.comps[i].type == type;
        return found;
    }
    static constexpr float HALF_WIDTH = 4;  // of all hull parts in these tests
    static SDT_cyl_comp cylinder(int profile, float length) {
        SDT_cyl_comp part;
        part.segments = 10;
        part.type = profile;
        part.distortion = SD_WIDTH;
        for (float* sizes : {part.width, part.height, part.depth})
            sizes[0] = sizes[1] = sizes[2] = HALF_WIDTH;
        part.length = part.top_length = part.bottom_length = length;
        return part;
    }
    static constexpr float COCKPIT_LENGTH = 4;
    // Builds a cockpit in sd_part_poly_def, with this number of segments around its axis. Returns the number
    // of its faces.
    int build_cockpit(int segments) {
        ship_template.segments = segments;
        ship_template.cockpit = cylinder(SDSH_COCKPIT_PROFILE, COCKPIT_LENGTH);
        ship_template.cockpit.segments = segments;
        sdshpt_scale_front_like_middle(ship_template.cockpit);  // as in the game
        EXPECT_EQ(sdshpt_build_part(ship_template, ship_template.cockpit), 0);
        return sd_part_poly_def.face_count;
    }
};

// A cluster of engines consists of normal engines and boosters, which are larger. Behind each engine is a
// flame, and a cowling surrounds the cluster. If the cluster is a pod beside the hull, a strut holds it.
// `layout` says how the engines are arranged.
TEST_F(ship_parts, each_layout_of_engines_has_its_known_parts_and_size) {
    const struct {
        int32_t layout;
        int engines, boosters, struts;
        float half_width, up, down;  // size of the cluster: to each side, above and below its middle
    } cases[] = {{0, 5, 2, 0, 6, 2, 3},           {1, 6, 2, 0, 4, 3, 3},
                 {2, 4, 3, 0, 6, 2, 4},           {3, 4, 4, 0, 4, 6, 6.4f},
                 {10, 2, 1, 1, 3.6f, 2.2f, 2.2f}, {20, 2, 1, 1, 3.6f, 2.2f, 2.2f},
                 {50, 2, 1, 0, 3.6f, 2.2f, 2.2f}, {60, 2, 1, 0, 3.6f, 2.2f, 2.2f}};
    for (const auto& c : cases) {
        start_empty_ship();
        SDSHENT_engine_cluster& cluster = ship_template.clusters[0];
        cluster.layout = c.layout;
        cluster.strut_z = 30;
        sdshen_create_engine_cluster(ship_template, cluster);
        EXPECT_EQ(count(SDSH_ENGINE), c.engines) << c.layout;
        EXPECT_EQ(count(SDSH_FLAME), c.engines) << c.layout;
        EXPECT_EQ(count(SDSH_BOOSTER), c.boosters) << c.layout;
        EXPECT_EQ(count(SDSH_BOOSTER_FLAME), c.boosters) << c.layout;
        EXPECT_EQ(count(SDSH_COWLING), 1) << c.layout;
        EXPECT_EQ(count(SDSH_ENGINE_MOUNTING), c.struts) << c.layout;
        EXPECT_FLOAT_EQ(cluster.half_width, c.half_width) << c.layout;
        EXPECT_FLOAT_EQ(cluster.up_height, c.up) << c.layout;
        EXPECT_FLOAT_EQ(cluster.down_height, c.down) << c.layout;
        std::set<std::pair<float, float>> places;
        for (uint32_t i = 0; i + 1 < ship_template.ship.comp_count; ++i) {
            const SDSHT_ship_comp &engine = comp(int(i)), &flame = comp(int(i) + 1);
            if (engine.type != SDSH_ENGINE && engine.type != SDSH_BOOSTER) continue;
            const bool is_new = places.insert({engine.position.x, engine.position.y}).second;
            EXPECT_TRUE(is_new) << "two engines at the same position, layout " << c.layout;
            EXPECT_FLOAT_EQ(engine.position.z, -1);
            // A flame is as wide as its engine, and begins at the engine's rear end.
            const SDSHENT_engine& size =
                engine.type == SDSH_ENGINE ? ship_template.engine : ship_template.booster;
            EXPECT_EQ(flame.mesh, ship_template.flame_rows[0]);
            EXPECT_FLOAT_EQ(flame.scale, size.width);
            EXPECT_FLOAT_EQ(flame.position.z, -1 - size.length);
        }
    }
}

// The strut leads from the pod forwards and inwards to the axis of the hull.
TEST_F(ship_parts, a_strut_reaches_from_an_engine_pod_to_the_hull) {
    SDSHENT_engine_cluster& pod = ship_template.clusters[0];
    pod = {};
    pod.layout = SDSHEN_LEFT_POD;
    pod.x = -40;
    pod.y = -16;
    pod.strut_z = 30;  // where the strut meets the hull, ahead of the pod
    sdshen_create_engine_cluster(ship_template, pod);
    const int strut = pod.mounting.component;
    EXPECT_EQ(comp(strut).type, SDSH_ENGINE_MOUNTING);
    EXPECT_FLOAT_EQ(pod.mounting.length, 30);
    const SDT_box box = bounds(strut);
    EXPECT_GT(comp(strut).position.x + box.max_x, 0)
        << "the strut reaches into the hull, whose axis is at x = 0";
    // In the strut's own model, the end in the hull is at z = 0, and the end at the pod at z = -30.
    EXPECT_FLOAT_EQ(box.min_z, -30);
    EXPECT_EQ(box.max_z, 0);
}

// Builds a cluster of engines, and lets the game move it to its place under a wing. Tries this with right and
// left wings of all types. If the type of the wing is unknown, the engines stay where they are.
TEST_F(ship_parts, engines_of_a_wing_lie_within_the_wing) {
    for (int type = 0; type < SD_WING_TYPES; ++type)
        for (int mirror : {0, 1}) {
            start_empty_ship();
            SDSHENT_engine_cluster& engines = ship_template.clusters[1];
            engines.layout = SDSHEN_RIGHT_WING;
            sdshen_create_engine_cluster(ship_template, engines);
            const float engine_x = comp(engines.engines[1]).position.x;
            constexpr float ROOT = 5, SPAN = 60;  // where the wing begins beside the ship's axis; its length
            SDT_wing_comp wing;
            wing.wing_type = type;
            wing.span = SPAN;
            wing.chord = 20;
            wing.mirror = mirror;
            wing.x = mirror ? -ROOT : ROOT;
            ASSERT_EQ(sdshpt_build_part(ship_template, wing), 0);
            const int at = sdshpt_add_part(ship_template, SDSH_TOP_WING, wing);
            sdshpt_finish_part(ship_template, at);
            sdshen_add_wing_engine(ship_template, wing, engines);
            // The engines must lie between the wing's tip and a point a quarter of the way out from its root.
            const float from_axis = mirror ? -engines.x : engines.x;
            EXPECT_GT(from_axis, ROOT + SPAN / 4) << type;
            EXPECT_LE(from_axis, ROOT + SPAN + 0.01f) << type;
            EXPECT_LT(engines.z, 0) << type;
            EXPECT_GT(engines.z, -40) << type;
            // All components of the cluster must have moved with it: the engines, the flames (each comes
            // after its engine in the list) and the cowling.
            EXPECT_FLOAT_EQ(comp(engines.engines[1]).position.x, engine_x + engines.x) << type;
            EXPECT_FLOAT_EQ(comp(engines.boosters[0] + 1).position.z,
                            engines.z - 1 - ship_template.booster.length)
                << type;
            EXPECT_FLOAT_EQ(comp(engines.cowling.component).position.x, engines.x) << type;
        }
    SDT_wing_comp unknown;
    unknown.wing_type = SD_WING_TYPES;
    const float x = ship_template.clusters[1].x;
    sdshen_add_wing_engine(ship_template, unknown, ship_template.clusters[1]);
    EXPECT_EQ(ship_template.clusters[1].x, x);
}

TEST_F(ship_parts, a_cockpit_gets_a_canopy_on_top) {
    const struct { int segments, canopy_faces; } cases[] = {{3, 18}, {5, 24}, {10, 48}, {20, 108}};
    const auto det_top = [] {  // returns y of the highest vertex; -y is up
        return sd_det_vertex_bounds(sd_part_poly_def.vertex_count, sd_part_poly_def.vertices).min_y;
    };
    for (const auto& c : cases) {
        const int cockpit_faces = build_cockpit(c.segments);
        const float top = det_top();
        sdshpt_set_canopy_defaults(ship_template);
        EXPECT_FLOAT_EQ(ship_template.canopy.z, -COCKPIT_LENGTH / 2) << "begins in the middle of the cockpit";
        EXPECT_FLOAT_EQ(ship_template.canopy.length, COCKPIT_LENGTH / 2);
        EXPECT_FLOAT_EQ(ship_template.canopy.middle_length, 1.3f * COCKPIT_LENGTH / 2)
            << "moves the highest point back";
        sdshpt_add_canopy(ship_template);
        EXPECT_EQ(sd_part_poly_def.face_count - cockpit_faces, c.canopy_faces) << c.segments;
        EXPECT_LT(det_top(), top) << "the canopy is higher than the cockpit";
    }
}

TEST_F(ship_parts, a_bridge_has_the_same_faces_on_every_cockpit) {
    for (const int segments : {3, 5, 10, 20}) {
        const int cockpit_faces = build_cockpit(segments);
        sdshpt_set_bridge_defaults(ship_template);
        sdshpt_add_bridge(ship_template);
        EXPECT_EQ(sd_part_poly_def.face_count - cockpit_faces, 30) << segments;
    }
}

// The skin of a ship would be distorted on triangles, and on quads that lie at y = 0. So these faces show a
// single pixel of the skin, (142, 0), at all their corners.
TEST_F(ship_parts, triangles_and_level_quads_get_a_plain_colour) {
    static SDT_poly_def part;
    part.vertex_count = 5;  // the first four lie at y = 0
    part.vertices[4].y = -1;
    const struct {
        uint8_t vertex_count;
        uint32_t corners[4];
        bool plain;
    } cases[] = {
        {3, {0, 1, 4, 4}, true}, {4, {0, 1, 2, 3}, true}, {4, {0, 1, 2, 4}, false}, {4, {4, 1, 2, 3}, false}};
    part.face_count = int(std::size(cases));
    for (int i = 0; i < part.face_count; ++i) {
        part.faces[i].vertex_count = cases[i].vertex_count;
        std::ranges::copy(cases[i].corners, part.faces[i].corners);
        std::ranges::fill(part.faces[i].texels, SDT_texel{10, 20});
    }
    sdshpt_fix_flat_face_tex(part);
    for (int i = 0; i < part.face_count; ++i)
        for (const auto& [u, v] : part.faces[i].texels) {
            EXPECT_EQ(u, cases[i].plain ? 142 : 10) << i;
            EXPECT_EQ(v, cases[i].plain ? 0 : 20) << i;
        }
}

// A pair of landing legs has six components: first the right and left upper leg, then the right and left
// lower leg, then both feet. Their sizes and positions are fixed shares of the fuselage's half width and
// length. A ship whose tail hangs low has legs that are 1.2 times as long.
TEST_F(ship_parts, legs_stand_in_pairs_below_the_hull) {
    constexpr int FRONT = 1, REAR = 7;  // first components of the two pairs; component 0 is the fuselage
    constexpr float LENGTH = 50;        // of the fuselage
    for (bool low_tail : {false, true}) {
        start_empty_ship();
        ship_template.fuselage = cylinder(SDSH_FIGHTER_HULL_PROFILE, LENGTH);
        sdshpt_add_cylinder(ship_template, SDSH_FUSELAGE, ship_template.fuselage);
        if (low_tail) ship_template.lower_tail = cylinder(SDSH_TUBE_PROFILE, 10);
        sdshpt_create_leg_pair(ship_template, SDSH_FRONT_LEGS, 0);
        sdshpt_create_leg_pair(ship_template, SDSH_REAR_LEGS, -20);
        ASSERT_EQ(ship_template.ship.comp_count, 1u + 12);
        for (int i = FRONT; i < REAR + 6; i += 2) {
            const SDSHT_ship_comp &right = comp(i), &left = comp(i + 1);
            // The types have consecutive numbers: SDSH_FRONT_UPPER_LEG, SDSH_FRONT_LOWER_LEG and so on.
            EXPECT_EQ(right.type, SDSH_FRONT_UPPER_LEG + uint32_t(i) / 2);
            EXPECT_EQ(left.type, right.type);
            EXPECT_FLOAT_EQ(right.position.x, 0.7f * HALF_WIDTH);
            EXPECT_FLOAT_EQ(left.position.x, -0.7f * HALF_WIDTH);
            EXPECT_GT(right.position.y, 0);  // below the middle of the hull
            EXPECT_EQ(left.position.z, right.position.z);
        }
        EXPECT_FLOAT_EQ(comp(REAR).position.z, comp(FRONT).position.z - 20);
        const float stretch = low_tail ? 1.2f : 1;
        EXPECT_FLOAT_EQ(ship_template.ship.front_legs.upper_length, 0.4f * LENGTH * stretch);
        EXPECT_FLOAT_EQ(ship_template.ship.rear_legs.lower_length, 0.5f * LENGTH * stretch);
        EXPECT_EQ(ship_template.ship.front_legs.angle_limit, 60'000);  // the legs can turn by 60 degrees
        const SDT_box foot = bounds(FRONT + 4);
        EXPECT_GE(foot.min_y, 0);  // the foot lies below the end of the leg (y points down)
        EXPECT_FLOAT_EQ(foot.max_z - foot.min_z, 0.3f * 0.5f * LENGTH * stretch)
            << "0.3 times as long as the lower leg";
    }
}

// A weapon mount is a place for a weapon. Three functions add mounts to a part of the hull:
// - sdshwp_add_turret_mount adds one for a heavy weapon, despite its name.
// - sdshwp_add_hull_gun_mount adds one for a fixed gun.
// - sdshwp_plan_hull_mounts adds two for turrets.
// The kind of a mount is its size class, from 0, plus 10 for turrets and 20 for heavy weapons; -1 is no
// mount.
TEST_F(ship_parts, the_size_of_a_part_decides_its_weapon_mounts) {
    // Builds a hull part with this profile for a ship of this type, and calls `add` to put weapon mounts on
    // it. Returns the kind of the first mount.
    const auto kind_of = [&](const auto& add, int ship_type, int profile, float length) {
        start_empty_ship();
        ship_template.type = ship_type;
        SDT_cyl_comp part = cylinder(profile, length);
        sdshpt_build_part(ship_template, part);
        add(ship_template, part, sdshpt_add_part(ship_template, SDSH_FUSELAGE, part));
        return int(ship_template.ship.mounts[0].kind);
    };
    const struct {
        float length;          // length of the hull part
        int heavy, gun, pair;  // expected kinds of the mounts for a heavy weapon, a fixed gun and two turrets
    } sizes[] = {{12.9f, 20, 0, -1}, {13, 20, 0, 10},  {14.9f, 20, 0, 10}, {15, 21, 1, 11}, {25, 22, 2, 12},
                 {35, 23, 3, 12},    {50, 24, 4, 13},  {65, 25, 5, 14},    {85, 25, 6, 16}, {100, 25, 7, 17},
                 {114, 25, 7, 17},   {115, 25, 7, 18}, {120, 25, 8, 18}};
    for (const auto& s : sizes) {
        EXPECT_EQ(kind_of(sdshwp_add_turret_mount, 0, 10, s.length), s.heavy) << s.length;
        EXPECT_EQ(kind_of(sdshwp_add_hull_gun_mount, 0, 30, s.length), s.gun) << s.length;
        EXPECT_EQ(kind_of(sdshwp_plan_hull_mounts, 3, 11, s.length), s.pair) << s.length;
    }
    // Only some types of ships have a pair of turrets, and only on parts with certain shapes (profiles).
    const struct {
        int type, profile;
        bool pair, sides;  // are there turrets? are they at the sides (otherwise above and below)?
    } hulls[] = {{0, 10, false, false}, {2, 15, true, true},   {2, 11, false, false}, {4, 11, true, false},
                 {4, 15, true, true},   {42, 40, true, true},  {42, 41, true, true},  {43, 11, true, false},
                 {6, 11, false, false}, {41, 11, true, false}, {3, 15, false, false}};
    for (const auto& h : hulls) {
        EXPECT_EQ(kind_of(sdshwp_plan_hull_mounts, h.type, h.profile, 50) != -1, h.pair) << h.type;
        EXPECT_EQ(ship_template.ship.mounts[0].position.x != 0, h.sides) << h.type;
    }
    constexpr int TRAIN = 6;  // a type of ship that is never armed
    EXPECT_EQ(kind_of(sdshwp_add_turret_mount, TRAIN, 30, 50), -1);

    // Each wing has a mount for a fixed gun. The wing's type and width decide the kind of the mount.
    const struct {
        int wing_type;
        float width;
        int kind;  // expected kind of the mount
    } wings[] = {{0, 5.9f, 0}, {0, 6, 1}, {3, 39.9f, 7}, {4, 40, 8}, {5, 42, 6}, {6, 42, 5}, {7, 42, 5}};
    for (const auto& w : wings) {
        start_empty_ship();
        SDT_wing_comp wing;
        wing.wing_type = w.wing_type;
        wing.span = 80;
        wing.chord = w.width;
        sdshpt_build_part(ship_template, wing);
        sdsh_add_wing_gun_mount(ship_template, wing, sdshpt_add_part(ship_template, SDSH_TOP_WING, wing));
        EXPECT_EQ(ship_template.ship.mounts[0].kind, w.kind) << w.wing_type << " " << w.width;
        EXPECT_GT(ship_template.ship.mounts[0].position.x, 20) << w.wing_type;
    }
}

// The game places weapons as if a hull were equally thick everywhere. If the hull were much thinner at a
// weapon, the weapon would float beside it.
TEST_F(ship_parts, a_hull_has_its_full_size_where_weapons_stand) {
    for (int profile : {SDSH_FIGHTER_HULL_PROFILE, SDSH_LARGE_HULL_PROFILE, SDSH_NOSED_HULL_PROFILE,
                        SDSH_TUBE_PROFILE, SDSH_COCKPIT_PROFILE, SDSH_COCKPIT2_PROFILE}) {
        SDT_cyl_comp hull = cylinder(profile, 50);
        sdshpt_scale_front_like_middle(hull);  // by the same factor, so the front end stays narrower
        ASSERT_EQ(sdshpt_build_part(ship_template, hull), 0);
        for (float mount : {hull.top_mount_z, hull.bottom_mount_z}) {
            float lowest = 0;  // the greatest y of a vertex at this z; +y is down
            for (int i = 0; i < sd_part_poly_def.vertex_count; ++i) {
                const MTT_vector& v = sd_part_poly_def.vertices[i];
                if (v.z == mount) lowest = std::max(lowest, v.y);
            }
            EXPECT_GT(lowest, 0.93f * hull.depth[SDSH_MIDDLE]) << profile << " at " << mount;
        }
    }
}

// A ship can have 50 weapon mounts and 100 components. Tries to add more.
TEST_F(ship_parts, full_lists_of_mounts_and_components_take_no_more) {
    Own_folder folder;
    Error_log errors;
    SDT_cyl_comp part = cylinder(SDSH_FIGHTER_HULL_PROFILE, 50);
    sdshpt_build_part(ship_template, part);
    const int hull = sdshpt_add_part(ship_template, SDSH_FUSELAGE, part);
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) sdshwp_add_turret_mount(ship_template, part, hull);
    const SDSHWPT_weapon_pos first = ship_template.ship.mounts[0];
    EXPECT_EQ(errors.text().find("free Weapon position"), std::string::npos);
    // All mounts are in use now. Adding another must not overwrite the first. Add a smaller one, for a
    // shorter part of the hull, so that the difference would be seen.
    part.length = 10;
    sdshwp_add_turret_mount(ship_template, part, hull);
    EXPECT_EQ(memcmp(&first, &ship_template.ship.mounts[0], sizeof first), 0);
    EXPECT_NE(errors.text().find("Unable to find a free Weapon position"), std::string::npos);

    // Add far more engines and legs than a ship can have. The hull, its first component, must stay.
    for (int i = 0; i < 20; ++i) {
        ship_template.clusters[0].layout = 0;
        sdshen_create_engine_cluster(ship_template, ship_template.clusters[0]);
        sdshpt_create_leg_pair(ship_template, SDSH_FRONT_LEGS, 0);
    }
    EXPECT_EQ(ship_template.ship.comp_count, uint32_t(SDSH_MAX_COMPS));
    EXPECT_EQ(comp(hull).type, SDSH_FUSELAGE);
}

// Builds a new ship of each type, and then builds it again from its template, in the human style (0) and in
// two alien styles. Models that are inside out have a negative volume.
TEST_F(ship_parts, no_component_is_inside_out) {
    const auto check_all_components = [this] {
        for (uint32_t i = 0; i < ship_template.ship.comp_count; ++i) {
            const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp(int(i)).mesh));
            ASSERT_TRUE(model);
            EXPECT_GT(det_volume(*model), 0) << sdsh_find_comp_type_name(comp(int(i)).type);
        }
    };
    for (int type = 0; type < SDSH_TYPES; ++type)
        for (int style : {0, 1, 2}) {
            SCOPED_TRACE(testing::Message() << "type " << type << " style " << style);
            const uint32_t seed = uint32_t(style) + 1;  // another ship for each style
            create(type, seed);
            check_all_components();
            ship_template.style = style;
            sdsh_create_ship_from_temp(ship_template);
            check_all_components();
        }
}
