// screen_camera.h: the camera of the flight view. The renderers, the sound listener and the star streaks read
// it.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct RNT_poly_object;

extern MTT_vector sc_camera_pos;
extern int32_t sc_camera_angles[3];    // about x, y and z, thousandths of a degree
extern MTT_vector sc_camera_view_dir;  // (0, 0, 1) turned by them
extern float sc_camera_speed;          // of the player's ship in the cockpit view, otherwise 0

enum : uint8_t {          // view modes: where it stands. Values above the last one stand for SC_VIEW_OBJECT
    SC_VIEW_COCKPIT = 0,  // or behind the ship, by the player's arcade mode
    SC_VIEW_TO_LIGHT_SPEED = 1,  // the ship passes by in 150 ticks
    SC_VIEW_LIGHT_SPEED = 2,     // the same, and the camera rolls with it
    SC_VIEW_CHASE = 3,
    SC_VIEW_FLY_BY = 4,  // nearer
    SC_VIEW_STILL = 5,
    SC_VIEW_REMOTE = 6,  // around the ship, by the window of the observation camera
    SC_VIEW_DOCKED = 7,
    SC_VIEW_OBJECT = 8,  // where the object is and as it looks
    SC_VIEW_LANDED = 9,
    SC_VIEW_CIRCLING = 10,
};
extern uint8_t sc_view_mode;  // of the flight view
void sc_set_view_mode(uint8_t view_mode);
// Places the camera around an object. The ticks are those that the object has spent in its mode, the size is
// the ship's.
void sc_set_view_camera(uint8_t view_mode, const RNT_poly_object& object, uint32_t ticks, float size);
void sc_look_along(const MTT_vector& direction, const MTT_vector* up);  // turns it where it stands
void sc_set_player_camera();  // around the player's ship, by sc_view_mode

// At the end of its block puts the camera and its view mode back.
struct SCT_keep_camera {
    const MTT_vector position = sc_camera_pos, view_dir = sc_camera_view_dir;
    const int32_t angles[3] = {sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]};
    const float speed = sc_camera_speed;
    const uint8_t view_mode = sc_view_mode;
    ~SCT_keep_camera();
};

// The remote view's controls: which way it looks, and its turn around the object, thousandths of a degree.
extern int32_t scwn_rear_view, scwn_rem_view_angle;

// What the remote view shows, while it is on: the arguments of sc_set_view_camera, under that caption.
extern uint8_t scwn_rem_view_on, scwn_rem_view_mode;
extern const RNT_poly_object* scwn_rem_view_object;
extern uint32_t scwn_rem_view_ticks;
extern float scwn_rem_view_size;
extern const char* scwn_rem_view_caption;
void scwn_end_remote_view(const RNT_poly_object* object);  // switches it off if it shows that one
void scwn_toggle_observation_camera();  // on, around the player's ship; or off, whatever it shows
// Unless it is on already: for as long as the explosion of something of that radius lasts.
void scwn_show_target_destroyed(float radius);
void scwn_age_remote_view();  // a tick of the world
