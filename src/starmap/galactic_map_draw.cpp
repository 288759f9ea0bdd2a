#include <algorithm>
#include <cmath>
#include <vector>

#include "base/memory.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "planets/planet_sphere.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "starmap/galactic_map.h"
#include "starmap/galactic_map_local.h"
#include "starmap/star_labels.h"
#include "ui/render_dd.h"

// ---- the stars in view

constexpr int MAX_VIEW_STARS = 10'000;  // if more stars are in view, the rest is left out
// Parsecs. The stars are drawn up to this distance ahead of the camera, and searched up to this distance
// along the x axis, by which their table is sorted.
constexpr int FARTHEST = 60;
constexpr float NEAREST = 0.1f;  // parsecs

namespace {
struct GLT_view_star {  // a star that is seen in this frame
    int star;           // index in gl_galaxy_db
    char letter;        // first letter of the star's spectral class
    float size;         // radius with its corona, parsecs
    float screen_size;  // radius with its corona, pixels
    float depth;        // distance ahead of the camera, parsecs
    int32_t x, y;       // on the screen, pixels
    bool labelled;      // the map shows a label beside the star
};
}  // namespace
static GLT_view_star* gl_view_stars;
static int gl_view_star_count;
static float proj_scale;  // focal length in pixels: offset on the screen = coordinate ÷ depth × proj_scale

// The table of stars is sorted by x, and divided into slices of one parsec. Returns the index of the first
// star in this slice or in a later one, or the number of stars if there is none.
static int first_star_from(int64_t slice) {
    for (int64_t i = std::max<int64_t>(slice, 0); i < GL_X_SLICES; ++i)
        if (gl_x_index[i] != -1) return gl_x_index[i];
    return gl_star_count;
}

static void gl_cull_stars() {
    UT_TRACE("Start of Function");
    gl_view_star_count = 0;
    const double middle_x = d3d_screen_width / 2, middle_y = d3d_screen_height / 2 + gl_v_offset / 2;
    // The slice in the middle of the table begins at x = 0.
    const int64_t slice = int64_t(std::floor(double(gl_cam_pos.x))) + GL_X_SLICES / 2;
    const int first = first_star_from(slice - FARTHEST), end = first_star_from(slice + FARTHEST);
    for (int i = first; i < end && gl_view_star_count < MAX_VIEW_STARS; ++i) {
        const GLT_galaxy_db& star = gl_galaxy_db[i];
        MTT_vector v = {star.x - gl_cam_pos.x, star.y - gl_cam_pos.y, star.z - gl_cam_pos.z};
        mt_unrotate_point(v, gl_cam_pitch, gl_cam_yaw, 0);
        if (v.z <= NEAREST || v.z >= FARTHEST) continue;
        const double scale = double(proj_scale) / double(v.z);
        const float size = gldb_det_star_map_size(star);
        // Leave out stars that are outside the picture with their whole glow.
        const double x = v.x * scale + middle_x, y = v.y * scale + middle_y, radius = size * scale;
        if (x + radius <= rndd_clip_left || x - radius >= rndd_clip_right || y + radius <= rndd_clip_top ||
            y - radius >= rndd_clip_bottom)
            continue;
        // false: draw_stalks decides later which stars have labels.
        gl_view_stars[gl_view_star_count++] = {
            i, char(star.spectra[0].letter), size, float(radius), v.z, int32_t(x), int32_t(y), false};
    }
    UT_TRACE("Start %d %d %d", first, end, gl_view_star_count);
}

int gl_find_star_at_pointer() {
    constexpr float SLACK = 3;  // pixels: most stars are so small that they would be hard to hit
    if (gl_det_mouse_over_win()) return -1;
    const GLT_view_star* found = nullptr;
    for (int i = 0; i < gl_view_star_count; ++i) {
        const GLT_view_star& entry = gl_view_stars[i];
        const float reach = entry.screen_size + SLACK;
        if (float(std::abs(ct_cursor_x - entry.x)) <= reach &&
            float(std::abs(ct_cursor_y - entry.y)) <= reach && (!found || entry.depth < found->depth))
            found = &entry;
    }
    return found ? found->star : -1;
}

