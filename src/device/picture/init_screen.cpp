#include "device/picture/init_screen.h"

#include <cmath>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"

uint16_t in_half_width, in_half_height, in_centre_x, in_centre_y, in_focal_length;
float in_view_tangent;

void in_set_screen_layout() {
    in_half_width = d3d_screen_width / 2;
    in_half_height = d3d_screen_height / 2;
    in_centre_x = (d3d_screen_width - 1) / 2;
    in_centre_y = (d3d_screen_height - 2) / 2 + 1;
    in_focal_length = uint16_t(lround(in_half_width / IN_TAN30));
    in_view_tangent = float(in_half_height) / in_focal_length;
    d3d_half_fov_x = MT_PI / 6;
    d3d_half_fov_y = atan(in_view_tangent);
}

D3DT_mode in_det_display_mode() {
    const std::vector<D3DT_mode>& modes = d3d_list_modes();
    ut_diag("Display modes :");
    for (const D3DT_mode& m : modes) ut_diag("  %d x %d", m.width, m.height);
    ut_diag("\n");
    const OPT_video_options& saved = op_video_options;
    const D3DT_mode wanted[] = {
        {saved.width, saved.height, saved.bits}, {1280, 1024, 32}, {1280, 800, 32}, {1024, 768, 32}};
    for (const D3DT_mode& w : wanted)
        for (size_t i = 0; i < modes.size(); ++i)
            if (modes[i].width == w.width && modes[i].height == w.height && modes[i].bits == w.bits) {
                op_mode_index = int32_t(i);
                return w;
            }
    op_mode_index = int32_t(modes.size()) - 1;
    return modes.back();
}

void in_screen_init(const D3DT_mode& mode, bool windowed) {
    if (d3d_change_mode(mode, windowed) != 0)
        UT_FATAL("Failed to open a window of %d x %d", mode.width, mode.height);
    ut_diag("Picture : %d x %d, %s\n", mode.width, mode.height, windowed ? "in a window" : "full screen");
    in_set_screen_layout();
    di_capture_mouse(!windowed);
    di_centre_pointer();
}
