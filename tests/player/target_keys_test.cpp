// The keys that select the player's target.
#include <gtest/gtest.h>

#include "device/input/di_lib.h"
#include "support/flight.h"

TEST(target_keys, the_city_key_selects_all_cities_and_towns_in_turn) {
    start_flight();
    pl_planets[EARTH].city_count = pl_planets[EARTH].base_count = 2;  // two cities and two towns
    kb_load_default_key_maps();
    tg_clear_target();
    di_key_state[kb_tactical_keys[KB_TACTICAL_TARGET_CITY].key] = 0x80;  // the key is down
    // Each press selects the next settlement: cities first, then towns, then from the beginning.
    const std::pair<int, int> round[] = {
        {TG_CITY, 0}, {TG_CITY, 1}, {TG_TOWN, 0}, {TG_TOWN, 1}, {TG_CITY, 0}};
    for (const auto& [type, number] : round) {
        tgls_select_next_target();
        EXPECT_EQ(tg_target_type, type);
        EXPECT_EQ(type == TG_CITY ? tg_target_city : tg_target_town, number);
    }
}
