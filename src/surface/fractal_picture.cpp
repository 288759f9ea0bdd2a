// fractal_picture.cpp: paints the textures of the ground, with the volcanoes and settlements on them.
#include <algorithm>
#include <cmath>
#include <span>

#include "base/memory.h"
#include "base/options.h"
#include "mesh/sphere.h"
#include "planets/planet_texture.h"
#include "surface/fractal_local.h"

TXT_generator fr_surface_text_gen;
TXT_noise_table* fr_noise_table;
uint32_t (*fr_colour_table)[TX_PALETTE];
TXT_sphere_map fr_texture_area;
int fr_shown_texture_slot = FR_PLANET_TEXTURE_SLOT;
uint32_t fr_beach_colour;

void fr_init_texture_pools() {
    fr_noise_table = in_malloc_array<TXT_noise_table>(1, "Fractal Noise");
    fr_colour_table = in_malloc_array<uint32_t[TX_PALETTE]>(FR_SHADES, "Fractal Colours");
}

// Marks the colours of the sea in the planet's palette by an alpha of 255. Near the ground, where water is
// drawn over the land, the shader replaces the marked colours by the colour of the beach (fr_beach_colour).
// Otherwise some of the sea's colour would lie on dry land, because the texture is coarse.
static void mark_sea() {
    constexpr int SEA_LEVEL = TX_PALETTE / 2, BEACH = SEA_LEVEL + 50;
    uint32_t(&palette)[TX_PALETTE] = fr_surface_text_gen.palette;
    fr_beach_colour = palette[BEACH];
    for (int i = 0; i < SEA_LEVEL; ++i) palette[i] |= 0xff00'0000;
}

static uint32_t change_brightness(uint32_t colour, int change) {
    uint32_t result = 0;
    for (int shift : {0, 8, 16}) {
        const int channel = int(colour >> shift & 255);
        result |= uint32_t(std::clamp(channel + change, 0, 255)) << shift;
    }
    return result;
}

static void fill_colour_table() {
    mt_seed_random(fr_planet->text_seed);
    for (int shade = 0; shade < FR_SHADES; ++shade)
        for (int height = 0; height < TX_PALETTE; ++height) {
            const int change = mt_random() % 32 - 16 - 2 * shade;
            fr_colour_table[shade][height] = change_brightness(fr_surface_text_gen.palette[height], change);
        }
}

// The planet's model is made with the same noise, so the ground matches the model.
void fr_init_surface_texture() {
    const TXT_template& texture_template =
        pltx_det_templates(fr_planet->type)->templates[fr_planet->text_temp];
    txut_set_temp_generator(texture_template, fr_planet->text_seed, fr_surface_text_gen, *fr_noise_table);
    fr_surface_text_gen.raw_output = 1;  // 1: don't cut off heights above 1
    fill_colour_table();
    mark_sea();
}

bool fr_can_paint_close_ups() {
    return op_user_options.surface_detail == 1 && bm_textures[FR_FIRST_CLOSE_UP_SLOT].pixels &&
           bm_textures[FR_FIRST_CLOSE_UP_SLOT + 1].pixels;
}

bool fr_cycle_has_close_up() {
    return fr_texture_area.longitudes < MT_TURN;
}

// ---- texture coordinates

void fr_det_texture_coords(const MTT_vector& direction, const TXT_sphere_map& area, int slot,
                           float coords[2]) {
    sdpg_det_sphere_coords(direction, area.longitudes, area.latitudes, area.turn_about_y, area.turn_about_z,
                           coords);
    // Move the coordinates by half a texel: a texel's colour was computed for its upper left corner, but is
    // shown in its middle. In the last row, stop at the middle: beyond it, the texture filter would mix in
    // the first row, which shows the other pole.
    const float half_texel = 0.5f / bm_textures[slot].width;
    coords[0] += half_texel;
    coords[1] = std::min(coords[1] + half_texel, 1 - half_texel);
}

void fr_unwrap_texture_coords(float coords[3][2]) {
    constexpr float POLE = 0.0011f;  // a corner so near to the upper or lower edge is at a pole
    int pole = -1;                   // corner at a pole, -1 for none
    float rightmost = 0;
    for (int k = 0; k < 3; ++k) {
        if (coords[k][1] < POLE || coords[k][1] > 1 - POLE)
            pole = k;
        else
            rightmost = std::max(rightmost, coords[k][0]);
    }
    // No face is wider than half the texture. If a face seems to be, the edge of the texture runs through it:
    // move its left corners by one width, beyond the right edge.
    for (int k = 0; k < 3; ++k)
        if (rightmost - coords[k][0] > 0.5f) coords[k][0] += 1;
    // A pole has no longitude of its own: use the mean of the other two corners.
    if (pole >= 0) coords[pole][0] = (coords[(pole + 1) % 3][0] + coords[(pole + 2) % 3][0]) / 2;
}

// ---- painting

