#include "device/input/key_codes.h"

#include <SDL.h>

#include <algorithm>

#include "device/input/di_local.h"

namespace {
struct KeyName {
    DIT_key code;
    SDL_Scancode scancode;
    // What is printed on this key of an American keyboard. If this is a single character, other keyboards may
    // have another character there.
    const char* name;
};
}  // namespace

// clang-format off
static constexpr KeyName keys[] = {
    {DI_KEY_ESCAPE,        SDL_SCANCODE_ESCAPE,         "Escape"},
    {DI_KEY_1,             SDL_SCANCODE_1,              "1"},
    {DI_KEY_2,             SDL_SCANCODE_2,              "2"},
    {DI_KEY_3,             SDL_SCANCODE_3,              "3"},
    {DI_KEY_4,             SDL_SCANCODE_4,              "4"},
    {DI_KEY_5,             SDL_SCANCODE_5,              "5"},
    {DI_KEY_6,             SDL_SCANCODE_6,              "6"},
    {DI_KEY_7,             SDL_SCANCODE_7,              "7"},
    {DI_KEY_8,             SDL_SCANCODE_8,              "8"},
    {DI_KEY_9,             SDL_SCANCODE_9,              "9"},
    {DI_KEY_0,             SDL_SCANCODE_0,              "0"},
    {DI_KEY_MINUS,         SDL_SCANCODE_MINUS,          "-"},
    {DI_KEY_EQUALS,        SDL_SCANCODE_EQUALS,         "="},
    {DI_KEY_BACKSPACE,     SDL_SCANCODE_BACKSPACE,      "Backspace"},
    {DI_KEY_TAB,           SDL_SCANCODE_TAB,            "Tab"},
    {DI_KEY_Q,             SDL_SCANCODE_Q,              "Q"},
    {DI_KEY_W,             SDL_SCANCODE_W,              "W"},
    {DI_KEY_E,             SDL_SCANCODE_E,              "E"},
    {DI_KEY_R,             SDL_SCANCODE_R,              "R"},
    {DI_KEY_T,             SDL_SCANCODE_T,              "T"},
    {DI_KEY_Y,             SDL_SCANCODE_Y,              "Y"},
    {DI_KEY_U,             SDL_SCANCODE_U,              "U"},
    {DI_KEY_I,             SDL_SCANCODE_I,              "I"},
    {DI_KEY_O,             SDL_SCANCODE_O,              "O"},
    {DI_KEY_P,             SDL_SCANCODE_P,              "P"},
    {DI_KEY_LEFT_BRACKET,  SDL_SCANCODE_LEFTBRACKET,    "["},
    {DI_KEY_RIGHT_BRACKET, SDL_SCANCODE_RIGHTBRACKET,   "]"},
    {DI_KEY_RETURN,        SDL_SCANCODE_RETURN,         "Return"},
    {DI_KEY_LEFT_CTRL,     SDL_SCANCODE_LCTRL,          "Left Ctrl"},
    {DI_KEY_A,             SDL_SCANCODE_A,              "A"},
    {DI_KEY_S,             SDL_SCANCODE_S,              "S"},
    {DI_KEY_D,             SDL_SCANCODE_D,              "D"},
    {DI_KEY_F,             SDL_SCANCODE_F,              "F"},
    {DI_KEY_G,             SDL_SCANCODE_G,              "G"},
    {DI_KEY_H,             SDL_SCANCODE_H,              "H"},
    {DI_KEY_J,             SDL_SCANCODE_J,              "J"},
    {DI_KEY_K,             SDL_SCANCODE_K,              "K"},
    {DI_KEY_L,             SDL_SCANCODE_L,              "L"},
    {DI_KEY_SEMICOLON,     SDL_SCANCODE_SEMICOLON,      ";"},
    {DI_KEY_APOSTROPHE,    SDL_SCANCODE_APOSTROPHE,     "'"},
    {DI_KEY_GRAVE,         SDL_SCANCODE_GRAVE,          "`"},
    {DI_KEY_LEFT_SHIFT,    SDL_SCANCODE_LSHIFT,         "Left Shift"},
    {DI_KEY_BACKSLASH,     SDL_SCANCODE_BACKSLASH,      "\\"},
    {DI_KEY_Z,             SDL_SCANCODE_Z,              "Z"},
    {DI_KEY_X,             SDL_SCANCODE_X,              "X"},
    {DI_KEY_C,             SDL_SCANCODE_C,              "C"},
    {DI_KEY_V,             SDL_SCANCODE_V,              "V"},
    {DI_KEY_B,             SDL_SCANCODE_B,              "B"},
    {DI_KEY_N,             SDL_SCANCODE_N,              "N"},
    {DI_KEY_M,             SDL_SCANCODE_M,              "M"},
    {DI_KEY_COMMA,         SDL_SCANCODE_COMMA,          ","},
    {DI_KEY_FULL_STOP,     SDL_SCANCODE_PERIOD,         "."},
    {DI_KEY_SLASH,         SDL_SCANCODE_SLASH,          "/"},
    {DI_KEY_RIGHT_SHIFT,   SDL_SCANCODE_RSHIFT,         "Right Shift"},
    {DI_KEY_PAD_MULTIPLY,  SDL_SCANCODE_KP_MULTIPLY,    "Pad *"},
    {DI_KEY_LEFT_ALT,      SDL_SCANCODE_LALT,           "Left Alt"},
    {DI_KEY_SPACE,         SDL_SCANCODE_SPACE,          "Space"},
    {DI_KEY_CAPS_LOCK,     SDL_SCANCODE_CAPSLOCK,       "Caps Lock"},
    {DI_KEY_F1,            SDL_SCANCODE_F1,             "F1"},
    {DI_KEY_F2,            SDL_SCANCODE_F2,             "F2"},
    {DI_KEY_F3,            SDL_SCANCODE_F3,             "F3"},
    {DI_KEY_F4,            SDL_SCANCODE_F4,             "F4"},
    {DI_KEY_F5,            SDL_SCANCODE_F5,             "F5"},
    {DI_KEY_F6,            SDL_SCANCODE_F6,             "F6"},
    {DI_KEY_F7,            SDL_SCANCODE_F7,             "F7"},
    {DI_KEY_F8,            SDL_SCANCODE_F8,             "F8"},
    {DI_KEY_F9,            SDL_SCANCODE_F9,             "F9"},
    {DI_KEY_F10,           SDL_SCANCODE_F10,            "F10"},
    {DI_KEY_NUM_LOCK,      SDL_SCANCODE_NUMLOCKCLEAR,   "Num Lock"},
    {DI_KEY_SCROLL_LOCK,   SDL_SCANCODE_SCROLLLOCK,     "Scroll Lock"},
    {DI_KEY_PAD_7,         SDL_SCANCODE_KP_7,           "Pad 7"},
    {DI_KEY_PAD_8,         SDL_SCANCODE_KP_8,           "Pad 8"},
    {DI_KEY_PAD_9,         SDL_SCANCODE_KP_9,           "Pad 9"},
    {DI_KEY_PAD_MINUS,     SDL_SCANCODE_KP_MINUS,       "Pad -"},
    {DI_KEY_PAD_4,         SDL_SCANCODE_KP_4,           "Pad 4"},
    {DI_KEY_PAD_5,         SDL_SCANCODE_KP_5,           "Pad 5"},
    {DI_KEY_PAD_6,         SDL_SCANCODE_KP_6,           "Pad 6"},
    {DI_KEY_PAD_PLUS,      SDL_SCANCODE_KP_PLUS,        "Pad +"},
    {DI_KEY_PAD_1,         SDL_SCANCODE_KP_1,           "Pad 1"},
    {DI_KEY_PAD_2,         SDL_SCANCODE_KP_2,           "Pad 2"},
    {DI_KEY_PAD_3,         SDL_SCANCODE_KP_3,           "Pad 3"},
    {DI_KEY_PAD_0,         SDL_SCANCODE_KP_0,           "Pad 0"},
    {DI_KEY_PAD_POINT,     SDL_SCANCODE_KP_PERIOD,      "Pad ."},
    {DI_KEY_ANGLE_BRACKET, SDL_SCANCODE_NONUSBACKSLASH, "<"},
    {DI_KEY_F11,           SDL_SCANCODE_F11,            "F11"},
    {DI_KEY_F12,           SDL_SCANCODE_F12,            "F12"},
    {DI_KEY_PAD_ENTER,     SDL_SCANCODE_KP_ENTER,       "Pad Enter"},
    {DI_KEY_RIGHT_CTRL,    SDL_SCANCODE_RCTRL,          "Right Ctrl"},
    {DI_KEY_PAD_DIVIDE,    SDL_SCANCODE_KP_DIVIDE,      "Pad /"},
    {DI_KEY_PRINT_SCREEN,  SDL_SCANCODE_PRINTSCREEN,    "Print Screen"},
    {DI_KEY_RIGHT_ALT,     SDL_SCANCODE_RALT,           "Right Alt"},
    {DI_KEY_PAUSE,         SDL_SCANCODE_PAUSE,          "Pause"},
    {DI_KEY_HOME,          SDL_SCANCODE_HOME,           "Home"},
    {DI_KEY_UP,            SDL_SCANCODE_UP,             "Up"},
    {DI_KEY_PAGE_UP,       SDL_SCANCODE_PAGEUP,         "Page Up"},
    {DI_KEY_LEFT,          SDL_SCANCODE_LEFT,           "Left"},
    {DI_KEY_RIGHT,         SDL_SCANCODE_RIGHT,          "Right"},
    {DI_KEY_END,           SDL_SCANCODE_END,            "End"},
    {DI_KEY_DOWN,          SDL_SCANCODE_DOWN,           "Down"},
    {DI_KEY_PAGE_DOWN,     SDL_SCANCODE_PAGEDOWN,       "Page Down"},
    {DI_KEY_INSERT,        SDL_SCANCODE_INSERT,         "Insert"},
    {DI_KEY_DELETE,        SDL_SCANCODE_DELETE,         "Delete"},
    {DI_KEY_LEFT_SYSTEM,   SDL_SCANCODE_LGUI,           "Left System"},
    {DI_KEY_RIGHT_SYSTEM,  SDL_SCANCODE_RGUI,           "Right System"},
    {DI_KEY_MENU,          SDL_SCANCODE_APPLICATION,    "Menu"},
};
// clang-format on

