// init_game.h: begins a new game, with the player's first ship in the first system.
#pragma once

// Begins a new game. This is also the last step of start-up.
void in_create_objects();
// Begins a new game, because the player asks for it or has lost the old game. Also clears messages and input.
void in_restart_game();

// Tests and tools set this: new games then begin at the dock, without the title screen.
extern bool in_skip_title;
