// planet_texture.h: which template and seed a body is painted with, and the painting itself.
//
// A body keeps both for the whole visit and gets the same ones at the next, since its seeds decide. A system
// file may name them.
#pragma once
#include "galaxy/star_system.h"
#include "planets/texture/texture_utility.h"

// The templates of a type of body; null for suns, which have one for each colour, and for unknown types.
const TXT_template_list* pltx_det_templates(int type);
// The template of that name, else the first whose name begins so; -1 when none does.
int pltx_find_template(const TXT_template_list& templates, const char* text);

// Paint the body into that texture.
void pltx_create_gas_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_rock_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_life_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_desert_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_sun_text(PLT_planet& body, BMT_texture& texture);
// All of them, each into its own slot of the texture table.
void pltx_create_system_texts(PLT_planet* bodies, int count);
