#include "starmap/star_panels.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <iterator>

#include "base/utility.h"
#include "galaxy/exploration.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "ui/language.h"
#include "weapons/weapon_tables.h"

// What doesn't fit into the page is cut off.
[[gnu::format(printf, 2, 3)]] static void add(char text[GLIN_PANEL], const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(text, GLIN_PANEL, format, values);
    va_end(values);
}

static bool is_known(int star) {
    constexpr uint32_t ALL_BODIES = 0x7fff'ffff;  // one bit for each of the 31 bodies
    return gl_explore_db[gl_galaxy_db[star].hip] & ALL_BODIES;
}

// ---- pages

// Colour and temperature of stars by the letter of their spectral class. The last row is for unknown classes.
static const struct {
    const char *letters, *colour;
    int hottest, coolest;  // kelvin: temperature of subclass 0, and temperature where the class ends
} STAR_TYPES[] = {
    {"O", "Blue", 40'000, 25'000}, {"B", "Blue", 25'000, 11'000},     {"A", "White", 11'000, 7'500},
    {"F", "Green", 7'500, 6'000},  {"Gg", "Yellow", 6'000, 5'000},    {"Kk", "Orange", 5'000, 3'500},
    {"Mm", "Red", 3'500, 2'000},   {"N", "Red-Carbon", 3'500, 2'000}, {"R", "Orange-Carbon", 5'000, 3'500},
    {"C", "Carbon", 5'000, 2'000}, {"", "UNKNOWN", 25'000, 3'500},
};
// Names of the luminosity classes Ia, Ib, II, III, IV, V and VI.
static const char* const STAR_SIZES[] = {"Super Super Giant", "Super Giant", "Giant",    "Giant",
                                         "Sub-Giant",         "Dwarf",       "Sub-Dwarf"};

static void add_people(const PLT_planet& body, const ECT_market* market, char* text) {
    add(text, "\n%-24s : %u", ln_text("Population"), body.population);
    add(text, "\n%-24s : %d", ln_text("Number of Cities"), body.city_count);
    if (body.description[0]) add(text, "\n\n%s\n\n", body.description);
    if (market) glin_draw_market_list(*market, text);
}

void glin_draw_star_physics(int star, const PLT_planet& system, bool market, char text[GLIN_PANEL]) {
    if (star == -1) star = sl_cur_star_id;
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    char name[GL_STAR_NAME_SIZE], spectra[8];
    gldb_det_star_name(s, name);
    gldb_det_star_spectra(s, spectra);
    text[0] = 0;
    add(text, "\n%s\n", name);
    add(text, "\n%-12s %s", ln_text("SPECTRA"), spectra);
    add(text, "\n%-12s %f %s", ln_text("RADIUS"), double(s.radius), ln_text("that of SOL"));
    add(text, "\n%-12s %f %s", ln_text("LUMINOSITY"), double(s.luminosity), ln_text("that of SOL"));
    add(text, "\n%-12s %f", ln_text("ABS MAG"), double(s.abs_mag));

    const auto* type = STAR_TYPES;
    while (type->letters[0] && !strchr(type->letters, s.spectra[0].letter)) ++type;
    const unsigned size = s.spectra[0].luminosity & 15;  // the low four bits hold the luminosity class
    add(text, "\n%-12s %s %s", ln_text("STAR TYPE"), ln_text(type->colour),
        ln_text(size < std::size(STAR_SIZES) ? STAR_SIZES[size] : "UNKNOWN"));
    // Each spectral class has ten subclasses, from 0, the hottest, to 9.
    const int temperature =
        type->hottest - (type->hottest - type->coolest) * (s.spectra[0].subclass & 15) / 10;
    add(text, "\n%-12s %d %s", ln_text("TEMPERATURE"), temperature, ln_text("Kelvin"));
    add(text, "\n\n");
    if (is_known(star))
        add_people(system, market ? &system.market : nullptr, text);
    else
        add(text, "\n%s", ln_text("UNEXPLORED SYSTEM"));
}

