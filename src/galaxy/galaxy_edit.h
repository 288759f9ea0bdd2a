// galaxy_edit.h: what the star-system editor does with a system.
#pragma once

// Writes the system of gl_planets into its star's system file, from where it is read from then on. False, and
// an entry in the error log, when it can't be written; the old file then stays.
bool gled_save_system();
