// tree_mesh.cpp: the cylinders and leaves that all vegetation is made of, and what is done to whole models.
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "life/plants/tree_local.h"
#include "mesh/convert.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"

// ---- parts

enum { FULL, MEDIUM, LOW, RESOLUTIONS };  // of a leaf: at level 0, at level 1, and beyond on trees
constexpr int LEAF_TYPES = 6;

VET_part_model ve_cyl_models[VE_CYL_1];
static VET_part_model ve_leaf_models[LEAF_TYPES][RESOLUTIONS];

// The bottom ring comes first, then the top ring; side faces come before any others.
constexpr struct { int faces, ring; } CYLINDERS[VE_CYL_1] = {{8, 9}, {5, 6}, {3, 4}, {2, 4}, {1, 4}};

constexpr struct {
    const char* ending;  // of its file's name
    int middle1, middle2;
} LEAVES[RESOLUTIONS] = {{"", 2, 4}, {"_mr", 8, 9}, {"_lr", 8, 9}};
constexpr int LEAF_TIP = 7, LEAF_EDGES1[] = {1, 3}, LEAF_EDGES2[] = {5, 6};

static void load_part(const char* name, int number, const char* ending, int type, VET_part_model& part) {
    constexpr int MOST = 100;
    char path[40];
    snprintf(path, sizeof path, "objects/%s%d%s.txt", name, number, ending);
    sd_read_part_file(path, type, part);
    if (part.vertex_count > MOST || part.face_count > MOST)
        UT_FATAL("File %s is too large for vegetation : %d vertices, %d faces", path, part.vertex_count,
                 part.face_count);
}

void ve_load_part_models() {
    for (int i = 0; i < VE_CYL_1; ++i) load_part("cylinder", CYLINDERS[i].faces, "", i + 1, ve_cyl_models[i]);
    for (int type = 1; type <= LEAF_TYPES; ++type)
        for (int r = 0; r < RESOLUTIONS; ++r)
            load_part("leaf", type, LEAVES[r].ending, type, ve_leaf_models[type - 1][r]);
}

uint16_t ve_det_texture() {
    return ve_cyl_models[0].texture;
}

// The whole record is a hundred times what a leaf uses.
static void copy_part(const VET_part_model& from, VET_part_model& to) {
    to.type = from.type;
    to.texture = from.texture;
    to.vertex_count = from.vertex_count;
    to.face_count = from.face_count;
    std::copy_n(from.vertices, from.vertex_count, to.vertices);
    std::copy_n(from.faces, from.face_count, to.faces);
}

int ve_distort_cyl(const VET_part_model& cylinder, VET_part_model& out, float top_scale, float bottom_scale,
                   float length, int bark_type) {
    if (cylinder.type < VE_CYL_8 || cylinder.type > VE_CYL_1) {
        UT_ERROR("Unrecognised Cylinder Type : %x", cylinder.type);
        return -1;
    }
    const auto [sides, ring] = CYLINDERS[cylinder.type - 1];
    copy_part(cylinder, out);
    for (int i = 0; i < ring; ++i) {
        MTT_vector &bottom = out.vertices[i], &top = out.vertices[ring + i];
        bottom = {bottom.x * bottom_scale, bottom.y, bottom.z * bottom_scale};
        top = {top.x * top_scale, top.y * length, top.z * top_scale};
    }

    // Barks lie side by side and go on downwards, so a long branch takes more of its bark, up to the end.
    constexpr int BARK = 50, BARK_END = 200, TOP_V = 48;
    sd_shift_face_tex_coords(out.face_count, out.faces, BARK * bark_type, 0);
    const uint16_t top_v = uint16_t(int(std::min(BARK * double(length), double(BARK_END))) - 2);
    for (int i = 0; i < sides; ++i)
        for (SDT_texel& texel : out.faces[i].texels)
            if (texel.v == TOP_V) texel.v = top_v;
    return ring;
}