// ---- names of keys that depend on the keyboard layout: letters, digits and punctuation
// clang-format off
static constexpr uint8_t rows[4][13] = {  // the rows of the keyboard, from left to right; the rest of a row is 0
    {DI_KEY_GRAVE, DI_KEY_1, DI_KEY_2, DI_KEY_3, DI_KEY_4, DI_KEY_5, DI_KEY_6, DI_KEY_7, DI_KEY_8, DI_KEY_9, DI_KEY_0,
     DI_KEY_MINUS, DI_KEY_EQUALS},
    {DI_KEY_Q, DI_KEY_W, DI_KEY_E, DI_KEY_R, DI_KEY_T, DI_KEY_Y, DI_KEY_U, DI_KEY_I, DI_KEY_O, DI_KEY_P,
     DI_KEY_LEFT_BRACKET, DI_KEY_RIGHT_BRACKET},
    {DI_KEY_A, DI_KEY_S, DI_KEY_D, DI_KEY_F, DI_KEY_G, DI_KEY_H, DI_KEY_J, DI_KEY_K, DI_KEY_L, DI_KEY_SEMICOLON,
     DI_KEY_APOSTROPHE, DI_KEY_BACKSLASH},
    {DI_KEY_ANGLE_BRACKET, DI_KEY_Z, DI_KEY_X, DI_KEY_C, DI_KEY_V, DI_KEY_B, DI_KEY_N, DI_KEY_M, DI_KEY_COMMA,
     DI_KEY_FULL_STOP, DI_KEY_SLASH},
};
// clang-format on

