// render_particle.cpp: particles and sparks, as quads in the camera's frame, all in one draw.
#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_debris.h"
#include "surface/weather/fractal_cloud.h"
#include "weapons/particles.h"

static constexpr float NEAREST = 0.5f;  // units ahead of the camera

// ---- the quads of this picture

namespace {
struct Corner {
    MTT_vector position;
    uint32_t colour;
    float u, v;
};
}  // namespace
static constexpr int MAX_QUADS = 2 * PT_MAX_PARTICLES + RN_MAX_LINES;  // shade and light of each
static Corner corners[6 * MAX_QUADS];
static int corner_count;

static void add_quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    for (const Corner* corner : {&a, &b, &c, &a, &c, &d}) corners[corner_count++] = *corner;
}

static MTT_vector as_seen(const MTT_vector& position) {
    MTT_vector seen = position - sc_camera_pos;
    mt_unrotate_point(seen, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return seen;
}

// ---- sparks: ribbons of the same width at any distance

static void add_spark(const RNT_line& line) {
    constexpr float HALF_WIDTH = 0.75f;  // pixels
    constexpr uint32_t BRIGHT = 0xffffffff, FAINT = 0xff181818;
    constexpr float ROW = 0.125f;  // the middle of the sparks' cell
    MTT_vector from = as_seen(line.from), to = as_seen(line.to);
    if (from.z <= NEAREST && to.z <= NEAREST) return;
    const MTT_vector way = to - from;
    if (from.z < NEAREST) from = mt_add_vector(from, way, (NEAREST - from.z) / way.z);
    if (to.z < NEAREST) to = mt_add_vector(to, way, (NEAREST - to.z) / way.z);

    const float x = to.x / to.z - from.x / from.z, y = to.y / to.z - from.y / from.z;  // on the screen
    const float length = sqrtf(x * x + y * y);
    if (!(length > 0)) return;
    const MTT_vector aside = mt_scale_vector({-y, x, 0}, HALF_WIDTH / rn_view.focal_length / length);
    const float u = std::max(line.u, 1 / 256.0f), v = line.v + ROW;
    const auto corner = [&](const MTT_vector& end, float side, uint32_t colour) {
        return Corner{mt_add_vector(end, aside, side * end.z), colour, u, v};
    };
    add_quad(corner(from, -1, BRIGHT), corner(from, 1, BRIGHT), corner(to, 1, FAINT), corner(to, -1, FAINT));
}

// ---- particles

namespace {
struct Seen {
    PTT_particle* particle;
    MTT_vector place;
    PTT_appearance look;
};
}  // namespace

// Pixels of the view that a square of that half width covers, as if it weren't rolled.
static float det_cover(const MTT_vector& place, float half_width) {
    const float scale = rn_view.focal_length / place.z;
    const auto within = [&](float middle, int32_t view_size) {
        const float edge = float(view_size) / 2;
        return std::max(
            std::min((middle + half_width) * scale, edge) - std::max((middle - half_width) * scale, -edge),
            0.0f);
    };
    return within(place.x, rn_view.right - rn_view.left) * within(place.y, rn_view.bottom - rn_view.top);
}

// Returns the pixels that it covers, 0 when it isn't seen.
static float look_at(PTT_particle& particle, Seen& seen) {
    seen = {&particle, as_seen(particle.position), pt_det_appearance(particle)};
    const float half_width = seen.look.half_width;
    if (seen.place.z <= NEAREST || half_width <= 0) return 0;
    // It fades before the camera flies through it.
    const float fade = std::clamp(mt_vector_length(seen.place) / half_width - 1, 0.0f, 1.0f);
    for (float& channel : seen.look.colour) channel *= fade;
    seen.look.shade *= fade;
    if (*std::max_element(seen.look.colour, seen.look.colour + 3) < 0.5f) return 0;
    return det_cover(seen.place, half_width);
}

namespace {
struct Cell {  // of the picture
    float left, top, edge;
};
}  // namespace

static void add_square(const Seen& seen, const Cell& cell, uint32_t colour) {
    constexpr float INSET = 0.5f / 256;
    const float cosine = in_cos_table[seen.particle->roll] * seen.look.half_width;
    const float sine = in_sin_table[seen.particle->roll] * seen.look.half_width;
    const auto corner = [&](float x, float y) {
        const MTT_vector& p = seen.place;
        return Corner{{p.x + x * cosine - y * sine, p.y + x * sine + y * cosine, p.z},
                      colour,
                      cell.left + (x < 0 ? INSET : cell.edge - INSET),
                      cell.top + (y < 0 ? INSET : cell.edge - INSET)};
    };
    add_quad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
}

// `strength` makes up for those that are left out.
static void add_shade(const Seen& seen, float strength) {
    static constexpr Cell FIRE = {72 / 256.0f, 72 / 256.0f, 56 / 256.0f}, SMOKE = {0, 0.5f, 0.5f};
    const uint32_t shade = uint32_t(std::min(seen.look.shade * strength + 0.5f, 255.0f));
    if (shade) add_square(seen, seen.particle->kind == PT_FIRE ? FIRE : SMOKE, shade * 0x01'01'01);
}

static void add_light(const Seen& seen, float strength) {
    static constexpr Cell CELLS[] = {{0.5f, 0, 0.5f}, {0, 0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}};  // by PTT_kind
    uint32_t colour = 0xff;
    for (const float channel : seen.look.colour)
        colour = colour << 8 | uint32_t(std::min(channel * strength + 0.5f, 255.0f));
    add_square(seen, CELLS[seen.particle->kind], colour);
}

// Whoever is left out from now on fades away, and who joins in fades in: the share changes with each frame,
// and whole clouds would jump. The others make up for it at the same pace.
static float fade_towards(float due, float shown) {
    constexpr float PACE = 0.25f, FAINT = 0.15f;
    if (shown < 0) return due;
    const float next = std::lerp(shown, due, PACE);
    return due > 0 || next > FAINT ? next : 0;
}

// First all of them darken what is behind them, then all of them shine. So their order doesn't show, and over
// black the shade neither. An explosion close by asks for the screen a hundred times over. Only the share
// that fits is drawn then, and stronger for it. Those that fade away come on top of that.
static void add_particles(bool behind_clouds) {
    constexpr double MOST_STRENGTH = 4;
    static constexpr struct {
        double most_pixels, shading;  // the share of particles that darken, for the others too
    } SPACE = {1'300'000, 0.4}, DAY = {1'000'000, 1};
    const auto& limits = rn_clear_colour ? DAY : SPACE;  // in space there is mostly nothing behind them
    static Seen seen[PT_MAX_PARTICLES];
    int count = 0;
    double cover = 0;
    for (int i = 0; i < pt_particle_count; ++i) {
        PTT_particle& particle = pt_particles[i];
        if (frcl_is_behind_clouds(particle.position) != behind_clouds) continue;
        const float pixels = look_at(particle, seen[count]);
        cover += pixels;
        count += pixels > 0;
        if (pixels <= 0) particle.shown[rn_view.in_window] = {};
    }
    const double view = double(rn_view.right - rn_view.left) * (rn_view.bottom - rn_view.top);
    const double allowed = limits.most_pixels * view / (double(d3d_screen_width) * d3d_screen_height);
    const double share = cover > allowed ? allowed / cover : 1;
    const auto add = [&](auto add_one, double part, float PTT_strength::*shown) {
        const float strength = float(std::min(1 / part, MOST_STRENGTH));
        for (int i = 0; i < count; ++i) {
            float& own = seen[i].particle->shown[rn_view.in_window].*shown;
            own = fade_towards(seen[i].particle->rank <= part ? strength : 0, own);
            if (own > 0) add_one(seen[i], own);
        }
    };
    add(add_shade, share * limits.shading, &PTT_strength::shade);
    add(add_light, share, &PTT_strength::light);
}

void rndb_render_particles(bool behind_clouds) {
    UT_PERF("rndb_render_particles");
    corner_count = 0;
    add_particles(behind_clouds);
    for (int i = 0; i < RN_MAX_LINES; ++i)
        if (in_lines[i].in_use && in_lines[i].drawn && frcl_is_behind_clouds(in_lines[i].to) == behind_clouds)
            add_spark(in_lines[i]);
    if (!corner_count) return;

    const RNT_keep_states keep;
    d3d_set_transform(D3D_WORLD, {});
    d3d_set_transform(D3D_VIEW, {});
    d3d_set_texture(0, bm_textures[BM_PARTICLES_SLOT].texture);
    for (const uint32_t off : {D3D_LIGHTING, D3D_SPECULAR, D3D_FOG, D3D_DEPTH_WRITE})
        d3d_set_render_state(off, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    // Without alpha a colour only darkens. Within either kind the order doesn't matter.
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_COLOUR);
    d3d_draw_primitive(D3D_TRIANGLES, D3D_PARTICLE_FORMAT, corners, corner_count);
    d3d_set_transform(D3D_VIEW, keep.before.transforms[D3D_VIEW]);
}
