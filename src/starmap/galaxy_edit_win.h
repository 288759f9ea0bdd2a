// galaxy_edit_win.h: the windows of the system editor. It shows the galactic map, and a window in which the
// player changes the bodies of a star system (galaxy/galaxy_edit.h). Unsaved changes last until the player
// chooses another star in the editor, or jumps.
#pragma once
#include "galaxy/galaxy_edit.h"
#include "ui/win.h"

extern WNT_win *gledwn_system_win, *gledwn_option_win, *gledwn_error_win, *gledwn_menubar_win;

enum { GLEDWN_BUTTON_PANE = 3, GLEDWN_PAGE_PANE = 4 };  // panes of the window with the system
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

void gledwn_window_init();                    // start-up: creates the windows
void gledwn_draw_edit_win();                  // once a frame, after the map: draws the windows
bool gledwn_win_get_user_input();             // passes the mouse to the windows; returns true if one used it
void gledwn_show_error(const char* message);  // takes an English text

// Shows the system of this star. If it has unsaved changes, these are kept; otherwise the system is made
// again.
void gledwn_load_planet_system(int star);
int gledwn_det_changed_star();  // returns the star whose system has unsaved changes, or -1
// Selects a body: shows it enlarged, with its buttons and its first page. Body 0, the sun, stands for the
// whole system.
void gledwn_select_body(int body);

// ---- call these after changing the records of the system: they build the models again
void gled_apply_body();  // after a change of the selected body
// After a body was added or deleted. Selects the sun or, if the change was refused, shows the reason.
void gledwn_finish_change(GLEDT_refusal refusal);
