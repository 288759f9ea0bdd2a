// collision_shapes.cpp: moves a sphere, the "probe", out of the parts of a station or building. The probe
// stands for a ship.
//
// Each shape lies in a box. There are three ways out of the box, along its x, y and z axis, and the probe
// takes the shortest. The vector `ways` holds how far the probe must move along each axis to get out. For a
// round shape, x and y are corrected, because the shape fills only a part of its box.
#include <cmath>

#include "mesh/sys_design.h"
#include "weapons/collision/collision.h"

// Computes three ways out of the box from `low` to `high`: how far the probe must move along the x axis, or
// along y, or along z, to leave the box. Returns false if the probe doesn't touch the box.
static bool det_ways_out_of_box(const MTT_vector& low, const MTT_vector& high, const MTT_vector& probe,
                                double radius, MTT_vector& ways) {
    constexpr double CLEARANCE = 1.1;  // factor, so that the probe surely doesn't touch the box any more
    for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
        const double position = probe.*axis;
        if (!(position + radius > low.*axis && position - radius < high.*axis)) return false;
        const double way_up = high.*axis - (position - radius), way_down = low.*axis - (position + radius);
        ways.*axis = float((position >= 0 ? way_up : way_down) * CLEARANCE);
    }
    return true;
}

// ---- round shapes. The probe is a ball that stands for a ship.

// Returns whether the probe, whose centre is `from_axis` units from the axis of a cylinder, touches this
// cylinder. Writes to `way_out` how far the probe must move away from the axis to leave the cylinder.
static bool co_det_cylinder_collision(double outer, double from_axis, double probe_radius, double& way_out) {
    way_out = outer - (from_axis - probe_radius);
    return way_out >= 0;
}

// Returns whether the probe, whose centre is `from_axis` units from the axis of a tube, touches the wall of
// this tube. Writes to `way_out` how far the probe must move away from the axis to leave the wall. If the
// probe is nearer to the inner side of the wall, it must move towards the axis, and `way_out` is negative.
static bool co_det_tube_collision(double inner, double outer, double from_axis, double probe_radius,
                                  double& way_out) {
    if (!co_det_cylinder_collision(outer, from_axis, probe_radius, way_out) ||
        from_axis + probe_radius < inner)
        return false;
    if (from_axis < (inner + outer) / 2) way_out = inner - (from_axis + probe_radius);
    return true;
}

// Returns whether the probe touches a spindle, which gets thinner towards both ends, or a waisted spindle,
// which gets thinner towards its middle. The centre of the probe is `from_axis` units from the axis, and
// `along` units from the middle. Writes to `way_out` how far the probe must move away from the axis to leave
// the shape.
static bool co_det_spindle_collision(const SDT_comp_bounds& shape, double along, double from_axis,
                                     double probe_radius, double& way_out) {
    // Each half of the spindle gets thicker from its thin end on, but only over this share of its length. The
    // rest is as thick as a cylinder.
    constexpr double TAPER = 0.6;
    const double half_length = shape.second_size;
    if (fabs(along) >= half_length) return false;
    const double from_thin_end =
        (shape.kind == CO_SPINDLE ? half_length - fabs(along) : fabs(along)) / half_length;
    const double outer = shape.first_size * (from_thin_end > TAPER ? 1 : sqrt(from_thin_end / TAPER));
    return co_det_cylinder_collision(outer, from_axis, probe_radius, way_out);
}

// Returns the distance of a point from the z axis, which is the axis of each round shape.
static double det_distance_from_axis(const MTT_vector& point) {
    return sqrt(double(point.x) * point.x + double(point.y) * point.y);
}

// Returns whether the probe touches the round shape. Writes to `way_out` how far the probe must move away
// from the axis to leave the shape; a negative number means towards the axis.
static bool touches_round_shape(const SDT_comp_bounds& shape, const MTT_vector& probe, double probe_radius,
                                double& way_out) {
    const double from_axis = det_distance_from_axis(probe);
    if (shape.kind == CO_CYLINDER)
        return co_det_cylinder_collision(shape.first_size, from_axis, probe_radius, way_out);
    if (shape.kind == CO_TUBE)  // the two sizes are the inner and the outer radius
        return co_det_tube_collision(shape.first_size, shape.second_size, from_axis, probe_radius, way_out);
    return co_det_spindle_collision(shape, probe.z, from_axis, probe_radius, way_out);
}

