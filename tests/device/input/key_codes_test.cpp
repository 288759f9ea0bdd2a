// The names of keys on the keyboards of different countries.
#include "device/input/key_codes.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "device/input/di_local.h"

namespace {

std::map<int, int> signs;  // for each key code, the character on the key

// Sets the characters of all keys: the four rows of the keyboard, each from the left, with blanks between the
// rows. "~" stands for a dead key, which only adds an accent to the next letter.
void set_layout(const std::u32string& keys) {
    constexpr int DEAD_KEY = 0x4000'0000;  // SDL's flag for keys without a character
    constexpr std::string_view ENGLISH = "`1234567890-= QWERTYUIOP[] ASDFGHJKL;'\\ <ZXCVBNM,./";
    ASSERT_EQ(keys.size(), ENGLISH.size());
    for (int code = 1; code < 256; ++code) {
        const std::string name = di_key_name(code);
        const size_t at = name.size() == 1 ? ENGLISH.find(name) : std::string::npos;
        if (at < keys.size()) signs[code] = keys[at] == U'~' ? DEAD_KEY : int(keys[at]);
    }
}

TEST(key_codes, a_key_is_named_by_its_character_or_its_position) {
    const struct {
        const char* country;
        std::u32string keys;               // the characters on all keys, row by row
        std::map<int, std::string> names;  // names that some keys must get
    } cases[] = {
        {"Germany",
         U"~1234567890\u00df~ qwertzuiop\u00fc+ asdfghjkl\u00f6\u00e4# <yxcvbnm,.-",
         {{DI_KEY_MINUS, "Right of 0"},
          {DI_KEY_EQUALS, "2 right of 0"},
          {DI_KEY_SLASH, "-"},
          {DI_KEY_GRAVE, "Left of 1"},
          {DI_KEY_LEFT_BRACKET, "Right of P"},
          {DI_KEY_APOSTROPHE, "Left of #"},
          {DI_KEY_Y, "Z"},
          {DI_KEY_PAD_MINUS, "Pad -"}}},
        {"France",
         U"\u00b2&\u00e9\"'(-\u00e8_\u00e7\u00e0)= azertyuiop~$ qsdfghjklm\u00f9* <wxcvbn,;:!",
         {{DI_KEY_1, "1"},
          {DI_KEY_2, "2"},
          {DI_KEY_MINUS, ")"},
          {DI_KEY_A, "Q"},
          {DI_KEY_APOSTROPHE, "Right of M"}}},
        {"Turkey",  // has an I with a dot and one without
         U"\"1234567890*- qwertyu\u0131op\u011f\u00fc asdfghjkl\u015fi, <zxcvbnm\u00f6\u00e7.",
         {{DI_KEY_I, "Right of U"}, {DI_KEY_APOSTROPHE, "I"}}},
        {"Hungary",  // its 0 is left of 1, but SDL also reports a 0 right of 9
         U"01234567890\u00fc\u00f3 qwertzuiop\u0151\u00fa asdfghjkl\u00e9\u00e1\u0171 \u00edyxcvbnm,.-",
         {{DI_KEY_GRAVE, "0"}, {DI_KEY_0, "Right of 9"}, {DI_KEY_MINUS, "2 right of 9"}}},
        {"Romania",  // has a second backslash beside the left Shift
         U"~1234567890-= qwertyuiop\u0103\u00ee asdfghjkl\u0219\u021b\\ \\zxcvbnm,./",
         {{DI_KEY_BACKSLASH, "\\"}, {DI_KEY_ANGLE_BRACKET, "Left of Z"}}},
        {"Russia",  // Russian keys also show Latin letters
         U"\u04511234567890-= \u0439\u0446\u0443\u043a\u0435\u043d\u0433\u0448\u0449\u0437\u0445\u044a "
         U"\u0444\u044b\u0432\u0430\u043f\u0440\u043e\u043b\u0434\u0436\u044d\\ "
         U"/\u044f\u0447\u0441\u043c\u0438\u0442\u044c\u0431\u044e.",
         {{DI_KEY_A, "A"}, {DI_KEY_SLASH, "."}, {DI_KEY_FULL_STOP, "Left of ."}}},
    };
    for (const auto& c : cases) {
        set_layout(c.keys);
        for (const auto& [key, name] : c.names)
            EXPECT_EQ(di_det_key_name(key, [](int code) { return signs[code]; }), name) << c.country;
        std::map<std::string, int> owners;  // no two keys may have the same name
        for (int key = 1; key < 256; ++key) {
            const std::string name = di_det_key_name(key, [](int code) { return signs[code]; });
            EXPECT_TRUE(name.empty() || owners.emplace(name, key).second)
                << c.country << ": two keys " << name;
            EXPECT_LE(name.size(), 13u) << "the name must fit into its field";
        }
    }
}

}  // namespace
