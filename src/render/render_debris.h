// render_debris.h: draws debris, and the fragments, particles and sparks of explosions.
#pragma once

void rndb_render_debris();  // containers and rocks; also adds those under the mouse to the list of
                            // projection.h
// Draws the fragments of explosions. They are solid at first, and fade away later: `fading` chooses one of
// these groups.
void rndb_render_fragments(bool fading);
// Draws particles and sparks (render_particle.cpp). `behind_clouds` chooses those behind the clouds, or all
// others. Call it after everything solid.
void rndb_render_particles(bool behind_clouds);
