#include "planets/texture/texture_sphere.h"

#include <algorithm>

#include "base/maths.h"
#include "base/utility.h"
#include "planets/texture/texture_utility.h"

// ---- the map of a sphere

// Returns the latitude of a row or the longitude of a column: `count` rows or columns cover the angle
// `extent`, and the middle has the angle 0.
static int32_t det_angle(uint32_t index, uint32_t count, int32_t extent) {
    return mt_wrap_angle(int64_t(extent) * index / count - extent / 2);
}

namespace {
// Converts points of a sphere with radius 1 into points at which the noise is read: turns and enlarges the
// sphere as the map's settings say. Also moves it, because noise needs coordinates that aren't negative.
struct Placing {
    int32_t about_y, about_z;
    float cos_y = in_cos_table[about_y], sin_y = in_sin_table[about_y];
    float cos_z = in_cos_table[about_z], sin_z = in_sin_table[about_z];
    float radius;

    explicit Placing(const TXT_sphere_map& map)
        : about_y(mt_wrap_angle(map.turn_about_y)),
          about_z(mt_wrap_angle(map.turn_about_z)),
          radius(map.radius) {}
    MTT_vector place(float x, float y, float z) const {
        if (about_z) {
            const float old_x = x;
            x = old_x * cos_z - y * sin_z;
            y = old_x * sin_z + y * cos_z;
        }
        if (about_y) {
            const float old_x = x;
            x = old_x * cos_y - z * sin_y;
            z = old_x * sin_y + z * cos_y;
        }
        return {radius * (x + 1), radius * (y + 1), radius * (z + 1)};
    }
};
}  // namespace

static void paint_rows(TXT_generator& g, const TXT_noise_table& table, uint32_t& row, uint32_t pixels,
                       const TXT_sphere_map& map) {
    const uint32_t width = g.image->width, height = g.image->height;
    float column_cos[TX_LARGEST_EDGE], column_sin[TX_LARGEST_EDGE];
    for (uint32_t i = 0; i < width; ++i) {
        const int32_t longitude = det_angle(i, width, map.longitudes);
        column_cos[i] = in_cos_table[longitude];
        column_sin[i] = in_sin_table[longitude];
    }
    const Placing placing(map);

    for (uint32_t painted = 0; row < height && painted < pixels; ++row, painted += width) {
        const int32_t latitude = det_angle(row, height, map.latitudes);
        const float latitude_cos = in_cos_table[latitude], latitude_sin = in_sin_table[latitude];
        float xs[TX_LARGEST_EDGE], ys[TX_LARGEST_EDGE], zs[TX_LARGEST_EDGE], values[TX_LARGEST_EDGE];
        for (uint32_t i = 0; i < width; ++i) {
            const MTT_vector p =
                placing.place(column_cos[i] * latitude_cos, latitude_sin, column_sin[i] * latitude_cos);
            xs[i] = p.x;
            ys[i] = p.y;
            zs[i] = p.z;
        }
        const float line_angle = float(row * map.line_step);  // 0 for a map without wavy lines
        txgn_det_fractal_noise_row(int(width), xs, ys, zs, line_angle, g, table, values);
        uint32_t* pixel = g.image->pixels + row * width;
        for (uint32_t i = 0; i < width; ++i) pixel[i] = txgn_det_colour(g, values[i]);
    }
}

// Does the same as paint_rows, but computes each pixel on its own, which is slower. Tests compare the two
// functions.
static void paint_pixels(TXT_generator& g, const TXT_noise_table& table, uint32_t& row, uint32_t pixels,
                         const TXT_sphere_map& map) {
    const uint32_t width = g.image->width, height = g.image->height;
    const Placing placing(map);
    for (uint32_t painted = 0; row < height && painted < pixels; ++row, painted += width)
        for (uint32_t i = 0; i < width; ++i) {
            const int32_t longitude = det_angle(i, width, map.longitudes),
                          latitude = det_angle(row, height, map.latitudes);
            const float circle = in_cos_table[latitude];  // radius of the circle of latitude
            const MTT_vector p = placing.place(in_cos_table[longitude] * circle, in_sin_table[latitude],
                                               in_sin_table[longitude] * circle);
            const float line_angle = float(row * map.line_step);
            const float value = txgn_det_fractal_noise(p.x, p.y, p.z, line_angle, g, table);
            g.image->pixels[row * width + i] = txgn_det_colour(g, value);
        }
}

