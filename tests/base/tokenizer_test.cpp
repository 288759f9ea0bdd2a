#include "base/tokenizer.h"

#include <gtest/gtest.h>

#include <string>

// Three keywords of system files, with the codes that tk_read_token returns for them
static const TKT_keyword KEYWORDS[] = {
    {"RING", 784}, {"RING_COLOUR", 785}, {"NO_CONTINENT", 800}, {nullptr, 0}};

TEST(tokenizer, every_kind_of_token_has_its_code) {
    const struct {
        const char* text;
        int code;           // the kind of the first token, or the code of a keyword
        const char* token;  // the text of this token
        bool ended;         // whether the file ends with this token
    } cases[] = {
        {" \t\r\n RING 5", 784, "RING", false},
        {"RI ", 784, "RI", false},  // an abbreviation means the first keyword that begins with it
        {"RING_C ", 785, "RING_C", false},
        {"NO_CONTINENTS ", TK_WORD, "NO_CONTINENTS", false},
        {"# RING\n5", TK_COMMENT, "", false},
        {"# RING", TK_NOTHING, "", true},
        {"{RING}", TK_BRACE, "{", false},
        {"0xFF00 ", TK_HEX, "0xFF00", false},
        {"0x ", TK_WORD, "0x", false},
        {"-12 ", TK_INTEGER, "-12", false},
        {"1-2 ", TK_WORD, "1-2", false},
        {"+.5 ", TK_REAL, "+.5", false},
        {"1.2.3 ", TK_WORD, "1.2.3", false},
        {"temp_rock.tmp", TK_WORD, "temp_rock.tmp", true},
        {"RING\xff RING", 784, "RING", true},  // the byte 0xff ends reading, as the end of the file does
        {"  ", TK_NOTHING, "", true},
        {"", TK_NOTHING, "", true},
    };
    for (const auto& c : cases) {
        std::string bytes = c.text;
        FILE* file = bytes.empty() ? fopen("/dev/null", "rb") : fmemopen(bytes.data(), bytes.size(), "rb");
        int code, length;
        char text[TK_MAX_LENGTH + 1];
        EXPECT_EQ(tk_read_token(file, KEYWORDS, code, text, length), c.ended) << c.text;
        EXPECT_EQ(code, c.code) << c.text;
        EXPECT_STREQ(text, c.token);
        EXPECT_EQ(size_t(length), strlen(text));
        fclose(file);
    }
}

// Reads a word of 100,004 letters, and then the number 7. The buffer has room for only TK_MAX_LENGTH letters
// of the word: the other letters must be skipped, and mustn't be written behind the buffer. tk_read_token
// returns true only at the end of the file.
TEST(tokenizer, a_word_longer_than_the_buffer_is_cut_off) {
    std::string bytes = "RING" + std::string(100'000, 'G') + " 7 ";
    FILE* file = fmemopen(bytes.data(), bytes.size(), "rb");
    int code, length;
    struct {
        char text[TK_MAX_LENGTH + 1], behind[8];
    } buffer = {{}, "intact"};  // `behind` shows whether the function writes too much
    EXPECT_FALSE(tk_read_token(file, KEYWORDS, code, buffer.text, length));
    EXPECT_EQ(code, TK_WORD);
    EXPECT_EQ(length, TK_MAX_LENGTH);
    EXPECT_STREQ(buffer.behind, "intact");
    EXPECT_FALSE(tk_read_token(file, KEYWORDS, code, buffer.text, length));
    EXPECT_EQ(code, TK_INTEGER);
    EXPECT_STREQ(buffer.text, "7");
    fclose(file);
}
