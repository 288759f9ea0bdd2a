// sheet.h: draws many objects into one picture, called the sheet. Each object gets a cell of the sheet: a
// square for its picture, and a line of text below. Call start_picture (inspect.h) first.
#pragma once
#include <string>

#include "device/picture/d3d_lib.h"

// Half of the angle that the camera sees when it draws an object into its cell, in radians. The angle is
// small, and the camera far away, so that the nearer parts of the object don't look larger than the others.
constexpr double HALF_FIELD = 0.15;

// Prepares drawing an object into this square part of the picture: sets view port and projection.
void set_cell_view(const D3DT_view_port& port);

// A sheet is filled cell by cell, row by row from the top left.
struct Sheet {
    static constexpr int CAPTION = 16;  // height of the text, in pixels
    int columns;                        // cells in a row
    int edge;                           // width and height of the picture in a cell
    int cell_width = edge;              // a greater width leaves room for long captions
    int cell = 0;                       // index of the cell that is filled now

    // Size of the whole sheet, for this number of cells.
    int width() const { return columns * cell_width; }
    int height(int cells) const { return (cells + columns - 1) / columns * (edge + CAPTION); }
    D3DT_view_port picture() const;             // returns the square for the picture in `cell`
    void end_cell(const std::string& caption);  // writes the caption and goes on to the next cell
};
