#include "life/shot.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "weapons/particles.h"

// Returns whether a shot hits a sphere, which stands for an animal or a tree. shot.reach is how far the shot
// has moved in this tick; for a beam, its range. If a beam hits, also sets shot.length, the distance at which
// the beam ends, and shows a flash there.
bool lf_shot_hits(LFT_shot& shot, const MTT_vector& centre, float radius) {
    MTT_vector offset = centre - shot.position;
    // A round hits only what is near its present position: the sphere's centre may be at most `radius` away
    // along each axis.
    if (shot.kind == LF_ROUND &&
        (fabsf(offset.x) > radius || fabsf(offset.y) > radius || fabsf(offset.z) > radius))
        return false;
    // Turn the offset to the shot's own axes: the shot flies along z.
    mt_unrotate_point(offset, shot.x_angle, shot.y_angle, shot.z_angle);
    if (fabsf(offset.x) >= radius || fabsf(offset.y) >= radius) return false;  // passes beside the sphere
    // A missile has already moved in this tick, by shot.reach: it also hits a sphere behind it that it has
    // passed in this tick. (For a round, this adds nothing: only near spheres get here.)
    if (shot.kind != LF_BEAM) return offset.z >= -radius - shot.reach && offset.z <= radius;

    if (offset.z < 0 || offset.z > shot.reach) return false;  // the sphere is behind the gun, or too far away
    shot.length = std::max(offset.z - radius, 0.0f);
    MTT_vector beam = {0, 0, shot.length};
    mt_rotate_point(beam, shot.x_angle, shot.y_angle, shot.z_angle);
    pt_create_hit_particle(shot.position + beam, radius, nullptr, 0);  // a flash that doesn't move
    return true;
}

// Damages the animals and trees that the shot hits, and returns whether it has hit any. A round that has hit
// an animal goes no further.
bool lf_det_hits(LFT_shot& shot) {
    if (shot.kind == LF_MISSILE) UT_TRACE("Determining if missile hit animal");
    const bool animal = fran_det_animal_hits(shot);
    if (animal && shot.kind == LF_ROUND) return true;
    if (shot.kind == LF_MISSILE) UT_TRACE("Determining if missile hit vegetation");
    return frve_det_vegetation_hits(shot) || animal;
}
