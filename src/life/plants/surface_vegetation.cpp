#include "life/plants/surface_vegetation.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <utility>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "device/picture/shader_lib.h"
#include "planets/planet_solid.h"
#include "player/screen_camera.h"
#include "render/instances.h"
#include "render/projection.h"
#include "render/render.h"
#include "surface/drawing/fractal_light.h"
#include "surface/fractal.h"
#include "surface/fractal_near.h"
#include "weapons/explosion.h"

FRVET_buffer frve_trees, frve_plants;
int frve_face_cursor;

static FRVET_buffer new_trees, new_plants;  // being created; shown when all of them are there
static FRVET_buffer sinking;
static int near_face_cursor;       // the next face that gets its small plants
static RNT_instances visible;      // the trees and plants that frve_render_vegetation will draw
static FRVET_vegetation** nearby;  // pointers into frve_trees: the trees that can be hit
static int nearby_count;
// frve_position_tree searches frve_trees, the trees of the old ground, from this index on.
static int next_old_tree;

// If more trees than this disappear when the ground is rebuilt, the others vanish without sinking.
constexpr int MAX_SINKING = 20'000;

void frve_init() {
    frve_trees = {in_malloc_array<FRVET_vegetation>(FRVE_MAX_TREES, "Fractal Vegetation1"), 0};
    new_trees = {in_malloc_array<FRVET_vegetation>(FRVE_MAX_TREES, "Fractal Vegetation2"), 0};
    new_plants = {in_malloc_array<FRVET_vegetation>(FRVE_MAX_PLANTS, "Fractal Small Vegetation"), 0};
    frve_plants = {in_malloc_array<FRVET_vegetation>(FRVE_MAX_PLANTS, "Active Fractal Small Vegetation"), 0};
    sinking = {in_malloc_array<FRVET_vegetation>(MAX_SINKING, "Sinking Vegetation"), 0};
    rn_create_instances(visible, FRVE_MAX_TREES + FRVE_MAX_PLANTS, "Visible Vegetation");
    nearby = in_malloc_array<FRVET_vegetation*>(FRVE_MAX_TREES, "Nearby Vegetation");
}

void frve_clear_vegetation() {
    frve_trees.count = new_trees.count = frve_plants.count = new_plants.count = nearby_count = sinking.count =
        0;
}

// ---- planting

// The terrain PL_COAST, which no planet in the game has.
constexpr uint8_t SPARE_GREEN = 7;

static bool is_fertile(uint8_t type, const float heights[3]) {
    const bool shore = type >= PL_SHORE && type <= PL_SHORE + 7;
    return (shore || type == PL_GRASS || type == PL_TUNDRA || type == SPARE_GREEN) &&
           std::all_of(heights, heights + 3, [](float height) {
               return height >= fr_planet->plant_level_low && height <= fr_planet->plant_level_high;
           });
}

static MTT_vector mean(std::initializer_list<MTT_vector> points) {
    double x = 0, y = 0, z = 0;
    for (const MTT_vector& p : points) x += p.x, y += p.y, z += p.z;
    const double count = double(points.size());
    return {float(x / count), float(y / count), float(z / count)};
}

// Returns a tree or small plant that stands upright at the middle of a face. `middle` is relative to the
// planet's centre. The caller sets the plant's position and design.
static FRVET_vegetation det_upright(const MTT_vector& middle) {
    FRVET_vegetation plant = {};
    plant.up = middle;
    // The ground lies about one radius away from the centre, so this gives `up` a length of about 1.
    if (fr_planet->radius > 0) mt_divide_vector(plant.up, fr_planet->radius);
    plant.up = fr_det_world_direction(*fr_fractal_poly, plant.up);
    // The models of plants stand along -z, so their z axis must point down. They don't turn about this axis:
    // the z angle stays 0.
    int32_t z_angle;
    mt_det_vector_angles({-plant.up.x, -plant.up.y, -plant.up.z}, nullptr, plant.x_angle, plant.y_angle,
                         z_angle);
    plant.link = -1;
    return plant;
}

