// render_debris.h: draws what explosions leave. First all that is solid, last what glows.
#pragma once

void rndb_render_debris();                // pieces under the mouse join the list of projection.h
void rndb_render_fragments(bool fading);  // those that are solid, or those that fade
void rndb_render_particles();             // and sparks (render_particle.cpp)
