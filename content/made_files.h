// made_files.h: tells our files in a game folder from those that the player has edited, which are never
// overwritten or removed.
//
// The list (SY_MADE_FILES) has a line for each file: its name, a tab, and the checksum of what was made. A
// file is the player's when its bytes are neither those made last time nor those made now.
#pragma once
#include "content.h"

void read_made_files();          // first of all
void make_file(const Job& job);  // aside; then it takes the place of the old one. For all threads at once
// Last of all: removes our files that are no longer made, in this folder alone, and writes the list. So its
// date tells when the folder was complete (tools/make_content).
void finish_made_files();
