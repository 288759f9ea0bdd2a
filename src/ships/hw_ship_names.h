// hw_ship_names.h: texts for a ship's purpose, mode and crime status, in the player's language.
#pragma once
#include <cstdint>

const char* hwsh_det_purpose_name(int32_t purpose);   // like "TRADING"
const char* hwsh_det_mode_name(uint8_t mode);         // like "AUTO_PILOT"
const char* hwshcr_det_status_name(uint32_t status);  // like "Outlaw"
