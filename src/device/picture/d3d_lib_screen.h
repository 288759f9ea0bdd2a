// d3d_lib_screen.h: the window and its display mode, the 2D layer over the picture, and showing the picture.
//
// The picture is what the game draws. It has the size of the display mode. The window, or the whole screen,
// shows it enlarged if there is room.
#pragma once
#include <cstdint>
#include <vector>

struct D3DT_mode {
    int32_t width, height, bits;  // pixels, and bits per pixel (always 32)
};
struct D3DT_rect {
    int32_t left, top, right, bottom;  // `right` and `bottom` are the first column and row outside
};

extern uint16_t d3d_screen_width, d3d_screen_height;          // size of the picture in pixels
constexpr int d3d_pixel_depth = 32, d3d_bytes_per_pixel = 4;  // only 32-bit modes are offered

// d3d_open opens the window, d3d_change_mode changes the size of picture and window later, or calls d3d_open
// if there is no window yet. Both functions set all drawing states to their defaults; textures and buffers
// stay. On failure they log an error.
int d3d_open(const D3DT_mode& mode, bool windowed);
int d3d_change_mode(const D3DT_mode& mode, bool windowed);
void d3d_close();
// Returns the display modes that the player can choose, smallest first: common sizes that fit on the desktop,
// the desktop's size and half of it. Never returns an empty list.
const std::vector<D3DT_mode>& d3d_list_modes();
std::vector<D3DT_mode> d3d_det_modes(int width, int height);  // the modes for a desktop of this size
struct D3DT_driver {
    const char *vendor, *renderer, *version;  // empty texts if there is no window
};
D3DT_driver d3d_det_driver();

// Returns the area of a window of this size in which the picture is shown. The picture keeps its proportions.
// It is enlarged by a whole number, which keeps its pixels sharp, if it then fills at least 80 % of the
// height. Otherwise it is enlarged as much as possible.
D3DT_rect d3d_fit_picture(int width, int height);
// Returns the area of the game's window in which the picture is shown, in the units of mouse events. These
// units aren't pixels if the desktop is scaled.
D3DT_rect d3d_det_picture_area();
// Converts coordinates of a mouse event to a pixel of the picture. For coordinates outside the picture,
// returns the nearest pixel at its edge.
void d3d_window_to_picture(int window_x, int window_y, int& x, int& y);

// ---- the 2D layer, for windows and text
// The game writes pixels to this layer directly. These pixels cover everything that has been drawn in 3D
// before, and are covered by what is drawn in 3D afterwards.
//
// A pixel is 0xTTRRGGBB. TT is its transparency: 0 hides the picture below, 255 shows it fully. To darken an
// area, scale all four bytes by the same factor: this darkens both the layer and the picture below.
constexpr uint32_t D3D_TRANSPARENT = 0xff00'0000;
// Returns the first pixel of the 2D layer. `area` is the area that the caller is going to change; null: the
// whole layer. Changes outside this area may not be shown.
uint32_t* d3d_lock_surface(const D3DT_rect* area);
extern int d3d_back_buffer_pitch;  // pixels from one row of the layer to the next
// Draws the 2D layer over the picture, and makes the layer transparent again. All functions that draw, clear,
// read or show the picture call this function first.
void d3d_flush_2d();

enum : bool { D3D_DONT_WAIT, D3D_WAIT_FOR_SCREEN };
// Shows the picture in the window. The picture itself stays as it is. Without waiting for the screen to
// finish the last picture, parts of two pictures can be visible at the same time.
void d3d_flip_back_buffer(bool wait_for_screen = D3D_DONT_WAIT);
// True if the game is set to full screen, but the player has switched to another window.
bool d3d_is_in_background();
// Pauses the sound and waits until the player returns to the game or closes it.
void d3d_wait_in_background();
// Copies the picture: 0x00RRGGBB, top row first. Without a window it is black.
void d3d_read_picture(std::vector<uint32_t>& pixels);

// ---- for tests and tools
struct D3DT_counts {                        // totals since the start of the program
    uint32_t draws, clears, layer_flushes;  // calls
    uint32_t triangles;
    uint32_t layer_pixels;      // pixels of the 2D layer sent to OpenGL
    uint32_t state_changes;     // states sent to OpenGL
    uint32_t gl_errors;         // wrong calls that OpenGL has reported (see d3d_check_calls)
    int32_t textures, buffers;  // textures and buffers that exist now
};
extern D3DT_counts d3d_counts;
// Set these two before d3d_open.
extern bool d3d_check_calls;  // OpenGL reports wrong calls, which are logged; on in debug builds
extern bool d3d_no_window;  // no window is opened and nothing is drawn: for tests of other parts of the game
