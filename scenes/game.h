// game.h: starts the whole game without a person who plays it, and puts the player's ship where it is needed.
//
// The functions in scenes/ are shared by tests, tools/inspect and tools/benchmark, so that all three look at
// the same situations of the game. The game itself includes none of them. Begin here; stage.h places ships by
// lines of text, pilot.h plays with keys and mouse.
#pragma once
#include <functional>

struct HWSHT_ship;
struct MTT_vector;
struct PLT_planet;

// Starts the game with a picture of this size. The player begins docked; this game and all later ones leave
// out the title screen. If no picture is needed, set d3d_no_window first.
void scene_start_game(int width = 1280, int height = 1024);
void scene_run_frames(int count);
extern void (*scene_watch_frame)();  // scene_run_frames calls this after each frame, unless it is null
void scene_remove_other_ships();     // leaves only the player's ship, and lets no new ships come

// Shows the view from the cockpit, lists all possible targets again, and finds out which body the ship is
// near. Call this after moving the player's ship to another place.
void scene_take_the_controls();
// Takes the player's ship out of its dock, if it is in one, and lets it stand still in free flight near a
// body of the current system (in Sol's system, body 3 is Earth), 4 radii from the body's centre. The body
// lies ahead, towards -x. The world's origin moves to the ship.
HWSHT_ship& scene_fly_beside(int body = 3);
// Puts the player's ship at rest at this position. `ahead` is the direction of its nose, `belly` that of its
// underside. The camera looks out of the ship.
void scene_place_ship(const MTT_vector& position, const MTT_vector& ahead, const MTT_vector& belly);
// Moves all bodies so that this body is at the origin of the world, because positions are exact only near the
// origin.
void scene_move_to_origin(const PLT_planet& body);

// ---- drawing and timing

void scene_draw_world();        // draws the 3D scene as the camera sees it, without windows
void scene_wait_for_drawing();  // waits until the graphics card has drawn everything
void scene_finish_world();      // draws the scene and waits for it

double scene_time(const std::function<void()>& work);  // returns how many milliseconds `work` takes
