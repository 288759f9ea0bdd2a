// ground.h: the player's ship over the surface of a planet. The game must have been started (game.h).
#pragma once
#include <vector>

#include "galaxy/star_system.h"

// Degrees in the body's own frame.
struct Ground_place {
    double latitude, longitude;
};
constexpr Ground_place SCENE_GRASSLAND = {32, 94};  // on Earth, with woods and herds

// Jumps to the body, with the player alone in its system, and loads its surface. Null when there is no such
// body, or it has no ground.
PLT_planet* scene_enter_ground(int hip, int body);

MTT_vector scene_det_up(const Ground_place& place);  // unit vector, in the world
// Holds the ship so far above the radius, still, looking north and so many degrees down. The camera is his.
void scene_hold_ship(const Ground_place& place, double altitude, double pitch = 0);
void scene_set_sun(const Ground_place& place, double degrees_high);  // due right of the ship
void scene_build_ground();  // steps the machine alone, until a cycle that begins here is shown
// Above the radius: the finest ground, or the sea where that is higher. Leaves the ship there, and a surface.
double scene_det_ground_level(const Ground_place& place);

// All of these: the ship is so far above that level, and all that stands on the ground is made.
void scene_view_ground(const Ground_place& place, double height, double pitch, double sun);
void scene_use_window_pictures();  // as if the player had ticked "Hi-Res Texture"

// ---- the fall from two radii up to 100 above the ground, in real frames
constexpr int SCENE_SMALL_WIDTH = 64, SCENE_SMALL_HEIGHT = 48;
struct Descent_frame {
    double height;
    int faces;
    uint32_t pixels[SCENE_SMALL_HEIGHT][SCENE_SMALL_WIDTH];  // means of the picture's, without windows
};
// From frame to frame the ship keeps that share of its height.
std::vector<Descent_frame> scene_descend(const Ground_place& place, double sun, double keeps = 0.99);

// ---- a landing and a take-off, in real frames and by the player's keys
void scene_hover(const Ground_place& place, double height);  // until a cycle that begins there is shown
struct Landing_step {
    int frame, mode, screen_mode, view_mode;
    float altitude;
};
// Presses D, and U 100 frames after the ship has landed. A step for each change of its mode; none when it may
// not land.
std::vector<Landing_step> scene_land_and_take_off();
