// hw_ship_land_view.cpp: the camera beside the player's ship while it lands, stands and takes off.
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

// ---- what stands in the way at a city: its landing base, in whose frame all of this is. Its -z points up.

// Whether a triangle lies beyond the way's ends along an axis.
bool is_apart(float a, float b, float c, float from, float way) {
    return std::max({a, b, c}) < std::min(from, from + way) ||
           std::min({a, b, c}) > std::max(from, from + way);
}

// Whether the way leads through the model higher up than that.
bool is_blocked(const INT_d3d_poly_def& model, const MTT_vector& from, const MTT_vector& way, float level) {
    const auto corner = [&model](int i) {
        const D3DT_vertex& v = model.vertices[model.index_count ? model.indices[i] : i];
        return MTT_vector{v.x, v.y, v.z};
    };
    const int corners = model.index_count ? model.index_count : model.vertex_count;
    for (int i = 0; i < corners; i += 3) {
        const MTT_vector a = corner(i), b = corner(i + 1), c = corner(i + 2);
        if (std::min({a.z, b.z, c.z}) >= level) continue;
        if (is_apart(a.x, b.x, c.x, from.x, way.x) || is_apart(a.y, b.y, c.y, from.y, way.y)) continue;
        const MTT_vector ab = b - a, ac = c - a, start = from - a;
        MTT_vector p, q;
        mt_cross_product(way, ac, p);
        const double size = mt_dot_product(ab, p);
        if (fabs(size) < 1e-3) continue;
        const double u = mt_dot_product(start, p) / size;
        if (u < 0 || u > 1) continue;
        mt_cross_product(start, ab, q);
        const double v = mt_dot_product(way, q) / size, along = mt_dot_product(ac, q) / size;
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

// From a camera to the ship, and across its picture.
struct Sight {
    MTT_vector way, right, top;
};
Sight det_sight(const MTT_vector& camera, const MTT_vector& ship) {
    Sight sight = {ship - camera, {}, {}};
    mt_cross_product(sight.way, {0, 0, 1}, sight.right);
    sight.right = mt_unit_vector(sight.right);
    mt_cross_product(sight.right, sight.way, sight.top);
    sight.top = mt_unit_vector(sight.top);
    return sight;
}

// How much of the ship is hidden from there.
double det_hidden_share(const MTT_vector& camera, const MTT_vector& ship, float size) {
    const Sight sight = det_sight(camera, ship);
    int hidden = 0;
    for (const double aside : {-0.5, 0.0, 0.5})
        hidden += is_blocked(camera, mt_add_vector(sight.way, sight.right, aside * size), ship.z);
    return hidden / 3.0;
}

// How bad the view of the ship is from there: 1 when it is hidden, or two thirds of the picture are. A little
// at the picture's edge hardly matters.
double det_obstruction(const MTT_vector& camera, const MTT_vector& ship, float size) {
    constexpr int COLUMNS = 2, ROWS = 1;  // to either side of the middle
    const Sight sight = det_sight(camera, ship);
    const double half_field = 0.4 / in_focal_length * mt_vector_length(sight.way);
    int covered = 0;
    for (int x = -COLUMNS; x <= COLUMNS; ++x)
        for (int y = -ROWS; y <= ROWS; ++y) {
            const MTT_vector across =
                mt_add_vector(sight.way, sight.right, x * half_field * d3d_screen_width / COLUMNS);
            covered += is_blocked(
                camera, mt_add_vector(across, sight.top, y * half_field * d3d_screen_height / ROWS), ship.z);
        }
    const double share = double(covered) / ((2 * COLUMNS + 1) * (2 * ROWS + 1));
    return det_hidden_share(camera, ship, size) + 2.25 * share * share;
}

// ---- the side that it takes, from the ship to the camera and in distances

constexpr double LANDED_DISTANCE = 15, DISTANCE = 7;  // in sizes of the ship

bool has_landing_spot(const HWSHT_ship& ship) {
    return hwsh_mode_within(ship.mode, HWSH_CITY_FLYING_OVER, HWSH_CITY_DESCENDING) ||
           ship.mode == HWSH_LANDED_AT_CITY ||
           hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

// The same for the ship's way down to that place: the camera comes down beside it.
double det_obstruction_above(const MTT_vector& place, const MTT_vector& side, float size) {
    const MTT_vector camera = mt_add_vector(place, side, DISTANCE * size),
                     descent = {0, 0, hwshld_det_approach_height()};
    if (is_blocked(camera - descent, descent, camera.z)) return 1;
    double worst = det_obstruction(camera, place, size);
    for (const double share : {0.25, 0.6})
        worst = std::max(worst, det_hidden_share(mt_add_vector(camera, descent, -share),
                                                 mt_add_vector(place, descent, -share), size));
    return worst;
}

// At a human city. Of the sides with a free sight, that from which the city lies behind the ship.
MTT_vector choose_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    constexpr int SIDES = 16;
    constexpr double FREE_SIGHT = 4;  // against a city behind the ship
    const SDT_component& base = city.landing_base;
    const float size = ship.ship.size;
    MTT_vector place = ship.land_point - base.world_position;
    mt_unrotate_point(place, base.x_angle, base.y_angle, base.z_angle);
    place.z -= ship.land_gear_reach;
    MTT_vector best = {};
    double least = 1e9;
    for (int i = 0; i < SIDES; ++i)
        for (const float height : {0.5f, 0.9f, 1.3f}) {
            const double angle = (i % 2 ? MT_PI : -MT_PI) * ((i + 1) / 2) / (SIDES / 2);
            double cost = (1 - cos(angle)) / 2 + 0.15 * height;
            if (cost >= least) continue;
            const MTT_vector side = {float(sin(angle)), float(-cos(angle)), -height};  // the city is at +y
            const MTT_vector camera = mt_add_vector(place, side, LANDED_DISTANCE * size);
            cost += FREE_SIGHT * det_obstruction(camera, place, size);
            if (cost < least) cost += FREE_SIGHT * det_obstruction_above(place, side, size);
            if (cost < least) least = cost, best = side;
        }
    mt_rotate_point(best, base.x_angle, base.y_angle, base.z_angle);
    return best;
}

// Chosen once for each landing, and for a ship that is bought there.
MTT_vector det_human_city_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    static MTT_vector spot, side;  // the first from the planet's centre
    static float size;
    const MTT_vector here = ship.land_point - pl_planets[ship.land_planet].object->position;
    if (mt_det_distance(here, spot) > 1 || size != ship.ship.size) {
        spot = here;
        size = ship.ship.size;
        side = choose_side(ship, city);
    }
    return side;
}

MTT_vector det_level_part(const MTT_vector& way, const MTT_vector& down) {
    return mt_add_vector(way, down, -mt_dot_product(way, down));
}

// From without, with the spire behind the ship. A spaceport's spire rises past the pads, and the camera goes
// round it with the ship; elsewhere it waits on the side of the spot.
MTT_vector det_alien_city_side(const HWSHT_ship& ship, const FRBDT_city& city, const MTT_vector& down) {
    constexpr double MIDDLE = 20;  // of the top pad: there any side will do
    const bool waits = !city.port && has_landing_spot(ship);
    const MTT_vector& place = waits ? ship.land_point : ship.object->position;
    MTT_vector aside = det_level_part(place - city.pads[0].obstacle, down);
    if (mt_vector_length(aside) < MIDDLE)
        aside = det_level_part(city.pads[0].position - city.pads[0].obstacle, down);
    return mt_add_vector(mt_unit_vector(aside), down, -0.5);
}

MTT_vector det_side(const HWSHT_ship& ship, const MTT_vector& down) {
    if (const FRBDT_city* city = hwshld_find_city(ship); city && city->pad_count) {
        if (frbd_city_db.alien) return det_alien_city_side(ship, *city, down);
        if (has_landing_spot(ship)) return det_human_city_side(ship, *city);
    }
    MTT_vector side;
    mt_cross_product(ship.object->heading, down, side);
    return mt_add_vector(mt_unit_vector(side + ship.object->heading), down, -0.5);
}

// From the side that was shown last, a step towards the wanted one.
MTT_vector det_step(const MTT_vector& last, const MTT_vector& side, const MTT_vector& down) {
    constexpr double STEP = 4 * MT_PI / 180;  // a frame
    const MTT_vector from = mt_unit_vector(det_level_part(last, down)),
                     to = mt_unit_vector(det_level_part(side, down));
    const double cosine = mt_dot_product(from, to);
    if (cosine > cos(STEP)) return side;
    MTT_vector across = mt_add_vector(to, from, -cosine);
    if (cosine < -0.999) mt_cross_product(down, from, across);
    const MTT_vector way = mt_add_vector(mt_scale_vector(from, cos(STEP)), mt_unit_vector(across), sin(STEP)),
                     mixed = mt_mix_vectors(last, side, STEP / acos(std::max(cosine, -1.0)));
    return mt_add_vector(way, down, mt_dot_product(mixed, down));
}

// The camera doesn't jump to another side, but swings there. What counts as shown is the first side of each
// frame: a load asks for more while it has no cities yet.
MTT_vector swing_to(const MTT_vector& side, const MTT_vector& down) {
    constexpr double ELSEWHERE = 0.01;         // after a load `down` is another
    static MTT_vector last, shown, last_down;  // in the last frame, and in this one
    static uint32_t frame;
    static bool swings;  // the last frame had this view, too
    if (frame == main_frame_count) return swings ? det_step(last, side, down) : side;
    swings = frame + 1 == main_frame_count && mt_det_distance(down, last_down) < ELSEWHERE;
    last = shown;
    last_down = down;
    frame = main_frame_count;
    return shown = swings ? det_step(last, side, down) : side;
}

}  // namespace

void hwshld_set_landed_view() {
    const HWSHT_ship& ship = hwsh_ships[0];
    const MTT_vector &place = ship.object->position, down = hwshld_det_down(place);
    const bool landed = hwsh_mode_within(ship.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY);
    sc_camera_pos = mt_add_vector(place, swing_to(det_side(ship, down), down),
                                  ship.ship.size * (landed ? LANDED_DISTANCE : DISTANCE));
    sc_look_along(hwmv_det_direction(sc_camera_pos, place), &down);
    sc_camera_speed = 0;
}
