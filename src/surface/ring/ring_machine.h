// ring_machine.h: functions with which fractal.cpp and the surface builder load and build a ring. Code
// outside surface/ calls the functions in fractal.h instead.
#pragma once
#include "surface/ring/fractal_ring.h"

// Phases in which a ring's asteroids are created. Like the phases of the ground, they are stored in
// fr_fractal_state. They use the numbers of phases that a ring doesn't have.
constexpr FRT_phase FRRG_PHASE_COLOURS = FR_PHASE_DESIGNS;  // once after a ring was loaded: reads its colours
constexpr FRT_phase FRRG_PHASE_MODELS = FR_PHASE_CITIES;    // then, once: creates the shapes of its asteroids
// The next two phases are repeated again and again, because the player moves on.
constexpr FRT_phase FRRG_PHASE_ASTEROIDS = FR_PHASE_COLOUR;       // creates the asteroids near the player
constexpr FRT_phase FRRG_PHASE_MERGE = FR_PHASE_FINISH_VERTICES;  // replaces the old asteroids by the new

extern std::span<FRRGT_asteroid> frrg_asteroids;  // new asteroids, which aren't shown yet
// How many faces of the ring's model are near the player. Only tests and tools read this.
extern int frrg_near_face_count;

void frrg_load_fractal(PLT_planet& body);
void frrg_cull_sd_fractal_poly_faces();  // does one frame's share of creating the asteroids
void frrg_create_act_asteroids();        // shows the asteroids in frrg_asteroids instead of the old ones
void frrg_forget_asteroids();            // removes all asteroids and fragments
void frrg_reposition(const MTT_vector& offset);  // moves all asteroids when the floating origin moves
