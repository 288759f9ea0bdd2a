// galaxy.h: the whole galaxy, or one of a few stars, for a test.
#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "frame/maths.h"
#include "frame/utility.h"
#include "mesh/poly_def.h"
#include "planets/texture_utility.h"
#include "starmap/galaxy.h"
#include "starmap/galaxy_db.h"
#include "starmap/galaxy_edit_load.h"
#include "starmap/name.h"
#include "support/own_folder.h"

// The game folder's stars, names and system files; read once, and again after a test with few stars.
inline void start_galaxy() {
    if (gl_star_count) return;
    mt_init_tables();
    in_create_poly_defs();
    gl_init();
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
}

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
