// The profiles of hulls, towers, station rings and limbs (src/mesh/cylinder.h).
#include <cmath>
#include <cstdlib>

#include "base/maths.h"
#include "model.h"

namespace {

struct Profile {
    const char* name;
    const char* texture;
    Cell cell;
    const char* points;  // as make_profile takes them
    Profile_kind kind = SOLID;
};

constexpr const char *SHIP = "ship_part.bmp", *STATION = "station_gen.bmp", *BUILDING = "building/build1.bmp",
                     *ANIMAL = "animals/animal1.bmp";

// Profiles that several models share
constexpr const char *T8 = "0:0 100:0 100:20 100:40 100:60 100:80 100:100 0:100",
                     *T9 = "0:0 100:0 100:12 100:25 100:50 100:75 100:88 100:100 0:100",
                     *D7 = "0:0 94:0 100:20 100:50 100:80 94:100 0:100";

// When the game builds a solid, the first three points take the size of its front and the last three that of
// its rear. The number of points must not change. The game also relies on the following, counting points from
// 0:
//
// - Engines: point 8 (in engine3 point 7) is the edge of the nozzle.
// - Hulls: wings are attached from point 3 to point 5 (ship_lbody1: 4 to 6). Weapons stand on these
//   points (ship_cabin*: on point 2), so they are nearly the widest. The game can move the point between them
//   forwards or back, by up to a quarter of its distance from the front.
// - Tubes that the game bends (rings, strips, build_cyl1): points at equal distances.
// - build_base* and build_body2: the last point lies on the axis at full depth. The game pulls it up to make
//   a roof.
// - build_disk2 and build_disk3: there is a floor of full width at 28 and at 21.
// - station_bs1: down to 78, a stalk that is nowhere thicker than 12.
// - build_landing_pad1: ships land at point 5.
// - build_terrace_top1: point 1 is as wide as the ground that the terrace needs.
// clang-format off
constexpr Profile PROFILES[] = {
    // ships
    {"engine1",            SHIP,     {  0,   0, 127, 127}, "0:0 60:2 80:8 100:20 100:40 95:60 90:74 80:86 85:100 0:85"},
    {"engine2",            SHIP,     {  0,   0, 127, 127}, "0:8 70:0 90:6 90:25 100:30 100:60 85:66 85:84 95:100 0:80"},
    {"engine3",            SHIP,     {  0,   0, 127, 127}, "0:0 50:0 75:15 100:40 90:60 70:75 70:86 85:100 0:84"},
    {"retro_engine1",      SHIP,     {128,   0, 255, 127}, "0:15 75:0 80:12 100:35 100:65 80:92 0:100"},
    {"retro_engine2",      SHIP,     {128,   0, 255, 127}, "0:18 70:0 70:10 85:35 100:55 85:90 0:100"},
    {"retro_engine3",      SHIP,     {128,   0, 255, 127}, "0:12 85:0 85:15 60:30 100:60 90:92 0:100"},
    {"ship_body1",         SHIP,     {  0,   0, 139, 150}, T9, STYLED_ENDS},
    {"ship_body2",         SHIP,     {  0,   0, 139, 150}, "0:0 100:0 100:8 94:25 92:50 100:76 100:92 100:100 0:100", STYLED_ENDS},
    {"ship_lbody1",        SHIP,     {  0,   0, 139, 150}, "0:0 35:1 65:6 85:14 100:27 100:50 100:74 96:92 96:100 0:100", STYLED_ENDS},
    {"ship_cowl1",         SHIP,     {149, 208, 253, 255}, "0:0 100:0 100:10 100:30 100:50 100:70 100:90 100:100 0:100"},
    {"ship_cowl2",         SHIP,     {149, 208, 253, 255}, "0:0 100:0 100:10 100:30 100:50 100:70 100:90 100:100 0:100"},
    {"ship_cyl1",          SHIP,     {  0,   0, 139, 150}, T9},
    {"ship_cabin1",        SHIP,     {167,   0, 255, 118}, "0:0 42:3 97:38 100:64 100:94 100:100 0:100"},
    {"ship_cabin2",        SHIP,     {167,   0, 255, 118}, "0:0 70:0 97:12 100:40 96:75 96:100 0:100"},
    {"ship_canopy1",       SHIP,     {149,   0, 255, 148}, "0:0 45:2 80:12 100:32 100:50 90:62 0:100"},
    {"ship_uleg1",         SHIP,     {140,   0, 148,  95}, "0:0 85:0 100:12 100:50 90:88 90:100 0:100"},
    {"ship_lleg1",         SHIP,     {140,   0, 148,  95}, "0:0 90:0 100:10 80:45 75:88 75:100 0:100"},
    {"ship_bridge1",       SHIP,     {161, 119, 197, 148}, "0:0 78:0 88:18 100:38 100:70 92:100 0:100"},
    {"ship_bridge2",       SHIP,     {149, 119, 197, 148}, "0:0 80:0 100:20 100:50 100:75 90:100 0:100"},
    {"ship_bridge3",       SHIP,     {149, 119, 197, 148}, "0:0 100:0 100:10 96:50 92:85 85:100 0:100"},
    {"thrust1",            SHIP,     {  0, 128, 127, 255}, "0:0 70:0 100:15 90:35 65:60 35:85 0:100"},
    {"thrust_inner1",      SHIP,     {128, 128, 255, 255}, "0:0 60:0 100:12 90:35 60:60 30:85 0:100"},
    // stations
    {"station_top1",       STATION,  {128,   0, 255, 127}, "0:0 20:2 45:12 70:28 90:45 100:60 100:100 0:100"},
    {"station_top2",       STATION,  {128,   0, 255, 127}, "0:0 35:3 62:12 82:26 95:42 100:58 100:100 0:100"},
    {"station_centre1",    STATION,  {  0,   0, 127,  63}, T8},
    {"station_centre2",    STATION,  {  0,   0, 127,  63}, T8},
    {"station_ring1",      STATION,  {  0,  64, 127, 127}, T8},
    {"station_ring2",      STATION,  {  0,  64, 127, 127}, T8},
    {"station_ring3",      STATION,  {  0,  64, 127, 127}, T8},
    {"station_comp_ring1", STATION,  {128, 128, 255, 255}, "88:0 100:0 100:100 88:100", HOLLOW},
    {"station_spoke1",     STATION,  {  0, 128, 127, 191}, T8},
    {"station_spoke2",     STATION,  {  0, 128, 127, 191}, T8},
    {"station_spoke3",     STATION,  {  0, 128, 127, 191}, T8},
    {"station_bot1",       STATION,  {  0, 192, 127, 255}, "0:0 100:0 100:18 88:38 66:60 42:80 20:98 0:100"},
    {"station_bs1",        STATION,  {128, 128, 255, 255}, "0:0 10:0 12:20 12:78 60:84 100:92 100:100 0:100"},
    {"station_spacer1",    STATION,  {128,   0, 207, 127}, D7},
    {"station_strip1",     STATION,  {  0,   0, 127, 127}, T8},
    // buildings
    {"city_base1",         BUILDING, {202, 152, 247, 255}, "0:0 96:0 100:30 100:70 96:100 0:100"},
    {"landing_pad1",       BUILDING, {202, 152, 247, 255}, T8},
    {"build_cyl1",         BUILDING, {163,   0, 199, 108}, T8},
    {"build_cyl2",         BUILDING, {202, 152, 224, 255}, "0:0:30 90:0:31 100:10:36 90:30:43 90:70:71 100:90:78 90:100:84 0:100:85"},
    {"build_base1",        BUILDING, {  0,   0, 139,  62}, "0:0 100:0 100:6 94:10 94:88 100:92 100:100 0:100"},
    {"build_base2",        BUILDING, {  0,  64, 139, 126}, "0:0 100:0 100:4 97:8 97:50 97:92 100:100 0:100"},
    {"build_body1",        BUILDING, {  0, 128, 139, 190}, "0:0 92:0 100:15 100:40 100:60 100:85 92:100 0:100"},
    {"build_body2",        BUILDING, {  0, 192, 139, 254}, "0:0 96:0 100:12 100:35 100:65 100:88 96:100 0:100"},
    {"build_spire1",       BUILDING, {202,   0, 255, 108}, "0:0 100:0 92:20 78:42 58:65 34:86 12:97 0:100"},
    {"build_spire2",       BUILDING, {202,   0, 255, 108}, "0:0 100:0 100:32 68:36 68:64 36:68 36:90 0:100"},
    {"build_spire3",       BUILDING, {202,   0, 255, 108}, "0:0 100:0 100:25 94:45 80:64 58:80 30:94 0:100"},
    {"build_spire4",       BUILDING, {202,   0, 255, 108}, "0:0 100:0 60:12 40:24 28:45 16:70 6:95 0:100"},
    {"build_spire5",       BUILDING, {202,   0, 255, 108}, "0:0 90:0 100:22 60:34 68:52 36:66 40:84 0:100"},
    {"build_dome1",        BUILDING, {202, 152, 247, 255}, "0:0 100:0 96:30 84:55 62:78 32:95 0:100"},
    {"build_disk1",        BUILDING, {202, 152, 247, 255}, "0:0 45:6 80:22 100:45 100:55 80:78 45:94 0:100"},
    {"build_disk2",        BUILDING, {202, 152, 247, 255}, "0:0 80:0:10 100:12:16 100:28:30 100:32:33 100:94:84 90:100:90 0:100"},
    {"build_disk3",        BUILDING, {202, 152, 247, 255}, "0:0:100 90:0:90 100:6:84 100:19:38 100:21:33 90:28:16 14:33:10 12:100:0 0:100:0"},
    {"build_spacer1",      BUILDING, {144, 152, 158, 247}, D7},
    {"build_ring1",        BUILDING, {202, 111, 222, 149}, "80:0 100:0 100:100 80:100", HOLLOW},
    {"build_spoke1",       BUILDING, {163,   0, 199, 108}, T8},
    {"build_pillar1",      BUILDING, {163, 150, 199, 255}, "0:0 100:0 100:10 70:14 70:86 100:90 100:100 0:100"},
    {"build_pillar2",      BUILDING, {163, 150, 199, 255}, "0:0 90:0 90:12 100:50 90:88 90:92 90:100 0:100"},
    {"build_pillar3",      BUILDING, {163, 150, 199, 255}, "0:0 100:0 100:8 60:30 60:70 100:92 100:100 0:100"},
    {"build_pillar4",      BUILDING, {163, 150, 199, 255}, T8},
    {"build_pillar5",      BUILDING, {163, 150, 199, 255}, "0:0 100:0 95:15 80:40 80:60 95:85 100:100 0:100"},
    {"build_found0",       BUILDING, {202, 152, 247, 255}, T8},
    {"build_terrace_top1", BUILDING, {225, 111, 248, 149}, "0:0 100:0 100:60 106:64 106:100 96:100 96:70 0:70"},
    {"build_tier1",        BUILDING, {202, 152, 247, 255}, "0:0 100:0 100:20 96:30 96:70 92:80 92:100 0:100"},
    {"build_spike1",       BUILDING, {251, 111, 255, 255}, "0:0 100:0:1 100:3:3 80:6:5 80:94:95 100:97:97 100:100:99 0:100"},
    {"build_landing_pad1", BUILDING, {202, 111, 222, 149}, "0:0 90:0:5 100:30:12 100:70:39 95:100:50 0:100"},
    // animals
    {"animal_body1",       ANIMAL,   {  0,   0,  99,  89}, "0:0 60:2 80:10 100:22 100:50 100:78 80:90 60:98 0:100"},
    {"animal_body2",       ANIMAL,   {  0,   0,  99,  89}, "0:0 55:2 85:10 100:25 92:50 100:75 85:90 55:98 0:100"},
    {"animal_cyl1",        ANIMAL,   { 33, 140,  66, 199}, "0:0 100:0 95:20 80:50 50:80 20:97 0:100"},
    {"animal_cyl2",        ANIMAL,   { 33, 140,  66, 199}, "0:0 95:0 100:10 100:50 100:95 95:100 0:105"},
    {"animal_cyl3",        ANIMAL,   { 33, 140,  66, 199}, "0:0 95:0 100:10 100:50 100:95 95:100 0:105"},
    {"animal_cyl3a",       ANIMAL,   { 33, 140,  66, 199}, "0:0 95:0 100:10 100:50 100:95 95:100 0:105"},
    {"animal_uleg1",       ANIMAL,   {  0, 140,  32, 199}, "0:-3 70:0 100:10 100:50 80:90 70:100 0:103"},
    {"animal_lleg1",       ANIMAL,   {  0, 140,  32, 199}, "0:-3 70:0 100:10 90:50 75:90 70:100 0:103"},
    {"animal_skull1",      ANIMAL,   {  0,  90,  49, 139}, "0:0 70:2 90:15 100:30 100:45 90:65 70:93 0:100"},
    {"animal_jaw1",        ANIMAL,   { 50,  90,  99, 139}, "0:0 70:2 90:15 100:30 100:45 90:65 70:93 0:100"},
};
// clang-format on

struct Profile_point {
    double r, d;         // distance from the axis, and distance behind the front end
    double height = -1;  // in the solid's texture area, from 0 (top) to 1 (bottom); -1 if none is given
};

std::vector<Profile_point> read_points(const char* text) {
    std::vector<Profile_point> points;
    for (char* next; *text; text = next + (*next == ' ')) {  // strtod moves `next` behind the number
        const double from_axis = strtod(text, &next) / 100;
        points.push_back({from_axis, strtod(next + 1, &next) / 100});
        if (*next == ':') points.back().height = strtod(next + 1, &next) / 100;
    }
    return points;
}

double det_distance(const Profile_point& a, const Profile_point& b) {
    return sqrt((b.r - a.r) * (b.r - a.r) + (b.d - a.d) * (b.d - a.d));
}

// For each point of a solid's profile, returns its height in the solid's part of the texture, from 0 (top) to
// 1 (bottom). Unless the profile gives other heights, the first and the last face each show a tenth of this
// part, and the other faces share the rest by their length.
std::vector<double> det_picture_heights(const std::vector<Profile_point>& points) {
    const size_t last = points.size() - 1;
    // Distance of each point from point 1 along the profile; distances[0] isn't used
    std::vector<double> distances = {0, 0};
    for (size_t k = 2; k < last; ++k)
        distances.push_back(distances.back() + det_distance(points[k - 1], points[k]));
    std::vector<double> heights = {0};
    for (size_t k = 1; k < last; ++k) heights.push_back(0.1 + 0.8 * distances[k] / distances.back());
    heights.push_back(1);
    for (size_t k = 0; k <= last; ++k)
        if (points[k].height >= 0) heights[k] = points[k].height;
    return heights;
}

// Does the same for a hollow tube. The texture follows the profile once around and ends at point 0, where it
// began. So point 0 has a second height, the last in the list.
std::vector<double> det_tube_picture_heights(const std::vector<Profile_point>& points) {
    std::vector<double> distances = {0};
    for (size_t k = 1; k <= points.size(); ++k)
        distances.push_back(distances.back() + det_distance(points[k - 1], points[k % points.size()]));
    const double length = distances.back();
    for (double& distance : distances) distance /= length;
    return distances;
}

// The part of the texture that one face shows: a strip across the rectangle `cell`
struct Texture_area {
    Cell cell;
    double first_height, next_height;  // where the area begins and ends: 0 is the top of `cell`, 1 its bottom
};

// Face k lies between the points k and k + 1 of the profile. `heights` has the height of each point in
// `cell`, from 0 (top) to 1 (bottom).
Texture_area det_texture_area(Cell cell, Profile_kind kind, int k, int last_face,
                              const std::vector<double>& heights) {
    constexpr Cell HULL_ENDS = {149, 151, 183, 207}, CONTAINER_EDGE = {220, 2, 239, 97};
    const int from_last = last_face - k;
    if (kind == STYLED_ENDS && (k < 2 || from_last < 2)) {
        // The two faces at the front and the two at the rear of a ship's hull show a quarter each of
        // HULL_ENDS.
        const int quarter = k < 2 ? k : 3 - from_last;
        return {HULL_ENDS, quarter / 4.0, (quarter + 1) / 4.0};
    }
    if (kind == CONTAINER) {
        // The faces at both ends of a container are triangles. The tip of each shows the middle row of
        // `cell`, and the edge opposite to the tip shows the top row.
        constexpr double TOP = 0, MIDDLE = 0.5;
        if (k == 0) return {cell, MIDDLE, TOP};
        if (k == last_face) return {cell, TOP, MIDDLE};
        if (k == 1 || k == 3) cell = CONTAINER_EDGE;  // the slanting faces beside the ends
    }
    if (kind == EDGES) cell = CONTAINER_EDGE;
    return {cell, heights[size_t(k)], heights[size_t(k) + 1]};
}

// The model has the `count` points of the profile twice: point k is vertex k at the left edge of the texture
// area, and vertex count + k at its right edge.
void add_profile_face(Model& model, int k, int count, Profile_kind kind, const Texture_area& area) {
    const Cell& c = area.cell;
    const int first_row = int(lround(c.top + area.first_height * (c.bottom - c.top)));
    const int next_row = int(lround(c.top + area.next_height * (c.bottom - c.top)));
    const int next = (k + 1) % count, middle = (c.left + c.right) / 2;
    // The faces at both ends of a solid are triangles, because the first and the last point lie on the axis.
    if (kind != HOLLOW && k == 0) {
        model.faces.push_back(
            {{0, 1, count + 1}, {{middle, first_row}, {c.left, next_row}, {c.right, next_row}}});
    } else if (kind != HOLLOW && k == count - 2) {
        // The second corner must show the left edge, because the game reads it there when it wraps the
        // texture around the solid. Containers aren't wrapped: both their ends show the same triangle.
        const int tip_column = kind == CONTAINER ? middle : c.left;
        model.faces.push_back(
            {{k, next, count + k}, {{c.left, first_row}, {tip_column, next_row}, {c.right, first_row}}});
    } else {
        model.faces.push_back(
            {{k, next, count + next, count + k},
             {{c.left, first_row}, {c.left, next_row}, {c.right, next_row}, {c.right, first_row}}});
    }
}

}  // namespace

Model make_profile(const char* texture, Cell cell, const std::string& text, Profile_kind kind) {
    const std::vector<Profile_point> points = read_points(text.c_str());
    const int count = int(points.size());
    const bool hollow = kind == HOLLOW;
    // Nearly any angle will do: the game turns the first line with its own number of segments.
    const double angle = 36 * MT_PI / 180;
    Model model = {texture, {}, {}};
    for (const Profile_point& p : points) model.vertices.push_back({0, -p.r, -p.d});
    for (const Profile_point& p : points)
        model.vertices.push_back({-p.r * sin(angle), -p.r * cos(angle), -p.d});
    const std::vector<double> heights =
        hollow ? det_tube_picture_heights(points) : det_picture_heights(points);
    // The profile of a tube is closed, so it has one face more.
    const int last_face = hollow ? count - 1 : count - 2;
    for (int k = 0; k <= last_face; ++k)
        add_profile_face(model, k, count, kind, det_texture_area(cell, kind, k, last_face, heights));
    return model;
}

void add_profiles(std::vector<Job>& jobs) {
    for (const Profile& p : PROFILES)
        add_model(jobs, p.name, [p] { return make_profile(p.texture, p.cell, p.points, p.kind); });
}
