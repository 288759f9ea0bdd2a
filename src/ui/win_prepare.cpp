// win_prepare.cpp: the frame behind the loading-status box.
#include "screens/screen.h"
#include "ui/win.h"

void wn_prepare_status() {
    sc_draw_view_scene();
    sc_draw_view_sprites();
    d3d_flip_back_buffer();
}
