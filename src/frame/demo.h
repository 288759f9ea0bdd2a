// demo.h: the demonstration scene, shown in flight until there is a star system to fly in.
//
// To remove it: this file, demo.cpp, and their calls in init.cpp, controls.cpp and screens/screen.cpp.
#pragma once

void demo_init();            // paints its pictures, builds its window
bool demo_get_user_input();  // whether the window took the mouse
void demo_draw_scene();      // the 3D pass
void demo_draw_sprites();    // the 2D pass
void demo_move();            // one tick of its world
