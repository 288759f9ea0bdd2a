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

// What a vertex was before the last split is there too: see grow_new_detail in fractal_machine.cpp.
namespace {
struct Land_vertex {
    MTT_vector position;
    float unsplit_radius;  // as a share of the present one
    MTT_vector normal;
    uint32_t colour, unsplit_normal;  // -1 to 1 as a colour's 0 to 255
    float picture[2], grain[2];
};
static_assert(sizeof(Land_vertex) == 52);

struct Water_vertex {
    MTT_vector position;
    float phase;                      // 0 to 1; 2 for lava
    uint32_t colour, unsplit_colour;  // the latter's alpha is the reach: see shore.h
    float ripples[2];
    float depth, unsplit_depth;  // negative under the shore
};
static_assert(sizeof(Water_vertex) == 40);
}  // namespace

// ---- any buffer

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

// ---- making and releasing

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
        fr_vb_groups_drawn[i] = {};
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
// The locked buffers of all groups. Faces share a vertex where they want the same of it, which saves the
// device more than half of them.
template <typename Vertex>
struct Lists {
    struct {
        Vertex* vertices;
        uint16_t* indices;
        int vertex_count;
    } groups[FR_GROUPS];
    uint16_t last_written[FR_MAX_VERTICES];  // by vertex of the mesh: where, in whichever group

    bool lock(const FRT_buffers* buffers) {
        for (int i = 0; i < FR_GROUPS; ++i) {
            groups[i] = {static_cast<Vertex*>(fr_lock_vb(buffers[i].vertices)),
                         fr_lock_ib(buffers[i].indices), 0};
            if (!groups[i].vertices || !groups[i].indices) return false;
        }
        return true;
    }

