// Trunks and leaves of plants, and those parts of animals that aren't turned from a profile.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/maths.h"
#include "model.h"

namespace {

constexpr const char *PLANTS = "veg.bmp", *ANIMAL = "animals/animal1.bmp";

// ---- trunks: tubes without lids that grow from y 0 to y -1. Their first corners lie on the y axis: trunks
// are stacked there, and bend without steps.

struct Trunk {
    const char* name;
    std::vector<int> angles;  // of the corners around, degrees
    bool crossed;             // flat strips, one for each pair of corners, instead of a tube
};
const Trunk TRUNKS[] = {
    {"cylinder8", {0, 45, 90, 135, 180, 225, 270, 315, 360}, false},
    {"cylinder5", {0, 72, 144, 216, 288, 360}, false},
    {"cylinder3", {0, 120, 240, 360}, false},
    {"cylinder2", {0, 180, 90, 270}, true},
    {"cylinder1", {0, 180, 90, 270}, true},
};

Model make_trunk(const Trunk& trunk) {
    constexpr int WIDTH = 49, HEIGHT = 48;  // texels of one bark
    const int n = int(trunk.angles.size());
    Model model = {PLANTS, {}, {}};
    for (double y : {0.0, -1.0})
        for (int degrees : trunk.angles) {
            const double a = degrees * MT_PI / 180;
            model.vertices.push_back({0.25 * cos(a) - 0.25, y, 0.25 * sin(a)});
        }
    const int faces = !trunk.crossed ? n - 1 : trunk.name == std::string("cylinder1") ? 1 : 2;
    for (int i = 0; i < faces; ++i) {
        const int a = trunk.crossed ? i * 2 : i;
        const int u0 = trunk.crossed ? 0 : WIDTH * i / faces,
                  u1 = trunk.crossed ? WIDTH : WIDTH * (i + 1) / faces;
        model.faces.push_back({{a, a + 1, a + 1 + n, a + n}, {{u0, 0}, {u1, 0}, {u1, HEIGHT}, {u0, HEIGHT}}});
    }
    return model;
}

// ---- leaves: from their anchor along +z, six kinds in three levels of detail. Which corner is the anchor
// depends on the kind, so all levels keep the numbers of their corners.

Model make_leaf(int kind, int level) {
    const int left = (kind - 1) % 3 * 168, top = kind <= 3 ? 208 : 360;  // texels of its picture, 160 x 144
    const Point middle = {0, 0, 0.67}, upper_middle = {0, 0, 1.33};
    Model model = {PLANTS, {}, {}};
    model.vertices = {{0, 0, 0},    {-0.6, 0, 0.67}, middle,         {0.6, 0, 0.67},
                      upper_middle, {-0.6, 0, 1.33}, {0.6, 0, 1.33}, {0, 0, 2}};
    if (level == 0) {
        add_faces(model, {{0, 2, 1}, {0, 3, 2}, {1, 2, 4, 5}, {2, 3, 6, 4}, {5, 4, 7}, {4, 6, 7}});
    } else {
        model.vertices[2].y = -0.7;  // where foliage hangs from
        model.vertices.push_back(middle);
        model.vertices.push_back(upper_middle);
        if (level == 1) {
            add_faces(model, {{0, 3, 1}, {1, 3, 6, 5}, {5, 6, 7}});
        } else {  // folded across, and so much wider that it covers as much as the others
            model.vertices[1] = {-0.66, 0, 1};
            model.vertices[3] = {0.66, 0, 1};
            add_faces(model, {{0, 3, 1}, {1, 3, 7}});
        }
    }
    for (Model_face& face : model.faces)
        for (size_t k = 0; k < face.corners.size(); ++k) {
            const Point& p = model.vertices[size_t(face.corners[k])];
            face.texels[k] = {left + int(lround(std::clamp((p.x + 0.6) / 1.2, 0.0, 1.0) * 159)),
                              top + int(lround((1 - p.z / 2) * 143))};
        }
    return model;
}

// ---- feet and hands: the sole at y 0, the ankle at y -1, toes to +z

// A cut through a limb at z: flat below, arched above.
Ring slice(double z, double x, double width, double height) {
    return {{x + width, 0, z},
            {x + width, -0.5 * height, z},
            {x + 0.5 * width, -height, z},
            {x - 0.5 * width, -height, z},
            {x - width, -0.5 * height, z},
            {x - width, 0, z}};
}

struct Toe {
    double root, tip;  // x
    double width, length;
};

Model make_foot(const std::vector<Ring>& palm, const std::vector<Toe>& toes) {
    constexpr Cell SKIN = {67, 140, 99, 169};
    Model model = {ANIMAL, {}, {}};
    add_solid(model, palm, SKIN);
    for (const Toe& t : toes) {
        const double knuckle = 0.3 + 0.4 * t.length, x = t.root + (t.tip - t.root) * 0.55;
        add_solid(model,
                  {slice(0.3, t.root, t.width, 0.5),
                   slice(knuckle, x, t.width * 0.9, 0.38),
                   {{t.tip, 0, 0.3 + 0.7 * t.length}}},
                  SKIN);
    }
    fit_to_unit_size(model);
    return model;
}

Model make_paw() {
    return make_foot(
        {slice(-0.15, 0, 0.35, 0.4), slice(0, 0, 0.5, 1), slice(0.25, 0, 0.6, 0.9), slice(0.5, 0, 0.7, 0.4)},
        {{-0.45, -0.9, 0.22, 0.85}, {0, 0, 0.24, 1}, {0.45, 0.9, 0.22, 0.85}});
}
Model make_hoof() {
    return make_foot(
        {slice(-0.15, 0, 0.5, 0.5), slice(0, 0, 0.55, 1), slice(0.3, 0, 0.6, 0.9), slice(0.45, 0, 0.7, 0.5)},
        {{-0.38, -0.45, 0.36, 1}, {0.38, 0.45, 0.36, 1}});
}
Model make_hand() {
    return make_foot(
        {slice(-0.15, 0, 0.3, 0.8), slice(0.05, 0, 0.42, 1), slice(0.4, 0, 0.6, 0.6)},
        {{-0.4, -0.95, 0.14, 0.45}, {-0.35, -0.45, 0.13, 0.95}, {0, 0.05, 0.13, 1}, {0.38, 0.55, 0.13, 0.9}});
}

// ---- heads and backs

Model make_horn() {  // also a spine, a tooth, the finger of a wing and the ray of a fin
    Model model = {ANIMAL, {}, {}};
    add_solid(model, swap_y_and_z({polygon_ring(6, 1, 1, 0), polygon_ring(6, 0.62, 0.62, -0.5), {{0, 0, -1}}}),
              {0, 0, 9, 9});
    fit_to_unit_size(model);
    return model;
}

Model make_feather() {  // flat, seen from both sides
    Model model = {ANIMAL, {}, {}, true};
    model.vertices = {{0, 0, 0},     {-0.6, 0, 0.25}, {0, 0, 0.25}, {0.6, 0, 0.25},
                      {-1, 0, 0.65}, {0, 0, 0.65},    {1, 0, 0.65}, {0, 0, 1}};
    add_faces(model, {{0, 1, 2}, {0, 2, 3}, {1, 4, 5, 2}, {2, 5, 6, 3}, {4, 7, 5}, {5, 7, 6}});
    project_texels(model, 'y', {67, 170, 99, 199});
    return model;
}

Model make_plate() {  // stands along the spine, thick in its middle
    Ring edge;
    for (const Point& p : {Point{0, 0, -0.7},
                           {0, -0.4, -1},
                           {0, -0.8, -0.6},
                           {0, -1, -0.1},
                           {0, -0.75, 0.5},
                           {0, -0.35, 1},
                           {0, 0, 0.7}})
        edge.push_back(p);
    Model model = {ANIMAL, {}, {}};
    add_solid(model, {{{-1, -0.4, 0}}, edge, {{1, -0.4, 0}}}, {});
    project_texels(model, 'x', {0, 60, 9, 89});
    return model;
}

Model make_eye(double side) {  // bulges ahead and a little to its side
    Model model = {ANIMAL, {}, {}};
    Ring rim = polygon_ring(10, 1, 1, 0), bulge = polygon_ring(10, 0.75, 0.75, 0.65);
    for (Point& p : bulge) p.x += 0.08 * side;
    add_solid(model, {rim, bulge, {{0.12 * side, 0, 1}}}, {});
    fit_to_unit_size(model);
    project_texels(model, 'z', {0, 210, 19, 229});
    return model;
}

Model make_mandible(double side) {  // from its hinge outwards, then in again to a point
    std::vector<Ring> rings;
    for (const auto& [x, z, size] : {std::tuple{0.1, 0.0, 0.3}, {0.65, 0.3, 0.34}, {0.75, 0.62, 0.24}}) {
        Ring ring;
        for (const Point& p : rectangle_ring(size, 1, 0))
            ring.push_back({side * (x + p.x), p.y * size, z - 0.3 * p.x});
        rings.push_back(ring);
    }
    rings.push_back({{side * 0.15, 0, 1}});
    Model model = {ANIMAL, {}, {}};
    add_solid(model, rings, {0, 0, 9, 19});
    fit_to_unit_size(model);
    return model;
}

}  // namespace

void add_plant_models(std::vector<Job>& jobs) {
    for (const Trunk& trunk : TRUNKS) add_model(jobs, trunk.name, [trunk] { return make_trunk(trunk); });
    for (int kind = 1; kind <= 6; ++kind)
        for (int level = 0; level < 3; ++level) {
            const char* const endings[] = {"", "_mr", "_lr"};
            add_model(jobs, "leaf" + std::to_string(kind) + endings[level],
                      [=] { return make_leaf(kind, level); });
        }
}

void add_animal_models(std::vector<Job>& jobs) {
    add_model(jobs, "animal_foot1", make_paw);
    add_model(jobs, "animal_foot2", make_hoof);
    add_model(jobs, "animal_hand1", make_hand);
    add_model(jobs, "animal_horn1", make_horn);
    add_model(jobs, "animal_feather1", make_feather);
    add_model(jobs, "animal_plate1", make_plate);
    add_model(jobs, "animal_reye1", [] { return make_eye(1); });
    add_model(jobs, "animal_leye1", [] { return make_eye(-1); });
    add_model(jobs, "animal_rmand1", [] { return make_mandible(1); });
    add_model(jobs, "animal_lmand1", [] { return make_mandible(-1); });
}