// Each call of plant_face adds the plants of one face to `buffer`. Returns true when all faces are done, or
// when the buffer is full; then an error is logged.
template <typename Plant_face>
static bool plant_faces(int& cursor, int faces, int slice, const FRVET_buffer& buffer, int room,
                        Plant_face plant_face) {
    if (fr_planet_type != PL_LIFE) cursor = faces;
    for (int i = 0; i < std::max(slice, 1) && cursor < faces; ++i) {
        plant_face(cursor++);
        if (buffer.count < room) continue;
        UT_ERROR("Vegetation overflow %d out of %d ( %d out of %d)", buffer.count, room, cursor, faces);
        cursor = faces;
    }
    return cursor >= faces;
}

// ---- trees

// Adds a tree at this point of the ground to new_trees. If the same tree is shown already (in frve_trees),
// links the two records to each other, so that the tree can stay as it is. Both lists are sorted by id, so
// each search goes on where the last search ended.
static void frve_position_tree(FRVET_vegetation tree, const MTT_vector& point) {
    if (new_trees.count == FRVE_MAX_TREES) return;
    // `point` and tree.position are measured from the planet's centre: `point` along the axes of the planet's
    // model, tree.position along the axes of the world.
    tree.position = fr_det_world_direction(*fr_fractal_poly, point);
    while (next_old_tree < frve_trees.count && frve_trees.records[next_old_tree].id < tree.id)
        ++next_old_tree;
    if (next_old_tree < frve_trees.count && frve_trees.records[next_old_tree].id == tree.id) {
        FRVET_vegetation& old = frve_trees.records[next_old_tree];
        if (old.link != -1) UT_ERROR("Non Unique Vegetation ID %x-%x", tree.id.history, tree.id.path);
        old.link = new_trees.count;
        tree.link = next_old_tree;
    }
    new_trees.records[new_trees.count++] = tree;
}

// The face's `path`, which is always the same for this piece of ground, serves as a random number.
static void frve_create_face_trees(int face_no) {
    const FRT_lineage& lineage = fr_fractal_db->lineage[face_no];
    if (lineage.path % 3 != 0) return;
    const FRT_face& face = fr_fractal_poly->faces[face_no];
    MTT_vector corner[3];
    float heights[3];
    for (int k = 0; k < 3; ++k) {
        corner[k] = fr_fractal_poly->positions[face.vertices[k]];
        heights[k] = fr_fractal_db->height[face.vertices[k]];
    }
    if (!is_fertile(face.type, heights)) return;

    const MTT_vector middle = mean({corner[0], corner[1], corner[2]});
    MTT_vector places[7];  // three around the middle, three farther out, and the middle itself
    for (int k = 0; k < 3; ++k) places[k] = mean({middle, corner[k]});
    for (int k = 0; k < 3; ++k) places[3 + k] = mean({places[(k + 1) % 3], corner[k]});
    places[6] = middle;
    FRVET_vegetation tree = det_upright(middle);
    // `path` is a multiple of 3 here. Without the shift, only a third of the designs would grow. With it, two
    // thirds do.
    tree.design = &ve_planet_vegetation.trees[(lineage.path >> 1) % VE_PLANET_TREES];
    for (uint32_t i = 0; i < (lineage.path % 9 ? 3 : 7); ++i) {
        tree.id = {lineage.history, lineage.path * 8 + i};  // unique: a face has at most 7 trees
        frve_position_tree(tree, places[i]);
    }
}

void frve_begin_vegetation() {
    // If the building of new ground was broken off, new_trees still has trees. Remove the links to them from
    // the trees that are shown (frve_trees).
    for (const FRVET_vegetation& tree : new_trees)
        if (tree.link != -1) frve_trees.records[tree.link].link = -1;
    frve_face_cursor = new_trees.count = next_old_tree = 0;
}

