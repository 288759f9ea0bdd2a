#include "device/picture/init_screen.h"

#include <cmath>
#include <string>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"

uint16_t in_half_width, in_half_height, in_centre_x, in_centre_y, in_focal_length;
float in_view_tangent;
bool in_windowed;
char in_video_description[2'000];

void in_set_screen_layout() {
    in_half_width = d3d_screen_width / 2;
    in_half_height = d3d_screen_height / 2;
    // Width and height are usually even, so the exact middle lies between two pixels. The game's centre is
    // the left one of the two columns, and the lower one of the two rows (the row in_half_height).
    in_centre_x = (d3d_screen_width - 1) / 2;
    in_centre_y = (d3d_screen_height - 2) / 2 + 1;
    // The picture shows 30 degrees to the left and to the right. The height follows from the focal length.
    in_focal_length = uint16_t(lround(in_half_width / IN_TAN30));
    in_view_tangent = float(in_half_height) / in_focal_length;
    d3d_half_fov_x = MT_PI / 6;
    d3d_half_fov_y = atan(in_view_tangent);
}

static int find_mode(const D3DT_mode& mode) {
    const std::vector<D3DT_mode>& modes = d3d_list_modes();
    for (size_t i = 0; i < modes.size(); ++i)
        if (modes[i].width == mode.width && modes[i].height == mode.height && modes[i].bits == mode.bits)
            return int(i);
    return -1;
}

D3DT_mode in_det_display_mode() {
    const std::vector<D3DT_mode> modes = d3d_list_modes();
    ut_diag("Display modes :");
    for (const D3DT_mode& m : modes) ut_diag("  %d x %d", m.width, m.height);
    ut_diag("\n");
    const OPT_video_options& saved = op_video_options;
    const D3DT_mode wanted[] = {
        {saved.width, saved.height, saved.bits}, {1280, 1024, 32}, {1280, 800, 32}, {1024, 768, 32}};
    for (const D3DT_mode& w : wanted)
        if (find_mode(w) >= 0) return w;
    return modes.back();
}

static void describe_video() {
    const D3DT_driver driver = d3d_det_driver();
    std::string text = std::string("Vendor   : ") + driver.vendor + "\nRenderer : " + driver.renderer +
                       "\nOpenGL   : " + driver.version + "\n\nDisplay Modes :";
    for (const D3DT_mode& m : d3d_list_modes()) {
        char line[60];
        snprintf(line, sizeof line, "\n  %-4d x %-4d x %-2d", m.width, m.height, m.bits);
        text += line;
    }
    ut_copy_text(in_video_description, sizeof in_video_description, text.c_str());
}

void in_screen_init(const D3DT_mode& mode, bool windowed) {
    if (d3d_change_mode(mode, windowed) != 0)
        UT_FATAL("Failed to open a window of %d x %d", mode.width, mode.height);
    ut_diag("Picture : %d x %d, %s\n", mode.width, mode.height, windowed ? "in a window" : "full screen");
    in_windowed = windowed;
    op_mode_index = find_mode(mode);
    describe_video();
    in_set_screen_layout();
    di_capture_mouse(!windowed);  // in full screen, the pointer can't leave the picture
    di_centre_pointer();
}
