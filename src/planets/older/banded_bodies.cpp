#include "planets/older/banded_bodies.h"

#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "planets/atmosphere.h"
#include "planets/nebula.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "render/poly_object.h"

// ---- bands

constexpr int MOST_BANDS = 5;
// Latitudes of the bands, in thousandths of a degree (330,000 is the same as -30,000). The first row is for a
// body with one band, the second for a body with two, and so on.
constexpr int32_t LATITUDES[MOST_BANDS][MOST_BANDS] = {
    {0},
    {30'000, 330'000},
    {0, 45'000, 315'000},
    {20'000, 340'000, 50'000, 310'000},
    {0, 30'000, 330'000, 60'000, 300'000},
};

// For each vertex: the row of its colour in the texture, or one of the marks PL_NO_BAND and PL_BAND_SEED
using Marks = std::vector<uint8_t>;

// Colours a patch of at most `spread` vertices around this vertex.
static void grow_patch(const SDT_work_poly& mesh, Marks& marks, uint32_t vertex, int spread,
                       int colour_count) {
    constexpr bool HIGH_START = true;  // the first vertex gets one of the highest colour numbers
    marks[vertex] = PL_BAND_SEED;
    int coloured = 0, calls = 0;  // counters of sdpg_grow_random_band, which must start at 0
    sdpg_grow_random_band(coloured, mt_random() % spread, vertex, HIGH_START, colour_count, calls,
                          marks.data(), mesh);
}

// Colours an irregular band along a circle of latitude. Of the vertices near each step along the circle, one
// in `rarity` begins a patch of at most `spread` vertices. Each vertex gets the number of a random colour,
// below colour_count.
static void grow_band(const SDT_work_poly& mesh, Marks& marks, int32_t latitude, int spread, int colour_count,
                      int rarity) {
    constexpr float RADIUS = 10;  // distances are measured on a sphere with this radius
    constexpr float NEAR = 1;     // patches begin at most this far from the circle of latitude
    // Positions of the mesh's vertices on the sphere with the radius RADIUS
    std::vector<MTT_vector> points(marks.size());
    for (size_t i = 0; i < points.size(); ++i)
        points[i] = mt_scale_vector(mt_unit_vector(mesh.vertices[i]), RADIUS);
    constexpr int32_t STEP = 3'000;  // 3 degrees
    for (int32_t longitude = 0; longitude < MT_TURN; longitude += STEP) {
        MTT_vector on_circle = {0, 0, RADIUS};
        mt_rotate_point(on_circle, latitude, longitude, 0);
        for (uint32_t i = 0; i < points.size(); ++i) {
            if (mt_det_distance(on_circle, points[i]) >= NEAR) continue;
            const bool chosen = rarity <= 1 || mt_random() % rarity == 0;
            if (chosen) grow_patch(mesh, marks, i, spread, colour_count);
        }
    }
}

constexpr int BODY_LEVELS = 47;  // number of colours of a gas giant or sun, one in each row of the texture

// The greater `spread` is, the wider the band becomes.
static void pl_create_gas_planet_band(const SDT_work_poly& mesh, Marks& marks, int32_t latitude, int spread) {
    // Every vertex near the circle of latitude begins a patch, so the band has no gaps.
    constexpr int RARITY = 1;
    grow_band(mesh, marks, latitude, spread, BODY_LEVELS, RARITY);
}

static void plat_create_atmos_band(const SDT_work_poly& mesh, Marks& marks, int32_t latitude, int spread) {
    constexpr int SHADES = 255, RARITY = 3;  // the clouds have gaps
    grow_band(mesh, marks, latitude, spread, SHADES, RARITY);
}

static Marks grow_bands(const SDT_work_poly& mesh, int count, decltype(plat_create_atmos_band) grow) {
    Marks marks(size_t(mesh.vertex_count), PL_NO_BAND);
    // If there are many bands, keep them narrow, so that they don't merge.
    const int spread = std::max(MOST_BANDS + 1 - count, 2);
    for (int i = 0; i < count; ++i) grow(mesh, marks, LATITUDES[count - 1][i], spread);
    return marks;
}

// ---- gas giants and suns

// `cell` is the upper left texel of the body's cell, and `width` the width of this cell.
static void colour_by_bands(SDT_work_poly& mesh, int count, int sheet, SDT_texel cell, int width) {
    constexpr int BETWEEN_BANDS = 0;  // row with the colour between the bands
    const Marks rows = grow_bands(mesh, count, pl_create_gas_planet_band);
    pl_set_texture(mesh, sheet);
    for (SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face) {
        const uint32_t* c = face->corners;
        const bool banded = std::none_of(c, c + 3, [&rows](uint32_t i) { return rows[i] == PL_NO_BAND; });
        for (int k = 0; k < 3; ++k) {
            const int row = banded ? rows[c[k]] : BETWEEN_BANDS;
            face->texels[k] = {uint16_t(cell.u + k * width / 3), uint16_t(cell.v + row)};
        }
    }
}

