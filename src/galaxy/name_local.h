// name_local.h: the table from which name.cpp takes the names of planets and moons.
#pragma once

constexpr int NM_GROUPS = 23;
constexpr int NM_GROUP_TYPES = 7;
// The types of bodies for which a group has names (galaxy/star_system.h), in the order of its rows
constexpr int NM_TYPE_ORDER[NM_GROUP_TYPES] = {0, 1, 2, 6, 3, 4, 5};

struct NMT_name_group {
    const char* theme;
    int count;  // number of names in the group, which must not change (name_groups.cpp)
    const char* names[NM_GROUP_TYPES][4];  // up to four names for each type, then null
};
extern const NMT_name_group nm_name_groups[NM_GROUPS];
