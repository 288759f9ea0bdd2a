// building_local.h: the functions that build the parts of buildings, and the steps in which a star system's
// buildings are created.
//
// A part is built in four steps: make pieces (simple solids), start a working model with sdbd_start_part, add
// the pieces to it, and store it as a part with sdbd_finish_part.
#pragma once
#include "mesh/vertices.h"
#include "structures/buildings/building_parts.h"

// ---- what start-up has loaded
// Profiles: lines that are turned around an axis to make solids. The values are types in
// sd_cyl_profile_table. sdbd_det_pillar_type and the functions below it choose among further profiles.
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
struct SDBDT_models {  // models that are used as they are in their files, only scaled
    SDT_poly_def buttresses[5], foundations[2], pylon, earth_a, earth_b, garden;
};
extern SDBDT_models sdbd_models;

// ---- pieces
// A solid that is made by turning a profile around the z axis. It stands on z = foot_z and rises to
// foot_z - length, as z points down.
struct SDBDT_solid {
    int segments;     // number of sides
    int32_t profile;  // the line that is turned: SDBD_TUBE_PROFILE and so on
    float radius;     // if the solid is square: half the length of a side
    float length;
    float foot_z = 0;
    // Radius towards -y and towards +y, for solids that aren't round.
    float radius_minus_y = radius, radius_plus_y = radius;
    int32_t x_angle = 0;  // turns the solid about the x axis, in thousandths of a degree
};
// Returns the solid. With 4 segments, its corners lie on the axes.
SDT_poly_def sdbd_create_cyl_part(const SDBDT_solid& solid);
// Returns the solid turned by 45 degrees and enlarged: with 4 segments, it is a square whose sides are
// parallel to the axes and `radius` away from them.
SDT_poly_def sdbd_create_square_part(const SDBDT_solid& solid);
// Like sdbd_create_square_part, but the solid is scaled until its sides are `half_width` away from the axis
// at the second point of the profile.
SDT_poly_def sdbd_create_square_part_fit(const SDBDT_solid& solid, float half_width);
// Returns a solid that gets evenly thinner or thicker: its first end is `first_factor` times as thick as the
// other end.
SDT_poly_def sdbd_create_taper_part(const SDBDT_solid& solid, float first_factor);
// Returns a solid that is bent about the x axis, along an arc with this angle and radius.
SDT_poly_def sdbd_create_bent_part(const SDBDT_solid& solid, int32_t angle, float radius);

void sdbd_move(SDT_poly_def& piece, const MTT_vector& offset);
void sdbd_turn(SDT_poly_def& piece, int32_t x_angle, int32_t y_angle, int32_t z_angle);
// Scales the piece until it reaches as far from the origin as `size` says, along each axis.
void sdbd_fit_to_size(SDT_poly_def& piece, const MTT_vector& size);

// These functions choose a profile at random. Each draws one random number, also where there is only one
// profile to choose.
int32_t sdbd_det_pillar_type();
int32_t sdbd_det_ring_type();
int32_t sdbd_det_terrace_type();
int32_t sdbd_det_base_type();
int32_t sdbd_det_base2_type();
int32_t sdbd_det_spire_type();
// Returns one of three buttress models, chosen at random and scaled as by sdbd_fit_to_size.
SDT_poly_def sdbd_copy_buttress(const MTT_vector& size);

// ---- the working model
void sdbd_start_part(const char* name = "BUILDING COMP");  // empties the working model
void sdbd_add_piece(const SDT_poly_def& piece, const MTT_vector& offset = {0, 0, 0});
// Stores the working model as the model of this part. `max_spheres` limits the number of spheres that stand
// for its shape in collisions; with 0 it has none.
void sdbd_finish_part(SDBDT_part part, int max_spheres = 0);
// Makes a part from a single piece: starts the working model, adds the piece and finishes the part.
void sdbd_make_part(SDBDT_part part, const SDT_poly_def& piece, int max_spheres = 0);

// While this is true, solids get simplified profiles, and sdbd_finish_part stores the coarse model of a part
// instead of the fine one. Parts without a coarse model are then left alone.
extern bool sdbd_making_coarse_models;

// ---- the parts of all buildings of the current star system
void sdbd_release_parts();  // deletes the models of all parts
void sdbd_report_parts();   // writes the size of each model to the diagnostics log
// Fills `levels` with the part's model for each detail level, as rows of the Poly Table.
void sdbd_det_part_levels(SDBDT_part part, uint16_t levels[SDBD_LEVELS]);

// Sizes of floor and roof slabs
constexpr float sdbd_spacer2_height = sdbd_unit_height / 3;   // between the storeys of square towers
constexpr float sdbd_spacer3_height = sdbd_unit_height / 4;   // between the storeys of round towers
constexpr float sdbd_spacer3_width = 0.9f * sdbd_unit_width;  // radius of these round slabs
constexpr float sdbd_spacer4_height = sdbd_unit_height / 4;   // above and below an alien disk
constexpr float sdbd_terrace_height = sdbd_unit_height / 3;   // on the pillars of a terrace

// Builds all parts whose shape is random, each as a fine and as a coarse model.
void sdbd_create_storeys();
// These functions build parts that have the same shape in every star system.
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
// Fills the record of one building type with its components. All parts must have been built.
void sdbd_create_build(SDBDT_type type, SDBDT_building& building);
