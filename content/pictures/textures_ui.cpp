// Paints the user interface: buttons and other controls, the mouse pointers, gun sights and the radar.
#include <algorithm>

#include "content.h"
#include "picture.h"

// ---- text_win_new.bmp: the controls of the user interface, such as buttons. They are grey, and the game
// gives them the colours of the window. Black texels are see-through, so the outer edges of controls aren't
// smoothed.

constexpr int CELL = 16;  // width and height of a control in texels
constexpr float WHITE = 1;

// The control's cell begins at (left, top). Black texels lie outside the control and stay black.
static void draw_on_control(Picture& picture, int left, int top, const Shape& shape, float shade) {
    const Cell& b = shape.bounds;
    for (int y = std::max(b.top, 0); y <= std::min(b.bottom, CELL - 1); ++y)
        for (int x = std::max(b.left, 0); x <= std::min(b.right, CELL - 1); ++x) {
            Colour& texel = picture.at(left + x, top + y);
            if (texel.g > 0) texel = mix(texel, grey(shade), cover(shape.distance(float(x), float(y))));
        }
}

// How the background of a control looks. Raised controls, such as buttons, are lit from above; sunken ones,
// such as check boxes, are darker at their top.
constexpr bool SUNKEN = false, RAISED = true;

static void draw_control_ground(Picture& picture, int left, int top, const Shape& shape, bool raised) {
    for (int y = 0; y < CELL; ++y)
        for (int x = 0; x < CELL; ++x) {
            const float inside = -shape.distance(float(x), float(y));  // texels from the edge of the shape
            if (inside < 0) continue;
            const float down = float(y) / (CELL - 1);
            float shade = raised ? mix(0.42f, 0.22f, down) : mix(0.08f, 0.16f, down);
            // The outermost texels are a bright border.
            if (inside < 1) shade = raised ? mix(0.95f, 0.6f, down) : mix(0.5f, 0.8f, down);
            // Inside the border, raised controls have a light upper and a dark lower edge.
            if (raised && inside >= 1 && inside < 2) shade += mix(0.14f, -0.08f, down);
            picture.at(left + x, top + y) = grey(shade);
        }
}

// (dx, dy) is the direction in which the triangle points: (-1, 0) for left, (0, 1) for down.
static Shape triangle(float dx, float dy) {
    const float x = 7.5f, y = 7.5f;
    return polygon({{x + 3.5f * dx, y + 3.5f * dy},
                    {x - 2.5f * dx + 5 * dy, y - 2.5f * dy + 5 * dx},
                    {x - 2.5f * dx - 5 * dy, y - 2.5f * dy - 5 * dx}});
}

// An arrow head of two lines. `tip` and `ends` are the rows of its point and of its two ends, and
// `half_width` is how far the ends are from its middle.
static void draw_chevron(Picture& picture, int left, int top, float tip, float ends, float half_width = 4) {
    draw_on_control(picture, left, top, line(7.5f - half_width, ends, 7.5f, tip, 2), WHITE);
    draw_on_control(picture, left, top, line(7.5f + half_width, ends, 7.5f, tip, 2), WHITE);
}

