#include "base/system.h"

#include <dirent.h>
#include <execinfo.h>
#include <fcntl.h>
#include <malloc.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cinttypes>
#include <cstdio>
#include <cstring>
#include <fstream>

void sy_keep_freed_memory() {
    constexpr int LARGEST_KEPT = 32 << 20;        // bytes; malloc accepts no larger limit
    mallopt(M_MMAP_THRESHOLD, LARGEST_KEPT);      // a larger block is returned as soon as it is freed
    mallopt(M_TRIM_THRESHOLD, 8 * LARGEST_KEPT);  // free memory at the end of the heap that may be kept
}

int64_t sy_counter() {
    timespec t;
    clock_gettime(CLOCK_MONOTONIC, &t);
    return t.tv_sec * 1'000'000'000 + t.tv_nsec;
}
int64_t sy_counter_frequency() {
    return 1'000'000'000;
}
int64_t sy_date() {
    return time(nullptr);
}

std::tm sy_local_time(int64_t date) {
    const time_t seconds = date;
    std::tm parts = {};
    localtime_r(&seconds, &parts);
    return parts;
}

void sy_sleep_until(int64_t counter) {
    const timespec t = {counter / 1'000'000'000, counter % 1'000'000'000};
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &t, nullptr) == EINTR) {
        // A signal has interrupted the sleep: sleep on.
    }
}

bool sy_enter_folder(const char* path) {
    return chdir(path) == 0;
}

// Reading a pipe or device could wait for ever or never end.
static bool is_pipe_or_device(const std::string& path) {
    struct stat s;
    return stat(path.c_str(), &s) == 0 && !S_ISREG(s.st_mode) && !S_ISDIR(s.st_mode);
}

static bool is_folder(const std::string& path) {
    struct stat s;
    return stat(path.c_str(), &s) == 0 && S_ISDIR(s.st_mode);
}

bool sy_make_folder(const char* path) {
    return mkdir(path, 0777) == 0 || is_folder(path);
}
bool sy_is_plain_name(const char* name) {
    return name[0] && name[0] != '.' && !strpbrk(name, "/\\");
}
bool sy_file_exists(const char* path) {
    return access(path, F_OK) == 0;
}
void sy_remove_link(const char* path) {
    struct stat s;
    if (lstat(path, &s) == 0 && S_ISLNK(s.st_mode)) unlink(path);
}
int64_t sy_file_size(const char* path) {
    struct stat s;
    return stat(path, &s) == 0 ? int64_t(s.st_size) : -1;
}

FILE* sy_open_file(const char* path) {
    return is_pipe_or_device(path) ? nullptr : fopen(path, "rb");
}

bool sy_read_file(const char* path, std::vector<uint8_t>& bytes) {
    bytes.clear();
    FILE* file = sy_open_file(path);
    if (!file) return false;
    bytes.reserve(size_t(std::max<int64_t>(sy_file_size(path), 0)));  // the size is -1 if it is unknown
    uint8_t part[1 << 16];
    while (const size_t read = fread(part, 1, sizeof part, file))
        bytes.insert(bytes.end(), part, part + read);
    const bool good = !ferror(file);
    fclose(file);
    return good;
}

enum Listed : bool { FILES, FOLDERS };

static std::vector<std::string> list(const char* folder, const char* begins, const char* ends,
                                     Listed listed) {
    std::vector<std::string> names;
    DIR* dir = opendir(folder);
    if (!dir) return names;
    while (const dirent* e = readdir(dir)) {
        const std::string name = e->d_name;
        const size_t tail = strlen(ends);
        // `compare` returns 0 for equal texts.
        if (name[0] == '.' || name.compare(0, strlen(begins), begins) || name.size() < tail ||
            name.compare(name.size() - tail, tail, ends))
            continue;
        const std::string path = std::string(folder) + "/" + name;
        if (is_folder(path) == (listed == FOLDERS) && !is_pipe_or_device(path)) names.push_back(name);
    }
    closedir(dir);
    std::sort(names.begin(), names.end());
    return names;
}

std::vector<std::string> sy_list_files(const char* folder, const char* begins, const char* ends) {
    return list(folder, begins, ends, FILES);
}
std::vector<std::string> sy_list_folders(const char* folder) {
    return list(folder, "", "", FOLDERS);
}

