// ring_machine.h: what the surface's loader and machine hand a ring over to. Others go through fractal.h.
#pragma once
#include "surface/ring/fractal_ring.h"

// A ring goes through these phases of the surface's, with work of its own.
constexpr FRT_phase FRRG_PHASE_COLOURS = FR_PHASE_DESIGNS, FRRG_PHASE_MODELS = FR_PHASE_CITIES,
                    FRRG_PHASE_ASTEROIDS = FR_PHASE_COLOUR, FRRG_PHASE_MERGE = FR_PHASE_FINISH_VERTICES;

extern std::span<FRRGT_asteroid> frrg_asteroids;  // made so far in the cycle under way
extern int frrg_near_face_count;                  // base faces that it began with

void frrg_load_fractal(PLT_planet& body);
void frrg_cull_sd_fractal_poly_faces();  // one step
void frrg_create_act_asteroids();        // those made become the active set
void frrg_forget_asteroids();            // and their fragments
void frrg_reposition(const MTT_vector& offset);
