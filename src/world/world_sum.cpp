#include "world/world_local.h"

#include "career/contracts/mission.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "structures/cities/city.h"
#include "surface/fractal.h"
#include "surface/ring/fragments.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/trails.h"

static void add_cities(RECT_sum& sum) {
    for (int i = 0; i < frbd_city_db.count(); ++i) {
        const FRBDT_city& city = frbd_city_db.cities[i];
        sum.add(city.base.world_position);
        for (int p = 0; p < city.pad_count; ++p) sum.add(city.pads[p].position);
    }
    for (int i = 0; i < frbd_act_building_count; ++i) sum.add(frbd_act_buildings[i].position);
    for (int i = 0; i < frbd_train_count; ++i) sum.add(frbd_trains[i].start);
}

static void add_asteroids(RECT_sum& sum) {
    for (const FRRGT_asteroid& asteroid : frrg_act_asteroids) {
        sum.add(asteroid.position);
        for (const uint16_t n : {asteroid.damage, asteroid.strength, uint16_t(asteroid.destroyed)})
            sum.add(n);
    }
    for (const FRRGT_fragment_group& fragment : frrg_fragments)
        if (fragment.object) sum.add(fragment.strength);
}

void rec_add_ground(RECT_sum& sum) {
    if (!fr_planet) return;
    sum.add(fr_fractal_poly->origin);
    sum.add(int32_t(fr_fractal_state));  // how far the ground has been built
    for (const FRVET_vegetation& tree : frve_trees) {
        sum.add(tree.position);
        sum.add(tree.damage);
    }
    add_cities(sum);
    add_asteroids(sum);
}

void rec_add_drawables(RECT_sum& sum) {
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) {
        const RNT_poly_object& o = in_polygons[i];
        if (!o.in_use) continue;
        sum.add(i);
        sum.add(o.position);
        sum.add(o.scale);
        for (const int32_t angle : {o.x_angle, o.y_angle, o.z_angle}) sum.add(angle);
    }
}

// The ships' positions are missing here, because rec_add_drawables adds them.
void rec_add_ships(RECT_sum& sum) {
    for (const HWSHT_ship& s : hwsh_all_slots()) {
        if (!s.object) continue;
        for (const float f : {s.speed, s.acceleration, s.altitude}) sum.add(f);
        for (const int32_t n :
             {int32_t(s.mode), int32_t(s.mode_ticks), s.dest_kind, s.dest_id, int32_t(s.shield), s.cash})
            sum.add(n);
        for (const int32_t n :
             {s.purpose, s.leg, s.order_a_id, s.order_b_id, s.station, s.bay, s.cargo_mass, int32_t(s.format),
              int32_t(s.design), int32_t(s.mode_limit), int32_t(s.damage_total), int32_t(s.crime_status),
              s.target ? int32_t(s.target->index) : -1})
            sum.add(n);
        for (const int32_t n : {int32_t(s.attack_phase), s.leader, s.tractor.state, s.tractor.ticks})
            sum.add(n);
        sum.add(s.dest_point);
        for (const int32_t tons : s.commodities) sum.add(tons);
    }
}

void rec_add_weapon_fire(RECT_sum& sum) {
    // A block holds the vertices of many shots or trails.
    const auto add_block = [&sum](const HWT_trail_poly_def& block) {
        for (int i = 0; i < block.vertex_count; ++i) sum.add(hw_det_place(block.vertices[i]));
    };
    add_block(hwgnrg_rail_gun_fire.block);
    add_block(hwgnbm_beam_gun_fire.block);  // single shots of plasma cannons; their long beams follow below
    add_block(hwgnls_laser_gun_fire.block);
    for (const HWT_trail_poly_def& trails : hwvp_trail_poly_defs) add_block(trails);
    for (const HWBMT_beam& beam : hwbm_beams)
        if (beam.object) add_block(*sp_find_model(beam.object->model));
    for (int i = 0; i < HWMS_MAX_MISSILES; ++i) {
        const HWMST_missile& m = hwms_missiles[i];
        if (!m.object.in_use) continue;
        for (const int32_t n : {i, int32_t(m.weapon->type), int32_t(m.state), m.target}) sum.add(n);
        sum.add(m.object.position);
    }
}

void rec_add_effects(RECT_sum& sum) {
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const HWEXT_debris& d = hwex_debris[i];
        if (!d.type) continue;  // the slot is free
        for (const uint32_t n : {d.slot, d.type, d.age, d.damage, d.cargo.units}) sum.add(n);
        for (const MTT_vector& v : {d.object.position, d.thrown.direction}) sum.add(v);
        for (const float f : {d.thrown.speed, d.drift.speed}) sum.add(f);
    }
    for (int i = 0; i < RN_MAX_LINES; ++i)
        if (in_lines[i].in_use) sum.add(in_lines[i].to);
    for (int i = 0; i < pt_particle_count; ++i) sum.add(pt_particles[i].position);
}

void rec_add_animals(RECT_sum& sum) {
    for (int i = 0; i < fran_active.count; ++i) {
        const FRANT_animal& a = fran_active.animals[i];
        for (const MTT_vector& v : {a.position, a.target}) sum.add(v);
        for (const int32_t n : {a.x_angle, a.y_angle, a.z_angle, int32_t(a.ticks), int32_t(a.damage)})
            sum.add(n);
    }
}

void rec_add_contracts(RECT_sum& sum) {
    for (const std::span<MIT_mission> pool : {mi_offers(), mi_accepted()})
        for (const MIT_mission& m : pool) {
            for (const int32_t n : {m.id, m.dest_star, m.dest_planet, m.reward}) sum.add(n);
            for (const uint32_t n : {m.type, m.elapsed, m.destroyed, m.captured}) sum.add(n);
        }
}

void rec_add_stations(RECT_sum& sum) {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) {
        const HWSTT_station& s = hwst_stations[i];
        if (!s.in_use) continue;
        for (const int32_t n : {i, s.type, s.rotation}) sum.add(n);
        for (const MTT_vector& place : {s.position, s.entrance}) sum.add(place);
        for (const HWSTT_bay& bay : s.bays) sum.add(bay.ship);
        for (const ECT_market_item& item : s.market.items) sum.add(item.stock);
    }
}
