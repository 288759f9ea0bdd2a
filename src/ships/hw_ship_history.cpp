// hw_ship_history.cpp: invents the service history of a new ship: what it has destroyed, salvaged and
// explored.
#include <algorithm>

#include "ships/hw_ship_loadout.h"

// The array `history` begins with two employment records, one for the police and one for the navy. Each
// starts with the numbers of ships destroyed and salvaged, and the points for contracts (MI_POINTS), which
// decide the rank. The police count pirates, the navy aliens.
enum { DESTROYED, SALVAGED, CONTRACTS };      // index of each number in an employment record
enum { POLICE_RECORD = 0, NAVY_RECORD = 5 };  // where each employment record begins in `history`

namespace {
struct Range {
    int32_t least, most;
};
}  // namespace
static int32_t draw(Range range) {
    return range.least + mt_random() % (range.most - range.least + 1);
}

static bool one_in_five() {
    return mt_random() % 10 < 2;
}

static void draw_service(int32_t* record, bool large) {
    record[DESTROYED] = large ? draw({10, 39}) : draw({5, 24});
    record[SALVAGED] = large ? draw({5, 24}) : draw({2, 11});
    record[CONTRACTS] = large ? draw({20, 79}) : draw({5, 44});
}

static void draw_occasional_service(int32_t* police, int32_t* navy) {
    for (int32_t* record : {police, navy})
        for (const int counter : {DESTROYED, SALVAGED}) record[counter] = draw({0, 9});
    // These stand in a loop of their own because the order of the random numbers must stay.
    for (int32_t* record : {police, navy}) record[CONTRACTS] = draw({0, 39});
}

static void draw_employment(HWSHT_ship& ship) {
    int32_t *police = ship.history + POLICE_RECORD, *navy = ship.history + NAVY_RECORD;
    const auto is_large = [&ship](uint32_t large_formats) {
        return (ship.format & (HWSH_LARGE_FREIGHTER | large_formats)) != 0;
    };
    if (hwsh_is_police(ship.purpose))
        draw_service(police, is_large(HWSH_HUMAN_FREIGHTER));
    else if (hwsh_is_alien_navy(ship.purpose))
        draw_service(navy, is_large(HWSH_ALIEN_FREIGHTER | HWSH_ALIEN_WARSHIP));
    else if (hwsh_is_law(ship.purpose))  // the police are handled above, so this is the human navy
        draw_service(navy, is_large(HWSH_HUMAN_FREIGHTER | HWSH_HUMAN_WARSHIP));
    else if (ship.purpose != HWSH_RAIDER && one_in_five())
        draw_occasional_service(police, navy);
}

static void draw_victims(int32_t* pair, Range destroyed, Range salvaged) {
    pair[DESTROYED] = draw(destroyed);
    pair[SALVAGED] = draw(salvaged);
}

static int32_t draw_tonnage(int32_t ships) {
    const int32_t fighters = ships / 2 * draw({10, 29});
    return fighters + (ships - ships / 2) * draw({1'000, 2'999});  // the others are freighters
}

static void draw_lawful_victims(const HWSHT_ship& ship, int32_t* police, int32_t* navy) {
    const int32_t purpose = ship.purpose;
    for (int32_t* victims : {police, navy})
        if (purpose != HWSH_POLICE && !hwsh_is_navy(purpose) && one_in_five())
            draw_victims(victims, {1, 10}, {0, 4});
    // For pirates and aliens, these numbers replace those drawn above.
    if (hwsh_is_pirate(purpose) || hwsh_is_alien(purpose)) {
        draw_victims(police, {5, 24}, {2, 6});
        if (hwsh_is_alien_navy(purpose))
            draw_victims(navy, {10, 29}, {6, 10});
        else
            draw_victims(navy, {5, 24}, {2, 6});
    }
    police[DESTROYED] += int32_t(ship.police_murder);
}

// Computes how many ships this ship has destroyed and salvaged in total. The history has no counters for
// civilian ships, so random numbers stand for them.
static void draw_totals(const HWSHT_ship& ship, int32_t* history) {
    history[HWSH_SHIPS_DESTROYED] = int32_t(ship.murder) + draw({0, 9});
    history[HWSH_SHIPS_SALVAGED] = draw({0, 4});
    // The pirates, aliens, police and navy ships: each kind has a pair of counters.
    for (int pair = HWSH_PIRATES_DESTROYED; pair <= HWSH_NAVY_DESTROYED; pair += 2) {
        history[HWSH_SHIPS_DESTROYED] += history[pair + DESTROYED];
        history[HWSH_SHIPS_SALVAGED] += history[pair + SALVAGED];
    }
}

void hwsh_generate_ship_history(HWSHT_ship& ship) {
    int32_t* history = ship.history;
    const int32_t purpose = ship.purpose;
    std::fill_n(history, HWSH_HISTORY, 0);
    draw_employment(ship);  // fills the police record and the navy record
    std::copy_n(history + POLICE_RECORD, 2, history + HWSH_PIRATES_DESTROYED);
    std::copy_n(history + NAVY_RECORD, 2, history + HWSH_ALIENS_DESTROYED);

    draw_lawful_victims(ship, history + HWSH_POLICE_DESTROYED, history + HWSH_NAVY_DESTROYED);
    if (hwsh_is_pirate(purpose) || hwsh_is_navy(purpose)) {
        history[HWSH_PLANETS_EXPLORED] = draw({0, 19});
        history[HWSH_SYSTEMS_EXPLORED] = draw({0, 5});
    }
    draw_totals(ship, history);
    history[HWSH_TONS_DESTROYED] = draw_tonnage(history[HWSH_SHIPS_DESTROYED]);
    history[HWSH_TONS_SALVAGED] = draw_tonnage(history[HWSH_SHIPS_SALVAGED]);
}
