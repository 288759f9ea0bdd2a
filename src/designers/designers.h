// designers.h: the screens on which things are designed, and the ways into them.
//
// designers/ holds those screens, a file or a folder each. Begin here. A designer is a row of the table in
// designers.cpp: start-up, the screen keys, the menu "DESIGNERS" and the frame all go by it, and know no
// designer by name.
#pragma once
#include <cstdint>
#include <span>

#include "device/input/key_maps.h"
#include "ui/win.h"

// Any of its functions may be null. Windows and input rest while the options are up.
struct DST_designer {
    uint32_t mode;                     // its screen mode
    const KBT_key_map* key = nullptr;  // the screen key that leads in
    bool key_leads_back = false;       // pressed there, it leads to the player's ship; else it enters anew
    const char* menu_item = nullptr;   // in the menu "DESIGNERS" of the design screen
    void (*init)() = nullptr;          // start-up, after all models are made
    void (*enter)() = nullptr;
    void (*draw_scene)() = nullptr;      // 3D
    void (*draw_windows)() = nullptr;    // 2D
    bool (*get_user_input)() = nullptr;  // whether a window took it
};
std::span<const DST_designer> ds_designers();
const DST_designer* ds_find_designer(uint32_t mode);  // null when that screen is no designer

void ds_init();                // start-up
void ds_enter(uint32_t mode);  // of a designer
void ds_get_hot_keys();        // their screen keys

// ---- a frame of the designer that is shown. On other screens they do nothing.
void ds_draw_scene();
void ds_draw_windows();
bool ds_get_user_input();

extern WNT_win* ds_error_win;             // one for all designers, above their own windows
void ds_show_error(const char* message);  // in English

// What the scene of a designer begins with: the whole picture black, the camera at the origin, a white light
// at the sun.
void ds_start_scene();
