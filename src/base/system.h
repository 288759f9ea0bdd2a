// system.h: clocks, folders and files as the operating system knows them.
#pragma once
#include <cstdint>
#include <cstdio>
#include <ctime>
#include <initializer_list>
#include <string>
#include <vector>

// From now on what is freed stays with the program. Software OpenGL takes and frees some megabytes in each
// frame, and having those pages anew from the system costs a tenth of it, now and then a whole one.
void sy_keep_freed_memory();

int64_t sy_counter();                  // high-resolution counter, for profiling and the pace of frames
int64_t sy_counter_frequency();        // its ticks a second
int64_t sy_date();                     // calendar clock, seconds since 1970 (UTC); only frame/ reads it
std::tm sy_local_time(int64_t date);   // hours, days and years where the player lives
void sy_sleep_until(int64_t counter);  // of sy_counter; returns at once when that is past

bool sy_enter_folder(const char* path);  // makes it the working folder
bool sy_make_folder(const char* path);   // true when it exists afterwards
bool sy_file_exists(const char* path);
bool sy_is_plain_name(const char* name);  // not empty, not hidden, and no way to another folder
// Before a file of ours is written: a link of its name, left by whoever made the folder, may lead anywhere.
void sy_remove_link(const char* path);
int64_t sy_file_size(const char* path);  // bytes; -1 when there is no such file
FILE* sy_open_file(const char* path);    // to read it; null also for a pipe or device
bool sy_read_file(const char* path, std::vector<uint8_t>& bytes);  // the whole file; false when it can't be
// File names in a folder that begin and end with these texts, sorted by name byte by byte; empty when the
// folder can't be read. Folders and hidden files are left out.
std::vector<std::string> sy_list_files(const char* folder, const char* begins, const char* ends);
std::vector<std::string> sy_list_folders(const char* folder);  // the same for folders

// The game's own data files: a line for each, its name, a tab and a checksum (content/made_files.h).
constexpr const char* SY_MADE_FILES = ".made_files";
// File names as sy_list_files lists them, but those of the game come first, even if they are lost, and those
// that the player has added follow. So what a seed chooses among the first stays when he adds some.
struct SYT_data_files {
    std::vector<std::string> names;
    size_t game_count;  // that came with the game; 0 where the list of them is missing
};
SYT_data_files sy_list_data_files(const char* folder, const char* begins, const char* ends);

bool sy_sync_file(FILE* file);  // returns once all that was written lies on the disk; false when it doesn't

// Where a file is written before it takes its name. Another game that saves in this folder has its own place.
std::string sy_temporary_path(const std::string& path);

// Neither replaces a file, and both make system calls only.
bool sy_move_file(const char* from, const char* to);
struct SYT_write_result {
    int result;
    size_t position;  // bytes that were written
    int error;        // errno of a failure
};
enum { SY_WRITTEN, SY_NOT_CREATED, SY_NOT_WRITTEN, SY_NOT_CLOSED };
// Under another name until it lies on the disk. A failure leaves no file, and neither does a fault meanwhile.
SYT_write_result sy_write_new_file(const char* path, const void* bytes, size_t size);

// ---- the machine. These take no memory: they work in a program that is damaged. What can't be found out
// stays empty or 0.
struct SYT_volume {
    char device[80], type[32];  // what is mounted, and its kind of file system
    uint32_t id;
};
SYT_volume sy_det_volume(const char* folder);
struct SYT_memory {
    int64_t total, available;  // bytes
};
SYT_memory sy_det_memory();

// ---- faults. The function is called in place of the program's death and must end it. It is called again
// when it faults itself.
void sy_catch_faults(void (*on_fault)(const char* fault));
void sy_end_program_in(unsigned seconds);  // with code 1, in place of any earlier limit: the handler may hang
// These make system calls only, so they work in a program that is damaged.
void sy_append(const char* path, std::initializer_list<const char*> texts);  // only to a file that exists
void sy_append_call_stack(const char* path);
void sy_print_error(std::initializer_list<const char*> texts);
