// hw_ship_driver.cpp: moves all ships by one tick and plays their sounds.
#include <algorithm>
#include <iterator>
#include <utility>

#include "base/utility.h"
#include "device/sound/sound_fx.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_lights.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_introduction.h"
#include "ships/roles/hw_ship_mining.h"
#include "ships/roles/hw_ship_patrol.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ships/roles/hw_ship_trade.h"
#include "ships/roles/hw_ship_wreckage.h"
#include "weapons/collectors.h"

uint32_t hwshmv_far_cursor, hwshmv_player_attackers;
uint32_t hwshmv_role_counts[HWSH_ROLES], hwshmv_last_role_counts[HWSH_ROLES],
    hwshmv_diag_role_calls[HWSH_ROLES];
// For debugging: how many ships of each role have moved in this tick.
static uint32_t hwshmv_role_calls[HWSH_ROLES];

// ---- purposes

static constexpr int NO_ROLE = -1;

namespace {
struct Purpose {
    void (*move)(HWSHT_ship&);  // the handler; null: ships of this purpose don't move
    int role;                   // or NO_ROLE
    // false: hwshmv_role_counts leaves out ships of this purpose, because they have no role or belong to the
    // player's squadron.
    bool counted;
};
}  // namespace
// clang-format off
static constexpr Purpose PURPOSES[] = {
    // handler               role                      counted      purpose
    {nullptr,                NO_ROLE,                  false},  // HWSH_NO_PURPOSE
    {hwshtr_system_trade,    HWSH_ROLE_SYSTEM_TRADE,   true},   // HWSH_SYSTEM_TRADE
    {nullptr,                HWSH_ROLE_GALACTIC_TRADE, true},   // HWSH_GALACTIC_TRADE
    {hwshtr_local_trade,     HWSH_ROLE_LOCAL_TRADE,    true},   // HWSH_LOCAL_TRADE
    {hwshtr_for_sale,        HWSH_ROLE_FOR_SALE,       true},   // HWSH_FOR_SALE
    {hwshpt_hunter,          HWSH_ROLE_PIRATE,         true},   // HWSH_PIRATE
    {hwshwr_wreckage,        NO_ROLE,                  false},  // HWSH_WRECK
    {hwshpt_hunter,          HWSH_ROLE_POLICE,         true},   // HWSH_POLICE
    {hwshsql_squadron,       HWSH_ROLE_POLICE,         false},  // HWSH_POLICE_SQUADRON
    {hwshwr_squadron_rescue, HWSH_ROLE_POLICE,         false},  // HWSH_SQUADRON_RESCUE
    {hwshpt_hunter,          HWSH_ROLE_RAIDER,         true},   // HWSH_RAIDER
    {hwshpt_hunter,          HWSH_ROLE_NAVY,           true},   // HWSH_NAVY
    {hwshpt_hunter,          HWSH_ROLE_ALIEN_NAVY,     true},   // HWSH_ALIEN_NAVY
    {hwshsql_squadron,       HWSH_ROLE_NAVY,           false},  // HWSH_NAVY_SQUADRON
    {hwshpt_hunter,          HWSH_ROLE_NAVY,           true},   // HWSH_NAVY_RAID
    {hwshpt_hunter,          HWSH_ROLE_ALIEN_NAVY,     true},   // HWSH_ALIEN_NAVY_RAID
    {hwshpt_hunter,          HWSH_ROLE_PIRATE,         true},   // HWSH_PIRATE2
    {hwshpt_hunter,          HWSH_ROLE_NAVY,           true},   // HWSH_NAVY_WARSHIP
    {hwshpt_hunter,          HWSH_ROLE_NAVY,           true},   // HWSH_NAVY_WARSHIP_RAID
    {hwshpt_hunter,          HWSH_ROLE_ALIEN_NAVY,     true},   // HWSH_ALIEN_NAVY_WARSHIP
    {hwshpt_hunter,          HWSH_ROLE_ALIEN_NAVY,     true},   // HWSH_ALIEN_NAVY_WARSHIP_RAID
    {hwshin_introduction,    NO_ROLE,                  false},  // HWSH_INTRODUCTION
    {hwshmn_system_trade,    HWSH_ROLE_MINING,         true},   // HWSH_MINING
    {nullptr,                HWSH_ROLE_SCAVENGER,      true},   // HWSH_SCAVENGER
    {nullptr,                HWSH_ROLE_BOUNTY_HUNTER,  true},   // HWSH_BOUNTY_HUNTER
};
// clang-format on
static_assert(std::size(PURPOSES) == HWSH_PURPOSES);

static const Purpose& purpose_of(const HWSHT_ship& ship) {
    return PURPOSES[ship.purpose >= 0 && ship.purpose < HWSH_PURPOSES ? ship.purpose : HWSH_NO_PURPOSE];
}

// An attacker that climbs or evades something counts, too, because it will come back.
static bool attacks_player(const HWSHT_ship& ship) {
    constexpr float CLOSE = 4'000;
    return ship.player_distance < CLOSE && ship.target == &hwsh_player() &&
           hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_EVADING);
}

