// planet_sphere.h: the spheres that all models of bodies start as, and the coronas of suns. Made at start-up.
#pragma once
#include "mesh/sys_design.h"

constexpr float PL_SPHERE_RADIUS = 20;
extern SDT_work_poly *pl_tiny_planet_mesh,  // 32 vertices: debris
    *pl_small_planet_mesh,                  // 122: asteroids
    *pl_medium_planet_mesh,                 // 1,026: gas giants, suns, airs, nebulae
    *pl_large_planet_mesh,                  // 4,098: solid planets
    *pl_temp_planet_mesh;                   // scratch of whoever builds a body

void pl_init();  // their memory
void pl_create_planet_models();
// Puts that sphere into pl_temp_planet_mesh, scaled to the radius.
SDT_work_poly& pl_copy_sphere(const SDT_work_poly& sphere, double radius, const char* name);
void pl_set_texture(SDT_work_poly& mesh, int slot);
void pl_convert_sphere(SDT_work_poly& mesh, uint16_t& row);  // pl_convert_body without its finer poles

// Coronas are bursts of thin spikes around the origin, about as long as 1. Poly Table rows.
extern uint16_t pl_sun_corona, pl_star_corona;  // of the sun; of the stars on the galactic map
void pl_create_coronas();
void pl_animate_coronas();  // lets the spikes of both swing, once a frame
