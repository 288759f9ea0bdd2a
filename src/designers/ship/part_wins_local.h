// part_wins_local.h: the ship designer's windows for the parts of a hull: thirteen cylinders and six wings.
#pragma once
#include <span>

#include "ui/win.h"

constexpr int SDSHWN_PART_WINDOWS = 19;
void sdshwn_create_part_wins(std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows);  // hidden
void sdshwn_add_part_menus(WNT_win& bar, std::span<WNT_win*, SDSHWN_PART_WINDOWS> windows);
void sdshwn_note_profiles();  // after each build: "CYLINDER TYPE" steps on from what the parts have now
