#include "ships/hw_ship_comps.h"

#include <algorithm>

static bool is_moving(uint32_t type) {  // rotors and flapping wings; legs are treated separately
    return type >= SDSH_ROTOR && type <= SDSH_LAST_FLAPPING_WING;
}

// ---- rotors and flapping wings. They turn about the long axis of the hull.

static constexpr int32_t QUARTER = MT_TURN / 4;

namespace {
struct Swing {      // how far a rotor or wing has turned now
    int32_t hinge;  // only for the tip of a wing: how far the inner part of the wing has swung
    int32_t part;   // how far the component itself has turned
};
}  // namespace

// Returns the angle of a flapping wing. While the ship's rotor_angle makes half a turn, the wing swings 45
// degrees up, then 45 degrees down, and back to the middle.
static int32_t det_flap(int32_t angle) {
    angle %= MT_TURN / 2;
    if (angle >= QUARTER / 2) angle = QUARTER - angle;
    return angle < -QUARTER / 2 ? -QUARTER - angle : angle;
}

// A wing bends while it flaps, so its tip turns farther than its inner part. Flapping wings have higher types
// than rotors, and the tips of wings the highest.
static Swing det_swing(uint32_t type, int32_t rotor_angle) {
    const int32_t angle = mt_wrap_angle(rotor_angle);
    int32_t inner = angle, part;  // `inner` is the angle of a rotor, or of the inner part of a wing
    if (type == SDSH_COUNTER_BLADE) inner = -angle;
    if (type == SDSH_CROSSED_BLADE) inner = angle + QUARTER;
    if (type >= SDSH_FLAPPING_WING) inner = det_flap(angle);
    part = type >= SDSH_RIGHT_WING_TIP ? inner * 5 / 2 : inner;
    if (type == SDSH_LEFT_FLAPPING_WING || type == SDSH_LEFT_WING_TIP) inner = -inner, part = -part;
    return {mt_wrap_angle(inner), mt_wrap_angle(part)};
}

static void turn(MTT_vector& v, int32_t angle) {
    if (angle) mt_rotate_2d(v, in_cos_table[angle], in_sin_table[angle]);
}

// The tip of a wing turns about its hinge, which moves with the inner part of the wing.
void hwsh_rotate_component_point(MTT_vector& point, const SDSHT_ship_comp& comp, int32_t angle) {
    if (!is_moving(comp.type)) return;
    const Swing swing = det_swing(comp.type, angle);
    if (comp.type < SDSH_RIGHT_WING_TIP) return turn(point, swing.part);
    MTT_vector hinge = comp.position;
    point = point - hinge;
    turn(point, swing.part);
    turn(hinge, swing.hinge);
    point = point + hinge;
}

// Returns the matrix that turns a rotor or flapping wing from its position in the design to its present one.
// Components that are attached to the rotor or wing move by this matrix, too.
static D3DT_matrix det_motion(const SDSHT_ship_comp& comp, int32_t angle) {
    D3DT_matrix motion;
    d3d_create_world_matrix({}, 1, 0, 0, det_swing(comp.type, angle).part, motion);
    MTT_vector origin = {};
    hwsh_rotate_component_point(origin, comp, angle);
    motion.m[3][0] = origin.x;
    motion.m[3][1] = origin.y;
    motion.m[3][2] = origin.z;
    return motion;
}

// An engine pod is a cowling with engines inside.
static bool is_pod_part(uint32_t type) {
    return type == SDSH_COWLING || type == SDSH_ENGINE || type == SDSH_BOOSTER || type == SDSH_FLAME ||
           type == SDSH_BOOSTER_FLAME;
}

// `part` is the index of any part of an engine pod. The list of components has first the engines of a pod,
// then its cowling, and then the component that carries the pod.
static int find_pod_carrier(const SDSHT_ship& ship, int part) {
    int cowling = part;
    while (cowling < int(ship.comp_count) && ship.comps[cowling].type != SDSH_COWLING) ++cowling;
    return cowling + 1;
}

int hwsh_find_carrier(const SDSHT_ship& ship, int comp) {
    const int count = int(ship.comp_count);
    const uint32_t type = ship.comps[comp].type;
    int carrier = comp;
    if (is_pod_part(type)) {
        carrier = find_pod_carrier(ship, comp);
    } else if (sdsh_is_weapon(type)) {
        for (const SDSHWPT_weapon_pos& mount : ship.mounts)
            if (mount.kind >= 0 && mount.weapon_comp == comp) carrier = mount.hull_comp;
    }
    return carrier >= 0 && carrier < count && is_moving(ship.comps[carrier].type) ? carrier : comp;
}

