// fractal_sites.cpp: shapes the ground of settlements, craters and volcanoes.
#include "surface/fractal_sites.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "base/memory.h"
#include "base/utility.h"
#include "planets/planet_solid.h"
#include "structures/cities/city.h"
#include "surface/fractal_local.h"
#include "weapons/particles.h"

// ---- profiles

// A profile describes the shape of a settlement's ground, a crater or a volcano. The shape takes up one face
// of the planet's model, which is split four times into finer faces. Each split adds a new vertex in the
// middle of each edge, and the profile says how far these vertices are raised or lowered.
//
// There is one string for each split. It has a word for each face that exists before the split, in the order
// of FRT_face::path. The word has a letter for each edge of the face, in the order 0-1, 2-0, 1-2:
//   0        the vertex has its natural height (settlements) or about the mean height of the edge's ends
//   1        it is levelled for the streets of a settlement
//   p        it is raised above this mean height
//   n, m, d  it is lowered (det_weight has the numbers)
// For example, "111 001" levels the new vertices on all edges of the first face, and on the edge 1-2 of the
// second face. Missing words mean 0.
using Profile = std::string_view[4];

constexpr Profile CITY = {
    "",
    "111 001 010 100",
    "111 111 111 111 110 000 011 101 101 011 000 110 011 101 110 000",
    "111 111 111 111 111 001 111 111 111 111 010 111 111 111 111 100 "
    "001 111 000 000 000 000 000 000 100 000 000 111 010 000 111 000 "
    "010 000 111 000 100 000 000 111 000 000 000 000 001 111 000 000 "
    "100 000 000 111 010 000 111 000 001 111",
};
constexpr Profile TOWN = {
    "",
    "",
    "111 001 010 100",
    "111 111 111 111 000 000 001 001 000 010 000 010 000 100 100 000",
};
constexpr Profile CRATER = {
    "",
    "",
    "nnn ppn pnp npp pp0 000 0pp p0p 0pp 0pp 000 pp0 0pp p0p pp0 000",
    "",
};
constexpr Profile VOLCANO = {
    "",
    "ppp 00p 0p0 p00",
    "000 mm0 m0m 0mm mm0 000 0mm m0m m0m 0mm 000 mm0 0mm m0m mm0 000",
    "ddd 00d 0d0 d00",
};

namespace {
// An edge of a face on which a settlement, crater or volcano stands
struct Edge {
    int path;    // number of the face: FRT_face::path
    int corner;  // the edge leads from this corner of the face to the next one
};
}  // namespace

// Returns the letter for an edge in a profile (see Profile, above), or '0' if there is none.
static char find_letter(const Profile& profile, Edge edge) {
    // The path shows how often the face has been split: 1 is the whole face, 4 to 7 are its four parts, 16 to
    // 31 their parts, and so on.
    int split = 0, first_path = 1;
    while (edge.path >= 4 * first_path) ++split, first_path *= 4;
    // A word has three letters and a space.
    constexpr int WORD_LENGTH = 4, LETTER_IN_WORD[3] = {0, 2, 1};
    const size_t place = size_t(WORD_LENGTH * (edge.path - first_path) + LETTER_IN_WORD[edge.corner]);
    return place < profile[split].size() ? profile[split][place] : '0';
}

// Returns how far the new vertex in the middle of an edge is raised (above 0) or lowered (below 0), as a
// share of the height of the whole crater or volcano.
static float det_weight(const Profile& profile, Edge edge) {
    switch (find_letter(profile, edge)) {
        case 'p': return 0.9f;
        case 'n': return -0.1f;
        case 'm': return -0.2f;
        case 'd': return -1.9f;  // the floor of a volcano's crater lies far below the rim
        default: return 0;
    }
}

