#include "surface/ring/ring_render.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "surface/ring/asteroid_models.h"
#include "surface/ring/fragments.h"
#include "surface/weather/fractal_cloud.h"

std::span<FRRGT_visible_asteroid> frrg_visible_asteroids;

// ---- rocks in view

// Returns the radius in pixels, or 0 if the rock is out of view or too small. `way` leads from the camera to
// the rock.
static float det_screen_radius(MTT_vector way, float size) {
    constexpr float NEAREST = 5;   // least distance in front of the camera, in world units
    constexpr float SMALLEST = 2;  // least radius, in pixels
    mt_unrotate_point(way, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    if (way.z <= NEAREST) return 0;
    const float radius = size / way.z * rn_view.focal_length;
    return radius > SMALLEST && scpj_is_in_view(way, FRRG_HIGHEST_POINT * size) ? radius : 0;
}

static MTT_vector det_way(const MTT_vector& position) {
    return position - sc_camera_pos;
}

static bool is_in_cube(const MTT_vector& way) {
    constexpr float CUBE_FACTOR = 330;  // edge of the cube / focal length: zooming in shows farther rocks
    return std::max({fabsf(way.x), fabsf(way.y), fabsf(way.z)}) < CUBE_FACTOR * rn_view.focal_length / 2;
}

void frrg_cull_asteroid() {
    UT_PERF("frrg_cull_asteroid");
    UT_TRACE("Start Cull Asteroid %zu TICK %u", frrg_act_asteroids.size(), main_frame_ms);
    FRRGT_visible_asteroid* next = frrg_visible_asteroids.data();
    int in_range = 0;
    for (FRRGT_asteroid& asteroid : frrg_act_asteroids) {
        const MTT_vector way = det_way(asteroid.position);
        const bool within = is_in_cube(way);
        // Windows and reflections don't change in_range. To save time, it is written only if it has changed.
        if (asteroid.in_range != within && !rn_view.in_window) asteroid.in_range = within;
        in_range += within;
        if (!within || asteroid.destroyed) continue;
        if (const float radius = det_screen_radius(way, asteroid.size); radius > 0)
            *next++ = {&asteroid, radius};
    }
    frrg_visible_asteroids = {frrg_visible_asteroids.data(), next};
    UT_TRACE("End Cull ASTEROID %zu %d out of %zu TICK %u", frrg_visible_asteroids.size(), in_range,
             frrg_act_asteroids.size(), main_frame_ms);
}

static const FRRGT_fragment_group* visible_fragments[std::size(frrg_fragments)];
static size_t visible_fragment_count;

static void frrg_cull_sm_asteroid() {
    UT_PERF("frrg_cull_asteroid");
    UT_TRACE("Start Cull Asteroid %zu TICK %u", std::size(frrg_fragments), main_frame_ms);
    visible_fragment_count = 0;
    int in_range = 0;
    for (const FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!fragment.object) continue;
        const MTT_vector way = det_way(fragment.object->position);
        if (!is_in_cube(way)) continue;
        ++in_range;
        if (det_screen_radius(way, fragment.radius) > 0)
            visible_fragments[visible_fragment_count++] = &fragment;
    }
    UT_TRACE("End Cull ASTEROID %zu %d out of %zu TICK %u", visible_fragment_count, in_range,
             std::size(frrg_fragments), main_frame_ms);
}

// ---- distant rocks. Each is a simple solid with 20 faces. Their light is computed here, so that all of them
// together take one draw call.

static constexpr float DISTANT = 8;  // a rock is distant if its radius on the screen is below this, in pixels
static constexpr int SOLID_POINTS = 12, SOLID_FACES = 20;
static constexpr int BATCH_VERTICES = 3 * SOLID_FACES * 8'192;  // room for 8,192 rocks in one draw call

static MTT_vector solid_points[SOLID_POINTS];  // directions of the corners from the middle, with length 1
static struct {
    int points[3];  // indices in solid_points
    MTT_vector normal;
} solid_faces[SOLID_FACES];
static float texture_mean[3];    // mean colour of the rocks' texture: blue, green, red; 0 to 1
static D3DT_line_vertex* batch;  // vertices for the next draw call

