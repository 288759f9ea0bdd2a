#include "render/render_station.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "galaxy/star_system.h"
#include "planets/planet.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "ships/hw_station.h"
#include "structures/station/station_design.h"

// For each type of component (SDST_TOP and so on): the coarsest detail level at which it is still drawn.
static constexpr int rnst_comp_detail[16] = {3, 3, 3, 3, 1, 3, 3, 3, 1, 0, 1, 2, 2, 3, 1, 3};

// ---- one station. Its glass is drawn after everything solid: `glass` is true for the glass, and false for
// all the rest.

namespace {
// Materials of components, in the order in which they are drawn. SCREEN: a lit screen with an advertisement.
enum Material { HULL, FRAME, LEAVES, SCREEN, GLASS };
}  // namespace

// Trees are known by their type. All other materials follow from the pass, the group of components with which
// the component is drawn.
static Material det_material(const SDT_component& comp) {
    if (comp.type >= SDST_BIOSPHERE_TREE && comp.type <= SDST_LAWN_TREE) return LEAVES;
    switch (comp.pass) {
        case SDST_PASS_FRAME: return FRAME;
        case SDST_PASS_SCREEN: return SCREEN;
        case SDST_PASS_GLASS:
        case SDST_PASS_PANE: return GLASS;
        default: return HULL;
    }
}

static void set_material(Material material) {
    // Strength of the highlights. The large flat plates of stations reflect the sun all at once, so
    // highlights as strong as on ships would make whole modules white.
    constexpr float SHINE = 1 / 3.0f, GLASS_ALPHA = 0.3f;
    const bool glass = material == GLASS;
    d3d_set_material({.diffuse = {1, 1, 1, glass ? GLASS_ALPHA : 1},
                      .ambient = {1, 1, 1, 1},
                      .specular = {SHINE, SHINE, SHINE, 1},
                      .emissive = {},
                      .power = 50});
    d3d_set_render_state(D3D_LIGHTING, material != SCREEN);  // screens are as bright at night as by day
    // Hulls and screens are drawn only from the front, all other materials also from the back.
    d3d_set_render_state(D3D_CULL,
                         material == HULL || material == SCREEN ? D3D_CULL_CLOCKWISE : D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, !glass);
    rn_set_blending(glass ? D3D_BLEND_SOURCE_ALPHA : D3D_BLEND_ONE,
                    glass ? D3D_BLEND_INVERSE_SOURCE_ALPHA : D3D_BLEND_ZERO);
    d3d_set_pixel_shader(sh_shader(material == LEAVES ? SH_CUT_OUT_PS : SH_STATION_PS));
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
}

namespace {
struct Seen {  // a station that is going to be drawn
    const HWSTT_station* station;
    D3DT_matrix world;
    int detail;  // detail level, from 0 (all components) to 3
};

struct Piece {  // a component that is going to be drawn
    Material material;
    uint16_t texture, mesh;  // texture slot; row in the Poly Table
    int comp;
};
}  // namespace

// The farther the tree is from the camera, the simpler is its model.
static uint16_t det_tree_model(const Seen& seen, const SDT_component& comp) {
    const MTT_vector p = sdst_det_comp_position(comp);  // in the station
    const auto& m = seen.world.m;
    // Begins as the station's position. The loop then adds the tree's offset, turned as the station is
    // turned.
    MTT_vector in_world = {m[3][0], m[3][1], m[3][2]};
    const float offset[3] = {p.x, p.y, p.z};
    for (int i = 0; i < 3; ++i) in_world = mt_add_vector(in_world, {m[i][0], m[i][1], m[i][2]}, offset[i]);
    const float scale = mt_vector_length({m[0][0], m[0][1], m[0][2]});
    const float focal_length =
        d3d_states().transforms[D3D_PROJECTION].m[0][0] * float(d3d_states().view_port.width) / 2;
    const float distance = std::max(mt_vector_length(rn_det_view_place(in_world)), 1.0f);
    // The second argument is the size of one unit of the tree on the screen, in pixels.
    return sdst_det_tree_model(comp.mesh, scale * focal_length / distance);
}

// Returns the number of components. They are sorted by material, texture and model, because changing these
// takes time.
static int list_pieces(const Seen& seen, bool glass, Piece pieces[HWST_MAX_PARTS]) {
    const HWSTT_station& station = *seen.station;
    int count = 0;
    for (int i = 0; i < station.part_count; ++i) {
        const SDT_component& comp = station.world_parts[i];
        const Material material = det_material(comp);
        if ((material == GLASS) != glass || rnst_comp_detail[comp.type] < seen.detail) continue;
        const uint16_t mesh = material == LEAVES ? det_tree_model(seen, comp) : comp.mesh;
        if (const INT_d3d_poly_def* model = sp_find_model(mesh))
            pieces[count++] = {material, model->texture ? model->texture : station.texture, mesh, i};
    }
    std::sort(pieces, pieces + count, [](const Piece& a, const Piece& b) {
        return std::tie(a.material, a.texture, a.mesh, a.comp) <
               std::tie(b.material, b.texture, b.mesh, b.comp);
    });
    return count;
}

