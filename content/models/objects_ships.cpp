// Wings, landing feet and weapon mounts of ships, used as they are.
#include "model.h"

namespace {

constexpr const char* SHIP = "ship_part.bmp";
constexpr Cell TRIM = {140, 0, 148, 95}, STYLE = {149, 151, 183, 207}, PANEL = {0, 151, 139, 255};

// ---- wings: rings of four vertices (front, top, rear, bottom) from the root to the tip

struct Wing_ring {
    int x, edge, chord,
        thickness;  // hundredths: from the root, of the leading edge behind it, and half thickness
};
struct Wing {
    const char* name;
    std::vector<Wing_ring> rings;
};

// Engines, guns and fins grow from vertices that the game knows by number, so the number of rings is fixed,
// and so are the root (edge 0, chord 100) and the tip (x 100).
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

Model make_wing(const Wing& wing) {
    Model model = {SHIP, {}, {}};
    for (const Wing_ring& r : wing.rings) {
        const double x = r.x / 100.0, edge = r.edge / 100.0, chord = r.chord / 100.0, t = r.thickness / 100.0;
        for (const Point& p : {Point{x, 0, -edge},
                               {x, -t, -edge - 0.4 * chord},
                               {x, 0, -edge - chord},
                               {x, t, -edge - 0.4 * chord}})
            model.vertices.push_back(p);
    }
    for (size_t r = 0; r + 1 < wing.rings.size(); ++r)
        for (int k = 0; k < 4; ++k) {  // front top, rear top, rear bottom, front bottom
            const Cell cell = k == 0 || k == 3 ? STYLE : PANEL;
            const int a = int(r) * 4, next = (k + 1) % 4, width = cell.right - cell.left;
            const int u0 = cell.left + width * wing.rings[r].x / 100,
                      u1 = cell.left + width * wing.rings[r + 1].x / 100;
            // Above and below alike: the ridge at the top of the panel, the edge at its foot.
            const int v0 = k % 2 ? cell.top : cell.bottom, v1 = k % 2 ? cell.bottom : cell.top;
            model.faces.push_back(
                {{a + k, a + next, a + 4 + next, a + 4 + k}, {{u0, v0}, {u0, v1}, {u1, v1}, {u1, v0}}});
        }
    const int tip = int(wing.rings.size()) * 4 - 4;
    const std::vector<std::pair<int, int>> cap = {{149, 179}, {166, 151}, {183, 179}, {166, 207}};
    model.faces.push_back({{0, 3, 2, 1}, {cap[0], cap[3], cap[2], cap[1]}});
    model.faces.push_back({{tip, tip + 1, tip + 2, tip + 3}, cap});
    return model;
}

// ---- feet: the ankle at y -1, the sole at y 0, the heel at z 0, the toe at z 1

Ring footprint(double size, double y) {  // an oblong with its corners cut, around the middle
    Ring ring;
    for (const auto& [x, z] : {std::pair{1.0, 0.2},
                               {1.0, 0.8},
                               {0.6, 1.0},
                               {-0.6, 1.0},
                               {-1.0, 0.8},
                               {-1.0, 0.2},
                               {-0.6, 0.0},
                               {0.6, 0.0}})
        ring.push_back({x * size, y, 0.5 + (z - 0.5) * size});
    return ring;
}

Model make_pad_foot() {
    Model model = {SHIP, {}, {}};
    add_solid(model,
              {footprint(0.4, -1), footprint(0.4, -0.6), footprint(0.85, -0.35), footprint(1, -0.2),
               footprint(1, 0)},
              TRIM);
    split_sharp_edges(model);
    return model;
}

Ring level(double x, double front, double back, double y) {
    return {{x, y, back}, {x, y, front}, {-x, y, front}, {-x, y, back}};
}
Ring toe(double inner, double outer, double height, double z) {
    return {{inner, -height, z}, {outer, -height, z}, {outer, 0, z}, {inner, 0, z}};
}

Model make_claw_foot() {  // two toes ahead of a heel
    Model model = {SHIP, {}, {}};
    add_solid(model, {level(0.5, 0.6, 0.25, -1), level(0.6, 0.6, 0.2, -0.3), level(0.55, 0.6, 0, 0)}, TRIM);
    for (double side : {-1.0, 1.0})
        add_solid(model,
                  {toe(side * 0.05, side * 0.6, 0.4, 0.5),
                   toe(side * 0.35, side * 0.85, 0.25, 0.8),
                   {{side, 0, 1}}},
                  TRIM);
    split_sharp_edges(model);
    return model;
}

// ---- weapon mounts

// A pylon that hangs below a wing or behind a tail. Guns sit on vertices 4 and 5, in the middle of its foot.
// The last vertex only gives the length by which mounts are sized; the spine ends before it, inside the wing.
Model make_gun_pylon() {
    Model model = {SHIP, {}, {}};
    model.vertices = {
        {0, 0, -0.2},  {0.16, 0, -1.1},  {0, 0, -1.9},   {-0.16, 0, -1.1},  // the upper side
        {0, 0.5, 0},   {0, 0.5, 0},                                         // the seat
        {0, 0.5, 0.4}, {0.2, 0.5, -0.2}, {0, 0.5, -1.6}, {-0.2, 0.5, -0.2},
    };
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

// Across a keel: its upper side lies within the hull.
Ring keel(double width, double depth, double z) {
    return {{0, depth, z},     {width * 0.6, depth, z},  {width, depth * 0.5, z}, {width, -0.1, z},
            {-width, -0.1, z}, {-width, depth * 0.5, z}, {-width * 0.6, depth, z}};
}

// A keel under the hull, growing to +y, that carries a turret on vertex 4. The last vertex is its rear end.
Model make_turret_base() {
    Model model = {SHIP, {}, {}};
    add_solid(model,
              {{{0, -0.05, 0.2}},
               keel(0.1, 0.16, 0.1),
               keel(0.15, 0.2, 0),
               keel(0.15, 0.2, -0.35),
               keel(0.08, 0.1, -0.7),
               {{0, 0, -1}}},
              TRIM);
    constexpr int SEAT = 8, REAR_END = 29;  // below the second ring; the tip
    split_sharp_edges(model);
    swap_vertices(model, SEAT, 4);
    swap_vertices(model, REAR_END, int(model.vertices.size()) - 1);
    return model;
}

Model make_turret() {  // its last vertex is the top
    Model model = {SHIP, {}, {}};
    const Ring top = {{0, 0, -1}};
    add_solid(model,
              swap_y_and_z({polygon_ring(12, 1, 1, 0), polygon_ring(12, 0.96, 0.96, -0.3),
                       polygon_ring(12, 0.72, 0.72, -0.72), top}),
              TRIM);
    return model;
}

}  // namespace

void add_ship_models(std::vector<Job>& jobs) {
    for (const Wing& wing : WINGS) add_model(jobs, wing.name, [wing] { return make_wing(wing); });
    add_model(jobs, "ship_foot1", make_pad_foot);
    add_model(jobs, "ship_foot2", make_claw_foot);
    add_model(jobs, "ship_gmount", make_gun_pylon);
    add_model(jobs, "ship_mlaunch", make_turret_base);
    add_model(jobs, "ship_turret", make_turret);
}
