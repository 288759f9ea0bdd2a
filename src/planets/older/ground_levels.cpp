// ground_levels.cpp: builds land, craters, cliffs and coasts. The height of the ground is a whole number, its
// level.
#include "planets/older/ground_levels.h"

#include <algorithm>
#include <span>
#include <vector>

#include "base/utility.h"
#include "planets/older/divide_faces.h"

// ---- land

// Returns how many levels higher a vertex of an island lies than the vertex before. `depth` is 1 at the
// island's first vertex, 2 at its neighbours, and so on. Far from the first vertex, land only falls.
static int choose_level_change(int depth) {
    constexpr int DEEPEST_RISE = 10, CHANGES[] = {-1, -1, -1, 0, 1};
    if (depth == 1) return mt_random() % 2 - 1;
    return depth <= DEEPEST_RISE ? CHANGES[mt_random() % 5] : -1;
}

void plsl_grow_terrain_level(int& grown, uint32_t vertex, int level, uint8_t* levels,
                             const SDT_work_poly& mesh, int depth) {
    constexpr int DEEPEST = 30;  // the island ends this many steps from its first vertex
    if (depth >= DEEPEST || level <= 0 || levels[vertex]) return;
    // PLSL_CLIFF_FOOT isn't a height: it marks the foot of a cliff.
    constexpr int HIGHEST = PLSL_CLIFF_FOOT - 1;
    level = std::min(level + choose_level_change(depth), HIGHEST);
    levels[vertex] = uint8_t(level);
    ++grown;
    for (const SDT_face& face : std::span(mesh.faces, size_t(mesh.face_count)))
        for (int k = 0; k < 3; ++k)
            if (face.corners[k] == vertex)
                for (int other : {(k + 1) % 3, (k + 2) % 3})
                    plsl_grow_terrain_level(grown, face.corners[other], level, levels, mesh, depth + 1);
}

int plsl_spread_terrain_level(int level, bool smooth, uint8_t* levels, const SDT_work_poly& mesh) {
    int raised = 0;
    for (int i = 0; i < mesh.face_count; ++i) {
        const std::span corners(mesh.faces[i].corners, 3);
        if (std::ranges::none_of(corners, [=](uint32_t c) { return levels[c] == level; })) continue;
        const int before = raised;
        for (uint32_t c : corners) {
            if (levels[c] >= level - 1) continue;
            // The first low corner is raised to level - 1. A second one sometimes gets `level`, unless the
            // slopes must be smooth.
            const bool second = raised++ > before;
            levels[c] = uint8_t(level - 1 + (second && !smooth ? mt_random() % 2 : 0));
        }
    }
    return raised;
}

void pl_create_crater(uint8_t* levels, const SDT_work_poly& mesh, int face, int cap, int circles) {
    constexpr int MOST_CIRCLES = 10;
    const uint32_t* corners = mesh.faces[face].corners;
    int level = levels[corners[0]];
    if (levels[corners[1]] != level || levels[corners[2]] != level) return;
    circles = std::min(circles, MOST_CIRCLES);
    std::vector<uint32_t> circle(corners, corners + 3), next, neighbours;
    std::vector<bool> taken(size_t(mesh.vertex_count));  // whether each vertex already belongs to a circle
    for (uint32_t vertex : circle) taken[vertex] = true;
    for (int c = 0; c < circles; ++c, circle.swap(next)) {
        level += c < circles / 2 ? 1 : -1;
        next.clear();
        for (uint32_t vertex : circle) {
            if (pl_find_adj_vertices(mesh, vertex, neighbours))
                UT_ERROR("Unable to Find Adjacent Vertex Ring %d %d", c, int(vertex));
            for (uint32_t n : neighbours) {
                if (taken[n]) continue;
                taken[n] = true;
                next.push_back(n);
                if (level > levels[n] && level < cap) levels[n] = uint8_t(level);
            }
        }
    }
}

// ---- cliffs and coasts

static int count_land_corners(const SDT_face& face, const uint8_t* levels) {
    return int(std::count_if(face.corners, face.corners + 3, [levels](uint32_t c) {
        return levels[c] != 0 && levels[c] != PLSL_CLIFF_FOOT;
    }));
}

