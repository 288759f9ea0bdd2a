// poly_object.h: the drawable, which gives an object in space its position, size, angles and model.
//
// Ships, planets, missiles, debris and fragments each have a drawable. Stations have none. The functions that
// draw drawables are in render/render.h.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "device/picture/d3d_lib_states.h"
#include "mesh/poly_def.h"

// The kind of object that a drawable belongs to: one bit for each kind. With it, the game finds all objects
// of one kind in the pool of drawables.
enum : uint16_t {
    RN_SHIP = 1,
    RN_BODY = 4,
    RN_MISSILE = 16,
    RN_BEAM = 32,
    RN_RING_FRAGMENT = 256,  // a piece of an asteroid that has burst
    RN_ATMOSPHERE = 512,
    RN_FRAGMENT = 2048,  // a piece that an explosion has flung out
};

enum RNT_mode : int32_t {  // how rn_render_poly blends a drawable, and whether it shows the back of faces
    RN_KEEP = 0,           // changes nothing: the caller has set blending and culling
    RN_ALPHA = 2,          // transparent, by the alpha of the current material
    RN_OPAQUE = 3,
    RN_TWO_SIDED = 6,        // opaque, and the back of its faces shows too
    RN_ALPHA_TWO_SIDED = 7,  // transparent, and the back of its faces shows too
    RN_SELF_LIT = 9,         // opaque; at night (rn_lights_on) the black parts of its texture glow
    RN_ALPHA_PERCENT = 10,   // transparent, by the field alpha_percent
};

struct RNT_poly_object {
    MTT_vector position;                            // in the world, in world units
    float scale = 1;                                // factor by which the model is enlarged
    int32_t x_angle = 0, y_angle = 0, z_angle = 0;  // thousandths of a degree, 0 to 359,999
    uint16_t type = 0;                              // kind of object: RN_SHIP, RN_BODY and so on

    // The world's directions (0, 0, 1) and (0, 1, 1), as seen from the object. For steering by hand, these
    // two vectors hold the object's rotation more exactly than the angles above.
    MTT_vector world_z = {0, 0, 1}, world_yz = {0, 1, 1};
    // Direction of travel in the world, a unit vector. Fragments of explosions keep their velocity here
    // instead, in world units a tick.
    MTT_vector heading = {0, 0, 1};

    uint16_t model = INT_NO_MODEL;  // row in the Poly Table (in_poly_table); INT_NO_MODEL: invisible
    uint32_t colour = 0;            // colour of the object on the radar, 0x00RRGGBB
    uint16_t age = 0;           // ticks since the explosion (fragments), or since the arrival began (ships)
    uint8_t in_use = 0;         // 1: an object owns this drawable; 0: it is free
    RNT_mode mode = RN_KEEP;    // blending, and whether the back of faces shows
    uint8_t alpha_percent = 0;  // for RN_ALPHA_PERCENT: 0 invisible, 100 opaque
    uint8_t no_texture = 0;     // 1: drawn without any texture
    uint8_t address = D3D_ADDRESS_WRAP;  // how the texture goes on beyond its edges: D3D_ADDRESS_*
    uint16_t texture = 0;                // slot in bm_textures; 0: the model's own texture
    uint16_t texture2 = 0;               // slot of a second texture; always 0, as no object needs one
};

// The pool of drawables. Most objects take their drawable from this pool. But the record of a missile or of a
// piece of debris contains its drawable.
constexpr int RN_MAX_POLYGONS = 2'000;
extern RNT_poly_object* in_polygons;  // RN_MAX_POLYGONS + 1 drawables; the last one is never used

// Takes a free drawable from the pool, resets it and marks it as in use. If the pool is full, logs an error
// and returns null. To free a drawable, set its in_use to 0.
RNT_poly_object* rn_take_polygon();
