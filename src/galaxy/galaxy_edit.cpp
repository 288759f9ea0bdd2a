#include "galaxy/galaxy_edit.h"

#include <cctype>
#include <cstdarg>
#include <cstring>
#include <string>

#include "base/utility.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/star_system.h"
#include "planets/planet_texture.h"

static const char* const HEADING =
    "# PLANET_TYPE\n# -----------\n"
    "# 0 - GAS GIANT\n# 1 - GAS GIANT\n# 2 - GAS GIANT\n"
    "# 3 - RED ROCK\n# 4 - BROWN ROCK\n# 5 - GREY ROCK\n"
    "# 6 - LIFE SUPPORTING\n# 7 - RED DESERT\n# 8 - BROWN DESERT\n"
    "#\n# RING FORMAT\n# -----------\n"
    "# RING\t\t\tInner Radius\tOuter Radius\n"
    "# RING_COLOUR\t\tPrimary_colour\tSecondary Colour\tTertiary Colour\n"
    "#\n# ATMOSPHERIC CLOUD TYPES\n# -----------------------\n"
    "# 0 - Thin \n# 1 - Thin Swirling \n# 2 - Moderate \n# 3 - Moderate Swirling\n"
    "# 4 - Dense\n# 5 - Dense Swirling\n";

// A line with a keyword in its column and the values behind it.
[[gnu::format(printf, 3, 4)]] static void add_line(std::string& text, const char* keyword, const char* format,
                                                   ...) {
    char line[200];
    const int length = snprintf(line, sizeof line, "\n%-24s", keyword);
    va_list values;
    va_start(values, format);
    vsnprintf(line + length, sizeof line - size_t(length), format, values);
    va_end(values);
    text += line;
}

static void add_name(std::string& text, const char* keyword, std::string name) {
    for (char& c : name)
        if (c == '"') c = '\'';  // would end the name
    add_line(text, keyword, "\"%s\"", name.c_str());
}

static void add_description(std::string& text, std::string description) {
    if (description.empty()) return;
    for (char& c : description)
        if (c == '}') c = ')';  // would end the text
    text += "\nDESCRIPTION\n{" + description + "}";
}

static void add_template(std::string& text, const char* keyword, const TXT_template_list* templates,
                         int number) {
    if (templates && number >= 0 && number < templates->count)
        add_line(text, keyword, "temp_%s.tmp", templates->templates[number].name);
}

static void add_title(std::string& text, const char* title) {
    text += "\n# " + std::string(title) + std::string(65, '-');
}

static uint32_t pack_colour(const float (&colour)[3]) {
    uint32_t packed = 0;
    for (float part : colour) packed = packed << 8 | (uint32_t(part * 255) & 0xff);
    return packed;
}

static void add_gas_giant(std::string& text, const PLT_planet& body) {
    if (!body.ring) return;
    add_line(text, "RING", "%-10d      %d", int(body.ring_inner), int(body.ring_outer));
    add_line(text, "RING_COLOUR", "0x%8.8x      0x%8.8x      0x%8.8x", body.ring_colour[0],
             body.ring_colour[1], body.ring_colour[2]);
}

// The air as it is drawn; for a body whose air was never worked out, what its file asks for.
static void add_air(std::string& text, const PLT_planet& body) {
    const PLT_atmosphere& air = body.atmos;
    const bool known = body.atmos_type != -1;
    const auto add_colour = [&](const char* keyword, uint32_t drawn, uint32_t asked) {
        add_line(text, keyword, "0x%8.8x", known ? drawn : asked);
    };
    const int type = known ? body.atmos_type : body.atmos_type_req;
    if (type != -1) add_line(text, "ATMOS_TYPE", "%d", type - GLED_FIRST_ATMOS_SLOT);
    add_colour("ATMOS_SKY_COLOUR", pack_colour(air.shell_colour), body.atmos_sky_colour);
    add_colour("ATMOS_CLOUD_COLOUR", pack_colour(air.cloud_colour), body.atmos_cloud_colour);
    add_colour("SKY_COLOUR", uint32_t(air.sky_colour[0] << 16 | air.sky_colour[1] << 8 | air.sky_colour[2]),
               body.sky_colour);
    add_colour("FOG_COLOUR", air.fog_colour & 0xffffff, body.fog_colour);
    add_line(text, "FOG_DENSITY", "%f", double(known ? air.fog_density : body.fog_density));
}

static void add_solid_planet(std::string& text, const PLT_planet& body) {
    add_air(text, body);
    add_line(text, "NO_CONTINENT", "%d", body.continent_count);
    add_line(text, "NO_ISLAND", "%d", body.island_count);
    add_line(text, "NO_VOLCANO", "%d", body.volcano_count);
    add_line(text, "NO_CITY", "%d", body.city_count);
    add_line(text, "NO_BASE", "%d", body.base_count);
    for (int i = 0; i < body.city_count + body.base_count; ++i)
        if (body.cities[i].name[0]) add_name(text, "CITY_NAME", body.cities[i].name);
}

static void add_body(std::string& text, const PLT_planet& body) {
    add_title(text, "PLANET DETAILS");
    text += "\nSTART_PLANET";
    add_line(text, "PLANET_RADIUS", "%d", int(body.radius));
    // Names like "3A" are made anew when the file is read.
    const bool numbered = strlen(body.name) <= 2 && isdigit(uint8_t(body.name[0]));
    if (body.name[0] && !numbered) add_name(text, "PLANET_NAME", body.name);
    add_line(text, "PLANET_TYPE", "%d", body.type);
    if (body.parent) add_line(text, "PLANET_PARENT", "%d", body.parent);
    add_template(text, "PLANET_TEXT_TEMP", pltx_det_templates(body.type), body.text_temp);
    add_line(text, "PLANET_TEXT_SEED", "0x%8.8x", unsigned(body.text_seed));
    if (pl_is_gas_giant(body.type))
        add_gas_giant(text, body);
    else
        add_solid_planet(text, body);
    const bool has_station = body.space_station == -1 ? body.station_type != -1 : body.space_station;
    add_line(text, "SPACE_STATION", "%d", has_station);
    add_description(text, body.description);
    text += "\n";
}

bool gled_save_system() {
    std::string text = HEADING;
    add_title(text, "SYSTEM DETAILS");
    add_line(text, "SYSTEM_RACE", "%d", gl_planets[0].system_race);
    add_template(text, "SYSTEM_TEXT_TEMP", &tx_nebula_temp, gl_planets[0].nebula_temp);
    add_description(text, gl_planets[0].description);
    text += "\n";
    for (int i = 1; i < gl_planet_count; ++i) add_body(text, gl_planets[i]);

    const std::string path = GLED_FOLDER + gled_file_name(gl_planets[0].hip_id);
    if (ut_save_file(path.c_str(), text.data(), text.size()) != 0) return false;
    gledld_load_system_files();
    return true;
}
