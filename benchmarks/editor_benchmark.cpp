// The star-system editor: a frame beside one of the galactic map, and what its buttons make the player wait.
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
    hand.click(235, 180);   // Earth
    scene_run_frames(100);  // until its large picture is painted
    measure("galactic map with two windows, a frame", frame);

    scene_open_editor(gl_sol_index);
    gledwn_select_body(3);
    scene_run_frames(100);
    measure("star-system editor, a frame", frame);
    measure("applying Earth's settings", gled_apply_body);
    measure(
        "deleting a planet of Sol", [] { scene_edit("delete:1"); }, [] { scene_open_editor(gl_sol_index); });
    in_shut_down();
}
