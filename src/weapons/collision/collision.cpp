#include "weapons/collision/collision.h"

#include <cmath>
#include <span>

#include "base/memory.h"
#include "base/utility.h"
#include "mesh/sys_design.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"

COT_sphere_list co_vert_list1, co_vert_list2;
COT_collision_object co_collision_probe;

void co_init() {
    co_vert_list1.spheres = in_malloc_array<COT_bsphere_vert>(CO_MAX_SPHERES, "Collision Object1 Vertices");
    co_vert_list2.spheres = in_malloc_array<COT_bsphere_vert>(CO_MAX_SPHERES, "Collision Object2 Vertices");
}

static COT_collision_object det_group_of_spheres(const HWSHT_ship& ship) {
    const RNT_poly_object& o = *ship.object;
    return {.position = o.position,
            .radius = ship.radius,
            .x_angle = o.x_angle,
            .y_angle = o.y_angle,
            .z_angle = o.z_angle,
            .part_count = ship.ship.comp_count,
            .comps = ship.ship.comps};
}

COT_collision_object co_det_ship_object(const HWSHT_ship& ship) {
    constexpr float SINGLE_SPHERE_DISTANCE = 10'000;  // farther from the player, a ship counts as one sphere
    COT_collision_object object = det_group_of_spheres(ship);
    if (!hwsh_is_player(ship) && ship.player_distance >= SINGLE_SPHERE_DISTANCE) object.part_count = 0;
    return object;
}

COT_collision_object co_det_station_object(const HWSTT_station& station) {
    return {.position = station.position,
            .radius = station.radius,
            .part_count = uint32_t(station.part_count),
            .parts = station.world_parts};
}

bool co_det_boxes_overlap(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius) {
    const auto overlap = [&](double p, double q) {
        return q - b_radius < p + a_radius && q + b_radius > p - a_radius;
    };
    return overlap(a.x, b.x) && overlap(a.y, b.y) && overlap(a.z, b.z);
}

// ---- spheres

static std::span<const COT_bsphere_vert> spheres_of(const COT_sphere_list& list) {
    return {list.spheres, size_t(list.count)};
}

static bool is_intact(const SDSHT_ship_comp& comp) {  // true for damaged components, too
    return comp.damage < comp.damage_limit;
}

static MTT_vector to_world(const COT_collision_object& object, MTT_vector point) {
    mt_rotate_point(point, object.x_angle, object.y_angle, object.z_angle);
    return object.position + point;
}

// The record of a sphere has no position of its own, but names the model's vertex at its centre.
static MTT_vector det_sphere_centre(const SDT_component& part, const INT_d3d_poly_def& model, int sphere) {
    const D3DT_vertex& vertex = model.vertices[model.spheres[sphere].vertex];
    return part.position + MTT_vector{vertex.x, vertex.y, vertex.z};
}

MTT_vector cobd_det_part_sphere_pos(const COT_collision_object& structure, int part,
                                    const INT_d3d_poly_def& model, int sphere) {
    return to_world(structure, det_sphere_centre(structure.parts[part], model, sphere));
}

static void add_structure_spheres(const COT_collision_object& structure, COT_sphere_list& list) {
    for (int32_t i = 0; i < int32_t(structure.part_count); ++i) {
        const SDT_component& part = structure.parts[i];
        const INT_d3d_poly_def* model = sp_find_model(part.mesh);
        if (!model) continue;
        // A part is turned about the middle of the structure, which also moves the part. Adding up the angles
        // of part and structure is an approximation, exact only if both are turned about the same axis.
        COT_collision_object turned = structure;
        turned.x_angle = mt_wrap_angle(structure.x_angle + part.x_angle);
        turned.y_angle = mt_wrap_angle(structure.y_angle + part.y_angle);
        turned.z_angle = mt_wrap_angle(structure.z_angle + part.z_angle);
        const bool has_several = model->sphere_count > 1;
        for (int k = 0; k < model->sphere_count; ++k) {
            const MTT_vector centre = has_several ? det_sphere_centre(part, *model, k) : part.position;
            const float radius = has_several ? model->spheres[k].radius : part.radius;
            list.spheres[list.count++] = {radius, to_world(turned, centre), i};
            if (list.count == CO_MAX_SPHERES) return UT_ERROR("Too Many Bounding Spheres");
        }
    }
}

void co_create_bsphere_vert_list(const COT_collision_object& object, COT_sphere_list& list) {
    list.count = 0;
    if (!object.part_count) {
        list.spheres[list.count++] = {object.radius, object.position, -1};
    } else if (object.comps) {
        for (int32_t i = 0; i < int32_t(object.part_count); ++i) {
            const SDSHT_ship_comp& comp = object.comps[i];
            if (is_intact(comp))
                list.spheres[list.count++] = {comp.radius, to_world(object, comp.position), i};
        }
    } else {
        add_structure_spheres(object, list);
    }
}

static COT_contact det_contact(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius) {
    COT_contact contact;
    contact.normal = b - a;
    const double distance = mt_vector_length(contact.normal);
    if (distance > 0) mt_divide_vector(contact.normal, distance);
    contact.depth = float(fabs(distance - a_radius - b_radius));
    return contact;
}

