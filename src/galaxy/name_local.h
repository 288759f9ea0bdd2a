// name_local.h: the table from which name.cpp takes the names of planets and moons.
#pragma once

constexpr int NM_GROUPS = 23;
// A group holds names for each of these seven types of bodies, in this order: three kinds of gas giants
// (types 0 to 2), planets with life (6), and red, brown and grey rocks (3 to 5).
constexpr int NM_GROUP_TYPES = 7;
constexpr int NM_TYPE_ORDER[NM_GROUP_TYPES] = {0, 1, 2, 6, 3, 4, 5};

struct NMT_name_group {
    const char* theme;
    int count;  // number of names in the group, which must not change (name_groups.cpp)
    const char* names[NM_GROUP_TYPES][4];  // up to four names for each type, then null
};
extern const NMT_name_group nm_name_groups[NM_GROUPS];
