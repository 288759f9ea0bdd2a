#include "screens/information/info_texts.h"

#include <cstring>
#include <span>

#include "base/utility.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "screens/readings.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_names.h"
#include "ui/language.h"

char in_status_text[2'000], in_cargo_text[8'000], in_owner_text[5'000];

bool in_det_data_available(const HWSHT_ship& ship) {
    return ship.index == 0 || hwsh_player().equipment[HWSH_SIGNAL_INTERPRETER] > 0;
}

// Returns false if the player can't know the ship's data. The text then says so.
static bool start_text(std::span<char> text, const HWSHT_ship& ship) {
    text[0] = 0;
    if (!in_det_data_available(ship))
        ut_append_text(text.data(), text.size(), "\n%s", ln_text("DATA UNAVAILABLE"));
    return !text[0];
}

void in_create_status_text(const HWSHT_ship& ship) {
    const auto line = [](const char* word, const char* value) {
        ut_append_text(in_status_text, sizeof in_status_text, "\n%-26s: %s", ln_text(word), value);
    };
    in_status_text[0] = 0;
    // The ship's name begins further left than the values below it, which leaves more room for the name.
    ut_append_text(in_status_text, sizeof in_status_text, "\n%-18s : %s", ln_text("TYPE"), ship.ship.name);
    if (ship.disabled) line("STATUS", ln_text("DISABLED"));
    line("ENGINE EFFICIENCY", sc_write("%u%%", ship.engine_percent).text);
    line("BOOST EFFICIENCY", sc_write("%u%%", ship.booster_percent).text);
    line("RETRO EFFICIENCY", sc_write("%u%%", ship.retro_percent).text);
    if (ship.has_legs && !ship.legs_ok) line("LANDING GEAR", ln_text("DESTROYED"));
    if (ship.has_wings && !ship.wings_ok) line("WINGS", ln_text("UNABLE TO SUSTAIN FLIGHT"));
    ut_append_text(in_status_text, sizeof in_status_text, "\n");
    line("SHIELD UNITS", sc_write("%d", ship.equipment[HWSH_SHIELD_UNITS]).text);
}

void in_create_cargo_text(const HWSHT_ship& ship) {
    constexpr const char* HEADINGS[EC_GROUPS] = {"GENERAL STOCK", "LIGHT CANNONS", "HEAVY CANNONS",
                                                 "ORDNANCE", "EQUIPMENT"};
    if (!start_text(in_cargo_text, ship)) return;
    const auto line = [](const char* name, int32_t amount, const char* unit) {
        ut_append_text(in_cargo_text, sizeof in_cargo_text, "\n%-20.20s    %6d %s", name, amount,
                       ln_text(unit));
    };
    line(ln_text("Total Cargo Capacity"), ship.ship.cargo_capacity, "Tons");
    line(ln_text("Total Cargo"), ship.cargo_mass, "Tons");
    line(ln_text("Free Cargo Capacity"), ship.ship.cargo_capacity - ship.cargo_mass, "Tons");
    char rule[36 + 1] = {};
    memset(rule, 7, sizeof rule - 1);  // character 7 of the window font is a piece of a horizontal line
    for (int group = 0; group < EC_GROUPS; ++group) {
        ut_append_text(in_cargo_text, sizeof in_cargo_text, "\n\n\n%s\n%s", ln_text(HEADINGS[group]), rule);
        const int32_t* counts = hwsh_find_goods(ship, group);
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            if (counts[i] > 0)
                line(ec_find_good_name(group, i), counts[i], group == EC_COMMODITIES ? "Tons" : "Units");
    }
}

void in_create_owner_text(const HWSHT_ship& ship) {
    if (!start_text(in_owner_text, ship)) return;
    const auto line = [](const char* word, const char* value) {
        ut_append_text(in_owner_text, sizeof in_owner_text, "\n%-20s %s", ln_text(word), value);
    };
    const auto count = [&](const char* word, int entry, const char* format = "%d") {
        line(word, sc_write(ln_text(format), ship.history[entry]).text);
    };
    line("Cash", sc_write("£%d", ship.cash).text);
    const auto rank = [&](const char* word, uint32_t employer) {
        line(word, mi_det_rank_name(employer, uint32_t(mi_det_rank(int(ship.index), employer))));
    };
    rank("Police Rank", MI_POLICE);
    rank("Royal Navy Rank", MI_NAVY);
    ut_append_text(in_owner_text, sizeof in_owner_text, "\n\n");
    line("CRIME STATUS", hwshcr_det_status_name(ship.crime_status));
    if (const uint32_t reward = hwshcr_det_reward(ship)) line("REWARD", sc_write("£%u", reward).text);
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES)
        if (ship.*crime.count) line(crime.name, sc_write("x %u", ship.*crime.count).text);
    ut_append_text(in_owner_text, sizeof in_owner_text, "\n\n");
    count("Planets Explored", HWSH_PLANETS_EXPLORED);
    count("Systems Explored", HWSH_SYSTEMS_EXPLORED);
    ut_append_text(in_owner_text, sizeof in_owner_text, "\n\n");
    count("Ships Destroyed", HWSH_SHIPS_DESTROYED);
    count("Tonnage Destroyed", HWSH_TONS_DESTROYED, "%d tons");
    count("Ships Salvaged", HWSH_SHIPS_SALVAGED);
    count("Tonnage Salvaged", HWSH_TONS_SALVAGED, "%d tons");
}
