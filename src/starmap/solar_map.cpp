#include "starmap/solar_map.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "device/input/pointer.h"
#include "device/picture/init_screen.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "starmap/solar_map_local.h"
#include "starmap/solar_map_win.h"

SLMPT_object slmp_objects[SLMP_MAX_OBJECTS];
int slmp_object_count;
SLMPT_object *slmp_pos_marker = slmp_objects, *slmp_target_marker = slmp_objects;
RNT_poly_object slmp_atmos_objects[SL_MAX_BODIES];
D3DT_line_vertex slmp_orbit_vertices[SL_MAX_BODIES * SLMP_ORBIT_VERTICES];
int slmp_orbit_vertex_count;

int32_t slmp_cam_pitch, slmp_cam_yaw;
MTT_vector slmp_focus, slmp_view_pos;
float slmp_view_dist = 1, slmp_max_view_dist = 1, slmp_focal_length = 1;

SLMPT_object* slmp_draw_list[SLMP_MAX_OBJECTS];
int slmp_draw_count;

int slmp_sel_body = -1, slmp_dest_vertex = -1;

// ---- options

int32_t slmp_snap_to_planet = 1, slmp_dbl_click_details = 1, slmp_vertical_offset;

void slmp_save_map_view(SLMPT_map_view& view) {
    view = {slmp_snap_to_planet, slmp_dbl_click_details, slmp_vertical_offset};
}

void slmp_load_map_view(const SLMPT_map_view& view) {
    slmp_snap_to_planet = view.snap_to_planet != 0;
    slmp_dbl_click_details = view.dbl_click_details != 0;
    slmp_vertical_offset = std::clamp(view.vertical_offset, -400, 400);
}

// ---- the system at a small scale

// Returns the position on the map of a point on a body's orbit. `offset` is the point's position in the
// world, relative to the sun or planet that the body circles.
static MTT_vector det_map_position(const PLT_planet& body, const MTT_vector& offset) {
    if (body.moon_no == 0) return mt_add_vector({}, offset, SLMP_ORBIT_SCALE);
    return mt_add_vector(mt_add_vector({}, pl_planets[body.parent].position, SLMP_ORBIT_SCALE), offset,
                         SLMP_MOON_SCALE);
}

// The corners of the orbit are the body's present position, turned step by step around the sun or planet that
// the body circles.
static void add_orbit(const PLT_planet& body) {
    constexpr uint32_t COLOUR = 0x003050;
    constexpr int32_t STEP = 2 * MT_TURN / SLMP_ORBIT_VERTICES;  // an orbit has two vertices for each line
    const MTT_vector offset = body.position - pl_planets[body.parent].position;
    for (int32_t angle = 0; angle < MT_TURN; angle += STEP)
        for (const int32_t end : {angle, angle + STEP}) {
            MTT_vector point = offset;
            mt_rotate_point(point, 0, end, 0);  // about the y axis, which is vertical
            slmp_orbit_vertices[slmp_orbit_vertex_count++] = {det_map_position(body, point), COLOUR};
        }
}

static SLMPT_object& add_object(SLMPT_kind kind, int slot, const RNT_poly_object& object) {
    SLMPT_object& added = slmp_objects[slmp_object_count++];
    added = {object, kind, slot, 0, 0, 0, 0};
    added.object.in_use = 1;
    return added;
}

static void add_body(int n) {
    const PLT_planet& body = pl_planets[n];
    const bool giant = pl_is_gas_giant(body.type), sun = pl_is_sun(body.type);
    const SLMPT_kind kind = sun ? SLMP_SUN : giant && body.ring ? SLMP_RINGED_GIANT : SLMP_BODY;
    RNT_poly_object& object = add_object(kind, n, body.object ? *body.object : RNT_poly_object{}).object;
    object.position = det_map_position(body, body.position - pl_planets[body.parent].position);
    object.scale = sun ? SLMP_SUN_SCALE : giant ? SLMP_GAS_SCALE : SLMP_ROCK_SCALE;
    RNT_poly_object& air = slmp_atmos_objects[n];
    air = body.atmos_object ? *body.atmos_object : RNT_poly_object{};
    air.in_use = body.atmos_object != nullptr;
    air.position = object.position;
    air.scale = object.scale;
}

static void add_station(const PLT_planet& body) {
    // At the scale of a planet the station would be too small to be seen.
    constexpr float SCALE = 10 * SLMP_ROCK_SCALE;
    const RNT_poly_object& planet = slmp_objects[body.body_id].object;
    const MTT_vector offset = body.station_position - body.position;
    RNT_poly_object& object = add_object(SLMP_STATION, body.station_slot, {}).object;
    constexpr double NEARER = 0.9;
    object.position = mt_add_vector(planet.position, offset, NEARER * double(planet.scale));
    object.scale = SCALE;
}

