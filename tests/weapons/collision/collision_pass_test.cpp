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
#include "support/forces.h"
#include "support/stage.h"
#include "weapons/collision/collision.h"
#include "weapons/debris.h"

struct collision_pass : Stage {};

static HWSTT_station& add_station(const MTT_vector& position) {
    constexpr int TYPE = 0, SEED = 7, BODY = 3;
    int32_t slot = 0;
    EXPECT_EQ(hwst_create_station(position, TYPE, slot, SEED, BODY), 0);
    return hwst_stations[slot];
}

// Two overlapping ships are pushed apart, each by 1.5 times the distance that they fly in a tick on average.
// But a docked ship doesn't move, and a towed wreck and its tug don't push each other.
TEST_F(collision_pass, ships_are_pushed_apart_unless_docked_or_towed) {
    // In the average speed of the two ships, each ship has the weight speed x radius.
    constexpr float FIRST_WEIGHT = 2 * 10, SECOND_WEIGHT = 1 * 30;
    constexpr float AVERAGE_SPEED = (FIRST_WEIGHT * 2 + SECOND_WEIGHT * 1) / (FIRST_WEIGHT + SECOND_WEIGHT);
    constexpr float PUSH = 1.5f * AVERAGE_SPEED;
    const struct {
        uint8_t mode;                   // mode of the first ship
        float first_push, second_push;  // how far each ship is pushed along x
    } cases[] = {{HWSH_BY_HAND, -PUSH, PUSH}, {HWSH_DOCKED, 0, PUSH}, {HWSH_TOWED, 0, 0}};
    for (const auto& c : cases) {
        // Adds two ships 25 units apart, with the speeds 2 and 1. They are 20,000 units from the player:
        // there, each ship is a single sphere in collisions.
        play("clear\nship Tern unarmed at 0 0 20000 speed 2\nship Tern unarmed at 25 0 20000 speed 1");
        HWSHT_ship &first = hwsh_ships[1], &second = hwsh_ships[2];
        first.player_distance = second.player_distance = 20'000;
        first.radius = 10;
        second.radius = 30;
        first.mode = c.mode;
        first.order_a_id = 2;  // if the first ship is towed, the second one is its tug
        co_det_collision();
        EXPECT_NEAR(first.object->position.x, c.first_push, 1e-5) << int(c.mode);
        EXPECT_NEAR(second.object->position.x - 25, c.second_push, 1e-5) << int(c.mode);
        EXPECT_EQ(first.near_ship, 2);
        EXPECT_EQ(first.near_ship_ratio, 25 / 40.0f) << "distance / sum of both radii";
    }
}

TEST_F(collision_pass, a_ship_without_a_valid_position_is_deleted) {
    play("ship Tern unarmed at 0 0 900");
    hwsh_ships[1].player_distance = NAN;
    co_det_collision();
    EXPECT_FALSE(hwsh_ships[1].object);
    EXPECT_EQ(hwsh_player().near_ship, -1);
}

