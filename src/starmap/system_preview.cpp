#include "starmap/system_preview.h"

#include <algorithm>
#include <utility>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/painted_slots.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "planets/atmosphere.h"
#include "planets/near_planet.h"
#include "planets/planet.h"
#include "planets/planet_texture.h"
#include "planets/ring.h"
#include "render/render.h"
#include "starmap/life_pages.h"
#include "ui/win_util.h"

constexpr int CHOSEN_EDGE = 512;  // width and height of the texture for the body that the player has chosen
static const MTT_vector SUN = {100'000, 0, 0};  // the light shines from the right

// A window shows small pictures of all bodies of the system in a row, and a large picture of the body that
// the player has chosen.
int gl_sel_body;
static RNT_poly_object objects[SL_MAX_BODIES], airs[SL_MAX_BODIES];  // for the small pictures of all bodies
// For the large picture of the chosen body: the body and its air. Only solid bodies use them.
static RNT_poly_object chosen_object, chosen_air;
// true while the player chooses a nebula in the system editor. The large picture then shows a ball with the
// nebula's texture.
static bool nebula_shown;

uint16_t gl_ball_model = INT_NO_MODEL, gl_ball_air = INT_NO_MODEL;
// Rows in the Poly Table of the models of the sun, the gas giants and their rings. When another system is
// shown, its models replace these.
static uint16_t large_models[SL_MAX_BODIES], ring_models[SL_MAX_BODIES];

static bool is_large(const PLT_planet& body) {
    return pl_is_sun(body.type) || pl_is_gas_giant(body.type);
}

// The model of a gas giant is a smooth ball with air. So this function builds a gas giant. For this it
// borrows the first record of gl_planets, which holds no system yet.
void gl_create_map_models() {
    // No system has been shown yet, so there are no models to replace.
    std::fill_n(large_models, SL_MAX_BODIES, INT_NO_MODEL);
    std::fill_n(ring_models, SL_MAX_BODIES, INT_NO_MODEL);
    PLT_planet& body = gl_planets[0];
    pl_clear_planet(body);
    body.star_index = gl_sol_index;
    body.body_id = 1;
    body.type = 0;          // a gas giant
    body.radius = 100'000;  // any radius will do, because each view chooses a distance that fits
    body.texture_slot = BM_PREVIEW_BODIES.first;
    body.object = &objects[0];
    pl_generate_planet_structure(body);
    gl_ball_model = objects[0].model;
    body.atmos_object = &airs[0];
    if (plat_create_planet_atmos(body) == 0) gl_ball_air = airs[0].model;
    pl_clear_planet(body);
}

// The body is the n-th large body of its system: the sun or a gas giant. In the Poly Table, it replaces the
// n-th large body of the previous system.
static void build_large_body(PLT_planet& body, int n) {
    body.object->model = large_models[n];
    body.model_slot = ring_models[n];
    pl_generate_planet_structure(body);
    large_models[n] = body.object->model;
    ring_models[n] = body.model_slot;
}

static void set_texture_size(int slot, int edge) {
    BMT_texture& texture = bm_textures[slot];
    if (texture.width != edge) txut_create_texture_map(edge, edge, BM_NO_PIXELS, TX_NO_TEXTURE, texture);
}

// In the small pictures all solid bodies have the model of the same smooth ball. So this function only makes
// the body's texture and the colour of its air.
static void build_small_body(PLT_planet& body, RNT_poly_object& air) {
    pltx_create_system_texts(&body, 1);
    if (!pl_has_air(body)) return;
    plat_det_atmos_colour(body);
    body.atmos_object = &air;
}

void gl_load_preview(int star) {
    UT_TRACE("Generating Planetary System");
    sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count,
                             sl_entry_seconds, SL_PREVIEW);
    gl_sel_body = 0;
    UT_TRACE("Generating Planet Polygons");
    gl_build_preview_models();
    UT_TRACE("Leaving Planetary System");
}

static void replace_unknown_type(PLT_planet& body) {
    if (is_large(body) || pl_is_rock(body.type) || body.type == PL_LIFE || pl_is_desert(body.type)) return;
    UT_ERROR("Unrecognised Planet Type %d", body.type);
    body.type = PL_RED_ROCK;
}

// `large_bodies` counts the suns and gas giants that have been built.
static void build_preview_model(int n, int& large_bodies) {
    constexpr int SUN_EDGE = 256, GIANT_EDGE = 128, BALL_EDGE = 64;  // pixels
    PLT_planet& body = gl_planets[n];
    objects[n] = airs[n] = {};
    body.object = &objects[n];
    body.atmos_object = nullptr;
    body.texture_slot = BM_PREVIEW_BODIES.first + n;
    set_texture_size(body.texture_slot, n == 0 ? SUN_EDGE : is_large(body) ? GIANT_EDGE : BALL_EDGE);
    if (is_large(body))
        build_large_body(body, large_bodies++);
    else
        build_small_body(body, airs[n]);
    objects[n].texture = uint16_t(body.texture_slot);
}

