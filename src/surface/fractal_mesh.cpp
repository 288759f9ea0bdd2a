// fractal_mesh.cpp: converts positions of a mesh, and adds vertices in the middles of its edges.
#include "surface/fractal_mesh.h"

#include <cstring>

#include "base/utility.h"

// ---- conversions between positions in a mesh and in the world

MTT_vector fr_det_world_direction(const FRT_fractal_poly& mesh, MTT_vector direction) {
    mt_rotate_point(direction, mesh.x_angle, mesh.y_angle, mesh.z_angle);
    return direction;
}

MTT_vector fr_det_world_point(const FRT_fractal_poly& mesh, const MTT_vector& point) {
    return mesh.origin + fr_det_world_direction(mesh, point);
}

MTT_vector fr_det_mesh_point(const FRT_fractal_poly& mesh, const MTT_vector& world_point) {
    MTT_vector point = world_point - mesh.origin;
    mt_unrotate_point(point, mesh.x_angle, mesh.y_angle, mesh.z_angle);
    return point;
}

MTT_vector fr_det_face_centre(const FRT_fractal_poly& mesh, const FRT_face& face) {
    const MTT_vector &a = mesh.positions[face.vertices[0]], &b = mesh.positions[face.vertices[1]],
                     &c = mesh.positions[face.vertices[2]];
    return {float((double(a.x) + b.x + c.x) / 3), float((double(a.y) + b.y + c.y) / 3),
            float((double(a.z) + b.z + c.z) / 3)};
}

void fr_det_view_positions(FRT_fractal_poly& mesh, const MTT_vector& offset, const int32_t view_angles[3],
                           bool guard) {
    for (int i = 0; i < mesh.vertex_count; ++i) {
        MTT_vector& seen = mesh.view_positions[i];
        seen = fr_det_world_direction(mesh, mesh.positions[i]) + offset;
        mt_unrotate_point(seen, view_angles[0], view_angles[1], view_angles[2]);
        if (guard && seen.z == 0) seen.z = 0.0001f;
    }
}

// ---- midpoints

constexpr uint16_t FREE = 0xffff;  // FRT_midpoint::other_end of an entry that isn't in use

void frts_clear_midpoints(FRT_fractal_db& db) {
    memset(db.midpoints, 0xff, sizeof db.midpoints);  // marks all entries as FREE
}

int frts_find_subdivided_vert(const FRT_fractal_db& db, int a, int b) {
    for (const FRT_midpoint& midpoint : db.midpoints[a]) {
        if (midpoint.other_end == FREE) break;
        if (midpoint.other_end == b) return midpoint.vertex;
    }
    return 0;
}

int frts_det_subdivide_vert(const FRT_fractal_db& db, int a, int b) {
    if (const int vertex = frts_find_subdivided_vert(db, a, b)) return vertex;
    UT_ERROR("Unable to find subdivided Vertex %d -> %d", a, b);
    return a;
}

void frts_log_vert_pair_subdivided(FRT_fractal_db& db, int a, int b, int midpoint) {
    for (FRT_midpoint& entry : db.midpoints[a]) {
        if (entry.other_end != FREE) continue;
        entry = {uint16_t(b), uint16_t(midpoint)};
        return;
    }
    UT_ERROR("Common Fractal Vertex array overflow %d -> %d", a, b);
}

int frts_add_midpoint(FRT_fractal_poly& mesh, FRT_fractal_db& db, int a, int b) {
    const int midpoint = mesh.vertex_count++;
    db.seed[midpoint] = db.seed[a] + db.seed[b];
    // The face on the other side of the edge will look for the midpoint with a and b exchanged.
    frts_log_vert_pair_subdivided(db, a, b, midpoint);
    frts_log_vert_pair_subdivided(db, b, a, midpoint);
    const MTT_vector sum = mesh.directions[a] + mesh.directions[b];
    mesh.directions[midpoint] = {sum.x / 2, sum.y / 2, sum.z / 2};
    return midpoint;
}

FRT_lineage frts_det_child_lineage(const FRT_lineage& parent, int level, int corner) {
    // The new face in the middle keeps the history and path of its parent. So without the bit for the level
    // in `history`, two faces could get the same numbers. Each later split can move this bit up by one place,
    // so the bits of neighbouring levels begin two places apart.
    return {parent.history * 2 | 256u << 2 * level, parent.path * 4 + uint32_t(corner)};
}
