#include "life/shot.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "weapons/particles.h"

static bool is_farther(const MTT_vector& offset, float distance) {
    return fabsf(offset.x) > distance || fabsf(offset.y) > distance || fabsf(offset.z) > distance;
}

static void end_beam(LFT_shot& shot, float length, float flash_radius) {
    shot.length = length;
    MTT_vector beam = {0, 0, length};
    mt_rotate_point(beam, shot.x_angle, shot.y_angle, shot.z_angle);
    pt_create_hit_particle(shot.position + beam, flash_radius, nullptr, 0);  // a flash that doesn't move
}

bool lf_shot_hits(LFT_shot& shot, const MTT_vector& centre, float radius) {
    MTT_vector offset = centre - shot.position;
    // A round only hits what is at its position now.
    if (shot.kind == LF_ROUND && is_farther(offset, radius)) return false;
    // Turn the offset to the shot's own axes: the shot flies along z.
    mt_unrotate_point(offset, shot.x_angle, shot.y_angle, shot.z_angle);
    if (fabsf(offset.x) >= radius || fabsf(offset.y) >= radius) return false;  // passes beside the sphere
    if (shot.kind == LF_BEAM) {
        if (offset.z < 0 || offset.z > shot.reach) return false;  // behind the gun, or too far away
        end_beam(shot, std::max(offset.z - radius, 0.0f), radius);
        return true;
    }
    // A missile has already moved by shot.reach in this tick: it also hits what it has just passed.
    return offset.z >= -radius - shot.reach && offset.z <= radius;
}

bool lf_det_hits(LFT_shot& shot) {
    if (shot.kind == LF_MISSILE) UT_TRACE("Determining if missile hit animal");
    const bool animal = fran_det_animal_hits(shot);
    if (animal && shot.kind == LF_ROUND) return true;
    if (shot.kind == LF_MISSILE) UT_TRACE("Determining if missile hit vegetation");
    return frve_det_vegetation_hits(shot) || animal;
}
