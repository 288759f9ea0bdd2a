// The collisions of each tick: ships push each other and debris, and stations push ships.
#include "weapons/collision/collision_pass.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "scenes/crowd.h"
#include "ships/hw_move.h"
#include "ships/hw_station.h"
#include "support/stage.h"
#include "weapons/collision/collision.h"
#include "weapons/debris.h"

struct collision_pass : Stage {};

// Adds a station of type 7 at this position.
static HWSTT_station& add_station(const MTT_vector& position) {
    int32_t slot = 0;
    EXPECT_EQ(hwst_create_station(position, 0, slot, 7, 3), 0);
    return hwst_stations[slot];
}

// Two ships overlap. A docked ship doesn't move, and a towed wreck and its tug don't push each other.
TEST_F(collision_pass, ships_are_pushed_apart_unless_docked_or_towed) {
    const struct {
        uint8_t mode;                   // mode of the first ship
        int32_t tug;                    // slot of the tug that tows the first ship
        float first_push, second_push;  // how far each ship is pushed along x
    } cases[] = {{HWSH_BY_HAND, 2, -2.1f, 2.1f}, {HWSH_DOCKED, 2, 0, 2.1f}, {HWSH_TOWED, 2, 0, 0}};
    for (const auto& c : cases) {
        // Adds two ships that are 25 units apart.
        play("clear\nship Tern 0 0 0 20000 0 0 0 2\nship Tern 0 25 0 20000 0 0 0 1");
        HWSHT_ship &first = hwsh_ships[1], &second = hwsh_ships[2];
        // So far from the player, a ship is a single sphere in collisions.
        first.player_distance = second.player_distance = 20'000;
        first.radius = 10;
        second.radius = 30;
        first.mode = c.mode;
        first.order_a_id = c.tug;
        co_det_collision();
        EXPECT_NEAR(first.object->position.x, c.first_push, 1e-5) << int(c.mode);
        EXPECT_NEAR(second.object->position.x - 25, c.second_push, 1e-5) << int(c.mode);
        EXPECT_EQ(first.near_ship, 2);
        EXPECT_EQ(first.near_ship_ratio, 25 / 40.0f);
    }
}

TEST_F(collision_pass, a_ship_without_a_valid_position_is_deleted) {
    play("ship Tern 0 0 0 900 0 0 0 0");
    hwsh_ships[1].player_distance = NAN;
    co_det_collision();
    EXPECT_FALSE(hwsh_ships[1].object);
    EXPECT_EQ(hwsh_player().near_ship, -1);
}

