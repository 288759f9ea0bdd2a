// screen_camera.h: the camera of the flight view. The renderers read it, and sounds are heard from where it
// stands.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct RNT_poly_object;

extern MTT_vector sc_camera_pos;
extern int32_t sc_camera_angles[3];    // about x, y and z, thousandths of a degree
extern MTT_vector sc_camera_view_dir;  // unit vector in which the camera looks
extern float sc_camera_speed;          // speed of the player's ship in the cockpit view, otherwise 0

// View modes: where the camera stands. Values above the last view mode mean SC_VIEW_OBJECT.
enum : uint8_t {
    SC_VIEW_COCKPIT = 0,         // in the cockpit, which isn't drawn; in the arcade mode behind the ship
    SC_VIEW_TO_LIGHT_SPEED = 1,  // above the ship's path: the ship passes under the camera in 150 ticks
    SC_VIEW_LIGHT_SPEED = 2,     // also above the path; the camera rolls to show the ship upright
    SC_VIEW_CHASE = 3,           // above the player's ship: for the remote view "Target Destroyed"
    SC_VIEW_FLY_BY = 4,          // above and to the left of the ship's path: the ship flies past in 150 ticks
    SC_VIEW_STILL = 5,           // the camera doesn't move
    SC_VIEW_REMOTE = 6,          // around the ship, turned by the controls of the observation camera's window
    SC_VIEW_DOCKED = 7,          // outside the station, on the side of the ship's bay
    SC_VIEW_OBJECT = 8,          // at the position of an object, and looks where the object points
    SC_VIEW_LANDED = 9,
    SC_VIEW_CIRCLING = 10,  // flies around the ship
};
extern uint8_t sc_view_mode;  // the flight view's mode
void sc_set_view_mode(uint8_t view_mode);
// Places the camera at or around an object. `ticks` is the time since this view began or, for the player's
// own view, since the present mode of the player's ship began. `size` is the radius of the object.
void sc_set_view_camera(uint8_t view_mode, const RNT_poly_object& object, uint32_t ticks, float size);
// Turns the camera into this direction without moving it. `down` is what lies towards the lower edge of the
// picture; if it is null, the camera doesn't roll.
void sc_look_along(const MTT_vector& direction, const MTT_vector* down);
void sc_set_player_camera();  // places the camera at the player's ship, as sc_view_mode says

// Remembers the camera and its view mode, and restores them at the end of the block in which it is declared.
struct SCT_keep_camera {
    const MTT_vector position = sc_camera_pos, view_dir = sc_camera_view_dir;
    const int32_t angles[3] = {sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]};
    const float speed = sc_camera_speed;
    const uint8_t view_mode = sc_view_mode;
    ~SCT_keep_camera();
};

// ---- the remote view: a window with a second picture of the player's ship, or with a view from it
extern int32_t scwn_rear_view;       // 1: the camera looks back
extern int32_t scwn_rem_view_angle;  // turn of the camera around the object, thousandths of a degree
extern uint8_t scwn_rem_view_on;     // 1: the window of the remote view is open
// Arguments with which sc_set_view_camera places the camera of the remote view
extern uint8_t scwn_rem_view_mode;
extern const RNT_poly_object* scwn_rem_view_object;
extern uint32_t scwn_rem_view_ticks;
extern float scwn_rem_view_size;
extern const char* scwn_rem_view_caption;
void scwn_end_remote_view(const RNT_poly_object* object);  // closes the remote view if it shows this object
// If the remote view is closed, opens it and shows the player's ship. Otherwise closes it.
void scwn_toggle_observation_camera();
// Opens the remote view with the caption "Target Destroyed". It shows the player's ship, not the target, and
// scwn_age_remote_view closes it when the explosion is over. `radius` has no effect. Does nothing if the
// remote view is open already.
void scwn_show_target_destroyed(float radius);
void scwn_age_remote_view();  // called in each tick: closes the remote view after an explosion
