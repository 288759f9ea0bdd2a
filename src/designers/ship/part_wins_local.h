// part_wins_local.h: the ship designer's windows for the parts of a ship: one for each of thirteen cylinders
// and six wings.
#pragma once
#include <span>

#include "ui/win.h"

constexpr int SDSHWN_PART_WINDOWS = 19;
// Creates the windows for all parts of the ship. They stay hidden until the player opens them.
void sdshwn_create_part_wins(std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows);
void sdshwn_add_part_menus(WNT_win& bar, std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows);
// Remembers what the slider "CYLINDER TYPE" in the window of each cylinder shows. Call this whenever the ship
// has been built: the remembered numbers later show which slider the player has moved.
void sdshwn_note_profiles();
