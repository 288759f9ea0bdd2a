#include "galaxy/star_names.h"

#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iterator>

#include "base/utility.h"
#include "galaxy/star_system.h"

const char* const gldb_greek_names[24] = {"Alpha", "Beta",    "Gamma",   "Delta", "Epsilon", "Zeta",
                                          "Eta",   "Theta",   "Iota",    "Kappa", "Lambda",  "Mu",
                                          "Nu",    "Xi",      "Omicron", "Pi",    "Rho",     "Sigma",
                                          "Tau",   "Upsilon", "Phi",     "Chi",   "Psi",     "Omega"};

// Columbae is listed twice. The star table holds indexes of this list, so don't remove either.
// clang-format off
const char* const gldb_constellation_names[89] = {
    "Andromedae", "Antliae", "Apodis", "Aquarii", "Aquilae", "Arae", "Arietis", "Aurigae", "Bootis", "Caeli",
    "Columbae", "Camelopardalis", "Cancri", "Canum Venaticorum", "Canis Majoris", "Canis Minoris",
    "Capricorni", "Carinae", "Cassiopeiae", "Centauri", "Cephei", "Ceti", "Chamaeleontis", "Circini",
    "Columbae", "Comae Berenicis", "Coronae Australis", "Coronae Borealis", "Corvi", "Crateris", "Crucis",
    "Cygni", "Delphini", "Doradus", "Draconis", "Equulei", "Eridani", "Fornacis", "Geminorum", "Gruis",
    "Herculis", "Horologii", "Hydrae", "Hydri", "Indi", "Lacertae", "Leonis", "Leonis Minoris", "Leporis",
    "Librae", "Lupi", "Lyncis", "Lyrae", "Mensae", "Microscopii", "Monocerotis", "Muscae Australis", "Normae",
    "Octantis", "Ophiuchi", "Orionis", "Pavonis", "Pegasi", "Persei", "Phoenicis", "Piscis Austrini",
    "Piscium", "Pictoris", "Puppis", "Pyxidis", "Reticuli", "Sagittae", "Sagittarii", "Scorpii", "Sculptoris",
    "Scuti", "Serpentis", "Sextantis", "Tauri", "Telescopii", "Trianguli Australis", "Trianguli", "Tucanae",
    "Ursae Majoris", "Ursae Minoris", "Velorum", "Virginis", "Volantis", "Vulpeculae",
};
// clang-format on

// ---- names

// A Durchmusterung number, such as "BD+05 1668", names one of three catalogues, a zone of the sky and a star
// within this zone. See GLT_galaxy_db::dm for how it is packed into 32 bits. "UNK" stands for an unknown
// catalogue.
constexpr uint32_t DM_SOUTH = 1u << 31;
static const char* const DM_CATALOGUES[] = {"BD", "CPD", "CD", "UNK"};

void gldb_det_star_name(const GLT_galaxy_db& star, char text[GL_STAR_NAME_SIZE]) {
    constexpr size_t size = GL_STAR_NAME_SIZE;
    const bool has_greek = star.greek < std::size(gldb_greek_names);
    const char* constellation = star.constellation < std::size(gldb_constellation_names)
                                    ? gldb_constellation_names[star.constellation]
                                    : nullptr;
    if (star.name[0]) {
        snprintf(text, size, "%s", star.name);
    } else if (constellation && has_greek && star.bayer_no != GL_NO_NUMBER) {
        snprintf(text, size, "%s %d %s ", gldb_greek_names[star.greek], star.bayer_no, constellation);
    } else if (constellation && has_greek) {
        snprintf(text, size, "%s %s ", gldb_greek_names[star.greek], constellation);
    } else if (constellation && star.flamsteed != GL_NO_NUMBER) {
        snprintf(text, size, "%d %s ", star.flamsteed, constellation);
    } else if (star.dm != GL_NO_DM) {
        snprintf(text, size, "%s%c%2.2d %4.4d", DM_CATALOGUES[star.dm >> 29 & 3],
                 star.dm & DM_SOUTH ? '-' : '+', int(star.dm >> 16 & 0xff), int(star.dm & 0xffff));
    } else if (star.hd != -1) {
        snprintf(text, size, "HD%d", star.hd);
    } else if (star.gliese[0]) {
        snprintf(text, size, "%s", star.gliese);
    } else {
        snprintf(text, size, "Hi%d", star.hip);
    }
}

void gldb_det_planet_name(int star, const PLT_planet& body, char text[GL_PLANET_NAME_SIZE]) {
    char star_name[GL_STAR_NAME_SIZE], moon[2] = "", own_name[40] = "";
    gldb_det_star_name(gl_galaxy_db[star], star_name);
    if (body.parent) moon[0] = char('A' + body.moon_no - 1);
    // A name that begins with a digit is only the body's number.
    if (!isdigit(uint8_t(body.name[0]))) snprintf(own_name, sizeof own_name, " ( %s)", body.name);
    snprintf(text, GL_PLANET_NAME_SIZE, "%s %d%s%s", star_name, body.parent ? body.parent : body.body_id,
             moon, own_name);
}

