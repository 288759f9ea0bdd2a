// Contracts about places: documents for a planet, and the reconnaissance of a system or a planet.
#include <bit>

#include "career/contracts/mission_local.h"
#include "galaxy/exploration.h"
#include "galaxy/star_names.h"
#include "ui/language.h"

constexpr int FIRST_CITY_BIT = 8;  // of dest_planet
static_assert(SL_MAX_BODIES < 32 && FIRST_CITY_BIT + PL_MAX_SETTLEMENTS < 32,
              "dest_planet has 31 bits for visits: widen it first");

// ---- offers

// Of the destination; whether one of the draws fits.
static bool choose_planet(MIT_mission& mission, bool (*fits)(const PLT_planet&)) {
    constexpr int TRIES = 99;
    mi_generate_destination(mission);
    for (int i = 0; i < TRIES && mi_mission_planet_count > 1; ++i) {
        mission.dest_planet = 1 + mt_draw(mi_mission_planet_count - 1);
        if (fits(mi_mission_planets[mission.dest_planet])) return true;
    }
    return false;
}

static bool is_explored(int star) {
    return gl_explore_db[gl_galaxy_db[star].hip] & 0x7fff'ffff;
}

static bool choose_dock(MIT_mission& mission) {
    const auto has_dock = [](const PLT_planet& body) {
        return body.station_type != -1 || body.city_count > 0;
    };
    return mi_choose_destination(mission) == SL_HUMAN && choose_planet(mission, has_dock);
}

// Whether he may be there already when he accepts it.
static bool leads_home(const MIT_mission& mission) {
    return mission.dest_star == mission.origin_star &&
           (mission.dest_planet == mission.origin_planet || mission.origin_planet == -1);
}

// To another planet, and from all planets of a system to another star. Whether there is one.
static bool lead_away(MIT_mission& mission) {
    constexpr int TRIES = 99;
    const MTT_random_place offers = mt_note_random();  // the others stay what they are
    bool away = false;
    for (int i = 0; i < TRIES && !away; ++i) {
        if (mission.origin_planet == -1) mission.dest_star = -1;
        away = choose_dock(mission) && !leads_home(mission);
    }
    mt_return_random(offers);
    return away;
}

bool mi_create_deliver_mission(MIT_mission& mission) {
    constexpr int DOCUMENTS = 4;  // of each employer, at the head of ln_general_texts
    if (!choose_dock(mission) || (leads_home(mission) && !lead_away(mission))) return false;
    mi_set_terms(mission, 0, 1);
    mission.reward = 1'000 + 100 * mt_draw(10);
    mission.duration = MI_HOUR * uint32_t(1 + mt_draw(2));
    mi_create_mission_summary(mission, "Deliver Documents");
    char planet[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(mission.dest_star, mi_mission_planets[mission.dest_planet], planet);
    mi_describe(mission,
                "\nDeliver %s to the Planet %s\nin the %s Star System\n\nREWARD : £%d\n\n"
                "Contract must be completed within %d hours",
                ln_general_texts[int(mission.employer) * DOCUMENTS + mt_draw(DOCUMENTS)], planet,
                mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
    return true;
}

bool mi_create_reconnoitre_system(MIT_mission& mission) {
    if (mi_choose_destination(mission) == SL_HUMAN) return false;
    if (is_explored(mission.dest_star)) return mi_create_reconnoitre_planet(mission);
    mi_generate_destination(mission);
    if (mi_mission_planet_count < 2) return false;
    mission.type = MI_RECONNOITRE_SYSTEM;
    mission.dest_planet = 0;
    mi_set_terms(mission, 1, 2);
    mission.reward = 3'000 + 100 * mi_mission_planet_count;
    mission.duration = MI_HOUR * uint32_t(1 + mt_draw(2));
    mi_create_mission_summary(mission, "Reconnoitre System");
    mi_describe(mission,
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
    mi_set_terms(mission, 1, 2);
    mission.reward = 2'000 + 200 * mt_draw(20);
    mission.duration = MI_HOUR * uint32_t(1 + mt_draw(2));
    mi_create_mission_summary(mission, "Reconnoitre Planet");
    char planet[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(mission.dest_star, mi_mission_planets[mission.dest_planet], planet);
    mi_describe(mission,
                "\nReconnoitre each of the cities on the Planet\n%s in the %s Star System\n\nREWARD : £%d\n\n"
                "Contract must be completed within %d hours",
                planet, mi_det_destination_name(mission).text, mission.reward, mi_det_hours(mission));
    return true;
}

// ---- visits

void mi_complete_deliver_mission(MIT_mission& mission, int star, int planet) {
    if (star != mission.dest_star || planet != mission.dest_planet) return;
    mi_begin_statement(mission);
    mi_state("\n\n%s", ln_text("Document delivered - Contract Complete"));
    mi_complete_mission(mission);
}

// Whether it is the first visit.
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
    if (!mark_visit(mission, planet)) return;
    char name[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(star, pl_planets[planet], name);
    mi_begin_statement(mission);
    mi_state("\n\n");
    mi_state("Planet %s reconnoitred", name);
    const int planets = pl_planet_count - 1, visited = count_visits(mission, 1, planets);  // not the sun
    if (visited == planets) return mi_complete_mission(mission);
    mi_state("\n\n");
    mi_state("%d Planets out of %d reconnoitred", visited, planets);
    mi_send_statement(mission, "Contract Statement");
}

void mi_update_reconnoitre_planet(MIT_mission& mission, int star, int planet, int city) {
    if (star != mission.dest_star || planet != (mission.dest_planet & 0xff)) return;
    const int cities = pl_planets[planet].city_count;  // towns come after them
    if (city < 0 || city >= cities || !mark_visit(mission, FIRST_CITY_BIT + city)) return;
    mi_begin_statement(mission);
    mi_state("\n\n%s", ln_text("City reconnoitred"));
    const int visited = count_visits(mission, FIRST_CITY_BIT, cities);
    if (visited == cities) return mi_complete_mission(mission);
    mi_state("\n\n");
    mi_state("%d cities out of %d reconnoitred", visited, cities);
    mi_send_statement(mission, "Contract Update");
}
