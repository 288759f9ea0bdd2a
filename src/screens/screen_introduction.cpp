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
    sdal_draw_letter();
    UT_TRACE("Finished Drawing Letters");
    UT_TRACE("Flipping Back Buffer");
    d3d_flip_back_buffer();
    UT_TRACE("Backbuffer Flipped");
}

// ---- game over

static constexpr uint32_t WORDS_APPEAR = 60, GAME_ENDS = 300;  // ticks after the end of the player's ship
static constexpr float NEAREST = 40, STEP = 2.5f;              // units in half the picture's height; a tick

bool sc_game_is_over() {
    return hwsh_player().mode == HWSH_DESTROYED && hwsh_player().mode_ticks >= GAME_ENDS;
}

static void draw_words(float factor) {
    const RNT_keep_states keep;
    sdal_prepare_scene({0, 0, -30});
    d3d_clear_depth();  // sea and ground may be nearer than the words
    sdal_draw_game_over(factor);
}

void sc_draw_gameover_text() {
    const HWSHT_ship& player = hwsh_player();
    if (player.mode != HWSH_DESTROYED || player.mode_ticks < WORDS_APPEAR) return;
    const uint32_t left = GAME_ENDS - std::min(player.mode_ticks, GAME_ENDS);
    draw_words(NEAREST + STEP * float(left));
}

void sc_draw_gameover_view() {
    rndd_clip_to_screen();
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_colours(0);
    draw_words(NEAREST);
    d3d_flip_back_buffer();
}
