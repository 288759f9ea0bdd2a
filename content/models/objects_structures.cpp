// Models of parts of stations and buildings. The game stretches most of them to the size that it needs, so
// they reach from 0 to 1 or from -1 to 1 along each axis.
#include <algorithm>
#include <cmath>

#include "base/maths.h"
#include "model.h"

namespace {

constexpr const char *STATION = "station_gen.bmp", *BUILDING = "building/build1.bmp",
                     *GROUND = "build_gen.bmp", *GRASS = "grass.bmp";
// STONE is a part of BUILDING, PYLON of STATION, PODIUM and ROAD are parts of GROUND, and LAWN is the whole
// of GRASS.
constexpr Cell STONE = {163, 0, 199, 108}, PYLON = {0, 192, 127, 255}, PODIUM = {0, 0, 255, 127},
               ROAD = {0, 128, 255, 255}, LAWN = {0, 0, 255, 255};
constexpr Cell ADVERT = {0, 0, 255, 255}, ADVERT_BORDER = {0, 0, 2, 255};  // in advert1.bmp

// A canopy is half a tube, open at both ends. x and y are its cross-section (-y is up), and it runs from z 0
// to -1.
Model make_canopy(const char* texture) {
    // 6 lines along the tube have 7 vertices each, so that the game can bend it.
    constexpr int LINES = 6, PLACES = 7;
    Model model = {texture, {}, {}};
    for (int line = 0; line < LINES; ++line)
        for (int place = 0; place < PLACES; ++place) {
            const double angle = MT_PI * line / (LINES - 1);
            model.vertices.push_back({-cos(angle), -sin(angle), -double(place) / (PLACES - 1)});
        }
    for (int line = 0; line + 1 < LINES; ++line)
        for (int place = 0; place + 1 < PLACES; ++place) {
            // `beside` is the neighbour of `vertex` on the next line along the tube.
            const int vertex = line * PLACES + place, beside = vertex + PLACES;
            add_faces(model, {{vertex, vertex + 1, beside + 1, beside}});
        }
    project_texels(model, 'y', {128, 128, 255, 255});
    return model;
}

// ---- boxes with a picture on one end

// Makes one end of a box, at z = 1 or z = -1, show the whole cell of the texture, upright and not mirrored.
void show_on_end(Model& model, double z, Cell cell) {
    for (Model_face& face : model.faces) {
        bool on_end = true;
        for (int corner : face.corners) on_end = on_end && model.vertices[size_t(corner)].z == z;
        if (!on_end) continue;
        for (size_t k = 0; k < face.corners.size(); ++k) {
            const Point& p = model.vertices[size_t(face.corners[k])];
            // Seen from outside the box, x points to the left on the end at z = 1, and to the right on the
            // end at z = -1.
            face.texels[k] = {p.x * z > 0 ? cell.left : cell.right, p.y < 0 ? cell.top : cell.bottom};
        }
    }
}

// Stations show an advertisement on this screen.
Model make_screen() {
    Model model = {"advert1.bmp", {}, {}};
    add_solid(model, {rectangle_section(1, 1, -1), rectangle_section(1, 1, 1)}, ADVERT_BORDER);
    show_on_end(model, 1, ADVERT);
    split_sharp_edges(model);
    return model;
}

// The slab has a road on its upper side. Its other sides look like those of the foundations beside it.
Model make_road_base() {
    Model model = {GROUND, {}, {}};
    add_solid(model, {rectangle_section(1, 1, 0), rectangle_section(1, 1, -1)}, PODIUM);
    show_on_end(model, -1, ROAD);
    split_sharp_edges(model);
    return model;
}

// ---- ground with grass: only its surface, with +z up. The game splits the triangles into smaller ones and
// makes the ground uneven.

Point point_on_circle(double degrees, double radius, double z) {
    const double angle = degrees * MT_PI / 180;
    return {radius * cos(angle), radius * sin(angle), z};
}

Model make_soil(const std::vector<Point>& vertices, const std::vector<std::vector<int>>& triangles) {
    Model model = {GRASS, vertices, {}};
    add_faces(model, triangles);
    project_texels(model, 'z', LAWN);
    return model;
}

// Adds the triangles of a ring-shaped band between two closed lines, one inside the other. Each line has
// `count` vertices; `inner` and `outer` are the indices of their first vertices.
void add_band(std::vector<std::vector<int>>& triangles, int inner, int outer, int count) {
    for (int i = 0; i < count; ++i) {
        const int next = (i + 1) % count;
        triangles.push_back({inner + i, outer + i, outer + next});
        triangles.push_back({inner + i, outer + next, inner + next});
    }
}

// The lawn of stations and buildings is a flat disc with an edge that leads down.
Model make_station_earth() {
    // Vertices 0 to 7 are the rim of the disc, 8 to 15 a smaller circle on the disc, and 24 is its middle.
    // Vertices 16 to 23 lie below the rim, as the lower end of the disc's outer wall.
    std::vector<Point> vertices;
    for (const auto& [radius, z] : {std::pair{1.0, 1.0}, {0.6, 1.0}, {1.0, 0.0}})
        for (int i = 0; i < 8; ++i) vertices.push_back(point_on_circle(45 * i, radius, z));
    vertices.push_back({0, 0, 1});
    std::vector<std::vector<int>> triangles;
    for (int i = 0; i < 8; ++i) triangles.push_back({24, 8 + i, 8 + (i + 1) % 8});
    add_band(triangles, 8, 0, 8);   // from the smaller circle to the rim
    add_band(triangles, 0, 16, 8);  // from the rim down
    return make_soil(vertices, triangles);
}

constexpr bool FIRST_DIAGONAL = false, OTHER_DIAGONAL = true;

// A mound has a square top (vertices 0 to 3) and eight vertices around its foot (4 to 11). The foot is narrow
// in this model: the game moves its vertices outwards. The square is divided into two triangles along one
// diagonal or the other.
Model make_mound(bool other_diagonal) {
    std::vector<Point> vertices = {{1, 1, 1}, {-1, 1, 1}, {-1, -1, 1}, {1, -1, 1}};
    for (int i = 0; i < 8; ++i) vertices.push_back(point_on_circle(45 * (i + 1), 1, 0));
    std::vector<std::vector<int>> triangles = {{0, 1, 2}, {0, 2, 3}};
    if (other_diagonal) triangles = {{0, 1, 3}, {1, 2, 3}};
    for (int corner = 0; corner < 4; ++corner) {
        // Below each side of the mound's square top lie three vertices of its foot: one below each end of the
        // side, and one below its middle.
        const int next = (corner + 1) % 4, below_corner = 4 + corner * 2, below_middle = below_corner + 1,
                  below_next = 4 + (corner * 2 + 2) % 8;
        triangles.push_back({corner, below_corner, below_middle});
        triangles.push_back({corner, below_middle, next});
        triangles.push_back({next, below_middle, below_next});
    }
    return make_soil(vertices, triangles);
}

// A garden is a square of 3 x 3 vertices with upright sides. Vertices 0 to 7 go around the top, 8 to 15
// around the bottom, and 16 is the middle of the top.
Model make_garden() {
    std::vector<Point> vertices;
    const int around[8][2] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    for (double z : {1.0, 0.0})
        for (const auto& [x, y] : around) vertices.push_back({double(x), double(y), z});
    vertices.push_back({0, 0, 1});
    std::vector<std::vector<int>> triangles;
    for (int i = 0; i < 8; ++i) triangles.push_back({16, i, (i + 1) % 8});
    add_band(triangles, 0, 8, 8);  // the upright sides
    return make_soil(vertices, triangles);
}

struct Outline_point {
    double out, up;  // distance from the wall, and height
};

// A buttress supports a wall, which stands in the plane y = 0; -z is up. The outline of the buttress, seen
// from the side, begins at the foot of the wall and runs outwards, then up.
Model make_buttress(const std::vector<Outline_point>& outline) {
    std::vector<Cross_section> sections(2);
    for (int side = 0; side < 2; ++side)
        for (const Outline_point& p : outline)
            sections[size_t(side)].push_back({side ? 1.0 : -1.0, -p.out, -p.up});
    Model model = {BUILDING, {}, {}};
    add_solid(model, sections, STONE);
    // The narrow faces between the two sides would show the joints of the whole cell. Keep them plain.
    constexpr int BETWEEN_JOINTS = 46;  // a row of STONE
    for (Model_face& face : model.faces)
        if (std::ranges::any_of(face.corners, [&](int i) {
                return model.vertices[size_t(i)].x != model.vertices[size_t(face.corners[0])].x;
            }))
            for (auto& texel : face.texels) texel.second = BETWEEN_JOINTS;
    split_sharp_edges(model);
    return model;
}

Model make_block(const char* texture, Cell cell, const std::vector<Cross_section>& sections) {
    Model model = {texture, {}, {}};
    add_solid(model, sections, cell);
    split_sharp_edges(model);
    return model;
}

// `size` is half the length of the square's sides.
Cross_section square_section(double size, double height) {
    return rectangle_section(size, size, 0 - height);  // -z is up
}

void add_buttresses(std::vector<Job>& jobs) {
    auto sloping = [] { return make_buttress({{0, 0}, {1, 0}, {1, 0.12}, {0.15, 1}, {0, 1}}); };
    add_model(jobs, "build_buttress1", sloping);
    add_model(jobs, "build_buttress2", [] {
        return make_buttress(
            {{0, 0}, {1, 0}, {1, 0.3}, {0.65, 0.4}, {0.65, 0.65}, {0.3, 0.75}, {0.3, 0.95}, {0, 1}});
    });
    add_model(jobs, "build_buttress3", [] {
        return make_buttress({{0, 0}, {1, 0}, {0.6, 0.25}, {0.35, 0.55}, {0.25, 0.85}, {0.25, 1}, {0, 1}});
    });
    // The game loads these two, but builds nothing with them.
    add_model(jobs, "build_buttress8", sloping);
    add_model(jobs, "build_buttress9", sloping);
}

Model make_foundation() {
    return make_block(GROUND, PODIUM, {square_section(1, 0), square_section(1, 1)});
}

Model make_pylon() {
    return make_block(STATION, PYLON,
                      {square_section(1, 0), square_section(1, 0.06), square_section(0.6, 0.15),
                       square_section(0.4, 0.8), square_section(0.7, 0.92), square_section(0.7, 1)});
}

}  // namespace

void add_structure_models(std::vector<Job>& jobs) {
    add_model(jobs, "station_canopy1", [] { return make_canopy(STATION); });
    add_model(jobs, "build_canopy1", [] { return make_canopy(BUILDING); });
    add_model(jobs, "station_screen1", make_screen);
    add_model(jobs, "station_earth", make_station_earth);
    add_model(jobs, "build_earth_a", [] { return make_mound(FIRST_DIAGONAL); });
    add_model(jobs, "build_earth_b", [] { return make_mound(OTHER_DIAGONAL); });
    add_model(jobs, "build_garden", make_garden);
    add_buttresses(jobs);
    add_model(jobs, "build_found1", make_foundation);
    add_model(jobs, "build_found2", make_road_base);
    add_model(jobs, "build_pylon1", make_pylon);
}
