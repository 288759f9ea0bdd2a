#include "planets/planet_solid.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "planets/planet.h"
#include "planets/planet_texture.h"
#include "planets/texture/texture_noise.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/city.h"

// ---- terrain

// The texture template says at which terrain heights the sea (-1), beach, grass, tundra, rock and snow begin.
static void set_levels(PLT_planet& body, const TXT_settings& s) {
    const float starts[] = {-1, s.start_beach, s.start_grass, s.start_tundra, s.start_rock, s.start_snow};
    std::copy(std::begin(starts), std::end(starts), body.level_start);
    body.plant_level_low = float(s.start_beach + 0.02);
    body.animal_level_low = float(s.start_beach + 0.03);
    body.plant_level_high = float(s.start_rock + (double(s.start_snow) - s.start_rock) / 2);
    body.rock_level = s.start_rock;
    body.snow_level = s.start_snow;
}

// The noise of the planet that is being built. Terrain heights come from the same noise as the colours of the
// planet's texture, so that there is land where the texture shows land.
static TXT_generator generator;
static TXT_noise_table table;

static void compute_terrain_heights(PLT_planet& body, const SDT_work_poly& mesh) {
    const size_t count = size_t(mesh.vertex_count);
    std::vector<float> x(count), y(count), z(count);
    for (size_t i = 0; i < count; ++i) {  // add 1, because the noise has no negative coordinates
        const MTT_vector& n = mesh.normals[i];
        x[i] = n.x + 1;
        y[i] = n.y + 1;
        z[i] = n.z + 1;
    }
    txgn_det_fractal_noise_row(int(count), x.data(), y.data(), z.data(), TXGN_START, generator, table,
                               body.vertex_heights);
}

// terrain_height says how far the terrain height 1 is above the sea, in world units.
static void set_mountain_height(PLT_planet& body, int vertex_count) {
    const float highest = *std::max_element(body.vertex_heights, body.vertex_heights + vertex_count);
    body.terrain_height = float(PL_MOUNTAIN_HEIGHT * body.radius);
    // Most planets have mountains with terrain heights above 1. Then make all mountains lower.
    if (highest > 1) body.terrain_height = float(body.terrain_height / double(highest));
}

static void raise_ground(PLT_planet& body, SDT_work_poly& mesh, const TXT_template& t) {
    txut_set_temp_generator(t, body.text_seed, generator, table);  // prepares the noise
    generator.raw_output = 1;                                      // don't cut off heights above 1
    set_levels(body, t.layers[0].settings);
    for (int i = 0; i < mesh.face_count; ++i) sd_det_face_normal(mesh.vertices, mesh.faces[i]);
    sd_det_vertex_normals(mesh);  // the model is still a sphere, so its normals point away from the centre
    compute_terrain_heights(body, mesh);
    set_mountain_height(body, mesh.vertex_count);
    for (int i = 0; i < mesh.vertex_count; ++i)
        mesh.vertices[i] =
            mt_scale_vector(mesh.normals[i], plsl_det_ground_radius(body, body.vertex_heights[i]));
}

// Above the sea, the ground rises with the square of the terrain height: plains are wide, and mountains
// steep.
double plsl_det_ground_radius(const PLT_planet& body, float height) {
    constexpr double SEA_FLOOR = -0.06;  // the deepest point, as a share of terrain_height
    const double above_sea = 2 * (height - 0.5);
    return body.radius +
           body.terrain_height * (above_sea >= 0 ? above_sea * above_sea : std::max(above_sea, SEA_FLOOR));
}

float plsl_det_terrain_height(const PLT_planet& body, double radius) {
    const double rise = (radius - body.radius) / body.terrain_height;
    return float(0.5 + 0.5 * sqrt(std::max(rise, 0.0)));
}

enum { SEA, BEACH, GRASS, TUNDRA, ROCK, SNOW };  // levels of the ground, from the lowest to the highest

static int det_level(const PLT_planet& body, float height) {
    int level = SEA;
    while (level < SNOW && height >= body.level_start[level + 1]) ++level;
    // Ground below the lowest level counts as snow. That looks wrong, but hardly any ground lies so low.
    const bool below_everything = height < body.level_start[SEA];
    return below_everything ? SNOW : level;
}

