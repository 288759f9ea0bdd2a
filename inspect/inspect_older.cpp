// inspect_older.cpp: a command that draws everything that the functions in planets/older/ build. The game
// doesn't use these functions, and has no textures for their models, so the textures are painted here. A face
// is drawn only from its front, so a face that points inwards looks like a hole.
#include <algorithm>

#include "device/picture/bmp.h"
#include "inspect.h"
#include "mesh/convert.h"
#include "planets/atmosphere.h"
#include "planets/nebula.h"
#include "planets/older/banded_bodies.h"
#include "planets/older/gradient_painters.h"
#include "planets/older/ground_levels.h"
#include "planets/older/plain_noise.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "planets/ring.h"
#include "planets/texture/texture_effects_local.h"
#include "planets/texture/texture_sphere.h"
#include "planets/texture/texture_utility.h"
#include "render/render.h"
#include "scenes/older.h"
#include "sheet.h"
#include "ui/render_dd.h"

namespace {

constexpr int CELLS = 24;        // pictures on the sheet
constexpr int EDGE = PLTX_EDGE;  // width and height of each picture
Sheet sheet = {.columns = 6, .edge = EDGE};

// ---- models

// How a model is drawn. A glowing one has the full colours of its texture, and no dark side.
enum Lighting : bool { GLOWING = false, IN_SUNLIGHT = true };

// `colour` returns the colour of the texel (u, v).
template <class Colour>
void paint_texture(int slot, Colour colour) {
    constexpr int SIZE = 256;
    std::vector<uint32_t> pixels(SIZE * SIZE);
    for (int i = 0; i < SIZE * SIZE; ++i) pixels[size_t(i)] = colour(i % SIZE, i / SIZE) | 0xff00'0000;
    bm_create_image(bm_textures[slot], SIZE, SIZE, BM_NO_PIXELS, 0);
    bm_copy_text_image_to_surface(pixels.data(), bm_textures[slot]);
}

// Scales the model so that a sphere of this radius would fill the cell.
void draw_model(uint16_t row, float radius, Lighting lighting = IN_SUNLIGHT) {
    const INT_d3d_poly_def& model = *sp_find_model(row);
    D3DT_matrix world;
    // At this distance, a sphere with this radius fills one picture of the sheet.
    constexpr float DISTANCE = 7'000, DRAWN_RADIUS = 1'000;
    constexpr int32_t TILT = 340'000;  // thousandths of a degree: seen from 20 degrees above
    d3d_create_world_matrix({0, 0, DISTANCE}, DRAWN_RADIUS / radius, TILT, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    set_cell_view(sheet.picture());
    d3d_set_render_state(D3D_LIGHTING, lighting);
    d3d_set_texture(0, bm_textures[model.texture].texture);
    if (model.index_count)
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, model.vertex_buffer, model.index_buffer, 0,
                                    model.index_count);
    else
        d3d_draw_primitive_vb(D3D_TRIANGLES, model.vertex_buffer, 0, model.vertex_count);
}

void draw_mesh(SDT_work_poly& mesh, float radius, Lighting lighting = IN_SUNLIGHT) {
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, mesh);
    draw_model(row, radius, lighting);
    sp_release_model(row);
}

// Draws a model that adds its light to what is behind it, such as air or a nebula.
void draw_glow(uint16_t row, float radius) {
    const RNT_restore_states at_end;
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    draw_model(row, radius, GLOWING);
}

