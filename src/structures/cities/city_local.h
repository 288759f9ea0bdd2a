// city_local.h: the square grid on which settlements are laid out, and the functions that add buildings to
// it.
#pragma once
#include "structures/cities/city.h"

constexpr float FRBD_CELL = 2 * sdbd_unit_width;  // length of a cell's side
// A human settlement is built in levels, each as high as a storey. Level 0, the foundations, begins
// FRBD_GRID_HEIGHT + FRBD_HUMAN_LIFT above the centre of the site. The streets lie on top of level 0.
constexpr float FRBD_GRID_HEIGHT = 260, FRBD_HUMAN_LIFT = 140;
constexpr int FRBD_MAX_GRID = 48;  // greatest number of cells along a side of the grid

// The settlement that is being laid out
struct FRBDT_city_layout {
    FRBDT_city& city;
    MTT_vector origin;         // the planet's centre in the world
    MTT_vector centre;         // the centre of the site, relative to the planet's centre
    MTT_vector level_step;     // upwards, from one level of buildings to the next
    int32_t x_angle, y_angle;  // turn the grid so that it lies flat on the ground
    int size;                  // number of cells along a side of the grid
};
// The result is relative to the planet's centre. It lies one storey below the streets, in the middle of the
// cell. Only for human settlements.
MTT_vector frbd_det_grid_point(const FRBDT_city_layout& layout, int row, int column);
// Whether the cell lies on the ground of the settlement, which is round.
bool frbd_is_ground(const FRBDT_city_layout& layout, int row, int column);

// These functions add a building, whose position is relative to the planet's centre. They do nothing if there
// are already FRBD_MAX_BUILDINGS. The first function places an upright building, turned about the vertical by
// `heading`.
void frbd_add_building(const FRBDT_city_layout& layout, const MTT_vector& point, int32_t heading, int type,
                       uint8_t facing = FRBD_FACES_ALL);
void frbd_add_building(const FRBDT_city_layout& layout, FRBDT_building building);

// These functions add all buildings (and trains) of an alien settlement and of a human settlement.
void frbda1_layout_city(const FRBDT_city_layout& layout, bool town);
void frbdhm_layout_city(const FRBDT_city_layout& layout, bool town);

// An alien spire carries its disks on arms, three at each level.
constexpr float FRBD_ARM_REACH = 7 * sdbd_unit_width;  // from the axis of the spire to the centre of a disk
constexpr int FRBD_ARMS = 3;
constexpr int32_t FRBD_ARM_ANGLE = MT_TURN / FRBD_ARMS;
// Returns the vector from the axis of the spire to the end of an arm with this length. `heading` is the arm's
// direction around the axis; x_angle and y_angle are the angles at which the settlement stands on the planet.
MTT_vector frbd_det_arm(float length, int32_t heading, int32_t x_angle, int32_t y_angle);

void frbd_reset_city_water();  // removes all ponds
