// fractal.h: the surface of the planet that the player is near: loading it, and the state that all share.
//
// surface/ is the ground under the player. Begin here; fractal_machine.cpp builds it phase by phase,
// fractal_query.h says how high it is, and drawing/fractal_render.cpp is the order of its picture.
// Near the ring of a gas giant, ring/ works in its place.
//
// A load copies the planet's model into the base mesh. Then, a step each frame and for as long as the player
// stays, cycle after cycle takes the base faces within his horizon into the active mesh, splits them up to
// four times, places what stands on them, and shows all that at once.
#pragma once
#include <cstddef>
#include <cstdint>

#include "galaxy/star_system.h"
#include "surface/fractal_mesh.h"

enum FRT_phase : uint8_t {
    // once after a load
    FR_PHASE_DESIGNS,  // of plants, animals and clouds; the places of settlements
    FR_PHASE_CITIES,
    FR_PHASE_PICTURE,  // of the whole planet
    FR_PHASE_MARKS,    // volcanoes and settlements on it
    FR_PHASE_UPLOAD,
    // the cycle
    FR_PHASE_CULL,  // the steady phase, between two cycles
    FR_PHASE_CLEAR_NORMALS,
    FR_PHASE_GROUPS,
    FR_PHASE_TESSELLATE,
    FR_PHASE_COLOUR,  // from here on the active mesh is whole
    FR_PHASE_NORMALS,
    FR_PHASE_WINDOW_PICTURE,  // a sharper picture of what lies within the horizon, by the player's setting
    FR_PHASE_WINDOW_MARKS,
    FR_PHASE_WINDOW_UPLOAD,
    FR_PHASE_VEGETATION,
    FR_PHASE_ANIMALS,
    FR_PHASE_ACTIVE_ANIMALS,
    FR_PHASE_SETTLE,  // waits until the cycle has taken 50 steps
    FR_PHASE_PUBLISH,
};

// ---- what is loaded. Only surface/ writes these.
extern PLT_planet* fr_planet;     // whose surface or ring; null none
extern uint8_t fr_planet_type;    // its type
extern bool fr_load_pending;      // from a load until its first cycle ends
extern bool fr_surface_active;    // from then on: the surface is shown, and queries answer
extern bool frrg_ring_active;     // an asteroid ring is shown in its place
extern int32_t fr_planet_salt;    // Hipparcos number + 8,192 x body number: seeds what varies
extern bool fr_planet_water;      // it may have seas or lava
extern float fr_base_face_area;   // mean area of a base face
extern float fr_min_view_radius;  // however low the player is, the ground reaches so far

extern FRT_fractal_poly* fr_fractal_poly_next;  // the base mesh: the whole planet
extern FRT_fractal_poly* fr_fractal_poly;       // the active mesh; its origin and angles always hold
extern FRT_fractal_db* fr_fractal_db;           // its work tables

// ---- the cycle under way
extern FRT_phase fr_fractal_state;
constexpr int FR_BASE_LEVEL = 2, FR_FINEST_LEVEL = 6;
extern int fr_subdiv_level;        // the first after the cull, one more after each split
extern int fr_shown_level;         // that of the surface that is shown
extern int fr_shown_face_count;    // and its faces
extern float fr_level_area;        // mean area of a face at fr_subdiv_level
extern int fr_faces_before_split;  // the last one: face j has its corner children from this + 3 j on
extern MTT_vector fr_view_pos;     // from where the cull looked, in the world
extern int32_t fr_view_angles[3];  // from there to the planet's centre
extern float fr_view_radius;       // of its horizon
extern float fr_split_grown;       // how far the last split is drawn, 0 to 1
extern uint32_t fr_cycle_count;    // how many have been shown since start-up
// So long the relief of a new surface takes to come out of the ball.
constexpr uint32_t FR_GROWING_FRAMES = 33;
extern uint32_t fr_shown_frame;  // main_frame_count when the first one after the load was

void fr_init();  // start-up: the pools

bool fr_has_ground(const PLT_planet& body);  // suns and gas giants have none
// Loads the body's surface, or its ring, in place of any other. The machine builds it over the next frames.
void fr_load_fractal(PLT_planet& body);
void fr_leave_fractal();                       // none is shown or loaded any more
void fr_reposition(const MTT_vector& offset);  // with the floating origin

// ---- the machine
void frsd_cull_sd_fractal_poly_faces();  // one step, once a frame
void fr_complete_fractal_state();        // steps to the end of the cycle
// Builds the surface at once behind the loading box, its picture too: from FR_PHASE_DESIGNS after a saved
// game is loaded, from FR_PHASE_CULL after a change of settings. Without a surface it does nothing.
void fr_execute_fractal_state(FRT_phase start);
void fr_format_fractal_stats(char* text, size_t size);  // between two cycles; else the text stays
