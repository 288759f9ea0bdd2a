// hw_ship_hand_in.cpp: what a station pays for a wreck that is towed in, and the statement that explains the
// sum.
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

// ---- statements: messages to the player about a wreck that was brought to a station

[[gnu::format(printf, 1, 2)]] static void add(const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(hwshsv_statement_text, sizeof hwshsv_statement_text, format, values);
    va_end(values);
}

// The line stands above a sum. The font draws each \a as a piece of this line.
static void add_rule() {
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

// Ends the list early if the text gets too long for a message, because the sums that follow must fit, too.
static void hwshsv_add_cargo_manifest(const HWSHT_ship& ship) {
    constexpr size_t LONGEST = 4'600;  // characters
    const auto is_full = [] { return strlen(hwshsv_statement_text) > LONGEST; };
    if (is_full()) return;
    add("\n\n\n%s\n---------------------------------------", ln_text("CARGO MANIFEST"));
    int32_t in_racks[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, in_racks);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used && !is_full(); ++i) {
            // Missiles can lie in the hold or hang in the ship's missile racks.
            const int32_t count = hwsh_find_goods(ship, group)[i] + (group == EC_MISSILES ? in_racks[i] : 0);
            if (count > 0) add("\n%-20.20s         : %-6d", ln_text(find_name(group, i)), count);
        }
}

// Returns the sum that the station pays. In the texts, \xa3 is the pound sign.
static int64_t hwshsv_create_salvage_statement(HWSHT_ship& wreck, const HWSHT_ship& salvager) {
    if (wreck.station < 0 || wreck.station >= HWST_MAX_STATIONS) {
        UT_ERROR("Illegal Station ID %d", wreck.station);
        wreck.station = 1;  // any station will do: only its market is needed
    }
    const ECT_market& market = hwst_stations[wreck.station].market;
    hwsh_det_ship_cost(wreck, market);  // fills cost_totals and component_costs
    const int32_t value = int32_t(wreck.cost_totals.value), repairs = int32_t(wreck.cost_totals.repair_cost),
                  cargo = hwsh_det_cargo_value(wreck, market);
    const int64_t sum = int64_t(cargo) + value - repairs;

    hwshsv_statement_text[0] = 0;
    if (salvager.index != 0)  // not the player's ship, but one of the player's squadron
        add("\n%-28s : %7.7s\n", ln_text("Ship Salvaged by"), salvager.registration);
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

// ---- handing a wreck in

static void hwshsv_record_salvage(HWSHT_ship& salvager, const HWSHT_ship& wreck) {
    int32_t* history = salvager.history;
    ++history[HWSH_SHIPS_SALVAGED];
    history[HWSH_TONS_SALVAGED] += wreck.ship.cargo_capacity;
    history[HWSH_PIRATES_SALVAGED] += hwsh_is_pirate(wreck.first_purpose);
    history[HWSH_ALIENS_SALVAGED] += hwsh_is_alien(wreck.first_purpose);
    history[HWSH_POLICE_SALVAGED] += wreck.first_purpose == HWSH_POLICE;
    history[HWSH_NAVY_SALVAGED] += hwsh_is_navy(wreck.first_purpose);
}

static void pay_capture(HWSHT_ship& wreck) {
    // Only human stations pay. end_stated is 1 if the player has already been paid: a ship that they disable
    // low above a planet counts as destroyed, and is paid for immediately.
    if (sl_system_race != SL_HUMAN || std::exchange(wreck.end_stated, 1)) return;
    HWSHT_ship& player = hwsh_player();
    if (hwshcr_det_reward(wreck)) hwshcr_arrest_statement(wreck, player);
    if (hwsh_is_alien(wreck.first_purpose))
        hwshcr_pay_alien_bounty(wreck, player, "ALIEN RAIDER CAPTURED", "ALIEN RAIDER CAPTURED");
}

// `tug` is the slot of the ship that towed the wreck: the player's or one of the squadron.
static void pay_salvage(HWSHT_ship& wreck, int32_t tug) {
    hwsh_pay(hwsh_player(), hwshsv_create_salvage_statement(wreck, hwsh_ships[tug]));
    hwsh_unload_cargo(wreck, hwst_stations[wreck.station].market, HWSH_CHANGE_STOCK);
    if (tug == 0 && hwshsv_show_statement) hwshsv_show_statement(int(wreck.index), hwshsv_statement_text);
    // A wreck that the squadron has towed counts for the player's contracts as if the player (slot 0) had
    // towed it.
    mi_ship_salvaged(wreck, 0);
    pay_capture(wreck);
}

void hwshsv_hand_in_salvage(HWSHT_ship& wreck) {
    const int32_t tug = wreck.order_a_id;  // slot of the wreck's tug: 0 is the player's ship, -1 none
    if (tug != -1 && hwsh_ships[tug].object) hwshsv_record_salvage(hwsh_ships[tug], wreck);
    const bool brought_for_player = tug == 0 || (tug != -1 && hwshsql_find_entry(tug));
    if (!brought_for_player || hwsh_is_player(wreck)) {
        mi_ship_salvaged(wreck, tug);  // the player isn't paid, but a contract may be about this wreck
        return;
    }
    const bool in_squadron = hwshsql_find_entry(int(wreck.index));
    if (in_squadron) wreck.purpose = HWSH_SQUADRON_RESCUE;
    // After a jump to another system the ship isn't in the squadron's list, but first_purpose still shows
    // that the police or the navy have lent it to the player.
    const bool was_lent = in_squadron || hwsh_is_squadron(wreck.first_purpose);
    if (was_lent)
        hwshsv_create_rescue_statement(wreck);
    else
        pay_salvage(wreck, tug);
}
