// life_pages.h: what lives on a world, as pages of the body windows of both maps: a list of buttons, and the
// chosen one in the view. There is one preview at a time, whichever window asked for it.
#pragma once
#include "life/animals/animal.h"
#include "life/plants/tree.h"
#include "ui/win.h"

// Fills the empty list and chooses the first tree.
void gl_show_flora_page(WNT_pane& list, int32_t hip, int body);
void gl_choose_plant(WNT_pane& list, int component, int32_t hip, int body);  // other buttons do nothing
constexpr int GL_FIRST_TREE = 50, GL_FIRST_PLANT = 70;                       // their slots in the list

extern VET_vegetation_entry gl_preview_plant;
void gl_draw_plant(int32_t turn);  // into the view that gl_draw_backdrop_planet left

// The same for its animals.
void gl_show_fauna_page(WNT_pane& list, int32_t hip, int body);
void gl_choose_animal(WNT_pane& list, int component, int32_t hip, int body);
constexpr int GL_FIRST_ANIMAL = 30;

extern SDANT_animal_design gl_preview_animal;
void gl_draw_animal(int32_t turn);  // a frame further in its gait
