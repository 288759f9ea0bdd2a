// advert.h: the advertisement that the screens of stations and cities wear: one of the ships that the system
// sells, turning before the poster of its texture slot. Without "Animated Adverts" the poster shows alone.
#pragma once

void ad_init_ship_advert();    // at each jump, when the system has its designs; takes no random number
void ad_update_ship_advert();  // each frame, before the view; draws only when the last one has shown a screen
void ad_reset_ship_advert();   // the slot gets its poster back: after a change of the mode, and at the end
