// ground.h: functions for tests and tools that hold the player's ship over a planet's surface, and land it.
// The game must have been started (game.h).
#pragma once
#include <vector>

#include "galaxy/star_system.h"

// A place on a body, in degrees.
struct Ground_place {
    double latitude, longitude;
};
constexpr Ground_place SCENE_GRASSLAND = {32, 94};  // a place on Earth with woods and herds of animals

// Jumps to the body, removes all other ships, and loads the body's surface. Returns null if there is no such
// body or it has no ground.
PLT_planet* scene_enter_ground(int hip, int body);

// Returns the unit vector upwards at this place, in the world.
MTT_vector scene_det_up(const Ground_place& place);
// Puts the ship at rest above this place, looking north and `pitch` degrees down. `altitude` is the height
// above the body's mean radius. The camera looks out of the ship.
void scene_hold_ship(const Ground_place& place, double altitude, double pitch = 0);
// Puts the sun this many degrees above the horizon, to the right of a ship that looks north.
void scene_set_sun(const Ground_place& place, double degrees_high);
// Builds the ground around the ship immediately, without running frames.
void scene_build_ground();
// Returns the height of the ground, or of the sea where that is higher, above the body's mean radius. Moves
// the ship to this place and builds the surface there.
double scene_det_ground_level(const Ground_place& place);

// Holds the ship `height` above the ground, looking `pitch` degrees down, with the sun `sun` degrees above
// the horizon. Builds the surface with everything that stands on it.
void scene_view_ground(const Ground_place& place, double height, double pitch, double sun);
void scene_use_finer_ground();  // as if the player had switched on "Hi-Res Texture"

// ---- a descent, from a height of two planet radii to 100 units. The game runs as usual, frame by frame.
constexpr int SCENE_SMALL_WIDTH = 64, SCENE_SMALL_HEIGHT = 48;
struct Descent_frame {
    double height;  // above the ground
    int faces;      // of the surface
    // The picture without windows, scaled down.
    uint32_t pixels[SCENE_SMALL_HEIGHT][SCENE_SMALL_WIDTH];
};
// Lets the player's ship descend above this place, and returns a record of each frame. From frame to frame,
// the height is multiplied by `keeps`. The sun stands `sun` degrees above the horizon.
std::vector<Descent_frame> scene_descend(const Ground_place& place, double sun, double keeps = 0.99);

// ---- a landing and a take-off. The player's keys start them, and the game runs as usual, frame by frame.
// Holds the ship above this place until the game has built the ground around the ship.
void scene_hover(const Ground_place& place, double height);
// What the game showed when the mode of the player's ship changed.
struct Landing_step {
    int frame, mode, screen_mode, view_mode;
    float altitude;
};
// Presses D to land, waits 100 frames on the ground, and presses U to take off. Returns a step for each
// change of the ship's mode, or nothing if the ship isn't allowed to land.
std::vector<Landing_step> scene_land_and_take_off();
