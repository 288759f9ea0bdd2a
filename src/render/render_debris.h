// render_debris.h: draws debris, and the fragments, particles and sparks of explosions.
#pragma once

// Draws containers and rocks. Also adds the objects under the mouse to the list in projection.h.
void rndb_render_debris();
// Draws the fragments of explosions: the fading fragments if `fading` is true, otherwise the solid fragments.
// Each fragment is solid at first, and fades away later.
void rndb_render_fragments(bool fading);
// Draws the particles and sparks behind the clouds if `behind_clouds` is true, otherwise all other particles
// and sparks. Call this after all solid objects are drawn.
void rndb_render_particles(bool behind_clouds);
