// files.h: reads and writes whole files, and reads the error log of the game.
#pragma once
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "base/utility.h"

inline std::string read_text(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

inline void write_text(const std::filesystem::path& path, const std::string& text) {
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
}

// Starts a new error log; text() returns what the game has written into it since. The test must run in a
// folder of its own (Own_folder).
struct Error_log {
    Error_log() { ut_open_logs(); }
    ~Error_log() { ut_close_logs(); }
    std::string text() const { return read_text("error_fl.txt"); }
};
