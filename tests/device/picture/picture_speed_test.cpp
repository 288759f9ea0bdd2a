// Measures how long a full frame takes: 300 waving flags with 102,000 lit, textured and fogged triangles, and
// 8 windows with 2,100 characters and a 3D view in each. The test prints the times, but checks only how many
// draws and changes of state there were, because these numbers are the same on every machine.
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>

#include "support/picture.h"

struct picture_speed : Picture {};

constexpr int FLAGS = 300, ACROSS = 17, DOWN = 10;  // waving flags of 17 x 10 squares
constexpr int WINDOWS = 8, LETTERS = 2'100;         // letters in all windows together
static D3DT_buffer *flag_vertices, *flag_indices;
static std::vector<D3DT_vertex> corners;
static bool sends_vertices;  // whether draw_flag copies the vertices to the graphics card each time
static D3DT_texture* texture;

// Makes the vertices and triangles of a waving flag, 1 unit wide and high.
static void make_flag() {
    std::vector<uint16_t> indices;
    corners.clear();
    for (int y = 0; y <= DOWN; ++y)
        for (int x = 0; x <= ACROSS; ++x) {
            const float u = float(x) / ACROSS, v = float(y) / DOWN, wave = 0.1f * sinf(9 * u + 7 * v);
            const MTT_vector position = {u - 0.5f, v - 0.5f, wave}, normal = {-wave, wave, -1};
            corners.push_back({position.x, position.y, position.z, normal.x, normal.y, normal.z, u, v});
        }
    for (int y = 0; y < DOWN; ++y)
        for (int x = 0; x < ACROSS; ++x) {
            // Two triangles for each square. a is the vertex at its upper left corner, b the one below a.
            const uint16_t a = uint16_t(y * (ACROSS + 1) + x), b = uint16_t(a + ACROSS + 1);
            for (const int i : {int(a), int(b), b + 1, int(a), b + 1, a + 1}) indices.push_back(uint16_t(i));
        }
    flag_vertices =
        d3d_create_vertex_buffer(uint32_t(corners.size() * sizeof(D3DT_vertex)), D3D_MODEL_FORMAT);
    flag_indices = d3d_create_index_buffer(uint32_t(indices.size() * sizeof(uint16_t)));
    d3d_copy_vert_to_vb(flag_vertices, uint32_t(corners.size()), corners.data());
    d3d_copy_index_to_ib(flag_indices, uint32_t(indices.size()), indices.data());
}

static void make_colourful_texture() {
    std::vector<uint32_t> pixels(256 * 256);
    for (uint32_t i = 0; i < pixels.size(); ++i) pixels[i] = 0xff000000 | (i * 2'654'435'761u >> 8);
    texture = d3d_create_texture(256, 256, 0);
    d3d_fill_texture(texture, pixels.data());
}

// Draws a waving flag with its middle at x, y, z and a width and height of `scale`.
static void draw_flag(float x, float y, float z, float scale) {
    D3DT_matrix world;
    d3d_create_world_matrix({x, y, z}, scale, 0, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    if (sends_vertices) d3d_copy_vert_to_vb(flag_vertices, uint32_t(corners.size()), corners.data());
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, flag_vertices, flag_indices, 0, ACROSS * DOWN * 6);
}

// Draws all 300 flags side by side, in front of the camera.
static void draw_scene() {
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_picture(0);
    d3d_set_proj_transform();
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_texture(0, texture);
    d3d_set_render_state(D3D_FOG, 1);
    d3d_set_render_state(D3D_FOG_END, d3d_float_bits(300));
    d3d_enable_light(true);
    constexpr int COLUMNS = 20, ROWS = FLAGS / COLUMNS;
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column)
            draw_flag(float(column) * 5.8f - 55, float(row) * 6 - 42, 100, 6);
}

