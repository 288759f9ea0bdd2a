#include "options/keyboard.h"

#include <cstdint>

#include "base/utility.h"
#include "device/input/key_maps.h"

static constexpr const char* PATH = "user/keyboard.sav";

constexpr int FILE_KEYS = 1'000;  // keys that the file has room for

namespace {
struct Keyboard_file {
    int32_t version;
    int32_t first_entry[KB_TABLES];  // index in `entry` at which each table begins
    int32_t unused[9];
    KBT_key_map entry[FILE_KEYS];
};
}  // namespace
static_assert(sizeof(Keyboard_file) == 12'072);

static constexpr int32_t VERSION = 1;
// Index in Keyboard_file::entry at which this version of the game writes each table
static constexpr int32_t FIRST_ENTRIES[KB_TABLES] = {1, 50, 100, 150, 200, 300, 350, 375};

static int count_keys(const KBT_key_map* table) {
    int n = 0;
    while (table[n].action != -1) ++n;  // -1 marks the end of a table
    return n;
}

static void load_key(KBT_key_map& key, const KBT_key_map& stored) {
    // If an older game wrote the file, this entry may be empty or belong to another action.
    if (stored.action != key.action || stored.key < 1 || stored.key > 255) return;
    key.key = stored.key;
    // The only valid mark, KB_CLASH, warns the player that the key is used twice.
    key.mark = stored.mark == KB_CLASH ? KB_CLASH : KB_NO_MARK;
}

void op_load_keyboard_map() {
    kb_load_default_key_maps();
    static Keyboard_file file;
    // ut_load_file returns 0 on success. Without a usable file, the defaults stay.
    if (ut_load_file(PATH, &file, sizeof file) || file.version != VERSION) return;
    for (int t = 0; t < KB_TABLES; ++t) {
        KBT_key_map* table = kb_tables[t];
        const int count = count_keys(table), first = file.first_entry[t];
        if (first < 0 || first > FILE_KEYS - count) continue;
        for (int i = 0; i < count; ++i) load_key(table[i], file.entry[first + i]);
    }
}

int op_save_keyboard_map() {
    static Keyboard_file file;
    file = {};
    file.version = VERSION;
    for (int t = 0; t < KB_TABLES; ++t) {
        file.first_entry[t] = FIRST_ENTRIES[t];
        const int count = count_keys(kb_tables[t]);
        for (int i = 0; i < count; ++i) file.entry[FIRST_ENTRIES[t] + i] = kb_tables[t][i];
    }
    return ut_save_file(PATH, &file, sizeof file);
}

static void op_clear_key_clashes(KBT_key_map* table) {
    for (; table->action != -1; ++table) table->mark = KB_NO_MARK;
}

// If both tables are the same, marks the keys that this table contains twice.
static void op_mark_key_clashes(KBT_key_map* one, KBT_key_map* other) {
    for (KBT_key_map* a = one; a->action != -1; ++a)
        for (KBT_key_map* b = other; b->action != -1; ++b)
            if (a != b && a->key == b->key) a->mark = b->mark = KB_CLASH;
}

void op_mark_all_key_clashes() {
    for (KBT_key_map* table : kb_tables) op_clear_key_clashes(table);
    for (KBT_key_map* table : kb_tables) {
        op_mark_key_clashes(table, table);
        op_mark_key_clashes(table, kb_main_keys);  // these keys work on every screen
    }
    // The galactic map has two more sets of keys, for its two kinds of camera: circling a star, or flying
    // freely. Only one camera is in use at a time, so these two sets can't clash with each other.
    op_mark_key_clashes(kb_galaxy_keys, kb_galaxy_view_keys);
    op_mark_key_clashes(kb_galaxy_keys, kb_galaxy_move_keys);
}
