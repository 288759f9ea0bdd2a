// Starts the game. Usage: corvane [GAME FOLDER]
#include <cstdio>

#include "base/system.h"
#include "frame/init.h"
#include "frame/main_loop.h"

int main(int argc, char** argv) {
    if (argc > 2 || (argc == 2 && argv[1][0] == '-')) {
        fprintf(stderr, "usage: corvane [GAME FOLDER]\n");
        return 2;
    }
    if (argc == 2 && !sy_enter_folder(argv[1])) {
        fprintf(stderr, "Corvane: can't enter the folder %s\n", argv[1]);
        return 1;
    }
    in_start(nullptr);
    main_run();
    in_shut_down();
}
