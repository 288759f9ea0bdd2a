// hw_ship_land_view.cpp: the camera beside the player's ship while it lands, stands and takes off.
#include <algorithm>
#include <cmath>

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
        const MTT_vector ab = mt_add_vector(b, a, -1), ac = mt_add_vector(c, a, -1),
                         start = mt_add_vector(from, a, -1);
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
        if (const INT_d3d_poly_def* model = sp_find_model(sdbd_part_pd_ids[part][0]))
            if (is_blocked(*model, from, way, level)) return true;
    return false;
}

// How bad the view of the ship is from there: 1 when it is hidden, or two thirds of the picture are. A little
// at the picture's edge hardly matters.
double det_obstruction(const MTT_vector& camera, const MTT_vector& ship, float size) {
    constexpr int COLUMNS = 2, ROWS = 1;  // to either side of the middle
    const MTT_vector way = mt_add_vector(ship, camera, -1);
    MTT_vector right, top;
    mt_cross_product(way, {0, 0, 1}, right);
    right = mt_unit_vector(right);
    mt_cross_product(right, way, top);
    top = mt_unit_vector(top);
    const double distance = mt_vector_length(way), half_field = 0.4 / in_focal_length * distance;
    int hidden = 0, covered = 0;
    for (const double aside : {-0.5, 0.0, 0.5})
        hidden += is_blocked(camera, mt_add_vector(way, right, aside * size), ship.z);
    for (int x = -COLUMNS; x <= COLUMNS; ++x)
        for (int y = -ROWS; y <= ROWS; ++y) {
            const MTT_vector across = mt_add_vector(way, right, x * half_field * d3d_screen_width / COLUMNS);
            covered += is_blocked(
                camera, mt_add_vector(across, top, y * half_field * d3d_screen_height / ROWS), ship.z);
        }
    const double share = double(covered) / ((2 * COLUMNS + 1) * (2 * ROWS + 1));
    return hidden / 3.0 + 2.25 * share * share;
}

// ---- the side that it takes

constexpr double LANDED_DISTANCE = 15, DISTANCE = 7;  // in sizes of the ship

// The city that the ship stands at or leaves; null when that is open ground or has no landing base.
const FRBDT_city* find_city_in_view(const HWSHT_ship& ship) {
    const bool at_city = ship.mode == HWSH_LANDED_AT_CITY ||
                         hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
    return at_city && !frbd_city_db.alien ? hwshld_find_city(ship) : nullptr;
}

// From the ship to the camera, in distances. Of the sides with a free sight, that from which the city lies
// behind the ship.
MTT_vector choose_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    constexpr int SIDES = 16;
    constexpr double FREE_SIGHT = 4;  // against a city behind the ship
    const SDT_component& base = city.landing_base;
    MTT_vector place = mt_add_vector(ship.land_point, base.world_position, -1);
    mt_unrotate_point(place, base.x_angle, base.y_angle, base.z_angle);
    place.z -= ship.land_gear_reach;
    MTT_vector best = {};
    double least = 1e9;
    for (int i = 0; i < SIDES; ++i)
        for (const float height : {0.5f, 0.9f, 1.3f}) {
            const double angle = (i % 2 ? MT_PI : -MT_PI) * ((i + 1) / 2) / (SIDES / 2);
            const double cost = (1 - cos(angle)) / 2 + 0.15 * height;
            if (cost >= least) continue;
            const MTT_vector side = {float(sin(angle)), float(-cos(angle)), -height};  // the city is at +y
            const MTT_vector camera = mt_add_vector(place, side, LANDED_DISTANCE * ship.ship.size);
            const double all = cost + FREE_SIGHT * det_obstruction(camera, place, ship.ship.size);
            if (all < least) least = all, best = side;
        }
    mt_rotate_point(best, base.x_angle, base.y_angle, base.z_angle);
    return best;
}

// Chosen once for each landing.
MTT_vector det_city_side(const HWSHT_ship& ship, const FRBDT_city& city) {
    static MTT_vector spot, side;  // the first from the planet's centre
    const MTT_vector here = mt_add_vector(ship.land_point, pl_planets[ship.land_planet].object->position, -1);
    if (mt_det_distance(here, spot) > 1) {
        spot = here;
        side = choose_side(ship, city);
    }
    return side;
}

}  // namespace

void hwshld_set_landed_view() {
    const HWSHT_ship& ship = hwsh_ships[0];
    const RNT_poly_object& o = *ship.object;
    const bool landed = hwsh_mode_within(ship.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY);
    const double distance = ship.ship.size * (landed ? LANDED_DISTANCE : DISTANCE);
    const MTT_vector down = hwshld_det_down(o.position);
    if (const FRBDT_city* city = find_city_in_view(ship)) {
        sc_camera_pos = mt_add_vector(o.position, det_city_side(ship, *city), distance);
    } else {
        MTT_vector side;
        mt_cross_product(o.heading, down, side);
        const MTT_vector aside = mt_unit_vector(mt_add_vector(side, o.heading));
        sc_camera_pos = mt_add_vector(mt_add_vector(o.position, aside, distance), down, -distance / 2);
    }
    sc_look_along(hwmv_det_direction(sc_camera_pos, o.position), &down);
    sc_camera_speed = 0;
}
