// Fills a game folder: corvane_content FOLDER. Files that players made there are left alone.
#include "content.h"

#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

namespace fs = std::filesystem;

// Names of the files that the last run made: those that are no longer made are removed, and no others.
// Written last, so that its date tells when the folder was complete (tools/make_content).
static const char* const MADE_FILES = ".made_files";

void fail(const std::string& message) {
    fprintf(stderr, "corvane_content: %s\n", message.c_str());
    _Exit(1);  // other threads may still be drawing
}

void write_file(const std::string& path, const void* bytes, size_t size) {
    FILE* file = fopen(path.c_str(), "wb");
    const bool good = file && fwrite(bytes, 1, size, file) == size;
    if (!file || fclose(file) != 0 || !good) fail("can't write " + path);
}

void write_file(const std::string& path, const std::string& text) {
    write_file(path, text.data(), text.size());
}

static void unpack(const std::string& from, const std::string& to) {
    gzFile file = gzopen(from.c_str(), "rb");
    if (!file) fail("can't read " + from);
    std::string text;
    std::vector<char> part(1 << 20);
    int read;
    while ((read = gzread(file, part.data(), unsigned(part.size()))) > 0)
        text.append(part.data(), size_t(read));
    if (read < 0 || gzclose(file) != Z_OK) fail("can't unpack " + from);
    write_file(to, text);
}

void add_data_files(std::vector<Job>& jobs) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(DATA_FOLDER)) {
        if (!entry.is_regular_file()) continue;
        const std::string from = entry.path();
        const std::string path = fs::relative(entry.path(), DATA_FOLDER);
        if (entry.path().extension() == ".gz")
            jobs.push_back(
                {path.substr(0, path.size() - 3), [from](const std::string& to) { unpack(from, to); }});
        else
            jobs.push_back({path, [from](const std::string& to) {
                                fs::copy_file(from, to, fs::copy_options::overwrite_existing);
                            }});
    }
}

static void remove_old_files(const std::vector<Job>& jobs) {
    std::set<std::string> made;
    for (const Job& job : jobs) made.insert(job.path);
    std::ifstream list(MADE_FILES);
    std::string path;
    while (std::getline(list, path))
        if (!made.count(path)) fs::remove(path);
    std::string text;
    for (const std::string& name : made) text += name + "\n";
    write_file(MADE_FILES, text);
}

int main(int argc, char** argv) {
    if (argc != 2) fail("usage: corvane_content FOLDER");
    std::error_code error;
    fs::create_directories(argv[1], error);
    fs::current_path(argv[1], error);
    if (error) fail(std::string("can't enter ") + argv[1]);

    std::vector<Job> jobs;
    add_data_files(jobs);
    add_fonts(jobs);
    add_ui_textures(jobs);
    add_engine_textures(jobs);
    add_ship_textures(jobs);
    add_station_textures(jobs);
    add_building_textures(jobs);
    add_plant_textures(jobs);
    add_animal_textures(jobs);
    add_weapon_textures(jobs);
    add_sky_textures(jobs);
    add_ground_textures(jobs);
    add_objects(jobs);
    add_animations(jobs);
    add_texture_templates(jobs);
    add_ship_templates(jobs);
    add_sounds(jobs);
    add_music(jobs);

    for (const char* folder : {"user/saves", "user/recycle", "snaps", "language", "ogg"})
        fs::create_directories(folder);
    for (const Job& job : jobs)
        if (fs::path(job.path).has_parent_path()) fs::create_directories(fs::path(job.path).parent_path());

    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();)
            if (!jobs[i].by_game) jobs[i].make(jobs[i].path);
    };
    std::vector<std::thread> threads;
    for (unsigned i = 1; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    work();
    for (std::thread& thread : threads) thread.join();
    for (const Job& job : jobs)
        if (job.by_game) job.make(job.path);
    remove_old_files(jobs);
}
