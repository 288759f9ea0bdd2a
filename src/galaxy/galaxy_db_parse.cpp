// galaxy_db_parse.cpp: parses the spectral types and designations in published star catalogues.
#include <algorithm>
#include <cctype>
#include <charconv>
#include <span>
#include <string_view>
#include <vector>

#include "base/utility.h"
#include "galaxy/galaxy_db_local.h"
#include "galaxy/star_names.h"

using Text = std::string_view;

static bool take(Text& text, Text start) {
    if (!text.starts_with(start)) return false;
    text.remove_prefix(start.size());
    return true;
}

static bool is_digit(char c) {
    return isdigit(uint8_t(c));
}

// ---- spectral types

// Takes a luminosity class such as "IV" from the start of the text.
static uint8_t gldb_parse_lum_class(Text& text) {
    constexpr struct {
        Text name;  // longer names come first, or "III" would be read as "II"
        uint8_t number;
    } CLASSES[] = {{"Ia", 0}, {"Ib", 1}, {"III", 3}, {"II", 2}, {"IV", 4}, {"VI", 6}, {"V", 5}};
    if (!take(text, " ")) take(text, ":");  // a colon marks the subclass as uncertain
    for (const auto& [name, number] : CLASSES)
        if (take(text, name)) return number;
    return GL_UNKNOWN_SPECTRUM;
}

// Reads what follows the letter in a spectral type such as "B9.5IV-V": the subclass 9.5 and the luminosity
// classes IV and V. Stores 9 and 5 in one byte, and IV and V in another: the first number in the low four
// bits, the second in the high four.
static void parse_numbers(Text& text, GLT_spectra& spectra) {
    if (text.empty() || !is_digit(text[0])) return;
    // High four bits of a subclass without a decimal, as in "B9". The game uses only the low four bits.
    constexpr int NO_FRACTION = 0x60;
    spectra.subclass = uint8_t(text[0] - '0' + NO_FRACTION);
    text.remove_prefix(1);
    if (take(text, ".") && !text.empty()) {
        const int digit = text[0] - '0';
        spectra.subclass = uint8_t(digit << 4 | (spectra.subclass & 15));
        text.remove_prefix(1);
    }
    spectra.luminosity = gldb_parse_lum_class(text);
    // A slash and another letter, as in "F8/G0V", begin a further spectral type.
    const bool second_follows = text.starts_with('-') || text.starts_with("/I") || text.starts_with("/V");
    if (spectra.luminosity == GL_UNKNOWN_SPECTRUM || !second_follows) return;
    text.remove_prefix(1);
    if (const uint8_t second = gldb_parse_lum_class(text); second != GL_UNKNOWN_SPECTRUM)
        spectra.luminosity = uint8_t(second << 4 | spectra.luminosity);
}

void gldb_parse_spectra(const char* spectral_type, GLT_galaxy_db& star) {
    for (Text text = spectral_type; !text.empty() && star.spectra_count < std::size(star.spectra);) {
        const char letter = text[0];
        if (Text("ABCFGKMNORgkm").find(letter) == Text::npos) return;
        GLT_spectra& spectra =
            star.spectra[star.spectra_count++] = {uint8_t(letter), GL_UNKNOWN_SPECTRUM, GL_UNKNOWN_SPECTRUM};
        if (islower(letter)) return;  // a lower-case letter is a whole type, without numbers
        text.remove_prefix(1);
        parse_numbers(text, spectra);
        if (!take(text, "/")) return;
    }
}

// ---- designations

// Abbreviations in the order of gldb_greek_names and gldb_constellation_names.
// clang-format off
static const char* const gldbhp_greek_abbrevs[24] = {
    "alf", "bet", "gam", "del", "eps", "zet", "eta", "the", "iot", "kap", "lam", "mu", "nu", "ksi", "omi",
    "pi", "rho", "sig", "tau", "ups", "phi", "chi", "psi", "ome",
};
static const char* const gldbhp_constellation_abbrevs[89] = {
    "And", "Ant", "Aps", "Aqr", "Aql", "Ara", "Ari", "Aur", "Boo", "Cae", "Col", "Cam", "Cnc", "CVn", "CMa",
    "CMi", "Cap", "Car", "Cas", "Cen", "Cep", "Cet", "Cha", "Cir", "Col", "Com", "CrA", "CrB", "Crv", "Crt",
    "Cru", "Cyg", "Del", "Dor", "Dra", "Equ", "Eri", "For", "Gem", "Gru", "Her", "Hor", "Hya", "Hyi", "Ind",
    "Lac", "Leo", "LMi", "Lep", "Lib", "Lup", "Lyn", "Lyr", "Men", "Mic", "Mon", "Mus", "Nor", "Oct", "Oph",
    "Ori", "Pav", "Peg", "Per", "Phe", "PsA", "Psc", "Pic", "Pup", "Pyx", "Ret", "Sge", "Sgr", "Sco", "Scl",
    "Sct", "Ser", "Sex", "Tau", "Tel", "TrA", "Tri", "Tuc", "UMa", "UMi", "Vel", "Vir", "Vol", "Vul",
};
// Other forms of these names, in the same order, for the combined catalogue.
static const char* const gldb_constellation_alt_names[89] = {
    "Andromedae", "Antlia", "Aps", "Aqr", "Aql", "Arae", "Arietis", "Aurigae", "Bootis", "Caelum",
    "Columbae", "Camelopardalis", "Cnc", "CVn", "CMa", "CMi", "Capricorni", "Carinae", "Cassiopeiae",
    "Centauri", "Cephei", "Ceti", "Chamaeleon", "Circini", "Col", "Comae Berenices", "CrA", "CrB", "Crv",
    "Crt", "Crucis", "Cygni", "Delphini", "Doradus", "Draconis", "Equuleus", "Eridani", "Fornax",
    "Geminorum", "Grus", "Herculis", "Horologium", "Hya", "Hyi", "Indus", "Lacertae", "Leonis", "LMi",
    "Leporis", "Librae", "Lupus", "Lyncis", "Lyrae", "Mensa", "Microscopii", "Moncerotis",
    "Musca Australis", "Normae", "Octanis", "Ophiuchi", "Orionis", "Pavo", "Pegasi", "Persei", "Phe", "PsA",
    "Psc", "Pictoris", "Puppis", "Pyxidis", "Reticulum", "Sge", "Sgr", "Scorpii", "Scl", "Sct", "Serpentis",
    "Sextans", "Tauri", "Telescopii", "TrA", "Trianguli", "Tucanae", "UMa", "UMi", "Velorum", "Virginis",
    "Volantis", "Vulpeculae",
};
// clang-format on

