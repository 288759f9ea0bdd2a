// Makes the contracts that a system offers. They are chosen at random, from a seed that depends on star and
// date. One more random number in this code would change all offers after it.
#include <bitset>
#include <cstdio>

#include "base/clock.h"
#include "career/contracts/mission_local.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"

PLT_planet* mi_mission_planets;
int mi_mission_planet_count;

// Number of stars within 5, 10 and 15 parsecs of the current star. The current star itself is counted, too.
// No contract uses the number for 15 parsecs.
static int mi_near_count_5, mi_near_count_10, mi_near_count_15;

// ---- parts of an offer that several types of contract need

int mi_choose_near_star(int enough) {
    return gl_near_index[mt_random_below(mi_near_count_5 < enough ? mi_near_count_10 : mi_near_count_5)];
}

int mi_choose_destination(MIT_mission& mission) {
    if (mission.dest_star == -1) mission.dest_star = mi_choose_near_star(5);
    return sl_det_system_race(mission.dest_star);
}

void mi_generate_destination(const MIT_mission& mission) {
    constexpr uint32_t ANY_TIME = 0;  // the time only decides where the bodies stand on their orbits
    SLT_sun sun;
    int first_moon;
    const MTT_random_state offers = mt_save_random_state();  // the next call seeds the random generator
    sl_generate_solar_system(mission.dest_star, mi_mission_planets, sun, first_moon, mi_mission_planet_count,
                             ANY_TIME, SL_PREVIEW);
    mt_restore_random_state(offers);
}

void mi_set_rank_and_points(MIT_mission& mission, uint32_t required_rank, int32_t points) {
    mission.required_rank = required_rank;
    mission.points = points;
}

// Writes a registration like "LCA-106". The first letter is B, D, F and so on for the ships of contracts. All
// other ships have the letters in between, so no two ships get the same registration.
static void mi_create_registration(int id, int digit, char* text) {
    *text++ = char('B' + 2 * mt_random_below(12));
    *text++ = char('A' + id % 26);
    *text++ = char('A' + id / 26);
    *text++ = '-';
    *text++ = char('0' + mt_random_below(10));
    *text++ = char('0' + digit);
    *text++ = char('0' + mt_random_below(10));
    *text = 0;
}

MIT_mission_target& mi_add_target(MIT_mission& mission) {
    MIT_mission_target& target = mission.targets[mission.target_count];
    mi_create_registration(mission.id, int(mission.target_count++), target.registration);
    target.design = target.skin = -1;
    return target;
}

// ---- offers

static int mi_det_mission_id() {
    std::bitset<MI_MAX_OFFERS + MI_MAX_ACCEPTED + 1> taken;
    for (const std::span<MIT_mission> pool : {mi_offers(), mi_accepted()})
        for (const MIT_mission& mission : pool)
            if (size_t(mission.id) < taken.size()) taken[size_t(mission.id)] = true;
    int id = 0;
    while (taken[size_t(id)]) ++id;
    return id;
}

// The record counts as used only when fill_offer has completed the offer. `planet` is the planet that makes
// the offer, or -1 for the whole system. `dest_star` is -1 if the type of contract may choose the
// destination.
static MIT_mission* begin_offer(int planet, int dest_star) {
    if (mi_system_mission_count == MI_MAX_OFFERS) return nullptr;
    MIT_mission& offer = mi_system_missions[mi_system_mission_count] = {};
    offer.id = mi_det_mission_id();
    offer.origin_star = sl_cur_star_id;
    offer.origin_planet = planet;
    offer.dest_star = dest_star;
    offer.dest_planet = -1;
    offer.type = uint32_t(mt_random_below(MI_TYPES));
    return &offer;
}

static void fill_offer(MIT_mission& offer, uint32_t employer) {
    // From MI_RECONNOITRE_SYSTEM on, the types are for the Navy only.
    offer.employer = offer.type >= MI_RECONNOITRE_SYSTEM ? MI_NAVY : employer;
    if (mi_types[offer.type].fill(offer)) ++mi_system_mission_count;
}

static void mi_create_planet_mission(int planet) {
    if (MIT_mission* offer = begin_offer(planet, -1))
        fill_offer(*offer, uint32_t(mt_random_below(MI_EMPLOYERS)));
}

static void mi_create_planet_missions(int planet) {
    const PLT_planet& body = pl_planets[planet];
    if (body.station_type == -1 || body.city_count < 1) return;
    const int for_each_city = 1 + mt_random_below(4);
    for (int left = for_each_city * body.city_count + mt_random_below(6); left > 0; --left)
        mi_create_planet_mission(planet);
}

static void mi_create_navy_mission(int star) {
    if (MIT_mission* offer = begin_offer(-1, star)) fill_offer(*offer, MI_NAVY);
}

// The player can accept these offers at every planet of the system. They lead to stars near the border of
// human space.
static void mi_create_navy_missions() {
    if (gl_border_count == 0) return;
    for (int left = 20 + mt_random_below(50); left > 0; --left)
        mi_create_navy_mission(gl_border_index[mt_random_below(gl_border_count)]);
}

// In spite of its name, `parallax` is the distance from the current star in parsecs.
static int count_stars_within(float parsecs, int most) {
    int count = 0;
    while (count < most && gl_galaxy_db[gl_near_index[count]].parallax <= parsecs) ++count;
    return count;
}

void mi_create_system_missions() {
    if (sl_system_race != SL_HUMAN) return;
    mt_seed_random(int32_t(sl_cur_hip_id + main_date));
    mi_system_mission_count = 0;
    mi_near_count_15 = count_stars_within(15, gl_star_count);
    mi_near_count_10 = count_stars_within(10, mi_near_count_15);
    mi_near_count_5 = count_stars_within(5, mi_near_count_10);
    for (int planet = 0; planet < pl_planet_count; ++planet) mi_create_planet_missions(planet);
    mi_create_navy_missions();
}
