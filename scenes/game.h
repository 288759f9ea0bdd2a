// game.h: the whole game, started without a player.
//
// scenes/ holds the set-up that tests, tools/inspect and tools/benchmark share, so that what is looked at and
// what is measured is what is tested. The game itself includes none of it. Begin here; stage.h sets ships by
// lines of text, pilot.h plays with keys and mouse.
#pragma once
#include <functional>

struct HWSHT_ship;
struct MTT_vector;

// Start-up at that size, docked: this game and all later ones begin without the title. Set d3d_no_window
// first where no picture is needed.
void scene_start_game(int width = 1280, int height = 1024);
void scene_run_frames(int count);
extern void (*scene_watch_frame)();  // called after each of these, unless it is null
void scene_remove_other_ships();     // all but the player's, and no incident brings new ones

void scene_take_the_controls();  // after his ship was put somewhere: he flies it from its cockpit

// Wherever the player is, docked too: he now stands still in free flight, in his cockpit, at the origin, 4
// radii from that body of the current system, which lies ahead of him towards -x. Sol's body 3 is Earth.
HWSHT_ship& scene_fly_beside(int body = 3);
// His ship stands still there, its nose and belly along those directions. The camera is his.
void scene_place_ship(const MTT_vector& position, const MTT_vector& ahead, const MTT_vector& belly);

// ---- drawing and timing
void scene_draw_world();        // the 3D pass from where the camera is, without windows
void scene_wait_for_drawing();  // until the device has done all that it was given
void scene_finish_world();      // both

double scene_time(const std::function<void()>& work);  // milliseconds that it takes
