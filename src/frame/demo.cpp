#include "frame/demo.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <vector>

#include "device/di_lib.h"
#include "frame/controls.h"
#include "frame/init_screen.h"
#include "frame/maths.h"
#include "planets/texture_utility.h"
#include "screens/screen.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

static constexpr float PLANET_RADIUS = 100, MOON_RADIUS = 9;
static constexpr float CAMERA_DISTANCE = 300;
// The planet stands this far right of the middle, to leave room for the window.
static constexpr int32_t ASIDE = 7'500;
static const MTT_vector TO_SUN = {-0.80f, -0.18f, -0.57f};  // a unit vector

static int32_t turn;  // of the planet, thousandths of a degree
static int32_t view_x, view_y;
static bool window_has_mouse;  // then the view rests

// ---- painting

struct Colour {
    float r, g, b;
};
static Colour mix(const Colour& a, const Colour& b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t};
}
static float step(float low, float high, float x) {
    const float t = std::clamp((x - low) / (high - low), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}
static uint32_t pack(const Colour& c) {
    const auto byte = [](float v) { return uint32_t(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); };
    return 0xff000000 | byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b);
}

static D3DT_texture* paint(const TXT_template_list& list, const char* name, int edge) {
    const TXT_template* t = list.templates;
    for (int i = 0; i < list.count; ++i)
        if (!strcmp(list.templates[i].name, name)) t = &list.templates[i];
    BMT_texture picture = {};
    bm_create_image(picture, edge, edge, false, D3D_TEXTURE_MIPMAPS);
    picture.texture = d3d_create_texture(edge, edge, D3D_TEXTURE_MIPMAPS);
    txut_create_text_map(*t, picture, 5);
    return picture.texture;
}

// ---- models

static constexpr int ROWS = 48, COLUMNS = 96;
static D3DT_buffer *ball_vertices, *ball_indices;

static void make_ball() {
    std::vector<D3DT_vertex> vertices;
    std::vector<uint16_t> indices;
    for (int row = 0; row <= ROWS; ++row)
        for (int column = 0; column <= COLUMNS; ++column) {
            const double down = MT_PI * row / ROWS, round = 2 * MT_PI * column / COLUMNS;
            const float x = float(sin(down) * cos(round)), y = float(-cos(down)),
                        z = float(sin(down) * sin(round));
            vertices.push_back({x, y, z, x, y, z, float(column) / COLUMNS, float(row) / ROWS});
            if (row == ROWS || column == COLUMNS) continue;
            const int a = row * (COLUMNS + 1) + column, b = a + COLUMNS + 1;
            for (const int i : {a, b, a + 1, a + 1, b, b + 1}) indices.push_back(uint16_t(i));
        }
    ball_vertices =
        d3d_create_vertex_buffer(uint32_t(vertices.size() * sizeof vertices[0]), D3D_MODEL_FORMAT);
    ball_indices = d3d_create_index_buffer(uint32_t(indices.size() * sizeof indices[0]));
    d3d_copy_vert_to_vb(ball_vertices, uint32_t(vertices.size()), vertices.data());
    d3d_copy_index_to_ib(ball_indices, uint32_t(indices.size()), indices.data());
}

static void draw_ball(D3DT_texture* texture, const MTT_vector& position, float radius, int32_t x, int32_t y) {
    D3DT_matrix world;
    d3d_create_world_matrix(position, radius, x, y, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, texture);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, ball_vertices, ball_indices, 0, ROWS * COLUMNS * 6);
}

static D3DT_texture *land, *clouds, *moon, *gas, *nebula;

struct Point {
    float x, y, z;
    uint32_t colour;
};
static constexpr uint32_t POINT_FORMAT = D3D_POSITION | D3D_DIFFUSE;
static std::vector<Point> stars;

