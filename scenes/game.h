// game.h: the whole game, started without a player.
//
// scenes/ holds the set-up that tests, tools/inspect and tools/benchmark share, so that what is looked at and
// what is measured is what is tested. The game itself includes none of it.
#pragma once

// Start-up as the player gets it, at that size. Set d3d_no_window first where no picture is needed.
void scene_start_game(int width = 1280, int height = 1024);
void scene_run_frames(int count);
