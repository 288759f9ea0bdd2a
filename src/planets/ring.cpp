#include "planets/ring.h"

#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/painted_slots.h"
#include "mesh/convert.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "render/render.h"

// ---- colours

constexpr int TEXTURE_SIZE = 256;  // width and height of the ring texture, in texels
constexpr int ROWS = 20;           // rows of the ring texture for each gas giant; a system has at most 6
// From this row on, the texture has the rings of the planets that the galactic map shows. The rings of the
// current system begin in row 0.
constexpr int PREVIEW_ROW = 128;

// Colours of rings. Each ring gets a random palette. Don't add palettes: the random choice depends on their
// number, so all rings would change. The table isn't constant, because plrg_recolour_rings replaces the
// colours.
static struct {
    uint32_t primary, secondary, tertiary;  // 0xRRGGBB
} plrg_ring_palette[] = {
    {0x15b180, 0xd9d9d9, 0x181177}, {0xda5d26, 0xd9d9d9, 0x73593e}, {0xa00d00, 0xc1632a, 0x8f247e},
    {0x0c5063, 0x181177, 0xd9d9d9}, {0x808040, 0x73593e, 0xd9d9d9}, {0x9f112e, 0x8f247e, 0xc1632a},
    {0xceb186, 0x9f6648, 0x9c5226}, {0x66a286, 0x49cca7, 0x158484}, {0x6641bb, 0x2124a7, 0x87056e},
    {0xce6687, 0xff21a7, 0x87246e}, {0xe0e287, 0x555a95, 0x8bb062}, {0x00e2d3, 0x6190b3, 0xa9d3c0},
    {0x00b3d3, 0x61d8b3, 0xa9d0c0}, {0xc22d14, 0xab8775, 0x8e558b}, {0xff2624, 0x5ca169, 0xb653a2},
    {0x12b624, 0x2177a4, 0x55b590}, {0x12b691, 0x2177a4, 0x55b590},
};

void plrg_init_ring_text() {
    bm_create_image(bm_textures[BM_PLANET_RINGS_SLOT], TEXTURE_SIZE, TEXTURE_SIZE, BM_KEEP_PIXELS, 0);
}

void plrg_copy_ring_text() {
    BMT_texture& texture = bm_textures[BM_PLANET_RINGS_SLOT];
    bm_copy_text_image_to_surface(texture.pixels, texture);
}

static uint32_t brighten(uint32_t colour) {
    uint32_t result = 0;
    for (int shift = 0; shift <= 16; shift += 8)
        result |= std::min((colour >> shift & 255) + 5, 255u) << shift;
    return result;
}

void plrg_paint_ring_gradient(uint32_t* first, uint32_t centre, uint32_t edge, int count, int step) {
    if (edge == PLRG_FROM_TEXTURE) edge = first[count * step];   // the texel after the last painted one
    if (centre == PLRG_FROM_TEXTURE) centre = brighten(*first);  // a little brighter, to be visible
    const int64_t whole = count * count * count;
    for (int i = 0; i < count; ++i) {
        const int64_t faded = i * i * i;  // how far the texel has faded: 0 not at all, `whole` completely
        uint32_t texel = 0;
        for (int shift = 0; shift <= 16; shift += 8) {
            const int from = int(centre >> shift & 255), to = int(edge >> shift & 255);
            texel |= uint32_t(from + (to - from) * faded / whole) << shift;
        }
        if (texel) texel |= uint32_t(255 - 255 * faded / whole) << 24;  // black stays fully transparent
        first[i * step] = texel;
    }
}

// The band fades into the colours that are already there, over `reach` texels to each side of its middle. Its
// edges become transparent, even if it lies on another band.
static void paint_band(uint32_t* row, uint32_t colour, int middle, int reach) {
    for (int step : {1, -1}) plrg_paint_ring_gradient(row + middle, colour, PLRG_FROM_TEXTURE, reach, step);
}

