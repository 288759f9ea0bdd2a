#include "surface/fractal_wave.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "planets/planet.h"
#include "planets/planet_solid.h"
#include "render/projection.h"
#include "render/render.h"
#include "surface/drawing/fractal_land.h"
#include "surface/drawing/fractal_render.h"
#include "surface/drawing/shore.h"
#include "surface/fractal.h"

constexpr int STRIPS = 4;               // strips of water in the model
constexpr int ROWS = 12, COLUMNS = 20;  // rows and columns of vertices in a strip
constexpr int STRIP_VERTICES = ROWS * COLUMNS, STRIP_INDICES = (ROWS - 1) * (COLUMNS - 1) * 6;
constexpr int STEP_FRAMES = 40;  // frames for each step of a wave (Wave_step)

namespace {
enum Wave_step { RISE, LEAN, BREAK, COLLAPSE, WAVE_STEPS };  // what a strip of water does, in this order
}  // namespace

FRWVT_wave* frwv_waves;
int frwv_wave_count;
INT_d3d_poly_def frwv_model;

static float wave_size;   // radius of a sphere around the model, in world units
static float model_unit;  // length of the model's own unit, in world units
static int model_frames;  // for how many frames the model of the waves has been moving

void frwv_init() {
    frwv_waves = in_malloc_array<FRWVT_wave>(FRWV_MAX_WAVES, "Active Fractal Waves");
    frwv_model.vertices = in_malloc_array<D3DT_vertex>(STRIPS * STRIP_VERTICES, "Fractal Waves");
    frwv_model.indices = in_malloc_array<uint16_t>(STRIPS * STRIP_INDICES, "Fractal Waves");
}

static bool has_waves() {
    return op_user_options.waves && !pl_is_rock(fr_planet_type);
}

// ---- the model, which all waves share. The waves run towards +z, and -y is up.

// Creates a flat strip of water out at sea, which will become a breaking wave.
static void frwv_create_wave_strip(int strip) {
    // Distance from row to row, and from the model's origin out to row 0, in the model's own units
    constexpr double ROW_GAP = 0.87, FARTHEST_OUT = 36 * ROW_GAP;
    uint16_t* index = frwv_model.indices + strip * STRIP_INDICES;
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column) {
            const int here = strip * STRIP_VERTICES + row * COLUMNS + column;
            const bool staggered = row % 2 && column > 0 && column < COLUMNS - 1;  // shifted by half a column
            D3DT_vertex& v = frwv_model.vertices[here] = {};
            v.x = float(2 * column + staggered - 19) * model_unit;  // -19 to 19: the strip's middle is at 0
            v.y = 0.2f * model_unit;                                // a little under the water
            v.z = float((ROW_GAP * row - FARTHEST_OUT) * model_unit);
            v.ny = -1;
            v.u = float(12 * column) / 256;
            v.v = float(5 * row) / 256;
            if (row == ROWS - 1 || column == COLUMNS - 1) continue;
            // Two triangles between this vertex and its neighbours in the next column and row
            for (const int offset : {0, 1, COLUMNS, 1, COLUMNS + 1, COLUMNS})
                *index++ = uint16_t(here + offset);
        }
}

// How strongly a wave rises, leans forward and falls in each row of its vertices. Row 0 is farthest out at
// sea. These numbers and those in the next functions are tuned by eye.
constexpr double RISES[ROWS] = {0, -0.2, -0.4, -0.75, -0.9, -1, -1, -0.9, -0.75, -0.4, -0.2, 0};  // -y is up
constexpr double LEANS[ROWS] = {0, 0.2, 0.4, 0.7, 0.7, 0.7, 0.6, 0.5, 0.4, 0.3, 0.1, 0};          // forward
constexpr double FALLS[ROWS] = {0, 0.2, 0.2, 0.3, 0.3, 0.4, 0.8, 0.9, 0.9, 0.7, 0.5, 0};          // down

// Returns how far a strip of water moves forward in a frame. In STEP_FRAMES frames it moves by its own
// length, so the next strip has room behind it.
static double det_pace() {
    return 0.23925 * double(model_unit);
}

// The two ends of the strip of water (`at_end`) don't rise.
static void rise(D3DT_vertex& v, int row, bool at_end) {
    v.z = float(v.z + det_pace());
    v.y = at_end ? 0 : float(v.y + 2 * double(model_unit) * RISES[row] / STEP_FRAMES);
    v.v += 0.004f;  // the foam of the texture slides over the wave
}

static void lean(D3DT_vertex& v, int row, bool at_end) {
    constexpr int SLOW_RISE_FRAMES = 60;  // frames for a rise that takes only STEP_FRAMES in rise()
    const double s = model_unit;
    v.z = float(v.z + det_pace() + s * 7 * LEANS[row] / STEP_FRAMES);
    v.y = at_end ? 0 : float(v.y + 2 * s * RISES[row] / SLOW_RISE_FRAMES);
    v.v += 0.008f;
}

