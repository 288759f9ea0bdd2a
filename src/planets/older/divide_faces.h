// divide_faces.h: finds neighbours in a mesh of triangles, and makes chosen faces finer without leaving
// cracks. Only tests call this.
//
// A face's corners are A, B and C; whatever comes in threes follows its edges A-B, A-C and B-C.
#pragma once
#include <vector>

#include "mesh/topology.h"

// ---- neighbours
void pl_remove_duplicates(std::vector<uint32_t>& values);  // the rest may change their order
// Those that share a face with it. 0, or 1 and an entry when there are none.
int pl_find_adj_vertices(const SDT_work_poly& mesh, uint32_t vertex, std::vector<uint32_t>& neighbours);
// An open edge gets -1, and an entry.
void pl_find_adj_faces(const SDT_work_poly& mesh, int face, int neighbours[3]);
// The table of one of the four start spheres (planet_sphere.h), made when it is first asked for.
const SDT_face_neighbours* pl_det_sphere_neighbours(const SDT_work_poly& sphere);

// ---- dividing. 0, or 1 and an entry when the mesh is full.
// In two, at a vertex on the edge between a and b. Nothing happens when the face has no such edge.
int pl_split_face(SDT_work_poly& mesh, int face, uint32_t a, uint32_t b, uint32_t middle);
int pl_fractal_divide_face(SDT_work_poly& mesh, int face, uint32_t middles[3]);  // in four, at new vertices

// There is a mark for each of SD_MAX_WORK_FACES.
enum PLT_divide_mark : uint8_t { PL_UNMARKED, PL_TO_DIVIDE, PL_TO_SPLIT };
// Marks the face to be divided and its neighbours to be split. 0; 1 and no change when one has a mark
// already.
int pl_mark_face_for_divide(const SDT_work_poly& mesh, int face, uint8_t* marks);
int pl_fractal_divide_marked_faces(SDT_work_poly& mesh, const uint8_t* marks);  // a full mesh is still closed
