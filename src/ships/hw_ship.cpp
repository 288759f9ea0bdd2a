#include "ships/hw_ship.h"

#include <algorithm>
#include <cstdio>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "device/sound/sound_fx.h"
#include "galaxy/star_system.h"
#include "player/target.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ui/language.h"
#include "weapons/beams.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"

HWSHT_ship* hwsh_ships;
HWSHT_ship_database* hwsh_ship_database;
uint32_t hwsh_ships_created, hwshmv_ship_tick;

void hwsh_create_pools() {
    if (hwsh_ships) return;
    hwsh_ships = in_malloc_array<HWSHT_ship>(HWSH_MAX_SHIPS, "Ships");
    hwsh_ship_database = in_malloc_array<HWSHT_ship_database>(1, "Ship Database");
    hwst_stations = in_malloc_array<HWSTT_station>(HWST_MAX_STATIONS, "Stations");
    hwshsql_squadron_ships = in_malloc_array<HWSHSQLT_squadron_ship>(HWSHSQL_MAX_SHIPS, "Squadron Ships");
}

double hwsh_det_top_speed(const HWSHT_ship& ship) {
    return double(ship.max_speed) * op_user_options.speed_multiplier;
}

int32_t hwsh_det_turn_rate(const HWSHT_ship& ship) {
    return std::max(ship.ship.turn_rate, 1);
}

const char* hwsh_det_ship_type_name(uint32_t format) {
    switch (format) {
        case 0: return ln_text("User Ship");
        case HWSH_LARGE_FREIGHTER: return ln_text("Large Freighter");
        case HWSH_HUMAN_FREIGHTER:
        case HWSH_ALIEN_FREIGHTER: return ln_text("Medium Freighter");
        case HWSH_HUMAN_FIGHTER:
        case HWSH_ALIEN_FIGHTER: return ln_text("Fighter");
        case HWSH_HUMAN_WARSHIP:
        case HWSH_ALIEN_WARSHIP: return ln_text("Large Warship");
        default: return ln_text("UNKNOWN CRAFT");
    }
}

void hwsh_pay(HWSHT_ship& ship, int64_t pounds) {
    ship.cash = int32_t(std::clamp<int64_t>(ship.cash + pounds, INT32_MIN, INT32_MAX));
}

MTT_vector hwsh_det_world_point(const HWSHT_ship& ship, MTT_vector point) {
    const RNT_poly_object& o = *ship.object;
    mt_rotate_point(point, o.x_angle, o.y_angle, o.z_angle);
    return o.position + point;
}

int hwsh_count_ships_by_purpose(int32_t purpose) {
    int count = 0;
    for (const HWSHT_ship& ship : hwsh_all_slots()) {
        if (ship.object && ship.object->in_use && ship.purpose == purpose) ++count;
    }
    return count;
}

// ---- new ships

// A registration looks like "CAB-394". The second and third letters are made from the ship's slot, so that
// the ships of a system have different registrations.
static void write_registration(HWSHT_ship& ship) {
    char* text = ship.registration;
    *text++ = char('A' + 2 * (mt_random() % 12));
    *text++ = char('A' + ship.index % 26);
    *text++ = char('A' + ship.index / 26);
    *text++ = '-';
    for (int i = 0; i < 3; ++i) *text++ = char('0' + mt_random() % 10);
    *text = 0;
}

// ship.format and ship.design say where the design comes from. Returns null if the chosen list is empty.
static const SDSHT_ship* choose_design(uint32_t formats, int design, HWSHT_ship& ship) {
    ship.format = ship.design = 0;
    if (!formats) return &hwsh_ship_database->user;
    int list;
    do list = mt_random() % HWSH_FORMATS;
    while (!(formats >> list & 1));
    const uint32_t count = hwsh_ship_database->counts[list];
    if (!count) return nullptr;
    ship.format = 1u << list;
    ship.design = design >= 0 && uint32_t(design) < count ? uint32_t(design) : uint32_t(mt_random()) % count;
    return &hwsh_ship_database->lists[list][ship.design];
}

// Returns the race whose weapons a ship carries.
static int det_race(uint32_t format) {
    // Humans and aliens build large freighters, so these carry the weapons of the race that owns the system.
    if (format == HWSH_LARGE_FREIGHTER) return sl_system_race;
    return format >= HWSH_ALIEN_FREIGHTER ? SL_ALIEN : SL_HUMAN;
}

// Sets all fields that don't start at 0, except purpose and orders: whoever creates the ship sets these.
static void set_start_values(HWSHT_ship& ship) {
    ship.move_tick = hwshmv_ship_tick;
    ship.elapsed_ticks = 1;
    ship.max_speed = ship.ship.max_speed;
    ship.max_acceleration = ship.ship.max_acceleration;
    ship.last_speed = ship.speed = float(hwsh_det_top_speed(ship));
    ship.altitude = HWSH_NO_ALTITUDE;
    ship.mode = HWSH_ARRIVING;
    ship.attack_phase = HWSHCB_APPROACH;  // if the ship has a target, it attacks after its arrival
    ship.aim_distance = 4'000;
    ship.heat_step = 1;
    ship.cash = 10'000;
    ship.far = 1;  // counts as distant until its first move
    ship.missile_interval = 1'000 + uint32_t(mt_random() % 2'000);
    for (auto& target : ship.turret_targets) target = {-1, -1};
    for (HWSHT_debris_contact& debris : ship.near_debris) debris.debris = -1;
    for (HWSHT_hit& hit : ship.hit_list) hit.attacker = -1;
    std::fill_n(ship.trail_slots, SDSH_MAX_COMPS, -1);
    std::fill_n(ship.trail_slots2, SDSH_MAX_COMPS, -1);
    ship.surface_face = ship.land_settlement = -1;
    ship.leader = ship.station = ship.bay = ship.near_station = ship.near_ship = -1;
    ship.mission_id = ship.mission_target = ship.lights_angle = -1;
    ship.engine_sfx = ship.siren_sfx = -1;
    // Ticks between two sounds of a kind, in the order of HWSH_EXPLOSION_SFX and so on.
    constexpr uint32_t sound_pauses[HWSH_SFX_TIMERS] = {5, 3, 12, 40};
    for (int i = 0; i < HWSH_SFX_TIMERS; ++i) ship.sfx_timers[i] = {0, sound_pauses[i]};
}

