#include "render/render_weapons.h"

#include <algorithm>
#include <span>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/trails.h"

// Returns a z coordinate in the model's frame.
static float det_rear_end(const INT_d3d_poly_def& model) {
    float rear = 0;
    for (int i = 0; i < model.vertex_count; ++i) rear = std::min(rear, model.vertices[i].z);
    return rear;
}

void rnwp_render_missiles() {
    constexpr float FLAME_LENGTH = 2;
    const RNT_restore_states at_end;
    rnsh_set_sunlit_hull_states();
    for (HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES)) {
        RNT_poly_object& o = missile.object;
        const INT_d3d_poly_def* model = o.in_use ? sp_find_model(o.model) : nullptr;
        if (!model) continue;
        RNT_cull_object seen = {};
        seen.object = &o;
        // Twice the missile's size, because the flame may be visible when the missile isn't.
        seen.radius = 2 * missile.weapon->size;
        scpj_project(seen);
        if (seen.culled) continue;
        rn_render_poly(o);
        D3DT_matrix flame_place;
        d3d_create_world_matrix(rn_det_place(o, {0, 0, det_rear_end(*model)}), 1, o.x_angle, o.y_angle,
                                o.z_angle, flame_place);
        // The flame has the same model as the engine flames of the ship that fired the missile.
        rnsh_add_flame(missile.shooter->ship.flame_rows[0], flame_place, missile.weapon->thickness,
                       FLAME_LENGTH);
    }
}

// ---- what glows

static void set_brightness(float brightness) {
    d3d_set_material({.diffuse = {0, 0, 0, 1},
                      .ambient = {},
                      .specular = {},
                      .emissive = {brightness, brightness, brightness, 1},
                      .power = 1});
}

// `destination` is the blending factor for the colours that are in the picture already (D3D_BLEND_*).
static void set_glow_states(uint32_t destination) {
    rn_set_blending(D3D_BLEND_ONE, destination);
    for (const uint32_t off : {D3D_SPECULAR, D3D_FOG, D3D_DEPTH_WRITE}) d3d_set_render_state(off, 0);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_transform(D3D_WORLD, {});
}

static void render_model(const INT_d3d_poly_def& model) {
    if (!model.vertex_count) return;
    d3d_set_texture(0, bm_textures[model.texture].texture);
    rn_render_poly_def(model);
}

// Draws a block, a model of many equal pieces, such as shots: all pieces, or only those behind or in front of
// the clouds (`side`). Each piece has `piece_indices` vertex indices. Drawing begins at the index `start`.
static void render_block(const HWT_trail_poly_def& block, int piece_indices, FRCLT_side side, int start = 0) {
    if (side == FRCL_EITHER_SIDE && !start) return render_model(block);
    // Whether the piece that begins at the index `first` lies on the chosen side of the clouds
    const auto is_due = [&](int first) {
        // A piece counts as being where its third corner is: for a laser beam, at the gun's muzzle.
        const uint16_t corner = block.indices[first + 2];
        return frcl_is_on_side(hw_det_place(block.vertices[corner]), side);
    };
    // To save time, draw pieces that follow each other in the block with one call.
    D3DT_buffer *vertices = nullptr, *indices;
    for (int first = start, end; first < block.index_count; first = end) {
        end = first + piece_indices;
        if (!is_due(first)) continue;
        while (end < block.index_count && is_due(end)) end += piece_indices;
        if (!vertices && sp_det_buffers(block, vertices, indices)) return;  // an error was logged
        d3d_set_texture(0, bm_textures[block.texture].texture);
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, first, end - first);
    }
}

// If the camera looks aside or back from the middle of the player's ship, the ship's own trails would fill
// the view.
static bool is_in_midst_of_own_trails() {
    const RNT_poly_object* ship = hwsh_player().object;
    if (!ship || mt_det_distance(sc_camera_pos, ship->position) > 0) return false;
    const int32_t ahead[] = {ship->x_angle, ship->y_angle, ship->z_angle};
    return !std::ranges::equal(sc_camera_angles, ahead);
}

