// text_wrap.h: breaks lines at blanks, so that they fit a pane of so many characters. Words stay whole.
#pragma once
#include <string>

// Appends it, with a line end. One that begins with a blank keeps its indent on all its lines.
void wn_wrap_paragraph(const std::string& paragraph, size_t columns, std::string& out);
std::string wn_wrap_long_lines(const std::string& text, size_t columns);  // the others stay as they are
