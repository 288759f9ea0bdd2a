#include "mesh/convert.h"

#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "device/picture/bmp.h"

// ---- making a working model drawable

namespace {
struct Corner {
    int face;
    int k;  // number of the corner within the face: 0 to 3
};
// A vertex of the finished model. The corners from corners[begin] to corners[end - 1] share it.
struct Corner_range {
    int begin, end;
    int original;  // the working model's vertex from which the position and the normal are copied
};
}  // namespace

static void sort_corners_by_vertex(const SDT_work_poly& work, std::vector<Corner>& corners,
                                   std::vector<Corner_range>& vertices) {
    // First count in `end` how many faces use each vertex.
    for (int i = 0; i < work.face_count; ++i)
        for (int k = 0; k < work.faces[i].vertex_count; ++k) ++vertices[work.faces[i].corners[k]].end;
    int sum = 0;
    for (int i = 0; i < work.vertex_count; ++i) {
        const int count = vertices[i].end;
        vertices[i] = {.begin = sum, .end = sum, .original = i};
        sum += count;
    }
    // Each vertex's range is still empty. It grows while its corners are written.
    corners.resize(sum);
    for (int i = 0; i < work.face_count; ++i)
        for (int k = 0; k < work.faces[i].vertex_count; ++k)
            corners[vertices[work.faces[i].corners[k]].end++] = {i, k};
}

// A drawn vertex has only one pair of texture coordinates, but its faces can need different ones: then it
// must be split. Lists the old vertices and the new ones, which add_split_vertices will make.
static void plan_split_vertices(const SDT_work_poly& work, std::vector<Corner>& corners,
                                std::vector<Corner_range>& vertices) {
    sort_corners_by_vertex(work, corners, vertices);
    for (size_t i = 0; i < vertices.size(); ++i) {
        const Corner_range range = vertices[i];
        if (range.begin == range.end) continue;  // no face uses this vertex
        const SDT_texel first = work.faces[corners[range.begin].face].texels[corners[range.begin].k];
        // Move the corners whose texture coordinates differ from those of the first corner to the end.
        const auto others = std::stable_partition(
            &corners[range.begin], &corners[range.begin] + (range.end - range.begin), [&](const Corner& c) {
                const SDT_texel t = work.faces[c.face].texels[c.k];
                return t.u == first.u && t.v == first.v;
            });
        const int first_other = int(others - corners.data());
        if (first_other == range.end) continue;
        // Faces with other texture coordinates here get a new vertex, which this loop will test later.
        vertices[i].end = first_other;
        vertices.push_back({first_other, range.end, range.original});
    }
}

static void add_split_vertices(SDT_work_poly& work, const std::vector<Corner>& corners,
                               const std::vector<Corner_range>& vertices) {
    for (int i = work.vertex_count; i < int(vertices.size()); ++i) {
        work.vertices[i] = work.vertices[vertices[i].original];
        work.normals[i] = work.normals[vertices[i].original];
        for (int c = vertices[i].begin; c < vertices[i].end; ++c)
            work.faces[corners[c].face].corners[corners[c].k] = uint32_t(i);
    }
    work.vertex_count = int(vertices.size());
}

// The backs of two-sided faces get vertices of their own, because their normals point the other way.
static void add_back_faces(SDT_work_poly& work) {
    std::vector<int> back(work.vertex_count, -1);  // the copy of each vertex for back faces; -1: not made yet
    for (int i = 0, count = work.face_count; i < count; ++i) {
        SDT_face& face = work.faces[i];
        if (!face.two_sided) continue;
        face.two_sided = 0;
        // A copy at the end of the list becomes the front of the face. `face` itself becomes the back.
        work.faces[work.face_count++] = face;
        face.normal = {-face.normal.x, -face.normal.y, -face.normal.z};
        for (int k = 0; k < face.vertex_count; ++k) {
            const uint32_t front = face.corners[k];
            if (back[front] < 0) {
                const MTT_vector n = work.normals[front];
                back[front] = work.vertex_count++;
                work.vertices[back[front]] = work.vertices[front];
                work.normals[back[front]] = {-n.x, -n.y, -n.z};
            }
            face.corners[k] = uint32_t(back[front]);
        }
        sd_reverse_corners(face);
    }
}

int sdpg_prepare_d3d_poly(SDT_work_poly& work) {
    std::vector<Corner> corners;
    std::vector<Corner_range> vertices(work.vertex_count);
    plan_split_vertices(work, corners, vertices);

    // Count the faces and vertices that the model will have: a vertex of a two-sided face is needed twice.
    const auto is_two_sided = [&](const Corner& c) { return work.faces[c.face].two_sided != 0; };
    int face_count = work.face_count, vertex_count = int(vertices.size());
    for (int i = 0; i < work.face_count; ++i) face_count += work.faces[i].two_sided != 0;
    for (const Corner_range& r : vertices)
        vertex_count += std::any_of(corners.begin() + r.begin, corners.begin() + r.end, is_two_sided);
    if (vertex_count > SD_MAX_WORK_VERTICES || face_count > SD_MAX_WORK_FACES) {
        UT_ERROR("%s is too large to draw: %d vertices, %d faces", work.name, vertex_count, face_count);
        return 1;
    }
    add_split_vertices(work, corners, vertices);
    add_back_faces(work);
    work.size_count = work.vertex_count;
    return 0;
}

