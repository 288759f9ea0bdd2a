// init_game.h: the beginning of a game: the player's first ship, in the first system.
#pragma once

void in_create_objects();  // a new game; the last step of start-up, too
void in_restart_game();    // whenever the player begins anew

extern bool in_skip_title;  // for tests and tools: new games begin at the dock
