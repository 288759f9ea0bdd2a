#include "weapons/beams.h"

#include <algorithm>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "player/target.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "surface/ring/fragments.h"
#include "weapons/explosion.h"
#include "weapons/geometry_block.h"
#include "weapons/guns/guns.h"

HWBMT_beam hwbm_beams[HWBM_MAX_BEAMS];

// A beam drains its target for 15 ticks, from 0 to LAST_TICK. Then it trembles for another 15 ticks, and is
// deleted.
static constexpr uint32_t LAST_TICK = 14;
// A beam is drawn as a ribbon: a triangle at the muzzle, and then segments.
static constexpr int SEGMENT_VERTICES = 6;

// ---- the model of a beam: triangles, with positions relative to the shooter

static INT_d3d_poly_def& model_of(const HWBMT_beam& beam) {
    return *sp_find_model(beam.object->model);
}

static void add_vertex(INT_d3d_poly_def& model, const MTT_vector& position, float u, float v) {
    model.vertices[model.vertex_count++] = {position.x, position.y, position.z, 0, 0, 0, u, v};
    model.face_count = model.vertex_count / 3;
}

// `back` is 1 for the last vertex, 2 for the last but one. While the beam grows, these two are the corners of
// its tip.
static MTT_vector det_from_end(const INT_d3d_poly_def& model, int back) {
    return hw_det_place(model.vertices[model.vertex_count - back]);
}

// Adds a quad that leads from the corners of the tip (the last two vertices) to these two positions.
static void add_segment(INT_d3d_poly_def& model, const MTT_vector& left, const MTT_vector& right) {
    const MTT_vector a = det_from_end(model, 2), b = det_from_end(model, 1);
    add_vertex(model, a, 0, 0);
    add_vertex(model, b, 1, 0);
    add_vertex(model, right, 1, 1);
    add_vertex(model, a, 0, 0);
    add_vertex(model, left, 0, 1);
    add_vertex(model, right, 1, 1);
}

