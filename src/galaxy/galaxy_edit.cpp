// galaxy_edit.cpp: writes the system in gl_planets as a system file, and finds out whether it has changed.
#include "galaxy/galaxy_edit.h"

#include <algorithm>
#include <cctype>
#include <cstdarg>
#include <cstring>
#include <string>

#include "base/maths.h"
#include "base/system.h"
#include "base/utility.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/star_system.h"
#include "planets/planet_texture.h"
#include "ships/station_type.h"

// The comment at the start of every system file. It explains the numbers to players who edit it by hand.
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
        if (c == '"') c = '\'';  // a double quote would end the name when the file is read
    add_line(text, keyword, "\"%s\"", name.c_str());
}

static void add_description(std::string& text, std::string description) {
    if (description.empty()) return;
    for (char& c : description)
        if (c == '}') c = ')';  // a brace would end the description when the file is read
    text += "\nDESCRIPTION\n{" + description + "}";
}

// A sun has the texture template of the system's nebula.
static const TXT_template* find_template(const PLT_planet& body) {
    const bool sun = pl_is_sun(body.type);
    const TXT_template_list* list = sun ? &tx_nebula_temp : pltx_det_templates(body.type);
    const int number = sun ? body.nebula_temp : body.text_temp;
    return list && number >= 0 && number < list->count ? &list->templates[number] : nullptr;
}

static void add_template(std::string& text, const char* keyword, const PLT_planet& body) {
    if (const TXT_template* t = find_template(body)) add_line(text, keyword, "temp_%s.tmp", t->name);
}

static void add_title(std::string& text, const char* title) {
    text += "\n# " + std::string(title) + std::string(65, '-');
}

static void add_gas_giant(std::string& text, const PLT_planet& body) {
    if (!body.ring) return;
    add_line(text, "RING", "%-10d      %d", int(body.ring_inner), int(body.ring_outer));
    add_line(text, "RING_COLOUR", "0x%8.8x      0x%8.8x      0x%8.8x", body.ring_colour[0],
             body.ring_colour[1], body.ring_colour[2]);
}

static void add_air(std::string& text, const GLEDT_air& air) {
    if (air.type != -1) add_line(text, "ATMOS_TYPE", "%d", air.type);
    add_line(text, "ATMOS_SKY_COLOUR", "0x%8.8x", air.outer_sky);
    add_line(text, "ATMOS_CLOUD_COLOUR", "0x%8.8x", air.clouds);
    add_line(text, "SKY_COLOUR", "0x%8.8x", air.inner_sky);
    add_line(text, "FOG_COLOUR", "0x%8.8x", air.fog);
    add_line(text, "FOG_DENSITY", "%f", double(air.visibility));
}

static void add_solid_planet(std::string& text, const PLT_planet& body) {
    add_air(text, gled_get_air(body));
    add_line(text, "NO_CONTINENT", "%d", body.continent_count);
    add_line(text, "NO_ISLAND", "%d", body.island_count);
    add_line(text, "NO_VOLCANO", "%d", body.volcano_count);
    add_line(text, "NO_CITY", "%d", body.city_count);
    add_line(text, "NO_BASE", "%d", body.base_count);
    // The first name in the file belongs to the first settlement, the second name to the second settlement,
    // and so on. So write an empty name for a settlement without a name, unless all settlements after it have
    // no names either.
    int named = body.city_count + body.base_count;
    while (named > 0 && !body.cities[named - 1].name[0]) --named;
    for (int i = 0; i < named; ++i) add_name(text, "CITY_NAME", body.cities[i].name);
}

bool gled_has_numbered_name(const PLT_planet& body) {
    return strlen(body.name) <= 2 && isdigit(uint8_t(body.name[0]));
}

bool gled_has_station(const PLT_planet& body) {
    return body.space_station == -1 ? body.station_type != -1 : body.space_station;
}

