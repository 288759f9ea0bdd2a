// templates.h: how the game's texture templates are written down. One table for each kind of body.
//
// A template is noise on a sphere and a row of colours: the value of the noise chooses the colour, and on
// solid planets it is the height of the ground too. See planets/texture/texture_template.h for what else
// there is.
#pragma once
#include <vector>

#include "content.h"
#include "planets/texture/texture_template.h"

struct Colour_stop {
    float position;
    uint32_t colour;  // 0xRRGGBB
};
using Colours = std::vector<Colour_stop>;  // rising from 0 to 1

// Clears layer 1's colours and puts these in their place.
void set_colours(TXT_layer& layer, const Colours& colours);
TXT_template make_template(const char* name, const Colours& colours);
void add_template(std::vector<Job>& jobs, const std::string& folder, const TXT_template& t);

void add_planet_templates(std::vector<Job>& jobs);  // life, desert, rock
void add_gas_giant_templates(std::vector<Job>& jobs);
void add_sky_templates(std::vector<Job>& jobs);  // atmospheres, suns, nebulae
