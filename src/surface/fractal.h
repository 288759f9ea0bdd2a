// fractal.h: loads the surface of a planet near the player, and holds the state that all of surface/ shares.
//
// surface/ is the ground under the player. Begin here; fractal_machine.cpp builds the surface phase by phase,
// fractal_query.h tells how high it is, and drawing/fractal_render.cpp draws it. Near the ring of a gas
// giant, ring/ does all this with asteroids instead.
//
// There are two meshes. The base mesh is a copy of the planet's whole model, made when the surface is loaded.
// The active mesh is the part of the planet within the player's horizon, in fine detail. It is built again
// and again, in cycles of many frames. Each cycle copies the base faces within the horizon into the active
// mesh, splits them up to four times, and places plants and animals on them. Then the new surface replaces
// the one that was shown.
#pragma once
#include <cstddef>
#include <cstdint>

#include "galaxy/star_system.h"
#include "surface/fractal_mesh.h"

// Phases of building a surface, in order. Each takes one frame or more.
enum FRT_phase : uint8_t {
    // ---- once after loading
    FR_PHASE_DESIGNS,       // creates designs of plants, animals and clouds; positions the settlements
    FR_PHASE_CITIES,        // builds the cities
    FR_PHASE_PAINT_PLANET,  // paints a texture of the whole planet
    FR_PHASE_PAINT_SITES,   // paints volcanoes and settlements into this texture
    FR_PHASE_SEND_TEXTURE,  // sends the texture to the graphics card
    // ---- the phases of a cycle
    FR_PHASE_CYCLE_START,      // copies the planet's coarse faces within the horizon
    FR_PHASE_CLEAR_NORMALS,    // sets all vertex normals to 0
    FR_PHASE_GROUPS,           // divides the faces into groups that are drawn together
    FR_PHASE_TESSELLATE,       // splits the faces
    FR_PHASE_COLOUR,           // colours the faces. From this phase on, all faces have been split
    FR_PHASE_FINISH_VERTICES,  // computes the vertices' normals and texture coordinates
    // The next three phases are skipped unless the player's settings ask for a sharper texture (a close-up).
    FR_PHASE_PAINT_CLOSE_UP,        // paints a sharper texture of the part within the horizon
    FR_PHASE_PAINT_CLOSE_UP_SITES,  // paints volcanoes and settlements into this sharper texture
    FR_PHASE_SEND_CLOSE_UP,         // sends the sharper texture to the graphics card

    FR_PHASE_VEGETATION,      // places the trees
    FR_PHASE_ANIMALS,         // places the animals
    FR_PHASE_ACTIVE_ANIMALS,  // replaces the old animals by the new ones
    FR_PHASE_WAIT,            // waits until 50 frames have passed since FR_PHASE_CYCLE_START
    FR_PHASE_SHOW,            // shows the new ground
};

// ---- what is loaded. Only the code in surface/ changes these variables.
extern PLT_planet* fr_planet;  // planet whose surface or ring is loaded, null if none is
extern uint8_t fr_planet_type;
extern bool fr_load_pending;      // true from loading a planet until its ground or ring is complete
extern bool fr_surface_active;    // true while a surface is shown and can be queried
extern bool frrg_ring_active;     // true while an asteroid ring is shown instead of a surface
extern int32_t fr_planet_salt;    // random seed of the planet: Hipparcos number + 8,192 x body number
extern bool fr_planet_water;      // true if the planet may have seas or lava
extern float fr_base_face_area;   // mean area of a face of the planet's model, before any split
extern float fr_min_view_radius;  // the ground reaches at least this far from the player, in world units

extern FRT_fractal_poly* fr_fractal_poly_next;  // the base mesh: the whole planet, in coarse faces
// The active mesh: the ground around the player, in fine faces. Its origin and angles are always up to date.
extern FRT_fractal_poly* fr_fractal_poly;
extern FRT_fractal_db* fr_fractal_db;  // tables for building the active mesh

// ---- the present cycle
// The next phase to do. FR_PHASE_CYCLE_START means that no ground is being built: the next frame begins to
// build it again.
extern FRT_phase fr_fractal_state;
constexpr int FR_BASE_LEVEL = 2, FR_FINEST_LEVEL = 6;  // detail levels: unsplit faces; faces split four times
extern int fr_subdiv_level;  // detail level of the ground that is being built: 1 more after each split
extern int fr_shown_level;   // detail level of the surface that is shown
extern int fr_shown_face_count;
extern float fr_level_area;  // mean area of a face at fr_subdiv_level; at present nothing reads it
// Number of faces before the last split, which made four faces of each. The middle one of the four kept the
// old index; fr_det_child_face returns those of the others.
extern int fr_faces_before_split;
extern MTT_vector fr_view_pos;     // position in the world around which the ground is being built
extern int32_t fr_view_angles[3];  // direction from fr_view_pos to the planet's centre
extern float fr_view_radius;       // radius of the circle that the horizon forms around the player
// How far new hills have risen after the ground became finer: 0 flat, 1 full height
extern float fr_split_growth;
extern uint32_t fr_cycle_count;  // how often ground or asteroids have been built since start-up
// After loading, mountains rise out of the smooth planet within this many frames.
constexpr uint32_t FR_GROWING_FRAMES = 33;
extern uint32_t fr_shown_frame;  // main_frame_count when the surface was first shown

void fr_init();  // start-up: allocates the pools for the ground and all that is on it (for rings: frrg_init)

bool fr_has_ground(const PLT_planet& body);  // false for suns, gas giants and all bodies with a ring
// Unloads the old surface or ring, and loads that of `body`. The surface is built in the next frames. Loads
// nothing if the body has neither ground nor a ring.
void fr_load_fractal(PLT_planet& body);
void fr_leave_fractal();  // unloads the surface or ring, with its animals, cities and asteroids
void fr_reposition(const MTT_vector& offset);  // moves everything by `offset` when the floating origin moves

// ---- building the surface
// Call this once a frame. In spite of its name, it does a little of the work that builds the ground around
// the player or the asteroids of a ring, and a little for the grass and small plants near the camera.
void frsd_cull_sd_fractal_poly_faces();
// Completes the ground that is being built, immediately. If no ground is being built, builds it again. If the
// planet has just been loaded, completes only what comes before the first ground: the designs of plants and
// animals, the cities, and the planet's texture.
void fr_complete_fractal_state();
// Builds the whole surface immediately, and shows a loading box while it works. `start` is FR_PHASE_DESIGNS
// after loading a saved game: then the planet's plants, animals and cities are created again, too. After a
// change of the settings it is FR_PHASE_CYCLE_START. Does nothing if no surface is loaded.
void fr_execute_fractal_state(FRT_phase start);
// Writes some numbers about the surface to `text`: detail level, vertices, faces, radius of the horizon, draw
// calls. Leaves `text` as it is while ground is being built. At present nothing calls this function.
void fr_format_fractal_stats(char* text, size_t size);
