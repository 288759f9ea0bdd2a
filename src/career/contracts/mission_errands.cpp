// Contracts to go somewhere: to deliver documents to a planet, or to reconnoitre a system or a planet.
#include <bit>

#include "career/contracts/mission_local.h"
#include "galaxy/exploration.h"
#include "galaxy/star_names.h"
#include "ui/language.h"

// The first bit of dest_planet that stands for a city. The bits below hold the planet.
constexpr int FIRST_CITY_BIT = 8;
static_assert(SL_MAX_BODIES < 32 && FIRST_CITY_BIT + PL_MAX_SETTLEMENTS < 32,
              "dest_planet has 31 bits for visits: widen it first");

// ---- offers

static bool choose_planet(MIT_mission& mission, bool (*fits)(const PLT_planet&)) {
    constexpr int TRIES = 99;
    mi_generate_destination(mission);
    for (int i = 0; i < TRIES && mi_mission_planet_count > 1; ++i) {
        mission.dest_planet = 1 + mt_random_below(mi_mission_planet_count - 1);
        if (fits(mi_mission_planets[mission.dest_planet])) return true;
    }
    return false;
}

static bool is_explored(int star) {
    constexpr uint32_t VISITS = 0x7fff'ffff;  // one bit for the system and one for each body
    return gl_explore_db[gl_galaxy_db[star].hip] & VISITS;
}

static bool choose_dock(MIT_mission& mission) {
    const auto has_dock = [](const PLT_planet& body) {
        return body.station_type != -1 || body.city_count > 0;
    };
    return mi_choose_destination(mission) == SL_HUMAN && choose_planet(mission, has_dock);
}

// If the whole system offers the contract, all its planets count.
static bool ends_where_it_begins(const MIT_mission& mission) {
    return mission.dest_star == mission.origin_star &&
           (mission.dest_planet == mission.origin_planet || mission.origin_planet == -1);
}

static bool move_destination(MIT_mission& mission) {
    constexpr int TRIES = 99;
    // The state of the random generator is restored below: the offers made after this one must not depend on
    // how many tries the loop needs.
    const MTT_random_state offers = mt_save_random_state();
    bool away = false;
    for (int i = 0; i < TRIES && !away; ++i) {
        if (mission.origin_planet == -1) mission.dest_star = -1;  // lets choose_dock choose another star
        away = choose_dock(mission) && !ends_where_it_begins(mission);
    }
    mt_restore_random_state(offers);
    return away;
}

