// tree_designer.h: the tree designer: grows trees of any type, and shows their models at all four levels of
// detail.
#pragma once
#include "life/plants/tree.h"
#include "screens/ship_view.h"

extern VET_vegetation_entry vewn_tree;  // the tree that is shown; it isn't part of the world
extern int32_t vewn_level_shown;        // level of detail: 0, the finest, to 3
extern DCT_ship_view vewn_view;
extern WNT_win* vewn_windows[1];

void vewn_create_windows();  // creates the window at start-up
void vewn_create_tree();     // grows a new tree of the chosen type
void ve_draw_vegetation();
void vewn_draw_design_win();
bool vewn_get_user_input();
