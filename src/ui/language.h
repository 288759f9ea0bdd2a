// language.h: every text that the player sees, in their language.
//
// English stands in the code and is the key to its translation; what a language pack leaves out stays
// English. data/language/README tells how to write a pack. Texts are in the font's bytes (ui/render_dd.h).
// The code may write "£": string literals are compiled to one byte for each character.
#pragma once
#include <cstdint>

// The translation of a general text: labels, messages, names. The text itself when there is none. A text may
// be a printf format: translations that ask for other values than the English text are left out.
const char* ln_text(const char* english);

// Some general texts have a number, which records and files keep. In the current language, never null.
constexpr int LN_NUMBERED_TEXTS = 460;
extern const char* ln_general_texts[LN_NUMBERED_TEXTS];

// A text of the window with that English caption: of its controls, of its menus, or the caption itself.
// Windows without a translation of their own take it from the general texts.
const char* ln_window_text(const char* window, const char* english);

// A contract's title or description.
const char* ln_contract_text(const char* english);

// Changes with every language: whoever keeps a translated text makes it anew then.
extern uint32_t ln_version;

// ---- language packs: the folders below language/
constexpr int LN_MAX_PACKS = 30, LN_PACK_NAME = 30;         // characters
extern char ln_pack_names[LN_MAX_PACKS][LN_PACK_NAME + 1];  // [0] is "English"
extern int32_t ln_pack_count;
void ln_det_available_language_pack();
void lnld_load_language_pack(const char* name);  // "" for English; an unknown one changes nothing
void ln_init();                                  // once they are found: loads that of the player's settings