static void draw_controls(Picture& picture) {
    const Shape square = box(-0.5f, -0.5f, 15.5f, 15.5f, 3), round = disc(7.5f, 7.5f, 7.5f);
    // For buttons on caption bars. They are smaller than other buttons, because the bars are 14 texels high.
    const Shape caption_box = box(1.5f, 1.5f, 13.5f, 13.5f, 2);
    const Shape pill = box(2.5f, -0.5f, 12.5f, 15.5f, 4);
    for (int i = 0; i < 16; ++i) {
        const int x = i * CELL, y = 0;
        switch (i) {
            case 0:  // close box
                draw_control_ground(picture, x, y, caption_box, RAISED);
                draw_on_control(picture, x, y, line(5, 5, 10, 10, 1.8f), WHITE);
                draw_on_control(picture, x, y, line(10, 5, 5, 10, 1.8f), WHITE);
                break;
            case 1:  // button that rolls a window up, so that only its caption bar is left
            case 2:  // button that rolls the window down again
                draw_control_ground(picture, x, y, caption_box, RAISED);
                draw_on_control(picture, x, y, box(3.5f, 3.5f, 11.5f, 5.5f), WHITE);
                draw_chevron(picture, x, y, i == 1 ? 7.5f : 10.5f, i == 1 ? 10.5f : 7.5f, 3);
                break;
            case 3:  // resize corner: slanting lines, each with a darker line beside it
                for (int cy = 0; cy < CELL; ++cy)
                    for (int cx = 0; cx < CELL; ++cx)
                        if (cx + cy >= 15 && (cx + cy) % 4 != 2 && cx < 15 && cy < 15)
                            picture.at(x + cx, y + cy) = grey((cx + cy) % 4 == 3 ? 1.0f : 0.45f);
                break;
            case 4:  // check box
            case 5:  // check box with its check mark
                draw_control_ground(picture, x, y, square, SUNKEN);
                if (i == 5) {
                    draw_on_control(picture, x, y, line(3.5f, 7.5f, 6.5f, 10.5f, 2.4f), WHITE);
                    draw_on_control(picture, x, y, line(6.5f, 10.5f, 11.5f, 4, 2.4f), WHITE);
                }
                break;
            case 6:  // radio button
            case 7:  // radio button that is chosen
                draw_control_ground(picture, x, y, round, SUNKEN);
                if (i == 7) draw_on_control(picture, x, y, disc(7.5f, 7.5f, 3.5f), WHITE);
                break;
            case 8:  // arrows left, right, up, down
            case 9:
            case 10:
            case 11: {
                constexpr int DIRECTIONS[4][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
                draw_control_ground(picture, x, y, square, RAISED);
                draw_on_control(picture, x, y,
                                triangle(float(DIRECTIONS[i - 8][0]), float(DIRECTIONS[i - 8][1])), WHITE);
                break;
            }
            case 12:  // slider knob
                draw_control_ground(picture, x, y, pill, RAISED);
                draw_on_control(picture, x, y, box(6.5f, 3.5f, 8.5f, 11.5f), WHITE);
                break;
            case 13:  // scroll knob
                draw_control_ground(picture, x, y, square, RAISED);
                for (float row : {4.5f, 8.5f})
                    draw_on_control(picture, x, y, box(3.5f, row, 11.5f, row + 2), WHITE);
                break;
            case 14:  // drop-down list, closed and open
            case 15:
                draw_control_ground(picture, x, y, square, RAISED);
                draw_chevron(picture, x, y, i == 14 ? 9.5f : 5.5f, i == 14 ? 5.5f : 9.5f);
                break;
        }
    }
}

// `size` is 1 for the normal pointer and 2 for the large one.
static void draw_pointer(Picture& picture, int left, int top, float size) {
    using Point = std::pair<float, float>;
    const Point tip = {0.5f, 0.5f}, foot = {0.5f, 17.5f * size}, notch = {5.6f * size, 12.9f * size},
                wing = {12.5f * size, 12.5f * size};
    // One half of the pointer, the triangle between tip, foot and notch, is lighter than the other. A dark
    // edge keeps the pointer visible on light backgrounds.
    const Shape whole = polygon({tip, foot, notch, wing}), lit = polygon({tip, foot, notch});
    for (int y = 0; y < int(24 * size); ++y)
        for (int x = 0; x < int(16 * size); ++x) {
            const float distance = whole.distance(float(x), float(y));
            if (distance > 0.5f) continue;
            const float brightness = lit.distance(float(x), float(y)) <= 0 ? 1.0f : 0.72f;
            picture.at(left + x, top + y) = grey(distance > -0.5f * size ? 0.1f : brightness);
        }
}

static void make_controls(const std::string& path) {
    Picture picture(256, 256);
    draw_controls(picture);
    draw_pointer(picture, 0, 128, 1);
    draw_pointer(picture, 32, 128, 2);
    write_bmp(path, picture);
}

// ---- gun sights. Black texels are see-through, so edges aren't smoothed.

// A dark edge around the shape keeps it visible in front of bright clouds. In space nobody sees this edge.
static void paint_hard(Picture& picture, const Shape& shape, Colour colour) {
    constexpr float ALMOST_BLACK = 0.04f;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const float distance = shape.distance(float(x), float(y));
            Colour& texel = picture.at(x, y);
            if (distance <= 0)
                texel = colour;
            else if (distance <= 1 && texel.g == 0)
                texel = grey(ALMOST_BLACK);
        }
}

