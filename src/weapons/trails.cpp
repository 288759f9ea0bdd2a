#include "weapons/trails.h"

#include <algorithm>
#include <span>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "ships/hw_ship_comps.h"
#include "weapons/missiles.h"

HWT_trail_poly_def hwvp_trail_poly_defs[HWVP_BUFFERS];
int hwvp_current_buffer, hwvp_player_indices[HWVP_BUFFERS];
static int hwvp_segment_tick;  // of this period; segments begin at 0

static constexpr int SEGMENTS = 800, VERTICES = 8;  // a block has room for, the last never used; of each
static constexpr uint16_t INDICES[HWVP_INDICES] = {0, 1, 4, 4, 5, 1, 2, 3, 6, 6, 7, 3};

static HWT_trail_poly_def& find_block(int periods_ago) {
    return hwvp_trail_poly_defs[(hwvp_current_buffer + HWVP_BUFFERS - periods_ago) % HWVP_BUFFERS];
}

static bool is_full(const HWT_trail_poly_def& block) {
    return block.vertex_count >= (SEGMENTS - 1) * VERTICES;
}

static void end_trails(HWSHT_ship& ship) {
    std::ranges::fill(ship.trail_slots, -1);
    std::ranges::fill(ship.trail_slots2, -1);
}

// ---- the ring

