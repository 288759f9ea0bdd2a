// crowd.h: fills the world with as many ships, pieces of debris and shots as the search for collisions must
// manage.
#pragma once

// Fills the empty stage (stage.h) with 500 ships and 500 pieces of debris. Most of them are in a cube with
// this half width around the player; every fifth is in a second cube, 10,000 units away along z. The same
// call always gives the same crowd.
void scene_make_crowd(int half_width);
// Lets the ships of the crowd fire until the pools of shots and missiles are full.
void scene_fill_with_fire();
