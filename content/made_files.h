// made_files.h: puts new files into a game folder without overwriting or removing what the player has edited.
//
// The folder's list of made files (SY_MADE_FILES) has one line for each file that this program made: its
// name, a tab, and a checksum of its contents. If a file on disk has neither the checksum in the list nor
// that of the new version, the player has edited it, and it stays as it is.
#pragma once
#include "content.h"

// Reads the list of the files that this program made in earlier runs. Call this function before make_file.
void read_made_files();

// Lets the job write its file under a temporary name. The new file then replaces the old one, unless the
// player has edited the old one. Threads may call this at the same time.
void make_file(const Job& job);

// Removes files that earlier versions of this program made and this version doesn't, then writes the new
// list of made files. Call this function last: tools/make_content takes the list's date for the moment at
// which the folder was complete.
void finish_made_files();
