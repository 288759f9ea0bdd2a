#include "weapons/trails.h"

#include <algorithm>
#include <span>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "ships/hw_ship_comps.h"
#include "weapons/missiles.h"

HWT_trail_poly_def hwvp_trail_poly_defs[HWVP_BUFFERS];
int hwvp_current_buffer, hwvp_player_indices[HWVP_BUFFERS];
// Counts from 0 to 2 again and again. At 0 each trail gets a new segment.
static int hwvp_segment_tick;

static constexpr int SEGMENTS = 800;  // each geometry block has room for this many; the last isn't used
static constexpr int VERTICES = 8;    // vertices of a segment: 0 to 3 at its front, 4 to 7 at its back
static constexpr uint16_t INDICES[HWVP_INDICES] = {0, 1, 4, 4, 5, 1, 2, 3, 6, 6, 7, 3};

enum { NEWEST, PREVIOUS, THIRD_NEWEST };  // ages of geometry blocks
static HWT_trail_poly_def& find_block(int age) {
    return hwvp_trail_poly_defs[(hwvp_current_buffer + HWVP_BUFFERS - age) % HWVP_BUFFERS];
}

static bool is_full(const HWT_trail_poly_def& block) {
    return block.vertex_count >= (SEGMENTS - 1) * VERTICES;
}

static void end_trails(HWSHT_ship& ship) {
    std::ranges::fill(ship.trail_slots, -1);
    std::ranges::fill(ship.trail_slots2, -1);
}

// ---- the blocks

void hwvp_init_poly_defs() {
    for (HWT_trail_poly_def& block : hwvp_trail_poly_defs)
        hw_init_block(block, "Vapour Trail Poly Definition", SEGMENTS * VERTICES,
                      SEGMENTS * int(std::size(INDICES)), BM_VAPOUR_SLOT);
    std::ranges::fill(hwvp_player_indices, 0);
    hwvp_current_buffer = hwvp_segment_tick = 0;
    // At start-up the ships' pool isn't allocated yet.
    for (HWSHT_ship& ship : std::span(hwsh_ships, hwsh_ships ? HWSH_MAX_SHIPS : 0))
        if (ship.object) end_trails(ship);
}

void hwvp_release_buffers() {
    for (HWT_trail_poly_def& block : hwvp_trail_poly_defs) {
        d3d_release_buffer(block.vertex_buffer);
        d3d_release_buffer(block.index_buffer);
        block.own_buffers = 0;
    }
}

void nv_reposition_vapour(const MTT_vector& offset) {
    for (HWT_trail_poly_def& block : hwvp_trail_poly_defs) hw_reposition_block(block, offset);
}

int hwvp_count_segments() {
    int count = 0;
    for (const HWT_trail_poly_def& block : hwvp_trail_poly_defs) count += block.vertex_count / VERTICES;
    return count;
}

// The block with the oldest segments becomes the newest one.
static void begin_block() {
    hwvp_current_buffer = (hwvp_current_buffer + 1) % HWVP_BUFFERS;
    HWT_trail_poly_def &fresh = find_block(NEWEST), &finished = find_block(THIRD_NEWEST);
    fresh.vertex_count = fresh.index_count = fresh.own_buffers = 0;
    hwvp_player_indices[hwvp_current_buffer] = 0;
    // Only the two newest segments of a trail still change. So copy the segments before them to the graphics
    // device.
    if (finished.vertex_count) sp_fill_static_buffers(finished);
}

// ---- one trail

namespace {
// Where the two newest segments of a trail are (trails.h). The record of the ship or missile stores these
// numbers.
struct Trail {
    int32_t &previous_segment, &newest_segment;
};

static void end_trail(const Trail& trail) {
    trail.previous_segment = trail.newest_segment = -1;
}

struct Nozzle {                // where a trail leaves a ship or missile
    MTT_vector position;       // in the frame of the ship or missile
    float half_width, length;  // size of the trail's newest segment
};
}  // namespace

// A segment is a level and an upright strip, which cross each other. They begin at the nozzle and lead back.
static void write_segment(D3DT_vertex* vertex, const RNT_poly_object& owner, const Nozzle& nozzle) {
    // Texture coordinates of the two edges and of the two ends of a strip.
    constexpr float U[] = {57 / 255.0f, 253 / 255.0f}, V[] = {59 / 255.0f, 0.6f};
    // In every second segment the texture is mirrored, so that it continues from one segment to the next.
    const int mirrored = hwvp_current_buffer % 2;
    for (const int back : {0, 1})  // first the front end of both strips, then the back end
        for (const bool upright : {false, true})
            for (const int edge : {0, 1}) {
                const float aside = edge ? nozzle.half_width : -nozzle.half_width;
                MTT_vector p = nozzle.position + MTT_vector{upright ? 0 : aside, upright ? aside : 0,
                                                            back ? -nozzle.length : 0};
                mt_rotate_point(p, owner.x_angle, owner.y_angle, owner.z_angle);
                p = owner.position + p;
                constexpr MTT_vector NORMAL = {1, 0, 0};  // any will do, because trails reflect no light
                *vertex++ = {p.x, p.y, p.z, NORMAL.x, NORMAL.y, NORMAL.z, U[edge], V[back != mirrored]};
            }
}

// Adds a segment to the trail. Its vertices are set later, by write_segment.
static void add_segment(const Trail& trail, HWT_trail_poly_def& block) {
    trail.previous_segment = trail.newest_segment;
    trail.newest_segment = block.vertex_count;
    for (const uint16_t i : INDICES) block.indices[block.index_count++] = uint16_t(trail.newest_segment + i);
    block.vertex_count += VERTICES;
}

