// templates.h: makes the texture templates from which the game paints planets, suns and nebulae.
//
// A template describes noise on a sphere and a row of colours. The value of the noise at a point chooses its
// colour, and on planets with solid ground it is also the height of the ground.
// planets/texture/texture_template.h explains the other settings.
#pragma once
#include <vector>

#include "content.h"
#include "planets/texture/texture_template.h"

struct Colour_stop {
    float position;   // value of the noise that gets exactly this colour, 0 to 1
    uint32_t colour;  // 0xRRGGBB
};
using Colours = std::vector<Colour_stop>;  // sorted by position; colours between two stops are blended

// Replaces the layer's colours. Ends the program if there are too many or fewer than two.
void set_colours(TXT_layer& layer, const Colours& colours);
// Returns a template of the game's standard settings with these colours in its first layer.
TXT_template make_template(const char* name, const Colours& colours);
// Adds a job that writes the template to textures/FOLDER/temp_NAME.tmp. First checks the template with the
// game's own code, and ends the program if the game couldn't paint it.
void add_template(std::vector<Job>& jobs, const std::string& folder, const TXT_template& t);

void add_planet_templates(std::vector<Job>& jobs);  // planets with life, deserts and rocky planets
void add_gas_giant_templates(std::vector<Job>& jobs);
void add_sky_templates(std::vector<Job>& jobs);  // atmospheres, suns, nebulae
