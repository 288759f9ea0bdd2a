#include "render/render_solar_sys.h"

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "galaxy/sky.h"
#include "planets/atmosphere.h"
#include "planets/near_planet.h"
#include "planets/nebula.h"
#include "planets/planet_sphere.h"
#include "render/render.h"

// ---- the backdrop

// Makes the next models shine by themselves, in the colours of their texture multiplied by these factors. No
// light falls on them. (D3D_LIGHTING is on, because the factors are part of the material.)
static void set_unlit(float red, float green, float blue, float alpha = 1) {
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_SPECULAR, 0);
    d3d_set_render_state(D3D_FOG, 0);
    d3d_set_material({.diffuse = {0, 0, 0, alpha},
                      .ambient = {},
                      .specular = {},
                      .emissive = {red, green, blue, 1},
                      .power = 50});
}

static void set_unlit(uint32_t colour) {
    set_unlit(float(colour >> 16 & 255) / 255, float(colour >> 8 & 255) / 255, float(colour & 255) / 255);
}

static void set_backdrop() {
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);  // the camera is inside these models
}

// Computes four numbers from which a shader gets the direction in which the camera sees the pixel (x, y). In
// the camera's frame, this direction is (out[0] * x + out[2], out[1] * y + out[3], 1).
static void det_pixel_to_ray(float out[4]) {
    const D3DT_states& states = d3d_states();
    const auto& m = states.transforms[D3D_PROJECTION].m;
    const D3DT_view_port& port = states.view_port;
    const float width = float(port.width), height = float(port.height);
    out[0] = 2 / width / m[0][0];
    out[1] = -2 / height / m[1][1];
    out[2] = (-2 * float(port.x) / width - 1 - m[2][0]) / m[0][0];
    out[3] = (2 * float(port.y) / height + 1 - m[2][1]) / m[1][1];
}

void rnsl_render_nebula() {
    const float* brightness = rn_nebula_brightness;
    constexpr float INVISIBLE = 0.05f;
    if (std::max({brightness[0], brightness[1], brightness[2]}) < INVISIBLE) return;
    const RNT_restore_states at_end;
    set_backdrop();
    // Two settings of the player, each from 0 to 1. 0.45 is the default value of the second.
    const float factor = 1.5f * op_user_options.nebula_lighting * (op_user_options.nebula_factor / 0.45f);
    set_unlit(brightness[0] * factor, brightness[1] * factor, brightness[2] * factor);
    // rn_clear_colour is the colour of the sky by day, and otherwise 0. The light of the nebula is added to
    // this colour, or the nebula would hide the sky.
    if (rn_clear_colour) rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    RNT_poly_object nebula;
    nebula.position = rn_det_eye();
    nebula.model = nb_bnebula_poly_def;
    rn_render_poly(nebula);
}

void rnsl_render_distant_stars(const MTT_vector& centre, uint32_t colour) {
    const RNT_restore_states at_end;
    set_backdrop();
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    set_unlit(colour);
    RNT_poly_object sky;
    sky.position = centre;
    sky.model = gl_bright_sky_row;
    d3d_set_vertex_shader(sh_shader(SH_STAR_VS));
    rn_render_poly(sky);
    d3d_set_vertex_shader(nullptr);
    const INT_d3d_poly_def* faint = sp_find_model(gl_faint_sky_row);
    if (!faint) return;
    d3d_set_texture(0, bm_textures[faint->texture].texture);
    // rn_render_poly would draw triangles, but each vertex of this model is a point.
    if (faint->own_buffers)
        d3d_draw_primitive_vb(D3D_POINTS, faint->vertex_buffer, 0, faint->vertex_count);
    else
        d3d_draw_primitive(D3D_POINTS, D3D_MODEL_FORMAT, faint->vertices, faint->vertex_count);
}

// ---- the sun

// The light around a sun is paler than the sun, because strong colours look like paint. For yellow and red
// suns it is also made redder: faint yellow light would look green.
static void det_pale(uint32_t colour, float out[3]) {
    constexpr float LEAST[3] = {0.3f, 0.4f, 0.25f};
    for (int i = 0; i < 3; ++i)
        out[i] = LEAST[i] + (1 - LEAST[i]) * float(colour >> (16 - 8 * i) & 255) / 255;
    const float cool = 1 - 0.4f * std::max(out[0] - out[2], 0.0f);
    out[1] *= cool;
    out[2] *= cool;
}

namespace {
struct Sun_view {         // the sun as the camera sees it
    MTT_vector position;  // in the world
    float radius;
    int32_t x_angle, y_angle;  // direction from the camera to the sun, thousandths of a degree
    float colour[3];           // colour of the light around the sun
    float reach;               // no light reaches farther from the sun's centre than this, in sun radii
};
}  // namespace

