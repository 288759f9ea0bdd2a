#include "surface/fractal.h"

PLT_planet* fr_planet;
uint8_t fr_planet_type;
bool fr_load_pending, fr_surface_active, frrg_ring_active;
int32_t fr_planet_salt;
bool fr_planet_water;
float fr_base_face_area, fr_min_view_radius;
FRT_fractal_poly *fr_fractal_poly_next, *fr_fractal_poly;
FRT_fractal_db* fr_fractal_db;