// Adds the midpoints of a face's three edges. Each gets the mean height of the edge's ends, raised or lowered
// as the profile says, but never above `ceiling`.
static void shape_face(const FRT_face& face, const Profile& profile, const FRT_crater& shape, float ceiling) {
    for (int k = 0; k < 3; ++k) {
        const int a = face.vertices[k], b = face.vertices[(k + 1) % 3];
        const double between = (double(fr_fractal_db->height[a]) + fr_fractal_db->height[b]) / 2;
        const double lift = double(det_weight(profile, {face.path, k})) * shape.rise;
        frts_subdivide_vert_level(face, a, b, float(between + lift), shape.jitter, ceiling);
    }
}

// ---- settlements

static bool has_streets(int settlement, Edge edge) {
    return find_letter(settlement < fr_planet->city_count ? CITY : TOWN, edge) == '1';
}

// Returns how far from the planet's centre the ground around a settlement may reach in this direction. Near
// the settlement it must not rise above the streets. Farther out it may rise at 45 degrees.
static double det_ceiling(int settlement, const MTT_vector& direction) {
    // The finest faces have edges this many times as long as the square root of a coarse face's area.
    constexpr double FINEST_EDGE = 0.095;
    const PLT_city& city = fr_planet->cities[settlement];
    const double level = plsl_det_ground_radius(*fr_planet, city.site_height),
                 distance = level * mt_det_distance(direction, city.site_up),
                 flat_radius =
                     frbd_city_db.cities[settlement].radius + FINEST_EDGE * sqrt(double(fr_base_face_area));
    return level + std::max(distance - flat_radius, 0.0);
}

// The ground around a settlement is natural, but no hill may rise into the settlement.
static void add_natural_midpoint(int settlement, const FRT_face& face, int a, int b) {
    frts_subdivide_vert(face, a, b);
    const int midpoint = frts_find_subdivided_vert(*fr_fractal_db, a, b);
    frts_lower_vert(face, a, b, det_ceiling(settlement, fr_fractal_poly->directions[midpoint]));
}

void frtsct_subdivide_city_vertices(int number) {
    const FRT_face& face = fr_fractal_poly->faces[number];
    const int index = fr_fractal_db->city[number];
    if (index == -1) {
        UT_ERROR("Unable to determine City ID of Face %x", number);
        return frts_subdivide_face_verts(face);
    }
    const PLT_city& city = fr_planet->cities[index];
    // site_top_height is the height value of the site's highest corner, and site_rise leads from there to the
    // streets.
    const float unevenness = city.site_rise;
    const float level = city.site_top_height + city.site_rise;  // equals site_height, except for rounding
    for (int k = 0; k < 3; ++k) {
        const int a = face.vertices[k], b = face.vertices[(k + 1) % 3];
        if (has_streets(index, {face.path, k}) && city.site_rise != 0)
            // The ground mustn't rise above the streets, so random changes only make hollows. (In practice,
            // site_rise is never 0.)
            frts_subdivide_vert_level(face, a, b, level, unevenness, city.site_height);
        else
            add_natural_midpoint(index, face, a, b);
    }
}

using Site_visitor = std::function<void(const FRT_site_corner (&)[3])>;

// Returns the ground in the middle of an edge. The ends of the edge have the directions a and b.
static FRT_site_corner det_site_middle(int settlement, Edge edge, const MTT_vector& a, const MTT_vector& b) {
    FRT_site_corner m;
    m.direction = mt_unit_vector(a + b);
    m.height = frts_det_natural_height(m.direction);
    // Around the streets, the ground mustn't rise above `ceiling`.
    const float ceiling = plsl_det_terrain_height(*fr_planet, det_ceiling(settlement, m.direction));
    const bool levelled = has_streets(settlement, edge);
    m.shaped = levelled || m.height > ceiling;
    if (m.shaped) m.height = levelled ? fr_planet->cities[settlement].site_height : ceiling;
    return m;
}

