// animal_designer.h: the animal designer: shows an animal in its four motions, and edits one animation.
//
// The animal plays the animations of the game. The animation that is being edited appears only as numbers,
// the angles of the joints. To see it move, save it under the name of one of the game's animations: animals
// play it from the next start of the game on.
#pragma once
#include "life/animals/animation.h"
#include "ui/win.h"

extern SDANT_animal_design sdan_designer_animal;  // the animal that is shown; it isn't part of the world
extern SDANT_animation sdan_edit_animation;       // the animation that is being edited
extern uint32_t sdan_anim_frame;   // 0 to 999: the frame that is being edited, and that the animal shows
extern SDT_frame sdan_edit_frame;  // copy of the edited frame; the controls for the joints change this copy
extern WNT_win* sdanwn_windows[2];

void sdan_create_windows();   // creates the windows at start-up, and clears the animation
void sdan_update_designer();  // creates an animal of the chosen type, unless it exists already
void sdan_draw_animal();
void sdan_draw_design_win();
bool sdan_get_user_input();
