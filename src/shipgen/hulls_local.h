// hulls_local.h: the functions from which the generators of all hull types are put together.
//
// A generator creates a ship with random proportions, at half its final size. It goes from the engines at the
// rear to the nose, and then adds landing legs and wings. For each part it stores the proportions in the ship
// template and builds the part at once. The same state of the random generator must always create the same
// ship, so keep the order in which random numbers are drawn, even where a number has no effect.
#pragma once
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"

int sdshgn_random(int n);  // draws a random number from 0 to n - 1
// Draws a random number that nothing uses. Without it, the random numbers after it would be different, and
// known seeds would make other ships.
inline void sdshgn_skip_random() {
    sdshgn_random(1);
}

// ---- engines
// Each ship has normal engines, larger ones (boosters), and retro engines, which point ahead and slow it
// down.
struct SDSHGNT_engines {  // radius and length of each kind
    float width, length, booster_width, booster_length, retro_width, retro_length;
};
constexpr SDSHGNT_engines SDSHGN_FIGHTER = {0.5f, 2.75f, 1, 5, 1, 2.5f},
                          SDSHGN_FREIGHTER = {2, 11, 4, 20, 4, 10}, SDSHGN_BATTLESHIP = {4, 22, 8, 40, 8, 20};

constexpr float SDSHGN_REAR_Z = -6;  // z at which the rear end of most hulls lies
// Removes all parts from the template, sets its textures, and sets the z at which the rear end of the hull
// lies.
void sdshgn_start_hull(SDSHT_ship_temp& ship_template, float base_z);
// Builds the models of the three kinds of engines, but adds no engines to the ship.
void sdshgn_make_engines(SDSHT_ship_temp& ship_template, const SDSHGNT_engines& sizes);
// Indices in SDSHT_ship_temp::clusters, the five clusters (groups) of engines that a ship can have. A pair of
// pods or wings also gets the next cluster. No ship has all of these engines, so some share a cluster.
enum {
    SDSHGN_NO_ENGINES = -1,
    SDSHGN_MAIN_ENGINES = 0,               // behind the fuselage
    SDSHGN_SIDE_PODS = 0,                  // in pods at the sides of the hull (engine clusters 0 and 1)
    SDSHGN_MAIN_ENGINES_BETWEEN_PODS = 2,  // behind the fuselage of a ship with side pods
    SDSHGN_WING_ENGINES = 1,               // under the first pair of wings (engine clusters 1 and 2)
    SDSHGN_SECOND_WING_ENGINES = 3,        // under the second pair of wings (engine clusters 3 and 4)
};
// Adds engines in a random arrangement behind the fuselage. Returns their cluster, from which the fuselage
// takes its size.
const SDSHENT_engine_cluster& sdshgn_add_main_engines(SDSHT_ship_temp& ship_template,
                                                      int cluster = SDSHGN_MAIN_ENGINES);
// Adds two pods of engines on struts at the sides of the hull. `position` is the position of the left pod.
void sdshgn_add_side_pods(SDSHT_ship_temp& ship_template, const MTT_vector& position);
// Adds two retro engines at the sides of the third fuselage, or of the foremost if the ship has fewer.
void sdshgn_add_retro_engines(SDSHT_ship_temp& ship_template);

// ---- hull: solids that are made by turning a line around the z axis. The position of a part says where its
// front end lies.
struct SDSHGNT_cross_section {  // distances from the axis: to the sides, upwards and downwards
    double width, up, down;
    SDSHGNT_cross_section operator*(double factor) const {
        return {width * factor, up * factor, down * factor};
    }
};
// Resets the part's parameters. Then sets its profile and `distortion`: how its size changes from the front
// to the rear, such as SD_TAPER.
void sdshgn_start_part(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& part, int32_t profile,
                       int32_t distortion);
void sdshgn_set_cross_sections(SDT_cyl_comp& part, const SDSHGNT_cross_section& front,
                               const SDSHGNT_cross_section& middle, const SDSHGNT_cross_section& rear);
// `which` is SDSH_FRONT, SDSH_MIDDLE or SDSH_REAR.
SDSHGNT_cross_section sdshgn_get_cross_section(const SDT_cyl_comp& part, int which);
// Returns a random cross-section for the middle of a part: 1 to 2.1 times as large as its rear end. The field
// `up` is also multiplied by `up_factor`.
SDSHGNT_cross_section sdshgn_random_middle(const SDSHGNT_cross_section& rear, double up_factor = 1);
// Returns the z of the front end of the first `count` fuselages, counted from the rear: the next part begins
// there. Fuselages lie one in front of the other.
double sdshgn_det_front(const SDSHT_ship_temp& ship_template, int count = 4);
// Builds a fuselage with its weapon mounts, in front of the fuselages that the ship has already.
void sdshgn_add_fuselage(SDSHT_ship_temp& ship_template, SDT_cyl_comp& part);
// Adds the fuselage of a fighter, whose rear end fits the engines.
void sdshgn_add_fighter_fuselage(SDSHT_ship_temp& ship_template, const SDSHENT_engine_cluster& engines);
// Adds a fuselage that narrows to a nose, for ships without a cockpit.
void sdshgn_add_nosed_fuselage(SDSHT_ship_temp& ship_template, SDT_cyl_comp& part,
                               const SDSHENT_engine_cluster& engines);
