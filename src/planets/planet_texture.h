// planet_texture.h: chooses the texture template and seed of each body, and paints the body's texture.
//
// Template and seed are chosen from the body's own seeds, so they are the same on every visit. The file of a
// star system can name another template or seed.
#pragma once
#include "galaxy/star_system.h"
#include "planets/texture/texture_utility.h"

// Returns the texture templates for a type of body. Returns null for suns, which have one template for each
// colour (tx_sun_temp), and for unknown types.
const TXT_template_list* pltx_det_templates(int type);
// Returns the index of the template with this name. If there is none, returns the first template whose name
// begins with `text`, or -1.
int pltx_find_template(const TXT_template_list& templates, const char* text);

// These functions paint a body into `texture`. If a planet or moon has no texture template or seed yet, the
// functions first choose one and store it in the body's record (text_temp, text_seed).
void pltx_create_gas_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_rock_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_life_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_desert_planet_text(PLT_planet& body, BMT_texture& texture);
void pltx_create_sun_text(PLT_planet& body, BMT_texture& texture);
// Paints the textures of all these bodies, each into the body's own texture slot.
void pltx_create_system_texts(PLT_planet* bodies, int count);
