// ship_design.h: makes a new spacecraft of any type, and holds what all builders of ships share.
//
// shipgen/ builds spacecraft and keeps them in template files. Begin with ship_records.h, then here.
//
// Builders work on a template, mostly sdsh_ship_temp. Each part is built into sd_part_poly_def, appended to
// the emptied sd_work_poly, and becomes a component with a mesh of its own.
#pragma once
#include "device/picture/bmp_list.h"
#include "mesh/sys_design.h"
#include "shipgen/ship_records.h"

extern SDSHT_ship_temp sdsh_ship_temp;  // the design in work

// What is made next; the ship designer sets them.
extern int32_t sdshwn_ship_type;  // 0 to 44
extern char sdsh_design_ship_name[31];
extern int32_t sdshwn_texture_map;  // 0 to 13, added to BM_SHIP_SKIN_SLOT

enum SDSHT_ship_class { SDSH_FIGHTER, SDSH_FREIGHTER, SDSH_LARGE_FREIGHTER, SDSH_WARSHIP, SDSH_CITY_TRAIN };
enum SDSHT_moving_wings {
    SDSH_FIXED_WINGS,
    SDSH_ROTORS,          // two that turn together
    SDSH_COUNTER_ROTORS,  // against each other
    SDSH_TWO_FLAP,
    SDSH_FOUR_FLAP,  // the second pair against the first
    SDSH_JOINTED,    // two, with outer ones at their ends
};
struct SDSHT_ship_type {
    const char* name;
    void (*create)(SDSHT_ship_temp& temp);  // its hull generator
    SDSHT_ship_class ship_class;
    SDSHT_moving_wings moving_wings;
    bool extra_wings;  // fixed ones, though others move
    int wing_engines;  // under its fixed wings: 0, 2 or 4
    float pod_strut;   // how far ahead of the hull's rear the struts of its side pods stand
};
extern const SDSHT_ship_type sdshwn_ship_types[SDSH_TYPES];
const SDSHT_ship_type& sdsh_find_ship_type(int32_t type);  // the first for a number that is none
constexpr int32_t SDSH_NOSED_FREIGHTER = 2, SDSH_BATTLESHIP = 4, SDSH_TRAIN = 6;  // unlike all others

// Makes a new ship into sdsh_ship_temp, by numbers of mt_rand: the same state of the generator, the same
// ship. Speeds and turning rate are left at 0.
void sdsh_create_ship();
void sdsh_clear_design_params(SDSHT_ship_temp& temp);  // marks every part and mount absent

// ---- components
// Adds one and returns its index; -1 and an entry when all are taken. Its mesh may follow.
int sdsh_set_ship_comp(SDSHT_ship& ship, uint32_t type, int32_t mesh, uint32_t damage_limit,
                       const MTT_vector& position, float radius);
// Makes sd_work_poly, with all that was appended to it, the mesh of that component; -1 is passed over.
void sdsh_set_comp_mesh(SDSHT_ship& ship, int comp);

const char* sdsh_find_comp_type_name(uint32_t type);  // "Fuselage", "Light Cannon C-1"; "UNKNOWN"

// Where the wings sit that a fin carries; sd_work_poly still holds that fin.
void sdsh_det_fin_wing_pos(const SDT_wing_comp& fin, MTT_vector& point);

// ---- on the whole ship. Flames take no part in sizes and limits.
void sdsh_det_ship_radius(SDSHT_ship_temp& temp);           // of the hull, before scaling
void sdsh_scale_ship(SDSHT_ship_temp& temp, float factor);  // components, their own meshes, mounts
void sdsh_set_comp_damage_limits(SDSHT_ship& ship);         // by size and type
void sdsh_clear_comp_damage(SDSHT_ship& ship);
void sdsh_det_cargo_capacity(SDSHT_ship& ship);  // of fuselage and neck

struct SDSHT_extents {
    float length, width, height;  // halved
    float surface;                // of a sphere of half the ship's radius
    float volume;                 // pi times the fourth power of half the radius
};
SDSHT_extents sdsh_det_ship_extents(const SDSHT_ship& ship);

// Vertices and indices of each mesh, a line each, for the ship designer.
void sdsh_count_ship_polys(const SDSHT_ship& ship);
extern char sdshwn_ship_info[5'000];
