// Debris (containers and rocks with cargo): how it is made, what it carries, how it moves and when it is
// deleted.
#include "weapons/debris.h"

#include "galaxy/star_system.h"
#include "player/target.h"
#include "render/projection.h"
#include "support/stage.h"
#include "surface/fractal.h"

struct debris : Stage {};

// Returns all pieces of debris, or only those that carry this item of a group of cargo (HWEX_COMMODITY and so
// on).
static std::vector<HWEXT_debris> pieces(uint32_t group = 0, int item = 0) {
    std::vector<HWEXT_debris> found;
    std::copy_if(hwex_debris, hwex_debris + HWEX_MAX_DEBRIS, back_inserter(found),
                 [&](const HWEXT_debris& d) {
                     return d.type && (!group || (d.cargo.group == group && d.cargo.item == item));
                 });
    return found;
}

// A hit on an asteroid throws off one to three rocks, which are larger after a stronger hit. An asteroid that
// breaks up leaves 50 rocks. All consist of the asteroid's ore.
TEST_F(debris, the_damage_of_a_hit_decides_how_many_rocks_fly_off) {
    const uint8_t composition[4] = {0, 0, 100, 0};  // 100 % of commodity 2
    const MTT_vector centre = {1'000, 0, 0}, hit = {1'000, 0, 50};
    const struct {
        int32_t damage;
        size_t rocks;
        uint32_t largest;  // type of the largest rocks that may fly off, from 18 to 25
    } cases[] = {{9, 1, 19},  {19, 1, 21},  {39, 1, 25},           {40, 2, 25},
                 {60, 3, 25}, {900, 3, 25}, {HWEX_WRECKED, 50, 25}};
    for (const auto& c : cases) {
        hwex_init_debris();  // deletes the rocks of the previous case
        // nullptr and 0 say that the asteroid stands still.
        hwex_create_hit_debris(centre, composition, &hit, nullptr, 0, c.damage);
        EXPECT_EQ(pieces(HWEX_COMMODITY, 2).size(), c.rocks) << c.damage;
        for (const HWEXT_debris& rock : pieces()) {
            EXPECT_TRUE(rock.type >= HWEX_ROCK && rock.type <= c.largest);
            EXPECT_GT(rock.thrown.direction.z, 0.74f) << "away from the asteroid's centre";
            EXPECT_EQ(rock.cargo.units, hwex_det_capacity(rock.type)) << "the whole rock is ore";
        }
    }
}

// A destroyed ship with up to 100 tons of cargo spills a container for each ton. With a little more
// cargo, it spills at most one container for every two tons of a good, and so none for a single ton.
TEST_F(debris, a_single_ton_of_a_good_stays_in_a_fuller_hold) {
    for (const int tons : {99, 101}) {
        play("clear\nship Tern unarmed at 0 0 500\nsupply ship 1 with 1 Inorganic Chemicals");
        play("supply ship 1 with " + std::to_string(tons - 1) + " Hydrocarbons");
        hwex_create_cargo_debris(hwsh_ships[1]);
        EXPECT_EQ(pieces(HWEX_COMMODITY, EC_INORGANIC_CHEMICALS).size(), tons == 99 ? 1u : 0u);
        EXPECT_GE(hwsh_ships[1].commodities[EC_HYDROCARBONS], 0);
    }
}

// The alien ship that is destroyed has one cannon of 16 tons in its hold. Containers hold 1, 3, 8 or 40 tons,
// so the cannon needs the largest one. The game always fills containers completely: this one has two cannons,
// although the ship had only one.
TEST_F(debris, a_heavy_cannon_drifts_in_a_container_of_the_largest_size) {
    constexpr int TONS = 16, LARGEST = 3;
    const auto* cannon = std::ranges::find(hwgnbm_beam_defs, TONS, &HWGNBMT_beam_def::mass);
    play(std::string("ship Tern unarmed at 0 0 500\nsupply ship 1 with 1 ") + cannon->name);
    hwsh_ships[1].format = HWSH_ALIEN_FIGHTER;  // alien ships leave alien containers
    play("destroy ship 1");
    ASSERT_EQ(pieces().size(), 1u);
    EXPECT_EQ(hwex_debris[0].type, HWEX_ALIEN_CONTAINER + LARGEST);
    EXPECT_EQ(hwex_debris[0].cargo.units, 2u) << "two cannons fit into 40 tons";
    EXPECT_EQ(hwex_debris[0].cargo.capacity, 40u);
    EXPECT_EQ(hwsh_ships[1].heavy_cannons[cannon->type], 0) << "the ship has lost its cannon";
}

// If the pool is full, a new piece of debris needs the slot of an old one. First the game deletes all debris
// that is at least 20,000 units from the player. If there is none, it deletes a single piece that is at least
// 8,000 units away.
TEST_F(debris, a_full_pool_deletes_distant_debris_but_never_the_target) {
    // Adds a rock and returns its slot, or -1 if there is no room.
    const auto add_rock = [] { return hwex_create_debris(HWEX_ROCK, {0, 0, 500}, {}, {}); };
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) hwex_debris[add_rock()].player_distance = 7'999;
    EXPECT_EQ(add_rock(), -1) << "all debris is too near to be deleted";

    for (const int slot : {3, 7, 9}) hwex_debris[slot].player_distance = 20'000;
    for (const int slot : {5, 6}) hwex_debris[slot].player_distance = 8'000;
    tg_target_debris = 3;
    tg_set_target(TG_DEBRIS, &hwex_debris[3].object);
    EXPECT_EQ(add_rock(), 7);
    EXPECT_EQ(pieces().size(), 499u) << "slot 9 was freed together with slot 7, and is still free";
    for (const int slot : {9, 5, 6, -1}) EXPECT_EQ(add_rock(), slot);  // -1: there is no room any more
}

