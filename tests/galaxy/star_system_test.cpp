// Random star systems: everything in them follows from the Hipparcos number of their star.
#include "galaxy/star_system.h"

#include <gtest/gtest.h>
#include <cstring>
#include <memory>
#include <set>

#include "galaxy/galaxy_db.h"
#include "galaxy/name.h"
#include "galaxy/system_text.h"
#include "scenes/galaxy.h"
#include "support/bodies.h"
#include "support/files.h"
#include "support/own_folder.h"

// Players know these planets, so they must stay the same. The expected values were computed independently of
// the game.
TEST(star_system, three_systems_have_their_known_planets) {
    scene_start_galaxy();
    constexpr int ANY = -2;
    const struct {
        int hip, count, body;  // star, how many planets and moons it has, number of the checked body
        const char* name;
        int type, parent;  // parent: number of the planet that the body circles, 0 for the sun
        float radius;
        uint32_t period, day;        // how long an orbit and a turn take, in seconds
        int station;                 // type of station, -1 none, ANY: not checked
        const char* city = nullptr;  // name of the first city
    } cases[] = {
        {70890, 14, 1, "Aetolia", 4, 0, 182'565, 10'609'623, 92'765, ANY},  // human
        {70890, 14, 4, "Attica", 0, 0, 1'442'932, 505'287'945, 2'639'447, ANY},
        {70890, 14, 11, "Thrace", 6, 5, 197'356, 5'928'567, 1'351'266, ANY},
        {70890, 14, 14, "Miletus", 6, 6, 145'392, 8'213'132, 1'451'595, ANY},
        {53740, 10, 8, "Midgard", 6, 4, 167'751, 1'751'593, 1'085'713, 10, "Vuuskithe"},  // alien
        {53740, 10, 10, "Valhalla", 6, 4, 159'498, 3'598'400, 2'146'100, ANY},
        {11767, 13, 10, "Valhalla", 6, 4, 191'068, 8'512'659, 913'045, -1},  // unowned
        {11767, 13, 13, "Gladsheim", 7, 5, 197'104, 3'351'406, 2'900'347, -1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.hip) + " " + c.name);
        sl_generate_solar_system(gldb_find_hip_id(c.hip), gl_planets, gl_preview_sun, gl_first_moon,
                                 gl_planet_count, 0, SL_PREVIEW);
        EXPECT_EQ(gl_planet_count, c.count + 1);
        const PLT_planet& body = gl_planets[c.body];
        EXPECT_STREQ(body.name, c.name);
        EXPECT_EQ(body.type, c.type);
        EXPECT_EQ(body.parent, c.parent);
        EXPECT_EQ(body.radius, c.radius);
        EXPECT_EQ(body.orbit_period, c.period);
        EXPECT_EQ(body.day_length, c.day);
        EXPECT_TRUE(c.station == ANY || c.station == body.station_type) << body.station_type;
        if (c.city) {
            EXPECT_STREQ(body.cities[0].name, c.city);
        }
    }
}

// Players know these worlds: they must be the same in every build, on every machine and next year.
TEST(star_system, every_system_in_the_galaxy_is_unchanged) {
    scene_start_galaxy();
#ifndef CORVANE_SANITIZE
    const SLT_galaxy_sum all = sl_sum_systems(1);  // every system
    EXPECT_EQ(all.systems, 115'759);
    EXPECT_EQ(all.sum, 0x50d3200543e0fbfd);
#endif
    EXPECT_EQ(sl_sum_systems(40).sum, 0xa2568490ca3c49c6);  // every 40th system
}

// Returns the bytes of all bodies, with 0 for what changes with time (positions, orbit and spin angles) and
// for the terrain heights, which the game computes only when the player enters the system.
static std::string describe(PLT_planet* bodies, int count) {
    std::string text;
    for (int i = 0; i < count; ++i) {
        auto body = std::make_unique<PLT_planet>(bodies[i]);
        body->orbit_angle = body->spin_angle = 0;
        body->position = body->station_position = {};
        memset(body->vertex_heights, 0, sizeof body->vertex_heights);
        text.append(reinterpret_cast<const char*>(body.get()), sizeof(PLT_planet));
    }
    return text;
}

TEST(star_system, only_the_positions_of_bodies_change_with_time) {
    scene_start_galaxy();
    const int star = gldb_find_hip_id(70890);  // Proxima Centauri
    // Generates the system as it is at this time, in seconds. Returns everything about its bodies but their
    // positions.
    const auto make = [star](uint32_t time) {
        sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, time,
                                 SL_PREVIEW);
        return describe(gl_planets, gl_planet_count);
    };
    const std::string first = make(0);
    const uint32_t angle = gl_planets[1].orbit_angle;
    EXPECT_EQ(make(5'000'000), first);
    EXPECT_NE(gl_planets[1].orbit_angle, angle);
}

// Returns as text what players can find out about the bodies: positions, sizes, names, settlements, markets.
static std::string list_visible_facts(const PLT_planet* bodies, int count) {
    std::string text;
    const auto add_market = [&text](const ECT_market& market) {
        text.append(reinterpret_cast<const char*>(&market), sizeof market);
    };
    for (const PLT_planet* body = bodies; body < bodies + count; ++body) {
        const auto& [x, y, z] = body->position;
        for (const float number : {x, y, z, body->radius, body->ring_inner, body->ring_outer})
            text += std::to_string(number) + ' ';
        for (const int64_t number :
             {int64_t(body->type), int64_t(body->ring), int64_t(body->race), int64_t(body->station_type),
              int64_t(body->population), int64_t(body->day_length), int64_t(body->volcano_count)})
            text += std::to_string(number) + ' ';
        text += body->name;
        add_market(body->market);
        for (int i = 0; i < body->city_count + body->base_count; ++i) {
            text += body->cities[i].name + std::to_string(body->cities[i].population);
            add_market(body->cities[i].market);
        }
    }
    return text;
}

// The galactic map shows previews of other systems: it generates them in gl_planets, while the player's own
// system stays in pl_planets. From each of three systems, this test previews all three. The values of the
// player's system must not change.
TEST(star_system, a_preview_shows_what_a_visit_finds_and_disturbs_nothing) {
    start_bodies();
    const int stars[] = {70890, 53740, 11767};  // a human, an alien and an unowned system
    for (int here : stars) {
        scene_enter_system(here);
        const int race = sl_system_race, nebula = sl_nebula_temp;
        const float home_distance = sl_system_levels.home_distance;
        const std::string found = list_visible_facts(pl_planets, pl_planet_count);
        std::set<int32_t> textures;
        for (int i = 0; i < pl_planet_count; ++i) textures.insert(pl_planets[i].texture_slot);
        EXPECT_EQ(textures.size(), size_t(pl_planet_count)) << "no two bodies look the same";
        for (int there : stars) {
            SCOPED_TRACE(std::to_string(there) + " seen from " + std::to_string(here));
            sl_generate_solar_system(gldb_find_hip_id(there), gl_planets, gl_preview_sun, gl_first_moon,
                                     gl_planet_count, 0, SL_PREVIEW);
            EXPECT_EQ(sl_system_race, race);
            EXPECT_EQ(sl_nebula_temp, nebula);
            EXPECT_EQ(sl_system_levels.home_distance, home_distance);
            EXPECT_EQ(list_visible_facts(pl_planets, pl_planet_count), found);
            if (there == here) {
                EXPECT_EQ(list_visible_facts(gl_planets, gl_planet_count), found);
            }
        }
    }
}

TEST(star_system, records_fit_together_in_every_system) {
    scene_start_galaxy();
    for (int star = 0; star < gl_star_count; star += 40) {
        sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, 0,
                                 SL_PREVIEW);
        SCOPED_TRACE("Hipparcos " + std::to_string(gl_galaxy_db[star].hip));
        ASSERT_LE(gl_planet_count, SL_MAX_BODIES);
        EXPECT_EQ(gl_planets[0].type, gl_preview_sun.sun_type);
        int cities = 0;
        for (int i = 1; i < gl_planet_count; ++i) {
            const PLT_planet& body = gl_planets[i];
            ASSERT_EQ(body.body_id, i);
            ASSERT_EQ(body.parent != 0, i >= gl_first_moon);
            ASSERT_LT(body.parent, gl_first_moon);
            ASSERT_LT(body.orbit_angle, uint32_t(MT_TURN));
            ASSERT_LT(body.spin_angle, uint32_t(MT_TURN));
            for (int k = 0; k < body.city_count + body.base_count; ++k) ASSERT_NE(body.cities[k].name[0], 0);
            cities += body.city_count;
        }
        EXPECT_EQ(gl_planets[0].city_count, cities) << "the sun's record has the number of all cities";
        for (int i = gl_planet_count; i < SL_MAX_BODIES; ++i) ASSERT_EQ(gl_planets[i].type, PL_EMPTY);
    }
}

TEST(star_system, missing_city_names_end_the_program) {
    const Own_folder folder;
    const auto load_with = [](const char* human) {
        write_text("galaxy/city.txt", human);
        write_text("galaxy/alien.txt", "Zishaal\n");
        nm_load_city_names();
    };
    const auto fails = testing::ExitedWithCode(1);
    EXPECT_EXIT(nm_load_city_names(), fails, "Unable to open File galaxy/city.txt");
    EXPECT_EXIT(load_with("# nothing\n\n"), fails, "No names in File galaxy/city.txt");
    EXPECT_EXIT(load_with("# nothing\r\n\r\n"), fails, "No names in File galaxy/city.txt");
    EXPECT_EXIT(load_with("A name of more than thirty characters\n"), fails, "No names in File");
}