static const KeyName* find_key(int code) {
    for (const KeyName& k : keys)
        if (k.code == code) return &k;
    return nullptr;
}

// Returns 0 if the game's font lacks the character.
static char det_plain_sign(int code, DIT_layout layout) {
    const int sign = layout(code);
    if (sign <= ' ' || sign > '~') return 0;
    return char(sign >= 'a' && sign <= 'z' ? sign - 'a' + 'A' : sign);
}

static bool is_digit(char sign) {
    return sign >= '0' && sign <= '9';
}

// Several keys can type the same character, but only one of them, its owner, may be named after it. The owner
// of a letter or sign is preferably the key that has the character on an American keyboard, too. The owner of
// a digit is preferably a key outside the American row of digits: the Hungarian 0 is left of the 1, but SDL
// also reports a 0 for the key right of the 9.
static int find_owner(char sign, DIT_layout layout) {
    int owner = 0;
    for (const auto& row : rows)
        for (const int code : row) {
            if (!code || det_plain_sign(code, layout) != sign) continue;
            if (find_key(code)->name[0] == sign && !is_digit(sign)) return code;
            if (!owner || is_digit(find_key(owner)->name[0])) owner = code;
        }
    return owner;
}

// Returns the character that is the key's name, such as "A". Returns 0 if the game's font lacks the
// character, or if the character is already the name of another key.
static char det_sign(int code, DIT_layout layout) {
    const char usual = find_key(code)->name[0], plain = det_plain_sign(code, layout);
    const bool letter = usual >= 'A' && usual <= 'Z';
    // French keyboards type digits only with Shift, and Russian keys also show Latin letters. Such keys are
    // named after these digits and letters.
    if ((is_digit(usual) || (letter && !plain)) && !find_owner(usual, layout)) return usual;
    return plain && find_owner(plain, layout) == code ? plain : char(0);
}