// A push changes the position, but neither the speed nor the damage of the ship.
TEST_F(collision_pass, ships_and_stations_push_the_player_away) {
    // Flies straight ahead for 700 ticks and returns how often the ship was pushed.
    const auto fly = [](const std::string& obstacle, bool station) {
        // The player's ship flies straight ahead at a speed of 5, towards the obstacle.
        play("clear\nplayer Tern 3 0 0 0 0 0 0 5\n" + obstacle);
        if (station) add_station({0, 0, 3'000});
        HWSHT_ship& player = hwsh_player();
        int pushes = 0;
        for (int tick = 0; tick < 700; ++tick) {
            hwmv_move(player, player.speed);
            const MTT_vector before = player.object->position;
            co_det_collision();
            pushes += mt_det_distance(before, player.object->position) > 0;
        }
        EXPECT_EQ(player.speed, 5);
        EXPECT_EQ(player.damage_total, 0u);
        return pushes;
    };
    EXPECT_EQ(fly("", false), 0);
    EXPECT_GT(fly("ship Tern 0 0 0 500 0 90000 0 0", false), 0);
    EXPECT_GT(fly("", true), 0);
}

TEST_F(collision_pass, distant_debris_at_rest_in_a_station_is_deleted) {
    for (const auto& [distance, stays] : {std::pair{4'000, true}, {6'000, false}}) {
        // Adds a piece of debris at this distance, and a station around it.
        play("clear\ndebris 10 0 0 " + std::to_string(distance));
        add_station({0, 0, float(distance)});
        play("ticks 5");
        EXPECT_EQ(hwex_debris[0].type != HWEX_FREE, stays);
    }
}

// ---- simple version of the collisions, which tests every pair

// Remembers `other` if it is the nearest ship so far. `radii` is the sum of both radii.
static void note_near_ship(HWSHT_ship& ship, const HWSHT_ship& other, float distance, double radii) {
    if (ship.near_ship != -1 && distance >= ship.near_ship_distance) return;
    ship.near_ship = int32_t(other.index);
    ship.near_ship_distance = distance;
    ship.near_ship_ratio = float(distance / radii);
}

// Pushes apart all ships that touch, and returns how many pairs did.
static int collide_all_ships() {
    int contacts = 0;
    for (HWSHT_ship& ship : hwsh_all_slots()) ship.near_ship = -1;
    for (HWSHT_ship& a : hwsh_all_slots())
        for (HWSHT_ship& b : hwsh_all_slots().subspan(a.index + 1)) {
            MTT_vector &here = a.object->position, &there = b.object->position;
            const float distance = float(mt_det_distance(here, there));
            const double radii = double(a.radius) + b.radius;
            note_near_ship(a, b, distance, radii);
            note_near_ship(b, a, distance, radii);
            COT_contact contact;
            if (distance >= radii ||
                !co_det_object_collision(co_det_ship_object(a), co_det_ship_object(b), contact))
                continue;
            const double u = fabs(a.speed), v = fabs(b.speed), both = u * a.radius + v * b.radius;
            if (both == 0) continue;
            // The two ships are pushed by the same distance, which depends on their speeds and radii.
            const double push = u * (1.5 * u * a.radius / both) + v * (1.5 * v * b.radius / both);
            here = mt_add_vector(here, contact.normal, -push);
            there = mt_add_vector(there, contact.normal, push);
            ++contacts;
        }
    return contacts;
}

// Lets the ship push away all debris that it touches, and lists the nearest pieces. Returns how many it
// pushed.
static int collide_with_all_debris(HWSHT_ship& ship) {
    const HWSHT_debris_contact nearest = ship.near_debris[0];
    // A ship looks for debris in every second tick. Large ships with no debris nearby do so in every eighth.
    const bool often =
        nearest.debris == -1 || nearest.distance < 2'000 || ship.radius < 50 || hwsh_is_player(ship);
    if (++ship.debris_scan_ticks < (often ? 2 : 8)) return 0;
    ship.debris_scan_ticks = 0;
    int contacts = 0;
    std::vector<HWSHT_debris_contact> all;
    for (HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS)) {
        const float distance = float(mt_det_distance(ship.object->position, debris.object.position));
        const double radii = double(ship.radius) + debris.radius;
        all.push_back({int32_t(debris.slot), distance, float(distance / radii)});
        COT_contact contact;
        if (distance >= radii || ship.player_distance > 4'000 ||
            !co_det_object_collision(co_det_ship_object(ship), {debris.object.position, debris.radius},
                                     contact))
            continue;
        const int32_t x = mt_random() % 20'000, y = mt_random() % 20'000, z = mt_random() % 20'000;
        mt_rotate_point(contact.normal, x, y, z);
        debris.thrown.speed = std::max(fabsf(ship.speed), debris.thrown.speed) + 0.5f;
        debris.thrown.direction = contact.normal;
        ++contacts;
    }
    std::ranges::partial_sort_copy(all, ship.near_debris, [](const auto& a, const auto& b) {
        return std::pair{a.distance, a.debris} < std::pair{b.distance, b.debris};
    });
    return contacts;
}

// Moves 2,000 objects for 100 ticks, with `pass` for their collisions. Returns all positions and all that
// ships know of objects near them, after each tick.
static std::vector<float> watch_crowd(auto pass) {
    scene_make_crowd(2'000);
    std::vector<float> seen;
    for (int tick = 0; tick < 100; ++tick) {
        for (HWSHT_ship& ship : hwsh_all_slots()) {
            hwmv_move(ship, ship.speed);
            ship.player_distance =
                float(mt_det_distance(ship.object->position, hwsh_player().object->position));
        }
        pass();
        hwex_update_debris();
        for (const HWSHT_ship& ship : hwsh_all_slots()) {
            const MTT_vector& at = ship.object->position;
            seen.insert(seen.end(), {at.x, at.y, at.z, float(ship.near_ship), ship.near_ship_distance,
                                     ship.near_ship_ratio});
            for (const HWSHT_debris_contact& near : ship.near_debris)
                if (near.debris != -1)
                    seen.insert(seen.end(), {float(near.debris), near.distance, near.ratio});
        }
        for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS)) {
            const MTT_vector& at = debris.object.position;
            seen.insert(seen.end(), {at.x, at.y, at.z});
        }
    }
    return seen;
}

TEST_F(collision_pass, the_fast_collision_search_gives_the_same_result_as_testing_every_pair) {
    int pushed = 0, knocked = 0;
    const std::vector<float> plain = watch_crowd([&] {
        pushed += collide_all_ships();
        for (HWSHT_ship& ship : hwsh_all_slots()) knocked += collide_with_all_debris(ship);
    });
    EXPECT_GT(pushed, 100);
    EXPECT_GT(knocked, 10);
    EXPECT_TRUE(watch_crowd(co_det_collision) == plain);
}
