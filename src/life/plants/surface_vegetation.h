// surface_vegetation.h: the trees and small plants on the ground of a planet with life.
//
// Their places and designs follow from the lineage of the ground's faces (from which faces each was split),
// never from chance. While the player moves, the surface is rebuilt again and again in cycles
// (surface/fractal_machine.cpp). Each cycle creates all trees again in a second buffer; a tree that stood
// there before keeps its damage.
#pragma once
#include <compare>
#include <cstdint>

#include "life/plants/vegetation.h"
#include "life/shot.h"

constexpr int FRVE_MAX_TREES = 98'000, FRVE_MAX_PLANTS = 3'000;

// Identifies a tree by the face (triangle of the ground) on which it stands: when the ground is built again,
// the same tree gets the same id. Buffers of trees are sorted by this id.
struct FRVET_id {
    uint32_t history;  // with `path`, identifies the face: a copy of FRT_lineage::history
    uint32_t path;     // 8 x FRT_lineage::path of the face, plus the number of the tree on this face, 0 to 6
    auto operator<=>(const FRVET_id&) const = default;
};

// How a tree is drawn. When the ground has been built again, trees don't appear or vanish suddenly.
enum FRVET_motion : uint8_t {
    FRVE_STANDS,
    FRVE_RISES,    // a new tree rises out of the ground
    FRVE_SINKS,    // an old tree, which the rebuilt ground doesn't have, sinks into the ground
    FRVE_SETTLES,  // the tree moves to another height, because the ground below it has changed
};

// A tree or small plant on the ground. Small plants use only the position, the angles and the design.
struct FRVET_vegetation {
    MTT_vector position;  // the plant's foot, measured from the planet's centre
    int32_t x_angle, y_angle;
    MTT_vector up;  // points upwards; its length is about 1
    FRVET_id id;
    // While the ground is being built again, there are two lists of trees, for the old and the new ground.
    // This is the index of the same tree in the other list, or -1 if that list doesn't have it.
    int32_t link;
    uint16_t destroyed, damage;  // `destroyed` is 1 or 0; `damage` destroys the tree when it reaches 100
    const VET_vegetation_entry* design;  // the plant's design, in ve_planet_vegetation
    // The last three fields are only for drawing.
    FRVET_motion motion;
    uint32_t motion_start;  // main_frame_count when the motion began
    MTT_vector shift;       // only for FRVE_SETTLES: vector from the tree's position to its old position
};

struct FRVET_buffer {
    FRVET_vegetation* records;
    int count;
    FRVET_vegetation* begin() const { return records; }
    FRVET_vegetation* end() const { return records + count; }
};
extern FRVET_buffer frve_trees, frve_plants;  // the trees and small plants that are shown

void frve_init();              // allocates the pools at start-up
void frve_clear_vegetation();  // removes all trees and plants and forgets their damage

// ---- planting, in small steps. Call frve_create_... again until it returns true; the player's settings say
// how many faces each call handles.
void frve_begin_vegetation();
bool frve_create_vegetation();        // creates the trees of the new ground
extern int frve_face_cursor;          // the next face for frve_create_vegetation
void frve_swap_vegetation_buffers();  // shows the new trees instead of the old ones
// Ends all motions of trees immediately: new trees stand, and removed trees are gone.
void frve_finish_motions();

// These functions do the same for the small plants, which stand only on the faces near the player.
void frve_begin_sm_vegetation();
bool frve_create_sm_vegetation();
void frve_show_sm_vegetation();

// ---- each frame while the camera is low
struct FRVET_counts {
    int trees, plants;
};
// Finds the trees and plants that rn_view shows, and returns their numbers. In the main view it also lists
// the trees near the camera: only these can be hit.
FRVET_counts frve_cull_vegetation();
// Returns where a tree is drawn, relative to the planet's centre: its position, changed by its present motion
// (FRVET_motion). `radius` is the radius of the tree's model.
MTT_vector frve_det_shown_position(const FRVET_vegetation& tree, float radius);
void frve_render_vegetation();  // draws what frve_cull_vegetation has found, with the current fog

// ---- damage
// Returns the world position of the middle of a tree's crown. Sets `radius` to the crown's radius, or to 0 if
// the tree has no model.
MTT_vector frve_det_crown(const FRVET_vegetation& tree, float& radius);
// Damages the trees that the shot hits, and returns whether it has hit any. Called for the player's guns and
// for all missiles.
bool frve_det_vegetation_hits(LFT_shot& shot);
void frve_destroy_vegetation(FRVET_vegetation& tree);  // lets the tree explode