static uint32_t dim_and_clear_alpha(uint32_t colour, uint32_t numerator, uint32_t denominator) {
    uint32_t result = 0;
    for (int shift = 0; shift <= 16; shift += 8)
        result |= (colour >> shift & 255) * numerator / denominator << shift;
    return result;
}

// Paints the colours of a ring from its inner to its outer edge: random bands side by side, some of them with
// a narrow stripe.
static void paint_bands(uint32_t* row, uint32_t primary, uint32_t secondary, uint32_t tertiary) {
    constexpr int STRIPE_REACH = 5;
    constexpr int PARTS = 20;  // the ring is divided into 20 parts; a band is one to three parts wide
    const uint32_t dark = dim_and_clear_alpha(primary, 1, 2);
    for (int part = 0, parts; part < PARTS; part += parts) {
        parts = std::min(mt_random() % 3 + 1, PARTS - part);
        const int width = parts * TEXTURE_SIZE / PARTS;
        int middle = part * TEXTURE_SIZE / PARTS + width / 2;
        uint32_t colour = mt_random() % 2 ? dark : primary;
        if (mt_random() % 3 == 0) colour = secondary;
        paint_band(row, colour, middle, width / 2 - 1);
        if (parts == 1 || mt_random() % 2) continue;
        // Paint a narrow stripe on the band: in its middle, or nearer to the outer edge of the ring.
        if (parts == 2) middle += 6;
        if (parts == 3 && mt_random() % 2 == 0) middle += 12;
        paint_band(row, mt_random() % 2 ? tertiary : secondary, middle, STRIPE_REACH);
    }
}

// Paints `count` bands side by side, each wider than the one before: the last reaches `widest` texels to each
// side of its middle. The middles are evenly spaced between `start` and `start` + `length`.
static void paint_growing_bands(uint32_t* row, uint32_t colour, int count, int start, int length,
                                int widest) {
    for (int i = 1; i <= count; ++i)
        paint_band(row, colour, start + i * (length / count), (widest - 2) * i / count + 2);
}

// Paints the colours of a ring from its inner to its outer edge: a background that becomes darker and more
// transparent outwards, and evenly spaced bands on it.
static void paint_even_bands(uint32_t* row, uint32_t primary, uint32_t secondary, uint32_t /*tertiary*/) {
    constexpr int NEXT_TEXEL = 1;
    plrg_paint_ring_gradient(row, primary, dim_and_clear_alpha(primary, 1, 2), TEXTURE_SIZE, NEXT_TEXEL);
    // First some narrow bands that only make the background a little brighter, then a few coloured bands. The
    // more bands there are, the narrower they are.
    const int bright_bands = 5 + mt_random() % 6;
    paint_growing_bands(row, PLRG_FROM_TEXTURE, bright_bands, 20, 196, 22 - bright_bands);
    const int coloured_bands = 1 + mt_random() % 4;
    paint_growing_bands(row, secondary, coloured_bands, 0, 176, 40 - 2 * coloured_bands);
}

// The ring is drawn with the second of its rows. Its asteroids take their colours from all rows, so they
// differ in brightness.
static void copy_first_row(uint32_t* first) {
    constexpr int FIRST_DIM = 4;
    for (int k = 1; k < ROWS; ++k)
        for (int i = 0; i < TEXTURE_SIZE; ++i)
            first[k * TEXTURE_SIZE + i] =
                k < FIRST_DIM ? first[i] : dim_and_clear_alpha(first[i], 2 * uint32_t(k) + 20, 80);
}

// Keeps colours from a system file, but only if the file names all three.
static void set_ring_colours(PLT_planet& body) {
    uint32_t* colours = body.ring_colour;
    if (colours[0] && colours[1] && colours[2]) return;
    const auto& palette = plrg_ring_palette[body.ring_palette];
    colours[0] = palette.primary;
    colours[1] = palette.secondary;
    colours[2] = palette.tertiary;
}

