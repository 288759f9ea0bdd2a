// cylinder_win.h: the cylinder designer, the window "CYLINDER COMPONENT". In this window the player edits a
// profile and the settings for a solid of that profile. The window draws only the profile, not the solid.
#pragma once
#include "mesh/cylinder.h"
#include "ui/win.h"

struct SDWNT_cyl_design {
    SDT_cyl_comp component;  // sizes and angles of the solid
    SDT_cyl_profile row;     // the settings that sd_cyl_profile_table has for each profile
    SDT_poly_def profile;    // the profile's points; y is the height, z the length, both 0 or negative
};
extern SDWNT_cyl_design sdwn_cyl_design;

void sdwn_create_cyl_comp_win(WNT_win& win);  // builds the window, hidden, and empties the design
// Adds the controls for sizes, turns and bends of a cylinder to a pane, in slots 6 to 47. The ship designer
// uses them, too. `top` is the y position of the check boxes "SUPPRESS DISTORTION"; the other controls have
// fixed places.
void sdwn_add_shape_comps(WNT_pane& pane, SDT_cyl_comp& cylinder, int top);
