// tree_designer.h: screen mode 5: grows trees of any type and shows each of their levels of detail.
#pragma once
#include "life/plants/tree.h"
#include "screens/ship_view.h"

extern VET_vegetation_entry vewn_tree;  // its own: those of planets come and go beside it
extern int32_t vewn_level_shown;        // 0, the finest, to 3
extern DCT_ship_view vewn_view;
extern WNT_win* vewn_windows[1];

void vewn_create_windows();  // start-up
void vewn_create_tree();     // another one of the chosen type
void ve_draw_vegetation();
void vewn_draw_design_win();
bool vewn_get_user_input();
