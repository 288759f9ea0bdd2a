// spawn.h: specks of dust around the player's ship, which the code calls stars. They are drawn as streaks,
// which show how fast the ship flies.
#pragma once
#include "base/maths.h"

struct SPT_star {
    MTT_vector position;  // in the world
    float brightness;     // 0 to 1
    uint8_t in_use;
};
constexpr int SP_STARS = 30;
extern SPT_star sp_stars[SP_STARS];

// Places a speck of dust at a random position that the camera sees, at most `distance` ahead. The focal
// length and the centre of the screen, in pixels, say how much the camera sees.
void sp_create_star(SPT_star& star, float distance, int focal_length, int centre_x, int centre_y);
void sp_create_stars();      // gives all specks new positions
void sp_renew_stars();       // called in each frame: specks behind the camera get new positions ahead of it
void sp_create_sky_stars();  // creates the starry sky as it is seen from the current star

// Returns the first free slot of in_lines (the lines that are drawn for sparks) from slot `first` on, or
// RN_MAX_LINES if all are in use.
int sp_find_free_line(int first = 0);