static void make_stars() {
    const MTT_vector galaxy_pole = {0.36f, 0.80f, -0.48f};  // most stars lie a right angle from it
    while (stars.size() < 7'000) {
        MTT_vector d = {mt_rand() / 16'384.0f - 1, mt_rand() / 16'384.0f - 1, mt_rand() / 16'384.0f - 1};
        const float length = mt_vector_length(d);
        if (length > 1 || length < 0.1f) continue;
        mt_divide_vector(d, length);
        const double off = mt_dot_product(d, galaxy_pole);
        if (mt_rand() > 32'768 * (0.25 + 0.75 * exp(-off * off * 30))) continue;
        const float bright = 0.22f + 0.78f * powf(mt_rand() / 32'768.0f, 8), warm = mt_rand() / 32'768.0f;
        const Colour c = mix({0.75f, 0.85f, 1}, {1, 0.86f, 0.70f}, warm);
        stars.push_back({d.x, d.y, d.z, pack({c.r * bright, c.g * bright, c.b * bright})});
    }
}

// ---- drawing

static void set_light() {
    const D3DT_material material = {{1, 1, 1, 1}, {1, 1, 1, 1}, {}, {}, 1};
    D3DT_light sun = {};
    sun.type = D3D_DIRECTIONAL_LIGHT;
    sun.direction = {-TO_SUN.x, -TO_SUN.y, -TO_SUN.z};
    sun.diffuse[0] = 1.15f;
    sun.diffuse[1] = 1.10f;
    sun.diffuse[2] = 1.0f;
    d3d_set_material(material);
    d3d_set_light(sun);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x05070b);
}

static void blend(uint32_t source, uint32_t destination) {
    d3d_set_render_state(D3D_BLEND, 1);
    d3d_set_render_state(D3D_SOURCE_BLEND, source);
    d3d_set_render_state(D3D_DESTINATION_BLEND, destination);
}

static void draw_unlit(D3DT_primitive type, const std::vector<Point>& points, const D3DT_matrix& world) {
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, nullptr);
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_draw_primitive(type, POINT_FORMAT, points.data(), int(points.size()));
    d3d_set_render_state(D3D_LIGHTING, 1);
}

// A glow around a round body, as rings that face the camera: {radius, brightness} from inside out. The side
// towards the sun shines.
struct Glow_ring {
    float radius, brightness;
};
static void draw_glow(const MTT_vector& centre, const Glow_ring* rings, int count, const Colour& colour,
                      bool sunlit) {
    constexpr int SIDES = 96;
    MTT_vector ahead, across = {0, -1, 0}, up;
    mt_sub_vector(sc_camera_pos, centre, ahead);
    mt_divide_vector(ahead, mt_vector_length(ahead));
    mt_cross_product(ahead, across, up);
    mt_divide_vector(up, mt_vector_length(up));
    mt_cross_product(up, ahead, across);
    static std::vector<Point> triangles;
    triangles.clear();
    const auto corner = [&](int side, const Glow_ring& ring) {
        const double angle = 2 * MT_PI * side / SIDES;
        const float a = float(cos(angle)), b = float(sin(angle));
        const MTT_vector out = {across.x * a + up.x * b, across.y * a + up.y * b, across.z * a + up.z * b};
        const float lit = sunlit ? step(-0.45f, 0.8f, float(mt_dot_product(out, TO_SUN))) : 1;
        const float bright = ring.brightness * lit;
        return Point{centre.x + out.x * ring.radius, centre.y + out.y * ring.radius,
                     centre.z + out.z * ring.radius,
                     pack({colour.r * bright, colour.g * bright, colour.b * bright})};
    };
    for (int ring = 1; ring < count; ++ring)
        for (int side = 0; side < SIDES; ++side) {
            const Point a = corner(side, rings[ring - 1]), b = corner(side + 1, rings[ring - 1]);
            const Point c = corner(side, rings[ring]), d = corner(side + 1, rings[ring]);
            triangles.insert(triangles.end(), {a, b, c, b, d, c});
        }
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    blend(D3D_BLEND_ONE, D3D_BLEND_ONE);
    draw_unlit(D3D_TRIANGLES, triangles, D3DT_matrix());
    d3d_set_render_state(D3D_BLEND, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
}

// The camera circles the planet: the pointer's way from the middle is the angle.
static void set_camera() {
    static int32_t wanted_x, wanted_y;
    if (!window_has_mouse) {
        wanted_y = int32_t(95'000 * (2.0 * ct_cursor_x / d3d_screen_width - 1));
        wanted_x = int32_t(50'000 * (2.0 * ct_cursor_y / d3d_screen_height - 1));
    }
    view_y += (wanted_y - view_y) / 12;
    view_x += (wanted_x - view_x) / 12;
    sc_camera_angles[0] = mt_wrap_angle(view_x);
    sc_camera_angles[1] = mt_wrap_angle(view_y);
    sc_camera_angles[2] = 0;
    sc_camera_view_dir = {0, 0, 1};
    mt_rotate_point(sc_camera_view_dir, sc_camera_angles[0], sc_camera_angles[1], 0);
    const MTT_vector& d = sc_camera_view_dir;
    sc_camera_pos = {-d.x * CAMERA_DISTANCE, -d.y * CAMERA_DISTANCE, -d.z * CAMERA_DISTANCE};
    sc_camera_angles[1] = mt_wrap_angle(view_y - ASIDE);
}

void demo_draw_scene() {
    set_camera();
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear(true, true, 0, 1);
    d3d_set_view_transform(sc_camera_pos, sc_camera_angles[0], sc_camera_angles[1], 0);
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    set_light();

    D3DT_matrix sky;
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);  // seen from within
    draw_ball(nebula, sc_camera_pos, 1'000, 0, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_create_world_matrix(sc_camera_pos, 1'000, 0, 0, 0, sky);
    draw_unlit(D3D_POINTS, stars, sky);
    const MTT_vector sun = {sc_camera_pos.x + TO_SUN.x * 1'000, sc_camera_pos.y + TO_SUN.y * 1'000,
                            sc_camera_pos.z + TO_SUN.z * 1'000};
    static const Glow_ring sun_rings[] = {{0, 1}, {14, 1}, {20, 0.55f}, {45, 0.22f}, {120, 0.06f}, {350, 0}};
    draw_glow(sun, sun_rings, 6, {1, 0.93f, 0.8f}, false);
    d3d_set_render_state(D3D_DEPTH_TEST, 1);
    d3d_set_render_state(D3D_DEPTH_WRITE, 1);

    const double orbit = turn * 0.35 * MT_PI / 180'000 + 2.6;
    draw_ball(moon, {float(190 * cos(orbit)), -32, float(190 * sin(orbit))}, MOON_RADIUS, 0, turn);
    draw_ball(land, {}, PLANET_RADIUS, 20'000, turn);
    blend(D3D_BLEND_ONE, D3D_BLEND_INVERSE_SOURCE_COLOUR);  // white covers, black leaves the ground
    draw_ball(clouds, {}, PLANET_RADIUS * 1.006f, 20'000, mt_wrap_angle(turn * 5 / 4));
    d3d_set_render_state(D3D_BLEND, 0);

    // The edge that one sees lies nearer than the middle: in the plane of the middle it is larger than the
    // ball.
    const float edge =
        PLANET_RADIUS / sqrtf(1 - (PLANET_RADIUS / CAMERA_DISTANCE) * (PLANET_RADIUS / CAMERA_DISTANCE));
    const Glow_ring air[] = {{edge * 0.80f, 0},     {edge * 0.93f, 0.16f}, {edge * 0.995f, 0.62f},
                             {edge * 1.01f, 0.42f}, {edge * 1.03f, 0.12f}, {edge * 1.07f, 0}};
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    draw_glow({}, air, 6, {0.35f, 0.62f, 1}, true);
    d3d_set_render_state(D3D_DEPTH_TEST, 1);
    d3d_set_render_state(D3D_DEPTH_WRITE, 1);
}

// ---- the window

static WNT_win* window;
static BMT_texture sight;
static char text[1'000];

static void paint_sight() {
    constexpr int EDGE = 41, MIDDLE = EDGE / 2;
    bm_create_image(sight, EDGE, EDGE, true, 0);
    for (int y = 0; y < EDGE; ++y)
        for (int x = 0; x < EDGE; ++x) {
            const int dx = abs(x - MIDDLE), dy = abs(y - MIDDLE);
            const float off = fabsf(sqrtf(float(dx * dx + dy * dy)) - 14);
            const bool cross = (dx == 0 && dy > 8) || (dy == 0 && dx > 8);
            if (off < 1 || cross)
                sight.pixels[y * EDGE + x] = cross ? 0xffd070 : 0xc08030;  // the rest is see-through
        }
}

// A planet with rings, and the sight on it.
static void draw_view(WNT_pane& pane, int x, int y) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x, y, pane.width);
    if (view.port.width == 0) return;
    d3d_clear(true, true, 0x02030a, 1);
    d3d_set_view_transform({}, 0, 0, 0);
    set_light();
    const MTT_vector place = {0, 0, 215 / view.tangent};
    draw_ball(gas, place, 100, 20'000, turn * 7 % MT_TURN);

    constexpr int SIDES = 96;
    static const struct {
        float radius;
        uint32_t colour;
    } rings[] = {{125, 0x00c8a880}, {130, 0x90c8a880}, {150, 0xc0e0c8a0},
                 {166, 0xa0b09070}, {168, 0x10b09070}, {174, 0x10d0b890},
                 {176, 0xb0d0b890}, {196, 0x70b8a080}, {200, 0x00b8a080}};
    static std::vector<Point> triangles;
    triangles.clear();
    for (size_t ring = 1; ring < std::size(rings); ++ring)
        for (int side = 0; side < SIDES; ++side) {
            const auto corner = [&](size_t r, int s) {
                const int angle = s % SIDES * (MT_TURN / SIDES);
                return Point{in_cos_table[angle] * rings[r].radius, 0, in_sin_table[angle] * rings[r].radius,
                             rings[r].colour};
            };
            const Point a = corner(ring - 1, side), b = corner(ring - 1, side + 1);
            const Point c = corner(ring, side), d = corner(ring, side + 1);
            triangles.insert(triangles.end(), {a, b, c, b, d, c});
        }
    D3DT_matrix world;
    d3d_create_world_matrix(place, 1, 18'000, 0, 12'000, world);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    blend(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    draw_unlit(D3D_TRIANGLES, triangles, world);
    d3d_set_render_state(D3D_BLEND, 0);
}

static void draw_sight(WNT_pane& pane, int x, int y) {
    rndd_draw_sprite(x + (pane.width - sight.width) / 2, y + (pane.height - sight.height) / 2, sight);
}

static void build_window() {
    const auto key = [](int entry) { return di_key_name(kb_main_keys[entry].key); };
    snprintf(text, sizeof text,
             "The galaxy is being built.\n"
             "Until its gates open, here is a planet.\n\n"
             "  Mouse     turns the view\n"
             "  %-9s stops the time\n"
             "  %-9s takes a picture\n"
             "  %-9s takes one without this window\n"
             "  %-9s opens the help\n"
             "  %-9s opens the menu",
             key(KB_MAIN_PAUSE), key(KB_MAIN_SCREENSHOT), key(KB_MAIN_SCREENSHOT_PLAIN), key(KB_MAIN_HELP),
             di_key_name(DI_KEY_ESCAPE));
    window = wn_new_window("demo_win");
    wn_set_window(*window, "CORVANE", {40, 60, 380, 458}, {200, 160});
    wn_add_text(*window, 0, {20, 20, 340, 112}, WN_FRAMED, text);
    wn_add_draw_area(*window, 1, {20, 146, 340, 281}, WN_FRAMED, draw_view, draw_sight);
}

bool demo_get_user_input() {
    const bool taken = wn_table_get_user_input(&window, 1);
    window_has_mouse = taken || wnut_det_mouse_over_windows(*window, ct_cursor_x, ct_cursor_y);
    return taken;
}

void demo_draw_sprites() {
    wn_draw_window_table(&window, 1);
}

void demo_init() {
    mt_seed_random(1);
    make_ball();
    make_stars();
    land = paint(tx_life_planet_temp, "life01_temperate", 1'024);
    clouds = paint(tx_planet_atmos_temp, "air4_moderate_swirling", 1'024);
    moon = paint(tx_rock_planet_temp, "rock02_maria", 256);
    gas = paint(tx_gas_planet_temp, "giant01_amber", 512);
    nebula = paint(tx_nebula_temp, "nebula06_dusk", 512);
    paint_sight();
    build_window();
}

void demo_move() {
    turn = (turn + 25) % MT_TURN;
}