// A system file needs no line about a station that the game itself would choose. `body` is a copy, in which
// this function lets the game choose.
static bool has_default_station(PLT_planet body) {
    const bool present = gled_has_station(body);
    const int32_t type = body.station_type;
    const MTT_random_state random = mt_save_random_state();
    body.space_station = -1;        // let hwst_det_planet_station choose
    hwst_det_planet_station(body);  // changes body.station_type
    mt_restore_random_state(random);
    // `type` is -1 if the player has only now asked for a station. A station that the system file asks for
    // can have another type than the station that the game would choose.
    return present ? type != -1 && body.station_type == type : body.station_type == -1;
}

static void add_body(std::string& text, const PLT_planet& body) {
    add_title(text, "PLANET DETAILS");
    text += "\nSTART_PLANET";
    add_line(text, "PLANET_RADIUS", "%d", int(body.radius));
    if (body.name[0] && !gled_has_numbered_name(body)) add_name(text, "PLANET_NAME", body.name);
    add_line(text, "PLANET_TYPE", "%d", body.type);
    if (body.parent) add_line(text, "PLANET_PARENT", "%d", body.parent);
    add_template(text, "PLANET_TEXT_TEMP", body);
    add_line(text, "PLANET_TEXT_SEED", "0x%8.8x", unsigned(body.text_seed));
    if (pl_is_gas_giant(body.type))
        add_gas_giant(text, body);
    else
        add_solid_planet(text, body);
    if (!has_default_station(body)) add_line(text, "SPACE_STATION", "%d", gled_has_station(body));
    add_description(text, body.description);
    text += "\n";
}

static std::string describe_system() {
    std::string text = HEADING;
    add_title(text, "SYSTEM DETAILS");
    add_line(text, "SYSTEM_RACE", "%d", gl_planets[0].system_race);
    add_template(text, "SYSTEM_TEXT_TEMP", gl_planets[0]);
    add_description(text, gl_planets[0].description);
    text += "\n";
    for (int i = 1; i < gl_planet_count; ++i) add_body(text, gl_planets[i]);
    return text;
}

// ---- whether the edited system has unsaved changes

bool gled_has_been_opened;
static std::string noted_text;  // the system file as it was when the system was loaded or last saved

void gled_note_system() {
    noted_text = describe_system();
}

bool gled_is_changed() {
    return describe_system() != noted_text;
}

// ---- saving

// A system file can't hold the name of such a template.
static bool has_space_in_template(const PLT_planet& body) {
    const TXT_template* t = find_template(body);
    if (!t || txut_is_one_word(*t)) return false;
    UT_ERROR("Body %d has the texture \"%s\", whose name has a blank", body.body_id, t->name);
    return true;
}

static bool can_create(const std::string& path) {
    FILE* file = fopen(path.c_str(), "wb");
    if (!file) return false;
    fclose(file);
    remove(path.c_str());
    return true;
}

GLEDT_refusal gled_save_system() {
    std::string text = describe_system();
    const std::string path = GLED_FOLDER + gled_file_name(gl_planets[0].hip_id);
    if (std::any_of(gl_planets, gl_planets + gl_planet_count, has_space_in_template))
        return "Not saved, as a texture has a blank\nin its name. error_fl.txt tells which.";
    if (!gledld_can_load_text(text, gl_planets[0])) {
        UT_ERROR("System Verification Failed : %s", path.c_str());
        return "System Verification Failed";
    }
    // ut_save_file writes a temporary file, which then replaces the old one. After a failure, the message to
    // the player depends on whether the temporary file can be created at all.
    if (ut_save_file(path.c_str(), text.data(), text.size()) != 0)
        return can_create(sy_temporary_path(path)) ? "FAILED TO CLOSE SYSTEM FILE"
                                                   : "FAILED TO OPEN SYSTEM FILE";
    noted_text = std::move(text);  // gled_is_changed compares the system with this text
    gled_note_saved_system();      // bodies may have other numbers in the file than in pl_planets
    gledld_load_system_files();    // lists the files again: this one may be new
    return nullptr;
}
