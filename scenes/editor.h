// editor.h: uses the star-system editor of a running game, step by step.
#pragma once
#include <string>

void scene_open_editor(int star);

// Does one of these steps:
//   planet:POSITION:TYPE       adds a planet
//   moon:PLANET:POSITION:TYPE  adds a moon
//   delete:BODY                deletes a body
//   radius:BODY:RADIUS         changes the size of a body
//   ring:BODY:INNER:OUTER      gives the body a ring with these radii
//   save                       saves the system in the working folder, and loads it from there
// Returns an empty text, or the reason why the editor has refused the step.
std::string scene_edit(const std::string& step);

// Returns a line for each body but the sun: number, name, type, parent, which of its parent's moons it is,
// number of moons, which of the system's gas giants it is, radius, and inner and outer radius of its ring (0
// without a ring), separated by tabs.
std::string scene_list_edited_system();
