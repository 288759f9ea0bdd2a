// Starts the game, in the given folder or in the current one.
#include <cstdio>

#include "base/system.h"
#include "frame/init.h"
#include "frame/main_loop.h"

int main(int argc, char** argv) {
    // Any option, such as --help, prints the usage.
    if (argc > 2 || (argc == 2 && argv[1][0] == '-')) {
        fprintf(stderr, "usage: corvane [GAME FOLDER]\n");
        return 2;
    }
    if (argc == 2 && !sy_enter_folder(argv[1])) {
        fprintf(stderr, "Corvane: can't enter the folder %s\n", argv[1]);
        return 1;
    }
    in_start(nullptr);  // with the display mode from the player's settings
    main_run();
    in_shut_down();
}
