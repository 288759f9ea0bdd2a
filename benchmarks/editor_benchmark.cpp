// editor_benchmark.cpp: how long a frame of the star-system editor takes, compared with a frame of the
// galactic map, and how long the player waits after a click on a button of the editor.
#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "galaxy/galaxy_db.h"
#include "player/screen_mode.h"
#include "scenes/editor.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_edit_win.h"

void benchmark_editor() {
    d3d_no_window = false;
    scene_start_game();
    static constexpr auto frame = [] { scene_run_frames(1); };
    Hand hand{frame};
    sc_screen_mode = SC_GALACTIC_MAP;
    gl_init_galactic_map();
    hand.click(235, 180);   // on Earth, in the row of bodies
    scene_run_frames(100);  // by then the large picture of Earth is painted
    measure("a frame of the galactic map with two windows", frame);

    scene_open_editor(gl_sol_index);
    constexpr int EARTH = 3;
    gledwn_select_body(EARTH);
    scene_run_frames(100);  // by then the editor's own picture of Earth is painted
    measure("a frame of the star-system editor", frame);
    measure("applying Earth's settings", gled_apply_body);
    // Opening the system again brings the deleted planet back.
    measure("deleting a planet of Sol", [] { scene_edit("delete:1"); },
            {.before_each_run = [] { scene_open_editor(gl_sol_index); }});
    in_shut_down();
}