// Returns for each vertex whether it is a corner of a face with this terrain.
static std::vector<bool> find_corners_of(int kind, const SDT_work_poly& mesh) {
    std::vector<bool> found(size_t(mesh.vertex_count));
    for (int i = 0; i < mesh.face_count; ++i)
        if (mesh.faces[i].kind == kind)
            for (int k = 0; k < 3; ++k) found[mesh.faces[i].corners[k]] = true;
    return found;
}

// Copies a vertex at sea level one level higher, as the top of a cliff.
static uint32_t plsl_raise_coast_vertex(uint32_t foot, uint8_t* levels, SDT_work_poly& mesh) {
    const uint32_t top = uint32_t(mesh.vertex_count++);
    mesh.vertices[top] = mt_scale_vector(mesh.vertices[foot], 1 + PLSL_LEVEL_HEIGHT);
    levels[top] = 1;
    levels[foot] = PLSL_CLIFF_FOOT;
    return top;
}

// The wall of a cliff gets the texture of the land above the cliff.
static void plsl_add_cliff_face(SDT_work_poly& mesh, const SDT_face& above,
                                std::initializer_list<uint32_t> corners) {
    SDT_face& cliff = mesh.faces[mesh.face_count++] = above;
    cliff.kind = PL_CLIFF;
    std::ranges::copy(corners, cliff.corners);
}

void plsl_create_cliffs(uint8_t* levels, SDT_work_poly& mesh) {
    constexpr int SPARE = 10;  // vertices and faces that must stay free in the model
    const std::vector<bool> at_sea = find_corners_of(PL_SEA, mesh);  // corners of faces in the open sea
    for (SDT_face& face : std::span(mesh.faces, size_t(mesh.face_count))) {
        if (mesh.vertex_count >= SD_MAX_WORK_VERTICES - SPARE || mesh.face_count >= SD_MAX_WORK_FACES - SPARE)
            break;
        uint32_t* corners = face.corners;
        // Which of the three corners lies in the sea, 3 for none
        const auto low =
            std::find_if(corners, corners + 3, [levels](uint32_t i) { return levels[i] == 0; }) - corners;
        if (low == 3 || count_land_corners(face, levels) != 2 || !at_sea[corners[low]] || mt_random() % 5)
            continue;
        // Replace the face's corner in the sea by a new vertex above it. The old vertex becomes the foot of
        // the cliff. Two new faces, the wall of the cliff, close the gaps to the neighbouring faces.
        const uint32_t foot = corners[low], top = plsl_raise_coast_vertex(foot, levels, mesh);
        corners[low] = top;
        plsl_add_cliff_face(mesh, face, {foot, corners[(low + 1) % 3], top});
        plsl_add_cliff_face(mesh, face, {corners[(low + 2) % 3], foot, top});
    }
    for (int i = 0; i < mesh.face_count; ++i) sd_det_face_normal(mesh.vertices, mesh.faces[i]);
    sd_det_vertex_normals(mesh);
}

static void plsl_mark_coast_face(SDT_face& face, const uint8_t* levels) {
    const int land = count_land_corners(face, levels);
    if (face.kind != PL_CLIFF && land > 0 && land < 3) face.kind = PL_COAST;
}

static void plsl_mark_shore_face(SDT_face& face, const std::vector<bool>& at_coast,
                                 const std::vector<bool>& at_cliff) {
    int beaches = 0;  // bit k is set if corner k lies on a beach; there are no beaches below cliffs
    for (int k = 0; k < 3; ++k)
        if (at_coast[face.corners[k]] && !at_cliff[face.corners[k]]) beaches |= 1 << k;
    if (face.kind == PL_SEA && beaches) face.kind = uint8_t(PL_SHORE + beaches);
}

void plsl_mark_coast(const uint8_t* levels, SDT_work_poly& mesh) {
    for (int i = 0; i < mesh.face_count; ++i) plsl_mark_coast_face(mesh.faces[i], levels);
    const std::vector<bool> at_coast = find_corners_of(PL_COAST, mesh),
                            at_cliff = find_corners_of(PL_CLIFF, mesh);
    for (int i = 0; i < mesh.face_count; ++i) plsl_mark_shore_face(mesh.faces[i], at_coast, at_cliff);
}
