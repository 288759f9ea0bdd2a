// Language packs (translations of the game's texts): what they change in open windows, and faulty files.
#include "ui/language.h"

#include <fstream>

#include "base/utility.h"
#include "support/own_folder.h"
#include "support/windows.h"
#include "ui/language_local.h"
#include "ui/win_local.h"

namespace {

void write(const std::string& path, const std::string& text) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::ofstream(path, std::ios::binary) << text;
}

std::string read(const std::string& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
}

struct language : Windows {
    std::unique_ptr<Own_folder> folder;
    void SetUp() override {
        Windows::SetUp();  // must come first, as it reads bitmaps from the game folder
        folder = std::make_unique<Own_folder>();
        ut_open_logs();
    }
    void TearDown() override {
        lnld_load_language_pack("");
        ut_close_logs();
        folder.reset();
        Windows::TearDown();
    }
};

TEST_F(language, switching_packs_changes_every_caption_of_an_open_window) {
    write("language/Probe/windows/a.txt",
          "\xef\xbb\xbf# the options\n"
          "WINDOW {OPTIONS} {EINSTELLUNGEN}\n"
          "COMPONENT {LOAD GAME}{LADEN}  COMPONENT {DISPLAY LABELS} {NAMEN ZEIGEN}\n"
          "MENUBAR {CONTACTS} {KONTAKTE}\n"
          "WINDOW {OTHER} {ANDERES}\nCOMPONENT {QUIT} {WEG}\n");
    write("language/Probe/general/b.txt", "TEXT {QUIT} {ENDE}\nTEXT {CLASH} {DOPPELT}\n");
    ln_det_available_language_pack();
    ASSERT_EQ(ln_pack_count, 2);

    WNT_win& win = add("OPTIONS", {20, 20, 300, 200});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 260, 160}, WN_FRAMED, nullptr);
    static int32_t on;
    wn_add_button(pane, 0, "LOAD GAME", 10, 10, 100);
    wn_add_check_box(pane, 1, "DISPLAY LABELS         ", 10, 30, &on);
    wn_add_button(pane, 2, "QUIT", 10, 50, 100);
    wn_add_button(pane, 3, "MUSIC", 10, 70, 100);
    const auto shown = [&](int slot) {
        draw();
        const WNT_component& c = pane.components[slot];
        return std::string(c.translation ? c.translation : c.caption);
    };
    EXPECT_EQ(shown(0), "LOAD GAME");
    lnld_load_language_pack("Probe");
    EXPECT_EQ(shown(0), "LADEN");
    EXPECT_EQ(shown(1), "NAMEN ZEIGEN           ") << "as long as the English text, so that columns stay";
    EXPECT_EQ(shown(2), "ENDE") << "not the other window's";
    EXPECT_EQ(shown(3), "MUSIC") << "what is missing stays English";
    EXPECT_STREQ(ln_window_text("OPTIONS", "OPTIONS"), "EINSTELLUNGEN");
    EXPECT_STREQ(ln_general_texts[KB_CLASH], "DOPPELT");
    wn_set_caption(pane.components[0], "QUIT");
    EXPECT_EQ(shown(0), "ENDE");

    // A damaged settings file could contain a name with "..". It must not lead out of the folder of language
    // packs.
    lnld_load_language_pack("../Probe");
    EXPECT_EQ(shown(2), "ENDE");
    lnld_load_language_pack("");
    EXPECT_EQ(shown(1), "DISPLAY LABELS         ");
    EXPECT_EQ(shown(2), "QUIT");
    EXPECT_STREQ(ln_general_texts[KB_CLASH], "CLASH");
}

