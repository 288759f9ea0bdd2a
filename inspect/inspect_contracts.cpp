// inspect_contracts.cpp: commands that list the contracts which a star offers, and try out what events do to
// a contract.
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

// The first two arguments are HIP and DATE. With `explored`, every system counts as visited, which makes more
// offers possible.
static void arrive(const Arguments& arguments, bool explored) {
    d3d_no_window = in_default_settings = true;
    scene_start_game();
    scene_arrive_for_offers(find_star(arguments[0]), atoll(arguments[1].c_str()), explored);
}

// offers HIP DATE [explored]: prints a line for each contract that is offered near the star on this date: id,
// type, employer, required rank, points, planet of origin, Hipparcos number of the destination, planet there,
// reward, seconds allowed, title, and the registrations of the target ships.
int inspect_offers(const Arguments& arguments) {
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

// Prints the player's cash, points with police and navy, and number of accepted contracts. Then prints how
// many ships of the contract `id` are in the system, and the subject of the last message from police or navy.
static void print_standing(int id) {
    HWSHT_ship& player = hwsh_player();
    printf("%d\t%d\t%d\t%d\t%d\t%s\n", player.cash, mi_find_employment(player, MI_POLICE)[MI_POINTS],
           mi_find_employment(player, MI_NAVY)[MI_POINTS], miwn_user_mission_count,
           scene_count_contract_ships(id), scene_det_last_subject());
}

// contract HIP DATE ID [explored] EVENT...: accepts the contract ID that the star offers on this date. Then
// reports events to the contract, one after the other, as if they had happened: for example, "kill:0" says
// that the player has destroyed the first target (scenes/contracts.h lists all events). Prints the player's
// state at the start and after each event.
int inspect_contract(const Arguments& arguments) {
    const bool explored = arguments.size() > 3 && arguments[3] == "explored";
    arrive(arguments, explored);
    const MIT_mission* started = scene_start_contract(atoi(arguments[2].c_str()));
    if (!started) {
        fprintf(stderr, "inspect: no offer %s\n", arguments[2].c_str());
        return 1;
    }
    const MIT_mission contract = *started;  // a copy, because an event can delete the contract itself
    print_standing(contract.id);
    const size_t first_event = explored ? 4 : 3;
    for (size_t i = first_event; i < arguments.size(); ++i) {
        if (!scene_report_event(contract, arguments[i])) {
            fprintf(stderr, "inspect: %s is no event of that contract\n", arguments[i].c_str());
            return 2;
        }
        print_standing(contract.id);
    }
    return 0;
}