static double choose_fall(int row) {
    return double(model_unit) * (mt_rand() % 10 / 6.0) * (6 * FALLS[row] / STEP_FRAMES);
}

static void fall_forward(D3DT_vertex& v, int row) {
    v.y = float(v.y + 2 * choose_fall(row));
    const bool splashes = v.y > 0;  // the vertex has fallen onto the water, and shoots forward
    v.z = float(v.z + (splashes ? 1.5 : 1) * det_pace());
    v.y = std::min(v.y, 0.0f);
}

static void collapse(D3DT_vertex& v, int row) {
    v.y = float(v.y + choose_fall(row));
    const bool is_down = v.y >= 0;  // the vertex has fallen onto the water, and runs back to the sea
    v.z = float(v.z + (is_down ? -0.5 : 0.5) * det_pace());
    if (is_down) v.y = 0.01f;  // just below the water
}

static void move_vertex(D3DT_vertex& v, int row, bool at_end, int wave_step) {
    switch (wave_step) {
        case RISE: return rise(v, row, at_end);
        case LEAN: return lean(v, row, at_end);
        case BREAK: return fall_forward(v, row);
        case COLLAPSE: return collapse(v, row);
    }
}

// A new model gets another strip every STEP_FRAMES frames.
void frwv_animate_waves() {
    if (!op_user_options.waves) return;
    ++model_frames;
    const int strips = std::min(model_frames / STEP_FRAMES, STRIPS);
    frwv_model.vertex_count = strips * STRIP_VERTICES;
    frwv_model.index_count = strips * STRIP_INDICES;
    for (int strip = 0; strip < strips; ++strip) {
        // Frames since this strip began
        const int age = (model_frames - (strip + 1) * STEP_FRAMES) % (WAVE_STEPS * STEP_FRAMES);
        if (age == 0) frwv_create_wave_strip(strip);
        for (int i = 0; i < STRIP_VERTICES; ++i) {
            const bool at_end = i % COLUMNS == 0 || i % COLUMNS == COLUMNS - 1;
            move_vertex(frwv_model.vertices[strip * STRIP_VERTICES + i], i / COLUMNS, at_end,
                        age / STEP_FRAMES);
        }
    }
}

void frwv_reset_waves() {
    constexpr double OWN_SIZE = 38.1397;  // radius of the model in its own units
    frwv_model.vertex_count = frwv_model.index_count = model_frames = 0;
    wave_size = sqrtf(fr_base_face_area) / 16;  // the size of the finest faces, which come from four splits
    model_unit = float(wave_size / OWN_SIZE);
    // Animate the model until it has all strips
    for (int i = 0; i < STRIPS * STEP_FRAMES; ++i) frwv_animate_waves();
}

// ---- positions

namespace {
// A point beside a shore, either on the land or in the sea. Its values are means of those corners of a face
// that lie on the same side.
struct Shore_side {
    MTT_vector place;  // position on the water's surface, relative to the planet's centre
    float depth;       // depth of the water, below 0 on dry land
    float wetness;     // 0 on land, nearly 1 in deep water; decides where the water ends (shore.h)
    int corner_count;  // from how many corners the means are taken
};
}  // namespace

// Computes a point on the land and a point in the sea from the corners of a face. Returns false if all
// corners lie on the same side.
static bool det_shore_sides(const FRT_face& face, Shore_side& land, Shore_side& sea) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    for (const int32_t v : face.vertices) {
        const float depth = mt_vector_length(mesh.water_positions[v]) - mt_vector_length(mesh.positions[v]);
        Shore_side& side = depth > 0 ? sea : land;
        side = {side.place + mesh.water_positions[v], side.depth + depth,
                side.wetness + fr_det_wetness(depth), side.corner_count + 1};
    }
    if (!land.corner_count || !sea.corner_count) return false;
    for (Shore_side* side : {&land, &sea}) {
        side->place = mt_scale_vector(side->place, 1.0 / side->corner_count);
        side->depth /= float(side->corner_count);
        side->wetness /= float(side->corner_count);
    }
    return true;
}

// Goes from the land towards the sea, and sets `place` to the first point where water is drawn. Returns false
// if there is none.
static bool find_edge_of_water(const Shore_side& land, const Shore_side& sea, MTT_vector& place) {
    constexpr int STEPS = 16;
    for (int step = 1; step <= STEPS; ++step) {
        const float share = float(step) / STEPS;
        place = mt_mix_vectors(land.place, sea.place, share);
        if (fr_shows_water(place, std::lerp(land.depth, sea.depth, share), share * sea.wetness)) return true;
    }
    return false;
}

