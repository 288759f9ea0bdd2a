// Creates the ships of a contract when the player is in the system to which the contract leads. The ships
// look the same on every visit.
#include "base/utility.h"
#include "career/contracts/mission_local.h"
#include "device/picture/bmp_list.h"
#include "ships/hw_ship_incident.h"

// The ship is already here if the player has towed it through a jump.
static int find_ship(const MIT_mission& mission, int target) {
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& ship = hwsh_ships[i];
        if (ship.object && ship.mission_id == mission.id && ship.mission_target == target) return i;
    }
    return -1;
}

// All members of a clan get the skin of the clan's first ship.
static void store_appearance(MIT_mission& mission, MIT_mission_target& target) {
    HWSHT_ship& ship = hwsh_ships[target.ship_index];
    const int32_t skin = (mission.type == MI_DESTROY_CLAN ? mission.targets[0] : target).skin;
    if (skin != -1) ship.ship.skin = skin;
    target.skin = ship.ship.skin;
    target.design = int32_t(ship.design);
}

static bool create_target(const MIT_mission& mission, int number, MIT_mission_target& target,
                          const MTT_vector* reference, MIT_set_up set_up) {
    constexpr uint8_t WEAPON_GRADE = 3;  // of 5
    const MTT_vector place = hwshin_det_spawn_position(reference);
    // The new ship attacks the player, unless set_up changes that.
    target.ship_index =
        hwsh_generate_ship(&place, target.format, target.design, WEAPON_GRADE, &hwsh_player());
    if (target.ship_index == -1) return false;
    HWSHT_ship& ship = hwsh_ships[target.ship_index];
    ut_copy_text(ship.registration, sizeof ship.registration, target.registration);
    ship.mission_id = mission.id;
    ship.mission_target = number;
    set_up(mission, ship);
    return true;
}

bool mi_build_ships(MIT_mission& mission, const MTT_vector* reference, MIT_set_up set_up) {
    MIT_mission_target* built[MI_MAX_TARGETS];
    size_t count = 0;
    for (int i = 0; i < int(mission.target_count); ++i) {
        MIT_mission_target& target = mission.targets[i];
        target.ship_index = target.state == MI_ACTIVE ? find_ship(mission, i) : -1;
        if (target.state != MI_ACTIVE || target.ship_index != -1)
            continue;  // the ship is lost, or already here
        if (!create_target(mission, i, target, reference, set_up)) {
            // The game tries again later. Only contracts with several ships log the failure.
            if (mission.target_count > 1) UT_ERROR("Failed to activate mission ( no ships %d)", i);
            for (MIT_mission_target* t : std::span(built, count)) hw_delete_ship(hwsh_ships[t->ship_index]);
            return false;
        }
        built[count++] = &target;
    }
    for (MIT_mission_target* target : std::span(built, count)) store_appearance(mission, *target);
    mission.activated = 1;
    return true;
}

int32_t mi_det_employer_skin(uint32_t employer) {
    return employer == MI_POLICE ? BM_POLICE_SKIN_SLOT : BM_NAVY_SKIN_SLOT;
}

void mi_release_mission_ships(int id) {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.mission_id == id) ship.mission_id = -1;
}
