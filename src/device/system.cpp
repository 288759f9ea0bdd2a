#include "device/system.h"

#include <dirent.h>
#include <sys/stat.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

static int64_t now(clockid_t clock, int64_t ticks_a_second) {
    timespec t;
    clock_gettime(clock, &t);
    return t.tv_sec * ticks_a_second + t.tv_nsec / (1'000'000'000 / ticks_a_second);
}

int64_t sy_counter() {
    return now(CLOCK_MONOTONIC, 1'000'000'000);
}
int64_t sy_counter_frequency() {
    return 1'000'000'000;
}
int64_t sy_milliseconds() {
    return now(CLOCK_MONOTONIC, 1'000);
}
int64_t sy_date() {
    return time(nullptr);
}

void sy_sleep(int milliseconds) {
    timespec t = {milliseconds / 1'000, milliseconds % 1'000 * 1'000'000L};
    while (nanosleep(&t, &t) && errno == EINTR) {
    }
}

bool sy_enter_folder(const char* path) {
    return chdir(path) == 0;
}

static bool is_folder(const std::string& path) {
    struct stat s;
    return stat(path.c_str(), &s) == 0 && S_ISDIR(s.st_mode);
}

bool sy_make_folder(const char* path) {
    return mkdir(path, 0777) == 0 || is_folder(path);
}
bool sy_file_exists(const char* path) {
    return access(path, F_OK) == 0;
}

static std::vector<std::string> list(const char* folder, const char* begins, const char* ends, bool folders) {
    std::vector<std::string> names;
    DIR* dir = opendir(folder);
    if (!dir) return names;
    while (const dirent* e = readdir(dir)) {
        const std::string name = e->d_name;
        const size_t tail = strlen(ends);
        if (name[0] == '.' || name.compare(0, strlen(begins), begins) || name.size() < tail ||
            name.compare(name.size() - tail, tail, ends))
            continue;
        if (is_folder(std::string(folder) + "/" + name) == folders) names.push_back(name);
    }
    closedir(dir);
    std::sort(names.begin(), names.end());
    return names;
}

std::vector<std::string> sy_list_files(const char* folder, const char* begins, const char* ends) {
    return list(folder, begins, ends, false);
}
std::vector<std::string> sy_list_folders(const char* folder) {
    return list(folder, "", "", true);
}
