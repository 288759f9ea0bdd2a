// letters FILE.png: every solid letter. title WIDTH HEIGHT FILE.png [FACTOR | line | shader]: the loading
// view in a picture of that size, "game over" at that factor, or one of the spare titles.
#include <cstdlib>

#include "device/picture/bmp.h"
#include "device/picture/d3d_lib.h"
#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "inspect.h"
#include "mesh/poly_def.h"
#include "mesh/sys_design_alphabet.h"
#include "render/sys_design_alphabet_words.h"
#include "screens/screen_introduction.h"
#include "ui/win.h"

static void start_letters(int width, int height) {
    in_screen_init({width, height, 32}, IN_WINDOW);
    mt_init_tables();
    in_create_poly_defs();
    bm_load_bmp_files();
    wn_init();
    sdal_init_alphabet();
}

int inspect_letters(const Words& arguments) {
    start_letters(1'600, 1'000);
    sdal_prepare_scene({0, 0, -30});
    const char* const rows[] = {"abcdefgh", "ijklmnop", "rstuvyz'"};
    constexpr float HALF_HEIGHT = 55;  // of the picture, in the letters' units
    for (int i = 0; i < 3; ++i) sdal_draw_word(rows[i], 0, (i - 1) * 32, HALF_HEIGHT / in_view_tangent);
    return save_picture(arguments[0]);
}

int inspect_title(const Words& arguments) {
    start_letters(atoi(arguments[0].c_str()), atoi(arguments[1].c_str()));
    if (arguments.size() == 3) {
        sc_draw_initial_view();
    } else if (arguments[3] == "line" || arguments[3] == "shader") {
        sh_load_shaders();
        sdal_draw_letter(arguments[3] == "line" ? SDAL_LINE_TITLE : SDAL_SHADER_TITLE);
    } else {
        sdal_prepare_scene({0, 0, -30});
        sdal_draw_game_over(float(atof(arguments[3].c_str())));
    }
    return save_picture(arguments[2]);
}
