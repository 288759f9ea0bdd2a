// hulls_local.h: what the hull generators of all families share.
//
// A generator draws the proportions of each part into the template and builds it at once, from the engines at
// the rear to the nose, then legs and wings. The order of the draws decides which ship a state of the random
// generator makes, so a draw stays even where its result is always 0.
#pragma once
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"

int sdshgn_draw(int n);  // 0 to n - 1

// ---- engines
struct SDSHGNT_engines {  // half widths
    float width, length, booster_width, booster_length, retro_width, retro_length;
};
constexpr SDSHGNT_engines SDSHGN_FIGHTER = {0.5f, 2.75f, 1, 5, 1, 2.5f},
                          SDSHGN_FREIGHTER = {2, 11, 4, 20, 4, 10}, SDSHGN_BATTLESHIP = {4, 22, 8, 40, 8, 20};

void sdshgn_start_hull(SDSHT_ship_temp& temp, float base_z);  // chooses a skin; all parts are absent
void sdshgn_make_engines(SDSHT_ship_temp& temp, const SDSHGNT_engines& sizes);
// Those behind the fuselage, which takes its sizes from theirs.
const SDSHENT_engine_cluster& sdshgn_add_main_engines(SDSHT_ship_temp& temp, int cluster = 0);
// Clusters 0 and 1: pods on struts, there and at -x.
void sdshgn_add_side_pods(SDSHT_ship_temp& temp, const MTT_vector& position);
void sdshgn_add_retro_engines(SDSHT_ship_temp& temp);

// ---- hull: cylinders, placed by their front end
struct SDSHGNT_ring {  // half sizes across
    double width, up, down;
    SDSHGNT_ring operator*(double factor) const { return {width * factor, up * factor, down * factor}; }
};
// Clears the record and sets what is given.
void sdshgn_start_part(const SDSHT_ship_temp& temp, SDT_cyl_comp& part, int32_t profile, int32_t distortion);
void sdshgn_set_rings(SDT_cyl_comp& part, const SDSHGNT_ring& front, const SDSHGNT_ring& middle,
                      const SDSHGNT_ring& rear);
SDSHGNT_ring sdshgn_find_ring(const SDT_cyl_comp& part, int ring);
SDSHGNT_ring sdshgn_draw_middle(const SDSHGNT_ring& rear, double up_factor = 1);  // mostly wider
// Where the first so many fuselages end and the next part starts; absent ones have no length.
double sdshgn_det_front(const SDSHT_ship_temp& temp, int fuselages = 4);
void sdshgn_add_fuselage(SDSHT_ship_temp& temp, SDT_cyl_comp& part);  // there, with its weapon mounts
void sdshgn_add_fighter_fuselage(SDSHT_ship_temp& temp, const SDSHENT_engine_cluster& engines);
// Narrows to a nose, for ships without cockpit.
void sdshgn_add_nosed_fuselage(SDSHT_ship_temp& temp, SDT_cyl_comp& part,
                               const SDSHENT_engine_cluster& engines);
// Two or three in a row. The further ones have a waist at their front, on battleships at both ends.
enum SDSHGNT_waist { SDSHGN_ONE_WAIST, SDSHGN_TWO_WAISTS };
void sdshgn_add_fuselage_row(SDSHT_ship_temp& temp, const SDSHENT_engine_cluster& engines, int count,
                             SDSHGNT_waist waist);
void sdshgn_add_tails(SDSHT_ship_temp& temp);
void sdshgn_add_neck(SDSHT_ship_temp& temp);
void sdshgn_add_cockpit(SDSHT_ship_temp& temp, bool with_bridge);
// Stands on the rear of that fuselage.
void sdshgn_add_bridge_tower(SDSHT_ship_temp& temp, const SDT_cyl_comp& fuselage);
void sdshgn_add_freighter_legs(SDSHT_ship_temp& temp);
void sdshgn_finish_hull(SDSHT_ship_temp& temp);  // radius and cockpit point

// ---- wings
constexpr int SDSHGN_NO_ENGINES = -1;
void sdshgn_draw_wing(const SDSHT_ship_temp& temp, SDT_wing_comp& wing);  // a straight one at the origin
void sdshgn_draw_wing_bends(SDT_wing_comp& wing);
// Builds the right one, pair[0], and its mirror. Engine clusters `cluster` and the next hang under them.
void sdshgn_add_wing_pair(SDSHT_ship_temp& temp, SDT_wing_comp* pair, uint32_t right_type, uint32_t left_type,
                          int cluster = SDSHGN_NO_ENGINES);
void sdshgn_add_top_wings(SDSHT_ship_temp& temp, int cluster = SDSHGN_NO_ENGINES);
void sdshgn_add_bottom_wings(SDSHT_ship_temp& temp, int cluster = SDSHGN_NO_ENGINES);  // two ships in three
// If the ship's type has them: engines under both pairs, and a top pair beside wings that move.
void sdshgn_add_fixed_wings(SDSHT_ship_temp& temp);
void sdshgn_add_extra_wings(SDSHT_ship_temp& temp);

// ---- from the start to the landing legs
void sdshgn_build_fighter(SDSHT_ship_temp& temp);
void sdshgn_build_freighter(SDSHT_ship_temp& temp, SDSHGNT_waist waist = SDSHGN_ONE_WAIST);
// From the main engines to the cockpit; battleships have no legs.
void sdshgn_add_battleship_hull(SDSHT_ship_temp& temp, int cluster = 0);

// ---- the generators. Each takes a cleared template with its type set and leaves a finished ship.
void sdshgn_create_small_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_small_tailed_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_fin_wing_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_flapping_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_joint_flap_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_small_rotor_fighter(SDSHT_ship_temp& temp);
void sdshgn_create_single_fuselage_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_triple_hull_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_atmos_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_tailed_atmos_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_fin_wing_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_flapping_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_joint_flap_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_large_rotor_freighter(SDSHT_ship_temp& temp);
void sdshgn_create_battleship(SDSHT_ship_temp& temp);
void sdshgn_create_wing_engine_battleship(SDSHT_ship_temp& temp);
void sdshgn_create_rotor_battleship(SDSHT_ship_temp& temp);  // and triple-hull rotor freighters
void sdshgn_create_train(SDSHT_ship_temp& temp);
