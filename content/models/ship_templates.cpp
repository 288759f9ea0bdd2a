// The templates of all ships in the galaxy. The game's own ship generator designs each of them from a seed;
// these seeds were chosen because their ships look good.
#include <algorithm>

#include "base/utility.h"
#include "content.h"
#include "frame/init_designs.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_part_design.h"
#include "ships/hw_ship_comps.h"
#include "weapons/sys_weapon_design.h"

namespace {

struct Design {
    const char* name;
    int type;   // row of sdshwn_ship_types: the kind of hull
    int style;  // 0 human, 1 and 2 alien
    int seed;
    float top_speed, acceleration, deceleration;  // in world units and ticks
    int turn_rate;                                // thousandths of a degree a tick
};

// A star system uses up to five designs of each format, such as human fighters or alien freighters.
// clang-format off
const Design DESIGNS[] = {
    // large freighters
    {"Aurochs",    2, 0, 11,  5.0f, 0.3f, 0.3f, 1'000},
    {"Mammoth",    7, 0,  7,  4.5f, 0.3f, 0.3f,   900},
    {"Ghorun",    30, 1, 13,  5.5f, 0.3f, 0.3f, 1'100},
    {"Umbrath",   31, 1, 19,  5.0f, 0.3f, 0.3f, 1'000},
    // freighters that land on planets
    {"Heron",      3, 0, 10,  8.5f, 0.5f, 0.5f, 2'100},
    {"Pelican",   11, 0, 15,  8.0f, 0.6f, 0.5f, 2'000},
    {"Stork",     25, 0, 19,  8.0f, 0.5f, 0.5f, 2'000},
    {"Crane",     32, 0, 20,  7.5f, 0.5f, 0.5f, 2'300},
    {"Amaru",      5, 1,  8,  8.0f, 0.5f, 0.5f, 2'000},
    {"Olkhet",    26, 1,  7,  7.5f, 0.5f, 0.5f, 1'800},
    {"Sethra",    36, 1, 11,  8.5f, 0.5f, 0.5f, 2'200},
    {"Dzarn",     40, 1, 60,  8.5f, 0.6f, 0.5f, 2'000},
    // fighters
    {"Swift",      0, 0, 13, 11.0f, 0.7f, 0.7f, 2'800},
    {"Tern",       8, 0, 26, 10.0f, 0.6f, 0.6f, 2'500},  // the player's first ship
    {"Shrike",    10, 0,  8, 10.5f, 0.6f, 0.6f, 2'500},
    {"Merlin",    14, 0, 15, 10.5f, 0.7f, 0.6f, 2'600},
    {"Dragonfly", 19, 0, 10,  9.5f, 0.7f, 0.7f, 3'000},
    {"Ixil",      16, 1,  7, 10.5f, 0.7f, 0.6f, 2'400},
    {"Ouma",      21, 1,  5, 10.0f, 0.6f, 0.6f, 2'700},
    {"Ketra",     23, 2, 13, 10.5f, 0.6f, 0.6f, 2'800},
    {"Zhanu",     28, 2, 15, 11.0f, 0.7f, 0.7f, 2'600},
    {"Vorr",      18, 1, 14,  9.5f, 0.6f, 0.6f, 2'900},
    // warships
    {"Bastion",   42, 0,  5,  6.0f, 0.4f, 0.4f, 1'000},
    {"Ankhara",   44, 1, 15,  6.0f, 0.4f, 0.4f, 1'000},
    // the train that runs through cities
    {"train1",     6, 0, 35,     0,    0,    0,     0},
};
// clang-format on

// Starts those parts of the game that the ship generator needs, without a window.
void start_ship_generator() {
    static bool started;
    if (started) return;
    started = true;
    d3d_no_window = true;
    mt_init_tables();
    in_create_poly_defs();
    sd_init_design_library();
    sdwd_init();
}

// The ship generator makes the tail fin nearly as tall as the hull is long.
void trim_fin(SDSHT_ship_temp& t) {
    t.fin.span *= 0.7f;
    t.fin_wings[0].span *= 0.7f;
    t.fin_wings[0].mount_z = 0.4f * t.fin_wings[0].chord;  // moves the small wings forwards
}

// Moves the hinges of the landing legs up if they would stick out below a flat belly. All values are
// distances below the hull's axis, halfway along the hull.
void set_leg_hinges(SDSHT_ship_temp& t) {
    // Where the ship generator puts the hinges. It goes by how far the hull reaches up, not down.
    const float usual = 0.8f * t.fuselage.height[1];
    const float lowest = 0.6f * t.fuselage.depth[1];  // where they are still inside the hull
    // The y of a leg moves its hinge from the usual position; a negative y moves it up.
    t.front_right_leg.y = t.rear_right_leg.y = std::min(0.0f, lowest - usual);
}

// Returns the lowest point of a component in the finished ship, as y, which grows downwards. `place` is the
// matrix that turns and moves the component to its place.
float find_lowest_point(const INT_d3d_poly_def& model, const D3DT_matrix& place) {
    const auto& m = place.m;
    float lowest = m[3][1];  // the component's origin
    for (int v = 0; v < model.vertex_count; ++v) {
        const D3DT_vertex& p = model.vertices[v];
        lowest = std::max(lowest, p.x * m[0][1] + p.y * m[1][1] + p.z * m[2][1] + m[3][1]);
    }
    return lowest;
}

struct Leg_heights {  // as y, which grows downwards
    float hinge = 0, sole = 0, belly = 0;
};

// The landing legs are measured when they are stretched out. Rotors, flapping wings and the flames of engines
// don't count as parts of the belly.
Leg_heights measure_legs(SDSHT_ship ship) {
    ship.front_legs.angle = ship.rear_legs.angle = ship.front_legs.angle_limit;
    D3DT_matrix places[SDSH_MAX_COMPS];
    hwsh_det_comp_places(ship, places);
    Leg_heights heights;
    for (int i = 0; i < int(ship.comp_count); ++i) {
        // Rotors and flapping wings have the types from SDSH_ROTOR on, below SDSH_ENGINE. Each is its own
        // carrier, and that of the engines and guns on it.
        const uint32_t type = ship.comps[i].type, carrier = ship.comps[hwsh_find_carrier(ship, i)].type;
        const bool on_moving_wing = carrier >= SDSH_ROTOR && carrier < SDSH_ENGINE;
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[i].mesh));
        if (!model || type >= SDSH_FLAME || on_moving_wing) continue;
        const float lowest = find_lowest_point(*model, places[i]);
        const bool is_leg = type >= SDSH_FRONT_UPPER_LEG && type <= SDSH_REAR_FOOT;
        if (type == SDSH_FRONT_FOOT) {
            heights.hinge = ship.comps[i].position.y;  // a leg's parts are all placed at its hinge
            heights.sole = lowest;
        } else if (!is_leg) {
            heights.belly = std::max(heights.belly, lowest);
        }
    }
    return heights;
}

// Changes the length of the landing legs so that the ship's belly stands just above the ground. Measures the
// finished ship in t.ship, so call sdsh_create_ship_from_temp before.
void fit_leg_length(SDSHT_ship_temp& t) {
    if (t.front_right_leg.absent) return;
    const auto [hinge, sole, belly] = measure_legs(t.ship);
    // There is a gap of 4 % of the ship's size between belly and ground.
    const float stretch = (belly + 0.04f * t.ship.size - hinge) / (sole - hinge);
    for (SDSHT_leg* leg : {&t.front_right_leg, &t.rear_right_leg}) {
        for (SDT_cyl_comp* part : {&leg->upper, &leg->lower})
            for (float* length : {&part->length, &part->top_length, &part->bottom_length}) *length *= stretch;
        // Short legs become thinner.
        const float narrowing = std::min(1.0f, 0.25f * leg->lower.length / leg->lower.width[1]);
        for (SDT_cyl_comp* part : {&leg->upper, &leg->lower})
            for (float* sizes : {part->width, part->height, part->depth})
                for (int section = 0; section < 3; ++section) sizes[section] *= narrowing;
        leg->foot.width = 2 * leg->lower.width[1];
    }
}

// Lets the game's ship generator design a ship in sdsh_ship_temp, then improves its canopy, tail fin and
// landing legs.
void build_ship(const Design& design) {
    // The generator reads the type and the name from these globals.
    sdshwn_ship_type = design.type;
    ut_copy_text(sdsh_design_ship_name, sizeof sdsh_design_ship_name, design.name);
    mt_seed_random(design.seed);
    sdsh_create_ship();
    SDSHT_ship_temp& t = sdsh_ship_temp;
    t.ship.max_speed = design.top_speed;
    t.ship.max_acceleration = design.acceleration;
    t.ship.max_deceleration = design.deceleration;
    t.ship.turn_rate = design.turn_rate;
    t.style = design.style;
    sdshpt_fit_canopy(t);
    trim_fin(t);
    set_leg_hinges(t);
    sdsh_create_ship_from_temp(t);
    fit_leg_length(t);  // measures the finished ship and changes its legs, so the ship is built twice
    sdsh_create_ship_from_temp(t);
}

void write_ship_template(const Design& design, const std::string& to) {
    start_ship_generator();
    build_ship(design);
    write_file(to, &sdsh_ship_temp, sizeof sdsh_ship_temp);
}

}  // namespace

void add_ship_templates(std::vector<Job>& jobs) {
    for (const Design& design : DESIGNS)
        jobs.push_back({.path = std::string("ship_temps/sdsh_") + design.name + ".temp",
                        .make = [&design](const std::string& to) { write_ship_template(design, to); },
                        .by_game = true});  // the ship generator uses the game's global state
}
