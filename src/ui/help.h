// help.h: the help window, which can be opened over every screen.
//
// On the left it lists pages of text (help_general.cpp) and topics that show models of ships and weapons.
#pragma once
#include "ui/win_build.h"
#include "ui/win_util.h"

extern uint8_t hl_help_shown;  // 1 while the help is open; set it to open or close the help
extern WNT_win* hl_help_win;

void hl_init();
void hl_draw_help_win();
// Passes the mouse to the help window. Returns true if this window used it. Call this function before the
// screen passes the mouse to its own windows.
bool hl_get_user_input();

// Prepares the graphics device for drawing a model in a pane: view port, light and a white material. For
// previews of ships and weapons.
WNT_view hl_prepare_view_port(const WNT_pane& pane, int x, int y);
void hl_set_view_light();  // camera and light at the origin, and a white material, but no view port

// ---- topics that show models. ui/ may not include the folders that can draw models. So these folders add
// their topics to the help themselves, at start-up.
struct HLT_topic {
    const char* title;
    void (*open)();   // fills panes of hl_help_win, but not the list of titles
    void (*close)();  // frees what open() has loaded; may be null
};
void hl_add_topic(const HLT_topic& topic);
// Closes the open topic, if any. Screens call it in each frame in which the help isn't shown. The topic opens
// again when the help is drawn next.
void hl_close_topic();

enum { HL_TOPICS_PANE, HL_TEXT_PANE, HL_PICTURE_PANE, HL_LIST_PANE, HL_VIEW_PANE };  // panes of hl_help_win
// Free area on the left side of the help window, below the titles.
constexpr WNT_box HL_BELOW_TOPICS = {20, 266, 240, 234};
constexpr WNT_box HL_BELOW_MODEL = {280, 330, 474, 170};  // free place on the right, below the model
// Adds the two panes that all topics have: a text with the model's data, and the model, which `draw` draws.
void hl_set_model_panes(const char* data_text, WNT_draw draw, const WNT_box& text_place = HL_BELOW_TOPICS);
// Returns the area for a turning model: as large as the pane allows, at its top and centred. x and y are the
// position of the pane on the screen.
WNT_box hl_det_model_place(const WNT_pane& pane, int x, int y);