// `ways` holds the three ways out of a box (see the top of this file). Corrects them for the round shape that
// lies in the box. Afterwards the ways lead along the axes of this shape. Returns false if the probe touches
// only the box, and not the shape.
static bool fit_ways_to_round_shape(const SDT_comp_bounds& shape, MTT_vector probe, double probe_radius,
                                    MTT_vector& ways) {
    mt_unrotate_point(probe, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_unrotate_point(ways, shape.x_angle, shape.y_angle, shape.z_angle);
    double way_out;
    if (!touches_round_shape(shape, probe, probe_radius, way_out)) return false;
    // The vector (x, y) of `ways` leads away from the axis. This vector keeps its direction, and gets the
    // length `way_out`.
    if (const double length = det_distance_from_axis(ways); length > 0) {
        ways.x = float(ways.x / length * way_out);
        ways.y = float(ways.y / length * way_out);
    }
    return true;
}

// ---- parts

// `ways` holds the ways out of a box along the x, y and z axis. Returns only the shortest of the three: the
// other two numbers are 0.
static MTT_vector keep_shortest(const MTT_vector& ways) {
    const float x = fabsf(ways.x), y = fabsf(ways.y), z = fabsf(ways.z);
    if (z <= x && z <= y) return {0, 0, ways.z};
    return y <= x ? MTT_vector{0, ways.y, 0} : MTT_vector{ways.x, 0, 0};
}

// Computes how far the probe must move along the x, y or z axis to leave the box around a shape. Returns
// false if the probe doesn't touch this box.
static bool det_ways_out_of_bounds(const SDT_comp_bounds& shape, const MTT_vector& probe, float radius,
                                   MTT_vector& ways) {
    if (shape.kind != CO_POINT_BOX) return det_ways_out_of_box(shape.low, shape.high, probe, radius, ways);
    // The box is a single point. Its record has only one number, for all three coordinates.
    const MTT_vector point = {shape.radius, shape.radius, shape.radius};
    return det_ways_out_of_box(point, point, probe, radius, ways);
}

// Returns whether the probe touches this part of a station or building, and writes the shortest movement out
// of the part to `push`. `probe` is the centre of the probe. This position and `push` are both in the frame
// of the station or building.
static bool det_part_collision(const SDT_component& part, MTT_vector probe, float radius, MTT_vector& push) {
    const SDT_comp_bounds& shape = part.bounds;
    const bool round = shape.kind >= CO_CYLINDER && shape.kind <= CO_WAISTED_SPINDLE;
    if (!round && shape.kind != CO_BOX && shape.kind != CO_POINT_BOX) return false;
    // Turn the probe into the frame of the part. Parts are turned about the middle of the whole structure.
    mt_unrotate_point(probe, part.x_angle, part.y_angle, part.z_angle);
    probe = probe - part.position;
    MTT_vector ways;
    if (!det_ways_out_of_bounds(shape, probe, radius, ways)) return false;
    if (round && !fit_ways_to_round_shape(shape, probe, radius, ways)) return false;
    // The probe must move along x and also along y to leave a round shape. If keep_shortest keeps only one of
    // the two, the probe moves only a part of the way out, and needs several ticks.
    push = keep_shortest(ways);
    // Turn `push` back: from the frame of a round shape to the frame of its part, and then to the frame of
    // the structure.
    if (round) mt_rotate_point(push, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_rotate_point(push, part.x_angle, part.y_angle, part.z_angle);
    return true;
}

// Moves the probe (a ball that stands for a ship) out of all parts of a station or building that it touches,
// one after the other. Writes the largest of these movements to `correction`, and its length to `depth`.
// Returns false if the probe touches nothing. Each movement may push the probe into the next part, so its
// position is computed again after each.
bool co_det_structure_collision(const COT_collision_object& structure, COT_collision_object& probe,
                                MTT_vector& correction, float& depth) {
    if (!co_det_boxes_overlap(structure.position, structure.radius, probe.position, probe.radius))
        return false;
    const auto det_local_position = [&] {  // returns the position of the probe in the frame of the structure
        MTT_vector local = probe.position - structure.position;
        mt_unrotate_point(local, structure.x_angle, structure.y_angle, structure.z_angle);
        return local;
    };
    MTT_vector local = det_local_position();
    bool touched = false;
    depth = 0;
    for (uint32_t i = 0; i < structure.part_count; ++i) {
        MTT_vector push;
        if (!det_part_collision(structure.parts[i], local, probe.radius, push)) continue;
        touched = true;
        mt_rotate_point(push, structure.x_angle, structure.y_angle, structure.z_angle);
        probe.position = probe.position + push;
        local = det_local_position();
        if (const float length = mt_vector_length(push); length > depth) {
            depth = length;
            correction = push;
        }
    }
    return touched;
}
