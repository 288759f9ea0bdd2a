// layout_alien.cpp: lays out the settlements of aliens: a spire on three feet with a glass ring around it,
// and three disks at each level, which the spire carries on arms.
#include "structures/buildings/building_parts.h"
#include "structures/cities/city_local.h"

// Returns the point on the axis of the spire at this level. A level is as high as one piece of the spire.
static MTT_vector det_axis_point(const FRBDT_city_layout& layout, double level) {
    return mt_add_vector(layout.centre, layout.level_step, level);
}

// Returns the end of an arm that begins on the axis of the spire, at this level. `heading` is its direction.
static MTT_vector det_arm_point(const FRBDT_city_layout& layout, double level, float length,
                                int32_t heading) {
    return det_axis_point(layout, level) + frbd_det_arm(length, heading, layout.x_angle, layout.y_angle);
}

// Stacks the pieces of the spire.
static void frbda1_add_spire(const FRBDT_city_layout& layout) {
    constexpr double LOWEST = 0.3;  // level of the lowest piece, which the feet hold above the ground
    for (int k = 0; k < layout.city.spire_height; ++k)
        frbd_add_building(layout, det_axis_point(layout, k + LOWEST), 0, SDBD_SPIRE);
}

// Adds the three feet of the spire in the middle of an alien settlement, and a glass ring around the spire.
static void frbda1_add_ring(const FRBDT_city_layout& layout) {
    constexpr double FEET = 0.2, RING = 0.8;  // heights of the feet and the ring; 1 is one piece of the spire
    // The feet touch the spire, whose radius is sdbd_elevator_radius. They stand below the arms that carry
    // the lowest disks, in the same three directions.
    for (int32_t heading = 0; heading < MT_TURN; heading += FRBD_ARM_ANGLE)
        frbd_add_building(layout, det_arm_point(layout, FEET, sdbd_elevator_radius, heading), heading,
                          SDBD_SPIRE_FOOT);
    // The ring consists of eight arcs.
    for (int32_t heading = 0; heading < MT_TURN; heading += MT_TURN / 8) {
        FRBDT_building arc = {det_axis_point(layout, RING),
                              layout.x_angle,
                              layout.y_angle,
                              heading,
                              SDBD_SPIRE_RING,
                              FRBD_FACES_ALL};
        // The arcs are models from space stations, where a ring turns around the y axis. In a settlement, z
        // is the vertical axis: without this quarter turn, the ring would stand on its edge.
        mt_combine_rotations(90'000, 0, 0, arc.x_angle, arc.y_angle, arc.z_angle);
        frbd_add_building(layout, arc);
    }
}

// An alien settlement is a spire that carries disks on arms, in tiers of three. Adds this many tiers; every
// second tier is turned by half a turn. A spire that doesn't reach up to a space station also has a disk on
// its top. A level is the height of one piece of the spire, and of one tier.
static void frbda1_add_tiers(const FRBDT_city_layout& layout, int tiers) {
    constexpr double LOWEST = 1.8;  // level of the lowest tier
    constexpr double TOP = 1.5;     // the disk on top of the spire lies at the level `tiers` + TOP
    for (int tier = 0; tier < tiers; ++tier)
        for (int k = 0; k < FRBD_ARMS; ++k) {
            const double level = tier + LOWEST;
            const int32_t heading = mt_wrap_angle(tier * 180'000 + k * FRBD_ARM_ANGLE);
            frbd_add_building(layout, det_axis_point(layout, level), heading, SDBD_SPIRE_ARM);
            constexpr int32_t GARDEN_OUTWARDS = 135'000;  // turns the garden of a disk away from the spire
            frbd_add_building(layout, det_arm_point(layout, level, FRBD_ARM_REACH, heading),
                              mt_wrap_angle(heading + GARDEN_OUTWARDS),
                              // Of the tiers, only the highest has landing pads on its disks.
                              tier == tiers - 1 ? SDBD_TOP_DISK : SDBD_STEM_DISK);
        }
    if (!layout.city.port) frbd_add_building(layout, det_axis_point(layout, tiers + TOP), 0, SDBD_TOP_DISK);
}

// Adds all buildings of an alien settlement. Towns have disks at two levels, cities at three.
void frbda1_layout_city(const FRBDT_city_layout& layout, bool town) {
    frbda1_add_spire(layout);
    frbda1_add_ring(layout);
    frbda1_add_tiers(layout, town ? 2 : 3);
}