static int paint_slice(decltype(paint_rows) paint, TXT_generator& g, const TXT_noise_table& table,
                       uint32_t& row, uint32_t pixels, const TXT_sphere_map& map) {
    UT_PERF("txpe_sphere_perlin_noise_ts");
    const uint32_t raw_output = g.raw_output;
    g.raw_output = 0;  // doesn't change the picture: txgn_det_colour limits the values, too
    // Paint at least one row, or the picture would never be complete.
    paint(g, table, row, std::max(pixels, 1u), map);
    g.raw_output = raw_output;
    return row >= g.image->height;
}

int txpe_sphere_perlin_noise_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                uint32_t pixels, const TXT_sphere_map& map) {
    return paint_slice(paint_rows, g, table, row, pixels, map);
}

int txpe_sphere_perlin_pixels_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                 uint32_t pixels, const TXT_sphere_map& map) {
    return paint_slice(paint_pixels, g, table, row, pixels, map);
}

void txpe_fill_sphere(TXT_generator& g, const TXT_noise_table& table, const TXT_sphere_map& map) {
    uint32_t row = 0;
    paint_rows(g, table, row, UINT32_MAX, map);
}

// ---- triangles

// The values blend from the left end to the right end.
static void fill_span(TXT_generator& g, int row, const TXT_corner& left, const TXT_corner& right) {
    const int width = g.image->width, first = int(left.x), count = int(right.x - left.x);
    if (count <= 0 || row < 0 || row >= g.image->height) return;
    const double change = (double(right.value) - left.value) / count;
    uint32_t* pixels = g.image->pixels + row * width;
    for (int i = std::max(0, -first); i <= count && first + i < width; ++i)
        pixels[first + i] = txgn_det_colour(g, float(left.value + i * change));
}

// Fills a triangle whose edge from `left` to `right` is horizontal and lies above or below the third corner,
// `apex`.
static void fill_half_triangle(TXT_generator& g, const TXT_corner& apex, TXT_corner left, TXT_corner right) {
    if (left.x > right.x) std::swap(left, right);
    const int first = int(apex.y), rows = abs(int(left.y) - first), step = left.y < apex.y ? -1 : 1;
    // Returns a point on the edge from the apex to `end`.
    auto along = [&](const TXT_corner& end, double share) {
        return TXT_corner{float(apex.x + share * (end.x - apex.x)), 0,
                          float(apex.value + share * (end.value - apex.value))};
    };
    for (int i = 0; rows > 0 && i <= rows; ++i)
        fill_span(g, first + i * step, along(left, double(i) / rows), along(right, double(i) / rows));
}

// Cuts the triangle into two along the row of its middle corner, so that each part has a horizontal edge.
static void fill_gradient_triangle(TXT_generator& g, TXT_corner a, TXT_corner b, TXT_corner c) {
    if (b.y < a.y) std::swap(a, b);
    if (c.y < a.y) std::swap(a, c);
    if (c.y < b.y) std::swap(b, c);
    if (a.y == b.y) return fill_half_triangle(g, c, a, b);
    if (b.y == c.y) return fill_half_triangle(g, a, b, c);
    const double share = (double(b.y) - a.y) / (double(c.y) - a.y);
    const TXT_corner split = {float(a.x + share * (c.x - a.x)), b.y,
                              float(a.value + share * (c.value - a.value))};
    fill_half_triangle(g, a, b, split);
    fill_half_triangle(g, c, b, split);
}

void txgn_fill_triangle(TXT_generator& g, const TXT_corner points[4]) {
    TXT_corner p[4];
    constexpr float BRIGHTEST = 0.99f;  // just below the last colour of the gradient
    for (int i = 0; i < 4; ++i) p[i] = {points[i].x, points[i].y, std::min(points[i].value, BRIGHTEST)};
    fill_gradient_triangle(g, p[0], p[2], p[3]);
    fill_gradient_triangle(g, p[0], p[1], p[3]);
    fill_gradient_triangle(g, p[0], p[1], p[2]);
}