static bool is_farther(const GLT_view_star& a, const GLT_view_star& b) {
    // The index makes the order of equally distant stars the same in each frame.
    return a.depth != b.depth ? a.depth > b.depth : a.star < b.star;
}

// Sorts the stars by spectral class, so that all stars of the same colour can be drawn together, and then by
// distance, the farthest first.
static bool gl_compare_star_class(const GLT_view_star& a, const GLT_view_star& b) {
    return a.letter != b.letter ? a.letter > b.letter : is_farther(a, b);
}

// Draws a square with this texture for each star in view. The side of the square is the star's size on the
// map times `factor`, but at least `least_pixels` on the screen: smaller squares would flicker.
static void draw_sprites(int texture_slot, float factor, float least_pixels) {
    d3d_set_pixel_shader(sh_shader(SH_COLOUR_KEY_PS));
    // The shader needs the texture twice: in the second texture stage it looks for exactly black pixels,
    // which it leaves out.
    for (int stage = 0; stage < 2; ++stage) {
        d3d_set_texture(stage, bm_textures[texture_slot].texture);
        d3d_set_sampler_state(stage, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    }
    for (int i = 0; i < gl_view_star_count; ++i) {
        const GLT_view_star& entry = gl_view_stars[i];
        const GLT_galaxy_db& star = gl_galaxy_db[entry.star];
        const float least_side = least_pixels * entry.depth / proj_scale;  // in parsecs, as entry.size
        const float side = std::max(entry.size * factor, least_side);
        rn_add_sprite_vertices(side, side, {star.x, star.y, star.z}, gl_cam_pitch, gl_cam_yaw, 0);
        const uint32_t colour = gldb_det_star_colour(entry.letter);
        // Stars of the same colour follow each other and are drawn together.
        if (i + 1 < gl_view_star_count && gldb_det_star_colour(gl_view_stars[i + 1].letter) == colour)
            continue;
        d3d_set_render_state(D3D_AMBIENT, colour);
        rn_render_sprites();
    }
    d3d_set_pixel_shader(nullptr);
    d3d_set_texture(1, nullptr);
}

// Coronas are spikes of light around a star.
static void draw_coronas() {
    // The material reflects only ambient light, whose colour is set for each star. The last number of
    // `diffuse` is the opacity.
    d3d_set_material(
        {.diffuse = {0, 0, 0, 0.15f}, .ambient = {1, 1, 1, 1}, .specular = {}, .emissive = {}, .power = 50});
    RNT_poly_object corona;
    corona.type = RN_BODY;
    corona.model = pl_star_corona;
    corona.address = D3D_ADDRESS_MIRROR;
    for (int i = 0; i < gl_view_star_count; ++i) {
        const GLT_view_star& entry = gl_view_stars[i];
        constexpr float SMALLEST = 6;  // pixels
        if (entry.screen_size <= SMALLEST) continue;
        const GLT_galaxy_db& star = gl_galaxy_db[entry.star];
        corona.position = {star.x, star.y, star.z};
        corona.scale = entry.size;
        // The catalogue number turns the spikes, so that they differ from star to star.
        corona.x_angle = corona.y_angle = corona.z_angle = star.hip % 36'000 * 10;
        d3d_set_render_state(D3D_AMBIENT, gldb_det_star_colour(entry.letter));
        rn_render_poly(corona);
    }
}

static void gl_draw_stars() {
    UT_TRACE("Start of Function");
    std::sort(gl_view_stars, gl_view_stars + gl_view_star_count, gl_compare_star_class);
    const RNT_restore_states at_end;
    // Use only ambient light: draw_sprites and draw_coronas set it to the colour of each star.
    rn_set_plain_material();
    d3d_enable_light(false);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_transform(D3D_WORLD, {});
    rn_set_blending(D3D_BLEND_SOURCE_COLOUR, D3D_BLEND_ONE);
    constexpr float GLOW_FACTOR = 1, GLOW_PIXELS = 8, DISC_FACTOR = 0.5f, DISC_PIXELS = 1.5f;
    draw_sprites(BM_STAR_GLOW_SLOT, GLOW_FACTOR, GLOW_PIXELS);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_ONE);
    draw_coronas();
    rn_set_plain_material();  // draw_coronas has changed the material and the transform
    d3d_set_transform(D3D_WORLD, {});
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);  // the discs are opaque
    draw_sprites(BM_STAR_DISC_SLOT, DISC_FACTOR, DISC_PIXELS);
}