static void paint_rows(PLT_planet& body, decltype(paint_bands) paint_first_row) {
    const bool preview =
        body.texture_slot >= BM_PREVIEW_BODIES.first && body.texture_slot <= BM_PREVIEW_BODIES.last;
    body.ring_row = body.gas_giant_no * ROWS + (preview ? PREVIEW_ROW : 0);
    const uint32_t seed = uint32_t(pl_det_gas_planet_seed(body)),
                   seed2 = uint32_t(pl_det_gas_planet_seed2(body));
    mt_seed_random(int32_t(seed + seed2));
    body.ring_palette = mt_random() % int(std::size(plrg_ring_palette));
    set_ring_colours(body);
    uint32_t* row = bm_textures[BM_PLANET_RINGS_SLOT].pixels + body.ring_row * TEXTURE_SIZE;
    std::fill_n(row, TEXTURE_SIZE, 0);
    const uint32_t* colours = body.ring_colour;
    paint_first_row(row, colours[0] & 0xffffff, colours[1] & 0xffffff, colours[2] & 0xffffff);
    copy_first_row(row);
}

static void plrg_paint_ring_colours(PLT_planet& body) {
    paint_rows(body, paint_bands);
}

void plrg_paint_ring_colours_even(PLT_planet& body) {
    paint_rows(body, paint_even_bands);
}

void plrg_recolour_rings() {
    const OPT_window_options& windows = op_window_options;
    for (auto& palette : plrg_ring_palette) palette = {windows.frame, windows.primary, windows.secondary};
    for (int i = 0; i < pl_planet_count; ++i) {
        if (!pl_is_gas_giant(pl_planets[i].type)) continue;
        std::ranges::fill(pl_planets[i].ring_colour, 0);  // otherwise the ring would keep its old colours
        plrg_paint_ring_colours(pl_planets[i]);
    }
    plrg_copy_ring_text();
}

// ---- models

constexpr int SEGMENTS = 90;

static MTT_vector det_ring_point(int segment, float distance) {
    const int32_t angle = segment * (MT_TURN / SEGMENTS);
    MTT_vector v = {0, 0, distance};
    mt_rotate_about_y(v, in_cos_table[angle], in_sin_table[angle]);
    return v;
}

// Sets everything except the corners. `band` is counted from the inner edge of the ring.
static SDT_face make_ring_face(int band, int bands, uint16_t texture_row) {
    constexpr uint8_t RING_FACE = 9;  // SDT_face::kind; no PLT_terrain has this value
    SDT_face face = {};
    face.kind = RING_FACE;
    face.vertex_count = 4;
    face.texture_a = face.texture_b = BM_PLANET_RINGS_SLOT;
    face.normal = {0, -1, 0};
    const SDT_texel inner = {uint16_t((TEXTURE_SIZE - 1) * band / bands), texture_row},
                    outer = {uint16_t((TEXTURE_SIZE - 1) * (band + 1) / bands), texture_row};
    face.texels[0] = face.texels[3] = inner;
    face.texels[1] = face.texels[2] = outer;
    return face;
}

// `first` is the index of the innermost vertex of the segment.
static void set_segment_vertices(const PLT_planet& body, int segment, int bands, int first,
                                 SDT_work_poly& work) {
    const double width = double(body.ring_outer) - body.ring_inner;
    for (int k = 0; k <= bands; ++k) {
        work.vertices[first + k] = det_ring_point(segment, float(body.ring_inner + width * k / bands));
        // At present the normals have no effect: rings are drawn without light, and splitting their faces
        // for asteroids moves no vertices.
        work.normals[first + k] = det_ring_point(segment, 1);
    }
}

