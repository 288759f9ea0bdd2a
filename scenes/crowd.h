// crowd.h: the fullest world that the collision pass has to serve.
#pragma once

// On the empty stage (stage.h): 500 ships and 500 pieces of debris in two clouds of that half width, one
// around the player and a smaller one beyond 10,000 units. Always the same.
void scene_make_crowd(int half_width);
// Its ships fire until the pools of shots and missiles are full.
void scene_fill_with_fire();