bool frve_create_vegetation() {
    UT_TRACE("TICK %u NUMBER %d  %d", main_frame_ms, frve_face_cursor, new_trees.count);
    return plant_faces(frve_face_cursor, fr_fractal_poly->face_count, op_user_options.vegetation_create,
                       new_trees, FRVE_MAX_TREES, frve_create_face_trees);
}

// ---- how trees rise and sink. Only the drawing changes, not the trees' positions.

constexpr uint32_t RISING_FRAMES = 32, SINKING_FRAMES = 32, SETTLING_FRAMES = 16;

static void set_motion(FRVET_vegetation& tree, FRVET_motion motion) {
    tree.motion = motion;
    tree.motion_start = main_frame_count;
}

MTT_vector frve_det_shown_position(const FRVET_vegetation& tree, float radius) {
    // A tree can't be seen when its foot is 1.1 times the model's radius below the ground.
    constexpr double HIDDEN = -1.1;
    // Returns how far a motion that takes this many frames has got, from 0 to 1.
    const auto det_progress = [&tree](uint32_t frames) {
        return mt_smooth_step(0, frames, main_frame_count - tree.motion_start);
    };
    switch (tree.motion) {
        case FRVE_RISES:
            return mt_add_vector(tree.position, tree.up, HIDDEN * radius * (1 - det_progress(RISING_FRAMES)));
        case FRVE_SINKS:
            return mt_add_vector(tree.position, tree.up, HIDDEN * radius * det_progress(SINKING_FRAMES));
        case FRVE_SETTLES: return mt_add_vector(tree.position, tree.shift, 1 - det_progress(SETTLING_FRAMES));
        default: return tree.position;
    }
}

static void sink_tree(const FRVET_vegetation& tree) {
    constexpr double REACH = 15'000;  // distance from which hardly any tree can be seen
    const MTT_vector position = fr_fractal_poly->origin + tree.position;
    if (tree.destroyed || sinking.count == MAX_SINKING || mt_det_distance(position, sc_camera_pos) > REACH)
        return;
    set_motion(sinking.records[sinking.count++] = tree, FRVE_SINKS);
}

// If only the tree's height has changed, it slowly moves up or down. If it stands elsewhere now, the old tree
// sinks and the new one rises.
static void continue_tree(FRVET_vegetation& tree, FRVET_vegetation& old) {
    constexpr double NEAR = 10;  // if the place differs by less than this, nobody notices
    tree.damage = old.damage;
    tree.destroyed = old.destroyed;
    tree.shift = old.position - tree.position;
    const double length = mt_vector_length(tree.shift), height = mt_dot_product(tree.shift, tree.up);
    const bool moved = length * length - height * height > NEAR * NEAR;
    if (moved) old.link = -1;  // lets the old tree sink
    set_motion(tree, moved ? FRVE_RISES : length > 0 ? FRVE_SETTLES : FRVE_STANDS);
}

void frve_finish_motions() {
    for (FRVET_vegetation& tree : frve_trees) tree.motion = FRVE_STANDS;
    sinking.count = 0;
}

void frve_swap_vegetation_buffers() {
    for (FRVET_vegetation& tree : new_trees)
        if (tree.link == -1) {  // only the new ground has this tree
            set_motion(tree, FRVE_RISES);
        } else {
            FRVET_vegetation& old = frve_trees.records[tree.link];  // the same tree on the old ground
            tree.link = -1;
            continue_tree(tree, old);
        }
    // Trees that have been sinking since an earlier rebuilding of the ground vanish now.
    sinking.count = 0;
    for (const FRVET_vegetation& old : frve_trees) {
        const bool still_there = old.link != -1;  // the new ground has the same tree at the same place
        if (!still_there) sink_tree(old);
    }
    std::swap(frve_trees, new_trees);
    new_trees.count = 0;
    nearby_count = 0;  // `nearby` points into the old buffer
}

// ---- small plants

