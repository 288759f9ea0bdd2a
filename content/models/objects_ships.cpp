// Models of ships' wings, landing feet and weapon mounts. The game scales them, and also bends the wings.
#include "model.h"

namespace {

constexpr const char* SHIP = "ship_part.bmp";
// Parts of the texture
constexpr Cell TRIM = {140, 0, 148, 95};           // narrow strip of metal
constexpr Cell WING_PANEL = {149, 151, 183, 207};  // for the front and the ends of wings
constexpr Cell WING_PAINT = {0, 151, 139, 255};    // for the rear of wings

// ---- wings: their cross-sections are listed from the root at the hull to the tip. Each is a flat diamond of
// four vertices: front edge, top, rear edge and bottom.

struct Wing_section {  // in hundredths: x of the wing's length, the others of its width at the hull
    int x;             // distance from the hull
    int edge;          // how much farther back the front edge lies than at the hull
    int chord;         // width of the wing from front to rear
    int half_thickness;
};
struct Wing {
    const char* name;
    std::vector<Wing_section> sections;
};

// The game attaches engines, guns and fins to vertices by their number. So each wing must keep its number of
// cross-sections, its root (edge 0, chord 100) and its tip (x 100).
// clang-format off
const Wing WINGS[] = {
    {"ship_wing1", {{0, 0, 100, 6}, {50, 20, 70, 4}, {100, 40,  40, 2}}},
    {"ship_wing2", {{0, 0, 100, 6}, {33, 10, 85, 5}, { 66, 25,  60, 4}, {100, 45, 35, 2}}},
    {"ship_wing3", {{0, 0, 100, 6}, {30,  0, 95, 5}, { 60, 10,  70, 4}, {100, 30, 40, 2}}},
    {"ship_wing4", {{0, 0, 100, 7}, {40, 25, 75, 5}, { 75, 50,  50, 3}, {100, 80, 25, 1}}},
    {"ship_wing5", {{0, 0, 100, 6}, {35,  5, 80, 5}, { 70, 15,  65, 4}, {100, 25, 50, 3}}},
    {"ship_wing6", {{0, 0, 100, 5}, {55, 35, 60, 4}, {100, 70,  35, 2}}},
    {"ship_wing7", {{0, 0, 100, 6}, {100, 30, 50, 2}}},
    {"ship_wing8", {{0, 0, 100, 5}, {100, 60, 35, 2}}},
};
// clang-format on

// Adds one of the four faces between the cross-sections r and r + 1 of a wing: front top (k is 0), rear top
// (1), rear bottom (2) or front bottom (3). The texture runs from the hull to the wing's tip.
void add_wing_face(Model& model, const Wing& wing, int r, int k) {
    const Cell cell = k == 0 || k == 3 ? WING_PANEL : WING_PAINT;
    const int here = r * 4, there = here + 4;  // first vertices of the two cross-sections
    const int next = (k + 1) % 4;
    // The bottom row of `cell` lies at the wing's front and rear edge (vertices 0 and 2). Where the wing is
    // thickest (vertices 1 and 3) lies its top row at the hull, and a lower row where the wing is narrower.
    // So the rows are parallel to the edge, and lines of the texture stay straight.
    auto det_texel = [&](int section, int vertex) {
        const Wing_section& s = wing.sections[size_t(section)];
        const int height = vertex % 2 ? (cell.bottom - cell.top) * s.chord / 100 : 0;
        return std::pair{cell.left + (cell.right - cell.left) * s.x / 100, cell.bottom - height};
    };
    model.faces.push_back(
        {{here + k, here + next, there + next, there + k},
         {det_texel(r, k), det_texel(r, next), det_texel(r + 1, next), det_texel(r + 1, k)}});
}

// The two ends show a diamond of the texture, whose corners are the middles of the four sides of WING_PANEL.
// `tip` is the first vertex of the last cross-section.
void close_wing(Model& model, int tip) {
    constexpr int MIDDLE_U = (WING_PANEL.left + WING_PANEL.right) / 2,
                  MIDDLE_V = (WING_PANEL.top + WING_PANEL.bottom) / 2;
    const std::pair<int, int> left = {WING_PANEL.left, MIDDLE_V}, top = {MIDDLE_U, WING_PANEL.top},
                              right = {WING_PANEL.right, MIDDLE_V}, bottom = {MIDDLE_U, WING_PANEL.bottom};
    model.faces.push_back({{0, 3, 2, 1}, {left, bottom, right, top}});
    model.faces.push_back({{tip, tip + 1, tip + 2, tip + 3}, {left, top, right, bottom}});
}

Model make_wing(const Wing& wing) {
    Model model = {SHIP, {}, {}};
    for (const Wing_section& section : wing.sections) {
        const double x = section.x / 100.0, edge = section.edge / 100.0, chord = section.chord / 100.0,
                     half_thickness = section.half_thickness / 100.0;
        for (const Point& p : {Point{x, 0, -edge},
                               {x, -half_thickness, -edge - 0.4 * chord},
                               {x, 0, -edge - chord},
                               {x, half_thickness, -edge - 0.4 * chord}})
            model.vertices.push_back(p);
    }
    const int sections = int(wing.sections.size());
    for (int r = 0; r + 1 < sections; ++r)
        for (int k = 0; k < 4; ++k) add_wing_face(model, wing, r, k);
    close_wing(model, 4 * (sections - 1));
    return model;
}

// ---- landing feet: the ankle is at y -1, the sole at y 0, the heel at z 0 and the toe at z 1

// Returns a rectangle with its corners cut off, from z = 0 to 1, scaled by `size` about its middle.
Cross_section foot_section(double size, double y) {
    Cross_section outline;
    for (const auto& [x, z] : {std::pair{1.0, 0.2},
                               {1.0, 0.8},
                               {0.6, 1.0},
                               {-0.6, 1.0},
                               {-1.0, 0.8},
                               {-1.0, 0.2},
                               {-0.6, 0.0},
                               {0.6, 0.0}})
        outline.push_back({x * size, y, 0.5 + (z - 0.5) * size});
    return outline;
}

Model make_pad_foot() {
    Model model = {SHIP, {}, {}};
    add_solid(model,
              {foot_section(0.4, -1), foot_section(0.4, -0.6), foot_section(0.85, -0.35),
               foot_section(1, -0.2), foot_section(1, 0)},
              TRIM);
    split_sharp_edges(model);
    return model;
}

// Returns a horizontal rectangle. `front` and `rear` are z of its two edges.
Cross_section heel_section(double half_width, double front, double rear, double y) {
    return {{half_width, y, rear}, {half_width, y, front}, {-half_width, y, front}, {-half_width, y, rear}};
}
// Returns an upright rectangle that stands on the ground. `inner` and `outer` are x of its two sides.
Cross_section toe_section(double inner, double outer, double height, double z) {
    return {{inner, -height, z}, {outer, -height, z}, {outer, 0, z}, {inner, 0, z}};
}

// The foot has two pointed toes in front of a heel.
Model make_claw_foot() {
    Model model = {SHIP, {}, {}};
    add_solid(
        model,
        {heel_section(0.5, 0.6, 0.25, -1), heel_section(0.6, 0.6, 0.2, -0.3), heel_section(0.55, 0.6, 0, 0)},
        TRIM);
    for (double side : {-1.0, 1.0})
        add_solid(model,
                  {toe_section(side * 0.05, side * 0.6, 0.4, 0.5),
                   toe_section(side * 0.35, side * 0.85, 0.25, 0.8),
                   {{side, 0, 1}}},
                  TRIM);
    split_sharp_edges(model);
    return model;
}

// ---- weapon mounts

// The pylon holds a gun below a wing or behind a tail. The last vertex belongs to no face: the game takes the
// model's length from it when it scales the pylon.
Model make_gun_pylon() {
    Model model = {SHIP, {}, {}};
    model.vertices = {
        // The upper side, which the wing or tail covers
        {0, 0, -0.2},
        {0.16, 0, -1.1},
        {0, 0, -1.9},
        {-0.16, 0, -1.1},
        // The game puts a gun on vertex 4 behind a tail, and on vertex 5 below a wing. Both are at the same
        // place.
        {0, 0.5, 0},
        {0, 0.5, 0},
        // The lower side
        {0, 0.5, 0.4},
        {0.2, 0.5, -0.2},
        {0, 0.5, -1.6},
        {-0.2, 0.5, -0.2},
    };
    // The upper side of the pylon, the four faces around it, and the lower side: four triangles that meet
    // where the gun hangs.
    add_faces(model, {{0, 3, 2, 1},
                      {0, 1, 7, 6},
                      {1, 2, 8, 7},
                      {2, 3, 9, 8},
                      {3, 0, 6, 9},
                      {4, 6, 7},
                      {4, 7, 8},
                      {5, 8, 9},
                      {5, 9, 6}});
    project_texels(model, 'x', TRIM);
    split_sharp_edges(model);
    model.vertices.push_back({0, 0, -4});
    return model;
}

// Returns a cross-section that reaches `width` to either side and `depth` downwards. Its upper side lies
// inside the hull.
Cross_section keel_section(double width, double depth, double z) {
    return {{0, depth, z},     {width * 0.6, depth, z},  {width, depth * 0.5, z}, {width, -0.1, z},
            {-width, -0.1, z}, {-width, depth * 0.5, z}, {-width * 0.6, depth, z}};
}

// A heavy weapon hangs from this keel under a ship's hull.
Model make_weapon_keel() {
    const Cross_section front_end = {{0, -0.05, 0.2}}, rear_end = {{0, 0, -1}};
    Model model = {SHIP, {}, {}};
    add_solid(model,
              {front_end, keel_section(0.1, 0.16, 0.1), keel_section(0.15, 0.2, 0),
               keel_section(0.15, 0.2, -0.35), keel_section(0.08, 0.1, -0.7), rear_end},
              TRIM);
    split_sharp_edges(model);
    // The game hangs the weapon from vertex 4, and takes the last vertex for the rear end of the keel. So one
    // of the keel's lowest vertices becomes vertex 4, and the rear end becomes the last vertex.
    constexpr int LOWEST = 8, REAR_END = 29;  // indices of these vertices after add_solid
    swap_vertices(model, LOWEST, 4);
    swap_vertices(model, REAR_END, int(model.vertices.size()) - 1);
    return model;
}

// The turret is a dome. Its top has to be the last vertex, because the game looks for it there.
Model make_turret() {
    Model model = {SHIP, {}, {}};
    const Cross_section top = {{0, 0, -1}};
    add_solid(model,
              swap_y_and_z({polygon_section(12, 1, 1, 0), polygon_section(12, 0.96, 0.96, -0.3),
                            polygon_section(12, 0.72, 0.72, -0.72), top}),
              TRIM);
    return model;
}

}  // namespace

void add_ship_models(std::vector<Job>& jobs) {
    for (const Wing& wing : WINGS) add_model(jobs, wing.name, [wing] { return make_wing(wing); });
    add_model(jobs, "ship_foot1", make_pad_foot);
    add_model(jobs, "ship_foot2", make_claw_foot);
    add_model(jobs, "ship_gmount", make_gun_pylon);
    add_model(jobs, "ship_mlaunch", make_weapon_keel);
    add_model(jobs, "ship_turret", make_turret);
}
