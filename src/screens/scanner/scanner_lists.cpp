#include "screens/scanner/scanner_lists.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstring>
#include <span>
#include <tuple>

#include "screens/readings.h"
#include "screens/scanner/scanner_local.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_names.h"
#include "weapons/debris.h"

int32_t lr_sort_key;
WNT_row lr_rows[LR_MAX_ROWS];
int32_t lr_row_count, lr_selected;
FRRGT_identity lr_selected_asteroid;

// ---- all lists

namespace {
struct Contact {         // something that the scanners have found
    int64_t sort_value;  // the contact with the lowest value comes first; equal values are sorted by range
    double range;        // distance from the player's ship
    int32_t slot;        // slot of the ship or debris, or index of the asteroid in frrg_scan_asteroids
};
}  // namespace
static Contact contacts[LR_MAX_ROWS];

static void add_contact(int32_t slot, const MTT_vector& position, int64_t sort_value) {
    // How far the scanners reach without and with "Enhanced LR Scanners", in world units. Enhanced scanners
    // reach everything in the system.
    constexpr double REACH = 10'000'000, ENHANCED_REACH = 1e18;
    const double range = sc_det_range(position);
    if (range < (hwsh_player().equipment[HWSH_LONG_RANGE_SCANNERS] > 0 ? ENHANCED_REACH : REACH))
        contacts[lr_row_count++] = {sort_value, range, slot};
}

static std::span<Contact> sort_contacts() {
    const std::span listed(contacts, size_t(lr_row_count));
    std::ranges::sort(listed, {}, [](const Contact& c) { return std::tie(c.sort_value, c.range, c.slot); });
    return listed;
}

// Writes two columns of text with these widths, each followed by a space, and the contact's distance. If a
// large distance needs more room, the first column gets narrower. This function doesn't use printf, which is
// too slow for hundreds of rows in every frame.
static void write_row(WNT_row& row, const Contact& contact, const char* first, int first_width,
                      const char* second, int second_width) {
    char range[24];
    const int digits = int(std::to_chars(range, std::end(range), int64_t(contact.range)).ptr - range);
    char* write_at = row.text;
    const auto column = [&write_at](const char* text, int width) {
        memset(write_at, ' ', size_t(width) + 1);
        memcpy(write_at, text, strnlen(text, size_t(width)));
        write_at += width + 1;
    };
    column(first, std::min(first_width, LR_ROW_CHARACTERS - second_width - 2 - digits));
    column(second, second_width);
    *std::copy_n(range, digits, write_at) = 0;  // writes the distance, then the 0 that ends the text
    row.value = contact.slot;
}

// ---- spacecraft

static int64_t det_ship_sort_value(const HWSHT_ship& ship) {
    // The sort number of each purpose, in the order of the purposes (HWSH_NO_PURPOSE and so on). The player's
    // squadron comes first.
    static constexpr int PURPOSE_ORDER[] = {
        0,               // no purpose
        10, 11, 12, 13,  // traders in the system, with other systems and with cities; ships for sale
        30, 20, 40,      // pirates, wrecks, police
        1,  1,           // squadron: ships of the police, rescued ships
        60, 50, 65,      // raiders, navy, alien navy
        1,               // squadron: ships of the navy
        51, 66, 30,      // navy and alien navy outside their space, pirates outside human space
        52, 52, 67, 67,  // warships of the navy, then of the alien navy
        70, 14, 15, 31,  // ships of the title screen, miners, scavengers, bounty hunters
    };
    static_assert(std::size(PURPOSE_ORDER) == HWSH_PURPOSES);
    if (ship.index == 0) return -1;  // the player's own ship always comes first
    switch (lr_sort_key) {
        case LR_BY_RANGE: return 0;
        case LR_BY_ACTIVITY: return uint32_t(ship.purpose) < HWSH_PURPOSES ? PURPOSE_ORDER[ship.purpose] : 0;
        case LR_BY_SHIP_TYPE: return int64_t(ship.format) << 32 | ship.design;  // equal ships stand together
        default: return ship.index;  // never used: the other orders are for debris and asteroids
    }
}

