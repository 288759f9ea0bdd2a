#include "render/hw_ship_mirror_text.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "render/render.h"
#include "render/render_ship.h"
#include "shipgen/ship_records.h"
#include "ui/render_dd.h"

// Position and size of the plate with the ship's name, in pixels of the advertisement. The plate leaves the
// left edge free, because the frames of the advertising screens take their colour from this edge.
static constexpr D3DT_view_port PLATE = {10, 192, HWSHMT_WIDTH - 20, 60};

// ---- the name plate

static std::vector<uint32_t> paint_plate(const char* name) {
    constexpr uint32_t GROUND = 0xff14'0c2c, RIM = 0xfff2'a81a, LETTERS = 0xffff'f0c8;
    constexpr int RIM_WIDTH = 2, LARGEST = 4;  // pixels; largest factor by which the letters are enlarged
    const int length = std::max(int(strlen(name)), 1);
    constexpr int MARGIN = 8;  // free pixels on either side of the name
    const int scale = std::clamp((PLATE.width - 2 * MARGIN) / (length * wn_char_width), 1, LARGEST);
    const int left = (PLATE.width - length * wn_char_width * scale) / 2;
    const int top = (PLATE.height - wn_char_height * scale) / 2;
    std::vector<uint32_t> pixels;
    for (int y = 0; y < PLATE.height; ++y)
        for (int x = 0; x < PLATE.width; ++x) {
            const int column = (x - left) / scale, row = (y - top) / scale;
            const bool letter =
                x >= left && y >= top && column < length * wn_char_width && row < wn_char_height &&
                rndd_glyph_has_pixel(name[column / wn_char_width], column % wn_char_width, row);
            const bool rim = std::min({x, y, PLATE.width - 1 - x, PLATE.height - 1 - y}) < RIM_WIDTH;
            pixels.push_back(letter ? LETTERS : rim ? RIM : GROUND);
        }
    return pixels;
}

bool hwshmt_create_picture(HWSHMT_picture& picture, const char* name) {
    picture = {d3d_create_texture(HWSHMT_WIDTH, HWSHMT_HEIGHT, D3D_TEXTURE_TARGET | D3D_TEXTURE_MIPMAPS),
               d3d_create_texture(PLATE.width, PLATE.height, 0)};
    if (picture.texture && picture.plate && !d3d_fill_texture(picture.plate, paint_plate(name).data()))
        return true;
    hwshmt_release_picture(picture);
    return false;
}

void hwshmt_release_picture(HWSHMT_picture& picture) {
    d3d_release_texture(picture.texture);
    d3d_release_texture(picture.plate);
}

// ---- the picture

// The camera stands at the origin and looks along the z axis. At the distance 1, it sees `tangent_x` to
// either side, and `tangent_y` up and down.
static void set_view(const D3DT_view_port& port, float tangent_x, float tangent_y) {
    D3DT_matrix projection;
    projection.m[0][0] = 1 / tangent_x;
    projection.m[1][1] = -1 / tangent_y;  // -y is up
    projection.m[2][3] = 1;               // x and y are divided by the distance z
    projection.m[3][3] = 0;
    d3d_set_transform(D3D_PROJECTION, projection);
    d3d_set_view_port(port);
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_render_state(D3D_FOG, 0);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
}

void hwshmt_draw_flat(D3DT_texture* texture, const D3DT_view_port& port) {
    // The texture is drawn on a square. Its distance from the camera is half its width, so it fills the view.
    constexpr float AWAY = 10;
    // Position, normal, texture coordinates
    static constexpr D3DT_vertex CORNERS[] = {{-AWAY, -AWAY, AWAY, 0, 0, -1, 0, 0},
                                              {-AWAY, AWAY, AWAY, 0, 0, -1, 0, 1},
                                              {AWAY, AWAY, AWAY, 0, 0, -1, 1, 1},
                                              {AWAY, -AWAY, AWAY, 0, 0, -1, 1, 0}};
    const RNT_restore_states at_end;
    set_view(port, 1, 1);
    d3d_set_transform(D3D_WORLD, D3DT_matrix());
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
    d3d_set_texture(0, texture);
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, CORNERS, 4);
}

// The larger the ship, the farther away stands the camera, so every ship appears equally large.
static void draw_ship(SDSHT_ship& ship, int32_t angle) {
    // The part of the picture that the ship is drawn into: left, top, width and height in pixels. Its lower
    // edge lies behind the name plate, which is drawn later.
    constexpr D3DT_view_port STAGE = {0, 0, HWSHMT_WIDTH, 216};
    constexpr float TANGENT = 0.3f;  // at the distance 1, the camera sees this far up and down
    // Every ship appears 1.35 times as long as the view is high. It fits, because the view is much wider.
    constexpr float LENGTH = 1.35f;
    const float distance = ship.size / TANGENT / LENGTH;  // ship.size is half the ship's length
    set_view(STAGE, TANGENT * STAGE.width / STAGE.height, TANGENT);
    d3d_clear_depth();
    d3d_set_light(d3d_make_point_light({-distance / 2, -distance / 2, 0}, 1, 1));
    d3d_enable_light(true);
    d3d_set_render_state(D3D_AMBIENT, 0x808080);
    constexpr int32_t TILT = 12'000;  // 12 degrees
    constexpr int NO_MARKED_COMPONENT = -1;
    rnsh_render_info_ship(ship, {0, 0, distance}, TILT, angle, 0, NO_MARKED_COMPONENT);
}

void hwshmt_draw_picture(const HWSHMT_picture& picture, D3DT_texture* backdrop, SDSHT_ship& ship,
                         int32_t angle) {
    const RNT_restore_states at_end;
    d3d_set_target(picture.texture);
    hwshmt_draw_flat(backdrop, {0, 0, HWSHMT_WIDTH, HWSHMT_HEIGHT});
    draw_ship(ship, angle);
    hwshmt_draw_flat(picture.plate, PLATE);
    d3d_set_target(nullptr);
}
