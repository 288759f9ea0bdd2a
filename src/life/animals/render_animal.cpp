#include "life/animals/render_animal.h"

#include <algorithm>
#include <cmath>

#include "life/animals/animation.h"
#include "render/instances.h"
#include "render/render.h"

static RNT_instances added_parts;  // the parts of all animals that were added and not drawn yet

void rnan_init() {
    constexpr int ROOM = 8'000;  // parts of about 250 animals; a larger herd is drawn in several steps
    if (!added_parts.room) rn_create_instances(added_parts, ROOM, "Animal Parts");
}

// ---- placing

static MTT_vector step_from(const MTT_vector& joint, MTT_vector step, const SDT_joint_angles& angles) {
    mt_rotate_point(step, angles.x, angles.y, angles.z);
    return joint + step;
}

// Returns the position of a joint of the chain whose first joint lies at `position`.
static MTT_vector follow_chain(const SDANT_chain& chain, MTT_vector position, int joint) {
    for (int k = 0; k < joint; ++k)
        // Length 0: the chain doesn't have this joint. In a short neck, some are missing before the skull's.
        if (chain.lengths[k] != 0) position = step_from(position, {0, 0, -chain.lengths[k]}, chain.angles[k]);
    return position;
}

static MTT_vector det_position_on_body(const SDANT_animal& animal, const SDANT_chain& chain, int joint) {
    return follow_chain(chain, step_from({}, chain.root, animal.chains[SDAN_BODY][SDAN_RIGHT].angles[0]),
                        joint);
}

static MTT_vector det_position_on_skull(const SDANT_animal& animal, const SDANT_chain& antenna, int joint) {
    const SDANT_chain& head = animal.chains[SDAN_HEAD][SDAN_RIGHT];
    const MTT_vector skull = det_position_on_body(animal, head, SDAN_SKULL_JOINT);
    return follow_chain(antenna, step_from(skull, antenna.root, head.angles[SDAN_SKULL_JOINT]), joint);
}

void rnan_place_animal_comps(SDANT_animal& animal, SDT_component& part) {
    const SDANT_chain& chain = sdan_chain_of(animal, part);
    const int joint = sdan_det_joint(part.type);
    if (part.type >= SDAN_PART_ANTENNA)
        part.world_position = det_position_on_skull(animal, chain, joint);
    else if (part.type == SDAN_PART_JAW)  // its own joint lies at the snout, where only mandibles belong
        part.world_position = det_position_on_body(animal, chain, SDAN_SKULL_JOINT);
    else
        part.world_position = det_position_on_body(animal, chain, joint);
    part.x_angle = chain.angles[joint].x;
    part.y_angle = chain.angles[joint].y;
    part.z_angle = chain.angles[joint].z;
}

static void widen(RNANT_extent& extent, const SDT_component& part) {
    const INT_d3d_poly_def* model = sp_find_model(part.mesh);
    for (int k = 0; model && k < model->vertex_count; ++k) {
        const D3DT_vertex& v = model->vertices[k];
        const MTT_vector p =
            step_from(part.world_position, {v.x, v.y, v.z}, {part.x_angle, part.y_angle, part.z_angle});
        extent = {std::max(extent.radius, sqrtf(p.x * p.x + p.z * p.z)), std::min(extent.top, p.y),
                  std::max(extent.bottom, p.y)};
    }
}

RNANT_extent rnan_det_animal_extent(SDANT_animal& animal, uint8_t motion) {
    RNANT_extent extent = {};
    sdan_install_motion(animal, motion);
    for (uint16_t frame = 0; frame < sdan_det_cycle_frames(animal); ++frame) {
        sdan_apply_animation_frame(animal, frame);
        for (int i = 0; i < animal.part_count; ++i) {
            rnan_place_animal_comps(animal, animal.parts[i]);
            widen(extent, animal.parts[i]);
        }
    }
    return extent;
}

// ---- drawing

static int det_coarsest_detail(int32_t type) {
    if (type >= SDAN_PART_ANTENNA) return 1;
    if (type == SDAN_PART_FOOT || (type >= SDAN_PART_JAW && type <= SDAN_PART_RIGHT_MANDIBLE)) return 2;
    return 3;
}

void rnan_add_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                     int32_t y_angle, int32_t z_angle) {
    if (added_parts.count + animal.part_count > added_parts.room) rnan_render_added_animals();
    constexpr float SCALE = 1;
    D3DT_matrix animal_matrix, part_matrix;
    d3d_create_world_matrix(position, SCALE, x_angle, y_angle, z_angle, animal_matrix);
    for (int i = 0; i < animal.part_count; ++i) {
        SDT_component& part = animal.parts[i];
        if (detail > det_coarsest_detail(part.type)) continue;
        rnan_place_animal_comps(animal, part);
        d3d_create_world_matrix(part.world_position, SCALE, part.x_angle, part.y_angle, part.z_angle,
                                part_matrix);
        // The first matrix places the part in the animal, the second the animal in the world.
        rn_add_instance(added_parts, part.mesh, part_matrix * animal_matrix);
    }
}

void rnan_render_added_animals() {
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_material({{1, 1, 1, 1}, {1, 1, 1, 1}, {}, {}, 50});  // white, and without a shine
    rn_render_instances(added_parts);
}

void rnan_render_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                        int32_t y_angle, int32_t z_angle) {
    rnan_add_animal(animal, position, detail, x_angle, y_angle, z_angle);
    rnan_render_added_animals();
}
