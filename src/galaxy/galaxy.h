// galaxy.h: start-up of the galaxy.
//
// galaxy/ holds the stars, their names, the systems made from them and the jump. Begin with galaxy_db.h, then
// star_system.h.
#pragma once

// Takes the memory of stars and systems, reads the star table and builds its indexes. The system files and
// city names come later in the start-up order.
void gl_init();
