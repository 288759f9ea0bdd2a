// Models of the trunks and leaves of plants, and of small parts of animals such as feet, eyes and horns.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/maths.h"
#include "model.h"

namespace {

constexpr const char *PLANTS = "veg.bmp", *ANIMAL = "animals/animal1.bmp";

// ---- trunks: tubes that are open at both ends and reach from y 0 up to y -1. The game stacks several of
// them, the upper ones narrower. One edge of each tube lies on the y axis, so the stacked tubes have no steps
// there.

struct Trunk {
    const char* name;
    // Directions of the vertices, seen from the middle of the trunk, in degrees. At 0 and 360 the left and
    // the right edge of the bark's picture meet.
    std::vector<int> angles;
    // The trunk has one or two flat strips through its middle, in place of a tube: for trees far away.
    bool made_of_strips;
};
constexpr bool TUBE = false, STRIPS = true;
const Trunk TRUNKS[] = {
    {"cylinder8", {0, 45, 90, 135, 180, 225, 270, 315, 360}, TUBE},
    {"cylinder5", {0, 72, 144, 216, 288, 360}, TUBE},
    {"cylinder3", {0, 120, 240, 360}, TUBE},
    {"cylinder2", {0, 180, 90, 270}, STRIPS},
    {"cylinder1", {0, 180, 90, 270}, STRIPS},
};

Model make_trunk(const Trunk& trunk) {
    constexpr int WIDTH = 49, HEIGHT = 48;  // texels of the bark that the trunk shows
    constexpr double RADIUS = 0.25;
    const int count = int(trunk.angles.size());
    Model model = {PLANTS, {}, {}};
    for (double y : {0.0, -1.0})
        for (int degrees : trunk.angles) {
            const double angle = degrees * MT_PI / 180;
            // The edge at 0 degrees lies on the y axis.
            model.vertices.push_back({RADIUS * cos(angle) - RADIUS, y, RADIUS * sin(angle)});
        }
    const auto add_face = [&](int left, int u0, int u1) {
        model.faces.push_back({{left, left + 1, left + 1 + count, left + count},
                               {{u0, 0}, {u1, 0}, {u1, HEIGHT}, {u0, HEIGHT}}});
    };
    if (trunk.made_of_strips) {
        add_face(0, 0, WIDTH);
        // The coarsest trunk has one strip. It keeps the vertices of the second, as the game expects them.
        if (trunk.name != std::string("cylinder1")) add_face(2, 0, WIDTH);
    } else {
        const int faces = count - 1;
        for (int i = 0; i < faces; ++i) add_face(i, WIDTH * i / faces, WIDTH * (i + 1) / faces);
    }
    return model;
}

// ---- leaves: they grow along +z, in six kinds and three levels of detail. The game attaches a leaf by one
// of its vertices, which depends on the kind. So all detail levels have their vertices in the same order.

// The vertices of a leaf, in the order that the game expects
enum { STALK, LEFT, MIDDLE, RIGHT, UPPER_MIDDLE, UPPER_LEFT, UPPER_RIGHT, TIP };

// Adds what the game expects in a coarse leaf.
void add_coarse_leaf_vertices(Model& leaf) {
    // The game attaches some kinds of leaf to their branch by this vertex, which no face of a coarse leaf
    // uses. It lies above the leaf (-y is up), so that the leaf hangs below the branch.
    leaf.vertices[MIDDLE].y = -0.7;
    // When the game bends a coarse leaf, it moves these two in place of the middle vertices.
    leaf.vertices.push_back({0, 0, leaf.vertices[MIDDLE].z});
    leaf.vertices.push_back({0, 0, leaf.vertices[UPPER_MIDDLE].z});
}

// Each kind of leaf has its own picture, whose top is at the leaf's tip. These are the last columns and the
// last row.
constexpr int TWIG_RIGHT = 79, CROWN_RIGHT = 159, PICTURE_BOTTOM = 143;

// Returns the row of its picture that a twig shows at this z. The game draws out the last third of a twig
// most, so that third gets half of the rows.
int det_twig_row(double z) {
    return z == 0 ? PICTURE_BOTTOM : z < 1 ? 103 : z == 1 ? 88 : z < 2 ? 74 : 0;
}

Model make_twig(int detail) {
    Model model = {PLANTS, {}, {}};
    model.vertices = {{0, 0, 0},    {-0.6, 0, 0.67}, {0, 0, 0.67},   {0.6, 0, 0.67},
                      {0, 0, 1.33}, {-0.6, 0, 1.33}, {0.6, 0, 1.33}, {0, 0, 2}};
    if (detail > 0) add_coarse_leaf_vertices(model);
    if (detail == 0) {
        add_faces(model, {{STALK, MIDDLE, LEFT},
                          {STALK, RIGHT, MIDDLE},
                          {LEFT, MIDDLE, UPPER_MIDDLE, UPPER_LEFT},
                          {MIDDLE, RIGHT, UPPER_RIGHT, UPPER_MIDDLE},
                          {UPPER_LEFT, UPPER_MIDDLE, TIP},
                          {UPPER_MIDDLE, UPPER_RIGHT, TIP}});
    } else if (detail == 1) {
        add_faces(
            model,
            {{STALK, RIGHT, LEFT}, {LEFT, RIGHT, UPPER_RIGHT, UPPER_LEFT}, {UPPER_LEFT, UPPER_RIGHT, TIP}});
    } else {
        // The coarsest twig is a kite of two triangles. It is a little wider, because a kite covers less.
        model.vertices[LEFT] = {-0.66, 0, 1};
        model.vertices[RIGHT] = {0.66, 0, 1};
        add_faces(model, {{STALK, RIGHT, LEFT}, {LEFT, RIGHT, TIP}});
    }
    // From afar there are fewer twigs. These show only the middle of the picture, which has fewer gaps.
    constexpr double SHOWN[] = {1, 0.75, 0.5};
    for (Model_face& face : model.faces)
        for (size_t k = 0; k < face.corners.size(); ++k) {
            const Point& p = model.vertices[size_t(face.corners[k])];
            const double across = std::clamp(p.x / 0.6, -1.0, 1.0) * SHOWN[detail];
            face.texels[k] = {int(lround((across + 1) / 2 * TWIG_RIGHT)), det_twig_row(p.z)};
        }
    return model;
}

// A dome of leaves, which the game attaches by its middle. Trees have one on each branch. Low palms have
// dozens at the same place, each tilted more than the last, which together form a round crown.
Model make_crown(int detail) {
    constexpr double CENTRE = 0.67;  // z of the dome's middle
    // Seen from above, the edge is a hexagon. The game bends its left and right corners. Those at the back
    // and at the front hang down to this y.
    constexpr double HANGING_Y = -0.15, SIDE_X = 0.9, SIDE_Z = 0.5;
    Model model = {PLANTS, {}, {}};
    model.vertices = {{0, HANGING_Y, CENTRE - 1},
                      {-SIDE_X, 0, CENTRE - SIDE_Z},
                      {0, 0, CENTRE},
                      {SIDE_X, 0, CENTRE - SIDE_Z},
                      {0, 0, CENTRE},
                      {-SIDE_X, 0, CENTRE + SIDE_Z},
                      {SIDE_X, 0, CENTRE + SIDE_Z},
                      {0, 0, CENTRE}};
    int top = MIDDLE;
    if (detail > 0) {
        top = int(model.vertices.size());
        add_coarse_leaf_vertices(model);
    }
    const int front = int(model.vertices.size());
    model.vertices.push_back({0, HANGING_Y, CENTRE + 1});
    if (detail == 2) {  // flat: two triangles without the top
        model.vertices[LEFT].z = model.vertices[RIGHT].z = CENTRE;
        add_faces(model, {{STALK, RIGHT, front, LEFT}});
    } else {
        const int edge[] = {STALK, RIGHT, UPPER_RIGHT, front, UPPER_LEFT, LEFT};
        for (int i = 0; i < 6; ++i) add_faces(model, {{edge[i], edge[(i + 1) % 6], top}});
    }
    for (Model_face& face : model.faces)
        for (size_t k = 0; k < face.corners.size(); ++k) {
            const Point& p = model.vertices[size_t(face.corners[k])];
            face.texels[k] = {int(lround((1 + p.x) / 2 * CROWN_RIGHT)),
                              int(lround((1 + CENTRE - p.z) / 2 * PICTURE_BOTTOM))};
        }
    return model;
}

// `kind` is 1 to 6. Detail level 0 is the finest, 2 the coarsest.
Model make_leaf(int kind, int detail) {
    constexpr int CROWN = 4;
    Model model = kind == CROWN ? make_crown(detail) : make_twig(detail);
    const int left = (kind - 1) % 3 * 168, top = kind <= 3 ? 208 : 360;
    for (Model_face& face : model.faces)
        for (auto& [column, row] : face.texels) column += left, row += top;
    return model;
}

// ---- feet and hands of animals: the sole is at y 0, the ankle at y -1, and toes point to +z

// A foot or toe is flat below and arched above. z is the distance forwards, and x the middle.
Cross_section limb_section(double z, double x, double half_width, double height) {
    return {{x + half_width, 0, z},
            {x + half_width, -0.5 * height, z},
            {x + 0.5 * half_width, -height, z},
            {x - 0.5 * half_width, -height, z},
            {x - half_width, -0.5 * height, z},
            {x - half_width, 0, z}};
}

struct Toe {
    double root_x, tip_x;  // x of the toe's two ends
    double half_width;
    double length;  // 1 for the longest toe
};

// The palm and each toe are a solid of their own. A toe has a knuckle and a pointed end.
Model make_foot(const std::vector<Cross_section>& palm, const std::vector<Toe>& toes) {
    constexpr Cell SKIN = {67, 140, 99, 169};
    Model model = {ANIMAL, {}, {}};
    add_solid(model, palm, SKIN);
    for (const Toe& t : toes) {
        // All toes begin inside the palm, at z 0.3.
        const double knuckle_z = 0.3 + 0.4 * t.length, knuckle_x = t.root_x + (t.tip_x - t.root_x) * 0.55;
        add_solid(model,
                  {limb_section(0.3, t.root_x, t.half_width, 0.5),
                   limb_section(knuckle_z, knuckle_x, t.half_width * 0.9, 0.38),
                   {{t.tip_x, 0, 0.3 + 0.7 * t.length}}},
                  SKIN);
    }
    fit_to_unit_size(model);
    return model;
}

Model make_paw() {
    return make_foot({limb_section(-0.15, 0, 0.35, 0.4), limb_section(0, 0, 0.5, 1),
                      limb_section(0.25, 0, 0.6, 0.9), limb_section(0.5, 0, 0.7, 0.4)},
                     {{-0.45, -0.9, 0.22, 0.85}, {0, 0, 0.24, 1}, {0.45, 0.9, 0.22, 0.85}});
}
Model make_hoof() {
    return make_foot({limb_section(-0.15, 0, 0.5, 0.5), limb_section(0, 0, 0.55, 1),
                      limb_section(0.3, 0, 0.6, 0.9), limb_section(0.45, 0, 0.7, 0.5)},
                     {{-0.38, -0.45, 0.36, 1}, {0.38, 0.45, 0.36, 1}});
}
// The first finger is the thumb.
Model make_hand() {
    return make_foot(
        {limb_section(-0.15, 0, 0.3, 0.8), limb_section(0.05, 0, 0.42, 1), limb_section(0.4, 0, 0.6, 0.6)},
        {{-0.4, -0.95, 0.14, 0.45}, {-0.35, -0.45, 0.13, 0.95}, {0, 0.05, 0.13, 1}, {0.38, 0.55, 0.13, 0.9}});
}

// ---- other parts of animals

// The game also uses the horn for spines, for teeth, and for the bones in wings and fins.
Model make_horn() {
    constexpr Cell BONE = {0, 0, 9, 9};
    Model model = {ANIMAL, {}, {}};
    add_solid(model,
              swap_y_and_z({polygon_section(6, 1, 1, 0), polygon_section(6, 0.62, 0.62, -0.5), {{0, 0, -1}}}),
              BONE);
    fit_to_unit_size(model);
    return model;
}

// The faces of a feather lie to the left and right of the shaft, which runs along +z from the root (0) to the
// tip (1).
Model make_feather() {
    constexpr Cell FEATHER = {67, 170, 99, 199};
    Model model = {.texture = ANIMAL, .vertices = {}, .faces = {}, .two_sided = true};
    model.vertices = {{0, 0, 0},     {-0.6, 0, 0.25}, {0, 0, 0.25}, {0.6, 0, 0.25},
                      {-1, 0, 0.65}, {0, 0, 0.65},    {1, 0, 0.65}, {0, 0, 1}};
    add_faces(model, {{0, 1, 2}, {0, 2, 3}, {1, 4, 5, 2}, {2, 5, 6, 3}, {4, 7, 5}, {5, 7, 6}});
    project_texels(model, 'y', FEATHER);
    return model;
}

// Bony plates stand along the backs of some animals. The game scales a plate along x, so that it becomes
// thin.
Model make_plate() {
    constexpr Cell PLATE = {0, 60, 9, 89}, UNUSED = {};  // project_texels replaces the texels of the solid
    // Seen from the side; -y is up.
    const Cross_section outline = {{0, 0, -0.7},    {0, -0.4, -1}, {0, -0.8, -0.6}, {0, -1, -0.1},
                                   {0, -0.75, 0.5}, {0, -0.35, 1}, {0, 0, 0.7}};
    const Cross_section left_middle = {{-1, -0.4, 0}}, right_middle = {{1, -0.4, 0}};
    Model model = {ANIMAL, {}, {}};
    add_solid(model, {left_middle, outline, right_middle}, UNUSED);
    project_texels(model, 'x', PLATE);
    return model;
}

// The game turns the eye to the side. There it bulges outwards (+z) and a little towards the neck. `side` is
// 1 for the right eye, -1 for the left.
Model make_eye(double side) {
    constexpr Cell EYE = {0, 210, 19, 229}, UNUSED = {};  // project_texels replaces the texels of the solid
    Model model = {ANIMAL, {}, {}};
    Cross_section rim_section = polygon_section(10, 1, 1, 0),
                  bulge_section = polygon_section(10, 0.75, 0.75, 0.65);
    for (Point& p : bulge_section) p.x += 0.08 * side;
    add_solid(model, {rim_section, bulge_section, {{0.12 * side, 0, 1}}}, UNUSED);
    fit_to_unit_size(model);
    project_texels(model, 'z', EYE);
    return model;
}

// A mandible is one half of an insect's jaws. It curves outwards and back in to a point. `side` is 1 for the
// right half, -1 for the left.
Model make_mandible(double side) {
    std::vector<Cross_section> sections;
    // x is how far the cross-section lies outwards, and z how far forwards.
    for (const auto& [x, z, size] : {std::tuple{0.1, 0.0, 0.3}, {0.65, 0.3, 0.34}, {0.75, 0.62, 0.24}}) {
        Cross_section section;
        // A rectangle, slanted so that its outer side lies a little further back than its inner side: this
        // makes the jaw look curved.
        for (const Point& p : rectangle_section(size, 1, 0))
            section.push_back({side * (x + p.x), p.y * size, z - 0.3 * p.x});
        sections.push_back(section);
    }
    sections.push_back({{side * 0.15, 0, 1}});  // the pointed end
    Model model = {ANIMAL, {}, {}};
    constexpr Cell JAW = {0, 0, 9, 19};
    add_solid(model, sections, JAW);
    fit_to_unit_size(model);
    return model;
}

}  // namespace

// "leaf1" is the finest version of a leaf, "leaf1_mr" a coarser one, and "leaf1_lr" the coarsest.
void add_plant_models(std::vector<Job>& jobs) {
    for (const Trunk& trunk : TRUNKS) add_model(jobs, trunk.name, [trunk] { return make_trunk(trunk); });
    for (int kind = 1; kind <= 6; ++kind)
        for (int detail = 0; detail < 3; ++detail) {
            const char* const endings[] = {"", "_mr", "_lr"};
            add_model(jobs, "leaf" + std::to_string(kind) + endings[detail],
                      [=] { return make_leaf(kind, detail); });
        }
}

// "reye" is the right eye, "lmand" the left half of the jaws.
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