// Adds a wave that runs along `heading` towards the land, and breaks near the point `shore`.
static void add_wave(const MTT_vector& shore, const MTT_vector& heading, float sunk) {
    // From its position, a wave runs up to 12 units of the model towards the land before it ends. So place it
    // 20 units out at sea: then it doesn't run onto the land, not even in a small bay.
    const double run_out = 20 * double(model_unit);
    const MTT_vector at = mt_add_vector(shore, heading, -run_out);
    const MTT_vector down = mt_scale_vector(mt_unit_vector(at), -1);
    FRWVT_wave& wave = frwv_waves[frwv_wave_count++];
    mt_det_vector_angles(heading, &down, wave.x_angle, wave.y_angle, wave.z_angle);
    wave.position = mt_add_vector(at, down, sunk);
}

static void frwv_create_wave(const FRT_face& face, float sunk) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    Shore_side land = {}, sea = {};
    if (!det_shore_sides(face, land, sea)) return;  // the water's edge doesn't cross this face
    // Where water is shallow, parts of it aren't drawn (shore.h). There the player would also see the lower
    // part of a wave, which lies under water.
    constexpr float DEEP = 100;
    if (sea.depth < DEEP) return;
    MTT_vector edge_of_water;
    if (!find_edge_of_water(land, sea, edge_of_water)) return;
    const MTT_vector heading = mt_unit_vector(fr_det_world_direction(mesh, land.place - sea.place));
    // Turn the point to the world's axes, but don't move it: it stays relative to the planet's centre.
    add_wave(fr_det_world_direction(mesh, edge_of_water), heading, sunk);
}

void frwv_create_waves(float sunk) {
    frwv_wave_count = 0;
    if (!has_waves()) return;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    // Only the types of shores, PL_SHORE to PL_SHORE + 7, have the bit PL_SHORE.
    for (int i = 0; i < mesh.face_count && frwv_wave_count < FRWV_MAX_WAVES; ++i)
        if (mesh.faces[i].type & PL_SHORE) frwv_create_wave(mesh.faces[i], sunk);
}

// ---- drawing

// `strength` (0 to 1) is how opaque the water is; waves are a little more transparent.
static void begin_waves(float strength) {
    d3d_set_material({{1, 1, 1, 0.8f * strength}, {1, 1, 1, 1}, {0.8f, 0.8f, 0.8f, 0.8f}, {}, 50});
    d3d_set_texture(0, bm_textures[BM_FOAM_SLOT].texture);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
}

void rnwv_render_waves(bool secondary_view) {
    if (!has_waves() || frrn_det_water_strength() <= 0) return;
    UT_PERF("frwv_render_waves");
    if (!secondary_view) frwv_animate_waves();
    // Draw no waves on coarse ground: its shores are too far from where they lie on fine ground.
    if (fr_shown_level < FR_FINEST_LEVEL - 1 || !frwv_model.index_count) return;
    D3DT_buffer *vertices, *indices;
    if (sp_det_buffers(frwv_model, vertices, indices)) return;  // there is no memory for them
    const RNT_restore_states at_end;
    begin_waves(frrn_det_water_strength());  // waves fade together with the water
    for (int i = 0; i < frwv_wave_count; ++i) {
        const FRWVT_wave& wave = frwv_waves[i];
        const MTT_vector place = rn_det_view_place(fr_fractal_poly->origin + wave.position);
        if (!scpj_is_in_view(place, wave_size)) continue;
        frrn_set_centre_transform(wave.position, wave.x_angle, wave.y_angle, wave.z_angle);
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 0, frwv_model.index_count);
    }
}

static void set_model_camera(const RNT_view& view, const MTT_vector& eye) {
    int32_t x, y, z;  // angles of the camera
    mt_det_vector_angles(mt_scale_vector(eye, -1), nullptr, x, y, z);
    d3d_set_view_port({view.left, view.top, view.right - view.left, view.bottom - view.top});
    d3d_set_proj_transform();
    d3d_set_view_transform(eye, x, y, z);
    d3d_set_transform(D3D_WORLD, {});
}

void frwv_draw_wave(const RNT_view& view) {
    constexpr float WATER_STRENGTH = 1;  // opacity of the water, 0 to 1
    frwv_animate_waves();
    if (!frwv_model.index_count) return;
    const RNT_restore_states keep;
    // The camera looks at the model from the front, and a little from above: -y is up.
    const MTT_vector eye = {0, -0.5f * wave_size, 1.2f * wave_size};
    set_model_camera(view, eye);
    d3d_clear_depth();
    d3d_set_light(d3d_make_point_light(mt_scale_vector(eye, 10), 1, 1));  // far behind the camera, full light
    d3d_enable_light(true);
    begin_waves(WATER_STRENGTH);
    rn_render_poly_def(frwv_model);
    // `keep` doesn't restore the view port and the matrices of the camera
    d3d_set_view_port(keep.before.view_port);
    for (const D3DT_transform which : {D3D_VIEW, D3D_PROJECTION})
        d3d_set_transform(which, keep.before.transforms[which]);
}
