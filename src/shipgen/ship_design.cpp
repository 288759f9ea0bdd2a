#include "shipgen/ship_design.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "mesh/convert.h"
#include "mesh/vertices.h"

SDSHT_ship_temp sdsh_ship_temp;
int32_t sdshwn_ship_type;
char sdsh_design_ship_name[31];
int32_t sdshwn_texture_map;
char sdshwn_ship_info[5'000];

void sdsh_clear_design_params(SDSHT_ship_temp& ship_template) {
    ship_template.ship.comp_count = 0;
    ship_template.ship.front_legs.present = ship_template.ship.rear_legs.present = 0;
    for (int32_t& row : ship_template.flame_rows) row = -1;
    ship_template.engine.kind = ship_template.booster.kind = -1;
    for (SDSHENT_engine_cluster& cluster : ship_template.clusters) cluster.layout = -1;
    for (SDSHENT_retro_engine& retro : ship_template.retros) retro.mesh = INT_NO_MODEL;
    for (SDSHT_leg* leg : {&ship_template.front_right_leg, &ship_template.front_left_leg,
                           &ship_template.rear_right_leg, &ship_template.rear_left_leg})
        leg->absent = -1;
    for (SDT_cyl_comp* part :
         {&ship_template.fuselage, &ship_template.upper_tail, &ship_template.lower_tail, &ship_template.neck,
          &ship_template.cockpit, &ship_template.bridge, &ship_template.fuselage2, &ship_template.fuselage3,
          &ship_template.fuselage4, &ship_template.unused6[0], &ship_template.unused6[1]})
        part->type = part->distortion = -1;
    for (SDT_wing_comp* pair :
         {ship_template.top_wings, ship_template.bottom_wings, ship_template.fin_wings, ship_template.rotors,
          ship_template.rotors2, ship_template.unused7, ship_template.unused8})
        pair[0].wing_type = pair[1].wing_type = -1;
    ship_template.fin.wing_type = -1;
    for (SDSHWPT_weapon_pos& mount : ship_template.ship.mounts)
        mount.kind = mount.weapon = mount.hull_comp = mount.weapon_comp = -1;
}

// ---- components

int sdsh_set_ship_comp(SDSHT_ship& ship, uint32_t type, int32_t mesh, uint32_t damage_limit,
                       const MTT_vector& position, float radius) {
    if (ship.comp_count >= SDSH_MAX_COMPS) {
        UT_ERROR("%s has no room for another component", ship.name);
        return -1;
    }
    SDSHT_ship_comp& comp = ship.comps[ship.comp_count] = {};
    comp.position = position;
    comp.mesh = mesh;
    comp.radius = radius;
    comp.type = type;
    comp.scale = 1;
    comp.damage_limit = damage_limit & 0xffff;
    return int(ship.comp_count++);
}

void sdsh_set_comp_mesh(SDSHT_ship& ship, int comp) {
    if (comp < 0) return;
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, sd_work_poly);
    ship.comps[comp].mesh = row;
}

void sdsh_det_fin_wing_pos(const SDT_wing_comp& fin, MTT_vector& point) {
    if (fin.wing_type < 0 || fin.wing_type >= SD_WING_TYPES) {
        UT_ERROR("Unrecognised Wing Type %d", fin.wing_type);
        return;
    }
    // The first vertex of the cross-section at which wings are attached. The models of the wing types 6 and 7
    // have fewer cross-sections.
    const int first = fin.wing_type < 6 ? 8 : 4;
    const MTT_vector &front = sd_work_poly.vertices[first], &rear = sd_work_poly.vertices[first + 2];
    point = {float(fin.x + (double(front.x) + rear.x) / 2), float(fin.y + (double(front.y) + rear.y) / 2),
             float(fin.z + (double(front.z) + rear.z) / 2)};
}

// ---- the whole ship

// The next three functions call `visit(component, model)` for components that have a model.
template <typename Visit>
static void visit_comps(const SDSHT_ship& ship, Visit visit) {
    for (uint32_t i = 0; i < ship.comp_count; ++i)
        if (INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[i].mesh)))
            visit(ship.comps[i], *model);
}

template <typename Visit>
static void visit_without_flames(const SDSHT_ship& ship, Visit visit) {
    visit_comps(ship, [&](const SDSHT_ship_comp& comp, const INT_d3d_poly_def& model) {
        if (comp.type < SDSH_FLAME) visit(comp, model);
    });
}

// Calls `visit` once for each model, even if several components share the model.
template <typename Visit>
static void visit_models(const SDSHT_ship& ship, Visit visit) {
    visit_comps(ship, [](const SDSHT_ship_comp&, INT_d3d_poly_def& model) { model.mark = 0; });
    visit_comps(ship, [&](const SDSHT_ship_comp& comp, INT_d3d_poly_def& model) {
        if (model.mark) return;
        model.mark = 1;
        visit(comp, model);
    });
    visit_comps(ship, [](const SDSHT_ship_comp&, INT_d3d_poly_def& model) { model.mark = 0; });
}

