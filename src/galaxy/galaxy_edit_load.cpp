#include "galaxy/galaxy_edit_load.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

#include "base/memory.h"
#include "base/system.h"
#include "base/tokenizer.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/star_system.h"
#include "planets/planet.h"
#include "planets/planet_texture.h"

// ---- the list of system files

std::string gled_file_name(int hip) {
    return "hip_" + std::to_string(hip) + ".txt";
}

namespace {
struct GLEDT_system_file {
    char name[100];  // without the folder
    int32_t hip_id;
};
}  // namespace
static GLEDT_system_file* gled_system_files;
static int gled_system_file_count;

void gledld_load_system_files() {
    if (!gled_system_files)
        gled_system_files = in_malloc_array<GLEDT_system_file>(GLED_MAX_FILES, "Solar Systen Files");
    gled_system_file_count = 0;
    for (const std::string& name : sy_list_files(GLED_FOLDER, "hip_", ".txt")) {
        const char* number = name.c_str() + strlen("hip_");
        char* end;
        const long hip = strtol(number, &end, 10);
        if (end == number || name.size() >= sizeof GLEDT_system_file::name) continue;
        GLEDT_system_file& file = gled_system_files[gled_system_file_count++];
        ut_copy_text(file.name, sizeof file.name, name.c_str());
        file.hip_id = int32_t(hip);
        if (gled_system_file_count == GLED_MAX_FILES) {
            UT_ERROR("Too many Solar System files - max = %d", GLED_MAX_FILES);
            break;
        }
    }
    // If several files have the same star's number, the game uses the first one in the list. So move the
    // files with exact names to the front: "hip_0.txt" must come before a copy such as "hip_0 old.txt".
    std::stable_partition(
        gled_system_files, gled_system_files + gled_system_file_count,
        [](const GLEDT_system_file& file) { return file.name == gled_file_name(file.hip_id); });
}

// ---- keywords and their values

enum {
    SYSTEM_NAME = 256,  // the tokenizer's own codes are lower
    SYSTEM_RACE,
    SYSTEM_TEXT_TEMP,
    DESCRIPTION,
    SUN_SPECTRA,
    START_PLANET,
    PLANET_TYPE,
    PLANET_NAME,
    PLANET_PARENT,
    PLANET_RADIUS,
    PLANET_TEXT_TEMP,
    PLANET_TEXT_SEED,
    RING,
    RING_COLOUR,
    NO_CONTINENT,
    NO_ISLAND,
    NO_CITY,
    NO_BASE,
    NO_VOLCANO,
    CITY_NAME,
    ATMOS_TYPE,
    ATMOS_SKY_COLOUR,
    ATMOS_CLOUD_COLOUR,
    SKY_COLOUR,
    FOG_COLOUR,
    FOG_DENSITY,
    STATION_TYPE,
    SPACE_STATION,
};

// Keywords can be shortened in a file. A shortened word means the first keyword here that begins with it, so
// the order must not change.
static const TKT_keyword KEYWORDS[] = {
    {"SYSTEM_NAME", SYSTEM_NAME},
    {"SYSTEM_RACE", SYSTEM_RACE},
    {"SYSTEM_TEXT_TEMP", SYSTEM_TEXT_TEMP},
    {"DESCRIPTION", DESCRIPTION},
    {"SUN_SPECTRA", SUN_SPECTRA},
    {"START_PLANET", START_PLANET},
    {"PLANET_TYPE", PLANET_TYPE},
    {"PLANET_NAME", PLANET_NAME},
    {"PLANET_PARENT", PLANET_PARENT},
    {"PLANET_RADIUS", PLANET_RADIUS},
    {"PLANET_TEXT_TEMP", PLANET_TEXT_TEMP},
    {"PLANET_TEXT_SEED", PLANET_TEXT_SEED},
    {"RING", RING},
    {"RING_COLOUR", RING_COLOUR},
    {"NO_CONTINENT", NO_CONTINENT},
    {"NO_ISLAND", NO_ISLAND},
    {"NO_CITY", NO_CITY},
    {"NO_BASE", NO_BASE},
    {"NO_VOLCANO", NO_VOLCANO},
    {"CITY_NAME", CITY_NAME},
    {"ATMOS_TYPE", ATMOS_TYPE},
    {"ATMOS_SKY_COLOUR", ATMOS_SKY_COLOUR},
    {"ATMOS_CLOUD_COLOUR", ATMOS_CLOUD_COLOUR},
    {"SKY_COLOUR", SKY_COLOUR},
    {"FOG_COLOUR", FOG_COLOUR},
    {"FOG_DENSITY", FOG_DENSITY},
    {"STATION_TYPE", STATION_TYPE},
    {"SPACE_STATION", SPACE_STATION},
    {nullptr, 0},
};

