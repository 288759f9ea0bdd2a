#include "screens/screen_introduction.h"

#include <algorithm>

#include "base/utility.h"
#include "mesh/sys_design_alphabet.h"
#include "render/render.h"
#include "render/sys_design_alphabet_words.h"
#include "ships/hw_ship.h"
#include "ui/render_dd.h"

void sc_draw_initial_view() {
    UT_TRACE("Drawing Initial View");
    UT_TRACE("Drawing Letters");
    sdal_draw_letter();  // draws the whole picture
    UT_TRACE("Finished Drawing Letters");
    UT_TRACE("Flipping Back Buffer");
    d3d_flip_back_buffer();
    UT_TRACE("Backbuffer Flipped");
}

// ---- game over

static constexpr uint32_t WORDS_APPEAR = 60, GAME_ENDS = 300;  // ticks after the player's ship is destroyed
// The words "game over" come nearer to the camera. `half_view` is half the height of the picture at their
// distance. It shrinks by STEP in each tick, until it is NEAREST.
static constexpr float NEAREST = 40, STEP = 2.5f;

bool sc_game_is_over() {
    return hwsh_player().mode == HWSH_DESTROYED && hwsh_player().mode_ticks >= GAME_ENDS;
}

static void draw_words(float half_view) {
    const RNT_restore_states at_end;
    sdal_prepare_scene({0, 0, -30});  // the light is behind the camera
    d3d_clear_depth();                // otherwise sea and ground could hide the words
    sdal_draw_game_over(half_view);
}

void sc_draw_gameover_text() {
    const HWSHT_ship& player = hwsh_player();
    if (player.mode != HWSH_DESTROYED || player.mode_ticks < WORDS_APPEAR) return;
    const uint32_t ticks_left = GAME_ENDS - std::min(player.mode_ticks, GAME_ENDS);
    draw_words(NEAREST + STEP * float(ticks_left));
}

void sc_draw_gameover_view() {
    rndd_clip_to_screen();
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_colours(0);
    draw_words(NEAREST);
    d3d_flip_back_buffer();
}