// ---- from a working model to a poly def

// The corners of a face's triangles: a quad is drawn as two.
static constexpr int TRIANGLE_CORNERS[6] = {0, 1, 2}, QUAD_CORNERS[6] = {0, 1, 3, 2, 3, 1};

namespace {
struct Face_triangles {
    const int* corners;
    int count;              // number of corners: 3 or 6
    double last_u, last_v;  // the last column and row of the face's texture, in pixels
    explicit Face_triangles(const SDT_face& face) {
        corners = face.vertex_count == 4 ? QUAD_CORNERS : TRIANGLE_CORNERS;
        count = face.vertex_count == 4 ? 6 : 3;
        last_u = last_v = 255;  // without a texture
        if (!face.texture_a) return;
        // At least 1, because set_texel divides by these numbers.
        last_u = std::max(1, bm_textures[face.texture_a].width - 1);
        last_v = std::max(1, bm_textures[face.texture_a].height - 1);
    }
};
}  // namespace

static D3DT_vertex make_back_vertex(const D3DT_vertex& v) {
    return {v.x, v.y, v.z, -v.nx, -v.ny, -v.nz, v.u, v.v};
}

// The texture coordinates are set later, by set_texel.
static D3DT_vertex make_vertex(const SDT_work_poly& work, uint32_t i) {
    const MTT_vector &v = work.vertices[i], &n = work.normals[i];
    return {v.x, v.y, v.z, n.x, n.y, n.z, 0, 0};
}

// sdpg_prepare_d3d_poly leaves no two-sided faces, but not all builders call it. The triangles on the backs
// of two-sided faces share no vertices: each needs three of its own.
static int32_t count_back_vertices(const SDT_work_poly& work) {
    int32_t count = 0;
    for (int i = 0; i < work.face_count; ++i)
        if (work.faces[i].two_sided) count += work.faces[i].vertex_count == 4 ? 6 : 3;
    return count;
}

static int begin_conversion(const SDT_work_poly& work, INT_d3d_poly_def& p, int vertices, int indices) {
    p.vertex_count = 0;  // the record stays free if this function fails
    const INT_poly_class& c = in_poly_classes[p.size_class];
    if (vertices > c.max_vertices || indices > c.max_indices) {
        UT_ERROR("%s doesn't fit into its poly def: %d of %d vertices, %d of %d indices", work.name, vertices,
                 c.max_vertices, indices, c.max_indices);
        return 1;
    }
    ut_copy_text(p.name, sizeof p.name, work.name);
    p.type = work.type;
    p.mark = 0;
    p.texture = 0;  // end_conversion sets it
    p.radius = work.radius;
    return 0;
}

// The poly def's vertices must be complete, because the bounding spheres refer to them.
static void end_conversion(const SDT_work_poly& work, INT_d3d_poly_def& p) {
    // A finished model has only one texture: that of its last face with a texture.
    for (int i = 0; i < work.face_count; ++i)
        if (work.faces[i].texture_a) p.texture = work.faces[i].texture_a;
    // Copy the model's bounding spheres. Their centres are vertices, whose indices may have changed: find the
    // vertices by their positions.
    p.sphere_count = work.sphere_count;
    std::copy_n(work.spheres, INT_MAX_SPHERES, p.spheres);
    for (int s = 0; s < p.sphere_count; ++s) {
        const MTT_vector& centre = work.vertices[work.spheres[s].vertex];
        for (int i = 0; i < p.vertex_count; ++i)
            if (p.vertices[i].x == centre.x && p.vertices[i].y == centre.y && p.vertices[i].z == centre.z)
                p.spheres[s].vertex = uint32_t(i);
    }
}

static void set_texel(const SDT_face& face, const Face_triangles& triangles, int k, D3DT_vertex& v) {
    v.u = float(face.texels[k].u / triangles.last_u);
    v.v = float(face.texels[k].v / triangles.last_v);
}

static void set_texture_coords(const SDT_face& face, const Face_triangles& triangles, D3DT_vertex* vertices) {
    for (int n = 0; n < triangles.count; ++n) {
        const int k = triangles.corners[n];
        set_texel(face, triangles, k, vertices[face.corners[k]]);
    }
}

