// ship_types.cpp: the tables of ship types and component types, and the function that creates a new ship.
#include <iterator>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "shipgen/hulls_local.h"
#include "shipgen/ship_templates.h"

// clang-format off
constexpr SDSHT_ship_type sdshwn_ship_types[SDSH_TYPES] = {
    // Number, name, hull generator, class, moving wings, extra_wings, wing_engines, pod_strut (see SDSHT_ship_type)
    /*  0 */ {"Small Fighter",                           sdshgn_create_small_fighter,              SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 0,  0},
    /*  1 */ {"Small Tailed Fighter",                    sdshgn_create_small_tailed_fighter,       SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 0,  0},
    /*  2 */ {"Large Single Fuselage Freighter",         sdshgn_create_single_fuselage_freighter,  SDSH_LARGE_FREIGHTER, SDSH_FIXED_WINGS,    false, 0,  0},
    /*  3 */ {"Large Atmospheric Freighter",             sdshgn_create_atmos_freighter,            SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 0,  0},
    /*  4 */ {"Battleship",                              sdshgn_create_battleship,                 SDSH_WARSHIP,         SDSH_FIXED_WINGS,    false, 0, 30},
    /*  5 */ {"Large Tailed Atmospheric Freighter",      sdshgn_create_tailed_atmos_freighter,     SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 0, 15},
    /*  6 */ {"Train",                                   sdshgn_create_train,                      SDSH_CITY_TRAIN,      SDSH_FIXED_WINGS,    false, 0,  0},
    /*  7 */ {"Large Triple Hull Freighter",             sdshgn_create_triple_hull_freighter,      SDSH_LARGE_FREIGHTER, SDSH_FIXED_WINGS,    false, 0, 30},
    /*  8 */ {"Small Fighter+2 Wing Engines",            sdshgn_create_small_fighter,              SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 2,  0},
    /*  9 */ {"Small Fighter+4 Wing Engines",            sdshgn_create_small_fighter,              SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 4,  0},
    /* 10 */ {"Small Tailed Fighter+2 Wing Engines",     sdshgn_create_small_tailed_fighter,       SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 2,  0},
    /* 11 */ {"Large Atmos Freighter+2 Wing Engines",    sdshgn_create_atmos_freighter,            SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 2,  0},
    /* 12 */ {"Large Atmos Freighter+4 Wing Engines",    sdshgn_create_atmos_freighter,            SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 4,  0},
    /* 13 */ {"Tailed Atmos Freighter+2 Wing Engines",   sdshgn_create_tailed_atmos_freighter,     SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 2, 15},
    /* 14 */ {"Small Fin Winged Fighter",                sdshgn_create_fin_wing_fighter,           SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 0,  0},
    /* 15 */ {"Small Fin Winged Fighter+2 Wing Engines", sdshgn_create_fin_wing_fighter,           SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 2,  0},
    /* 16 */ {"Small Fin Winged Fighter+4 Wing Engines", sdshgn_create_fin_wing_fighter,           SDSH_FIGHTER,         SDSH_FIXED_WINGS,    false, 4,  0},
    /* 17 */ {"Small Counter Rotor Fighter",             sdshgn_create_small_rotor_fighter,        SDSH_FIGHTER,         SDSH_COUNTER_ROTORS, false, 0,  0},
    /* 18 */ {"Small Counter Rotor Fighter + Wings",     sdshgn_create_small_rotor_fighter,        SDSH_FIGHTER,         SDSH_COUNTER_ROTORS, true,  0,  0},
    /* 19 */ {"Small Rotor Fighter",                     sdshgn_create_small_rotor_fighter,        SDSH_FIGHTER,         SDSH_ROTORS,         false, 0,  0},
    /* 20 */ {"Small Rotor Fighter + Wings",             sdshgn_create_small_rotor_fighter,        SDSH_FIGHTER,         SDSH_ROTORS,         true,  0,  0},
    /* 21 */ {"Small 2 Wing Flapping Fighter",           sdshgn_create_flapping_fighter,           SDSH_FIGHTER,         SDSH_TWO_FLAP,       false, 0,  0},
    /* 22 */ {"Small 2 Wing Flapping Fighter + Wings",   sdshgn_create_flapping_fighter,           SDSH_FIGHTER,         SDSH_TWO_FLAP,       true,  0,  0},
    /* 23 */ {"Small 4 Wing Flapping Fighter",           sdshgn_create_flapping_fighter,           SDSH_FIGHTER,         SDSH_FOUR_FLAP,      false, 0,  0},
    /* 24 */ {"Small 4 Wing Flapping Fighter + Wings",   sdshgn_create_flapping_fighter,           SDSH_FIGHTER,         SDSH_FOUR_FLAP,      true,  0,  0},
    /* 25 */ {"Large Fin Winged Freighter",              sdshgn_create_fin_wing_freighter,         SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 0,  0},
    /* 26 */ {"Large Fin Winged Freighter+2 Engines",    sdshgn_create_fin_wing_freighter,         SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 2,  0},
    /* 27 */ {"Large Fin Winged Freighter+4 Engines",    sdshgn_create_fin_wing_freighter,         SDSH_FREIGHTER,       SDSH_FIXED_WINGS,    false, 4,  0},
    /* 28 */ {"Small 2 Wing Jointed Flap Fighter",       sdshgn_create_joint_flap_fighter,         SDSH_FIGHTER,         SDSH_JOINTED,        false, 0,  0},
    /* 29 */ {"Small 2 Wing Jointed Flap Fighter+Wings", sdshgn_create_joint_flap_fighter,         SDSH_FIGHTER,         SDSH_JOINTED,        true,  0,  0},
    /* 30 */ {"Large Triple Hull C-Rotor Freighter",     sdshgn_create_rotor_battleship,           SDSH_LARGE_FREIGHTER, SDSH_COUNTER_ROTORS, false, 0,  0},
    /* 31 */ {"Large Triple Hull Rotor Freighter",       sdshgn_create_rotor_battleship,           SDSH_LARGE_FREIGHTER, SDSH_ROTORS,         false, 0,  0},
    /* 32 */ {"Large Counter Rotor Freighter",           sdshgn_create_large_rotor_freighter,      SDSH_FREIGHTER,       SDSH_COUNTER_ROTORS, false, 0,  0},
    /* 33 */ {"Large Counter Rotor Freighter + Wings",   sdshgn_create_large_rotor_freighter,      SDSH_FREIGHTER,       SDSH_COUNTER_ROTORS, true,  0,  0},
    /* 34 */ {"Large Rotor Freighter",                   sdshgn_create_large_rotor_freighter,      SDSH_FREIGHTER,       SDSH_ROTORS,         false, 0,  0},
    /* 35 */ {"Large Rotor Freighter + Wings",           sdshgn_create_large_rotor_freighter,      SDSH_FREIGHTER,       SDSH_ROTORS,         true,  0,  0},
    /* 36 */ {"Large 2 Wing Flapping Freighter",         sdshgn_create_flapping_freighter,         SDSH_FREIGHTER,       SDSH_TWO_FLAP,       false, 0,  0},
    /* 37 */ {"Large 2 Wing Flapping Freighter + Wings", sdshgn_create_flapping_freighter,         SDSH_FREIGHTER,       SDSH_TWO_FLAP,       true,  0,  0},
    /* 38 */ {"Large 4 Wing Flapping Freighter",         sdshgn_create_flapping_freighter,         SDSH_FREIGHTER,       SDSH_FOUR_FLAP,      false, 0,  0},
    /* 39 */ {"Large 4 Wing Flapping Freighter + Wings", sdshgn_create_flapping_freighter,         SDSH_FREIGHTER,       SDSH_FOUR_FLAP,      true,  0,  0},
    /* 40 */ {"Large 2 Wing Joint Flap Freighter",       sdshgn_create_joint_flap_freighter,       SDSH_FREIGHTER,       SDSH_JOINTED,        false, 0,  0},
    /* 41 */ {"Large 2 Wing Joint Flap Freighter+Wings", sdshgn_create_joint_flap_freighter,       SDSH_FREIGHTER,       SDSH_JOINTED,        true,  0,  0},
    /* 42 */ {"Battleship",                              sdshgn_create_wing_engine_battleship,     SDSH_WARSHIP,         SDSH_FIXED_WINGS,    false, 4,  0},
    /* 43 */ {"Counter-Rotor Battleship",                sdshgn_create_rotor_battleship,           SDSH_WARSHIP,         SDSH_COUNTER_ROTORS, false, 0,  0},
    /* 44 */ {"Rotor Battleship",                        sdshgn_create_rotor_battleship,           SDSH_WARSHIP,         SDSH_ROTORS,         false, 0,  0},
};

