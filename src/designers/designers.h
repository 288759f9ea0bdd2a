// designers.h: the screens on which things are designed, and the ways into them.
//
// designers/ holds those screens, a file or a folder each. Begin here. A designer is a row of the table in
// designers.cpp: start-up, the screen keys, the menu "DESIGNERS" and the frame all go by it, and know no
// designer by name.
//
// The world goes on behind a designer, and is the same with and without it: see DST_own_state.
#pragma once
#include <cstdint>
#include <span>

#include "device/input/key_maps.h"
#include "render/render.h"
#include "ui/win.h"

// Any of its functions may be null. Windows and input rest while the options are up.
struct DST_designer {
    uint32_t mode;                     // its screen mode
    const KBT_key_map* key = nullptr;  // the screen key that leads in
    bool key_leads_back = false;       // pressed there, it leads to the player's ship; else it enters anew
    const char* menu_item = nullptr;   // in the menu "DESIGNERS" of the design screen
    std::span<WNT_win*> windows = {};  // its table of them, in any order
    void (*init)() = nullptr;          // start-up, after all models are made
    void (*enter)() = nullptr;
    void (*draw_scene)() = nullptr;      // 3D
    void (*draw_windows)() = nullptr;    // 2D
    bool (*get_user_input)() = nullptr;  // whether a window took it
};
std::span<const DST_designer> ds_designers();
const DST_designer* ds_find_designer(uint32_t mode);  // null when that screen is no designer
// Returns whether the window belongs to a designer. Only tests and tools call this.
bool ds_owns_window(const WNT_win& win);

// While one of these lives, random numbers come from the designers' own state of the generator; afterwards
// the world has its own back, with rn_lights_on, light, material and render states. All functions of the
// table run within one, and so do the callbacks of their windows.
struct DST_own_state {
    DST_own_state();
    ~DST_own_state();
    const RNT_keep_states keep;
    const int32_t lights_on = rn_lights_on;
};

extern int32_t in_designer_restricted;  // always 1: the last types of buildings and stations aren't offered
extern uint16_t sdst_view_y_angle;      // the station designer moves it on; it sizes a ship's flames too

void ds_init();                // start-up
void ds_enter(uint32_t mode);  // of a designer
void ds_get_hot_keys();        // their screen keys

// ---- a frame of the designer that is shown. On other screens they do nothing.
void ds_draw_scene();
void ds_draw_windows();
bool ds_get_user_input();

void ds_draw_window_table(std::span<WNT_win*> windows);  // a designer's own; not while the options are up

extern WNT_win* ds_error_win;             // one for all designers, above their own windows
void ds_show_error(const char* message);  // in English
// For the result of a SAVE, LOAD or ADD: when it isn't 0, shows what has just gone into the error log.
// Returns whether all went well.
bool ds_check_result(int result);

// What the scene of a designer begins with: the whole picture black, the camera at the origin, a white light
// at the sun, a white material.
void ds_start_scene();
// Where a model's origin must be for all within that radius of its middle to be seen, turned by the angles.
MTT_vector ds_place_model(const MTT_vector& middle, double radius, int32_t x, int32_t y, int32_t z);
void ds_draw_radius(float radius, int y = 5);  // of the model, as a line of text in the top left corner
