// screen_introduction.h: the pictures before and after a game: the game's name while it loads, and "game
// over".
#pragma once

// Shows the game's name, its version and the acknowledgements. Boxes with the progress of loading appear over
// this picture.
void sc_draw_initial_view();

// ---- after the player's ship is destroyed
// Returns true when the words "game over" have come close to the player. A new game then begins.
bool sc_game_is_over();
// Draws "game over" over the 3D scene, if the player's ship is destroyed. The words come closer in each tick.
void sc_draw_gameover_text();
void sc_draw_gameover_view();  // shows "game over" on an otherwise black screen
