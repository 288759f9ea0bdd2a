// tree_mesh.cpp: the ready-made cylinders and leaves of which all vegetation is made, and functions that
// change whole models.
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "life/plants/tree_local.h"
#include "mesh/convert.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"

// ---- parts

// Each ready-made leaf has three versions: FULL for detail level 0, MEDIUM for level 1, LOW for levels 2
// and 3.
enum { FULL, MEDIUM, LOW, RESOLUTIONS };
constexpr int LEAF_TYPES = 6;

VET_part_model ve_cyl_models[VE_CYL_1];
static VET_part_model ve_leaf_models[LEAF_TYPES][RESOLUTIONS];

// For each ready-made cylinder (VE_CYL_8 and so on): the number of its side faces, and of the vertices at
// each end. (The last is a flat strip, and uses only half of its vertices.) A cylinder's file lists the
// vertices of the bottom before those of the top, and the side faces before all other faces.
constexpr struct { int faces, end_vertices; } CYLINDERS[VE_CYL_1] = {{8, 9}, {5, 6}, {3, 4}, {2, 4}, {1, 4}};

constexpr struct {
    const char* ending;    // end of the file name before ".txt", such as "_mr" in objects/leaf1_mr.txt
    int middle1, middle2;  // the two vertices on the leaf's middle line
} LEAVES[RESOLUTIONS] = {{"", 2, 4}, {"_mr", 8, 9}, {"_lr", 8, 9}};
// Vertices of every ready-made leaf: its tip, and two pairs at its edges
constexpr int LEAF_TIP = 7, LEAF_EDGES1[] = {1, 3}, LEAF_EDGES2[] = {5, 6};

constexpr int BARK_HEIGHT = 200;  // rows of the texture that show barks. Leaves lie below them.

static void load_part(const char* name, int number, const char* ending, int type, VET_part_model& part) {
    constexpr int MOST = 100;  // greatest number of vertices, and of faces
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
    return ve_cyl_models[0].texture;  // all cylinders and leaves share one texture
}

// Copies only what is used: the record has room for far more vertices and faces.
static void copy_part(const VET_part_model& from, VET_part_model& to) {
    to.type = from.type;
    to.texture = from.texture;
    to.vertex_count = from.vertex_count;
    to.face_count = from.face_count;
    std::copy_n(from.vertices, from.vertex_count, to.vertices);
    std::copy_n(from.faces, from.face_count, to.faces);
}

// The bark is a column of the texture. The longer the trunk or branch, the more of the column's height is
// shown. The first `sides` faces of `part` are its side faces.
static void set_bark(VET_part_model& part, int sides, float length, int bark_type) {
    constexpr int BARK_WIDTH = 50, TEXELS_A_UNIT = 50, MARGIN = 2;  // texels
    sd_shift_face_tex_coords(part.face_count, part.faces, BARK_WIDTH * bark_type, 0);
    // Texture coordinate v at the top of a ready-made cylinder, which is 1 unit long
    constexpr int READY_MADE_TOP_V = TEXELS_A_UNIT - MARGIN;
    const int shown_height = int(std::min(TEXELS_A_UNIT * double(length), double(BARK_HEIGHT)));
    const uint16_t top_v = uint16_t(shown_height - MARGIN);
    for (int i = 0; i < sides; ++i)
        for (SDT_texel& texel : part.faces[i].texels)
            if (texel.v == READY_MADE_TOP_V) texel.v = top_v;
}

int ve_distort_cyl(const VET_part_model& cylinder, VET_part_model& out, float top_scale, float bottom_scale,
                   float length, int bark_type) {
    if (cylinder.type < VE_CYL_8 || cylinder.type > VE_CYL_1) {
        UT_ERROR("Unrecognised Cylinder Type : %x", cylinder.type);
        return -1;
    }
    const auto [sides, end_vertices] = CYLINDERS[cylinder.type - 1];
    copy_part(cylinder, out);
    for (int i = 0; i < end_vertices; ++i) {
        MTT_vector &bottom = out.vertices[i], &top = out.vertices[end_vertices + i];
        bottom = {bottom.x * bottom_scale, bottom.y, bottom.z * bottom_scale};
        top = {top.x * top_scale, top.y * length, top.z * top_scale};
    }
    set_bark(out, sides, length, bark_type);
    return end_vertices;
}

