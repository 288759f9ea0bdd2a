// goods.h: how many kinds of goods there are. Tests ask here, as every new weapon adds one.
#pragma once
#include <initializer_list>

#include "career/economy.h"

inline int count_sold_goods(std::initializer_list<int> groups) {
    int count = 0;
    for (const int group : groups) count += EC_GROUP[group].used - EC_GROUP[group].first_sold;
    return count;
}
