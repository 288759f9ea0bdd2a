#include "scenes/game_folder.h"

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/system.h"

namespace fs = std::filesystem;

static bool is_data(const std::string& name) {
    return (name[0] != '.' || name == SY_MADE_FILES) && name != "user" && name != "snaps" &&
           !name.ends_with("_fl.txt");
}

static void link_data(const fs::path& from, const fs::path& to, const fs::path& game_folder) {
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path own = to / entry.path().filename();
        if (!is_data(entry.path().filename()) || entry.path() == game_folder) continue;
        if (entry.is_directory()) {
            link_data(entry.path(), own, game_folder);
        } else if (!fs::exists(own)) {
            fs::remove(own);  // a link to data that has moved
            fs::create_symlink(entry.path(), own);
        }
    }
}

bool scene_enter_game_folder(const std::string& path) {
    try {
        const fs::path folder = fs::weakly_canonical(fs::absolute(path));
        link_data(fs::current_path(), folder, folder);
        fs::create_directories(folder / "user");
        fs::current_path(folder);
        return true;
    } catch (const fs::filesystem_error& error) {
        fprintf(stderr, "can't make the game folder %s: %s\n", path.c_str(), error.code().message().c_str());
        return false;
    }
}

bool scene_enter_new_game_folder(const std::string& path) {
    std::error_code ignored;
    fs::remove_all(path, ignored);
    return scene_enter_game_folder(path);
}

std::vector<std::string> scene_list_errors() {
    std::vector<std::string> entries;
    std::ifstream log("error_fl.txt");
    for (std::string line; std::getline(log, line);) {
        if (line.starts_with("FILE  ")) entries.emplace_back();
        if (!entries.empty() && !line.empty()) entries.back() += line + "\n";
    }
    std::erase_if(entries, [](const std::string& entry) {
        const auto has = [&entry](const char* text) { return entry.find(text) != entry.npos; };
        return has("\nSHUTTING DOWN") ||
               (has("\nError loading File user/") && has(".sav ") && has("No such file") && !has("saves/"));
    });
    return entries;
}
