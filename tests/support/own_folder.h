// own_folder.h: an empty folder as the working folder of one test, with user/ in it, so that what the test
// writes meets nobody else. Gone at its end.
#pragma once
#include <cstdlib>
#include <filesystem>

struct Own_folder {
    std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::path path;
    Own_folder() {
        std::string name = std::filesystem::temp_directory_path() / "corvane_XXXXXX";
        if (!mkdtemp(name.data())) abort();
        path = name;
        std::filesystem::create_directory(path / "user");
        std::filesystem::current_path(path);
    }
    ~Own_folder() {
        std::filesystem::current_path(before);
        std::filesystem::remove_all(path);
    }
};