// Even if no corner is shaped, the next split may level the middle of an edge.
static bool is_shaped(int settlement, int path, const FRT_site_corner (&corners)[3]) {
    for (int k = 0; k < 3; ++k)
        if (corners[k].shaped || has_streets(settlement, {path, k})) return true;
    return false;
}

// Splits a settlement's face into 16 small triangles, and calls `visit` for those that are shaped. `path` is
// the FRT_face::path of the face or, when the function calls itself, of a part of it.
static void visit_site_face(int settlement, int path, const FRT_site_corner (&corners)[3],
                            const Site_visitor& visit) {
    // `path` is 1 for the whole face, 4 to 7 for its four parts, and 16 to 31 for their parts.
    const bool is_small = path >= 16;
    if (is_small) {
        if (is_shaped(settlement, path, corners)) visit(corners);
        return;
    }
    const FRT_site_corner &a = corners[0], &b = corners[1], &c = corners[2];
    const FRT_site_corner ab = det_site_middle(settlement, {path, 0}, a.direction, b.direction);
    const FRT_site_corner bc = det_site_middle(settlement, {path, 1}, b.direction, c.direction);
    const FRT_site_corner ca = det_site_middle(settlement, {path, 2}, c.direction, a.direction);
    // The child in the middle, then the children at the corners a, b and c
    visit_site_face(settlement, 4 * path, {bc, ca, ab}, visit);
    visit_site_face(settlement, 4 * path + 1, {a, ab, ca}, visit);
    visit_site_face(settlement, 4 * path + 2, {ab, b, bc}, visit);
    visit_site_face(settlement, 4 * path + 3, {ca, bc, c}, visit);
}

void frtsct_visit_ground(int settlement, const Site_visitor& visit) {
    const PLT_city& city = fr_planet->cities[settlement];
    FRT_site_corner corners[3];
    for (int k = 0; k < 3; ++k) {
        const int vertex = fr_fractal_poly_next->faces[city.site_face].vertices[k];
        corners[k] = {fr_fractal_poly_next->directions[vertex], city.site_corner_heights[k], false};
    }
    constexpr int UNSPLIT = 1;  // FRT_face::path of a face that hasn't been split
    visit_site_face(settlement, UNSPLIT, corners, visit);
}

// ---- craters and volcanoes. Their records are created again each time the ground is built.

constexpr int MAX_CRATERS = 2'000;
static FRT_crater* fr_craters;
// Volcanoes on the ground that is being built
static FRT_volcano* fr_volcanoes;
static int fr_crater_count, fr_volcano_count;
FRT_volcano* fr_volcanoes_done;
int fr_volcano_done_count;
float fr_lava_level;

void frts_init_sites() {
    fr_volcanoes = in_malloc_array<FRT_volcano>(PL_MAX_VOLCANOES, "Fractal volcanoes");
    fr_volcanoes_done = in_malloc_array<FRT_volcano>(PL_MAX_VOLCANOES, "Fractal volcanoes");
    fr_craters = in_malloc_array<FRT_crater>(MAX_CRATERS, "Fractal craters");
}

// The planet's radius, divided by the height of the largest craters and volcanoes
constexpr double CRATER_PART = 85, VOLCANO_PART = 35;

// Returns how high a crater's rim or a volcano rises above the middle of its face: 0.55 to 1 times the
// planet's radius / `part`. The size is the same each time the ground is built.
static float det_size(int face, double part) {
    return float(float(fr_planet->radius / part) * (1 - fr_fractal_db->base_face[face] % 10 / 20.0));
}

static float det_middle_radius(int face) {
    return mt_vector_length(fr_det_face_centre(*fr_fractal_poly, fr_fractal_poly->faces[face]));
}

// Returns the height value of a point that lies `size` above the middle of a face. Height values grow with
// the square root of the height above the sea, as in plsl_det_terrain_height.
static float det_top(int face, float size) {
    const double rise =
        (double(det_middle_radius(face)) + size - fr_planet->radius) / fr_planet->terrain_height;
    return float(sqrt(std::max(rise, 0.0)) * 0.5 + 0.5);
}