// All segments of the same age are in one block. The older a block, the fainter it is drawn.
void rnsh_render_vapour_trails(FRCLT_side side) {
    // Brightness of the newest segments; brighter ones would hide the engines' flames.
    constexpr float NEWEST = 0.15f;
    UT_PERF("rnsh_render_vapour_trails");
    const RNT_restore_states at_end;
    set_glow_states(D3D_BLEND_INVERSE_SOURCE_COLOUR);
    const bool hide_own_trails = is_in_midst_of_own_trails();
    for (int age = 0; age < HWVP_BUFFERS; ++age) {
        set_brightness(NEWEST * float(HWVP_BUFFERS - age) / HWVP_BUFFERS);
        // The blocks of segments are used in turn: this block lies `age` places before the newest.
        const int block = (hwvp_current_buffer + HWVP_BUFFERS - age) % HWVP_BUFFERS;
        // Each block begins with the trails of the player's ship.
        const int start = hide_own_trails ? hwvp_player_indices[block] : 0;
        render_block(hwvp_trail_poly_defs[block], HWVP_INDICES, side, start);
    }
    rn_set_plain_material();
}

// The ribbons begin at the origin and lead along the z axis. They are 1 unit wide at the origin, and
// `end_width` units wide at their other end.
static void render_crossed_ribbons(float length, float end_width) {
    // Each ribbon is two triangles with four corners: 0 and 1 at the origin, 2 and 3 at the other end. u is 0
    // or 1 at the two sides of the ribbon, and v is 0 at the origin and 1 at the other end.
    D3DT_vertex corners[12], *next = corners;
    for (const bool upright : {false, true})
        for (const int corner : {0, 1, 2, 2, 1, 3}) {
            const float u = float(corner & 1), v = float(corner >> 1);
            const float aside = (u - 0.5f) * (v > 0 ? end_width : 1);
            *next++ = {.x = upright ? 0 : aside,
                       .y = upright ? aside : 0,
                       .z = v * length,
                       .nx = 0,
                       .ny = 0,
                       .nz = 1,
                       .u = u,
                       .v = v};
        }
    d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, corners, int(std::size(corners)));
}

// The beam with which a debris collector pulls a piece of debris leads from the collector's mount to the
// piece.
static void render_collector_beam(const HWEXT_debris& debris) {
    const HWSHT_ship& ship = *debris.collector;
    const SDSHWPT_weapon_pos& mount = ship.ship.mounts[debris.collector_mount];
    if (!ship.object || hwgn_det_weapon_kind(mount) != HWGN_COLLECTOR) return;  // ship or collector is gone
    const MTT_vector from = hwsh_det_world_point(ship, mount.position);
    const MTT_vector to_debris = debris.object.position - from;
    // The beam's own frame begins at the mount, and its z axis points at the piece of debris.
    int32_t x_angle, y_angle, z_angle;
    mt_det_vector_angles(to_debris, nullptr, x_angle, y_angle, z_angle);
    D3DT_matrix world;
    d3d_create_world_matrix(from, 1, x_angle, y_angle, z_angle, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, bm_textures[BM_PLASMA_BEAM_SLOT].texture);
    render_crossed_ribbons(mt_vector_length(to_debris), hwgnbm_beam_defs[mount.weapon].size);
}

template <typename Shot>
static void render_shots(const HWGNT_pool<Shot>& pool, FRCLT_side side) {
    render_block(pool.block, pool.indices, side);
}

void rnwp_render_gun_fire(FRCLT_side side) {
    UT_PERF("rnwp_render_gun_fire");
    const RNT_restore_states at_end;
    set_glow_states(D3D_BLEND_ONE);
    d3d_set_render_state(D3D_LIGHTING, 0);  // shots and beams are as bright as their texture
    render_shots(hwgnrg_rail_gun_fire, side);
    render_shots(hwgnbm_beam_gun_fire, side);
    render_shots(hwgnls_laser_gun_fire, side);
    for (const HWBMT_beam& beam : hwbm_beams) {
        if (!beam.object || !frcl_is_on_side(beam.object->position, side)) continue;
        rn_set_poly_world_transform(*beam.object);
        render_model(*sp_find_model(beam.object->model));
    }
    for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (debris.type && debris.pull_state && frcl_is_on_side(debris.object.position, side))
            render_collector_beam(debris);
}
