// The types of space stations: their parts, rings, docking bays and skins, and the trees in their gardens.
#include "structures/station/station_design.h"

#include <gmock/gmock.h>

#include <set>
#include <span>

#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "frame/init.h"
#include "scenes/game.h"
#include "ships/hw_station.h"
#include "structures/station/station_parts.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "weapons/collision/collision.h"

struct station_design : testing::Test {
    static inline HWSTT_station station;
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(320, 240);
    }
    static void TearDownTestSuite() { in_shut_down(); }
    // Builds a station of this type in `station`.
    static void build(int type) {
        station.type = type;
        sdst_create_station(station);
    }
    // Returns the state of the random generator after this many draws from seed 1.
    static uint32_t state_after(int draws) {
        mt_reseed(1);
        for (int i = 0; i < draws; ++i) mt_random();
        return mt_random_state;
    }
};

// Builds a station of each type, and compares it with the stations that players know. Building must also draw
// as many random numbers as always: one more would change everything that is created after the station.
TEST_F(station_design, each_type_has_its_known_parts_rings_and_size) {
    const struct {
        int type, components, trees, radius;
        std::vector<uint32_t> turning;  // for each ring that turns: the number of its components
    } kinds[] = {
        {0, 217, 64, 2'250, {36, 100, 36}},
        {1, 178, 64, 1'951, {68, 68}},
        {2, 107, 32, 1'951, {68}},
        {3, 187, 52, 2'552, {36, 70, 36}},
        {4, 153, 32, 3'150, {84, 0, 24}},
        {5, 126, 32, 2'350, {84, 0}},
        {6, 83, 16, 1'951, {44}},
        {7, 174, 64, 2'350, {28, 104}},
        {8, 205, 64, 3'150, {28, 104, 28}},
        {9, 384, 164, 3'150, {72, 104, 28}},
        {10, 99, 0, 1'783, {0, 12, 0}},
        {11, 99, 0, 1'783, {0, 12, 0}},
        {SDST_TYPES, 217, 64, 2'250, {36, 100, 36}},  // unknown types are built like type 0
        {-1, 217, 64, 2'250, {36, 100, 36}},
    };
    for (const auto& kind : kinds) {
        SCOPED_TRACE(kind.type);
        const uint32_t state = state_after(2 * kind.trees);
        mt_reseed(1);
        build(kind.type);
        EXPECT_EQ(mt_random_state, state) << "each tree takes two random draws, and nothing else takes any";
        EXPECT_EQ(station.part_count, kind.components);
        EXPECT_NEAR(station.radius, kind.radius, 0.5);
        std::vector<uint32_t> turning;
        for (uint32_t r = 0; r < station.ring_count; ++r) {
            const HWSTT_ring& ring = station.rings[r];
            turning.push_back(ring.count);
            for (uint32_t i = 0; i < ring.count; ++i) EXPECT_NE(station.parts[ring.parts[i]].type, SDST_HUB);
        }
        EXPECT_EQ(turning, kind.turning);
        for (int i = 0; i < station.part_count; ++i) EXPECT_TRUE(sp_find_model(station.parts[i].mesh)) << i;
    }
}

// Returns the corners of a component's model in the axes of the station, three for each triangle.
std::vector<MTT_vector> list_corners(const SDT_component& comp, float scale) {
    const INT_d3d_poly_def& model = *sp_find_model(comp.mesh);
    const bool indexed = model.index_count > 0;  // otherwise each three vertices are a triangle
    std::vector<MTT_vector> corners;
    for (int i = 0; i < (indexed ? model.index_count : model.vertex_count); ++i) {
        const D3DT_vertex& v = model.vertices[indexed ? model.indices[i] : i];
        MTT_vector corner = {v.x, v.y, v.z};
        mt_rotate_point(corner, comp.x_angle, comp.y_angle, comp.z_angle);
        corners.push_back(mt_add_vector(sdst_det_comp_position(comp), corner, scale));
    }
    return corners;
}

// Returns true if the line from `from` to `to` crosses the triangle p[0], p[1], p[2].
bool is_crossed(const MTT_vector* p, const MTT_vector& from, const MTT_vector& to) {
    const MTT_vector line = to - from, a = p[0] - from, b = p[1] - from, c = p[2] - from;
    // Seen along the line, the whole line is a single point. This point lies within the triangle if it is on
    // the same side of all three edges. Whether the line is long enough is tested below.
    const auto passes_left_of = [&line](const MTT_vector& edge_begin, const MTT_vector& edge_end) {
        MTT_vector across;
        mt_cross_product(edge_begin, edge_end, across);
        return mt_dot_product(line, across) > 0;
    };
    const bool left = passes_left_of(a, b);
    if (left != passes_left_of(b, c) || left != passes_left_of(c, a)) return false;
    // Compute where the line meets the triangle's plane: 0 at `from`, 1 at `to`.
    MTT_vector normal;
    mt_cross_product(b - a, c - a, normal);
    const double share = mt_dot_product(normal, a) / mt_dot_product(normal, line);
    return share > 0 && share < 1;
}

// Returns the corners of all triangles of glass in these components.
std::vector<MTT_vector> list_glass(std::span<const SDT_component> comps) {
    constexpr float FULL_SIZE = 1;
    std::vector<MTT_vector> glass;
    for (const SDT_component& comp : comps)
        if (comp.pass == SDST_PASS_GLASS)
            for (const MTT_vector& corner : list_corners(comp, FULL_SIZE)) glass.push_back(corner);
    return glass;
}

// Returns how often lines from the foot of the tree to its leaves cross the glass. To save time, uses only
// every `step`-th corner of the leaves.
int count_crossings(const SDT_component& tree, const std::vector<MTT_vector>& glass, size_t step) {
    const MTT_vector foot = sdst_det_comp_position(tree);
    const std::vector<MTT_vector> leaves = list_corners(tree, sdst_det_tree_scale(tree));
    int crossings = 0;
    for (size_t k = 0; k < glass.size(); k += 3) {
        constexpr double FAR_AWAY = 1'000;  // more than the size of a tree and of a triangle together
        if (mt_det_distance(foot, glass[k]) > FAR_AWAY) continue;
        for (size_t i = 0; i < leaves.size(); i += step) crossings += is_crossed(&glass[k], foot, leaves[i]);
    }
    return crossings;
}

// Trees in stations that would grow through the glass are shrunk, but no more than necessary.
TEST_F(station_design, no_tree_grows_through_the_glass_of_a_station) {
    constexpr int SOL = 0, STARS_WITH_LARGE_TREES[] = {SOL, 53'740, 37'279, 24'436, 24'330, 35'995};
    constexpr size_t ALL = 1, SAMPLE = 31;  // count_crossings uses every corner, or every 31st
    for (const int star : STARS_WITH_LARGE_TREES) {
        sdst_create_station_trees(star);
        for (const int type : {SDST_ONE_RING, SDST_BIOSPHERE, SDST_EARTHWORK}) {
            mt_reseed(1);
            build(type);
            const std::span parts(station.parts, size_t(station.part_count));
            const std::vector<MTT_vector> glass = list_glass(parts);
            for (const SDT_component& part : parts) {
                if (part.type < SDST_BIOSPHERE_TREE || part.type > SDST_LAWN_TREE) continue;
                SCOPED_TRACE(testing::Message() << star << " " << type << " " << &part - station.parts);
                EXPECT_EQ(count_crossings(part, glass, part.shrink ? ALL : SAMPLE), 0);
                if (part.shrink == 0) continue;
                SDT_component larger = part;
                --larger.shrink;  // the tree grows by one percent of its full size
                EXPECT_GT(count_crossings(larger, glass, ALL), 0) << "the tree could be larger";
            }
        }
    }
    sdst_create_station_trees(SOL);  // back to Sol, where the other tests take place
}

// Docking bays stand in a circle around the station's entrance. Moves the station, turns it upside down, and
// computes the bays again.
TEST_F(station_design, docking_bays_face_the_entrance_and_keep_their_ships) {
    const struct {
        int type;
        float radius;      // of the circle of docking bays
        float entrance_y;  // from the middle of the upright station to its entrance
    } cases[] = {{SDST_THREE_RINGS, 1'500, -300}, {SDST_EARTHWORK, 2'300, 50}};
    for (const auto& [type, radius, entrance_y] : cases) {
        station = {};
        build(type);
        station.bays[7].ship = 3;  // ship 3 is docked in bay 7
        station.position = {100, 200, 300};
        station.x_angle = 180'000;  // upside down
        sdst_set_station_dock_pos(station);
        const MTT_vector entrance = station.position + MTT_vector{0, -entrance_y, 0};
        EXPECT_LT(mt_det_distance(station.entrance, entrance), 0.1);
        for (int i = 0; i < HWST_BAYS; ++i) {
            const HWSTT_bay& bay = station.bays[i];
            EXPECT_EQ(bay.ship, i == 7 ? 3 : -1);
            EXPECT_NEAR(mt_det_distance(mt_add_vector(bay.point, bay.direction, radius), station.entrance), 0,
                        0.5);
            const HWSTT_bay& opposite = station.bays[(i + HWST_BAYS / 2) % HWST_BAYS];
            EXPECT_NEAR(mt_det_distance(bay.point, opposite.point), 2 * radius, 1);
        }
    }
}

// A ring consists of several components. For collisions, the first of them stands for the whole ring: its
// shape is a tube (a hollow cylinder) around the station's axis.
TEST_F(station_design, one_component_of_a_ring_has_the_collision_shape_of_all) {
    build(SDST_ONE_RING);
    std::vector<float> radii;  // outer radius of each component whose collision shape is a whole ring
    for (int i = 0; i < station.part_count; ++i) {
        const SDT_comp_bounds& shape = station.parts[i].bounds;
        if (shape.kind != CO_TUBE) continue;
        const float outer = shape.second_size;
        const bool box_holds_whole_ring =
            shape.low.x == -outer && shape.high.x == outer && shape.low.z == -outer && shape.high.z == outer;
        if (box_holds_whole_ring) radii.push_back(outer);
    }
    constexpr float LIVING_RING = 1'250, ROOF_OVER_DOCKING_BAYS = 2'000;
    EXPECT_THAT(radii, testing::IsSupersetOf({LIVING_RING, ROOF_OVER_DOCKING_BAYS}));
    constexpr int SECOND_OF_RING = 21, NO_SHAPE = -1;
    EXPECT_EQ(station.parts[SECOND_OF_RING].bounds.kind, NO_SHAPE);
}

// At each jump, the game loads skins (textures for whole stations) into six texture slots. Tries this with no
// file, two files, six, and more files than the game can list.
TEST_F(station_design, skins_are_distributed_evenly_among_the_slots) {
    const std::string bitmap = read_text("textures/colours.bmp");
    const Own_folder folder;
    const Error_log log;
    // Loads the skins again and returns their paths.
    const auto load_skins = [] {
        const uint32_t state = state_after(BM_STATION_SKINS);
        mt_reseed(1);
        sdst_assign_station_textures();
        EXPECT_EQ(mt_random_state, state) << "one random draw for each slot, however many files there are";
        std::multiset<std::string> skins;
        for (int i = 0; i < BM_STATION_SKINS; ++i) {
            skins.insert(bm_textures[BM_STATION_SKIN_SLOT + i].path);
            EXPECT_TRUE(bm_textures[BM_STATION_SKIN_SLOT + i].flags & D3D_TEXTURE_MIPMAPS);
        }
        return skins;
    };
    const auto path = [](int n) { return "textures/stations/" + std::to_string(100 + n) + ".bmp"; };
    EXPECT_EQ(load_skins().count("textures/stations/azure.bmp"), 1u) << "without files, the old skins stay";

    for (int n = 0; n < 2; ++n) write_text(path(n), bitmap);
    EXPECT_EQ(load_skins().count(path(1)), 3u) << "each of two skins is in three slots";

    for (int n = 2; n < 6; ++n) write_text(path(n), bitmap);
    for (int jump = 0; jump < 2; ++jump) {
        const auto skins = load_skins();
        for (int n = 0; n < 6; ++n) EXPECT_EQ(skins.count(path(n)), 1u);
    }

    for (int n = 6; n <= SDST_MAX_TEXTURES; ++n) std::filesystem::create_hard_link(path(0), path(n));
    load_skins();
    EXPECT_EQ(sdst_texture_names[SDST_MAX_TEXTURES - 1], path(SDST_MAX_TEXTURES - 1));
    EXPECT_THAT(log.text(), testing::HasSubstr("300.bmp"));
}

// Must be the last test of this suite, because it leaves no room for further models.
TEST_F(station_design, without_room_for_all_parts_a_station_is_still_built) {
    const Own_folder folder;
    for (int i = 0; i < 100 && sdst_part(SDSTT_part_id::CANOPY_FRAME1).mesh != INT_NO_MODEL; ++i)
        sdst_create_station_parts();  // each call uses up models, because it forgets the previous parts
    ASSERT_EQ(sdst_part(SDSTT_part_id::CANOPY_FRAME1).mesh, INT_NO_MODEL);
    build(SDST_ONE_RING);
    EXPECT_EQ(station.part_count, 107);
    EXPECT_LT(station.radius, 1'952);
}
