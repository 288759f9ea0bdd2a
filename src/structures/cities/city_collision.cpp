#include "structures/cities/city_collision.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "base/utility.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_land_city.h"
#include "ships/roles/hw_ship_salvage.h"
#include "structures/cities/city.h"
#include "surface/fractal.h"
#include "weapons/collision/collision.h"
#include "weapons/collision/collision_pass.h"

// ---- simple shapes: a ship is pushed away from the centre of the shape

// The result is relative to `origin`, in the axes of `thing`: a building or component.
template <typename Turned>
static MTT_vector det_local_position(const HWSHT_ship& ship, const MTT_vector& origin, const Turned& thing) {
    MTT_vector position = ship.object->position - origin;
    mt_unrotate_point(position, thing.x_angle, thing.y_angle, thing.z_angle);
    return position;
}

// These functions return how far a ship reaches into a cylinder or box around the origin: 0 or less if it
// doesn't touch the shape. `p` is the ship's position in the axes of the shape.
static double det_cylinder_depth(const MTT_vector& p, float ship_radius, double radius, double half_height) {
    return ship_radius + std::min(radius - hypot(double(p.x), double(p.y)), half_height - fabs(p.z));
}
static double det_box_depth(const MTT_vector& p, float ship_radius, double half_width, double half_height) {
    return ship_radius + std::min({half_width - fabs(p.x), half_width - fabs(p.y), half_height - fabs(p.z)});
}

// `depth` is how deep the ship is inside a shape, `inwards` the direction to the centre of the shape. Returns
// whether the ship had to be pushed.
static bool push_out(HWSHT_ship& ship, double depth, const MTT_vector& inwards) {
    if (depth <= 0) return false;
    const double push = 1.1 * depth;  // a little farther than needed
    ship.object->position = mt_add_vector(ship.object->position, inwards, -push);
    cobd_create_collision_ifx(ship, float(push), inwards);  // the player feels the push in the joystick
    return true;
}

static bool push_out_of_cylinder(HWSHT_ship& ship, const SDT_component& comp, float radius,
                                 float half_height) {
    const MTT_vector& middle = comp.world_position;
    if (!co_det_boxes_overlap(ship.object->position, ship.radius, middle, comp.radius)) return false;
    const double depth =
        det_cylinder_depth(det_local_position(ship, middle, comp), ship.radius, radius, half_height);
    return push_out(ship, depth, hwmv_det_direction(ship.object->position, middle));
}

static void break_wreck(HWSHT_ship& ship) {
    if (ship.purpose == HWSH_WRECK) hwshdm_destroy_all_components(ship, nullptr);
}

// ---- buildings

static std::span<const FRBDT_building> det_near_buildings(const HWSHT_ship& ship, const FRBDT_city& city) {
    if (!frbd_act_building_count ||
        !co_det_boxes_overlap(ship.object->position, ship.radius, city.base.world_position, city.reach))
        return {};
    return {frbd_act_buildings + city.first_building, size_t(city.building_count)};
}

static COT_collision_object det_object(const FRBDT_building& b, const SDT_component* parts, int count) {
    return {b.position, sdbd_build_db[b.type].whole.radius, b.x_angle, b.y_angle, b.z_angle, uint32_t(count),
            parts};
}

// Pushes the ship out of the buildings, and returns whether it touched any.
static bool cobd_det_ship_city_buildings(HWSHT_ship& ship, const FRBDT_city& city) {
    bool hit = false;
    COT_collision_object probe = {ship.object->position, ship.radius};  // a sphere that stands for the ship
    for (const FRBDT_building& b : det_near_buildings(ship, city)) {
        MTT_vector correction;
        float depth;
        if (!co_det_structure_collision(det_object(b, &sdbd_build_db[b.type].whole, 1), probe, correction,
                                        depth))
            continue;
        hit = true;
        ship.object->position = probe.position;  // co_det_structure_collision has moved the probe
        hwshsv_dislodge_salvage(ship);           // frees a wreck from its tug
        cobd_create_collision_ifx(ship, depth, mt_scale_vector(correction, -1));  // towards the building
    }
    if (hit) break_wreck(ship);
    return hit;
}