const SDSHT_ship_type& sdsh_find_ship_type(int32_t type) {
    return sdshwn_ship_types[type >= 0 && type < SDSH_TYPES ? type : 0];
}

static constexpr struct {
    uint32_t type;
    const char* name;
} sdsh_comp_type_names[] = {
    {SDSH_COWLING,             "Engine Cowling"},
    {SDSH_ENGINE_MOUNTING,     "Engine Mounting"},
    {SDSH_FUSELAGE,            "Fuselage"},
    {SDSH_NECK,                "Neck"},
    {SDSH_COCKPIT,             "Cockpit"},
    {SDSH_UPPER_TAIL,          "Upper Tail"},
    {SDSH_LOWER_TAIL,          "Lower Tail"},
    {SDSH_BRIDGE,              "Bridge"},
    {SDSH_TOP_WING,            "Top Wing"},
    {SDSH_BOTTOM_WING,         "Bottom Wing"},
    {SDSH_FRONT_UPPER_LEG,     "Front Upper Leg"},
    {SDSH_FRONT_LOWER_LEG,     "Front Lower Leg"},
    {SDSH_FRONT_FOOT,          "Front Foot"},
    {SDSH_REAR_UPPER_LEG,      "Rear Upper Leg"},
    {SDSH_REAR_LOWER_LEG,      "Rear Lower Leg"},
    {SDSH_REAR_FOOT,           "Back Foot"},
    {SDSH_FIN,                 "Fin"},
    {SDSH_FIN_WING,            "Fin Mounted Wing"},
    {SDSH_ROTOR,               "Rotor"},
    {SDSH_COUNTER_BLADE,       "Rotor"},
    {SDSH_CROSSED_BLADE,       "Rotor"},
    {SDSH_FLAPPING_WING,       "Flapping Wing"},
    {SDSH_LEFT_FLAPPING_WING,  "Flapping Wing"},
    {SDSH_RIGHT_WING_TIP,      "Flapping Wing"},
    {SDSH_LEFT_WING_TIP,       "Flapping Wing"},
    {SDSH_ENGINE,              "Engine"},
    {SDSH_BOOSTER,             "Engine (Booster)"},
    {SDSH_RETRO,               "Engine (Retro)"},
    {SDSH_LIGHT_CANNON,        "Light Cannon C-1"},
    {SDSH_LIGHT_CANNON + 1,    "Light Cannon C-2"},
    {SDSH_LIGHT_CANNON + 2,    "Light Cannon C-3"},
    {SDSH_LIGHT_CANNON + 3,    "Light Cannon C-4"},
    {SDSH_LIGHT_CANNON + 4,    "Light Cannon C-5"},
    {SDSH_LIGHT_CANNON + 5,    "Light Cannon C-6"},
    {SDSH_LIGHT_CANNON + 6,    "Light Cannon C-7"},
    {SDSH_LIGHT_CANNON + 7,    "Light Cannon C-8"},
    {SDSH_LIGHT_CANNON + 8,    "Light Cannon C-9"},
    {SDSH_HEAVY_CANNON,        "Heavy Cannon C-1"},
    {SDSH_HEAVY_CANNON + 1,    "Heavy Cannon C-2"},
    {SDSH_HEAVY_CANNON + 2,    "Heavy Cannon C-3"},
    {SDSH_HEAVY_CANNON + 3,    "Heavy Cannon C-4"},
    {SDSH_HEAVY_CANNON + 4,    "Heavy Cannon C-5"},
    {SDSH_HEAVY_CANNON + 5,    "Heavy Cannon C-6"},
    {SDSH_HEAVY_CANNON + 6,    "Heavy Cannon C-7"},
    {SDSH_HEAVY_CANNON + 7,    "Heavy Cannon C-8"},
    {SDSH_HEAVY_CANNON + 8,    "Heavy Cannon C-9"},
    {SDSH_FLAME,               "Thrust Normal"},
    {SDSH_BOOSTER_FLAME,       "Thrust Booster"},
    {SDSH_RETRO_FLAME,         "Thrust Retro"},
};
// clang-format on