TEST_F(debris, only_types_10_to_25_can_be_created) {
    for (uint32_t type = 0; type < 30; ++type)
        EXPECT_EQ(hwex_create_debris(type, {}, {}, {}) >= 0, type >= 10 && type <= 25) << type;
    EXPECT_NEAR(hwex_debris[3].radius, 11.5, 0.7) << "half the diagonal of a cube of 14, less its bevel";
    EXPECT_NEAR(hwex_debris[15].radius, 10.7, 0.7);
}

TEST_F(debris, debris_slows_to_a_stop_and_tumbles_only_while_it_moves) {
    // One piece is thrown along x with a speed of 4, and loses 1 in each tick. The other piece stands still.
    constexpr int CONTAINER = 10;
    const HWEXT_motion slowing = {.direction = {1, 0, 0}, .speed = 4, .top_speed = 4, .acceleration = -1};
    const HWEXT_debris& thrown = hwex_debris[hwex_create_debris(CONTAINER, {0, 0, 500}, slowing, {})];
    const HWEXT_debris& still = hwex_debris[hwex_create_debris(CONTAINER, {0, 0, 900}, {}, {})];
    const auto angles = [](const HWEXT_debris& d) { return d.object.x_angle + d.object.y_angle; };
    const int32_t before[2] = {angles(thrown), angles(still)};
    play("ticks 10");
    EXPECT_EQ(thrown.object.position.x, 4 + 3 + 2 + 1);
    // In each tick, the piece first slows down by 1, and then turns by spin_rate x its speed / its first
    // speed, which is 4. So it turns at the speeds 3, 2, 1 and 0.
    EXPECT_NEAR(angles(thrown) - before[0], thrown.spin_rate * (3 + 2 + 1) / 4, 3);
    EXPECT_EQ(angles(still), before[1]);
}

TEST_F(debris, debris_is_deleted_when_it_is_far_away_or_old_and_out_of_sight) {
    // The last container is so far away that it is deleted.
    play(
        "debris container at 0 0 500\n"
        "debris container at 0 0 10999\n"
        "debris container at 0 0 11000\n"
        "debris container at 0 0 5000000\n"
        "ticks 1");
    EXPECT_EQ(pieces().size(), 3u);
    // Debris older than 9,000 ticks is deleted if it is at least 11,000 units from the player.
    for (int i = 0; i < 3; ++i) hwex_debris[i].age = 9'001;
    play("ticks 1");
    EXPECT_EQ(pieces().size(), 2u);
    EXPECT_EQ(hwex_debris[2].type, HWEX_FREE);
}

// A ship that is destroyed 400 units above the ground spills its cargo. Each container has two movements: the
// explosion throws it up (`thrown`), and it sinks to the ground (`drift`).
TEST_F(debris, debris_over_a_planet_flies_up_and_is_deleted_with_the_surface) {
    constexpr int EARTH = 3;
    play("ship Tern unarmed at 0 0 500\nsupply ship 1 with 3 Deuterium");
    hwsh_ships[1].altitude = 400;
    fr_planet = &pl_planets[EARTH];
    fr_surface_active = true;  // as if Earth's surface were loaded
    hwex_create_cargo_debris(hwsh_ships[1]);
    fr_surface_active = false;
    fr_planet = nullptr;
    ASSERT_EQ(pieces().size(), 3u);
    for (const HWEXT_debris& container : pieces()) {
        EXPECT_EQ(container.planet, EARTH);
        EXPECT_EQ(container.altitude, 400) << "debris at height 0 would burst";
        const MTT_vector& down = container.drift.direction;
        EXPECT_LT(mt_dot_product(container.thrown.direction, down), -0.6) << "thrown up, roughly";
    }
    hwex_update_debris();
    EXPECT_TRUE(pieces().empty()) << "the surface is no longer loaded";
}

TEST_F(debris, debris_moves_with_the_floating_origin) {
    // The player's ship is 2,000,000 units from the origin, so the game moves the origin to the ship.
    play("player Tern unarmed at 2000000 0 0\ndebris container at 2000300 0 0\nticks 1");
    EXPECT_EQ(hwex_debris[0].object.position.x, 300);
}

// The key J selects one piece of debris after the other, the nearest first.
TEST_F(debris, debris_can_be_targeted_by_key_and_found_by_mouse) {
    // Adds two rocks. The one in slot 0 is 900 units below the ship, the one in slot 1 is 200 units ahead.
    // Only the second rock is in the picture, so the mouse can't select the first one.
    play("debris rock size 7 at 0 900 0\ndebris rock size 7 at 0 0 200\nframes 1");
    ASSERT_EQ(in_mouse_sel_count, 1);
    EXPECT_EQ(in_mouse_sel_objects[0].slot, 1);
    for (const int slot : {1, 0, 1}) {
        play("press J\nframes 1");
        EXPECT_EQ(tg_target_type, TG_DEBRIS);
        EXPECT_EQ(tg_target_object, &hwex_debris[slot].object);
    }
}