int in_convert_d3d_def(const SDT_work_poly& work, INT_d3d_poly_def& p) {
    UT_TRACE("Converting Polygon %s V:%d F:%d", work.name, work.vertex_count, work.face_count);
    if (begin_conversion(work, p, work.vertex_count + count_back_vertices(work), sd_count_indices(work)))
        return 1;
    for (int i = 0; i < work.vertex_count; ++i) p.vertices[i] = make_vertex(work, uint32_t(i));
    int vertices = work.vertex_count, indices = 0;
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_face& face = work.faces[i];
        const Face_triangles triangles(face);
        set_texture_coords(face, triangles, p.vertices);
        for (int n = 0; n < triangles.count; n += 3) {
            for (int k = 0; k < 3; ++k)
                p.indices[indices++] = uint16_t(face.corners[triangles.corners[n + k]]);
            if (!face.two_sided) continue;
            // The back of the face: the same triangle, with its corners in the opposite order.
            for (int k = 0; k < 3; ++k)
                p.vertices[vertices + k] =
                    make_back_vertex(p.vertices[face.corners[triangles.corners[n + k]]]);
            for (int k = 2; k >= 0; --k) p.indices[indices++] = uint16_t(vertices + k);
            vertices += 3;
        }
    }
    p.vertex_count = vertices;
    p.index_count = indices;
    p.face_count = work.face_count;
    end_conversion(work, p);
    sp_fill_static_buffers(p);
    return 0;
}

// `corners` has the numbers of the triangle's three corners within the face.
static void set_triangle(const SDT_work_poly& work, const SDT_face& face, const Face_triangles& triangles,
                         const int* corners, D3DT_vertex* triangle) {
    for (int j = 0; j < 3; ++j) {
        const int k = corners[j];
        triangle[j] = make_vertex(work, face.corners[k]);
        set_texel(face, triangles, k, triangle[j]);
    }
}

static int convert_to_triangle_list(const SDT_work_poly& work, INT_d3d_poly_def& p) {
    UT_TRACE("Converting Polygon %s", work.name);
    constexpr int NO_INDICES = 0;
    // Without indices, faces can't share vertices: each corner of a triangle is a vertex of its own.
    if (begin_conversion(work, p, sd_count_indices(work), NO_INDICES)) return 1;
    int vertices = 0;
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_face& face = work.faces[i];
        const Face_triangles triangles(face);
        for (int n = 0; n < triangles.count; n += 3) {
            D3DT_vertex* triangle = p.vertices + vertices;
            set_triangle(work, face, triangles, triangles.corners + n, triangle);
            vertices += 3;
            if (!face.two_sided) continue;
            for (int j = 0; j < 3; ++j) triangle[3 + j] = make_back_vertex(triangle[2 - j]);
            vertices += 3;
        }
    }
    p.vertex_count = vertices;
    p.index_count = 0;
    p.face_count = vertices / 3;
    end_conversion(work, p);
    return 0;
}

int in_convert_d3d_poly_def(const SDT_work_poly& work, INT_d3d_poly_def& p) {
    if (convert_to_triangle_list(work, p)) return 1;
    sp_fill_static_buffers(p);
    return 0;
}

int in_convert_d3d_lpoly_def(const SDT_work_poly& work, INT_d3d_poly_def& p) {
    if (convert_to_triangle_list(work, p)) return 1;
    for (int i = 0; i < p.vertex_count; ++i) p.vertices[i].nx = p.vertices[i].nz = 0;
    p.own_buffers = 0;  // draw from the arrays: the buffers may still hold another model
    return 0;
}

// ---- from a working model to a row of the Poly Table

// Returns the number of vertices to ask sp_find_free_poly_def for. That function chooses the model's record
// by this number alone, so a model with many indices asks for more. Returns 0 if no record has room.
static uint32_t det_size_to_request(const SDT_work_poly& work) {
    // size_count: the builder of the model can ask for more room than the model needs.
    const int32_t vertices = std::max(work.size_count, work.vertex_count + count_back_vertices(work));
    const int32_t indices = sd_count_indices(work);
    if (vertices > in_poly_classes[INT_CLASSES].max_vertices)
        return uint32_t(vertices);  // sp_find_free_poly_def refuses such a size, and logs the error
    for (int size_class = 1; size_class <= INT_CLASSES; ++size_class) {
        const INT_poly_class& room = in_poly_classes[size_class];
        if (vertices > room.max_vertices || indices > room.max_indices) continue;
        const int32_t least_for_class = in_poly_classes[size_class - 1].max_vertices + 1;
        return uint32_t(std::max(vertices, least_for_class));
    }
    return 0;
}

void sd_create_d3d_structure(uint16_t& slot, SDT_work_poly& work) {
    sp_release_model(slot);  // also sets `slot` to INT_NO_MODEL
    const uint16_t row = sp_find_free_poly_def_table();
    if (row == INT_NO_MODEL) return;
    const uint32_t size = det_size_to_request(work);
    INT_d3d_poly_def* poly_def = nullptr;
    uint8_t size_class = 0;
    if (work.vertex_count == 0)
        UT_ERROR("%s has no vertices", work.name);
    else if (size == 0)
        UT_ERROR("%s has too many faces for any poly def: %d", work.name, work.face_count);
    else if (sp_find_free_poly_def(size, poly_def, size_class))
        UT_ERROR("Unable to find Free Poly Def");
    if (!poly_def || in_convert_d3d_def(work, *poly_def)) return;
    in_poly_table[row] = {size_class, poly_def};
    slot = row;
}

void sd_prepare_d3d_structure(uint16_t& slot, SDT_work_poly& work) {
    if (sdpg_prepare_d3d_poly(work))
        sp_release_model(slot);
    else
        sd_create_d3d_structure(slot, work);
}