bool mi_create_deliver_mission(MIT_mission& mission) {
    // ln_general_texts begins with the names of documents: four for each employer.
    constexpr int DOCUMENTS = 4;
    if (!choose_dock(mission)) return false;
    if (ends_where_it_begins(mission) && !move_destination(mission)) return false;
    mi_set_rank_and_points(mission, 0, 1);
    mission.reward = 1'000 + 100 * mt_random_below(10);
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(2));
    mi_create_mission_summary(mission, "Deliver Documents");
    char planet[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(mission.dest_star, mi_mission_planets[mission.dest_planet], planet);
    mi_append_terms(mission,
                    "\nDeliver %s to the Planet %s\nin the %s Star System\n\nREWARD : £%d\n\n"
                    "Contract must be completed within %d hours",
                    ln_general_texts[int(mission.employer) * DOCUMENTS + mt_random_below(DOCUMENTS)], planet,
                    mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
    return true;
}

bool mi_create_reconnoitre_system(MIT_mission& mission) {
    if (mi_choose_destination(mission) == SL_HUMAN) return false;
    if (is_explored(mission.dest_star)) return mi_create_reconnoitre_planet(mission);
    mi_generate_destination(mission);
    if (mi_mission_planet_count < 2) return false;  // the system consists of its sun only
    mission.type = MI_RECONNOITRE_SYSTEM;
    mission.dest_planet = 0;
    mi_set_rank_and_points(mission, 1, 2);
    mission.reward = 3'000 + 100 * mi_mission_planet_count;
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(2));
    mi_create_mission_summary(mission, "Reconnoitre System");
    mi_append_terms(mission,
                    "\nReconnoitre each of the planets in the %s\nStar System\n\nREWARD : £%d\n\n"
                    "Contract must be completed within %d hours",
                    mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
    return true;
}

bool mi_create_reconnoitre_planet(MIT_mission& mission) {
    if (mi_choose_destination(mission) != SL_ALIEN) return false;
    if (!is_explored(mission.dest_star)) return mi_create_reconnoitre_system(mission);
    if (!choose_planet(mission, [](const PLT_planet& body) { return body.city_count >= 2; })) return false;
    mission.type = MI_RECONNOITRE_PLANET;
    mi_set_rank_and_points(mission, 1, 2);
    mission.reward = 2'000 + 200 * mt_random_below(20);
    mission.duration = MI_HOUR * uint32_t(1 + mt_random_below(2));
    mi_create_mission_summary(mission, "Reconnoitre Planet");
    char planet[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(mission.dest_star, mi_mission_planets[mission.dest_planet], planet);
    mi_append_terms(
        mission,
        "\nReconnoitre each of the cities on the Planet\n%s in the %s Star System\n\nREWARD : £%d\n\n"
        "Contract must be completed within %d hours",
        planet, mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
    return true;
}

// ---- the player arrives somewhere

void mi_complete_deliver_mission(MIT_mission& mission, int star, int planet) {
    if (star != mission.dest_star || planet != mission.dest_planet) return;
    mi_begin_statement(mission);
    mi_append_to_statement("\n\n%s", ln_text("Document delivered - Contract Complete"));
    mi_complete_mission(mission);
}

static bool mark_visit(MIT_mission& mission, int bit) {
    const bool first = !(mission.dest_planet >> bit & 1);
    mission.dest_planet |= 1 << bit;
    return first;
}

static int count_visits(const MIT_mission& mission, int first_bit, int bits) {
    return std::popcount(uint32_t(mission.dest_planet) >> first_bit & ((1u << bits) - 1));
}

void mi_update_reconnoitre_system(MIT_mission& mission, int star, int planet) {
    if (star != mission.dest_star || planet < 0 || planet >= pl_planet_count) return;
    if (!mark_visit(mission, planet)) return;  // the planet had been visited before
    char name[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(star, pl_planets[planet], name);
    mi_begin_statement(mission);
    mi_append_to_statement("\n\n");
    mi_append_to_statement("Planet %s reconnoitred", name);
    constexpr int FIRST_PLANET_BIT = 1;  // bit 0 belongs to the sun
    const int planets = pl_planet_count - 1;
    const int visited = count_visits(mission, FIRST_PLANET_BIT, planets);
    if (visited == planets) return mi_complete_mission(mission);
    mi_append_to_statement("\n\n");
    mi_append_to_statement("%d Planets out of %d reconnoitred", visited, planets);
    mi_send_statement(mission, "Contract Statement");
}

void mi_update_reconnoitre_planet(MIT_mission& mission, int star, int planet, int city) {
    if (star != mission.dest_star || planet != (mission.dest_planet & 0xff)) return;
    const int cities = pl_planets[planet].city_count;  // the settlements after the cities are towns
    if (city < 0 || city >= cities || !mark_visit(mission, FIRST_CITY_BIT + city)) return;
    mi_begin_statement(mission);
    mi_append_to_statement("\n\n%s", ln_text("City reconnoitred"));
    const int visited = count_visits(mission, FIRST_CITY_BIT, cities);
    if (visited == cities) return mi_complete_mission(mission);
    mi_append_to_statement("\n\n");
    mi_append_to_statement("%d cities out of %d reconnoitred", visited, cities);
    mi_send_statement(mission, "Contract Update");
}
