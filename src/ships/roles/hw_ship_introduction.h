// hw_ship_introduction.h: the ships that the title screen introduces. They don't fly: in each tick they are
// put in front of the title's camera.
//
// Such a ship waits behind the camera, where nobody sees it, appears in the middle of the view, turns there
// for a while, glides to its final position and stays there. The title's screen (screens/title.h) decides
// when each ship goes on to its next mode.
#pragma once
#include "ships/hw_ship.h"

struct SCINT_camera {
    MTT_vector position;
    int32_t angles[3];  // x, y, z, in thousandths of a degree
};
extern SCINT_camera scin_title_camera;  // where the camera was when the title screen opened
// The title screen shows the station from far away. When the player starts the game, the camera flies to the
// point from which docked players see their station. scin_title_distance is the rest of this way.
extern float scin_title_distance;

constexpr uint32_t HWSHIN_GLIDE_TICKS = 100;  // how long a ship glides to its final position

void hwshin_introduction(HWSHT_ship& ship);  // moves a ship of the title screen by one tick

// ---- one tick of a mode. Each function puts the ship at a position relative to the camera. Ships of the
// title screen never land, so their `land_normal` holds something else: their final position, relative to the
// camera.
void hwshin_intro_wait(HWSHT_ship& ship);  // HWSH_INTRO_WAITING: puts the ship behind the camera
// Modes HWSH_INTRO_SHOWING, HWSH_JUMPING_IN, HWSH_JUMPING_OUT: puts the ship in the middle of the view.
void hwshin_intro_show(HWSHT_ship& ship);
void hwshin_intro_glide(HWSHT_ship& ship);  // HWSH_INTRO_GLIDING: moves the ship towards its final position
void hwshin_intro_hold(HWSHT_ship& ship);   // HWSH_INTRO_HOLDING: puts the ship at its final position
