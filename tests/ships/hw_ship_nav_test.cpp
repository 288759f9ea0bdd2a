// The autopilot: flights to planets, cities, stations and ships, around all obstacles.
#include "ships/hw_ship_nav.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "base/options.h"
#include "galaxy/exploration.h"
#include "scenes/patience.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "support/flight.h"
#include "weapons/collision/collision_pass.h"
#include "world/player_flight.h"

static constexpr int MINUTE = 2'000;  // ticks in a minute

// Returns the distance of the player's ship from this point.
static double distance_to(const MTT_vector& place) {
    return mt_det_distance(place, hwsh_player().object->position);
}
// Returns the altitude of the player's ship above the surface of a planet or moon.
static double altitude_over(int body) {
    return distance_to(pl_planets[body].object->position) - pl_planets[body].radius;
}

// Moves the player's ship by a tick. Also does what the autopilot relies on in each tick: updates the origin
// of the world, the lists of targets and which planet is near.
static void tick() {
    nv_update_origin();
    sc_move_player_ship();
    hwsh_keep_above_surface(hwsh_player());
    tgls_build_target_lists();
    nv_det_local_planet();
}

// Selects a target of this type (TG_PLANET and so on) and starts the autopilot, or stops it if it is on.
// `planet` is the target, or the planet of the target city or town. For a ship or station it doesn't matter.
// The caller must have set tg_target_ship, tg_target_city and so on. Returns the player's ship.
static HWSHT_ship& engage(uint8_t type, int planet = EARTH) {
    tg_target_type = type;
    tg_target_planet = planet;
    hwshnv_auto_pilot_request(hwsh_player());
    return hwsh_player();
}

// Flies until the autopilot ends, but at most 5 minutes. Returns the number of ticks. The test fails if the
// ship flies through a planet or moon.
static int fly_until_autopilot_ends() {
    int ticks = 0;
    for (; hwsh_player().mode == HWSH_FLYING_TO && ticks < 5 * MINUTE; ++ticks) {
        tick();
        double lowest = 1e12;  // altitude above the nearest planet or moon
        for (int i = 0; i < pl_planet_count; ++i) lowest = std::min(lowest, altitude_over(i));
        EXPECT_GT(lowest, 0) << ticks;
        if (lowest <= 0) break;
    }
    return ticks;
}

// Flies from Earth to the moon and to Mars. A planet or moon counts as explored when the ship has come close.
TEST(hw_ship_nav, the_moon_is_a_few_seconds_away_and_the_next_planet_a_minute) {
    start_flight();
    EXPECT_FALSE(gldb_det_planet_explored(sl_cur_star_id, EARTH)) << "a jump ends too far from the planet";
    engage(TG_PLANET, LUNA);
    const int to_moon = fly_until_autopilot_ends();
    EXPECT_TRUE(gldb_det_planet_explored(sl_cur_star_id, LUNA));
    EXPECT_GT(to_moon, MINUTE / 8);
    EXPECT_LT(to_moon, MINUTE / 4);
    EXPECT_LT(altitude_over(LUNA), 2 * pl_planets[LUNA].radius);
    EXPECT_EQ(hwsh_player().speed, 10);  // the ship cruises, and the player steers again
    place_player(EARTH);
    engage(TG_PLANET, MARS);
    EXPECT_NEAR(fly_until_autopilot_ends(), MINUTE, MINUTE / 10);
}

TEST(hw_ship_nav, the_autopilot_finds_its_way_between_all_bodies) {
    start_flight();
    for (const int from : {int(MERCURY), int(EARTH), int(SATURN), pl_planet_count - 1})
        for (int to = 1; to < pl_planet_count; ++to) {  // all planets and moons; 0 is the sun
            SCOPED_TRACE(testing::Message() << from << " to " << to);
            place_player(from);
            engage(TG_PLANET, to);
            EXPECT_LT(fly_until_autopilot_ends(), 4 * MINUTE);
            EXPECT_LT(altitude_over(to), 2 * pl_planets[to].outer_radius);
        }
}

