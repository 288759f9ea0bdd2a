// particles.h: fire, smoke and flashes. They are for the eye only: nothing in the world depends on them, and
// they have random numbers of their own.
#pragma once
#include <cstdint>

#include "base/maths.h"

enum PTT_kind : uint8_t { PT_FIRE, PT_SMOKE, PT_FLASH };

// How strongly the last picture showed a particle, 1 as it is; below 0 when it didn't. Only drawing uses it.
struct PTT_strength {
    float shade = -1, light = -1;
};

struct PTT_particle {
    MTT_vector position;
    MTT_vector velocity, pull;  // units a tick, and what is added to that each tick
    MTT_vector spread;          // a second velocity, which dies away
    float age, pace;            // in the ticks of its kind's stages, and how many of those pass in a tick
    float unit;                 // in which its stages give its width
    float lot;                  // 0 to 1: where there are too many to draw, the highest are left out
    int32_t roll;               // thousandths of a degree
    PTT_kind kind;
    PTT_strength shown[2];  // in the whole picture, and in a window
};

constexpr int PT_MAX_PARTICLES = 8'000;
extern PTT_particle* pt_particles;  // the live ones lie first, in no order
extern int pt_particle_count;

void pt_init();  // start-up
void pt_clear_particles();
void pt_reposition(const MTT_vector& offset);

// Each makes one, or nothing when the pool is full. Directions are unit vectors. The first is of an
// explosion.
void pt_create_debris_particle(const MTT_vector& position, float size, const MTT_vector& direction,
                               float speed);
void pt_create_hit_particle(const MTT_vector& position, float size, const MTT_vector* direction, float speed);
void pt_create_volcano_particle(const MTT_vector& position, float size, const MTT_vector& up, float speed);
void pt_move_particles();  // a tick

struct PTT_look {
    float half_width;  // world units
    float colour[3];   // red, green, blue, 0 to 255; multiplies the picture of its kind
    float shade;       // 0 to 255: how much it darkens what is behind it
};
PTT_look pt_det_look(const PTT_particle& particle);
