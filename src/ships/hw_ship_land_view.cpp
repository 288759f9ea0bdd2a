// hw_ship_land_view.cpp: places the camera beside the player's ship while it lands, stands on the ground and
// takes off.
//
// At a city the camera goes to a side of the ship from which the landing pads don't hide the ship.
#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "device/picture/d3d_lib.h"
#include "device/picture/init_screen.h"
#include "player/screen_camera.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_land_city.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/city.h"

namespace {

// ---- does the landing base of a human city hide the ship? All positions in this section are in the base's
// own frame, in which -z points up.

// Returns whether the line from `from` to from + way surely misses a triangle, because they don't overlap on
// this axis. a, b and c are the triangle's corners.
bool is_apart(float a, float b, float c, float from, float way) {
    return std::max({a, b, c}) < std::min(from, from + way) ||
           std::min({a, b, c}) > std::max(from, from + way);
}

// Returns whether the model blocks a line of sight, which goes from `from` to from + way. Triangles below
// `level`, the height of the ship that the camera looks at, don't count: the pad below the ship hides
// nothing.
bool is_blocked(const INT_d3d_poly_def& model, const MTT_vector& from, const MTT_vector& way, float level) {
    // Three corners at a time form a triangle. Without `indices`, the corners are all vertices in order.
    const auto corner = [&model](int i) {
        const D3DT_vertex& v = model.vertices[model.index_count ? model.indices[i] : i];
        return MTT_vector{v.x, v.y, v.z};
    };
    const int corners = model.index_count ? model.index_count : model.vertex_count;
    for (int i = 0; i < corners; i += 3) {
        const MTT_vector a = corner(i), b = corner(i + 1), c = corner(i + 2);
        if (std::min({a.z, b.z, c.z}) >= level) continue;
        // Quickly leaves out most triangles.
        if (is_apart(a.x, b.x, c.x, from.x, way.x) || is_apart(a.y, b.y, c.y, from.y, way.y)) continue;
        // Cuts the line with the triangle's plane, by the algorithm of Möller and Trumbore. They meet at the
        // point a + u * ab + v * ac, which is also from + along * way.
        const MTT_vector ab = b - a, ac = c - a, start = from - a;
        MTT_vector p, q;
        mt_cross_product(way, ac, p);
        const double determinant = mt_dot_product(ab, p);
        if (fabs(determinant) < 1e-3) continue;  // the line is parallel to the triangle
        const double u = mt_dot_product(start, p) / determinant;
        if (u < 0 || u > 1) continue;
        mt_cross_product(start, ab, q);
        const double v = mt_dot_product(way, q) / determinant, along = mt_dot_product(ac, q) / determinant;
        if (v >= 0 && u + v <= 1 && along > 0 && along < 1 && from.z + along * way.z < level) return true;
    }
    return false;
}

bool is_blocked(const MTT_vector& from, const MTT_vector& way, float level) {
    for (const SDBDT_part part : {SDBD_LPAD1, SDBD_LPAD1_TOP, SDBD_LPAD1_GLASS})
        if (const INT_d3d_poly_def* model = sp_find_model(sdbd_part_models[part][0]))
            if (is_blocked(*model, from, way, level)) return true;
    return false;
}

struct Sight {                             // how a camera looks at the ship
    MTT_vector way;                        // from the camera to the ship
    MTT_vector along_width, along_height;  // unit vectors, parallel to the edges of the picture
};
Sight det_sight(const MTT_vector& camera, const MTT_vector& ship) {
    Sight sight = {ship - camera, {}, {}};
    mt_cross_product(sight.way, {0, 0, 1}, sight.along_width);
    sight.along_width = mt_unit_vector(sight.along_width);
    mt_cross_product(sight.along_width, sight.way, sight.along_height);
    sight.along_height = mt_unit_vector(sight.along_height);
    return sight;
}

// Looks at three points of the ship, side by side.
double det_hidden_share(const MTT_vector& camera, const MTT_vector& ship, float size) {
    const Sight sight = det_sight(camera, ship);
    int hidden = 0;
    for (const double aside : {-0.5, 0.0, 0.5})
        hidden += is_blocked(camera, mt_add_vector(sight.way, sight.along_width, aside * size), ship.z);
    return hidden / 3.0;
}

// Returns which share of the picture the landing base covers, for a camera that looks at the ship.
double det_covered_share(const MTT_vector& camera, const MTT_vector& ship) {
    // Tests a grid of 5 x 3 points of the picture.
    constexpr int COLUMNS = 2, ROWS = 1;  // on each side of the picture's middle
    // From the picture's middle to the outermost points, as a share of its width and height.
    constexpr double REACH = 0.4;
    const Sight sight = det_sight(camera, ship);
    // The size of a pixel at the ship's distance, times REACH.
    const double scale = REACH / in_focal_length * mt_vector_length(sight.way);
    int covered = 0;
    for (int x = -COLUMNS; x <= COLUMNS; ++x)
        for (int y = -ROWS; y <= ROWS; ++y) {
            const MTT_vector across =
                mt_add_vector(sight.way, sight.along_width, x * scale * d3d_screen_width / COLUMNS);
            const MTT_vector to_point =
                mt_add_vector(across, sight.along_height, y * scale * d3d_screen_height / ROWS);
            covered += is_blocked(camera, to_point, ship.z);
        }
    return double(covered) / ((2 * COLUMNS + 1) * (2 * ROWS + 1));
}

// Returns how much the landing base (the column with the landing pads) spoils the view of a landed ship: 0
// for a free view, 1 or more if the ship is hidden or the base covers two thirds of the picture.
double det_obstruction(const MTT_vector& camera, const MTT_vector& ship, float size) {
    const double covered = det_covered_share(camera, ship);
    return det_hidden_share(camera, ship, size) + 2.25 * covered * covered;
}

// ---- choosing the side of the ship from which the camera looks. A "side" is the direction from the ship to
// the camera, as a vector whose horizontal part is 1 long. To place the camera, it is multiplied by a
// distance.

// Horizontal distances between camera and ship, in ship sizes: while the ship stands on the ground, and while
// it moves.
constexpr double LANDED_DISTANCE = 15, DISTANCE = 7;

// Returns whether land_point now holds the ship's spot on a landing pad. Before the approach and after the
// take-off the field has an old value.
bool has_landing_spot(const HWSHT_ship& ship) {
    return hwsh_mode_within(ship.mode, HWSH_CITY_FLYING_OVER, HWSH_CITY_DESCENDING) ||
           ship.mode == HWSH_LANDED_AT_CITY ||
           hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

// Like det_obstruction, but for the whole descent to `place`, in which the camera descends with the ship.
double det_obstruction_in_descent(const MTT_vector& place, const MTT_vector& side, float size) {
    const MTT_vector camera = mt_add_vector(place, side, DISTANCE * size),
                     descent = {0, 0, hwshld_det_approach_height()};
    if (is_blocked(camera - descent, descent, camera.z)) return 1;  // the camera would fly through the base
    double worst = det_obstruction(camera, place, size);
    for (const double share : {0.25, 0.6})  // looks also from two higher points of the descent
        worst = std::max(worst, det_hidden_share(mt_add_vector(camera, descent, -share),
                                                 mt_add_vector(place, descent, -share), size));
    return worst;
}

// Returns where the ship's centre is when the ship has landed, in the frame of the landing base.
MTT_vector det_place_on_base(const HWSHT_ship& ship, const SDT_component& base) {
    MTT_vector place = ship.land_point - base.world_position;
    mt_unrotate_point(place, base.x_angle, base.y_angle, base.z_angle);
    place.z -= ship.land_gear_reach;
    return place;
}

// Chooses a side from which nothing hides the ship. If possible, the city is in the background.
MTT_vector choose_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    constexpr int SIDES = 16;
    constexpr double FREE_SIGHT = 4;  // a free view counts 4 times as much as a city in the background
    const SDT_component& base = city.landing_base;
    const MTT_vector place = det_place_on_base(ship, base);
    const float size = ship.ship.size;
    MTT_vector best = {};
    double least_cost = 1e9;
    for (int i = 0; i < SIDES; ++i)
        // Height of the camera above the ship, as a share of their horizontal distance.
        for (const float height : {0.5f, 0.9f, 1.3f}) {
            // Begins with the angle 0, where the camera looks towards the city. Then the angles grow,
            // alternately to the right and to the left.
            const double angle = (i % 2 ? MT_PI : -MT_PI) * ((i + 1) / 2) / (SIDES / 2);
            // Prefers the city in the background, and a low camera.
            double cost = (1 - cos(angle)) / 2 + 0.15 * height;
            if (cost >= least_cost) continue;  // the costs below can only make it worse
            const MTT_vector side = {float(sin(angle)), float(-cos(angle)), -height};
            const MTT_vector camera = mt_add_vector(place, side, LANDED_DISTANCE * size);
            cost += FREE_SIGHT * det_obstruction(camera, place, size);
            if (cost < least_cost) cost += FREE_SIGHT * det_obstruction_in_descent(place, side, size);
            if (cost < least_cost) least_cost = cost, best = side;
        }
    mt_rotate_point(best, base.x_angle, base.y_angle, base.z_angle);  // from the base's frame into the world
    return best;
}

// Chooses the side once for each landing, and again if the player buys a ship of another size.
MTT_vector det_human_city_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    static MTT_vector spot;  // the landing spot for which `side` was chosen, relative to the planet's centre
    static MTT_vector side;
    static float size;
    const MTT_vector here = ship.land_point - pl_planets[ship.land_planet].object->position;
    if (mt_det_distance(here, spot) > 1 || size != ship.ship.size) {
        spot = here;
        size = ship.ship.size;
        side = choose_side(ship, city);
    }
    return side;
}