// (c, c) is the middle of the picture. The line's ends are given relative to it.
static void paint_line_on_four_sides(Picture& picture, float c, float x0, float y0, float x1, float y1,
                                     float width, Colour colour) {
    for (int turn = 0; turn < 4; ++turn) {
        paint_hard(picture, line(c + x0, c + y0, c + x1, c + y1, width), colour);
        // A quarter turn changes (x, y) into (-y, x).
        const float old_x0 = x0, old_x1 = x1;
        x0 = -y0, y0 = old_x0, x1 = -y1, y1 = old_x1;
    }
}

constexpr Colour SIGHT_COLOUR = {0.45f, 1, 0.72f}, IN_RANGE = {1, 0.36f, 0.22f},
                 OUT_OF_RANGE = {0.45f, 0.62f, 0.78f}, LEAD_COLOUR = {1, 0.82f, 0.25f};

// The gun aims at texel (24, 24).
static void make_sight(const std::string& path) {
    Picture picture(48, 48);
    paint_hard(picture, outline(disc(24, 24, 16), 1.2f), SIGHT_COLOUR);
    for (int y = 0; y < 48; ++y)
        for (int x = 0; x < 48; ++x)
            if (std::min(std::abs(x - 24), std::abs(y - 24)) < 6) picture.at(x, y) = {};  // gaps in the ring
    paint_line_on_four_sides(picture, 24, 0, -21, 0, -9, 0.9f, SIGHT_COLOUR);
    paint_hard(picture, disc(24, 24, 0.5f), SIGHT_COLOUR);
    write_bmp(path, picture);
}

// The mark around the target: wedges that point at the target if it is in range of the gun, and short lines
// if it is too far away.
static void make_range_mark(const std::string& path, bool in_range) {
    Picture picture(48, 48);
    if (in_range) {
        for (float side : {-1.0f, 1.0f}) {
            // First a wedge above or below the target, then a wedge on its left or right.
            paint_hard(picture, polygon({{24, 24 + 12 * side}, {19, 24 + 20 * side}, {29, 24 + 20 * side}}),
                       IN_RANGE);
            paint_hard(picture, polygon({{24 + 12 * side, 24}, {24 + 20 * side, 19}, {24 + 20 * side, 29}}),
                       IN_RANGE);
        }
    } else {
        for (float from_middle : {12.0f, 20.0f})
            paint_line_on_four_sides(picture, 24, -3, -from_middle, 3, -from_middle, 0.9f, OUT_OF_RANGE);
    }
    write_bmp(path, picture);
}

// The small sight that shows where to aim at a moving target.
static void make_lead_sight(const std::string& path) {
    Picture picture(17, 17);
    paint_hard(picture, outline(disc(8, 8, 7.5f), 1.2f), LEAD_COLOUR);
    paint_line_on_four_sides(picture, 8, 0, -4.5f, 0, -3, 0.9f, LEAD_COLOUR);
    paint_hard(picture, disc(8, 8, 0.5f), LEAD_COLOUR);
    write_bmp(path, picture);
}

// ---- the radar

