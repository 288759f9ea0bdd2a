#include "scenes/rings.h"

#include <algorithm>
#include <cmath>

#include "galaxy/jump.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "scenes/game.h"
#include "scenes/patience.h"
#include "ships/hw_move.h"

constexpr double DEGREE = MT_PI / 180;

void scene_hold_in_ring(const PLT_planet& body, const Ring_place& place, double pitch) {
    const RNT_poly_object& giant = *body.object;
    // Returns the unit vector from the planet's centre to this longitude, `down` degrees below the ring's
    // plane.
    const auto det_direction = [&giant](double longitude, double down) {
        MTT_vector direction = {float(cos(longitude * DEGREE) * cos(down * DEGREE)),
                                float(sin(down * DEGREE)),
                                float(sin(longitude * DEGREE) * cos(down * DEGREE))};
        mt_rotate_point(direction, giant.x_angle, giant.y_angle, giant.z_angle);
        return direction;
    };
    const double distance = body.ring_inner + place.across * (body.ring_outer - body.ring_inner);
    const MTT_vector in_plane = mt_add_vector(giant.position, det_direction(place.longitude, 0), distance);
    // The ship's nose points past the planet, so that the planet's edge is 15 degrees from the middle of the
    // picture. `bearing` is the direction of the nose, as a longitude.
    const double to_centre = place.longitude + 180;
    const double centre_to_edge = asin(std::min(body.radius / distance, 1.0)) / DEGREE;
    constexpr double EDGE_TO_NOSE = 15;
    const double bearing = to_centre + EDGE_TO_NOSE + centre_to_edge;
    // The arguments are the position and the directions of the ship's nose and underside.
    scene_place_ship(mt_add_vector(in_plane, det_direction(0, -90), place.height),
                     det_direction(bearing, pitch), det_direction(bearing, pitch + 90));
}

void scene_set_sun_behind() {
    MTT_vector to_sun = mt_unit_vector({-0.5f, -0.45f, -1});
    mt_rotate_point(to_sun, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    MTT_vector& sun = pl_planets[0].object->position;
    rn_sun_position = sun = mt_add_vector(sc_camera_pos, to_sun, mt_det_distance(sun, sc_camera_pos));
}

void scene_stay_in_ring(const PLT_planet& body, const Ring_place& place) {
    const auto run_frame = [&] {
        scene_hold_in_ring(body, place);
        scene_run_frames(1);
    };
    const auto is_unloaded = [&] { return fr_planet != &body; };
    const auto cycle_is_over = [&] { return is_unloaded() || fr_fractal_state == FR_PHASE_CYCLE_START; };
    const auto asteroids_are_shown = [] { return frrg_ring_active; };
    // The game creates asteroids in cycles, for the place where the ship was when a cycle began. So waits for
    // the end of this cycle, and then for the end of the next.
    scene_repeat_until(cycle_is_over, run_frame);
    run_frame();  // begins the next cycle, for the place where the ship is now
    scene_repeat_until([&] { return is_unloaded() || (cycle_is_over() && asteroids_are_shown()); },
                       run_frame);
    scene_hold_in_ring(body, place);  // also places the camera
    // Lists the asteroids near the camera, as the game does in each frame.
    frrg_list_asteroids(sc_camera_pos);
}

PLT_planet* scene_enter_ring(int hip, int number, const Ring_place& place) {
    const int star = scene_find_star(hip);
    if (star < 0) return nullptr;
    sl_jump_to_solar_system(star, SL_VISIT, 0);
    if (number < 0 || number >= pl_planet_count || !frrg_has_ring(pl_planets[number])) return nullptr;
    PLT_planet& body = pl_planets[number];
    scene_remove_other_ships();
    scene_fly_beside(number);  // also takes the ship out of its dock
    sl_jump_to_planet(body);
    // Positions are exact only near the world's origin. So the origin moves to the ship before the ship's
    // place in the ring is computed, and again when the ship is there.
    nv_centre_origin();
    scene_hold_in_ring(body, place);
    nv_centre_origin();
    scene_stay_in_ring(body, place);
    const bool is_loaded = fr_planet == &body;  // false if the place is outside the ring
    return is_loaded ? &body : nullptr;
}

void scene_walk_ring(const PLT_planet& body, Ring_place& place, double degrees) {
    const double end = place.longitude + degrees;
    while (place.longitude != end) {
        place.longitude = std::clamp(end, place.longitude - 0.5, place.longitude + 0.5);
        scene_stay_in_ring(body, place);
    }
}

void scene_face_asteroid(const FRRGT_asteroid& asteroid, double distance) {
    const MTT_vector outwards = hwmv_det_direction(fr_planet->object->position, asteroid.position);
    // Towards the planet, and a little down to the ring's plane.
    const MTT_vector ahead =
        mt_unit_vector(mt_add_vector(mt_scale_vector(outwards, -1), frrg_ring_normal, -0.3));
    scene_place_ship(mt_add_vector(asteroid.position, ahead, -distance), ahead,
                     mt_scale_vector(frrg_ring_normal, -1));
    frrg_list_asteroids(sc_camera_pos);
}
