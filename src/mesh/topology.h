// topology.h: changes which vertices the faces of a working model share, and finds neighbouring faces.
//
// The functions that return an int return 0 on success. If the model would become too large for its lists,
// they log an error, leave it unchanged and return 1.
#pragma once
#include "mesh/sys_design.h"

// Merges vertices that differ by less than 0.45 in x, y and z: the first of them replaces the others. The
// normals are wrong afterwards: call sd_det_vertex_normals.
void sd_weld_vertices(SDT_work_poly& work);
void sd_delete_unused_vertices(SDT_work_poly& work);
// Cuts an opening into each face, so that a frame of quads remains. `fraction` is the width of the frame: 0.1
// is a tenth of the way from a corner to the middle of the face. The frames are slanted: the old vertices
// move a little outwards.
int sd_inset_faces(SDT_work_poly& work, float fraction, uint8_t two_sided);
// Does the same, but fills the openings with smaller faces. The frames slope down to the old vertices, which
// move a little inwards. They show the part of the texture from (ua, va) to (ub, vb), in pixels. All faces
// become one-sided. Only tests call this.
int sd_inset_faces_closed(SDT_work_poly& work, float fraction, uint16_t ua, uint16_t va, uint16_t ub,
                          uint16_t vb);

constexpr int SD_MAX_NEIGHBOURS = 20;
struct SDT_face_neighbours {
    int32_t count;
    uint32_t faces[SD_MAX_NEIGHBOURS];
    uint32_t shared[SD_MAX_NEIGHBOURS];  // number of common vertices: 2 if the faces have a common edge
};
// Lists the neighbours of each face. `lists` must have SD_MAX_WORK_FACES entries. If a face has more than
// SD_MAX_NEIGHBOURS, logs an error, empties all lists and returns 1.
int sd_det_face_neighbours(const SDT_work_poly& work, SDT_face_neighbours* lists);

// Bands of faces around a start face: band 0 is the start face, band 1 its neighbours, band 2 their
// neighbours, and so on. The faces of a band are a linked list; -1 ends it.
constexpr int SD_MAX_BANDS = 30;
struct SDT_face_bands {
    int32_t first[SD_MAX_BANDS];  // first face of each band
    struct {
        int32_t band;  // -1: the face is in no band
        int32_t next;  // next face of the same band
    } faces[SD_MAX_WORK_FACES];
};
// Sorts faces into `band_count` bands by their distance (in faces) from the face `start`. `lists` comes from
// sd_det_face_neighbours. Only tests call this.
void sd_det_face_rings(int start, int band_count, SDT_face_bands& bands, const SDT_face_neighbours* lists);