namespace {
struct Reader {
    FILE* file;
    bool ended = false;     // the end of the file was reached
    bool good = true;       // false once a value couldn't be used: the whole file is then refused
    int code = TK_NOTHING;  // the last token: its code and its text
    char text[TK_MAX_LENGTH + 1] = "";
    std::string template_word;  // texture template of the body that is being read, as written in the file
};
}  // namespace

static void next_token(Reader& reader) {
    int length;
    do reader.ended = tk_read_token(reader.file, KEYWORDS, reader.code, reader.text, length);
    while (reader.code == TK_COMMENT);
}

enum : bool { ANY_NUMBER = false, WHOLE_NUMBER = true };

static double read_number(Reader& reader, const PLT_planet& body, bool whole) {
    next_token(reader);
    char* end = reader.text;
    double value = 0;
    if (reader.code == TK_HEX)
        value = int32_t(uint32_t(strtoull(reader.text, &end, 16)));  // colours use all 32 bits
    else if (reader.code == TK_INTEGER || (reader.code == TK_REAL && !whole))
        value = strtod(reader.text, &end);
    if (end != reader.text && !*end) return value;
    GLED_ERROR(body, "Unexpected Lexeme %s", reader.text);
    reader.good = false;
    return 0;
}

static int read_integer(Reader& reader, const PLT_planet& body) {
    return int(std::clamp(read_number(reader, body, WHOLE_NUMBER), double(INT_MIN), double(INT_MAX)));
}

// `first` is the text's first character, which the caller has already read.
template <typename Is_end>
static void read_text(Reader& reader, const PLT_planet& body, char* text, size_t size, int first,
                      Is_end is_end) {
    int c = first;
    size_t length = 0;
    bool too_long = false;
    for (; c != EOF && !is_end(c); c = fgetc(reader.file)) {
        if (length < size - 1)
            text[length++] = char(c);
        else
            too_long = true;
    }
    text[length] = 0;
    reader.ended = c == EOF;
    if (too_long) GLED_ERROR(body, "String too Long %s ( max len = %d)", text, int(size));
}

// A name is a single word, or any text between double quotes.
static void read_name(Reader& reader, const PLT_planet& body, char (&name)[32]) {
    constexpr size_t SIZE = 31;
    int c;
    do c = fgetc(reader.file);
    while (tk_is_separator(c));
    if (c == '"')
        read_text(reader, body, name, SIZE, fgetc(reader.file), [](int d) { return d == '"'; });
    else
        read_text(reader, body, name, SIZE, c, tk_is_separator);
}

static void read_description(Reader& reader, PLT_planet& body) {
    int c;
    do c = fgetc(reader.file);
    while (c != '{' && c != EOF);
    if (c != EOF) c = fgetc(reader.file);
    read_text(reader, body, body.description, sizeof body.description, c, [](int d) { return d == '}'; });
}

static int find_template(Reader& reader, const PLT_planet& body, const TXT_template_list& templates,
                         std::string word) {
    constexpr size_t HEAD = 5, TAIL = 4;  // lengths of "temp_" and ".tmp", which aren't part of the name
    if (word.size() >= HEAD + TAIL) word.resize(word.size() - TAIL);
    const int found = word.size() > HEAD ? pltx_find_template(templates, &word[HEAD]) : -1;
    if (found == -1) {
        GLED_ERROR(body, "Unable to Find texture template %s.tmp", word.c_str());
        reader.good = false;
    }
    return found;
}

// ---- bodies

