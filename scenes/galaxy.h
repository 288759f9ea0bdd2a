// galaxy.h: the galaxy alone, without the rest of the game.
#pragma once

// The game folder's stars, names and system files. Does nothing while there are stars.
void scene_start_galaxy();