// Bends a ready-made leaf, which is nearly flat and begins at z = 0. middle1 and middle2 are the vertices on
// its middle line.
static void shape_leaf(VET_part_model& part, const VET_tree_param& leaf, int middle1, int middle2,
                       bool bend_middle) {
    // Moves a vertex up or down to this y. Also stretches the leaf there: along by leaf_length, across by
    // `breadth`.
    const auto bend = [&](int vertex, float y, float breadth) {
        MTT_vector& v = part.vertices[vertex];
        v = {v.x * breadth, y, v.z * leaf.leaf_length};
    };
    bend(LEAF_TIP, leaf.curl_tip, 1);
    bend(middle1, bend_middle ? leaf.curl_mid1 : part.vertices[middle1].y, 1);
    bend(middle2, bend_middle ? leaf.curl_mid2 : part.vertices[middle2].y, 1);
    for (const int i : LEAF_EDGES1) bend(i, leaf.curl_mid1 + leaf.curl_edge, leaf.leaf_breadth);
    for (const int i : LEAF_EDGES2) bend(i, leaf.curl_mid2 + leaf.curl_edge, leaf.leaf_breadth);
}

int ve_distort_leaf(int level, const VET_tree_param& leaf, VET_part_model& out, bool coarse) {
    if (leaf.leaf_type < 1 || leaf.leaf_type > LEAF_TYPES) {
        UT_ERROR("Unrecognised Leaf Type : %x", leaf.leaf_type);
        return -1;
    }
    const int resolution = std::min<int>(level, coarse ? LOW : MEDIUM);
    copy_part(ve_leaf_models[leaf.leaf_type - 1][resolution], out);
    // At the coarsest level, only the tip and the edges of a leaf are bent.
    const bool bend_middle = level < VE_LEVELS - 1;
    shape_leaf(out, leaf, LEAVES[resolution].middle1, LEAVES[resolution].middle2, bend_middle);
    for (int i = 0; i < out.vertex_count; ++i) {
        MTT_vector& v = out.vertices[i];
        v = {v.x * leaf.leaf_size, v.y * leaf.leaf_size, v.z * leaf.leaf_size};
    }
    // Leaves of the types 4 and 5 lie on their branch like a roof: they are attached in the middle. In MEDIUM
    // and LOW leaves no face uses the vertex MIDDLE: it only marks this place.
    constexpr int STEM_END = 0, MIDDLE = 2;
    return leaf.leaf_type == 4 || leaf.leaf_type == 5 ? MIDDLE : STEM_END;
}

// ---- working models

// Unlike sd_add_poly_def_to_work_poly, this function doesn't compute the normals again for each of the many
// parts of a tree.
void ve_add_poly_def(const VET_part_model& part, SDT_work_poly& work) {
    constexpr int SPARE = 30;  // with fewer free vertices or faces, the model counts as full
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
    // Has an entry for each vertex: at first 1 if a face uses the vertex, otherwise 0. Later the vertex's new
    // index.
    static uint16_t places[SD_MAX_WORK_VERTICES];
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
    VET_size size = {sd_count_indices(work), 0, 0};  // an index is one vertex of a triangle
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    for (int i = 0; i < work.vertex_count; ++i) {
        const MTT_vector& v = work.vertices[i];
        size.width = std::max(size.width, mt_vector_length({v.x, 0, v.z}));
        size.height = std::max(size.height, -v.y);
    }
    // The old radius is never the greater one: it is 0, or that of the same tree without leaves.
    work.radius = std::max(work.radius, sd_det_radius(work.vertex_count, work.vertices));
    work.sphere_count = 0;  // plants have none
    sd_det_vertex_normals(work);
    return size;
}

void ve_soften_leaf_light(SDT_work_poly& work, float height) {
    static uint8_t done[SD_MAX_WORK_VERTICES];  // 1 for each vertex whose normal is finished
    std::fill_n(done, work.vertex_count, 0);
    // The leaves face away from a point in the plant. Another point, in the ground below the plant, decides
    // which side of a leaf is the upper one.
    const MTT_vector inside = {0, -height / 3, 0}, below = {0, 0.4f * work.radius, 0};
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_face& face = work.faces[i];
        if (face.texels[0].v < BARK_HEIGHT) continue;  // trunk or branch
        for (int k = 0; k < face.vertex_count; ++k) {
            const uint32_t corner = face.corners[k];
            if (done[corner]) continue;
            done[corner] = 1;
            const MTT_vector upwards = work.vertices[corner] - below;
            MTT_vector outwards = work.vertices[corner] - inside;
            mt_divide_vector(outwards, std::max(mt_vector_length(outwards), 1e-6f));
            MTT_vector& normal = work.normals[corner];
            normal = mt_add_vector(outwards, normal, mt_dot_product(normal, upwards) < 0 ? -2 : 2);
            mt_divide_vector(normal, mt_vector_length(normal));
        }
    }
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
    // This short conversion is enough: sd_prepare_d3d_structure would also split vertices with several pairs
    // of texture coordinates, but the vertices of cylinders and leaves have only one pair.
    sd_create_d3d_structure(row, work);
}
