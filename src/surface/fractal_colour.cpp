// fractal_colour.cpp: computes normals, grain and water colours for the faces of the ground.
//
// Grain is the fine structure of the ground, such as grass or rock. It comes from one texture with a square
// for each band. A band is a range of heights with the same kind of ground.
#include <algorithm>

#include "planets/planet_solid.h"
#include "surface/fractal_local.h"

// ---- water

// Sets the colour of the water over a corner of a face, and how the water rises and falls there. Its colour
// is that of the sea floor in the planet's palette, which has FR_SHADES shades for each height. Height values
// go from 0 to 1. The planet's seas reach up to the beach, which begins at level_start[1].
static void colour_water(FRT_face& face, int corner) {
    const int vertex = face.vertices[corner];
    // Random, but always the same for this vertex
    const uint32_t shade = fr_fractal_db->seed[vertex] % FR_SHADES;
    const float water_line = float(fr_planet->level_start[1] - 0.03);  // a little below the beach
    // Height value of the sea floor, and how shallow the water is: 0 at the deepest, 1 at the shore
    const float floor = std::min(std::clamp(fr_fractal_db->height[vertex], 0.0f, 1.0f), water_line);
    const double shallow = floor >= water_line ? 1 : double(floor) / water_line;

    // Opacity of the water: shallow water is a little transparent (alpha from 199 on), deep water isn't
    const int depth = 255 - int(shallow * 255);
    const uint32_t alpha = depth >= 128 ? 255 : uint32_t(depth >> 1 | 0xc7);
    // The palette has 10,000 colours, for the heights from 0 to 1.
    face.water_colour[corner] = alpha << 24 | fr_colour_table[shade][std::max(int(floor * 9'999.0), 0)];
    if (face.type == FR_VOLCANO_CRATER) face.water_colour[corner] = 0xffff'0000;  // lava is red
    // The variation (0 to 1) says when this corner rises and falls. Towards the shore it becomes 0.5, which
    // means that the water lies still there.
    face.variation[corner] =
        float((shade / double(FR_SHADES) - 0.5) * std::min((1 - shallow) / 0.5, 1.0) + 0.5);
}

// ---- grain

namespace {
struct Band {
    int number;         // 1 beach and sea floor, 2 grass, 3 tundra, 4 rock, 5 snow
    uint32_t strength;  // strength of its fine structure (grain): 255, in its upper tenth falling to 0
};
}  // namespace

// Returns the band of heights (beach, grass, rock…) in which a height value from 0 to 1 lies, and how strong
// the band's grain (the fine structure of the ground) is at this height.
static Band frts_det_texture_band(float height) {
    const float* starts = fr_planet->level_start;
    int level = 0;
    while (level < 5 && height > starts[level + 1]) ++level;
    const double low = level == 0 ? 0 : starts[level], high = level == 5 ? 1 : starts[level + 1];
    const double fraction = high > low ? std::clamp((height - low) / (high - low) - 0.9, 0.0, 0.1) : 0;
    return {std::max(level, 1), uint32_t(in_cos_table[int(fraction / 0.1 * 90'000)] * 255.0)};
}

// Returns which three corners of a square texture a face with this orientation shows. For each corner of the
// face, the result has 0 or 1 across (left or right) and 0 or 1 down (top or bottom).
const uint8_t (&frts_det_square_corners(int orientation))[3][2] {
    // One row for each orientation. Four different triangles cover half of the square texture. Each of them
    // occurs twice: rows 4 to 7 show the texture mirrored.
    static constexpr uint8_t CORNERS[8][3][2] = {
        {{0, 0}, {0, 1}, {1, 0}}, {{1, 1}, {1, 0}, {0, 1}}, {{0, 1}, {0, 0}, {1, 1}},
        {{1, 0}, {1, 1}, {0, 0}}, {{0, 0}, {1, 0}, {0, 1}}, {{1, 1}, {0, 1}, {1, 0}},
        {{1, 0}, {0, 0}, {1, 1}}, {{0, 1}, {1, 1}, {0, 0}},
    };
    return CORNERS[orientation < 8 ? orientation : 0];
}

// The texture of the ground's fine structure (the grain) is divided into squares, three in a row, and each
// band of heights has one. Gives a face the texture coordinates of this band's square.
static void frts_set_face_tile_coords(FRT_face& face, int band) {
    constexpr int CELL = 170;  // texels from one square to the next
    constexpr int TILE = 168;  // texels of a square that are used
    const auto& corners = frts_det_square_corners(face.orientation);
    for (int k = 0; k < 3; ++k) {
        face.tex[k][0] = uint16_t(band % 3 * CELL + corners[k][0] * TILE);
        face.tex[k][1] = uint16_t(band / 3 * CELL + corners[k][1] * TILE);
    }
}

// Chooses the grain that a face shows, and how strong it is at each corner. Grain is the fine structure of
// the ground: sand, grass, rock and so on. Each kind belongs to a range of heights (a band). A face shows
// only one kind of grain, even if it reaches over several bands: the grain of its lowest band, which fades
// towards the corners in the highest band. Only steep faces show the grain of the band above the lowest.
static void set_grain(FRT_face& face) {
    Band bands[3];
    for (int k = 0; k < 3; ++k)
        bands[k] = frts_det_texture_band(std::clamp(fr_fractal_db->height[face.vertices[k]], 0.0f, 1.0f));
    const auto [low, high] = std::minmax({bands[0].number, bands[1].number, bands[2].number});
    const bool steep = high - low >= 2;  // the face reaches over three bands or more
    for (int k = 0; k < 3; ++k) {
        uint32_t alpha = bands[k].strength;
        if (high > low && bands[k].number == high) alpha = 0;  // the grain has faded at the highest corner
        if (steep && bands[k].number == low) alpha = 255;      // the grain of the next band, at full strength
        face.colour[k] = alpha << 24 | 0xffffff;               // white; alpha is the strength of the grain
    }
    frts_set_face_tile_coords(face, steep ? low + 1 : low);
}

// Computes the normal of a face, the colours of the water over it, and its grain (the fine structure of the
// ground, such as grass). Also adds the normal to the sums from which the normals of the vertices are
// computed later.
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
