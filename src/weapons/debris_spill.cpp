// debris_spill.cpp: creates the containers that a destroyed ship leaves behind, and the rocks that a shot
// knocks out of an asteroid.
#include <algorithm>
#include <iterator>

#include "galaxy/star_system.h"
#include "player/screen_mode.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_wreckage.h"
#include "surface/fractal.h"
#include "weapons/debris.h"

// Turns `direction` at random by up to 30 degrees about each axis. If `direction` is null, returns any
// direction.
static MTT_vector scatter(const MTT_vector* direction) {
    int32_t angles[3];
    for (int32_t& angle : angles)
        angle = direction ? mt_wrap_angle(mt_random() % 60'000 - 30'000) : mt_random() % MT_TURN;
    MTT_vector turned = direction ? *direction : MTT_vector{1, 0, 0};
    mt_rotate_point(turned, angles[0], angles[1], angles[2]);
    return turned;
}

// ---- cargo

namespace {
struct Spill {                             // how the cargo leaves a destroyed ship
    MTT_vector direction;                  // the pieces are thrown roughly in this direction
    float speed;                           // units a tick
    HWEXT_motion fall = {{}, 0, 0, 0.5f};  // near a planet the pieces also fall, faster by 0.5 in each tick
    float slowing = 1;                     // how quickly the thrown pieces slow down; 1: as in space
    int32_t planet = -1;                   // body to which the pieces fall, -1 none
    float altitude = 0;
};

// How the cargo of a destroyed ship is divided into containers. The more cargo the ship has, the larger the
// containers may be, so that there aren't too many of them.
static constexpr struct Load {
    int32_t tons;             // this row is for ships with at most this much cargo
    int32_t units_per_piece;  // 5: at most one container for each 5 units of an item
    int32_t size_classes;     // how many of the four sizes of containers are used, from the smallest
} LOADS[] = {{100, 1, 1},    {500, 2, 2},     {1'000, 5, 2},   {2'000, 10, 3},
             {5'000, 20, 3}, {10'000, 30, 4}, {20'000, 50, 4}, {INT32_MAX, 100, 4}};
}  // namespace

// Large freighters belong to both races, so there the star system decides.
static bool has_alien_containers(const HWSHT_ship& ship) {
    return ship.format == HWSH_LARGE_FREIGHTER ? sl_system_race != SL_HUMAN
                                               : ship.format >= HWSH_ALIEN_FREIGHTER;
}

static bool is_docking_or_landing(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_DOCKING, HWSH_DOCK_ASKING) ||
           hwsh_mode_within(mode, HWSH_LANDING, HWSH_CITY_WAITING) ||
           hwsh_mode_within(mode, HWSH_CITY_FLYING_TO, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_CLIMBING);
}

static void add_container(const HWSHT_ship& ship, const Spill& spill, const MTT_vector& direction,
                          float speed, uint32_t type, const HWEXT_cargo& cargo) {
    // The container slows down, and rests after 2,000 to 3,000 ticks, or sooner in an atmosphere
    // (spill.slowing).
    const float acceleration = float(-(double(speed) / (2'000 + mt_random() % 1'000)) * spill.slowing);
    const int slot =
        hwex_create_debris(type, ship.object->position, {direction, speed, speed, acceleration}, spill.fall);
    if (slot < 0) return;
    HWEXT_debris& debris = hwex_debris[slot];
    debris.planet = spill.planet;
    debris.altitude = spill.altitude;
    debris.cargo = cargo;
}

// Chooses at random among the smallest containers, of which there are `size_classes` types. If a single unit
// of the goods, which weighs `tons`, doesn't fit, returns the largest type.
static uint32_t choose_container(bool alien, int32_t size_classes, uint32_t tons) {
    constexpr uint32_t LARGEST_CLASS = 3;
    const uint32_t smallest = alien ? HWEX_ALIEN_CONTAINER : HWEX_HUMAN_CONTAINER;
    const uint32_t type = smallest + uint32_t(mt_random() % size_classes);
    return tons > hwex_det_capacity(type) ? smallest + LARGEST_CLASS : type;
}

// The number of containers is limited, so some of the goods may be lost. `group` is a group of the markets
// (EC_COMMODITIES and so on).
static void hwex_spill_cargo_item(HWSHT_ship& ship, int group, int item, const Spill& spill) {
    int32_t& quantity = hwsh_find_goods(ship, group)[item];
    const Load& load = *std::find_if(std::begin(LOADS), std::end(LOADS),
                                     [&](const Load& l) { return ship.cargo_mass <= l.tons; });
    // The containers of a slow ship fly off in all directions, those of a fast ship mostly ahead. Their speed
    // is higher if the ship was large and fast.
    const bool slow = spill.speed <= 2 || is_docking_or_landing(ship.mode);
    const float speed = std::clamp(float(ship.radius / 15.0 + (slow ? 0 : spill.speed)), 10.0f, 18.0f);
    const uint32_t tons = uint32_t(hwsh_det_unit_mass(group, item));

    const bool alien = has_alien_containers(ship);
    const int32_t most_containers = quantity / load.units_per_piece;
    for (int32_t left = most_containers; left > 0 && quantity > 0; --left) {
        const MTT_vector direction = scatter(slow ? nullptr : &spill.direction);
        const uint32_t type = choose_container(alien, load.size_classes, tons);
        const uint32_t capacity = hwex_det_capacity(type),
                       units = std::max(capacity / std::max(tons, 1u), 1u);
        add_container(ship, spill, direction, speed, type,
                      {uint8_t(HWEX_COMMODITY + group), uint8_t(item), tons, units, capacity});
        // Each container was filled completely, also the last one. So `units` may be more than what was left
        // in the ship.
        quantity = std::max(quantity - int32_t(units), 0);
    }
}

static bool is_wreck(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_TUMBLING_PITCH, HWSH_TOWED) || mode == HWSH_SPARE_WRECK_MODE;
}

