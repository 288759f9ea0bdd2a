// goods.h: counts the kinds of goods, so that tests stay right when the game gets a new kind.
#pragma once
#include <initializer_list>

#include "career/economy.h"

// Returns how many kinds of goods of these groups (EC_GUNS…) markets can sell.
inline int count_sold_goods(std::initializer_list<int> groups) {
    int count = 0;
    for (const int group : groups) count += EC_GROUP[group].used - EC_GROUP[group].first_sold;
    return count;
}
