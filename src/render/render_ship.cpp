#include "render/render_ship.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "render/projection.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_lights.h"
#include "ships/roles/hw_ship_salvage.h"

// ---- flames. They are collected while ships and missiles are drawn, and drawn after everything solid.

namespace {
struct Flame {
    const INT_d3d_poly_def* model;
    D3DT_matrix world;
};
}  // namespace
static constexpr int MAX_FLAMES = 3'000;
static Flame flames[MAX_FLAMES];
static int flame_count;

void rnsh_add_flame(int32_t mesh, const D3DT_matrix& place, float scale, float length) {
    constexpr float LONGEST = 4;
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(mesh));
    if (!model || flame_count == MAX_FLAMES) return;
    Flame& flame = flames[flame_count++];
    flame = {model, place};
    // The model of a flame is 1 unit wide.
    const float width = 2 * scale, sizes[3] = {width, width, std::min(fabsf(length), LONGEST) * scale};
    for (int i = 0; i < 3; ++i)
        for (int k = 0; k < 3; ++k) flame.world.m[i][k] *= sizes[i];
}

// The light shines from the camera, so flames are darker where their surface turns away from the camera, and
// have no hard edges.
static void set_flame_light(const MTT_vector& eye) {
    d3d_set_light(d3d_make_point_light(eye, 1, 0));
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_SPECULAR, 0);
}

// Returns how bright a flame must be drawn: 1 if the camera sees it from the side, up to 3.5 if the camera
// looks along it, because it would look too dark then. The brightness changes in steps of a quarter.
static float det_brightness(const D3DT_matrix& world, const MTT_vector& eye) {
    const float *along = world.m[2], *at = world.m[3];  // the flame's direction and position in the world
    const MTT_vector axis = {along[0], along[1], along[2]};
    const MTT_vector away = {at[0] - eye.x, at[1] - eye.y, at[2] - eye.z};
    MTT_vector across;
    mt_cross_product(axis, away, across);
    const double lengths = double(mt_vector_length(axis)) * mt_vector_length(away);
    // Sine of the angle between the flame and the line of sight
    const double sine = lengths > 0 ? mt_vector_length(across) / lengths : 1;
    return float(int(2 + 2 / std::max(sine, 1 / 6.0))) / 4;
}

static void render_flame(int index, const MTT_vector& eye) {
    Flame& flame = flames[index];
    const float brightness = det_brightness(flame.world, eye);
    static int32_t flicker;  // an angle: its sine decides the size
    // The steps differ from flame to flame, so that the flames don't flicker together.
    flicker = mt_wrap_angle(flicker + 67'000 + index % 7 * 31'000);
    const float size = 1 + in_sin_table[flicker] / 20;  // 0.95 to 1.05
    // The flame's own matrix may change, because it isn't needed after the flame is drawn.
    for (int row = 0; row < 3; ++row)
        for (int k = 0; k < 3; ++k) flame.world.m[row][k] *= size;
    d3d_set_material({.diffuse = {brightness, brightness, brightness, 1},
                      .ambient = {},
                      .specular = {},
                      .emissive = {},
                      .power = 1});
    d3d_set_texture(0, bm_textures[flame.model->texture].texture);
    d3d_set_transform(D3D_WORLD, flame.world);
    rn_render_poly_def(*flame.model);
}