static void read_count(Reader& reader, const PLT_planet& body, int32_t& count) {
    constexpr int MOST = 1'000'000'000;  // the sum of two counts still fits into an int
    // KEYWORDS has the order of the codes.
    const char* const keyword = KEYWORDS[reader.code - SYSTEM_NAME].text;
    const int value = read_integer(reader, body);
    if (value < 0) GLED_ERROR(body, "Illegal number %d for %s", value, keyword);
    count = value < 0 ? GLED_NOT_GIVEN : std::min(value, MOST);
}

static void read_type(Reader& reader, PLT_planet& body) {
    const int type = read_integer(reader, body);
    body.type = type >= 0 && type < PL_EMPTY ? uint8_t(type) : uint8_t(PL_EMPTY);
}

static void read_atmos_type(Reader& reader, PLT_planet& body) {
    constexpr int TYPES = 6;
    const int type = read_integer(reader, body);
    if (type >= 0 && type < TYPES)
        body.atmos_type_req = GLED_FIRST_ATMOS_SLOT + type;
    else
        GLED_ERROR(body, "Illegal Atmosphere Type %d", type);
}

static void read_city_name(Reader& reader, PLT_planet& body) {
    char name[32];
    read_name(reader, body, name);
    if (body.used_settlements < PL_MAX_SETTLEMENTS)
        ut_copy_text(body.cities[body.used_settlements++].name, sizeof name, name);
    else
        GLED_ERROR(body, "Too many City Names : %s", name);
}

// Each type of body has its own list of templates, but a file may name the template before the type. So this
// function is called after each of them, and does nothing while the other one is missing.
static void choose_template(Reader& reader, PLT_planet& body) {
    const TXT_template_list* templates = pltx_det_templates(body.type);
    if (templates && !reader.template_word.empty())
        body.text_temp = find_template(reader, body, *templates, reader.template_word);
}

// Returns false if the keyword doesn't belong into the block of a body.
static bool read_body_keyword(Reader& reader, PLT_planet& body) {
    const auto integer = [&] { return read_integer(reader, body); };
    const auto colour = [&] { return uint32_t(read_integer(reader, body)); };
    const auto number = [&] { return float(read_number(reader, body, ANY_NUMBER)); };
    switch (reader.code) {
        case DESCRIPTION: read_description(reader, body); break;
        case PLANET_TYPE:
            read_type(reader, body);
            choose_template(reader, body);
            break;
        case PLANET_TEXT_TEMP:
            next_token(reader);
            reader.template_word = reader.text;
            choose_template(reader, body);
            break;
        case PLANET_NAME: read_name(reader, body, body.name); break;
        case PLANET_PARENT: body.parent = integer(); break;
        case PLANET_RADIUS: body.radius = number(); break;
        case PLANET_TEXT_SEED: body.text_seed = integer(); break;
        case RING:
            body.ring = 1;
            body.ring_inner = number();
            body.ring_outer = number();
            break;
        case RING_COLOUR:
            for (uint32_t& ring_colour : body.ring_colour) ring_colour = colour();
            break;
        case NO_CONTINENT: read_count(reader, body, body.continent_count); break;
        case NO_ISLAND: read_count(reader, body, body.island_count); break;
        case NO_CITY: read_count(reader, body, body.city_count); break;
        case NO_BASE: read_count(reader, body, body.base_count); break;
        case NO_VOLCANO: read_count(reader, body, body.volcano_count); break;
        case CITY_NAME: read_city_name(reader, body); break;
        case ATMOS_TYPE: read_atmos_type(reader, body); break;
        case ATMOS_SKY_COLOUR: body.atmos_sky_colour = colour(); break;
        case ATMOS_CLOUD_COLOUR: body.atmos_cloud_colour = colour(); break;
        case SKY_COLOUR: body.sky_colour = colour(); break;
        case FOG_COLOUR: body.fog_colour = colour(); break;
        case FOG_DENSITY: body.fog_density = number(); break;
        case STATION_TYPE: integer(); break;  // ignored: the game chooses the type itself
        case SPACE_STATION: body.space_station = integer(); break;
        default: return false;
    }
    return true;
}

static void read_race(Reader& reader, PLT_planet& sun) {
    const int race = read_integer(reader, sun);
    if (race == SL_HUMAN || race == SL_ALIEN || race == SL_UNOWNED)
        sun.system_race = race;
    else
        GLED_ERROR(sun, "Illegal System Race %d", race);
}