void gldb_det_star_spectra(const GLT_galaxy_db& star, char text[8]) {
    static const char* const CLASSES[] = {"Ia", "Ib", "II", "III", "IV", "V", "VI"};
    const GLT_spectra& spectra = star.spectra[0];
    const unsigned luminosity = spectra.luminosity & 15;
    snprintf(text, 8, "%c%u%s", spectra.letter, spectra.subclass & 15u,
             luminosity < std::size(CLASSES) ? CLASSES[luminosity] : "");
}

// ---- the search for a typed name

static bool is_word(const char* text, const char* at, size_t length) {
    return (at == text || !isalpha(uint8_t(at[-1]))) && !isalpha(uint8_t(at[length]));
}

enum : bool { ANYWHERE = false, WHOLE_WORDS = true };

// Replaces the longest of these names that the text contains by spaces, and returns its index, or -1 if there
// is none. The longest name counts, because "Trianguli" is also a part of "Trianguli Australis".
template <size_t N>
static int take_longest(const char* const (&names)[N], char* text, bool whole_words) {
    int best = -1;
    size_t best_length = 0;
    char* best_at = nullptr;
    for (size_t i = 0; i < N; ++i) {
        char name[32];
        ut_copy_text(name, sizeof name, names[i]);
        ut_lower_case(name);
        const size_t length = strlen(name);
        char* at = strstr(text, name);
        while (at && whole_words && !is_word(text, at, length)) at = strstr(at + 1, name);
        if (!at || length <= best_length) continue;
        best = int(i);
        best_length = length;
        best_at = at;
    }
    if (best_at) memset(best_at, ' ', best_length);
    return best;
}

namespace {
// What the game understands of a text that the player has typed to find a star.
struct Search {
    char text[200];                      // the typed text in lower case, without spaces at its ends
    int constellation = -1, greek = -1;  // indexes of the names that the text contains, -1 for none
    int64_t numbers[3] = {-1, -1, -1};   // the first three numbers in the text, -1 for none
    bool is_hd = false, is_dm = false;   // the text begins with "HD", or with "BD", "CPD" or "CD"
    uint32_t dm = GL_NO_DM;              // the Durchmusterung number, packed as in the star's record
};
}  // namespace

static void read_numbers(Search& search) {
    int count = 0;
    for (char* at = search.text; *at && count < 3;) {
        if (isdigit(uint8_t(*at)))
            search.numbers[count++] = strtoll(at, &at, 10);
        else
            ++at;
    }
}

// Finds out whether the text begins like a number in the HD catalogue, or in one of the three Durchmusterung
// catalogues, such as "BD-4 4048".
static void read_catalogue(Search& search) {
    search.is_hd = strncmp(search.text, "hd", 2) == 0;
    for (uint32_t i = 0; i < 3; ++i) {
        char letters[4];
        ut_copy_text(letters, sizeof letters, DM_CATALOGUES[i]);
        ut_lower_case(letters);
        const size_t length = strlen(letters);
        if (strncmp(search.text, letters, length) != 0) continue;
        search.is_dm = true;
        const char sign = search.text[length];
        const int64_t zone = search.numbers[0], number = search.numbers[1];
        if ((sign == '+' || sign == '-') && zone <= 0xff && number >= 0 && number <= 0xffff)
            search.dm = uint32_t(zone << 16 | number) | i << 29 | (sign == '-' ? DM_SOUTH : 0);
    }
}

static Search read_search(const char* typed) {
    Search search;
    while (*typed == ' ') ++typed;
    ut_copy_text(search.text, sizeof search.text, typed);
    ut_lower_case(search.text);
    for (size_t end = strlen(search.text); end && search.text[end - 1] == ' ';) search.text[--end] = 0;

    char rest[sizeof search.text];
    ut_copy_text(rest, sizeof rest, search.text);
    search.constellation = take_longest(gldb_constellation_names, rest, ANYWHERE);
    // A Greek letter must be a whole word: the "xi" in "Proxima Centauri" isn't the letter Xi.
    search.greek = take_longest(gldb_greek_names, rest, WHOLE_WORDS);
    read_numbers(search);
    read_catalogue(search);  // uses the numbers
    return search;
}

