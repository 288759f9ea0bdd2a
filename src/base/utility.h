// utility.h: log files, reading and writing whole files, text helpers, checksums and profiling.
//
// The files in base/ are used by the whole program. If you are new here, read this file and maths.h first.
//
// There are no exceptions. A function that fails logs an error and returns; if it returns an int, this is 1
// for failure and 0 for success. Only UT_FATAL ends the program.
#pragma once
#include <cstdarg>
#include <cstddef>
#include <cstdint>
#include <cstdio>

// ---- logs
// Each message is logged with the name of the function and the time (main_seconds), errors and warnings also
// with the source line. All four macros take a format string and its values, like printf.

// Logs an error to error_fl.txt. ut_last_error (last_error.h) returns its text.
#define UT_ERROR(...) ut_log_error(__FILE__, __LINE__, __func__, __VA_ARGS__)
// Logs a warning to warn_fl.txt, if ut_warnings_on is set.
#define UT_WARNING(...) ut_log_warning(__FILE__, __LINE__, __func__, __VA_ARGS__)
// Records what the game is doing. The last 1,000 of these messages are kept in memory for the crash report.
#define UT_TRACE(...) ut_log_trace(__func__, __VA_ARGS__)
// Logs an error, prints it to standard error and ends the program with exit code 1.
#define UT_FATAL(...) ut_log_fatal(__FILE__, __LINE__, __func__, __VA_ARGS__)

[[gnu::format(printf, 4, 5)]] void ut_log_error(const char* file, int line, const char* function,
                                                const char* format, ...);
[[gnu::format(printf, 4, 5)]] void ut_log_warning(const char* file, int line, const char* function,
                                                  const char* format, ...);
[[gnu::format(printf, 2, 3)]] void ut_log_trace(const char* function, const char* format, ...);
[[noreturn, gnu::format(printf, 4, 5)]] void ut_log_fatal(const char* file, int line, const char* function,
                                                          const char* format, ...);
// Writes to the diagnostics log, diag_fl.txt: memory sizes, files that were found, display modes, model
// sizes.
[[gnu::format(printf, 1, 2)]] void ut_diag(const char* format, ...);

// Creates empty log files in the working folder. Messages that are logged before this call are lost. If the
// folder can't be written, prints that to standard error, and the game runs without logs.
void ut_open_logs();
void ut_close_logs();
// Empties trace_fl.txt; called in each frame, so the file holds only the messages of the last frame.
void ut_restart_trace_file();
void ut_write_trace_ring();  // appends the trace messages kept in memory to trace_fl.txt; works after a crash

extern bool ut_trace_to_file;  // UT_TRACE also writes to trace_fl.txt, which is slow
extern bool ut_trace_to_ring;  // UT_TRACE keeps the last messages in memory; on by default
extern bool ut_warnings_on;    // UT_WARNING writes to warn_fl.txt; otherwise it does nothing

// ---- whole files
// Reads `size` bytes from the start of a file. Fails if the file is shorter.
int ut_load_file(const char* path, void* buffer, size_t size);
// Writes a file, and replaces an older file of the same name. On failure the older file stays as it was.
int ut_save_file(const char* path, const void* buffer, size_t size);
// Reads the next line of a text file, with its line feed. Skips empty lines and comments, which begin with
// "#". Returns a line of more than 199 characters in pieces. Returns false at the end of the file.
bool in_read_line(FILE* file, char line[200]);

// ---- numbers in files
// Reads or writes a number of 1 to 4 bytes, lowest byte first, on any machine.
inline uint32_t ut_read_number(const uint8_t* at, int bytes) {
    uint32_t number = 0;
    for (int i = 0; i < bytes; ++i) number |= uint32_t(at[i]) << 8 * i;
    return number;
}
inline void ut_write_number(uint8_t* at, uint32_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) at[i] = uint8_t(number >> 8 * i);
}

// ---- text
void ut_lower_case(char* text);
void ut_upper_case(char* text);  // only tools call this
// Copies a text to a buffer of `size` bytes. Cuts it if it is too long; the copy always ends with a zero.
void ut_copy_text(char* to, size_t size, const char* from);
// Appends to a text in a buffer of `size` bytes, with a format string as for printf. Cuts what doesn't fit.
[[gnu::format(printf, 3, 4)]] void ut_append_text(char* text, size_t size, const char* format, ...);
void ut_append_values(char* text, size_t size, const char* format, va_list values);

// ---- checksums (FNV-1a)
// Adds more data to the checksum `sum`, and returns the new checksum. For the first data, `sum` is
// UT_EMPTY_CHECKSUM.
constexpr uint64_t UT_EMPTY_CHECKSUM = 0xcbf2'9ce4'8422'2325;
uint64_t ut_add_to_checksum(uint64_t sum, const void* data, size_t size);

// ---- profiling: measures how long sections of the program take
constexpr int UT_PERF_SLOTS = 200;
struct UTT_perf_slot {   // the times of one section, in units of sy_counter
    char name[104];      // empty: the slot is free
    int64_t start, end;  // when the section last began and ended
    int64_t total;       // time spent in the section since ut_reset_perf_counters
    int32_t frames;      // number of frames in which the section ran since ut_reset_perf_counters
};
extern UTT_perf_slot main_perf_slots[UT_PERF_SLOTS];
// Returns the slot that measures the section with this name. If there is none yet, gives the name to a free
// slot. If all slots are in use, logs an error and returns the last slot.
int ut_find_perf_slot(const char* name);
void ut_reset_perf_counters();  // sets `total` and `frames` of all slots to 0

// Measures the time from its construction to its destruction.
struct UTT_perf_timer {
    int slot;
    explicit UTT_perf_timer(int slot);
    ~UTT_perf_timer();
};
// Measures how long the rest of the enclosing block takes. The time is added up under this name, in
// main_perf_slots.
#define UT_PERF(name)                                      \
    static const int perf_slot_ = ut_find_perf_slot(name); \
    const UTT_perf_timer perf_timer_(perf_slot_)
