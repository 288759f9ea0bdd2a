// system.h: everything for which the game calls the operating system: clocks, folders, files and crashes.
#pragma once
#include <cstdint>
#include <cstdio>
#include <ctime>
#include <initializer_list>
#include <string>
#include <vector>

// Makes the program keep freed memory for later instead of returning it to the operating system. Without a
// graphics card, OpenGL allocates and frees several megabytes in each frame; getting them from the operating
// system every time would take a tenth of the frame, sometimes all of it.
void sy_keep_freed_memory();

int64_t sy_counter();            // a precise clock that starts at any value, to measure times with
int64_t sy_counter_frequency();  // returns by how much sy_counter grows in a second
int64_t sy_date();  // returns date and time, in seconds since 1970 (UTC). Game code uses main_date instead.
std::tm sy_local_time(int64_t date);   // converts a date in seconds to the player's time zone
void sy_sleep_until(int64_t counter);  // waits until sy_counter reaches this value

bool sy_enter_folder(const char* path);  // changes the working folder
bool sy_make_folder(const char* path);   // returns true if the folder exists afterwards
bool sy_file_exists(const char* path);
// Returns true if this is a plain file name, which can't lead to another folder: not empty, not hidden, and
// without slashes.
bool sy_is_plain_name(const char* name);
// Deletes the file if it is a symbolic link. Call this before writing a file: the link could lead to any
// other file, which would be overwritten.
void sy_remove_link(const char* path);
int64_t sy_file_size(const char* path);  // returns bytes, or -1 if there is no such file
// Opens a file for reading. Returns null if it can't, and also for pipes and devices, which might never end.
FILE* sy_open_file(const char* path);
// Reads a whole file. Returns false if it can't be read to its end.
bool sy_read_file(const char* path, std::vector<uint8_t>& bytes);
// Returns the names of the files in a folder that begin and end with these texts, sorted the same way on
// every machine. Leaves out folders and hidden files. Returns an empty list if the folder can't be read.
std::vector<std::string> sy_list_files(const char* folder, const char* begins, const char* ends);
// Returns the sorted names of the folders in a folder. Leaves out hidden folders.
std::vector<std::string> sy_list_folders(const char* folder);

// Name of the file that lists the data files that came with the game. Each line has a path, a tab and a
// checksum.
constexpr const char* SY_MADE_FILES = ".made_files";
// Names of data files. Files that came with the game are first in the list, even if they have been deleted
// since. Files that the player has added come after them, so random choices among the game's own files stay
// the same.
struct SYT_data_files {
    std::vector<std::string> names;
    size_t game_count;  // how many of the names came with the game; 0 if SY_MADE_FILES is missing
};
// Lists the files of a folder whose names begin and end with these texts.
SYT_data_files sy_list_data_files(const char* folder, const char* begins, const char* ends);

// Waits until everything that was written to the file is on the disk. Returns false if that fails.
bool sy_sync_file(FILE* file);

// Returns the path under which a file is written first, before it is renamed to `path`. It contains the
// number of this process, so that two running games don't write to the same file.
std::string sy_temporary_path(const std::string& path);

// Renames a file. Returns false if it can't, or if there is already a file at `to`; errno then says why.
bool sy_move_file(const char* from, const char* to);
enum { SY_WRITTEN, SY_NOT_CREATED, SY_NOT_WRITTEN, SY_NOT_CLOSED };
struct SYT_write_result {
    int result;       // SY_WRITTEN for success, otherwise the step that failed
    size_t position;  // bytes that were written
    int error;        // errno of the step that failed
};
// Writes a new file; fails if there is one at `path` already. Writes it under a temporary name first, so that
// a failure or a crash leaves no incomplete file. Allocates no memory, so it also works after a crash.
SYT_write_result sy_write_new_file(const char* path, const void* bytes, size_t size);

// ---- the machine
// For crash reports: sy_det_volume and sy_det_memory allocate no memory, so they also work after a crash.
// What they can't find out stays empty or 0.
struct SYT_volume {             // the disk or partition that a folder is on
    char device[80], type[32];  // such as "/dev/sda1" and "ext4"
    uint32_t id;                // the operating system's number for the file system
};
SYT_volume sy_det_volume(const char* folder);
struct SYT_memory {
    int64_t total, available;  // bytes
};
SYT_memory sy_det_memory();

// ---- crashes
// Calls on_fault, with a description of the fault, when the program crashes. on_fault writes the crash report
// and then ends the program. If on_fault crashes too, it is called again, so it has to notice a second call.
void sy_catch_faults(void (*on_fault)(const char* fault));
// Ends the program with exit code 1 after this time, in case a crash handler hangs. A later call replaces the
// time that an earlier one has set.
void sy_end_program_in(unsigned seconds);
// sy_append, sy_append_call_stack and sy_print_error allocate no memory, so they also work after a crash.
// Appends texts to a file. Does nothing if the file doesn't exist.
void sy_append(const char* path, std::initializer_list<const char*> texts);
void sy_append_call_stack(const char* path);
void sy_print_error(std::initializer_list<const char*> texts);  // writes to standard error
