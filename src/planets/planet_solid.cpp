#include "planets/planet_solid.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "planets/planet.h"
#include "planets/planet_texture.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/city.h"

// ---- terrain

static void set_levels(PLT_planet& body, const TXT_settings& s) {
    const float starts[] = {-1, s.start_beach, s.start_grass, s.start_tundra, s.start_rock, s.start_snow};
    std::copy(std::begin(starts), std::end(starts), body.level_start);
    body.plant_level_low = float(s.start_beach + 0.02);
    body.animal_level_low = float(s.start_beach + 0.03);
    body.plant_level_high = float(s.start_rock + (double(s.start_snow) - s.start_rock) / 2);
    body.rock_level = s.start_rock;
    body.snow_level = s.start_snow;
}

// Heights come from the picture's own noise, so that land lies where the picture shows it.
static TXT_generator generator;  // of the body that is being built
static TXT_noise_table table;

static void raise_ground(PLT_planet& body, SDT_work_poly& mesh, const TXT_template& t) {
    txut_set_temp_generator(t, body.text_seed, generator, table);
    generator.raw_output = 1;
    set_levels(body, t.layers[0].settings);

    for (int i = 0; i < mesh.face_count; ++i) sd_det_face_normal(mesh.vertices, mesh.faces[i]);
    sd_det_vertex_normals(mesh);  // still those of the sphere: they point away from its centre
    const size_t count = size_t(mesh.vertex_count);
    std::vector<float> x(count), y(count), z(count);
    for (size_t i = 0; i < count; ++i) {
        const MTT_vector& n = mesh.normals[i];
        x[i] = n.x + 1;
        y[i] = n.y + 1;
        z[i] = n.z + 1;
    }
    txgn_det_fractal_noise_row(int(count), x.data(), y.data(), z.data(), 0, generator, table,
                               body.vertex_heights);

    const float highest = *std::max_element(body.vertex_heights, body.vertex_heights + count);
    body.terrain_height = float(0.035 * body.radius);
    if (highest > 1) body.terrain_height = float(body.terrain_height / double(highest));
    for (size_t i = 0; i < count; ++i)
        mesh.vertices[i] =
            mt_scale_vector(mesh.normals[i], plsl_det_ground_radius(body, body.vertex_heights[i]));
}

double plsl_det_ground_radius(const PLT_planet& body, float height) {
    constexpr double SEA_FLOOR = -0.06;
    const double above_sea = 2 * (height - 0.5);
    return body.radius +
           body.terrain_height * (above_sea >= 0 ? above_sea * above_sea : std::max(above_sea, SEA_FLOOR));
}

float plsl_det_terrain_height(const PLT_planet& body, double radius) {
    const double rise = (radius - body.radius) / body.terrain_height;
    return float(0.5 + 0.5 * sqrt(std::max(rise, 0.0)));
}

PLT_terrain plsl_det_face_terrain(const PLT_planet& body, const float heights[3]) {
    enum { SEA, BEACH, GRASS, TUNDRA, ROCK, SNOW };
    int counts[6] = {}, beaches = 0;  // a bit for each corner on a beach
    for (int k = 0; k < 3; ++k) {
        int level = SEA;
        while (level < SNOW && heights[k] >= body.level_start[level + 1]) ++level;
        if (heights[k] < body.level_start[SEA]) level = SNOW;
        ++counts[level];
        if (level == BEACH) beaches |= 1 << k;
    }
    if (counts[SEA] == 3) return PL_SEA;
    if (counts[SEA] > 0) return PLT_terrain(counts[SEA] + counts[BEACH] == 3 ? PL_SHORE + beaches : PL_SHORE);
    // The lower ground when most of the face is of it, else the next.
    if (counts[BEACH] || counts[GRASS])
        return counts[BEACH] >= 2 || counts[GRASS] >= 2 ? PL_GRASS : PL_TUNDRA;
    if (counts[TUNDRA]) return counts[TUNDRA] >= 2 ? PL_TUNDRA : PL_ROCK;
    if (counts[ROCK]) return counts[ROCK] >= 2 ? PL_ROCK : PL_SNOW;
    return PL_SNOW;
}

static void set_terrain(const PLT_planet& body, SDT_work_poly& mesh) {
    for (int i = 0; i < mesh.face_count; ++i) {
        SDT_face& face = mesh.faces[i];
        float heights[3];
        for (int k = 0; k < 3; ++k) heights[k] = body.vertex_heights[face.corners[k]];
        face.kind = plsl_det_face_terrain(body, heights);
    }
}

// ---- craters and volcanoes
//
// A place is drawn at random and dropped when it doesn't suit. Building a body again with the counts that
// came out the first time must give the same ground. So draws that found nothing are taken back.

static bool is_one_of(int kind, std::initializer_list<int> kinds) {
    return std::find(kinds.begin(), kinds.end(), kind) != kinds.end();
}

static int draw_crater_count() {
    const int threes = mt_random() % 8;
    return 30 + 3 * threes + mt_random() % 20;
}

