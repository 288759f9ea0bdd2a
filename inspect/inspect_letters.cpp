// inspect_letters.cpp: commands that draw the letters that the game has as 3D models, and the titles that are
// made of them.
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

// Starts only the parts of the game that letters need.
static void start_letters(int width, int height) {
    in_screen_init({width, height, 32}, IN_WINDOW);
    mt_init_tables();
    in_create_poly_defs();
    bm_load_bmp_files();
    wn_init();
    sdal_init_alphabet();
}

// letters FILE.png: draws the models of all letters that the game has for its titles (there is no q, w or x).
int inspect_letters(const Arguments& arguments) {
    start_letters(1'600, 1'000);
    sdal_prepare_scene({0, 0, -30});  // position of the light
    const char* const rows[] = {"abcdefgh", "ijklmnop", "rstuvyz'"};
    // Half the picture's height, and the distance between two rows, in units of the letters' models
    constexpr float HALF_HEIGHT = 55;
    constexpr int ROW_HEIGHT = 32;
    for (int i = 0; i < 3; ++i)
        sdal_draw_word(rows[i], 0, (i - 1) * ROW_HEIGHT, HALF_HEIGHT / in_view_tangent);
    return save_picture(arguments[0]);
}

// title WIDTH HEIGHT FILE.png [FACTOR | line | shader]: draws the picture that is shown while the game loads.
// With FACTOR, draws "game over" instead: the larger the number, the smaller the letters. With "line" or
// "shader", draws one of the two titles that the game doesn't use.
int inspect_title(const Arguments& arguments) {
    start_letters(atoi(arguments[0].c_str()), atoi(arguments[1].c_str()));
    if (arguments.size() == 3) {
        sc_draw_initial_view();
    } else if (arguments[3] == "line" || arguments[3] == "shader") {
        sh_load_shaders();
        sdal_draw_letter(arguments[3] == "line" ? SDAL_LINE_TITLE : SDAL_SHADER_TITLE);
    } else {
        sdal_prepare_scene({0, 0, -30});  // position of the light
        sdal_draw_game_over(float(atof(arguments[3].c_str())));
    }
    return save_picture(arguments[2]);
}
