// info_texts.h: the texts about a ship in the windows of the information screen, in the player's language.
#pragma once

struct HWSHT_ship;

extern char in_status_text[2'000], in_cargo_text[8'000], in_owner_text[5'000];

// Returns false if the player can't know the ship's components, missiles, cargo and owner.
bool in_det_data_available(const HWSHT_ship& ship);

void in_create_status_text(const HWSHT_ship& ship);
void in_create_cargo_text(const HWSHT_ship& ship);
void in_create_owner_text(const HWSHT_ship& ship);
