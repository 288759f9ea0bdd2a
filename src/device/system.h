// system.h: clocks, folders and files as the operating system knows them.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

int64_t sy_counter();            // high-resolution counter, for profiling only
int64_t sy_counter_frequency();  // its ticks a second
int64_t sy_milliseconds();       // steady clock; only the main loop reads it
int64_t sy_date();               // calendar clock, seconds since 1970 (UTC); only the main loop reads it
void sy_sleep(int milliseconds);

bool sy_enter_folder(const char* path);  // makes it the working folder
bool sy_make_folder(const char* path);   // true when it exists afterwards
bool sy_file_exists(const char* path);
// File names in a folder that begin and end with these texts, sorted by name byte by byte; empty when the
// folder can't be read. Folders and hidden files are left out.
std::vector<std::string> sy_list_files(const char* folder, const char* begins, const char* ends);
std::vector<std::string> sy_list_folders(const char* folder);  // the same for folders
