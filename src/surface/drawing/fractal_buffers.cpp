#include "surface/drawing/fractal_buffers.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <span>
#include <utility>

#include "base/utility.h"
#include "surface/drawing/shore.h"
#include "surface/fractal_grass.h"
#include "surface/fractal_local.h"
#include "surface/ring/asteroid_models.h"

FRT_vb_group fr_vb_groups[FR_GROUPS], fr_vb_groups_drawn[FR_GROUPS];
FRT_buffers fr_land_buffers[FR_GROUPS], fr_water_buffers[FR_GROUPS];
int fr_drawn_buffer_count;

// The ground gets finer when each of its faces is split into four. So that the picture doesn't jump, the
// finer ground first looks as the ground did before the split, and then changes slowly. For this, each vertex
// also has `coarse` values: how the coarser ground looked at this point.
namespace {
struct Land_vertex {
    MTT_vector position;
    // Multiplied by this factor, `position` lies on the ground as it was before the split.
    float coarse_scale;
    MTT_vector normal;
    uint32_t colour;
    uint32_t coarse_normal;  // x, y, z (-1 to 1) as red, green, blue (0 to 255)
    float picture[2];        // coordinates in the planet's texture
    float grain[2];          // coordinates in the texture of the ground's fine structure
};
static_assert(sizeof(Land_vertex) == 52);

struct Water_vertex {
    MTT_vector position;
    float variation;  // 0 or 1: the water rises and falls most, 0.5: it lies still; 2 for lava
    uint32_t colour;
    // 0xAARRGGBB. The highest byte isn't an opacity, but says how wet this point is: 0 on dry land, nearly
    // 255 in deep water. The shader finds the shore from it (shore.h).
    uint32_t coarse_colour;
    float ripples[2];    // coordinates in the texture of ripples
    float depth;         // depth of the water; below 0 where the ground is higher
    float coarse_depth;  // depth of the water before the ground's faces were last split
};
static_assert(sizeof(Water_vertex) == 40);
}  // namespace

// ---- all kinds of buffers

D3DT_buffer* fr_reserve_buffer(D3DT_buffer* buffer, const char* failure) {
    if (d3d_lock_buffer(buffer)) return buffer;
    UT_ERROR("%s %x", failure, ENOMEM);
    d3d_release_buffer(buffer);
    return nullptr;
}

void* fr_lock_vb(D3DT_buffer* buffer) {
    void* vertices = buffer ? d3d_lock_buffer(buffer) : nullptr;
    if (!vertices) UT_ERROR("Failed to Lock VB : %x", ENOMEM);
    return vertices;
}

uint16_t* fr_lock_ib(D3DT_buffer* buffer) {
    void* indices = buffer ? d3d_lock_buffer(buffer) : nullptr;
    if (!indices) UT_ERROR("Failed to Lock IB : %x", ENOMEM);
    return static_cast<uint16_t*>(indices);
}

void fr_unlock_vb(D3DT_buffer* buffer, size_t bytes) {
    if (const int result = d3d_unlock_buffer(buffer, uint32_t(bytes)))
        UT_ERROR("Failed to Unlock VB : %x", result);
}

void fr_unlock_ib(D3DT_buffer* buffer, int indices) {
    if (const int result = d3d_unlock_buffer(buffer, uint32_t(indices) * sizeof(uint16_t)))
        UT_ERROR("Failed to Unlock IB : %x", result);
}

// ---- creating and releasing

// `all` has the buffers of all groups, either for the land or for the water. Returns false if a buffer can't
// be created.
static bool create_vertices(FRT_buffers* all, uint32_t vertex_size, uint32_t format, const char* failure) {
    return std::all_of(all, all + FR_GROUPS, [=](FRT_buffers& group) {
        if (!group.vertices)
            group.vertices =
                fr_reserve_buffer(d3d_create_vertex_buffer(FR_GROUP_CORNERS * vertex_size, format), failure);
        return group.vertices != nullptr;
    });
}

int fr_create_vb() {
    return !create_vertices(fr_land_buffers, sizeof(Land_vertex), D3D_LAND_FORMAT,
                            "Failed to Create D3D Vertex Buffer") ||
           !create_vertices(fr_water_buffers, sizeof(Water_vertex), D3D_SEA_FORMAT,
                            "Failed to Create D3D Water Vertex Buffer");
}

int fr_create_ib() {
    for (FRT_buffers* all : {fr_land_buffers, fr_water_buffers})
        for (FRT_buffers& group : std::span(all, FR_GROUPS)) {
            if (group.indices) continue;
            group.indices = fr_reserve_buffer(d3d_create_index_buffer(FR_GROUP_CORNERS * sizeof(uint16_t)),
                                              "Failed to Create D3D Terrestrial Index Buffer");
            if (!group.indices) return 1;
        }
    return 0;
}