// Returns the colour of the texel (u, v) in the texture that all gas giants share. The texture contains nine
// palettes: a row of three for each of the three types of gas giant. Row 0 of a palette has the colour of the
// planet between its bands, and the rows 1 to 46 have the colours of the bands.
uint32_t det_giant_colour(int u, int v) {
    constexpr uint32_t PLANET[] = {0xe8d0a0, 0x80b0e8, 0xa0d8c0}, BANDS[] = {0x904820, 0x283888, 0x787020};
    constexpr int TEXTURE_WIDTH = 256, PALETTE_WIDTH = 50, PALETTE_HEIGHT = 100, LAST_ROW = 46;
    // The margins around a palette repeat its colours, so that no colour of another palette is blended in
    // when the texture is scaled down.
    constexpr int MARGIN_LEFT = 8, MARGIN_ABOVE = 25;
    // Nothing shows the columns to the right of the third palette; they repeat the first two.
    const int palette = (u + MARGIN_LEFT) % TEXTURE_WIDTH / PALETTE_WIDTH % 3;
    const int type = std::min((v + MARGIN_ABOVE) / PALETTE_HEIGHT, 2);
    // The texture repeats, so its last rows border on its first row, and must have the same colour.
    const bool borders_on_first_row = v >= 250;
    const int row = borders_on_first_row ? 0 : std::clamp(v - PALETTE_HEIGHT * type, 0, LAST_ROW);
    // The colour fades from row to row. The last colour is redder in the second palette, and redder still in
    // the third.
    const uint32_t last_colour = txgn_mix_colours(BANDS[type], 0xa03050, palette * 0.15);
    return txgn_mix_colours(PLANET[type], last_colour, row * row / double(LAST_ROW * LAST_ROW));
}

enum Ring : bool { WITHOUT_RING, WITH_RING };

void draw_banded_giant(int type, int bands, Ring ring, const std::string& caption) {
    for (int32_t seed = 1;; ++seed) {  // until a seed gives this number of bands
        PLT_planet& body = scene_create_plain_body(type);
        body.ring = ring;
        if (plgs_create_gas_planet_bands(body, *pl_temp_planet_mesh, seed) == bands) break;
    }
    draw_mesh(*pl_temp_planet_mesh, pl_temp_planet_mesh->radius, ring == WITH_RING ? GLOWING : IN_SUNLIGHT);
    sheet.end_cell(caption);
}

// Returns the colour of row `v` in the texture of the suns. Suns use the rows 0 to 46, which fade from yellow
// to orange. The rows around them repeat the first and the last colour, so that no other colour is blended in
// where the texture is scaled down.
uint32_t det_sun_colour(int v) {
    constexpr uint32_t YELLOW = 0xffe070, ORANGE = 0xff8010;
    if (v >= 64) return YELLOW;  // the texture repeats: after its last row comes row 0, which is yellow
    return txgn_mix_colours(YELLOW, ORANGE, std::min(v, 46) / 46.0);
}

void draw_banded_bodies() {
    paint_texture(PLGS_GIANT_SHEET, det_giant_colour);
    for (int bands = 1; bands <= 5; ++bands) {
        const int type = bands % 3;  // shows each of the three types of gas giant
        draw_banded_giant(type, bands, WITHOUT_RING, "giant, bands: " + std::to_string(bands));
    }
    constexpr int TYPE = 0, BANDS = 3;
    draw_banded_giant(TYPE, BANDS, WITH_RING, "giant with its ring");

    paint_texture(PLGS_SUN_SHEET, [](int, int v) { return det_sun_colour(v); });
    constexpr int SEED = 3;
    plgs_create_sun_bands(scene_create_plain_body(PL_FIRST_SUN + 1), *pl_temp_planet_mesh, SEED);
    draw_mesh(*pl_temp_planet_mesh, PL_SPHERE_RADIUS, GLOWING);
    sheet.end_cell("banded sun");
}

// The ground has steps: the height of each vertex is a whole number, its level. Each kind of ground (sea,
// grass, rock…) has one colour.
void draw_level_world() {
    constexpr int SEED = 4;
    static uint8_t levels[SD_MAX_WORK_VERTICES];
    SDT_work_poly& mesh = scene_grow_level_world(SEED, levels);
    plsl_create_cliffs(levels, mesh);
    plsl_mark_coast(levels, mesh);
    // The colour of each kind of ground (PLT_terrain). Shores have many numbers, from PL_SHORE on, and share
    // the unused number 0 here.
    constexpr uint32_t COLOURS[] = {
        0x4890c8,  // all shores
        0x204890,  // PL_SEA
        0x702818,  // PL_CLIFF
        0x48903c,  // PL_GRASS
        0x88904c,  // PL_TUNDRA
        0x887868,  // PL_ROCK
        0xffffff,  // PL_SNOW
        0xe0d098,  // PL_COAST: land next to the sea
    };
    // The texture has a column for each colour, 32 texels wide.
    paint_texture(PLGS_GIANT_SHEET, [&](int u, int) { return COLOURS[u / 32]; });
    pl_set_texture(mesh, PLGS_GIANT_SHEET);
    // All corners of a face get the same texel, in the middle of the column with the face's colour.
    for (SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face)
        std::ranges::fill(face->texels,
                          SDT_texel{uint16_t(face->kind < PL_SHORE ? 32 * face->kind + 16 : 16), 128});
    draw_mesh(mesh, 1.07f * PL_SPHERE_RADIUS);  // the highest mountains rise by 7 % of the radius
    sheet.end_cell("levels: coasts, cliffs, craters");
}

