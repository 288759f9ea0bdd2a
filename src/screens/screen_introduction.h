// screen_introduction.h: the pictures before and after a game: the game's name while it loads, and "game
// over".
#pragma once

// Shows the game's name on an otherwise empty screen. Boxes with the progress of loading appear over this
// picture.
void sc_draw_initial_view();

// ---- after the player's ship is destroyed
// Returns true when the words "game over" have come close to the player. A new game then begins.
bool sc_game_is_over();
void sc_draw_gameover_text();  // draws "game over" over the 3D scene; the words come closer in each tick
void sc_draw_gameover_view();  // shows "game over" on an otherwise black screen
