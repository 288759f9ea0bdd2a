#include "options/keyboard.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <cstring>
#include <vector>

#include "base/utility.h"
#include "device/input/key_codes.h"
#include "device/input/key_maps.h"
#include "support/own_folder.h"

namespace {

constexpr size_t SIZE = 12'072;
constexpr int ENTRIES = 72;  // offset of entry 0

struct keyboard : testing::Test {
    Own_folder folder;
    std::vector<uint8_t> file = std::vector<uint8_t>(SIZE);

    void save_with_key(int key) {
        kb_load_default_key_maps();
        kb_main_keys[KB_MAIN_HELP].key = key;
        kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key = key;
        ASSERT_EQ(op_save_keyboard_map(), 0);
        ASSERT_EQ(ut_load_file("user/keyboard.sav", file.data(), SIZE), 0);
        EXPECT_EQ(std::filesystem::file_size("user/keyboard.sav"), SIZE);
    }
    void load(size_t size = SIZE) {
        ut_save_file("user/keyboard.sav", file.data(), size);
        kb_load_default_key_maps();
        op_load_keyboard_map();
    }
    void set_word(size_t offset, int32_t value) { memcpy(&file[offset], &value, 4); }
};

TEST_F(keyboard, bindings_survive_a_restart) {
    save_with_key(DI_KEY_F7);
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_F7);
    EXPECT_EQ(kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key, DI_KEY_F7);
    EXPECT_EQ(kb_main_keys[KB_MAIN_PAUSE].key, DI_KEY_SPACE);
    // The first entry belongs to no table.
    for (size_t i = 36; i < ENTRIES + 12; ++i) EXPECT_EQ(file[i], 0);
}

TEST_F(keyboard, missing_short_or_foreign_files_leave_the_defaults) {
    op_load_keyboard_map();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    save_with_key(DI_KEY_F7);
    load(SIZE - 1);
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    set_word(0, 2);
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
}

TEST_F(keyboard, damaged_entries_keep_their_default_and_nothing_else_is_lost) {
    save_with_key(DI_KEY_F7);
    const size_t help = ENTRIES + 12 * (1 + KB_MAIN_HELP);
    set_word(help + 4, 256);          // the first code that is no key
    set_word(help + 12, -1);          // an end marker in the middle of the table
    set_word(4 + 4 * 1, 1'000 - 10);  // tactical keys would end behind the file
    set_word(4 + 4 * 2, -5);          // info keys begin before it
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    EXPECT_EQ(kb_main_keys[KB_MAIN_PAUSE].action, 400);
    EXPECT_EQ(kb_main_keys[KB_MAIN_COUNT].action, -1);
    EXPECT_EQ(kb_tactical_keys[KB_TACTICAL_AFTERBURNER].key, DI_KEY_X);
    EXPECT_EQ(kb_info_keys[KB_INFO_SCANNER].key, DI_KEY_L);
    EXPECT_EQ(kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key, DI_KEY_F7);
}

// Keys that work at the same time must differ from the start, or the options show clashes at once.
TEST_F(keyboard, defaults_have_no_clash) {
    kb_load_default_key_maps();
    const auto clash = [](const KBT_key_map* a, const KBT_key_map* b) {
        for (const KBT_key_map* i = a; i->action != -1; ++i)
            for (const KBT_key_map* k = b; k->action != -1; ++k)
                if (i != k && i->key == k->key) return true;
        return false;
    };
    for (const KBT_key_map* table : kb_tables) {
        EXPECT_FALSE(clash(table, table)) << kb_english_text(table->action);
        EXPECT_FALSE(clash(table, kb_main_keys)) << kb_english_text(table->action);
    }
    EXPECT_FALSE(clash(kb_galaxy_keys, kb_galaxy_view_keys));
    EXPECT_FALSE(clash(kb_galaxy_keys, kb_galaxy_move_keys));
}

}  // namespace
