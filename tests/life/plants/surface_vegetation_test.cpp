// Forests on Earth: where trees stand, which of them are drawn, and what shots do to them.
#include "life/plants/surface_vegetation.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <span>

#include "base/clock.h"
#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "planets/planet_solid.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/patience.h"
#include "support/files.h"
#include "support/ground.h"
#include "support/own_folder.h"
#include "surface/fractal.h"
#include "surface/fractal_near.h"
#include "surface/fractal_query.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"

constexpr Ground_place GRASSLAND = {32, 94};

// Each test begins 500 units above a grassland with trees.
struct surface_vegetation : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game();
    }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        ASSERT_TRUE(scene_enter_ground(SOL, EARTH_BODY));
        view_ground({.place = GRASSLAND, .height = 500, .look_down = 10, .sun_angle = 60});
        scene_draw_world();
    }

    static FRVET_vegetation& find_tree(FRVET_id id) {
        FRVET_vegetation* tree = std::ranges::find(frve_trees, id, &FRVET_vegetation::id);
        if (tree == frve_trees.end()) throw std::runtime_error("that tree is gone");
        return *tree;
    }
    // Returns the point in the world where the tree stands.
    static MTT_vector det_foot(const FRVET_vegetation& tree) {
        return fr_fractal_poly->origin + tree.position;
    }
    static FRVET_vegetation& find_nearest_tree() {
        return *std::ranges::min_element(frve_trees, {}, [](const FRVET_vegetation& tree) {
            return mt_det_distance(det_foot(tree), sc_camera_pos);
        });
    }
    // Fires a shot straight down through the tree's crown and returns whether the shot hits a tree. A beam
    // starts above the crown, other shots start within it.
    static bool shoot(const FRVET_vegetation& tree, LFT_shot_kind kind, int32_t damage) {
        float radius;
        const MTT_vector crown = frve_det_crown(tree, radius);
        const MTT_vector from = mt_add_vector(crown, tree.up, kind == LF_BEAM ? 300 : radius / 2);
        LFT_shot shot = {.kind = kind,
                         .position = from,
                         .x_angle = tree.x_angle,
                         .y_angle = tree.y_angle,
                         .z_angle = 0,
                         .reach = kind == LF_BEAM ? 1'000.0f : 20,
                         .damage = damage};
        return frve_det_vegetation_hits(shot);
    }
    // Returns a checksum of the positions of all trees.
    static uint64_t det_sum_of_places() {
        uint64_t sum = UT_EMPTY_CHECKSUM;
        for (const FRVET_vegetation& tree : frve_trees)
            sum = ut_add_to_checksum(sum, &tree.position, sizeof tree.position);
        return sum;
    }

    // Replaces the ground by copies of its first face, and plants trees on them. `type` is the terrain
    // (PL_GRASS…). `path` (FRT_lineage::path) decides which trees grow. One corner gets the height
    // `first_height`, the others the greatest height at which trees grow.
    static void plant_trees(uint8_t type, uint32_t path, float first_height, int faces = 1) {
        FRT_fractal_poly& mesh = *fr_fractal_poly;
        mesh.face_count = faces;
        mesh.faces[0].type = type;
        for (const int32_t vertex : mesh.faces[0].vertices)
            fr_fractal_db->height[vertex] = fr_planet->plant_level_high;
        fr_fractal_db->height[mesh.faces[0].vertices[0]] = first_height;
        for (int i = 0; i < faces; ++i) {
            mesh.faces[i] = mesh.faces[0];
            fr_fractal_db->lineage[i] = {uint32_t(i), path};
        }
        frve_begin_vegetation();
        scene_repeat_until(frve_create_vegetation);
        frve_swap_vegetation_buffers();
    }
};

// Trees grow only between two heights, and only on some types of ground. `path`, the number of a face (a
// triangle of the ground), decides how many trees it has, and which of the planet's 15 designs all of them
// have.
TEST_F(surface_vegetation, terrain_height_and_identity_of_a_face_decide_its_trees) {
    const float low = fr_planet->plant_level_low, high = fr_planet->plant_level_high;
    const struct {
        uint8_t type;
        uint32_t path;
        float height;
        int trees, design;  // number of trees, and their design, which is path / 2 % 15
    } cases[] = {
        {PL_GRASS, 9, low, 7, 4},            // 7 trees: path is a multiple of 9
        {PL_TUNDRA, 6, high, 3, 3},          // 3 trees: path is a multiple of 3, but not of 9
        {PL_SHORE + 7, 33, low, 3, 1},       // 3 trees: path is a multiple of 3, but not of 9
        {PL_GRASS, 7, low, 0, 0},            // no trees: path isn't a multiple of 3
        {PL_SHORE + 8, 9, low, 0, 0},        // not a shore: there are only eight types
        {PL_GRASS, 9, low - 0.001f, 0, 0},   // too low for trees
        {PL_GRASS, 9, high + 0.001f, 0, 0},  // too high for trees
    };
    for (const auto& c : cases) {
        plant_trees(c.type, c.path, c.height);
        EXPECT_EQ(frve_trees.count, c.trees) << &c - cases;
        for (const FRVET_vegetation& tree : frve_trees)
            EXPECT_EQ(tree.design - ve_planet_vegetation.trees, c.design);
    }
}

