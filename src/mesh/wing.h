// wing.h: builds wings and fins from eight small models.
//
// Both records lie in ship files as they are here; wing = {} brings the defaults back.
#pragma once
#include <cstddef>

#include "mesh/sys_design.h"
#include "mesh/vertices.h"

constexpr int SD_WING_TYPES = 8;

struct SDT_wing_mount {   // a fin of a cylinder or a sub-wing of a wing
    int32_t count;        // 0 none, 1 one wing, else a pair
    int32_t remap_row;    // 0: texels as in the model, else row 6 + remap_row of sdsh_tex_layouts
    int32_t remap_table;  // always 0
    int32_t wing_type;    // as in SDT_wing_comp, like the next five
    float span, chord, middle_raise, tip_raise;
    int32_t angle;
    float x, y, z;  // from the cylinder's origin, or from the vertex that it grows from
    int32_t unused[2];
};
static_assert(sizeof(SDT_wing_mount) == 56);

struct SDT_wing_comp {
    int32_t texture = 0;                      // slot in bm_textures
    float x = 0, y = 0, z = 0;                // where the ship's builder puts it
    int32_t wing_type = 0;                    // 0 to 7
    float span = 0;                           // along x
    float chord = 0;                          // along z; scales y too
    float middle_raise = 0, tip_raise = 0;    // added to y
    int32_t angle = 0;                        // about z, thousandths of a degree
    int32_t mirror = 0;                       // not 0: reaches to -x
    float radius = 0;                         // written by sd_create_wing
    int32_t component = 0, damage_limit = 1;  // the ship builder's
    float mount_z = 0;
    int32_t rotate_first = 1, rotate_last = 1;  // whether it turns before scaling, and after raising
    SDT_wing_mount sub_wings[2] = {};           // from the first middle ring and from the tip
    int32_t unused[19] = {};
};
static_assert(sizeof(SDT_wing_comp) == 256 && offsetof(SDT_wing_comp, radius) == 44 &&
              offsetof(SDT_wing_comp, sub_wings) == 68);

// Reads the eight models "objects/ship_wing1.txt" and so on; the ship builder's start-up does it.
void sd_load_wings();
// Replaces the part by the wing, sub-wings included. 0, or 1 and an entry when there is no such type.
int sd_create_wing(SDT_poly_def& part, SDT_wing_comp& wing);
// Builds one fin or sub-wing at that place, whatever the mount's count, and merges it into the part.
void sd_add_mounted_wing(SDT_poly_def& part, const SDT_wing_mount& mount, int32_t texture, int32_t angle,
                         bool mirror, const MTT_vector& at);

// Texel rectangles of ship skins: faces lying in the first move to the second (sd_remap_face_tex_coords).
constexpr int SD_SHIP_LAYOUTS = 24, SD_FIRST_WING_LAYOUT = 7;
extern const SDT_texel_remap sdsh_tex_layouts[SD_SHIP_LAYOUTS];
