// ship_design.h: creates a new spacecraft of any type, and declares the functions that all builders of ships
// share.
//
// The folder shipgen/ builds spacecraft and reads and writes their template files. Begin with ship_records.h,
// then read this file.
//
// Builders work on a ship template, usually sdsh_ship_temp. They make one part of the hull after the other in
// sd_part_poly_def, and copy it to sd_work_poly, where weapon mounts are added. The result is the model of a
// component: a piece of the ship that has a position and can be damaged.
#pragma once
#include "device/picture/bmp_list.h"
#include "mesh/sys_design.h"
#include "shipgen/ship_records.h"

extern SDSHT_ship_temp sdsh_ship_temp;  // the ship that is being built or designed

// What sdsh_create_ship creates next. The ship designer sets the type and the skin.
extern int32_t sdshwn_ship_type;        // row of sdshwn_ship_types
extern char sdsh_design_ship_name[31];  // always empty
extern int32_t sdshwn_texture_map;      // which skin: 0 to 13, added to BM_SHIP_SKIN_SLOT

enum SDSHT_ship_class { SDSH_FIGHTER, SDSH_FREIGHTER, SDSH_LARGE_FREIGHTER, SDSH_WARSHIP, SDSH_CITY_TRAIN };
// Wings that move while the ship flies.
enum SDSHT_moving_wings {
    SDSH_FIXED_WINGS,
    SDSH_ROTORS,          // two rotors that turn the same way
    SDSH_COUNTER_ROTORS,  // two rotors that turn against each other
    SDSH_TWO_FLAP,        // two wings that beat
    SDSH_FOUR_FLAP,       // four wings that beat; one pair goes up while the other goes down
    SDSH_JOINTED,         // two wings that beat, with outer wings jointed to their tips
};
struct SDSHT_ship_type {
    const char* name;
    void (*create)(SDSHT_ship_temp& ship_template);  // its hull generator
    SDSHT_ship_class ship_class;
    SDSHT_moving_wings moving_wings;
    bool extra_wings;  // the ship has fixed wings beside its moving ones
    int wing_engines;  // number of engine clusters under its fixed wings: 0, 2 or 4
    float pod_strut;   // distance from the rear of the hull to the struts of its side pods
};
extern const SDSHT_ship_type sdshwn_ship_types[SDSH_TYPES];
const SDSHT_ship_type& sdsh_find_ship_type(int32_t type);  // returns row 0 if there is no such type
// Three types of ships that need special treatment: rows of sdshwn_ship_types.
constexpr int32_t SDSH_NOSED_FREIGHTER = 2, SDSH_BATTLESHIP = 4, SDSH_TRAIN = 6;

// Creates a new ship with random proportions in sdsh_ship_temp. The same state of the random generator always
// creates the same ship. The speeds and the turning rate of the ship stay 0.
void sdsh_create_ship();
// Marks all parts, engines and weapon mounts of a template as absent.
void sdsh_clear_design_params(SDSHT_ship_temp& ship_template);

// ---- components
// Appends a component to the ship and returns its index. Returns -1 after logging an error if the ship has no
// room for it. `mesh` is the component's model, a row of the Poly Table; sdsh_set_comp_mesh can also set it
// later. Of `damage_limit` only the low 16 bits count, and sdsh_set_comp_damage_limits replaces it when the
// ship is complete.
int sdsh_set_ship_comp(SDSHT_ship& ship, uint32_t type, int32_t mesh, uint32_t damage_limit,
                       const MTT_vector& position, float radius);
// Turns sd_work_poly into the model of this component. Does nothing if `comp` is -1.
void sdsh_set_comp_mesh(SDSHT_ship& ship, int comp);

// Returns a name such as "Fuselage" or "Light Cannon C-1", or "UNKNOWN".
const char* sdsh_find_comp_type_name(uint32_t type);

// Sets `point` to the position on a fin where wings are attached. sd_work_poly must still hold the model of
// the fin. Logs an error and leaves `point` alone if there is no such type of wing.
void sdsh_det_fin_wing_pos(const SDT_wing_comp& fin, MTT_vector& point);

// ---- the whole ship. Radius, damage limits, cargo capacity and extents leave out the flames.
void sdsh_det_ship_radius(SDSHT_ship_temp& ship_template);  // sets hull_radius
// Enlarges the ship with its components and weapon mounts. The models of weapons and flames stay as they are,
// because all ships share them. The widths of flames (`scale`) and hull_radius don't change either.
void sdsh_scale_ship(SDSHT_ship_temp& ship_template, float factor);
void sdsh_set_comp_damage_limits(SDSHT_ship& ship);  // from size and type of each component, also of weapons
void sdsh_clear_comp_damage(SDSHT_ship& ship);
void sdsh_det_cargo_capacity(SDSHT_ship& ship);  // sets cargo_capacity, from fuselages and neck

struct SDSHT_extents {
    float length, width, height;  // half the size along z, x and y
    // Not used by the game: the surface of a sphere with half the ship's radius, and pi times the fourth
    // power of half the ship's radius, which isn't a volume.
    float surface, volume;
};
SDSHT_extents sdsh_det_ship_extents(const SDSHT_ship& ship);

// Writes the number of vertices and indices of each model to sdshwn_ship_info, which the ship designer shows.
void sdsh_count_ship_polys(const SDSHT_ship& ship);
extern char sdshwn_ship_info[5'000];