// The surface is rebuilt again and again while the player flies. Trees that it didn't have before rise out of
// the ground within a second (33 frames). Trees that it already had, or that are there when the surface is
// loaded, stand immediately.
TEST_F(surface_vegetation, new_trees_rise_out_of_the_ground_within_a_second) {
    constexpr float TREE_RADIUS = 100;
    // Returns how high above the ground the foot of the highest tree is drawn: negative while the tree rises
    // out of the ground, then 0.
    const auto det_highest_foot = [] {
        double highest = -1e9;
        for (const FRVET_vegetation& tree : frve_trees) {
            const MTT_vector shown = frve_det_shown_position(tree, TREE_RADIUS);
            highest = std::max(highest, mt_dot_product(shown - tree.position, tree.up));
        }
        return highest;
    };
    for (const FRVET_vegetation& tree : frve_trees) ASSERT_EQ(tree.motion, FRVE_STANDS);
    // Replaces all trees by those of a single face (a triangle of the ground). `number` identifies the face,
    // and so decides which trees stand on it.
    const auto plant_face = [](uint32_t number) {
        plant_trees(PL_GRASS, number, fr_planet->plant_level_low);
    };
    constexpr uint32_t FACE = 9, OTHER_FACE = 27;
    plant_face(FACE);
    double last = det_highest_foot();
    EXPECT_LT(last, -100) << "all trees are still under the ground";
    constexpr int SECOND = 33;  // frames in a second
    for (int frame = 0; frame < SECOND; ++frame) {
        ++main_frame_count;
        const double now = det_highest_foot();
        EXPECT_LT(now - last, 10) << frame;
        last = now;
    }
    EXPECT_NEAR(last, 0, 0.1);
    plant_face(FACE);
    EXPECT_NEAR(det_highest_foot(), 0, 0.1) << "these are the same trees, which stay";
    plant_face(OTHER_FACE);
    EXPECT_LT(det_highest_foot(), -100) << "these trees are new";
    frve_finish_motions();
    EXPECT_NEAR(det_highest_foot(), 0, 0.1);
}

// `path`, the number of a face (a triangle of the ground), decides how many small plants grow on it, and
// which of the planet's five designs they have: the first three plants have design path / 2 % 5, the others
// design path / 4 % 5.
TEST_F(surface_vegetation, a_face_near_the_player_has_three_six_or_twelve_small_plants) {
    constexpr uint8_t NO_BEACH = PL_SHORE, ONE_CORNER_ON_BEACH = PL_SHORE + 1, ALL_ON_BEACH = PL_SHORE + 7;
    const struct {
        uint8_t type;
        uint32_t path;
        const char* designs;                       // a digit for each plant: the number of its design
    } cases[] = {{PL_GRASS, 30, "000222222222"},   // 12 plants: path is a multiple of 10
                 {PL_GRASS, 8, "444222"},          // 6 plants: path is even, but no multiple of 10
                 {ONE_CORNER_ON_BEACH, 7, "333"},  // 3 plants: path is odd
                 {NO_BEACH, 7, ""},
                 {ALL_ON_BEACH, 7, ""}};
    frnr_near_face_count = 1;
    FRNRT_near_face& face = frnr_near_faces[0];
    std::fill_n(face.heights, 3, fr_planet->plant_level_low);
    for (const auto& c : cases) {
        face.type = c.type;
        face.path = c.path;
        frve_begin_sm_vegetation();
        ASSERT_TRUE(frve_create_sm_vegetation());
        frve_show_sm_vegetation();
        std::string designs;
        for (const FRVET_vegetation& plant : frve_plants)
            designs += char('0' + (plant.design - ve_planet_vegetation.plants));
        EXPECT_EQ(designs, c.designs);
    }
}

