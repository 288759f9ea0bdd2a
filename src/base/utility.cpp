#include "base/utility.h"

#include <cerrno>
#include <cstdarg>
#include <cstdlib>
#include <cstring>
#include <string>

#include "base/clock.h"
#include "base/last_error.h"
#include "base/system.h"

bool ut_trace_to_file, ut_trace_to_ring = true, ut_warnings_on;

// ---- logs

static constexpr int RING_LINES = 1'000, RING_LINE_LENGTH = 500;
static char trace_ring[RING_LINES][RING_LINE_LENGTH];
static int trace_next;  // index of the oldest line, which the next message overwrites

static bool logs_open;
static FILE* diag_file;  // stays open while the game runs; the other logs are opened for each message

static void append(const char* path, const char* text) {
    if (!logs_open) return;
    FILE* file = fopen(path, "a");
    if (!file) return;
    fputs(text, file);
    fclose(file);
}

static std::string make_entry(const char* function, const char* format, va_list values) {
    char head[200], message[6'000];  // large enough for the longest text that is logged
    snprintf(head, sizeof head, "\nFUNCTION : %s ( %u)\n", function, main_seconds);
    vsnprintf(message, sizeof message, format, values);
    return std::string(head) + message;
}

static std::string make_source_line(const char* file, int line) {
    const char* name = strrchr(file, '/');
    char text[200];
    snprintf(text, sizeof text, "\n\nFILE     : %s Line %d", name ? name + 1 : file, line);
    return text;
}

// Returns what follows the line "FUNCTION : name ( seconds)". The entry begins with a line feed, so the
// search begins behind it.
static const char* find_message(const std::string& entry) {
    return entry.c_str() + entry.find('\n', 1) + 1;
}

static char last_error[300];

const char* ut_last_error() {
    return last_error;
}

void ut_log_error(const char* file, int line, const char* function, const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string text = make_entry(function, format, values);
    va_end(values);
    append("error_fl.txt", (make_source_line(file, line) + text).c_str());
    ut_copy_text(last_error, sizeof last_error, find_message(text));
}

void ut_log_warning(const char* file, int line, const char* function, const char* format, ...) {
    if (!ut_warnings_on) return;
    va_list values;
    va_start(values, format);
    append("warn_fl.txt", (make_source_line(file, line) + make_entry(function, format, values)).c_str());
    va_end(values);
}

void ut_log_trace(const char* function, const char* format, ...) {
    if (!ut_trace_to_file && !ut_trace_to_ring) return;
    va_list values;
    va_start(values, format);
    // Format the message directly into trace_ring: each ship logs several messages in every tick, so this
    // has to be fast.
    char* line = trace_ring[trace_next];
    char file_line[RING_LINE_LENGTH];  // holds the message if it goes only to the file
    if (ut_trace_to_ring)
        trace_next = (trace_next + 1) % RING_LINES;
    else
        line = file_line;
    const int head =
        snprintf(line, RING_LINE_LENGTH, "\n\nFUNCTION : %.200s ( %u)\n", function, main_seconds);
    vsnprintf(line + head, size_t(RING_LINE_LENGTH - head), format, values);
    va_end(values);
    if (ut_trace_to_file) append("trace_fl.txt", line);
}

void ut_log_fatal(const char* file, int line, const char* function, const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string text = make_entry(function, format, values);
    va_end(values);
    append("error_fl.txt", (make_source_line(file, line) + text).c_str());
    fprintf(stderr, "Corvane: %s\n", find_message(text));
    exit(1);
}

void ut_diag(const char* format, ...) {
    if (!diag_file) return;
    va_list values;
    va_start(values, format);
    vfprintf(diag_file, format, values);
    va_end(values);
}

void ut_open_logs() {
    static const struct {
        const char *path, *heading;
    } logs[] = {{"error_fl.txt", "\nSTART ERROR"},
                {"warn_fl.txt", "\nSTART WARNINGS"},
                {"trace_fl.txt", "\nSTART TRACE"},
                {"diag_dump_fl.txt", "\nSTART DUMP"}};
    logs_open = true;
    for (const auto& log : logs) {
        sy_remove_link(log.path);  // a link could lead to any other file, which would be overwritten
        FILE* file = fopen(log.path, "w");
        if (!file) {
            fprintf(stderr, "Corvane: can't write log files here, playing without them\n");
            logs_open = false;
            return;
        }
        fputs(log.heading, file);
        fclose(file);
    }
    sy_remove_link("diag_fl.txt");
    diag_file = fopen("diag_fl.txt", "w");
    if (diag_file) setvbuf(diag_file, nullptr, _IOLBF, 0);  // writes line by line, so a crash loses none
}

void ut_close_logs() {
    if (diag_file) fclose(diag_file);
    diag_file = nullptr;
    logs_open = false;
}

void ut_restart_trace_file() {
    if (!logs_open || !ut_trace_to_file) return;
    FILE* file = fopen("trace_fl.txt", "w");
    if (!file) return;
    fputs("\nSTART TRACE", file);
    fclose(file);
}

void ut_write_trace_ring() {
    if (!logs_open) return;
    for (int i = 0; i < RING_LINES; ++i) {
        const char* line = trace_ring[(trace_next + i) % RING_LINES];
        if (line[0]) sy_append("trace_fl.txt", {line});
    }
}

// ---- whole files

int ut_load_file(const char* path, void* buffer, size_t size) {
    errno = 0;
    FILE* file = sy_open_file(path);
    const size_t items = file ? fread(buffer, size, 1, file) : 0;
    const long position = file ? ftell(file) : 0;
    const char* reason = errno ? strerror(errno) : "the file is too short";
    if (!items)
        UT_ERROR("Error loading File %s ( Items read %zu pos %ld) : Error  - %s", path, items, position,
                 reason);
    const bool closed = !file || fclose(file) == 0;
    if (!closed) UT_ERROR("Unable to close File %s", path);
    return !items || !closed;
}

int ut_save_file(const char* path, const void* buffer, size_t size) {
    // Writes under a temporary name first, so that the older file is replaced only when the new one is
    // complete.
    const std::string temporary = sy_temporary_path(path);
    sy_remove_link(temporary.c_str());
    FILE* file = fopen(temporary.c_str(), "wb");
    if (!file) {
        UT_ERROR("Unable to open File %s : Error  - %s", path, strerror(errno));
        return 1;
    }
    errno = 0;
    const bool whole = fwrite(buffer, 1, size, file) == size && sy_sync_file(file);
    if (!whole)
        UT_ERROR("Error saving File %s ( Items written 0 pos %ld) : Error  - %s", path, ftell(file),
                 strerror(errno));
    const bool closed = fclose(file) == 0;
    if (whole && !closed) UT_ERROR("Unable to close File %s", path);
    if (whole && closed) {
        if (rename(temporary.c_str(), path) == 0) return 0;
        UT_ERROR("Unable to write File %s : Error  - %s", path, strerror(errno));
    }
    remove(temporary.c_str());
    return 1;
}

bool in_read_line(FILE* file, char line[200]) {
    while (fgets(line, 200, file)) {
        const char first = line[strspn(line, " \t\r\n")];
        if (first && first != '#') return true;
    }
    return false;
}

// ---- text

void ut_lower_case(char* text) {
    for (; *text; ++text)
        if (*text >= 'A' && *text <= 'Z') *text += 'a' - 'A';
}

void ut_upper_case(char* text) {
    for (; *text; ++text)
        if (*text >= 'a' && *text <= 'z') *text -= 'a' - 'A';
}

void ut_append_values(char* text, size_t size, const char* format, va_list values) {
    const size_t used = strlen(text);
    vsnprintf(text + used, size - used, format, values);
}

void ut_append_text(char* text, size_t size, const char* format, ...) {
    va_list values;
    va_start(values, format);
    ut_append_values(text, size, format, values);
    va_end(values);
}

void ut_copy_text(char* to, size_t size, const char* from) {
    const size_t length = strnlen(from, size - 1);
    memcpy(to, from, length);
    to[length] = 0;
}

uint64_t ut_add_to_checksum(uint64_t sum, const void* data, size_t size) {
    const auto* bytes = static_cast<const uint8_t*>(data);
    for (size_t i = 0; i < size; ++i) sum = (sum ^ bytes[i]) * 0x100'0000'01b3;
    return sum;
}

// ---- profiling

UTT_perf_slot main_perf_slots[UT_PERF_SLOTS];

int ut_find_perf_slot(const char* name) {
    for (int i = 0; i < UT_PERF_SLOTS; ++i) {
        // All used slots come before the free ones, so no slot has this name yet.
        if (!main_perf_slots[i].name[0])
            ut_copy_text(main_perf_slots[i].name, sizeof main_perf_slots[i].name, name);
        if (!strcmp(main_perf_slots[i].name, name)) return i;
    }
    UT_ERROR("Unable to find free profiling slot : %s", name);
    return UT_PERF_SLOTS - 1;
}

void ut_reset_perf_counters() {
    for (UTT_perf_slot& slot : main_perf_slots) slot.total = slot.frames = 0;
}

UTT_perf_timer::UTT_perf_timer(int slot) : slot(slot) {
    main_perf_slots[slot].start = sy_counter();
}

UTT_perf_timer::~UTT_perf_timer() {
    UTT_perf_slot& s = main_perf_slots[slot];
    s.end = sy_counter();
    if (s.end <= s.start) return;
    s.total += s.end - s.start;
    static uint32_t counted_in[UT_PERF_SLOTS];  // for each slot, the last frame in which time was added to it
    if (!s.frames || counted_in[slot] != main_frame_count) ++s.frames;
    counted_in[slot] = main_frame_count;
}
