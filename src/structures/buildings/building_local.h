// building_local.h: the functions that build the parts of buildings, and the steps in which a star system's
// buildings are created.
//
// A part is built in four steps: make pieces (simple solids), start a working model with sdbd_start_part, add
// the pieces to it, and store it as a part with sdbd_finish_part.
#pragma once
#include "mesh/vertices.h"
#include "structures/buildings/building_parts.h"

// ---- profiles and models, which are read from files at start-up
// A profile's number identifies it in sd_cyl_profile_table. Pillars, walls and spires have other profiles,
// which are chosen at random: see sdbd_det_pillar_type.
enum : int32_t {
    SDBD_TUBE_PROFILE = 300,
    SDBD_SHAFT_PROFILE = 301,
    SDBD_BODY_PROFILE = 320,
    SDBD_LENS_PROFILE = 350,
    SDBD_DISK_PROFILE = 351,
    SDBD_STEM_DISK_PROFILE = 352,  // a disk with the stem on which it stands
    SDBD_SPACER_PROFILE = 355,     // a flat slab
    SDBD_SPOKE_PROFILE = 369,
    SDBD_TIER_PROFILE = 430,
    SDBD_SPIKE_PROFILE = 440,
    SDBD_PAD_PROFILE = 450,
    SDBD_CANOPY_PROFILE = 460,
};
struct SDBDT_models {  // models that aren't made from profiles
    SDT_poly_def buttresses[5], foundations[2], pylon, earth_a, earth_b, garden;
};
extern SDBDT_models sdbd_models;

// ---- pieces
// A solid that is made by turning a profile around the z axis. It stands on z = foot_z and rises to
// foot_z - length, as z points down.
struct SDBDT_solid {
    int segments;     // number of sides
    int32_t profile;  // SDBD_TUBE_PROFILE and so on
    float radius;     // sdbd_create_square_part: half the length of a side
    float length;
    float foot_z = 0;
    // Radius towards -y and towards +y, for solids that aren't round.
    float radius_minus_y = radius, radius_plus_y = radius;
    int32_t x_angle = 0;  // turns the solid about the x axis, in thousandths of a degree
};
// If the solid has 4 sides, its corners lie on the x and y axes.
SDT_poly_def sdbd_create_cyl_part(const SDBDT_solid& solid);
// The sides of a square solid are parallel to the x and y axes.
SDT_poly_def sdbd_create_square_part(const SDBDT_solid& solid);
// Like sdbd_create_square_part, but scales x and y until the foot has this half width.
SDT_poly_def sdbd_create_square_part_fit(const SDBDT_solid& solid, float half_width);
// The solid gets evenly thinner or thicker: its foot is `foot_factor` times as thick as its other end.
SDT_poly_def sdbd_create_taper_part(const SDBDT_solid& solid, float foot_factor);
// The solid is bent about the x axis, along an arc with this angle and radius.
SDT_poly_def sdbd_create_bent_part(const SDBDT_solid& solid, int32_t angle, float radius);

void sdbd_move(SDT_poly_def& piece, const MTT_vector& offset);
void sdbd_turn(SDT_poly_def& piece, int32_t x_angle, int32_t y_angle, int32_t z_angle);
// Scales the piece until it reaches as far from the origin as `size` says, along each axis.
void sdbd_fit_to_size(SDT_poly_def& piece, const MTT_vector& size);

// These functions choose a profile at random: for a pillar, a ring, the roof of a terrace, a wall (base) or a
// spire. Each draws one random number, even if there is only one profile.
int32_t sdbd_det_pillar_type();
int32_t sdbd_det_ring_type();
int32_t sdbd_det_terrace_type();
int32_t sdbd_det_base_type();
int32_t sdbd_det_base2_type();
int32_t sdbd_det_spire_type();
// Returns one of three buttress models, chosen at random. `size` says how far the buttress reaches from the
// origin along x, y and z.
SDT_poly_def sdbd_copy_buttress(const MTT_vector& size);

// ---- the working model, in which a part is put together from pieces
void sdbd_start_part(const char* name = "BUILDING COMP");  // empties the working model
void sdbd_add_piece(const SDT_poly_def& piece, const MTT_vector& offset = {0, 0, 0});
// Stores the working model as the fine or the coarse model of this part: see sdbd_making_coarse_models. For
// collisions, covers the fine model with at most `max_spheres` spheres.
void sdbd_finish_part(SDBDT_part part, int max_spheres = 0);
// Makes a part from a single piece.
void sdbd_make_part(SDBDT_part part, const SDT_poly_def& piece, int max_spheres = 0);

// True while the coarse models are built, which show buildings from far away. Solids are then simpler, and
// sdbd_finish_part does nothing for parts that have no coarse model.
extern bool sdbd_making_coarse_models;

// ---- the parts of all buildings of the current star system
void sdbd_release_parts();
void sdbd_report_parts();  // writes the sizes of the models to the diagnostics log
// Fills `levels` with the part's model for each detail level. A level without a model of its own gets the
// model of the next finer level, unless the part is hidden from far away.
void sdbd_det_part_levels(SDBDT_part part, uint16_t levels[SDBD_LEVELS]);

// Thickness of the flat slabs that serve as floors and roofs
constexpr float sdbd_spacer2_height = sdbd_unit_height / 3;   // slabs between the storeys of square towers
constexpr float sdbd_spacer3_height = sdbd_unit_height / 4;   // slabs between the storeys of round towers
constexpr float sdbd_spacer3_width = 0.9f * sdbd_unit_width;  // radius of the slabs in round towers
constexpr float sdbd_spacer4_height = sdbd_unit_height / 4;   // slabs above and below aliens' round houses
constexpr float sdbd_terrace_height = sdbd_unit_height / 3;   // thickness of a terrace's roof

// Builds the parts whose shape is random, so that each star system has buildings of its own: storeys, roofs,
// terraces and railway stops. Most of these parts also get a coarse model, for buildings far away.
void sdbd_create_storeys();
// These functions build the parts of buildings that have the same shape in every star system.
void sdbd_create_rw_canopies();
void sdbd_create_pylon();
void sdbd_create_foundations();
void sdbd_create_screen();
void sdbd_create_tiers();
void sdbd_create_disks();
void sdbd_create_elevators();
void sdbd_create_landing_pad();

// Builds mounds, gardens and trees. Each tree restarts the random generator with a seed made from `seed`.
void sdbd_create_earthworks(int32_t seed);
// All parts must have been built.
void sdbd_create_build(SDBDT_type type, SDBDT_building& building);
