// Ships for sale that stand in cities.
#include <gtest/gtest.h>

#include <map>

#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "galaxy/population.h"
#include "galaxy/star_system.h"
#include "scenes/game.h"

// Removes all other ships, creates those for sale in Sol's 19 cities, and checks where they stand.
TEST(city_sale, at_most_three_ships_in_each_city_and_none_without_cities) {
    d3d_no_window = true;
    scene_start_game();
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) hw_delete_ship(hwsh_ships[i]);
    uint32_t& counted = sl_sys_ship_counts[HWSH_ROLE_FOR_SALE];  // the game's own count of ships for sale
    counted = 0;
    EXPECT_EQ(sl_det_system_city_count(), 19);
    sl_create_city_sale_ships();
    std::map<int32_t, int> by_city;
    uint32_t ships = 0;
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& ship = hwsh_ships[i];
        if (!ship.object) continue;
        ++ships;
        EXPECT_EQ(ship.purpose, HWSH_FOR_SALE);
        EXPECT_EQ(ship.mode, HWSH_LANDED_AT_CITY);
        EXPECT_EQ(ship.order_a_kind, HWSH_TO_SETTLEMENT);
        // The record of a ship calls its home "order A". Here the home is a city: the low 16 bits of its id
        // are the number of the planet or moon, and the others the city's index.
        const int body = ship.order_a_id & 0xffff, city = ship.order_a_id >> 16;
        EXPECT_GT(body, 0);
        EXPECT_LT(city, pl_planets[body].city_count);
        EXPECT_LE(++by_city[ship.order_a_id], 3);
    }
    EXPECT_GT(ships, 10u);
    EXPECT_EQ(counted, ships);
    scene_run_frames(200);  // the ships must stay where they are, waiting for a buyer
    const auto stands_for_sale = [](const HWSHT_ship& ship) {
        return ship.object && ship.purpose == HWSH_FOR_SALE && ship.mode == HWSH_LANDED_AT_CITY;
    };
    EXPECT_EQ(std::count_if(hwsh_ships, hwsh_ships + HWSH_MAX_SHIPS, stands_for_sale), ships);

    for (int i = 1; i < pl_planet_count; ++i) pl_planets[i].city_count = 0;
    sl_create_city_sale_ships();
    EXPECT_EQ(counted, ships) << "a ship was made although there are no cities";
    in_shut_down();
}