// Adds 1 to 3 fuselages (`count`), one in front of the other. The second and third fuselage get narrow at
// their front end, or with SDSHGN_TWO_WAISTS at both ends.
enum SDSHGNT_waist { SDSHGN_ONE_WAIST, SDSHGN_TWO_WAISTS };
void sdshgn_add_fuselage_row(SDSHT_ship_temp& ship_template, const SDSHENT_engine_cluster& engines, int count,
                             SDSHGNT_waist waist);
// Adds two tails, which form a hook under the ship or, at random, above it. The upper tail is a half circle
// that begins at the rear of the fuselage. The lower tail is straight and points ahead.
void sdshgn_add_tails(SDSHT_ship_temp& ship_template);
void sdshgn_add_neck(SDSHT_ship_temp& ship_template);  // a narrow piece between fuselage and cockpit
enum SDSHGNT_bridge : bool { SDSHGN_NO_BRIDGE, SDSHGN_WITH_BRIDGE };
void sdshgn_add_cockpit(SDSHT_ship_temp& ship_template, SDSHGNT_bridge bridge);
// Adds a bridge on a tower, which stands on the rear part of this fuselage.
void sdshgn_add_bridge_tower(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& fuselage);
void sdshgn_add_freighter_legs(SDSHT_ship_temp& ship_template);
// Sets the ship's radius and, if it has a cockpit, its docking point.
void sdshgn_finish_hull(SDSHT_ship_temp& ship_template);

// ---- wings
// Resets the wing's parameters, and chooses a random type and length. The wing is straight and lies at the
// origin.
void sdshgn_choose_wing(const SDSHT_ship_temp& ship_template, SDT_wing_comp& wing);
// Bends the wing at random: raises its middle, lowers its tip, and turns the whole wing upwards.
void sdshgn_bend_wing(SDT_wing_comp& wing);
// Builds a pair of wings: the right wing from the parameters in pair[0], and its mirror image, whose
// parameters are stored in pair[1]. `cluster` is the index of the group of engines under the right wing; the
// left wing gets the next group.
void sdshgn_add_wing_pair(SDSHT_ship_temp& ship_template, SDT_wing_comp* pair, uint32_t right_type,
                          uint32_t left_type, int cluster);
inline void sdshgn_add_wing_pair(SDSHT_ship_temp& ship_template, SDT_wing_comp* pair, uint32_t type,
                                 int cluster) {
    sdshgn_add_wing_pair(ship_template, pair, type, type, cluster);
}
// Adds a pair of random wings to the second fuselage, or to the first if the ship has only one.
void sdshgn_add_top_wings(SDSHT_ship_temp& ship_template, int cluster = SDSHGN_NO_ENGINES);
// Adds a second pair of wings, which is shorter and slopes down. One ship in three gets no second pair.
void sdshgn_add_bottom_wings(SDSHT_ship_temp& ship_template, int cluster = SDSHGN_NO_ENGINES);
// Adds top and bottom wings, with engines under them if the ship's type has any.
void sdshgn_add_fixed_wings(SDSHT_ship_temp& ship_template);
// Adds top and bottom wings to a ship with pods of engines at its sides. Some types also have engines under
// the top wings.
inline void sdshgn_add_wings_beside_pods(SDSHT_ship_temp& ship_template) {
    // Don't use SDSHGN_WING_ENGINES here: it begins with cluster 1, whose engines are in a pod.
    const bool has_wing_engines = sdsh_find_ship_type(ship_template.type).wing_engines;
    sdshgn_add_top_wings(ship_template, has_wing_engines ? SDSHGN_SECOND_WING_ENGINES : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(ship_template);
}
// Adds top wings if the ship's type has fixed wings as well as moving ones.
void sdshgn_add_extra_wings(SDSHT_ship_temp& ship_template);

// ---- ships without wings, to which several generators add different wings

void sdshgn_build_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_build_freighter(SDSHT_ship_temp& ship_template, SDSHGNT_waist waist = SDSHGN_ONE_WAIST);
// Adds the main engines, the fuselages, the retro engines, the neck and the cockpit of a battleship.
// Battleships have no landing legs.
void sdshgn_add_battleship_hull(SDSHT_ship_temp& ship_template, int cluster = SDSHGN_MAIN_ENGINES);

// ---- the generators, one for each family of ship types. Each needs an empty template whose type is set, and
// leaves a complete ship in the template.
void sdshgn_create_small_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_small_tailed_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_fin_wing_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_flapping_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_joint_flap_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_small_rotor_fighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_single_fuselage_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_triple_hull_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_atmos_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_tailed_atmos_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_fin_wing_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_flapping_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_joint_flap_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_large_rotor_freighter(SDSHT_ship_temp& ship_template);
void sdshgn_create_battleship(SDSHT_ship_temp& ship_template);
void sdshgn_create_wing_engine_battleship(SDSHT_ship_temp& ship_template);
void sdshgn_create_rotor_battleship(SDSHT_ship_temp& ship_template);  // also for triple-hull rotor freighters
void sdshgn_create_train(SDSHT_ship_temp& ship_template);
