#include "ui/text_wrap.h"

#include <algorithm>

// Returns by how many characters the second and all further lines of a paragraph are indented: as far as the
// first line. In a list entry, such as " 1.  Buy food", they begin below the text ("Buy").
static size_t det_indent(const std::string& paragraph) {
    const size_t first = paragraph.find_first_not_of(' ');
    if (first == 0 || first == std::string::npos) return 0;
    const size_t text = paragraph.find_first_not_of(' ', paragraph.find("  ", first));
    return text == std::string::npos ? first : text;
}

void wn_wrap_paragraph(const std::string& paragraph, size_t columns, std::string& out) {
    const size_t indent = det_indent(paragraph);
    out.append(paragraph, 0, indent);
    size_t column = indent;  // number of characters in the present line
    for (size_t at = indent; at < paragraph.size();) {
        const size_t end = std::min(paragraph.find(' ', at), paragraph.size());
        const size_t length = end - at;
        if (column > indent && column + 1 + length > columns) {
            out += '\n' + std::string(indent, ' ');
            column = indent;
        }
        if (column > indent) {
            out += ' ';
            ++column;
        }
        out.append(paragraph, at, length);
        column += length;
        at = end + 1;
    }
    out += '\n';
}

std::string wn_wrap_long_lines(const std::string& text, size_t columns) {
    std::string out;
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        const std::string line = text.substr(at, end - at);
        if (line.size() > columns)
            wn_wrap_paragraph(line, columns, out);
        else
            out += line + '\n';
        at = end + 1;
    }
    out.pop_back();  // the loop adds one line end too many
    return out;
}
