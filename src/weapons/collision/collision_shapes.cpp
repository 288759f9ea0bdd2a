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
// along y, or along z, to leave the box. Returns false if the probe doesn't touch the box. `probe` is the
// position of the probe in the frame of the part, `radius` its radius.
static bool det_ways_out_of_box(const MTT_vector& low, const MTT_vector& high, const MTT_vector& probe,
                                double radius, MTT_vector& ways) {
    constexpr double CLEARANCE = 1.1;  // factor, so that the probe surely doesn't touch the box any more
    for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
        const double position = probe.*axis;
        if (!(position + radius > low.*axis && position - radius < high.*axis)) return false;
        // `position` is counted from the part's own position. If it is positive, the probe leaves the box
        // through the side `high`, otherwise through the side `low`.
        ways.*axis = float(
            (position >= 0 ? high.*axis - (position - radius) : low.*axis - (position + radius)) * CLEARANCE);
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

// Computes how a probe gets out of a round part of a station or building, such as a cylinder. The part lies
// in a box, which it doesn't fill. Before the call, `ways` holds the ways out of this box, along the x, y and
// z axis of the part. Afterwards it holds the ways out of the round shape, along the axes of the shape, whose
// own axis is z. Returns false if the probe touches only the box and not the shape.
static bool fit_ways_to_round_shape(const SDT_comp_bounds& shape, MTT_vector probe, double probe_radius,
                                    MTT_vector& ways) {
    // Turns both vectors from the frame of the part to that of its shape.
    mt_unrotate_point(probe, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_unrotate_point(ways, shape.x_angle, shape.y_angle, shape.z_angle);
    // Returns how long a vector is without its part along z, the axis of the shape.
    const auto across = [](const MTT_vector& v) { return sqrt(double(v.x) * v.x + double(v.y) * v.y); };
    const double from_axis = across(probe);
    // first_size is the radius of the shape, or the inner radius of a tube. second_size is a tube's outer
    // radius.
    double way_out;  // how far the probe must move away from the axis; negative: towards the axis
    const bool touched =
        shape.kind == CO_CYLINDER
            ? co_det_cylinder_collision(shape.first_size, from_axis, probe_radius, way_out)
        : shape.kind == CO_TUBE
            ? co_det_tube_collision(shape.first_size, shape.second_size, from_axis, probe_radius, way_out)
            : co_det_spindle_collision(shape, probe.z, from_axis, probe_radius, way_out);
    if (!touched) return false;
    // The way across the axis of the shape keeps its direction, and gets the length `way_out`.
    if (const double length = across(ways); length > 0) {
        ways.x = float(ways.x / length * way_out);
        ways.y = float(ways.y / length * way_out);
    }
    return true;
}

// ---- parts

// `ways` holds the ways out of a box along the x, y and z axis. Returns the shortest one, with the other two
// set to 0.
static MTT_vector keep_shortest(const MTT_vector& ways) {
    const float x = fabsf(ways.x), y = fabsf(ways.y), z = fabsf(ways.z);
    if (z <= x && z <= y) return {0, 0, ways.z};
    return y <= x ? MTT_vector{0, ways.y, 0} : MTT_vector{ways.x, 0, 0};
}

// Returns whether the probe touches this part of a station or building, and writes the shortest movement out
// of the part to `push`. The probe is a ball that stands for a ship, with its centre at `probe`. This
// position and `push` are both in the frame of the station or building.
static bool det_part_collision(const SDT_component& part, MTT_vector probe, float radius, MTT_vector& push) {
    const SDT_comp_bounds& shape = part.bounds;
    const bool round = shape.kind >= CO_CYLINDER && shape.kind <= CO_WAISTED_SPINDLE;
    if (!round && shape.kind != CO_BOX && shape.kind != CO_POINT_BOX) return false;
    // The angles of a part turn it about the middle of the structure, and not about its own position. So the
    // probe is turned first.
    mt_unrotate_point(probe, part.x_angle, part.y_angle, part.z_angle);
    probe = probe - part.position;

    // A box reaches from its corner `low` to its corner `high`. A CO_POINT_BOX has no size: both corners are
    // the same point, whose x, y and z are all shape.radius.
    const MTT_vector point = {shape.radius, shape.radius, shape.radius};
    const bool is_point = shape.kind == CO_POINT_BOX;
    MTT_vector ways;  // how far the probe must move along each axis to leave the box
    if (!det_ways_out_of_box(is_point ? point : shape.low, is_point ? point : shape.high, probe, radius,
                             ways))
        return false;
    if (round && !fit_ways_to_round_shape(shape, probe, radius, ways)) return false;
    // The shortest of the three ways may not lead completely out of a round shape. Then the ship gets free
    // after a few ticks.
    push = keep_shortest(ways);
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
