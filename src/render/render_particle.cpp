// render_particle.cpp: draws particles and sparks. They are collected as quads (four-cornered faces) in the
// camera's frame, and then drawn all together.
#include <algorithm>
#include <cmath>
#include <span>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_debris.h"
#include "surface/weather/fractal_cloud.h"
#include "weapons/particles.h"

// Particles and sparks that are less than this many units ahead of the camera aren't drawn.
static constexpr float NEAREST = 0.5f;

// ---- the quads that the next call of the graphics device draws. Each is stored as two triangles, so it has
// six corners.

namespace {
struct Corner {  // a vertex, in the format of D3D_PARTICLE_FORMAT
    MTT_vector position;
    uint32_t colour;
    float u, v;
};
}  // namespace
// Each particle has two quads: one darkens the picture behind the particle, the other adds the particle's
// light. A spark has one quad.
static constexpr int MAX_QUADS = 2 * PT_MAX_PARTICLES + RN_MAX_LINES;
static Corner corners[6 * MAX_QUADS];
static int corner_count;

static void add_quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    for (const Corner* corner : {&a, &b, &c, &a, &c, &d}) corners[corner_count++] = *corner;
}

// In the camera's frame, x leads to the right, y down and z ahead.
static MTT_vector as_seen(const MTT_vector& position) {
    MTT_vector seen = position - sc_camera_pos;
    mt_unrotate_point(seen, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return seen;
}

// ---- sparks

// A spark is drawn as a ribbon, which is equally wide at any distance. The part behind the camera is cut off.
static void add_spark(const RNT_line& line) {
    constexpr float HALF_WIDTH = 0.75f;  // pixels
    constexpr uint32_t BRIGHT = 0xffffffff, FAINT = 0xff181818;
    constexpr float PICTURE = 0.25f;  // height of a spark's picture, as a share of the texture's height
    MTT_vector from = as_seen(line.from), to = as_seen(line.to);
    if (from.z <= NEAREST && to.z <= NEAREST) return;
    const MTT_vector along = to - from;
    if (from.z < NEAREST) from = mt_add_vector(from, along, (NEAREST - from.z) / along.z);
    if (to.z < NEAREST) to = mt_add_vector(to, along, (NEAREST - to.z) / along.z);

    // The ribbon's direction on the screen
    const float x = to.x / to.z - from.x / from.z, y = to.y / to.z - from.y / from.z;
    const float length = sqrtf(x * x + y * y);
    if (!(length > 0)) return;
    const MTT_vector aside = mt_scale_vector({-y, x, 0}, HALF_WIDTH / rn_view.focal_length / length);
    // The spark's colour comes from the middle row of its picture in the texture. The picture gets darker to
    // the right, and line.u grows with the spark's age. Keep one pixel away from the left edge (the texture
    // is 256 pixels wide): filtering would mix in the right edge.
    const float u = std::max(line.u, 1 / 256.0f), v = line.v + PICTURE / 2;
    const auto corner = [&](const MTT_vector& end, float side, uint32_t colour) {
        return Corner{mt_add_vector(end, aside, side * end.z), colour, u, v};
    };
    add_quad(corner(from, -1, BRIGHT), corner(from, 1, BRIGHT), corner(to, 1, FAINT), corner(to, -1, FAINT));
}

// ---- particles

namespace {
struct Seen {  // a particle as the camera sees it
    PTT_particle* particle;
    MTT_vector position;  // in the camera's frame
    PTT_appearance appearance;
};
}  // namespace

// `position` is the middle of the square, in the camera's frame. The result is exact if the square's edges
// are parallel to those of the view.
static float det_covered_pixels(const MTT_vector& position, float half_width) {
    const float scale = rn_view.focal_length / position.z;
    // How many pixels of the square's width (or height) lie within the view
    const auto within = [&](float middle, int32_t view_size) {
        const float edge = float(view_size) / 2;
        return std::max(
            std::min((middle + half_width) * scale, edge) - std::max((middle - half_width) * scale, -edge),
            0.0f);
    };
    return within(position.x, rn_view.right - rn_view.left) *
           within(position.y, rn_view.bottom - rn_view.top);
}

// Fills `seen`. Returns how many pixels the particle covers, 0 if it isn't visible.
static float look_at(PTT_particle& particle, Seen& seen) {
    seen = {&particle, as_seen(particle.position), pt_det_appearance(particle)};
    const float half_width = seen.appearance.half_width;
    if (seen.position.z <= NEAREST || half_width <= 0) return 0;
    // The particle fades when the camera gets close, because the camera may fly through it.
    const float fade = std::clamp(mt_vector_length(seen.position) / half_width - 1, 0.0f, 1.0f);
    for (float& channel : seen.appearance.colour) channel *= fade;
    seen.appearance.shade *= fade;  // how much the particle darkens what is behind it
    // Leave out a particle so faint that its red, green and blue (0 to 255) would be rounded to 0.
    if (*std::max_element(seen.appearance.colour, seen.appearance.colour + 3) < 0.5f) return 0;
    return det_covered_pixels(seen.position, half_width);
}

namespace {
struct Cell {               // a square part of the texture
    float left, top, edge;  // texture coordinates of the cell's upper left corner, and its width
};
}  // namespace

static void add_square(const Seen& seen, const Cell& cell, uint32_t colour) {
    // Half a pixel of the texture (256 x 256), so that the neighbouring cell doesn't show at the edge.
    constexpr float INSET = 0.5f / 256;
    const float cosine = in_cos_table[seen.particle->roll] * seen.appearance.half_width;
    const float sine = in_sin_table[seen.particle->roll] * seen.appearance.half_width;
    const auto corner = [&](float x, float y) {
        const MTT_vector& p = seen.position;
        return Corner{{p.x + x * cosine - y * sine, p.y + x * sine + y * cosine, p.z},
                      colour,
                      cell.left + (x < 0 ? INSET : cell.edge - INSET),
                      cell.top + (y < 0 ? INSET : cell.edge - INSET)};
    };
    add_quad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
}

// The next two functions add the two squares of a particle. If there are too many particles, some aren't
// drawn. Then `strength` is above 1 for the others, so that the whole cloud looks as dark and as bright as
// before.

static void add_shade(const Seen& seen, float strength) {
    static constexpr Cell FIRE = {72 / 256.0f, 72 / 256.0f, 56 / 256.0f}, SMOKE = {0, 0.5f, 0.5f};
    const uint32_t shade = uint32_t(std::min(seen.appearance.shade * strength + 0.5f, 255.0f));
    // The alpha of this colour is 0, so the square only darkens (see rndb_render_particles).
    if (shade) add_square(seen, seen.particle->kind == PT_FIRE ? FIRE : SMOKE, shade * 0x01'01'01);
}

static void add_light(const Seen& seen, float strength) {
    // The part of the texture that shows each kind of particle (PTT_kind)
    static constexpr Cell CELLS[] = {{0.5f, 0, 0.5f}, {0, 0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}};
    uint32_t colour = 0xff;
    for (const float channel : seen.appearance.colour)
        colour = colour << 8 | uint32_t(std::min(channel * strength + 0.5f, 255.0f));
    add_square(seen, CELLS[seen.particle->kind], colour);
}

// Returns how strongly to draw a particle in this frame. `due` is the strength that it should reach, `shown`
// its strength in the last frame, below 0 if it wasn't visible. Without this fading, whole clouds would
// suddenly change.
static float fade_towards(float due, float shown) {
    constexpr float PACE = 0.25f;   // share of the difference that is made up for in each frame
    constexpr float FAINT = 0.15f;  // a particle that fades out disappears below this strength
    if (shown < 0) return due;
    const float next = std::lerp(shown, due, PACE);
    return due > 0 || next > FAINT ? next : 0;
}

// Draws only this share of the particles (0 to 1). Their random `rank` decides which are drawn. `add_one` is
// add_shade or add_light. Each particle remembers in the field `last` how strongly it was drawn in the last
// frame.
static void add_share(std::span<const Seen> particles, double share, void (*add_one)(const Seen&, float),
                      float PTT_strength::*last) {
    constexpr double MOST_STRENGTH = 4;
    const float strength = float(std::min(1 / share, MOST_STRENGTH));
    for (const Seen& seen : particles) {
        float& shown = seen.particle->shown[rn_view.in_window].*last;
        shown = fade_towards(seen.particle->rank <= share ? strength : 0, shown);
        if (shown > 0) add_one(seen, shown);
    }
}

// Returns the number of particles. Sets `covered` to the number of pixels that they cover together.
static int list_seen_particles(bool behind_clouds, Seen seen[PT_MAX_PARTICLES], double& covered) {
    int count = 0;
    covered = 0;
    for (int i = 0; i < pt_particle_count; ++i) {
        PTT_particle& particle = pt_particles[i];
        if (frcl_is_behind_clouds(particle.position) != behind_clouds) continue;
        const float pixels = look_at(particle, seen[count]);
        covered += pixels;
        count += pixels > 0;
        // Forget how strongly the particle was drawn in this view (main picture or window): then the particle
        // appears without fading in when it comes back.
        if (pixels <= 0) particle.shown[rn_view.in_window] = {};
    }
    return count;
}

// First all particles darken the picture behind them, and then all of them add their light, so their order
// doesn't matter.
//
// In a near explosion, particles can cover the screen a hundred times, which would take too long to draw.
// Then only some of them are drawn, but more strongly.
static void add_particles(bool behind_clouds) {
    static constexpr struct {
        double most_pixels;  // how many pixels all particles may cover, if the view is the whole screen
        double darkening;  // share of the drawn particles that darken the picture behind them, as smoke does
    } SPACE = {1'300'000, 0.4}, DAY = {1'000'000, 1};
    // By day, all drawn particles darken the bright sky behind them. In space, 40 % of them are enough.
    const auto& limits = rn_clear_colour ? DAY : SPACE;
    static Seen seen[PT_MAX_PARTICLES];
    double covered;  // pixels
    const int count = list_seen_particles(behind_clouds, seen, covered);
    const double view = double(rn_view.right - rn_view.left) * (rn_view.bottom - rn_view.top);
    const double allowed = limits.most_pixels * view / (double(d3d_screen_width) * d3d_screen_height);
    const double share = covered > allowed ? allowed / covered : 1;
    add_share(std::span(seen, size_t(count)), share * limits.darkening, add_shade, &PTT_strength::shade);
    add_share(std::span(seen, size_t(count)), share, add_light, &PTT_strength::light);
}

void rndb_render_particles(bool behind_clouds) {
    UT_PERF("rndb_render_particles");
    corner_count = 0;
    add_particles(behind_clouds);
    for (int i = 0; i < RN_MAX_LINES; ++i)
        if (in_lines[i].in_use && in_lines[i].drawn && frcl_is_behind_clouds(in_lines[i].to) == behind_clouds)
            add_spark(in_lines[i]);
    if (!corner_count) return;

    const RNT_restore_states keep;
    // The corners are already in the camera's frame.
    d3d_set_transform(D3D_WORLD, {});
    d3d_set_transform(D3D_VIEW, {});
    d3d_set_texture(0, bm_textures[BM_PARTICLES_SLOT].texture);
    for (const uint32_t off : {D3D_LIGHTING, D3D_SPECULAR, D3D_FOG, D3D_DEPTH_WRITE})
        d3d_set_render_state(off, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    // With this blending, a colour whose alpha is 0 only darkens the picture behind it. A colour with alpha
    // adds light.
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_COLOUR);
    d3d_draw_primitive(D3D_TRIANGLES, D3D_PARTICLE_FORMAT, corners, corner_count);
    d3d_set_transform(D3D_VIEW, keep.before.transforms[D3D_VIEW]);
}
