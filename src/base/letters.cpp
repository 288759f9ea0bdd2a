#include "base/letters.h"

uint32_t lt_next_character(const std::string& text, size_t& at) {
    const uint8_t first = uint8_t(text[at++]);
    // The first byte says how many bytes follow: none after an ASCII character. Bytes from 0x80 to 0xc1 and
    // from 0xf8 on can't begin a UTF-8 character, and are returned as they are.
    const int following = first >= 0xf0 && first < 0xf8 ? 3 : first >= 0xe0 ? 2 : first >= 0xc2 ? 1 : 0;
    if (following == 0 || first >= 0xf8 || at + size_t(following) > text.size()) return first;
    uint32_t c = first & (0x3fu >> following);  // the first byte's part of the character
    for (int i = 0; i < following; ++i) {       // each following byte adds six bits
        const uint8_t byte = uint8_t(text[at + size_t(i)]);
        if ((byte & 0xc0) != 0x80) return first;  // not a byte that continues a character
        c = c << 6 | (byte & 0x3f);
    }
    at += size_t(following);
    return c;
}

std::string lt_plain_letters(uint32_t c, const char* others) {
    static const char LATIN[] =  // the characters U+00C0 to U+017F without accents, in order
        "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYTsaaaaaaaceeeeiiiidnooooo/ouuuuyty"
        "AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGgGgGgHhHhIiIiIiIiIiJjJjKkkLlLlLlL"
        "lLlNnNnNnnNnOoOoOoOoRrRrRrSsSsSsSsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
    static_assert(sizeof LATIN == 0x180 - 0xc0 + 1);
    switch (c) {
        case 0xa0: return " ";  // a space at which lines don't break
        case 0xc6: return "AE";
        case 0xe6: return "ae";
        case 0xdf: return "ss";
        case 0x152: return "OE";
        case 0x153: return "oe";
        case 0x2010:  // hyphens, dashes and the minus sign
        case 0x2011:
        case 0x2013:
        case 0x2014:
        case 0x2212: return "-";
        case 0x2018:  // curved apostrophes and the acute accent (0xb4)
        case 0x2019:
        case 0xb4: return "'";
        case 0xab:  // quotation marks
        case 0xbb:
        case 0x201c:
        case 0x201d:
        case 0x201e: return "\"";
        case 0x2026: return "...";
        case 0xfeff: return "";  // the mark at the start of some UTF-8 files
    }
    return c >= 0xc0 && c < 0x180 ? std::string(1, LATIN[c - 0xc0]) : others;
}