// For faces without a corner in the sea. `counts` has the number of the face's corners at each level.
static PLT_terrain det_dry_terrain(const int counts[6]) {
    // The face gets the lowest terrain among its corners if two corners at one level have it, otherwise the
    // next higher terrain.
    if (counts[BEACH] || counts[GRASS]) {
        const bool two_at_same_level = counts[BEACH] >= 2 || counts[GRASS] >= 2;
        return two_at_same_level ? PL_GRASS : PL_TUNDRA;  // away from the sea, beaches look like grass
    }
    if (counts[TUNDRA]) return counts[TUNDRA] >= 2 ? PL_TUNDRA : PL_ROCK;
    if (counts[ROCK]) return counts[ROCK] >= 2 ? PL_ROCK : PL_SNOW;
    return PL_SNOW;
}

PLT_terrain plsl_det_face_terrain(const PLT_planet& body, const float heights[3]) {
    int counts[6] = {};  // how many corners lie at each level
    int beaches = 0;     // bit k is set if corner k lies on a beach
    for (int k = 0; k < 3; ++k) {
        const int level = det_level(body, heights[k]);
        ++counts[level];
        if (level == BEACH) beaches |= 1 << k;
    }
    if (counts[SEA] == 3) return PL_SEA;
    if (counts[SEA] == 0) return det_dry_terrain(counts);
    const bool only_beach = counts[SEA] + counts[BEACH] == 3;
    return only_beach ? PLT_terrain(PL_SHORE + beaches) : PL_SHORE;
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
// A planet must look the same whenever it is built. If no face suits a volcano or settlement, it is removed
// from the planet's record, and the next time no random numbers are drawn for it. So a search without success
// restores the random generator.

static bool is_one_of(int kind, std::initializer_list<int> kinds) {
    return std::find(kinds.begin(), kinds.end(), kind) != kinds.end();
}

static int choose_crater_count() {
    const int threes = mt_random() % 8;
    return 30 + 3 * threes + mt_random() % 20;
}

static bool can_have_crater(const PLT_planet& body, uint8_t terrain) {
    if (terrain == PL_SETTLEMENT) return false;
    // Low ground on a rock planet has craters only if the planet has no air.
    if (pl_is_rock(body.type)) return terrain != PL_SEA || !pl_has_air(body);
    const bool shore = terrain >= PL_SHORE && terrain < PL_CRATER;  // PL_SHORE to PL_SHORE + 7
    return terrain != PL_SEA && !shore;
}

static void create_craters(const PLT_planet& body, SDT_work_poly& mesh, int count) {
    for (int i = 0; i < count; ++i) {
        uint8_t& terrain = mesh.faces[mt_random() % mesh.face_count].kind;
        if (can_have_crater(body, terrain)) terrain = PL_CRATER;
    }
}

static void add_volcano(PLT_planet& body, SDT_work_poly& mesh, int face_number) {
    SDT_face& face = mesh.faces[face_number];
    face.kind = PL_VOLCANO;
    PLT_volcano_site& site = body.volcano_sites[body.volcano_count++];
    site = {.site_face = face_number,
            .surface_face = -1,  // the detailed ground isn't loaded yet
            .corner_heights = {},
            .lava_level = body.plant_level_high};  // nothing reads this level
    for (int k = 0; k < 3; ++k) site.corner_heights[k] = body.vertex_heights[face.corners[k]];
}

// volcano_count is first the number of wanted volcanoes, and then of those that have found a place on land.
static void create_volcanoes(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 400;
    const int wanted = std::min(body.volcano_count, PL_MAX_VOLCANOES);
    MTT_random_state after_last_volcano = mt_save_random_state();
    body.volcano_count = 0;
    for (int i = 0; i < TRIES && body.volcano_count < wanted; ++i) {
        const int face_number = mt_random() % mesh.face_count;
        if (!is_one_of(mesh.faces[face_number].kind, {PL_GRASS, PL_TUNDRA, PL_ROCK})) continue;
        add_volcano(body, mesh, face_number);
        after_last_volcano = mt_save_random_state();
    }
    // Take back the random numbers drawn after the last volcano. They aren't drawn when this planet is built
    // again, because volcano_count is then the number found now.
    mt_restore_random_state(after_last_volcano);
}

// ---- cities and towns

// Ships land beside a city, on a landing base: a leaning column with three landing pads. The heights of a
// landing base and of the ground around it are distances from the planet's centre.

constexpr double PAD_ROOM = 150;  // free space around the landing pads

// A landing base must stand outside its city and the city's dome.
static double det_least_base_distance(const PLT_planet& body, int face_count) {
    const double face_area = 4 * MT_PI * body.radius * body.radius / face_count;
    const double city = frbd_det_city_radius(face_area);
    const double built = frbd_needs_domes(body.type) ? city * FRBD_DOME_SIZE * FRBD_DOME_GROWTH : city;
    return built + sdbd_lpad_reach + PAD_ROOM;
}

namespace {
// The heights at which a landing base can stand. Below `low`, the ground would cover its pads. Above `high`,
// its column would hang in the air. On uneven ground, `low` is above `high`: then no height is right.
struct Height_range {
    double low, high;
};

struct Base_place {  // a place beside a city where its landing base could stand
    MTT_vector position;
    MTT_vector out, side;  // unit vectors: away from the city, and at right angles to `out`
};
}  // namespace

static double det_ground(const PLT_planet& body, const Base_place& base, double inwards, double aside) {
    const MTT_vector d =
        mt_unit_vector(mt_add_vector(mt_add_vector(base.position, base.out, -inwards), base.side, aside));
    return plsl_det_ground_radius(
        body, txgn_det_fractal_noise(d.x + 1, d.y + 1, d.z + 1, TXGN_START, generator, table));
}

static double det_highest_under_pads(const PLT_planet& body, const Base_place& base) {
    double highest = 0;
    for (int j = -2; j <= 2; ++j)
        for (int k = -2; k <= 2; ++k)
            highest =
                std::max(highest, det_ground(body, base, j * sdbd_lpad_reach / 2, k * sdbd_lpad_reach / 2));
    return highest;
}

// The column of a landing base leans away from the city. Its foot stands sdbd_lpad_reach nearer to the city
// than base.position, above which the pads lie.
static double det_lowest_at_foot(const PLT_planet& body, const Base_place& base, double city_ground) {
    constexpr int AROUND_FOOT = 200;
    double lowest = city_ground;  // keeps the base from standing high above its city
    for (const double aside : {-AROUND_FOOT, 0, AROUND_FOOT})
        lowest = std::min({lowest, det_ground(body, base, sdbd_lpad_reach - AROUND_FOOT, aside),
                           det_ground(body, base, sdbd_lpad_reach + AROUND_FOOT, aside)});
    return lowest;
}

// city_ground is the height of the ground in the middle of the city.
static Height_range det_base_heights(const PLT_planet& body, const MTT_vector& position,
                                     const MTT_vector& out, double city_ground) {
    // The lowest pad lies 10 storeys above the position of the base. The column reaches 4 storeys (560 world
    // units) below this position, and at most 400 of them may stand above the ground.
    constexpr double BELOW_PADS = 10 * sdbd_unit_height - PAD_ROOM, ABOVE_FOOT = 400;
    Base_place base = {position, out, {}};
    mt_cross_product(mt_unit_vector(position), out, base.side);
    return {det_highest_under_pads(body, base) - BELOW_PADS,
            det_lowest_at_foot(body, base, city_ground) + ABOVE_FOOT};
}

// Tries positions from `first` on, farther and farther from the middle of the city, until the ground is even
// enough for the landing base. If it is nowhere even enough, returns the best of these positions.
static MTT_vector plsl_det_landing_site(const PLT_planet& body, int face_count, const MTT_vector& middle,
                                        const MTT_vector& first) {
    constexpr double STEP = 300;  // distance from one tried position to the next
    constexpr int TRIES = 15;
    const double first_distance = mt_det_distance(first, middle), first_height = mt_vector_length(first);
    const double start = std::max(first_distance, det_least_base_distance(body, face_count));
    const MTT_vector out = mt_unit_vector(first - middle);

    MTT_vector best = first;
    double least_unevenness = 1e9;  // of the ground at `best`; 0 or less: the base can stand there
    for (int i = 0; i < TRIES && least_unevenness > 0; ++i) {
        const double distance = start + i * STEP;
        const MTT_vector position = mt_add_vector(middle, out, distance);
        const auto [low, high] = det_base_heights(body, position, out, mt_vector_length(middle));
        const double unevenness = low - high;
        if (unevenness >= least_unevenness) continue;
        least_unevenness = unevenness;
        // On uneven ground, this is `high`: the column stands on the ground, even if hills cover the pads.
        const double height = std::min(std::max(first_height, low), high);
        // If the base stays at `first`, use exactly this vector: computing it again would round it.
        const bool is_first = distance == first_distance && height == first_height;
        best = is_first ? first : mt_scale_vector(mt_unit_vector(position), height);
    }
    return best;
}

static MTT_vector det_face_middle(const SDT_work_poly& mesh, const SDT_face& face) {
    const MTT_vector &a = mesh.vertices[face.corners[0]], &b = mesh.vertices[face.corners[1]],
                     &c = mesh.vertices[face.corners[2]];
    return {float((double(a.x) + b.x + c.x) / 3), float((double(a.y) + b.y + c.y) / 3),
            float((double(a.z) + b.z + c.z) / 3)};
}

// Returns where ships land at a city or a town. (A town itself also stands there.) `middle` and `corner` are
// points of the face on which the city or town stands.
static MTT_vector choose_site_position(const PLT_planet& body, int face_count, const MTT_vector& middle,
                                       const MTT_vector& corner, bool is_city) {
    if (body.system_race == SL_ALIEN)
        return middle;  // the landing pads of aliens surround the spire in the middle
    const MTT_vector near_corner = {float((3.0 * corner.x + middle.x) / 4),
                                    float((3.0 * corner.y + middle.y) / 4),
                                    float((3.0 * corner.z + middle.z) / 4)};
    // Cities have a landing base, which needs a position outside the city and on even ground.
    return is_city ? plsl_det_landing_site(body, face_count, middle, near_corner) : near_corner;
}

// Sets the terrain heights of a settlement's site. `ground` is the distance of the site's middle from the
// planet's centre.
static void set_site_heights(const PLT_planet& body, const SDT_face& face, double ground, PLT_city& city) {
    constexpr double LEVELLED = 530;  // height of the level ground under the streets, above the face's middle
    for (int k = 0; k < 3; ++k) city.site_corner_heights[k] = body.vertex_heights[face.corners[k]];
    city.site_top_height = *std::max_element(city.site_corner_heights, city.site_corner_heights + 3);
    city.site_height = plsl_det_terrain_height(body, ground + LEVELLED);
    city.site_rise = city.site_height - city.site_top_height;  // from the highest corner up to the streets
}

static void plsl_set_city_site(const PLT_planet& body, SDT_work_poly& mesh, int face_number, PLT_city& city) {
    SDT_face& face = mesh.faces[face_number];
    face.kind = PL_SETTLEMENT;
    const MTT_vector middle = det_face_middle(mesh, face), corner = mesh.vertices[face.corners[0]];
    const bool is_city = &city < body.cities + body.city_count;  // towns follow the cities
    city.site_face = face_number;
    city.surface_face = -1;
    city.site_centroid = middle;
    city.site_position = choose_site_position(body, mesh.face_count, middle, corner, is_city);
    city.site_corner = corner;
    // Unit vectors from the planet's centre
    city.site_up = mt_unit_vector(middle);
    city.site_dir = mt_unit_vector(city.site_position);
    city.site_outer_radius = mt_vector_length(city.site_position) + 3'000;  // where ships begin to land
    const double ground = mt_vector_length(middle);  // distance from the planet's centre
    city.site_ground_radius = float(ground + 400);   // nothing reads this field
    set_site_heights(body, face, ground, city);
}

// If `tries` random faces all have other terrains, restores the random generator and returns -1.
static int choose_face(const SDT_work_poly& mesh, int tries, std::initializer_list<int> kinds) {
    const MTT_random_state random = mt_save_random_state();
    for (int i = 0; i < tries; ++i) {
        const int number = mt_random() % mesh.face_count;
        if (is_one_of(mesh.faces[number].kind, kinds)) return number;
    }
    mt_restore_random_state(random);
    return -1;
}

// Keeps only the first `left` cities. The towns, which follow the cities in the same array, move forward.
static void drop_cities(PLT_planet& body, int left) {
    UT_ERROR("Unable to find city for Planet %d ( city %d %d)", body.body_id, left, body.city_count);
    for (int i = left; i < body.city_count; ++i) body.population -= body.cities[i].population;
    std::rotate(body.cities + left, body.cities + body.city_count,
                body.cities + body.city_count + body.base_count);
    body.city_count = left;
}

static void create_cities(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 5'000;
    // Planets without continents have little land, so their cities get the first suitable faces of the model.
    // `next` is the face at which the search for the next city begins.
    int next = 0;
    for (int i = 0; i < body.city_count; ++i) {
        int face = -1;
        if (pl_is_rock(body.type)) {
            face = choose_face(mesh, TRIES, {PL_SEA, PL_GRASS, PL_TUNDRA});
        } else if (body.continent_count) {
            // PL_SHORE without an addition is a face by the sea with a corner above the beach.
            face = choose_face(mesh, TRIES, {PL_GRASS, PL_TUNDRA, PL_SHORE});
        } else {
            while (next < mesh.face_count && !is_one_of(mesh.faces[next].kind, {PL_GRASS, PL_TUNDRA})) ++next;
            if (next < mesh.face_count) face = next;
        }
        if (face < 0) return drop_cities(body, i);             // there is no ground for the other cities
        plsl_set_city_site(body, mesh, face, body.cities[i]);  // no other city can choose this face now
    }
}

// If there is no suitable face for one of the towns, the body gets none at all.
static void create_towns(PLT_planet& body, SDT_work_poly& mesh) {
    constexpr int TRIES = 2'000;
    const bool rock = pl_is_rock(body.type);
    if (!rock && body.continent_count == 0) body.base_count = 0;  // mere islands have no towns
    const MTT_random_state random = mt_save_random_state();
    uint8_t old_terrain[PL_MAX_SETTLEMENTS];  // terrain of each town's face before the town was placed on it
    for (int i = 0; i < body.base_count; ++i) {
        PLT_city* towns = body.cities + body.city_count;
        const int face = rock ? choose_face(mesh, TRIES, {PL_SEA, PL_GRASS, PL_TUNDRA, PL_ROCK})
                              : choose_face(mesh, TRIES, {PL_ROCK, PL_SNOW});  // in the mountains
        if (face < 0) {  // remove the towns that have been placed already
            while (i-- > 0) mesh.faces[towns[i].site_face].kind = old_terrain[i];
            body.base_count = 0;
            mt_restore_random_state(random);
            return;
        }
        old_terrain[i] = mesh.faces[face].kind;
        plsl_set_city_site(body, mesh, face, towns[i]);
    }
}

// ---- the whole body

static void paint_texture(PLT_planet& body) {
    BMT_texture& texture = bm_textures[body.texture_slot];
    if (pl_is_rock(body.type))
        pltx_create_rock_planet_text(body, texture);
    else if (body.type == PL_LIFE)
        pltx_create_life_planet_text(body, texture);
    else
        pltx_create_desert_planet_text(body, texture);
}

void plsl_create_solid_planet(PLT_planet& body, SDT_work_poly& mesh) {
    const bool rock = pl_is_rock(body.type);
    UT_TRACE("Generating %s Planet", rock ? "Rock" : "Life Supporting");
    mt_seed_random(pl_det_planet_seed(body));
    // Keep this order: painting the texture gives the random generator a new seed. Planets with life have no
    // craters.
    int craters = rock ? choose_crater_count() : 0;
    paint_texture(body);
    if (pl_is_desert(body.type)) craters = choose_crater_count();

    raise_ground(body, mesh, pltx_det_templates(body.type)->templates[body.text_temp]);
    set_terrain(body, mesh);
    // Rock planets get their craters and volcanoes before the settlements, other planets after them. Don't
    // change this order: all cities would stand somewhere else.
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