namespace {
// BEGINS_WITH_NAME: after the star's name, the typed text goes on with a new word.
enum Match { NO_MATCH, BEGINS_WITH_NAME, IS_NAME };
}  // namespace
static Match match_name(const char* name, const char* text) {
    // A name can end with a space ("61 Cygni "), but the player's text never does. So if the text also has
    // this space, another word follows in the text. With this name, "61 cygni" gives IS_NAME, "61 cygni b"
    // BEGINS_WITH_NAME, and "61 cygnix" NO_MATCH.
    for (; *name && tolower(uint8_t(*name)) == *text; ++name, ++text)
        if (*name == ' ' && !name[1]) return BEGINS_WITH_NAME;
    if (*name && strcmp(name, " ") != 0) return NO_MATCH;
    return !*text ? IS_NAME : isalnum(uint8_t(*text)) ? NO_MATCH : BEGINS_WITH_NAME;
}

// The text can name the star by a Flamsteed number ("61 Cygni") or by a Greek letter, after which a Bayer
// number can follow ("Alpha 1 Crucis").
static bool matches_constellation(const GLT_galaxy_db& star, const Search& search) {
    if (search.constellation == -1 || star.constellation != search.constellation) return false;
    const int64_t number = search.numbers[0];
    const bool has_number = number >= 0;
    if (search.greek == -1) return has_number && star.flamsteed == number && number != GL_NO_NUMBER;
    if (star.greek != search.greek) return false;
    return !has_number || star.bayer_no == number || star.bayer_no == GL_NO_NUMBER;
}

static bool matches_designation(const GLT_galaxy_db& star, const Search& search) {
    if (matches_constellation(star, search)) return true;
    const int64_t number = search.numbers[0];
    const bool has_number = number >= 0;
    if (search.is_dm) return star.dm == search.dm && search.dm != GL_NO_DM;
    if (search.is_hd) return has_number && star.hd == number;
    // A number alone is a Hipparcos number.
    return search.constellation == -1 && has_number && star.hip == number;
}

// A star with exactly this name comes first. Without one, finds the first star whose name stands at the
// beginning of the text, or whose designation or catalogue number the text contains.
int gldb_find_star_name(const char* typed) {
    const Search search = read_search(typed);
    int found = -1;
    for (int i = 0; i < gl_star_count; ++i) {
        char name[GL_STAR_NAME_SIZE];
        gldb_det_star_name(gl_galaxy_db[i], name);
        const Match match = match_name(name, search.text);
        if (match == IS_NAME) return i;
        if (found == -1 && (match == BEGINS_WITH_NAME || matches_designation(gl_galaxy_db[i], search)))
            found = i;
    }
    return found;
}

// ---- appearance on the maps

uint32_t gldb_det_star_colour(char letter) {
    switch (letter) {
        case 'A': return 0xffffff;
        case 'B': return 0x9090ff;
        case 'F': return 0x00df00;
        case 'G':
        case 'g': return 0xffff00;
        case 'K':
        case 'R':
        case 'k': return 0xff8000;
        case 'O': return 0x9050ff;
        default: return 0xdf0000;
    }
}

float gldb_det_star_map_size(const GLT_galaxy_db& star) {
    // On the map the sizes of stars differ less than their true radii, and all are much larger, so that the
    // stars can be seen.
    const float radius = star.radius;  // relative to Sol
    return (radius > 100 ? 20 : radius > 50 ? 12 : radius > 20 ? 7 : radius > 10 ? 5 : 2) / 30.0f;
}

// ---- levels

namespace {
// How strong a group such as pirates or a navy is, from 0 to 5: in each of seven ranges of distance from a
// home star, nearest first, and in systems that nobody owns.
struct Levels {
    int8_t bands[7], unowned;
};
}  // namespace

static int choose_level(const Levels& levels, int race, float distance) {
    constexpr float RANGE_ENDS[] = {8, 12, 16, 18, 20, 24};  // in parsecs; the seventh range has no end
    if (race == SL_UNOWNED) return levels.unowned;
    int band = 0;
    while (band < 6 && distance >= RANGE_ENDS[band]) ++band;
    return levels.bands[band];
}

// Pirates, alien raiders and the police depend on the distance from Sol, even in the systems of aliens.
static int det_level_by_sol(const Levels& levels, int star) {
    float sol_distance;
    const int race = sl_det_system_race(star, nullptr, &sol_distance);
    return choose_level(levels, race, sol_distance);
}

// The strength of a navy depends on the distance from the home star of the system's owner.
int gldb_det_navy_level(int star) {
    float home_distance;
    const int race = sl_det_system_race(star, &home_distance);
    return choose_level({{0, 1, 2, 3, 3, 4, 5}, 1}, race, home_distance);
}

int gldb_det_raider_level(int star) {
    return det_level_by_sol({{0, 1, 2, 3, 3, 4, 5}, 1}, star);
}

int gldb_det_crime_level(int star) {
    return det_level_by_sol({{1, 2, 3, 3, 4, 4, 5}, 1}, star);
}

int gldb_det_police_level(int star) {
    return det_level_by_sol({{5, 4, 4, 3, 3, 2, 1}, 0}, star);
}
