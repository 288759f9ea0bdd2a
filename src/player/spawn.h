// spawn.h: free lines, and the star streaks: specks of dust around the player that show how fast he flies.
#pragma once
#include "base/maths.h"

struct SPT_star {
    MTT_vector position;  // in the world
    float brightness;     // 0 to 1
    uint8_t in_use;
};
constexpr int SP_STARS = 30;
extern SPT_star sp_stars[SP_STARS];

// Puts one at random into the view of the camera, at most so far away. What is seen follows from the focal
// length and the middle of the screen, in pixels.
void sp_create_star(SPT_star& star, float distance, int focal_length, int centre_x, int centre_y);
void sp_create_stars();      // all of them anew, after a jump
void sp_renew_stars();       // each frame: those out of sight come back ahead of the camera
void sp_create_sky_stars();  // the sky as it is seen from the current star

int sp_find_free_line(int first = 0);  // index in in_lines, RN_MAX_LINES when none is free
