// The ground of planets, their seas and clouds: pictures whose edges match, or whose cells any part can be
// taken of.
#include "content.h"
#include "picture.h"

// ---- rock

namespace {
struct Rock {
    uint32_t seed;
    Colour dark, light;
    float cracks, craters;  // depth
};
}  // namespace

static void make_rock(const std::string& path, const Rock& rock) {
    constexpr int SIZE = 256;
    Surface stone(SIZE, SIZE, {});
    stone.tiles = true;
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            const float u = float(x) / SIZE, v = float(y) / SIZE;
            const float bulk = fractal_noise(u * 8, v * 8, 6, rock.seed, {8, 8}, 0.62f);
            const float bend = fractal_noise(u * 8, v * 8, 3, rock.seed + 20, {8, 8}) - 0.5f;
            const Voronoi_point block =
                voronoi_noise(u * 9 + bend * 1.5f, v * 9 - bend * 1.5f, rock.seed + 30, {9, 9});
            const float crack =
                smoothstep(0.07f, 0, block.second - block.nearest) * smoothstep(0.42f, 0.6f, bulk);
            const Voronoi_point pit = voronoi_noise(u * 13, v * 13, rock.seed + 40, {13, 13});
            const float size = float(pit.id & 255) / 255, radius = 0.08f + 0.36f * size * size * size;
            const float bowl = smoothstep(radius, radius * 0.5f, pit.nearest);
            const float rim = smoothstep(radius * 0.5f, radius, pit.nearest) *
                              smoothstep(radius * 1.35f, radius, pit.nearest);
            const size_t i = stone.index(x, y);
            stone.relief[i] = bulk * 9 - rock.cracks * crack * 2 + rock.craters * (rim * 0.9f - bowl * 1.8f);
            stone.colour[i] =
                mix(rock.dark, rock.light, clamp01(bulk * 1.7f - 0.35f - 0.25f * rock.craters * bowl)) *
                (1 - 0.45f * rock.cracks * crack);
        }
    Picture picture(SIZE, SIZE);
    draw_surface(picture, {0, 0, SIZE - 1, SIZE - 1}, stone, {.slope = 0.3f, .hollow = 0.2f, .edge = 0.1f});
    write_bmp(path, picture);
}

// ---- water: bright, as each sea gives it its own colour