// Draws 8 windows as the game does: darkens the picture behind them, writes letters (here a pattern of 7 x 11
// pixels), and draws a 3D view into them if `with_views` is set.
static void draw_windows(bool with_views) {
    for (int w = 0; w < WINDOWS; ++w) {
        const int left = 20 + w % 4 * 250, top = 20 + w / 4 * 380;
        const D3DT_rect r = {left, top, left + 230, top + 360};
        uint32_t* pixels = d3d_lock_surface(&r);
        const int pitch = d3d_back_buffer_pitch;
        for (int y = r.top; y < r.bottom; ++y)
            for (int x = r.left; x < r.right; ++x) {
                uint32_t& p = pixels[y * pitch + x];
                p = (p >> 1 & 0x7f7f7f7f) + (p >> 2 & 0x3f3f3f3f);  // three quarters of each colour
            }
        // Writes rows of 28 letters. Letters are 8 pixels apart, and rows 13.
        for (int c = 0; c < LETTERS / WINDOWS; ++c)
            for (int y = 0; y < 11; ++y)
                for (int x = 0; x < 7; ++x)
                    if ((x * y + c) % 3 == 0)
                        pixels[(r.top + 5 + c / 28 * 13 + y) * pitch + r.left + 5 + c % 28 * 8 + x] =
                            0xffffff;
        if (!with_views) continue;
        d3d_set_view_port({r.left + 20, r.top + 200, 150, 150});
        d3d_clear_picture(0);
        draw_flag(0, 0, 10, 6);  // the 3D view: a flag 6 units wide, 10 ahead of the camera
    }
}

// Without this variable of the environment, the test draws each frame only once, which gives no exact times.
static const bool wants_exact_times = getenv("CORVANE_MEASURE");

// Returns how many milliseconds `frame` takes until its picture is finished. For exact times it draws 40
// frames and returns the time of the fastest, because the machine may be busy with other programs.
static double det_ms(void (*frame)()) {
    double fastest = 1e9;
    std::vector<uint32_t> pixels;
    for (int i = 0; i < (wants_exact_times ? 40 : 1); ++i) {
        const auto start = std::chrono::steady_clock::now();
        frame();
        d3d_read_picture(pixels);  // waits until the picture is finished
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        fastest = std::min(fastest, time.count());
    }
    return fastest;
}

// Measures how long frames of 1280 x 1024 pixels take. If CORVANE_MEASURE is set, also measures frames of two
// other sizes.
TEST_F(picture_speed, a_full_frame_needs_few_changes_of_state) {
    for (const auto& [width, height] : {std::pair{1280, 1024}, std::pair{1032, 802}, std::pair{1920, 1080}}) {
        if (width != 1280 && !wants_exact_times) break;
        open(width, height);
        make_flag();
        make_colourful_texture();
        const double present = det_ms([] { d3d_clear_picture(0), d3d_flip_back_buffer(); });
        sends_vertices = false;
        const double scene = det_ms([] { draw_scene(), d3d_flip_back_buffer(); });
        sends_vertices = true;
        const double sent_anew = det_ms([] { draw_scene(), d3d_flip_back_buffer(); });
        sends_vertices = false;
        const double windows = det_ms([] { draw_scene(), draw_windows(false), d3d_flip_back_buffer(); });
        const double views = det_ms([] { draw_scene(), draw_windows(true), d3d_flip_back_buffer(); });
        printf(
            "%d x %d: clear and present %.1f ms, scene %.1f, vertices sent for each draw %.1f, with windows "
            "%.1f, with 3D "
            "views in them %.1f\n",
            width, height, present, scene, sent_anew, windows, views);

        const D3DT_counts before = d3d_counts;
        draw_scene();
        EXPECT_EQ(d3d_counts.draws - before.draws, unsigned(FLAGS));
        EXPECT_LT(d3d_counts.state_changes - before.state_changes, FLAGS + 20u)
            << "the flags differ only in their positions";
        const D3DT_counts middle = d3d_counts;
        draw_windows(true);
        EXPECT_EQ(d3d_counts.layer_flushes - middle.layer_flushes, unsigned(WINDOWS))
            << "the 2D layer is drawn once before each 3D view";
        d3d_release_texture(texture);
        d3d_release_buffer(flag_vertices);
        d3d_release_buffer(flag_indices);
    }
}