void hwshmv_move_ship_purpose(HWSHT_ship& ship) {
    UT_TRACE("Ship %d - %x  %x Range %f ----------------------------------------", ship.index,
             unsigned(ship.purpose), ship.mode, double(ship.player_distance));
    // player_distance still has its value from the previous move. So `far` says whether the ship was distant
    // when this move began.
    ship.far = ship.player_distance >= HWSH_FAR;
    ship.player_distance = float(mt_det_distance(ship.object->position, hwsh_player().object->position));
    ship.last_speed = ship.speed;
    if (attacks_player(ship)) ++hwshmv_player_attackers;
    hwsh_recharge_shields(ship);
    hwshcr_det_crime_status(ship);
    ++ship.missile_timer;

    const Purpose& purpose = purpose_of(ship);
    if (purpose.role != NO_ROLE) ++hwshmv_role_calls[purpose.role];
    // Pirates and alien raiders collect debris that floats near them. This is decided first, because the move
    // may change the purpose.
    const bool collects = hwsh_is_pirate(ship.purpose) || ship.purpose == HWSH_RAIDER;
    if (purpose.move) purpose.move(ship);
    if (ship.object) {  // purpose.move hasn't deleted the ship
        if (collects) hwex_operate_debris_beams(ship);
        hwshdk_release_unused_bay(ship);
    }
    UT_TRACE("END %d %x %x", ship.index, unsigned(ship.purpose), ship.mode);
}

// ---- sounds

// `slot` is the sound slot that the ship remembers. Another sound may use this slot by now.
static void keep_sound_playing(HWSHT_ship& ship, int32_t& slot, int32_t type, float range) {
    const int32_t owner = int32_t(ship.index);
    if (slot != -1) {
        const SXT_sound_fx& sound = sx_sound_fx[slot];
        if (!sound.in_use || sound.owner != owner || sound.type != type) slot = -1;
    }
    if (slot == -1 && ship.player_distance < range)
        slot = sx_create_sfx(type, SX_FOLLOWS, owner, ship.object->position, {});
}

static void hwshmv_ctrl_ship_sounds(HWSHT_ship& ship) {
    constexpr float SIREN_RANGE = 2'000, ENGINE_RANGE = 7'000;
    const bool siren = hwsh_shows_police_lights(ship);
    // Range 0 never starts a siren. But it makes the ship forget a slot that another sound may use by now, so
    // that the next line can't stop that sound.
    keep_sound_playing(ship, ship.siren_sfx, SX_SIREN, siren ? SIREN_RANGE : 0);
    if (!siren) sx_stop_sound_fx(std::exchange(ship.siren_sfx, -1));
    keep_sound_playing(ship, ship.engine_sfx, SX_ENGINE, ENGINE_RANGE);
    // The ship has started to move, or flies the other way now.
    if ((ship.last_speed <= 0 && ship.speed > 0) || (ship.last_speed >= 0 && ship.speed < 0))
        sx_create_sfx(SX_THRUST, SX_FIXED, SX_NO_OWNER, ship.object->position, {});
}

void hwsh_ctrl_ship_sfx() {
    UT_TRACE("Start");
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        for (auto& timer : ship.sfx_timers)
            if (timer.count && ++timer.count > timer.length) timer.count = 0;
    }
}

// ---- moving near and distant ships

static void count_role(const HWSHT_ship& ship) {
    if (const Purpose& purpose = purpose_of(ship); purpose.counted) ++hwshmv_role_counts[purpose.role];
}

void hwshmv_count_roles() {
    std::ranges::fill(hwshmv_role_counts, 0);
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) count_role(ship);
    std::ranges::copy(hwshmv_role_counts, hwshmv_last_role_counts);
}

// The rotors of all ships, near and distant, turn here, and all ships are counted by role.
static void move_near_ships() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (ship.object && !hwsh_is_player(ship) && ship.player_distance < HWSH_FAR) {
            ship.elapsed_ticks = 1;
            ship.move_tick = hwshmv_ship_tick;
            hwshmv_move_ship_purpose(ship);  // may delete the ship
            if (ship.object) hwshmv_ctrl_ship_sounds(ship);
        }
        if (!ship.object) continue;
        hwsh_advance_spin_angle(ship);
        count_role(ship);
    }
}

// Visits a tenth of all slots. So each distant ship moves in every tenth tick, and its move stands for all
// ticks since its previous move.
static void move_distant_ships() {
    constexpr int SLOTS = HWSH_MAX_SHIPS / 10;
    constexpr uint32_t LONGEST_STEP = 20;
    UT_TRACE("Start Out of Range Ships");
    for (int i = 0; i < SLOTS; ++i) {
        hwshmv_far_cursor %= HWSH_MAX_SHIPS;
        HWSHT_ship& ship = hwsh_ships[hwshmv_far_cursor++];
        if (!ship.object) continue;
        const bool distant = !hwsh_is_player(ship) && ship.player_distance >= HWSH_FAR;
        ship.elapsed_ticks = distant ? std::clamp(hwshmv_ship_tick - ship.move_tick, 1u, LONGEST_STEP) : 1;
        ship.move_tick = hwshmv_ship_tick;
        if (distant) hwshmv_move_ship_purpose(ship);
    }
}

void hwshmv_move_system_ships() {
    UT_TRACE("Start");
    UT_PERF("hw_move_ships");
    ++hwshmv_ship_tick;
    std::ranges::fill(hwshmv_role_calls, 0);
    std::ranges::fill(hwshmv_role_counts, 0);
    hwshmv_player_attackers = 0;
    hwsh_player().player_distance = 0;
    move_near_ships();  // also counts all ships, near and distant
    // In the next tick the ships are counted again. Code that runs meanwhile uses this copy.
    std::ranges::copy(hwshmv_role_counts, hwshmv_last_role_counts);
    // Only near ships have moved so far: hwshmv_diag_role_calls leaves out the distant ones.
    std::ranges::copy(hwshmv_role_calls, hwshmv_diag_role_calls);
    move_distant_ships();
    hwsh_player().elapsed_ticks = 1;
}