static void create_craters(const PLT_planet& body, SDT_work_poly& mesh, int count) {
    constexpr float AIRLESS = 29'000;  // up to this radius there is no sea bed to spare
    const bool rock = pl_is_rock(body.type);
    for (int i = 0; i < count; ++i) {
        uint8_t& kind = mesh.faces[mt_random() % mesh.face_count].kind;
        const bool sea = kind == PL_SEA && !(rock && body.radius <= AIRLESS);
        const bool shore = kind >= PL_SHORE && kind < PL_CRATER && !rock;
        if (!sea && !shore && kind != PL_SETTLEMENT) kind = PL_CRATER;
    }
}

static void create_volcanoes(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 400;
    const int wanted = std::min(body.volcano_count, PL_MAX_VOLCANOES);
    const float lava_level = body.plant_level_high;
    MTT_random_state random = mt_save_random_state();
    body.volcano_count = 0;
    for (int i = 0; i < TRIES && body.volcano_count < wanted; ++i) {
        const int number = mt_random() % mesh.face_count;
        SDT_face& face = mesh.faces[number];
        if (!is_one_of(face.kind, {PL_GRASS, PL_TUNDRA, PL_ROCK})) continue;
        face.kind = PL_VOLCANO;
        PLT_volcano_site& site = body.volcano_sites[body.volcano_count++];
        site = {number, -1, {}, lava_level};
        for (int k = 0; k < 3; ++k) site.corner_heights[k] = body.vertex_heights[face.corners[k]];
        random = mt_save_random_state();
    }
    mt_restore_random_state(random);
}

// ---- cities and towns

// Where the landing base of a city stands: there, or as much further out as it takes to clear the city and
// its dome. Its column is in the ground and no hill reaches up to its pads.
static MTT_vector plsl_det_landing_site(const PLT_planet& body, int face_count, const MTT_vector& middle,
                                        const MTT_vector& first) {
    constexpr double ROOM = 150, STEP = 300;  // beside the pads; from one try to the next
    constexpr int TRIES = 15;
    // The ground may be so much higher than the base's origin under its pads, and lower at its column's foot.
    constexpr double BELOW_PADS = 10 * sdbd_unit_height - ROOM, ABOVE_FOOT = 400;
    const double city = frbd_det_city_radius(4 * MT_PI * body.radius * body.radius / face_count);
    const double built = frbd_needs_domes(body.type) ? city * FRBD_DOME_SIZE * FRBD_DOME_GROWTH : city;
    const double near = mt_det_distance(first, middle), clear = built + sdbd_lpad_reach + ROOM;
    const MTT_vector out = mt_unit_vector(first - middle);

    MTT_vector best = first;
    double least = 1e9;
    for (int i = 0; i < TRIES && least > 0; ++i) {
        const double distance = std::max(near, clear) + i * STEP;
        const MTT_vector place = mt_add_vector(middle, out, distance), up = mt_unit_vector(place);
        MTT_vector side;
        mt_cross_product(up, out, side);
        const auto det_ground = [&](double inwards, double aside) {
            const MTT_vector d =
                mt_unit_vector(mt_add_vector(mt_add_vector(place, out, -inwards), side, aside));
            return plsl_det_ground_radius(
                body, txgn_det_fractal_noise(d.x + 1, d.y + 1, d.z + 1, 0, generator, table));
        };
        double highest = 0, foot = mt_vector_length(middle);
        for (int j = -2; j <= 2; ++j)
            for (int k = -2; k <= 2; ++k)
                highest = std::max(highest, det_ground(j * sdbd_lpad_reach / 2, k * sdbd_lpad_reach / 2));
        for (const double aside : {-200, 0, 200})
            foot = std::min(
                {foot, det_ground(sdbd_lpad_reach - 200, aside), det_ground(sdbd_lpad_reach + 200, aside)});
        const double low = highest - BELOW_PADS, high = foot + ABOVE_FOOT;
        if (low - high >= least) continue;
        least = low - high;
        const double height = std::min(std::max<double>(mt_vector_length(first), low), high);
        best = distance == near && height == mt_vector_length(first) ? first : mt_scale_vector(up, height);
    }
    return best;
}