// The player's ship flies into another ship and into a station. They push it away: this changes its position,
// but neither its speed nor its damage.
TEST_F(collision_pass, ships_and_stations_push_the_player_away) {
    // Puts the player's ship at the origin, with a speed of 5 along z, and the obstacle ahead of it. Then
    // flies straight ahead for 3,500 units, and returns how often the ship was pushed.
    enum Obstacle { NOTHING, SHIP, STATION };
    const auto count_pushes = [](Obstacle obstacle) {
        play("clear\nplayer Tern speed 5");
        // This ship is 500 units ahead, and turned by 90 degrees, so that it lies across the way.
        if (obstacle == SHIP) play("ship Tern unarmed at 0 0 500 turned 90");
        if (obstacle == STATION) add_station({0, 0, 3'000});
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
    EXPECT_EQ(count_pushes(NOTHING), 0);
    EXPECT_GT(count_pushes(SHIP), 0);
    EXPECT_GT(count_pushes(STATION), 0);
}

TEST_F(collision_pass, the_player_feels_on_which_side_the_station_is) {
    play("clear\nplayer Tern speed 5");
    add_station({0, 0, 3'000});
    int ticks = 0;
    do hwmv_move(hwsh_player(), hwsh_player().speed);
    while (!feel_obstacle() && ++ticks < 700);
    EXPECT_LT(ticks, 700);
}

TEST_F(collision_pass, distant_debris_at_rest_in_a_station_is_deleted) {
    for (const auto& [distance, stays] : {std::pair{4'000, true}, {6'000, false}}) {
        // Adds a piece of debris at this distance, and a station around it.
        play("clear\ndebris container at 0 0 " + std::to_string(distance));
        add_station({0, 0, float(distance)});
        play("ticks 5");
        EXPECT_EQ(hwex_debris[0].type != HWEX_FREE, stays);
    }
}

// ---- simple version of the collisions, which tests every pair

// Stores `other` as the ship nearest to `ship`, unless a nearer one is known already. `radii` is the sum of
// both radii.
static void note_near_ship(HWSHT_ship& ship, const HWSHT_ship& other, float distance, double radii) {
    if (ship.near_ship != -1 && distance >= ship.near_ship_distance) return;
    ship.near_ship = int32_t(other.index);
    ship.near_ship_distance = distance;
    ship.near_ship_ratio = float(distance / radii);
}

// Compares all pairs of ships. Stores in each ship's record which ship is nearest to it, and pushes apart
// ships that touch. Returns how many pairs were pushed.
static int collide_all_ships() {
    int pushed_pairs = 0;
    for (HWSHT_ship& ship : hwsh_all_slots()) ship.near_ship = -1;
    for (HWSHT_ship& a : hwsh_all_slots())
        for (HWSHT_ship& b : hwsh_all_slots().subspan(a.index + 1)) {
            MTT_vector &a_position = a.object->position, &b_position = b.object->position;
            const float distance = float(mt_det_distance(a_position, b_position));
            const double radii = double(a.radius) + b.radius;
            note_near_ship(a, b, distance, radii);
            note_near_ship(b, a, distance, radii);
            COT_contact contact;
            if (distance >= radii ||
                !co_det_object_collision(co_det_ship_object(a), co_det_ship_object(b), contact))
                continue;
            // Each of the two ships is pushed by 1.5 times the mean of their speeds. The speed of the larger
            // and faster ship counts more in this mean: its weight is speed x radius.
            const double a_speed = fabs(a.speed), b_speed = fabs(b.speed);
            const double weights = a_speed * a.radius + b_speed * b.radius;
            if (weights == 0) continue;  // both ships are at rest
            const double push = a_speed * (1.5 * a_speed * a.radius / weights) +
                                b_speed * (1.5 * b_speed * b.radius / weights);
            a_position = mt_add_vector(a_position, contact.normal, -push);
            b_position = mt_add_vector(b_position, contact.normal, push);
            ++pushed_pairs;
        }
    return pushed_pairs;
}

// Compares the ship with every piece of debris. Stores the nearest pieces in the ship's record, and throws
// off pieces that the ship touches. Returns how many pieces were thrown off. To save time, does this only in
// every second or eighth tick.
static int collide_with_all_debris(HWSHT_ship& ship) {
    const HWSHT_debris_contact nearest = ship.near_debris[0];
    // Large ships search only in every eighth tick if the nearest debris is far away. `debris` is -1 until
    // the ship has searched for the first time.
    const bool often =
        nearest.debris == -1 || nearest.distance < 2'000 || ship.radius < 50 || hwsh_is_player(ship);
    if (++ship.debris_scan_ticks < (often ? 2 : 8)) return 0;
    ship.debris_scan_ticks = 0;
    int thrown_off = 0;
    std::vector<HWSHT_debris_contact> all;
    for (HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS)) {
        const float distance = float(mt_det_distance(ship.object->position, debris.object.position));
        const double radii = double(ship.radius) + debris.radius;
        all.push_back({int32_t(debris.slot), distance, float(distance / radii)});
        // Debris bounces off ships only within 4,000 units of the player.
        COT_contact contact;
        if (distance >= radii || ship.player_distance > 4'000 ||
            !co_det_object_collision(co_det_ship_object(ship), {debris.object.position, debris.radius},
                                     contact))
            continue;
        // The piece flies away from the ship, turned at random by up to 20 degrees about each axis.
        const int32_t x = mt_random() % 20'000, y = mt_random() % 20'000, z = mt_random() % 20'000;
        mt_rotate_point(contact.normal, x, y, z);
        debris.thrown.speed = std::max(fabsf(ship.speed), debris.thrown.speed) + 0.5f;
        debris.thrown.direction = contact.normal;
        ++thrown_off;
    }
    std::ranges::partial_sort_copy(all, ship.near_debris, [](const auto& a, const auto& b) {
        return std::pair{a.distance, a.debris} < std::pair{b.distance, b.debris};
    });
    return thrown_off;
}

// Moves 500 ships and 500 pieces of debris for 100 ticks. In each tick calls `collide`, which must do all
// their collisions. Returns for each tick where all objects are, and which ship and which debris each ship
// has noted as nearest.
static std::vector<float> watch_crowd(auto collide) {
    constexpr int HALF_WIDTH = 2'000;  // half the width of the cube that most of the crowd fills
    scene_make_crowd(HALF_WIDTH);
    std::vector<float> seen;
    for (int tick = 0; tick < 100; ++tick) {
        for (HWSHT_ship& ship : hwsh_all_slots()) {
            hwmv_move(ship, ship.speed);
            ship.player_distance =
                float(mt_det_distance(ship.object->position, hwsh_player().object->position));
        }
        collide();
        hwex_update_debris();
        for (const HWSHT_ship& ship : hwsh_all_slots()) {
            const MTT_vector& position = ship.object->position;
            seen.insert(seen.end(), {position.x, position.y, position.z, float(ship.near_ship),
                                     ship.near_ship_distance, ship.near_ship_ratio});
            for (const HWSHT_debris_contact& near : ship.near_debris)
                if (near.debris != -1)
                    seen.insert(seen.end(), {float(near.debris), near.distance, near.ratio});
        }
        for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS)) {
            const MTT_vector& position = debris.object.position;
            seen.insert(seen.end(), {position.x, position.y, position.z});
        }
    }
    return seen;
}

TEST_F(collision_pass, the_fast_collision_search_gives_the_same_result_as_testing_every_pair) {
    int pushed_pairs = 0, debris_thrown_off = 0;
    const std::vector<float> expected = watch_crowd([&] {
        pushed_pairs += collide_all_ships();
        for (HWSHT_ship& ship : hwsh_all_slots()) debris_thrown_off += collide_with_all_debris(ship);
    });
    EXPECT_GT(pushed_pairs, 100);
    EXPECT_GT(debris_thrown_off, 10);
    EXPECT_TRUE(watch_crowd(co_det_collision) == expected);
}
