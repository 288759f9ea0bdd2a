// The contracts that a star offers on a date, and what events make of one.
#include <cstdio>
#include <cstdlib>

#include "career/contracts/employment.h"
#include "frame/init_options.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "inspect.h"
#include "scenes/contracts.h"
#include "scenes/game.h"
#include "ships/hw_ship.h"

static void arrive(const Words& arguments, bool explored) {
    d3d_no_window = in_default_settings = true;
    scene_start_game();
    scene_arrive_for_offers(find_star(arguments[0]), atoll(arguments[1].c_str()), explored);
}

int inspect_offers(const Words& arguments) {
    if (arguments.size() > 2 && arguments[2] != "explored") {
        fprintf(stderr, "inspect: only \"explored\" may follow the date\n");
        return 2;
    }
    arrive(arguments, arguments.size() > 2);
    for (const MIT_mission& m : mi_offers()) {
        if (m.origin_star != sl_cur_star_id) continue;
        printf("%d\t%u\t%u\t%u\t%d\t%d\t%d\t%d\t%d\t%u\t%s\t", m.id, m.type, m.employer, m.required_rank,
               m.points, m.origin_planet, gl_galaxy_db[m.dest_star].hip, m.dest_planet, m.reward, m.duration,
               m.title);
        for (uint32_t i = 0; i < m.target_count; ++i) printf(i ? " %s" : "%s", m.targets[i].registration);
        printf("\n");
    }
    return 0;
}

static void print_standing(int id) {
    HWSHT_ship& player = hwsh_player();
    printf("%d\t%d\t%d\t%d\t%d\t%s\n", player.cash, mi_find_employment(player, MI_POLICE)[MI_POINTS],
           mi_find_employment(player, MI_NAVY)[MI_POINTS], miwn_user_mission_count,
           scene_count_contract_ships(id), scene_det_last_subject());
}

int inspect_contract(const Words& arguments) {
    const bool explored = arguments.size() > 3 && arguments[3] == "explored";
    arrive(arguments, explored);
    const MIT_mission* started = scene_start_contract(atoi(arguments[2].c_str()));
    if (!started) {
        fprintf(stderr, "inspect: no offer %s\n", arguments[2].c_str());
        return 1;
    }
    const MIT_mission contract = *started;
    print_standing(contract.id);
    for (size_t i = explored ? 4 : 3; i < arguments.size(); ++i) {
        if (!scene_report_event(contract, arguments[i])) {
            fprintf(stderr, "inspect: %s is no event of that contract\n", arguments[i].c_str());
            return 2;
        }
        print_standing(contract.id);
    }
    return 0;
}
