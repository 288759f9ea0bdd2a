// flight_local.h: the windows of flight, a file for each, as screen_win.cpp makes and drives them.
//
// Those that are laid out by the picture's size can be made again at any time.
#pragma once
#include <cstdint>

#include "ui/win.h"

// Ships of the player's squadron, in the console and around them in the view.
constexpr uint32_t SCWN_SQUADRON_COLOUR = 0x6c8cff, SCWN_SELECTED_COLOUR = 0x00dfdf;

void scwn_create_rem_view_win();
void scwn_update_rem_view_win();  // each frame, before it is drawn: shown or hidden, and its caption

void scwn_create_target_win();

void scwn_create_status_win();
void scwn_update_status_win();

void scwn_create_salvage_win();

void scwn_create_weapons_win();
void scwn_update_weapons_win();

void scwn_create_cmd_win();
void tccmwn_update_win();

// A word, and a value 60 pixels right of its start; nearer where the value would reach beyond `right`.
void scwn_draw_reading(const char* word, const char* value, uint32_t colour, int x, int y, int right);
