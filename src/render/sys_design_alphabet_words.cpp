#include "render/sys_design_alphabet_words.h"

#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "mesh/sys_design_alphabet.h"
#include "render/render.h"
#include "ui/language.h"
#include "ui/render_dd.h"

int sdal_layout_word(const char* text, MTT_vector positions[SDAL_LONGEST_WORD], double x, double y) {
    const size_t length = strlen(text);
    if (length > SDAL_LONGEST_WORD) {
        UT_ERROR("A word of %zu characters is too long", length);
        return 0;
    }
    double pen = 0;  // x at which the next letter begins
    for (size_t i = 0; i < length; ++i) {
        const INT_d3d_poly_def* letter = sp_find_model(sdal_letter_table[uint8_t(text[i])]);
        // The field `radius` of a letter's model holds the width that the letter takes up in a word.
        const double width = letter ? letter->radius : text[i] == ' ' ? sdal_half_width : 0;
        positions[i] = {float(pen + width / 2), float(y), 0};
        pen += width;
    }
    // The word now begins at x = 0, and `pen` is its whole width. Move the middle of the word to x.
    for (size_t i = 0; i < length; ++i) positions[i].x = float(positions[i].x + x - pen / 2);
    return int(length);
}

void sdal_prepare_scene(const MTT_vector& light_position) {
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    rn_set_plain_material();
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x808080);
    d3d_set_light(d3d_make_point_light(light_position, 1, 1));
    d3d_enable_light(true);
}

void sdal_draw_word(const char* text, double x, double y, float depth) {
    MTT_vector positions[SDAL_LONGEST_WORD];
    const int length = sdal_layout_word(text, positions, x, y);
    RNT_poly_object letter;
    letter.address = D3D_ADDRESS_MIRROR;  // keeps the texture's right edge from showing at its left edge
    for (int i = 0; i < length; ++i) {
        letter.model = sdal_letter_table[uint8_t(text[i])];
        letter.position = {positions[i].x, positions[i].y, depth};
        rn_render_poly(letter);
    }
}

// At the distance of the words, the picture is 2 x half_view units high.
static void draw_two_rows(const char* upper, const char* lower, float half_view) {
    constexpr double ROW = 1.2 * sdal_half_height;  // distance of each row from the middle of the picture
    const float depth = half_view / in_view_tangent;
    sdal_draw_word(upper, 0, -ROW, depth);
    sdal_draw_word(lower, 0, ROW, depth);
}

static void draw_centred_text(const char* text, int y) {
    rndd_draw_text(text, op_window_options.text, d3d_screen_width / 2 - int(strlen(text)) * wn_char_width / 2,
                   y);
}

// ---- the title

static void draw_title_words(SDALT_title title, const D3DT_view_port& port) {
    // The light stands 30 units behind the camera and a little to the left, so that the raised edges of the
    // letters stand out.
    constexpr int32_t LIGHT_ANGLE = 5'000;  // thousandths of a degree
    MTT_vector light_position = {0, 0, -30};
    mt_rotate_point(light_position, 0, LIGHT_ANGLE, 0);
    light_position.x *= 2;  // farther to the left: now about 10 degrees away from the z axis
    sdal_prepare_scene(light_position);
    d3d_set_view_port(port);
    d3d_clear_picture(0);
    // Half the height of the picture, in the units of the letters: the larger, the smaller the words appear
    constexpr float ONE_ROW_VIEW = 60, TWO_ROWS_VIEW = 40;
    if (title == SDAL_LINE_TITLE) return sdal_draw_word("corvane", 0, 0, ONE_ROW_VIEW / in_view_tangent);
    const RNT_restore_states at_end;
    if (title == SDAL_SHADER_TITLE) {
        d3d_set_vertex_shader(sh_shader(SH_LETTER_VS));
        d3d_set_pixel_shader(sh_shader(SH_LETTER_PS));
    }
    draw_two_rows("cor", "vane", TWO_ROWS_VIEW);
}

// Draws the texture so that it fills the view port.
static void draw_texture(D3DT_texture* texture) {
    // At the distance 1, the camera sees this far to either side, and up and down.
    const float x = IN_TAN30, y = in_view_tangent;
    // Position, normal, texture coordinates
    const D3DT_vertex corners[] = {{-x, -y, 1, 0, 0, -1, 0, 0},
                                   {-x, y, 1, 0, 0, -1, 0, 1},
                                   {x, y, 1, 0, 0, -1, 1, 1},
                                   {x, -y, 1, 0, 0, -1, 1, 0}};
    D3DT_matrix world;
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_texture(0, texture);
    d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, corners, 4);
}

// For smooth edges, draws the letters twice as large and then makes them smaller. Does this for one tile of
// the screen after the other, because allocating a picture of four times the screen's size would delay the
// start.
static void draw_smooth_title_words(SDALT_title title) {
    constexpr int TILE = 256;  // pixels on the screen
    const int width = d3d_screen_width, height = d3d_screen_height;
    D3DT_texture* large = d3d_create_texture(2 * TILE, 2 * TILE, D3D_TEXTURE_TARGET);
    for (int y = 0; y < height; y += TILE)
        for (int x = 0; x < width; x += TILE) {
            d3d_set_target(large);
            // Draw the whole title at twice its size, shifted so that only this tile lies in the texture.
            draw_title_words(title, {-2 * x, -2 * y, 2 * width, 2 * height});
            d3d_set_target(nullptr);
            d3d_set_view_port({x, y, TILE, TILE});
            draw_texture(large);
        }
    d3d_release_texture(large);
    d3d_set_view_port({0, 0, width, height});
}

void sdal_draw_letter(SDALT_title title) {
    const RNT_restore_states at_end;
    rndd_clip_to_screen();
    draw_smooth_title_words(title);
    // On a small screen the two lines of text stand lower, to leave room for the title's letters.
    const int y = std::max(d3d_screen_height - 140, d3d_screen_height * 79 / 100);
    draw_centred_text(ln_text("Stars: the Hipparcos catalogue, ESA 1997"), y);
    draw_centred_text(ln_text("Made with SDL, OpenAL Soft, FluidSynth and Vorbis"), y + wn_char_height);
    rndd_draw_text("V1.0", op_window_options.text, 10, 20);
}

void sdal_draw_game_over(float half_view) {
    draw_two_rows("game", "over", half_view);
}
