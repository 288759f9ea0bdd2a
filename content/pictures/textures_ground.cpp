// Paints rocks, and the ground, seas and clouds of planets. The pictures of rock and sea, and
// planet_detail2bw.bmp, have matching opposite edges, so that the game can repeat them without a visible
// border.
#include "content.h"
#include "picture.h"

// ---- rock

namespace {
struct Rock {
    uint32_t seed;
    Colour dark, light;
    float cracks, craters;  // how deep they are; 0 for none
};
}  // namespace

// Cracks run along the borders between random areas. There are none in low ground.
static float det_crack(float u, float v, float height, uint32_t seed) {
    const float bend = fractal_noise(u * 8, v * 8, 3, seed + 20, {8, 8}) - 0.5f;  // makes the borders crooked
    const Voronoi_point area = voronoi_noise(u * 9 + bend * 1.5f, v * 9 - bend * 1.5f, seed + 30, {9, 9});
    const float from_border = area.second - area.nearest;
    return smoothstep(0.07f, 0, from_border) * smoothstep(0.42f, 0.6f, height);
}

namespace {
struct Crater {
    float bowl, rim;  // 1 in the middle of the bowl or on the raised rim, 0 outside
};
}  // namespace

static Crater det_crater(float u, float v, uint32_t seed) {
    const Voronoi_point middle = voronoi_noise(u * 13, v * 13, seed + 40, {13, 13});
    const float size = float(middle.id & 255) / 255;
    const float radius = 0.08f + 0.36f * size * size * size;  // most craters are small
    return {.bowl = smoothstep(radius, radius * 0.5f, middle.nearest),
            .rim = smoothstep(radius * 0.5f, radius, middle.nearest) *
                   smoothstep(radius * 1.35f, radius, middle.nearest)};
}

static void make_rock(const std::string& path, const Rock& rock) {
    constexpr int SIZE = 256;
    Surface stone(SIZE, SIZE, {});
    stone.tiles = true;
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            const float u = float(x) / SIZE, v = float(y) / SIZE;  // position in the picture, 0 to 1
            const float height = fractal_noise(u * 8, v * 8, 6, rock.seed, {8, 8}, 0.62f);
            const float crack = det_crack(u, v, height, rock.seed);
            const auto [bowl, rim] = det_crater(u, v, rock.seed);
            const size_t i = stone.index(x, y);
            stone.relief[i] =
                height * 9 - rock.cracks * crack * 2 + rock.craters * (rim * 0.9f - bowl * 1.8f);
            stone.colour[i] =
                mix(rock.dark, rock.light, clamp01(height * 1.7f - 0.35f - 0.25f * rock.craters * bowl)) *
                (1 - 0.45f * rock.cracks * crack);
        }
    Picture picture(SIZE, SIZE);
    draw_surface(picture, {0, 0, SIZE - 1, SIZE - 1}, stone, {.slope = 0.3f, .hollow = 0.2f, .edge = 0.1f});
    write_bmp(path, picture);
}

// ---- water

// The picture is nearly white, because the game gives each sea its own colour. `waves` is the number of waves
// from edge to edge.
static void make_water(const std::string& path, uint32_t seed, int waves) {
    constexpr int SIZE = 256;
    const float across = float(waves);
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [&](float x, float y) {
        // Position in the picture, where 1 is the width of one wave.
        const float u = x / SIZE * across, v = y / SIZE * across;
        const Period period = {waves, waves};
        const float bend_x = fractal_noise(u, v, 2, seed, period) - 0.5f,
                    bend_y = fractal_noise(u, v, 2, seed + 5, period) - 0.5f;
        const float ripple = ridge_noise(u + bend_x * 0.8f, v + bend_y * 0.8f, 3, seed + 10, period);
        const float swell = fractal_noise(u, v, 3, seed + 15, period);
        return mix(Colour{0.56f, 0.66f, 0.74f}, Colour{0.97f, 1, 1},
                   clamp01(0.2f + 0.5f * swell + 0.75f * ripple * ripple * ripple));
    });
    write_bmp(path, picture);
}

// ---- clouds

// Four clouds, one in each quarter of the picture. `raggedness` is how uneven their edges are.
static void make_clouds(const std::string& path, uint32_t seed, float raggedness) {
    Picture picture(256, 256);
    for (int i = 0; i < 4; ++i) {
        const int left = i % 2 * 128, top = i / 2 * 128;
        const uint32_t cloud_seed = seed + 20 * uint32_t(i);
        paint_cell(picture, {left, top, left + 127, top + 127}, [&](float x, float y) {
            // (u, v) is the position relative to the middle of the cloud, and d the distance from the middle:
            // 1 where the cloud ends.
            const float u = (x - 63.5f) / 60, v = (y - 63.5f) / 60, d = std::sqrt(u * u + v * v);
            const float billow = 1 - ridge_noise(u * 1.4f + 8, v * 1.4f + 8, 4, cloud_seed, {}, 0.55f);
            const float curl = fractal_noise(u * 2.5f + 8, v * 2.5f + 8, 5, cloud_seed + 8, {}, 0.6f) - 0.5f;
            const float thick = clamp01((1 - d) * 1.5f + curl * raggedness + (billow - 0.55f) * 0.9f) *
                                smoothstep(0.97f, 0.55f, d);
            return grey(clamp01(thick * (1.35f - 0.35f * thick)) * (0.84f + 0.16f * billow));
        });
    }
    write_bmp(path, picture);
}

