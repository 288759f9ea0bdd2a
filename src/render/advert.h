// advert.h: the advertisement on the screens of stations. It shows one of the ships that are sold in this
// system, turning in front of a poster. If the player has switched off "Animated Adverts", only the poster is
// shown.
#pragma once

// Chooses the ship that is advertised. Call this after each jump, when the ship designs of the new system
// exist. The choice depends only on the star, so the player sees the same ship on every visit.
void ad_init_ship_advert();
// Turns the advertised ship a little and draws its picture again. Call this in each frame before the scene.
// Does nothing if no screen with the advertisement was visible in the last frame.
void ad_update_ship_advert();
// Puts the plain poster, which has no ship in front of it, back on the screens of stations, and frees the
// picture of the ship. Call this when the video mode has changed, and at the end of the program.
void ad_reset_ship_advert();