// Returns a random offset of up to `most` units along each axis.
static MTT_vector random_offset(int32_t most) {
    MTT_vector offset = {};
    if (most > 0)
        for (float* coordinate : {&offset.x, &offset.y, &offset.z})
            *coordinate = float(mt_rand() % (most * 1'000) / 500.0 - most);
    return offset;
}

static void put_at(D3DT_vertex& vertex, const D3DT_vertex& other) {
    hw_set_place(vertex, hw_det_place(other));
}

// Moves the far end of a segment by this offset, and joins its near end to the previous segment.
static void move_far_end(D3DT_vertex* segment, const MTT_vector& offset) {
    // The two triangles of a segment share two corners, near left and far right.
    enum { NEAR_LEFT, NEAR_RIGHT, FAR_RIGHT, NEAR_LEFT_2, FAR_LEFT, FAR_RIGHT_2 };
    hw_move_vertex(segment[FAR_LEFT], offset);
    hw_move_vertex(segment[FAR_RIGHT_2], offset);
    put_at(segment[FAR_RIGHT], segment[FAR_RIGHT_2]);
    const D3DT_vertex &previous_left = segment[-2], &previous_right = segment[-1];
    put_at(segment[NEAR_LEFT], previous_left);
    put_at(segment[NEAR_RIGHT], previous_right);
    put_at(segment[NEAR_LEFT_2], segment[NEAR_LEFT]);
}

// Makes the segments that begin before vertex `end` tremble. Also moves the beam along with its shooter.
static void hwbm_jitter_beam(HWBMT_beam& beam, int end) {
    constexpr int FIRST_SEGMENT = 3;  // vertices 0 to 2 are the triangle at the muzzle
    for (int first = FIRST_SEGMENT; first < end; first += SEGMENT_VERTICES)
        move_far_end(model_of(beam).vertices + first, random_offset(HWGNBM_BEAM_JITTER));
    beam.object->position = beam.shooter->object->position;
}

// ---- creating and deleting beams

int hwbm_find_beam_slot(const HWSHT_ship& ship) {
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i)
        if (const auto& mount = ship.ship.mounts[i];
            hwgn_is_heavy(mount) && hwgn_det_weapon_kind(mount) == HWGN_PLASMA)
            return i;
    return -1;
}

// Returns a drawable with an empty model of its own, or null if there is no room.
static RNT_poly_object* add_object() {
    constexpr uint32_t MOST_VERTICES = 450;  // enough for the longest beam and its splash
    const uint16_t row = sp_find_free_poly_def_table();
    INT_poly_table entry;
    if (row == INT_NO_MODEL || sp_find_free_poly_def(MOST_VERTICES, entry.poly_def, entry.size_class))
        return nullptr;
    RNT_poly_object* object = rn_take_polygon();
    if (!object) return nullptr;
    in_poly_table[row] = entry;
    // Without indices, each three vertices in a row are a triangle. own_buffers 0: the model is drawn from
    // its arrays, not from buffers on the graphics device, so it can change in each tick.
    INT_d3d_poly_def& model = *entry.poly_def;
    model.index_count = model.sphere_count = model.own_buffers = 0;
    model.radius = 1;
    model.texture = BM_PLASMA_BEAM_SLOT;
    object->type = RN_BEAM;
    object->colour = 0xffff00;  // on the radar
    object->model = row;
    return object;
}

// The player's beam only grows towards a target on which the player's sight has locked.
static void choose_target(HWBMT_beam& beam, const HWSHT_ship& ship) {
    if (!hwsh_is_player(ship)) {
        beam.target = ship.target ? ship.target->object : nullptr;
    } else if (tg_lock_counter >= TG_LOCKED) {
        beam.target = tg_target_object;
        if (const FRRGT_asteroid* asteroid = tg_find_target_asteroid())
            beam.target_asteroid = frrg_det_identity(*asteroid);
    }
}

// Begins the model of a beam with a triangle whose tip is at the muzzle. `mount` is the position of the
// cannon in the ship's frame.
static void begin_model(INT_d3d_poly_def& model, const RNT_poly_object& ship, const MTT_vector& mount) {
    constexpr float FIRST_LENGTH = 30;  // of the triangle
    MTT_vector muzzle = mount, aside = {HWGNBM_BEAM_HALF_WIDTH, 0, 0};
    for (MTT_vector* v : {&muzzle, &aside}) mt_rotate_point(*v, ship.x_angle, ship.y_angle, ship.z_angle);
    const MTT_vector ahead = mt_add_vector(muzzle, ship.heading, FIRST_LENGTH);
    add_vertex(model, muzzle, 0.5f, 1);
    add_vertex(model, ahead + aside, 0, 0);
    add_vertex(model, ahead - aside, 1, 0);
}

int hwbm_create_beam(HWSHT_ship& ship) {
    const int mount_index = hwbm_find_beam_slot(ship);
    HWBMT_beam* beam = std::ranges::find(hwbm_beams, nullptr, &HWBMT_beam::object);
    if (!ship.object || mount_index < 0 || beam == std::end(hwbm_beams)) return 1;
    *beam = {};
    if (!(beam->object = add_object())) return 1;
    const SDSHWPT_weapon_pos& mount = ship.ship.mounts[mount_index];
    const RNT_poly_object& o = *ship.object;
    beam->object->position = o.position;
    beam->object->heading = o.heading;
    beam->shooter = &ship;
    beam->weapon = &hwgnbm_beam_defs[mount.weapon];
    choose_target(*beam, ship);
    begin_model(model_of(*beam), o, mount.position);
    return 0;
}

void hwbm_delete_beam(HWBMT_beam& beam) {
    if (!beam.object) return;
    sp_release_model(beam.object->model);
    beam.object->in_use = 0;
    beam = {};
}

void hwbm_delete_ship_beams(const HWSHT_ship& ship) {
    for (HWBMT_beam& beam : hwbm_beams) {
        if (beam.shooter == &ship) hwbm_delete_beam(beam);
        if (beam.target == ship.object) beam.target = nullptr;
        if (beam.hit_ship == &ship) beam.hit_ship = nullptr;
    }
}

void hwbm_lose_fragment(const FRRGT_fragment_group& fragment) {
    for (HWBMT_beam& beam : hwbm_beams)
        if (beam.hit_fragment == &fragment) beam.hit_fragment = nullptr;
}

// The drawables of the beams move together with all other drawables (rn_reposition).
void hwbm_reposition(const MTT_vector& offset) {
    for (HWBMT_beam& beam : hwbm_beams) beam.hit_position = beam.hit_position + offset;
}

// ---- a tick

static void set_state(HWBMT_beam& beam, HWBMT_state state) {
    beam.state = state;
    beam.tick = 0;
}

static constexpr float TIP_RADIUS = 0;  // the tip of a beam counts as a point

static void take_hold(HWBMT_beam& beam, float radius) {
    beam.hit_radius = radius;
    beam.end_vertex = model_of(beam).vertex_count - 2;  // the last two vertices are the corners of the tip
    set_state(beam, HWBM_HOLDING);
}

// The next three functions look for an object at the beam's tip. If there is one, the beam holds it from now
// on.

static void hwbm_det_beam_ship_hit(HWBMT_beam& beam, const MTT_vector& tip) {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || ship.mode == HWSH_DESTROYED || &ship == beam.shooter ||
            !hwmv_det_spheres_touch(tip, TIP_RADIUS, ship.object->position, ship.radius))
            continue;
        beam.hit_ship = &ship;
        return take_hold(beam, ship.radius);
    }
}

