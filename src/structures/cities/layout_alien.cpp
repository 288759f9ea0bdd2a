// layout_alien.cpp: lays out the settlements of aliens: a spire on three feet with a glass ring around it,
// and three disks at each level, which the spire carries on arms.
#include "structures/buildings/building_parts.h"
#include "structures/cities/city_local.h"

// Levels count from the centre of the site. A level is as high as one piece of the spire.
static MTT_vector det_axis_point(const FRBDT_city_layout& layout, double level) {
    return mt_add_vector(layout.centre, layout.level_step, level);
}

static MTT_vector det_arm_point(const FRBDT_city_layout& layout, double level, float length,
                                int32_t heading) {
    return det_axis_point(layout, level) + frbd_det_arm(length, heading, layout.x_angle, layout.y_angle);
}

static void frbda1_add_spire(const FRBDT_city_layout& layout) {
    constexpr double LOWEST = 0.3;  // level of the lowest piece, which stands on three feet
    for (int k = 0; k < layout.city.spire_height; ++k)
        frbd_add_building(layout, det_axis_point(layout, k + LOWEST), 0, SDBD_SPIRE);
}

static void add_feet(const FRBDT_city_layout& layout) {
    constexpr double LEVEL = 0.2;
    for (int32_t heading = 0; heading < MT_TURN; heading += FRBD_ARM_ANGLE)
        frbd_add_building(layout, det_arm_point(layout, LEVEL, sdbd_elevator_radius, heading), heading,
                          SDBD_SPIRE_FOOT);
}

// The ring lies around the foot of the spire, and consists of eight arcs.
static void frbda1_add_ring(const FRBDT_city_layout& layout) {
    constexpr double LEVEL = 0.8;
    for (int32_t heading = 0; heading < MT_TURN; heading += MT_TURN / 8) {
        FRBDT_building arc = {det_axis_point(layout, LEVEL),
                              layout.x_angle,
                              layout.y_angle,
                              heading,
                              SDBD_SPIRE_RING,
                              FRBD_FACES_ALL};
        // The model of an arc stands on its edge: lay it flat.
        mt_combine_rotations(90'000, 0, 0, arc.x_angle, arc.y_angle, arc.z_angle);
        frbd_add_building(layout, arc);
    }
}

static void add_arm_with_disk(const FRBDT_city_layout& layout, double level, int32_t heading,
                              SDBDT_type disk) {
    constexpr int32_t GARDEN_OUTWARDS = 135'000;  // turns the garden of the disk away from the spire
    frbd_add_building(layout, det_axis_point(layout, level), heading, SDBD_SPIRE_ARM);
    frbd_add_building(layout, det_arm_point(layout, level, FRBD_ARM_REACH, heading),
                      mt_wrap_angle(heading + GARDEN_OUTWARDS), disk);
}

static void frbda1_add_tiers(const FRBDT_city_layout& layout, int tiers) {
    // Levels. Landing pads lie on these disks, so add_alien_pads in city_placement.cpp has the same heights.
    constexpr double LOWEST_TIER = 1.8;
    constexpr double TOP_DISK = 1.5;
    for (int tier = 0; tier < tiers; ++tier)
        for (int k = 0; k < FRBD_ARMS; ++k) {
            const int32_t half_turns = tier * 180'000;  // puts each disk between two disks of the tier below
            const bool highest = tier == tiers - 1;  // in cities, ships land on the disks of the highest tier
            add_arm_with_disk(layout, tier + LOWEST_TIER, mt_wrap_angle(half_turns + k * FRBD_ARM_ANGLE),
                              highest ? SDBD_TOP_DISK : SDBD_STEM_DISK);
        }
    const bool reaches_station = layout.city.port;
    if (!reaches_station)
        frbd_add_building(layout, det_axis_point(layout, tiers + TOP_DISK), 0, SDBD_TOP_DISK);
}

void frbda1_layout_city(const FRBDT_city_layout& layout, bool town) {
    frbda1_add_spire(layout);
    add_feet(layout);
    frbda1_add_ring(layout);
    frbda1_add_tiers(layout, town ? 2 : 3);
}
