// cylinder_win.h: the window "CYLINDER COMPONENT": a profile, and the settings that would turn it into a
// solid. It shows the profile; the solid isn't built.
#pragma once
#include "mesh/cylinder.h"
#include "ui/win.h"

struct SDWNT_cyl_design {
    SDT_cyl_comp component;
    SDT_cyl_profile row;
    SDT_poly_def profile;  // of its vertices y is the height and z the length, both 0 or less
};
extern SDWNT_cyl_design sdwn_cyl_design;

void sdwn_create_cyl_comp_win(WNT_win& win);  // hidden, with an empty design
// The controls of sizes, turns and bends, in slots 6 to 47; the ship designer has them too. The first of them
// stands at that y.
void sdwn_add_shape_comps(WNT_pane& pane, SDT_cyl_comp& cylinder, int top);