// Creates the solid with which all distant rocks are drawn: an icosahedron, which has 20 triangles. Its 12
// corners are those of three golden rectangles that stand at right angles to each other.
static void create_solid() {
    constexpr float GOLDEN = 1.618034f;
    for (int i = 0; i < SOLID_POINTS; ++i) {
        // The corners 0 to 3 are (0, +-1, +-GOLDEN). The corners 4 to 7 and 8 to 11 have the same coordinates
        // in another order: (+-1, +-GOLDEN, 0) and (+-GOLDEN, 0, +-1).
        const float p[3] = {0, i & 1 ? 1.0f : -1.0f, i & 2 ? GOLDEN : -GOLDEN};
        solid_points[i] = mt_unit_vector({p[i / 4], p[(i / 4 + 1) % 3], p[(i / 4 + 2) % 3]});
    }
    const MTT_vector* p = solid_points;
    // Neighbours are less than 90 degrees apart, seen from the middle. All other corners are farther apart.
    const auto joined = [p](int a, int b) { return a != b && mt_dot_product(p[a], p[b]) > 0; };
    int count = 0;
    // Three corners form a face if each is a neighbour of the two others.
    for (int a = 0; a < SOLID_POINTS; ++a)
        for (int b = a + 1; b < SOLID_POINTS; ++b)
            for (int c = a + 1; c < SOLID_POINTS; ++c) {
                if (!joined(a, b) || !joined(b, c) || !joined(c, a)) continue;
                MTT_vector normal;
                mt_det_triangle_normal(p[a], p[b], p[c], normal);
                // Each face occurs twice here, with its corners in opposite orders. Keep the order whose
                // normal points outwards.
                if (mt_dot_product(normal, p[a]) > 0) solid_faces[count++] = {{a, b, c}, normal};
            }
}

// Reads the texture's file again, because bm_textures doesn't keep its pixels.
static void set_texture_mean() {
    static BMT_texture texture;
    bm_read_bmp_file(bm_textures[BM_ASTEROID_SLOT].path, BM_KEEP_PIXELS, BM_NO_TEXTURE, texture);
    const size_t count = size_t(texture.width) * texture.height;
    for (int i = 0; i < 3; ++i) {
        double sum = 0;
        for (const uint32_t pixel : std::span(texture.pixels, count)) sum += pixel >> 8 * i & 255;
        texture_mean[i] = float(sum / 255 / double(count));
    }
}

void frrg_init_render() {
    frrg_visible_asteroids = {
        in_malloc_array<FRRGT_visible_asteroid>(FRRG_MAX_ASTEROIDS, "Visible Asteroids"), 0};
    batch = in_malloc_array<D3DT_line_vertex>(BATCH_VERTICES, "Distant Asteroids");
    create_solid();
    set_texture_mean();
}

// All distant rocks have the same light, because they are drawn without their own angles. The light is stored
// as blue, green and red.
static void det_face_light(float light[SOLID_FACES][3]) {
    const MTT_vector to_sun = mt_unit_vector(det_way(rn_sun_position));
    const uint32_t ambient = rn_packed_ambient();
    for (int face = 0; face < SOLID_FACES; ++face) {
        const float facing = std::max(float(mt_dot_product(solid_faces[face].normal, to_sun)), 0.0f);
        for (int i = 0; i < 3; ++i)
            light[face][i] = float(ambient >> 8 * i & 255) / 255 + facing * rn_sun_colour[2 - i];
    }
}

static uint32_t shade(uint32_t colour, const float light[3]) {
    uint32_t result = 0xff00'0000;
    for (int i = 0; i < 3; ++i)
        result |= uint32_t(std::min(float(colour >> 8 * i & 255) * light[i], 255.0f) * texture_mean[i])
                  << 8 * i;
    return result;
}

