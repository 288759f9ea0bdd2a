// fractal_query.h: what the surface that is shown says about a place: how high, how steep, how bright.
//
// The ground under a place is that on its line to the planet's centre. Answers come from the last cycle that
// was completed, whatever phase the next one is in.
#pragma once
#include <cstdint>

#include "surface/fractal_mesh.h"

constexpr float FR_NO_ALTITUDE = 1'000'000;  // without a surface, and in a ring
constexpr float FR_GROUND_RANGE = 20'000;    // no ground is looked for from higher above the radius

// 0 with the height above the ground and the type of its face. 1 when no ground is found: the altitude is
// then that above the planet's radius, and the type -1.
int fr_det_pos_altitude(const MTT_vector& position, float& altitude, int32_t* type = nullptr);
// 0 with the unit normal of the ground, in the world; 1 when none is found, and nothing is written.
int fr_det_pos_normal(const MTT_vector& position, MTT_vector& normal, int32_t* type = nullptr);
// Of the water that is drawn there, lava too; 0 where the ground is dry.
float fr_det_water_depth(const MTT_vector& position);

// The sine of the sun's height over the horizon of a place on the loaded planet.
double fr_det_sun_height(const MTT_vector& position);
// Of the circle that bounds the loaded planet's ball as seen from so far from its centre; 0 from within.
float fr_det_horizon_radius(double distance);
// Daylight at a place over the loaded planet: 1 under the sun, 0 once that is 11.5 degrees below the horizon.
float fr_det_night_factor(const MTT_vector& position);

// ---- neighbours in a mesh
struct FRT_adjacent_faces {
    int at_corner_count, at_edge_count;
    int32_t at_corner[3 * FR_MAX_VERTEX_EDGES], at_edge[3];  // faces that share one vertex, and two
};
// For a face that kept its place in the last split: the far vertices of its three siblings, beyond its edges
// 0-1, 1-2 and 2-0. One that isn't found is -1, and logged.
void fr_find_adj_hist_face_vert(const FRT_fractal_poly& mesh, int face, int32_t beyond[3]);
// With a key only the faces that have that vertex; -1 for all. Only tests call this.
FRT_adjacent_faces fr_find_adj_faces(const FRT_fractal_poly& mesh, int face, int key_vertex);
