// galaxy.h: start-up of the galaxy.
#pragma once

// Takes the memory of stars and systems, reads the star table and builds its indexes. The system files and
// city names come later in the start-up order.
void gl_init();
