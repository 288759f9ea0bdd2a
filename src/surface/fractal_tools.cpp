#include "surface/fractal_tools.h"

#include "planets/planet.h"
#include "planets/planet_solid.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"

bool fr_land_at_site(PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view) {
    // The ship is placed this many times as far from the body's centre as the vertex.
    static double factor = 1.1;
    const int number = fr_has_ground(body) ? pl_find_sel_vertex(body, mouse_x, mouse_y, view) : -1;
    if (number == -1) return false;
    const D3DT_vertex& vertex = sp_find_model(body.object->model)->vertices[number];
    factor *= 0.99;
    hwsh_ships[0].object->position =
        rn_det_place(*body.object, mt_scale_vector({vertex.x, vertex.y, vertex.z}, factor));
    fr_load_fractal(body);
    fr_execute_fractal_state(FR_PHASE_DESIGNS);
    return true;
}

// ---- face markers

static D3DT_line_vertex markers[FRNR_MAX_FACES][3];  // triangles, relative to the planet's centre
static int marker_count;

void frts_add_face_marker(const FRNRT_near_face& face) {
    constexpr double ABOVE = 10;  // height over the face
    constexpr double SIZE = 0.2;  // size of the marker / size of the face
    // The three lowest bits of a shore's type say which of its corners lie on a beach.
    if ((face.type != PL_SEA && (face.type & ~7) != PL_SHORE) || marker_count == FRNR_MAX_FACES) return;
    MTT_vector middle = {};
    for (const MTT_vector& corner : face.corners) middle = mt_add_vector(middle, corner, 1 / 3.0);
    for (int k = 0; k < 3; ++k) {
        const MTT_vector corner = mt_mix_vectors(middle, face.corners[k], SIZE);
        markers[marker_count][k] = {mt_add_vector(corner, mt_unit_vector(middle), ABOVE), 0xffff'0000};
    }
    ++marker_count;
}

int frts_create_face_markers() {
    marker_count = 0;
    for (int i = 0; i < frnr_near_face_count; ++i) frts_add_face_marker(frnr_near_faces[i]);
    return marker_count;
}

void frts_render_face_markers() {
    if (!marker_count) return;
    const RNT_restore_states at_end;
    frrn_set_mesh_transform();
    d3d_set_texture(0, nullptr);
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_draw_primitive(D3D_TRIANGLES, D3D_LINE_FORMAT, markers, 3 * marker_count);
}
