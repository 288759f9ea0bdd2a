// render_debris.h: draws what explosions leave. First all that is solid, last what glows.
#pragma once

void rndb_render_debris();                // pieces under the mouse join the list of projection.h
void rndb_render_fragments(bool fading);  // those that are solid, or those that fade
// Also sparks (render_particle.cpp): those that the clouds are in front of, or all others.
void rndb_render_particles(bool behind_clouds);
