#include "ships/station_type.h"

#include "galaxy/star_system.h"
#include "structures/station/station_design.h"

namespace {
struct Kinds {  // the station types of one race
    int first, count;
    int bare_giant;  // type for a gas giant that has a ring but no moons
};
}  // namespace
// Don't change the number of types (`count`): a body's random number is divided by it to choose the type of
// its station, so the stations in worlds that players know would change.
constexpr Kinds HUMAN_KINDS = {SDST_THREE_RINGS, 10, SDST_BIOSPHERE},
                ALIEN_KINDS = {SDST_CROWN, 2, SDST_CROWN};

static int choose_type(const PLT_planet& body, const Kinds& kinds) {
    constexpr float LEAST_ROCK = 36'000;  // rock planets with a smaller radius have no station
    const auto any_kind = [&kinds] { return kinds.first + mt_random() % kinds.count; };
    // A body always gets the same station. The 20 only makes this seed differ from the body's other seeds.
    mt_seed_random(body.hip_id + (body.body_id + 20) * SL_BODY_SEED_STEP);
    if (body.space_station == 1) return any_kind();  // the system's file asks for a station
    if (pl_is_sun(body.type)) return -1;
    if (pl_is_gas_giant(body.type)) return !body.ring ? -1 : body.moon_count ? any_kind() : kinds.bare_giant;
    if (pl_is_rock(body.type) && (body.radius < LEAST_ROCK || mt_random() % 5 >= 3)) return -1;
    return any_kind();
}

void hwst_det_planet_station(PLT_planet& body) {
    body.station_type = body.station_slot = -1;
    if (body.space_station == 0) return;  // the system's file says that this body has no station
    if (body.system_race == SL_HUMAN) body.station_type = choose_type(body, HUMAN_KINDS);
    if (body.system_race == SL_ALIEN) body.station_type = choose_type(body, ALIEN_KINDS);

    // Draws a random position even if choose_type has decided against a station: otherwise all random numbers
    // that follow would be different.
    const float distance = body.ring ? float(body.ring_outer * 1.2) : body.radius * 2;
    MTT_vector& point = body.station_position;
    point = {0, 0, distance};
    mt_rotate_point(point, 0, mt_random() % MT_TURN, 0);
    point = point + body.position;
}
