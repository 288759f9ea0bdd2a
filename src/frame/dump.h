// dump.h: what is done when the program faults.
#pragma once

// From here on a fault of the program ends in DUMP. Builds with sanitizers have no such handler: it would
// take the fault before the sanitizer reports it.
void dump_catch_faults();

// Writes the trace ring, an entry and the diagnostics to their logs, saves the game, and ends the program
// with code 1. Also for the game itself, where it finds its own data broken.
[[noreturn]] void DUMP(const char* fault);
