#include "device/picture/env_mapping.h"

#include "base/options.h"
#include "device/picture/d3d_lib_local.h"

static D3DT_texture* cube;

void em_create_env_map() {
    em_release_env_map();
    if (!op_video_options.cube_map) return;
    cube = d3d_create_texture(EM_EDGE, EM_EDGE, D3D_TEXTURE_CUBE | D3D_TEXTURE_TARGET);
    d3d_set_surroundings(cube);
}

void em_release_env_map() {
    d3d_release_texture(cube);
}

void em_render_cube_map(const MTT_vector& centre, EMT_draw_face* draw) {
    if (!cube) return;  // reflections are switched off in the settings
    // The camera's x and y angles for each face, in OpenGL's order: right, left, up, down, ahead, back
    static const int32_t angles[6][2] = {{0, 90'000}, {0, 270'000}, {270'000, 0},
                                         {90'000, 0}, {0, 0},       {0, 180'000}};
    const D3DT_view_port old_view_port = d3d_states().view_port;
    const double half_fov_x = d3d_half_fov_x, half_fov_y = d3d_half_fov_y;
    d3d_half_fov_x = d3d_half_fov_y = MT_PI / 4;  // each face covers 90 degrees
    for (int face = 0; face < 6; ++face) {
        d3d_set_target(cube, face);
        d3d_set_view_port({0, 0, EM_EDGE, EM_EDGE});
        draw(centre, angles[face][0], angles[face][1]);
    }
    d3d_set_target(nullptr);
    d3d_set_view_port(old_view_port);
    d3d_half_fov_x = half_fov_x;
    d3d_half_fov_y = half_fov_y;
}