static void hwbm_det_beam_asteroid_hit(HWBMT_beam& beam, const MTT_vector& tip) {
    for (FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!frrg_is_drifting(fragment) ||
            !hwmv_det_spheres_touch(tip, TIP_RADIUS, fragment.object->position, fragment.radius))
            continue;
        beam.hit_fragment = &fragment;
        return take_hold(beam, fragment.radius);
    }
}

// The asteroid breaks up at once. The beam stays attached to its place, as if the asteroid were still there.
static void hwbm_det_beam_ring_asteroid_hit(HWBMT_beam& beam, const MTT_vector& tip) {
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
        FRRGT_asteroid& asteroid = *near.asteroid;
        if (asteroid.destroyed || !hwmv_det_spheres_touch(tip, TIP_RADIUS, asteroid.position, asteroid.size))
            continue;
        frrg_destroy_asteroid(asteroid);
        beam.hit_asteroid = true;
        beam.hit_position = asteroid.position;
        return take_hold(beam, asteroid.size);
    }
}

// Returns null if the beam has no target, or if the target is gone.
static const MTT_vector* find_target_position(HWBMT_beam& beam) {
    if (beam.target && !beam.target->in_use) beam.target = nullptr;
    if (beam.target) return &beam.target->position;
    const FRRGT_asteroid* asteroid = frrg_find_asteroid(beam.target_asteroid);
    return asteroid ? &asteroid->position : nullptr;
}

static void hwbm_extend_beam(HWBMT_beam& beam) {
    INT_d3d_poly_def& model = model_of(beam);
    // For these beams, life_or_reach limits the number of vertices.
    if (uint32_t(model.vertex_count) > beam.weapon->life_or_reach) return set_state(beam, HWBM_ENDING);
    hwbm_jitter_beam(beam, model.vertex_count);  // also moves the beam along with its shooter

    const MTT_vector& origin = beam.object->position;
    MTT_vector step = mt_scale_vector(beam.shooter->object->heading, beam.weapon->speed);
    if (const MTT_vector* target = find_target_position(beam)) {
        const MTT_vector tip = origin + det_from_end(model, 1);
        const double length = std::min<double>(beam.weapon->speed, mt_det_distance(tip, *target));
        step = mt_scale_vector(hwmv_det_direction(tip, *target), length);
    }
    add_segment(model, det_from_end(model, 2) + step, det_from_end(model, 1) + step);
    const MTT_vector tip = origin + det_from_end(model, 1);
    // The function that finds an object at the tip changes the beam's state, which ends the search.
    for (const auto try_hold :
         {hwbm_det_beam_ship_hit, hwbm_det_beam_asteroid_hit, hwbm_det_beam_ring_asteroid_hit})
        if (beam.state == HWBM_EXTENDING) try_hold(beam, tip);
}

