// The program corvane_content: fills the game folder FOLDER with the files of the folder DATA and with the
// pictures, models and sounds that it makes itself. Files that players made or edited stay as they are.
//
// Usage: corvane_content DATA FOLDER
#include "content.h"

#include <zlib.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <thread>

#include "base/system.h"
#include "made_files.h"

namespace fs = std::filesystem;

void fail(const std::string& message) {
    fprintf(stderr, "corvane_content: %s\n", message.c_str());
    _Exit(1);  // exit() would destroy globals that other threads still use
}

void fail_on_file(const char* verb, const std::string& path) {
    const char* reason = strerror(errno);
    fail(std::string("can't ") + verb + " " + path + ": " + reason);
}

void write_file(const std::string& path, const void* bytes, size_t size) {
    FILE* file = fopen(path.c_str(), "wb");
    const bool good = file && fwrite(bytes, 1, size, file) == size;
    if (!file || fclose(file) != 0 || !good) fail_on_file("write", path);
}

void write_file(const std::string& path, const std::string& text) {
    write_file(path, text.data(), text.size());
}

static void unpack_file(const std::string& from, const std::string& to) {
    gzFile file = gzopen(from.c_str(), "rb");
    if (!file) fail_on_file("read", from);
    std::string text;
    std::vector<char> part(1 << 20);
    int read;
    while ((read = gzread(file, part.data(), unsigned(part.size()))) > 0)
        text.append(part.data(), size_t(read));
    // gzread finds damage (-1), and gzclose a file that ends too early.
    if (read < 0 || gzclose(file) != Z_OK) fail("can't unpack " + from);
    write_file(to, text);
}

static void copy_file(const std::string& from, const std::string& to) {
    std::vector<uint8_t> bytes;
    if (!sy_read_file(from.c_str(), bytes)) fail_on_file("read", from);
    write_file(to, bytes.data(), bytes.size());
}

void add_data_files(std::vector<Job>& jobs, const std::string& data) {
    std::error_code error;
    const fs::recursive_directory_iterator entries(data, error);
    if (error) fail("can't read " + data + ": " + error.message());
    for (const fs::directory_entry& entry : entries) {
        if (!entry.is_regular_file()) continue;
        const std::string from = entry.path();
        const std::string path = fs::relative(entry.path(), data);
        if (entry.path().extension() == ".gz")
            jobs.push_back(
                {path.substr(0, path.size() - 3), [from](const std::string& to) { unpack_file(from, to); }});
        else
            jobs.push_back({path, [from](const std::string& to) { copy_file(from, to); }});
    }
}

static void make_folder(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) fail("can't make the folder " + folder.string() + ": " + error.message());
}

int main(int argc, char** argv) {
    if (argc != 3) fail("usage: corvane_content DATA FOLDER");
    const fs::path data = fs::absolute(argv[1]);  // absolute, because the program now enters the game folder
    make_folder(argv[2]);
    if (!sy_enter_folder(argv[2])) fail_on_file("enter", argv[2]);
    read_made_files();

    std::vector<Job> jobs;
    add_data_files(jobs, data);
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

    // The game needs these folders even while they are empty.
    for (const char* folder :
         {"user/saves", "user/recycle", "snaps", "language", "ogg", "textures/templates"})
        make_folder(folder);
    for (const Job& job : jobs)
        if (fs::path(job.path).has_parent_path()) make_folder(fs::path(job.path).parent_path());

    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();)
            if (!jobs[i].by_game) make_file(jobs[i]);
    };
    std::vector<std::thread> threads;
    // This thread works, too, so there is one thread less to start than there are cores.
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(work);
    work();
    for (std::thread& thread : threads) thread.join();
    for (const Job& job : jobs)
        if (job.by_game) make_file(job);
    finish_made_files();
}