static void aim_at_ground(Spill& spill, const HWSHT_ship& ship, const PLT_planet& planet) {
    constexpr float LOW = 450;
    const MTT_vector down = mt_unit_vector(planet.object->position - ship.object->position);
    spill.fall.direction = down;
    spill.fall.speed = 0.1f;  // not 0, because a motion without speed never begins to accelerate
    spill.fall.top_speed = 20;
    spill.slowing = 5;  // in the air, thrown containers slow down 5 times as quickly as in space
    spill.planet = planet.body_id;
    spill.altitude = ship.altitude;
    // Low ships and wrecks throw their containers up first, away from the ground.
    if (ship.altitude < LOW || is_wreck(ship.mode)) {
        spill.direction = mt_scale_vector(down, -1);
        spill.speed = 20;
    }
}

void hwex_create_cargo_debris(HWSHT_ship& ship) {
    if (sc_screen_mode == SC_TITLE) return;  // the title screen shows no debris
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    if (ship.cargo_mass <= 0) return;
    Spill spill = {.direction = ship.object->heading, .speed = ship.speed};
    if (hwshmv_is_over_ground(ship)) aim_at_ground(spill, ship, *fr_planet);

    // The tables of weapons begin with a few rows that nobody can buy, so start from first_sold.
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int item = EC_GROUP[group].first_sold; item < EC_GROUP[group].used; ++item)
            hwex_spill_cargo_item(ship, group, item, spill);
}

// ---- rocks

// Chooses one of the commodities 1 to 4 at random. composition[1], [2] and [3] say how likely the first three
// are, in per cent.
static uint8_t choose_commodity(const uint8_t composition[4]) {
    int32_t percent = mt_random() % 100;
    uint8_t commodity = 1;
    while (commodity < 4 && percent >= composition[commodity]) percent -= composition[commodity++];
    return commodity;
}

static void fill_with_ore(HWEXT_debris& rock, uint32_t type, const uint8_t composition[4]) {
    const uint32_t capacity = hwex_det_capacity(type);
    rock.cargo = {.group = HWEX_COMMODITY,
                  .item = choose_commodity(composition),
                  .tons_per_unit = 1,
                  .units = capacity,
                  .capacity = capacity};
}

static constexpr float SLOWING = -0.0007f;  // acceleration of rocks

static HWEXT_motion det_drift(const MTT_vector* direction, float speed) {
    if (!direction) return {.direction = {}, .speed = 0, .top_speed = 0, .acceleration = SLOWING};
    return {.direction = *direction, .speed = speed, .top_speed = speed, .acceleration = SLOWING};
}

void hwex_create_hit_debris(const MTT_vector& centre, const uint8_t composition[4],
                            const MTT_vector* hit_point, const MTT_vector* drift_direction, float drift_speed,
                            int32_t damage) {
    if (sc_screen_mode == SC_TITLE) return;
    const MTT_vector outwards = hit_point ? mt_unit_vector(*hit_point - centre) : MTT_vector{};
    const HWEXT_motion drift = det_drift(drift_direction, drift_speed);

    const bool wrecked = damage == HWEX_WRECKED;
    // Number of types to choose from, beginning with the smallest rocks.
    const int32_t types = wrecked || damage >= 20 ? 8 : damage >= 10 ? 4 : 2;
    for (int32_t pieces = wrecked ? 50 : std::clamp(damage / 20, 1, 3); pieces > 0; --pieces) {
        const uint32_t type = HWEX_ROCK + uint32_t(mt_random() % types);
        const MTT_vector direction = scatter(hit_point ? &outwards : nullptr);
        const float speed = float(9 + mt_random() % 100 / 100.0 * 6);
        const int slot = hwex_create_debris(
            type, hit_point ? *hit_point : centre,
            {.direction = direction, .speed = speed, .top_speed = speed, .acceleration = SLOWING}, drift);
        if (slot >= 0) fill_with_ore(hwex_debris[slot], type, composition);
    }
}
