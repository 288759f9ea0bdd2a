// options_user.h: the skin of the player's ship: the texture that the player has chosen for it.
#pragma once

// Gives the player's ship the skin with this path, "textures/ships/NAME", and stores the path in
// op_user_options. If there is no such file, takes the first skin.
void opus_load_ship_skin(const char* path);
