// herds.h: the animals on the surface of a planet with life: where they live, how they move, and how they are
// drawn and hit.
//
// While the player moves, the ground around them is built again and again in cycles, and each cycle also
// creates the animals of the new ground. The kind of animal that lives on a face (a triangle of the ground)
// follows from the face's lineage: from which faces it was split. So the same ground always has the same
// animals. By the lineage, a new cycle also recognises the animals of the previous cycle: they go on with
// what they were doing.
#pragma once
#include "life/animals/animation.h"
#include "life/shot.h"
#include "surface/fractal_mesh.h"

// Kinds of places to which an animal moves. It lives on one triangle of the ground.
enum : uint8_t {
    FRAN_CORNER = 0,     // 0 to 2: a corner of this triangle
    FRAN_OVER_EDGE = 3,  // 3 to 5: a point in the neighbouring triangle beyond the edge 0-1, 1-2 or 2-0
    FRAN_WITHIN = 6,     // a point within the triangle
    FRAN_TARGETS
};

struct FRANT_animal {
    MTT_vector position, target;  // world positions: where the animal is, and where it is going
    // Walkers move between these points, fliers above them. The points lie above the
    // ground by sdan_standing_height.
    MTT_vector corners[3];     // of the triangle of the ground on which the animal lives
    MTT_vector neighbours[3];  // third corners of the triangles beyond the edges 0-1, 1-2 and 2-0

    int32_t x_angle, y_angle, z_angle;
    // A walker changes its heading immediately, but is drawn as if it turned slowly. `turn` is the angle
    // between the drawn and the real heading; it reaches 0 after `turn_ticks`.
    int32_t turn;
    uint8_t turn_ticks;
    float speed;  // world units a tick
    MTT_vector velocity;
    MTT_vector down;       // unit vector towards the planet's centre
    SDANT_anim_slot slot;  // the animal's kind and its motion (standing, walking, running or flying)
    // Identifies the triangle of the ground on which the animal lives, by the triangles from which it was
    // split.
    FRT_lineage id;
    // While the ground is being built again, there are two lists of animals, for the old and the new ground.
    // This is the index of the same animal in the other list, or -1 if that list doesn't have it.
    int32_t link;
    uint16_t ticks, duration;  // how long the current move has lasted, and how long it takes
    uint16_t damage;           // the animal dies at 10
    // Where `target` lies: at a corner of the triangle, beyond an edge or within it (FRAN_CORNER…)
    uint8_t last_target;
    bool awake;     // alive and near enough to be moved
    bool straight;  // fliers: the animal has finished its turn and flies straight to its target
    bool dead;
};

constexpr int FRAN_MAX_ANIMALS = 30'166;
struct FRANT_herd {  // a list of animals, sorted by their ids
    FRANT_animal* animals;
    int count;
};
extern FRANT_herd fran_active;  // the animals on the surface that is shown

// The number of animals that were awake, and of animals that were visible, in the last frame of the main
// view.
struct FRANT_counts {
    int awake, visible;
};
extern FRANT_counts fran_counts;

void fran_init();            // allocates the pools at start-up
void fran_forget_animals();  // removes all animals, also those of ground that is still being built
// Moves all animals by `offset`, when the origin of the world moves.
void fran_reposition(const MTT_vector& offset);

// ---- steps in the building of new ground. If a step returns bool, the surface builder calls it again until
// it returns true.

// Creates the planet's next animal design. Returns true if all designs were already there.
bool fran_add_animal_design(int32_t hip, int32_t body_no, SDANT_animal_db& db);
void fran_begin_cycle();  // called when the ground begins to be built again
// Creates the animals of the next 400 faces (triangles) of the new ground. Returns true when all faces are
// done, or when the pool is full; then an error is logged. Only planets with life have animals, and only on
// ground that has been split to the finest level.
bool fran_create_animals();
extern int fran_face_cursor;  // the next face for fran_create_animals
// Called shortly before newly built ground is shown. Fills fran_active with the animals of this ground. Those
// that already lived on the old ground keep their state.
void fran_create_act_animals();

// ---- called for each view, in this order
void fran_cull_animal();   // finds the animals that are awake, near the camera, and visible in rn_view
void fran_move_animals();  // moves them only for the main view, and so only once in each frame
void fran_render_animal();

void fran_move_animal(FRANT_animal& animal);  // by one tick
// Returns the angles at which the animal is drawn. While it turns, these differ from its real angles: see
// `turn`.
void fran_det_shown_angles(const FRANT_animal& animal, int32_t& x, int32_t& y, int32_t& z);

// Damages the animals that the shot hits, and returns whether it has hit any. Only animals within 10,000
// units of the camera can be hit. Called for the player's guns and for all missiles.
bool fran_det_animal_hits(LFT_shot& shot);
void fran_destroy_animal(FRANT_animal& animal);  // kills the animal; it bursts into its parts
