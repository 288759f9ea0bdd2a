// designers.h: the designers: screens on which the player designs ships, textures, stations, buildings, trees
// and animals.
//
// Most designers have a file or a folder of their own in designers/. Begin here. The table in designers.cpp
// lists all designers. Start-up, the keys, the menu "DESIGNERS" and each frame use only this table, so a new
// designer needs only a row there.
//
// The world goes on while a designer is open, and the designers don't change it: see DST_own_state.
#pragma once
#include <cstdint>
#include <span>

#include "device/input/key_maps.h"
#include "render/render.h"
#include "ui/win.h"

// Describes a designer screen. Any of the functions may be null. While the options are open, the designer's
// windows aren't drawn and get no input.
struct DST_designer {
    uint32_t mode;                       // its screen mode: SC_SHIP_DESIGNER and so on
    const KBT_key_map* key = nullptr;    // key that opens the designer; null: there is none
    bool key_closes = false;             // whether `key` closes the open designer, or starts it again
    const char* menu_item = nullptr;     // caption in the menu "DESIGNERS"; null: the menu doesn't list it
    std::span<WNT_win*> windows = {};    // all its windows, in any order
    void (*init)() = nullptr;            // called once, at start-up, when all models exist
    void (*enter)() = nullptr;           // called whenever the player opens the designer
    void (*draw_scene)() = nullptr;      // draws the 3D scene, in each frame
    void (*draw_windows)() = nullptr;    // draws the windows, in each frame
    bool (*get_user_input)() = nullptr;  // handles the input of a frame; returns whether a window used it
};
std::span<const DST_designer> ds_designers();
const DST_designer* ds_find_designer(uint32_t mode);
bool ds_owns_window(const WNT_win& win);  // only tests and tools call this

// Keeps the designer screens from changing the world. While an object of this type exists, random numbers
// come from a generator state that only the designers use. Its destructor restores the world's random state,
// lights, material and render states. Such an object exists whenever a function of a DST_designer or a
// callback of a designer's window runs.
struct DST_own_state {
    DST_own_state();
    ~DST_own_state();
    const RNT_restore_states keep;
    const int32_t lights_on = rn_lights_on;
};

// Always 1 after start-up. It makes the building designer and the station designer leave out the last types
// of their tables.
extern int32_t in_designer_restricted;
// Not a view angle, in spite of its name. Its only use is to vary the length of the flames in the ship
// designer. It grows while the station designer is open, and begins again near 0 after 65,535.
extern uint16_t sdst_view_y_angle;

void ds_init();                // creates the error window, and calls `init` of each designer, at start-up
void ds_enter(uint32_t mode);  // opens the designer with this screen mode; does nothing if there is none
void ds_get_hot_keys();        // opens the designer whose key the player has pressed, or closes it

// ---- called in each frame. These functions do nothing unless a designer is open.
void ds_draw_scene();
void ds_draw_windows();
bool ds_get_user_input();  // returns whether a window used the input

// ---- what the source files of the designer screens share
void ds_draw_window_table(std::span<WNT_win*> windows);  // draws the windows, unless the options menu is open

extern WNT_win* ds_error_win;             // the error window of all designers, above their other windows
void ds_show_error(const char* message);  // shows an English text, translated, in the error window
// `result` is what a function that saves or loads a file has returned. If it isn't 0 (success), shows the
// newest line of the error log in the error window. Returns true on success.
bool ds_check_result(int result);

// Begins the 3D scene of a designer: makes the picture black, puts the camera at the origin, and sets a white
// light at the sun's position and a white material.
void ds_start_scene();
// Returns the position at which a model fills the picture. `middle` and `radius` are the sphere around the
// model, before it is turned by the angles x, y and z.
MTT_vector ds_place_model(const MTT_vector& middle, double radius, int32_t x, int32_t y, int32_t z);
// Writes the model's radius at the left edge of the screen, `y` pixels from the top.
void ds_draw_radius(float radius, int y = 5);
