// Everything that flies through the world must be part of its checksum, must move when the game moves the
// zero point of the world, and must be gone after a jump.
#include "world/world.h"

#include <map>
#include <span>
#include <string>
#include <vector>

#include "device/picture/bmp_list.h"
#include "render/render.h"
#include "scenes/crowd.h"
#include "support/stage.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/trails.h"

struct world : Stage {};

// Returns pointers to the x coordinates of all flying objects, by kind. Kinds without objects are left out.
static std::map<std::string, std::vector<float*>> find_x_coordinates() {
    std::map<std::string, std::vector<float*>> found;
    // Trails and shots have no field for their position. All trails or shots of a kind are drawn as one
    // model, and the positions are those of its vertices.
    const auto add_vertices = [&found](const char* kind, const HWT_trail_poly_def& model) {
        for (int i = 0; i < model.vertex_count; ++i) found[kind].push_back(&model.vertices[i].x);
    };
    for (RNT_poly_object& o : std::span(in_polygons, RN_MAX_POLYGONS))
        if (o.in_use) found["ships and other models"].push_back(&o.position.x);
    for (RNT_line& line : std::span(in_lines, RN_MAX_LINES))
        if (line.in_use) found["sparks"].push_back(&line.to.x);
    for (HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
        if (missile.object.in_use) found["missiles"].push_back(&missile.object.position.x);
    for (HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (debris.type) found["debris"].push_back(&debris.object.position.x);
    for (PTT_particle& particle : std::span(pt_particles, size_t(pt_particle_count)))
        found["particles"].push_back(&particle.position.x);
    for (const HWT_trail_poly_def& model : hwvp_trail_poly_defs) add_vertices("trails", model);
    add_vertices("rail gun shots", hwgnrg_rail_gun_fire.block);
    add_vertices("plasma shots", hwgnbm_beam_gun_fire.block);
    add_vertices("lasers", hwgnls_laser_gun_fire.block);
    return found;
}

// Fills the world with ships, debris, shots and fragments of an explosion. First moves an object of each
// kind, which must change the world's checksum. Then moves the zero point of the world: all objects must move
// by the same distance. At last empties the world, as a jump does.
//
// Must stay the last test in this file, because it removes the scene in which the others would play.
TEST_F(world, includes_everything_that_flies) {
    constexpr int HALF_WIDTH = 2'000;  // of the cube around the player in which most of the objects are
    scene_make_crowd(HALF_WIDTH);      // 500 ships and 500 pieces of debris
    play("ticks 20");                  // ships need some time to leave trails
    scene_fill_with_fire();
    constexpr float SIZE = 20, SPEED = 0;
    hwex_create_explosion({}, {0, 0, 1}, SIZE, SPEED, BM_STONE_SLOT, HWEX_ROUGH_SHARDS, HWEX_SILENT);
    const auto objects = find_x_coordinates();
    EXPECT_EQ(objects.size(), 9u) << "a kind of object is missing in this scene";

    for (const auto& [kind, xs] : objects) {
        const uint64_t sum = rec_det_world_sum();
        *xs.back() += 1;
        EXPECT_NE(rec_det_world_sum(), sum) << kind;
    }

    std::map<std::string, std::vector<float>> before;
    for (const auto& [kind, xs] : objects)
        for (const float* x : xs) before[kind].push_back(*x);
    nv_shift_world({50'000, 0, 0});
    for (const auto& [kind, xs] : objects)
        for (size_t i = 0; i < xs.size(); ++i) ASSERT_NEAR(*xs[i], before[kind][i] + 50'000, 0.1) << kind;

    sl_empty_world();
    for (const auto& [kind, xs] : find_x_coordinates()) ADD_FAILURE() << xs.size() << " left of the " << kind;
}
