#include "ui/language.h"

#include <cstring>

#include "base/options.h"
#include "device/input/key_maps.h"
#include "ui/language_local.h"

static_assert(sizeof("£") == 2, "string literals must have one byte for each character: see CMakeLists.txt");

LNT_pack ln_pack;
uint32_t ln_version = 1;
const char* ln_general_texts[LN_NUMBERED_TEXTS];

static const struct {
    int number;
    const char* english;
} NUMBERED_TEXTS[] = {
    // documents that the player delivers: four for the police, then four for the Royal Navy
    {0, "Legal Documents"},
    {1, "Arrest Warrants"},
    {2, "Search Warrants"},
    {3, "Court Minutes"},
    {4, "Dispatches"},
    {5, "Intelligence"},
    {6, "Logistic Reports"},
    {7, "Weapon Schematics"},
    {125, "Seconds"},
    // control methods
    {170, "Mouse    : Pitch+Roll"},
    {171, "Mouse    : Pitch+Yaw"},
    {172, "Mouse    : Fly to Pointer"},
    {173, "Mouse    : Scrolling"},
    {174, "Joystick : Pitch+Roll"},
    {175, "Joystick : Pitch+Yaw"},
    {176, "Joystick : Pitch+Roll+Yaw"},
    {180, " Joystick Input Devices :"},
    // previews of saved games
    {190, "Saved at"},
    {191, "Star System"},
    {192, "Screen Dim"},
    // The texts 358 to 453 are missing here, because kb_english_text returns them. They belong to the window
    // in which the player changes keys.
};

static void set_numbered_texts() {
    for (int i = 0; i < LN_NUMBERED_TEXTS; ++i) {
        const char* english = kb_english_text(i);
        ln_general_texts[i] = english ? ln_text(english) : "";
    }
    for (const auto& t : NUMBERED_TEXTS) ln_general_texts[t.number] = ln_text(t.english);
}

std::string ln_trim(const std::string& text) {
    const size_t last = text.find_last_not_of(' ');
    return last == std::string::npos ? "" : text.substr(0, last + 1);
}

const char* ln_find(LNT_texts& texts, const char* english) {
    if (texts.empty() || !*english) return nullptr;
    const auto exact = texts.find(english);
    if (exact != texts.end()) return exact->second.c_str();
    // Some English texts end with spaces, so that the value behind them stands in a column. Language packs
    // leave these spaces out: find the translation of the text without them, and pad it to the same length.
    // Store the result for the text with spaces, to find it directly next time.
    const std::string padded = english, trimmed = ln_trim(padded);
    if (trimmed.size() == padded.size()) return nullptr;
    const auto found = texts.find(trimmed);
    if (found == texts.end()) return nullptr;
    std::string text = found->second;
    if (text.size() < padded.size()) text.resize(padded.size(), ' ');
    return texts.emplace(padded, text).first->second.c_str();
}

const char* ln_text(const char* english) {
    const char* text = ln_find(ln_pack.general, english);
    return text ? text : english;
}

const char* ln_window_text(const char* window, const char* english) {
    if (ln_pack.windows.empty() && ln_pack.general.empty()) return english;
    const auto texts = ln_pack.windows.find(window);
    const char* text = texts != ln_pack.windows.end() ? ln_find(texts->second, english) : nullptr;
    return text ? text : ln_text(english);
}

// Returns true if a printf width or precision in these flags is above 100. No text of the game needs that,
// and a large number could fill the memory.
static bool has_absurd_width(const std::string& flags) {
    int number = 0;
    for (const char c : flags) {
        number = c >= '0' && c <= '9' ? number * 10 + (c - '0') : 0;
        if (number > 100) return true;
    }
    return false;
}

// Lists the types of the values that a printf format string takes: "%-16s - %7.7s : %ld" gives "s s ld ". For
// a faulty format the list contains "broken" or "absurd", so it never equals the list of an English text.
static std::string list_value_types(const std::string& format) {
    std::string values;
    for (size_t i = 0; i < format.size(); ++i) {
        if (format[i] != '%') continue;
        if (i + 1 < format.size() && format[i + 1] == '%') {
            ++i;
            continue;
        }
        const size_t flags = i + 1;
        i = format.find_first_not_of("+-# 0123456789.", flags);
        if (i == std::string::npos) return values + "broken";
        if (has_absurd_width(format.substr(flags, i - flags))) values += "absurd ";
        const size_t end = format.find_first_not_of("hljztL", i);
        if (end == std::string::npos) return values + "broken";
        values += format.substr(i, end - i + 1) + ' ';
        i = end;
    }
    return values;
}

bool ln_formats_match(const std::string& english, const std::string& other) {
    return list_value_types(english) == list_value_types(other);
}

const char* ln_contract_text(const char* english) {
    const char* text = ln_find(ln_pack.contracts, english);
    return text ? text : english;
}

void ln_use_pack(LNT_pack&& pack) {
    ln_pack = std::move(pack);
    ++ln_version;
    set_numbered_texts();
}

void ln_init() {
    ln_use_pack({});  // the texts must exist even if the player's pack is missing
    lnld_load_language_pack(op_user_options.language);
}