void lr_list_ships() {
    lr_row_count = 0;
    for (int32_t slot = 0; slot < HWSH_MAX_SHIPS; ++slot)
        if (const HWSHT_ship& ship = hwsh_ships[slot]; ship.object)
            add_contact(slot, ship.object->position, det_ship_sort_value(ship));
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const HWSHT_ship& ship = hwsh_ships[contact.slot];
        constexpr int NAME_WIDTH = 12, PURPOSE_WIDTH = 12;
        write_row(*row++, contact, ship.ship.name, NAME_WIDTH, hwsh_det_purpose_name(ship.purpose),
                  PURPOSE_WIDTH);
    }
}

int lr_find_registration(const char* text) {
    constexpr size_t HALF = 3;  // characters on either side of the dash
    const size_t length = strlen(text);
    const bool has_dash = length > HALF && text[HALF] == '-';
    const size_t second = has_dash ? HALF + 1 : HALF;  // index at which the last three characters begin
    if (length < second + HALF) return -1;
    const auto same = [](const char* typed, const char* written) {
        return std::equal(typed, typed + HALF, written,
                          [](char a, char b) { return toupper(uint8_t(a)) == b; });
    };
    for (const WNT_row& row : std::span(lr_rows, size_t(lr_row_count))) {
        const HWSHT_ship& ship = hwsh_ships[row.value];
        if (ship.object && same(text, ship.registration) && same(text + second, ship.registration + HALF + 1))
            return row.value;
    }
    return -1;
}

// ---- debris

static int64_t det_debris_sort_value(const HWEXT_debris& debris) {
    switch (lr_sort_key) {
        case LR_BY_RANGE: return 0;
        case LR_BY_MASS: return sc_det_debris_mass(debris);
        case LR_BY_CONTENTS: return debris.cargo.group << 16 | debris.cargo.item;
        default: return debris.slot;
    }
}

void lr_list_debris() {
    lr_row_count = 0;
    for (int32_t slot = 0; slot < HWEX_MAX_DEBRIS; ++slot)
        if (const HWEXT_debris& debris = hwex_debris[slot]; debris.type)
            add_contact(slot, debris.object.position, det_debris_sort_value(debris));
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const HWEXT_debris& debris = hwex_debris[contact.slot];
        char mass[12] = {};
        std::to_chars(mass, std::end(mass) - 1, sc_det_debris_mass(debris));
        constexpr int CONTENTS_WIDTH = 23, MASS_WIDTH = 4;
        write_row(*row++, contact, sc_det_contents_name(debris), CONTENTS_WIDTH, mass, MASS_WIDTH);
    }
}

// ---- asteroids

// If no material makes up half of the asteroid, it counts as gemstones, the last row of lr_materials.
static const LRT_material& find_main_material(const FRRGT_asteroid& asteroid) {
    return *std::find_if(lr_materials, std::end(lr_materials) - 1,
                         [&](const LRT_material& m) { return asteroid.composition[m.share] >= 50; });
}

// If the player sorts by composition, asteroids of the dearest material come first, and among these the
// purest.
static int64_t det_asteroid_sort_value(const FRRGT_asteroid& asteroid, int32_t slot) {
    const LRT_material& material = find_main_material(asteroid);
    switch (lr_sort_key) {
        case LR_BY_RANGE: return 0;
        case LR_BY_CONTENTS: return -(material.commodity << 8 | asteroid.composition[material.share]);
        default: return slot;
    }
}

// frrg_scan_asteroids only holds asteroids within range.
void lr_list_asteroids() {
    lr_row_count = 0;
    for (int32_t slot = 0; slot < std::min<int64_t>(std::ssize(frrg_scan_asteroids), LR_MAX_ROWS); ++slot)
        if (const auto& [asteroid, distance] = frrg_scan_asteroids[size_t(slot)]; !asteroid->destroyed)
            contacts[lr_row_count++] = {det_asteroid_sort_value(*asteroid, slot), distance, slot};
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const LRT_material& material =
            find_main_material(*frrg_scan_asteroids[size_t(contact.slot)].asteroid);
        constexpr int MATERIAL_WIDTH = 24, GAP = 3;  // widths of the two columns; the second is empty
        write_row(*row++, contact, ec_find_good_name(EC_COMMODITIES, material.commodity), MATERIAL_WIDTH, "",
                  GAP);
    }
}