// ---- landing legs. The upper leg hangs on a hinge of the hull, the lower leg on the end of the upper leg,
// and the foot on the end of the lower leg. The foot stays level.

// Computes the matrix that places one part of a landing leg on the ship: `joint` is 0 for the upper leg, 1
// for the lower leg and 2 for the foot. `hinge` is the point of the hull at which the leg begins.
static void det_leg_place(const SDSHT_leg_state& legs, uint32_t joint, const MTT_vector& hinge,
                          D3DT_matrix& place) {
    // How far the upper leg, the lower leg and the foot are turned about the ship's x axis.
    const int32_t angles[3] = {mt_wrap_angle(legs.upper_angle - legs.angle),
                               mt_wrap_angle(legs.lower_angle + legs.angle), 0};
    const float lengths[2] = {legs.upper_length, legs.lower_length};
    MTT_vector at = hinge;  // moves along the leg to the point where the part `joint` begins
    for (uint32_t i = 0; i < joint; ++i) {
        MTT_vector end = {0, 0, -lengths[i]};  // at the angle 0 each part points to the rear
        mt_rotate_about_x(end, in_cos_table[angles[i]], in_sin_table[angles[i]]);
        at = {at.x, at.y + end.y, at.z + end.z};
    }
    d3d_create_world_matrix(at, 1, angles[joint], 0, 0, place);
}

void hwsh_det_comp_places(const SDSHT_ship& ship, D3DT_matrix* places) {
    const SDSHT_ship_comp* end = ship.comps + ship.comp_count;
    const bool moves =
        std::any_of(ship.comps, end, [](const SDSHT_ship_comp& comp) { return is_moving(comp.type); });
    for (int i = 0; i < int(ship.comp_count); ++i) {
        const SDSHT_ship_comp& comp = ship.comps[i];
        if (comp.type >= SDSH_REAR_UPPER_LEG && comp.type <= SDSH_REAR_FOOT) {
            det_leg_place(ship.rear_legs, comp.type - SDSH_REAR_UPPER_LEG, comp.position, places[i]);
            continue;
        }
        if (comp.type >= SDSH_FRONT_UPPER_LEG && comp.type <= SDSH_FRONT_FOOT) {
            det_leg_place(ship.front_legs, comp.type - SDSH_FRONT_UPPER_LEG, comp.position, places[i]);
            continue;
        }
        d3d_create_world_matrix(comp.position, 1, comp.x_angle, comp.y_angle, comp.z_angle, places[i]);
        // The search for a carrier is slow, and most ships have no rotors or flapping wings, so they skip it.
        const SDSHT_ship_comp& carrier = ship.comps[moves ? hwsh_find_carrier(ship, i) : i];
        if (is_moving(carrier.type)) places[i] = places[i] * det_motion(carrier, ship.rotor_angle);
    }
}

float hwsh_det_landing_height(HWSHT_ship& ship) {
    constexpr double FOOT = 0.1;  // height of the foot, as a share of the lower leg's length
    const auto comps = sdsh_comps(ship.ship);
    const auto leg = std::ranges::find(comps, SDSH_FRONT_UPPER_LEG, &SDSHT_ship_comp::type);
    const SDSHT_leg_state& legs = ship.ship.front_legs;
    // The two parts of a lowered leg slope down at nearly the same angle, angle_limit.
    const double length = legs.upper_length + (1 + FOOT) * legs.lower_length;
    const double hinge = leg == comps.end() ? 0 : leg->position.y;
    return ship.land_gear_reach = float(hinge + length * in_sin_table[mt_wrap_angle(legs.angle_limit)]);
}

// ---- flames

float hwmv_det_thruster_length(float acceleration, float speed, uint32_t type) {
    const bool retro = type == SDSH_RETRO_FLAME;
    if (type != SDSH_FLAME && type != SDSH_BOOSTER_FLAME && !retro) return 0;
    // A retro engine burns while the ship brakes or flies backwards, so for this engine acceleration and
    // speed change their signs.
    const double a = retro ? -acceleration : acceleration, v = retro ? -speed : speed;
    if (v == 0 || a < 0 || (a == 0 && v <= 0.5)) return 0;
    const double length = (a == 0 ? v : 20 * a + std::max(v, 0.0)) / 2;
    // Flames are drawn with a factor of at most 4. Greater factors only make the trails of retro engines
    // longer.
    return retro ? -float(std::min(length, 100.0)) : float(std::min(length, 4.0));
}
