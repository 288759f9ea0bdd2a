// sheet.h: draws many objects into one picture, each in a cell of its own. start_picture (inspect.h) opens
// the picture.
#pragma once
#include <string>

#include "device/picture/d3d_lib.h"

// Half of the camera's field of view in a cell, in radians. It is small, and the camera far away, so that
// shapes keep their proportions.
constexpr double HALF_FIELD = 0.15;

// Sets view port and projection for drawing into this square cell.
void set_cell_view(const D3DT_view_port& port);

// A sheet is filled cell by cell, row by row from the top left. Each cell is a square picture above a line of
// text.
struct Sheet {
    static constexpr int CAPTION = 16;  // height of the text, in pixels
    int columns;                        // cells in a row
    int edge;                           // width and height of the picture in a cell
    int cell_width = edge;              // a greater width leaves room for long captions
    int cell = 0;                       // index of the cell that is filled now

    // Size of the whole sheet, for this number of cells.
    int width() const { return columns * cell_width; }
    int height(int cells) const { return (cells + columns - 1) / columns * (edge + CAPTION); }
    D3DT_view_port picture() const;             // returns where to draw the picture of this cell
    void end_cell(const std::string& caption);  // writes the caption and goes on to the next cell
};
