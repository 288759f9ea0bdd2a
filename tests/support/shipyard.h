// shipyard.h: what building ships needs, with no window.
#pragma once
#include <gtest/gtest.h>

#include "device/d3d_lib.h"
#include "mesh/design_library.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "structures/sys_weapon_design.h"

struct Shipyard : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        mt_init_tables();
        in_create_poly_defs();
        sd_init_design_library();
        sdwd_init();
    }
    // A new ship of that type, the same one for each seed.
    static SDSHT_ship_temp& create(int type, uint32_t seed = 1) {
        mt_reseed(seed);
        sdshwn_ship_type = type;
        sdsh_create_ship();
        return sdsh_ship_temp;
    }
};
