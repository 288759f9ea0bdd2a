#include "screens/screen.h"

#include "frame/controls.h"
#include "frame/demo.h"
#include "frame/utility.h"

uint32_t sc_screen_mode;
MTT_vector sc_camera_pos;
int32_t sc_camera_angles[3];
MTT_vector sc_camera_view_dir = {0, 0, 1};
float sc_camera_speed;

void sc_draw_view_scene() {
    switch (sc_screen_mode) {
        case SC_FLIGHT: demo_draw_scene(); break;
    }
}

void sc_draw_view_sprites() {
    switch (sc_screen_mode) {
        case SC_FLIGHT: demo_draw_sprites(); break;
    }
}

// One tick of the world. It comes after the 3D pass, so a frame shows the world as it was before.
static void sc_move_objects() {
    UT_PERF("sc_move_objects");
    demo_move();
}

void sc_draw_view(bool input_taken) {
    {
        UT_PERF("sc_draw_view");
        ut_restart_trace_file();
        UT_TRACE("Start Screen Render>--------------------------------------");
        sc_draw_view_scene();
    }
    (void)input_taken;
    {
        UT_PERF("General CPU actions");
        if (!ct_paused) sc_move_objects();
    }
    UT_PERF("sc_draw_view_other");
    UT_TRACE("Drawing other stuff");
    sc_draw_view_sprites();
}
