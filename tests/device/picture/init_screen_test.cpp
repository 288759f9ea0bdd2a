#include "device/picture/init_screen.h"

#include "base/options.h"
#include "support/picture.h"

struct init_screen : Picture {};

TEST_F(init_screen, focal_length_and_centre_follow_a_change_of_the_screen_mode) {
    // The picture shows 30 degrees to either side, so its focal length is half its width / tan 30 degrees.
    // Its centre is at (width - 1) / 2 and height / 2.
    const struct {
        D3DT_mode mode;
        int focal_length, centre_x, centre_y;
        float tangent;
    } cases[] = {{{1280, 1024, 32}, 1109, 639, 512, 512 / 1109.0f},
                 {{1024, 768, 32}, 887, 511, 384, 384 / 887.0f}};
    for (const auto& c : cases) {
        in_screen_init(c.mode, IN_WINDOW);
        EXPECT_EQ(in_focal_length, c.focal_length);
        EXPECT_EQ(in_centre_x, c.centre_x);
        EXPECT_EQ(in_centre_y, c.centre_y);
        EXPECT_FLOAT_EQ(in_view_tangent, c.tangent);
        // Computes from the focal length how large a wall must be to fill 99 % of the picture's width and
        // height, and draws it. Half a per cent then stays free at each edge.
        d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
        d3d_clear_picture(0);
        d3d_set_proj_transform();
        d3d_set_render_state(D3D_LIGHTING, 0);
        const float x = 10 * 0.99f * in_half_width / in_focal_length, y = 10 * 0.99f * in_view_tangent;
        const D3DT_vertex wall[4] = {{-x, -y, 10, 0, 0, -1, 0, 0},
                                     {-x, y, 10, 0, 0, -1, 0, 1},
                                     {x, y, 10, 0, 0, -1, 1, 1},
                                     {x, -y, 10, 0, 0, -1, 1, 0}};
        d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, wall, 4);
        // Pixels just inside the wall's upper left corner, to the left of it and above it.
        const int edge_x = c.mode.width / 200, edge_y = c.mode.height / 200;
        EXPECT_TRUE(picture_pixel_is(edge_x + 2, edge_y + 2, 0xffffff));
        EXPECT_TRUE(picture_pixel_is(edge_x - 2, edge_y + 2, 0));
        EXPECT_TRUE(picture_pixel_is(edge_x + 2, edge_y - 2, 0));
    }
}

TEST_F(init_screen, the_game_starts_in_the_saved_screen_mode_or_a_usual_one) {
    const std::vector<D3DT_mode> modes = d3d_list_modes();
    op_video_options.width = modes[0].width;
    op_video_options.height = modes[0].height;
    op_video_options.bits = 32;
    EXPECT_EQ(in_det_display_mode().width, modes[0].width);
    op_video_options.width = 12'345;  // no such mode
    const D3DT_mode usual = in_det_display_mode();
    EXPECT_EQ(usual.height, 1024) << "1280 x 1024 is the first choice";
    in_screen_init(usual, IN_WINDOW);
    EXPECT_EQ(modes[size_t(op_mode_index)].height, 1024) << "the index is that of the current mode";
}
