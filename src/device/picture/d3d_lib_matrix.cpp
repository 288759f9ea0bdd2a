// d3d_lib_matrix.cpp: computes matrices from the positions and angles of objects and the camera.
#include <cmath>

#include "device/picture/d3d_lib_local.h"

double d3d_half_fov_x = MT_PI / 6, d3d_half_fov_y = MT_PI / 6;

D3DT_matrix operator*(const D3DT_matrix& a, const D3DT_matrix& b) {
    D3DT_matrix r;
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) {
            double sum = 0;
            for (int k = 0; k < 4; ++k) sum += double(a.m[i][k]) * b.m[k][j];
            r.m[i][j] = float(sum);
        }
    return r;
}

// Each row of the result is the rotated x, y or z axis.
static void det_rotation(int32_t x, int32_t y, int32_t z, MTT_vector rows[3]) {
    rows[0] = {1, 0, 0};
    rows[1] = {0, 1, 0};
    rows[2] = {0, 0, 1};
    for (int i = 0; i < 3; ++i) mt_rotate_point(rows[i], x, y, z);
}

void d3d_create_world_matrix(const MTT_vector& position, float scale, int32_t x, int32_t y, int32_t z,
                             D3DT_matrix& out) {
    MTT_vector rows[3];
    det_rotation(x, y, z, rows);
    for (int i = 0; i < 3; ++i) {
        out.m[i][0] = scale * rows[i].x;
        out.m[i][1] = scale * rows[i].y;
        out.m[i][2] = scale * rows[i].z;
        out.m[i][3] = 0;
    }
    out.m[3][0] = position.x;
    out.m[3][1] = position.y;
    out.m[3][2] = position.z;
    out.m[3][3] = 1;
}

void d3d_create_view_matrix(const MTT_vector& camera, int32_t x, int32_t y, int32_t z, D3DT_matrix& out) {
    MTT_vector rows[3];  // rows of the camera's rotation; used as columns, they make the opposite rotation
    det_rotation(x, y, z, rows);
    for (int j = 0; j < 3; ++j) {
        out.m[0][j] = rows[j].x;
        out.m[1][j] = rows[j].y;
        out.m[2][j] = rows[j].z;
        out.m[3][j] = float(-mt_dot_product(camera, rows[j]));
    }
    for (int i = 0; i < 4; ++i) out.m[i][3] = i == 3;  // the last column is 0, 0, 0, 1
}

void d3d_create_proj_matrix(D3DT_matrix& out) {
    // The depth that results from this matrix isn't used: VERTEX_TAIL, the end of each vertex shader, sets
    // the depth.
    out = {};
    out.m[0][0] = float(1 / tan(d3d_half_fov_x));
    out.m[1][1] = float(-1 / tan(d3d_half_fov_y));  // y points down in the world, and up in OpenGL
    out.m[2][3] = 1;
    out.m[3][3] = 0;
}

void d3d_set_proj_transform(float down) {
    D3DT_matrix m;
    d3d_create_proj_matrix(m);
    // OpenGL divides y by the distance z. So a multiple of z moves near and far points by the same number of
    // pixels.
    m.m[2][1] = -2 * down / d3d_screen_height;
    d3d_set_transform(D3D_PROJECTION, m);
}

void d3d_create_light(float out[10][4], const D3DT_light& light, uint32_t ambient, const MTT_vector& origin,
                      int32_t x, int32_t y, int32_t z) {
    const MTT_vector to_light = mt_unit_vector(light.position - origin);
    MTT_vector backwards = {0, 0, -1};  // opposite to the direction in which the camera looks
    mt_rotate_point(backwards, x, y, z);
    const float rows[10][4] = {
        {float(light.type), 0, 0, 0},  // point light or directional light
        {light.diffuse[0], light.diffuse[1], light.diffuse[2], light.diffuse[3]},
        {light.specular[0], light.specular[1], light.specular[2], light.specular[3]},
        {float(ambient >> 16 & 255) / 255, float(ambient >> 8 & 255) / 255, float(ambient & 255) / 255, 0},
        {light.position.x, light.position.y, light.position.z, 0},
        {to_light.x, to_light.y, to_light.z, 0},
        {backwards.x, backwards.y, backwards.z, 0},
        {light.range, 0, 0, 0},
        {light.attenuation[0], light.attenuation[1], light.attenuation[2], 0},
        {light.theta, light.phi, light.falloff, 0},  // for spotlights, which the game has none of
    };
    for (int i = 0; i < 10; ++i)
        for (int k = 0; k < 4; ++k) out[i][k] = rows[i][k];
}
