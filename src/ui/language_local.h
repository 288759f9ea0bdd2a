// language_local.h: the texts of the language pack in use, as language_load reads and language finds them.
#pragma once
#include <string>
#include <unordered_map>

// By the English text without the blanks at its end. Translations keep their place while the pack is in use.
using LNT_texts = std::unordered_map<std::string, std::string>;
struct LNT_pack {
    LNT_texts general, contracts;
    std::unordered_map<std::string, LNT_texts> windows;  // by their English captions
    LNT_texts help;                                      // pages by their English titles
};
extern LNT_pack ln_pack;
void ln_use_pack(LNT_pack&& pack);

// Characters of a caption or label, of a contract's description, of a help page; longer ones are cut.
constexpr size_t LN_TEXT_LENGTH = 100, LN_DESCRIPTION_LENGTH = 2'000, LN_PAGE_LENGTH = 20'000;

std::string ln_trim(const std::string& text);                // blanks at its end
const char* ln_find(LNT_texts& texts, const char* english);  // null when there is none
// Whether both formats take the same.
bool ln_formats_match(const std::string& english, const std::string& other);

// Text of a UTF-8 file in the font's bytes. Letters that the font lacks lose their accents.
std::string lnld_font_bytes(const std::string& utf8);
// Adds one file's entries; whatever is wrong is logged and skipped.
void lnld_read_text(const std::string& text, const char* path, LNT_pack& pack);
