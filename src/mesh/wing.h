// wing.h: builds wings and fins from eight small models.
//
// Ship files contain SDT_wing_comp and SDT_wing_mount byte for byte, so their layout must not change. Assign
// {} to get the defaults.
#pragma once
#include <cstddef>

#include "mesh/sys_design.h"
#include "mesh/vertices.h"

constexpr int SD_WING_TYPES = 8;

struct SDT_wing_mount {  // fins on a cylinder, or smaller wings on a wing
    int32_t count;       // number of fins: 0 none, 1 one, any other number a pair
    // Material of the fin or wing. 0: the material of its model. Greater numbers stand for rows of
    // sdsh_tex_layouts: 1 for the row SD_FIRST_WING_LAYOUT, 2 for the next, and so on.
    int32_t remap_row;
    int32_t remap_table;            // always 0
    int32_t wing_type;              // which wing model, 0 to 7
    float span, chord;              // length from the root to the tip, and width
    float middle_raise, tip_raise;  // added to y in the middle and at the tip
    int32_t angle;                  // turns the fin or wing about z
    // Position. For a fin: from the origin of the cylinder that carries it. For a smaller wing: from the
    // vertex of the larger wing at which it is attached.
    float x, y, z;
    int32_t unused[2];
};
static_assert(sizeof(SDT_wing_mount) == 56);

struct SDT_wing_comp {
    int32_t texture = 0;                      // slot in bm_textures
    float x = 0, y = 0, z = 0;                // position in the ship; used by the ship builder only
    int32_t wing_type = 0;                    // type of wing, 0 to 7
    float span = 0;                           // length from the root to the tip, along x
    float chord = 0;                          // width along z; the thickness (y) is scaled with it
    float middle_raise = 0, tip_raise = 0;    // added to y in the middle and at the tip of the wing
    int32_t angle = 0;                        // turns the wing about z, thousandths of a degree
    int32_t mirror = 0;                       // not 0: the wing points towards -x instead of +x
    float radius = 0;                         // result: greatest distance of a vertex from the origin
    int32_t component = 0, damage_limit = 1;  // used by the ship builder only
    float mount_z = 0;  // shift along z from the wing's usual place in a ship; used by the ship builder only
    int32_t rotate_first = 1;  // 1: the wing is turned by `angle` before it is scaled
    // 1: the wing is turned by `angle` after its middle and tip have been raised (middle_raise, tip_raise).
    // If rotate_first is 1, too, the wing is turned by `angle` twice.
    int32_t rotate_last = 1;
    SDT_wing_mount sub_wings[2] = {};  // smaller wings on this wing: in its middle, and at its tip
    int32_t unused[19] = {};
};
static_assert(sizeof(SDT_wing_comp) == 256 && offsetof(SDT_wing_comp, radius) == 44 &&
              offsetof(SDT_wing_comp, sub_wings) == 68);

// Reads the eight models "objects/ship_wing1.txt" and so on. The ship builder calls this at start-up.
void sd_load_wings();
// Builds the wing and its smaller wings in `part`, replacing its content. Returns 1 after logging an error if
// there is no such wing type, otherwise 0.
int sd_create_wing(SDT_poly_def& part, SDT_wing_comp& wing);
// Builds one fin or smaller wing at this position and adds it to the part: always one, whatever mount.count
// is, and turned by `angle` in place of mount.angle. With `mirror` it points towards -x.
void sd_add_mounted_wing(SDT_poly_def& part, const SDT_wing_mount& mount, int32_t texture, int32_t angle,
                         bool mirror, const MTT_vector& at);

// Each row of this table changes the material of faces. A ship's texture has a rectangle for each material,
// and the row moves texture coordinates from one rectangle to another (sd_remap_face_tex_coords).
constexpr int SD_SHIP_LAYOUTS = 24;
constexpr int SD_FIRST_WING_LAYOUT = 7;  // the rows before are for canopies
extern const SDT_texel_remap sdsh_tex_layouts[SD_SHIP_LAYOUTS];
