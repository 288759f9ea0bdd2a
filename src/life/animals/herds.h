// herds.h: the animals on the surface of a living world: placed cycle after cycle, woken, moved, drawn and
// hit.
//
// Which face bears which animal follows from the face's lineage, so the same ground always has the same
// kinds. By it a new cycle also finds the animals of the last one, which carry on with what they were doing.
#pragma once
#include "life/animals/animation.h"
#include "life/shot.h"
#include "surface/fractal_mesh.h"

// Where an animal heads for: a corner of its face, a point beyond the edge from that corner to the next, or
// one within.
enum : uint8_t { FRAN_CORNER = 0, FRAN_OVER_EDGE = 3, FRAN_WITHIN = 6, FRAN_TARGETS };

struct FRANT_animal {
    // In the world, and all of them its standing height above the ground.
    MTT_vector position, target;
    MTT_vector corners[3];     // of its face
    MTT_vector neighbours[3];  // the far corners of the faces beyond the edges 0-1, 1-2 and 2-0

    int32_t x_angle, y_angle, z_angle;
    // Walkers take a new heading at once, but are drawn turning to it: so far they still are from it, about
    // their vertical, and for so many ticks.
    int32_t turn;
    uint8_t turn_ticks;
    float speed;  // a tick
    MTT_vector velocity;
    MTT_vector down;           // unit vector to the planet's centre
    SDANT_anim_slot slot;      // its kind, and its motion, which is also its gait
    FRT_lineage id;            // of its face
    int32_t link;              // during a cycle: the same animal in the other set, -1 none
    uint16_t ticks, duration;  // of this move
    uint16_t damage;
    uint8_t last_target;  // FRAN_CORNER + 0 to 2, and so on
    bool awake;           // alive and near enough to move
    bool straight;        // fliers: it has turned to its target
    bool dead;
};

constexpr int FRAN_MAX_ANIMALS = 30'166;
struct FRANT_herd {  // in the order of their ids
    FRANT_animal* animals;
    int count;
};
extern FRANT_herd fran_active;  // those on the surface that is shown

struct FRANT_counts {  // of the main view's last frame
    int awake, visible;
};
extern FRANT_counts fran_counts;

void fran_init();                                // start-up: the pools
void fran_forget_animals();                      // none stands any more
void fran_reposition(const MTT_vector& offset);  // with the floating origin

// ---- steps of the surface's machine. Those that return something are called until it is true.
bool fran_add_animal_design(int32_t hip, int32_t body_no, SDANT_animal_db& db);  // the next one
void fran_begin_cycle();
extern int fran_face_cursor;
bool fran_create_animals();      // of the next faces
void fran_create_act_animals();  // the new ones and those that stay become the active set

// ---- a frame of the surface's renderer, in this order. A view in a window only shows them as they stand.
void fran_cull_animal();  // by the camera and rn_view
void fran_move_animals();
void fran_render_animal();

void fran_move_animal(FRANT_animal& animal);  // one tick
// As it is drawn: the angles of a walker that still turns are others than its own.
void fran_det_shown_angles(const FRANT_animal& animal, int32_t& x, int32_t& y, int32_t& z);

// Damages the animals within 10,000 of the camera that the shot hits, and tells whether there were any. For
// the player's guns and for all missiles. An animal bursts into its parts when its damage reaches 10.
bool fran_det_animal_hits(LFT_shot& shot);
void fran_destroy_animal(FRANT_animal& animal);