static TXT_generator& aim_painter(int slot) {
    fr_surface_text_gen.image = &bm_textures[slot];
    return fr_surface_text_gen;
}

bool frsd_paint_texture(int slot, const TXT_sphere_map& area, uint32_t& row, uint32_t texels) {
    return txpe_sphere_perlin_noise_ts(aim_painter(slot), *fr_noise_table, row, texels, area);
}

void frsd_send_texture(int slot) {
    bm_copy_text_image_to_surface(bm_textures[slot].pixels, bm_textures[slot]);
}

// Moves the corners of a triangle away from its middle, points[0], by `margin` texels.
static void enlarge(TXT_corner points[4], double margin) {
    for (TXT_corner& point : std::span(points + 1, 3)) {
        const double x = point.x - points[0].x, y = point.y - points[0].y, length = hypot(x, y);
        if (length == 0) continue;
        point.x += float(margin * x / length);
        point.y += float(margin * y / length);
    }
}

// Computes where a triangle of ground lies in the texture. points[0] becomes its middle, the others its
// corners.
static void find_points(int slot, const TXT_sphere_map& area, const MTT_vector directions[3],
                        const float heights[3], float middle_height, TXT_corner points[4]) {
    float coords[3][2];
    for (int k = 0; k < 3; ++k) fr_det_texture_coords(directions[k], area, slot, coords[k]);
    if (slot == FR_PLANET_TEXTURE_SLOT) fr_unwrap_texture_coords(coords);
    const float size = bm_textures[slot].width;  // the texture is square
    points[0] = {0, 0, middle_height};
    for (int k = 0; k < 3; ++k) {
        points[k + 1] = {coords[k][0] * size, coords[k][1] * size, heights[k]};
        points[0].x += points[k + 1].x / 3;
        points[0].y += points[k + 1].y / 3;
    }
}

// Paints a triangle of ground in the colours of its heights. Its middle has a height of its own, like the top
// of a pyramid. `margin` enlarges it by this many texels, so that no gaps are left between triangles.
static void paint_pyramid(int slot, const TXT_sphere_map& area, const MTT_vector directions[3],
                          const float heights[3], float middle_height, double margin = 0) {
    TXT_corner points[4];
    find_points(slot, area, directions, heights, middle_height, points);
    enlarge(points, margin);
    txgn_fill_triangle(aim_painter(slot), points);
    if (slot != FR_PLANET_TEXTURE_SLOT) return;
    // The texture of the whole planet goes all around it. So what lies beyond its right edge appears at its
    // left edge: paint the triangle again, one width farther left.
    for (TXT_corner& point : points) point.x -= float(bm_textures[slot].width);
    txgn_fill_triangle(aim_painter(slot), points);
}

// The volcano covers one face of the planet's model.
static void paint_volcano(int slot, const TXT_sphere_map& area, const PLT_volcano_site& site) {
    const FRT_fractal_poly& base = *fr_fractal_poly_next;
    MTT_vector corners[3];
    for (int k = 0; k < 3; ++k) corners[k] = base.directions[base.faces[site.site_face].vertices[k]];
    constexpr float SUMMIT = 1;  // the height value of high mountains
    paint_pyramid(slot, area, corners, site.corner_heights, SUMMIT);
}

static void paint_settlement(int slot, const TXT_sphere_map& area, int settlement) {
    constexpr double MARGIN = 2;
    // On planets with a sea, no ground is painted as lower than this, because it would get the colour of the
    // sea.
    const float lowest = pl_is_rock(fr_planet_type) ? 0 : fr_planet->plant_level_low;
    frtsct_visit_ground(settlement, [&](const FRT_site_corner(&corners)[3]) {
        MTT_vector directions[3];
        float heights[3];
        for (int k = 0; k < 3; ++k) {
            directions[k] = corners[k].direction;
            heights[k] = std::max(corners[k].height, lowest);
        }
        // With this height in the middle, paint_pyramid paints a flat triangle.
        const float middle_height = (heights[0] + heights[1] + heights[2]) / 3;
        paint_pyramid(slot, area, directions, heights, middle_height, MARGIN);
    });
}

// The texture of the whole planet gets all volcanoes and settlements, a close-up only those within the
// horizon.
static void paint_sites(int slot, const TXT_sphere_map& area) {
    const bool all = slot == FR_PLANET_TEXTURE_SLOT;
    for (int i = 0; i < fr_planet->volcano_count; ++i) {
        const PLT_volcano_site& site = fr_planet->volcano_sites[i];
        if (all || site.surface_face != -1) paint_volcano(slot, area, site);
    }
    for (int i = 0; i < fr_planet->city_count + fr_planet->base_count; ++i)
        if (all || fr_planet->cities[i].surface_face != -1) paint_settlement(slot, area, i);
}

void frsd_paint_sites() {
    paint_sites(FR_PLANET_TEXTURE_SLOT, {});
}

void frsd_paint_window_sites(int slot) {
    paint_sites(slot, fr_texture_area);
}