void sdsh_det_ship_radius(SDSHT_ship_temp& ship_template) {
    double greatest = 0;
    visit_without_flames(ship_template.ship, [&](const SDSHT_ship_comp& comp, const INT_d3d_poly_def& model) {
        for (int i = 0; i < model.vertex_count; ++i) {
            const D3DT_vertex& v = model.vertices[i];
            const double x = double(comp.position.x) + v.x, y = double(comp.position.y) + v.y,
                         z = double(comp.position.z) + v.z;
            greatest = std::max(greatest, x * x + y * y + z * z);
        }
    });
    ship_template.hull_radius = float(sqrt(greatest));
}

void sdsh_scale_ship(SDSHT_ship_temp& ship_template, float factor) {
    SDSHT_ship& ship = ship_template.ship;
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        ship.comps[i].position = mt_scale_vector(ship.comps[i].position, factor);
        ship.comps[i].radius *= factor;
    }
    visit_models(ship, [&](const SDSHT_ship_comp& comp, INT_d3d_poly_def& model) {
        if (comp.type >= SDSH_LIGHT_CANNON) return;  // all ships share the models of weapons and flames
        model.radius *= factor;
        for (int i = 0; i < model.vertex_count; ++i) {
            D3DT_vertex& v = model.vertices[i];
            v.x *= factor, v.y *= factor, v.z *= factor;
        }
        for (int i = 0; i < model.sphere_count; ++i) model.spheres[i].radius *= factor;
        if (model.own_buffers) sp_fill_static_buffers(model);
    });
    for (SDSHWPT_weapon_pos& mount : ship.mounts)
        if (mount.kind != -1) mount.position = mt_scale_vector(mount.position, factor);
    ship.dock_point = mt_scale_vector(ship.dock_point, factor);
    ship.size *= factor;
    for (SDSHT_leg_state* legs : {&ship.front_legs, &ship.rear_legs}) {
        legs->upper_length *= factor;
        legs->lower_length *= factor;
    }
}

void sdsh_set_comp_damage_limits(SDSHT_ship& ship) {
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        SDSHT_ship_comp& comp = ship.comps[i];
        if (comp.type >= SDSH_FLAME) continue;  // flames can't be damaged
        double limit = std::min(3.0 * comp.radius * comp.radius, 60'000.0);
        if (comp.type == SDSH_LOWER_TAIL)
            limit /= 10;
        else if (comp.type == SDSH_TOP_WING || comp.type == SDSH_BOTTOM_WING ||
                 (comp.type >= SDSH_FIN_WING && comp.type <= SDSH_LAST_FLAPPING_WING))
            limit /= 4;
        else if (comp.type == SDSH_REAR_FOOT)
            limit *= 5;
        else if (comp.type == SDSH_FIN)
            limit /= 2;
        comp.damage_limit = uint32_t(mt_truncate(limit)) / 10 * 10;
    }
}

void sdsh_clear_comp_damage(SDSHT_ship& ship) {
    for (SDSHT_ship_comp& comp : ship.comps) comp.damage = 0;
}

void sdsh_det_cargo_capacity(SDSHT_ship& ship) {
    double tons = 0;
    constexpr int CUBIC_UNITS_PER_TON = 200;
    visit_without_flames(ship, [&](const SDSHT_ship_comp& comp, const INT_d3d_poly_def& model) {
        if (comp.type != SDSH_FUSELAGE && comp.type != SDSH_NECK) return;
        const SDT_box box = sd_det_poly_def_bounds(model);
        // Fuselages and necks count as oval tubes: the area is pi * half the width * half the height.
        const double cross_section = MT_PI / 2 * box.max_x * (double(box.max_y) + fabs(box.min_y));
        tons += cross_section * (fabs(box.min_z) + box.max_z) / CUBIC_UNITS_PER_TON;
    });
    ship.cargo_capacity = std::max(mt_truncate(tons), 0);
}

SDSHT_extents sdsh_det_ship_extents(const SDSHT_ship& ship) {
    SDT_box box = {};
    visit_without_flames(ship, [&](const SDSHT_ship_comp& comp, const INT_d3d_poly_def& model) {
        for (int i = 0; i < model.vertex_count; ++i) {
            const D3DT_vertex& v = model.vertices[i];
            const float x = comp.position.x + v.x, y = comp.position.y + v.y, z = comp.position.z + v.z;
            box = {std::min(box.min_x, x), std::max(box.max_x, x), std::min(box.min_y, y),
                   std::max(box.max_y, y), std::min(box.min_z, z), std::max(box.max_z, z)};
        }
    });
    const double half_radius = ship.size / 2.0, square = half_radius * half_radius;
    return {(box.max_z - box.min_z) / 2, (box.max_x - box.min_x) / 2, (box.max_y - box.min_y) / 2,
            float(4 * MT_PI * square), float(MT_PI * square * square)};
}

void sdsh_count_ship_polys(const SDSHT_ship& ship) {
    int count = 0;
    visit_models(ship, [&](const SDSHT_ship_comp&, INT_d3d_poly_def&) { ++count; });
    size_t length = size_t(snprintf(sdshwn_ship_info, sizeof sdshwn_ship_info, "No Polygons %d\n", count));
    visit_models(ship, [&](const SDSHT_ship_comp& comp, const INT_d3d_poly_def& model) {
        if (length >= sizeof sdshwn_ship_info) return;
        length += size_t(snprintf(sdshwn_ship_info + length, sizeof sdshwn_ship_info - length,
                                  "\n%-20.20s   -> %4.4d %4.4d", sdsh_find_comp_type_name(comp.type),
                                  model.vertex_count, model.index_count));
    });
}