bool co_det_list_collision(const COT_sphere_list& a, const COT_sphere_list& b, COT_contact& contact) {
    contact.depth = 0;
    for (const COT_bsphere_vert& p : spheres_of(a))
        for (const COT_bsphere_vert& q : spheres_of(b)) {
            if (!co_det_boxes_overlap(p.position, p.radius, q.position, q.radius)) continue;
            const COT_contact pair = det_contact(p.position, p.radius, q.position, q.radius);
            if (pair.depth >= contact.depth) contact = pair;
        }
    return contact.depth != 0;
}

bool co_det_object_collision(const COT_collision_object& a, const COT_collision_object& b,
                             COT_contact& contact) {
    if (!co_det_boxes_overlap(a.position, a.radius, b.position, b.radius)) return false;
    if (!a.part_count && !b.part_count) {
        contact = det_contact(a.position, a.radius, b.position, b.radius);
        return true;
    }
    co_create_bsphere_vert_list(a, co_vert_list1);
    co_create_bsphere_vert_list(b, co_vert_list2);
    return co_det_list_collision(co_vert_list1, co_vert_list2, contact);
}

// ---- shots

void co_prep_det_ship_hit(const HWSHT_ship& ship) {
    UT_PERF("co_prep_det_ship_hit");
    co_collision_probe = det_group_of_spheres(ship);
    co_create_bsphere_vert_list(co_collision_probe, co_vert_list1);
}

void co_prep_det_station_hit(const HWSTT_station& station) {
    co_collision_probe = co_det_station_object(station);
    co_create_bsphere_vert_list(co_collision_probe, co_vert_list1);
}

// Shots may have destroyed the component since its sphere was listed.
static bool is_still_intact(const HWSHT_ship& ship, const COT_bsphere_vert& sphere) {
    return sphere.part >= 0 && is_intact(ship.ship.comps[sphere.part]);
}

MTT_vector co_to_shot_frame(const COT_shot_line& shot, const MTT_vector& point) {
    MTT_vector turned = point - shot.position;
    mt_unrotate_point(turned, shot.x_angle, shot.y_angle, shot.z_angle);
    return turned;
}

bool co_met_this_tick(const MTT_vector& centre, float radius, float distance) {
    return fabsf(centre.x) < radius && fabsf(centre.y) < radius && centre.z >= -radius - distance &&
           centre.z <= radius;
}

// Returns how far ahead on the shot's line the sphere's centre lies. The result is negative if the line
// misses the cube around the sphere, or if the centre lies behind the shot.
static float det_distance_along(const COT_shot_line& shot, const MTT_vector& sphere_centre, float radius) {
    constexpr double SHOT_RADIUS = 0.25;
    const MTT_vector centre = co_to_shot_frame(shot, sphere_centre);
    const double reach = radius + SHOT_RADIUS;
    return fabs(double(centre.x) - shot.x) < reach && fabs(double(centre.y) - shot.y) < reach ? centre.z : -1;
}

bool co_det_ship_2d_hit(const HWSHT_ship& ship, const COT_shot_line& shot, int32_t& component,
                        float& distance) {
    UT_TRACE("START");
    UT_PERF("co_det_ship_2d_hit");
    // First a quick test with the cube around the whole ship.
    if (det_distance_along(shot, co_collision_probe.position, co_collision_probe.radius) < 0) return false;
    component = -1;
    distance = 1e9f;
    for (const COT_bsphere_vert& sphere : spheres_of(co_vert_list1)) {
        if (!is_still_intact(ship, sphere)) continue;
        const float along = det_distance_along(shot, sphere.position, sphere.radius);
        if (along > 0 && along < distance) {
            component = sphere.part;
            distance = along;
        }
    }
    return component != -1;
}

bool co_det_ship_hit(const HWSHT_ship& ship, const MTT_vector& point, int32_t& component) {
    UT_PERF("co_det_ship_hit");
    constexpr float MARGIN = 0.5f;  // units around the point that still count as a hit
    // First a quick test with the cube around the whole ship.
    if (!co_det_boxes_overlap(point, MARGIN, co_collision_probe.position, co_collision_probe.radius))
        return false;
    for (const COT_bsphere_vert& sphere : spheres_of(co_vert_list1))
        if (is_still_intact(ship, sphere) &&
            co_det_boxes_overlap(point, MARGIN, sphere.position, sphere.radius)) {
            component = sphere.part;
            return true;
        }
    return false;
}

// ---- ships near a landing point

bool co_det_ship_in_radius(const MTT_vector& point, float radius) {
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && co_det_boxes_overlap(point, radius, ship.object->position, ship.radius))
            return true;
    return false;
}

// A ship needs its landing point for itself from the approach until it has taken off.
static bool holds_landing_point(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_LANDING, HWSH_LAND_DESCENDING) || mode == HWSH_LANDED_AT_CITY ||
           hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

bool co_det_landing_ship_in_radius(const MTT_vector& point, float radius) {
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && holds_landing_point(ship.mode) &&
            co_det_boxes_overlap(point, radius, ship.land_point, ship.radius))
            return true;
    return false;
}