// ---- discs, circles and lines around a star

constexpr int SIDES = 72;                     // a circle is drawn with this many corners
static MTT_vector gl_ring_points[SIDES + 1];  // a circle with a radius of 1
static std::vector<D3DT_line_vertex> lines;   // corners of lines or triangles that are to be drawn next

void gl_create_scan_display() {
    gl_view_stars = in_malloc_array<GLT_view_star>(MAX_VIEW_STARS, "View Stars");
    lines.reserve(2 * MAX_VIEW_STARS);  // for a stalk below each star
    for (int i = 0; i <= SIDES; ++i) {
        gl_ring_points[i] = {1, 0, 0};
        mt_rotate_point(gl_ring_points[i], 0, i * (MT_TURN / SIDES), 0);
    }
}

// Draws the lines or triangles that have been collected in `lines`, and empties `lines`. The corners are
// relative to this star.
static void draw_lines(D3DT_primitive type, int star) {
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    D3DT_matrix world;
    d3d_create_world_matrix({s.x, s.y, s.z}, 1, 0, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_draw_primitive(type, D3D_LINE_FORMAT, lines.data(), int(lines.size()));
    lines.clear();
}

// `side` is the index of a corner of the circle, from 0 to SIDES.
static void add_ring_point(int side, float radius, uint32_t colour) {
    const MTT_vector& p = gl_ring_points[side];
    lines.push_back({{p.x * radius, 0, p.z * radius}, colour});
}

int gl_det_discs(float radius, float radii[GL_MAX_DISCS]) {
    const int count = std::min(int(std::ceil(radius)), GL_MAX_DISCS);
    // Below 5 parsecs, the last disc isn't cut off at `radius`, but keeps its whole number of parsecs.
    for (int i = 0; i < count; ++i) radii[i] = std::min(float(i + 1), std::max(radius, 5.0f));
    return count;
}

// Returns how bright a disc is in a colour channel (0 red, 1 green, 2 blue). `share` goes from 0 in the
// middle of the disc to 1 at its rim.
static double det_light_of_disc(int channel, float share) {
    constexpr int MIDDLE[3] = {0, 0, 0xdf}, RIM[3] = {0, 0x10, 0x18};
    const double even = MIDDLE[channel] + (RIM[channel] - MIDDLE[channel]) * double(share);
    return even * even / 255;  // squared, so that the light fades faster near the middle
}

// Returns the colour at the distance `away` from the star, where the light of several discs adds up.
static uint32_t det_disc_light(float away, const float* radii, int discs) {
    uint32_t colour = 0;
    for (int channel = 0; channel < 3; ++channel) {
        double light = 0;
        for (int i = 0; i < discs; ++i)  // dividing by `discs` keeps the sum below 256
            if (away <= radii[i]) light += det_light_of_disc(channel, away / radii[i]) / discs;
        colour = colour << 8 | uint32_t(light);
    }
    return colour;
}

// Draws a vertical line from each star within `radius` to the horizontal plane through the star
// `centre_star`. Also decides whether these stars have labels.
static void draw_stalks(int centre_star, float radius) {
    // While the key for labels is held, it reverses the option: hidden labels appear, and visible labels
    // disappear.
    const bool labels = (gl_show_labels != 0) != di_key_held(kb_main_keys[KB_MAIN_SHOW_LABELS]);
    const GLT_galaxy_db& centre = gl_galaxy_db[centre_star];
    for (int i = 0; i < gl_view_star_count; ++i) {
        GLT_view_star& entry = gl_view_stars[i];
        if (gldb_det_star_distance(centre_star, entry.star) >= radius) continue;
        const GLT_galaxy_db& s = gl_galaxy_db[entry.star];
        lines.push_back(
            {{s.x - centre.x, s.y - centre.y, s.z - centre.z}, gldb_det_star_colour(entry.letter)});
        lines.push_back({{s.x - centre.x, 0, s.z - centre.z}, 0});
        entry.labelled |= labels;
    }
    draw_lines(D3D_LINES, centre_star);
}

// The discs lie in the same plane, one inside the other. So they are drawn together, as flat bands of
// triangles around the star.
static void draw_disc_bands(int star, const float* radii, int discs) {
    constexpr int BANDS = 2;  // between the edges of two discs; more bands show finer changes of the colour
    float inner = 0;
    for (int i = 0; i < discs * BANDS; ++i) {
        const float disc_start = i < BANDS ? 0 : radii[i / BANDS - 1];
        const float outer = disc_start + (radii[i / BANDS] - disc_start) * float(i % BANDS + 1) / BANDS;
        const uint32_t bright = det_disc_light(inner, radii, discs),
                       dim = det_disc_light(outer, radii, discs);
        for (int side = 0; side < SIDES; ++side) {  // two triangles for each side
            add_ring_point(side, inner, bright);
            add_ring_point(side, outer, dim);
            add_ring_point(side + 1, outer, dim);
            add_ring_point(side, inner, bright);
            add_ring_point(side + 1, outer, dim);
            add_ring_point(side + 1, inner, bright);
        }
        inner = outer;
    }
    draw_lines(D3D_TRIANGLES, star);
}

static void draw_disc_circles(int star, const float* radii, int discs) {
    constexpr uint32_t LINE = 0x002030;
    for (int i = 0; i < discs; ++i)
        for (int side = 0; side < SIDES; ++side) {
            add_ring_point(side, radii[i], LINE);
            add_ring_point(side + 1, radii[i], LINE);
        }
    for (int side = 0; side < SIDES / 2; side += 3) {  // lines from edge to edge through the middle
        add_ring_point(side, radii[discs - 1], LINE);
        add_ring_point(side + SIDES / 2, radii[discs - 1], LINE);
    }
    draw_lines(D3D_LINES, star);
}

// Draws discs around a star, which show distances, and a stalk for each other star within `radius`.
// `with_circles` also draws the edges of the discs.
static void gl_draw_scan(int star, float radius, bool with_circles) {
    draw_stalks(star, radius);
    float radii[GL_MAX_DISCS];
    const int discs = gl_det_discs(radius, radii);
    draw_disc_bands(star, radii, discs);
    if (with_circles && discs > 0) draw_disc_circles(star, radii, discs);
}

// Draws a white line from one star to another. For each parsec, but at most `most_verticals` times, draws a
// vertical line from the white line to the height of the first star. These lines show how much higher or
// lower the second star is.
static void gl_draw_sel_star_direction(int from, int to, int most_verticals) {
    const GLT_galaxy_db &a = gl_galaxy_db[from], &b = gl_galaxy_db[to];
    const MTT_vector offset = {b.x - a.x, b.y - a.y, b.z - a.z};
    const float horizontal_distance = std::hypot(offset.x, offset.z);
    constexpr uint32_t WHITE = 0xffffff, BLUE = 0x006090;
    const D3DT_line_vertex first_star = {{}, BLUE};
    lines.push_back({{}, WHITE});
    lines.push_back({offset, WHITE});
    for (int i = 1; i <= std::min(most_verticals, int(horizontal_distance)); ++i) {
        const float part = float(i) / horizontal_distance;
        const D3DT_line_vertex on_white_line = {{offset.x * part, offset.y * part, offset.z * part}, WHITE};
        const D3DT_line_vertex foot = {{offset.x * part, 0, offset.z * part}, BLUE};
        // A vertical line, and a line from its foot back to the first star
        lines.insert(lines.end(), {on_white_line, foot, foot, first_star});
    }
    draw_lines(D3D_LINES, from);
}

// The player's option "SNAP TO SELECTED STAR" decides which star has all discs. The other star only has the
// disc of 1 parsec.
static void draw_discs_of_two_stars(int current, float current_radius, int chosen) {
    const bool snap_to_chosen = gl_snap_to_star != 0;
    const float chosen_radius = snap_to_chosen ? gl_scan_radius : 1;
    if (snap_to_chosen) current_radius = 1;
    const int most_verticals = int(gl_scan_radius);
    // The higher star comes first. This order has no effect, because the light of everything that is drawn
    // here adds up.
    const bool chosen_is_lower = gl_galaxy_db[chosen].y > gl_galaxy_db[current].y;  // y points down
    if (chosen_is_lower) {
        gl_draw_sel_star_direction(current, chosen, most_verticals);
        gl_draw_scan(current, current_radius, !snap_to_chosen);
        gl_draw_scan(chosen, chosen_radius, snap_to_chosen);
    } else {
        gl_draw_scan(chosen, chosen_radius, snap_to_chosen);
        gl_draw_scan(current, current_radius, !snap_to_chosen);
        gl_draw_sel_star_direction(current, chosen, most_verticals);
    }
}

static void draw_distance_discs() {
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_texture(0, nullptr);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);

    const int current = sl_cur_star_id, chosen = gl_sel_star;
    // Parsecs: as the player has set it or, while a key is held, as far as the ship can jump.
    const float current_radius =
        di_key_held(kb_galaxy_keys[KB_GALAXY_FUEL_RANGE]) ? gl_det_fuel_range() : gl_scan_radius;
    constexpr bool WITH_CIRCLES = true;
    if (chosen == -1)
        gl_draw_scan(current, current_radius, WITH_CIRCLES);
    else
        draw_discs_of_two_stars(current, current_radius, chosen);
}

