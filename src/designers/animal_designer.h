// animal_designer.h: screen mode 12: shows an animal in its four motions, and edits one animation.
//
// The animal plays its own animations. The one that is edited is seen in its numbers only; animals play it
// once it is saved under one of their names, from the next start on.
#pragma once
#include "life/animals/animation.h"
#include "ui/win.h"

extern SDANT_animal_design sdan_designer_animal;  // its own: those of planets come and go beside it
extern SDANT_animation sdan_edit_animation;
extern uint32_t sdan_anim_frame;   // 0 to 999: the frame that is edited, and that the animal stands in
extern SDT_frame sdan_edit_frame;  // what the angle controls show
extern WNT_win* sdanwn_windows[2];

void sdan_create_windows();   // start-up
void sdan_update_designer();  // composes an animal, unless there is one of the chosen type
void sdan_draw_animal();
void sdan_draw_design_win();
bool sdan_get_user_input();
