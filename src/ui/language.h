// language.h: translates the texts that the player sees.
//
// The code contains all texts in English. A language pack maps English texts to translations; texts that it
// lacks stay English. data/language/README explains how to write a pack. All texts are in the characters of
// the game's font, one byte each (ui/render_dd.h). The compiler turns string literals into these characters,
// so the code may contain "£".
#pragma once
#include <cstdint>

// Returns the translation of a general text (a label, message or name), or the English text if there is none.
// The text may be a format string for printf: a translation that would need other values is never used.
const char* ln_text(const char* english);

// Translations of the texts to which records and files refer by a number. None of these pointers is null.
constexpr int LN_NUMBERED_TEXTS = 460;
extern const char* ln_general_texts[LN_NUMBERED_TEXTS];

// Translates a text that belongs to a window: the caption of the window, of a control or of a menu. `window`
// is the window's English caption. If the language pack has no translation for this window, its general texts
// are used.
const char* ln_window_text(const char* window, const char* english);

// Translates the title or description of a contract.
const char* ln_contract_text(const char* english);

// Changes whenever the language changes. Code that keeps a translated text also keeps this number, and
// translates the text again when the number has changed.
extern uint32_t ln_version;

// ---- language packs: the folders in language/
constexpr int LN_MAX_PACKS = 30;
constexpr int LN_PACK_NAME = 30;                            // longest name, in characters
extern char ln_pack_names[LN_MAX_PACKS][LN_PACK_NAME + 1];  // the first is always "English"
extern int32_t ln_pack_count;
void ln_det_available_language_pack();  // finds the packs and fills ln_pack_names
// Switches to this language; "" means English. If there is no such pack, logs an error and changes nothing.
void lnld_load_language_pack(const char* name);
void ln_init();  // loads the pack that the player has chosen; call it after ln_det_available_language_pack
