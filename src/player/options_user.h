// options_user.h: what the player chooses about the own ship.
#pragma once

// Puts a skin, "textures/ships/NAME", on the player's ship and into op_user_options. Without such a file the
// first skin is taken.
void opus_load_ship_skin(const char* path);
