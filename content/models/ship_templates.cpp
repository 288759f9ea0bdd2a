// The ships of the galaxy, as templates that the game builds them from. The game's own generator designed
// them, each from a seed that made a good one.
#include <algorithm>

#include "base/utility.h"
#include "content.h"
#include "frame/init_designs.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_part_design.h"
#include "ships/hw_ship_comps.h"
#include "structures/sys_weapon_design.h"

namespace {

struct Design {
    const char* name;
    int type, style, seed;
    float top_speed, acceleration, deceleration;  // units a tick; a rail gun's shot flies 14
    int turn_rate;                                // thousandths of a degree a tick
};

// Every system gets up to five designs of a kind, and each kind has at least as many here.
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
    {"Tern",       8, 0, 26, 10.0f, 0.6f, 0.6f, 2'500},  // a new game starts in it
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
    // runs through cities
    {"train1",     6, 0, 35,     0,    0,    0,     0},
};
// clang-format on

void start_game_parts() {
    static bool started;
    if (started) return;
    started = true;
    d3d_no_window = true;
    mt_init_tables();
    in_create_poly_defs();
    sd_init_design_library();
    sdwd_init();
}

// The generator's fins are as tall as the hull is long, and their wings begin behind the middle of the tip.
void trim_fin(SDSHT_ship_temp& t) {
    t.fin.span *= 0.7f;
    t.fin_wings[0].span *= 0.7f;
    t.fin_wings[0].mount_z = 0.4f * t.fin_wings[0].chord;
}

// Hinges the legs inside the hull, which may be flatter below than above.
void set_hinges(SDSHT_ship_temp& t) {
    const float usual = 0.8f * t.fuselage.height[1], lowest = 0.6f * t.fuselage.depth[1];
    t.front_right_leg.y = t.rear_right_leg.y = std::min(0.0f, lowest - usual);
}

// Lengthens or shortens the legs until the ship, without its rotors, stands just clear of the ground.
void fit_legs(SDSHT_ship_temp& t) {
    if (t.front_right_leg.absent) return;
    SDSHT_ship ship = t.ship;
    ship.front_legs.angle = ship.rear_legs.angle = ship.front_legs.angle_limit;
    D3DT_matrix places[SDSH_MAX_COMPS];
    hwsh_det_comp_places(ship, places);
    float hinge = 0, sole = 0, belly = 0;  // y, which grows downwards
    for (int i = 0; i < int(ship.comp_count); ++i) {
        const uint32_t type = ship.comps[i].type, carrier = ship.comps[hwsh_find_carrier(ship, i)].type;
        const bool turns = carrier >= SDSH_ROTOR && carrier < SDSH_ENGINE;
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[i].mesh));
        if (!model || type >= SDSH_FLAME || turns) continue;
        float lowest = places[i].m[3][1];
        for (int v = 0; v < model->vertex_count; ++v) {
            const D3DT_vertex& p = model->vertices[v];
            const auto& m = places[i].m;
            lowest = std::max(lowest, p.x * m[0][1] + p.y * m[1][1] + p.z * m[2][1] + m[3][1]);
        }
        if (type == SDSH_FRONT_FOOT) {
            hinge = ship.comps[i].position.y;
            sole = lowest;
        } else if (type < SDSH_FRONT_UPPER_LEG || type > SDSH_REAR_FOOT) {
            belly = std::max(belly, lowest);
        }
    }
    const float stretch = (belly + 0.04f * ship.size - hinge) / (sole - hinge);
    for (SDSHT_leg* leg : {&t.front_right_leg, &t.rear_right_leg}) {
        for (SDT_cyl_comp* part : {&leg->upper, &leg->lower})
            for (float* length : {&part->length, &part->top_length, &part->bottom_length}) *length *= stretch;
        const float slim = std::min(1.0f, 0.25f * leg->lower.length / leg->lower.width[1]);  // no stumps
        for (SDT_cyl_comp* part : {&leg->upper, &leg->lower})
            for (float* sizes : {part->width, part->height, part->depth})
                for (int ring = 0; ring < 3; ++ring) sizes[ring] *= slim;
        leg->foot.width = 2 * leg->lower.width[1];
    }
}

void build(const Design& design) {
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
    set_hinges(t);
    sdsh_create_ship_from_temp(t);
    fit_legs(t);
    sdsh_create_ship_from_temp(t);
}

void make_ship(const Design& design, const std::string& to) {
    start_game_parts();
    build(design);
    write_file(to, &sdsh_ship_temp, sizeof sdsh_ship_temp);
}

}  // namespace

void add_ship_templates(std::vector<Job>& jobs) {
    for (const Design& design : DESIGNS)
        jobs.push_back({std::string("ship_temps/sdsh_") + design.name + ".temp",
                        [&design](const std::string& to) { make_ship(design, to); }, true});
}