// Adds the splash, which shows how the beam spreads over the object that it hits: five strips side by side,
// from the top of the object down one of its sides. `centre` is the object's centre, relative to the shooter.
static void add_splash(const HWBMT_beam& beam, const MTT_vector& centre) {
    constexpr int32_t SEGMENT_ANGLE = 36'000;  // each segment of a strip leads this far around the object
    constexpr int32_t STRIP_ANGLE = 6'464;     // angle between two strips, about the upright axis
    const int32_t jitter = mt_truncate(beam.hit_radius / 4) / 2;  // greatest random shift of a segment, units
    for (int strip = 0; strip < 5; ++strip)
        // The first segment of a strip leads from the end of the previous strip back to the top of the object
        // that was hit, the others down its side.
        for (int step = 0; step < beam.splash; ++step) {
            const float half_width = step == beam.splash - 1 ? 0 : HWGNBM_BEAM_HALF_WIDTH;  // ends in a point
            const MTT_vector shaken = centre + random_offset(jitter);
            // Returns a corner at the end of this segment, `aside` units from the middle line of the strip.
            const auto det_corner = [&](float aside) {
                MTT_vector corner = {aside, -beam.hit_radius, 0};  // on top: y points down
                mt_rotate_point(corner, SEGMENT_ANGLE * step, STRIP_ANGLE * strip, 0);
                return shaken + corner;
            };
            add_segment(model_of(beam), det_corner(half_width), det_corner(-half_width));
        }
}

// A whole asteroid needn't be drained, because it breaks up as soon as the beam touches it.
static void drain(const HWBMT_beam& beam) {
    if (HWSHT_ship* ship = beam.hit_ship; ship && ship->mode != HWSH_DESTROYED) {
        ship->speed = std::max(ship->speed - beam.weapon->drag, 0.0f);
        hwshdm_drain_shield(*ship, beam.weapon->shield_damage);
    }
    if (beam.hit_fragment) frrg_damage_fragment(*beam.hit_fragment, beam.weapon->hull_damage);
}

// Returns false if the object that the beam holds is gone. A beam that has destroyed an asteroid stays where
// the asteroid was.
static bool follow_hit_object(HWBMT_beam& beam) {
    if (beam.hit_ship)
        beam.hit_position = beam.hit_ship->object->position;
    else if (beam.hit_fragment)
        beam.hit_position = beam.hit_fragment->object->position;
    else
        return beam.hit_asteroid;
    return true;
}

// Puts the tip of the beam on top of the object that it holds, and removes the splash of the previous tick.
static void put_tip_on_object(const HWBMT_beam& beam, const MTT_vector& centre) {
    INT_d3d_poly_def& model = model_of(beam);
    model.vertex_count = beam.end_vertex + 2;
    for (int i = beam.end_vertex; i < model.vertex_count; ++i)
        hw_set_place(model.vertices[i], centre + MTT_vector{0, -beam.hit_radius, 0});  // y points down
}

static void hwbm_hold_beam(HWBMT_beam& beam) {
    constexpr int32_t FULL_SPLASH = 5;  // ticks in which the beam spreads over the object
    if (!follow_hit_object(beam)) return set_state(beam, HWBM_ENDING);
    const MTT_vector centre = beam.hit_position - beam.shooter->object->position;
    put_tip_on_object(beam, centre);
    hwbm_jitter_beam(beam, beam.end_vertex);

    if (beam.splash < FULL_SPLASH) {
        ++beam.splash;
    } else {
        drain(beam);
        if (++beam.tick > LAST_TICK) set_state(beam, HWBM_ENDING);
    }
    add_splash(beam, centre);
}

static void hwbm_end_beam(HWBMT_beam& beam) {
    const INT_d3d_poly_def& model = model_of(beam);
    hwbm_jitter_beam(beam, model.vertex_count);
    // In the first tick, sparks fly off along the whole beam.
    for (int i = 0; beam.tick == 0 && i < model.vertex_count; ++i)
        for (int sparks = 1 + mt_rand() % 3; sparks > 0; --sparks)
            hwex_create_spark(beam.object->position + hw_det_place(model.vertices[i]),
                              beam.shooter->object->heading);
    if (++beam.tick > LAST_TICK) hwbm_delete_beam(beam);
}

void hwbm_move_beam() {
    UT_TRACE("Start Beam");
    for (HWBMT_beam& beam : hwbm_beams) {
        if (!beam.object) continue;
        switch (beam.state) {
            case HWBM_EXTENDING: hwbm_extend_beam(beam); break;
            case HWBM_HOLDING: hwbm_hold_beam(beam); break;
            case HWBM_ENDING: hwbm_end_beam(beam); break;
        }
    }
}
