// language_load.cpp: reads language packs. data/language/README describes their files.
#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>

#include "base/letters.h"
#include "base/system.h"
#include "base/utility.h"
#include "ui/language.h"
#include "ui/language_local.h"
#include "ui/render_dd.h"

char ln_pack_names[LN_MAX_PACKS][LN_PACK_NAME + 1];
int32_t ln_pack_count;

void ln_det_available_language_pack() {
    ut_copy_text(ln_pack_names[0], sizeof ln_pack_names[0], "English");
    ln_pack_count = 1;
    for (const std::string& name : sy_list_folders("language")) {
        if (name.size() > size_t(LN_PACK_NAME) || ln_pack_count == LN_MAX_PACKS) {
            UT_ERROR("Language pack left out : %s", name.c_str());
            continue;
        }
        ut_copy_text(ln_pack_names[ln_pack_count++], sizeof ln_pack_names[0], name.c_str());
        ut_diag("Language pack : %s\n", name.c_str());
    }
}

// ---- from UTF-8 to the characters of the font
std::string lnld_font_bytes(const std::string& utf8) {
    std::string text;
    for (size_t at = 0; at < utf8.size();) {
        const uint32_t c = lt_next_character(utf8, at);
        if (c == '\n' || (c < 256 && rndd_has_glyph(char(c))))
            text += char(c);
        else if (c == '\t')
            text += ' ';
        else if (c != '\r')
            text += lt_plain_letters(c, "?");
    }
    return text;
}

// ---- the entries of a language pack: a keyword, an English text and its translation, both in braces
namespace {
enum Keyword { WINDOW, COMPONENT, MENUBAR, TEXT, TITLE, DESCRIPTION, PAGE, KEYWORDS };
}  // namespace
static const struct {
    const char* word;
    size_t max_length;  // longest translation, in characters
} KEYWORD_TABLE[KEYWORDS] = {
    {"WINDOW", LN_TEXT_LENGTH}, {"COMPONENT", LN_TEXT_LENGTH}, {"MENUBAR", LN_TEXT_LENGTH},
    {"TEXT", LN_TEXT_LENGTH},   {"TITLE", LN_TEXT_LENGTH},     {"DESCRIPTION", LN_DESCRIPTION_LENGTH},
    {"PAGE", LN_PAGE_LENGTH},
};

namespace {
struct Reader {
    const std::string& text;
    const char* path;  // for error messages
    size_t at = 0;     // index of the next character to read

    int line() const { return 1 + int(std::count(text.begin(), text.begin() + long(at), '\n')); }

    // Returns false at the end of the text.
    bool skip_spaces() {
        while (at < text.size()) {
            if (text[at] == '#')
                at = std::min(text.find('\n', at), text.size());
            else if (text[at] == ' ' || text[at] == '\n')
                ++at;
            else
                return true;
        }
        return false;
    }

    // Returns false if no brace follows. If the closing brace is missing, the text ends at the end of its
    // line.
    bool read_braces(std::string& inside) {
        if (!skip_spaces() || text[at] != '{') return false;
        const size_t from = at + 1, end = text.find_first_of("{}", from);
        if (end == std::string::npos || text[end] == '{') {
            UT_ERROR("%s line %d : brace is not closed", path, line());
            at = std::min(text.find('\n', from), text.size());
            inside = text.substr(from, at - from);
            return true;
        }
        inside = text.substr(from, end - from);
        at = end + 1;
        return true;
    }

    std::string read_word() {
        const size_t from = at;
        at = std::min(text.find_first_of(" \n{}#", at), text.size());
        if (at == from) ++at;  // a brace in the wrong place: return it as a word, so that reading goes on
        return text.substr(from, at - from);
    }
};
}  // namespace

// `window` is the window to which the entries belong. The keyword WINDOW changes it.
static void add_entry(Reader& reader, Keyword keyword, std::string& window, LNT_pack& pack) {
    std::string english, text;
    const int line = reader.line();
    const bool has_english = reader.read_braces(english);
    const std::string key = ln_trim(english);
    // Even a faulty entry with the keyword WINDOW names the window to which the following entries belong.
    if (has_english && keyword == WINDOW) window = key;
    if (!has_english || !reader.read_braces(text)) {
        UT_ERROR("%s line %d : %s needs an English text and its translation, each in braces", reader.path,
                 line, KEYWORD_TABLE[keyword].word);
        return;
    }
    if (text.size() > KEYWORD_TABLE[keyword].max_length) {
        UT_ERROR("%s line %d : text is cut after %d characters", reader.path, line,
                 int(KEYWORD_TABLE[keyword].max_length));
        text.resize(KEYWORD_TABLE[keyword].max_length);
    }
    // Except for the pages of the help, texts can be printf format strings. If a translation asked for other
    // values than the English text, printf would read values that the game hasn't passed to it.
    if (keyword != PAGE && !ln_formats_match(english, text)) {
        UT_ERROR("%s line %d : translation has other values than the English text", reader.path, line);
        return;
    }
    switch (keyword) {
        case WINDOW:
        case COMPONENT:
        case MENUBAR: pack.windows[window][key] = text; break;
        case TEXT: pack.general[key] = text; break;
        case TITLE:
        case DESCRIPTION: pack.contracts[key] = text; break;
        case PAGE: pack.help[key] = text; break;
        case KEYWORDS: break;
    }
}

void lnld_read_text(const std::string& text, const char* path, LNT_pack& pack) {
    Reader reader = {text, path};
    std::string window;
    while (reader.skip_spaces()) {
        const int line = reader.line();
        const std::string word = reader.read_word();
        int keyword = 0;
        while (keyword < KEYWORDS && word != KEYWORD_TABLE[keyword].word) ++keyword;
        if (keyword < KEYWORDS) {
            add_entry(reader, Keyword(keyword), window, pack);
            continue;
        }
        UT_ERROR("%s line %d : unknown word %.40s", path, line, word.c_str());
        std::string ignored;  // the texts of the unknown keyword
        while (reader.read_braces(ignored)) {
        }
    }
}

void lnld_load_language_pack(const char* name) {
    if (!*name || !strcmp(name, ln_pack_names[0])) {
        ln_use_pack({});  // without translations the game is in English
        return;
    }
    // The name may come from a settings file, so accept only the folders that were found at start-up.
    int known = 1;  // pack 0 is English
    while (known < ln_pack_count && strcmp(name, ln_pack_names[known])) ++known;
    if (known == ln_pack_count) {
        UT_ERROR("Unknown language pack : %s", name);
        return;
    }
    LNT_pack pack;
    for (const char* part : {"windows", "contracts", "general", "help"}) {
        const std::string folder = "language/" + std::string(name) + "/" + part;
        for (const std::string& file : sy_list_files(folder.c_str(), "", ".txt")) {
            const std::string path = folder + "/" + file;
            std::ifstream stream(path, std::ios::binary);
            if (!stream) {
                UT_ERROR("Failed to open %s", path.c_str());
                continue;
            }
            const std::string bytes((std::istreambuf_iterator<char>(stream)),
                                    std::istreambuf_iterator<char>());
            lnld_read_text(lnld_font_bytes(bytes), path.c_str(), pack);
        }
    }
    ln_use_pack(std::move(pack));
}