    uint16_t add(int group, int mesh_vertex, const Vertex& vertex) {  // returns its index
        auto& list = groups[group];
        uint16_t& index = last_written[mesh_vertex];
        if (index >= list.vertex_count || memcmp(&list.vertices[index], &vertex, sizeof vertex)) {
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
static uint16_t shore_indices[FR_GROUPS][FR_GROUP_CORNERS];
static float water_depths[FR_MAX_VERTICES];

// Its own, unless that is full.
static uint16_t frsd_det_vb_group(const FRT_face& face) {
    const auto has_room = [](const FRT_vb_group& group) {
        return group.land_corners + 3 <= FR_GROUP_CORNERS;
    };
    if (has_room(fr_vb_groups[face.group])) return face.group;
    FRT_vb_group *const first = fr_vb_groups, *const end = first + FR_GROUPS;
    const auto least = [&](int FRT_vb_group::*count) {
        return std::min_element(first, end,
                                [count](const auto& a, const auto& b) { return a.*count < b.*count; });
    };
    FRT_vb_group* other =
        std::find_if(first, end, [&](const auto& g) { return g.always_drawn && has_room(g); });
    if (other == end) other = least(&FRT_vb_group::face_count);
    if (!has_room(*other)) other = least(&FRT_vb_group::land_corners);
    other->always_drawn = true;
    return uint16_t(other - first);
}

// ---- before the last split

namespace {
struct Unsplit {
    float radius;  // as a share of the present one
    uint32_t normal, water_colour;
    float water_depth, water_reach;
};
}  // namespace
static Unsplit unsplit[FR_MAX_VERTICES];

static uint32_t pack_normal(const MTT_vector& normal) {
    const MTT_vector unit = mt_unit_vector(normal);
    const auto byte = [](float part) { return uint32_t(127.5f * (part + 1) + 0.5f); };
    return byte(unit.x) << 16 | byte(unit.y) << 8 | byte(unit.z);
}

static uint32_t det_mean_colour(uint32_t a, uint32_t b) {
    return (a & b) + ((a ^ b) >> 1 & 0x7f7f'7f7f);
}

static double det_radius(int vertex) {  // a midpoint's direction isn't quite a unit vector
    const MTT_vector &at = fr_fractal_poly->positions[vertex], &up = fr_fractal_poly->directions[vertex];
    return sqrt(mt_dot_product(at, at) / mt_dot_product(up, up));
}

// Where the middle of an edge lay, in the direction that it has now.
static Unsplit det_middle(int vertex, int a, int b) {
    const Unsplit &from = unsplit[a], &to = unsplit[b];
    const double at_a = det_radius(a), at_b = det_radius(b);
    return {float(2 * at_a * at_b / ((at_a + at_b) * det_radius(vertex))),
            det_mean_colour(from.normal, to.normal), det_mean_colour(from.water_colour, to.water_colour),
            (from.water_depth + to.water_depth) / 2, (from.water_reach + to.water_reach) / 2};
}

static void det_unsplit_vertices() {
    static MTT_vector normals[FR_MAX_VERTICES];
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const int count = fr_faces_before_split;
    const auto det_corner = [&mesh, count](int face, int k) {
        return mesh.faces[fr_det_child_face(face, count, k + 1)].vertices[k];
    };
    std::fill_n(normals, mesh.vertex_count, MTT_vector{});
    std::fill_n(unsplit, mesh.vertex_count, Unsplit{});
    for (int i = 0; i < count; ++i) {
        const int corners[3] = {det_corner(i, 0), det_corner(i, 1), det_corner(i, 2)};
        MTT_vector normal;
        mt_det_triangle_normal(mesh.positions[corners[0]], mesh.positions[corners[1]],
                               mesh.positions[corners[2]], normal);
        for (const int v : corners) normals[v] = normals[v] + normal;
    }
    for (int i = 0; i < count; ++i)
        for (int k = 0; k < 3; ++k) {
            const int v = det_corner(i, k);
            if (unsplit[v].radius == 0)
                unsplit[v] = {1, pack_normal(normals[v]),
                              mesh.faces[fr_det_child_face(i, count, k + 1)].water_colour[k], water_depths[v],
                              fr_det_water_reach(water_depths[v])};
        }
    // The child in the middle has at each corner the middle of the edge beyond its parent's.
    for (int i = 0; i < count; ++i)
        for (int k = 0; k < 3; ++k) {
            const int v = mesh.faces[i].vertices[k];
            if (unsplit[v].radius == 0)
                unsplit[v] = det_middle(v, det_corner(i, (k + 1) % 3), det_corner(i, (k + 2) % 3));
        }
}

// ---- faces

static void add_land(const FRT_face& face) {
    float picture[3][2];
    for (int k = 0; k < 3; ++k) std::copy_n(fr_fractal_db->texture_coords[face.vertices[k]], 2, picture[k]);
    if (!fr_cycle_has_close_up()) fr_unwrap_texture_coords(picture);
    for (int k = 0; k < 3; ++k) {
        const int v = face.vertices[k];
        land.groups[face.group].indices[fr_vb_groups[face.group].land_corners++] =
            land.add(face.group, v,
                     {fr_fractal_poly->positions[v],
                      unsplit[v].radius,
                      fr_fractal_db->vertex_normals[v],
                      face.colour[k],
                      unsplit[v].normal,
                      {picture[k][0], picture[k][1]},
                      {face.tex[k][0] / 511.0f, face.tex[k][1] / 511.0f}});
    }
}

// Whether the water may end in the face, or have foam on it.
static bool is_at_shore(const FRT_face& face) {
    constexpr float FARTHEST = 0.7f;  // reach at which shore_ps gives the same picture as ripple_ps
    return std::ranges::any_of(face.vertices, [](int v) {
        return fr_det_water_reach(water_depths[v]) < FARTHEST || unsplit[v].water_reach < FARTHEST;
    });
}

static void add_water(const FRT_face& face) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    if (std::ranges::all_of(face.vertices,
                            [](int v) { return water_depths[v] <= 0 && unsplit[v].water_depth <= 0; }))
        return;
    const bool lava = face.type == FR_VOLCANO_CRATER;  // it fills its crater
    const auto& square = frts_det_square_corners(face.orientation);
    FRT_vb_group& group = fr_vb_groups[face.group];
    uint16_t* index =
        is_at_shore(face)
            ? shore_indices[face.group] + std::exchange(group.shore_corners, group.shore_corners + 3)
            : water.groups[face.group].indices + std::exchange(group.water_corners, group.water_corners + 3);
    for (int k = 0; k < 3; ++k) {
        const int v = face.vertices[k];
        const uint32_t reach = uint32_t(unsplit[v].water_reach * 255 + 0.5f);
        index[k] = water.add(face.group, v,
                             {mesh.water_positions[v],
                              lava ? 2 : face.variation[k],
                              face.water_colour[k],
                              (unsplit[v].water_colour & 0xff'ffff) | reach << 24,
                              {0.99f * square[k][0], 0.99f * square[k][1]},
                              water_depths[v],
                              unsplit[v].water_depth});
    }
}

// All that has become of one among so many faces. Neighbours so follow each other.
static void add_descendants(int number, int count) {
    if (count < fr_fractal_poly->face_count) {
        for (int k = 0; k < 4; ++k) add_descendants(fr_det_child_face(number, count, k), 4 * count);
        return;
    }
    FRT_face& face = fr_fractal_poly->faces[number];
    face.group = frsd_det_vb_group(face);
    add_land(face);
    if (fr_planet_water) add_water(face);
}

void frsd_create_d3d_vertex_lists() {
    fr_create_vb();
    fr_create_ib();
    if (!land.lock(fr_land_buffers) || !water.lock(fr_water_buffers)) return;
    for (FRT_vb_group& group : fr_vb_groups)
        group.land_corners = group.water_corners = group.shore_corners = 0;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    for (int i = 0; fr_planet_water && i < mesh.vertex_count; ++i)
        water_depths[i] = mt_vector_length(mesh.water_positions[i]) - mt_vector_length(mesh.positions[i]);
    det_unsplit_vertices();
    for (int i = 0; i < fr_kept_face_count; ++i) add_descendants(i, fr_kept_face_count);
    for (int i = 0; i < FR_GROUPS; ++i) {
        const FRT_vb_group& group = fr_vb_groups[i];
        std::copy_n(shore_indices[i], group.shore_corners, water.groups[i].indices + group.water_corners);
        land.unlock(fr_land_buffers, i, group.land_corners);
        water.unlock(fr_water_buffers, i, group.water_corners + group.shore_corners);
    }
    std::copy_n(fr_vb_groups, FR_GROUPS, fr_vb_groups_drawn);
}

void fr_restore_buffers() {
    if (fr_create_vb() || fr_create_ib() || !fr_surface_active) return;
    frsd_create_d3d_vertex_lists();
    frgr_restore_grass();
}
