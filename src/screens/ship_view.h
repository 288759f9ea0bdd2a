// ship_view.h: draws a ship, weapon, asteroid or piece of debris in a window, with buttons and sliders by
// which the player turns it. Dock, scanner, options and designers all use these functions.
//
//     dc_create_ship_view_pane(win, 4, view, DC_WITH_LANDING_GEAR, 20, 20, callback);
//     in the callback:      if (pane == 4) dc_use_view_control(win.panes[4], component, view);
//     in the draw callback: dc_draw_ship_view(pane, x, y, design, view, gear_angle);
#pragma once
#include <cstdint>

#include "ui/win_build.h"
#include "ui/win_util.h"

struct FRRGT_asteroid;
struct HWEXT_debris;
struct SDSHT_ship;

enum : int32_t {     // views of the model; the player chooses one with a button
    DC_VIEW_ROTATE,  // the model turns slowly
    DC_VIEW_3D,      // the player sets the angles with sliders
    DC_VIEW_TOP,
    DC_VIEW_BOTTOM,
    DC_VIEW_SIDE,
    DC_VIEW_FRONT,
    DC_VIEW_REAR,
    DC_VIEWS
};

// How a model is shown. Saved games hold these five numbers.
struct DCT_ship_view {
    int32_t kind = DC_VIEW_ROTATE;                       // DC_VIEW_ROTATE to DC_VIEW_REAR
    int32_t x_angle = 30'000, y_angle = 0, z_angle = 0;  // thousandths of a degree
    int32_t retract_gear = 1;                            // 1: the landing gear is retracted, 0: extended
};
static_assert(sizeof(DCT_ship_view) == 20);

// The angles about x, y and z that each view button sets. This table is for ships. The designers of buildings
// and other models have tables of their own, because those models point in other directions.
constexpr int32_t DC_KEEP = -1;  // in a table of angles: the button doesn't change this angle
using DCT_view_angles = int32_t[DC_VIEWS][3];
extern const DCT_view_angles dc_ship_view_angles;

// ---- the controls
// Slots of these controls in the pane: the first view button, the first slider, and "Retract Landing Gear".
constexpr int DC_FIRST_VIEW_BUTTON = 11, DC_FIRST_ANGLE_SLIDER = 20, DC_LANDING_GEAR_BOX = 30;
constexpr int DC_VIEW_PANE_WIDTH = 290, DC_VIEW_PANE_HEIGHT = 170;
enum DCT_landing_gear { DC_WITHOUT_LANDING_GEAR, DC_WITH_LANDING_GEAR };

// Adds a pane with the view buttons, the sliders and, if wanted, a check box for the landing gear.
WNT_pane& dc_create_ship_view_pane(WNT_win& win, int pane, DCT_ship_view& view, DCT_landing_gear landing_gear,
                                   int x, int y, WNT_callback callback);
// Adds only the view buttons and the sliders, for panes that hold other controls, too. `slider_x` is the
// middle of the sliders.
void dc_add_view_controls(WNT_pane& pane, DCT_ship_view& view, int button_x = 10, int slider_x = 191,
                          int slider_width = 178);
// Marks the button of this view as chosen. Shows the sliders if the view is DC_VIEW_3D, otherwise hides them.
void dc_select_ship_view(WNT_pane& pane, int32_t kind);
// Call this in the pane's callback. `component` is the control that the player has used. If this is a view
// button, sets the kind and the angles of the view.
void dc_use_view_control(WNT_pane& pane, int component, DCT_ship_view& view,
                         const DCT_view_angles& angles = dc_ship_view_angles);

// ---- call these once in each frame in which the model is shown
// Turns the model a little if the view is DC_VIEW_ROTATE. A full turn takes 120 frames.
void dc_turn_view(DCT_ship_view& view);
// Moves the landing gear one step in or out (view.retract_gear): changes `gear_angle`, which is 0 when the
// gear is in. The functions that draw a ship do this, too.
void dc_move_gear(const SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle);
// Draws a ship at this distance from the camera, turned by the view's angles. The caller has set view port
// and light. `gear_angle` is the angle at which the landing gear is drawn: the caller keeps it from frame to
// frame, beginning with 0, and this function moves it by a step. The component with the index `marked` glows,
// -1 for none.
void dc_draw_viewed_ship(SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle, float distance,
                         int marked = -1);
// Draws a piece of debris so large that it nearly fills the view.
void dc_draw_viewed_debris(const HWEXT_debris& debris, int32_t x_angle, int32_t y_angle, int32_t z_angle);
// Draws an asteroid. `room` is the height of the view divided by the height of the asteroid.
void dc_draw_viewed_asteroid(const FRRGT_asteroid& asteroid, float room, int32_t x_angle, int32_t y_angle,
                             int32_t z_angle);

// ---- for the drawing function of a pane. x and y are the pane's corner on the screen.
// Prepares the pane for drawing a model: sets view port, a light at the camera and a white material. Returns
// the view, whose width is 0 if no part of the pane is visible.
WNT_view dc_prepare_view_port(const WNT_pane& pane, int x, int y);
// Draws nebula and stars as a background. Then prepares the pane for drawing a model, as
// dc_prepare_view_port does, and returns the view.
WNT_view dcwp_draw_background(const WNT_pane& pane, int x, int y);
// Does everything for a pane with a ship: draws the background, turns the view, moves the landing gear, and
// draws the ship so large that it fills the view. The component with the index `marked` glows inside green
// brackets, -1 for none.
void dc_draw_ship_view(const WNT_pane& pane, int x, int y, SDSHT_ship& ship, DCT_ship_view& view,
                       int32_t& gear_angle, int marked = -1);
// Draws a model, a row of the Poly Table, so large that it fills this place on the screen. The caller has set
// the light.
void dcwp_draw_weapon(const WNT_box& place, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                      uint16_t model);
// Draws the model of a weapon so that it turns: adds a step to `angle`, which the caller keeps from frame to
// frame.
void dcwp_draw_turning_weapon(const WNT_box& place, int32_t& angle, uint16_t model);
