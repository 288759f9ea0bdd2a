// hw_ship_introduction.h: the ships of the title. They don't fly: each tick puts them before its camera.
//
// One waits behind the camera, arrives in the middle of the view, shows itself, glides to its place and holds
// that. The title (screens/title.h) moves it on from one to the next. Its `land_normal` is that
// place, in the camera's frame.
#pragma once
#include "ships/hw_ship.h"

struct SCINT_camera {
    MTT_vector position;
    int32_t angles[3];
};
extern SCINT_camera scin_title_camera;  // as it stood when the title began
extern float scin_title_distance;       // how much farther from the station than when docked it is now

constexpr uint32_t HWSHIN_GLIDE_TICKS = 100;

void hwshin_introduction(HWSHT_ship& ship);  // the purpose HWSH_INTRODUCTION

// ---- one tick of a mode
void hwshin_intro_wait(HWSHT_ship& ship);
void hwshin_intro_show(HWSHT_ship& ship);  // also places one that arrives
void hwshin_intro_glide(HWSHT_ship& ship);
void hwshin_intro_hold(HWSHT_ship& ship);
