// galaxy_edit_win.h: the star-system editor: the galactic map with windows of its own, in which the player
// reshapes a star system (galaxy/galaxy_edit.h). Edits that aren't saved last, whatever else he looks at,
// until he chooses another star there, or jumps.
#pragma once
#include "galaxy/galaxy_edit.h"
#include "ui/win.h"

extern WNT_win *gledwn_system_win, *gledwn_option_win, *gledwn_error_win, *gledwn_menubar_win;

enum { GLEDWN_BUTTON_PANE = 3, GLEDWN_PAGE_PANE = 4 };  // of the system's window
enum {                                                  // slots of the buttons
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

void gledwn_window_init();                    // start-up
void gledwn_draw_edit_win();                  // each frame, after the map
bool gledwn_win_get_user_input();             // whether one of them took the mouse
void gledwn_show_error(const char* message);  // in English

void gledwn_load_planet_system(int star);  // or, when it has edits that aren't saved, shows it again
int gledwn_det_changed_star();             // the one that has such edits; -1 none
void gledwn_select_body(int body);  // shows it large, with its buttons and its first page; 0 is the system

// What follows a change of the records: the models are built anew.
void gled_apply_body();                            // of the selected body's settings
void gledwn_finish_change(GLEDT_refusal refusal);  // of adding or deleting: selects the sun, or tells why not