void hwvp_init_poly_defs() {
    for (HWT_trail_poly_def& block : hwvp_trail_poly_defs)
        hw_init_block(block, "Vapour Trail Poly Definition", SEGMENTS * VERTICES,
                      SEGMENTS * int(std::size(INDICES)), BM_VAPOUR_SLOT);
    std::ranges::fill(hwvp_player_indices, 0);
    hwvp_current_buffer = hwvp_segment_tick = 0;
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

static void begin_period() {
    hwvp_current_buffer = (hwvp_current_buffer + 1) % HWVP_BUFFERS;
    HWT_trail_poly_def &fresh = find_block(0), &finished = find_block(2);
    fresh.vertex_count = fresh.index_count = fresh.own_buffers = 0;
    hwvp_player_indices[hwvp_current_buffer] = 0;
    if (finished.vertex_count) sp_fill_static_buffers(finished);  // nothing is joined to it any more
}

// ---- one trail

namespace {
struct Links {
    int32_t &previous, &current;
};

static void end_trail(const Links& links) {
    links.previous = links.current = -1;
}

struct Nozzle {
    MTT_vector place;  // in its owner's frame
    float half_width, length;
};
}  // namespace

// The picture is mirrored from period to period, so that it runs on across each join.
static void write_segment(D3DT_vertex* segment, const RNT_poly_object& owner, const Nozzle& nozzle) {
    constexpr float U[] = {57 / 255.0f, 253 / 255.0f}, V[] = {59 / 255.0f, 0.6f};
    for (int i = 0; i < VERTICES; ++i) {
        const int right = i & 1, upright = i >> 1 & 1, back = i >> 2;
        const float aside = right ? nozzle.half_width : -nozzle.half_width;
        MTT_vector p =
            nozzle.place + MTT_vector{upright ? 0 : aside, upright ? aside : 0, back ? -nozzle.length : 0};
        mt_rotate_point(p, owner.x_angle, owner.y_angle, owner.z_angle);
        p = owner.position + p;
        segment[i] = {p.x, p.y, p.z, 1, 0, 0, U[right], V[(back + hwvp_current_buffer) % 2]};
    }
}

// The newest segment stays at the nozzle, and drags the front of the one before along. When the flame has
// grown, it ends where that one does: both would shine where it reached back over it.
static void lay_trail(const Links& links, const RNT_poly_object& owner, const Nozzle& nozzle) {
    HWT_trail_poly_def& block = find_block(0);
    if (hwvp_segment_tick == 0) {
        if (is_full(block)) return end_trail(links);
        links.previous = links.current;
        links.current = block.vertex_count;
        for (const uint16_t i : INDICES) block.indices[block.index_count++] = uint16_t(links.current + i);
        block.vertex_count += VERTICES;
    }
    if (links.current == -1) return;
    D3DT_vertex* segment = block.vertices + links.current;
    write_segment(segment, owner, nozzle);
    if (links.previous == -1) return;
    D3DT_vertex* before = find_block(1).vertices + links.previous;
    const MTT_vector way = hw_det_place(before[4]) - hw_det_place(segment[4]);
    if (mt_dot_product(way, owner.heading) > 0)
        for (int i = 4; i < VERTICES; ++i) hw_set_place(segment[i], hw_det_place(before[i]));
    std::copy_n(segment + 4, 4, before);
}

// ---- who trails

static bool is_near_ground(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
           hwsh_mode_within(mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

// A flame's engine is the component before it.
static bool is_trailing(const HWSHT_ship& ship, int comp) {
    const SDSHT_ship_comp &flame = ship.ship.comps[comp], &engine = ship.ship.comps[comp - 1];
    if (flame.type < SDSH_FLAME || flame.type > SDSH_RETRO_FLAME || engine.damage >= engine.damage_limit)
        return false;
    return flame.type == SDSH_RETRO_FLAME ? ship.speed < 0 : ship.speed > 0;
}

static Nozzle det_nozzle(const HWSHT_ship& ship, int comp) {
    const SDSHT_ship_comp* comps = ship.ship.comps;
    const float half_width = comps[comp - 1].radius / 3;
    Nozzle nozzle = {
        comps[comp].position, half_width,
        4 * half_width * hwmv_det_thruster_length(ship.acceleration, ship.speed, comps[comp].type)};
    hwsh_rotate_component_point(nozzle.place, comps[hwsh_find_carrier(ship.ship, comp)],
                                ship.ship.rotor_angle);
    return nozzle;
}

static void hwvp_build_ship_trails(HWSHT_ship& ship) {
    const bool begins = hwvp_segment_tick == 0;
    if (begins && (is_near_ground(ship.mode) || is_full(find_block(0)))) return end_trails(ship);
    for (int i = 1; i < int(ship.ship.comp_count); ++i) {
        const Links links = {ship.trail_slots[i], ship.trail_slots2[i]};
        if (!begins && links.current == -1) continue;
        if (is_trailing(ship, i))
            lay_trail(links, *ship.object, det_nozzle(ship, i));
        else
            end_trail(links);
    }
}

void hwvp_build_vapour_trails() {
    constexpr float FARTHEST = 100'000;  // from the player
    UT_PERF("hwvp_build_vapour_trails");
    hwvp_segment_tick = (hwvp_segment_tick + 1) % 3;
    if (hwvp_segment_tick == 0) begin_period();

    for (HWSHT_ship& ship : std::span(hwsh_ships, HWSH_MAX_SHIPS)) {
        if (!ship.object) continue;
        if (ship.purpose != HWSH_INTRODUCTION && ship.player_distance < FARTHEST)
            hwvp_build_ship_trails(ship);
        else
            end_trails(ship);
        if (ship.user && hwvp_segment_tick == 0)
            hwvp_player_indices[hwvp_current_buffer] = find_block(0).index_count;
    }
    for (HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES)) {
        if (!missile.object.in_use) continue;
        const Links links = {missile.previous_trail, missile.current_trail};
        const float half_width = 3 * missile.weapon->thickness;
        if (mt_det_distance(missile.object.position, hwsh_ships[0].object->position) < FARTHEST)
            lay_trail(links, missile.object,
                      {{0, 0, -missile.weapon->half_size}, half_width, 28 * half_width});
        else
            end_trail(links);
    }
    if (const HWT_trail_poly_def& block = find_block(0); is_full(block)) {
        ut_diag("\nVapour Trail Vertices Exhausted -> %d", block.vertex_count);
        ut_diag("\nVapour Trail Vertex Indices Exhausted -> %d", block.index_count);
    }
}
