// particles.h: particles of fire and smoke, and flashes. They are only decoration: nothing in the world
// depends on them, and they have a random number generator of their own.
#pragma once
#include <cstdint>

#include "base/maths.h"

enum PTT_kind : uint8_t { PT_FIRE, PT_SMOKE, PT_FLASH };

// How strongly a particle was drawn in the last frame: `shade` for how it darkens what is behind it, `light`
// for the light that it adds. 0 invisible, 1 normal, below 0 if the particle was outside the picture. The
// drawing code uses this to make particles fade in and out.
struct PTT_strength {
    float shade = -1, light = -1;
};

struct PTT_particle {
    MTT_vector position;
    MTT_vector velocity;  // units a tick
    MTT_vector pull;      // change of the velocity in each tick
    MTT_vector spread;    // a second velocity, away from the centre of an explosion; it soon falls to 0
    float age;            // age in ticks, counted faster or slower by `pace`
    float pace;           // by how much `age` grows in each tick
    float size;           // factor for the width, which also depends on the kind and the age
    float rank;    // random, 0 to 1: particles with a high rank are left out if there are too many to draw
    int32_t roll;  // angle by which the particle's picture is turned, thousandths of a degree
    PTT_kind kind;
    PTT_strength shown[2];  // how strongly it was drawn: [0] in the main picture, [1] in a window
};

constexpr int PT_MAX_PARTICLES = 8'000;
extern PTT_particle* pt_particles;  // the first pt_particle_count records are in use, in no particular order
extern int pt_particle_count;

void pt_init();  // allocates the pool at start-up
void pt_clear_particles();
void pt_reposition(const MTT_vector& offset);  // moves all particles when the origin of the world moves

// Each of the next three functions creates one particle, or does nothing if the pool is full. `size` is the
// radius of the object that explodes, is hit or erupts. Directions are unit vectors, speeds units a tick.

// Creates a particle of an explosion that drifts in this direction.
void pt_create_debris_particle(const MTT_vector& position, float size, const MTT_vector& direction,
                               float speed);
// Creates a flash where a shot has hit an object that moves in this direction, or stands still if `direction`
// is null.
void pt_create_hit_particle(const MTT_vector& position, float size, const MTT_vector* direction, float speed);
// Creates fire or smoke that a volcano throws up.
void pt_create_volcano_particle(const MTT_vector& position, float size, const MTT_vector& up, float speed);
void pt_move_particles();  // moves all particles by one tick, and deletes the old ones

struct PTT_appearance {
    float half_width;  // world units
    float colour[3];   // red, green and blue, 0 to 255, multiplied with the picture for this kind of particle
    float shade;       // how much the particle darkens what is behind it, 0 to 255
};
PTT_appearance pt_det_appearance(const PTT_particle& particle);
