// fractal_local.h: functions and variables for building a surface. Only for files in surface/.
#pragma once
#include <functional>

#include "device/picture/painted_slots.h"
#include "planets/texture/texture_sphere.h"
#include "surface/fractal.h"

// Makes `body` the loaded planet (fr_planet), and moves both meshes to its position. Empties the active mesh:
// it has to be built for the new planet.
void fr_set_planet(PLT_planet& body);
// Call this after loading a planet: starts the surface builder again with its first phase, and removes
// plants, animals, clouds, lightning and cities.
void fr_restart_builder();

// ---- textures of the ground (fractal_picture.cpp)
// One texture shows the whole planet. If the player's settings ask for it, a sharper texture of the part
// within the horizon (a close-up) is painted each time the ground is built. There are two close-ups: one is
// shown while the other is being painted.
constexpr int FR_PLANET_TEXTURE_SLOT = BM_GROUND, FR_FIRST_CLOSE_UP_SLOT = BM_GROUND_CLOSE_UPS.first;
constexpr int FR_SHADES = 10;  // rows of fr_colour_table

extern TXT_generator fr_surface_text_gen;  // noise generator of the planet: makes both heights and textures
extern TXT_noise_table* fr_noise_table;    // the generator's table of random numbers
// Each row has the planet's colours by height, a little changed at random. The rows get darker from first to
// last.
extern uint32_t (*fr_colour_table)[TX_PALETTE];
// The ground that is being built gets a texture of this part of the planet. {} is the whole planet.
extern TXT_sphere_map fr_texture_area;
extern int fr_shown_texture_slot;  // slot of the texture with which the ground is drawn now
extern uint32_t fr_beach_colour;   // 0x00RRGGBB

void fr_init_texture_pools();    // start-up
void fr_init_surface_texture();  // prepares the noise generator and the palette for fr_planet
// Returns whether the player's settings ask for close-ups, and there is memory for both.
bool fr_can_paint_close_ups();
bool fr_cycle_has_close_up();  // whether the ground that is being built gets a close-up
// Computes the texture coordinates (0 to 1) of a direction from the planet's centre. The texture in `slot`
// shows this area of the planet.
void fr_det_texture_coords(const MTT_vector& direction, const TXT_sphere_map& area, int slot,
                           float coords[2]);
// Corrects a face's coordinates on the texture of the whole planet, if the face lies at a pole, or where the
// left and right edge of the texture meet.
void fr_unwrap_texture_coords(float coords[3][2]);
// Paints about this many texels, from `row` on, and sets `row` to the next row that isn't painted yet.
// Returns true when the texture is complete.
bool frsd_paint_texture(int slot, const TXT_sphere_map& area, uint32_t& row, uint32_t texels);
void frsd_paint_sites();  // paints all volcanoes and settlements into the texture of the whole planet
// Paints the volcanoes and settlements within the horizon into a close-up.
void frsd_paint_window_sites(int slot);
void frsd_send_texture(int slot);  // sends the finished texture to the graphics card

// ---- choosing the faces around the player (fractal_cull.cpp)
// The planet's model consists of coarse faces, the base faces. The ground begins as a copy of those within
// the horizon.
extern int fr_copied_face_count;      // number of base faces that have been copied
extern MTT_vector fr_nearest_corner;  // a corner of the base face nearest to the player
// Begins to build the ground around the viewer: copies the coarse faces within the horizon.
void frsd_cull_base_faces(const MTT_vector& viewer);
// Copies a vertex of the planet's or ring's model into the mesh that is being built, unless it is there
// already. Returns the index of the copy.
int fr_copy_base_vertex(int base_vertex);
void frsd_group_faces();  // divides the base faces into the groups that are drawn together

// ---- splitting (fractal_tessellate.cpp). A split takes two frames: one for the midpoints, one for the new
// faces.
// Returns whether the faces that are being built can be split once more, and aren't at this detail level yet.
bool fr_can_split(int finest_level);
void frts_subdivide_all_verts();  // adds a midpoint to every edge of the ground that is being built
// Splits all faces into four. `level` is their detail level before the split.
void frts_split_faces(int level);
// Returns the height value of the ground in the direction `up` from the planet's centre, as the planet's
// noise (a random pattern) has it: without settlements, craters and volcanoes.
float frts_det_natural_height(const MTT_vector& up);
// Adds the midpoint of the edge from a to b, at its natural height. Does nothing if the edge has its midpoint
// already.
void frts_subdivide_vert(const FRT_face& face, int a, int b);
void frts_subdivide_face_verts(const FRT_face& face);  // calls frts_subdivide_vert for all three edges
// Sets the midpoint of an edge to a height value, changed at random by up to half of `jitter` either way but
// never above `ceiling`. Adds the midpoint if there is none; otherwise replaces its height.
void frts_subdivide_vert_level(const FRT_face& face, int a, int b, float level, float jitter, float ceiling);
// Lowers the midpoint of an edge if the midpoint lies farther than `radius` from the planet's centre.
void frts_lower_vert(const FRT_face& face, int a, int b, double radius);
// Sets the level of water or lava over a vertex. Where the ground is dry, the level lies below it. `radius`
// is the ground's distance from the planet's centre.
void frts_set_water_vert(const FRT_face& face, int vertex, float radius);

// ---- settlements, craters and volcanoes (fractal_sites.cpp)
// Distance of the lava from the planet's centre, for the volcano whose faces are just being split into finer
// ones
extern float fr_lava_level;
void frts_init_sites();    // start-up
void frts_create_sites();  // creates the records of all craters and volcanoes around the player
void frtsct_subdivide_city_vertices(int face);    // adds midpoints to the edges of a face under a settlement
void frtscr_subdivide_crater_vertices(int face);  // adds midpoints to the edges of a crater's face
void frts_subdivide_volcano_vertices(int face);   // adds midpoints to the edges of a volcano's face
void frts_publish_volcanoes();                    // shows the new volcanoes: copies them to fr_volcanoes_done

// A corner of the ground under a settlement
struct FRT_site_corner {
    MTT_vector direction;  // from the planet's centre
    float height;          // height value: about 0 to 1, the sea's level is 0.5
    bool shaped;           // true if the ground was levelled or lowered here, instead of following the noise
};
// Calls `visit` for each small triangle of the settlement's ground that was levelled or lowered, for painting
// it into the planet's texture.
void frtsct_visit_ground(int settlement, const std::function<void(const FRT_site_corner (&)[3])>& visit);

// ---- colours (fractal_colour.cpp)
// Computes the face's normal, its grain (the fine structure of the ground), and the colours of its water.
// Adds the normal to those of the face's corners.
void frts_colour_face(int face);
// Returns the texture coordinates (each 0 or 1) of a face's three corners in a square texture. Each face
// shows half of the square. Its orientation says which half, and whether it is mirrored.
const uint8_t (&frts_det_square_corners(int orientation))[3][2];

// ---- queries (fractal_query.cpp)
void fr_init_queries();    // start-up
void fr_publish_ground();  // copies the finished ground. Queries use this copy until the next call