// ---- the picture

static void draw_labels() {
    // The nearest label is drawn last, on top.
    std::sort(gl_view_stars, gl_view_stars + gl_view_star_count, is_farther);
    constexpr bool SHOW_FUEL = true;
    for (int i = 0; i < gl_view_star_count; ++i) {
        const GLT_view_star& entry = gl_view_stars[i];
        if (entry.labelled) gl_draw_star_label(entry.star, entry.x, entry.y, SHOW_FUEL);
    }
    constexpr int POINTER_WIDTH = 9;  // pixels: the label stands beside the mouse pointer
    gl_draw_star_label(gl_hover_star, ct_cursor_x + POINTER_WIDTH, ct_cursor_y, SHOW_FUEL);
}

void gl_draw_galactic_map() {
    UT_TRACE("Start of Function");
    rndd_clip_to_screen();
    proj_scale = float(d3d_screen_height / 2) / in_view_tangent;
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_picture(0);
    d3d_set_proj_transform(gl_v_offset / 2.0f);
    // The nebula is drawn around the camera, wherever the camera travels.
    d3d_set_view_transform({}, gl_cam_pitch, gl_cam_yaw, 0);
    rn_reset_scene_values();
    rn_set_plain_material();
    rnsl_render_nebula();
    d3d_set_view_transform(gl_cam_pos, gl_cam_pitch, gl_cam_yaw, 0);
    gl_cull_stars();  // fills gl_view_stars
    gl_hover_star = gl_find_star_at_pointer();
    draw_distance_discs();
    gl_draw_stars();
    draw_labels();
    UT_TRACE("End of Function");
}
