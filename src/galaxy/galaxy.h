// galaxy.h: start-up of the galaxy.
//
// The folder galaxy/ holds the stars, their names, the systems that are made from them, and the jump from one
// system to another. Begin with galaxy_db.h, then read star_system.h.
#pragma once

// Allocates the arrays of stars and bodies, reads the star table and builds its indexes. The system files and
// the names of cities are loaded later during start-up.
void gl_init();
