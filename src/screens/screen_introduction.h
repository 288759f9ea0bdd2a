// screen_introduction.h: what is shown before and after a game: the loading view and "game over".
#pragma once

void sc_draw_initial_view();  // the title, presented; loading boxes are drawn over it

// ---- after the player's ship is destroyed
bool sc_game_is_over();        // he has seen the words come close: a new game follows
void sc_draw_gameover_text();  // over the scene, coming closer tick by tick
void sc_draw_gameover_view();  // the words alone, presented
