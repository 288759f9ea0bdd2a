// How the solar-system map looks.
#include <gtest/gtest.h>

#include "frame/init.h"
#include "scenes/game.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "support/picture.h"

// Draws the map of the Sun's system with and without orbits, and compares the pixels around each planet. The
// outer planets are so small on this map that they aren't drawn themselves.
TEST(solar_map_draw, orbits_pass_through_their_planets) {
    constexpr int URANUS = 7, PLUTO = 9;
    scene_start_game(640, 480);
    slmp_init_solar_system_map();
    std::vector<uint32_t> pixels[2][PLUTO + 1];
    for (const bool orbits : {true, false}) {
        if (!orbits) slmp_orbit_vertex_count = 0;
        slmp_display_solar_system_map();
        for (int i = URANUS; i <= PLUTO; ++i) {
            const SLMPT_object& planet = slmp_objects[i];
            pixels[orbits][i] = picture_part(planet.x - 1, planet.y - 1, planet.x + 2, planet.y + 2);
        }
    }
    for (int i = URANUS; i <= PLUTO; ++i) EXPECT_NE(pixels[true][i], pixels[false][i]) << i;
    in_shut_down();
}
