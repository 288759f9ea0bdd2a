// tokenizer.h: reads keyword text files word by word.
#pragma once
#include <cstdio>

struct TKT_keyword {  // a table of them ends with a null text
    const char* text;
    int code;
};

enum {               // codes of tokens that are no keyword
    TK_COMMENT = 0,  // "#" and the rest of the line
    TK_BRACE = 9,    // "{"
    TK_HEX = 80,     // begins with "0x"
    TK_INTEGER = 81,
    TK_REAL = 82,
    TK_WORD = 99,
    TK_NOTHING = 255,
};

constexpr int TK_MAX_LENGTH = 999;

bool tk_is_separator(int c);  // blank, tab or line end

// Reads the next token and the separator behind it. A token takes the code of the first keyword that begins
// with it, so keywords can be shortened. One that is too long is cut, logged, and always a TK_WORD. Returns
// whether the file has ended; the token may still be good.
bool tk_read_token(FILE* file, const TKT_keyword* keywords, int& code, char text[TK_MAX_LENGTH + 1],
                   int& length);
