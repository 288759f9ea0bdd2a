// galaxy_edit_load.h: star systems made by hand, galaxy/systems/hip_NUMBER.txt with the star's Hipparcos
// number.
//
// A file names the system's owner and describes each body in a block of keywords. What it leaves out is drawn
// at random, the same on every visit. A file with a fault is logged and not used.
#pragma once
#include <cstdint>

struct PLT_planet;

constexpr int GLED_MAX_FILES = 1'000;

void gledld_load_system_files();  // finds the files; again after one was written

// Fills the cleared records 1 to count - 1 and, in the sun's record, the owner, the nebula and the
// description. Restarts the random generator. False when the star has no file or the file has a fault; then
// the records must be cleared again.
bool gledld_load_system(int star, PLT_planet* bodies, int& first_moon, int& count, uint32_t time);
