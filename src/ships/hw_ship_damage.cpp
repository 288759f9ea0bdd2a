#include "ships/hw_ship_damage.h"

#include <cstdio>

#include "base/clock.h"
#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "device/sound/sound_fx.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_salvage.h"
#include "surface/fractal_query.h"
#include "ui/language.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"

// ---- the hit list

// If the attacker has no entry in the victim's hit list, returns an entry that the caller can overwrite: a
// free entry, or else the one whose last hit is the oldest.
static HWSHT_hit& find_entry(HWSHT_ship& victim, int32_t attacker) {
    HWSHT_hit* oldest = victim.hit_list;
    for (HWSHT_hit& hit : victim.hit_list) {
        if (hit.attacker == attacker) return hit;
        if (hit.attacker == -1 || hit.last_hit < oldest->last_hit) oldest = &hit;
    }
    return *oldest;
}

void hwshdm_register_hit(HWSHT_ship& victim, HWSHT_ship& attacker, uint32_t damage) {
    // Police and human navy ships hit each other only by accident, and so do ships of the alien navy.
    if (hwsh_is_law(victim.purpose) && hwsh_is_law(attacker.purpose)) return;
    if (hwsh_is_alien_navy(victim.purpose) && hwsh_is_alien_navy(attacker.purpose)) return;
    hwshcr_record_crime(attacker, victim, damage, HWSHCR_NO_PIRACY, HWSHCR_NO_MURDER);
    const int32_t slot = int32_t(attacker.index);
    HWSHT_hit& hit = find_entry(victim, slot);
    hit = {slot, hit.attacker == slot ? hit.damage + damage : damage, main_seconds, {}};
}

void hwshdm_drain_shield(HWSHT_ship& ship, int32_t damage) {
    ship.shield -= std::min(ship.shield, uint32_t(damage));
}

void hwshdm_prune_hit_list(HWSHT_ship& ship) {
    constexpr uint32_t REMEMBERED = 180;  // seconds
    constexpr double FARTHEST = 20'000;
    for (HWSHT_hit& hit : ship.hit_list) {
        if (hit.attacker == -1) continue;
        const HWSHT_ship& attacker = hwsh_ships[hit.attacker];
        if (main_seconds - hit.last_hit > REMEMBERED || !attacker.object || attacker.purpose == HWSH_WRECK ||
            mt_det_distance(attacker.object->position, ship.object->position) > FARTHEST)
            hit = {-1, 0, 0, {}};
    }
}

// ---- messages and rewards for the player

// Tells the player that they have destroyed the ship. In human space also pays them the bounty on an alien
// ship or the reward for a wanted ship.
static void hwshdm_destroyed_statement(HWSHT_ship& victim, HWSHT_ship& attacker) {
    const bool human_space = sl_system_race == SL_HUMAN;
    // first_purpose is what the ship was before it became a wreck.
    if (human_space && hwsh_is_alien(victim.first_purpose))
        hwshcr_pay_alien_bounty(victim, attacker, "Alien Raider Bounty", "ALIEN RAIDER DESTROYED");
    char text[200];
    snprintf(text, sizeof text,
             ln_text(victim.altitude >= HWSH_ATMOSPHERE ? "Ship ( %7.7s) destroyed."
                                                        : "Ship ( %7.7s) destroyed in Planets atmosphere."),
             victim.registration);
    if (human_space && hwshcr_det_reward(victim))
        hwshcr_reward_statement(victim, attacker, "WANTED CRIMINAL DESTROYED", text);
    else if (human_space && victim.first_purpose == HWSH_RAIDER)
        return;  // the message about the bounty has already said that the raider is destroyed
    else
        mg_add_message(ln_text("Ship Destroyed"), ln_text(human_space ? "Police" : "Onboard Computer"), text);
}

// A ship that is disabled in an atmosphere is reported immediately, and perhaps again when it hits the
// ground: `end_stated` keeps the player from being paid twice.
static void report_loss(HWSHT_ship& ship, HWSHT_ship* attacker) {
    if (attacker && hwsh_is_player(*attacker) && !ship.end_stated) {
        ship.end_stated = 1;
        hwshdm_destroyed_statement(ship, *attacker);
    }
    mi_ship_destroyed(ship, attacker ? int(attacker->index) : -1);
}

static void play_success_sound(const HWSHT_ship& victim) {
    const RNT_poly_object& o = *victim.object;
    sx_create_sfx(SX_DISABLED, SX_FIXED, SX_NO_OWNER, o.position, mt_add_vector({}, o.heading, victim.speed));
}

// ---- wrecks and destroyed ships

// For hwshcr_record_crime: hwshdm_register_hit has recorded the damage already.
static constexpr uint32_t NO_DAMAGE = 0;

// The ship is also in port while it flies into or out of its docking bay. If it is wrecked there, it doesn't
// drift away: the player can have it repaired as if it had been towed in.
static bool is_player_in_port(const HWSHT_ship& ship) {
    return hwsh_is_player(ship) && (hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_LAUNCHING) ||
                                    ship.mode == HWSH_LANDED_AT_CITY);
}

void hwshdm_make_wreck(HWSHT_ship& ship) {
    hwshsv_release_salvage(ship);
    ship.purpose = HWSH_WRECK;
    ship.order_a_kind = ship.order_a_id = ship.order_b_kind = ship.order_b_id = HWSH_NOWHERE;
    if (is_player_in_port(ship)) return;
    // A jump that has begun is broken off. The player gets the fuel back, because they might be stranded in a
    // system where nobody sells any.
    if (hwsh_is_player(ship) && ship.mode == HWSH_JUMPING_OUT)
        ship.commodities[EC_DEUTERIUM] += sl_jump_fuel_paid;
    ship.mode = uint8_t(HWSH_TUMBLING_PITCH + mt_random() % 3);  // one of the three tumbling modes
    ship.mode_ticks = 0;
    ship.mode_limit = 1'000 + uint32_t(mt_random() % 1'000);  // ticks until the wreck has stopped tumbling
    if (!hwsh_is_player(ship)) return;
    sc_set_view_mode(SC_VIEW_COCKPIT);  // ends the view of a landing or a jump
    sc_leave_dock_screen();
}