MTT_vector det_level_part(const MTT_vector& way, const MTT_vector& down) {  // the horizontal part of a vector
    return mt_add_vector(way, down, -mt_dot_product(way, down));
}

// Returns the direction from the ship to the camera at an alien city, whose landing pads surround a tall
// spire. The camera stands on the outer side of the ship, with the spire in the background. At a spaceport
// (city.port) it moves around the spire with the ship, elsewhere it stays beside the landing spot.
MTT_vector det_alien_city_side(const HWSHT_ship& ship, const FRBDT_city& city, const MTT_vector& down) {
    constexpr double TOO_CLOSE = 20;  // units from the spire's axis
    const bool by_spot = !city.port && has_landing_spot(ship);
    const MTT_vector& place = by_spot ? ship.land_point : ship.object->position;
    MTT_vector aside = det_level_part(place - city.pads[0].obstacle, down);
    // If the ship is above or inside the spire, the camera stands on the side of the first landing pad.
    if (mt_vector_length(aside) < TOO_CLOSE)
        aside = det_level_part(city.pads[0].position - city.pads[0].obstacle, down);
    return mt_add_vector(mt_unit_vector(aside), down, -0.5);
}

// On open ground the camera stands ahead of the ship and beside it.
MTT_vector det_side(const HWSHT_ship& ship, const MTT_vector& down) {
    if (const FRBDT_city* city = hwshld_find_city(ship); city && city->pad_count) {
        if (frbd_city_db.alien) return det_alien_city_side(ship, *city, down);
        if (has_landing_spot(ship)) return det_human_city_side(ship, *city);
    }
    MTT_vector side;
    mt_cross_product(ship.object->heading, down, side);
    return mt_add_vector(mt_unit_vector(side + ship.object->heading), down, -0.5);
}

