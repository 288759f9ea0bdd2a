// utility.h: the log files, whole-file reading and writing, profiling slots and small text helpers.
//
// base/ is what everybody includes: logs, memory, maths, the clock, the settings records, and in system.h the
// operating system. Begin here and with maths.h.
//
// Errors are logged, not thrown: the function that fails writes an entry and gives up its step. Only UT_FATAL
// ends the program.
#pragma once
#include <cstdarg>
#include <cstddef>
#include <cstdint>
#include <cstdio>

// ---- logs. Every entry names the source line, the function and main_seconds.
// Errors go to error_fl.txt, warnings to warn_fl.txt when switched on, traces to their ring and trace_fl.txt.
// A fatal error is logged, told to the player, and ends the program.
#define UT_ERROR(...) ut_log_error(__FILE__, __LINE__, __func__, __VA_ARGS__)
#define UT_WARNING(...) ut_log_warning(__FILE__, __LINE__, __func__, __VA_ARGS__)
#define UT_TRACE(...) ut_log_trace(__func__, __VA_ARGS__)
#define UT_FATAL(...) ut_log_fatal(__FILE__, __LINE__, __func__, __VA_ARGS__)

[[gnu::format(printf, 4, 5)]] void ut_log_error(const char* file, int line, const char* function,
                                                const char* format, ...);
[[gnu::format(printf, 4, 5)]] void ut_log_warning(const char* file, int line, const char* function,
                                                  const char* format, ...);
[[gnu::format(printf, 2, 3)]] void ut_log_trace(const char* function, const char* format, ...);
// Also writes the message to standard error; the exit code is 1.
[[noreturn, gnu::format(printf, 4, 5)]] void ut_log_fatal(const char* file, int line, const char* function,
                                                          const char* format, ...);
// The diagnostics log, open for the whole run: allocations, files found, display modes, model sizes.
[[gnu::format(printf, 1, 2)]] void ut_diag(const char* format, ...);

// Makes all log files anew in the working folder, with their headings. Until then, and when the folder can't
// be written (one line on standard error), entries go nowhere.
void ut_open_logs();
void ut_close_logs();
void ut_restart_trace_file();  // the file, while it is written, holds one frame only
void ut_write_trace_ring();    // appends the ring to trace_fl.txt; safe to call from the crash handler

extern bool ut_trace_to_file, ut_trace_to_ring, ut_warnings_on;

// ---- whole files
int ut_load_file(const char* path, void* buffer, size_t size);  // 0, or 1 and an entry: missing or short
// Written under another name and renamed, so that a failure leaves the old file. 0, or 1 and an entry.
int ut_save_file(const char* path, const void* buffer, size_t size);
// Next line of a text file that is neither empty nor begins with "#", at most 199 characters, its line feed
// kept; false at the end of the file.
bool in_read_line(FILE* file, char line[200]);

// ---- numbers in files: of 1 to 4 bytes, the lowest first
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
void ut_upper_case(char* text);
// Copies as much as fits and always ends the text with a zero.
void ut_copy_text(char* to, size_t size, const char* from);
// Prints to the end of the text, as much as fits.
[[gnu::format(printf, 3, 4)]] void ut_append_text(char* text, size_t size, const char* format, ...);
void ut_append_values(char* text, size_t size, const char* format, va_list values);

// ---- checksums, FNV-1a: start with the empty one
constexpr uint64_t UT_EMPTY_CHECKSUM = 0xcbf2'9ce4'8422'2325;
uint64_t ut_add_to_checksum(uint64_t sum, const void* data, size_t size);

// ---- profiling: a named slot adds up the time of its section
constexpr int UT_PERF_SLOTS = 200;
struct UTT_perf_slot {
    char name[104];
    int64_t start, end;  // of the section that ran last, in ticks of sy_counter
    int64_t total;       // ticks since the counters were cleared
    int32_t frames;      // in how many frames it ran
};
extern UTT_perf_slot main_perf_slots[UT_PERF_SLOTS];
int ut_find_perf_slot(const char* name);  // takes a free one at the first call
void ut_reset_perf_counters();

// Times the rest of the block it stands in.
struct UTT_perf_timer {
    int slot;
    explicit UTT_perf_timer(int slot);
    ~UTT_perf_timer();
};
#define UT_PERF(name)                                      \
    static const int perf_slot_ = ut_find_perf_slot(name); \
    const UTT_perf_timer perf_timer_(perf_slot_)
