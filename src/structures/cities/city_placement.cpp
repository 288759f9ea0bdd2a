// city_placement.cpp: places the settlements of a planet with their landing pads and domes.
#include <algorithm>
#include <cmath>

#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/sphere.h"
#include "mesh/vertices.h"
#include "render/poly_object.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/city_local.h"
#include "structures/glazing.h"

// ---- models that all human cities of a planet share

// Builds a round slab under the city. Nothing draws it at present, but its height decides how high the dome
// lies, and its radius whether the city is in view.
static void sdbd_create_city_base(FRBDT_city& city) {
    city.base_height = city.radius / 4;
    SDT_cyl_comp c;
    c.segments = 20;
    c.type = SDBD_CITY_BASE_PROFILE;
    c.texture = sdbd_build_texture;
    c.distortion = SD_WIDTH;  // the sizes below shape the slab
    for (float* sizes : {c.width, c.height, c.depth}) std::fill_n(sizes, 3, city.radius);
    c.suppress_top = c.suppress_bottom = 1;  // the sizes of the middle hold for the whole slab
    c.length = c.top_length = c.bottom_length = city.base_height;
    sd_create_distorted_cylinder(sd_part_poly_def, c);
    sd_empty_work_poly(sd_work_poly, "CITY BASE");
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
    city.base.mesh = INT_NO_MODEL;
    sd_prepare_d3d_structure(city.base.mesh, sd_work_poly);
    city.base.radius = c.radius;  // sd_create_distorted_cylinder has computed it
}