constexpr Colour RADAR_GROUND = {0.01f, 0.035f, 0.045f}, RADAR_GRID = {0.05f, 0.22f, 0.25f},
                 RADAR_RIM = {0.40f, 0.80f, 0.86f};
constexpr float HALF_LINE = 0.3f;  // half the width of the radar's lines, in texels

// Returns the colour of the radar's ground with its three rings. (x, y) is the position on the radar's disc,
// and `radius` the distance from its middle. The disc looks half as high as wide: from one texel to the next,
// x grows by 1, but y by 2.
static Colour det_radar_rings(float x, float y, float radius) {
    Colour colour = mix(RADAR_GROUND * 1.7f, RADAR_GROUND, radius / 100);
    // How much `radius` changes from one texel to the next, at right angles to the ring
    const float radius_per_texel = std::sqrt(x * x + 4 * y * y) / std::max(radius, 1.0f);
    for (float ring : {25.0f, 50.0f, 75.0f}) {
        const float texels_away = std::abs(radius - ring) / radius_per_texel;
        colour = mix(colour, RADAR_GRID * (ring == 50 ? 1 : 0.6f), cover(texels_away - HALF_LINE));
    }
    return colour;
}

// Returns how much of a texel the two lines at the edges of the player's field of view cover. They lead from
// the middle of the radar's disc upwards, 30 degrees to the left and to the right.
static float cover_by_view_lines(float x, float y) {
    constexpr float TANGENT = 0.577f, COSINE = 0.866f;  // of 30 degrees
    if (y >= 0) return 0;
    const float distance = std::abs(std::abs(x) + y * TANGENT) * COSINE;
    return cover(distance - HALF_LINE);
}

// The disc is seen at an angle from above. The player's ship is in its middle, and what lies ahead is above.
static void make_radar(const std::string& path) {
    constexpr int WIDTH = 228, HEIGHT = 124, MIDDLE_X = WIDTH / 2, MIDDLE_Y = HEIGHT / 2;
    constexpr float GRID_END = 100, RIM = 104, RADAR_END = 108;  // distances from the middle
    Picture picture(WIDTH, HEIGHT);
    for (int row = 0; row < HEIGHT; ++row)
        for (int column = 0; column < WIDTH; ++column) {
            const float x = float(column - MIDDLE_X), y = float(row - MIDDLE_Y) * 2;
            const float radius = std::sqrt(x * x + y * y);
            if (radius > RADAR_END) continue;
            Colour colour = det_radar_rings(x, y, radius);
            if (radius < GRID_END) {
                colour = mix(colour, RADAR_GRID, 0.8f * cover_by_view_lines(x, y));
                const bool on_cross = column == MIDDLE_X || row == MIDDLE_Y;
                if (on_cross) colour = mix(colour, RADAR_GRID, 0.55f);
            }
            // 0 in the middle of the bright rim, 1 at its edges. The rim is brightest at the top.
            const float from_rim = std::abs(radius - RIM) / 4;
            if (from_rim <= 1) colour = RADAR_RIM * ((1 - 0.65f * from_rim) * (1 - 0.0016f * (y + 100)));
            picture.at(column, row) = colour;
        }
    write_bmp(path, picture);
}

void add_ui_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/text_win_new.bmp", make_controls});
    jobs.push_back({"textures/sight.bmp", make_sight});
    constexpr bool IN_RANGE_MARK = true, OUT_OF_RANGE_MARK = false;
    jobs.push_back(
        {"textures/t_i_rng.bmp", [](const std::string& path) { make_range_mark(path, IN_RANGE_MARK); }});
    jobs.push_back(
        {"textures/t_o_rng.bmp", [](const std::string& path) { make_range_mark(path, OUT_OF_RANGE_MARK); }});
    jobs.push_back({"textures/traj_sights2.bmp", make_lead_sight});
    jobs.push_back({"textures/radar.bmp", make_radar});
}