// The corona is a model of many spikes around the sun. It is flattened to a disc that faces the camera,
// because spikes in front of the sun would cover the whole picture.
static void render_corona(const Sun_view& sun) {
    constexpr float SIZE = 2.5f;      // length of the spikes in sun radii, unless sun.reach is less
    constexpr float STRENGTH = 0.4f;  // brightness of a spike at the sun's edge
    constexpr int SHARE = 5;          // only one spike in five is drawn, to save time
    const INT_d3d_poly_def* model = sp_find_model(pl_sun_corona);
    if (!model) return;
    // Turn the model's y axis towards the camera, and flatten the model along this axis: row 1 of the matrix
    // is 0.
    D3DT_matrix world;
    d3d_create_world_matrix(sun.position, sun.radius * std::min(SIZE, sun.reach),
                            mt_wrap_angle(sun.x_angle + MT_TURN / 4), sun.y_angle, 0, world);
    for (int i = 0; i < 3; ++i) world.m[1][i] = 0;
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_texture(0, bm_textures[model->texture].texture);
    set_unlit(sun.colour[0] * STRENGTH, sun.colour[1] * STRENGTH, sun.colour[2] * STRENGTH);
    // The first spikes of the model are enough, because they point in all directions.
    INT_d3d_poly_def first_spikes = *model;
    first_spikes.index_count = model->index_count / 3 / SHARE * 3;
    rn_render_poly_def(first_spikes);
}

// The glow around the sun is drawn on a square that faces the camera. For a camera inside the glow, the
// square would have to be endless. So the glow ends at this share of the camera's distance from the sun.
constexpr float LARGEST_GLOW = 0.99f;

// Returns the width of the square on which a glow with this radius is drawn. `distance` is the camera's
// distance from the sun.
static float det_glow_width(float radius, float distance) {
    // The sine of the angle between the sun and the edge of the glow, as the camera sees them
    const float sine = std::min(radius / distance, LARGEST_GLOW);
    return 2 * distance * sine / sqrtf(1 - sine * sine);  // twice the distance times the tangent
}

// The glow is a square that faces the camera, on which a shader computes the light. All distances here are in
// sun radii.
static void render_glow(const Sun_view& sun) {
    const MTT_vector middle = rn_det_view_place(sun.position);
    const float distance = mt_vector_length(middle) / sun.radius;
    // Radius of the glow. It grows with the distance, so that the player can see the glow from far away.
    const float reach = std::min(std::max(5.0f, 0.25f * distance), sun.reach);
    // Brightness of the glow over the middle of the sun's disc. Near the sun it is 0, so the player sees the
    // surface.
    const float glare = std::clamp((distance - 5) / 25, 0.0f, 0.8f);
    // Where the glow ends: before it reaches the camera, but outside the sun. det_glow_width limits the
    // square in the same way.
    const float glow_end = std::min(reach, std::max(LARGEST_GLOW * distance, 1.001f));
    float constants[4][4] = {
        {},  // filled by det_pixel_to_ray
        {middle.x / sun.radius, middle.y / sun.radius, middle.z / sun.radius, glare},
        // The larger `reach` is, the more slowly the glow fades.
        {sun.colour[0], sun.colour[1], sun.colour[2], reach},
        {glow_end},
    };
    det_pixel_to_ray(constants[0]);
    d3d_set_pixel_constants(0, constants[0], 4);
    d3d_set_pixel_shader(sh_shader(SH_SUN_GLOW_PS));
    const float width = det_glow_width(reach, distance) * sun.radius;
    rn_add_sprite_vertices(width, width, sun.position, sun.x_angle, sun.y_angle, 0);
    rn_render_sprites();
}

void rnsl_render_sun(const PLT_planet& sun, uint32_t colour, float reach) {
    const INT_d3d_poly_def* model = sun.object ? sp_find_model(sun.object->model) : nullptr;
    if (!model) return;
    d3d_clear_depth();  // the sun covers everything that was drawn before
    const RNT_restore_states at_end;
    Sun_view view = {.position = sun.object->position,
                     .radius = sun.object->scale * model->radius,
                     .x_angle = 0,
                     .y_angle = 0,
                     .colour = {},
                     .reach = reach};
    int32_t z_angle;  // unused
    mt_det_vector_angles(view.position - rn_det_eye(), nullptr, view.x_angle, view.y_angle, z_angle);
    det_pale(colour, view.colour);

    set_unlit(0xffffff);  // the sun has the colours of its texture
    rn_render_poly(*sun.object);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    render_corona(view);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);  // the glow also lies in front of the sun's disc
    render_glow(view);
}

// ---- planets

