// solid.h: checks whether faces enclose a solid and look outwards, and makes small models for tests. These
// are working models: models as they are while they are being built.
#pragma once
#include <gtest/gtest.h>

#include <cmath>
#include <initializer_list>
#include <map>
#include <tuple>

#include "mesh/sys_design.h"

// Succeeds if the faces enclose a solid without gaps and look outwards. In a closed solid two faces share
// each edge, and run along it in opposite directions. Vertices at the same position count as the same vertex.
// The solid's volume is negative if its faces look inwards.
inline testing::AssertionResult faces_outwards(const MTT_vector* vertices, const SDT_face* faces,
                                               int face_count) {
    using Place = std::tuple<long, long, long>;
    auto place = [&](uint32_t i) {
        const MTT_vector& v = vertices[i];
        return Place(lround(v.x * 1e4), lround(v.y * 1e4), lround(v.z * 1e4));
    };
    // For each edge: the number of faces that run along it in one direction, less those in the other
    // direction.
    std::map<std::pair<Place, Place>, int> edges;
    double volume = 0;  // six times the volume of the solid
    for (int f = 0; f < face_count; ++f) {
        const uint32_t* corners = faces[f].corners;
        const int count = faces[f].vertex_count;
        for (int k = 0; k < count; ++k) {
            const Place from = place(corners[k]), to = place(corners[(k + 1) % count]);
            if (from < to) ++edges[{from, to}];
            if (to < from) --edges[{to, from}];
        }
        for (int k = 1; k + 1 < count; ++k) {  // the triangles of which the face consists
            MTT_vector cross;
            mt_cross_product(vertices[corners[k]], vertices[corners[k + 1]], cross);
            volume += mt_dot_product(vertices[corners[0]], cross);
        }
    }
    int open = 0;
    for (const auto& edge : edges) open += edge.second != 0;
    if (open) return testing::AssertionFailure() << open << " edges are open or met twice in one direction";
    if (volume <= 0) return testing::AssertionFailure() << "faces look inwards";
    return testing::AssertionSuccess();
}

// Adds a face with these corners (indices of the model's vertices).
inline void add_face(SDT_work_poly& work, std::initializer_list<uint32_t> corners,
                     std::initializer_list<SDT_texel> texels = {}) {
    SDT_face& face = work.faces[work.face_count++];
    face = {};
    face.vertex_count = uint8_t(corners.size());
    std::copy(corners.begin(), corners.end(), face.corners);
    std::copy(texels.begin(), texels.end(), face.texels);
    sd_det_face_normal(work.vertices, face);
}

// Begins a model that has these vertices and no faces yet.
inline void start_work(SDT_work_poly& work, std::initializer_list<MTT_vector> vertices) {
    sd_empty_work_poly(work, "TEST");
    work.sphere_count = 0;
    std::copy(vertices.begin(), vertices.end(), work.vertices);
    work.vertex_count = int32_t(vertices.size());
}

// Makes a cube from -1 to 1 on each axis. Each side is one quad.
inline void make_cube(SDT_work_poly& work) {
    start_work(
        work,
        {{-1, -1, -1}, {1, -1, -1}, {1, 1, -1}, {-1, 1, -1}, {-1, -1, 1}, {1, -1, 1}, {1, 1, 1}, {-1, 1, 1}});
    add_face(work, {0, 3, 2, 1});
    add_face(work, {4, 5, 6, 7});
    add_face(work, {0, 1, 5, 4});
    add_face(work, {2, 3, 7, 6});
    add_face(work, {1, 2, 6, 5});
    add_face(work, {3, 0, 4, 7});
    sd_det_vertex_normals(work);
    work.size_count = sd_count_indices(work);  // reserves enough room for the finished model
}
