// Paints rocks, and the ground, seas and clouds of planets. The pictures of rock, sea and grain have matching
// opposite edges, so that the game can repeat them without a visible border.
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

// Returns the brightness of the net of light that waves cast on the floor of shallow water, 0 to 1. `u` and
// `v` are the position in the picture, 0 to 1, and `waves` is the number of waves from edge to edge.
static float det_light_net(float u, float v, uint32_t seed, int waves) {
    const float x = u * float(waves), y = v * float(waves);
    const Period period = {waves, waves};
    const float bend_x = fractal_noise(x, y, 2, seed, period) - 0.5f,
                bend_y = fractal_noise(x, y, 2, seed + 5, period) - 0.5f;
    const float line = ridge_noise(x + bend_x * 0.8f, y + bend_y * 0.8f, 3, seed + 10, period);
    const float swell = fractal_noise(x, y, 3, seed + 15, period);
    return clamp01(0.2f + 0.5f * swell + 0.75f * line * line * line);
}

// The picture is nearly white, because the game gives each sea its own colour.
static void make_foam(const std::string& path) {
    constexpr int SIZE = 256;
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [](float x, float y) {
        return mix(Colour{0.56f, 0.66f, 0.74f}, Colour{0.97f, 1, 1},
                   det_light_net(x / SIZE, y / SIZE, 7041, 6));
    });
    write_bmp(path, picture);
}

// The ripples of seas and lava. Red shows the net of light on the floor of shallow water, green the waves of
// deep water.
static void make_ripples(const std::string& path) {
    constexpr int SIZE = 256;
    // Returns the height of a wave. `u` and `v` are the position in the picture, 0 to 1.
    const auto swell = [](float u, float v) { return fractal_noise(u * 7, v * 12, 4, 7031, {7, 12}, 0.7f); };
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [&](float x, float y) {
        const float u = x / SIZE, v = y / SIZE;
        const float wave =
            0.6f + 0.6f * (swell(u, v) - 0.5f) + 1.5f * (swell(u, v) - swell(u, v - 3.0f / SIZE));
        return Colour{det_light_net(u, v, 7011, 10), clamp01(wave), 0.5f};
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

// ---- grain: patterns that make the ground lighter and darker. 0.5 means no change. The shader terrain_ps
// projects them onto the ground.

constexpr int FINE_GRAIN_SIZE = 512;  // width and height of the fine grain's picture in texels

// Returns a pattern of the fine grain, row by row. det_bump(u, v) returns how high the ground is at a
// position in the picture, 0 to 1 each. The pattern's mean is 0.5, so that the ground is equally bright near
// and far.
static std::vector<float> make_pattern(float (*det_bump)(float u, float v)) {
    constexpr int SIZE = FINE_GRAIN_SIZE;
    std::vector<float> bumps;
    double sum = 0;
    for (int i = 0; i < SIZE * SIZE; ++i) {
        bumps.push_back(det_bump(float(i % SIZE) / SIZE, float(i / SIZE) / SIZE));
        sum += bumps.back();
    }
    const float mean = float(sum / (SIZE * SIZE));
    std::vector<float> pattern;
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            const auto at = [&](int dx, int dy) {
                return bumps[size_t((y + dy + SIZE) % SIZE * SIZE + (x + dx + SIZE) % SIZE)];
            };
            // High ground is lighter, and so are slopes that face the top left.
            pattern.push_back(0.5f + 0.8f * (at(0, 0) - mean) + 0.5f * (at(1, 1) - at(-1, -1)));
        }
    return pattern;
}

// Red is sand, green is stony ground. The shader terrain_vs says how much of each a type of ground shows.
// Where sand has bumps, stony ground has hollows, so that a mixture is smoother than both.
static void make_fine_grain(const std::string& path) {
    static constexpr auto det_noise = [](float u, float v, int across, int octaves, float gain,
                                         uint32_t seed) {
        return fractal_noise(u * float(across), v * float(across), octaves, seed, {across, across}, gain);
    };
    static constexpr auto det_bumps = [](float u, float v) { return 0.5f * det_noise(u, v, 56, 4, 1, 7102); };
    const std::vector<float> sand = make_pattern(det_bumps);
    const std::vector<float> stony = make_pattern([](float u, float v) {
        // There are crooked cracks between the stones.
        const float x = u * 64 + 1.2f * det_noise(u, v, 64, 3, 0.7f, 7105),
                    y = v * 64 + 1.2f * det_noise(u, v, 64, 3, 0.7f, 7106);
        const Voronoi_point stone = voronoi_noise(x, y, 7104, {64, 64});
        return 0.22f * smoothstep(0, 0.5f, stone.second - stone.nearest) +
               0.3f * det_noise(u, v, 24, 3, 0.8f, 7108) - det_bumps(u, v);
    });
    constexpr int SIZE = FINE_GRAIN_SIZE;
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [&](float x, float y) {
        const size_t i = size_t(int(y) * SIZE + int(x));
        return Colour{sand[i], stony[i], 0.5f};
    });
    write_bmp(path, picture);
}

// The coarser grain that all types of ground share
static void make_large_grain(const std::string& path) {
    constexpr int SIZE = 256;
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [](float x, float y) {
        const float u = x / SIZE, v = y / SIZE;
        return grey(0.5f + 1.2f * (fractal_noise(u * 10, v * 10, 5, 7201, {10, 10}, 0.9f) - 0.5f));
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
    jobs.push_back({"textures/liquid1.bmp", make_ripples});
    jobs.push_back({"textures/waveb.bmp", make_foam});
    jobs.push_back({"textures/cloud1.bmp", [](const std::string& path) { make_clouds(path, 7500, 1.3f); }});
    jobs.push_back({"textures/cloud2.bmp", [](const std::string& path) { make_clouds(path, 7600, 0.9f); }});
    jobs.push_back({"textures/planets/planet_detail1bw.bmp", make_fine_grain});
    jobs.push_back({"textures/planets/planet_detail2bw.bmp", make_large_grain});
    jobs.push_back({"textures/planets/height.bmp", make_height});
}
