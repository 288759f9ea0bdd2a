// topology.h: changes which vertices the faces of a working model share, and finds their neighbours.
//
// What would outgrow the model's lists is refused: an entry, 1, and the model as it was. Otherwise 0.
#pragma once
#include "mesh/sys_design.h"

void sd_weld_vertices(SDT_work_poly& work);  // merges those closer than 0.45 on every axis
void sd_delete_unused_vertices(SDT_work_poly& work);
// Makes each face a frame of quads around an opening; a fraction of 0.1 moves its corners a tenth towards the
// middle. The old vertices move a little outwards.
int sd_inset_faces(SDT_work_poly& work, float fraction, uint8_t two_sided);
// The same, but the face stays within its frame and the old vertices move inwards. All are one-sided; the
// frames show the texels from (ua, va) to (ub, vb).
int sd_inset_faces_closed(SDT_work_poly& work, float fraction, uint16_t ua, uint16_t va, uint16_t ub,
                          uint16_t vb);

constexpr int SD_MAX_NEIGHBOURS = 20;
struct SDT_face_neighbours {
    int32_t count;
    uint32_t faces[SD_MAX_NEIGHBOURS];
    uint32_t shared[SD_MAX_NEIGHBOURS];  // corners in common: 1 touches, 2 shares an edge
};
// One list for each of SD_MAX_WORK_FACES.
int sd_det_face_neighbours(const SDT_work_poly& work, SDT_face_neighbours* lists);

constexpr int SD_MAX_RINGS = 30;
struct SDT_face_rings {           // -1: none
    int32_t first[SD_MAX_RINGS];  // face of each ring
    struct {
        int32_t ring, next;  // the next face of the same ring
    } faces[SD_MAX_WORK_FACES];
};
// Ring 0 is the start face; each further one holds the neighbours of the last that have no ring yet.
void sd_det_face_rings(int start, int ring_count, SDT_face_rings& rings, const SDT_face_neighbours* lists);