static void make_water(const std::string& path, uint32_t seed, int waves) {
    constexpr int SIZE = 256;
    const float lattice = float(waves);
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [&](float x, float y) {
        const float u = x / SIZE * lattice, v = y / SIZE * lattice;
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

// ---- clouds: four puffs, each lost in its quarter

static void make_clouds(const std::string& path, uint32_t seed, float loose) {
    Picture picture(256, 256);
    for (int i = 0; i < 4; ++i) {
        const int left = i % 2 * 128, top = i / 2 * 128;
        const uint32_t own = seed + 20 * uint32_t(i);
        paint_cell(picture, {left, top, left + 127, top + 127}, [&](float x, float y) {
            const float u = (x - 63.5f) / 60, v = (y - 63.5f) / 60, d = std::sqrt(u * u + v * v);
            const float billow = 1 - ridge_noise(u * 1.4f + 8, v * 1.4f + 8, 4, own, {}, 0.55f);
            const float curl = fractal_noise(u * 2.5f + 8, v * 2.5f + 8, 5, own + 8, {}, 0.6f) - 0.5f;
            const float thick = clamp01((1 - d) * 1.5f + curl * loose + (billow - 0.55f) * 0.9f) *
                                smoothstep(0.97f, 0.55f, d);
            return grey(clamp01(thick * (1.35f - 0.35f * thick)) * (0.84f + 0.16f * billow));
        });
    }
    write_bmp(path, picture);
}

// ---- grain of the ground, as light or dark around 128. Triangles take half a cell in any turn, so grain is
// fine and even: nothing in it may be larger than a few texels.

static float grain(float x, float y, uint32_t seed, float width, float height) {  // -0.5 to 0.5
    return fractal_noise((x + 0.37f) / width, (y + 0.61f) / height, 3, seed, {}, 0.7f) - 0.5f;
}

static float sand(float x, float y, uint32_t seed) {  // each texel its own
    return random_at(int(x), int(y), seed) - 0.5f;
}

static void make_bands(const std::string& path) {
    constexpr int CELL = 170;  // 168 and a margin that goes on in the same way
    Picture picture(512, 512);
    auto band = [&](int left, int top, auto paint) {
        paint_cell(picture, {left, top, left + CELL - 1, top + CELL - 1},
                   [&](float x, float y) { return grey(0.5f + paint(x, y)); });
    };
    band(0, 0, [](float x, float y) { return 0.2f * sand(x, y, 7100); });  // spare
    band(170, 0, [](float x, float y) {                                    // beach and sea floor
        return 0.2f * sand(x, y, 7101) + 0.3f * grain(x, y, 7111, 3.3f, 3.3f);
    });
    band(340, 0, [](float x, float y) {  // grass: blades
        return 0.55f * grain(x, y, 7102, 1.6f, 5.3f) + 0.3f * grain(x, y, 7103, 5.3f, 5.3f);
    });
    band(0, 170, [](float x, float y) {  // tundra: tussocks and gravel
        const Voronoi_point tuft = voronoi_noise(x / 6, y / 6, 7104);
        return 0.14f * sand(x, y, 7105) + 0.3f * (0.42f - tuft.nearest);
    });
    band(170, 170, [](float x, float y) {  // rock: chips between cracks
        const Voronoi_point chip = voronoi_noise(x / 8 + 1.6f * grain(x, y, 7106, 7.3f, 7.3f),
                                                 y / 8 + 1.6f * grain(x, y, 7112, 7.3f, 7.3f), 7107);
        return 0.5f * grain(x, y, 7108, 4.3f, 4.3f) -
               0.14f * smoothstep(0.14f, 0, chip.second - chip.nearest);
    });
    band(340, 170, [](float x, float y) {  // snow
        return 0.2f * grain(x, y, 7109, 6.3f, 6.3f) + 0.07f * sand(x, y, 7110);
    });
    fill_gaps(picture);
    write_bmp(path, picture);
}

static void make_grain(const std::string& path) {
    constexpr int SIZE = 256;
    Picture picture(SIZE, SIZE);
    paint_cell(picture, {0, 0, SIZE - 1, SIZE - 1}, [](float x, float y) {
        return grey(0.5f +
                    0.5f * (fractal_noise((x + 0.37f) / 8, (y + 0.61f) / 8, 4, 7201, {32, 32}, 0.8f) - 0.5f) +
                    0.1f * sand(x, y, 7202));
    });
    write_bmp(path, picture);
}

static void make_height(const std::string& path) {  // start-up loads it; any picture will do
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
    rock("textures/rock.bmp", {7001, {0.46f, 0.45f, 0.44f}, {0.84f, 0.82f, 0.79f}, 1, 0});
    rock("textures/asteroid.bmp", {7002, {0.30f, 0.27f, 0.24f}, {0.64f, 0.58f, 0.51f}, 0.3f, 1});
    rock("textures/exp1b.bmp", {7003, {0.30f, 0.26f, 0.15f}, {0.58f, 0.52f, 0.32f}, 0.6f, 0});
    jobs.push_back({"textures/liquid1.bmp", [](const std::string& path) { make_water(path, 7011, 10); }});
    jobs.push_back({"textures/waveb.bmp", [](const std::string& path) { make_water(path, 7041, 6); }});
    jobs.push_back({"textures/cloud1.bmp", [](const std::string& path) { make_clouds(path, 7500, 1.3f); }});
    jobs.push_back({"textures/cloud2.bmp", [](const std::string& path) { make_clouds(path, 7600, 0.9f); }});
    jobs.push_back({"textures/planets/planet_detail1bw.bmp", make_bands});
    jobs.push_back({"textures/planets/planet_detail2bw.bmp", make_grain});
    jobs.push_back({"textures/planets/height.bmp", make_height});
}