static void frve_create_near_face_plants(int face_no) {
    const FRNRT_near_face& face = frnr_near_faces[face_no];
    // There are eight types of shore. On the first the ground is steep, on the last all of it is beach.
    const bool steep_shore = face.type == PL_SHORE, beach = face.type == PL_SHORE + 7;
    if (steep_shore || beach || !is_fertile(face.type, face.heights)) return;
    const auto& [a, b, c] = face.corners;
    const MTT_vector middle = mean({a, b, c});
    // Three points around the middle, one near each edge: `ab` is near the edge from a to b.
    const MTT_vector ab = mean({a, b, middle}), ac = mean({a, c, middle}), bc = mean({b, c, middle});
    FRVET_vegetation plant = det_upright(middle);
    const auto add = [&plant](uint32_t design, std::initializer_list<MTT_vector> places) {
        plant.design = &ve_planet_vegetation.plants[design % VE_PLANET_PLANTS];
        for (const MTT_vector& position : places) {
            plant.position = fr_det_world_direction(*fr_fractal_poly, position);
            if (new_plants.count < FRVE_MAX_PLANTS) new_plants.records[new_plants.count++] = plant;
        }
    };
    add(face.path >> 1, {ab, ac, bc});
    if (face.path % 2) return;
    // The places below are a little irregular: `ac` is mixed with b, for example. They must stay, because
    // players know these plants.
    add(face.path >> 2, {mean({ab, ac, a}), mean({ab, bc, c}), mean({ac, bc, b})});
    if (face.path % 5) return;
    add(face.path >> 2,
        {mean({ab, a}), mean({bc, c}), mean({ac, c}), mean({ab, b}), mean({bc, a}), mean({ac, b})});
}

void frve_begin_sm_vegetation() {
    near_face_cursor = new_plants.count = 0;
}

bool frve_create_sm_vegetation() {
    UT_PERF("fr_fractal_near_veg");
    return plant_faces(near_face_cursor, frnr_near_face_count, op_user_options.near_vegetation_create,
                       new_plants, FRVE_MAX_PLANTS, frve_create_near_face_plants);
}

void frve_show_sm_vegetation() {
    std::swap(frve_plants, new_plants);
}

// ---- drawing

// `size` is the radius of a typical tree or plant.
static int add_visible(const FRVET_buffer& buffer, double size, bool list_nearby) {
    constexpr float NEARBY = 10'000;  // distance from the camera within which a tree can be hit
    UT_TRACE("Start Cull Vegetation %d TICK %u", buffer.count, main_frame_ms);
    // Plants beyond this distance are skipped: a plant of the typical size would be smaller than the player
    // wants to see. Nearer plants are tested with their real size.
    const double smallest = op_user_options.min_vegetation_size;  // pixels
    const float range = float(size * rn_view.focal_length / smallest);
    const MTT_vector& centre = fr_fractal_poly->origin;
    const MTT_vector camera = sc_camera_pos - centre;
    int in_range = 0, in_sight = 0;
    for (FRVET_vegetation& plant : buffer) {
        const MTT_vector offset = plant.position - camera;
        if (std::max({fabsf(offset.x), fabsf(offset.y), fabsf(offset.z)}) >= range || plant.destroyed)
            continue;
        const INT_d3d_poly_def* finest = sp_find_model(plant.design->lods[0].poly_index);
        if (!finest) continue;
        ++in_range;
        if (list_nearby && mt_vector_length(offset) < NEARBY) nearby[nearby_count++] = &plant;
        const double screen_radius = scpj_det_screen_radius(offset, finest->radius, smallest);
        if (screen_radius <= 0) continue;
        constexpr int32_t Z_ANGLE = 0;  // plants are only turned about x and y
        rn_add_instance(visible, plant.design->lods[ve_det_level(screen_radius)].poly_index,
                        centre + frve_det_shown_position(plant, finest->radius), plant.x_angle, plant.y_angle,
                        Z_ANGLE);
        ++in_sight;
    }
    UT_TRACE("End Cull Vegetation %d %d out of %d TICK %u", in_sight, in_range, buffer.count, main_frame_ms);
    return in_sight;
}

