// render.h: how a drawable (poly_object.h) is drawn, and the 3D pass of a frame.
//
// render/ draws the world in 3D. Begin here; scene.cpp is the order of a picture.
//
// Draws go by the states of device/picture/d3d_lib_states.h; each renderer leaves them as it found them, but
// for texture, material, light and world matrix (RNT_keep_states sees to that).
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "device/picture/d3d_lib.h"
#include "mesh/poly_def.h"
#include "render/poly_object.h"

struct RNT_line {  // a glowing line, drawn as a narrow strip of texture
    MTT_vector from, to;
    uint32_t colours[3];
    float u, v;
    uint8_t drawn, in_use;
};
constexpr int RN_MAX_LINES = 3'000;
extern RNT_line* in_lines;

void rn_init();                                // start-up: the pools
void rn_clear_pools();                         // frees all drawables and lines
void rn_reposition(const MTT_vector& offset);  // moves them all with the floating origin

// ---- light and colours of the scene. The scene pass sets those marked * anew each frame.
extern MTT_vector rn_sun_position;                  // follows body 0
extern float rn_sun_colour[3], rn_sun_specular[3];  // *1
extern float rn_sky_light_colour[3];                // light of the sky over a planet
extern uint8_t rn_ambient_colour[3];                // red, green, blue of the light on all models
extern float rn_ambient_from_sky[3];                // *0; what a planet's sky adds to it, 0 to 1
extern uint32_t rn_ambient_value;                   // *white; stars show while its blue is above 0x80
extern float rn_nebula_brightness[3];               // *1
extern uint32_t rn_star_colour, rn_clear_colour;    // *white, *black
extern int32_t rn_fog_enable;                       // *0
extern uint32_t rn_fog_colour;                      // *0
extern float rn_fog_start, rn_fog_end, rn_haze_dist1, rn_haze_dist2;  // *the largest float
extern int32_t rn_lights_on;                                          // night: self-lit models glow
void rn_reset_scene_values();  // sets those marked *; map and window views do it too

// Light 0 as a point light at the sun, in its colours times these factors.
void rn_set_sun_light(float diffuse, float specular);
// Does the same in the colour of the sky's light. At present nothing calls this.
void rn_set_sky_light();
void rn_set_plain_material();  // white, power 50
uint32_t rn_packed_ambient();  // rn_ambient_colour and the sky's share as 0x00RRGGBB

// ---- states
// At the end of its block puts back all states but texture 0, material, light, view and world matrix.
struct RNT_keep_states {
    const D3DT_states before;
    RNT_keep_states();
    ~RNT_keep_states();
};
MTT_vector rn_det_eye();                                // where the view transform stands
MTT_vector rn_det_view_place(const MTT_vector& point);  // of the world, as it is seen from there: z ahead
void rn_set_blending(uint32_t source, uint32_t destination);  // D3D_BLEND_*; one and zero: off

// ---- drawing one drawable; nothing happens when it has no model
void rn_render_poly(const RNT_poly_object& object);
// Through a shader, in the caller's blending: with the texture's alpha, or with holes where it is black.
void rn_render_poly_alpha_blend(const RNT_poly_object& object);
void rn_render_poly_colour_key(const RNT_poly_object& object);
void rn_set_poly_world_transform(const RNT_poly_object& object);
MTT_vector rn_det_place(const RNT_poly_object& object, MTT_vector point);  // in the world, of a model's point
void rn_render_poly_def(const INT_d3d_poly_def& poly_def);  // triangles only; no texture is set

// Textured quads, gathered and drawn at once. The camera's angles turn them towards it.
constexpr int RN_MAX_SPRITES = 10'000;  // further ones are left out
void rn_add_sprite_vertices(float width, float height, const MTT_vector& position, int32_t x, int32_t y,
                            int32_t z);
void rn_render_sprites();  // with the current texture; empties the list

// ---- the scene
struct RNT_view {  // a rectangle of the picture, right and bottom outside, and the focal length in pixels
    int32_t left, right, top, bottom;
    float focal_length;
    bool in_window;
};
// Nebula, stars, sun, bodies and objects as the camera (player/screen_camera.h) sees them.
void rn_render_scene(const RNT_view& view);
void rn_render_stars();          // the star streaks of player/spawn.h
void rn_render_scene_objects();  // ships, stations, missiles, debris
enum FRCLT_side : uint8_t;
void rn_render_glow(FRCLT_side side);  // over them: trails, flames, lights, beams and shots
