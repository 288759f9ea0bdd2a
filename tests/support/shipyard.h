// shipyard.h: for tests that build ships, without a window.
#pragma once
#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "frame/init_designs.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "weapons/sys_weapon_design.h"

struct Shipyard : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        mt_init_tables();
        in_create_poly_defs();
        sd_init_design_library();
        sdwd_init();
    }
    // Builds a ship of this type. The same seed always gives the same ship.
    static SDSHT_ship_temp& create(int type, uint32_t seed = 1) {
        mt_reseed(seed);
        sdshwn_ship_type = type;
        sdsh_create_ship();
        return sdsh_ship_temp;
    }
};

// Returns six times the volume of a closed model: above 0 if its faces look outwards, below 0 if inwards.
// Adds up the volumes between the origin and each triangle.
inline double det_volume(const INT_d3d_poly_def& model) {
    double volume = 0;
    const auto corner = [&model](int i) {
        const D3DT_vertex& v = model.vertices[model.indices[i]];
        return MTT_vector{v.x, v.y, v.z};
    };
    for (int i = 0; i < model.index_count; i += 3) {
        MTT_vector cross;
        mt_cross_product(corner(i + 1), corner(i + 2), cross);
        volume += mt_dot_product(corner(i), cross);
    }
    return volume;
}
