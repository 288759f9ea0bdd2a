// own_folder.h: gives a test an empty working folder with a folder user/ in it, so that its files don't get
// in the way of other tests. The folder is deleted at the end of the test.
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