// Returns the index of the first name that begins with the word. But if a later name is the beginning of this
// first name, returns the later one: "Tri" means "Trianguli", although "Trianguli Australis" comes first.
static uint16_t find_name(std::span<const char* const> names, Text word) {
    uint16_t found = GL_NO_NUMBER;
    for (uint16_t i = 0; i < names.size(); ++i) {
        const Text name = names[i];
        if (!name.starts_with(word)) continue;
        if (found == GL_NO_NUMBER || (name != names[found] && Text(names[found]).starts_with(name)))
            found = i;
    }
    return found;
}

// Splits a text at its separators, and also between digits and other characters: "9Alp CMa" becomes "9",
// "Alp" and "CMa".
static std::vector<Text> split(Text text, Text separators) {
    std::vector<Text> words;
    for (size_t start = 0, end = 0; (start = text.find_first_not_of(separators, end)) != Text::npos;) {
        const size_t limit = std::min(text.find_first_of(separators, start), text.size());
        for (end = start; end < limit && is_digit(text[end]) == is_digit(text[start]);) ++end;
        words.push_back(text.substr(start, end - start));
    }
    return words;
}

static void clear_designation(GLT_galaxy_db& star) {
    star.flamsteed = star.bayer_no = star.constellation = star.greek = GL_NO_NUMBER;
}

// Returns the index of a Greek letter or constellation, or GL_NO_NUMBER if the word names none.
using Finder = uint16_t (*)(Text word);

static void parse_words(const std::vector<Text>& words, Finder find_greek, Finder find_constellation,
                        GLT_galaxy_db& star) {
    clear_designation(star);
    // Index of the word that was read as a Greek letter, in case it turns out to be the constellation. 0
    // means none, because a designation doesn't begin with its constellation.
    size_t greek_word = 0;
    for (size_t i = 0; i < words.size(); ++i) {
        if (is_digit(words[i][0]))
            std::from_chars(words[i].begin(), words[i].end(), i == 0 ? star.flamsteed : star.bayer_no);
        else if (star.greek == GL_NO_NUMBER && (star.greek = find_greek(words[i])) != GL_NO_NUMBER)
            greek_word = i;
        else if (star.constellation == GL_NO_NUMBER)
            star.constellation = find_constellation(words[i]);
    }
    // In "119 Tau" and "18 Del", the words "Tau" and "Del" are constellations, but they look like Greek
    // letters. So if no constellation was found, the word that was read as a Greek letter may be the
    // constellation.
    if (star.constellation != GL_NO_NUMBER || greek_word == 0) return;
    star.constellation = find_constellation(words[greek_word]);
    if (star.constellation != GL_NO_NUMBER) star.greek = GL_NO_NUMBER;
}

void gldb_parse_designation(const char* text, GLT_galaxy_db& star) {
    const Finder greek = [](Text word) { return find_name(gldb_greek_names, word); };
    const Finder constellation = [](Text word) {
        const uint16_t found = find_name(gldb_constellation_names, word);
        return found != GL_NO_NUMBER ? found : find_name(gldb_constellation_alt_names, word);
    };
    parse_words(split(text, " "), greek, constellation, star);
    if (star.constellation == GL_NO_NUMBER) ut_diag("No Constellation ( %s)", text);
}

void gldbhp_parse_designation(const char* text, GLT_galaxy_db& star) {
    const Finder greek = [](Text word) {
        for (uint16_t i = 0; i < std::size(gldbhp_greek_abbrevs); ++i)
            if (word.starts_with(gldbhp_greek_abbrevs[i])) return i;
        return GL_NO_NUMBER;
    };
    const Finder constellation = [](Text word) { return find_name(gldbhp_constellation_abbrevs, word); };
    parse_words(split(text, " ."), greek, constellation, star);
    // A constellation alone doesn't name a star.
    if (star.greek == GL_NO_NUMBER && star.flamsteed == GL_NO_NUMBER) clear_designation(star);
}
