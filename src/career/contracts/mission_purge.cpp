// The purge: a contract to rid a system of its pirates or alien raiders. The employer lends the player a
// squadron. The contract's "targets" are the ships of that squadron, not the enemies.
#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "career/contracts/mission_local.h"
#include "galaxy/galaxy_db.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ui/language.h"

constexpr uint32_t ENOUGH_KILLS = 25;
constexpr uint32_t FEW_ENEMIES = 5;  // 4 enemies that are left, and the enemy that has just been defeated

// ---- the offer

static bool mi_det_purge_free(int star) {
    for (const std::span<MIT_mission> pool : {mi_offers(), mi_accepted()})
        for (const MIT_mission& other : pool)
            if (other.type == MI_PURGE && other.dest_star == star) return false;
    return true;
}

static bool choose_destination(MIT_mission& mission) {
    const bool given = mission.dest_star != -1;  // true for offers that the whole system makes
    for (int tries = given ? 1 : 20; tries > 0; --tries) {
        if (!given) mission.dest_star = mi_choose_near_star(15);
        if (mission.dest_star != sl_cur_star_id && mi_det_purge_free(mission.dest_star))
            return sl_det_system_race(mission.dest_star) == SL_HUMAN;
    }
    return false;
}

bool misp_create_system_purge(MIT_mission& mission) {
    if (!choose_destination(mission)) return false;
    mi_set_rank_and_points(mission, 3, 4);
    for (int left = 3 + mt_random_below(5); left > 0; --left) {
        MIT_mission_target& lent = mi_add_target(mission);
        lent.format = mt_random_below(4) == 3 ? HWSH_HUMAN_FREIGHTER : HWSH_HUMAN_FIGHTER;
    }
    mission.reward = 60'000 + 1'000 * mt_random_below(30);
    mission.duration = MI_HOUR * uint32_t(2 + mt_random_below(3));
    const bool police = mission.employer == MI_POLICE;
    mi_create_mission_summary(mission, police ? "Purge System of Pirates" : "Purge System of Aliens");
    mi_append_terms(mission,
                    police ? "\nPURGE SYSTEM OF PIRATES\nCease Pirate activity in the %s Star System.\n"
                             "Contract completed by either capturing/ destroying\n"
                             "25 pirate vessels or reducing the number of such\n"
                             "vessels within the system to less than five.\n\n"
                             "To assist in this contract you will be allocated a \n"
                             "squadron of Police Ships consisting of the following :\n"
                           : "\nPURGE SYSTEM OF ALIENS\nCease Alien activity in the %s Star System.\n"
                             "Contract completed by either capturing/ destroying\n"
                             "25 alien vessels or reducing the number of such\n"
                             "vessels within the system to less than five.\n\n"
                             "To assist in this contract you will be allocated a \n"
                             "squadron of Navy Ships consisting of the following :\n",
                    mi_det_destination_name(mission).text);
    for (const MIT_mission_target& lent : mi_targets(mission))
        mi_append_terms(mission, "\n%-16s - %s %7.7s", hwsh_det_ship_type_name(lent.format),
                        ln_text("Registration"), lent.registration);
    mi_append_terms(mission,
                    "\n\nReward for completing contract : £%d\n\nContract must be completed within %d hours",
                    mission.reward, mi_det_hours(mission));
    return true;
}

// ---- the squadron

static std::span<HWSHSQLT_squadron_ship> squadron() {
    return {hwshsql_squadron_ships, size_t(hwshsql_squadron_count)};
}

static void set_up_squadron_ship(const MIT_mission& mission, HWSHT_ship& ship) {
    constexpr int SPACING = 15;  // hwshin_place_in_formation multiplies this by 35 world units
    const HWSHT_ship& player = hwsh_player();
    hwshin_set_armed_purpose(ship, mission.employer == MI_POLICE ? HWSH_POLICE_SQUADRON : HWSH_NAVY_SQUADRON);
    ship.ship.skin = mi_det_employer_skin(mission.employer);
    hwsh_fit_equipment(ship);
    hwsh_generate_ship_history(ship);
    hwshin_start_arrival(ship);  // the ship jumps into the system
    ship.leader = 0;             // the player's ship
    hwshcb_drop_target(ship);    // mi_build_ships has made the player its target
    // mission_target is the ship's number in the contract, so each ship gets another place in the formation.
    hwshin_place_in_formation(player, ship, ship.mission_target, SPACING);
    RNT_poly_object& o = *ship.object;
    o.x_angle = player.object->x_angle;
    o.y_angle = player.object->y_angle;
    o.z_angle = player.object->z_angle;
    hwmv_calc_axes(o);
}

