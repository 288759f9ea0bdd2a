// player_flight.h: the player's ship in each tick of the world.
#pragma once

// Under his hand it turns by the steering of the frame; in any mode of its own the ship flies itself.
void sc_move_player_ship();
