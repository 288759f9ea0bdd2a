// life_pages.h: the pages with the plants and animals of a body, for windows of the galactic map and the
// solar-system map. A page is a list of buttons. Beside it the chosen plant or animal turns. The maps share
// this plant or animal: each shows what the player has chosen last.
#pragma once
#include "life/animals/animal.h"
#include "life/plants/tree.h"
#include "ui/win.h"

// Fills an empty pane with buttons for the body's trees and small plants, and chooses the first tree. `hip`
// is the Hipparcos number of the star, `body` the body number.
void gl_show_flora_page(WNT_pane& list, int32_t hip, int body);
// Call this when a button of this pane has been pressed: builds the button's tree or plant, which
// gl_draw_plant then draws. `component` is the button's slot. Buttons for anything else are ignored.
void gl_choose_plant(WNT_pane& list, int component, int32_t hip, int body);
// Slot of the first button for trees, and slot of the first button for small plants.
constexpr int GL_FIRST_TREE = 50, GL_FIRST_PLANT = 70;

extern VET_vegetation_entry gl_preview_plant;  // the chosen plant
// Draws the chosen plant, turned by this angle, in front of the body that gl_draw_backdrop_planet has drawn.
void gl_draw_plant(int32_t turn);

// ---- animals
// Fills an empty pane with buttons for the body's animals, and chooses the first animal.
void gl_show_fauna_page(WNT_pane& list, int32_t hip, int body);
// Call this when a button of this pane has been pressed: builds the button's animal, which gl_draw_animal
// then draws.
void gl_choose_animal(WNT_pane& list, int component, int32_t hip, int body);
constexpr int GL_FIRST_ANIMAL = 30;  // slot of the first button for animals

extern SDANT_animal_design gl_preview_animal;  // the chosen animal
void gl_draw_animal(int32_t turn);             // also moves the animal: it walks, runs or flies on the spot
