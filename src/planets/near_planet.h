// near_planet.h: detailed textures for the two solid planets nearest to the player. They are painted a few
// rows in each frame. (All other bodies are drawn with a small texture.)
//
// While a map or the system editor is open, the second texture is for the body that is chosen there. The
// records below hold only the index of a body: code that replaces the array of bodies must also reset the
// records.
#pragma once
#include "galaxy/star_system.h"

constexpr int PLNR_PICTURES = 2;  // number of detailed planet textures

struct PLNRT_near_planet {
    int32_t body = -1;  // the body that the texture shows: its index in the array of bodies, -1 for none
    enum { REQUESTED, PAINTING, FINISHED } state = FINISHED;  // REQUESTED: painting hasn't begun
    // true: `body` is an index in gl_planets, the bodies of the galactic map and the system editor.
    // false: `body` is an index in pl_planets, the bodies of the current system.
    bool on_map = false;
};
extern PLNRT_near_planet plnr_near_planets[PLNR_PICTURES];

// The body whose ground is painted into texture slot BM_GROUND, -1 for none. The code in surface/ sets this
// number, and a jump to another star system sets it to -1.
extern int32_t fr_text_planet_id;

// Call these two functions once a frame, in this order. The first paints the next rows of an unfinished
// texture. The second decides which bodies get a texture: `nearest` has the numbers of the three nearest
// planets or moons, the nearest first, -1 for none.
void plnr_paint_near_planets();
void plnr_update_near_planets(const int32_t nearest[3]);

// Starts to paint a detailed texture for the body that the player has chosen on a map or in the system
// editor. Call this also when the body's appearance changes.
void plnr_show_on_map(const PLT_planet& body);

// Paints the detailed textures again, each from the first to the last row. Only tests call this function.
void plnr_recreate_near_texts();

// Returns the texture slot with which a body should be drawn: the slot of its finest finished texture. `slot`
// is the slot of the body's own coarse texture, and is returned if there is no finer texture.
int pltx_select_planet_text(const PLT_planet& body, int slot);
