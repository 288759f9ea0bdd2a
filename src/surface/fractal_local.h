// fractal_local.h: what the steps of the surface's machine hand to each other.
#pragma once
#include <functional>

#include "device/picture/painted_slots.h"
#include "planets/texture/texture_sphere.h"
#include "surface/fractal.h"

// With each load: the body is fr_planet, and both meshes stand where it does. The active one is empty.
void fr_set_planet(PLT_planet& body);

// ---- pictures (fractal_picture.cpp): one of the whole planet, and two windows that take turns
constexpr int FR_PLANET_TEXTURE_SLOT = BM_GROUND, FR_FIRST_CLOSE_UP_SLOT = BM_GROUND_CLOSE_UPS.first;
constexpr int FR_SHADES = 10;

extern TXT_generator fr_surface_text_gen;  // of heights and pictures alike
extern TXT_noise_table* fr_noise_table;
extern uint32_t (*fr_colour_table)[TX_PALETTE];  // FR_SHADES rows: the palette, ever darker and with noise
extern TXT_sphere_map fr_texture_area;           // what this cycle's picture shows
extern int fr_shown_texture_slot;                // slot of the picture that goes with the surface shown
extern uint32_t fr_beach_colour;                 // 0x00RRGGBB

void fr_init_texture_pools();    // start-up
void fr_init_surface_texture();  // for fr_planet
bool fr_can_paint_close_ups();   // by the player's setting
bool fr_cycle_has_close_up();    // this cycle does
// Where a direction lies on the picture, 0 to 1.
void fr_det_texture_coords(const MTT_vector& direction, const TXT_sphere_map& map, int slot, float coords[2]);
// The same for a face on the whole planet's picture: none reaches across the seam, and poles have a place.
void fr_unwrap_texture_coords(float coords[3][2]);
// Paints so many texels from that row on; true when the picture is whole.
bool frsd_paint_texture(int slot, const TXT_sphere_map& map, uint32_t& row, uint32_t texels);
void frsd_paint_sites();                 // volcanoes and settlements, on the whole planet's picture
void frsd_paint_window_sites(int slot);  // those within the horizon, on this cycle's window
void frsd_send_texture(int slot);

// ---- the cull (fractal_cull.cpp)
extern int fr_kept_face_count;        // of the base mesh
extern MTT_vector fr_nearest_corner;  // a corner of the nearest of them: the middle of the first group
void frsd_cull_base_faces(const MTT_vector& viewer);
int fr_copy_base_vertex(int base_vertex);  // once; returns its number in the active mesh
void frsd_group_faces();

// ---- splitting (fractal_tessellate.cpp). A level takes two steps.
void frts_subdivide_all_verts();  // every edge gets its midpoint
void frts_split_faces(int level);
void frts_subdivide_vert(const FRT_face& face, int a, int b);  // by the planet's noise, unless it has one
void frts_subdivide_face_verts(const FRT_face& face);
// At a height value give or take half the jitter, but not above the ceiling, whatever it had before.
void frts_subdivide_vert_level(const FRT_face& face, int a, int b, float level, float jitter, float ceiling);
void frts_lower_vert(const FRT_face& face, int a, int b, double radius);   // a midpoint, down to that radius
void frts_set_water_vert(const FRT_face& face, int vertex, float radius);  // of the ground there

// ---- settlements, craters and volcanoes (fractal_sites.cpp)
extern float fr_lava_level;  // radius, in the volcano being split
void frts_init_sites();      // start-up
void frts_create_sites();    // records for the craters and volcanoes that the cull has kept
void frtsct_subdivide_city_vertices(int face);
struct FRT_site_corner {
    MTT_vector direction;
    float height;
    bool shaped;  // it doesn't follow the planet's noise
};
// The settlement's ground, triangle by triangle, where it was shaped.
void frtsct_visit_ground(int settlement, const std::function<void(const FRT_site_corner (&)[3])>& visit);
void frtscr_subdivide_crater_vertices(int face);
void frts_subdivide_volcano_vertices(int face);
void frts_publish_volcanoes();

// ---- colours (fractal_colour.cpp)
void frts_colour_face(int face);
// For each corner of a face with that orientation, its corner of a square: 0 or 1 across, and down.
const uint8_t (&frts_det_square_corners(int orientation))[3][2];

// ---- queries (fractal_query.cpp)
void fr_init_queries();    // start-up
void fr_publish_ground();  // they answer from the active mesh as it is now

void fr_restart_builder();  // with each load
