// asteroid_models.h: the shapes of a ring's rocks, which are asteroids and the fragments of burst asteroids.
// Each ring gets new shapes, in its own colours.
#pragma once
#include <cstdint>

#include "galaxy/star_system.h"
#include "mesh/poly_def.h"

// Colours of the loaded ring. A row leads from the ring's inner edge to the outer edge, and is 0 where the
// ring has a gap. The first four rows are the same, the others are darker copies.
constexpr int FRRG_SHADES = 20, FRRG_COLUMNS = 256;
extern uint32_t frrg_ring_colours[FRRG_SHADES][FRRG_COLUMNS];

constexpr int FRRG_TYPES = 20, FRRG_VARIANTS = 4;
// Number of points at which the faces of a rock meet. All rocks are made from the sphere
// pl_small_planet_mesh, by moving its vertices.
constexpr int FRRG_POINTS = 122;
// No vertex of a rock is farther from the rock's middle than this many times FRRGT_variant::size.
constexpr float FRRG_HIGHEST_POINT = 1.18f;

struct FRRGT_variant {                   // the shape of a rock
    int32_t first_vertex, vertex_count;  // its part of FRRGT_asteroid_type::vertices
    float size;                          // least distance of a vertex from the middle
    float radii[FRRG_POINTS];            // distance of each vertex from the middle
    uint32_t colours[FRRG_POINTS];
    uint32_t mean_colour;
};

struct FRRGT_asteroid_type {
    // Row in the Poly Table, the table of all models. At present always INT_NO_MODEL: the shapes below are
    // drawn instead.
    uint16_t model = INT_NO_MODEL;
    FRRGT_variant large[FRRG_VARIANTS];  // shapes of asteroids
    FRRGT_variant small[FRRG_VARIANTS];  // shapes of fragments
    D3DT_buffer* vertices;               // vertices of all eight shapes; null after frrg_release_models
};
extern FRRGT_asteroid_type* frrg_asteroid_db;  // FRRG_TYPES types, in their order from the ring's inner edge

void frrg_init_models();                              // start-up
void frrg_read_ring_colours(const PLT_planet& body);  // copies the ring's colours from its texture
// Creates the shapes of a type: four for asteroids, and four for fragments, which have a third of the size.
void frrg_create_shaded_asteroid(int type);
void frrg_release_models();  // releases all vertex buffers; they are created again when they are needed

// Returns the strength of a rock of this size: the damage after which it bursts. The result is partly random.
uint16_t frrg_draw_strength(float size);

// Returns where to show the hit of a shot on a rock: a point just before the drawn rock's surface. `hit` is
// the point where the shot hit the rock's collision sphere, which is smaller. `direction` is the direction of
// the shot, with length 1. Position and angles are those of the rock.
MTT_vector frrg_det_surface_point(const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                                  int32_t y_angle, int32_t z_angle, const MTT_vector& hit,
                                  const MTT_vector& direction);

// ---- drawing. Set the light first.
void frrg_set_rock_states();  // sets texture, material and blending; call it once before drawing rocks
void frrg_render_rock(int type, const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                      int32_t y_angle, int32_t z_angle);
