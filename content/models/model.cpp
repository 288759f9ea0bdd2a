#include "model.h"

#include <algorithm>
#include <cmath>

#include "base/maths.h"

// ---- files

// Writes up to five decimals, without zeros at the end.
static std::string format_number(double value) {
    char text[40];
    snprintf(text, sizeof text, "%.5f", value);
    std::string digits = text;
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.back() == '.') digits.pop_back();
    return digits == "-0" ? "0" : digits;
}

void write_model(const std::string& path, const Model& model) {
    const size_t MOST_PARTS = 299, LONGEST_LINE = 198;  // the game has room for hardly more
    if (model.vertices.size() > MOST_PARTS || model.faces.size() > MOST_PARTS) fail(path + " is too large");
    const size_t slash = path.rfind('/');
    std::string text = path.substr(slash + 1, path.rfind('.') - slash - 1) + "\n" +
                       std::to_string(model.vertices.size()) + " " + std::to_string(model.faces.size()) +
                       " 0 1.0\n";  // no bounding spheres, scale 1
    for (const Point& p : model.vertices)
        text += format_number(p.x) + " " + format_number(p.y) + " " + format_number(p.z) + "\n";
    for (const Model_face& face : model.faces) {
        // The line begins with 0 for a textured face. Then it says whether the face has two sides. Six fields
        // follow that the game doesn't use, and the face's two textures, which are the same here.
        std::string line = std::string("0 ") + (model.two_sided ? "1" : "0") + " 0 0 0 0 0 0 " +
                           model.texture + " " + model.texture + " " + std::to_string(face.corners.size());
        for (int corner : face.corners) {
            if (corner < 0 || corner >= int(model.vertices.size()))
                fail(path + " names a vertex that it doesn't have");
            line += " " + std::to_string(corner);
        }
        for (const auto& [u, v] : face.texels) line += " " + std::to_string(u) + " " + std::to_string(v);
        if (line.size() > LONGEST_LINE || face.texels.size() != face.corners.size())
            fail(path + " has a bad face");
        text += line + "\n";
    }
    write_file(path, text);
}

void add_model(std::vector<Job>& jobs, const std::string& name, std::function<Model()> make) {
    jobs.push_back(
        {"objects/" + name + ".txt", [make](const std::string& path) { write_model(path, make()); }});
}

void add_objects(std::vector<Job>& jobs) {
    add_profiles(jobs);
    add_ship_models(jobs);
    add_structure_models(jobs);
    add_weapon_models(jobs);
    add_plant_models(jobs);
    add_animal_models(jobs);
}

// ---- solids

Cross_section polygon_section(int corners, double radius_x, double radius_y, double z) {
    Cross_section section;
    for (int i = 0; i < corners; ++i) {
        const double angle = 2 * MT_PI * i / corners;
        section.push_back({radius_x * cos(angle), radius_y * sin(angle), z});
    }
    return section;
}

Cross_section rectangle_section(double x, double y, double z) {
    return {{x, y, z}, {-x, y, z}, {-x, -y, z}, {x, -y, z}};
}

std::vector<Cross_section> swap_y_and_z(std::vector<Cross_section> sections) {
    for (Cross_section& section : sections)
        for (Point& p : section) std::swap(p.y, p.z);
    return sections;
}

static Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
static Point cross(Point a, Point b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
static double dot(Point a, Point b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// Returns six times the volume that the faces from `first` on enclose, as the sum of the pyramids from the
// origin to each triangle. It is negative if all faces look inwards.
static double det_volume(const Model& model, size_t first) {
    double sum = 0;
    for (size_t f = first; f < model.faces.size(); ++f) {
        const std::vector<int>& c = model.faces[f].corners;
        for (size_t k = 1; k + 1 < c.size(); ++k)
            sum += dot(model.vertices[c[0]], cross(model.vertices[c[k]], model.vertices[c[k + 1]]));
    }
    return sum;
}

// Makes the face look to the other side.
static void reverse_winding(Model_face& face) {
    std::reverse(face.corners.begin() + 1, face.corners.end());
    std::reverse(face.texels.begin() + 1, face.texels.end());
}

static int interpolate(int from, int to, double share) {
    return int(lround(from + (to - from) * share));
}

constexpr bool NOT_REVERSED = false, REVERSED = true;

// Closes one end of a solid with faces between the `count` vertices from `first` on. Both ends have their
// vertices in the same order, so one of them must be `reversed`: otherwise its faces would look into the
// solid.
static void add_end(Model& model, int first, int count, Cell cell, bool reversed) {
    if (count < 3) return;  // a pointed end needs no face
    const Cross_section section(model.vertices.begin() + first, model.vertices.begin() + first + count);
    // Projects the texture along the axis in which the end is thinnest.
    Point low = section[0], high = section[0];
    for (const Point& p : section) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    const Point size = high - low;
    const bool along_x = size.x <= size.y && size.x <= size.z, along_y = !along_x && size.y <= size.z;
    // The corners are counted from the vertex `first`.
    auto add = [&](const std::vector<int>& corners) {
        Model_face face;
        for (int i : corners) {
            const Point p = section[i] - low;
            const double u = along_x ? p.y / size.y : p.x / size.x;
            const double v = along_x || along_y ? p.z / size.z : p.y / size.y;
            face.corners.push_back(first + i);
            face.texels.push_back(
                {interpolate(cell.left, cell.right, u), interpolate(cell.top, cell.bottom, v)});
        }
        if (reversed) reverse_winding(face);
        model.faces.push_back(face);
    };
    // A face can't have more than four corners.
    if (count == 4) return add({0, 1, 2, 3});
    for (int i = 1; i + 1 < count; ++i) add({0, i, i + 1});
}

void add_faces(Model& model, const std::vector<std::vector<int>>& faces) {
    for (const std::vector<int>& corners : faces)
        model.faces.push_back({corners, std::vector<std::pair<int, int>>(corners.size())});
}

// `from` and `to` are the first vertices of two neighbouring cross-sections. Each side shows all of `shown`,
// a rectangle of the texture.
static void connect_sections(Model& model, int from, size_t from_count, int to, size_t to_count, Cell shown) {
    const auto [left, top, right, bottom] = shown;
    const int sides = int(std::max(from_count, to_count)), middle = (left + right) / 2;
    for (int i = 0; i < sides; ++i) {
        const int next = (i + 1) % sides;
        if (from_count == 1)  // a pointed end
            model.faces.push_back(
                {{from, to + next, to + i}, {{middle, top}, {right, bottom}, {left, bottom}}});
        else if (to_count == 1)
            model.faces.push_back(
                {{from + i, from + next, to}, {{left, top}, {right, top}, {middle, bottom}}});
        else
            model.faces.push_back({{from + i, from + next, to + next, to + i},
                                   {{left, top}, {right, top}, {right, bottom}, {left, bottom}}});
    }
}

void add_solid(Model& model, const std::vector<Cross_section>& sections, Cell cell) {
    const size_t first_face = model.faces.size();
    std::vector<int> first_vertex;
    std::vector<double> distances = {0};  // of each cross-section from the first one, along the sides
    for (size_t r = 0; r < sections.size(); ++r) {
        first_vertex.push_back(int(model.vertices.size()));
        model.vertices.insert(model.vertices.end(), sections[r].begin(), sections[r].end());
        if (r == 0) continue;
        const Point step = sections[r][0] - sections[r - 1][0];
        distances.push_back(distances.back() + sqrt(dot(step, step)));
    }
    const auto row = [&](size_t r) {
        return interpolate(cell.top, cell.bottom, distances[r] / distances.back());
    };
    for (size_t r = 0; r + 1 < sections.size(); ++r)
        connect_sections(model, first_vertex[r], sections[r].size(), first_vertex[r + 1],
                         sections[r + 1].size(), {cell.left, row(r), cell.right, row(r + 1)});
    add_end(model, first_vertex.back(), int(sections.back().size()), cell, NOT_REVERSED);
    add_end(model, first_vertex.front(), int(sections.front().size()), cell, REVERSED);
    // Cross-sections may list their corners clockwise or counterclockwise. In one of the two cases all faces
    // look inwards, and are turned around.
    if (det_volume(model, first_face) < 0)
        for (size_t f = first_face; f < model.faces.size(); ++f) reverse_winding(model.faces[f]);
}

void project_texels(Model& model, char axis, Cell cell) {
    Point low = model.vertices[0], high = low;
    for (const Point& p : model.vertices) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    for (Model_face& face : model.faces)
        for (size_t k = 0; k < face.corners.size(); ++k) {
            const Point p = model.vertices[face.corners[k]] - low, size = high - low;
            const double u = axis == 'x' ? p.z / size.z : p.x / size.x;
            const double v = axis == 'y' ? p.z / size.z : p.y / size.y;
            face.texels[k] = {interpolate(cell.left, cell.right, u), interpolate(cell.top, cell.bottom, v)};
        }
}

static std::vector<Point> det_normals(const Model& model) {
    std::vector<Point> normals;
    for (const Model_face& face : model.faces) {
        const std::vector<int>& c = face.corners;
        const Point from = model.vertices[size_t(c[0])];
        const Point normal =
            cross(model.vertices[size_t(c[1])] - from, model.vertices[size_t(c.back())] - from);
        const double length = sqrt(dot(normal, normal));
        normals.push_back({normal.x / length, normal.y / length, normal.z / length});
    }
    return normals;
}

// Removes a group of faces from the list and returns it: the last face, and all faces that smooth edges
// connect with it, directly or through other faces.
static std::vector<size_t> take_smooth_group(std::vector<size_t>& faces, const auto& are_joined_smoothly) {
    std::vector<size_t> group = {faces.back()};
    faces.pop_back();
    for (size_t i = 0; i < group.size(); ++i)  // the group grows meanwhile
        for (size_t k = faces.size(); k-- > 0;) {
            if (!are_joined_smoothly(group[i], faces[k])) continue;
            group.push_back(faces[k]);
            faces.erase(faces.begin() + long(k));
        }
    return group;
}

// At each vertex, faces that are joined by smooth edges keep one vertex; each further group of faces gets a
// copy of the vertex.
void split_sharp_edges(Model& model) {
    const double LEAST_COSINE = cos(40 * MT_PI / 180);
    const std::vector<Model_face> old = model.faces;
    const std::vector<Point> normals = det_normals(model);
    // Two corners in common are a common edge.
    auto are_joined_smoothly = [&](size_t a, size_t b) {
        int common_corners = 0;
        for (int corner : old[a].corners)
            common_corners += int(std::count(old[b].corners.begin(), old[b].corners.end(), corner));
        return common_corners > 1 && dot(normals[a], normals[b]) >= LEAST_COSINE;
    };
    std::vector<std::vector<size_t>> around(model.vertices.size());  // the faces at each vertex
    for (size_t f = 0; f < old.size(); ++f)
        for (int corner : old[f].corners) around[size_t(corner)].push_back(f);
    for (size_t v = 0; v < around.size(); ++v) {
        if (around[v].empty()) continue;
        take_smooth_group(around[v], are_joined_smoothly);  // the first group keeps v
        while (!around[v].empty()) {
            const int copy = int(model.vertices.size());
            model.vertices.push_back(model.vertices[v]);
            for (size_t f : take_smooth_group(around[v], are_joined_smoothly))
                std::replace(model.faces[f].corners.begin(), model.faces[f].corners.end(), int(v), copy);
        }
    }
}

void fit_to_unit_size(Model& model) {
    Point greatest = {0, 0, 0};
    for (const Point& p : model.vertices)
        greatest = {std::max(greatest.x, fabs(p.x)), std::max(greatest.y, fabs(p.y)),
                    std::max(greatest.z, fabs(p.z))};
    for (Point& p : model.vertices)
        p = {greatest.x ? p.x / greatest.x : 0, greatest.y ? p.y / greatest.y : 0,
             greatest.z ? p.z / greatest.z : 0};
}

void swap_vertices(Model& model, int a, int b) {
    std::swap(model.vertices[a], model.vertices[b]);
    for (Model_face& face : model.faces)
        for (int& corner : face.corners) corner = corner == a ? b : corner == b ? a : corner;
}
