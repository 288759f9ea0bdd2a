#include "made_files.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <set>

#include "base/system.h"
#include "base/utility.h"

namespace fs = std::filesystem;

static const std::string LIST = SY_MADE_FILES;
// Lines of the same form, each added before its file is put in place: what a run that broke off has made is
// ours too.
static const std::string JOURNAL = ".made_files.part";
static const std::string ANY_SUM = "";  // of a name in a list from before the checksums

static std::map<std::string, std::set<std::string>> made_before;  // name: checksums
static std::map<std::string, std::string> made_now;
static std::mutex one_thread;

static std::string det_sum(const std::string& path) {
    std::vector<uint8_t> bytes;
    if (!sy_read_file(path.c_str(), bytes)) fail_on_file("read", path);
    return std::to_string(ut_add_to_sum(UT_EMPTY_SUM, bytes.data(), bytes.size()));
}

static bool was_made(const std::string& path, const std::string& sum) {
    const auto found = made_before.find(path);
    return found != made_before.end() && (found->second.contains(sum) || found->second.contains(ANY_SUM));
}

static void tell_edited(const std::string& path) {
    printf("corvane_content: %s was edited and stays as it is\n", path.c_str());
}

static void put_in_place(const std::string& aside, const std::string& path) {
    if (rename(aside.c_str(), path.c_str()) != 0) fail_on_file("write", path);
}

static void add_to_journal(const std::string& path, const std::string& sum) {
    const std::lock_guard lock(one_thread);
    FILE* file = fopen(JOURNAL.c_str(), "a");
    const bool good = file && fprintf(file, "\n%s\t%s", path.c_str(), sum.c_str()) > 0;
    if (!file || fclose(file) != 0 || !good) fail_on_file("write", JOURNAL);
}

// Whether it is a file of this folder. A list from elsewhere can name others, also behind a linked folder.
static bool is_here(const fs::path& path) {
    std::error_code error;
    return path.is_relative() && fs::canonical(path, error) == fs::current_path() / path &&
           fs::is_regular_file(path);
}

void read_made_files() {
    sy_remove_link(JOURNAL.c_str());
    for (const std::string& list : {LIST, JOURNAL}) {
        std::ifstream file(list);
        for (std::string line; std::getline(file, line);) {
            const size_t tab = line.find('\t');
            if (tab != std::string::npos && tab + 1 < line.size())
                made_before[line.substr(0, tab)].insert(line.substr(tab + 1));
            else if (list == LIST && !line.empty())
                made_before[line].insert(ANY_SUM);
        }
    }
}

void make_file(const Job& job) {
    const std::string aside = job.path + ".new";
    sy_remove_link(aside.c_str());
    job.make(aside);
    const std::string sum = det_sum(aside);
    const bool exists = sy_file_exists(job.path.c_str());
    const std::string old_sum = exists ? det_sum(job.path) : "";
    if (exists && old_sum != sum && !was_made(job.path, old_sum)) {
        tell_edited(job.path);
        remove(aside.c_str());
    } else {
        add_to_journal(job.path, sum);
        put_in_place(aside, job.path);
    }
    const std::lock_guard lock(one_thread);
    made_now[job.path] = sum;
}

void finish_made_files() {
    for (const auto& [path, sums] : made_before) {
        if (made_now.contains(path) || !is_here(path)) continue;
        if (!was_made(path, det_sum(path)))
            tell_edited(path);
        else if (remove(path.c_str()) != 0)
            fail_on_file("remove", path);
    }
    std::string text;
    for (const auto& [path, sum] : made_now) text += path + "\t" + sum + "\n";
    const std::string aside = LIST + ".new";
    sy_remove_link(aside.c_str());
    write_file(aside, text);
    put_in_place(aside, LIST);
    remove(JOURNAL.c_str());
}