// The pixel shader adds the colour of the sky to that of the planet or ring. `constant` is the number of the
// constant from which this shader reads the colour of the sky.
static void set_sky(int constant, uint32_t sky) {
    const float light[4] = {float(sky >> 16 & 255) / 255, float(sky >> 8 & 255) / 255,
                            float(sky & 255) / 255};
    d3d_set_pixel_constants(constant, light, 1);
}

// Seen through a bright sky, a ring must be more transparent, or it would be brighter than its planet.
static float det_ring_opacity(uint32_t sky) {
    constexpr float IN_SPACE = 0.7f, BY_DAY = 0.25f;
    const float brightness = float(std::max({sky & 255, sky >> 8 & 255, sky >> 16 & 255})) / 255;
    return std::lerp(IN_SPACE, BY_DAY, brightness);
}

void rnsl_render_ring(const PLT_planet& body, float fade, uint32_t sky) {
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    set_unlit(1, 1, 1, det_ring_opacity(sky) * fade);
    set_sky(0, sky);
    RNT_poly_object ring = *body.object;  // the ring has the position and the angles of its planet
    ring.model = body.model_slot;         // in spite of its name, the ring's model
    ring.texture = 0;                     // 0: the model's own texture
    rn_render_poly_alpha_blend(ring);
}

namespace {
// How a planet's sphere is drawn. The planet's model has flat faces, so its outline has corners. To make the
// outline round, the model is enlarged, and a shader draws only the pixels inside an exact disc. All lengths
// are in units of the model.
struct Sphere {
    float radius;         // radius of the visible disc
    float vertex_radius;  // distance of the vertices from the centre
    MTT_vector to_eye;    // unit vector from the centre to the camera, in the model's frame
    float cut_distance;   // distance from the centre at which the near side is cut off; INFINITY: not cut
};
}  // namespace

// Returns how far from the centre the vertices of a planet's model must lie, so that its flat faces lie
// outside a sphere of this radius. `far` is 1 for a distant camera, 0 for a camera close to the clouds.
static float det_vertex_radius(float radius, float far, int face_count) {
    constexpr float NEAR_MARGIN = 26, FAR_MARGIN = 9;  // percent by which a model with 100 faces is enlarged
    return radius * (1 + std::lerp(NEAR_MARGIN, FAR_MARGIN, far) / float(face_count));
}

// The model with which a gas giant is drawn is a little larger than the planet, so a camera near the clouds
// would be inside it. To prevent this, cuts off the side of the model that is towards the camera.
static void flatten_near_side(Sphere& sphere, const RNT_poly_object& object, int face_count) {
    constexpr double NEAR = 0.02, FAR = 0.2;  // heights of the camera above the clouds, in radii
    // Least distance of the camera from the sphere, in world units. If the camera is nearer, the sphere is
    // drawn smaller.
    constexpr float LOWEST = 2;
    MTT_vector to_eye = rn_det_eye() - object.position;
    mt_unrotate_point(to_eye, object.x_angle, object.y_angle, object.z_angle);
    const float distance = mt_vector_length(to_eye) / object.scale;  // in units of the model
    // 0: near the clouds, 1: far away
    const double far = mt_smooth_step(NEAR, FAR, distance / sphere.radius - 1);
    if (far == 1) return;
    sphere.radius = std::min(sphere.radius, distance - LOWEST / object.scale);
    sphere.vertex_radius = det_vertex_radius(sphere.radius, float(far), face_count);
    sphere.to_eye = mt_unit_vector(to_eye);
    // If the camera is far away, nothing is cut off, so that the cut doesn't appear suddenly.
    sphere.cut_distance = std::lerp(sphere.radius, sphere.vertex_radius, float(far));
}

static Sphere det_sphere(const PLT_planet& body, float radius, int face_count) {
    Sphere sphere = {.radius = radius,
                     .vertex_radius = det_vertex_radius(radius, 1, face_count),
                     .to_eye = {},
                     .cut_distance = INFINITY};
    // Only gas giants need this: near a solid planet, the ground is drawn instead of the sphere.
    if (pl_is_gas_giant(body.type)) flatten_near_side(sphere, *body.object, face_count);
    return sphere;
}

static void set_sphere_constants(const Sphere& sphere, const MTT_vector& middle, float scale,
                                 float half_texel) {
    const float vertex_constants[2][4] = {
        {sphere.vertex_radius, half_texel},
        {sphere.to_eye.x, sphere.to_eye.y, sphere.to_eye.z, sphere.cut_distance},
    };
    const float disc[4] = {middle.x, middle.y, middle.z, sphere.radius * scale};  // in the camera's frame
    d3d_set_vertex_constants(0, vertex_constants[0], 2);
    d3d_set_pixel_constants(0, disc, 1);
}

