#include "base/tokenizer.h"

#include <cstring>

#include "base/utility.h"

// A byte of 255 in the file counts as its end, too.
static bool is_end(int c) {
    return c == EOF || c == 0xff;
}
bool tk_is_separator(int c) {
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

static int classify_word(const char* text, int length) {
    if (length > 2 && text[0] == '0' && text[1] == 'x') return TK_HEX;
    int points = 0;
    for (int i = 0; i < length; ++i) {
        const char c = text[i];
        if (c == '.')
            ++points;
        else if (c == '+' || c == '-' ? i > 0 : c < '0' || c > '9')  // a sign may only come first
            return TK_WORD;
    }
    return points == 0 ? TK_INTEGER : points == 1 ? TK_REAL : TK_WORD;
}

bool tk_read_token(FILE* file, const TKT_keyword* keywords, int& code, char text[TK_MAX_LENGTH + 1],
                   int& length) {
    code = TK_NOTHING;
    length = 0;
    text[0] = 0;
    int c;
    do c = fgetc(file);
    while (tk_is_separator(c));
    if (is_end(c)) return true;

    if (c == '#') {
        while (c != '\n' && !is_end(c)) c = fgetc(file);
        if (is_end(c)) return true;
        code = TK_COMMENT;
        return false;
    }
    if (c == '{') {
        code = TK_BRACE;
        strcpy(text, "{");
        length = 1;
        return false;
    }

    bool too_long = false;
    for (; !is_end(c) && !tk_is_separator(c); c = fgetc(file)) {
        if (length < TK_MAX_LENGTH)
            text[length++] = char(c);
        else
            too_long = true;
    }
    text[length] = 0;
    if (too_long) {
        UT_ERROR("Lexeme longer than %d characters : %.40s...", TK_MAX_LENGTH, text);
        code = TK_WORD;
        return is_end(c);
    }
    code = classify_word(text, length);
    for (const TKT_keyword* k = keywords; k->text; ++k)
        if (!strncmp(k->text, text, size_t(length))) {
            code = k->code;
            break;
        }
    return is_end(c);
}
