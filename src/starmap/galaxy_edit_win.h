// galaxy_edit_win.h: the windows of the system editor. It shows the galactic map, and a window in which the
// player changes the bodies of a star system (galaxy/galaxy_edit.h). Unsaved changes last until the player
// chooses another star in the editor, or jumps.
#pragma once
#include "galaxy/galaxy_edit.h"
#include "ui/win.h"

extern WNT_win *gledwn_system_win, *gledwn_option_win, *gledwn_error_win, *gledwn_menubar_win;

enum { GLEDWN_BUTTON_PANE = 3, GLEDWN_PAGE_PANE = 4 };  // panes of gledwn_system_win
enum {                                                  // slots of the buttons in GLEDWN_BUTTON_PANE
    GLEDWN_SAVE = 5,
    GLEDWN_DELETE = 10,
    GLEDWN_DETAILS = 20,
    GLEDWN_RING,
    GLEDWN_TEXTURE,
    GLEDWN_ATMOSPHERE,
    GLEDWN_ADD_MOON,
    GLEDWN_ADD_PLANET,
    GLEDWN_NEBULA,
    GLEDWN_DESCRIPTION,
    GLEDWN_ROTATE = 60,
    GLEDWN_ANGLE,
};

void gledwn_window_init();         // start-up: creates the windows
void gledwn_draw_edit_win();       // once a frame, after the map: draws the windows
bool gledwn_win_get_user_input();  // passes the mouse to the windows; returns true if a window used it
void gledwn_show_error(const char* message);  // takes an English text

// Shows the system of this star. If the player has changed this system and not saved it, keeps the changes.
// Otherwise makes the system again.
void gledwn_load_planet_system(int star);
// Returns the star whose system has unsaved changes, or -1. Also changes gl_planets, which the editor and the
// galactic map share: afterwards it holds the editor's system.
int gledwn_det_changed_star();
// Selects a body: shows it enlarged, with the buttons of its pages, and opens the page "Details" or, for the
// sun, "Description". The pages of body 0, the sun, are for the whole system.
void gledwn_select_body(int body);

// ---- after a change of the records in gl_planets
// Builds all models of the system again. Call this after the selected body has been changed.
void gled_apply_body();
// Call this with the result of adding or deleting a body. If `refusal` is null, the body was added or
// deleted: builds all models of the system again and selects the sun. Otherwise `refusal` is a text that says
// why not, and is shown to the player.
void gledwn_finish_change(GLEDT_refusal refusal);
