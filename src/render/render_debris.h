// render_debris.h: draws debris, and the fragments, particles and sparks of explosions.
#pragma once

// Draws containers and rocks. Also adds those under the mouse to the list in projection.h.
void rndb_render_debris();
// Draws the fragments of explosions: the fading ones if `fading` is true, otherwise the solid ones. Each
// fragment is solid at first, and fades away later.
void rndb_render_fragments(bool fading);
// Draws particles and sparks: the ones behind the clouds if `behind_clouds` is true, otherwise all others.
// Call this after all solid objects are drawn.
void rndb_render_particles(bool behind_clouds);
