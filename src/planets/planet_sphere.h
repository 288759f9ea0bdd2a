// planet_sphere.h: the spheres from which all models of bodies are made, and the coronas of suns. Spheres and
// coronas are built at start-up.
#pragma once
#include "mesh/sys_design.h"

constexpr float PL_SPHERE_RADIUS = 20;      // radius of the four spheres below
extern SDT_work_poly *pl_tiny_planet_mesh,  // 32 vertices, for debris
    *pl_small_planet_mesh,                  // 122 vertices, for asteroids
    *pl_medium_planet_mesh,                 // 1,026 vertices, for gas giants, suns, air and nebulae
    *pl_large_planet_mesh;                  // 4,098 vertices, for planets with solid ground
extern SDT_work_poly* pl_temp_planet_mesh;  // the model of the body that is being built now

void pl_init();                  // allocates the memory for pl_tiny_planet_mesh to pl_temp_planet_mesh
void pl_create_planet_models();  // builds the spheres pl_tiny_planet_mesh to pl_large_planet_mesh
// Copies a sphere into pl_temp_planet_mesh, scales the copy to this radius, and returns it.
SDT_work_poly& pl_copy_sphere(const SDT_work_poly& sphere, double radius, const char* name);
void pl_set_texture(SDT_work_poly& mesh, int slot);  // gives all faces the texture in this slot
// Converts a sphere from a working model into a finished model, which can be drawn. Frees the old model in
// this `row` of the Poly Table, and sets `row` to the row of the new one.
void pl_convert_sphere(SDT_work_poly& mesh, uint16_t& row);

// Coronas are thin spikes of light in random directions from the origin, about 1 long. These two variables
// hold the rows of the sun's corona, and of the corona of stars on the galactic map, in the Poly Table.
extern uint16_t pl_sun_corona, pl_star_corona;
void pl_create_coronas();
void pl_animate_coronas();  // makes the spikes of both coronas longer and shorter; call once a frame
