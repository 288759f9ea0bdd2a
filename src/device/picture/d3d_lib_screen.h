// d3d_lib_screen.h: the window, the picture's size, the 2D layer over the picture, and presenting it.
#pragma once
#include <cstdint>
#include <vector>

struct D3DT_mode {
    int32_t width, height, bits;
};
struct D3DT_rect {
    int32_t left, top, right, bottom;  // right and bottom lie outside
};

extern uint16_t d3d_screen_width, d3d_screen_height;          // of the picture, pixels
constexpr int d3d_pixel_depth = 32, d3d_bytes_per_pixel = 4;  // only 32-bit modes are offered

// Opens the window, or changes picture and window to another mode; states are then as after d3d_reset_states,
// textures and buffers stay. Returns 0, or 1 after logging.
int d3d_open(const D3DT_mode& mode, bool windowed);
int d3d_change_mode(const D3DT_mode& mode, bool windowed);
void d3d_close();
// Modes of the usual sizes up to the desktop's, of the desktop's own and of half of that, smallest first;
// never empty.
const std::vector<D3DT_mode>& d3d_list_modes();
std::vector<D3DT_mode> d3d_det_modes(int width, int height);  // those for a desktop of that size
struct D3DT_driver {
    const char *vendor, *renderer, *version;  // empty without a window
};
D3DT_driver d3d_det_driver();

// Where a picture lies in a window of that size: enlarged in whole steps when they fill at least four fifths
// of the height, else as far as it goes, always in its own shape.
D3DT_rect d3d_fit_picture(int width, int height);
// The same for our window, in the coordinates of its events: on a desktop that scales, those are no pixels.
D3DT_rect d3d_det_picture_area();
// Pixel of the picture that lies at these coordinates of the window, as events give them; at the edge when
// they lie outside of the picture.
void d3d_window_to_picture(int window_x, int window_y, int& x, int& y);

// ---- the 2D layer: what is written here lies over everything drawn in 3D so far, and under what comes later
constexpr uint32_t D3D_TRANSPARENT = 0xff00'0000;
// A pixel is 0xTTRRGGBB; TT says how much of the picture below still shows: 0 none, 255 all. So opaque
// colours are masked with 0xffffff, and darkening scales all four bytes alike. Returns the layer's first
// pixel; rows lie d3d_back_buffer_pitch pixels apart. The area is what the caller will touch, cut to the
// screen; null for all of it.
uint32_t* d3d_lock_surface(const D3DT_rect* area);
extern int d3d_back_buffer_pitch;
void d3d_flush_2d();  // draws, clears, read-backs and presents call it by themselves

// Presents the picture; it survives. Unless it waits until the screen has shown the last one, it may tear.
enum : bool { D3D_DONT_WAIT, D3D_WAIT_FOR_SCREEN };
void d3d_flip_back_buffer(bool wait_for_screen = D3D_DONT_WAIT);
// True while the player of a full-screen game uses another window, or has minimised it: nobody sees it.
bool d3d_is_in_background();
void d3d_wait_in_background();  // silent, and almost without work; ends too when the game is to be closed
void d3d_read_picture(std::vector<uint32_t>& pixels);  // 0x00RRGGBB, top row first

// ---- for tests and the diagnostics window
struct D3DT_counts {  // since the start
    uint32_t draws, clears, layer_flushes;
    uint32_t triangles;
    uint32_t layer_pixels;      // that were sent
    uint32_t state_changes;     // that reached OpenGL
    uint32_t gl_errors;         // wrong calls, while they are checked
    int32_t textures, buffers;  // made and not released
};
extern D3DT_counts d3d_counts;
// Both are set before d3d_open.
extern bool d3d_check_calls;  // has OpenGL report wrong calls; on in debug builds
extern bool d3d_no_window;    // every call works, but nothing is drawn: for tests of the game's other parts
