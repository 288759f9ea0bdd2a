// language_local.h: the texts of the current language pack. language_load.cpp reads them, language.cpp looks
// them up.
#pragma once
#include <string>
#include <unordered_map>

// Translations by English text. Spaces at the end of the English text are left out. Pointers to a translation
// stay valid until another pack is used.
using LNT_texts = std::unordered_map<std::string, std::string>;
struct LNT_pack {
    LNT_texts general, contracts;
    // The texts of each window, by the window's English caption.
    std::unordered_map<std::string, LNT_texts> windows;
    LNT_texts help;  // pages, by their English titles; the first line of a page is its translated title
};
extern LNT_pack ln_pack;
void ln_use_pack(LNT_pack&& pack);

// Longest translations, in characters: captions and labels, descriptions of contracts, pages of the help.
// Longer ones are cut off.
constexpr size_t LN_TEXT_LENGTH = 100, LN_DESCRIPTION_LENGTH = 2'000, LN_PAGE_LENGTH = 20'000;

std::string ln_trim(const std::string& text);                // removes the spaces at the end
const char* ln_find(LNT_texts& texts, const char* english);  // null if there is no translation
// Returns true if both printf format strings need the same types of values in the same order.
bool ln_formats_match(const std::string& english, const std::string& other);

// Converts UTF-8 to the characters of the font. If the font lacks a character, writes it in plain letters:
// "e" for "é". If that isn't possible either, writes a question mark.
std::string lnld_font_bytes(const std::string& utf8);
// Adds the translations in the text of one file to the pack. Logs and skips faulty entries.
void lnld_read_text(const std::string& text, const char* path, LNT_pack& pack);
