// advert.h: the advertisement on the screens of stations and cities. It shows one of the ships that are sold
// in this system, turning in front of a poster. If the player has switched off "Animated Adverts", only the
// poster is shown.
#pragma once

// Chooses the ship. Call it after each jump, when the system has its ship designs. Draws no random number.
void ad_init_ship_advert();
// Draws the ship a little further turned. Call it in each frame before the scene. Does nothing if no such
// screen was visible in the last frame.
void ad_update_ship_advert();
// Shows only the poster again. Call it when the video mode has changed, and at the end of the program.
void ad_reset_ship_advert();
