// screen_introduction.h: the pictures before and after a game: the game's name while it loads, and "game
// over".
#pragma once

// Draws the game's name and shows the picture on the screen. Boxes with the progress of loading appear over
// it.
void sc_draw_initial_view();

// ---- after the player's ship is destroyed
// Returns true when the words "game over" have come close to the player. A new game then begins.
bool sc_game_is_over();
void sc_draw_gameover_text();  // draws the words over the scene; they come closer in each tick
void sc_draw_gameover_view();  // draws only the words and shows the picture on the screen
