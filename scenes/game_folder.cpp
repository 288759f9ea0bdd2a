#include "scenes/game_folder.h"

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/system.h"

namespace fs = std::filesystem;

// Everything else in a game folder belongs to a player, or is a log. The name of SY_MADE_FILES begins with a
// dot, but this file is data.
static bool is_data(const std::string& name) {
    return (name[0] != '.' || name == SY_MADE_FILES) && name != "user" && name != "snaps" &&
           !name.ends_with("_fl.txt");
}

// Doesn't enter the folder `skipped`: the new game folder itself may lie within `from`.
static void link_data(const fs::path& from, const fs::path& to, const fs::path& skipped) {
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path own = to / entry.path().filename();
        if (!is_data(entry.path().filename()) || entry.path() == skipped) continue;
        if (entry.is_directory()) {
            link_data(entry.path(), own, skipped);
        } else if (!fs::exists(own)) {
            fs::remove(own);  // `exists` is also false for an old link to a file that has moved
            fs::create_symlink(entry.path(), own);
        }
    }
}

bool scene_enter_game_folder(const std::string& path) {
    try {
        const fs::path folder = fs::weakly_canonical(fs::absolute(path));
        const fs::path& skipped = folder;
        link_data(fs::current_path(), folder, skipped);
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
        // Each entry begins with such a line, and can have several lines.
        if (line.starts_with("FILE  ")) entries.emplace_back();
        if (!entries.empty() && !line.empty()) entries.back() += line + "\n";
    }
    // The end of the program writes an entry, too. A new player has no settings files (user/*.sav) yet.
    std::erase_if(entries, [](const std::string& entry) {
        const auto has = [&entry](const char* text) { return entry.find(text) != entry.npos; };
        return has("\nSHUTTING DOWN") ||
               (has("\nError loading File user/") && has(".sav ") && has("No such file") && !has("saves/"));
    });
    return entries;
}