static void plgs_create_planet_ring(PLT_planet& body, SDT_work_poly& mesh, SDT_texel cell) {
    UT_TRACE("Generating Gas Giant Ring");
    body.ring_vertex = mesh.vertex_count;
    body.ring_face = mesh.face_count;
    body.ring_inner = 2 * mesh.radius;
    body.ring_outer = 3 * mesh.radius;
    constexpr int BANDS = 1;  // quads from the inner to the outer edge
    plrg_add_ring_faces(body, BANDS, mesh);
    // plrg_add_ring_faces has set texels for a texture whose colours lie side by side. This ring uses the
    // texture of gas giants, where they lie one below the other: the inner edge gets the first row, the outer
    // edge the last.
    for (SDT_face* face = mesh.faces + body.ring_face; face < mesh.faces + mesh.face_count; ++face) {
        face->two_sided = 1;
        face->texture_a = face->texture_b = PLGS_GIANT_SHEET;
        for (SDT_texel& t : face->texels) {
            const bool inner_edge = t.u == 0;
            t = {cell.u, uint16_t(cell.v + (inner_edge ? 0 : BODY_LEVELS - 1))};
        }
    }
}

int plgs_create_gas_planet_bands(PLT_planet& body, SDT_work_poly& mesh, int32_t seed) {
    // The size of a cell. Each type of gas giant has three cells, side by side.
    constexpr int WIDTH = 50, HEIGHT = 100;
    UT_PERF("pl_create_gas_planet");
    mt_seed_random(seed);
    const SDT_texel cell = {uint16_t(mt_random() % 3 * WIDTH), uint16_t(body.type * HEIGHT)};
    const int count = 1 + mt_random() % MOST_BANDS;
    colour_by_bands(mesh, count, PLGS_GIANT_SHEET, cell, WIDTH);
    if (body.ring) plgs_create_planet_ring(body, mesh, cell);
    return count;
}

int plgs_create_sun_bands(const PLT_planet& body, SDT_work_poly& mesh, int32_t seed) {
    constexpr int WIDTH = 25;  // of a cell; the first cell begins in column 1 of the texture
    mt_seed_random(seed);
    const int count = 3 + mt_random() % 3;
    colour_by_bands(mesh, count, PLGS_SUN_SHEET, {uint16_t((body.type - PL_FIRST_SUN) * WIDTH + 1), 0},
                    WIDTH);
    return count;
}

// ---- air

static void plat_remove_clear_faces(SDT_work_poly& mesh, const Marks& marks) {
    nb_remove_empty_faces(mesh, marks.data());
    nb_compact_vertices(mesh);
}

// `slot` is the row of the shell's old model in the Poly Table. It becomes the row of the new model, or
// INT_NO_MODEL if there is no room. (sd_prepare_d3d_structure would make a model whose faces share vertices.)
static void convert_shell(const SDT_work_poly& mesh, uint16_t& slot) {
    // Ask for room for at least this many vertices. The finished model has as many vertices as `mesh` has
    // indices, because its faces don't share vertices.
    constexpr int32_t USUAL_ROOM = 3'500;
    sp_release_model(slot);  // also sets `slot` to INT_NO_MODEL
    const uint16_t row = sp_find_free_poly_def_table();
    INT_d3d_poly_def* model;
    uint8_t size_class;  // which of the pools for small and large models the model belongs to
    if (row == INT_NO_MODEL ||
        sp_find_free_poly_def(uint32_t(std::max(USUAL_ROOM, sd_count_indices(mesh))), model, size_class) ||
        in_convert_d3d_poly_def(mesh, *model))
        return;
    in_poly_table[row] = {size_class, model};
    slot = row;
}

static void colour_clouds(SDT_work_poly& mesh, const Marks& shades) {
    pl_set_texture(mesh, PLAT_FIRST_SLOT);
    // Each row of the texture is a shade of the clouds. The three corners get texels in different columns. In
    // the same column, they would show only a thin line of the texture.
    constexpr int COLUMNS_APART = 25;
    for (SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face)
        for (int k = 0; k < 3; ++k) face->texels[k] = {uint16_t(COLUMNS_APART * k), shades[face->corners[k]]};
}

static void distort_clouds(SDT_work_poly& mesh) {
    constexpr int32_t MOST_TURN = 3'000;
    for (int i = 0; i < mesh.vertex_count; ++i) {
        const int32_t x = mt_random() % MOST_TURN, y = mt_random() % MOST_TURN, z = mt_random() % MOST_TURN;
        mt_rotate_point(mesh.vertices[i], x, y, z);
    }
}

