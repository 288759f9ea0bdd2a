#include "planets/older/divide_faces.h"

#include <algorithm>
#include <map>

#include "base/memory.h"
#include "base/utility.h"

constexpr int EDGES[3][2] = {{0, 1}, {0, 2}, {1, 2}};  // the two corners at the ends of each edge

// ---- neighbours

static bool has_corner(const SDT_face& face, uint32_t vertex) {
    return std::find(face.corners, face.corners + 3, vertex) != face.corners + 3;
}

void pl_remove_duplicates(std::vector<uint32_t>& values) {
    for (size_t i = 0; i < values.size(); ++i)
        for (size_t j = i + 1; j < values.size();) {
            if (values[j] != values[i]) {
                ++j;
                continue;
            }
            values[j] = values.back();
            values.pop_back();
        }
}

int pl_find_adj_vertices(const SDT_work_poly& mesh, uint32_t vertex, std::vector<uint32_t>& neighbours) {
    neighbours.clear();
    for (const SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face)
        if (has_corner(*face, vertex))
            std::remove_copy(face->corners, face->corners + 3, std::back_inserter(neighbours), vertex);
    pl_remove_duplicates(neighbours);
    if (neighbours.empty()) UT_ERROR("Unable to Find Adjacent Vertex  %d", int(vertex));
    return neighbours.empty();
}

void pl_find_adj_faces(const SDT_work_poly& mesh, int face, int neighbours[3]) {
    const uint32_t* corners = mesh.faces[face].corners;
    for (int e = 0; e < 3; ++e) {
        neighbours[e] = -1;
        for (int i = 0; i < mesh.face_count; ++i)
            if (i != face && has_corner(mesh.faces[i], corners[EDGES[e][0]]) &&
                has_corner(mesh.faces[i], corners[EDGES[e][1]]))
                neighbours[e] = i;
    }
    if (std::count(neighbours, neighbours + 3, -1))
        UT_ERROR("Unable to Find Adjacent Face %d %d %d", neighbours[0], neighbours[1], neighbours[2]);
}

const SDT_face_neighbours* pl_det_sphere_neighbours(const SDT_work_poly& sphere) {
    static std::map<const SDT_work_poly*, SDT_face_neighbours*> tables;
    SDT_face_neighbours*& table = tables[&sphere];
    if (!table) {
        table = in_malloc_array<SDT_face_neighbours>(SD_MAX_WORK_FACES, sphere.name);
        sd_det_face_neighbours(sphere, table);
    }
    return table;
}

// ---- dividing

// Logs an error if there is no room for this many more faces and vertices.
static bool has_room(const SDT_work_poly& mesh, int faces, int vertices) {
    if (mesh.face_count + faces >= SD_MAX_WORK_FACES)
        UT_ERROR("Max Faces exceeded %d", mesh.face_count);
    else if (mesh.vertex_count + vertices >= SD_MAX_WORK_VERTICES)
        UT_ERROR("Max Vertices exceeded %d", mesh.vertex_count);
    else
        return true;
    return false;
}

int pl_split_face(SDT_work_poly& mesh, int face, uint32_t a, uint32_t b, uint32_t middle) {
    if (!has_room(mesh, 1, 0)) return 1;
    // The start and the end of each edge, going around the face
    constexpr int EDGE_ENDS[3][2] = {{0, 1}, {2, 0}, {1, 2}};
    SDT_face& old_half = mesh.faces[face];
    for (const auto& [start, end] : EDGE_ENDS) {
        if (std::minmax(old_half.corners[start], old_half.corners[end]) != std::minmax(a, b)) continue;
        // Copy the triangle. In the copy, `middle` replaces the start of the edge, and in the old triangle
        // its end.
        SDT_face& new_half = mesh.faces[mesh.face_count++] = old_half;
        new_half.corners[start] = old_half.corners[end] = middle;
        break;
    }
    return 0;
}

int pl_fractal_divide_face(SDT_work_poly& mesh, int face, uint32_t middles[3]) {
    if (!has_room(mesh, 3, 3)) return 1;
    SDT_face& centre = mesh.faces[face];
    const uint32_t* old = centre.corners;
    for (int e = 0; e < 3; ++e) {
        const uint32_t from = old[EDGES[e][0]], to = old[EDGES[e][1]], middle = uint32_t(mesh.vertex_count++);
        mesh.vertices[middle] = mt_mix_vectors(mesh.vertices[from], mesh.vertices[to], 0.5);
        mesh.normals[middle] = mt_unit_vector(mesh.normals[from] + mesh.normals[to]);
        middles[e] = middle;
    }
    // a, b and c stand for the old corners 0, 1 and 2; ab is the middle of the edge from a to b.
    const uint32_t ab = middles[0], ac = middles[1], bc = middles[2];
    const uint32_t tips[3][3] = {{old[0], ab, ac}, {old[1], bc, ab}, {old[2], ac, bc}},
                   inner[3] = {ac, ab, bc};
    for (const auto& corners : tips) {
        SDT_face& tip = mesh.faces[mesh.face_count++] = centre;
        std::copy_n(corners, 3, tip.corners);
        sd_det_face_normal(mesh.vertices, tip);
    }
    std::copy_n(inner, 3, centre.corners);
    return 0;
}

int pl_mark_face_for_divide(const SDT_work_poly& mesh, int face, uint8_t* marks) {
    int neighbours[3];
    pl_find_adj_faces(mesh, face, neighbours);
    if (marks[face] || std::ranges::any_of(neighbours, [marks](int n) { return n != -1 && marks[n]; }))
        return 1;
    marks[face] = PL_TO_DIVIDE;
    for (int n : neighbours)
        if (n != -1) marks[n] = PL_TO_SPLIT;
    return 0;
}

int pl_fractal_divide_marked_faces(SDT_work_poly& mesh, const uint8_t* marks) {
    for (int i = 0; i < mesh.face_count; ++i) {
        if (marks[i] != PL_TO_DIVIDE) continue;
        // Dividing this face adds three faces and three vertices. Splitting its three neighbours adds a face
        // each.
        if (!has_room(mesh, 6, 3)) return 1;
        const SDT_face whole = mesh.faces[i];
        int neighbours[3];
        uint32_t middles[3];
        pl_find_adj_faces(mesh, i, neighbours);
        pl_fractal_divide_face(mesh, i, middles);
        for (int e = 0; e < 3; ++e)
            if (neighbours[e] != -1 && marks[neighbours[e]] == PL_TO_SPLIT)
                pl_split_face(mesh, neighbours[e], whole.corners[EDGES[e][0]], whole.corners[EDGES[e][1]],
                              middles[e]);
    }
    return 0;
}