SYT_data_files sy_list_data_files(const char* folder, const char* begins, const char* ends) {
    std::vector<std::string> supplied;  // names of the files that came with the game
    const std::string prefix = std::string(folder) + "/";
    std::ifstream list(SY_MADE_FILES);
    for (std::string line; std::getline(list, line);) {
        const std::string path = line.substr(0, line.find('\t'));
        // Leave out files in subfolders: their paths have another slash after `prefix`.
        if (path.starts_with(prefix + begins) && path.ends_with(ends) && path.rfind('/') == prefix.size() - 1)
            supplied.push_back(path.substr(prefix.size()));
    }
    std::sort(supplied.begin(), supplied.end());
    SYT_data_files files = {supplied, supplied.size()};  // the loop adds the player's own files
    for (const std::string& name : sy_list_files(folder, begins, ends))
        if (!std::binary_search(supplied.begin(), supplied.end(), name)) files.names.push_back(name);
    return files;
}

bool sy_sync_file(FILE* file) {
    // EINVAL only means that the file system doesn't support fsync.
    return fflush(file) == 0 && (fsync(fileno(file)) == 0 || errno == EINVAL);
}

bool sy_move_file(const char* from, const char* to) {
    if (renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_NOREPLACE) == 0) return true;
    if (errno != EINVAL && errno != ENOSYS) return false;
    // Some file systems don't support RENAME_NOREPLACE, so look for a file with the new name first.
    if (sy_file_exists(to)) {
        errno = EEXIST;
        return false;
    }
    return rename(from, to) == 0;
}

constexpr const char* TEMPORARY_NAME = "%s.%d.new";  // filled with the file's path and the process's number

std::string sy_temporary_path(const std::string& path) {
    char number[30];
    snprintf(number, sizeof number, TEMPORARY_NAME, "", int(getpid()));
    return path + number;
}

// Path of the file that sy_write_new_file is writing, so that the crash handler can delete the file;
// otherwise empty
static char half_written[200];

static void remove_half_written() {
    if (half_written[0]) unlink(half_written);
    half_written[0] = 0;
}

SYT_write_result sy_write_new_file(const char* path, const void* bytes, size_t size) {
    signal(SIGXFSZ, SIG_IGN);  // a file that grows too large makes write() fail instead of ending the program
    snprintf(half_written, sizeof half_written, TEMPORARY_NAME, path, int(getpid()));
    const int file = open(half_written, O_WRONLY | O_CREAT | O_TRUNC, 0666);
    SYT_write_result writing = {SY_WRITTEN, 0, 0};
    // Only the first failure is kept, because the later ones follow from it.
    const auto fail = [&writing](int result) {
        if (writing.result == SY_WRITTEN) writing = {result, writing.position, errno};
    };
    if (file < 0) fail(SY_NOT_CREATED);
    while (writing.result == SY_WRITTEN && writing.position < size) {
        const ssize_t written =
            write(file, static_cast<const char*>(bytes) + writing.position, size - writing.position);
        if (written > 0)
            writing.position += size_t(written);
        else if (written == 0 || errno != EINTR)  // EINTR is only an interruption: the loop goes on
            fail(SY_NOT_WRITTEN);
    }
    if (file >= 0 && fsync(file) != 0 && errno != EINVAL) fail(SY_NOT_WRITTEN);
    if (file >= 0 && close(file) != 0) fail(SY_NOT_CLOSED);
    if (writing.result == SY_WRITTEN && !sy_move_file(half_written, path)) fail(SY_NOT_WRITTEN);
    // After a success there is nothing to delete: the file has got its final name.
    remove_half_written();
    return writing;
}

// ---- the machine

static void read_lines(const char* path, auto take_line) {
    const int file = open(path, O_RDONLY);  // not fopen: crash reports can't allocate memory
    if (file < 0) return;
    char block[4'096], line[4'096];
    size_t length = 0;  // how many characters `line` holds now
    for (ssize_t size; (size = read(file, block, sizeof block)) > 0;)
        for (ssize_t i = 0; i < size; ++i) {
            if (block[i] == '\n') {  // in /proc, the last line ends with '\n', too
                line[length] = 0;
                length = 0;
                take_line(line);
            } else if (length < sizeof line - 1) {  // the end of a longer line is cut off
                line[length++] = block[i];
            }
        }
    close(file);
}

