// help_local.h: the text pages of the help window.
#pragma once
#include <string>

#include "device/input/key_maps.h"

// The text of a page is broken into lines that fit the pane. In the text:
// - An empty line separates paragraphs.
// - A line that begins with a space is a paragraph of its own, for lists and tables.
// - An action in angle brackets, such as "<Open Wormhole>", is replaced by the name of the player's key.
// - "@MAIN CONTROLS" is replaced by a table of the keys on that page of the keyboard options.
// - A first line "PICTURE textures/radar.bmp" shows this bitmap beside the text, if the game has loaded it.
struct HLT_page {
    const char* title;
    const KBT_key_map* keys;  // looked up first to find the key of an action, before all other key tables
    const char* text;
};
extern const HLT_page hl_general_pages[];
extern const int hl_general_page_count;

// Returns a page's text as the player sees it, in lines of at most `columns` characters.
std::string hl_format_page(const char* text, const KBT_key_map* keys, int columns);