void slmp_init_solar_system_map() {
    UT_TRACE("Start Initialising Solar System Map");
    slmp_object_count = slmp_orbit_vertex_count = 0;
    for (int i = 0; i < pl_planet_count; ++i) {
        UT_TRACE("Initialising Solar System Map %x %x %x", i, pl_planets[i].parent, pl_planet_count);
        add_orbit(pl_planets[i]);
    }
    for (int i = 0; i < pl_planet_count; ++i) add_body(i);
    for (int i = 0; i < pl_planet_count; ++i)
        if (pl_planets[i].station_slot != -1) add_station(pl_planets[i]);
    slmp_pos_marker = &add_object(SLMP_CURRENT_POSITION, -1, {});
    slmp_target_marker = &add_object(SLMP_TARGET_POSITION, -1, {});
    slmp_target_marker->object.in_use = 0;  // hidden until the player's ship tracks a target

    // At the greatest distance of the camera the outermost orbit fills the picture. In a system without
    // planets this distance is a few radii of the sun.
    constexpr float SUN_RADII = 6;
    constexpr double MARGIN = 1.2;
    // Radius of the outermost planet's orbit on the map. In the list of bodies the moons come after all
    // planets.
    const double outermost = double(pl_planets[sl_planet_count_nomoons - 1].orbit_radius) * SLMP_ORBIT_SCALE;
    // The camera sees 30 degrees to each side of the middle.
    slmp_max_view_dist = std::max(float(outermost / double(IN_TAN30) * MARGIN),
                                  SUN_RADII * std::max(slmp_det_radius(slmp_objects[0]), 1.0f));
    slmp_reset_view();
    slmpwn_show_system();
}

float slmp_det_radius(const SLMPT_object& object) {
    if (object.kind == SLMP_STATION) return hwst_stations[object.slot].radius * object.object.scale;
    const INT_d3d_poly_def* model = sp_find_model(object.object.model);
    return model ? model->radius * object.object.scale : 0;
}

// ---- ships between the bodies

// Returns the point at this distance from `from`, in this direction. If `direction` is 0, returns `from`.
static MTT_vector det_point_at_distance(const MTT_vector& from, const MTT_vector& direction,
                                        double distance) {
    const double length = double(mt_vector_length(direction));
    return mt_add_vector(from, direction, length > 0 ? distance / length : distance);
}

// Returns how far from a body's centre a marker must be on the map, so that it stands beside the body.
static double det_clearance(int n) {
    const PLT_planet& body = pl_planets[n];
    constexpr double MARGIN = 1.2;
    // Rings reach up to 4 radii, so a marker may still stand on the ring.
    return double(body.radius) * (body.ring ? 2 : 1) * double(slmp_objects[n].object.scale) * MARGIN;
}

// Returns the scale of the map between the sun and a body: distance on the map ÷ distance in the world. For
// planets this is always SLMP_ORBIT_SCALE. Only moons have other scales.
static double det_distance_scale(int n) {
    const double distance = mt_det_distance(pl_planets[0].position, pl_planets[n].position);
    return distance > 0
               ? mt_det_distance(slmp_objects[0].object.position, slmp_objects[n].object.position) / distance
               : SLMP_ORBIT_SCALE;
}

// If the ship is docking or docked at a station, sets `place` to the point where the map shows the station,
// and returns true.
static bool place_at_station(const HWSHT_ship& ship, MTT_vector& place) {
    if (!hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_DOCK_ASKING)) return false;
    for (int i = 0; i < slmp_object_count; ++i) {
        const SLMPT_object& station = slmp_objects[i];
        if (station.kind != SLMP_STATION || station.slot != ship.station) continue;
        place = station.object.position;
        return true;
    }
    return false;
}

namespace {
struct Near_body {
    int body;            // body number
    double distance;     // of the ship from the body
    MTT_vector to_ship;  // from the body
};
}  // namespace

static Near_body find_nearest_body(const HWSHT_ship& ship) {
    Near_body nearest = {0, HUGE_VAL, {}};
    for (int i = 1; i < pl_planet_count; ++i) {
        if (!pl_planets[i].object) continue;
        const MTT_vector to_ship = ship.object->position - pl_planets[i].object->position;
        const double distance = double(mt_vector_length(to_ship));
        if (distance < nearest.distance) nearest = {i, distance, to_ship};
    }
    return nearest;
}

// Returns the outermost planet that is nearer to the sun than this distance, or the first planet if there is
// none.
static int find_planet_inside(double sun_distance) {
    int found = std::min(1, pl_planet_count - 1);
    double greatest_orbit = 0;
    for (int i = 1; i < pl_planet_count; ++i) {
        const PLT_planet& body = pl_planets[i];
        if (!body.object || body.parent != 0) continue;  // leaves out moons
        const double orbit = mt_det_distance(pl_planets[0].position, body.position);
        if (orbit >= sun_distance || orbit <= greatest_orbit) continue;
        found = i;
        greatest_orbit = orbit;
    }
    return found;
}

static void move_out_of_bodies(MTT_vector& place) {
    for (int i = 0; i < pl_planet_count; ++i) {
        const MTT_vector& body = slmp_objects[i].object.position;
        if (mt_det_distance(body, place) >= det_clearance(i)) continue;
        place = det_point_at_distance(place, place - body, det_clearance(i));
    }
}

