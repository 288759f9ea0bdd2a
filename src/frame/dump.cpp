#include "frame/dump.h"

#include <atomic>
#include <charconv>
#include <cstdlib>

#include "base/clock.h"
#include "base/system.h"
#include "base/utility.h"
#include "galaxy/jump.h"
#include "options/diagnostics.h"
#include "options/saves/save.h"
#include "player/screen_mode.h"
#include "ships/hw_ship.h"

void dump_catch_faults() {
#ifndef CORVANE_SANITIZE
    sy_catch_faults(DUMP);
#endif
}

static void save_the_game() {
    // There is no game to save early in the start-up, while the world is built, and at the title.
    if (!sv_save_image || !sl_world_is_whole || sc_screen_mode == SC_TITLE) return;
    if (hwsh_player().mode == HWSH_DESTROYED) return;  // the game is lost
    sy_end_program_in(10);                             // damaged data could make saving endless
    if (sv_save_game(SV_EMERGENCY) == 0) sy_print_error({"The game was saved as ", sv_last_path, ".\n"});
    sy_end_program_in(20);  // time for DUMP to write the diagnostics
}

// After a crash, allocating memory or waiting for a lock could hang. So until the logs are written, this
// function only uses the stack and plain system calls.
void DUMP(const char* fault) {
    static std::atomic_flag entered;       // test_and_set returns whether it was set before
    if (entered.test_and_set()) _Exit(1);  // this function itself has crashed

    char line[12] = {}, seconds[12] = {};
    std::to_chars(line, line + sizeof line - 1, __LINE__);
    std::to_chars(seconds, seconds + sizeof seconds - 1, main_seconds);
    sy_append("error_fl.txt",
              {"\n\nFILE     : dump.cpp Line ", line, "\nFUNCTION : DUMP ( ", seconds, ")\n", fault, "\n"});
    sy_append_call_stack("error_fl.txt");
    sy_append("trace_fl.txt", {"\n\nDUMP in second ", seconds});
    ut_write_trace_ring();
    sy_print_error({"Corvane has stopped: ", fault, ". See error_fl.txt and trace_fl.txt.\n"});
    save_the_game();
    op_write_diag_dump();  // comes last, because it reads the pools, which may be damaged
    _Exit(1);
}
