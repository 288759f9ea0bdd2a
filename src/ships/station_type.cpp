#include "ships/station_type.h"

#include "galaxy/star_system.h"

namespace {
struct Kinds {  // station types of one people
    int first, count;
    int bare_giant;  // for a ringed giant without moons
};
}  // namespace
constexpr Kinds HUMAN_KINDS = {0, 10, 3}, ALIEN_KINDS = {10, 2, 10};

static int choose_type(const PLT_planet& body, const Kinds& kinds) {
    constexpr float LEAST_ROCK = 36'000;
    const auto any_kind = [&kinds] { return kinds.first + mt_random() % kinds.count; };
    mt_seed_random(body.hip_id + (body.body_id + 20) * SL_BODY_SEED_STEP);
    if (body.space_station == 1) return any_kind();
    if (pl_is_sun(body.type)) return -1;
    if (pl_is_gas_giant(body.type)) return !body.ring ? -1 : body.moon_count ? any_kind() : kinds.bare_giant;
    if (pl_is_rock(body.type) && (body.radius < LEAST_ROCK || mt_random() % 5 >= 3)) return -1;
    return any_kind();
}

void hwst_det_planet_station(PLT_planet& body) {
    body.station_type = body.station_slot = -1;
    if (body.space_station == 0) return;
    if (body.system_race == SL_HUMAN) body.station_type = choose_type(body, HUMAN_KINDS);
    if (body.system_race == SL_ALIEN) body.station_type = choose_type(body, ALIEN_KINDS);

    // The angle is drawn whether there is a station or not: what is drawn next depends on it.
    const float distance = body.ring ? float(body.ring_outer * 1.2) : body.radius * 2;
    MTT_vector& point = body.station_position;
    point = {0, 0, distance};
    mt_rotate_point(point, 0, mt_random() % MT_TURN, 0);
    point = point + body.position;
}
