#include "templates.h"

#include "planets/texture/texture_utility.h"

void set_colours(TXT_layer& layer, const Colours& colours) {
    if (colours.size() < 2 || colours.size() > TX_MAX_BANDS) fail("a template has 2 to 40 colours");
    layer.settings.band_count = uint32_t(colours.size());
    for (size_t i = 0; i < colours.size(); ++i)
        layer.bands[i] = {.position = colours[i].position,
                          .red = float(colours[i].colour >> 16 & 255),
                          .blue = float(colours[i].colour & 255),
                          .green = float(colours[i].colour >> 8 & 255)};
}

TXT_template make_template(const char* name, const Colours& colours) {
    TXT_template t;
    txut_make_plain_template(t, name, 0, 0xffffff);  // set_colours replaces these colours
    set_colours(t.layers[0], colours);
    return t;
}

void add_template(std::vector<Job>& jobs, const std::string& folder, const TXT_template& t) {
    if (!txut_check_template(t)) fail(std::string("template ") + t.name + " can't be painted");
    jobs.push_back({"textures/" + folder + "/temp_" + t.name + ".tmp",
                    [t](const std::string& path) { write_file(path, &t, sizeof t); }});
}

void add_texture_templates(std::vector<Job>& jobs) {
    add_planet_templates(jobs);
    add_gas_giant_templates(jobs);
    add_sky_templates(jobs);
}
