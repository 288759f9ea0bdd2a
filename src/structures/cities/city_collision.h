// city_collision.h: keeps ships out of the domes, landing bases and buildings of the surface that is shown.
// A wreck that meets a landing base or a building breaks.
#pragma once

struct FRBDT_city;
struct HWSHT_ship;

void cobd_det_ship_city_collision();  // a step of the collision pass

// In place of each type's own shape, one for all buildings of a settlement. The pass doesn't use them.
enum COBDT_mechanism {
    COBD_CYLINDER,  // upright
    COBD_BOX,
    COBD_SPHERES,  // those of the ship's components against those of the building's parts
    COBD_WAISTED_BOX,
};
bool cobd_det_ship_city_building_collision(HWSHT_ship& ship, const FRBDT_city& city, int mechanism,
                                           float half_width, float half_height);