// The dome is a whole sphere, scaled to the dome's radius and height. Its lower half is hidden in the ground.
static void sdbd_create_city_dome(FRBDT_city& city) {
    constexpr float SPHERE = 20;  // radius of the sphere before it is scaled
    city.dome_radius = FRBD_DOME_SIZE * city.radius;
    city.dome_height = 11.5f * sdbd_unit_height;  // grow_dome enlarges the dome for higher towers
    SDT_work_poly& work = sd_work_poly;
    sd_empty_work_poly(work, "CITY DOME");
    constexpr bool ROUND_CAPS = true;
    sdpg_create_base_sphere(work, SPHERE, ROUND_CAPS);
    sdpg_subdivide_sphere(work);
    const float across = city.dome_radius / SPHERE, upwards = city.dome_height / SPHERE;
    for (int i = 0; i < work.vertex_count; ++i) {
        MTT_vector& v = work.vertices[i];
        v = {v.x * across, v.y * upwards, v.z * across};
    }
    // The sphere's axis is y, but the axis of a city is z.
    sd_rotate_vertices(work.vertex_count, work.vertices, 90'000, 0, 0);
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    sd_det_vertex_normals(work);
    work.radius = city.dome.radius = city.dome_frame.radius = std::max(city.dome_radius, city.dome_height);

    city.dome.mesh = city.dome_frame.mesh = INT_NO_MODEL;
    sd_paint_as_glass(work);
    sd_prepare_d3d_structure(city.dome.mesh, work);
    sd_cut_frame(work);
    sd_prepare_d3d_structure(city.dome_frame.mesh, work);
}

// ---- positions

// `point` is a point of the planet's model. The result is still relative to the planet's centre, but turned
// with the planet.
static MTT_vector turn_with(const RNT_poly_object& body, MTT_vector point) {
    mt_rotate_point(point, body.x_angle, body.y_angle, body.z_angle);
    return point;
}

// `point` is relative to the planet's centre.
static MTT_vector det_down(MTT_vector point) {
    mt_divide_vector(point, -mt_vector_length(point));
    return point;
}

// Places a component at this point of the planet, with its z axis pointing down. If `forward` isn't null, the
// component is turned about the vertical into this direction.
static void place(SDT_component& component, const RNT_poly_object& body, const MTT_vector& point,
                  const MTT_vector* forward = nullptr) {
    mt_det_vector_angles(det_down(point), forward, component.x_angle, component.y_angle, component.z_angle);
    component.world_position = body.position + point;
}

// `point` is relative to the planet's centre, and the pad's surface lies `height` above it. The pad gets the
// angles of the component `turned_as`.
static void add_pad(FRBDT_city& city, const RNT_poly_object& body, const MTT_vector& point,
                    const SDT_component& turned_as, float radius, float height) {
    const MTT_vector position = body.position + point;
    city.pads[city.pad_count++] = {.width = radius,
                                   .height = height,
                                   .distance = mt_vector_length(point),
                                   .position = position,
                                   .x_angle = turned_as.x_angle,
                                   .y_angle = turned_as.y_angle,
                                   .z_angle = turned_as.z_angle,
                                   .obstacle = position,
                                   .port = city.port};
}

// The pads lie on disks: three on arms around the spire, and one on top of the spire, unless the spire
// reaches up to a station. `foot` is the foot of the spire, relative to the planet's centre.
static void add_alien_pads(FRBDT_city& city, const RNT_poly_object& body, const MTT_vector& foot) {
    constexpr float RADIUS = 2 * sdbd_unit_width;
    constexpr float HEIGHT = sdbd_disk_height + sdbd_unit_height / 4;  // above the foot of the disk
    // A spire is stacked from pieces, whose height is sdbd_elevator_height. The heights must agree with those
    // in frbda1_add_tiers.
    constexpr double ARMS = 3.8 * sdbd_elevator_height;         // from the foot of the spire up to the arms
    constexpr double TOP_DISK = 0.7 * sdbd_elevator_height;     // from the arms up to the disk on top
    const MTT_vector hub = mt_add_vector(foot, city.up, ARMS);  // where the arms meet
    for (int k = 0; k < FRBD_ARMS; ++k) {
        const MTT_vector arm =
            frbd_det_arm(FRBD_ARM_REACH, k * FRBD_ARM_ANGLE, city.base.x_angle, city.base.y_angle);
        add_pad(city, body, hub + arm, city.base, RADIUS, HEIGHT);
    }
    if (!city.port) add_pad(city, body, mt_add_vector(hub, city.up, TOP_DISK), city.base, RADIUS, HEIGHT);
    for (FRBDT_landing_pad& pad : city.pads) pad.obstacle = body.position + hub;
}

static void place_alien_city(FRBDT_city& city, const RNT_poly_object& body, const PLT_city& site, bool port) {
    // Heights; the unit is the height of one piece of the spire
    constexpr int UP_TO_STATION = 60, USUAL_HEIGHT = 4, TOP_DISK = 2;
    city.port = port;
    city.spire_height = port ? UP_TO_STATION : USUAL_HEIGHT;
    city.base.radius = sdbd_elevator_height * (port ? UP_TO_STATION : USUAL_HEIGHT + TOP_DISK);
    // How finely a city is drawn depends on its size on the screen. With a spire up to a station, a city is
    // large even from far away, so count only a tenth of its size.
    if (port) city.detail_scale = 0.1f;
    // In alien cities, site_position is the middle of the site, where the spire stands.
    add_alien_pads(city, body, turn_with(body, site.site_position));
}

// Turns the landing base towards the centre of its city. Both points are relative to the planet's centre.
static void place_landing_base(SDT_component& base, const RNT_poly_object& body, const MTT_vector& foot,
                               const MTT_vector& centre) {
    const MTT_vector down = det_down(foot);
    MTT_vector across, forward;
    mt_cross_product(down, centre - foot, across);
    mt_cross_product(across, down, forward);
    place(base, body, foot, &forward);
}

SDT_component frbd_det_former_landing_base(int city) {
    const PLT_planet& planet = pl_planets[frbd_city_db.planet];
    const PLT_city& site = planet.cities[city];
    const MTT_vector &a = site.site_corner, &middle = site.site_centroid;
    // The old landing base stood on the face of the planet's model on which its city stands, three quarters
    // of the way from the centre of this face to its first corner.
    const MTT_vector foot = {float((3.0 * a.x + middle.x) / 4), float((3.0 * a.y + middle.y) / 4),
                             float((3.0 * a.z + middle.z) / 4)};
    SDT_component base = {};
    place_landing_base(base, *planet.object, turn_with(*planet.object, foot),
                       turn_with(*planet.object, middle));
    return base;
}

static void place_human_city(FRBDT_city& city, const RNT_poly_object& body, const PLT_city& site) {
    const MTT_vector centre = turn_with(body, site.site_centroid), foot = turn_with(body, site.site_position);
    SDT_component& base = city.landing_base;
    place_landing_base(base, body, foot, centre);
    base.mesh = sdbd_part_models[SDBD_LPAD1][0];
    base.radius = sdbd_lpad_extent;
    city.landing_radius = sdbd_lpad_reach;
    city.landing_height = 0.8f * sdbd_lpad_height;
    for (MTT_vector point : sdbd_lpad_points) {
        mt_rotate_point(point, base.x_angle, base.y_angle, base.z_angle);
        constexpr float HEIGHT = 0;  // the points lie on the surfaces of the pads already
        add_pad(city, body, foot + point, base, sdbd_lpad_radius, HEIGHT);
    }
    // The dome stands on the slab, and is lifted as much as the streets.
    const float dome_lift = city.base_height + FRBD_HUMAN_LIFT;
    for (SDT_component* component : {&city.dome, &city.dome_frame})
        place(*component, body, mt_add_vector(centre, city.up, dome_lift));
}

static void place_settlement(const PLT_planet& planet, int number, FRBDT_city& city) {
    const RNT_poly_object& body = *planet.object;
    const PLT_city& site = planet.cities[number];
    city.site_face = site.site_face;
    city.site_centroid = site.site_centroid;
    city.up = turn_with(body, site.site_up);
    place(city.base, body, turn_with(body, site.site_centroid));
    const bool alien = frbd_city_db.alien, town = number >= frbd_city_db.city_count;
    if (town) {
        city.base.radius = alien ? 4 * sdbd_elevator_height : 1.6f * city.radius;
        city.spire_height = alien ? 3 : 0;
    } else if (alien) {
        // If the planet has a station, the spire of its first city reaches up to this station.
        place_alien_city(city, body, site, number == 0 && planet.station_slot != -1);
    } else {
        place_human_city(city, body, site);
    }
}

void frbd_place_settlements(const PLT_planet& planet, float face_area) {
    frbd_forget_cities();
    frbd_reset_city_water();
    FRBDT_city_db& db = frbd_city_db;
    db.planet = planet.body_id;
    db.city_count = planet.city_count;
    db.town_count = planet.base_count;
    db.alien = planet.race == SL_ALIEN;
    db.domes = !db.alien && frbd_needs_domes(planet.type);

    FRBDT_city small = {};                      // a town, or an alien settlement
    small.radius = float(sqrt(face_area) / 6);  // half the radius of a human city
    small.detail_scale = 1;
    FRBDT_city human_city = small;
    if (db.city_count && !db.alien) {
        human_city.radius = frbd_det_city_radius(face_area);
        sdbd_create_city_base(human_city);
        sdbd_create_city_dome(human_city);
    }
    for (int i = 0; i < db.count(); ++i) {
        const bool town = i >= db.city_count;
        db.cities[i] = town || db.alien ? small : human_city;
        place_settlement(planet, i, db.cities[i]);
    }
}
