// help_ship.h: the topics SPACECRAFT and WEAPONS of the help, which show models. Also writes the text that
// describes a ship.
#pragma once

struct SDSHT_ship;

// Start-up, after hl_init: these functions add the topics SPACECRAFT and WEAPONS to the help.
void hlsh_init();
void hlwp_init();  // in help_weapon.cpp

constexpr int HLSH_SPEC_TEXT = 2'000;  // room for the text with a ship's data
// Writes the ship's name, speed, cargo room, size, weapon mounts and strength into `text`, in lines of at
// most 40 characters.
void hlsh_create_ship_spec_text(char (&text)[HLSH_SPEC_TEXT], const SDSHT_ship& ship);