void plrg_add_ring_faces(const PLT_planet& body, int bands, SDT_work_poly& work) {
    work.radius = body.ring_outer;
    const int across = bands + 1;  // vertices from the inner to the outer edge
    const int first = work.vertex_count;
    // Not the first row of the ring's texture: the texture filter would mix in a row of another ring.
    const uint16_t texture_row = uint16_t(body.ring_row + 1);
    for (int segment = 0; segment < SEGMENTS; ++segment) {
        const int start = first + segment * across, end = first + (segment + 1) % SEGMENTS * across;
        set_segment_vertices(body, segment, bands, start, work);
        for (int band = 0; band < bands; ++band) {
            SDT_face& face = work.faces[work.face_count++];
            face = make_ring_face(band, bands, texture_row);
            const int corners[4] = {start + band, start + band + 1, end + band + 1, end + band};
            std::copy_n(corners, 4, face.corners);
        }
    }
    work.vertex_count += SEGMENTS * across;
    work.size_count = sd_count_indices(work);  // how many vertices to reserve: more than enough
}

static void create_ring_mesh(const PLT_planet& body, int bands, SDT_work_poly& work) {
    sd_empty_work_poly(work, "PLANET RING");
    plrg_add_ring_faces(body, bands, work);
}

void plrg_create_ring_model(const PLT_planet& body, SDT_work_poly& work) {
    const float width = body.ring_outer / body.radius - body.ring_inner / body.radius;
    create_ring_mesh(body, width <= 0.9f ? 1 : width <= 1.4f ? 2 : 3, work);
}

int plrg_create_planet_ring(PLT_planet& body) {
    constexpr int BANDS = 1;                             // quads from the inner to the outer edge of the ring
    if (body.ring_inner < 10 || body.ring_outer < 10) {  // no radii have been chosen
        body.ring_inner = 2 * body.radius;
        body.ring_outer = 3 * body.radius;
    }
    body.ring_vertex = body.ring_face = 0;  // the planet's own model doesn't contain the ring
    plrg_paint_ring_colours(body);          // also sets ring_row, which the model needs
    create_ring_mesh(body, BANDS, sd_work_poly);
    sd_prepare_d3d_structure(body.model_slot, sd_work_poly);
    // The working model of the ring remains in sd_work_poly, under this name. At present nothing reads it.
    ut_copy_text(sd_work_poly.name, sizeof sd_work_poly.name, "UNKNOWN RING");
    return body.model_slot == INT_NO_MODEL;
}

// ---- points of the ring

// Returns the vertex of a ring's model to which a ship at `from` should fly next: the nearest vertex. If the
// ship is already there, returns a vertex with a higher index, if there is any. `planet` is the drawable of
// the ring's planet.
static MTT_vector choose_ring_vertex(const MTT_vector& from, const INT_d3d_poly_def& ring,
                                     const RNT_poly_object& planet) {
    constexpr double REACHED = 10;  // the ship is at a vertex if it is nearer than this
    MTT_vector chosen = {};
    double chosen_distance = 0;  // from the ship to `chosen`; 0 makes the loop take the first vertex
    for (int i = 0; i < ring.vertex_count; ++i) {
        const D3DT_vertex& v = ring.vertices[i];
        const MTT_vector vertex = {v.x, v.y, v.z};
        const double distance = mt_det_distance(from, rn_det_place(planet, vertex));
        const bool has_reached_chosen = chosen_distance < REACHED;  // then fly on to one of the next vertices
        if (distance < chosen_distance || has_reached_chosen) {
            chosen = vertex;
            chosen_distance = distance;
        }
    }
    return chosen;
}

MTT_vector pl_det_surface_point(const MTT_vector& from, const PLT_planet& body, int32_t spread) {
    const INT_d3d_poly_def* ring = sp_find_model(body.model_slot);  // never the model of the planet itself
    if (!ring || !body.object) return body.position;
    MTT_vector point = choose_ring_vertex(from, *ring, *body.object);
    if (spread > 0) {
        const int32_t angle = mt_wrap_angle(mt_random() % spread - spread / 2);
        mt_rotate_about_y(point, in_cos_table[angle], in_sin_table[angle]);
    }
    return rn_det_place(*body.object, point);
}