static void plsl_set_city_site(const PLT_planet& body, SDT_work_poly& mesh, int number, PLT_city& city) {
    constexpr double GROUND = 400, BASE = 530;  // above the face's middle
    SDT_face& face = mesh.faces[number];
    face.kind = PL_SETTLEMENT;
    const MTT_vector &a = mesh.vertices[face.corners[0]], &b = mesh.vertices[face.corners[1]],
                     &c = mesh.vertices[face.corners[2]];
    const MTT_vector middle = {float((double(a.x) + b.x + c.x) / 3), float((double(a.y) + b.y + c.y) / 3),
                               float((double(a.z) + b.z + c.z) / 3)};
    city.site_face = number;
    city.surface_face = -1;
    city.site_centroid = middle;
    if (body.system_race != SL_ALIEN) {  // people build near a corner of the face
        city.site_position = {float((3.0 * a.x + middle.x) / 4), float((3.0 * a.y + middle.y) / 4),
                              float((3.0 * a.z + middle.z) / 4)};
        if (&city < body.cities + body.city_count)
            city.site_position = plsl_det_landing_site(body, mesh.face_count, middle, city.site_position);
    } else {
        city.site_position = middle;
    }
    city.site_corner = a;
    city.site_up = mt_unit_vector(middle);
    city.site_dir = mt_unit_vector(city.site_position);
    city.site_outer_radius = mt_vector_length(city.site_position) + 3'000;
    const double ground = mt_vector_length(middle);
    city.site_ground_radius = float(ground + GROUND);
    for (int k = 0; k < 3; ++k) city.site_corner_heights[k] = body.vertex_heights[face.corners[k]];
    city.site_top_height = *std::max_element(city.site_corner_heights, city.site_corner_heights + 3);
    // The terrain height at which ground rises to the base.
    city.site_height = plsl_det_terrain_height(body, ground + BASE);
    city.site_rise = city.site_height - city.site_top_height;
}

// A random face of one of these kinds, -1 when so many draws find none.
static int draw_face(const SDT_work_poly& mesh, int tries, std::initializer_list<int> kinds) {
    const MTT_random_state random = mt_save_random_state();
    for (int i = 0; i < tries; ++i) {
        const int number = mt_random() % mesh.face_count;
        if (is_one_of(mesh.faces[number].kind, kinds)) return number;
    }
    mt_restore_random_state(random);
    return -1;
}

// The rest of the cities are lost; towns move up behind the others.
static void drop_cities(PLT_planet& body, int left) {
    UT_ERROR("Unable to find city for Planet %d ( city %d %d)", body.body_id, left, body.city_count);
    for (int i = left; i < body.city_count; ++i) body.population -= body.cities[i].population;
    std::rotate(body.cities + left, body.cities + body.city_count,
                body.cities + body.city_count + body.base_count);
    body.city_count = left;
}

static void create_cities(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 5'000;
    int next = 0;  // without continents the first faces that suit are taken
    for (int i = 0; i < body.city_count; ++i) {
        int face = -1;
        if (pl_is_rock(body.type)) {
            face = draw_face(mesh, TRIES, {PL_SEA, PL_GRASS, PL_TUNDRA});
        } else if (body.continent_count) {
            face = draw_face(mesh, TRIES, {PL_GRASS, PL_TUNDRA, PL_SHORE});
        } else {
            while (next < mesh.face_count && !is_one_of(mesh.faces[next].kind, {PL_GRASS, PL_TUNDRA})) ++next;
            if (next < mesh.face_count) face = next;
        }
        if (face < 0) return drop_cities(body, i);
        plsl_set_city_site(body, mesh, face, body.cities[i]);
    }
}

static void create_towns(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 2'000;
    const bool rock = pl_is_rock(body.type);
    if (!rock && body.continent_count == 0) body.base_count = 0;
    const MTT_random_state random = mt_save_random_state();
    uint8_t kinds[PL_MAX_SETTLEMENTS];  // of the faces before
    for (int i = 0; i < body.base_count; ++i) {
        PLT_city* towns = body.cities + body.city_count;
        const int face = rock ? draw_face(mesh, TRIES, {PL_SEA, PL_GRASS, PL_TUNDRA, PL_ROCK})
                              : draw_face(mesh, TRIES, {PL_ROCK, PL_SNOW});
        if (face < 0) {  // then there are none at all
            while (i-- > 0) mesh.faces[towns[i].site_face].kind = kinds[i];
            body.base_count = 0;
            mt_restore_random_state(random);
            return;
        }
        kinds[i] = mesh.faces[face].kind;
        plsl_set_city_site(body, mesh, face, towns[i]);
    }
}

// ---- the whole body

void plsl_create_solid_planet(PLT_planet& body, SDT_work_poly& mesh) {
    const bool rock = pl_is_rock(body.type);
    UT_TRACE("Generating %s Planet", rock ? "Rock" : "Life Supporting");
    mt_seed_random(pl_det_planet_seed(body));
    int craters = rock ? draw_crater_count() : 0;
    BMT_texture& texture = bm_textures[body.texture_slot];
    // Painting restarts the random numbers: those below go on from there.
    if (rock)
        pltx_create_rock_planet_text(body, texture);
    else if (body.type == PL_LIFE)
        pltx_create_life_planet_text(body, texture);
    else
        pltx_create_desert_planet_text(body, texture);
    if (pl_is_desert(body.type)) craters = draw_crater_count();

    raise_ground(body, mesh, pltx_det_templates(body.type)->templates[body.text_temp]);
    set_terrain(body, mesh);
    if (rock) {
        create_craters(body, mesh, craters);
        create_volcanoes(body, mesh);
    }
    create_cities(body, mesh);
    create_towns(body, mesh);
    if (!rock) {
        create_craters(body, mesh, craters);
        create_volcanoes(body, mesh);
    }
}
