// collision_shapes.cpp: a sphere against the parts of a station or building.
//
// Each shape lies in a box. The box says how far the sphere would have to go along each axis to be out of it,
// a round shape then changes the two ways across its axis, and the shortest of the three is taken.
#include <cmath>

#include "mesh/sys_design.h"
#include "weapons/collision/collision.h"

// `place` is the probe's, in the part's frame; so it is in all that follow.
static bool det_ways_out_of_box(const MTT_vector& low, const MTT_vector& high, const MTT_vector& place,
                                double radius, MTT_vector& ways) {
    constexpr double CLEAR = 1.1;  // a little farther than it takes
    for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
        const double at = place.*axis;
        if (!(at + radius > low.*axis && at - radius < high.*axis)) return false;
        ways.*axis = float((at >= 0 ? high.*axis - (at - radius) : low.*axis - (at + radius)) * CLEAR);
    }
    return true;
}

// ---- round shapes: whether a probe that far from the axis touches, and how far out it must go

static bool co_det_cylinder_collision(double outer, double from_axis, double radius, double& out) {
    out = outer - (from_axis - radius);
    return out >= 0;
}

static bool co_det_tube_collision(double inner, double outer, double from_axis, double radius, double& out) {
    if (!co_det_cylinder_collision(outer, from_axis, radius, out) || from_axis + radius < inner) return false;
    if (from_axis < (inner + outer) / 2) out = inner - (from_axis + radius);
    return true;
}

static bool co_det_spindle_collision(const SDT_comp_bounds& shape, double along, double from_axis,
                                     double radius, double& out) {
    constexpr double TAPER = 0.6;  // of the half length, from a point to the full width
    const double half_length = shape.second_size;
    if (fabs(along) >= half_length) return false;
    const double from_point =
        (shape.kind == CO_SPINDLE ? half_length - fabs(along) : fabs(along)) / half_length;
    const double outer = shape.first_size * (from_point > TAPER ? 1 : sqrt(from_point / TAPER));
    return co_det_cylinder_collision(outer, from_axis, radius, out);
}

// Brings the ways out of the box into the shape's frame, and fits them to it.
static bool fit_ways_to_round_shape(const SDT_comp_bounds& shape, MTT_vector place, double radius,
                                    MTT_vector& ways) {
    mt_unrotate_point(place, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_unrotate_point(ways, shape.x_angle, shape.y_angle, shape.z_angle);
    const auto across = [](const MTT_vector& v) { return sqrt(double(v.x) * v.x + double(v.y) * v.y); };
    const double from_axis = across(place);
    double out;
    const bool touched =
        shape.kind == CO_CYLINDER ? co_det_cylinder_collision(shape.first_size, from_axis, radius, out)
        : shape.kind == CO_TUBE
            ? co_det_tube_collision(shape.first_size, shape.second_size, from_axis, radius, out)
            : co_det_spindle_collision(shape, place.z, from_axis, radius, out);
    if (!touched) return false;
    if (const double length = across(ways); length > 0) {
        ways.x = float(ways.x / length * out);
        ways.y = float(ways.y / length * out);
    }
    return true;
}

// ---- parts

static MTT_vector keep_shortest(const MTT_vector& ways) {
    const float x = fabsf(ways.x), y = fabsf(ways.y), z = fabsf(ways.z);
    if (z <= x && z <= y) return {0, 0, ways.z};
    return y <= x ? MTT_vector{0, ways.y, 0} : MTT_vector{ways.x, 0, 0};
}

// The place is given, and the correction comes back, in the structure's frame.
static bool det_part_collision(const SDT_component& part, MTT_vector place, float radius,
                               MTT_vector& correction) {
    const SDT_comp_bounds& shape = part.bounds;
    const bool round = shape.kind >= CO_CYLINDER && shape.kind <= CO_WAISTED_SPINDLE;
    if (!round && shape.kind != CO_BOX && shape.kind != CO_POINT_BOX) return false;
    mt_unrotate_point(place, part.x_angle, part.y_angle, part.z_angle);
    place = place - part.position;

    const MTT_vector point = {shape.radius, shape.radius, shape.radius};
    const bool is_point = shape.kind == CO_POINT_BOX;
    MTT_vector ways;
    if (!det_ways_out_of_box(is_point ? point : shape.low, is_point ? point : shape.high, place, radius,
                             ways))
        return false;
    if (round && !fit_ways_to_round_shape(shape, place, radius, ways)) return false;
    correction = keep_shortest(ways);
    if (round) mt_rotate_point(correction, shape.x_angle, shape.y_angle, shape.z_angle);
    mt_rotate_point(correction, part.x_angle, part.y_angle, part.z_angle);
    return true;
}

bool co_det_structure_collision(const COT_collision_object& structure, COT_collision_object& probe,
                                MTT_vector& correction, float& depth) {
    if (!co_det_boxes_overlap(structure.position, structure.radius, probe.position, probe.radius))
        return false;
    const auto det_place = [&] {
        MTT_vector place = probe.position - structure.position;
        mt_unrotate_point(place, structure.x_angle, structure.y_angle, structure.z_angle);
        return place;
    };
    MTT_vector place = det_place();
    bool touched = false;
    depth = 0;
    for (uint32_t i = 0; i < structure.part_count; ++i) {
        MTT_vector push;
        if (!det_part_collision(structure.parts[i], place, probe.radius, push)) continue;
        touched = true;
        mt_rotate_point(push, structure.x_angle, structure.y_angle, structure.z_angle);
        probe.position = probe.position + push;
        place = det_place();
        if (const float length = mt_vector_length(push); length > depth) {
            depth = length;
            correction = push;
        }
    }
    return touched;
}
