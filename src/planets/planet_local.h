// planet_local.h: steps that the builders of bodies, airs and nebulae share.
#pragma once
#include "mesh/sys_design.h"

constexpr uint32_t PL_OBJECT_COLOUR = 0xdf0000;  // of the drawables of bodies and airs

// Puts that sphere into pl_temp_planet_mesh, scaled to the radius.
SDT_work_poly& pl_copy_sphere(const SDT_work_poly& sphere, double radius, const char* name);
void pl_set_texture(SDT_work_poly& mesh, int slot);
