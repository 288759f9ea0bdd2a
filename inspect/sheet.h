// sheet.h: many things in one picture, each in a cell of its own. start_picture (inspect.h) opens it.
#pragma once
#include <string>

#include "device/picture/d3d_lib.h"

constexpr double HALF_FIELD =
    0.15;  // radians: cells are seen from afar, so that shapes keep their proportions

void set_cell_view(const D3DT_view_port& port);  // view port and projection of a square cell

// Cells in rows, filled from the top left. Each is a square picture above a line of text.
struct Sheet {
    static constexpr int CAPTION = 16;  // pixels high
    int columns, edge;
    int cell_width = edge;  // more leaves room for long captions
    int cell = 0;           // the one being filled

    int width() const { return columns * cell_width; }
    int height(int cells) const { return (cells + columns - 1) / columns * (edge + CAPTION); }
    D3DT_view_port picture() const;             // of that cell
    void end_cell(const std::string& caption);  // writes it below, and goes on to the next
};
