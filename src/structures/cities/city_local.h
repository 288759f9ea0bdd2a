// city_local.h: the grid that settlements are laid out on, and the two styles.
#pragma once
#include "structures/cities/city.h"

constexpr float FRBD_CELL = 2 * sdbd_unit_width;
// The ground of a site is levelled up to 530 above its centroid; human streets lie above that.
constexpr float FRBD_GRID_HEIGHT = 260, FRBD_HUMAN_LIFT = 140;
constexpr int FRBD_MAX_GRID = 48;  // cells a side

// A square of cells around a settlement's centre. Points are relative to the planet's centre.
struct FRBDT_city_layout {
    FRBDT_city& city;
    MTT_vector origin;  // the planet's centre in the world
    MTT_vector centre;
    MTT_vector level_step;  // from one level to the next
    int32_t x_angle, y_angle;
    int size;  // cells a side
};
MTT_vector frbd_det_grid_point(const FRBDT_city_layout& layout, int row, int column);  // on a human level 0
bool frbd_is_ground(const FRBDT_city_layout& layout, int row, int column);  // inside the settlement

// Both do nothing when the pool is full. The first turns it about the vertical.
void frbd_add_building(const FRBDT_city_layout& layout, const MTT_vector& point, int32_t heading, int type,
                       uint8_t facing = FRBD_FACES_ALL);
void frbd_add_building(const FRBDT_city_layout& layout, FRBDT_building building);

void frbda1_layout_city(const FRBDT_city_layout& layout, bool town);
void frbdhm_layout_city(const FRBDT_city_layout& layout, bool town);

constexpr float FRBD_ARM_REACH = 7 * sdbd_unit_width;  // from an alien spire to the middle of its disks
constexpr int FRBD_ARMS = 3;
constexpr int32_t FRBD_ARM_ANGLE = MT_TURN / FRBD_ARMS;
// So far from the axis in that direction, on a settlement that is turned by the two other angles.
MTT_vector frbd_det_arm(float length, int32_t heading, int32_t x_angle, int32_t y_angle);

void frbd_reset_city_water();