// Writes the faces that the camera can see to the memory at `next`, as triangles relative to the camera.
// Returns the end of the written triangles.
static D3DT_line_vertex* add_solid(const FRRGT_asteroid& asteroid, const float light[SOLID_FACES][3],
                                   D3DT_line_vertex* next) {
    constexpr float LARGER = 1.1f;  // otherwise the flat faces would make the rock look too small
    const FRRGT_variant& shape = frrg_asteroid_db[asteroid.type].large[asteroid.variant];
    const MTT_vector middle = det_way(asteroid.position);
    // Each of the solid's 12 corners gets its distance from the middle from one vertex of the rock's real
    // shape.
    MTT_vector points[SOLID_POINTS];
    for (int i = 0; i < SOLID_POINTS; ++i)
        points[i] = mt_add_vector(middle, solid_points[i], LARGER * shape.radii[i]);
    for (int i = 0; i < SOLID_FACES; ++i) {
        const auto& face = solid_faces[i];
        // The face looks away from the camera
        if (face.normal.x * middle.x + face.normal.y * middle.y + face.normal.z * middle.z >= 0) continue;
        const uint32_t colour = shade(shape.mean_colour, light[i]);
        for (const int point : face.points) *next++ = {points[point], colour};
    }
    return next;
}

static void render_distant_rocks() {
    float light[SOLID_FACES][3];
    det_face_light(light);
    D3DT_matrix world;  // for positions that are relative to the camera
    d3d_create_world_matrix(sc_camera_pos, 1, 0, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, nullptr);
    d3d_set_render_state(D3D_LIGHTING, 0);
    D3DT_line_vertex* next = batch;
    const auto draw = [&next] {
        d3d_draw_primitive(D3D_TRIANGLES, D3D_LINE_FORMAT, batch, int(next - batch));
        next = batch;
    };
    for (const FRRGT_visible_asteroid& seen : frrg_visible_asteroids) {
        if (seen.screen_radius >= DISTANT) continue;
        if (next - batch > BATCH_VERTICES - 3 * SOLID_FACES) draw();  // the next rock might not fit
        next = add_solid(*seen.asteroid, light, next);
    }
    draw();
}

// ---- drawing

static void frrg_render_sm_asteroid() {
    for (const FRRGT_fragment_group* fragment : std::span(visible_fragments, visible_fragment_count)) {
        const RNT_poly_object& o = *fragment->object;
        frrg_render_rock(fragment->type, frrg_asteroid_db[fragment->type].small[fragment->variant],
                         o.position, o.x_angle, o.y_angle, o.z_angle);
    }
}

static void frrg_render_asteroid() {
    UT_TRACE("Start Rendering Asteroid ( Visible %zu)", frrg_visible_asteroids.size());
    for (const auto& [a, screen_radius] : frrg_visible_asteroids)
        if (screen_radius >= DISTANT)
            frrg_render_rock(a->type, frrg_asteroid_db[a->type].large[a->variant], a->position, a->x_angle,
                             a->y_angle, a->z_angle);
    render_distant_rocks();
    UT_TRACE("End Rendering Asteroid");
}

void frrg_render_asteroid_objects() {
    for (const FRRGT_visible_asteroid& seen : frrg_visible_asteroids) {
        const FRRGT_asteroid& a = *seen.asteroid;
        RNT_poly_object object = {a.position, 1, a.x_angle, a.y_angle, a.z_angle};
        object.model = frrg_asteroid_db[a.type].model;
        rn_render_poly(object);
    }
}

static void render_rocks() {
    const RNT_restore_states at_end;
    d3d_enable_light(true);
    rn_set_sun_light(1, 1);  // full brightness, also of the highlights
    d3d_set_render_state(D3D_AMBIENT, rn_packed_ambient());
    frrg_set_rock_states();
    frrg_cull_sm_asteroid();  // "small asteroids" are the fragments
    frrg_render_sm_asteroid();
    frrg_cull_asteroid();
    frrg_render_asteroid();
}

float frrg_det_band_fade() {
    constexpr float INVISIBLE = 10'000, OPAQUE = 200'000;  // distances from the nearest asteroid
    return std::clamp((frrg_nearest_asteroid_dist - INVISIBLE) / (OPAQUE - INVISIBLE), 0.0f, 1.0f);
}

static void render_band() {
    if (const float fade = frrg_det_band_fade(); fade > 0) rnsl_render_ring(*fr_planet, fade);
}

void frrg_render_fractal_planet() {
    UT_TRACE("Start Render Planets : TICK %u", main_frame_ms);
    render_rocks();
    rn_render_scene_objects();
    rn_render_glow(FRCL_EITHER_SIDE);
    render_band();
    UT_TRACE("Rendered Planet : TICK %u", main_frame_ms);
}

void frrg_render_env_map() {
    render_rocks();
    render_band();
}
