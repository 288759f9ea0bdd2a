// Paints ship_part.bmp: the engines of ships, and the flames behind them.
//
// The texture has a square for each engine. Each of the engine's sides shows the whole square, with the rows
// from front to rear. The last tenth of the rows shows the inside of the nozzle, where a fire burns. The last
// row is the middle of this fire.
//
// A side is only 5 to 40 pixels wide on the screen, and the texture has no mipmaps. So finer things than
// broad rings would flicker.
#include "content.h"
#include "metalwork.h"

// Width and height of an engine's picture, and the rows at which the nozzle and its inside begin, in texels.
constexpr int ENGINE_SIZE = 128, NOZZLE = 88, NOZZLE_EDGE = 115;

static void paint_casing(Surface& engine, Colour casing) {
    for (float top : {26.0f, 58.0f}) {  // broad grooves
        emboss(engine, level_band(engine, top, top + 14), -2, 3);
        tint(engine, level_band(engine, top + 2, top + 12), casing * 0.7f);
    }
    tint(engine, level_band(engine, 81, NOZZLE - 1), casing * 1.2f);
}

static void paint_nozzle(Surface& engine) {
    for (int y = NOZZLE; y < NOZZLE_EDGE; ++y) {
        const Colour heat = ramp({{0.52f, 0.52f, 0.54f},
                                  {0.62f, 0.52f, 0.34f},
                                  {0.5f, 0.34f, 0.4f},
                                  {0.3f, 0.34f, 0.5f},
                                  {0.2f, 0.2f, 0.22f}},
                                 float(y - NOZZLE) / float(NOZZLE_EDGE - NOZZLE));
        for (int x = 0; x < ENGINE_SIZE; ++x) engine.colour[engine.index(x, y)] = heat;
    }
}

// Behind a bright edge, the inside of the nozzle is black with soot.
static void paint_fire(Surface& engine, Colour casing, Colour fire) {
    for (int y = NOZZLE_EDGE; y < ENGINE_SIZE; ++y) {
        const float depth = float(y - NOZZLE_EDGE) / float(ENGINE_SIZE - 1 - NOZZLE_EDGE);
        const Colour glow = ramp({{}, fire * 0.5f, fire, mix(fire, {1, 1, 0.8f}, 0.6f), {1, 1, 0.9f}},
                                 smoothstep(0.1f, 1, depth));
        for (int x = 0; x < ENGINE_SIZE; ++x) {
            const size_t i = engine.index(x, y);
            engine.colour[i] = y == NOZZLE_EDGE ? casing * 1.3f : grey(0.09f);
            engine.glow[i] = glow;
        }
    }
}

static Surface paint_engine(Colour casing, Colour fire) {
    Surface engine(ENGINE_SIZE, ENGINE_SIZE, casing);
    paint_casing(engine, casing);
    paint_nozzle(engine);
    paint_fire(engine, casing, fire);
    return engine;
}

// `colours` run from the nozzle to the tip of the flame, like the rows.
static void paint_flame(Picture& picture, Cell cell, uint32_t seed, std::initializer_list<Colour> colours) {
    paint_cell(picture, cell, [&](float x, float y) {
        const float along = y / float(cell.height() - 1);
        const float streak = fractal_noise(x / 9, y / 70, 3, seed) - 0.5f;
        // Streaks shift the colours along the flame, but not at its two ends.
        return ramp(colours, along + streak * 0.5f * smoothstep(0, 0.3f, along) * (1 - along)) *
               (1 + 0.5f * streak);
    });
}

// The picture has four quarters: a main engine, a braking engine, and the outer and the inner part of their
// flames.
static void make_ship_part(const std::string& path) {
    Picture picture(256, 256);
    draw_surface(picture, {0, 0, 127, 127}, paint_engine({0.46f, 0.48f, 0.52f}, {1, 0.5f, 0.12f}));
    constexpr Cell RETRO = {128, 0, 255, 127};
    draw_surface(picture, RETRO, paint_engine({0.5f, 0.49f, 0.46f}, {1, 0.42f, 0.1f}));
    flip_vertically(picture, RETRO);  // the nozzle of a braking engine is in front
    paint_flame(picture, {0, 128, 127, 255}, 50,
                {{1, 0.74f, 0.36f}, {1, 0.55f, 0.16f}, {0.86f, 0.32f, 0.05f}, {0.5f, 0.12f, 0.02f}, {}});
    paint_flame(picture, {128, 128, 255, 255}, 51,
                {{1, 1, 1}, {0.86f, 0.95f, 1}, {0.5f, 0.76f, 1}, {0.2f, 0.42f, 1}, {0.05f, 0.1f, 0.5f}});
    write_bmp(path, picture);
}

void add_engine_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/ship_part.bmp", make_ship_part});
}
