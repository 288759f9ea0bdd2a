// letters.h: texts in UTF-8, and what is left of their letters in a font without accents.
#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

// Of a text in UTF-8, and moves on; a byte that begins none counts as Latin-1.
uint32_t lt_next_character(const std::string& text, size_t& at);
// One beyond ASCII without its accent; `others` when it is no such letter.
std::string lt_plain_letters(uint32_t c, const char* others);
