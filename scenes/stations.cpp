#include "scenes/stations.h"

#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "scenes/game.h"
#include "ships/hw_ship.h"

HWSTT_station& scene_make_station(int type) {
    constexpr int EARTH = 3;
    PLT_planet& earth = pl_planets[EARTH];
    HWSTT_station& station = hwst_stations[earth.station_slot];
    scene_remove_other_ships();
    // Moves the player's ship to the station, and the origin of the world to the ship. Does this twice,
    // because positions are exact only near the origin: the first time, they are still rounded.
    MTT_vector& ship_position = scene_fly_beside(EARTH).object->position;
    for (int i = 0; i < 2; ++i) {
        ship_position = station.position;
        nv_centre_origin();
    }
    ship_position.y = 500'000;  // far enough away to keep the player's ship out of the station's pictures

    hwst_clear_station(station);
    hwst_create_station({}, type, earth.station_slot, sl_cur_hip_id, EARTH);  // at the origin
    return station;
}

// `down` is the direction of the picture's lower edge.
static void look(const MTT_vector& from, const MTT_vector& to, const MTT_vector& down) {
    sc_camera_pos = from;
    sc_look_along(to - from, &down);
}

void scene_look_at_station(const HWSTT_station& station, const Scene_station_view& view) {
    // The vector from the station to the camera. It lies along z until it is turned below.
    MTT_vector out = {0, 0, station.radius * view.radii};
    int32_t x, y, z;  // only y is used: the direction of the sun around the vertical axis
    mt_det_vector_angles(pl_planets[0].object->position - station.position, nullptr, x, y, z);
    mt_rotate_point(out, mt_wrap_angle(-view.elevation), mt_wrap_angle(y + view.from_sun), 0);
    const MTT_vector& down = station.up;
    // Most of the station is below its centre, so the camera looks at a point that is lower.
    const MTT_vector middle = mt_add_vector(station.position, down, 0.2 * station.radius);
    look(middle + out, middle, down);
}

void scene_look_from_bay(const HWSTT_station& station) {
    // The 36 bays form a circle, so bay 4 is a quarter of the circle farther on than bay 31.
    // HWSTT_bay::direction points from a bay to the station's axis.
    const HWSTT_bay &from = station.bays[31], &to = station.bays[4];
    const MTT_vector& down = station.up;
    look(mt_add_vector(mt_add_vector(from.point, down, 60), from.direction, -150),
         mt_add_vector(to.point, to.direction, 500), down);
}
