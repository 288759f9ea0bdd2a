// fractal_query.h: height, slope, water and daylight at a position over the surface that is shown.
//
// The ground "under" a position is the point where the line from the position to the planet's centre meets
// the ground. The results come from the ground that is shown, also while the next one is being built.
#pragma once
#include <cstdint>

#include "surface/fractal_mesh.h"

constexpr float FR_NO_ALTITUDE = 1'000'000;  // the altitude while no ground is shown, for example at a ring
// Greatest height above the planet's radius at which fr_det_pos_altitude looks for the ground
constexpr float FR_GROUND_RANGE = 20'000;

// Finds the ground under a position. Returns 0, and writes the position's height above the ground and the
// kind of ground (PLT_terrain). If no ground is found, returns 1 and writes the type -1 and, as altitude, the
// height above the planet's radius, or FR_NO_ALTITUDE if no ground is shown.
int fr_det_pos_altitude(const MTT_vector& position, float& altitude, int32_t* type = nullptr);
// Writes the normal of the ground under a position (a unit vector in the world's frame) and the kind of
// ground, and returns 0. If no ground is found, returns 1 and writes nothing.
int fr_det_pos_normal(const MTT_vector& position, MTT_vector& normal, int32_t* type = nullptr);
// Returns the depth of the water or lava that is drawn under a position, 0 where the ground is dry.
float fr_det_water_depth(const MTT_vector& position);

// Returns the sine of the sun's height above the horizon, as seen from a position on the loaded planet.
double fr_det_sun_height(const MTT_vector& position);
// Returns the radius of the horizon, the circle that bounds the visible part of the planet's sphere.
// `distance` is the viewer's distance from the planet's centre. Returns 0 for a viewer inside the sphere.
float fr_det_horizon_radius(double distance);
// Returns the daylight at a position over the loaded planet: 1 if the sun stands at least 53 degrees high,
// less if it is lower, and 0 if it is 11.5 degrees or more below the horizon. Returns 1 if no planet is
// loaded.
float fr_det_night_factor(const MTT_vector& position);

// ---- neighbours in a mesh
struct FRT_adjacent_faces {
    int at_corner_count, at_edge_count;
    int32_t at_corner[3 * FR_MAX_VERTEX_EDGES];  // faces that share one vertex with the face
    int32_t at_edge[3];                          // faces that share two vertices with it
};
// `face` must be the middle one of the four faces into which a larger face was split. The other three are its
// neighbours. Writes the corner of each neighbour that doesn't belong to `face`, in the order of the edges
// 0-1, 1-2 and 2-0. If a corner isn't found, writes -1 and logs an error. Animals need these corners for
// walks to the neighbouring faces.
void fr_find_adj_hist_face_vert(const FRT_fractal_poly& mesh, int face, int32_t beyond[3]);
// Returns the faces that share vertices with a face. If key_vertex isn't -1, it must be a corner of `face`:
// then only faces with this corner are returned. Only tests call this function.
FRT_adjacent_faces fr_find_adj_faces(const FRT_fractal_poly& mesh, int face, int key_vertex);
