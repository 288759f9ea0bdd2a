// help_local.h: the pages of the help screen.
#pragma once
#include <string>

#include "device/input/key_maps.h"

// Text is wrapped to the pane. An empty line parts paragraphs, and a line that begins with a blank starts one
// of its own, for lists and tables: what is too long goes on below its text.
// "<Open Wormhole>" becomes the name of the key that does it now. "@MAIN CONTROLS" lists the keys of that
// page of the keyboard options. A first line "PICTURE textures/radar.bmp" shows that bitmap, if the game has
// it loaded.
struct HLT_page {
    const char* title;
    const KBT_key_map* keys;  // where the keys named in the text are looked for first
    const char* text;
};
extern const HLT_page hl_general_pages[];
extern const int hl_general_page_count;

// The page as it is shown: with its keys, in lines of at most so many characters.
std::string hl_format_page(const char* text, const KBT_key_map* keys, int columns);
