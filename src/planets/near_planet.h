// near_planet.h: larger pictures of the two solid planets nearest to the player, painted a few rows a frame.
//
// A map screen borrows the second one for the body that it shows. Bodies are known by their index only:
// whoever replaces the array empties the records that still speak of the old ones.
#pragma once
#include "galaxy/star_system.h"

constexpr int PLNR_PICTURES = 2;

struct PLNRT_near_planet {
    int32_t body = -1;  // index in the system's array, -1 free
    enum { REQUESTED, PAINTING, FINISHED } state = FINISHED;
    bool on_map = false;  // of the bodies that the galactic map or the system editor shows
};
extern PLNRT_near_planet plnr_near_planets[PLNR_PICTURES];

// The body whose ground is painted into slot BM_GROUND, -1 none. The planet surface sets it.
extern int32_t fr_text_planet_id;

// Once a frame, in this order: the next rows of one picture; which bodies should have them. The second takes
// the nearest three bodies of the current system, nearest first, -1 for none.
void plnr_paint_near_planets();
void plnr_update_near_planets(const int32_t nearest[3]);

// For map screens, when a body is chosen or its looks are edited: the second picture starts anew with it.
void plnr_show_on_map(const PLT_planet& body);

void plnr_recreate_near_texts();  // paints both whole, after the size of their textures has changed

// The texture slot to draw the body with: that of a finished picture, else the one given.
int pltx_select_planet_text(const PLT_planet& body, int slot);
