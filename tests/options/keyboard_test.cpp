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

// The file with the player's keys has four parts: its version; for each table of keys, the number of the
// table's first entry; an unused part; and the entries of all tables. An entry (KBT_key_map) holds an action,
// its key, and whether another action has the same key. All values have 4 bytes.
constexpr size_t SIZE = 12'072;                                 // of the file, in bytes
constexpr size_t FIRST_ENTRIES = 4, UNUSED = 36, ENTRIES = 72;  // offsets of the file's parts 2 to 4
constexpr size_t ENTRY = 12;                                    // size of an entry

struct keyboard : testing::Test {
    Own_folder folder;
    std::vector<uint8_t> file = std::vector<uint8_t>(SIZE);

    // Saves a file in which two commands have this key, and reads it into `file`.
    void save_with_key(int key) {
        kb_load_default_key_maps();
        kb_main_keys[KB_MAIN_HELP].key = key;
        kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key = key;
        ASSERT_EQ(op_save_keyboard_map(), 0);
        ASSERT_EQ(ut_load_file("user/keyboard.sav", file.data(), SIZE), 0);
        EXPECT_EQ(std::filesystem::file_size("user/keyboard.sav"), SIZE);
    }
    // Writes the first `size` bytes of `file` and lets the game load them.
    void load(size_t size = SIZE) {
        ut_save_file("user/keyboard.sav", file.data(), size);
        kb_load_default_key_maps();
        op_load_keyboard_map();
    }
    void set_word(size_t offset, int32_t value) { memcpy(&file[offset], &value, 4); }
};

// Changes two commands to F7. All other keys must keep their defaults.
TEST_F(keyboard, the_players_keys_are_kept_after_a_restart) {
    save_with_key(DI_KEY_F7);
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_F7);
    EXPECT_EQ(kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key, DI_KEY_F7);
    EXPECT_EQ(kb_main_keys[KB_MAIN_PAUSE].key, DI_KEY_SPACE);
    // These bytes must stay 0: an unused part of the file, and entry 0, which belongs to no table of keys.
    for (size_t i = UNUSED; i < ENTRIES + ENTRY; ++i) EXPECT_EQ(file[i], 0);
}

TEST_F(keyboard, without_a_valid_file_the_default_keys_are_used) {
    op_load_keyboard_map();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    save_with_key(DI_KEY_F7);
    load(SIZE - 1);
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    set_word(0, 2);  // an unknown version
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
}

// The player has chosen F7 for the help (in the main table of keys) and for a movement on the galactic map.
// Then two entries of the main table are damaged: those for the help and for the pause.
TEST_F(keyboard, damaged_entries_get_their_default_and_all_others_are_loaded) {
    save_with_key(DI_KEY_F7);
    constexpr int32_t PAUSE_ACTION = 400;  // players' key files hold this number, so it must never change
    // Where entries of the main table begin in the file. Entry 0 of the file is unused.
    const auto main_entry = [](size_t key) { return ENTRIES + ENTRY * (1 + key); };
    constexpr size_t ACTION = 0, KEY = 4;              // fields of an entry
    set_word(main_entry(KB_MAIN_HELP) + KEY, 256);     // codes of keys end at 255
    set_word(main_entry(KB_MAIN_PAUSE) + ACTION, -1);  // the action -1 marks the end of a table
    load();
    EXPECT_EQ(kb_main_keys[KB_MAIN_HELP].key, DI_KEY_H);
    EXPECT_EQ(kb_main_keys[KB_MAIN_PAUSE].action, PAUSE_ACTION);
    EXPECT_EQ(kb_main_keys[KB_MAIN_COUNT].action, -1) << "the table still ends after its last key";
    EXPECT_EQ(kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key, DI_KEY_F7) << "this entry isn't damaged";
}

// The file has 1,000 entries for all tables of keys, and says for each table where in these entries it
// begins.
TEST_F(keyboard, tables_that_would_begin_or_end_outside_the_file_get_their_defaults) {
    save_with_key(DI_KEY_F7);
    constexpr size_t TACTICAL = 1, INFORMATION = 2;  // numbers of tables
    // Damages the file: the last keys of the tactical table now lie behind the file's last entry, and the
    // next table begins before the first entry.
    set_word(FIRST_ENTRIES + 4 * TACTICAL, 1'000 - 10);
    set_word(FIRST_ENTRIES + 4 * INFORMATION, -5);
    load();
    EXPECT_EQ(kb_tactical_keys[KB_TACTICAL_AFTERBURNER].key, DI_KEY_X);
    EXPECT_EQ(kb_info_keys[KB_INFO_SCANNER].key, DI_KEY_L);
    EXPECT_EQ(kb_galaxy_move_keys[KB_GALAXY_MOVE_FORWARDS].key, DI_KEY_F7) << "this table isn't damaged";
}

// If two commands work at the same time, they must have different keys. Otherwise the options would report
// clashes before the player has changed anything.
TEST_F(keyboard, default_keys_have_no_clash) {
    kb_load_default_key_maps();
    // Returns whether two commands of these tables have the same key.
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
    // The galactic map has keys that always work, and others for each of the two modes of its camera.
    EXPECT_FALSE(clash(kb_galaxy_keys, kb_galaxy_view_keys));
    EXPECT_FALSE(clash(kb_galaxy_keys, kb_galaxy_move_keys));
}

}  // namespace
