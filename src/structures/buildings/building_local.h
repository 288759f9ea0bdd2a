// building_local.h: the kit with which the parts of buildings are made, and the steps of a system's build.
//
// Makers return a piece. A recipe starts the working model, adds pieces to it and finishes it as a part.
#pragma once
#include "mesh/vertices.h"
#include "structures/buildings/building_parts.h"

// ---- what start-up has loaded
enum : int32_t {  // profiles; the pickers below know more
    SDBD_TUBE_PROFILE = 300,
    SDBD_SHAFT_PROFILE = 301,
    SDBD_BODY_PROFILE = 320,
    SDBD_LENS_PROFILE = 350,
    SDBD_DISK_PROFILE = 351,
    SDBD_STEM_DISK_PROFILE = 352,
    SDBD_SPACER_PROFILE = 355,
    SDBD_SPOKE_PROFILE = 369,
    SDBD_TIER_PROFILE = 430,
    SDBD_SPIKE_PROFILE = 440,
    SDBD_PAD_PROFILE = 450,
    SDBD_CANOPY_PROFILE = 460,
};
struct SDBDT_models {  // those that are used whole
    SDT_poly_def buttresses[5], foundations[2], pylon, earth_a, earth_b, garden;
};
extern SDBDT_models sdbd_models;

// ---- pieces
// A profile turned about z. It spans from `shift` back to `shift - length`. Widths and heights count from
// the axis.
struct SDBDT_sweep {
    int segments;
    int32_t profile;
    float width, length;
    float shift = 0;
    float lower = width, upper = width;  // heights towards -y and +y
    int32_t x_angle = 0;
};
SDT_poly_def sdbd_create_cyl_part(const SDBDT_sweep& sweep);
// With four segments a square whose sides lie `width` from the axis.
SDT_poly_def sdbd_create_square_part(const SDBDT_sweep& sweep);
// The same, scaled until the profile's first ring has that size.
SDT_poly_def sdbd_create_square_part_fit(const SDBDT_sweep& sweep, float size);
SDT_poly_def sdbd_create_taper_part(const SDBDT_sweep& sweep, float first_ring_factor);
SDT_poly_def sdbd_create_bent_part(const SDBDT_sweep& sweep, int32_t angle, float radius);

void sdbd_move(SDT_poly_def& piece, const MTT_vector& offset);
void sdbd_turn(SDT_poly_def& piece, int32_t x_angle, int32_t y_angle, int32_t z_angle);
void sdbd_fit(SDT_poly_def& piece, const MTT_vector& size);

// Each draws one random number. Profiles, but for the last: one of three models, fitted to that size.
int32_t sdbd_det_pillar_type();
int32_t sdbd_det_ring_type();
int32_t sdbd_det_terrace_type();
int32_t sdbd_det_base_type();
int32_t sdbd_det_base2_type();
int32_t sdbd_det_spire_type();
SDT_poly_def sdbd_copy_buttress(const MTT_vector& size);

// ---- the working model
void sdbd_start(const char* name = "BUILDING COMP");
void sdbd_add(const SDT_poly_def& piece, const MTT_vector& offset = {0, 0, 0});
void sdbd_finish(SDBDT_part part, int spheres = 0);
void sdbd_finish_piece(SDBDT_part part, const SDT_poly_def& piece, int spheres = 0);  // all three steps

// While it is set, makers take simplified profiles, and finishing makes the part's coarse twin, if it has
// one.
extern bool sdbd_making_twins;

// ---- the parts of a system
void sdbd_release_parts();
void sdbd_report_parts();  // their sizes, into the diagnostics log
// The models that a building takes for the part, one for each level.
void sdbd_det_part_levels(SDBDT_part part, uint16_t levels[SDBD_LEVELS]);

constexpr float sdbd_spacer2_height = sdbd_unit_height / 3;  // floor slabs of square towers
constexpr float sdbd_spacer3_height = sdbd_unit_height / 4;  // and of round ones
constexpr float sdbd_spacer3_width = 0.9f * sdbd_unit_width;
constexpr float sdbd_spacer4_height = sdbd_unit_height / 4;
constexpr float sdbd_terrace_height = sdbd_unit_height / 3;  // of its roof

void sdbd_create_storeys();  // all parts that the random generator shapes, with their twins
// These come out the same in every system.
void sdbd_create_rw_canopies();
void sdbd_create_pylon();
void sdbd_create_foundations();
void sdbd_create_screen();
void sdbd_create_tiers();
void sdbd_create_disks();
void sdbd_create_elevators();
void sdbd_create_landing_pad();

void sdbd_create_earthworks(int32_t seed);  // and gardens and trees; each tree seeds the random generator
void sdbd_create_build(SDBDT_type type, SDBDT_building& building);
