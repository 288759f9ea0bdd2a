// render.h: draws single drawables (poly_object.h) and the whole 3D scene.
//
// render/ draws the world in 3D. Begin here; scene.cpp says in which order the parts of a picture are drawn.
//
// Everything is drawn with the states of device/picture/d3d_lib_states.h. Each drawing function restores the
// states that it changes, except texture, material, light and world matrix. Most use RNT_restore_states for
// that.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "device/picture/d3d_lib.h"
#include "mesh/poly_def.h"
#include "render/poly_object.h"

struct RNT_line {         // the line of a spark (weapons/sparks.h), drawn as a narrow strip of texture
    MTT_vector from, to;  // positions of its two ends in the world
    uint32_t colours[3];  // these fade while the spark gets older, but the drawing code doesn't use them
    float u, v;           // texture coordinates; u grows with the spark's age
    uint8_t drawn;        // 1: the spark is visible
    uint8_t in_use;       // 1: a spark owns this record
};
constexpr int RN_MAX_LINES = 3'000;
extern RNT_line* in_lines;  // pool of RN_MAX_LINES lines

void rn_init();         // start-up: allocates the pools of drawables, lines, shots, particles and debris
void rn_clear_pools();  // frees all drawables and lines
// Moves the drawables of the pool, the lines and the sun's light, when the origin of the world moves.
void rn_reposition(const MTT_vector& offset);

// ---- light and colours of the scene. float[3]: red, green, blue from 0 to 1; uint32_t: 0x00RRGGBB.

extern MTT_vector rn_sun_position;    // moves with the sun, which is body 0
extern float rn_sky_light_colour[3];  // light of the sky over a planet
extern uint8_t rn_ambient_colour[3];  // light that falls on all models everywhere: red, green, blue, 0 to 255
extern int32_t rn_lights_on;          // 1 while a settlement is drawn at night: its windows and lamps glow
// rn_reset_scene_values sets the values below to those of empty space, at the start of each scene. Over a
// planet its atmosphere then changes them.
extern float rn_sun_colour[3], rn_sun_specular[3];  // colour of the sun's light and of its highlights
extern float rn_ambient_from_sky[3];                // what the sky adds to rn_ambient_colour
// This colour, 0x00RRGGBB, only decides whether the distant stars are drawn: they are drawn if its blue part
// is above 0x80.
extern uint32_t rn_ambient_value;
extern float rn_nebula_brightness[3];
extern uint32_t rn_star_colour;
extern uint32_t rn_clear_colour;  // colour behind everything: black in space, the colour of the sky by day
// At present nothing reads these four values. The surface sets its own fog (surface/drawing/fractal_light.h).
extern int32_t rn_fog_enable;  // 1: there is fog
extern uint32_t rn_fog_colour;
extern float rn_fog_start, rn_fog_end;  // always FLT_MAX
// The fog over land begins at the distance rn_haze_dist2, and hides everything from rn_haze_dist1 on.
extern float rn_haze_dist1, rn_haze_dist2;
void rn_reset_scene_values();  // no fog, and light as in empty space; maps and windows also call this

// Switches the light to a point light at the sun, in the sun's colours. The two factors are the brightness of
// the light and of its highlights.
void rn_set_sun_light(float diffuse, float specular);
// Switches the light to a point light at the sun, in the colour of the sky.
void rn_set_sky_light();
void rn_set_plain_material();  // switches to a white material with highlights
uint32_t rn_packed_ambient();  // returns rn_ambient_colour + rn_ambient_from_sky, as 0x00RRGGBB

// ---- states

// An object of this type remembers all drawing states, and restores them at the end of the block in which it
// is declared. It doesn't restore texture 0, the material, the colour and position of the light, the
// constants of the shaders, the view port, and the view, projection and world matrices.
struct RNT_restore_states {
    const D3DT_states before;
    RNT_restore_states();
    ~RNT_restore_states();
};
MTT_vector rn_det_eye();  // returns the position of the camera that the view matrix describes
// Returns where the camera of the view matrix sees a point of the world: x to the right, y down, z ahead.
MTT_vector rn_det_view_place(const MTT_vector& point);
// Sets how new colours are mixed with the picture: `source` is the factor for a new colour, `destination` the
// factor for the colour that is in the picture already (D3D_BLEND_*). D3D_BLEND_ONE and D3D_BLEND_ZERO switch
// blending off.
void rn_set_blending(uint32_t source, uint32_t destination);

// ---- drawing one drawable. A drawable without a model isn't drawn.

void rn_render_poly(const RNT_poly_object& object);  // draws the drawable; its `mode` decides about blending
// These two functions draw a drawable with transparent parts. For rn_render_poly_alpha_blend, the alpha of
// the texture says how transparent they are. For rn_render_poly_colour_key, black parts of the texture are
// holes. The caller sets the blending.
void rn_render_poly_alpha_blend(const RNT_poly_object& object);
void rn_render_poly_colour_key(const RNT_poly_object& object);
void rn_set_poly_world_transform(const RNT_poly_object& object);  // sets the world matrix for this drawable
// Returns the position in the world of a point that is given in the model's frame.
MTT_vector rn_det_place(const RNT_poly_object& object, MTT_vector point);
// Draws the triangles of a model with the current texture and states.
void rn_render_poly_def(const INT_d3d_poly_def& poly_def);

// ---- sprites: textured rectangles, which are collected and drawn together
constexpr int RN_MAX_SPRITES = 10'000;
// Adds a sprite that is turned by these angles. If they are the angles of the camera, the sprite faces the
// camera. If the list is full, the sprite is left out.
void rn_add_sprite_vertices(float width, float height, const MTT_vector& position, int32_t x, int32_t y,
                            int32_t z);
void rn_render_sprites();  // draws all sprites with the current texture, and empties the list

// ---- the scene
struct RNT_view {                      // the part of the picture that the scene is drawn into
    int32_t left, right, top, bottom;  // pixels; `right` and `bottom` are the first pixels outside
    float focal_length;  // pixels; size in the picture = size in units x focal_length ÷ distance
    bool in_window;      // false: the main picture, true: a window or a reflection
};
// Draws the scene as the camera of player/screen_camera.h sees it: sky, bodies, objects and the surface.
void rn_render_scene(const RNT_view& view);
// Draws the specks of dust around the player as streaks, in spite of its name. (The stars of the sky are in
// render_solar_sys.h.)
void rn_render_stars();
void rn_render_scene_objects();  // draws ships, stations, missiles and debris
enum FRCLT_side : uint8_t;
// Draws everything that glows: trails, flames, lights, beams and shots. Call this after all solid objects are
// drawn. `side` chooses the objects behind the clouds, the objects in front of the clouds, or all objects.
void rn_render_glow(FRCLT_side side);