void hwsh_build_ship(HWSHT_ship& ship, RNT_poly_object& object, const SDSHT_ship& design,
                     uint8_t weapon_grade) {
    object = {};
    object.in_use = 1;
    object.type = RN_SHIP;
    object.mode = RN_ALPHA;    // its materials can be transparent
    object.colour = 0xdf0000;  // on the radar

    ship.object = &object;
    ship.ship = design;
    ship.ship.skin = ship.ship.skins[mt_random() % BM_SHIP_SKINS];
    ship.radius = ship.ship.size;
    ship.weapon_grade = weapon_grade;
    set_start_values(ship);
    const int race = det_race(ship.format);
    sdshwp_fit_ship_weapons(ship.ship, weapon_grade, race == SL_ALIEN);
    hwsh_load_missile_racks(ship, weapon_grade, race);
    hwsh_fit_shield_units(ship);
    write_registration(ship);
    hwshdm_assess_components(ship);  // finds out what the ship can do: whether it has wings, for example
    hwsh_det_landing_height(ship);   // stores how far the landing legs reach down
}

static int find_free_slot() {
    int slot = 0;
    while (slot < HWSH_MAX_SHIPS && hwsh_ships[slot].object) ++slot;
    return slot;
}

int hwsh_generate_ship(const MTT_vector* position, uint32_t formats, int design, uint8_t weapon_grade,
                       HWSHT_ship* target) {
    UT_TRACE("Generating Ship %x ", formats);
    if (formats >> HWSH_FORMATS) {
        UT_ERROR("Unrecognised Ship Format %x", formats);
        return -1;
    }
    const int slot = find_free_slot();
    if (slot == HWSH_MAX_SHIPS) {
        UT_TRACE("Ships exhausted");
        return -1;
    }
    HWSHT_ship& ship = hwsh_ships[slot];
    ship = {};
    ship.index = uint32_t(slot);
    const SDSHT_ship* from = choose_design(formats, design, ship);
    if (!from) return -1;
    RNT_poly_object* object = rn_take_polygon();
    if (!object) {
        UT_TRACE("Polygon exhausted");
        return -1;
    }
    hwsh_build_ship(ship, *object, *from, weapon_grade);
    if (position) object->position = *position;
    ship.target = target;
    ++hwsh_ships_created;
    UT_TRACE("End of Generating Ship");
    return slot;
}

void hwsh_create_player_ship() {
    constexpr uint32_t PLAYERS_DESIGN = 0;
    constexpr uint8_t WEAPON_GRADE = 3;
    if (hwsh_player().object) hw_delete_ship(hwsh_player());
    // Slot 0 is free now, and it is the first that a new ship can get.
    if (hwsh_generate_ship(nullptr, PLAYERS_DESIGN, 0, WEAPON_GRADE, nullptr) != 0)
        UT_FATAL("There is no room for the player's ship");
    HWSHT_ship& ship = hwsh_player();
    ship.user = 1;
    ship.far = 0;
}

static void forget(HWSHT_ship& other, const HWSHT_ship& gone) {
    const int32_t slot = int32_t(gone.index);
    if (other.target == &gone) other.target = nullptr;
    if (other.second_target == &gone) other.second_target = nullptr;
    if (other.leader == slot) other.leader = -1;
    if (other.purpose == HWSH_WRECK && other.order_a_id == slot)  // `gone` was the tug of this wreck
        other.order_a_kind = other.order_a_id = HWSH_NOWHERE;
    for (HWSHT_hit& hit : other.hit_list)
        if (hit.attacker == slot) hit = {-1, 0, 0, {}};
    for (auto& target : other.turret_targets)
        if (target.kind == 0 && target.ship == slot) target = {-1, -1};
}

void hw_delete_ship(HWSHT_ship& ship) {
    UT_TRACE("Deleting Ship");
    hwgn_delete_ship_gun_fire(ship);
    hwms_delete_ship_missiles(ship);
    hwbm_delete_ship_beams(ship);
    hwshsv_release_salvage(ship);
    hwshsql_remove_squadron_ship(int(ship.index));
    hwshdk_release_bay(ship);
    sx_stop_owner(int(ship.index));
    if (tg_target_type == TG_SHIP && tg_target_ship == int32_t(ship.index)) {
        tg_target_type = TG_NONE;
        tg_target_object = nullptr;
    }
    ship.object->in_use = 0;
    ship.object = nullptr;
    // Otherwise the other ships would later attack or follow the next ship that gets this slot.
    for (HWSHT_ship& other : hwsh_all_slots())
        if (other.object) forget(other, ship);
    UT_TRACE("Deleted Ship");
}
