// crowd.h: fills the world with a crowd: as many ships, pieces of debris and shots as the search for
// collisions must manage.
#pragma once

// Fills the empty stage (stage.h) with 500 ships and 500 pieces of debris. Most of them are in a cube with
// this half width around the player; every fifth is in a second cube, 10,000 units away along z. With the
// same half width, they are always in the same places.
void scene_make_crowd(int half_width);
// Lets random ships fire all kinds of weapons, to fill the pools of shots and missiles.
void scene_fill_with_fire();
