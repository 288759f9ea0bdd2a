// If a shader can't be loaded, the program ends with a message. To survive this, the test runs each case in a
// copy of its own process. The copy opens the game's window with d3d_open. The test itself must not open one,
// because its copies couldn't use it.
#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "base/utility.h"
#include "device/picture/shader_lib.h"

static const char* const PATH = "shaders/pixel/colour_key_ps.txt";

static void load_shaders() {
    if (d3d_open({320, 200, 32}, true) != 0) exit(3);
    sh_load_shaders();
    exit(0);
}

TEST(shader_faults, the_message_names_file_and_line) {
    // Damages a copy of the shaders, because other tests may read the originals at the same time.
    namespace fs = std::filesystem;
    const fs::path folder = "shader_faults_test", saved = fs::absolute(PATH);
    fs::create_directories(folder);
    fs::copy("shaders", folder / "shaders",
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    fs::current_path(folder);
    // The variable uv9 in line 3 doesn't exist.
    const std::string faulty = "// A comment.\nvoid main() {\n    colour = texture(tex0, uv9);\n}\n";
    ASSERT_EQ(ut_save_file(PATH, faulty.data(), faulty.size()), 0);
    EXPECT_EXIT(load_shaders(), testing::ExitedWithCode(1), "shaders/pixel/colour_key_ps.txt(.|\n)*3.*uv9");
    remove(PATH);  // a missing file
    EXPECT_EXIT(load_shaders(), testing::ExitedWithCode(1), PATH);
    fs::copy(saved, PATH);  // the right file
    EXPECT_EXIT(load_shaders(), testing::ExitedWithCode(0), "");
}