TEST_F(language, the_sound_parts_of_a_faulty_file_are_still_used) {
    const std::string lengthy(5'000, 'x');
    const struct {
        const char* what;
        std::string file;
        const char *english, *expected;
        const char* log;  // part of the error in the log; null if there must be none
    } cases[] = {
        {"brace left open", "TEXT {One} {Eins\nTEXT {Two} {Zwei}", "Two", "Zwei", "line 1"},
        {"what an open brace holds", "TEXT {One} {Eins\nTEXT {Two} {Zwei}", "One", "Eins", "line 1"},
        {"brace too many", "TEXT {One} {Eins}}}\nTEXT {Two} {Zwei}", "Two", "Zwei", "unknown word }"},
        {"unknown word", "CAPTION {One} {Eins} TEXT {Two} {Zwei}", "Two", "Zwei", "unknown word CAPTION"},
        {"translation missing", "TEXT {One}\nTEXT {Two} {Zwei}", "Two", "Zwei", "each in braces"},
        {"nothing behind the word", "TEXT {Two} {Zwei} TEXT", "Two", "Zwei", "each in braces"},
        {"over-long text", "TEXT {One} {" + lengthy + "} TEXT {Two} {Zwei}", "Two", "Zwei", "cut"},
        {"over-long word", lengthy + " TEXT {Two} {Zwei}", "Two", "Zwei", "unknown word xxx"},
        {"accents and other signs",
         "TEXT {Two} {\xc3\x9c\xc3\x9f\xc3\xa9 \xc5\x82 \xe2\x80\x94 \xc2\xa3 \xe6\x97\xa5}", "Two",
         "Usse l - £ ?", nullptr},
        {"no UTF-8", "TEXT {Two} {\xa3 \xff \xc3", "Two", "£ y A", "not closed"},
        {"empty", "", "Two", "Two", nullptr},
        {"other values than in English", "DESCRIPTION {REWARD : £%d} {LOHN : £%s}", "REWARD : £%d",
         "REWARD : £%d", "other values"},
        {"a value too many", "TEXT {Two} {Zwei %s}", "Two", "Two", "other values"},
        {"an absurd width", "DESCRIPTION {%d t} {%2000000000d t}", "%d t", "%d t", "other values"},
        {"an absurd precision", "DESCRIPTION {%d t} {%.101d t}", "%d t", "%d t", "other values"},
        {"the same values", "DESCRIPTION {%s for %-5d%%} {%10s: %d%%}", "%s for %-5d%%", "%10s: %d%%",
         nullptr},
    };
    for (const auto& c : cases) {
        ut_open_logs();
        LNT_pack pack;
        lnld_read_text(lnld_font_bytes(c.file), "probe.txt", pack);
        ln_use_pack(std::move(pack));
        const bool contract = c.file.find("DESCRIPTION") == 0;  // texts of contracts have a list of their own
        EXPECT_STREQ(contract ? ln_contract_text(c.english) : ln_text(c.english), c.expected) << c.what;
        ut_close_logs();
        const std::string log = read("error_fl.txt");
        EXPECT_EQ(log.find(c.log ? c.log : "probe.txt") != std::string::npos, c.log != nullptr)
            << c.what << log;
    }
    EXPECT_LE(std::string(ln_text("One")).size(), LN_TEXT_LENGTH);
}

// Texts name a key by its command or by the usual key for it: <Accelerate>, <Y>. Both are replaced by the
// name of the key that the player has chosen for the command, also in translations.
TEST_F(language, help_and_menus_name_the_keys_that_the_player_has_chosen) {
    // For a page of the help, a language pack has the English title, and then the translated title and text.
    // For an entry of a menu, it has the English text and the translation.
    write("language/Probe/help/a.txt", "PAGE {FLYING} {FLIEGEN\nSchneller mit <Accelerate>.}\n");
    write("language/Probe/windows/a.txt",
          "MENUBAR {SHIPYARD  <Y>} {WERFT  <Y>} MENUBAR {UNDOCK  <U>} {ABLEGEN}\n");
    ln_det_available_language_pack();  // finds the pack "Probe"
    // Selects the page FLYING in the list of the help, and opens it.
    WNT_component& list = hl_help_win->panes[0].components[0];
    list.selected = 0;
    while (list.selected < list.row_count && strcmp(list.rows[list.selected].text, "FLYING")) ++list.selected;
    ASSERT_LT(list.selected, list.row_count);
    hl_help_win->panes[0].callback(0, 0);
    const auto page = [] {
        hl_draw_help_win();
        return std::string(hl_help_win->panes[1].text);
    };
    EXPECT_NE(page().find("<=>"), std::string::npos) << "the usual key for Accelerate is =";
    kb_tactical_keys[KB_TACTICAL_ACCELERATE].key = DI_KEY_INSERT;
    EXPECT_NE(page().find("<Insert>"), std::string::npos);
    lnld_load_language_pack("Probe");
    EXPECT_EQ(page(), "Schneller mit <Insert>.\n");
    EXPECT_STREQ(list.rows[list.selected].text, "FLIEGEN");

    // Adds a menu bar with two entries. The keys that they name belong to the commands in kb_dock_keys.
    WNT_win& bar = add("", {0, 0, 0, 0});
    wn_set_menu_bar(bar, kb_dock_keys);
    wn_add_menu(bar, 20, "STOCK");
    for (const char* caption : {"SHIPYARD  <Y>", "UNDOCK  <U>"}) wn_add_menu_item(bar, caption, &bar);
    kb_dock_keys[KB_DOCK_SHIPYARD].key = DI_KEY_HOME;
    EXPECT_EQ(wn_menu_text(bar, 0, 0), "WERFT  <Home>");
    EXPECT_EQ(wn_menu_text(bar, 0, 1), "ABLEGEN") << "this translation names no key";
    kb_load_default_key_maps();
}

}  // namespace
