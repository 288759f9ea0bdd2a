// collision_shapes.cpp: moves a sphere, the "probe", out of the parts of a station or building. The probe
// stands for a ship.
//
// Each shape lies in a box. The probe can leave the box along its x, y or z axis, and moves along the axis
// with the shortest distance. In the vector `exits`, x, y and z are these three distances.
#include <cmath>

#include "mesh/sys_design.h"
#include "weapons/collision/collision.h"

// Computes how far the probe must move to leave the box from `low` to `high`: exits.x if it moves along the x
// axis, exits.y along y, or exits.z along z. Returns false if the probe doesn't touch the box.
static bool det_exits_of_box(const MTT_vector& low, const MTT_vector& high, const MTT_vector& probe,
                             double radius, MTT_vector& exits) {
    constexpr double CLEARANCE = 1.1;  // factor, so that the probe surely doesn't touch the box any more
    for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
        const double position = probe.*axis;
        if (!(position + radius > low.*axis && position - radius < high.*axis)) return false;
        const double way_up = high.*axis - (position - radius), way_down = low.*axis - (position + radius);
        exits.*axis = float((position >= 0 ? way_up : way_down) * CLEARANCE);
    }
    return true;
}

// ---- round shapes. The probe is a ball that stands for a ship.

// Returns whether the probe touches a cylinder. `from_axis` is the distance between the probe's centre and
// the cylinder's axis. Writes to `way_out` how far the probe must move away from the axis to leave the
// cylinder.
static bool co_det_cylinder_collision(double outer, double from_axis, double probe_radius, double& way_out) {
    way_out = outer - (from_axis - probe_radius);
    return way_out >= 0;
}

// Returns whether the probe touches the wall of a tube. `from_axis` is the distance between the probe's
// centre and the tube's axis. Writes to `way_out` how far the probe must move away from the axis to leave the
// wall; a negative number means towards the axis.
static bool co_det_tube_collision(double inner, double outer, double from_axis, double probe_radius,
                                  double& way_out) {
    if (!co_det_cylinder_collision(outer, from_axis, probe_radius, way_out) ||
        from_axis + probe_radius < inner)
        return false;
    if (from_axis < (inner + outer) / 2) way_out = inner - (from_axis + probe_radius);
    return true;
}

// Returns whether the probe touches a spindle, which is thinnest at both ends, or a waisted spindle, which is
// thinnest in the middle. The centre of the probe is `from_axis` units from the axis, and `along` units from
// the middle. Writes to `way_out` how far the probe must move away from the axis to leave the shape.
static bool co_det_spindle_collision(const SDT_comp_bounds& shape, double along, double from_axis,
                                     double probe_radius, double& way_out) {
    // Each half of the spindle gets thicker from its thin end on, but only over this share of its length.
    // From there on the thickness stays the same.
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

// Changes `exits` from the way out of the box around a round shape to the way out of the shape itself, along
// the shape's own axes. Returns false if the probe touches only the box.
static bool fit_exits_to_round_shape(const SDT_comp_bounds& shape, MTT_vector probe, double probe_radius,
                                     MTT_vector& exits) {
    mt_unrotate_point(probe, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_unrotate_point(exits, shape.x_angle, shape.y_angle, shape.z_angle);
    double way_out;  // how far the probe must move away from the shape's axis, which is z
    if (!touches_round_shape(shape, probe, probe_radius, way_out)) return false;
    // Give (exits.x, exits.y) the length `way_out`, and keep its direction.
    if (const double length = det_distance_from_axis(exits); length > 0) {
        exits.x = float(exits.x / length * way_out);
        exits.y = float(exits.y / length * way_out);
    }
    return true;
}

// ---- parts

// `exits` says how far the probe must move along each axis to leave a shape. Returns only the shortest of
// these three movements.
static MTT_vector keep_shortest(const MTT_vector& exits) {
    const float x = fabsf(exits.x), y = fabsf(exits.y), z = fabsf(exits.z);
    if (z <= x && z <= y) return {0, 0, exits.z};
    return y <= x ? MTT_vector{0, exits.y, 0} : MTT_vector{exits.x, 0, 0};
}

// Computes how far the probe must move along the x, y or z axis to leave the box around a shape. Returns
// false if the probe doesn't touch this box.
static bool det_exits_of_bounds(const SDT_comp_bounds& shape, const MTT_vector& probe, float radius,
                                MTT_vector& exits) {
    if (shape.kind != CO_POINT_BOX) return det_exits_of_box(shape.low, shape.high, probe, radius, exits);
    const MTT_vector point = {shape.radius, shape.radius, shape.radius};
    return det_exits_of_box(point, point, probe, radius, exits);
}

// Returns whether the probe touches the shape, and writes the shortest movement out of the shape to `push`.
// All positions are in the frame of the part that has this shape.
static bool det_shape_collision(const SDT_comp_bounds& shape, const MTT_vector& probe, float radius,
                                MTT_vector& push) {
    const bool round = shape.kind >= CO_CYLINDER;
    MTT_vector exits;  // how far the probe must move along each axis to leave the shape
    if (!det_exits_of_bounds(shape, probe, radius, exits)) return false;
    if (round && !fit_exits_to_round_shape(shape, probe, radius, exits)) return false;
    push = keep_shortest(exits);  // for a round shape, `push` can be too short: later ticks push again
    // `push` is along an axis of the round shape, which can be turned within its part. Turn `push` as well.
    if (round) mt_rotate_point(push, shape.x_angle, shape.y_angle, shape.z_angle);
    return true;
}

// Returns whether ships collide with shapes of this kind. They fly through all others.
static bool stops_ships(int32_t kind) {
    return kind == CO_POINT_BOX || kind == CO_BOX || (kind >= CO_CYLINDER && kind <= CO_WAISTED_SPINDLE);
}

// Returns whether the probe touches this part of a station or building, and writes the shortest movement out
// of the part to `push`. `probe` (its centre) and `push` are in the frame of the station or building.
static bool det_part_collision(const SDT_component& part, MTT_vector probe, float radius, MTT_vector& push) {
    if (!stops_ships(part.bounds.kind)) return false;
    // Turn the probe into the frame of the part. Parts are turned about the middle of the whole structure.
    mt_unrotate_point(probe, part.x_angle, part.y_angle, part.z_angle);
    if (!det_shape_collision(part.bounds, probe - part.position, radius, push)) return false;
    mt_rotate_point(push, part.x_angle, part.y_angle, part.z_angle);
    return true;
}

// Moves the probe, a ball that stands for a ship, out of all parts of a station or building that it touches.
// Writes the largest of these movements to `correction`, and its length to `depth`. Returns false if the
// probe touches nothing.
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
        probe.position = probe.position + push;  // perhaps into the next part of the structure
        local = det_local_position();
        if (const float length = mt_vector_length(push); length > depth) {
            depth = length;
            correction = push;
        }
    }
    return touched;
}
