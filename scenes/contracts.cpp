#include "scenes/contracts.h"

#include <cstdio>
#include <cstring>

#include "base/clock.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission_events.h"
#include "career/contracts/mission_local.h"
#include "frame/init_game.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/messages.h"
#include "scenes/patience.h"
#include "ships/hw_ship.h"

void scene_arrive_for_offers(int star, int64_t date, bool explored) {
    main_date = date;
    in_restart_game();
    // Bit 0 says that the player has been in the system.
    for (int hip = 0; explored && hip < GL_MAX_STARS; ++hip) gl_explore_db[hip] |= 1;
    sl_jump_to_solar_system(star, SL_VISIT, main_seconds);
}

bool scene_suits_any(const MIT_mission&) {
    return true;
}

MIT_mission* scene_find_offer(uint32_t type, const Offer_test& suits) {
    for (MIT_mission& offer : mi_offers())
        if (offer.type == type && suits(offer)) return &offer;
    return nullptr;
}

MIT_mission& scene_await_offer(uint32_t type, const Offer_test& suits) {
    MIT_mission* offer;
    scene_repeat_until([&] { return (offer = scene_find_offer(type, suits)) != nullptr; },
                       [] {
                           ++main_date;
                           mi_create_system_missions();
                       },
                       1'000);
    return *offer;
}

bool scene_leads_to_station(const MIT_mission& delivery) {
    mi_generate_destination(delivery);  // writes the destination's bodies to mi_mission_planets
    return mi_mission_planets[delivery.dest_planet].station_type != -1;
}

MIT_mission* scene_start_contract(int id) {
    miwn_add_mission(id);
    MIT_mission* contract = mi_find_user_mission(id);
    if (contract) sl_jump_to_solar_system(contract->dest_star, SL_VISIT, main_seconds);
    return contract;
}

static bool report_ship_event(const MIT_mission& contract, const std::string& word, int target) {
    // The contract's ships exist only once it is activated.
    if (uint32_t(target) >= contract.target_count || !contract.activated) return false;
    HWSHT_ship& ship = hwsh_ships[contract.targets[target].ship_index];
    constexpr int PLAYER = 0, NOBODY = -1;  // slot of the ship that has towed or destroyed the target
    if (word == "tow")
        mi_ship_salvaged(ship, PLAYER);
    else
        mi_ship_destroyed(ship, word == "kill" ? PLAYER : NOBODY);
    return true;
}

bool scene_report_event(const MIT_mission& contract, const std::string& event) {
    const std::string word = event.substr(0, event.find(':'));
    int number = 0;  // of the target, body or city, or the seconds to wait
    if (sscanf(event.c_str() + word.size(), ":%d", &number) != 1) return false;
    if (word == "kill" || word == "other" || word == "tow") return report_ship_event(contract, word, number);
    if (word == "dock") {
        mi_ship_docked(number);
    } else if (word == "visit") {
        mi_planet_visited(sl_cur_star_id, number);
    } else if (word == "city") {
        const int planet = contract.dest_planet & 0xff;  // the higher bits mark the cities already visited
        mi_city_visited(sl_cur_star_id, planet, number);
    } else if (word == "wait") {
        for (int i = 0; i < number; ++i) {
            main_seconds = mi_last_second + 1;  // the game's clock moves on by a second
            mi_update_user_mission_elapsed_time();
        }
    } else {
        return false;
    }
    return true;
}

int scene_count_contract_ships(int id) {
    int count = 0;
    for (const HWSHT_ship& ship : hwsh_all_slots()) count += ship.object && ship.mission_id == id;
    return count;
}

const char* scene_det_last_subject() {
    for (int row = 0; row < mg_count; ++row) {
        const MGT_message& message = mg_messages[mg_rows[row].value];
        for (const uint32_t employer : {MI_POLICE, MI_NAVY})
            if (!strcmp(message.sender, mi_det_employer_name(employer))) return message.subject;
    }
    return "-";
}
