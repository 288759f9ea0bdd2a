// editor.h: the star-system editor of a running game, worked in steps.
#pragma once
#include <string>

void scene_open_editor(int star);

// planet:POSITION:TYPE, moon:PLANET:PLACE:TYPE, delete:BODY, radius:BODY:RADIUS, ring:BODY:INNER:OUTER, or
// save, which writes into the working folder and loads from there. Returns why it was refused, or nothing.
std::string scene_edit(const std::string& step);

// A line for each body but the sun: number, name, type, parent, moon number, moons, gas-giant number, radius,
// inner and outer radius of its ring, separated by tabs.
std::string scene_list_edited_system();
