// Exploring planets and systems: each discovery brings the player a message and counts in their record.
#include "galaxy/exploration.h"

#include <gtest/gtest.h>

#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"

TEST(exploration, each_new_planet_is_reported_once_and_the_last_also_reports_its_system) {
    scene_start_galaxy();
    mg_init();
    hwsh_create_pools();
    gldb_init_explore_db();
    constexpr int EARTH = 3;
    EXPECT_TRUE(gldb_det_planet_explored(gl_sol_index, EARTH)) << "humans know their own worlds";

    const int star = gldb_find_hip_id(11767);  // Polaris: unowned, 13 bodies
    sl_generate_solar_system(star, pl_planets, *sl_suns, sl_planet_count_nomoons, pl_planet_count, 0,
                             SL_PREVIEW);
    for (int body = 1; body < pl_planet_count; ++body) {
        EXPECT_FALSE(gldb_det_planet_explored(star, body));
        gldb_set_planet_explored(star, body);
        gldb_set_planet_explored(star, body);
        EXPECT_TRUE(gldb_det_planet_explored(star, body));
        const bool is_last = body == pl_planet_count - 1;
        EXPECT_EQ(mg_count, body + is_last) << "one message for each body, and one more for the system";
    }
    EXPECT_EQ(hwsh_player().history[HWSH_PLANETS_EXPLORED], pl_planet_count - 1);
    EXPECT_EQ(hwsh_player().history[HWSH_SYSTEMS_EXPLORED], 1);
    EXPECT_STREQ(mg_messages[0].subject, "Planet Explored");
    EXPECT_STREQ(mg_messages[0].sender, "Royal Society");
    EXPECT_STREQ(mg_messages[0].body, "Planet Polaris 1 ( Svartalheim) in Polaris explored");
    EXPECT_STREQ(mg_messages[mg_count - 1].subject, "System Explored");

    gldb_init_explore_db();
    EXPECT_FALSE(gldb_det_planet_explored(star, 1));
}
