// dump.h: what happens when the program crashes.
#pragma once

// Makes the program call DUMP(), which saves the game, when it crashes (for example at a bad memory access).
// Does nothing in builds with sanitizers, which must see the crash themselves.
void dump_catch_faults();

// Writes the error, the call stack, the trace and the diagnostics to the logs, saves the game if possible,
// and ends the program with code 1. `fault` says what has happened.
[[noreturn]] void DUMP(const char* fault);