void draw_banded_air() {
    // The picture shows a little more than the planet, so that the air fits in.
    constexpr float SHOWN = 1.07f;                        // in radii of the planet
    PLT_planet& body = scene_create_plain_body(PL_LIFE);  // a new planet, whose model is a plain sphere
    paint_texture(PLAT_FIRST_SLOT, [](int, int) { return 0x204890u; });
    pl_set_texture(*pl_temp_planet_mesh, PLAT_FIRST_SLOT);
    draw_mesh(*pl_temp_planet_mesh, SHOWN * body.radius);
    // The texture of the clouds gets brighter from the top, row 0, to the bottom, row 255.
    paint_texture(PLAT_FIRST_SLOT,
                  [](int, int v) { return txgn_mix_colours(0, 0xb0b0b0, v * v / (255.0 * 255)); });
    constexpr int CLOUD_SEED = 2;
    plat_create_planet_atmos_bands(body, CLOUD_SEED);
    draw_glow(body.atmos_object->model, SHOWN * body.radius);
    sheet.end_cell("banded air");
}

// Draws a ring without its gas giant.
void draw_even_ring() {
    constexpr int GAS_GIANT = 0;  // type of body
    PLT_planet& giant = scene_create_plain_body(GAS_GIANT);
    giant.gas_seed = giant.gas_seed2 = 3;  // the random seeds for the ring
    plrg_create_planet_ring(giant);
    plrg_paint_ring_colours_even(giant);
    plrg_copy_ring_text();
    const RNT_restore_states at_end;
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    draw_model(giant.model_slot, giant.ring_outer, GLOWING);
    sheet.end_cell("even ring");
}

// In the game, nebulae surround the camera; here they are seen from outside.
void draw_nebulae() {
    constexpr int SOL = 0;  // Hipparcos number
    SDT_work_poly& mesh = nb_create_dim_mesh(SOL);
    paint_texture(mesh.faces[0].texture_a,
                  [](int, int v) { return txgn_mix_colours(0, nb_colour, v / 255.0); });
    sd_prepare_d3d_structure(nb_dnebula_poly_def, mesh);
    draw_glow(nb_dnebula_poly_def, mesh.radius);
    sheet.end_cell("dim nebula of Sol, from outside");
    nb_generate_bnebula_rings();  // builds the bright nebula, also in `mesh`
    draw_glow(nb_bnebula_poly_def, mesh.radius);
    sheet.end_cell("nebula of rings, from outside");
}

// ---- pictures

void show(const std::vector<uint32_t>& pixels, const char* caption) {
    const D3DT_view_port port = sheet.picture();
    rndd_draw_picture_part(port.x, port.y, pixels.data(), EDGE, EDGE, EDGE, RNDD_OPAQUE);
    sheet.end_cell(caption);
}