// For COBD_BULGING_BOX. `position` is the ship's position relative to the building, in the building's axes.
static bool push_out_of_bulging_box(HWSHT_ship& ship, const FRBDT_building& b, MTT_vector position,
                                    float half_width, float half_height) {
    // The box reaches from half_height above the position of the building to 7 * half_height below it.
    // Measure from the middle of the box (z points down).
    const double half_length = 4.0 * half_height;
    position.z -= 3 * half_height;
    // The box bulges: half its width grows evenly from half_width at the upper and the lower end to
    // `greatest` in the middle.
    const float greatest = sdbd_build_db[b.type].whole.radius;
    // How far the ship reaches past the nearer end of the box, along z
    const double from_end = half_length - (fabs(position.z) - ship.radius);
    const double width_here = half_width + (greatest - half_width) * std::max(from_end, 0.0) / half_length;
    MTT_vector inwards = mt_scale_vector(mt_unit_vector(position), -1);
    mt_rotate_point(inwards, b.x_angle, b.y_angle, b.z_angle);
    return push_out(ship, det_box_depth(position, ship.radius, width_here, half_length), inwards);
}

static bool push_by_mechanism(HWSHT_ship& ship, const FRBDT_building& b, int mechanism, float half_width,
                              float half_height) {
    const MTT_vector position = det_local_position(ship, b.position, b);  // in the axes of the building
    MTT_vector inwards = hwmv_det_direction(ship.object->position, b.position);  // in the axes of the world
    switch (mechanism) {
        case COBD_CYLINDER:
            // If the ship is exactly in the middle of the building, push it in any direction.
            if (mt_vector_length(inwards) == 0) inwards = {1, 0, 0};
            return push_out(ship, det_cylinder_depth(position, ship.radius, half_width, half_height),
                            inwards);
        case COBD_SPHERES: {
            const SDBDT_building& type = sdbd_build_db[b.type];
            COT_contact contact;
            return co_det_object_collision(co_det_ship_object(ship),
                                           det_object(b, type.part, type.part_count), contact) &&
                   push_out(ship, contact.depth, contact.normal);
        }
        case COBD_BULGING_BOX: return push_out_of_bulging_box(ship, b, position, half_width, half_height);
        default:  // COBD_BOX
            return push_out(ship, det_box_depth(position, ship.radius, half_width, half_height), inwards);
    }
}

bool cobd_det_ship_city_building_collision(HWSHT_ship& ship, const FRBDT_city& city, int mechanism,
                                           float half_width, float half_height) {
    if (mechanism < COBD_CYLINDER || mechanism > COBD_BULGING_BOX) UT_ERROR("Unknown Collision mechanism");
    bool hit = false;
    for (const FRBDT_building& b : det_near_buildings(ship, city))
        hit |= push_by_mechanism(ship, b, mechanism, half_width, half_height);
    if (hit) break_wreck(ship);
    return hit;
}

// ---- all ships

// These two functions return whether a ship in this mode can hit buildings, or can hit domes and landing
// bases. Ships that fly to a landing pad or leave it pass through domes and landing bases, which would be in
// their way. Close to the pad they also pass through buildings. Ships that dock at a station or leave it pass
// through everything.
static bool meets_buildings(uint8_t mode) {
    return !hwsh_mode_within(mode, HWSH_DOCKING, HWSH_DEPARTING_FAST) && mode != HWSH_LANDED_AT_CITY &&
           !hwsh_mode_within(mode, HWSH_CITY_DESCENDING, HWSH_TAKE_OFF_CLIMBING);
}
static bool meets_domes_and_bases(uint8_t mode) {
    return meets_buildings(mode) && !hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_TAKE_OFF_LEAVING);
}

static void push_out_of_domes_and_bases(HWSHT_ship& ship, std::span<const FRBDT_city> human_cities,
                                        bool domes) {
    for (const FRBDT_city& city : human_cities)
        if (domes) push_out_of_cylinder(ship, city.dome, city.dome_radius, city.dome_height);
    for (const FRBDT_city& city : human_cities)
        if (push_out_of_cylinder(ship, city.landing_base, city.landing_radius, city.landing_height))
            break_wreck(ship);
}

static void push_ships_out(const FRBDT_city_db& db) {
    const std::span settlements(db.cities, size_t(db.count()));
    // Only human cities have domes and landing bases.
    const auto human_cities = settlements.first(db.alien ? 0 : size_t(db.city_count));
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || ship.far || !meets_buildings(ship.mode)) continue;
        if (meets_domes_and_bases(ship.mode)) push_out_of_domes_and_bases(ship, human_cities, db.domes);
        bool pushed = false;
        for (const FRBDT_city& city : settlements) pushed |= cobd_det_ship_city_buildings(ship, city);
        hwshld_count_building_pushes(ship, pushed);  // after many pushes, a ship gives up its landing
    }
}

void cobd_det_ship_city_collision() {
    UT_PERF("co_det_ship_city_collision");
    UT_TRACE("Start Determining Collisions");
    if (fr_surface_active && frbd_city_db.count()) push_ships_out(frbd_city_db);
    UT_TRACE("End Determining Collisions");
}
