// letters.h: reads UTF-8 text and replaces accented letters, which the game's font lacks.
#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

// Returns the Unicode character that begins at index `at` of a UTF-8 text, and moves `at` behind it. A byte
// that isn't valid UTF-8 is read as a Latin-1 character.
uint32_t lt_next_character(const std::string& text, size_t& at);
// Returns the ASCII text for a character beyond ASCII: "e" for "é", "ss" for "ß", plain quotes for curved
// ones. Returns `others` if there is no such text.
std::string lt_plain_letters(uint32_t c, const char* others);