static void disable_ship(HWSHT_ship& ship, HWSHT_ship* attacker) {
    if (attacker) hwshcr_record_crime(*attacker, ship, NO_DAMAGE, HWSHCR_PIRACY, HWSHCR_NO_MURDER);
    hwshdm_make_wreck(ship);
    const bool by_player = attacker && hwsh_is_player(*attacker);
    if (by_player) play_success_sound(ship);
    const bool will_crash = ship.altitude < HWSH_ATMOSPHERE && hwshsv_is_adrift(ship);
    if (will_crash) {  // counts as destroyed already
        report_loss(ship, attacker);
    } else if (by_player) {
        char text[200];
        snprintf(text, sizeof text, ln_text("Ship ( %7.7s) Disabled."), ship.registration);
        mg_add_message(ln_text("Ship Disabled"), ln_text("Police"), text);
    }
}

void hwshdm_explode_components(HWSHT_ship& ship) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        if (comp.damage != SDSH_EXPLODING) continue;
        comp.damage = comp.damage_limit;
        hwex_explode_component(ship, hwsh_det_world_point(ship, comp.position), comp);
    }
}

static void hwshdm_count_kill(HWSHT_ship& attacker, const HWSHT_ship& victim) {
    int32_t* history = attacker.history;
    ++history[HWSH_SHIPS_DESTROYED];
    history[HWSH_TONS_DESTROYED] += victim.ship.cargo_capacity;
    history[HWSH_PIRATES_DESTROYED] += hwsh_is_pirate(victim.first_purpose);
    history[HWSH_ALIENS_DESTROYED] += hwsh_is_alien(victim.first_purpose);
    history[HWSH_POLICE_DESTROYED] += victim.first_purpose == HWSH_POLICE;
    history[HWSH_NAVY_DESTROYED] += hwsh_is_navy(victim.first_purpose);
}

static void destroy_ship(HWSHT_ship& ship, HWSHT_ship* attacker) {
    if (attacker) {
        hwshdm_count_kill(*attacker, ship);
        hwshcr_record_crime(*attacker, ship, NO_DAMAGE, HWSHCR_NO_PIRACY, HWSHCR_MURDER);
    }
    ship.mode = HWSH_DESTROYED;
    ship.mode_ticks = ship.mode_limit = 0;
    ship.object->age = 150;  // has no effect: hwmv_destroyed sets the age to 0 in the next tick
    for (HWSHT_ship& follower : hwsh_all_slots())
        if (follower.leader == int32_t(ship.index)) follower.leader = -1;
    // Measures the altitude first, because near a planet the cargo falls to the ground.
    fr_det_pos_altitude(ship.object->position, ship.altitude, &ship.surface_face);
    hwex_create_cargo_debris(ship);
    if (attacker && hwsh_is_player(*attacker)) play_success_sound(ship);
    report_loss(ship, attacker);
    if (!hwsh_is_player(ship)) return;
    sc_set_view_mode(SC_VIEW_CIRCLING);  // shows the end of the game
    sc_leave_dock_screen();
}

void hwshdm_process_damage(HWSHT_ship& ship, HWSHT_ship* attacker) {
    hwshdm_propagate_destruction(ship);
    hwshdm_assess_components(ship);
    const bool ended = ship.mode == HWSH_DESTROYED;  // an earlier hit has destroyed the ship in this tick
    const bool falls = !ship.wings_ok && hwshmv_is_over_ground(ship);
    if (!ended && ship.purpose != HWSH_WRECK && (ship.disabled || falls)) disable_ship(ship, attacker);
    hwshdm_explode_components(ship);
    if (!ended && ship.wrecked) destroy_ship(ship, attacker);
    if (hwsh_is_player(ship)) hwsh_refresh_workshops();
}

void hwshdm_destroy_all_components(HWSHT_ship& ship, HWSHT_ship* attacker) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (comp.type < SDSH_FLAME)  // the flames of engines are components, too, but can't be damaged
            hwshdm_damage_component(comp, comp.damage_limit);
    hwshdm_process_damage(ship, attacker);
}

void hwshdm_damage_random_components(HWSHT_ship& ship, HWSHT_ship* attacker) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        if (comp.type >= SDSH_FLAME || hwshdm_is_destroyed(comp)) continue;
        const uint32_t half = comp.damage_limit / 2;
        comp.damage = half ? uint32_t(mt_random()) % half : 0;
        // The first types, from the cowling to the cockpit, are only damaged.
        if (comp.type > SDSH_COCKPIT && mt_random() % 8 == 0) comp.damage = SDSH_EXPLODING;
    }
    hwshdm_process_damage(ship, attacker);
}

// ---- repair

void hwshdm_repair_ship(HWSHT_ship& ship) {
    UT_TRACE("Repairing Ship %d", ship.index);
    if (ship.purpose == HWSH_FOR_SALE) return;
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (comp.type < SDSH_LIGHT_CANNON) comp.damage = 0;  // all other types are weapons and flames
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1 && mount.weapon_comp >= 0 && mount.weapon_comp < SDSH_MAX_COMPS)
            ship.ship.comps[mount.weapon_comp].damage = 0;
    ship.end_stated = ship.purged = 0;  // if the ship is lost again, this is reported and counted again
    hwshdm_assess_repairs(ship);
    UT_TRACE("Repaired Ship %d", ship.index);
}