int ve_distort_leaf(int level, const VET_tree_param& leaf, VET_part_model& out, bool coarse) {
    if (leaf.leaf_type < 1 || leaf.leaf_type > LEAF_TYPES) {
        UT_ERROR("Unrecognised Leaf Type : %x", leaf.leaf_type);
        return -1;
    }
    const int resolution = std::min<int>(level, coarse ? LOW : MEDIUM);
    const auto& roles = LEAVES[resolution];
    copy_part(ve_leaf_models[leaf.leaf_type - 1][resolution], out);
    const auto bend = [&](int vertex, float y, float breadth) {
        MTT_vector& v = out.vertices[vertex];
        v = {v.x * breadth, y, v.z * leaf.leaf_length};
    };
    bend(LEAF_TIP, leaf.curl_tip, 1);
    const bool flat = level == VE_LEVELS - 1;
    bend(roles.middle1, flat ? out.vertices[roles.middle1].y : leaf.curl_mid1, 1);
    bend(roles.middle2, flat ? out.vertices[roles.middle2].y : leaf.curl_mid2, 1);
    for (const int i : LEAF_EDGES1) bend(i, leaf.curl_mid1 + leaf.curl_edge, leaf.leaf_breadth);
    for (const int i : LEAF_EDGES2) bend(i, leaf.curl_mid2 + leaf.curl_edge, leaf.leaf_breadth);
    for (int i = 0; i < out.vertex_count; ++i) {
        MTT_vector& v = out.vertices[i];
        v = {v.x * leaf.leaf_size, v.y * leaf.leaf_size, v.z * leaf.leaf_size};
    }
    return leaf.leaf_type == 4 || leaf.leaf_type == 5 ? 2 : 0;  // those two lie on their branch like a roof
}

// ---- working models

// sd_add_poly_def_to_work_poly would work out all normals anew for each of some hundred parts.
void ve_add_poly_def(const VET_part_model& part, SDT_work_poly& work) {
    constexpr int SPARE = 30;
    if (work.vertex_count + std::max(part.vertex_count, SPARE) > SD_MAX_WORK_VERTICES ||
        work.face_count + std::max(part.face_count, SPARE) > SD_MAX_WORK_FACES) {
        ut_write_trace_ring();
        UT_FATAL("Adding Polygon Overflow V:%d F:%d -> V:%d F:%d", work.vertex_count, work.face_count,
                 part.vertex_count, part.face_count);
    }
    UT_TRACE("Adding Polygon V:%d F:%d -> V:%d F:%d", work.vertex_count, work.face_count, part.vertex_count,
             part.face_count);
    std::copy_n(part.vertices, part.vertex_count, work.vertices + work.vertex_count);
    for (int i = 0; i < part.face_count; ++i) {
        SDT_face& face = work.faces[work.face_count++] = part.faces[i];
        for (uint32_t& corner : face.corners) corner += uint32_t(work.vertex_count);
    }
    work.vertex_count += part.vertex_count;
}

void ve_delete_unused_vert(SDT_work_poly& work) {
    static uint16_t places[SD_MAX_WORK_VERTICES];  // first 1 for those in use, then where they go
    const auto each_corner = [&work](auto act) {
        for (int i = 0; i < work.face_count; ++i)
            for (int k = 0; k < work.faces[i].vertex_count; ++k) act(work.faces[i].corners[k]);
    };
    std::fill_n(places, work.vertex_count, 0);
    each_corner([](uint32_t corner) { places[corner] = 1; });
    uint16_t kept = 0;
    for (int i = 0; i < work.vertex_count; ++i) {
        if (!places[i]) continue;
        work.vertices[kept] = work.vertices[i];
        places[i] = kept++;
    }
    each_corner([](uint32_t& corner) { corner = places[corner]; });
    UT_TRACE("Before %d : After %d : Faces %d", work.vertex_count, kept, work.face_count);
    work.vertex_count = kept;
}

VET_size ve_det_model_size(SDT_work_poly& work) {
    VET_size size = {sd_count_indices(work), 0, 0};
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    for (int i = 0; i < work.vertex_count; ++i) {
        const MTT_vector& v = work.vertices[i];
        size.width = std::max(size.width, mt_vector_length({v.x, 0, v.z}));
        size.height = std::max(size.height, -v.y);
    }
    work.radius = std::max(work.radius, sd_det_radius(work.vertex_count, work.vertices));
    work.sphere_count = 0;
    sd_det_vertex_normals(work);
    return size;
}

void ve_scale_model(SDT_work_poly& work, float radius, VET_size& size) {
    if (work.radius == 0) return;
    const double factor = double(radius) / work.radius;
    for (int i = 0; i < work.vertex_count; ++i)
        work.vertices[i] = mt_add_vector({}, work.vertices[i], factor);
    work.radius = radius;
    size.width = float(size.width * factor);
    size.height = float(size.height * factor);
}

void ve_rotate_model(SDT_work_poly& work, int32_t x, int32_t y, int32_t z) {
    sd_rotate_vertices(work.vertex_count, work.vertices, x, y, z);
    sd_rotate_vertices(work.vertex_count, work.normals, x, y, z);
}

void ve_create_d3d_structure(uint16_t& row, SDT_work_poly& work, int32_t d3d_vertices) {
    UT_TRACE("No D3D Vertices %d", d3d_vertices);
    sd_create_d3d_structure(row, work);  // no seams to split: the parts have one texel for each vertex
}