static void render_pieces(const Seen& seen, bool glass) {
    const HWSTT_station& station = *seen.station;
    Piece pieces[HWST_MAX_PARTS];
    const int count = list_pieces(seen, glass, pieces);
    for (int i = 0; i < count; ++i) {
        const Piece& piece = pieces[i];
        if (i == 0 || piece.material != pieces[i - 1].material) set_material(piece.material);
        d3d_set_texture(0, bm_textures[piece.texture].texture);
        const SDT_component& comp = station.world_parts[piece.comp];
        D3DT_matrix place;  // in the station
        const float scale = piece.material == LEAVES ? sdst_det_tree_scale(comp) : 1;
        d3d_create_world_matrix(sdst_det_comp_position(comp), scale, comp.x_angle, comp.y_angle, comp.z_angle,
                                place);
        d3d_set_transform(D3D_WORLD, place * seen.world);
        rn_render_poly_def(*sp_find_model(piece.mesh));
    }
}

void rnst_render_station(const HWSTT_station& station, const MTT_vector& position, int detail, float scale,
                         int32_t x, int32_t y, int32_t z) {
    const RNT_restore_states keep;
    Seen seen = {&station, {}, detail};
    d3d_create_world_matrix(position, scale, x, y, z, seen.world);
    for (const bool glass : {false, true}) render_pieces(seen, glass);
    d3d_set_material(keep.before.material);
}

// ---- the scene

static Seen seen_stations[HWST_MAX_STATIONS];
static int seen_count;

// Returns whether the body hides the station, or a part of it.
static bool hides(const PLT_planet& body, const HWSTT_station& station) {
    const MTT_vector to_station = station.position - sc_camera_pos;
    const MTT_vector to_body = body.object->position - sc_camera_pos;
    // Which point of the line from the camera to the station is nearest to the body: 0 is the camera, 1 the
    // station.
    const double share = mt_dot_product(to_body, to_station) / mt_dot_product(to_station, to_station);
    if (share <= 0 || share >= 1) return false;
    // The lines from the camera to the station form a cone. This is its radius where it passes the body.
    const double cone_radius = share * station.radius;
    return mt_vector_length(mt_add_vector(to_body, to_station, -share)) < body.radius + cone_radius;
}

// Each body clears the depth buffer, so only the nearest one is in it when stations are drawn. The depth test
// hides the stations behind this body. A station behind any other body must be left out, or it would appear
// in front of the body.
static bool is_hidden_by_body(const HWSTT_station& station, const PLT_planet* nearest_body) {
    for (const PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count)))
        if (&body != nearest_body && body.object && hides(body, station)) return true;
    return false;
}

// Returns the detail level for drawing the station, or -1 if the camera doesn't see it.
static int det_detail(const HWSTT_station& station, const PLT_planet* nearest_body) {
    // At this distance, the station's radius is half a pixel.
    const double farthest = 2.0 * station.radius * rn_view.focal_length;
    if (mt_det_distance(sc_camera_pos, station.position) > farthest) return -1;
    RNT_poly_object object;
    object.position = station.position;
    RNT_cull_object seen = {};
    seen.object = &object;
    seen.radius = 2 * station.radius;  // so that stations stay visible at twice the distance of other objects
    scpj_project(seen);
    if (seen.culled || is_hidden_by_body(station, nearest_body)) return -1;
    const float pixel_radius = seen.screen_radius / 2;  // because seen.radius is doubled above
    return pixel_radius < 20 ? 3 : pixel_radius < 60 ? 2 : pixel_radius < 200 ? 1 : 0;
}

static void render_seen_stations(bool glass) {
    if (!seen_count) return;
    const RNT_restore_states at_end;
    constexpr uint8_t NIGHT = 0x60;  // least ambient light, so that stations never become completely dark
    uint32_t ambient = 0;
    for (const uint8_t channel : rn_ambient_colour) ambient = ambient << 8 | std::max(channel, NIGHT);
    rnsh_set_shade(ambient);
    d3d_set_render_state(D3D_SPECULAR, 1);
    rn_set_sun_light(1, 1);
    d3d_enable_light(true);
    for (int i = 0; i < seen_count; ++i) render_pieces(seen_stations[i], glass);
    rn_set_plain_material();
}

void rnst_render_stations() {
    UT_PERF("rnst_render_stations");
    seen_count = 0;
    const PLT_planet* nearest_body = pl_find_nearest_body(sc_camera_pos);
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) {
        const HWSTT_station& station = hwst_stations[i];
        const int detail = station.in_use ? det_detail(station, nearest_body) : -1;
        if (detail < 0) continue;
        Seen& seen = seen_stations[seen_count++];
        seen = {&station, {}, detail};
        d3d_create_world_matrix(station.position, 1, station.x_angle, station.y_angle, station.z_angle,
                                seen.world);
    }
    render_seen_stations(false);
}

void rnst_render_glass() {
    render_seen_stations(true);
    seen_count = 0;
}
