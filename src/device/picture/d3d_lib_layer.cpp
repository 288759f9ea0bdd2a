// d3d_lib_layer.cpp: the 2D layer. The game writes its pixels in memory, and OpenGL blends them over the 3D
// picture.
#include <algorithm>
#include <bit>
#include <vector>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

int d3d_back_buffer_pitch;

// Number of textures through which the 2D layer's pixels are drawn. They are used in turn, so that the game
// can fill a texture while the graphics card still draws the previous texture.
constexpr int LAYER_TEXTURES = 8;

// Sending the whole 2D layer to the graphics card would take longer than the rest of the frame. So the layer
// is divided into tiles, and only tiles that have changed since it was last drawn are sent. Each row of tiles
// has a number in `touched`, with one bit for each tile.
constexpr int TILES_ACROSS = 64, TILE_HEIGHT = 16;
static int tile_width;  // pixels; large enough that 64 tiles, one for each bit, fill a row of the picture
static std::vector<uint64_t> touched;
static bool any_touched;
static std::vector<D3DT_view_port> areas;  // the areas that d3d_flush_2d is drawing

static std::vector<uint32_t> layer;
static GLuint textures[LAYER_TEXTURES];  // 0 until first used
static int current;                      // index of the texture used last
static GLuint no_vertices;               // an empty vertex array: the shader computes the vertices itself
static D3DT_shader *vertex_shader, *pixel_shader;

// The vertex shader makes one triangle that covers the whole picture.
static const char* const VERTEX_TEXT =
    "void main() { out_position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, "
    "1.0); }";
static const char* const PIXEL_TEXT = "void main() { colour = texelFetch(tex0, ivec2(gl_FragCoord.xy), 0); }";

void d3d_make_layer() {
    const int width = d3d_screen_width, height = d3d_screen_height;
    d3d_back_buffer_pitch = width;
    layer.assign(size_t(width) * size_t(height), D3D_TRANSPARENT);
    tile_width = (width + TILES_ACROSS - 1) / TILES_ACROSS;
    touched.assign(size_t((height + TILE_HEIGHT - 1) / TILE_HEIGHT), 0);
    any_touched = false;
    // An area is a rectangle of changed tiles. Neighbours in a row share an area, so there can be only half
    // as many areas as tiles.
    areas.reserve(touched.size() * TILES_ACROSS / 2);
    if (!d3d_drawing) return;
    glGenVertexArrays(1, &no_vertices);
    std::string log;
    vertex_shader = d3d_compile_shader(true, VERTEX_TEXT, log);
    pixel_shader = d3d_compile_shader(false, PIXEL_TEXT, log);
    if (!vertex_shader || !pixel_shader)
        UT_FATAL("The graphics driver refuses the layer's shader: %s", log.c_str());
}

void d3d_release_layer() {
    for (GLuint texture : textures) d3d_gl_forget_texture(texture);
    glDeleteTextures(LAYER_TEXTURES, textures);
    std::fill_n(textures, LAYER_TEXTURES, 0);
    d3d_gl_forget_vertex_array(no_vertices);
    glDeleteVertexArrays(1, &no_vertices);
    d3d_release_shader(vertex_shader);
    d3d_release_shader(pixel_shader);
}

// Returns the bits of `count` tiles of a row, from tile `first` on.
static uint64_t det_tiles(int first, int count) {
    return ~uint64_t(0) >> (TILES_ACROSS - count) << first;
}

uint32_t* d3d_lock_surface(const D3DT_rect* area) {
    const D3DT_rect all = {0, 0, d3d_screen_width, d3d_screen_height};
    const D3DT_rect r = area ? *area : all;
    const D3DT_rect cut = {std::max(r.left, 0), std::max(r.top, 0), std::min(r.right, all.right),
                           std::min(r.bottom, all.bottom)};
    if (cut.left >= cut.right || cut.top >= cut.bottom) return layer.data();
    const int first = cut.left / tile_width;
    const uint64_t tiles = det_tiles(first, (cut.right - 1) / tile_width - first + 1);
    for (int row = cut.top / TILE_HEIGHT; row * TILE_HEIGHT < cut.bottom; ++row)
        touched[size_t(row)] |= tiles;
    any_touched = true;
    return layer.data();
}

// Writes the changed tiles to `areas` as rectangles. Afterwards no tile counts as changed any more.
static void gather_areas() {
    areas.clear();
    for (size_t row = 0; row < touched.size(); ++row)
        while (touched[row]) {
            // A rectangle is as wide as the first group of changed tiles in this row that stand side by
            // side.
            const int first = std::countr_zero(touched[row]), count = std::countr_one(touched[row] >> first);
            const uint64_t tiles = det_tiles(first, count);
            // Extend the rectangle downwards as long as all tiles below have changed, too, and clear the
            // bits of its tiles.
            size_t end = row;
            while (end < touched.size() && (touched[end] & tiles) == tiles) touched[end++] &= ~tiles;
            const int x = first * tile_width, y = int(row) * TILE_HEIGHT;
            areas.push_back({x, y, std::min(count * tile_width, d3d_screen_width - x),
                             std::min(int(end - row) * TILE_HEIGHT, d3d_screen_height - y)});
        }
    any_touched = false;
}

static uint32_t* find_pixel(int x, int y) {
    return &layer[size_t(y) * size_t(d3d_back_buffer_pitch) + size_t(x)];
}

static void put_over_picture() {
    current = (current + 1) % LAYER_TEXTURES;
    if (!textures[current]) textures[current] = d3d_make_picture_texture();
    d3d_gl_texture(D3D_UPLOAD_UNIT, textures[current]);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, d3d_back_buffer_pitch);
    for (const D3DT_view_port& area : areas)
        glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_BGRA,
                        GL_UNSIGNED_INT_8_8_8_8_REV, find_pixel(area.x, area.y));
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);

    // Set OpenGL's states for this draw. They needn't be restored afterwards: each draw sets its own states.
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    d3d_gl_texture(0, textures[current]);
    d3d_gl_sampler(0, 0);  // none: the shader reads single pixels
    d3d_gl_enable(D3D_GL_DEPTH_TEST, false);
    d3d_gl_enable(D3D_GL_CULL_FACE, false);
    d3d_gl_wireframe(false);
    d3d_gl_enable(D3D_GL_BLEND, true);
    d3d_gl_blend(GL_ONE, GL_SRC_ALPHA);  // alpha says how much of the picture below shows through
    d3d_gl_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    static const float no_constants[D3D_VERTEX_CONSTANTS][4] = {};
    static const D3DT_uniforms no_uniforms = {};
    d3d_use_program(vertex_shader, pixel_shader, no_uniforms, no_constants[0], no_constants[0]);
    d3d_gl_vertex_array(no_vertices);
    // The shader's triangle covers the whole picture. OpenGL's scissor cuts it to the area.
    for (const D3DT_view_port& area : areas) {
        d3d_gl_scissor(area);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
}

void d3d_flush_2d() {
    if (!any_touched) return;
    gather_areas();
    if (d3d_drawing) put_over_picture();
    ++d3d_counts.layer_flushes;
    for (const D3DT_view_port& area : areas) {
        d3d_counts.layer_pixels += uint32_t(area.width * area.height);
        for (int y = area.y; y < area.y + area.height; ++y)
            std::fill_n(find_pixel(area.x, y), area.width, D3D_TRANSPARENT);
    }
}