void rnsl_render_sphere(const PLT_planet& body, float scale, uint32_t sky) {
    const INT_d3d_poly_def* model = sp_find_model(body.object->model);
    if (!model) return;
    const RNT_restore_states at_end;
    const MTT_vector middle = rn_det_view_place(body.object->position);
    const Sphere sphere = det_sphere(body, model->radius * scale, model->face_count);
    RNT_poly_object ground = *body.object;
    // The finest texture that has been painted so far
    ground.texture = uint16_t(pltx_select_planet_text(body, body.texture_slot));
    // The shader moves the texture by half a texel, as fr_det_texture_coords does on the ground.
    const float half_texel = 0.5f / float(std::max<int>(bm_textures[ground.texture].width, 1));
    set_sphere_constants(sphere, middle, body.object->scale, half_texel);
    set_sky(1, sky);
    d3d_set_vertex_shader(sh_shader(SH_PLANET_VS));
    d3d_set_pixel_shader(sh_shader(SH_PLANET_PS));
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    rn_render_poly(ground);
}

// Sets sunlight without highlights, which would make land look like plastic.
void rnsl_set_planet_light() {
    d3d_set_render_state(D3D_AMBIENT, uint32_t(op_user_options.ambient_level) * 0x010101);
    // The light is white. With the colours of rn_set_sun_light, all planets would be dark while the player is
    // on the dark side of one.
    d3d_set_light(d3d_make_point_light(rn_sun_position, 1, 0));
    d3d_set_material(
        {.diffuse = {1, 1, 1, 1}, .ambient = {1, 1, 1, 1}, .specular = {}, .emissive = {}, .power = 50});
}

void rnsl_render_planet(const PLT_planet& body, uint32_t sky) {
    if (!body.object) return;
    d3d_clear_depth();
    rnsl_render_sphere(body, 1, sky);
    rnsl_render_planet_atmos(body, sky);
    if (body.ring) rnsl_render_ring(body, 1, sky);
}

// `middle` is the planet's centre in the camera's frame. `ground` is the radius of the planet, and `shell`
// the radius of the sphere of air around it.
static void set_air_constants(const PLT_atmosphere& atmos, const MTT_vector& middle, float ground,
                              float shell) {
    const MTT_vector sun = rn_det_view_place(d3d_states().light.position);
    MTT_vector to_sun = sun - middle;
    mt_divide_vector(to_sun, std::max(mt_vector_length(to_sun), 1.0f));
    // Mix the cloud colour with white, so that strong colours become paler.
    const MTT_vector own = {atmos.cloud_colour[0], atmos.cloud_colour[1], atmos.cloud_colour[2]};
    const MTT_vector cloud = mt_mix_vectors(own, {0.9f, 0.9f, 0.9f}, 0.7 * plat_det_purity(own));
    const float* haze = atmos.shell_colour;
    float constants[5][4] = {
        {},  // filled by det_pixel_to_ray
        // The shader measures all lengths in radii of the sphere of air.
        {middle.x / shell, middle.y / shell, middle.z / shell, ground / shell},
        {haze[0], haze[1], haze[2]},
        {cloud.x, cloud.y, cloud.z},
        {to_sun.x, to_sun.y, to_sun.z},
    };
    det_pixel_to_ray(constants[0]);
    d3d_set_pixel_constants(0, constants[0], 5);
}

void rnsl_render_planet_atmos(const PLT_planet& body, uint32_t sky) {
    const INT_d3d_poly_def* shell = body.atmos_object ? sp_find_model(body.atmos_object->model) : nullptr;
    const INT_d3d_poly_def* model = body.object ? sp_find_model(body.object->model) : nullptr;
    if (!shell || !model) return;
    const RNT_restore_states at_end;
    const float radius = shell->radius * body.atmos_object->scale;
    const MTT_vector middle = rn_det_view_place(body.atmos_object->position);
    set_air_constants(body.atmos, middle, model->radius * body.object->scale, radius);
    set_sky(5, sky);  // constant 5 of the pixel shader, after those of set_air_constants
    d3d_set_pixel_shader(sh_shader(SH_AIR_PS));  // computes haze and clouds on a transparent shell
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    // If the camera is inside this sphere of air, it sees the sphere's far side. That lies behind the planet,
    // but must be drawn over the planet: so the depth test is off.
    constexpr float INSIDE = 1.01f;
    if (mt_vector_length(middle) < radius * INSIDE) {
        d3d_set_render_state(D3D_CULL, D3D_CULL_COUNTER_CLOCKWISE);
        d3d_set_render_state(D3D_DEPTH_TEST, 0);
    }
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    RNT_poly_object air = *body.atmos_object;
    air.texture = uint16_t(body.atmos_type);  // a texture slot, in spite of its name
    rn_render_poly(air);
}