// `top` is the height value of the rim or summit. The shape rises from the mean height of the face's corners.
static FRT_crater det_shape(int face, float top) {
    double sum = 0;
    for (const int32_t vertex : fr_fractal_poly->faces[face].vertices) sum += fr_fractal_db->height[vertex];
    const float rise = float(top - sum / 3);
    return {rise, float(0.15 * rise)};
}

static FRT_crater frtscr_create_crater(int face) {
    return det_shape(face, det_top(face, det_size(face, CRATER_PART)));
}

// The lava stands at about two thirds of the volcano's height, and the volcano erupts in the middle of the
// lava.
static FRT_volcano frts_create_volcano(int face) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const float size = det_size(face, VOLCANO_PART), top = det_top(face, size);
    const float lava_level = float(0.68 * size + det_middle_radius(face));
    MTT_vector vent = {};
    for (const int32_t vertex : mesh.faces[face].vertices)
        vent = mt_add_vector(vent, mesh.directions[vertex], lava_level / 3.0);
    return {det_shape(face, top), top, lava_level, vent};
}

void frts_create_sites() {
    FRT_fractal_db& db = *fr_fractal_db;
    fr_crater_count = fr_volcano_count = 0;
    for (int i = 0; i < fr_fractal_poly->face_count; ++i) {
        uint8_t& type = fr_fractal_poly->faces[i].type;
        if (type == PL_VOLCANO && fr_volcano_count < PL_MAX_VOLCANOES) {
            db.volcano[i] = fr_volcano_count;
            fr_volcanoes[fr_volcano_count++] = frts_create_volcano(i);
        } else if (type == PL_CRATER && fr_crater_count < MAX_CRATERS) {
            db.crater[i] = fr_crater_count;
            fr_craters[fr_crater_count++] = frtscr_create_crater(i);
        } else if (type == PL_VOLCANO || type == PL_CRATER) {  // there is no room for its record
            type = PL_ROCK;
        }
    }
}

void frtscr_subdivide_crater_vertices(int face) {
    constexpr float NO_CEILING = 2;  // far above all height values, which go from about 0 to 1
    shape_face(fr_fractal_poly->faces[face], CRATER, fr_craters[fr_fractal_db->crater[face]], NO_CEILING);
}

// After two splits, the face in the middle becomes the crater that holds the lava.
void frts_subdivide_volcano_vertices(int number) {
    constexpr int SUMMIT = 16;  // FRT_face::path of the face in the middle after two splits
    FRT_face& face = fr_fractal_poly->faces[number];
    const FRT_volcano& volcano = fr_volcanoes[fr_fractal_db->volcano[number]];
    fr_lava_level = volcano.lava_level;
    if (face.path == SUMMIT) face.type = FR_VOLCANO_CRATER;
    shape_face(face, VOLCANO, volcano.shape, volcano.top);
}

// ---- eruptions

void frts_publish_volcanoes() {
    std::copy_n(fr_volcanoes, fr_volcano_count, fr_volcanoes_done);
    fr_volcano_done_count = fr_volcano_count;
}

static void frts_erupt_volcano(const FRT_volcano& volcano) {
    constexpr float SIZE = 1'000, SPEED = 80;
    const MTT_vector vent = fr_det_world_point(*fr_fractal_poly, volcano.vent);
    const MTT_vector up = fr_det_world_direction(*fr_fractal_poly, mt_unit_vector(volcano.vent));
    for (int count = mt_random() % 3 + 2; count > 0; --count)
        pt_create_volcano_particle(vent, SIZE, up, SPEED);
}

void frts_erupt_volcanoes() {
    if (!fr_surface_active) return;
    for (int i = 0; i < fr_volcano_done_count; ++i) frts_erupt_volcano(fr_volcanoes_done[i]);
}