void rnsh_render_flames(FRCLT_side side) {
    if (!flame_count) return;
    const RNT_restore_states keep;
    const MTT_vector eye = rn_det_eye();
    set_flame_light(eye);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    d3d_set_render_state(D3D_FOG, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    int waiting = 0;  // number of flames that stay in the list
    for (int i = 0; i < flame_count; ++i) {
        const float* place = flames[i].world.m[3];
        if (frcl_is_on_side({place[0], place[1], place[2]}, side))
            render_flame(i, eye);
        else
            flames[waiting++] = flames[i];
    }
    d3d_set_light(keep.before.light);
    flame_count = waiting;
}

// ---- hulls

namespace {
struct Piece {              // a component that is going to be drawn
    int32_t texture, mesh;  // texture slot; row in the Poly Table
    int comp;
    const INT_d3d_poly_def* model;
};
}  // namespace

// Draws a blue glow over a model that has already been drawn.
static void render_mark(const INT_d3d_poly_def& model) {
    d3d_set_texture(0, nullptr);
    d3d_set_material(
        {.diffuse = {}, .ambient = {}, .specular = {}, .emissive = {0.1f, 0.45f, 0.5f, 1}, .power = 1});
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    rn_render_poly_def(model);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
    rn_set_plain_material();
}

// Draws all components but the flames, and returns their number. `places` has the world matrix of each
// component. Leaves out components smaller than `least_radius`. The component with the index `marked` glows,
// -1 for none. If it is destroyed, only its glow is drawn.
static int render_hull(const SDSHT_ship& ship, const D3DT_matrix* places, float least_radius, int marked) {
    Piece pieces[SDSH_MAX_COMPS];
    int count = 0;
    for (int i = 0; i < int(ship.comp_count); ++i) {
        const SDSHT_ship_comp& comp = ship.comps[i];
        const bool destroyed = comp.damage >= comp.damage_limit;
        if (comp.type >= SDSH_FLAME || (destroyed && i != marked) || comp.radius < least_radius) continue;
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
        // The ship's skin covers the hull. Engines and weapons have textures of their own.
        if (model)
            pieces[count++] = {comp.type < SDSH_ENGINE ? ship.skin : model->texture, comp.mesh, i, model};
    }
    // Sort by texture and model, because changing these takes time.
    std::sort(pieces, pieces + count, [](const Piece& a, const Piece& b) {
        return std::tie(a.texture, a.mesh, a.comp) < std::tie(b.texture, b.mesh, b.comp);
    });
    for (int i = 0; i < count; ++i) {
        const Piece& piece = pieces[i];
        const bool textured = piece.texture > 0 && piece.texture < BM_MAX_TEXTURES;
        d3d_set_texture(0, textured ? bm_textures[piece.texture].texture : nullptr);
        d3d_set_transform(D3D_WORLD, places[piece.comp]);
        const SDSHT_ship_comp& comp = ship.comps[piece.comp];
        if (comp.damage < comp.damage_limit) rn_render_poly_def(*piece.model);
        if (piece.comp == marked) render_mark(*piece.model);
    }
    return count;
}

// ---- ships

namespace {
struct Options {                        // how to draw a ship
    float acceleration = 0, speed = 0;  // of the ship; the length of its flames depends on them
    float least_radius = 0;             // smaller components are left out
    int marked = -1;                    // index of the component that glows, -1 none
};
}  // namespace

// Draws the ship's components, and adds a flame for each working engine. Returns whether any component was
// drawn.
static bool render_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x_angle, int32_t y_angle,
                        int32_t z_angle, const Options& options) {
    D3DT_matrix places[SDSH_MAX_COMPS], world;
    // First `places` has the components' places in the ship, and after the loop those in the world.
    hwsh_det_comp_places(ship, places);
    d3d_create_world_matrix(position, 1, x_angle, y_angle, z_angle, world);
    for (int i = 0; i < int(ship.comp_count); ++i) {
        places[i] = places[i] * world;
        const float* place = places[i].m[3];
        ship.comps[i].world_position = {place[0], place[1], place[2]};
    }
    const int drawn = render_hull(ship, places, options.least_radius, options.marked);
    // In the list of components, each flame comes directly after its engine.
    for (int i = 1; i < int(ship.comp_count); ++i) {
        const SDSHT_ship_comp &comp = ship.comps[i], &engine = ship.comps[i - 1];
        if (comp.type < SDSH_FLAME || engine.damage >= engine.damage_limit) continue;
        // 0 if the engine is off
        const float length = hwmv_det_thruster_length(options.acceleration, options.speed, comp.type);
        if (length != 0 && comp.scale >= options.least_radius)  // comp.scale is half the flame's width
            rnsh_add_flame(comp.mesh, places[i], comp.scale, length);
    }
    return drawn > 0;
}

static void set_hull_states() {
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    // The left edge of a skin runs along the top of the hull. Without clamping, the colours of the skin's
    // right edge would show on the top, too.
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
    rn_set_plain_material();
}

void rnsh_render_comp_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           float acceleration, float speed) {
    const RNT_restore_states at_end;
    set_hull_states();
    render_ship(ship, position, x, y, z, {.acceleration = acceleration, .speed = speed});
    rnsh_render_flames();
}