static void release(D3DT_buffer* FRT_buffers::*kind) {
    for (int i = 0; i < FR_GROUPS; ++i) {
        d3d_release_buffer(fr_land_buffers[i].*kind);
        d3d_release_buffer(fr_water_buffers[i].*kind);
        fr_vb_groups_drawn[i] = {};  // so that no ground is drawn from the released buffers
    }
}

void fr_release_vb() {
    release(&FRT_buffers::vertices);
    frgr_release_grass();
    frrg_release_models();
}

void fr_release_ib() {
    release(&FRT_buffers::indices);
}

// ---- filling

namespace {
// Fills the buffers of all groups of faces, for the land or for the water. Neighbouring faces of a group
// share a vertex if its values are the same for both.
template <typename Vertex>
struct Lists {
    struct {
        Vertex* vertices;
        uint16_t* indices;
        int vertex_count;
    } groups[FR_GROUPS];
    // For each vertex of the mesh, its index in the buffer to which it was last written
    uint16_t last_written[FR_MAX_VERTICES];

    bool lock(const FRT_buffers* buffers) {  // returns false if a buffer is missing
        for (int i = 0; i < FR_GROUPS; ++i) {
            groups[i] = {static_cast<Vertex*>(fr_lock_vb(buffers[i].vertices)),
                         fr_lock_ib(buffers[i].indices), 0};
            if (!groups[i].vertices || !groups[i].indices) return false;
        }
        return true;
    }

    // Returns the vertex's index in the group's buffer. A vertex that the buffer has already isn't added
    // again.
    uint16_t add(int group, int mesh_vertex, const Vertex& vertex) {
        auto& list = groups[group];
        uint16_t& index = last_written[mesh_vertex];
        // `index` may be left from another group's buffer or from older ground. So compare the vertices.
        const bool has_vertex =
            index < list.vertex_count && !memcmp(&list.vertices[index], &vertex, sizeof vertex);
        if (!has_vertex) {
            index = uint16_t(list.vertex_count++);
            list.vertices[index] = vertex;
        }
        return index;
    }

    void unlock(const FRT_buffers* buffers, int group, int corners) {
        fr_unlock_vb(buffers[group].vertices, size_t(groups[group].vertex_count) * sizeof(Vertex));
        fr_unlock_ib(buffers[group].indices, corners);
    }
};
}  // namespace
static Lists<Land_vertex> land;
static Lists<Water_vertex> water;
// The triangles of the water at shores, which has a shader of its own. They wait here, because in the index
// buffer they follow the open water.
static uint16_t shore_indices[FR_GROUPS][FR_GROUP_CORNERS];
static float water_depths[FR_MAX_VERTICES];  // below 0 where the ground is higher than the water

static bool has_room(const FRT_vb_group& group) {
    return group.land_corners + 3 <= FR_GROUP_CORNERS;
}

// A face whose own group is full goes to a group that is always drawn anyway. So all other groups can still
// be left out when they are out of view.
static FRT_vb_group& choose_other_group() {
    for (FRT_vb_group& group : fr_vb_groups)
        if (group.always_drawn && has_room(group)) return group;
    // If there is none, take the group that will probably stay the smallest. If it is full already, take the
    // one that has the fewest faces now.
    FRT_vb_group& smallest = *std::ranges::min_element(fr_vb_groups, {}, &FRT_vb_group::face_count);
    if (has_room(smallest)) return smallest;
    return *std::ranges::min_element(fr_vb_groups, {}, &FRT_vb_group::land_corners);
}

static uint16_t frsd_det_vb_group(const FRT_face& face) {
    if (has_room(fr_vb_groups[face.group])) return face.group;
    FRT_vb_group& other = choose_other_group();
    other.always_drawn = true;
    return uint16_t(&other - fr_vb_groups);
}

// ---- the coarser ground: how the ground looked before its faces were last split

namespace {
struct Coarse_vertex {
    // Multiplied by this factor, the vertex's position lies on the coarser ground. 0: not computed yet.
    float scale;
    uint32_t normal, water_colour;
    float water_depth;
    float wetness;  // shore.h
};
}  // namespace
static Coarse_vertex coarse_vertices[FR_MAX_VERTICES];  // one for each vertex of the ground

// x, y and z from -1 to 1 become red, green and blue from 0 to 255.
static uint32_t pack_normal(const MTT_vector& normal) {
    const MTT_vector unit = mt_unit_vector(normal);
    const auto byte = [](float part) { return uint32_t(127.5f * (part + 1) + 0.5f); };
    return byte(unit.x) << 16 | byte(unit.y) << 8 | byte(unit.z);
}

