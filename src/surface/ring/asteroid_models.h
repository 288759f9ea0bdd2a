// asteroid_models.h: the shapes of a ring's rocks. They are made anew for each ring, in its colours.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"
#include "mesh/poly_def.h"

// Row 0 is the ring from its inner edge to the outer one, 0 in its gaps; later rows are darker.
constexpr int FRRG_SHADES = 20, FRRG_COLUMNS = 256;
extern uint32_t frrg_ring_colours[FRRG_SHADES][FRRG_COLUMNS];

constexpr int FRRG_TYPES = 20, FRRG_VARIANTS = 4;
constexpr int FRRG_POINTS = 122;             // of pl_small_planet_mesh, which each rock is made from
constexpr float FRRG_HIGHEST_POINT = 1.18f;  // in sizes

struct FRRGT_variant {
    int32_t first_vertex, vertex_count;  // in its type's buffer
    float size;                          // radius of its lowest points
    float radii[FRRG_POINTS];
    uint32_t colours[FRRG_POINTS], mean_colour;
};

struct FRRGT_asteroid_type {
    uint16_t model = INT_NO_MODEL;  // row of the Poly Table for frrg_render_asteroid_objects; none has one
    FRRGT_variant large[FRRG_VARIANTS], small[FRRG_VARIANTS];  // of asteroids; of fragments
    D3DT_buffer* vertices;                                     // of all eight; null until they are needed
};
extern FRRGT_asteroid_type* frrg_asteroid_db;  // FRRG_TYPES of them, from the inner edge outwards

void frrg_init_models();  // start-up
void frrg_read_ring_colours(const PLT_planet& body);
void frrg_create_shaded_asteroid(int type);
void frrg_release_models();  // their buffers; the same shapes are sent again when they are needed

uint16_t frrg_draw_strength(float size);  // the damage that a rock of that size stands, at random

// Just before a shot along that unit vector meets the rock as it is drawn: shots hit a smaller ball. If it
// flies past the rock, what lies nearest to the hit. Position and angles are the rock's.
MTT_vector frrg_det_surface_point(const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                                  int32_t y_angle, int32_t z_angle, const MTT_vector& hit,
                                  const MTT_vector& direction);

// ---- drawing: the states once, then rock after rock. The light is the caller's.
void frrg_set_rock_states();
void frrg_render_rock(int type, const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                      int32_t y_angle, int32_t z_angle);
