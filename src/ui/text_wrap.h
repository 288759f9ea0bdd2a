// text_wrap.h: breaks lines of text at spaces, so that they fit into a pane. Words are never broken.
#pragma once
#include <string>

// Appends the paragraph to `out`, in lines of at most `columns` characters, each with a line end. If the
// paragraph begins with spaces, all its lines are indented.
void wn_wrap_paragraph(const std::string& paragraph, size_t columns, std::string& out);
// Returns the text with its long lines broken. Lines of up to `columns` characters stay as they are.
std::string wn_wrap_long_lines(const std::string& text, size_t columns);
