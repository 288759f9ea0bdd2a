#include "scenes/roles.h"

#include "device/picture/bmp_list.h"
#include "scenes/stage.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_incident.h"
#include "ships/roles/hw_ship_squadron.h"

HWSHT_ship* scene_add_role(const std::string& design, int32_t purpose, const MTT_vector& position) {
    constexpr int WEAPON_GRADE = 3;
    HWSHT_ship* ship = scene_add_ship(design, WEAPON_GRADE, position);
    if (!ship) return nullptr;
    hwshin_set_armed_purpose(*ship, purpose);
    if (hwsh_is_pirate(purpose)) hwshcr_init_crime_record(*ship);
    if (hwsh_is_fighting(purpose)) ship->mode = HWSH_PATROLLING;
    return ship;
}

void scene_disable_ship(HWSHT_ship& ship) {
    hwshdm_destroy_components_of_type(ship, SDSH_COCKPIT);
    hwshdm_process_damage(ship, nullptr);
}

void scene_enlist(const HWSHT_ship& ship) {
    HWSHSQLT_squadron_ship& member = hwshsql_squadron_ships[hwshsql_squadron_count++];
    member = {};  // this entry may still hold the data of an earlier ship
    member.ship_index = int32_t(ship.index);
    member.status = HWSHSQL_SERVING;
    member.saved_purpose = ship.purpose;
}

void scene_lend_squadron(int count, int32_t purpose) {
    const HWSHT_ship& player = hwsh_player();
    constexpr int SPACING = 10;  // puts the ships about 350 world units away from the player's
    for (int place = 0; place < count; ++place) {
        HWSHT_ship* ship = scene_add_role("Merlin", purpose, player.object->position);
        if (!ship) return;
        ship->ship.skin = purpose == HWSH_POLICE_SQUADRON ? BM_POLICE_SKIN_SLOT : BM_NAVY_SKIN_SLOT;
        ship->leader = 0;  // the player's ship
        hwshin_place_in_formation(player, *ship, place, SPACING);
        hwshsql_order_form_up(*ship);
        scene_enlist(*ship);
    }
}