const char* sdsh_find_comp_type_name(uint32_t type) {
    for (const auto& row : sdsh_comp_type_names)
        if (row.type == type) return row.name;
    return "UNKNOWN";
}

void sdsh_create_ship() {
    constexpr float FINAL_SCALE = 2;  // the generators build ships at half their size
    UT_TRACE("Creating Ship");
    SDSHT_ship_temp& ship_template = sdsh_ship_temp;
    sdsh_free_ship_poly_defs(ship_template.ship);
    ship_template = {};
    ship_template.type = sdshwn_ship_type;
    ut_copy_text(ship_template.ship.name, sizeof ship_template.ship.name, sdsh_design_ship_name);
    for (int i = 0; i < int(std::size(ship_template.ship.skins)); ++i)
        ship_template.ship.skins[i] = i < BM_SHIP_SKINS ? BM_SHIP_SKIN_SLOT + i : -1;

    sd_empty_work_poly(sd_work_poly, "SPACECRAFT COMP");  // the name that all models of the ship get
    sdsh_find_ship_type(ship_template.type).create(ship_template);
    sdsh_scale_ship(ship_template, FINAL_SCALE);
    sdsh_set_comp_damage_limits(ship_template.ship);
    sdsh_det_cargo_capacity(ship_template.ship);
    sdsh_count_ship_polys(ship_template.ship);
    UT_TRACE("Created Ship");
}