TEST_F(surface_vegetation, a_full_pool_of_trees_is_logged) {
    const Own_folder folder;
    const Error_log log;
    plant_trees(PL_GRASS, 9, fr_planet->plant_level_low, 15'000);
    EXPECT_EQ(frve_trees.count, FRVE_MAX_TREES);
    EXPECT_THAT(log.text(),
                testing::HasSubstr("Vegetation overflow 98000 out of 98000 ( 14000 out of 15000)"));
}

// Checks the trees at a coast. Their list must be sorted by `id`, which identifies a tree: whenever the game
// rebuilds the surface, it looks for each new tree in the old list.
TEST_F(surface_vegetation, trees_stand_upright_on_dry_ground) {
    view_ground({.place = COAST, .height = 500, .look_down = 10, .sun_angle = 60});
    ASSERT_GT(frve_trees.count, 1'000);
    EXPECT_TRUE(std::ranges::is_sorted(frve_trees, {}, &FRVET_vegetation::id));
    for (int i = 0; i < frve_trees.count; i += 37) {  // a sample, to save time
        const FRVET_vegetation& tree = frve_trees.records[i];
        float altitude;
        ASSERT_EQ(fr_det_pos_altitude(det_foot(tree), altitude), 0);
        ASSERT_NEAR(altitude, 0, 2);
        // The tree must stand higher than the nearest point of the sea.
        const MTT_vector foot = fr_det_mesh_point(*fr_fractal_poly, det_foot(tree));
        const MTT_vector sea = std::ranges::min(
            std::span(fr_fractal_poly->water_positions, size_t(fr_fractal_poly->vertex_count)), {},
            [&](const MTT_vector& water) { return mt_det_distance(water, foot); });
        ASSERT_GT(mt_vector_length(foot), mt_vector_length(sea));
        MTT_vector grows = {0, 0, -1};  // the direction in which the model of a tree grows
        mt_rotate_point(grows, tree.x_angle, tree.y_angle, 0);
        ASSERT_GT(mt_dot_product(grows, mt_unit_vector(tree.position)), 0.999);
    }
}

// The surface is rebuilt again and again (in cycles), and all trees are created again. A tree must keep its
// damage, and all trees must keep their positions.
TEST_F(surface_vegetation, a_tree_bursts_at_100_damage_and_stays_gone) {
    const Own_folder folder;
    const Error_log log;
    const std::string empty = log.text();
    const FRVET_id id = find_nearest_tree().id;
    const uint64_t places = det_sum_of_places();
    EXPECT_TRUE(shoot(find_tree(id), LF_BEAM, 60));
    scene_build_ground();
    // New trees can only be hit once they have been drawn.
    EXPECT_FALSE(shoot(find_tree(id), LF_BEAM, 60));
    scene_draw_world();
    EXPECT_TRUE(shoot(find_tree(id), LF_BEAM, 39));
    EXPECT_FALSE(find_tree(id).destroyed);
    const int fragments = hwex_count_fragments();
    EXPECT_TRUE(shoot(find_tree(id), LF_MISSILE, 1));
    EXPECT_GT(hwex_count_fragments(), fragments);

    // Hold the ship where it is, and rebuild the surface three times. Each time, let the game work until the
    // new surface is ready to be shown (FR_PHASE_WAIT), and then finish it. In the second cycle, the origin
    // of all coordinates moves before the surface is finished. The third cycle is begun again, as when the
    // player changes the settings.
    scene_hold_ship(GRASSLAND, mt_det_distance(sc_camera_pos, fr_fractal_poly->origin) - fr_planet->radius);
    for (int cycle = 0; cycle < 3; ++cycle) {
        scene_repeat_until([] { return fr_fractal_state == FR_PHASE_WAIT; }, frsd_cull_sd_fractal_poly_faces);
        if (cycle == 1) nv_centre_origin();
        if (cycle == 2) fr_fractal_state = FR_PHASE_CYCLE_START;
        fr_complete_fractal_state();
        EXPECT_TRUE(find_tree(id).destroyed);
        EXPECT_EQ(det_sum_of_places(), places);
    }
    scene_draw_world();
    EXPECT_FALSE(shoot(find_tree(id), LF_BEAM, 1));
    EXPECT_EQ(log.text(), empty);
}

// Moves six trees to the same point and fires two shots at them. A round is the projectile of a gun.
TEST_F(surface_vegetation, a_round_hits_one_tree_and_a_missile_all_trees_in_its_way) {
    constexpr uint32_t FACE = 6;  // number of a face (a triangle of the ground) on which three trees grow
    constexpr int FACES = 2;
    plant_trees(PL_GRASS, FACE, fr_planet->plant_level_low, FACES);
    ASSERT_EQ(frve_trees.count, 3 * FACES);
    for (FRVET_vegetation& tree : frve_trees) tree.position = sc_camera_pos - fr_fractal_poly->origin;
    frve_cull_vegetation();
    const auto count_damaged = [] {
        return frve_trees.count - std::ranges::count(frve_trees, 0, &FRVET_vegetation::damage);
    };
    shoot(frve_trees.records[0], LF_ROUND, 1);
    EXPECT_EQ(count_damaged(), 1);
    shoot(frve_trees.records[0], LF_MISSILE, 1);
    EXPECT_EQ(count_damaged(), 6);
}

// Fires down on a tree twice. The first time, the ship isn't marked as the player's (`user`), so the shot
// must do no damage.
TEST_F(surface_vegetation, only_the_players_rail_gun_damages_trees) {
    const FRVET_vegetation& tree = find_nearest_tree();
    HWSHT_ship& ship = hwsh_player();
    SDSHWPT_weapon_pos mount = {};  // the place of the gun: in the middle of the ship, on no component
    mount.hull_comp = -1;
    const MTT_vector down = mt_scale_vector(tree.up, -1);
    float radius;  // isn't used, but frve_det_crown sets it
    ship.object->position = mt_add_vector(frve_det_crown(tree, radius), tree.up, 300);
    HWT_angles angles;
    mt_det_vector_angles(down, nullptr, angles.x, angles.y, angles.z);
    // Returns the damage of all trees together: the shot may hit the crown of another tree.
    const auto sum_damage = [] {
        int sum = 0;
        for (const FRVET_vegetation& each : frve_trees) sum += each.damage;
        return sum;
    };
    const int before = sum_damage();
    constexpr int RAIL_GUN = 2;  // row in the table of guns
    for (const bool players : {false, true}) {
        ship.user = players;
        constexpr int NO_TARGET = -1;
        hwgnrg_create_rail_gun_fire(ship, mount, hwgn_gun_defs[RAIL_GUN], down, NO_TARGET, angles);
        scene_repeat_until([] { return !hwgnrg_rail_gun_fire.count(); }, hwgn_move_gun_fire);
        EXPECT_EQ(sum_damage() - before, players ? 7 : 0) << "the gun does 7 damage";
    }
}

// When the main picture is drawn, the game lists the trees near the camera, and shots can only hit trees in
// this list. Drawing a small picture in a window, with another camera, must not change the list.
TEST_F(surface_vegetation, drawing_trees_in_a_window_does_not_change_which_can_be_hit) {
    const FRVET_vegetation& tree = find_nearest_tree();
    sc_camera_pos = mt_add_vector(sc_camera_pos, tree.up, 50'000);
    rn_view.in_window = true;
    frve_cull_vegetation();
    rn_view.in_window = false;
    EXPECT_TRUE(shoot(tree, LF_BEAM, 1));
    frve_cull_vegetation();
    EXPECT_FALSE(shoot(tree, LF_BEAM, 1));
}

// Draws a forest of more than 300 trees. At the end each tree is destroyed or has no model: none may be
// drawn, and none can be hit.
TEST_F(surface_vegetation, a_forest_needs_few_draw_calls_and_skips_destroyed_trees) {
    const D3DT_counts before = d3d_counts;
    const FRVET_counts shown = frve_cull_vegetation();
    frve_render_vegetation();
    ASSERT_GT(shown.trees, 300);
    EXPECT_LE(d3d_counts.draws - before.draws, 80u);
    EXPECT_NEAR((d3d_counts.triangles - before.triangles) / double(shown.trees), 230, 100);

    // Destroy all trees of the first design, and take the models from all others.
    for (FRVET_vegetation& tree : frve_trees) tree.destroyed = tree.design == ve_planet_vegetation.trees;
    for (int i = 1; i < VE_PLANET_TREES; ++i) ve_release_design(ve_planet_vegetation.trees[i]);
    EXPECT_EQ(frve_cull_vegetation().trees, 0);
    EXPECT_FALSE(shoot(find_nearest_tree(), LF_BEAM, 1));
}

// Begins above a grassland on Earth.
TEST_F(surface_vegetation, the_same_trees_stand_after_a_climb_into_space_and_none_on_mars) {
    const uint64_t places = det_sum_of_places();  // a checksum of all trees
    EXPECT_GT(frve_plants.count, 0);
    view_ground({.place = GRASSLAND, .height = fr_planet->radius, .look_down = 10, .sun_angle = 60});
    EXPECT_NE(det_sum_of_places(), places)
        << "from space, the ground has other faces, and the trees depend on them";
    view_ground({.place = GRASSLAND, .height = 500, .look_down = 10, .sun_angle = 60});
    EXPECT_EQ(det_sum_of_places(), places);

    ASSERT_TRUE(scene_enter_ground(SOL, MARS_BODY));
    constexpr Ground_place ANYWHERE = GRASSLAND;  // Mars has no plants, so any place will do
    view_ground({.place = ANYWHERE, .height = 500, .look_down = 10, .sun_angle = 60});
    EXPECT_EQ(frve_trees.count + frve_plants.count, 0);
}