// Returns the position of a key that isn't named after a character, such as "2 right of P". The number is the
// distance from the nearest key in the same row that is.
static std::string det_place(int code, DIT_layout layout) {
    for (const auto& row : rows) {
        const int count = int(std::find(row, row + 13, 0) - row);
        // The key's position in this row, or `count` if it is in another row
        const int column = int(std::find(row, row + count, code) - row);
        for (int steps = 1; column < count && steps < count; ++steps) {
            if (const char sign = column >= steps ? det_sign(row[column - steps], layout) : 0)
                return (steps > 1 ? std::to_string(steps) + " right of " : "Right of ") + sign;
            if (const char sign = column + steps < count ? det_sign(row[column + steps], layout) : 0)
                return (steps > 1 ? std::to_string(steps) + " left of " : "Left of ") + sign;
        }
    }
    // No other key in the same row has a character from which to count the position. So use this key's name
    // on an American keyboard.
    return find_key(code)->name;
}

std::string di_det_key_name(int code, DIT_layout layout) {
    const KeyName* const key = find_key(code);
    if (!key) return "";
    if (key->name[1]) return key->name;  // such as "Escape"; the same with every layout
    const char sign = det_sign(code, layout);
    return sign ? std::string(1, sign) : det_place(code, layout);
}

static int det_players_sign(int code) {
    const KeyName& key = *find_key(code);
    const SDL_Keycode sign = SDL_GetKeyFromScancode(key.scancode);
    return sign ? sign : key.name[0];  // SDL doesn't know the layout if there is no window
}

const char* di_key_name(int code) {
    static std::string names[256];
    std::string& name = names[code & 255];
    name = di_det_key_name(code, det_players_sign);
    return name.c_str();
}

int di_find_key(char sign) {
    for (const KeyName& k : keys)
        if (k.name[0] == sign && !k.name[1]) return k.code;
    return 0;
}

int di_key_of_scancode(int scancode) {
    struct Table {
        uint8_t code[SDL_NUM_SCANCODES] = {};
        constexpr Table() {
            for (const KeyName& k : keys) code[k.scancode] = k.code;
        }
    };
    static constexpr Table table;
    return scancode >= 0 && scancode < SDL_NUM_SCANCODES ? table.code[scancode] : 0;
}