void rnsh_render_info_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           int marked) {
    const RNT_restore_states at_end;
    set_hull_states();
    static bool had_model = true;  // so that a missing model is logged once, not in every frame
    // If nothing was drawn because all components are destroyed, that isn't an error.
    const bool has_model = render_ship(ship, position, x, y, z, {.marked = marked}) ||
                           (ship.comp_count > 0 && sp_find_model(uint16_t(ship.comps[0].mesh)));
    if (!has_model && had_model) UT_ERROR("Rendering Ship - No Poly %d", ship.comps[0].mesh);
    had_model = has_model;
}

// ---- the scene

// The weak light on the shaded sides of hulls. Its direction is stored as a direction in the world, because
// the pictures for reflections have cameras of their own but must show the same light.
static struct {
    MTT_vector from = {0, -1, 0};  // unit vector towards the light
    float strength = 0;
} shade_light;

// The light is stronger when the camera looks towards the sun, because then only shaded sides are visible.
void rnsh_aim_shade_light() {
    // In the camera's frame: to the left, up, and back
    constexpr float TO_LIGHT[3] = {-0.52f, -0.62f, -0.59f};
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    float in_world[3] = {};  // TO_LIGHT, along the world's axes
    for (int i = 0; i < 3; ++i)
        for (int k = 0; k < 3; ++k) in_world[i] += m[i][k] * TO_LIGHT[k];
    shade_light.from = {in_world[0], in_world[1], in_world[2]};
    // Cosine of the angle between the camera's direction and the sun
    const float ahead = mt_unit_vector(rn_det_view_place(rn_sun_position)).z;
    shade_light.strength = std::lerp(0.9f, 1.25f, float(mt_smooth_step(-0.5, 1, ahead)));
}

void rnsh_set_shade(uint32_t ambient) {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    const float from[3] = {shade_light.from.x, shade_light.from.y, shade_light.from.z};
    // Row 0: direction towards shade_light in the camera's frame, and its strength. Row 1: what the sky adds
    // to the ambient light.
    float constants[2][4] = {{0, 0, 0, shade_light.strength}};
    for (int k = 0; k < 3; ++k) {
        for (int i = 0; i < 3; ++i) constants[0][k] += from[i] * m[i][k];
        constants[1][k] = rn_ambient_from_sky[k];
    }
    d3d_set_vertex_constants(0, constants[0], 2);
    d3d_set_vertex_shader(sh_shader(SH_HULL_VS));
    d3d_set_render_state(D3D_AMBIENT, ambient);
}

void rnsh_set_sunlit_hull_states() {
    set_hull_states();
    rn_set_sun_light(1, 1);
    d3d_enable_light(true);
    rnsh_set_shade(uint32_t(rn_ambient_colour[0]) << 16 | uint32_t(rn_ambient_colour[1]) << 8 |
                   rn_ambient_colour[2]);
}

// Sets `seen` to where the camera sees the hull of this ship. Returns false if the ship and its flames are
// outside the view, or if the camera is inside the ship, for example in its cockpit.
static bool locate_hull(int slot, RNT_cull_object& seen) {
    const HWSHT_ship& ship = hwsh_ships[slot];
    seen = {};
    seen.object = ship.object;
    seen.type = RN_SHIP;
    seen.slot = slot;
    seen.radius = 2 * ship.radius;  // with the flames, which may be visible when the hull isn't
    scpj_project(seen);
    const bool inside = mt_vector_length(seen.view) < ship.radius / 8;
    seen.radius /= 2;
    seen.screen_radius /= 2;
    return !seen.culled && !inside;
}

void rnsh_render_ships() {
    UT_PERF("rnsh_render_ships");
    const RNT_restore_states at_end;
    rnsh_set_sunlit_hull_states();
    d3d_set_render_state(D3D_REFLECTION, 255 / 6);  // a sixth of the colour is reflected
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        HWSHT_ship& ship = hwsh_ships[i];
        if (!ship.object || !ship.object->in_use) continue;
        RNT_cull_object seen;
        if (!locate_hull(i, seen)) continue;
        scpj_add_mouse_sel_object(seen);
        constexpr float SMALLEST = 0.5f;  // pixels: smaller components are left out
        const RNT_poly_object& o = *ship.object;
        render_ship(ship.ship, o.position, o.x_angle, o.y_angle, o.z_angle,
                    {.acceleration = ship.acceleration,
                     .speed = ship.speed,
                     .least_radius = SMALLEST * seen.radius / seen.screen_radius});
    }
}