static void mi_create_squadron_ships(MIT_mission& mission) {
    if (hwshsql_squadron_count) return UT_ERROR("Squadron Ships Already exist ( %d)", hwshsql_squadron_count);
    for (const MIT_mission_target& lent : mi_targets(mission)) {
        if (lent.state != MI_ACTIVE) continue;
        HWSHSQLT_squadron_ship& entry = hwshsql_squadron_ships[hwshsql_squadron_count++] = {};
        entry.ship_index = lent.ship_index;
        // If the ship becomes a wreck and is rescued, it gets this purpose back.
        entry.saved_purpose = hwsh_ships[lent.ship_index].first_purpose;
        // New ships have the player as their leader already. But a wreck that the player has towed here from
        // another system has lost its leader in the jump.
        hwsh_ships[lent.ship_index].leader = 0;
    }
}

// Makes the system as dangerous as can be, so that enough enemies keep coming.
static void raise_enemy_level(const MIT_mission& mission) {
    constexpr int32_t WORST_LEVEL = 5;
    (mission.employer == MI_POLICE ? sl_system_levels.crime_level : sl_system_levels.raider_level) =
        WORST_LEVEL;
}

void misp_activate_system_purge(MIT_mission& mission) {
    if (!mi_build_ships(mission, &hwsh_player().object->position, set_up_squadron_ship)) return;
    mi_create_squadron_ships(mission);
    raise_enemy_level(mission);
}

void mi_restore_system_levels() {
    for (const MIT_mission& mission : mi_accepted())
        if (mission.type == MI_PURGE && mission.activated && mission.dest_star == sl_cur_star_id)
            raise_enemy_level(mission);
}

// Notes in the list of the player's squadron which ships are lost. Skips ships that have left the squadron,
// as their slots may belong to other ships now.
static void mi_update_squadron_states(MIT_mission& mission) {
    if (!mission.activated) return;  // any squadron belongs to another contract
    for (const MIT_mission_target& lent : mi_targets(mission))
        if (HWSHSQLT_squadron_ship* entry = hwshsql_find_entry(lent.ship_index);
            entry && lent.state != MI_ACTIVE)
            entry->status = int32_t(lent.state);
}

static void dismiss_squadron(const MIT_mission& mission) {
    if (!mission.activated) return;  // any squadron belongs to another contract
    for (HWSHSQLT_squadron_ship& entry : squadron()) {
        if (entry.status == HWSHSQL_LEFT) continue;
        entry.status = HWSHSQL_LEFT;  // has no effect, because the list is emptied below
        // If the lent ship is lost, its slot may be free or hold another ship now.
        HWSHT_ship& ship = hwsh_ships[entry.ship_index];
        if (ship.object && ship.mission_id == mission.id && ship.mode != HWSH_DESTROYED)
            hwshsql_send_away(ship);
    }
    hwshsql_squadron_count = 0;
}

void misp_update_squadron(MIT_mission& mission) {
    mi_begin_update(mission);
    mi_add_target_lines(mission);
    mi_send_statement(mission, "Contract Update");
    mi_update_squadron_states(mission);
}

// ---- the enemies

static bool is_on_players_side(const MIT_mission& mission, int slot) {
    return slot == 0 || (slot > 0 && slot < HWSH_MAX_SHIPS && hwsh_ships[slot].mission_id == mission.id);
}

static void append_totals(const MIT_mission& mission) {
    mi_append_to_statement("\n\n%s : %u\n%s : %u\n", ln_text("Total Ships Destroyed"), mission.destroyed,
                           ln_text("Total Ships Captured "), mission.captured);
}

void misp_update_system_purge(MIT_mission& mission, HWSHT_ship& ship, int attacker, uint32_t state) {
    const bool police = mission.employer == MI_POLICE;
    if (!is_on_players_side(mission, attacker)) return;
    const int enemy = police ? HWSH_PIRATE : HWSH_RAIDER;
    if (ship.first_purpose != enemy) return;  // its present purpose may be that of a wreck
    if (ship.purged) return;                  // the loss of this ship was counted before
    ship.purged = 1;
    mission.destroyed += state == MI_DESTROYED;
    mission.captured += state == MI_CAPTURED;
    mi_begin_update(mission);
    mi_add_target_line(state, ship.format, ship.registration);
    append_totals(mission);
    mi_add_target_lines(mission);  // says which ships of the squadron are lost

    // These numbers are from the previous tick, so they still include the enemy that has just been defeated.
    const uint32_t enemies = hwshmv_last_role_counts[police ? HWSH_ROLE_PIRATE : HWSH_ROLE_RAIDER];
    if (enemies > FEW_ENEMIES && mission.destroyed + mission.captured < ENOUGH_KILLS) {
        mi_send_statement(mission, "Contract Statement");
        return mi_update_squadron_states(mission);
    }
    dismiss_squadron(mission);
    mi_pay_total(mission.reward);
    mi_end_mission(mission, MI_SUCCESS);
}

void misp_expire_system_purge(MIT_mission& mission) {
    mi_begin_update(mission);
    append_totals(mission);
    mi_append_to_statement("\n");
    mi_add_target_lines(mission);
    dismiss_squadron(mission);
    mi_forfeit_mission(mission);
}
