// fractal_colour.cpp: computes normals, grain and water colours for the faces of the ground.
//
// Grain is the fine structure of the ground, such as grass or rock. It comes from one texture with a square
// for each band. A band is a range of heights with the same kind of ground.
#include <algorithm>

#include "planets/planet_solid.h"
#include "surface/fractal_local.h"

// ---- water

// Deep water is opaque (alpha 255). Shallow water is a little transparent, with an alpha of at least 0xc7.
static uint32_t det_water_alpha(double shallowness) {
    const int depth = 255 - int(shallowness * 255);
    return depth >= 128 ? 255 : uint32_t(depth >> 1 | 0xc7);
}

// Returns FRT_face::variation. Shallow water moves less. `shade` is a random number below FR_SHADES.
static float det_water_variation(uint32_t shade, double shallowness) {
    constexpr double STILL = 0.5;
    return float((shade / double(FR_SHADES) - STILL) * std::min((1 - shallowness) / 0.5, 1.0) + STILL);
}

static void colour_water(FRT_face& face, int corner) {
    const int vertex = face.vertices[corner];
    const uint32_t shade = fr_fractal_db->seed[vertex] % FR_SHADES;  // always the same for this vertex
    constexpr int BEACH = 1;                                         // index in level_start
    // A height value just below the beach. It can be below 0, because a template may let the beach begin at
    // 0.
    const float water_line = float(fr_planet->level_start[BEACH] - 0.03);
    const float floor = std::min(std::clamp(fr_fractal_db->height[vertex], 0.0f, 1.0f), water_line);
    const double shallowness = floor >= water_line ? 1 : double(floor) / water_line;  // 1 at the shore

    const int height_row = std::max(int(floor * double(TX_PALETTE - 1)), 0);
    face.water_colour[corner] = det_water_alpha(shallowness) << 24 | fr_colour_table[shade][height_row];
    // Lava is opaque. The shader water_vs replaces this red by a colour of its own.
    if (face.type == FR_VOLCANO_CRATER) face.water_colour[corner] = 0xffff'0000;
    face.variation[corner] = det_water_variation(shade, shallowness);
}

// ---- grain

namespace {
struct Band {
    int number;         // 1 beach and sea floor, 2 grass, 3 tundra, 4 rock, 5 snow
    uint32_t strength;  // strength of the grain, 0 to 255; falls to 0 in the upper tenth of the band
};
}  // namespace

static Band frts_det_texture_band(float height) {
    const float* starts = fr_planet->level_start;
    int level = 0;
    while (level < 5 && height > starts[level + 1]) ++level;
    const double low = level == 0 ? 0 : starts[level], high = level == 5 ? 1 : starts[level + 1];
    // How far the height lies in the upper tenth of the band: 0 at its lower end and below, 0.1 at the top
    const double fraction = high > low ? std::clamp((height - low) / (high - low) - 0.9, 0.0, 0.1) : 0;
    return {std::max(level, 1), uint32_t(in_cos_table[int(fraction / 0.1 * 90'000)] * 255.0)};
}

const uint8_t (&frts_det_square_corners(int orientation))[3][2] {
    // Orientations 0 to 3 are four different halves of the square. 4 to 7 are 0 to 3 with both coordinates
    // exchanged, which mirrors the texture.
    static constexpr uint8_t CORNERS[8][3][2] = {
        {{0, 0}, {0, 1}, {1, 0}}, {{1, 1}, {1, 0}, {0, 1}}, {{0, 1}, {0, 0}, {1, 1}},
        {{1, 0}, {1, 1}, {0, 0}}, {{0, 0}, {1, 0}, {0, 1}}, {{1, 1}, {0, 1}, {1, 0}},
        {{1, 0}, {0, 0}, {1, 1}}, {{0, 1}, {1, 1}, {0, 0}},
    };
    return CORNERS[orientation < 8 ? orientation : 0];
}

// Gives a face the texture coordinates for a band. The grain texture has three squares in each row.
static void frts_set_face_tile_coords(FRT_face& face, int band) {
    constexpr int CELL = 170;  // texels from one square to the next
    constexpr int TILE = 168;  // texels of a square that are used
    const auto& corners = frts_det_square_corners(face.orientation);
    for (int k = 0; k < 3; ++k) {
        face.tex[k][0] = uint16_t(band % 3 * CELL + corners[k][0] * TILE);
        face.tex[k][1] = uint16_t(band / 3 * CELL + corners[k][1] * TILE);
    }
}

// The grain fades out towards the next higher band. `own` is the corner's band, `highest` that of the face's
// highest corner. The face shows the grain of the band `shown`. Only faces that reach over at least four
// bands can have corners between `shown` and `highest`.
static uint32_t det_grain_strength(const Band& own, int shown, int highest) {
    if (own.number < shown) return 255;
    if (own.number > shown && own.number == highest) return 0;
    return own.strength;
}

// A face usually shows the grain of its lowest corner. A steep face, which reaches over three bands or more,
// shows that of the second lowest of these bands.
static void set_grain(FRT_face& face) {
    Band bands[3];
    for (int k = 0; k < 3; ++k)
        bands[k] = frts_det_texture_band(std::clamp(fr_fractal_db->height[face.vertices[k]], 0.0f, 1.0f));
    const auto [lowest, highest] = std::minmax({bands[0].number, bands[1].number, bands[2].number});
    const int shown = highest - lowest >= 2 ? lowest + 1 : lowest;
    for (int k = 0; k < 3; ++k)  // white, with the strength as alpha
        face.colour[k] = det_grain_strength(bands[k], shown, highest) << 24 | 0xffffff;
    frts_set_face_tile_coords(face, shown);
}

void frts_colour_face(int number) {
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    FRT_fractal_db& db = *fr_fractal_db;
    FRT_face& face = mesh.faces[number];
    const int32_t* corners = face.vertices;
    MTT_vector& normal = db.face_normals[number];
    mt_det_triangle_normal(mesh.positions[corners[0]], mesh.positions[corners[1]], mesh.positions[corners[2]],
                           normal);
    for (int k = 0; k < 3; ++k) {
        db.vertex_normals[corners[k]] = db.vertex_normals[corners[k]] + normal;
        colour_water(face, k);
    }
    set_grain(face);
}