SYT_volume sy_det_volume(const char* folder) {
    SYT_volume volume = {};
    struct statvfs system;
    if (statvfs(folder, &system) == 0) volume.id = uint32_t(system.f_fsid);
    struct statx place;
    if (statx(AT_FDCWD, folder, 0, STATX_MNT_ID, &place) != 0) return volume;
    // Each line describes a mounted disk: "ID PARENT MAJOR:MINOR ... - TYPE DEVICE OPTIONS". Look for the
    // disk with the ID that statx has returned for the folder. Older Linux kernels return no ID (stx_mask
    // says so): then compare the device numbers, MAJOR and MINOR.
    read_lines("/proc/self/mountinfo", [&](const char* line) {
        unsigned id, major, minor;
        const char* tail = strstr(line, " - ");
        if (!tail || sscanf(line, "%u %*u %u:%u", &id, &major, &minor) != 3) return;
        const bool same = place.stx_mask & STATX_MNT_ID
                              ? id == place.stx_mnt_id
                              : major == place.stx_dev_major && minor == place.stx_dev_minor;
        if (same) sscanf(tail, " - %31s %79s", volume.type, volume.device);
    });
    return volume;
}

SYT_memory sy_det_memory() {
    int64_t total = 0, available = 0;
    read_lines("/proc/meminfo", [&](const char* line) {
        sscanf(line, "MemTotal: %" SCNd64, &total);
        sscanf(line, "MemAvailable: %" SCNd64, &available);
    });
    return {total * 1'024, available * 1'024};
}

// ---- faults

static void (*fault_handler)(const char* fault);

void sy_end_program_in(unsigned seconds) {
    signal(SIGALRM, [](int) {
        remove_half_written();
        _exit(1);
    });
    alarm(seconds);
}

// The operating system calls this when the program crashes.
static void receive_signal(int signal) {
    sy_end_program_in(20);  // seconds, in case the handler hangs
    remove_half_written();  // the temporary file of a saved game, if one was being written
    const char* fault = signal == SIGSEGV  ? "invalid memory access"
                        : signal == SIGBUS ? "memory not there"
                        : signal == SIGFPE ? "division by zero"
                        : signal == SIGILL ? "invalid instruction"
                                           : "program aborted";
    fault_handler(fault);
    _exit(1);
}

void sy_catch_faults(void (*on_fault)(const char* fault)) {
    fault_handler = on_fault;
    static char stack[256 * 1'024];  // stack of the handler, as the crash may come from a full stack
    stack_t own = {};
    own.ss_sp = stack;
    own.ss_size = sizeof stack;
    sigaltstack(&own, nullptr);
    struct sigaction action = {};
    action.sa_handler = receive_signal;
    // The handler runs on a stack of its own. If the handler crashes too, SA_NODEFER lets it be called again,
    // so that it can still delete a half-written file and end the program.
    action.sa_flags = SA_ONSTACK | SA_NODEFER;
    for (int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) sigaction(signal, &action, nullptr);
    // Call backtrace once now: its first call allocates memory, which may not work after a crash.
    void* frame;
    backtrace(&frame, 1);
}

static void write_all(int file, const char* text) {
    for (size_t left = strlen(text); left > 0;) {
        const ssize_t written = write(file, text, left);
        if (written <= 0) return;
        text += written;
        left -= size_t(written);
    }
}

void sy_append(const char* path, std::initializer_list<const char*> texts) {
    const int file = open(path, O_WRONLY | O_APPEND);
    if (file < 0) return;
    for (const char* text : texts) write_all(file, text);
    close(file);
}

void sy_append_call_stack(const char* path) {
    const int file = open(path, O_WRONLY | O_APPEND);
    if (file < 0) return;
    void* frames[64];
    backtrace_symbols_fd(frames, backtrace(frames, 64), file);
    close(file);
}

void sy_print_error(std::initializer_list<const char*> texts) {
    for (const char* text : texts) write_all(STDERR_FILENO, text);
}
