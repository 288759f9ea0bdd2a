// fractal_picture.cpp: the picture that lies on the land, and the marks of volcanoes and settlements on it.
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

// The picture is coarser than the ground, so its sea reaches over dry land. Where water is drawn, ground_at
// in common/ground.txt gives the beach's colour to what alpha marks as sea.
static void mark_sea() {
    constexpr int SEA_LEVEL = TX_PALETTE / 2, BEACH = SEA_LEVEL + 50;
    uint32_t(&palette)[TX_PALETTE] = fr_surface_text_gen.palette;
    fr_beach_colour = palette[BEACH];
    for (int i = 0; i < SEA_LEVEL; ++i) palette[i] |= 0xff00'0000;
}

void fr_init_surface_texture() {
    const TXT_template& look = pltx_det_templates(fr_planet->type)->templates[fr_planet->text_temp];
    txut_set_temp_generator(look, fr_planet->text_seed, fr_surface_text_gen, *fr_noise_table);
    fr_surface_text_gen.raw_output = 1;  // peaks go above 1

    mt_seed_random(fr_planet->text_seed);
    for (int shade = 0; shade < FR_SHADES; ++shade)
        for (int i = 0; i < TX_PALETTE; ++i) {
            const int change = mt_random() % 32 - 16 - 2 * shade;
            uint32_t colour = 0;
            for (int shift : {0, 8, 16}) {
                const int channel = int(fr_surface_text_gen.palette[i] >> shift & 255);
                colour |= uint32_t(std::clamp(channel + change, 0, 255)) << shift;
            }
            fr_colour_table[shade][i] = colour;
        }
    mark_sea();
}

bool fr_can_paint_close_ups() {
    return op_user_options.surface_detail == 1 && bm_textures[FR_FIRST_CLOSE_UP_SLOT].pixels &&
           bm_textures[FR_FIRST_CLOSE_UP_SLOT + 1].pixels;
}

bool fr_cycle_has_close_up() {
    return fr_texture_area.longitudes < MT_TURN;
}

// ---- places on a picture

void fr_det_texture_coords(const MTT_vector& direction, const TXT_sphere_map& map, int slot,
                           float coords[2]) {
    sdpg_det_sphere_coords(direction, map.longitudes, map.latitudes, map.turn_about_y, map.turn_about_z,
                           coords);
    // A texel shows the place at its upper left corner. Beyond the middle of the last row the other pole
    // would shine through.
    const float half_texel = 0.5f / bm_textures[slot].width;
    coords[0] += half_texel;
    coords[1] = std::min(coords[1] + half_texel, 1 - half_texel);
}

void fr_unwrap_texture_coords(float coords[3][2]) {
    constexpr float POLE = 0.0011f;  // a little more than half a texel of the smallest picture
    int pole = -1;
    float greatest = 0;
    for (int k = 0; k < 3; ++k) {
        if (coords[k][1] < POLE || coords[k][1] > 1 - POLE)
            pole = k;
        else
            greatest = std::max(greatest, coords[k][0]);
    }
    for (int k = 0; k < 3; ++k)
        if (greatest - coords[k][0] > 0.5f) coords[k][0] += 1;
    if (pole >= 0) coords[pole][0] = (coords[(pole + 1) % 3][0] + coords[(pole + 2) % 3][0]) / 2;
}

// ---- painting

static TXT_generator& painter_of(int slot) {
    fr_surface_text_gen.image = &bm_textures[slot];
    return fr_surface_text_gen;
}

bool frsd_paint_texture(int slot, const TXT_sphere_map& map, uint32_t& row, uint32_t texels) {
    return txpe_sphere_perlin_noise_ts(painter_of(slot), *fr_noise_table, row, texels, map);
}

void frsd_send_texture(int slot) {
    bm_copy_text_image_to_surface(bm_textures[slot].pixels, bm_textures[slot]);
}

// The triangle of those directions and height values, with one more height in its middle. The margin moves
// its corners out, in texels: small triangles beside each other would leave gaps.
static void paint_pyramid(int slot, const TXT_sphere_map& map, const MTT_vector directions[3],
                          const float heights[3], float middle_height, double margin = 0) {
    const bool whole = slot == FR_PLANET_TEXTURE_SLOT;
    float coords[3][2];
    for (int k = 0; k < 3; ++k) fr_det_texture_coords(directions[k], map, slot, coords[k]);
    if (whole) fr_unwrap_texture_coords(coords);

    const float size = bm_textures[slot].width;
    TXT_corner points[4] = {{0, 0, middle_height}};
    for (int k = 0; k < 3; ++k) {
        points[k + 1] = {coords[k][0] * size, coords[k][1] * size, heights[k]};
        points[0].x += points[k + 1].x / 3;
        points[0].y += points[k + 1].y / 3;
    }
    for (TXT_corner& point : std::span(points).subspan(1)) {
        const double x = point.x - points[0].x, y = point.y - points[0].y, length = hypot(x, y);
        if (length == 0) continue;
        point.x += float(margin * x / length);
        point.y += float(margin * y / length);
    }
    txgn_fill_triangle(painter_of(slot), points);
    if (!whole) return;
    for (TXT_corner& point : points) point.x -= size;  // what lies beyond the seam
    txgn_fill_triangle(painter_of(slot), points);
}

static void paint_volcano(int slot, const TXT_sphere_map& map, const PLT_volcano_site& site) {
    const FRT_fractal_poly& base = *fr_fractal_poly_next;
    MTT_vector corners[3];
    for (int k = 0; k < 3; ++k) corners[k] = base.directions[base.faces[site.site_face].vertices[k]];
    paint_pyramid(slot, map, corners, site.corner_heights, 1);
}

// What was raised out of the sea looks dry. Where it still lies below, the water covers it.
static void paint_settlement(int slot, const TXT_sphere_map& map, int number) {
    constexpr double MARGIN = 2;
    const float lowest = pl_is_rock(fr_planet_type) ? 0 : fr_planet->plant_level_low;
    frtsct_visit_ground(number, [&](const FRT_site_corner(&corners)[3]) {
        MTT_vector directions[3];
        float heights[3];
        for (int k = 0; k < 3; ++k) {
            directions[k] = corners[k].direction;
            heights[k] = std::max(corners[k].height, lowest);
        }
        paint_pyramid(slot, map, directions, heights, (heights[0] + heights[1] + heights[2]) / 3, MARGIN);
    });
}

// The picture then shows the heights that the ground gets there.
static void paint_sites(int slot, const TXT_sphere_map& map) {
    const bool all = slot == FR_PLANET_TEXTURE_SLOT;
    for (int i = 0; i < fr_planet->volcano_count; ++i) {
        const PLT_volcano_site& site = fr_planet->volcano_sites[i];
        if (all || site.surface_face != -1) paint_volcano(slot, map, site);
    }
    for (int i = 0; i < fr_planet->city_count + fr_planet->base_count; ++i)
        if (all || fr_planet->cities[i].surface_face != -1) paint_settlement(slot, map, i);
}

void frsd_paint_sites() {
    paint_sites(FR_PLANET_TEXTURE_SLOT, {});
}

void frsd_paint_window_sites(int slot) {
    paint_sites(slot, fr_texture_area);
}
