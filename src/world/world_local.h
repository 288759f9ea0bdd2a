// world_local.h: functions that add the objects of the world to a checksum, by which tests compare two runs
// of the game. There is one function for each kind of object.
#pragma once
#include <initializer_list>
#include <type_traits>

#include "base/maths.h"
#include "base/utility.h"

// A checksum to which fields are added one by one. Whole records can't be added, because their padding and
// pointers differ between runs.
struct RECT_sum {
    uint64_t value = UT_EMPTY_CHECKSUM;
    template <typename T>
    void add(const T& field) {
        static_assert(std::is_arithmetic_v<T>);
        value = ut_add_to_checksum(value, &field, sizeof field);
    }
    void add(const MTT_vector& v) {
        for (const float f : {v.x, v.y, v.z}) add(f);
    }
};

// The loaded surface with its plants and cities, or the ring with its asteroids.
void rec_add_ground(RECT_sum& sum);
void rec_add_drawables(RECT_sum& sum);
void rec_add_ships(RECT_sum& sum);
void rec_add_weapon_fire(RECT_sum& sum);
void rec_add_effects(RECT_sum& sum);
void rec_add_animals(RECT_sum& sum);
void rec_add_contracts(RECT_sum& sum);
void rec_add_stations(RECT_sum& sum);