TEST(hw_ship_nav, the_autopilot_keeps_the_ship_upright_in_every_direction) {
    start_flight();
    for (const int to : {MERCURY, VENUS, MARS, JUPITER, SATURN}) {
        place_player(EARTH);
        engage(TG_PLANET, to);
        for (int i = 0; i < MINUTE / 4; ++i) {
            tick();
            const RNT_poly_object& o = *hwsh_player().object;
            MTT_vector top = {0, -1, 0};  // the direction in which the ship's top points; -y is up
            mt_rotate_point(top, o.x_angle, o.y_angle, o.z_angle);
            ASSERT_LT(top.y, -0.5) << pl_planets[to].name << " " << i;
        }
    }
}

// Earth is exactly between the ship and the moon.
TEST(hw_ship_nav, the_autopilot_flies_around_a_planet_in_its_way) {
    HWSHT_ship& ship = start_flight();
    const MTT_vector earth = pl_planets[EARTH].object->position;
    ship.object->position = {earth.x, earth.y, earth.z - 1'500'000};
    pl_planets[LUNA].object->position = {earth.x, earth.y, earth.z + 1'500'000};
    engage(TG_PLANET, LUNA);
    EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
}

TEST(hw_ship_nav, the_autopilot_reaches_a_city_on_the_far_side_from_above) {
    start_flight();
    PLT_planet& earth = pl_planets[EARTH];
    earth.cities[0].site_position = {-earth.radius * 0.6f, earth.radius * 0.53f, -earth.radius * 0.6f};
    tg_target_city = 0;
    HWSHT_ship& ship = engage(TG_CITY, EARTH);
    EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
    EXPECT_LT(distance_to(ship.dest_point), 14'000);
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
}

// A planet has a list of settlements: first its cities, then its towns. The id of a destination consists of
// the planet and, in the high 16 bits, the settlement's index in this list.
TEST(hw_ship_nav, every_city_and_town_can_be_chosen_as_destination) {
    start_flight();
    const PLT_planet& earth = pl_planets[EARTH];
    ASSERT_GT(earth.base_count, 1) << "the number of towns";
    for (int settlement = 0; settlement < earth.city_count + earth.base_count; ++settlement) {
        const bool is_town = settlement >= earth.city_count;
        if (is_town)
            tg_target_town = settlement - earth.city_count;
        else
            tg_target_city = settlement;
        place_player(EARTH);
        EXPECT_EQ(engage(is_town ? TG_TOWN : TG_CITY, EARTH).dest_id, EARTH + (settlement << 16));
        EXPECT_THAT(hwshnv_auto_pilot_text, testing::HasSubstr(earth.cities[settlement].name));
    }
}

// Returns a point at this height above a planet or moon. `degrees` is the angle along a tilted circle around
// the body: points with angles of 0 and 180 degrees are on opposite sides.
static MTT_vector place_over(int body, double height, double degrees) {
    const PLT_planet& planet = pl_planets[body];
    const double angle = degrees * MT_PI / 180;
    const MTT_vector up = {float(cos(angle)), float(0.96 * sin(angle)), float(0.28 * sin(angle))};
    return mt_add_vector(planet.object->position, up, planet.radius + height);
}

// The ship flies from high above a planet to a point 4,000 units above the ground, at every angle around the
// planet.
TEST(hw_ship_nav, a_ship_that_turns_slowly_reaches_every_point_of_a_planet) {
    start_flight();
    for (const int body : {EARTH, MARS, URANUS})
        for (int degrees = 10; degrees <= 180; degrees += 10) {
            SCOPED_TRACE(testing::Message() << pl_planets[body].name << " " << degrees);
            HWSHT_ship& ship = place_player(body);
            ship.max_speed = 4.5f;  // like a large freighter
            ship.max_acceleration = 0.3f;
            ship.ship.turn_rate = 900;
            ship.object->position = place_over(body, pl_planets[body].radius / 2, 0);
            constexpr float DESTINATION_RADIUS = 1'000;
            // A flight ends when the ship is within 14,000 units of a small destination, and slow. 2,000 more
            // units are allowed for the last ticks, in which the ship still brakes.
            constexpr double FARTHEST_END = 14'000 + 2'000;
            hwshnv_set_destination(ship, HWSH_TO_PLANET_POINT, body, place_over(body, 4'000, degrees),
                                   DESTINATION_RADIUS);
            ship.mode = HWSH_FLYING_TO;
            EXPECT_LT(fly_until_autopilot_ends(), 3 * MINUTE);
            EXPECT_LT(distance_to(ship.dest_point), FARTHEST_END);
        }
}

// The ship flies around the moon to a station on the other side. Below HWSH_ATMOSPHERE (10,000 units) ships
// need wings to stay up, even over a moon without air.
TEST(hw_ship_nav, a_ship_without_wings_stays_above_the_atmosphere) {
    start_flight();
    for (const double start_altitude : {16'000, 1'000'000})
        for (int degrees = 90; degrees <= 180; degrees += 10) {
            HWSHT_ship& ship = place_player(LUNA);
            const double station_altitude = pl_planets[LUNA].radius;
            const MTT_vector station = place_over(LUNA, station_altitude, degrees);
            constexpr float STATION_RADIUS = 2'000;
            ship.wings_ok = 0;
            ship.object->position = place_over(LUNA, start_altitude, 0);
            hwshnv_set_destination(ship, HWSH_TO_STATION, 0, station, STATION_RADIUS);
            ship.mode = HWSH_FLYING_TO;
            double lowest = start_altitude;
            const auto fly_on = [&lowest] {
                tick();
                lowest = std::min(lowest, altitude_over(LUNA));
            };
            scene_repeat_until([&ship] { return ship.mode == HWSH_BY_HAND; }, fly_on);
            EXPECT_GT(lowest, HWSH_ATMOSPHERE) << start_altitude << " " << degrees;
        }
}

// Creates a station at Earth, in slot 0, and puts the player's ship close to the station, looking at it.
// `degrees` says from which side: it is the angle of the ship about the y axis. Returns the ship's distance
// from the station's centre.
static double place_facing_station(int degrees) {
    HWSTT_station& station = hwst_stations[0];
    station.in_use = station.part_count = 1;
    station.radius = 2'500;
    station.position = place_over(EARTH, pl_planets[EARTH].radius, 0);  // one radius above the ground
    RNT_poly_object& object = *hwsh_player().object;
    object.y_angle = degrees * 1'000;
    hwmv_calc_axes(object);
    const double distance = 1.2 * station.radius;
    object.position = mt_add_vector(station.position, object.heading, -distance);
    co_det_near_stations();  // stores the station in the ship's record, as the nearest one
    return distance;
}

// How near a ship may pass the centre of a station, in radii of the station. Only a few parts of a station
// reach as far out as its radius.
static constexpr double NEAREST_TO_STATION = 0.8;

// The ship begins as if it had backed out of a docking bay: close to the station, with the nose towards it.
// Whatever the goal, it must not touch the station, and must point to the goal when the autopilot ends.
TEST(hw_ship_nav, the_autopilot_turns_away_from_a_station_before_it_flies_off) {
    constexpr int THE_STATION = 0;  // this goal is the station; all other goals are body numbers
    HWSTT_station& station = hwst_stations[0];
    const struct {
        const char* what;
        float top_speed, acceleration;
        int32_t turn_rate;  // thousandths of a degree a tick
        float first_speed;  // speed at the start
        float multiplier;   // the player's setting that multiplies all speeds
    } ships[] = {{"fighter", 10, 0.6f, 2'500, 0, 1},
                 {"fighter on its way", 10, 0.6f, 2'500, 10, 1},
                 {"triple speed", 10, 0.6f, 2'500, 0, 3},
                 {"large freighter", 4.5f, 0.3f, 900, 0, 1}};
    start_flight();
    for (const auto& kind : ships)
        for (const int to : {THE_STATION, int(EARTH), int(LUNA), int(SATURN)})
            for (int degrees = 0; degrees < 360; degrees += 30) {
                SCOPED_TRACE(testing::Message() << kind.what << " to " << to << " from " << degrees);
                HWSHT_ship& ship = place_player(EARTH);
                op_user_options.speed_multiplier = kind.multiplier;
                ship.max_speed = kind.top_speed;
                ship.max_acceleration = kind.acceleration;
                ship.ship.turn_rate = kind.turn_rate;
                ship.speed = kind.first_speed;
                double nearest = place_facing_station(degrees);  // least distance from the station
                if (to == THE_STATION) {  // turns the ship round, as if it had just passed the station
                    ship.object->y_angle = mt_wrap_angle(ship.object->y_angle + MT_TURN / 2);
                    hwmv_calc_axes(*ship.object);
                }

                tg_target_station = 0;
                engage(to == THE_STATION ? TG_STATION : TG_PLANET, to);
                const auto fly_on = [&] {
                    tick();
                    co_det_near_stations();
                    nearest = std::min(nearest, distance_to(station.position));
                };
                scene_repeat_until([&ship] { return ship.mode == HWSH_BY_HAND; }, fly_on);
                const MTT_vector to_goal = hwmv_det_direction(ship.object->position, ship.dest_point);
                EXPECT_GT(mt_dot_product(ship.object->heading, to_goal), 0.99);
                // The player flies straight on for a while: the station must not be in the way.
                for (int i = 0; i < 300 && to != THE_STATION; ++i) fly_on();
                EXPECT_GT(nearest, NEAREST_TO_STATION * station.radius);
            }
    hwst_clear_station(station);
    op_user_options.speed_multiplier = 1;
}

// Adds a ship of the same design as the player's ship, and selects it as the target. The new ship is at rest.
// The caller must set its position.
static HWSHT_ship& add_other_ship() {
    constexpr int PLAYERS_DESIGN = 0, UNARMED = 0;
    const MTT_vector anywhere = hwsh_player().object->position;
    tg_target_ship = hwsh_generate_ship(&anywhere, PLAYERS_DESIGN, 0, UNARMED, nullptr);
    HWSHT_ship& other = hwsh_ships[tg_target_ship];
    other.speed = 0;
    return other;
}

// Tries all directions and distances. If the other ship is so close that the player's ship could only circle
// around it, the autopilot ends immediately. Otherwise it turns towards the ship first.
TEST(hw_ship_nav, the_autopilot_ends_beside_the_chosen_ship) {
    start_flight();
    HWSHT_ship& other = add_other_ship();
    for (const int32_t turn_rate : {2'500, 900})  // a fighter and a large freighter
        for (const float speed : {0.0f, 10.0f})
            for (const double distance : {40, 300, 1'000, 5'000, 13'000})
                for (int degrees = 0; degrees < 360; degrees += 45) {  // direction in which the ship looks
                    SCOPED_TRACE(testing::Message()
                                 << turn_rate << " " << speed << " " << distance << " " << degrees);
                    HWSHT_ship& ship = place_player(EARTH);
                    ship.ship.turn_rate = turn_rate;
                    ship.speed = speed;
                    ship.object->y_angle = degrees * 1'000;
                    hwmv_calc_axes(*ship.object);
                    other.object->position = mt_add_vector(ship.object->position, {0, 0, 1}, distance);
                    engage(TG_SHIP);
                    EXPECT_LT(fly_until_autopilot_ends(), 400) << "takes at most 12 seconds";
                    const MTT_vector& place = other.object->position;
                    EXPECT_LT(distance_to(place), distance + 1'000) << "doesn't fly far away to turn";
                    const MTT_vector to_other = hwmv_det_direction(ship.object->position, place);
                    // The slower a ship turns, the wider is the circle that it flies.
                    const double circle = 1'500'000.0 / turn_rate;  // 600 units for a turn rate of 2,500
                    const bool too_close_to_turn = distance < circle;
                    EXPECT_TRUE(too_close_to_turn || mt_dot_product(ship.object->heading, to_other) > 0.9);
                }
    hw_delete_ship(other);
}

// The autopilot flies to a ship of the player's squadron, which is already beside the player's ship. A
// station is straight ahead. When the autopilot has ended, the player must be able to fly straight on without
// touching the station. Tries this from all sides of the station.
TEST(hw_ship_nav, beside_a_ship_the_autopilot_turns_away_from_a_station_before_it_ends) {
    start_flight();
    HWSHT_ship& other = add_other_ship();
    other.leader = 0;                                      // the player's ship leads the other one
    for (int degrees = 0; degrees < 360; degrees += 30) {  // from which side the player comes
        HWSHT_ship& ship = place_player(EARTH);
        double nearest = place_facing_station(degrees);
        const auto fly_on = [&] {
            // The other ship keeps its place in the formation.
            other.object->position = hwsh_det_world_point(ship, {300, 0, 250});
            tick();
            co_det_near_stations();
            nearest = std::min<double>(nearest, ship.near_station_distance);
        };
        fly_on();
        engage(TG_SHIP);
        scene_repeat_until([&ship] { return ship.mode == HWSH_BY_HAND; }, fly_on, 400);
        for (int i = 0; i < 300; ++i) fly_on();  // the player flies straight on
        EXPECT_GT(nearest, NEAREST_TO_STATION * hwst_stations[0].radius) << degrees;
    }
    hw_delete_ship(other);
    hwst_clear_station(hwst_stations[0]);
}

TEST(hw_ship_nav, a_second_request_ends_the_autopilot_and_stops_the_ship) {
    start_flight();
    EXPECT_EQ(engage(TG_DEBRIS, MARS).mode, HWSH_BY_HAND) << "debris is no destination";
    HWSHT_ship& ship = engage(TG_PLANET, MARS);
    for (int i = 0; i < 300; ++i) tick();
    EXPECT_GT(ship.speed, 100'000);
    engage(TG_PLANET, MARS);  // the second request for the autopilot
    EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
    EXPECT_EQ(ship.speed, 0);
    EXPECT_GT(altitude_over(MARS), 10'000'000) << "the ship has stopped on the way";
}

TEST(hw_ship_nav, a_second_request_also_stops_a_ship_that_flies_backwards) {
    start_flight().speed = -8;
    HWSHT_ship& ship = engage(TG_PLANET, MARS);
    tick();
    engage(TG_PLANET, MARS);
    EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
    EXPECT_EQ(ship.speed, 0);
}

TEST(hw_ship_nav, the_autopilot_stops_if_its_destination_is_deleted) {
    HWSHT_ship& ship = start_flight();
    MTT_vector place = ship.object->position;  // position of the other ship
    place.x += 900'000;
    constexpr int PLAYERS_DESIGN = 0, UNARMED = 0;
    tg_target_ship = hwsh_generate_ship(&place, PLAYERS_DESIGN, 0, UNARMED, nullptr);
    engage(TG_SHIP);
    for (int i = 0; i < 60; ++i) tick();
    EXPECT_GT(ship.speed, 0);
    hw_delete_ship(hwsh_ships[tg_target_ship]);
    EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
    EXPECT_EQ(ship.speed, 0);
}

// The player can ask the autopilot to climb high above the planet before it flies on. The ship starts above
// Earth, on the side that faces away from the moon, and flies to the moon.
TEST(hw_ship_nav, the_autopilot_can_climb_away_from_a_planet_first) {
    constexpr float HIGH = 1.3f, LOW = 1.08f;  // distances from Earth's centre, in Earth radii
    for (const float radii : {HIGH, LOW}) {
        HWSHT_ship& ship = start_flight();
        const PLT_planet& earth = pl_planets[EARTH];
        ship.object->position = earth.object->position;
        ship.object->position.x -= earth.radius * radii;
        engage(TG_PLANET, LUNA);
        hwshnv_avoid_planet(ship);  // makes the ship climb away from Earth first
        scene_repeat_until([&ship] { return ship.nav_stage != HWSHNV_CLIMB_HIGH; }, tick);
        EXPECT_NEAR(altitude_over(EARTH), 1.2 * earth.radius, 2'000) << radii;
        EXPECT_LT(fly_until_autopilot_ends(), MINUTE);
    }
}