// All sinking trees began to sink in the same frame.
static void forget_sunken_trees() {
    if (sinking.count && main_frame_count - sinking.records[0].motion_start >= SINKING_FRAMES)
        sinking.count = 0;
}

FRVET_counts frve_cull_vegetation() {
    UT_PERF("frve_cull_veg");
    constexpr double TREE_SIZE = 150, PLANT_SIZE = 40;  // typical radii
    constexpr bool CANT_BE_HIT = false;
    const bool main_view = !rn_view.in_window;
    if (main_view) nearby_count = 0;
    visible.count = 0;
    forget_sunken_trees();
    add_visible(sinking, TREE_SIZE, CANT_BE_HIT);  // drawn, but not counted in the result
    const int trees = add_visible(frve_trees, TREE_SIZE, main_view);
    const int plants = add_visible(frve_plants, PLANT_SIZE, CANT_BE_HIT);
    return {trees, plants};
}

void frve_render_vegetation() {
    UT_PERF("frve_render_veg");
    UT_TRACE("Start Render Vegetation : TICK %u", main_frame_ms);
    const RNT_restore_states at_end;
    // A low sun shines straight at the leaves. With its full light they would glow above the dark ground.
    rn_set_sun_light(float(mt_smooth_step(-0.2, 0.3, fr_viewer.sun_height)), 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);               // leaves can be seen from both sides
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);              // opaque
    d3d_set_material({{1, 1, 1, 1}, {1, 1, 1, 1}, {}, {}, 50});  // white, and without a shine
    constexpr int STAGE = 0;                                     // the shader uses only this texture stage
    d3d_set_sampler_state(STAGE, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(STAGE, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
    d3d_set_pixel_shader(sh_shader(SH_CUT_OUT_PS));  // for textures with transparent parts around the leaves
    rn_render_instances(visible, ve_det_texture());
}

// ---- damage

// A tree's crown counts as a sphere that touches the ground. Its radius, which is also the height of its
// middle, is this share of the radius of the tree's model.
constexpr float CROWN = 0.6f;

MTT_vector frve_det_crown(const FRVET_vegetation& tree, float& radius) {
    const INT_d3d_poly_def* model = sp_find_model(tree.design->lods[0].poly_index);
    radius = model ? CROWN * model->radius : 0;
    return mt_add_vector(fr_fractal_poly->origin + tree.position, tree.up, radius);
}

void frve_destroy_vegetation(FRVET_vegetation& tree) {
    tree.destroyed = 1;
    float radius;
    const MTT_vector crown = frve_det_crown(tree, radius);
    constexpr float SPEED = 3;  // speed of the splinters upwards, in world units a tick
    // radius / CROWN is the radius of the tree's model.
    hwex_create_explosion(crown, tree.up, 0.3f * radius / CROWN, SPEED, BM_STONE_SLOT, HWEX_SPLINTERS,
                          HWEX_WITH_SOUND);
}

bool frve_det_vegetation_hits(LFT_shot& shot) {
    constexpr int STRENGTH = 100;
    // There are only trees while a planet's surface is shown, not in space or in a ring of asteroids.
    if (!fr_surface_active || frrg_ring_active) return false;
    bool hit = false;
    for (int i = 0; i < nearby_count; ++i) {
        FRVET_vegetation& tree = *nearby[i];
        float radius;
        const MTT_vector crown = frve_det_crown(tree, radius);
        if (tree.destroyed || !lf_shot_hits(shot, crown, radius)) continue;
        hit = true;
        tree.damage = uint16_t(std::min(tree.damage + shot.damage, STRENGTH));
        if (tree.damage == STRENGTH) frve_destroy_vegetation(tree);
        if (shot.kind == LF_ROUND) break;
    }
    return hit;
}