int plat_create_planet_atmos_bands(PLT_planet& body, int32_t seed) {
    constexpr int COLOUR_SETS = 3;  // only the first three sets of air colours: blue, green, crimson
    UT_PERF("pl_create_planet_atmos");
    RNT_poly_object* shell = plat_start_shell(body);
    if (!shell) return 1;
    mt_seed_random(seed);
    plat_set_colours(body.atmos, mt_random() % COLOUR_SETS);
    body.atmos.visibility = 1;
    body.atmos_type = PLAT_FIRST_SLOT;

    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, body.radius * PLAT_HEIGHT, "ATMOSPHERE");
    const Marks shades = grow_bands(mesh, 1 + mt_random() % MOST_BANDS, plat_create_atmos_band);
    colour_clouds(mesh, shades);
    plat_remove_clear_faces(mesh, shades);
    distort_clouds(mesh);
    convert_shell(mesh, shell->model);
    return plat_finish_shell(body);
}

// ---- the nebula made of arcs

// The texture is bright only in its middle, so an arc fades out at its ends and sides.
static SDT_texel nb_ring_tex_coord(int column, int last_column, int row) {
    constexpr uint16_t GRID[3] = {0, 128, 254};
    return {GRID[column == 0 ? 0 : column == last_column ? 2 : 1], GRID[row]};
}

// `along` and `across` are the angles from the middle of the arc to the vertex.
static void add_arc_vertex(SDT_work_poly& mesh, NBT_blob middle, int32_t along, int32_t across) {
    MTT_vector v = {PL_SPHERE_RADIUS, 0, 0};
    mt_rotate_point(v, 0, mt_wrap_angle(along), mt_wrap_angle(across));
    mt_rotate_point(v, 0, middle.y_angle, middle.z_angle);  // turns the arc from the x axis to `middle`
    mesh.vertices[mesh.vertex_count] = v;
    // Normals point inwards, because the player is inside the nebula.
    mesh.normals[mesh.vertex_count++] = mt_scale_vector(v, -1 / PL_SPHERE_RADIUS);
}

// Adds a glowing arc: a curved strip with three rows of vertices. `length` and `width` are angles, in
// thousandths of a degree.
static void nb_add_ring_band(SDT_work_poly& mesh, NBT_blob middle, int32_t length, int32_t width) {
    constexpr int32_t STEP = 4'000;  // angle from one column of vertices to the next
    const int first = mesh.vertex_count, steps = length / STEP;
    for (int column = 0; column <= steps; ++column)
        for (int row = 0; row < 3; ++row)
            add_arc_vertex(mesh, middle, column * STEP - length / 2, (row - 1) * width / 2);
    constexpr int QUAD[4][2] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};  // column and row of each corner of a quad
    for (int column = 0; column < steps; ++column)
        for (int row = 0; row < 2; ++row) {
            SDT_face& face = mesh.faces[mesh.face_count++] = {};
            face.vertex_count = 4;
            face.texture_a = face.texture_b = BM_STAR_GLOW_SLOT;
            for (int k = 0; k < 4; ++k) {
                face.corners[k] = uint32_t(first + 3 * (column + QUAD[k][0]) + row + QUAD[k][1]);
                face.texels[k] = nb_ring_tex_coord(column + QUAD[k][0], steps, row + QUAD[k][1]);
            }
            sd_det_face_normal(mesh.vertices, face);
        }
}

int nb_generate_bnebula_rings() {
    // Angles in thousandths of a degree. The arcs along the equator must cover ENOUGH of it.
    constexpr int32_t UNIT = 8'000, ENOUGH = 356'000, ARC_WIDTH = 16'000, BLOB_SIZE = 12'000;
    SDT_work_poly& mesh = *pl_temp_planet_mesh;
    sd_empty_work_poly(mesh, "NEBULA");
    for (int32_t covered = 0, length; covered < ENOUGH; covered += length) {
        // A multiple of UNIT consists of whole steps of nb_add_ring_band, so there is no gap before the next
        // arc.
        length = MT_TURN / (mt_random() % 12 + 1) / UNIT * UNIT;
        nb_add_ring_band(mesh, {mt_wrap_angle(covered + length / 2), 0}, length, ARC_WIDTH);
    }
    nb_jitter_vertices(mesh, 220);
    nb_scale_vertices(mesh, 400'000);  // enlarges the sphere to its size in the world

    // Add a small arc at each round patch of the dim nebula, in front of the large arcs.
    const int first_at_patches = mesh.vertex_count;
    for (int i = 0; i < nb_blob_count; ++i) nb_add_ring_band(mesh, nb_blobs[i], BLOB_SIZE, BLOB_SIZE);
    nb_jitter_vertices(mesh, 260, first_at_patches);
    nb_scale_vertices(mesh, 360'000, first_at_patches);
    sd_prepare_d3d_structure(nb_bnebula_poly_def, mesh);
    return nb_bnebula_poly_def == INT_NO_MODEL;
}
