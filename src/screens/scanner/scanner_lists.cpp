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
struct Contact {
    int64_t rank;  // by the chosen order; those of one rank go by range
    double range;
    int32_t slot;
};
}  // namespace
static Contact contacts[LR_MAX_ROWS];

static void add_contact(int32_t slot, const MTT_vector& position, int64_t rank) {
    constexpr double REACH = 10'000'000;  // without "Enhanced LR Scanners"
    const double range = sc_det_range(position);
    if (range < (hwsh_player().equipment[HWSH_LONG_RANGE_SCANNERS] > 0 ? 1e18 : REACH))
        contacts[lr_row_count++] = {rank, range, slot};
}

static std::span<Contact> sort_contacts() {
    const std::span listed(contacts, size_t(lr_row_count));
    std::ranges::sort(listed, {}, [](const Contact& c) { return std::tie(c.rank, c.range, c.slot); });
    return listed;
}

// All rows are written in every frame, so without printf: two columns of those widths, a blank behind each,
// and the range. The first column gives way to a range that is too long for the list.
static void write_row(WNT_row& row, const Contact& contact, const char* first, int first_width,
                      const char* second, int second_width) {
    char range[24];
    const int digits = int(std::to_chars(range, std::end(range), int64_t(contact.range)).ptr - range);
    char* pen = row.text;
    const auto column = [&pen](const char* text, int width) {
        memset(pen, ' ', size_t(width) + 1);
        memcpy(pen, text, strnlen(text, size_t(width)));
        pen += width + 1;
    };
    column(first, std::min(first_width, LR_ROW_CHARACTERS - second_width - 2 - digits));
    column(second, second_width);
    *std::copy_n(range, digits, pen) = 0;
    row.value = contact.slot;
}

// ---- spacecraft

static int64_t det_ship_rank(const HWSHT_ship& ship) {
    // By purpose: the player's squadron, traders, wrecks, pirates, the law, aliens.
    static constexpr int ACTIVITIES[] = {0, 10, 11, 12, 13, 30, 20, 40, 1,  1,  60, 50, 65,
                                         1, 51, 66, 30, 52, 52, 67, 67, 70, 14, 15, 31};
    static_assert(std::size(ACTIVITIES) == HWSH_PURPOSES);
    if (ship.index == 0) return -1;
    switch (lr_sort_key) {
        case LR_BY_RANGE: return 0;
        case LR_BY_ACTIVITY: return uint32_t(ship.purpose) < HWSH_PURPOSES ? ACTIVITIES[ship.purpose] : 0;
        case LR_BY_SHIP_TYPE: return int64_t(ship.format) << 32 | ship.design;
        default: return ship.index;
    }
}

void lr_list_ships() {
    lr_row_count = 0;
    for (int32_t slot = 0; slot < HWSH_MAX_SHIPS; ++slot)
        if (const HWSHT_ship& ship = hwsh_ships[slot]; ship.object)
            add_contact(slot, ship.object->position, det_ship_rank(ship));
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const HWSHT_ship& ship = hwsh_ships[contact.slot];
        write_row(*row++, contact, ship.ship.name, 12, hwsh_det_purpose_name(ship.purpose), 12);
    }
}

int lr_find_registration(const char* text) {
    constexpr size_t HALF = 3;  // characters on either side of the dash
    const size_t length = strlen(text), second = length > HALF && text[HALF] == '-' ? HALF + 1 : HALF;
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

static int64_t det_debris_rank(const HWEXT_debris& debris) {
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
            add_contact(slot, debris.object.position, det_debris_rank(debris));
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const HWEXT_debris& debris = hwex_debris[contact.slot];
        char mass[12] = {};
        std::to_chars(mass, std::end(mass) - 1, sc_det_debris_mass(debris));
        write_row(*row++, contact, sc_det_contents_name(debris), 23, mass, 4);
    }
}

// ---- asteroids

// What it has half or more of; else gemstones.
static const LRT_material& find_main_material(const FRRGT_asteroid& asteroid) {
    return *std::find_if(lr_materials, std::end(lr_materials) - 1,
                         [&](const LRT_material& m) { return asteroid.composition[m.share] >= 50; });
}

// By composition the dearest come first, and of those the purest.
static int64_t det_asteroid_rank(const FRRGT_asteroid& asteroid, int32_t slot) {
    const LRT_material& material = find_main_material(asteroid);
    switch (lr_sort_key) {
        case LR_BY_RANGE: return 0;
        case LR_BY_CONTENTS: return -(material.commodity << 8 | asteroid.composition[material.share]);
        default: return slot;
    }
}

void lr_list_asteroids() {
    lr_row_count = 0;
    for (int32_t slot = 0; slot < std::min<int64_t>(std::ssize(frrg_scan_asteroids), LR_MAX_ROWS); ++slot)
        if (const auto& [asteroid, distance] = frrg_scan_asteroids[size_t(slot)]; !asteroid->destroyed)
            contacts[lr_row_count++] = {det_asteroid_rank(*asteroid, slot), distance, slot};
    WNT_row* row = lr_rows;
    for (const Contact& contact : sort_contacts()) {
        const LRT_material& material =
            find_main_material(*frrg_scan_asteroids[size_t(contact.slot)].asteroid);
        write_row(*row++, contact, ec_find_good_name(EC_COMMODITIES, material.commodity), 24, "", 3);
    }
}