// Computes all four channels at once. 0x7f7f'7f7f removes the bits that the shift moves from one channel into
// the next.
static uint32_t det_mean_colour(uint32_t a, uint32_t b) {
    return (a & b) + ((a ^ b) >> 1 & 0x7f7f'7f7f);
}

// Returns about the vertex's distance from the planet's centre: its position is this many times as long as
// its direction, whose length is 1 or a little less.
static double det_radius(int vertex) {
    const MTT_vector &at = fr_fractal_poly->positions[vertex], &up = fr_fractal_poly->directions[vertex];
    return sqrt(mt_dot_product(at, at) / mt_dot_product(up, up));
}

// Returns how the ground looked in the middle of the edge from a to b, before `vertex` was added there.
static Coarse_vertex det_coarse_midpoint(int vertex, int a, int b) {
    const Coarse_vertex &from = coarse_vertices[a], &to = coarse_vertices[b];
    const double at_a = det_radius(a), at_b = det_radius(b);
    // Moves the new vertex up or down onto the old, straight edge. There, det_radius would be the harmonic
    // mean of at_a and at_b, because the vertex's direction is the mean of the directions of a and b.
    const double scale = 2 * at_a * at_b / ((at_a + at_b) * det_radius(vertex));
    return {float(scale), det_mean_colour(from.normal, to.normal),
            det_mean_colour(from.water_colour, to.water_colour), (from.water_depth + to.water_depth) / 2,
            (from.wetness + to.wetness) / 2};
}

// Returns the new face at corner k of a face that has been split. Corner k is the same for both.
static const FRT_face& find_corner_child(int coarse_face, int k) {
    return fr_fractal_poly->faces[fr_det_child_face(coarse_face, fr_faces_before_split, k + 1)];
}

static int find_coarse_corner(int coarse_face, int k) {
    return find_corner_child(coarse_face, k).vertices[k];
}

// Adds up at each vertex the normals of the faces that met there before the ground was last split.
static void add_coarse_normals(MTT_vector* normals) {
    const MTT_vector* positions = fr_fractal_poly->positions;
    for (int i = 0; i < fr_faces_before_split; ++i) {
        const int a = find_coarse_corner(i, 0), b = find_coarse_corner(i, 1), c = find_coarse_corner(i, 2);
        MTT_vector normal;
        mt_det_triangle_normal(positions[a], positions[b], positions[c], normal);
        for (const int v : {a, b, c}) normals[v] = normals[v] + normal;
    }
}

static void det_kept_vertices(const MTT_vector* normals) {
    for (int i = 0; i < fr_faces_before_split; ++i)
        for (int k = 0; k < 3; ++k) {
            const int v = find_coarse_corner(i, k);
            if (coarse_vertices[v].scale != 0) continue;  // already set for a neighbouring face
            // A split doesn't move the old vertices, so their scale is 1.
            coarse_vertices[v] = {1, pack_normal(normals[v]), find_corner_child(i, k).water_colour[k],
                                  water_depths[v], fr_det_wetness(water_depths[v])};
        }
}

static void det_new_vertices() {
    for (int i = 0; i < fr_faces_before_split; ++i)
        for (int k = 0; k < 3; ++k) {
            // Face i is now the middle one of four. Its corner 0 lies between the corners 1 and 2 that the
            // face had before the split, and so on.
            const int v = fr_fractal_poly->faces[i].vertices[k];
            if (coarse_vertices[v].scale != 0) continue;  // already set for a neighbouring face
            coarse_vertices[v] = det_coarse_midpoint(v, find_coarse_corner(i, (k + 1) % 3),
                                                     find_coarse_corner(i, (k + 2) % 3));
        }
}

static void det_coarse_vertices() {
    static MTT_vector normals[FR_MAX_VERTICES];
    std::fill_n(normals, fr_fractal_poly->vertex_count, MTT_vector{});
    std::fill_n(coarse_vertices, fr_fractal_poly->vertex_count, Coarse_vertex{});
    add_coarse_normals(normals);
    det_kept_vertices(normals);
    det_new_vertices();
}

// ---- faces

static void find_texture_coords(const FRT_face& face, float coords[3][2]) {
    for (int k = 0; k < 3; ++k) std::copy_n(fr_fractal_db->texture_coords[face.vertices[k]], 2, coords[k]);
    const bool shows_whole_planet = !fr_cycle_has_close_up();
    // Only the texture of the whole planet has edges that meet.
    if (shows_whole_planet) fr_unwrap_texture_coords(coords);
}

static void add_land(const FRT_face& face) {
    float picture[3][2];
    find_texture_coords(face, picture);
    for (int k = 0; k < 3; ++k) {
        const int v = face.vertices[k];
        const uint16_t index = land.add(
            face.group, v,
            {.position = fr_fractal_poly->positions[v],
             .coarse_scale = coarse_vertices[v].scale,
             .normal = fr_fractal_db->vertex_normals[v],
             .colour = face.colour[k],
             .coarse_normal = coarse_vertices[v].normal,
             .picture = {picture[k][0], picture[k][1]},
             .grain = {face.tex[k][0] / 511.0f, face.tex[k][1] / 511.0f}});  // texels 0 to 511 become 0 to 1
        land.groups[face.group].indices[fr_vb_groups[face.group].land_corners++] = index;
    }
}

// Returns whether the water over a face may end there or have foam. Such faces are drawn with the shader
// shore_ps, all other water with the faster shader ripple_ps.
static bool is_at_shore(const FRT_face& face) {
    constexpr float DEEP = 0.7f;  // wetness of water too deep for foam
    return std::ranges::any_of(face.vertices, [](int v) {
        return fr_det_wetness(water_depths[v]) < DEEP || coarse_vertices[v].wetness < DEEP;
    });
}

// A face that had water before the ground became finer isn't dry: this water disappears slowly.
static bool is_dry(const FRT_face& face) {
    return std::ranges::all_of(
        face.vertices, [](int v) { return water_depths[v] <= 0 && coarse_vertices[v].water_depth <= 0; });
}

// Returns where to write the three indices of the water over a face.
static uint16_t* add_water_indices(const FRT_face& face) {
    FRT_vb_group& group = fr_vb_groups[face.group];
    if (is_at_shore(face))
        return shore_indices[face.group] + std::exchange(group.shore_corners, group.shore_corners + 3);
    return water.groups[face.group].indices + std::exchange(group.water_corners, group.water_corners + 3);
}

static void add_water(const FRT_face& face) {
    if (is_dry(face)) return;
    constexpr float LAVA = 2;  // for Water_vertex::variation
    const bool is_lava = face.type == FR_VOLCANO_CRATER;
    const auto& square = frts_det_square_corners(face.orientation);  // texture coordinates, each 0 or 1
    uint16_t* indices = add_water_indices(face);
    for (int k = 0; k < 3; ++k) {
        const int v = face.vertices[k];
        const uint32_t wetness = uint32_t(coarse_vertices[v].wetness * 255 + 0.5f);
        indices[k] =
            water.add(face.group, v,
                      {.position = fr_fractal_poly->water_positions[v],
                       .variation = is_lava ? LAVA : face.variation[k],
                       .colour = face.water_colour[k],
                       .coarse_colour = (coarse_vertices[v].water_colour & 0xff'ffff) | wetness << 24,
                       // 0.99 keeps the coordinates off the edge of the square texture
                       .ripples = {0.99f * square[k][0], 0.99f * square[k][1]},
                       .depth = water_depths[v],
                       .coarse_depth = coarse_vertices[v].water_depth});
    }
}

// If the face has been split, adds the finer faces instead. `count` is the number of faces at the detail
// level of face `number`.
static void add_finest_faces(int number, int count) {
    if (count < fr_fractal_poly->face_count) {
        // The four finer faces follow each other in the buffers, so that they can share vertices.
        for (int k = 0; k < 4; ++k) add_finest_faces(fr_det_child_face(number, count, k), 4 * count);
        return;
    }
    FRT_face& face = fr_fractal_poly->faces[number];
    face.group = frsd_det_vb_group(face);
    add_land(face);
    if (fr_planet_water) add_water(face);
}

static void compute_water_depths() {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    for (int i = 0; i < mesh.vertex_count; ++i)
        water_depths[i] = mt_vector_length(mesh.water_positions[i]) - mt_vector_length(mesh.positions[i]);
}

static void send_group(int number) {
    const FRT_vb_group& group = fr_vb_groups[number];
    std::copy_n(shore_indices[number], group.shore_corners,
                water.groups[number].indices + group.water_corners);
    land.unlock(fr_land_buffers, number, group.land_corners);
    water.unlock(fr_water_buffers, number, group.water_corners + group.shore_corners);
}

void frsd_create_d3d_vertex_lists() {
    fr_create_vb();
    fr_create_ib();
    if (!land.lock(fr_land_buffers) || !water.lock(fr_water_buffers)) return;
    for (FRT_vb_group& group : fr_vb_groups)
        group.land_corners = group.water_corners = group.shore_corners = 0;
    if (fr_planet_water) compute_water_depths();
    det_coarse_vertices();
    // The ground began with fr_copied_face_count coarse faces.
    for (int i = 0; i < fr_copied_face_count; ++i) add_finest_faces(i, fr_copied_face_count);
    for (int i = 0; i < FR_GROUPS; ++i) send_group(i);
    std::copy_n(fr_vb_groups, FR_GROUPS, fr_vb_groups_drawn);  // drawn while the next ground is being built
}

void fr_restore_buffers() {
    if (fr_create_vb() || fr_create_ib() || !fr_surface_active) return;
    frsd_create_d3d_vertex_lists();
    frgr_restore_grass();
}
