// player_flight.h: the player's ship in each tick of the world, and what it has ahead of the others.
#pragma once

// Under his hand it turns by the steering of the frame; in any mode of its own the ship flies itself.
void sc_move_player_ship();
// Each frame, also while the world stands. His guns cool at once, those of others tick by tick; his hold is
// weighed, whatever has changed it; and with OPT_user_options::repair_always his ship is whole again.
void sc_look_after_player();