// Stretches the previous segment to the newest one, so that no gap appears.
static void join_segments(D3DT_vertex* newest, D3DT_vertex* previous, const MTT_vector& heading) {
    // If the newest segment covers the whole previous segment, both together would be too bright. Then the
    // newest replaces the previous segment, which shrinks to nothing.
    const MTT_vector to_older_end = hw_det_place(previous[4]) - hw_det_place(newest[4]);
    const bool covers_previous = mt_dot_product(to_older_end, heading) > 0;
    if (covers_previous)
        for (int i = 4; i < VERTICES; ++i) hw_set_place(newest[i], hw_det_place(previous[i]));
    std::copy_n(newest + 4, 4, previous);
}

// Between two new segments, the newest one moves along with the nozzle.
static void extend_trail(const Trail& trail, const RNT_poly_object& owner, const Nozzle& nozzle) {
    HWT_trail_poly_def& block = find_block(NEWEST);
    if (hwvp_segment_tick == 0) {
        if (is_full(block)) return end_trail(trail);
        add_segment(trail, block);
    }
    if (trail.newest_segment == -1) return;  // the trail hasn't begun
    D3DT_vertex* newest = block.vertices + trail.newest_segment;
    write_segment(newest, owner, nozzle);
    if (trail.previous_segment != -1)
        join_segments(newest, find_block(PREVIOUS).vertices + trail.previous_segment, owner.heading);
}

// ---- what leaves a trail

static bool is_near_ground(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

// Returns whether this component is the flame of a running engine. The engine is the component before the
// flame. Retro engines run while the ship flies backwards, all others while it flies ahead.
static bool leaves_trail(const HWSHT_ship& ship, int flame_index) {
    const SDSHT_ship_comp &flame = ship.ship.comps[flame_index], &engine = ship.ship.comps[flame_index - 1];
    if (flame.type < SDSH_FLAME || flame.type > SDSH_RETRO_FLAME || engine.damage >= engine.damage_limit)
        return false;
    return flame.type == SDSH_RETRO_FLAME ? ship.speed < 0 : ship.speed > 0;
}

// The newest segment grows with the engine's flame. If the engine is attached to a rotor or a flapping wing,
// the segment moves with this rotor or wing.
static Nozzle det_nozzle(const HWSHT_ship& ship, int flame_index) {
    const SDSHT_ship_comp* comps = ship.ship.comps;
    const float half_width = comps[flame_index - 1].radius / 3;
    Nozzle nozzle = {
        comps[flame_index].position, half_width,
        4 * half_width * hwmv_det_thruster_length(ship.acceleration, ship.speed, comps[flame_index].type)};
    hwsh_rotate_component_point(nozzle.position, comps[hwsh_find_carrier(ship.ship, flame_index)],
                                ship.ship.rotor_angle);
    return nozzle;
}

static void hwvp_build_ship_trails(HWSHT_ship& ship) {
    const bool adds_segments = hwvp_segment_tick == 0;
    if (adds_segments && (is_near_ground(ship.mode) || is_full(find_block(NEWEST)))) return end_trails(ship);
    // Component 0 can't be a flame, because each flame comes after its engine.
    for (int i = 1; i < int(ship.ship.comp_count); ++i) {
        const Trail trail = {.previous_segment = ship.trail_slots[i], .newest_segment = ship.trail_slots2[i]};
        if (!adds_segments && trail.newest_segment == -1)
            continue;  // a new trail must wait for its first segment
        if (leaves_trail(ship, i))
            extend_trail(trail, *ship.object, det_nozzle(ship, i));
        else
            end_trail(trail);
    }
}

static constexpr float FARTHEST = 100'000;  // farther from the player, nothing leaves a trail

static void build_missile_trail(HWMST_missile& missile) {
    const Trail trail = {.previous_segment = missile.previous_trail, .newest_segment = missile.current_trail};
    const float half_width = 3 * missile.weapon->thickness;
    if (mt_det_distance(missile.object.position, hwsh_player().object->position) < FARTHEST)
        // half_size is half the way from the missile's middle to its rear end, so the trail begins inside.
        extend_trail(trail, missile.object,
                     {.position = {0, 0, -missile.weapon->half_size},
                      .half_width = half_width,
                      .length = 28 * half_width});
    else
        end_trail(trail);
}

void hwvp_build_vapour_trails() {
    UT_PERF("hwvp_build_vapour_trails");
    hwvp_segment_tick = (hwvp_segment_tick + 1) % 3;
    if (hwvp_segment_tick == 0) begin_block();

    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        // Ships on the title screen (HWSH_INTRODUCTION) leave no trails.
        if (ship.purpose != HWSH_INTRODUCTION && ship.player_distance < FARTHEST)
            hwvp_build_ship_trails(ship);
        else
            end_trails(ship);
        // The player's ship is in the first slot, so its trails come first in the geometry block.
        if (hwsh_is_player(ship) && hwvp_segment_tick == 0)
            hwvp_player_indices[hwvp_current_buffer] = find_block(NEWEST).index_count;
    }
    for (HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
        if (missile.object.in_use) build_missile_trail(missile);
    if (const HWT_trail_poly_def& block = find_block(NEWEST); is_full(block)) {
        ut_diag("\nVapour Trail Vertices Exhausted -> %d", block.vertex_count);
        ut_diag("\nVapour Trail Vertex Indices Exhausted -> %d", block.index_count);
    }
}
