// What a station pays for a wreck, and the statements that say so.
#include <cstdarg>
#include <cstring>
#include <utility>

#include "career/contracts/mission_events.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "shipgen/ship_design.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_value.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ships/roles/roles_local.h"
#include "ui/language.h"

char hwshsv_statement_text[10'000];
void (*hwshsv_show_statement)(int wreck, const char* text);

// ---- statements

[[gnu::format(printf, 1, 2)]] static void add(const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(hwshsv_statement_text, sizeof hwshsv_statement_text, format, values);
    va_end(values);
}

static void add_rule() {  // above a sum; the font draws these characters as a line
    add("\n%-28s   \a\a\a\a\a\a\a\a", "");
}

static const char* find_name(int group, int number) {
    switch (group) {
        case EC_COMMODITIES: return ec_commodity_defs[number].name;
        case EC_GUNS: return hwgn_gun_defs[number].name;
        case EC_BEAMS: return hwgnbm_beam_defs[number].name;
        case EC_MISSILES: return hwms_missile_defs[number].name;
        default: return ec_equipment_defs[number].name;
    }
}

static void hwshsv_add_cargo_manifest(const HWSHT_ship& ship) {
    // A message must hold the sums too.
    const auto is_full = [] { return strlen(hwshsv_statement_text) > 4'600; };
    if (is_full()) return;
    add("\n\n\n%s\n---------------------------------------", ln_text("CARGO MANIFEST"));
    int32_t in_racks[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, in_racks);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used && !is_full(); ++i) {
            const int32_t count = hwsh_find_goods(ship, group)[i] + (group == EC_MISSILES ? in_racks[i] : 0);
            if (count > 0) add("\n%-20.20s         : %-6d", ln_text(find_name(group, i)), count);
        }
}

// Returns the sum at its foot.
static int64_t hwshsv_create_salvage_statement(HWSHT_ship& wreck, const HWSHT_ship& salvager) {
    if (wreck.station < 0 || wreck.station >= HWST_MAX_STATIONS) {
        UT_ERROR("Illegal Station ID %d", wreck.station);
        wreck.station = 1;
    }
    const ECT_market& market = hwst_stations[wreck.station].market;
    hwsh_det_ship_cost(wreck, market);
    const int32_t value = int32_t(wreck.cost_totals.value), repairs = int32_t(wreck.cost_totals.repair_cost),
                  cargo = hwsh_det_cargo_value(wreck, market);
    const int64_t sum = int64_t(cargo) + value - repairs;

    hwshsv_statement_text[0] = 0;
    if (salvager.index != 0) add("\n%-28s : %7.7s\n", ln_text("Ship Salvaged by"), salvager.registration);
    add("\n%-28s : %s", ln_text("Salvaged Ship"), wreck.ship.name);
    add("\n%-28s : %7.7s", ln_text("Registration"), wreck.registration);
    add("\n%-28s : \xa3%d", ln_text("Market Value of Ship"), value);
    add("\n\n%s :", ln_text("Cost to repair following components"));
    for (uint32_t i = 0; i < wreck.ship.comp_count; ++i)
        if (const uint32_t cost = wreck.component_costs[i].repair_cost)
            add("\n%-28s : \xa3%7u", ln_text(sdsh_find_comp_type_name(wreck.ship.comps[i].type)), cost);
    add_rule();
    add("\n%-28s : \xa3%7d", ln_text("Total Cost"), repairs);
    add("\n\n%s", ln_text("Value of Ship = Market Value-Repair Cost"));
    add("\n%s = \xa3%d - \xa3%d", ln_text("Value of Ship"), value, repairs);
    add("\n%s = \xa3%d", ln_text("Value of Ship"), value - repairs);
    hwshsv_add_cargo_manifest(wreck);
    add_rule();
    add("\n%-28.28s : \xa3%d", ln_text("Total Value of Cargo"), cargo);
    add("\n\n%s : \xa3%lld", ln_text("Your account has been credited"), static_cast<long long>(sum));
    mg_add_message(ln_text("Salvage Statement"), ln_text("Space Station"), hwshsv_statement_text);
    return sum;
}

static void hwshsv_create_rescue_statement(const HWSHT_ship& wreck) {
    strcpy(hwshsv_statement_text, "\n");
    add(ln_text("Ship ( %7.7s) rescued"), wreck.registration);
    mg_add_message(ln_text("Rescue Statement"), ln_text("Space Station"), hwshsv_statement_text);
}

// ---- the hand-in

static void hwshsv_record_salvage(HWSHT_ship& salvager, const HWSHT_ship& wreck) {
    int32_t* history = salvager.history;
    ++history[HWSH_SHIPS_SALVAGED];
    history[HWSH_TONS_SALVAGED] += wreck.ship.cargo_capacity;
    history[HWSH_PIRATES_SALVAGED] += hwsh_is_pirate(wreck.first_purpose);
    history[HWSH_ALIENS_SALVAGED] += hwsh_is_alien(wreck.first_purpose);
    history[HWSH_POLICE_SALVAGED] += wreck.first_purpose == HWSH_POLICE;
    history[HWSH_NAVY_SALVAGED] += hwsh_is_navy(wreck.first_purpose);
}

void hwshsv_hand_in_salvage(HWSHT_ship& wreck) {
    const int32_t slot = wreck.order_a_id;
    if (slot != -1 && hwsh_ships[slot].object) hwshsv_record_salvage(hwsh_ships[slot], wreck);
    if (slot == -1 || hwsh_is_player(wreck) || (slot != 0 && !hwshsql_find_entry(slot))) {
        mi_ship_salvaged(wreck, slot);
        return;
    }
    const bool serves = hwshsql_find_entry(int(wreck.index));
    if (serves || hwsh_is_squadron(wreck.first_purpose)) {  // lent to him, maybe in another system
        hwshsv_create_rescue_statement(wreck);
        if (serves) wreck.purpose = HWSH_SQUADRON_RESCUE;
        return;
    }
    HWSHT_ship& player = hwsh_player();  // whoever has towed it
    hwsh_pay(player, hwshsv_create_salvage_statement(wreck, hwsh_ships[slot]));
    hwsh_unload_cargo(wreck, hwst_stations[wreck.station].market, HWSH_CHANGE_STOCK);
    if (slot == 0 && hwshsv_show_statement) hwshsv_show_statement(int(wreck.index), hwshsv_statement_text);
    mi_ship_salvaged(wreck, 0);
    // Shot down low over a planet it has been paid for already, and now nobody is paid for its end.
    if (sl_system_race != SL_HUMAN || std::exchange(wreck.end_stated, 1)) return;
    if (hwshcr_det_reward(wreck)) hwshcr_arrest_statement(wreck, player);
    if (hwsh_is_alien(wreck.first_purpose))
        hwshcr_pay_alien_bounty(wreck, player, "ALIEN RAIDER CAPTURED", "ALIEN RAIDER CAPTURED");
}