// The keywords before the first block of a body describe the whole system. Returns false if this isn't such a
// keyword.
static bool read_system_keyword(Reader& reader, PLT_planet& sun) {
    if (reader.code == SYSTEM_RACE)
        read_race(reader, sun);
    else if (reader.code == SYSTEM_TEXT_TEMP) {
        next_token(reader);
        sun.nebula_temp = find_template(reader, sun, tx_nebula_temp, reader.text);
    } else if (reader.code == DESCRIPTION)
        read_description(reader, sun);
    else
        return false;
    return true;
}

static void begin_body(Reader& reader, PLT_planet& body, int number) {
    body.body_id = number;
    reader.template_word.clear();
    body.continent_count = body.island_count = body.volcano_count = GLED_NOT_GIVEN;
    body.city_count = body.base_count = GLED_NOT_GIVEN;
}

// Unknown keywords are only logged.
static bool parse_system_file(FILE* file, PLT_planet* bodies, int& count) {
    Reader reader;
    reader.file = file;
    count = 1;  // record 0 is the sun; it also gets the values that describe the whole system
    bodies[0].body_id = 0;
    while (!reader.ended && reader.good) {
        next_token(reader);
        PLT_planet& body = bodies[count - 1];
        if (reader.code == START_PLANET) {
            if (count == SL_MAX_BODIES) break;
            begin_body(reader, bodies[count], count);
            ++count;
        } else if (reader.code != TK_NOTHING) {
            const bool known =
                count == 1 ? read_system_keyword(reader, body) : read_body_keyword(reader, body);
            if (!known) GLED_ERROR(body, "Unexpected Lexeme %s", reader.text);
        }
    }
    return reader.good;
}

// ---- finding and reading a star's system file

char gledld_path[128];

static const GLEDT_system_file* find_system_file(int star) {
    for (int i = 0; i < gled_system_file_count; ++i)
        if (gled_system_files[i].hip_id == gl_galaxy_db[star].hip) return &gled_system_files[i];
    return nullptr;
}

static bool read_system_file(PLT_planet* bodies, int& count) {
    FILE* file = fopen(gledld_path, "rb");
    if (!file) {
        UT_ERROR("Unable to open File %s", gledld_path);
        return false;
    }
    const bool parsed = parse_system_file(file, bodies, count);
    if (fclose(file) == 0) return parsed;
    UT_ERROR("Unable to close File %s", gledld_path);
    return false;
}

bool gledld_file_failed;

bool gledld_load_system(int star, PLT_planet* bodies, int& first_moon, int& count, uint32_t time) {
    const GLEDT_system_file* file = find_system_file(star);
    gledld_file_failed = file;  // until the whole file has been read and checked
    if (!file) return false;
    snprintf(gledld_path, sizeof gledld_path, "%s%s", GLED_FOLDER, file->name);
    if (!read_system_file(bodies, count)) {
        UT_ERROR("Failed to Load System %s", gledld_path);
        return false;
    }
    if (!gledld_verify_system(bodies, first_moon, count, time)) {
        UT_ERROR("System Verification Failed : %s", gledld_path);
        return false;
    }
    gledld_file_failed = false;
    return true;
}

bool gledld_can_load_text(std::string text, const PLT_planet& sun) {
    std::vector<PLT_planet> bodies(SL_MAX_BODIES);  // separate records, so that no system changes
    for (PLT_planet& body : bodies) {
        pl_clear_planet(body);
        body.star_index = sun.star_index;
        body.hip_id = sun.hip_id;
    }
    // Error messages name this file.
    snprintf(gledld_path, sizeof gledld_path, "%s%s", GLED_FOLDER, gled_file_name(sun.hip_id).c_str());
    FILE* file = fmemopen(text.data(), text.size(), "rb");
    if (!file) return false;
    int first_moon, count;
    const bool parsed = parse_system_file(file, bodies.data(), count);
    fclose(file);
    constexpr uint32_t ANY_TIME = 0;  // the time only decides where the bodies stand on their orbits
    return parsed && gledld_verify_system(bodies.data(), first_moon, count, ANY_TIME);
}