void gl_build_preview_models() {
    // Record 1 is for the body that is chosen on the map. Clearing it stops the painting of a finer texture
    // for a body of the previous system.
    plnr_near_planets[1] = {};
    int large_bodies = 0;
    for (int i = 0; i < gl_planet_count; ++i) {
        replace_unknown_type(gl_planets[i]);
        build_preview_model(i, large_bodies);
    }
    plrg_copy_ring_text();  // sends the painted rings to the graphics device
}

void gl_choose_preview_body(int n) {
    // The model is built from a copy of the body's record: building it removes cities, towns and volcanoes
    // from the record if there is no room for them on the ground, and the system editor would then save the
    // body without them. The copy is `static` only because it is large.
    static PLT_planet body;
    gl_sel_body = n;
    nebula_shown = false;
    body = gl_planets[n];
    body.texture_slot = BM_CHOSEN_BODY;
    set_texture_size(BM_CHOSEN_BODY, CHOSEN_EDGE);
    // The sun and gas giants have their model already, and only need a larger texture.
    if (is_large(body)) return pltx_create_system_texts(&body, 1);
    chosen_air.in_use = 0;  // until the body gets air
    body.object = &chosen_object;
    body.atmos_object = &chosen_air;
    pl_generate_planet_structure(body);
    plnr_show_on_map(body);  // a finer texture is painted in the next frames
}

void gl_show_preview_nebula(const TXT_template& nebula, int32_t seed) {
    set_texture_size(BM_CHOSEN_BODY, CHOSEN_EDGE);
    txut_create_text_map(nebula, bm_textures[BM_CHOSEN_BODY], seed);
    nebula_shown = true;
}

// ---- drawing

int gl_draw_preview_strip(int x, int y) {
    return gl_draw_body_strip(gl_planets, gl_planet_count, gl_preview_sun.colour, SUN, x, y);
}

// The ball is drawn twice, and the light of both pictures adds up, because the textures of nebulae are dark.
static void draw_nebula_ball(PLT_planet& body, int32_t angle) {
    body.object->model = gl_ball_model;
    constexpr double ROOM = 1.2;
    RNT_poly_object ball = gl_place_body_alone(body, *body.object, ROOM, angle, 0);
    ball.mode = RN_KEEP;  // the renderer keeps the blending that is set below
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_SPECULAR, 0);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    // This material shines by itself, so the ball has no night side.
    d3d_set_material(
        {.diffuse = {0, 0, 0, 1}, .ambient = {}, .specular = {}, .emissive = {1, 1, 1, 1}, .power = 50});
    for (const uint32_t background : {D3D_BLEND_ZERO, D3D_BLEND_ONE}) {
        rn_set_blending(D3D_BLEND_ONE, background);
        rn_render_poly(ball);
    }
}

static void draw_for_page(PLT_planet& body, GLT_page page, int32_t angle) {
    // With a room of 1, a ring nearly fills the width of the view.
    const double room = pl_is_sun(body.type) ? 1.2 : body.ring ? 1 : 1.15;
    constexpr double BACKDROP_ROOM = 0.9;  // behind a plant or animal, the planet is larger than the view
    constexpr int32_t TILT = 30'000;       // thousandths of a degree
    if (nebula_shown)
        draw_nebula_ball(body, angle);
    else if (page == GL_PAGE_BODY)
        gl_draw_body_alone(body, gl_preview_sun.colour, room, angle, pl_is_sun(body.type) ? 0 : TILT);
    else
        gl_draw_backdrop_planet(body, BACKDROP_ROOM);
    if (page == GL_PAGE_FLORA) gl_draw_plant(angle);
    if (page == GL_PAGE_FAUNA) gl_draw_animal(angle);
}

void gl_draw_preview_body(int x, int y, GLT_page page, const int32_t* held_angle) {
    constexpr int32_t STEP = 1'000;  // thousandths of a degree
    static int32_t angle;
    angle = (held_angle ? *held_angle : angle + STEP) % MT_TURN;
    const WNT_view view =
        gl_start_body_view(x + GL_LARGE_VIEW_GAP, y + GL_LARGE_VIEW_GAP, GL_LARGE_VIEW, SUN);
    if (view.port.width == 0) return;

    PLT_planet& body = gl_planets[gl_sel_body];
    // The body's record has the model and texture for its small picture. Until the end of this function,
    // replace them by those for the large picture. The sun and gas giants have one model for both.
    const bool one_model = is_large(body);
    RNT_poly_object object = one_model ? *body.object : chosen_object;
    object.texture = BM_CHOSEN_BODY;
    const GLT_use_drawables drawables(body, &object, !one_model && chosen_air.in_use ? &chosen_air : nullptr);
    const int small_texture = std::exchange(body.texture_slot, BM_CHOSEN_BODY);

    draw_for_page(body, page, angle);
    if (page != GL_PAGE_BODY) gl_frame_view(view);
    body.texture_slot = small_texture;
}
