// collision_shapes.cpp: keeps ships from flying through the parts of stations and buildings.
//
// The probe is a sphere that stands for a ship. Each part has a shape, and each shape lies in a box. The
// probe can leave the shape along the x, y or z axis: `exits` says how far it must move along each of them.
// It takes the shortest way, the correction.
#include <cmath>

#include "mesh/sys_design.h"
#include "weapons/collision/collision.h"

// ---- boxes. Here and below, `probe` is the position of the probe's centre, in the frame of the shape.

static bool co_det_box_collision(const MTT_vector& low, const MTT_vector& high, const MTT_vector& probe,
                                 double probe_radius, MTT_vector& exits) {
    constexpr double CLEARANCE = 1.1;  // factor, so that the probe surely doesn't touch the box any more
    for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
        const double position = probe.*axis;
        if (!(position + probe_radius > low.*axis && position - probe_radius < high.*axis)) return false;
        const double way_up = high.*axis - (position - probe_radius),
                     way_down = low.*axis - (position + probe_radius);
        // The part's origin lies in the box. The probe moves away from it.
        exits.*axis = float((position >= 0 ? way_up : way_down) * CLEARANCE);
    }
    return true;
}

static bool co_det_point_box_collision(float coordinate, const MTT_vector& probe, double probe_radius,
                                       MTT_vector& exits) {
    const MTT_vector point = {coordinate, coordinate, coordinate};
    return co_det_box_collision(point, point, probe, probe_radius, exits);
}

// ---- round shapes. Their axis is z, and `from_axis` is the distance of the probe's centre from it.
// `outwards` is how far the probe must move away from the axis to leave the shape. A negative number means
// towards the axis.

static bool co_det_cylinder_collision(double outer, double from_axis, double probe_radius, double& outwards) {
    outwards = outer - (from_axis - probe_radius);
    return outwards >= 0;
}

static bool co_det_tube_collision(double inner, double outer, double from_axis, double probe_radius,
                                  double& outwards) {
    if (!co_det_cylinder_collision(outer, from_axis, probe_radius, outwards) ||
        from_axis + probe_radius < inner)
        return false;
    if (from_axis < (inner + outer) / 2) outwards = inner - (from_axis + probe_radius);
    return true;
}

// `along` is how far the probe's centre lies from the middle of the spindle, measured along the axis.
static bool co_det_spindle_collision(const SDT_comp_bounds& shape, double along, double from_axis,
                                     double probe_radius, double& outwards) {
    // Each half of the spindle gets thicker from its thin end on, but only over this share of its length.
    // From there on the thickness stays the same.
    constexpr double TAPER = 0.6;
    const double half_length = shape.second_size;
    if (fabs(along) >= half_length) return false;
    const double from_thin_end =
        (shape.kind == CO_SPINDLE ? half_length - fabs(along) : fabs(along)) / half_length;
    const double outer = shape.first_size * (from_thin_end > TAPER ? 1 : sqrt(from_thin_end / TAPER));
    return co_det_cylinder_collision(outer, from_axis, probe_radius, outwards);
}

static double det_distance_from_axis(const MTT_vector& point) {
    return sqrt(double(point.x) * point.x + double(point.y) * point.y);
}

// `exits` holds the ways out of the box around the shape. Changes x and y, so that they lead out of the shape
// itself. They are only roughly right: they keep their proportion, and don't lead straight away from the
// axis. Returns false if the probe touches only the box.
static bool det_round_collision(const SDT_comp_bounds& shape, const MTT_vector& probe, double probe_radius,
                                MTT_vector& exits) {
    const double from_axis = det_distance_from_axis(probe);
    double outwards = 0;
    const bool touched =
        shape.kind == CO_CYLINDER
            ? co_det_cylinder_collision(shape.first_size, from_axis, probe_radius, outwards)
        : shape.kind == CO_TUBE
            ? co_det_tube_collision(shape.first_size, shape.second_size, from_axis, probe_radius, outwards)
            : co_det_spindle_collision(shape, probe.z, from_axis, probe_radius, outwards);
    if (!touched) return false;
    if (const double length = det_distance_from_axis(exits); length > 0) {
        exits.x = float(exits.x / length * outwards);
        exits.y = float(exits.y / length * outwards);
    }
    return true;
}

// ---- parts

static MTT_vector keep_shortest(const MTT_vector& exits) {
    const float x = fabsf(exits.x), y = fabsf(exits.y), z = fabsf(exits.z);
    if (z <= x && z <= y) return {0, 0, exits.z};
    return y <= x ? MTT_vector{0, exits.y, 0} : MTT_vector{exits.x, 0, 0};
}

// `probe` is the position of the probe's centre in the frame of the structure, and `correction` is in this
// frame, too.
static bool det_part_collision(const SDT_component& part, MTT_vector probe, float probe_radius,
                               MTT_vector& correction) {
    const SDT_comp_bounds& shape = part.bounds;
    const bool is_round = shape.kind >= CO_CYLINDER && shape.kind <= CO_WAISTED_SPINDLE;
    if (!is_round && shape.kind != CO_POINT_BOX && shape.kind != CO_BOX) return false;

    // A part is turned about the middle of the structure, so the turn comes before the position.
    mt_unrotate_point(probe, part.x_angle, part.y_angle, part.z_angle);
    probe = probe - part.position;
    MTT_vector exits;
    if (shape.kind == CO_POINT_BOX ? !co_det_point_box_collision(shape.radius, probe, probe_radius, exits)
                                   : !co_det_box_collision(shape.low, shape.high, probe, probe_radius, exits))
        return false;
    if (is_round) {  // a round shape can be turned within its part
        mt_unrotate_point(probe, shape.x_angle, shape.y_angle, shape.z_angle);
        mt_unrotate_point(exits, shape.x_angle, shape.y_angle, shape.z_angle);
        if (!det_round_collision(shape, probe, probe_radius, exits)) return false;
    }

    correction = keep_shortest(exits);  // can be too short for a round shape: later ticks push again
    if (is_round) mt_rotate_point(correction, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_rotate_point(correction, part.x_angle, part.y_angle, part.z_angle);
    return true;
}

bool co_det_structure_collision(const COT_collision_object& structure, COT_collision_object& probe,
                                MTT_vector& correction, float& depth) {
    if (!co_det_boxes_overlap(structure.position, structure.radius, probe.position, probe.radius))
        return false;
    const auto det_local_position = [&] {  // of the probe, in the frame of the structure
        MTT_vector local = probe.position - structure.position;
        mt_unrotate_point(local, structure.x_angle, structure.y_angle, structure.z_angle);
        return local;
    };
    MTT_vector local = det_local_position();
    bool touched = false;
    depth = 0;
    for (uint32_t i = 0; i < structure.part_count; ++i) {
        MTT_vector part_correction;
        if (!det_part_collision(structure.parts[i], local, probe.radius, part_correction)) continue;
        touched = true;
        mt_rotate_point(part_correction, structure.x_angle, structure.y_angle, structure.z_angle);
        probe.position = probe.position + part_correction;  // perhaps into the next part of the structure
        local = det_local_position();
        if (const float length = mt_vector_length(part_correction); length > depth) {
            depth = length;
            correction = part_correction;
        }
    }
    return touched;
}
