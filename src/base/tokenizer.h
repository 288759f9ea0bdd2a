// tokenizer.h: reads text files word by word and recognises keywords.
#pragma once
#include <cstdio>

struct TKT_keyword {
    const char* text;  // null in the last entry of a table
    int code;          // returned by tk_read_token when it reads this keyword
};

enum {               // codes of tokens that aren't keywords
    TK_COMMENT = 0,  // "#" and the rest of the line
    TK_BRACE = 9,    // "{"
    TK_HEX = 80,     // begins with "0x"
    TK_INTEGER = 81,
    TK_REAL = 82,
    TK_WORD = 99,
    TK_NOTHING = 255,  // the file ended before the next token
};

constexpr int TK_MAX_LENGTH = 999;  // characters of a token

bool tk_is_separator(int c);  // blank, tab or line end

// Reads the next token: a word, a number, a comment or an opening brace. Writes its text to `text` (nothing
// for a comment), the number of its characters to `length`, and its kind or the code of its keyword to
// `code`.
//
// Keywords can be shortened: a token gets the code of the first keyword that begins with this token. If the
// token is too long, logs an error, cuts the token and sets `code` to TK_WORD.
//
// Returns true if the end of the file was reached. `code` is TK_NOTHING if there was no token before the end,
// or only a comment.
bool tk_read_token(FILE* file, const TKT_keyword* keywords, int& code, char text[TK_MAX_LENGTH + 1],
                   int& length);
