// city_collision.h: keeps ships out of the domes, landing bases and buildings of the loaded surface. Wrecks
// that touch a landing base or a building are destroyed.
#pragma once

struct FRBDT_city;
struct HWSHT_ship;

// Called once a tick, for all ships that aren't distant.
void cobd_det_ship_city_collision();

// Shapes as which cobd_det_ship_city_building_collision can treat a building
enum COBDT_mechanism {
    COBD_CYLINDER,  // an upright cylinder
    COBD_BOX,
    COBD_SPHERES,      // the spheres that cover the building's components
    COBD_BULGING_BOX,  // a box that is wider in the middle than at its upper and lower end
};
// Pushes a ship out of the buildings of a settlement, as if all of them had the shape `mechanism`, a
// COBDT_mechanism. Returns whether the ship touched a building. Only tests call this: the game uses the shape
// that belongs to each building type.
bool cobd_det_ship_city_building_collision(HWSHT_ship& ship, const FRBDT_city& city, int mechanism,
                                           float half_width, float half_height);