// ---- grain: fine patterns that make the ground lighter and darker. Each type of ground has a square cell in
// the texture. Each triangle of the ground shows half of this square, turned at random. So the patterns have
// no details larger than a few texels: otherwise the borders between the triangles would be visible.

// Returns smooth noise from -0.5 to 0.5 with grains of about this width and height in texels. The shifts keep
// texels away from the points where the noise always has its middle value.
static float smooth_grain(float x, float y, uint32_t seed, float width, float height) {
    return fractal_noise((x + 0.37f) / width, (y + 0.61f) / height, 3, seed, {}, 0.7f) - 0.5f;
}

// Like sand: -0.5 to 0.5 for each texel.
static float random_grain(float x, float y, uint32_t seed) {
    return random_at(int(x), int(y), seed) - 0.5f;
}

// Each type of ground has its own cell, and the game has no use for the first of the six cells. Grey means no
// change; darker and lighter texels darken and lighten the ground.
static void make_ground_types(const std::string& path) {
    constexpr int CELL = 170;  // the game uses 168 texels; the rest is a margin
    Picture picture(512, 512);
    // Paints the cell that begins at (left, top). paint(x, y) returns how much lighter than grey a texel is:
    // -0.5 (black) to 0.5 (white).
    auto add_ground_type = [&](int left, int top, auto paint) {
        paint_cell(picture, {left, top, left + CELL - 1, top + CELL - 1},
                   [&](float x, float y) { return grey(0.5f + paint(x, y)); });
    };
    add_ground_type(0, 0, [](float x, float y) { return 0.2f * random_grain(x, y, 7100); });  // unused
    add_ground_type(170, 0, [](float x, float y) {  // beaches and the sea floor
        return 0.2f * random_grain(x, y, 7101) + 0.3f * smooth_grain(x, y, 7111, 3.3f, 3.3f);
    });
    add_ground_type(340, 0, [](float x, float y) {  // grass: blades
        return 0.55f * smooth_grain(x, y, 7102, 1.6f, 5.3f) + 0.3f * smooth_grain(x, y, 7103, 5.3f, 5.3f);
    });
    add_ground_type(0, 170, [](float x, float y) {  // tundra: tussocks and gravel
        const Voronoi_point tuft = voronoi_noise(x / 6, y / 6, 7104);
        return 0.14f * random_grain(x, y, 7105) + 0.3f * (0.42f - tuft.nearest);
    });
    add_ground_type(170, 170, [](float x, float y) {  // rock: chips between cracks
        const Voronoi_point chip = voronoi_noise(x / 8 + 1.6f * smooth_grain(x, y, 7106, 7.3f, 7.3f),
                                                 y / 8 + 1.6f * smooth_grain(x, y, 7112, 7.3f, 7.3f), 7107);
        return 0.5f * smooth_grain(x, y, 7108, 4.3f, 4.3f) -
               0.14f * smoothstep(0.14f, 0, chip.second - chip.nearest);
    });
    add_ground_type(340, 170, [](float x, float y) {  // snow
        return 0.2f * smooth_grain(x, y, 7109, 6.3f, 6.3f) + 0.07f * random_grain(x, y, 7110);
    });
    fill_gaps(picture);
    write_bmp(path, picture);
}

// The coarser grain that all types of ground share. Here, too, grey means no change.
static void make_grain(const std::string& path) {
    constexpr int SIZE = 256;
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [](float x, float y) {
        return grey(0.5f +
                    0.5f * (fractal_noise((x + 0.37f) / 8, (y + 0.61f) / 8, 4, 7201, {32, 32}, 0.8f) - 0.5f) +
                    0.1f * random_grain(x, y, 7202));
    });
    write_bmp(path, picture);
}

// Writes height.bmp. The game loads it at start-up but doesn't use what it shows.
static void make_height(const std::string& path) {
    Picture picture(16, 16);
    paint_cell(picture, {0, 0, 15, 15}, [](float x, float y) {
        return grey(0.25f + 0.5f * noise(x / 4, y / 4, 7301, {4, 4}));
    });
    write_bmp(path, picture);
}

void add_ground_textures(std::vector<Job>& jobs) {
    auto rock = [&](const char* path, Rock look) {
        jobs.push_back({path, [look](const std::string& to) { make_rock(to, look); }});
    };
    // The game shows rock.bmp on asteroids, asteroid.bmp on small stones and the fragments of explosions, and
    // exp1b.bmp on the ground of the animal designer.
    rock("textures/rock.bmp", {7001, {0.46f, 0.45f, 0.44f}, {0.84f, 0.82f, 0.79f}, 1, 0});
    rock("textures/asteroid.bmp", {7002, {0.30f, 0.27f, 0.24f}, {0.64f, 0.58f, 0.51f}, 0.3f, 1});
    rock("textures/exp1b.bmp", {7003, {0.30f, 0.26f, 0.15f}, {0.58f, 0.52f, 0.32f}, 0.6f, 0});
    jobs.push_back({"textures/liquid1.bmp", [](const std::string& path) { make_water(path, 7011, 10); }});
    jobs.push_back({"textures/waveb.bmp", [](const std::string& path) { make_water(path, 7041, 6); }});
    jobs.push_back({"textures/cloud1.bmp", [](const std::string& path) { make_clouds(path, 7500, 1.3f); }});
    jobs.push_back({"textures/cloud2.bmp", [](const std::string& path) { make_clouds(path, 7600, 0.9f); }});
    jobs.push_back({"textures/planets/planet_detail1bw.bmp", make_ground_types});
    jobs.push_back({"textures/planets/planet_detail2bw.bmp", make_grain});
    jobs.push_back({"textures/planets/height.bmp", make_height});
}