// ---- lights and beams

static void set_glow_states(float strength) {
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    d3d_set_render_state(D3D_LIGHTING, 1);  // for the material's own glow; no light is reflected
    d3d_set_render_state(D3D_SPECULAR, 0);
    d3d_set_material({.diffuse = {0, 0, 0, 1},
                      .ambient = {},
                      .specular = {},
                      .emissive = {strength, strength, strength, 1},
                      .power = 1});
    d3d_set_render_state(D3D_FOG, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
}

static void render_police_lights(const HWSHT_ship& ship) {
    const RNT_restore_states at_end;
    set_glow_states(0.5f);  // half as bright as the texture
    const RNT_poly_object& o = *ship.object;
    D3DT_matrix cone_in_ship, ship_in_world;
    d3d_create_world_matrix(o.position, 1, o.x_angle, o.y_angle, o.z_angle, ship_in_world);
    // For each of the two turning cones of light: the row of its model, and its angle from the first cone
    for (const auto& [row, lead] : {std::pair{hwshpl_police_lights, 0}, {hwshpl_police_lights2, MT_TURN / 4}})
        if (const INT_d3d_poly_def* model = sp_find_model(row)) {
            const int32_t angle = mt_wrap_angle(ship.lights_angle + lead);
            d3d_create_world_matrix({}, 1.5f * ship.radius, 0, angle, 0, cone_in_ship);
            d3d_set_transform(D3D_WORLD, cone_in_ship * ship_in_world);
            d3d_set_texture(0, bm_textures[model->texture].texture);
            rn_render_poly_def(*model);
        }
}

void rnsh_render_police_lights(FRCLT_side side) {
    for (const HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || !ship.object->in_use || !hwsh_shows_police_lights(ship)) continue;
        RNT_cull_object seen = {};
        seen.object = ship.object;
        seen.radius = 2 * ship.radius;
        scpj_project(seen);
        if (!seen.culled && frcl_is_on_side(ship.object->position, side)) render_police_lights(ship);
    }
}

// The beam consists of rings that move from the tug to the wreck and get larger on their way.
static void render_tractor_beam(const HWSHT_ship& tug, const INT_d3d_poly_def& ring) {
    constexpr int RINGS = 5;
    constexpr int STEPS = 100;  // ticks that a ring takes from the tug to the wreck
    const HWSHT_ship& wreck = hwsh_ships[tug.tractor.wreck];
    const RNT_poly_object& o = *tug.object;
    // Until the tug has caught the wreck, the beam ends at the point where the tug will hold the wreck.
    const MTT_vector end =
        hwshsv_is_towing(tug) && wreck.object ? wreck.object->position : hwshsv_det_towing_point(tug);
    const RNT_restore_states at_end;
    set_glow_states(std::min(float(tug.tractor.ticks) / HWSHSV_FULL_STRENGTH, 1.0f));
    d3d_set_texture(0, bm_textures[ring.texture].texture);
    const MTT_vector eye = rn_det_eye();
    for (int i = 0; i < RINGS; ++i) {
        // Position of the ring between the tug (0) and the wreck (1)
        const float share = float((i * STEPS / RINGS + tug.tractor.ticks) % STEPS) / STEPS;
        const MTT_vector middle = mt_mix_vectors(o.position, end, share);
        const float radius = (0.2f + 0.8f * share) * wreck.radius;
        // In the cockpit of the tug or the wreck, the camera is inside the beam. Leave out a ring that lies
        // around the camera, because it would cover the view.
        if (mt_det_distance(middle, eye) < radius) continue;
        D3DT_matrix world;
        d3d_create_world_matrix(middle, radius, o.x_angle, o.y_angle, o.z_angle, world);
        d3d_set_transform(D3D_WORLD, world);
        rn_render_poly_def(ring);
    }
}

void rnsh_render_tractor_beams(FRCLT_side side) {
    const INT_d3d_poly_def* ring = sp_find_model(hwshsv_tractor_beam);
    if (!ring) return;
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && ship.tractor.state != HWSHSV_OFF && !ship.far &&
            frcl_is_on_side(ship.object->position, side))
            render_tractor_beam(ship, *ring);
}
