// inspect_texture.cpp: commands that paint texture templates and show the textures, flat and on spheres.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>

#include "base/maths.h"
#include "inspect.h"
#include "planets/texture/texture_utility.h"
#include "scenes/game.h"

namespace {
// How a sphere shows the texture: in sunlight, glowing by itself (suns, nebulae), or as clouds over a blue
// planet.
enum Sphere_kind { LIT, GLOWING, CLOUDS };
}  // namespace

// The templates for one kind of body, such as deserts, have the same `row`: inspect_textures draws them side
// by side.
static void for_each_template(const std::function<void(const TXT_template&, Sphere_kind, int row)>& use) {
    auto use_list = [&](const TXT_template_list& list, Sphere_kind kind, int row) {
        for (int i = 0; i < list.count; ++i) use(list.templates[i], kind, row);
    };
    use_list(tx_life_planet_temp, LIT, 0);
    use_list(tx_desert_planet_temp, LIT, 1);
    use_list(tx_rock_planet_temp, LIT, 2);
    use_list(tx_gas_planet_temp, LIT, 3);
    use_list(tx_planet_atmos_temp, CLOUDS, 4);
    for (const TXT_template& t : tx_sun_temp) use(t, GLOWING, 5);
    use_list(tx_nebula_temp, GLOWING, 6);
}

// Loads only what painting needs.
static void start() {
    mt_init_tables();
    txut_init_painters();
    txut_load_templates();
}

namespace {
struct Image {
    int width, height;
    std::vector<uint32_t> pixels;
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}
    uint32_t& at(int x, int y) { return pixels[size_t(y) * width + x]; }
};
}  // namespace

static Image paint(const TXT_template& t, int32_t seed, int size) {
    Image image(size, size);
    const uint32_t* picture = txut_generate_temp(t, size, seed, &tx_text_generators[1], tx_blend_steps);
    std::copy_n(picture, image.pixels.size(), image.pixels.begin());
    return image;
}

static void put(Image& sheet, const Image& image, int left, int top) {
    for (int y = 0; y < image.height; ++y)
        std::copy_n(&image.pixels[size_t(y) * image.width], image.width, &sheet.at(left, top + y));
}

// Returns the colour (red, green, blue, 0 to 255) that a sphere with this map has in the direction (x, y, z),
// a vector of length 1. Blends the four pixels of the map that are nearest to the direction.
static std::array<double, 3> det_colour(const Image& map, double x, double y, double z) {
    // Longitude and latitude, as a position on the map in pixels
    const double u = (atan2(z, x) / (2 * MT_PI) + 0.5) * map.width, v = (asin(y) / MT_PI + 0.5) * map.height;
    const int left = int(floor(u)), top = int(floor(v));
    std::array<double, 3> colour = {};
    for (int i = 0; i < 4; ++i) {
        const int column = (left + i % 2) % map.width, row = std::min(top + i / 2, map.height - 1);
        const double share = (i % 2 ? u - left : 1 - (u - left)) * (i / 2 ? v - top : 1 - (v - top));
        const uint32_t p = map.pixels[size_t(row) * map.width + column];
        for (int c = 0; c < 3; ++c) colour[c] += share * (p >> (16 - 8 * c) & 255);
    }
    return colour;
}

// Values of `lean` below: the sphere is seen from a little above, or from above its pole.
constexpr double FROM_ABOVE = 0.3, FROM_POLE = 1.5;