constexpr double STEP = 4 * MT_PI / 180;  // how far the camera swings around the ship in a frame, in radians

// Turns the horizontal direction `from` by one step towards the horizontal direction `to`. `cosine` is the
// cosine of the angle between them.
MTT_vector turn_level(const MTT_vector& from, const MTT_vector& to, double cosine, const MTT_vector& down) {
    MTT_vector across = mt_add_vector(to, from, -cosine);  // perpendicular to `from`, on the side of `to`
    const bool opposite = cosine < -0.999;                 // both ways round are equally long
    if (opposite) mt_cross_product(down, from, across);
    return mt_add_vector(mt_scale_vector(from, cos(STEP)), mt_unit_vector(across), sin(STEP));
}

// Returns the direction from the ship to the camera after one more step on the way from `last` to `wanted`.
MTT_vector det_step(const MTT_vector& last, const MTT_vector& wanted, const MTT_vector& down) {
    const MTT_vector from = mt_unit_vector(det_level_part(last, down)),
                     to = mt_unit_vector(det_level_part(wanted, down));
    const double cosine = mt_dot_product(from, to);
    if (cosine > cos(STEP)) return wanted;  // less than one step is left
    const MTT_vector horizontal = turn_level(from, to, cosine, down);
    // The camera sinks or rises evenly while it swings around the ship.
    const double share = STEP / acos(std::max(cosine, -1.0));  // this step's part of the remaining turn
    const double vertical = mt_dot_product(mt_mix_vectors(last, wanted, share), down);
    return mt_add_vector(horizontal, down, vertical);
}

// Returns the direction from the ship to the camera for this frame: one step closer to `side` than in the
// previous frame. If the previous frame showed another view, returns `side`. `down` points to the ground.
MTT_vector swing_to(const MTT_vector& side, const MTT_vector& down) {
    static MTT_vector previous, current;  // the camera's direction in the previous frame and in this frame
    static MTT_vector previous_down;
    static uint32_t frame;
    static bool swings;
    // The camera must move only one step in a frame, although loading a game calls this function several
    // times.
    const bool is_first_call = frame != main_frame_count;
    if (is_first_call) {
        // If `down` has changed by more than this since the previous frame, a loaded game has put the ship
        // elsewhere. The camera then doesn't swing.
        constexpr double ELSEWHERE = 0.01;
        swings = frame + 1 == main_frame_count && mt_det_distance(down, previous_down) < ELSEWHERE;
        previous = current;
        previous_down = down;
        frame = main_frame_count;
    }
    const MTT_vector direction = swings ? det_step(previous, side, down) : side;
    if (is_first_call) current = direction;
    return direction;
}

}  // namespace

void hwshld_set_landed_view() {
    const HWSHT_ship& ship = hwsh_player();
    const MTT_vector &place = ship.object->position, down = hwshld_det_down(place);
    const bool landed = hwsh_mode_within(ship.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY);
    sc_camera_pos = mt_add_vector(place, swing_to(det_side(ship, down), down),
                                  ship.ship.size * (landed ? LANDED_DISTANCE : DISTANCE));
    sc_look_along(hwmv_det_direction(sc_camera_pos, place), &down);
    sc_camera_speed = 0;
}
