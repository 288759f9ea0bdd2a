// name_local.h: the table behind name.cpp.
#pragma once

constexpr int NM_GROUPS = 23;
constexpr int NM_TYPE_ORDER[] = {0, 1, 2, 6, 3, 4, 5};  // types of bodies that the columns of a group suit

struct NMT_name_group {
    const char* theme;
    int count;
    const char* names[7][4];
};
extern const NMT_name_group nm_name_groups[NM_GROUPS];