namespace {
struct Unit {  // a unit of time
    uint32_t seconds;
    const char* name;
};
}  // namespace
// The duration is written with one decimal.
static void add_period(char* text, const char* caption, uint32_t seconds, const Unit& small,
                       const Unit& large) {
    const Unit& unit = seconds > large.seconds ? large : small;
    add(text, "\n%-24s : %u.%u %s", ln_text(caption), seconds / unit.seconds,
        seconds / (unit.seconds / 10) % 10, ln_text(unit.name));
}

void glin_draw_planet_physics(int star, const PLT_planet& body, bool market, char text[GLIN_PANEL]) {
    // The game counts 356 days as a year.
    constexpr Unit HOUR = {3'600, "Hours"}, DAY = {86'400, "Days"}, YEAR = {356 * 86'400, "Years"};
    if (star == -1) star = sl_cur_star_id;
    char name[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(star, body, name);
    text[0] = 0;
    add(text, "\n%s\n\n", name);
    add(text, "\n%-24s : %d", ln_text("Radius"), int(body.radius));
    add_period(text, "Orbital Period", body.orbit_period, DAY, YEAR);
    add_period(text, "Rotation Period", body.day_length, HOUR, DAY);
    ECT_market open_market;  // the market of the body's cities or, if it has none, of its station
    if (gldb_det_planet_explored(star, body.body_id))
        add_people(body, market && ec_find_open_market(body, open_market) ? &open_market : nullptr, text);
    else
        add(text, "\n\n%s", ln_text("UNEXPLORED PLANET"));
}

// ---- market lists

void glin_draw_market_list(const ECT_market& market, char text[GLIN_PANEL]) {
    static const char* const CAPTIONS[EC_GROUPS] = {"COMMODITY", "LIGHT CANNONS", "HEAVY CANNONS", "ORDNANCE",
                                                    "EQUIPMENT"};
    // `rule` is the line below the captions. The window font draws lines of a table for some control
    // characters: \a a horizontal line, \b a vertical line, \f a crossing.
    constexpr int NAME = 25, STOCK = 12, PRICE = 6;  // widths of the columns
    char rule[NAME + STOCK + PRICE + 3];
    memset(rule, '\a', sizeof rule);
    rule[NAME] = rule[NAME + 1 + STOCK] = '\f';
    rule[sizeof rule - 1] = 0;

    add(text, "\n");
    for (int group = 0; group < EC_GROUPS; ++group) {
        add(text, "\n\n%-24s \b %-10s \b %s\n%s", ln_text(CAPTIONS[group]), ln_text("QUANTITY"),
            ln_text("PRICE"), rule);
        // The first goods of a group may be goods that no market sells.
        for (int item = EC_GROUP[group].first_sold; item < EC_GROUP[group].used; ++item) {
            const ECT_market_item& on_sale = market.items[EC_GROUP[group].first + item];
            add(text, "\n%-24.24s \b %-10d \b £%-5d", ec_find_good_name(group, item), on_sale.stock,
                on_sale.price);
        }
    }
}

// ---- blocks of text: five rows of 100 characters with three columns. New text overwrites older text,
// and is cut off at the end of its row

static constexpr int ROWS = 5, WIDTH = 100;
static constexpr int LEFT = 0, MIDDLE = 37, RIGHT = 65;  // where the three columns begin

__attribute__((format(printf, 4, 5))) static void put(char* block, int row, int column, const char* format,
                                                      ...) {
    if (row >= ROWS) return;  // a star can have more names and numbers than there are rows
    char line[200];
    va_list values;
    va_start(values, format);
    vsnprintf(line, sizeof line, format, values);
    va_end(values);
    const size_t room = size_t(WIDTH - 1 - column);
    char* at = block + row * WIDTH + column;
    memcpy(at, line, std::min(strlen(line), room));
    if (strlen(line) < room) at[strlen(line)] = ' ';  // separates the new text from older text behind it
}

static void start_block(char* block) {
    memset(block, ' ', GLIN_BLOCK - 1);
    block[GLIN_BLOCK - 1] = 0;
    for (int row = 1; row < ROWS; ++row) block[row * WIDTH - 1] = '\n';
}

enum : bool { MAIN_NUMBERS = false, ALL_NUMBERS = true };

static void put_designations(char* block, const GLT_galaxy_db& star, bool all) {
    int row = 0;
    if (star.name[0]) put(block, row++, LEFT, "%-14s %s", ln_text("COMMON NAME"), star.name);
    const char* constellation = star.constellation < std::size(gldb_constellation_names)
                                    ? gldb_constellation_names[star.constellation]
                                    : nullptr;
    if (constellation && star.greek < std::size(gldb_greek_names)) {
        // Some stars of a constellation share a Greek letter. A number after the letter tells them apart.
        char number[8] = "";
        if (star.bayer_no != GL_NO_NUMBER) snprintf(number, sizeof number, "%d ", star.bayer_no);
        put(block, row++, LEFT, "%-14s %s %s%s", ln_text("BAYER"), gldb_greek_names[star.greek], number,
            constellation);
    } else if (constellation && star.flamsteed != GL_NO_NUMBER) {
        put(block, row++, LEFT, "%-14s %d %s", ln_text("FLAMSTEED"), star.flamsteed, constellation);
    }
    if (star.dm != GL_NO_DM) {
        // A Durchmusterung (DM) number, such as "BONNER DM +05 1668", names a catalogue, a zone of the sky
        // and a star in this zone. All are packed into the bits of star.dm.
        static const char* const CATALOGUES[] = {"BONNER DM", "CAPE PHT DM", "CORDOBA DM", "UNKNOWN DM"};
        put(block, row++, LEFT, "%-14s %c%2.2d %4.4d", ln_text(CATALOGUES[star.dm >> 29 & 3]),
            star.dm >> 31 ? '-' : '+', int(star.dm >> 16 & 0xff), int(star.dm & 0xffff));
    }
    if (all && star.hd != -1) put(block, row++, LEFT, "%-14s %d", ln_text("HENRY DRAPER"), star.hd);
    if (all && star.gliese[0]) put(block, row++, LEFT, "%-14s %s", ln_text("GLIESE"), star.gliese);
    put(block, row++, LEFT, "%-14s %d", ln_text("HIPPARCOS"), star.hip);
    if (all) put(block, row++, LEFT, "%-14s %d", ln_text("STAR ID"), int(&star - gl_galaxy_db));
}

static void put_spectra_and_state(char* block, int star) {
    char spectra[8];
    gldb_det_star_spectra(gl_galaxy_db[star], spectra);
    put(block, 0, RIGHT, "%-17s %s", ln_text("SPECTRA"), spectra);
    const int race = sl_det_system_race(star);  // humans, aliens or nobody
    if (!is_known(star)) {
        put(block, 2, RIGHT, "%s", ln_text("UNEXPLORED SYSTEM"));
    } else if (race == SL_HUMAN) {
        static const char* const LEVELS[] = {"NONE", "Very Low", "Low", "Moderate", "High", "Very High"};
        const auto put_level = [block](int row, const char* caption, int level) {
            put(block, row, RIGHT, "%-17s %s", ln_text(caption), ln_text(LEVELS[level]));
        };
        put_level(2, "CRIME LEVEL", gldb_det_crime_level(star));
        put_level(3, "POLICING LEVEL", gldb_det_police_level(star));
        put_level(4, "ALIEN RAIDERS", gldb_det_raider_level(star));
    } else {
        put(block, 2, RIGHT, "%s", ln_text(race == SL_ALIEN ? "ALIEN SYSTEM" : "UNINHABITED"));
    }
}

void glin_draw_star_identity(int star, char text[GLIN_BLOCK]) {
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    start_block(text);
    put_designations(text, s, ALL_NUMBERS);
    put(text, 0, MIDDLE, "%-12s X %f", ln_text("POSITION"), double(s.x));
    put(text, 1, MIDDLE, "%-12s Y %f", "", double(s.y));
    put(text, 2, MIDDLE, "%-12s Z %f", "", double(s.z));
    put(text, 3, MIDDLE, "%-12s %f", ln_text("DISTANCE"),
        double(gldb_det_star_distance(sl_cur_star_id, star)));
    put_spectra_and_state(text, star);
}

void glin_draw_star_summary(int star, char text[GLIN_BLOCK]) {
    start_block(text);
    put_designations(text, gl_galaxy_db[star], MAIN_NUMBERS);
    put_spectra_and_state(text, star);
}
