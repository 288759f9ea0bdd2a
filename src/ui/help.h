// help.h: the help screen, which can be raised over every other one.
#pragma once
#include "ui/win_build.h"
#include "ui/win_util.h"

extern uint8_t hl_help_shown;  // whoever opens the help sets it
extern WNT_win* hl_help_win;

void hl_init();
void hl_draw_help_win();
bool hl_get_user_input();  // whether the help took the mouse; asked first while it is shown

// A 3D view in a pane with its own light and a white material: what previews of ships and weapons start with.
WNT_view hl_prepare_view_port(const WNT_pane& pane, int x, int y);
void hl_set_view_light();  // eye, light and material alone

// ---- topics that show models. They come from the floors above, and are listed after the pages of text.
struct HLT_topic {
    const char* title;
    void (*open)();   // fills the panes of hl_help_win, all but the first
    void (*close)();  // frees what it has loaded; may be null
};
void hl_add_topic(const HLT_topic& topic);
void hl_close_topic();  // each frame without the help; it is opened again when it is next drawn

enum { HL_TOPICS_PANE, HL_TEXT_PANE, HL_PICTURE_PANE, HL_LIST_PANE, HL_VIEW_PANE };
constexpr WNT_box HL_BELOW_TOPICS = {20, 266, 240, 234};  // below the topics
constexpr WNT_box HL_BELOW_MODEL = {280, 330, 474, 170};  // below the model
void hl_set_model_panes(const char* figures, WNT_draw draw, const WNT_box& figures_place = HL_BELOW_TOPICS);
WNT_box hl_det_model_place(const WNT_pane& pane, int x, int y);  // the largest whole view, amid its top