void slmp_place_ship_marker(int slot, SLMPT_object& marker) {
    const HWSHT_ship& ship = hwsh_ships[slot];
    MTT_vector& place = marker.object.position;
    if (!ship.object || !pl_planets[0].object || place_at_station(ship, place)) return;

    Near_body nearest = find_nearest_body(ship);  // a planet or moon
    const double scale = det_distance_scale(nearest.body);
    const MTT_vector from_sun = ship.object->position - pl_planets[0].object->position;
    const double sun_distance = double(mt_vector_length(from_sun));
    // Even if the sun is nearer to the ship, the map's scale stays that of the nearest planet or moon.
    if (sun_distance < nearest.distance) nearest = {0, sun_distance, from_sun};

    const double least_distance = det_clearance(nearest.body);
    const double distance = std::max(nearest.distance * scale, least_distance);
    constexpr int NEAR = 4;  // up to this multiple of least_distance, a ship is near the body
    if (NEAR * least_distance >= distance) {
        place = det_point_at_distance(slmp_objects[nearest.body].object.position, nearest.to_ship, distance);
        return;
    }
    // All planets have the same scale. So the marker stands between the same orbits as the ship, and it
    // doesn't matter which planet find_planet_inside returns.
    const int inner_planet = find_planet_inside(sun_distance);
    place = det_point_at_distance(slmp_objects[0].object.position, from_sun,
                                  sun_distance * det_distance_scale(inner_planet));
    move_out_of_bodies(place);
}

// ---- the camera

void slmp_reset_view() {
    slmp_focus = {};
    slmp_cam_pitch = 30'000;
    slmp_cam_yaw = 0;
    slmp_view_dist = slmp_max_view_dist;
    slmp_sel_body = slmp_dest_vertex = -1;
}

void slmp_place_camera() {
    slmp_focal_length = float(d3d_screen_height / 2) / in_view_tangent;
    MTT_vector back = {0, 0, -1};
    mt_rotate_point(back, slmp_cam_pitch, slmp_cam_yaw, 0);
    slmp_view_pos = mt_add_vector(slmp_focus, back, double(slmp_view_dist));
}

void slmp_project_map_objects() {
    constexpr float NEAREST = 1;         // objects nearer to the camera aren't drawn; units of the map
    constexpr float MARKER_RADIUS = 10;  // pixels
    slmp_draw_count = 0;
    for (int i = 0; i < slmp_object_count; ++i) {
        SLMPT_object& o = slmp_objects[i];
        if (!o.object.in_use) continue;
        o.x = o.y = -1'000'000;  // far outside the screen, where no mouse pointer gets
        MTT_vector view = o.object.position - slmp_view_pos;
        mt_unrotate_point(view, slmp_cam_pitch, slmp_cam_yaw, 0);
        if (view.z < NEAREST) continue;
        const double scale = double(slmp_focal_length) / double(view.z);
        // Objects far outside the screen could have coordinates that don't fit into an int.
        const auto pixel = [](double at) { return int32_t(std::clamp(at, -1e6, 1e6)); };
        o.depth = view.z;
        o.x = pixel(d3d_screen_width / 2 + view.x * scale);
        o.y = pixel(d3d_screen_height / 2 + slmp_vertical_offset / 2 + view.y * scale);
        o.screen_radius = o.slot == -1 ? MARKER_RADIUS : float(slmp_det_radius(o) * scale);
        slmp_draw_list[slmp_draw_count++] = &o;
    }
    std::stable_sort(slmp_draw_list, slmp_draw_list + slmp_draw_count,
                     [](const SLMPT_object* a, const SLMPT_object* b) { return a->depth > b->depth; });
}

// Pixels. A click this near to the middle of a body hits the body, however small it is.
constexpr float LEAST_REACH = 5;

static bool is_under_pointer(const SLMPT_object& o) {
    const float reach = std::max(o.screen_radius, LEAST_REACH);
    return float(abs(ct_cursor_x - o.x)) < reach && float(abs(ct_cursor_y - o.y)) < reach;
}

SLMPT_object* slmp_find_object() {
    for (int i = slmp_draw_count - 1; i >= 0; --i) {  // begins with the object nearest to the camera
        SLMPT_object& o = *slmp_draw_list[i];
        const bool is_body = o.kind <= SLMP_RINGED_GIANT;  // higher kinds are markers and stations
        if (!is_body || !is_under_pointer(o)) continue;
        // If `o` is a moon, and its planet is only a dot on the screen, the player means the planet. If `o`
        // is a planet, the variable `planet` is the sun, and this function returns `o`.
        SLMPT_object& planet = slmp_objects[pl_planets[o.slot].parent];
        const bool dot = planet.kind != SLMP_SUN && planet.screen_radius < LEAST_REACH;
        return dot && is_under_pointer(planet) ? &planet : &o;
    }
    return nullptr;
}
