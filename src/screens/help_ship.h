// help_ship.h: the help's topics that show models, SPACECRAFT and WEAPONS, and the figures of a ship as a
// text.
#pragma once

struct SDSHT_ship;

void hlsh_init();  // start-up, after hl_init: adds its topic
void hlwp_init();  // the same (help_weapon.cpp)

constexpr int HLSH_SPEC_TEXT = 2'000;
// Name, performance, hold, size, mounts and armour, in lines of at most 40 characters.
void hlsh_create_ship_spec_text(char (&text)[HLSH_SPEC_TEXT], const SDSHT_ship& ship);
