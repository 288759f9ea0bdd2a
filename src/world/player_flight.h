// player_flight.h: what happens to the player's ship in each tick, and in each frame.
#pragma once

// Moves the player's ship by one tick: turns it as the player steers, or lets the ship fly itself while it
// docks, lands or follows the autopilot.
void sc_move_player_ship();
// Called in every frame, even while the game is paused: cools the player's guns completely (other ships' guns
// cool slowly), and updates the mass of the cargo. If the player's settings ask for it (repair_always), also
// repairs the ship and charges its shield.
void sc_look_after_player();