// Paints random noise, and shows it after each of several effects. The last picture is painted by the slow
// reference version of the function with which the game itself paints noise.
void paint_layers() {
    std::vector<uint32_t> pixels(EDGE * EDGE), before;
    BMT_texture image = {EDGE, EDGE, 0, pixels.data(), "", nullptr};
    static TXT_generator g;
    g.image = &image;
    g.seed = 7;
    g.frequency = g.voronoi_frequency = 0.03f;
    g.amplitude = g.norm_clamp = g.cosine = 1;
    g.octaves = 4;
    g.persistence = 0.5f;
    g.lacunarity = 2;
    txgn_init_bands(g, 10, 30, 90, 255, 240, 200);  // from dark blue to light yellow (red, green, blue)
    txgn_make_palette(g);
    const auto fill = [&](const char* caption) {
        txgn_fill_plain_layer(g);
        show(pixels, caption);
    };
    fill("plain noise");
    txgn_blend_row_ends(image, 0.25);  // changes a quarter of the width at each end
    // Moves the left and right edge of the picture to its middle, where one can see whether they fit
    // together.
    for (auto row = pixels.begin(); row != pixels.end(); row += EDGE)
        std::rotate(row, row + EDGE / 2, row + EDGE);
    show(pixels, "row ends blended, seam in the middle");
    txut_clamp_image(image, 0.4, 0.6);
    show(pixels, "clamped");
    g.smooth_noise = g.sphere = g.polar_lines = g.thin = 1;
    g.line_count = 6;
    fill("smoothed, sphere, polar lines");
    g.line_count = g.sphere = 0;
    g.norm_clamp = 0;  // it would raise the values of all cells above 0.5
    g.type = TX_VORONOI;
    fill("cells");
    before = pixels;
    constexpr int REACH = 6;  // pixels
    txgn_smear_image({EDGE, EDGE, 0, before.data(), "", nullptr}, image, REACH);
    show(pixels, "smeared");

    static TXT_noise_table table;
    txpe_fill_noise_table(table, g.seed);
    g.working_frequency = 4;  // txpe_sphere_perlin_pixels_ts uses it in place of `frequency`
    g.norm_clamp = 1;
    uint32_t row = 0;
    txpe_sphere_perlin_pixels_ts(g, table, row, EDGE * EDGE);
    show(pixels, "sphere, pixel by pixel");
}

// Paints a gas giant that is made of lines and blocks whose colours fade, and then each of these elements
// alone.
void paint_gradients() {
    constexpr uint32_t BACKGROUND = 0x101828;
    std::vector<uint32_t> pixels(EDGE * EDGE);
    const PLTXT_buffer buffer(pixels);
    constexpr int SEED = 1;
    pltx_paint_gas_planet(buffer, SEED);
    show(pixels, "gas giant of gradients");
    std::vector<uint16_t> small(pixels.size());
    pltx_convert_to_16_bits(buffer, small.data());
    // Converts the 16 bits (5 red, 5 green, one that isn't used, 5 blue) back to 0xRRGGBB, to show them.
    std::ranges::transform(small, pixels.begin(),
                           [](uint32_t p) { return p >> 11 << 19 | (p >> 6 & 31) << 11 | (p & 31) << 3; });
    show(pixels, "in 16 bits");

    // Vertical lines, each longer than the one on its left, that fade from white to the background. The
    // numbers are x, y and height.
    std::ranges::fill(pixels, BACKGROUND);
    for (int x = 20; x < EDGE; x += 20)  // PLTX_NO_COLOUR: the colour that is already there
        pltx_paint_line_gradient(buffer, 0xffffff, PLTX_NO_COLOUR, x, 20, x);
    show(pixels, "line gradients");
    std::ranges::fill(pixels, BACKGROUND);
    pltx_paint_block_gradient(buffer, 0xffc040, 0x802000, 40, 40, 220, 220);  // x, y, width, height
    show(pixels, "block gradient");
    std::ranges::fill(pixels, BACKGROUND);
    constexpr int REACH = 80, COUNT = 2'000;  // greatest distance from the middle, and number of pixels
    pltx_scatter_pixels(buffer, 0xffffff, EDGE / 2, EDGE / 2, REACH, COUNT);
    show(pixels, "scatter");
}

}  // namespace

// older FILE.png: draws a sheet with everything that the functions in planets/older/ paint and build.
int inspect_older(const Arguments& arguments) {
    // Starts only the parts of the game that the functions in planets/older/ need.
    start_picture(sheet.width(), sheet.height(CELLS));
    rn_init();
    txpe_init();
    pl_init();
    pl_create_planet_models();
    plrg_init_ring_text();
    draw_banded_bodies();
    draw_banded_air();
    draw_even_ring();
    draw_nebulae();
    draw_level_world();
    paint_layers();
    paint_gradients();
    return save_picture(arguments[0]);
}
