// galaxy_edit_load.h: loads system files, which describe star systems that were made by hand.
//
// The file of a star is galaxy/systems/hip_NUMBER.txt, with its Hipparcos number. It names the system's owner
// and describes each body in a block of keywords. What the file leaves out is chosen at random, always in the
// same way. The game logs faults. If it can't use a file, it makes the system at random.
#pragma once
#include <cstdint>

struct PLT_planet;

constexpr int GLED_MAX_FILES = 1'000;

// Finds out which stars have a system file. Called at start-up, and again when the system editor has written
// a file.
void gledld_load_system_files();

// Makes a system from its star's file: fills records 1 to `count` - 1, and sets the owner, nebula and
// description in the sun's record. All records must have been cleared. Restarts the random generator for each
// body (in pl_generate_details). Returns false if the star has no file or the file can't be used; the caller
// must then clear the records again.
bool gledld_load_system(int star, PLT_planet* bodies, int& first_moon, int& count, uint32_t time);
// True if the last call of gledld_load_system has found a file that can't be used.
extern bool gledld_file_failed;
