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

static const std::string LIST_FILE = SY_MADE_FILES;
// The journal: the list of files that the current run has made so far. If the run is interrupted before it
// writes the complete list, the next run reads the journal.
static const std::string JOURNAL_FILE = ".made_files.part";
// Stands for any checksum: old versions of this program kept a list of files without checksums.
static const std::string ANY_CHECKSUM = "";

static std::map<std::string, std::set<std::string>> made_earlier;  // file name to the checksums it had
static std::map<std::string, std::string> made_now;  // file name to the checksum of the new contents
static std::mutex mutex;                             // protects made_now and JOURNAL_FILE

static std::string det_file_checksum(const std::string& path) {
    std::vector<uint8_t> bytes;
    if (!sy_read_file(path.c_str(), bytes)) fail_on_file("read", path);
    return std::to_string(ut_add_to_checksum(UT_EMPTY_CHECKSUM, bytes.data(), bytes.size()));
}

static bool was_made(const std::string& path, const std::string& checksum) {
    const auto found = made_earlier.find(path);
    return found != made_earlier.end() &&
           (found->second.contains(checksum) || found->second.contains(ANY_CHECKSUM));
}

static void report_edited_file(const std::string& path) {
    printf("corvane_content: %s was edited and stays as it is\n", path.c_str());
}

static void rename_file(const std::string& new_path, const std::string& path) {
    if (rename(new_path.c_str(), path.c_str()) != 0) fail_on_file("write", path);
}

// Each entry begins with a line break, so that it stays separate from an entry that an interrupted run left
// unfinished.
static void add_to_journal(const std::string& path, const std::string& checksum) {
    const std::lock_guard lock(mutex);
    FILE* file = fopen(JOURNAL_FILE.c_str(), "a");
    const bool good = file && fprintf(file, "\n%s\t%s", path.c_str(), checksum.c_str()) > 0;
    if (!file || fclose(file) != 0 || !good) fail_on_file("write", JOURNAL_FILE);
}

// The list of made files may name a file outside the folder, as "../file" or through a linked folder. Such a
// file must not be removed.
static bool is_in_game_folder(const fs::path& path) {
    std::error_code error;
    return path.is_relative() && fs::canonical(path, error) == fs::current_path() / path &&
           fs::is_regular_file(path);
}

void read_made_files() {
    sy_remove_link(JOURNAL_FILE.c_str());  // a link could lead to a file outside the folder
    for (const std::string& list : {LIST_FILE, JOURNAL_FILE}) {
        std::ifstream file(list);
        for (std::string line; std::getline(file, line);) {
            const size_t tab = line.find('\t');
            // An interrupted run may have left a line that ends before its checksum.
            const bool has_checksum = tab != std::string::npos && tab + 1 < line.size();
            if (has_checksum)
                made_earlier[line.substr(0, tab)].insert(line.substr(tab + 1));
            else if (list == LIST_FILE && !line.empty())  // a list of an old version, without checksums
                made_earlier[line].insert(ANY_CHECKSUM);
        }
    }
}

static bool is_edited(const std::string& path, const std::string& new_checksum) {
    if (!sy_file_exists(path.c_str())) return false;
    const std::string checksum = det_file_checksum(path);
    return checksum != new_checksum && !was_made(path, checksum);
}

void make_file(const Job& job) {
    const std::string new_path = job.path + ".new";
    sy_remove_link(new_path.c_str());  // a link could lead to a file outside the folder
    job.make(new_path);
    const std::string checksum = det_file_checksum(new_path);
    if (is_edited(job.path, checksum)) {
        report_edited_file(job.path);
        remove(new_path.c_str());
    } else {
        // The journal comes first. If this run is stopped after the renaming, the next run must know that the
        // player hasn't edited the new file.
        add_to_journal(job.path, checksum);
        rename_file(new_path, job.path);
    }
    const std::lock_guard lock(mutex);
    made_now[job.path] = checksum;
}

void finish_made_files() {
    for (const auto& [path, checksums] : made_earlier) {
        if (made_now.contains(path) || !is_in_game_folder(path)) continue;
        if (!was_made(path, det_file_checksum(path)))
            report_edited_file(path);
        else if (remove(path.c_str()) != 0)
            fail_on_file("remove", path);
    }
    // The new list replaces the old one in a single step, so that there is always a complete list.
    std::string text;
    for (const auto& [path, checksum] : made_now) text += path + "\t" + checksum + "\n";
    const std::string new_path = LIST_FILE + ".new";
    sy_remove_link(new_path.c_str());
    write_file(new_path, text);
    rename_file(new_path, LIST_FILE);
    remove(JOURNAL_FILE.c_str());
}
