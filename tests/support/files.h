// files.h: what a test writes into its own folder, and what the game wrote there.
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

// What the error log says from here on. The test must stand in a folder of its own.
struct Error_log {
    Error_log() { ut_open_logs(); }
    ~Error_log() { ut_close_logs(); }
    std::string text() const { return read_text("error_fl.txt"); }
};
