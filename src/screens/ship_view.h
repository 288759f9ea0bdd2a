// ship_view.h: models that the player looks at in a window: the view buttons and angle sliders that turn
// them, and how a ship or a weapon is drawn there. Dock, scanner, options and designers all use these.
//
//     dc_create_ship_view_pane(win, 4, view, DC_WITH_GEAR_BOX, 20, 20, callback);
//     in the callback:      if (pane == 4) dc_use_view_control(win.panes[4], component, view);
//     in the draw callback: dc_draw_ship_view(pane, x, y, design, view, gear_angle);
#pragma once
#include <cstdint>

#include "ui/win_build.h"
#include "ui/win_util.h"

struct FRRGT_asteroid;
struct HWEXT_debris;
struct SDSHT_ship;

enum : int32_t {
    DC_VIEW_ROTATE,
    DC_VIEW_3D,  // the sliders set the angles
    DC_VIEW_TOP,
    DC_VIEW_BOTTOM,
    DC_VIEW_SIDE,
    DC_VIEW_FRONT,
    DC_VIEW_REAR,
    DC_VIEWS
};

struct DCT_ship_view {  // saved games hold these five words
    int32_t kind = DC_VIEW_ROTATE;
    int32_t x_angle = 30'000, y_angle = 0, z_angle = 0;  // thousandths of a degree
    int32_t retract_gear = 1;
};
static_assert(sizeof(DCT_ship_view) == 20);

// The angles x, y and z that each view button sets. Models that are built along other axes than ships have a
// table of their own.
constexpr int32_t DC_KEEP = -1;  // the angle stays as it is
using DCT_view_angles = int32_t[DC_VIEWS][3];
extern const DCT_view_angles dc_ship_view_angles;

// ---- the controls
constexpr int DC_FIRST_VIEW_BUTTON = 11, DC_FIRST_ANGLE_SLIDER = 20, DC_GEAR_BOX = 30;  // their slots
constexpr int DC_VIEW_PANE_WIDTH = 290, DC_VIEW_PANE_HEIGHT = 170;
enum DCT_gear_box { DC_WITHOUT_GEAR_BOX, DC_WITH_GEAR_BOX };

WNT_pane& dc_create_ship_view_pane(WNT_win& win, int pane, DCT_ship_view& view, DCT_gear_box gear_box, int x,
                                   int y, WNT_callback callback);
// Buttons and sliders alone, in a pane that holds more. The sliders' x is their middle.
void dc_add_view_controls(WNT_pane& pane, DCT_ship_view& view, int button_x = 10, int slider_x = 191,
                          int slider_width = 178);
void dc_select_ship_view(WNT_pane& pane, int32_t kind);  // marks its button; sliders show in 3D only
// For the pane's callback: a view button sets kind and angles.
void dc_use_view_control(WNT_pane& pane, int component, DCT_ship_view& view,
                         const DCT_view_angles& angles = dc_ship_view_angles);

// ---- each frame in which the model is shown
void dc_turn_view(DCT_ship_view& view);  // in ROTATE a turn takes 120 frames
void dc_move_gear(const SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle);  // by a step
// Draws the design in the view and light that are set, at that distance, with the view's angles. The gear
// moves a step as the view's box says; its angle is the caller's, 0 at first. The design keeps its own.
void dc_draw_viewed_ship(SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle, float distance,
                         int marked = -1);
// It fills the view that is set.
void dc_draw_viewed_debris(const HWEXT_debris& debris, int32_t x_angle, int32_t y_angle, int32_t z_angle);
// The view is so many times as wide as it is.
void dc_draw_viewed_asteroid(const FRRGT_asteroid& asteroid, float room, int32_t x_angle, int32_t y_angle,
                             int32_t z_angle);

// ---- in the draw callback of a pane, whose corner is x and y
WNT_view dc_prepare_view_port(const WNT_pane& pane, int x, int y);  // a light at the eye, a white material
WNT_view dcwp_draw_background(const WNT_pane& pane, int x, int y);  // the same, before nebula and stars
// All of it: background, turn, gear and the ship, which fills the view. The marked component glows.
void dc_draw_ship_view(const WNT_pane& pane, int x, int y, SDSHT_ship& ship, DCT_ship_view& view,
                       int32_t& gear_angle, int marked = -1);
// A model of the Poly Table that fills the width of this place on the screen, in the light that is set.
void dcwp_draw_weapon(const WNT_box& place, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                      uint16_t model);
void dcwp_draw_turning_weapon(const WNT_box& place, int32_t& angle, uint16_t model);  // moves the angle on
