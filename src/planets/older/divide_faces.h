// divide_faces.h: finds neighbours in a model made of triangles, and divides chosen faces into smaller ones
// without opening cracks. Only tests and tools call these functions.
//
// A face has the corners A, B and C. Arrays with an entry for each edge have the order A-B, A-C, B-C.
#pragma once
#include <vector>

#include "mesh/topology.h"

// ---- neighbours
void pl_remove_duplicates(std::vector<uint32_t>& values);  // can change the order of the remaining values
// Finds the vertices that share a face with this vertex. If there are none, logs an error and returns 1,
// otherwise 0.
int pl_find_adj_vertices(const SDT_work_poly& mesh, uint32_t vertex, std::vector<uint32_t>& neighbours);
// Finds the three faces that share an edge with this face. If no other face has one of the edges, writes -1
// for this edge and logs an error.
void pl_find_adj_faces(const SDT_work_poly& mesh, int face, int neighbours[3]);
// Returns the neighbours of all faces of one of the four spheres in planet_sphere.h. The first call for a
// sphere computes them, later calls return the same table.
const SDT_face_neighbours* pl_det_sphere_neighbours(const SDT_work_poly& sphere);

// ---- dividing faces

// Splits a face into two at the vertex `middle`, which lies on the edge between the vertices a and b. Does
// nothing if the face doesn't have this edge. If the model is full, logs an error and returns 1, otherwise 0.
int pl_split_face(SDT_work_poly& mesh, int face, uint32_t a, uint32_t b, uint32_t middle);
// Divides a face into four. The face in the middle keeps the old number. Writes the numbers of the three new
// vertices, which lie in the middles of the old edges, to `middles`. If the model has no room for the new
// faces and vertices, logs an error and returns 1, otherwise 0.
int pl_fractal_divide_face(SDT_work_poly& mesh, int face, uint32_t middles[3]);

// Marks that say what will happen to a face. The functions below take an array with a mark for each face of
// the model. It must have SD_MAX_WORK_FACES entries, PL_UNMARKED for faces that don't exist yet.
enum PLT_divide_mark : uint8_t {
    PL_UNMARKED,   // stays whole
    PL_TO_DIVIDE,  // will be divided into four faces
    PL_TO_SPLIT,   // will be split into two faces, because a neighbour is divided
};
// Marks a face to be divided and its neighbours to be split, and returns 0. If one of these faces already has
// a mark, changes nothing and returns 1.
int pl_mark_face_for_divide(const SDT_work_poly& mesh, int face, uint8_t* marks);
// Divides the faces marked PL_TO_DIVIDE into four, and splits their neighbours, marked PL_TO_SPLIT, into two.
// If the model has no more room, logs an error and returns 1: the remaining faces then stay whole, and the
// surface has no cracks. Otherwise returns 0.
int pl_fractal_divide_marked_faces(SDT_work_poly& mesh, const uint8_t* marks);
