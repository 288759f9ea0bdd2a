// planet_local.h: what the builders of bodies, airs and nebulae share.
#pragma once
#include "planets/planet_sphere.h"

constexpr uint32_t PL_OBJECT_COLOUR = 0xdf0000;  // of the drawables of bodies and airs