// Returns a picture of a sphere with this map (longitude across, latitude down). The light comes from behind
// the viewer, a little from the upper left. `lean` is how far the top of the sphere leans towards the viewer,
// in radians.
static Image wrap(const Image& map, int size, Sphere_kind kind, double lean) {
    Image image(size, size);
    const double radius = size / 2.0;
    for (int row = 0; row < size; ++row)
        for (int column = 0; column < size; ++column) {
            // The point of the sphere that is seen at this pixel. The sphere has radius 1; x points to the
            // right, y down, and z away from the viewer.
            const double x = (column + 0.5) / radius - 1, y = (row + 0.5) / radius - 1,
                         from_middle_squared = x * x + y * y;
            if (from_middle_squared >= 1) continue;  // beside the sphere
            const double z = -sqrt(1 - from_middle_squared);
            const double light = kind == GLOWING ? 1 : std::max(0.03, -0.4 * x - 0.2 * y - 0.9 * z);

            // Where is this point when the sphere stands upright, with its axis along y?
            const double upright_y = y * cos(lean) + z * sin(lean), upright_z = z * cos(lean) - y * sin(lean);
            // Then turns the point by 70 degrees about the sphere's axis. This brings the seam, where the
            // left and the right edge of the map meet, into sight.
            constexpr double COS_70 = 0.342, SIN_70 = 0.9397;
            std::array<double, 3> colour =
                det_colour(map, x * COS_70 + upright_z * SIN_70, upright_y, upright_z * COS_70 - x * SIN_70);
            if (kind == CLOUDS) colour = {colour[0] + 40, colour[1] + 70, colour[2] + 110};
            for (int c = 0; c < 3; ++c)
                image.at(column, row) |= uint32_t(std::min(255.0, colour[c] * light)) << (16 - 8 * c);
        }
    return image;
}

// texture TEMPLATE SEED SIZE FILE.png: paints a texture from a template, and draws it flat, on a sphere, and
// on a sphere seen from its pole.
int inspect_texture(const Arguments& arguments) {
    start();
    const int size = atoi(arguments[2].c_str());
    if (size < 16 || size > TX_LARGEST_EDGE) {
        fprintf(stderr, "texture: the size is 16 to %d\n", TX_LARGEST_EDGE);
        return 1;
    }
    bool found = false;
    for_each_template([&](const TXT_template& t, Sphere_kind kind, int) {
        if (found || arguments[0] != t.name) return;
        found = true;
        const Image map = paint(t, int32_t(atoll(arguments[1].c_str())), size);
        Image sheet(3 * size, size);
        put(sheet, map, 0, 0);
        put(sheet, wrap(map, size, kind, FROM_ABOVE), size, 0);
        put(sheet, wrap(map, size, kind, FROM_POLE), 2 * size, 0);
        write_png(arguments[3], sheet.pixels.data(), sheet.width, sheet.height);
    });
    if (!found) fprintf(stderr, "texture: no template %s\n", arguments[0].c_str());
    return !found;
}

// textures FILE.png: draws a sheet of all texture templates, each on a sphere and flat below it. Prints row
// and column of each template, its name, and the milliseconds that a texture of 512 x 512 pixels takes.
int inspect_textures(const Arguments& arguments) {
    start();
    constexpr int CELL = 192, GAP = 4;  // pixels
    // Only the first 10 templates of each row are drawn.
    constexpr int COLUMNS = 10, ROWS = 7;
    constexpr int SEED = 12'345, EDGE = 256;  // of the textures; EDGE is their width and height
    Image sheet(COLUMNS * (CELL + GAP), ROWS * (2 * CELL + GAP));
    int columns[ROWS] = {};  // for each row of the sheet, the column of the next template
    printf("row\tcolumn\ttemplate\tms\n");
    for_each_template([&](const TXT_template& t, Sphere_kind kind, int row) {
        const double milliseconds = scene_time([&t] { paint(t, SEED, 512); });
        const int column = columns[row]++;
        printf("%d\t%d\t%s\t%.1f\n", row, column, t.name, milliseconds);
        if (column >= COLUMNS) return;
        const int left = column * (CELL + GAP), top = row * (2 * CELL + GAP);
        const Image map = paint(t, SEED, EDGE);
        put(sheet, wrap(map, CELL, kind, FROM_ABOVE), left, top);
        Image flat(CELL, CELL);  // the map itself, scaled down to the size of a cell
        for (int y = 0; y < CELL; ++y)
            for (int x = 0; x < CELL; ++x)
                flat.at(x, y) = map.pixels[size_t(y * EDGE / CELL) * EDGE + x * EDGE / CELL];
        put(sheet, flat, left, top + CELL);
    });
    write_png(arguments[0], sheet.pixels.data(), sheet.width, sheet.height);
    return 0;
}
