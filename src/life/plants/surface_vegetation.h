// surface_vegetation.h: the trees and small plants that stand on the ground of a world with life.
//
// Where they stand and which design they have follows from the names of the ground's faces, never from
// chance. Each cycle of the surface (surface/fractal_machine.cpp) plants them anew in a second buffer, and a
// tree takes over the damage of the one with its id.
#pragma once
#include <compare>
#include <cstdint>

#include "life/plants/vegetation.h"
#include "life/shot.h"

constexpr int FRVE_MAX_TREES = 98'000, FRVE_MAX_PLANTS = 3'000;

struct FRVET_id {            // trees are planted in its order
    uint32_t history, path;  // the face's lineage; the second times 8, plus the tree's number on it
    auto operator<=>(const FRVET_id&) const = default;
};

enum FRVET_motion : uint8_t {
    FRVE_STANDS,
    FRVE_RISES,    // a new one, out of the ground
    FRVE_SINKS,    // one that is gone
    FRVE_SETTLES,  // to another height, as the ground below it does
};

struct FRVET_vegetation {
    MTT_vector position;  // of its foot, from the planet's centre: the floating origin doesn't move it
    int32_t x_angle, y_angle;
    MTT_vector up;  // trees only, as all down to `design`; its length is near 1
    FRVET_id id;
    int32_t link;  // the same tree in the other buffer until they are swapped, -1 none
    uint16_t destroyed, damage;
    const VET_vegetation_entry* design;  // in ve_planet_vegetation
    // Trees, in the drawing alone: since that frame it is on its way to its place.
    FRVET_motion motion;
    uint32_t motion_start;
    MTT_vector shift;  // FRVE_SETTLES: so far off it began
};

struct FRVET_buffer {
    FRVET_vegetation* records;
    int count;
    FRVET_vegetation* begin() const { return records; }
    FRVET_vegetation* end() const { return records + count; }
};
extern FRVET_buffer frve_trees, frve_plants;  // those that are shown

void frve_init();              // start-up: the pools
void frve_clear_vegetation();  // nothing stands, and all damage is forgotten

// ---- planting. A pass does a slice, as large as the player's settings say, and tells whether it is done.
void frve_begin_vegetation();
bool frve_create_vegetation();  // on the active mesh
extern int frve_face_cursor;    // how far that has come
void frve_swap_vegetation_buffers();
void frve_finish_motions();  // all trees are drawn where they stand, as after a load

void frve_begin_sm_vegetation();
bool frve_create_sm_vegetation();  // on the near faces
void frve_show_sm_vegetation();

// ---- each frame while the camera is low
struct FRVET_counts {
    int trees, plants;
};
// Finds those that rn_view shows. The main view also notes the trees nearby: only those can be hit.
FRVET_counts frve_cull_vegetation();
// Where a tree is drawn while it comes or goes, from the planet's centre. The radius is that of its model.
MTT_vector frve_det_shown_position(const FRVET_vegetation& tree, float radius);
void frve_render_vegetation();  // draws them, in the light and fog that are set

// ---- damage
// Its middle in the world. The radius is 0 without a model.
MTT_vector frve_det_crown(const FRVET_vegetation& tree, float& radius);
// Damages the trees that the shot hits, and tells whether there were any. For the player's guns and for
// everybody's missiles.
bool frve_det_vegetation_hits(LFT_shot& shot);
void frve_destroy_vegetation(FRVET_vegetation& tree);  // it bursts
